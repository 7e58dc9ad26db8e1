using Vantor.Track;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// The table of allowed speeds.
public sealed partial class RaceTrackData
{
    public const float SampleStep = 3f;

    const float KmhPerMps = 3.6f, NoLimit = float.PositiveInfinity;

    /// <summary>In m/s, one for every <see cref="SampleStep"/>; infinite where there is no limit.</summary>
    public float[] AllowedSpeed { get; private set; }

    /// <summary>In m/s and as dense: what the bends alone allow, however fast a car can be there.</summary>
    float[] cornerSpeed = [];

    /// <summary>The same, with room to brake for the bends further on.</summary>
    float[] approachSpeed = [];

    /// <summary>The same road with one car's own speeds.</summary>
    public RaceTrackData WithSpeedProfile(TrackSpeedBakeData? profile)
    {
        if (profile == null) return this;
        var copy = (RaceTrackData)MemberwiseClone();
        copy.SampleAllowedSpeeds(profile);
        return copy;
    }

    public float AllowedSpeedAt(float distance) => Sample(AllowedSpeed, distance);

    /// <summary>The speed at which a place can be taken. On a straight there is no limit but the car's own.</summary>
    public float CornerSpeedAt(float distance) => Sample(cornerSpeed, distance);

    /// <summary>The speed from which every bend further on can still be braked for.</summary>
    public float ApproachSpeedAt(float distance) => Sample(approachSpeed, distance);

    float Sample(float[] table, float distance)
    {
        if (table is not { Length: > 1 }) return NoLimit;
        float position = Clamp(WrapDistance(distance) / SampleStep, 0f, table.Length - 1.001f);
        int index = Math.Min((int)position, table.Length - 2);
        (float before, float after) = (table[index], table[index + 1]);
        return float.IsFinite(before + after) ? Lerp(before, after, position - index) : MathF.Min(before, after);
    }

    void SampleAllowedSpeeds(TrackSpeedBakeData? profile)
    {
        SampleSpeeds(profile);
        approachSpeed = BrakedFor(cornerSpeed);
    }

    void SampleSpeeds(TrackSpeedBakeData? profile)
    {
        CornerMarkerVisualizer? guide = Scenes.Find<CornerMarkerVisualizer>();
        if (guide == null) profile ??= TrackSpeedBaker.ResolveRuntimeGeometry(Road, CornerVisualizerSettings.InForce);
        if (profile == null)
        {
            AllowedSpeed = cornerSpeed =
                Table(distance => guide != null && guide.TrySampleAllowedSpeed(distance, 0f, out float kmh) ? kmh / KmhPerMps : NoLimit);
            return;
        }
        TrackSpeedLineData? middle = profile.Lines(Road.DriveReversed) is { Length: > 0 } lines ? lines[lines.Length / 2] : null;
        AllowedSpeed = Table(distance => middle is { Count: > 0 } ? middle.Sample(middle.speedKmh, distance) / KmhPerMps : NoLimit);
        cornerSpeed = Table(distance => middle is { Count: > 0 } ? middle.Sample(middle.corneringLimitKmh, distance) / KmhPerMps : NoLimit);
    }

    /// <summary>Speeds for a road without a bake: from its guide, or else from its bends alone.</summary>
    internal void SampleAllowedSpeedsLegacy()
    {
        const float Grip = 6.5f, GentlestBend = 0.002f, BendStep = 4f;
        CornerMarkerVisualizer? guide = Scenes.Find<CornerMarkerVisualizer>();
        AllowedSpeed = cornerSpeed = Table(distance =>
        {
            if (guide != null && TryGetFrame(distance, out Vector3 point, out _, out _))
                return guide.TrySampleAllowedSpeed(point, out float kmh) ? kmh / KmhPerMps : NoLimit;
            float bend = MathF.Abs(CornerAnalyzer.SampleCurvature(Road, distance, BendStep));
            return bend > GentlestBend ? MathF.Sqrt(Grip / bend) : NoLimit;
        });
    }

    float[] BrakedFor(float[] corners)
    {
        const float Deceleration = 10f;
        float[] table = [.. corners];
        // A second time round, for what lies beyond a loop's seam.
        int last = Road.ClosedLoop ? 2 * table.Length : table.Length;
        for (int i = last - 2; i >= 0; i--)
        {
            ref float here = ref table[i % table.Length];
            here = MathF.Min(here, MathF.Sqrt(Square(table[(i + 1) % table.Length]) + 2f * Deceleration * SampleStep));
        }
        return table;
    }

    float[] Table(Func<float, float> speedAt) =>
        [.. Enumerable.Range(0, Math.Max(2, CeilToInt(Road.SplineLength / SampleStep) + 1))
            .Select(i => speedAt(MathF.Min(Road.SplineLength, i * SampleStep)))];
}

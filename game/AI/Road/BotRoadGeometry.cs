/*
 * Samples a road at even steps into parallel arrays, which the class's queries read by index or
 * blend between neighbours. Acquire hands out one shared instance and rebuilds it only when the
 * road, its direction, its length or its lane width differs from the last build. Build fills the
 * samples in a first pass and the turn rates in a second, since each rate needs the heading of the
 * sample before.
 */
using Vantor.Track;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>The road in dense samples, cheap enough to be asked hundreds of times for one plan. All the opponents share one.</summary>
public sealed partial class BotRoadGeometry
{
    public const float NominalStep = 1.5f;

    const float ShortestRoad = 8f;
    const int FewestLoopSamples = 8;

    static BotRoadGeometry? current;
    static (RaceTrack Road, bool Reversed, float Length, float HalfWidth) builtFor;

    public readonly Vector3[] Position, Forward, Right;

    /// <summary>The slope is the sine of the grade; the turn rate is in radians a metre, positive to the right.</summary>
    public readonly float[] Slope, HalfLeft, HalfRight, RacingLine, TurnRate;

    static BotRoadGeometry() => GameLoop.Resetting += Clear;

    BotRoadGeometry(float length, bool loop)
    {
        (Length, Loop) = (length, loop);
        // A loop stretches or shrinks its step so that the last one ends exactly at the seam: 100
        // m gives 67 samples 1.493 m apart. An open road keeps 1.5 m and adds an end sample: 100 m
        // gives 68, with DistanceAt holding the last at 100 m.
        Count = loop ? Math.Max(FewestLoopSamples, RoundToInt(length / NominalStep)) : Math.Max(2, CeilToInt(length / NominalStep) + 1);
        Step = loop ? length / Count : NominalStep;
        Position = new Vector3[Count];
        Forward = new Vector3[Count];
        Right = new Vector3[Count];
        Slope = new float[Count];
        HalfLeft = new float[Count];
        HalfRight = new float[Count];
        (RacingLine, TurnRate) = (new float[Count], new float[Count]);
    }

    public static int BuildCount { get; private set; }

    public int Count { get; }
    public bool Loop { get; }
    public float Step { get; }
    public float Length { get; }
    public float BuildMilliseconds { get; private set; }

    public static BotRoadGeometry? Acquire(RaceTrackData trackData)
    {
        if (trackData?.Road.OrNull() is not { SplineLength: >= ShortestRoad } road) return null;
        var wanted = (road, road.DriveReversed, road.SplineLength, trackData.LaneHalfWidth);
        if (wanted == builtFor) return current;
        if (Build(trackData, road, road.SplineLength) is not { } built) return null;

        // Stored only after a successful build, so a failed one is tried again at the next call.
        builtFor = wanted;
        BuildCount++;
        return current = built;
    }

    public static void Clear() => (current, builtFor) = (null, default);

    public static BotRoadGeometry? Build(RaceTrackData trackData, RaceTrack road, float length)
    {
        double started = Time.Real;
        var geometry = new BotRoadGeometry(length, road.ClosedLoop);
        for (int i = 0; i < geometry.Count; i++)
            if (!geometry.TrySample(trackData, road, i)) return null;
        for (int i = 0; i < geometry.Count; i++)
        {
            // Before sample 0 comes the last one on a loop, but sample 0 itself on an open road,
            // whose first turn rate is therefore 0.
            float turn = DeltaAngle(Turn.Heading(geometry.Forward[geometry.Wrap(i - 1)]), Turn.Heading(geometry.Forward[i]));
            geometry.TurnRate[i] = turn * Deg2Rad / geometry.Step;
        }
        geometry.BuildMilliseconds = (float)(Time.Real - started) * 1000f;
        return geometry;
    }

    bool TrySample(RaceTrackData trackData, RaceTrack road, int index)
    {
        float distance = DistanceAt(index);
        if (!road.GetPointAtDistance(distance, out Position[index], out Vector3 tangent, out Vector3 right)) return false;
        // Taken from the full tangent, because Forward loses its height in the next step.
        Slope[index] = tangent.Normalized().Y;
        Forward[index] = tangent.Flat.Normalized();
        Right[index] = right.Flat.Normalized();
        HalfLeft[index] = trackData.LaneHalfWidthAt(distance, -1f);
        HalfRight[index] = trackData.LaneHalfWidthAt(distance, 1f);
        RacingLine[index] = trackData.RacingLineOffsetAt(distance);
        return true;
    }
}

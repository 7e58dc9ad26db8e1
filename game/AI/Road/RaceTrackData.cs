using Vantor.Track;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>The road as the opponents know it: corners, racing lines and speeds. It is built once for a race and never changes.</summary>
public sealed partial class RaceTrackData
{
    const float LaneInset = 0.1f, NarrowestLane = 1.5f, LineInset = 1.1f, LeastRoom = 0.5f;

    /// <summary>A corner's line fades over this many metres beyond its ends.</summary>
    const float LineFade = 20f;

    public RaceTrack Road { get; private init; }
    public IReadOnlyList<CornerAnalyzer.CornerInfo> Corners { get; private init; }
    public IReadOnlyList<RacingLineAnalyzer.CornerRacingLine> RacingLines { get; private init; }
    public float LaneHalfWidth { get; private init; }
    public int TrackSeed { get; private init; }

    public static RaceTrackData Build(RaceTrack road, string trackKey)
    {
        float laneHalfWidth = MathF.Max(NarrowestLane, road.RoadWidth / 2f - LaneInset);
        var corners = CornerAnalyzer.Analyze(road, -1f, -1f);
        var lineSettings = new RacingLineAnalyzer.RacingLineSettings { leadInDistance = 12f, samplesPerCorner = 12 };
        var data = new RaceTrackData
        {
            Road = road,
            Corners = corners,
            RacingLines = RacingLineAnalyzer.BuildLines(road, corners, MathF.Max(LeastRoom, laneHalfWidth - LineInset), lineSettings),
            LaneHalfWidth = laneHalfWidth,
            TrackSeed = BotNoise.StringHash(trackKey),
        };
        data.SampleAllowedSpeeds(null);
        return data;
    }

    /// <summary>How much of a stretch counts at a place: 1 between its two inner distances, easing to 0 at the two outer ones.</summary>
    public static float Band(float distance, float from, float fullFrom, float fullTo, float to) => MathF.Min(
        SmoothRamp(from, MathF.Max(fullFrom, from + 0.01f), distance),
        1f - SmoothRamp(fullTo, MathF.Max(to, fullTo + 0.01f), distance));

    /// <summary>The corner that a distance lies in, or at most the lead-in before; -1 for none.</summary>
    public int CornerIndexAt(float distance, float leadIn) => CornerAnalyzer.FindCornerAt(Corners, WrapDistance(distance), leadIn);

    /// <summary>The first that begins beyond a distance; -1 for none.</summary>
    public int NextCornerAfter(float distance)
    {
        for (int corner = 0; corner < Corners.Count; corner++)
            if (Corners[corner].entryDistance > distance) return corner;
        return -1;
    }

    public float RacingLineOffsetAt(float distance)
    {
        distance = WrapDistance(distance);
        (float sum, float weights) = (0f, 0f);
        for (int i = 0; i < RacingLines.Count; i++)
        {
            if (RacingLines[i].points is not { Count: > 0 } points) continue;
            float outside = MathF.Max(0f, MathF.Max(points[0].distance - distance, distance - points[^1].distance));
            float weight = 1f - outside / LineFade;
            if (weight <= 0f) continue;
            sum += weight * RacingLineAnalyzer.GetTargetOffset(RacingLines[i], distance);
            weights += weight;
        }
        return sum / MathF.Max(weights, 1f);
    }

    /// <param name="side">-1 left, 1 right.</param>
    public float LaneHalfWidthAt(float distance, float side) =>
        LaneHalfWidth + (Road.OrNull()?.GetWideningExtraAtDistance(WrapDistance(distance), side) ?? 0f);

    public float NarrowerHalfWidth(float here, float there, float side) =>
        MathF.Min(LaneHalfWidthAt(here, side), LaneHalfWidthAt(there, side));

    public float ClampLateral(float distance, float lateral, float margin) => Clamp(
        lateral,
        -MathF.Max(LeastRoom, LaneHalfWidthAt(distance, -1f) - margin),
        MathF.Max(LeastRoom, LaneHalfWidthAt(distance, 1f) - margin));

    /// <summary>The share of the race that lies behind a place on the road; negative before the start.</summary>
    public float ProgressAt(float distance) => Road.RaceDistanceFromStart(distance) / MathF.Max(1f, Road.RaceLength);

    public float WrapDistance(float distance) => Road is { ClosedLoop: true } ? Repeat(distance, Road.SplineLength) : distance;

    public bool TryGetFrame(float distance, out Vector3 centre, out Vector3 tangent, out Vector3 right) =>
        Road.GetPointAtDistance(WrapDistance(distance), out centre, out tangent, out right);
}

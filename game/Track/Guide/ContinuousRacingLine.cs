/*
 * Turns the separate lines of a road's corners into one line with points at equal steps. Build
 * gets the corner lines and the bridges between them from RacingLineAnalyzer, merges them by
 * distance, and samples the sideways offset along the result. The offsets are then smoothed under
 * a limit on how fast they may change, and last of all held within the road. No state is kept
 * between calls.
 */
using static Vantor.Track.RacingLineAnalyzer;

namespace Vantor.Track;

/// <summary>One even line along a whole road, stitched from the corner lines that suit one car.</summary>
public static class ContinuousRacingLine
{
    const int SamplesPerBridge = 24;
    const float SmoothingPull = 0.38f;

    /// <param name="transitionResponse">How briskly the line may cross the road; 1 is usual.</param>
    public static List<RacingLinePoint> Build(RaceTrack road, IReadOnlyList<CornerAnalyzer.CornerInfo> corners,
        TrackSpeedVehicleModel vehicle, float transitionResponse, CornerVisualizerSettings settings)
    {
        var shape = new RacingLineSettings
        {
            leadInDistance = settings.leadInDistance,
            samplesPerCorner = settings.lineSamplesPerCorner,
            edgeInset = settings.blendEdgeInset,
            entryWidth = settings.entryWidth,
            apexDepth = settings.apexDepth,
            exitWidth = settings.exitWidth,
            lateApexBias = settings.lateApexBias,
            neighborEaseRange = settings.neighborEaseRange,
            smoothingPasses = settings.blendSmoothingPasses,
        };
        var cornerLines = BuildVehicleOptimizedLines(road, corners, Math.Max(0f, road.RoadWidth / 2f), shape, vehicle);
        var stitched = MergeRacingLinePoints(cornerLines, BuildBridges(road, cornerLines, SamplesPerBridge));
        return stitched.Count < 2 ? stitched : BuildContinuousRunPath(road, stitched, transitionResponse, settings);
    }

    static List<RacingLinePoint> MergeRacingLinePoints(List<CornerRacingLine> cornerLines, List<BridgeRacingLine> bridgeLines)
    {
        List<RacingLinePoint> merged = [];
        var points = bridgeLines.SelectMany(bridge => bridge.points).Concat(cornerLines.SelectMany(line => line.points));
        // The sort is stable and bridges come first, so where a bridge and a corner have a point
        // at the same distance the bridge's is kept. The gap is measured from the last point kept:
        // of 10, 10.004 and 10.012, the first and third stay.
        foreach (var point in points.OrderBy(point => point.distance))
            if (merged.Count == 0 || point.distance - merged[^1].distance >= 0.01f) merged.Add(point);
        return merged;
    }

    static List<RacingLinePoint> BuildContinuousRunPath(
        RaceTrack road, List<RacingLinePoint> source, float transitionResponse, CornerVisualizerSettings settings)
    {
        // Rounding up keeps the step within the clamped spacing and puts the last sample at the
        // road's end. A road of 101 with a spacing of 2 gets 52 points, about 1.98 apart.
        int count = Math.Max(3, Maths.CeilToInt(road.SplineLength / Math.Clamp(settings.optimizedPathSampleSpacing, 0.5f, 2f)) + 1);
        float step = road.SplineLength / (count - 1);
        // Sideways distance per unit of road: a slope of 0.1 with a step of 2 lets neighbouring
        // offsets differ by 0.2.
        float slope = Math.Clamp(transitionResponse * settings.optimizedPathMaximumLateralSlope, 0.04f, 0.55f);
        float[] offsets = [.. Enumerable.Range(0, count).Select(i => OffsetAlong(source, i * step))];
        EvenOut(offsets, Math.Max(0.01f, step) * slope, Math.Min(settings.optimizedPathSmoothingPasses, 16));

        float Room(int i, float side) => Math.Max(0f, road.GetHalfWidthAtDistance(i * step, side) - settings.blendEdgeInset);
        // Held to the road last, since the smoothing knows nothing of its width. Left is negative
        // and right positive, each with its own room; an inset wider than that half leaves none.
        return [.. offsets.Select((offset, i) => PointAt(road, i * step, Math.Clamp(offset, -Room(i, -1f), Room(i, 1f))))];
    }

    static void EvenOut(float[] offsets, float widestStep, int smoothingPasses)
    {
        // A limit applied one way alone makes the line late; the mean of both ways centres each crossing.
        for (int round = 0; round < 4; round++)
        {
            // Copied before the forward pass changes the array. With a widest step of 1, the
            // offsets 0 0 0 3 3 3 become 0 0 0 1 2 3 forward and 0 1 2 3 3 3 backward; their mean,
            // 0 0.5 1 2 2.5 3, crosses where the jump was.
            float[] backward = [.. offsets];
            LimitForward(offsets, widestStep);
            LimitBackward(backward, widestStep);
            for (int i = 0; i < offsets.Length; i++) offsets[i] = (offsets[i] + backward[i]) / 2f;
        }
        Relax(offsets, smoothingPasses, SmoothingPull);
        // Applied again after the relaxing, so that neighbours leave here no further apart than
        // widestStep.
        LimitForward(offsets, widestStep);
        LimitBackward(offsets, widestStep);
    }

    static void LimitForward(float[] offsets, float widestStep)
    {
        // Works in place from the neighbour already limited, so the first offset stays fixed;
        // LimitBackward fixes the last instead.
        for (int i = 1; i < offsets.Length; i++) offsets[i] = Maths.MoveTowards(offsets[i - 1], offsets[i], widestStep);
    }

    static void LimitBackward(float[] offsets, float widestStep)
    {
        for (int i = offsets.Length - 2; i >= 0; i--) offsets[i] = Maths.MoveTowards(offsets[i + 1], offsets[i], widestStep);
    }
}

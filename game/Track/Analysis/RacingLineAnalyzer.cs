/*
 * Works out, for each corner of a road, a run of points that starts on the outside, crosses to the
 * inside near the apex and moves back out, then joins these runs with bridges. BuildLines
 * normalises the settings, measures the gaps between neighbouring corners and hands each corner to
 * BuildLine, which lays out offsets, smooths them, clamps them to the road and turns them into
 * world points. BuildBridges needs those finished lines, so it comes second. OffsetAlong and the
 * getters read a finished line back at a distance. Nothing is kept between calls.
 */
using CornerInfo = Vantor.Track.CornerAnalyzer.CornerInfo;

namespace Vantor.Track;

/// <summary>Turns a road's corners into lines that run outside, inside, outside. Offsets are metres to the driver's right.</summary>
public static partial class RacingLineAnalyzer
{
    /// <summary>
    /// In a default value the zeros of several fields mean unset, so it has to pass through
    /// NormalizeSettings before BuildLine gets it.
    /// </summary>
    public struct RacingLineSettings
    {
        public float leadInDistance, edgeInset, neighborEaseRange;
        public int samplesPerCorner, smoothingPasses;

        /// <summary>Shares of the usable half width.</summary>
        public float entryWidth, apexDepth, exitWidth;

        /// <summary>How far the line's apex moves from the corner's towards its exit, 0 to 1.</summary>
        public float lateApexBias;
    }

    /// <summary>
    /// PointAt derives the position from the other two values, so after a change of offset the
    /// position must be computed again.
    /// </summary>
    public struct RacingLinePoint(float distance, float lateralOffset, Vector3 worldPosition)
    {
        public float distance = distance, lateralOffset = lateralOffset;
        public Vector3 worldPosition = worldPosition;
    }

    public struct CornerRacingLine(CornerInfo corner, List<RacingLinePoint> points)
    {
        public CornerInfo corner = corner;
        public List<RacingLinePoint> points = points;
    }

    /// <summary>The way from one corner's line to the next.</summary>
    public struct BridgeRacingLine(float startDistance, float endDistance, List<RacingLinePoint> points)
    {
        public float startDistance = startDistance, endDistance = endDistance;
        public List<RacingLinePoint> points = points;
    }

    /// <summary>One line for each corner, shaped by the settings alone.</summary>
    public static List<CornerRacingLine> BuildLines(
        RaceTrack? road, IReadOnlyList<CornerInfo>? corners, float maxLateralOffset, RacingLineSettings settings)
    {
        if (road == null || corners == null) return [];
        // The struct came in by value, so the caller's own settings stay as they were.
        NormalizeSettings(ref settings);
        return [.. corners.Select((corner, i) =>
            BuildLine(road, corner, maxLateralOffset, settings, GapBefore(corners, i), GapBefore(corners, i + 1)))];
    }

    /// <summary>
    /// Expects normalised settings, since it divides by samplesPerCorner, and gaps in metres that
    /// are infinite where there is no neighbour.
    /// </summary>
    public static CornerRacingLine BuildLine(
        RaceTrack road, CornerInfo corner, float maxLateralOffset, RacingLineSettings settings, float gapBefore, float gapAfter)
    {
        // The lead-in stops at the previous corner's exit: with 30 m wanted and a gap of 12 m, a
        // corner entered at 200 m starts its line at 188 m. Overlapping corners have a negative
        // gap, which counts as no lead-in.
        float start = Math.Max(0f, corner.entryDistance - Math.Min(settings.leadInDistance, Math.Max(0f, gapBefore)));
        // The extra centimetre keeps the sample distances rising even for a corner without length.
        float end = Math.Max(corner.exitDistance, start + 0.01f);
        // Min and Max cope with an entry that lies beyond the exit, where Math.Clamp would throw.
        float apex = Math.Min(Math.Max(corner.apexDistance, corner.entryDistance), corner.exitDistance);
        // With the apex at 100 m, the exit at 120 m and a bias of 0.5, the line touches the inside
        // at 110 m.
        float lateApex = Maths.Lerp(apex, corner.exitDistance, settings.lateApexBias);
        // Offsets grow to the right, so the direction doubles as the sign of the inside edge: 1 in
        // a right-hand corner, -1 in a left-hand one.
        int inside = corner.direction, outside = -inside;
        // With 5 m of room, an inset of 0.5 m, a width share of 0.8 and no neighbour near, a
        // right-hand corner starts at -3.6 m. A neighbour half the ease range away scales that by
        // 0.625, to -2.25 m.
        float entryOffset =
            Edge(start, outside, settings.edgeInset) * settings.entryWidth * NeighborScale(gapBefore, settings.neighborEaseRange);
        float apexOffset = Edge(apex, inside, settings.edgeInset) * settings.apexDepth;
        float exitOffset =
            Edge(end, outside, settings.edgeInset) * settings.exitWidth * NeighborScale(gapAfter, settings.neighborEaseRange);

        // The setting counts intervals, so there is one more point than that.
        var offsets = new float[settings.samplesPerCorner + 1];
        for (int i = 0; i < offsets.Length; i++)
            offsets[i] = TargetOffsetAt(Distance(i), start, lateApex, corner.exitDistance, entryOffset, apexOffset, exitOffset);
        // Smoothing comes before the clamp, because averaging with neighbours from a wider stretch
        // could otherwise push a sample off a narrow one.
        SmoothOffsets(offsets, settings.smoothingPasses);
        var points = new List<RacingLinePoint>(offsets.Length);
        // The bounds leave out the inset, so a smoothed line may enter that margin but not leave
        // the usable width. The left bound is at most 0 and the right one at least 0, so
        // Math.Clamp gets them in order.
        for (int i = 0; i < offsets.Length; i++)
            points.Add(PointAt(road, Distance(i), Math.Clamp(offsets[i], Edge(Distance(i), -1, 0f), Edge(Distance(i), 1, 0f))));
        return new CornerRacingLine(corner, points);

        float Distance(int sample) => Maths.Lerp(start, end, (float)sample / settings.samplesPerCorner);

        // The signed offset of one edge, with the widening of that side included. An inset larger
        // than the room gives the centre line, not the opposite side.
        float Edge(float distance, int side, float inset) =>
            side * Math.Max(0f, maxLateralOffset + road.GetWideningExtraAtDistance(distance, side) - inset);
    }

    /// <summary>The stretches before, between and after the corner lines. They do not wrap round a loop.</summary>
    public static List<BridgeRacingLine> BuildBridges(RaceTrack road, IReadOnlyList<CornerRacingLine> cornerLines, int samplesPerBridge)
    {
        List<BridgeRacingLine> bridges = [];
        if (road == null || cornerLines is not { Count: > 0 }) return bridges;
        int samples = Math.Max(3, samplesPerBridge);
        for (int gap = 0; gap <= cornerLines.Count; gap++)
        {
            // Before the first corner the bridge holds that corner's opening offset from distance
            // 0, and after the last it holds the closing offset to the road's end. The copied
            // world position is out of date, but just the distance and offset are read from it.
            var start = gap > 0 ? cornerLines[gap - 1].points[^1] : cornerLines[0].points[0] with { distance = 0f };
            var end = gap < cornerLines.Count ? cornerLines[gap].points[0] : start with { distance = road.SplineLength };
            // Corner lines that touch or overlap need no bridge, and a negative length is dropped
            // here too.
            if (end.distance - start.distance <= 0.1f) continue;
            var points = Enumerable.Range(0, samples + 1).Select(i => (float)i / samples).Select(share => PointAt(road,
                Maths.Lerp(start.distance, end.distance, share), Maths.SmoothStep(start.lateralOffset, end.lateralOffset, share)));
            bridges.Add(new BridgeRacingLine(start.distance, end.distance, [.. points]));
        }
        return bridges;
    }

    public static float GetTargetOffset(CornerRacingLine line, float distance) => OffsetAlong(line.points, distance);

    public static float GetDeviation(CornerRacingLine line, float distance, float actualOffset) =>
        Math.Abs(actualOffset - GetTargetOffset(line, distance));

    /// <summary>The offset of a run of points at a distance; the end values hold beyond its ends.</summary>
    public static float OffsetAlong(List<RacingLinePoint> points, float distance)
    {
        if (points is not { Count: > 0 }) return 0f;
        if (distance <= points[0].distance) return points[0].lateralOffset;
        if (distance >= points[^1].distance) return points[^1].lateralOffset;
        // Needs distances in rising order. The wanted distance stays above low's and at or below
        // high's: among points at 0, 10, 20 and 30 m, 17 m narrows to the pair 10 and 20, and the
        // share is 0.7.
        int low = 0, high = points.Count - 1;
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            if (points[middle].distance < distance) low = middle;
            else high = middle;
        }
        return Maths.Lerp(points[low].lateralOffset, points[high].lateralOffset,
            Share(distance, points[low].distance, points[high].distance));
    }

    /// <summary>Gives unset values their defaults and holds the others in range.</summary>
    public static void NormalizeSettings(ref RacingLineSettings settings)
    {
        settings.leadInDistance = Math.Max(0f, settings.leadInDistance);
        settings.samplesPerCorner = Math.Max(3, settings.samplesPerCorner);
        settings.edgeInset = Math.Max(0f, settings.edgeInset);
        // Zero counts as unset for the three widths, so a line along the centre cannot be asked
        // for with 0; a tiny positive share comes close.
        settings.entryWidth = settings.entryWidth <= 0f ? 0.8f : Math.Min(settings.entryWidth, 1f);
        settings.apexDepth = settings.apexDepth <= 0f ? 0.9f : Math.Min(settings.apexDepth, 1f);
        settings.exitWidth = settings.exitWidth <= 0f ? 0.7f : Math.Min(settings.exitWidth, 1f);
        settings.lateApexBias = Maths.Clamp01(settings.lateApexBias);
        if (settings.neighborEaseRange <= 0f) settings.neighborEaseRange = 35f;
        // Zero passes also means unset, so smoothing cannot be switched off through this setting.
        if (settings.smoothingPasses < 1) settings.smoothingPasses = 3;
    }

    /// <summary>How much of its width a line keeps beside a neighbouring corner: a quarter when they touch.</summary>
    public static float NeighborScale(float gap, float range) => range <= 0f ? 1f : 0.25f + 0.75f * Maths.SmoothStep(gap / range);

    /// <summary>
    /// Two S-shaped eases that meet at the apex. From -3.6 m at 80 m to 4 m at an apex at 110 m,
    /// the halfway point at 95 m gives 0.2 m.
    /// </summary>
    public static float TargetOffsetAt(
        float distance, float easeInStart, float apexDistance, float exitDistance, float entryOffset, float apexOffset, float exitOffset)
    {
        if (distance <= easeInStart) return entryOffset;
        if (distance >= exitDistance) return exitOffset;
        return distance <= apexDistance
            ? Maths.SmoothStep(entryOffset, apexOffset, Share(distance, easeInStart, apexDistance))
            : Maths.SmoothStep(apexOffset, exitOffset, Share(distance, apexDistance, exitDistance));
    }

    /// <summary>
    /// A pull of two thirds makes each new value the plain mean of itself and its two neighbours:
    /// 0, 0, 3, 0, 0 becomes 0, 1, 1, 1, 0 after one pass.
    /// </summary>
    public static void SmoothOffsets(float[] values, int passes) => Relax(values, passes, pull: 2f / 3f);

    public static Vector3 SampleWorldPoint(RaceTrack road, float distance, float lateralOffset)
    {
        // Where the road has no point to give, the offset is ignored and the centre it handed out
        // is returned.
        if (!road.GetPointAtDistance(distance, out var centre, out _, out var right)) return centre;
        return centre + RaceTrack.SurfaceRight(right, road.GetCrossSlopeAtDistance(distance)) * lateralOffset;
    }

    /// <summary>Pulls every inner value towards the mean of its two neighbours, pass after pass.</summary>
    internal static void Relax(float[] values, int passes, float pull)
    {
        for (int pass = 0; pass < passes && values.Length > 2; pass++)
        {
            // Holds the left neighbour's value from before this pass, so the result does not
            // depend on the direction of the walk. The first and last values are never written,
            // which keeps the ends of a line in place.
            float before = values[0];
            for (int i = 1; i < values.Length - 1; i++)
                (before, values[i]) = (values[i], Maths.Lerp(values[i], (before + values[i + 1]) / 2f, pull));
        }
    }

    internal static RacingLinePoint PointAt(RaceTrack road, float distance, float offset) =>
        new(distance, offset, SampleWorldPoint(road, distance, offset));

    /// <summary>
    /// The floor of a millimetre avoids a division by zero when both ends coincide.
    /// </summary>
    static float Share(float distance, float from, float to) => Maths.Clamp01((distance - from) / Math.Max(0.001f, to - from));

    /// <summary>
    /// Index i gives the gap ahead of corner i, and i + 1 the gap after it. The outermost corners
    /// get infinity, so they keep their full width and lead-in.
    /// </summary>
    static float GapBefore(IReadOnlyList<CornerInfo> corners, int index) =>
        index > 0 && index < corners.Count ? corners[index].entryDistance - corners[index - 1].exitDistance : float.PositiveInfinity;
}

/*
 * Finds a road's corners by measuring how quickly its heading turns, and offers parts of that
 * search as separate helpers. Analyze builds a Scan, which samples and smooths the curvature once,
 * and then walks along it: NextTurning finds where a turn begins, FollowTurn where it ends, and
 * TryMakeCorner rejects what is too short or too gentle. The remaining corners are joined where
 * they nearly touch, and their severities, until then peak curvatures, are scaled to the sharpest
 * one. The class keeps nothing between calls.
 */
namespace Vantor.Track;

/// <summary>Cuts a road into corners by its curvature seen from above: radians a metre, positive to the driver's right.</summary>
public static class CornerAnalyzer
{
    /// <summary>One corner, in driven distances.</summary>
    public struct CornerInfo(float entryDistance, float apexDistance, float exitDistance, int direction, float severity)
    {
        /// <summary>
        /// In what Analyze returns, the entry is never past the apex, nor the apex past the exit;
        /// joining corners keeps that order.
        /// </summary>
        public float entryDistance = entryDistance, apexDistance = apexDistance, exitDistance = exitDistance;

        /// <summary>+1 to the right, -1 to the left.</summary>
        public int direction = direction;

        /// <summary>0 to 1, where 1 is the sharpest corner of the road.</summary>
        public float severity = severity;
    }

    const float LeastTurnDegrees = 22f;
    const float ReversalRadians = 0.13962634f;      // turning back by 8 degrees ends a corner
    const float StraightMetres = 12f;               // and so does a straight this long

    /// <summary>
    /// The angle between the road's flattened headings at two points a step apart, divided by that
    /// step: 0.06 radians over 3 metres gives 0.02. A point that the road can't give, or a heading
    /// so steep that flattening leaves almost nothing of it, counts as straight.
    /// </summary>
    public static float SampleCurvature(RaceTrack road, float distance, float step)
    {
        if (!road.GetPointAtDistance(distance, out _, out var here, out _)) return 0f;
        if (!road.GetPointAtDistance(distance + step, out _, out var ahead, out _)) return 0f;
        here.Y = ahead.Y = 0f;
        if (here.LengthSquared() < 1e-4f || ahead.LengthSquared() < 1e-4f) return 0f;
        return MathF.Atan2(Vector3.Cross(here, ahead).Y, Vector3.Dot(here, ahead)) / Math.Max(step, 0.01f);
    }

    /// <summary>The road's corners in driving order. A step or threshold of 0 or less is taken from the shared settings.</summary>
    public static List<CornerInfo> Analyze(RaceTrack road, float sampleStep, float curvatureThreshold)
    {
        List<CornerInfo> corners = [];
        if (road == null) return corners;
        var settings = CornerVisualizerSettings.InForce;
        float step = Math.Max(sampleStep > 0f ? sampleStep : settings.cornerSampleStep, 0.5f);
        float threshold = curvatureThreshold > 0f ? curvatureThreshold : settings.curvatureThreshold;
        if (road.SplineLength <= step) return corners;

        var scan = new Scan(road, step, threshold);
        for (int start = scan.NextTurning(0); start < scan.Count;)
        {
            int end = scan.FollowTurn(start, out int resume);
            if (scan.TryMakeCorner(start, end, out var corner)) corners.Add(corner);
            // Both values lie beyond start, so each round moves forward and the loop ends.
            start = scan.NextTurning(Math.Max(end + 1, resume));
        }
        // With a step of 3 metres, corners of one direction that are up to 6 metres apart become
        // one.
        MergeAdjacentCorners(corners, Math.Max(4f, 2f * step));
        NormalizeSeverities(corners);
        return corners;
    }

    /// <summary>A copy smoothed with a triangular window; the ends repeat.</summary>
    public static float[] SmoothCurvatures(float[] curvatures, int radius)
    {
        var smoothed = new float[curvatures.Length];
        for (int i = 0; i < curvatures.Length; i++)
        {
            float sum = 0f, weights = 0f;
            for (int offset = -radius; offset <= radius; offset++)
            {
                // A radius of 2 weighs the samples 1, 2, 3, 2, 1, so a lone spike of 0.009 leaves
                // 0.003 in its place.
                float weight = radius - Math.Abs(offset) + 1;
                sum += weight * curvatures[Math.Clamp(i + offset, 0, curvatures.Length - 1)];
                weights += weight;
            }
            smoothed[i] = weights > 0f ? sum / weights : curvatures[i];
        }
        return smoothed;
    }

    /// <summary>
    /// Both end samples count, and turns to opposite sides cancel out. Ten samples of 0.02 at a
    /// step of 3 metres make 0.6 radians, about 34 degrees.
    /// </summary>
    public static float AccumulateSignedTurnDegrees(float[] curvatures, int startIndex, int endIndex, float sampleStep) =>
        endIndex < startIndex ? 0f : float.RadiansToDegrees(curvatures[startIndex..(endIndex + 1)].Sum() * sampleStep);

    /// <summary>
    /// Opposite turns add up here instead of cancelling. The range is checked first because Average
    /// throws on an empty sequence.
    /// </summary>
    public static float AverageAbsoluteCurvature(float[] curvatures, int startIndex, int endIndex) =>
        endIndex < startIndex ? 0f : curvatures[startIndex..(endIndex + 1)].Average(MathF.Abs);

    /// <summary>Joins close neighbours that turn the same way; the sharper one gives the apex.</summary>
    public static void MergeAdjacentCorners(List<CornerInfo> corners, float mergeGapDistance)
    {
        // Only neighbours in the list are compared, so the corners must come in driving order.
        for (int i = 0; i < corners.Count - 1;)
        {
            CornerInfo first = corners[i], next = corners[i + 1];
            if (next.direction != first.direction || next.entryDistance - first.exitDistance > mergeGapDistance)
            {
                i++;
                continue;
            }
            var sharper = next.severity > first.severity ? next : first;
            corners[i] = sharper with
            {
                entryDistance = first.entryDistance,
                exitDistance = Math.Max(first.exitDistance, next.exitDistance),
            };
            // The index stays put after a join, so the widened corner is next compared with its
            // new neighbour and a whole chain can become one.
            corners.RemoveAt(i + 1);
        }
    }

    public static void NormalizeSeverities(List<CornerInfo> corners)
    {
        // Peaks of 0.02 and 0.05 become 0.4 and 1. Without a positive severity the list stays as
        // it is, which also avoids a division by zero.
        float sharpest = corners.Aggregate(0f, (most, corner) => Math.Max(most, corner.severity));
        if (sharpest <= 0f) return;
        for (int i = 0; i < corners.Count; i++)
            corners[i] = corners[i] with { severity = Maths.Clamp01(corners[i].severity / sharpest) };
    }

    /// <summary>The first corner that holds a distance, its lead-in included, or -1.</summary>
    public static int FindCornerAt(IReadOnlyList<CornerInfo> corners, float distance, float leadInDistance)
    {
        // Where a lead-in reaches back into the corner before, the earlier corner wins. With
        // corners at 100 to 140 and 150 to 180 and a lead-in of 15, a distance of 138 belongs to
        // the first.
        for (int i = 0; i < corners.Count; i++)
            if (distance >= corners[i].entryDistance - leadInDistance && distance <= corners[i].exitDistance) return i;
        return -1;
    }

    /// <summary>The smoothed curvature of one road, and the rules that find turns in it.</summary>
    sealed class Scan
    {
        readonly float[] curvature;
        readonly float length, step, threshold, turningFrom;

        public Scan(RaceTrack road, float step, float threshold)
        {
            (length, this.step, this.threshold) = (road.SplineLength, step, threshold);
            // Turning starts at a quarter of the threshold, so that a corner takes in its gentle
            // ends: 0.004 gives 0.001.
            turningFrom = Math.Max(0.00075f, 0.25f * threshold);
            // One sample more than there are steps covers both ends of the road. 100 metres at a
            // step of 3 make 35 samples, and Distance holds the last at 100 instead of 102.
            var sampled = new float[Math.Max(2, (int)MathF.Ceiling(length / step) + 1)];
            for (int i = 0; i < sampled.Length; i++) sampled[i] = SampleCurvature(road, Distance(i), step);
            curvature = SmoothCurvatures(sampled, 2);
        }

        public int Count => curvature.Length;

        public int NextTurning(int from)
        {
            while (from < Count && Math.Abs(curvature[from]) < turningFrom) from++;
            return from;
        }

        /// <summary>The last sample of the turn that begins at a sample, and where the search for the next one goes on.</summary>
        public int FollowTurn(int start, out int resume)
        {
            int straightSamples = Math.Max(2, (int)MathF.Ceiling(StraightMetres / step));
            int direction = Direction(start), end = start, reversalStart = -1;
            float reversed = 0f;
            for (resume = start + 1; resume < Count; resume++)
            {
                float turning = curvature[resume] * direction;
                // Turning the first way again wipes out a pending reversal, so a brief wiggle
                // stays inside the corner.
                if (turning >= turningFrom) (end, reversalStart, reversed) = (resume, -1, 0f);
                else if (turning <= -turningFrom)
                {
                    if (reversalStart < 0) reversalStart = resume;
                    // The turning is negative here, so this adds to the angle turned back. At 0.01
                    // radians a metre and a step of 3 metres, the fifth such sample passes the
                    // limit.
                    reversed -= step * turning;
                    if (reversed < ReversalRadians) continue;
                    // The next search goes back to where the reversal began, or the opposite
                    // corner would lose its first metres.
                    resume = reversalStart;
                    break;
                }
                else if (resume - end > straightSamples) break;
            }
            return end;
        }

        /// <summary>
        /// The corner is filled in even when the answer is false. Its severity is still the peak
        /// curvature in radians a metre. For a threshold of 0.004 the average must reach 0.0034 and
        /// the peak 0.005; an absorbed wiggle raises that average but lowers the total turn.
        /// </summary>
        public bool TryMakeCorner(int start, int end, out CornerInfo corner)
        {
            int direction = Direction(start), apex = start;
            for (int i = start; i <= end; i++)
                if (curvature[i] * direction > curvature[apex] * direction) apex = i;
            float peak = curvature[apex] * direction;
            corner = new CornerInfo(Distance(start), Distance(apex), Distance(end), direction, peak);
            return AverageAbsoluteCurvature(curvature, start, end) >= 0.85f * threshold
                && peak >= 1.25f * threshold
                && corner.exitDistance - corner.entryDistance >= Math.Max(6f, 2f * step)
                && Math.Abs(AccumulateSignedTurnDegrees(curvature, start, end, step)) >= LeastTurnDegrees;
        }

        int Direction(int sample) => curvature[sample] >= 0f ? 1 : -1;
        float Distance(int sample) => Math.Min(step * sample, length);
    }
}

namespace Vantor.Bakery.Levels;

// The edge is how far the roadside reaches: what the nodes wish for, less what other stretches and tight bends leave room for.
public sealed partial class LevelGeometry
{
    const float LeastRoadside = 1f;

    // The edges as last stored, by segment: an update compares with them to find the sectors that changed.
    readonly List<float[]> segmentEdgeLeft = [], segmentEdgeRight = [];
    float[] edgeLeft = [], edgeRight = [];

    /// <summary>How much road before and after a stretch can influence its edges.</summary>
    public float EdgeReach => Settings.smoothWindow * 3f + Settings.hardCap / MathF.Max(Settings.maxEdgeSlope, 0.05f) + 10f;

    /// <summary>Two samples this far apart in plan are the same stretch of road while their route gap stays within the result.</summary>
    public static float OtherStretchRoute(float planReach) => planReach * 1.5f + 20f;

    public float Edge(int i, int side) => side < 0 ? edgeLeft[i] : edgeRight[i];

    /// <summary>Where the clear verge ends and the forest begins.</summary>
    public float Clear(int i, int side) =>
        MathF.Max(samples[i].Width(side), MathF.Min(samples[i].ClearWant(side), Edge(i, side) - Settings.minRibbonBand));

    public Vector2 WallPlan(int i, int side) => samples[i].Beside(side, Edge(i, side) + Settings.wallGap);

    /// <summary>Half the distance to the nearest other stretch on a side; the largest float when none is in reach.</summary>
    public float MidlineToOtherStretch(int i, int side, float reach)
    {
        var (left, right) = Midlines(i, reach);
        return side < 0 ? left : right;
    }

    public float CapAt(int i, int side) => side < 0 ? RawCaps(i).left : RawCaps(i).right;

    public void CopyEdges(List<float> left, List<float> right)
    {
        left.Clear();
        left.AddRange(edgeLeft);
        right.Clear();
        right.AddRange(edgeRight);
    }

    /// <summary>Solves the edges of a run of samples and returns how many samples that took, with those around the run.</summary>
    public int SolveEdges(int first, int count)
    {
        if (count == 0) return 0;
        int leading = SamplesWithin(first, -1, EdgeReach);
        int total = leading + count + SamplesWithin(Wrap(first + count - 1), 1, EdgeReach);
        int[] sequence = [.. Enumerable.Range(first - leading, total).Select(Wrap)];
        float[] steps = [.. sequence.Select((sample, k) => k == 0 ? 0f : Step(sequence[k - 1], sample))];
        (float left, float right)[] caps = [.. sequence.Select(RawCaps)];

        foreach (int side in Sides.Both)
        {
            float[] solved = SolveSide(sequence, steps, [.. caps.Select(cap => side < 0 ? cap.left : cap.right)], side);
            for (int k = leading; k < leading + count; k++) (side < 0 ? edgeLeft : edgeRight)[sequence[k]] = solved[k];
        }
        return total;
    }

    /// <summary>How many samples it takes to walk a plan distance forward (1) or back (-1), as far as the road goes.</summary>
    public int SamplesWithin(int from, int direction, float reach)
    {
        int taken = 0;
        for (float walked = 0f; walked < reach && taken < SampleCount; taken++)
        {
            int next = Wrap(from + direction);
            if (next == from) break;
            walked += Step(from, next);
            from = next;
        }
        return taken;
    }

    /// <summary>Remembers a segment's edges and tells whether they changed.</summary>
    public bool StoreEdge(int segment) => Store(edgeLeft, segmentEdgeLeft, segment) | Store(edgeRight, segmentEdgeRight, segment);

    public void StoreEdges(int firstSegment, int count)
    {
        for (int s = firstSegment; s < firstSegment + count; s++) StoreEdge(s);
    }

    bool Store(float[] edges, List<float[]> stored, int segment)
    {
        Span<float> now = edges.AsSpan(segmentStart[segment], SegmentSampleCount(segment));
        if (stored[segment] != null && now.SequenceEqual(stored[segment])) return false;
        stored[segment] = now.ToArray();
        return true;
    }

    void RestoreEdges(int segment)
    {
        if (segmentEdgeLeft[segment]?.Length != SegmentSampleCount(segment)) return;
        segmentEdgeLeft[segment].CopyTo(edgeLeft, segmentStart[segment]);
        segmentEdgeRight[segment].CopyTo(edgeRight, segmentStart[segment]);
    }

    float[] SolveSide(int[] sequence, float[] steps, float[] caps, int side)
    {
        var edges = new float[sequence.Length];
        for (int k = 0; k < edges.Length; k++)
        {
            ref RoadSample sample = ref samples[sequence[k]];
            float allowed = MathF.Min(WantWithClear(sample, side), LeastNearby(caps, steps, k));
            edges[k] = MathF.Max(sample.Width(side) + LeastRoadside, allowed);
        }
        for (int k = 1; k < edges.Length; k++) edges[k] = MathF.Min(edges[k], edges[k - 1] + Settings.maxEdgeSlope * steps[k]);
        for (int k = edges.Length - 1; k > 0; k--) edges[k - 1] = MathF.Min(edges[k - 1], edges[k] + Settings.maxEdgeSlope * steps[k]);
        return edges;
    }

    float LeastNearby(float[] caps, float[] steps, int k)
    {
        float least = caps[k], behind = 0f, ahead = 0f;
        for (int j = k; j > 0 && (behind += steps[j]) <= Settings.smoothWindow; j--) least = MathF.Min(least, caps[j - 1]);
        for (int j = k + 1; j < caps.Length && (ahead += steps[j]) <= Settings.smoothWindow; j++) least = MathF.Min(least, caps[j]);
        return least;
    }

    float WantWithClear(in RoadSample sample, int side) => sample.ClearWant(side) > sample.Width(side)
        ? MathF.Max(sample.Want(side), sample.ClearWant(side) + Settings.minRibbonBand)
        : sample.Want(side);

    (float left, float right) RawCaps(int i)
    {
        var (left, right) = Midlines(i, Settings.otherRoadMargin + Settings.hardCap);
        left = MathF.Min(Settings.hardCap, left - Settings.otherRoadMargin);
        right = MathF.Min(Settings.hardCap, right - Settings.otherRoadMargin);

        int before = Wrap(i - 1), after = Wrap(i + 1);
        if (before == i || after == i) return (left, right);
        float turn = RoadFrame.Turn(samples[before].forward, samples[after].forward);
        if (MathF.Abs(turn) <= 0.00001f) return (left, right);

        float insideBend = Settings.bendRadiusShare * (Step(before, i) + Step(i, after)) / MathF.Abs(turn);
        return turn > 0f ? (left, MathF.Min(right, insideBend)) : (MathF.Min(left, insideBend), right);
    }

    (float left, float right) Midlines(int i, float reach)
    {
        float left = float.MaxValue, right = float.MaxValue;
        Vector2 here = samples[i].Plan, toRight = samples[i].right.XZ;
        foreach (int j in Neighbours(i, 2f * reach))
        {
            Vector2 offset = samples[j].Plan - here;
            float gap = offset.Length();
            if (RouteGap(i, j) <= OtherStretchRoute(gap)) continue;
            float lateral = Vector2.Dot(toRight, offset);
            if (lateral > 0f) right = MathF.Min(right, gap / 2f);
            if (lateral < 0f) left = MathF.Min(left, gap / 2f);
        }
        return (left, right);
    }
}

using System.Diagnostics;

namespace Vantor.Bakery.Levels;

public sealed partial class LevelGeometry
{
    const int NodeInfluence = 2;    // segments on each side of a node that move with it

    RoadNode[] snapshot = [];

    /// <summary>Samples the whole road. The set, which may be missing, receives every sector.</summary>
    public EditReport RebuildAll(ISet<int> dirtySectors = null)
    {
        long started = Stopwatch.GetTimestamp();
        segmentSamples.Clear();
        segmentEdgeLeft.Clear();
        segmentEdgeRight.Clear();
        for (int s = 0; s < Data.SegmentCount; s++)
        {
            segmentSamples.Add(SampleSegment(s));
            segmentEdgeLeft.Add(null);
            segmentEdgeRight.Add(null);
        }
        Flatten();
        BuildSectors();
        SolveEdges(0, SampleCount);
        StoreEdges(0, SegmentCount);
        GatherEnds(null);
        snapshot = [.. Data.nodes];

        dirtySectors?.Clear();
        dirtySectors?.UnionWith(Enumerable.Range(0, sectors.Count));
        return Report(SegmentCount, SampleCount, sectors.Count, started) with { structural = true };
    }

    /// <summary>Follows the edits made to the nodes since the last build and fills the set with the sectors to mesh again.</summary>
    public EditReport Update(ISet<int> dirtySectors)
    {
        if (StructureChanged()) return RebuildAll(dirtySectors);

        long started = Stopwatch.GetTimestamp();
        dirtySectors.Clear();
        HashSet<int> changed = ChangedSegments();
        if (changed.Count == 0) return new EditReport { totalSegments = SegmentCount, totalSamples = SampleCount };

        HashSet<int> affected = Resample(changed);
        int solved = Runs(affected).Sum(SolveRun);
        foreach (int segment in affected)
        {
            if (StoreEdge(segment) || changed.Contains(segment)) MarkWithSeam(segment, dirtySectors);
        }
        GatherEnds(dirtySectors);
        snapshot = [.. Data.nodes];
        return Report(changed.Count, solved, dirtySectors.Count, started);
    }

    EditReport Report(int resampled, int solved, int dirty, long started) => new()
    {
        segmentsResampled = resampled,
        edgeSamplesSolved = solved,
        sectorsDirty = dirty,
        totalSegments = SegmentCount,
        totalSamples = SampleCount,
        milliseconds = Stopwatch.GetElapsedTime(started).TotalMilliseconds,
    };

    bool StructureChanged() =>
        Data.nodes.Count != snapshot.Length
        || Data.SegmentCount != SegmentCount
        || Data.nodes.Where((node, n) => node.id != snapshot[n].id || node.sectorStart != snapshot[n].sectorStart).Any();

    static bool Same(RoadNode a, RoadNode b) =>
        Vector3.DistanceSquared(a.position, b.position) < 1e-10f && a with { position = b.position, bankGrip = b.bankGrip } == b;

    HashSet<int> ChangedSegments()
    {
        HashSet<int> changed = [];
        for (int n = 0; n < snapshot.Length; n++)
        {
            if (Same(Data.nodes[n], snapshot[n])) continue;
            for (int s = n - NodeInfluence; s <= n + NodeInfluence; s++)
            {
                if (WrapSegment(s) >= 0) changed.Add(WrapSegment(s));
            }
        }
        return changed;
    }

    /// <summary>Samples the changed segments anew and returns all whose edges can feel it, from the old place or the new.</summary>
    HashSet<int> Resample(HashSet<int> changed)
    {
        float reach = (Settings.hardCap + Settings.otherRoadMargin) * 2f + 1f;
        float oldLength = Length;
        HashSet<int> affected = [.. changed];
        AddNeighbours(changed, reach, affected);
        foreach (int s in changed) segmentSamples[s] = SampleSegment(s);
        Flatten();
        AddNeighbours(changed, reach, affected);

        // A longer or shorter road changes which samples count as the same stretch.
        affected.UnionWith(ExpandAlongRoute(changed, OtherStretchRoute(reach) + MathF.Abs(Length - oldLength) + 1f));
        return ExpandAlongRoute(affected, EdgeReach);
    }

    void AddNeighbours(HashSet<int> segments, float reach, HashSet<int> into)
    {
        foreach (int s in segments)
        {
            for (int k = 0; k < SegmentSampleCount(s); k++) into.UnionWith(Neighbours(segmentStart[s] + k, reach).Select(SegmentOf));
        }
    }

    HashSet<int> ExpandAlongRoute(HashSet<int> segments, float metres)
    {
        HashSet<int> wider = [.. segments];
        foreach (int from in segments)
        {
            foreach (int direction in Sides.Both)
            {
                float walked = 0f;
                for (int k = 1; k <= SegmentCount && walked < metres && WrapSegment(from + direction * k) is >= 0 and int s; k++)
                {
                    wider.Add(s);
                    walked += SegmentLength(s);
                }
            }
        }
        return wider;
    }

    /// <summary>Cuts a set into runs of consecutive segments; a run may pass the seam of a loop.</summary>
    IEnumerable<(int first, int count)> Runs(HashSet<int> segments)
    {
        if (segments.Count == SegmentCount) return [(0, SegmentCount)];
        return segments
            .Where(s => !segments.Contains(WrapSegment(s - 1)))
            .Select(s => (s, Enumerable.Range(s, SegmentCount).TakeWhile(next => segments.Contains(WrapSegment(next))).Count()));
    }

    int SolveRun((int first, int count) run)
    {
        int last = WrapSegment(run.first + run.count - 1);
        int count = segmentStart[last] + SegmentSampleCount(last) - segmentStart[run.first];
        return SolveEdges(segmentStart[run.first], count < 1 ? count + SampleCount : count);
    }

    /// <summary>A segment's first sample is also the last of the sector before it.</summary>
    void MarkWithSeam(int segment, ISet<int> dirtySectors)
    {
        dirtySectors.Add(sectorOfSegment[segment]);
        if (WrapSegment(segment - 1) is >= 0 and int before) dirtySectors.Add(sectorOfSegment[before]);
    }

    /// <summary>-1 beyond the ends of an open road.</summary>
    int WrapSegment(int s) => Loop ? (s % SegmentCount + SegmentCount) % SegmentCount : s >= 0 && s < SegmentCount ? s : -1;
}

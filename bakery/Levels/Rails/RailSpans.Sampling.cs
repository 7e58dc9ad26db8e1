/*
 * Turns the anchors of one line into evenly spaced samples and sorts these by how they lie to the
 * road. ResolveLine drives it: it places the anchors, takes each gap's curve points from a cache
 * or samples them anew, appends them to the level's shared list, then finds tangents, states and
 * crossings before the pieces are laid. Later steps change the samples in place through SamplesOf,
 * so their order matters. The cache outlives Clear, while the other lists are filled again on each
 * Resolve.
 */
namespace Vantor.Bakery.Levels;

// From a line's anchors to its samples, and what the road makes of them.
public static partial class RailSpans
{
    /// <summary>
    /// Expects the style to be set and at least two anchors, both of which Resolve sees to.
    /// </summary>
    static void ResolveLine(int record, RailLine source, IRailRoad road)
    {
        // The ranges begin at the present ends of the shared lists, so nothing of another line may
        // be added until this one is finished.
        var line = new Line
        {
            record = record,
            kind = source.kind,
            first = Samples.Count,
            anchorFirst = AnchorPoints.Count,
            anchorCount = source.anchors.Count,
        };
        foreach (RailAnchor anchor in source.anchors)
        {
            // An anchor keeps its own position if it is not tied, if there is no road, or if the
            // road cannot place it.
            bool tied = anchor.onRoad && road != null;
            AnchorPoints.Add(tied && road.AnchorWorld(anchor.node, anchor.offset, anchor.lateral, anchor.height, out var world)
                ? world
                : anchor.position);
        }

        if (!Level.cache.TryGetValue(source.id, out var segments)) Level.cache[source.id] = segments = [];
        int gaps = source.anchors.Count - 1;
        while (segments.Count < gaps) segments.Add(new Segment());
        // Segments are matched to gaps by their place. An anchor inserted early in the line shifts
        // those behind it, whose keys then differ and have them sampled again.
        segments.RemoveRange(gaps, segments.Count - gaps);
        for (int gap = 0; gap < gaps; gap++)
        {
            var (a, b, c, d) = PointsRound(line, gap);
            uint key = Key(a, b, c, d);
            Segment segment = segments[gap];
            // A new segment has the key 0, which Key never returns.
            if (segment.key != key || segment.points.Count == 0)
            {
                SampleSegment(a, b, c, d, segment.points);
                segment.key = key;
                Level.lastResampled++;
                Level.totalResampled++;
            }
            Level.lastSegments++;
            AnchorDistances.Add(line.length);
            // Append copies the points, so the lowering at crossings later on does not reach the
            // cache.
            foreach (Vector3 point in segment.points) Append(ref line, point, gap);
            // Each gap leaves out its end, which the next one starts with; only the last gap has
            // to add it.
            if (gap == gaps - 1) Append(ref line, c, gap);
        }
        // Brings the distances to one for each anchor, so that the two lists share their indexes.
        AnchorDistances.Add(line.length);

        // FindCrossings needs tangents for its angle and states to find the runs. It then changes
        // heights, so the tangents are worked out a second time.
        FindTangents(line);
        FindStates(line, source, road);
        FindCrossings(line, Lines.Count);
        FindTangents(line);
        // Line is a struct and the list gets a copy, so its length and counts must be final here.
        // FindCrossings was given this index in advance.
        Lines.Add(line);
        AddPieces(Lines.Count - 1);
    }

    /// <summary>The ends of a gap with the anchors before and after them; beyond the line's ends they are mirrored.</summary>
    static (Vector3 A, Vector3 B, Vector3 C, Vector3 D) PointsRound(in Line line, int gap)
    {
        // For a first gap from 0 to 10 the point before it is -10. Since four points shape a gap,
        // moving one anchor changes the keys of up to four gaps.
        Vector3 b = AnchorPoints[line.anchorFirst + gap], c = AnchorPoints[line.anchorFirst + gap + 1];
        return (gap > 0 ? AnchorPoints[line.anchorFirst + gap - 1] : 2f * b - c, b, c,
            gap + 2 < line.anchorCount ? AnchorPoints[line.anchorFirst + gap + 2] : 2f * c - b);
    }

    /// <summary>Never 0, which marks a gap that was not sampled yet.</summary>
    static uint Key(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        uint h = BuildHash.Basis;
        foreach (Vector3 point in (ReadOnlySpan<Vector3>)[a, b, c, d]) BuildHash.MixF(ref h, point);
        return Math.Max(h, 1u);
    }

    /// <summary>Even steps from the second point up to, but without, the third.</summary>
    static void SampleSegment(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, List<Vector3> into)
    {
        into.Clear();
        // Four steps a metre, so 30 m between the anchors give 120; under 2 m the least of 8
        // holds, and over 256 m the cap.
        int steps = (int)Maths.Clamp(MathF.Ceiling(4f * Vector3.Distance(p1, p2)), 8f, 1024f);
        var dense = new Vector3[steps + 1];
        var length = new float[steps + 1];
        float turn = 0f;
        for (int f = 0; f <= steps; f++)
        {
            dense[f] = RoadCurve.Evaluate(p0, p1, p2, p3, (float)f / steps);
            if (f > 0) length[f] = length[f - 1] + Vector3.Distance(dense[f], dense[f - 1]);
            if (f > 1) turn += Angle(dense[f - 1] - dense[f - 2], dense[f] - dense[f - 1]);
        }

        const float Slack = 1e-4f;
        float total = length[^1];
        // A gap 30 m long that turns 20 degrees needs 12 steps for its length and 5 for its turn,
        // so it gets 12. Steps are even in length, so MaxTurn limits the turn on average, not at
        // each step. Slack keeps rounding from adding a step.
        int count = Math.Max(Math.Max(Maths.CeilToInt(turn / MaxTurn - Slack), Maths.CeilToInt(total / MaxStep - Slack)), 1);
        for (int i = 0, k = 0; i < count; i++)
        {
            // Targets only grow, so k moves on from where it stood. The last target is below the
            // total, which leaves the end point out.
            float target = total * i / count;
            while (k + 2 < dense.Length && length[k + 1] < target) k++;
            into.Add(Vector3.Lerp(dense[k], dense[k + 1], Maths.InverseLerp(length[k], length[k + 1], target)));
        }
    }

    /// <summary>
    /// In degrees. Directions without length count as no turn, and the clamp keeps rounding from
    /// giving Acos a value outside its range.
    /// </summary>
    static float Angle(Vector3 from, Vector3 to)
    {
        float lengths = from.Length() * to.Length();
        return lengths < 1e-15f ? 0f : MathF.Acos(Maths.ClampSigned(Vector3.Dot(from, to) / lengths)) * Maths.Rad2Deg;
    }

    static void Append(ref Line line, Vector3 point, int gap)
    {
        // The first sample has nothing to measure from, as the last one in the list may belong to
        // another line.
        if (line.count > 0) line.length += Vector3.Distance(point, Samples[^1].position);
        Samples.Add(new Sample { position = point, distance = line.length, segment = gap, sector = -1 });
        line.count++;
    }

    static void FindTangents(in Line line)
    {
        var samples = SamplesOf(line);
        for (int i = 0; i < samples.Length; i++)
        {
            // Taken across both neighbours; at the line's ends the sample itself stands in for the
            // missing one.
            Vector3 run = samples[Math.Min(i + 1, samples.Length - 1)].position - samples[Math.Max(i - 1, 0)].position;
            samples[i].tangent = run.NormalizedOr(Vector3.Forward);
        }
    }

    /// <summary>
    /// Three passes whose order counts: the road gives a first state, the line's spans override it,
    /// and bed and ribbons are then cleared wherever the result is not Track.
    /// </summary>
    static void FindStates(in Line line, RailLine source, IRailRoad road)
    {
        RailKind kind = Style?.Kind(line.kind) ?? default;
        foreach (ref Sample sample in SamplesOf(line))
        {
            sample.state = RailState.Outside;
            if (road == null || !road.Near(sample.position, Reach, out var near)) continue;
            (sample.sector, sample.road) = (near.sector, near);
            // At 2 m above the asphalt a sample is a crossing; at 5 m it goes on to the next test,
            // and a bridge span may still claim it.
            if (near.lateral < near.roadHalf && MathF.Abs(near.rise) < CrossingRise) sample.state = RailState.Crossing;
            else if (near.lateral <= near.forestEdge - EdgeClear)
            {
                sample.state = RailState.Track;
                sample.ribbons = near.lateral + kind.bedWidth / 2f > near.clear;
            }
        }

        // An empty kind has strip 0, so only the test of the width keeps it from having a bed.
        bool hasBed = kind.bedWidth > 0f && kind.bedStrip >= 0;
        foreach (ref Sample sample in SamplesOf(line)) sample.bed = hasBed;
        foreach (RailSpan span in source.spans.Where(span => span.length > 0f))
        {
            if (span.anchor < 0 || span.anchor >= line.anchorCount) continue;
            float from = AnchorDistances[line.anchorFirst + span.anchor] + span.offset, to = from + span.length;
            foreach (ref Sample sample in SamplesOf(line))
            {
                if (sample.distance < from || sample.distance > to) continue;
                // Bare takes the bed and leaves the state alone. Where other spans overlap, the
                // later one in the list wins.
                if (span.kind == RailSpanKind.Bare) sample.bed = false;
                else
                    sample.state = span.kind switch
                    {
                        RailSpanKind.Bridge => RailState.Bridge,
                        RailSpanKind.Tunnel => RailState.Tunnel,
                        _ => RailState.Hidden,
                    };
            }
        }
        foreach (ref Sample sample in SamplesOf(line))
            if (sample.state != RailState.Track) sample.bed = sample.ribbons = false;
    }

    static void FindCrossings(in Line line, int index)
    {
        const float LeastBlend = 0.5f;
        // The lower limit keeps the division by blend below from meeting zero.
        float blend = MathF.Max(LeastBlend, (Style ?? new RailStyle()).crossingBlend);
        var samples = SamplesOf(line);
        for (int start = 0; start < samples.Length; start++)
        {
            if (samples[start].state != RailState.Crossing) continue;
            int end = start;
            while (end + 1 < samples.Length && samples[end + 1].state == RailState.Crossing) end++;

            ref readonly Sample middle = ref samples[start + (end - start) / 2];
            float angle = Angle(middle.tangent.Flat, middle.road.forward.Flat), enter = samples[start].distance, leave = samples[end].distance;
            // The angle is folded to at most 90 degrees, so 150 becomes 30 and the direction of
            // travel does not matter.
            Crossings.Add(new Crossing(index, line.first + start, line.first + end, enter, leave, middle.road.along,
                MathF.Min(angle, 180f - angle), middle.road.sample));
            foreach (ref Sample sample in samples)
            {
                float away = MathF.Max(MathF.Max(enter - sample.distance, sample.distance - leave), 0f);
                if (sample.sector < 0 || away >= blend) continue;
                // The share is whole inside the crossing and fades to nothing at the blend
                // distance. A share of 0.25 on a rise of 2 m lowers the rail by 0.5 m and leaves
                // 1.5 m, which is stored so that a second crossing close by works on what remains.
                float share = Maths.SmoothStep(1f - away / blend);
                sample.position.Y -= sample.road.rise * share;
                sample.road.rise *= 1f - share;
            }
            start = end;
        }
    }
}

/*
 * Turns the road's nodes into the flat run of samples that edges, gathers and queries work on.
 * SampleSegment chooses how many samples a segment gets, places them on the curve and takes their
 * remaining values from Carry. Flatten then joins the segments into one array, puts stored edges
 * back, measures the route and rebuilds the grid, so it must follow any resampling and come before
 * edges are solved. BuildSectors groups the segments and runs only in a full rebuild.
 */
namespace Vantor.Bakery.Levels;

public sealed partial class LevelGeometry
{
    const float TangentProbe = 0.01f, TurnProbe = 0.02f;    // shares of a segment

    RoadSample[] SampleSegment(int s)
    {
        RoadNode p0 = ControlNode(s, 0), p1 = ControlNode(s, 1), p2 = ControlNode(s, 2), p3 = ControlNode(s, 3);
        Vector3 leaving = Flat(Position(s, TurnProbe) - p1.position), arriving = Flat(p2.position - Position(s, 1f - TurnProbe));
        // Rounding can push the dot product of two unit vectors just past 1, where Acos would give
        // NaN.
        float turn = float.RadiansToDegrees(MathF.Acos(Math.Clamp(Vector3.Dot(leaving, arriving), -1f, 1f)));
        int byLength = (int)MathF.Ceiling(Vector3.Distance(p1.position, p2.position) / Settings.maxSampleStep);
        // The stricter limit wins: 25 m at 4 m a step asks for 7 steps, a 90 degree turn at 5
        // degrees a step for 18, so 18 are made. At least 1 keeps t from becoming 0/0 when two
        // nodes coincide.
        int steps = Math.Max(1, Math.Max(byLength, (int)MathF.Ceiling(turn / Settings.maxSampleTurn)));

        // Samples stop short of t = 1 because the next segment begins there; the last segment of
        // an open road has no successor and adds that sample itself.
        bool endsRoad = !Loop && s == Data.SegmentCount - 1;
        var made = new RoadSample[endsRoad ? steps + 1 : steps];
        for (int i = 0; i < made.Length; i++)
        {
            float t = (float)i / steps;
            Vector3 forward = Flat(Tangent(s, t));
            made[i] = Carry(p0, p1, p2, p3, t) with
            {
                position = Position(s, t),
                forward = forward,
                right = new(forward.Z, 0f, -forward.X),
            };
        }
        return made;
    }

    /// <summary>Amounts are interpolated between the nodes; switches and kinds hold from the segment's first node.</summary>
    static RoadSample Carry(RoadNode p0, RoadNode p1, RoadNode p2, RoadNode p3, float t)
    {
        // The result stays between the values at p1 and p2; p0 and p3 only shape the way from one
        // to the other.
        float Blend(NodeValue value) => RoadCurve.EvaluateScalar(value(p0), value(p1), value(p2), value(p3), t);

        return new RoadSample
        {
            widthLeft = Blend((in n) => n.widthLeft),
            widthRight = Blend((in n) => n.widthRight),
            bank = Blend((in n) => n.bank),
            wantLeft = Blend((in n) => n.outerLeft),
            wantRight = Blend((in n) => n.outerRight),
            clearLeft = Blend((in n) => n.clearLeft),
            clearRight = Blend((in n) => n.clearRight),
            shrinkLeft = Blend((in n) => n.ribbonShrinkLeft),
            shrinkRight = Blend((in n) => n.ribbonShrinkRight),
            gatherLeft = Blend((in n) => n.ribbonGatherLeft),
            gatherRight = Blend((in n) => n.ribbonGatherRight),
            laneLeft = Blend((in n) => n.laneLeft),
            laneRight = Blend((in n) => n.laneRight),
            paintWear = Blend((in n) => n.paintWear),
            patches = Blend((in n) => n.patches),
            wallLeft = Blend((in n) => n.wallLeft),
            wallRight = Blend((in n) => n.wallRight),
            dropLeft = Blend((in n) => n.dropLeft),
            dropRight = Blend((in n) => n.dropRight),
            apronLeft = Math.Clamp(Blend((in n) => n.apronLeft), 0f, 1f),
            apronRight = Math.Clamp(Blend((in n) => n.apronRight), 0f, 1f),
            riseLeft = Blend((in n) => n.riseLeft),
            riseRight = Blend((in n) => n.riseRight),
            centerLine = p1.centerLine,
            antiSkid = p1.antiSkid,
            decelBars = p1.decelBars,
            guides = p1.guides,
            approachDots = p1.approachDots,
            edgeLeft = p1.edgeLeft,
            edgeRight = p1.edgeRight,
            wallStyleLeft = p1.wallStyleLeft,
            wallStyleRight = p1.wallStyleRight,
            delineators = p1.delineators,
            groundLeft = p1.groundLeft,
            groundRight = p1.groundRight,
            faceLeft = p1.faceLeft,
            faceRight = p1.faceRight,
            faceHeightLeft = p1.faceHeightLeft,
            faceHeightRight = p1.faceHeightRight,
        };
    }

    delegate float NodeValue(in RoadNode node);

    /// <summary>
    /// Past the ends of an open road the end node repeats, while a loop wraps: with 4 nodes, s = 0
    /// and k = 0 give node 0 or node 3.
    /// </summary>
    RoadNode ControlNode(int s, int k) => Data.nodes[RoadCurve.ControlIndex(s, k, Data.nodes.Count, Loop)];

    Vector3 Position(int s, float t) => RoadCurve.Evaluate(
        ControlNode(s, 0).position, ControlNode(s, 1).position, ControlNode(s, 2).position, ControlNode(s, 3).position, t);

    Vector3 Tangent(int s, float t) => PositionAcrossNodes(s, t + TangentProbe) - PositionAcrossNodes(s, t - TangentProbe);

    /// <summary>
    /// A probe past a node continues in the neighbouring segment, so the tangent at t = 0 runs from
    /// 0.99 of the previous segment to 0.01 of this one. At the ends of an open road Evaluate
    /// clamps t, which leaves a one-sided difference.
    /// </summary>
    Vector3 PositionAcrossNodes(int s, float t)
    {
        int count = Data.SegmentCount;
        if (t > 1f && (Loop || s < count - 1)) return Position((s + 1) % count, t - 1f);
        if (t < 0f && (Loop || s > 0)) return Position((s + count - 1) % count, t + 1f);
        return Position(s, t);
    }

    /// <summary>
    /// Plan heading at unit length; a vertical or zero vector has none and gets +Z instead of a
    /// division by zero.
    /// </summary>
    static Vector3 Flat(Vector3 v)
    {
        float length = v.XZ.Length();
        return length > 0.000001f ? new Vector3(v.X / length, 0f, v.Z / length) : Vector3.UnitZ;
    }

    /// <summary>Lays the segments' samples end to end and measures them.</summary>
    void Flatten()
    {
        // Needs a new array each time: gatherSegmentStart still refers to the old one, which
        // GatherEnds compares with this layout.
        segmentStart = new int[SegmentCount];
        int total = 0;
        for (int s = 0; s < SegmentCount; s++)
        {
            segmentStart[s] = total;
            total += segmentSamples[s].Length;
        }
        if (total != samples.Length)
        {
            samples = new RoadSample[total];
            distance = new float[total];
            Array.Resize(ref edgeLeft, total);
            Array.Resize(ref edgeRight, total);
        }
        for (int s = 0; s < SegmentCount; s++)
        {
            // Starts may have shifted, so each segment's stored edges move to its new place. A
            // segment with a new sample count gets nothing back and relies on SolveEdges.
            segmentSamples[s].CopyTo(samples, segmentStart[s]);
            RestoreEdges(s);
        }
        // Solving edges reads both route distances and the grid, so both must match the new
        // samples first.
        Measure();
        grid.Build(samples, total);
    }

    /// <summary>
    /// Sums straight 3D gaps, with distance[0] staying 0. Four samples on the corners of a 10 m
    /// square give 0, 10, 20, 30 and, on a loop, a Length of 40.
    /// </summary>
    void Measure()
    {
        for (int i = 1; i < samples.Length; i++)
            distance[i] = distance[i - 1] + Vector3.Distance(samples[i - 1].position, samples[i].position);
        Length = samples.Length == 0 ? 0f : distance[^1];
        if (Loop && samples.Length > 1) Length += Vector3.Distance(samples[^1].position, samples[0].position);
    }

    /// <summary>
    /// Segment 0 opens a sector whatever its node says, so sectors[^1] exists. Five segments with a
    /// sector start at node 3 give sectors of 3 and 2 segments.
    /// </summary>
    void BuildSectors()
    {
        sectors.Clear();
        sectorOfSegment = new int[SegmentCount];
        for (int s = 0; s < SegmentCount; s++)
        {
            if (s == 0 || Data.nodes[s].sectorStart) sectors.Add(new Sector { startNodeId = Data.nodes[s].id, firstSegment = s });
            sectors[^1] = sectors[^1] with { segmentCount = sectors[^1].segmentCount + 1 };
            sectorOfSegment[s] = sectors.Count - 1;
        }
    }
}

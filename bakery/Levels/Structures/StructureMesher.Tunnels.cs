namespace Vantor.Bakery.Levels;

// The bore of a tunnel: a lining with an arched roof, and the shell that hides it from outside.
public sealed partial class StructureMesher
{
    const float ShortestTunnel = 1f;
    const float FloorLip = 0.3f;    // how far the floor reaches under the ground before the portal
    const float UnderLip = 0.14f;    // under the asphalt's edge lies the floor, on which the lining stands

    /// <summary>A cross-section of the bore from the left foot over the arch to the right foot. Normals look into it.</summary>
    sealed class Profile
    {
        public readonly List<Vector3> Inner = [], Outer = [], Normal = [];
        public float Crown;                         // above the road's middle
        public float[] ArcInner = [], ArcOuter = [];

        public void Add(Vector3 point, Vector3 normal, float thickness)
        {
            Inner.Add(point);
            Normal.Add(normal);
            Outer.Add(point - normal * thickness);
        }

        public void Measure() => (ArcInner, ArcOuter) = (Arcs(Inner), Arcs(Outer));

        static float[] Arcs(List<Vector3> points)
        {
            var arc = new float[points.Count];
            for (int k = 1; k < arc.Length; k++) arc[k] = arc[k - 1] + Vector3.Distance(points[k - 1], points[k]);
            return arc;
        }
    }

    void BuildTunnel(in StructureSpans.Span span)
    {
        if (span.end - span.start < ShortestTunnel) return;
        float depth = style.portalDepth, previousAlong = 0f;
        Profile previous = null;
        foreach (float along in InsertRow(InsertRow(Rows(span.start - depth, span.end + depth), span.start), span.end))
        {
            var station = At(along);
            Profile current = ProfileAt(station);
            current.Measure();
            if (previous != null)
            {
                owner = (previousAlong + along) / 2f;
                BuildSlice(At(previousAlong), previous, station, current, inside: span.start < owner && owner < span.end);
            }
            (previous, previousAlong) = (current, along);
        }
        BuildPortal(span.start - depth, -1);
        BuildPortal(span.end + depth, 1);
        CloseFloor(span.start - depth - FloorLip, span.start - depth + edges.transition);
        CloseFloor(span.end + depth - edges.transition, span.end + depth + FloorLip);
        if (span.lamps != NoLamps) TunnelLamps(span);
    }

    /// <summary>Behind a portal that no wall leads up to the gutters only begin. Till they are whole, this lies between road and lining.</summary>
    void CloseFloor(float from, float to)
    {
        List<float> rows = Rows(from, to);
        foreach (var (a0, a1) in rows.Zip(rows.Skip(1)))
        {
            owner = (a0 + a1) / 2f;
            foreach (int side in Sides.Both)
            {
                Corner Beside(float along, float reach)
                {
                    var s = At(along);
                    return new(Edge(s, side) + Out(s, side) * reach - Vector3.Up * UnderLip, new(along, reach - UnderLip), -UnderLip);
                }
                Face4(Sub.Portal, Vector3.Up, Beside(a0, 0f), Beside(a1, 0f), Beside(a1, GutterRun), Beside(a0, GutterRun), height: true);
            }
        }
    }

    void BuildSlice(in Station s0, Profile from, in Station s1, Profile to, bool inside)
    {
        float y0 = s0.center.Y, y1 = s1.center.Y, a0 = s0.along, a1 = s1.along;
        for (int i = 0; i + 1 < from.Inner.Count; i++)
        {
            int Lining(Profile p, int k, float along, float y) =>
                Vert(p.Inner[k], p.Normal[k], new(along, p.ArcInner[k]), new(p.Inner[k].Y - y, 1f));

            Quad(inside ? Sub.Lining : Sub.Portal, Lining(from, i, a0, y0), Lining(from, i + 1, a0, y0), Lining(to, i, a1, y1),
                Lining(to, i + 1, a1, y1), from.Normal[i] + from.Normal[i + 1] + to.Normal[i] + to.Normal[i + 1]);
            if (!inside) continue;

            Vector3 outward = -(from.Normal[i] + to.Normal[i + 1]).Normalized();
            int Shell(Profile p, int k, float along, float y) =>
                Vert(p.Outer[k], outward, new(along, p.ArcOuter[k]), new(p.Outer[k].Y - y, 1f));

            Quad(Sub.Lining, Shell(from, i, a0, y0), Shell(from, i + 1, a0, y0), Shell(to, i, a1, y1), Shell(to, i + 1, a1, y1), outward);
        }
    }

    /// <summary>The walls stand on the floor behind the gutters, and half an ellipse spans them in the banked plane of the road.</summary>
    Profile ProfileAt(in Station s)
    {
        int segments = Maths.Clamp(style.roofSegments, 4, 24);
        Vector3 across = Flat(s.across), leftWall = Edge(s, -1) + Out(s, -1) * GutterRun, rightWall = Edge(s, 1) + Out(s, 1) * GutterRun;
        Vector3 foot = Vector3.Up * -UnderLip, spring = Vector3.Up * style.wallHeight;
        Vector3 half = (rightWall - leftWall) / 2f, middle = (leftWall + rightWall) / 2f + spring;
        float span = half.Length(), rise = span * style.archRise;

        var profile = new Profile { Crown = middle.Y + rise - s.center.Y };
        profile.Add(leftWall + foot, across, style.shellThickness);
        for (int k = 0; k <= segments; k++)
        {
            var (sin, cos) = MathF.SinCos(Maths.Pi - Maths.Pi * k / segments);
            Vector3 inward = -(half.Normalized() * (cos / MathF.Max(span, 0.01f)) + Vector3.Up * (sin / MathF.Max(rise, 0.01f))).Normalized();
            profile.Add(middle + half * cos + Vector3.Up * (rise * sin), k == 0 ? across : k == segments ? -across : inward,
                style.shellThickness);
        }
        profile.Add(rightWall + foot, -across, style.shellThickness);
        return profile;
    }

    /// <summary>Makes sure that a row stands exactly at a distance, moving one that is all but there.</summary>
    static List<float> InsertRow(List<float> rows, float along)
    {
        const float same = 0.05f;
        int at = rows.FindIndex(row => row > along - same);
        if (at < 0) return rows;
        if (rows[at] < along + same) rows[at] = along;
        else rows.Insert(at, along);
        return rows;
    }
}

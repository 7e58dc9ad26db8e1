/*
 * Turns a cluster of crossings into holes: an ellipse in the skin, and for each separate piece of
 * skin under it a triangle to fix the patch to. FitHoles leads: it picks FitClosedLoop or
 * FitPartialLoop by the cluster's open ends, collects the triangles with Covering, splits them
 * into islands by shared corners and adds one hole per island to the caller's list. Lengths are in
 * the surface's own units; unit says how many metres one of them is, so limits in metres are
 * divided by it.
 */
namespace Vantor.Car.Decals;

// The ellipse that a pipe leaves in the skin, and where a patch for it is fixed.
public static partial class ExhaustExitFinder
{
    /// <summary>
    /// SameFacing is a cosine, so skin may tilt up to 60 degrees from the cluster's normal.
    /// LeastAxis is in the surface's units, not in metres.
    /// </summary>
    const float CoplanarToleranceMetres = 0.03f, MaxPipeRadiusMetres = 0.2f, MinArcDegrees = 100, SameFacing = 0.5f, LeastAxis = 1e-5f;

    readonly record struct Ellipse(Vector3 Center, Vector3 Major, float SemiMajor, float SemiMinor);

    /// <summary>A bumper and the panel below it are cut separately, since no skin joins them.</summary>
    static void FitHoles(int index, CarDecalSurface surface, List<BodyTri> near, Cluster cluster, float unit, List<Hole> holes)
    {
        // No hole is added if the fit fails or the ellipse is next to nothing.
        if ((cluster.OpenEnds == 0 ? FitClosedLoop(cluster) : FitPartialLoop(cluster, unit)) is not { } ellipse) return;
        if (ellipse.SemiMajor < LeastAxis || ellipse.SemiMinor < LeastAxis) return;
        // Twice, because the margin is wanted on both sides. With a unit of 0.01 metres, a margin
        // of 0.005 metres adds 1 to the width.
        float margin = 2 * HoleMarginMetres / unit;
        float width = 2 * ellipse.SemiMajor * HoleScale + margin, height = 2 * ellipse.SemiMinor * HoleScale + margin;

        var data = surface.Data!;
        // These are places in near, not triangle numbers. Half the longer side is the reach in
        // every direction.
        var covering = Covering(near, cluster, ellipse.Center, Math.Max(width, height) / 2, CoplanarToleranceMetres / unit);
        int[] island = [.. Enumerable.Range(0, covering.Count)];
        var owners = new Dictionary<int, int>();
        for (int i = 0; i < covering.Count; i++)
        {
            for (int corner = 0; corner < 3; corner++)
            {
                // Corners are compared by their Weld entry, so triangles on both sides of a seam
                // still count as joined. The first triangle to use a point owns it, and later ones
                // join its island.
                int point = data.Weld[data.Triangles[3 * near[covering[i]].Ordinal + corner]];
                if (owners.TryGetValue(point, out int owner)) island[Root(island, i)] = Root(island, owner);
                else owners[point] = i;
            }
        }
        foreach (var members in Enumerable.Range(0, covering.Count).GroupBy(i => Root(island, i)))
        {
            // The island's triangle that comes closest to the ellipse's centre, which need not lie
            // on the island at all.
            BodyTri anchor = members.Select(i => near[covering[i]])
                .MinBy(triangle => Vector3.DistanceSquared(PointOf(triangle, ClosestBarycentric(ellipse.Center, triangle)), ellipse.Center));
            Vector3 weights = ClosestBarycentric(ellipse.Center, anchor), normal = anchor.Normal;
            // The patch's width runs along the long axis, laid into the anchor's plane. If nothing
            // is left of it there, the generator's own zero direction serves and the rotation is
            // 0.
            Vector3 zero = GeodesicDecalGenerator.GeneratorZeroTangent(normal), across = ellipse.Major.ProjectOnPlane(normal).NormalizedOr(zero);
            // What is left from the anchor point to the centre. Kept as OffsetU and OffsetV along
            // the patch's own axes, it lets patches on different islands line up as one ellipse.
            // The part along the normal is dropped.
            Vector3 off = ellipse.Center - PointOf(anchor, weights);
            holes.Add(new Hole
            {
                SurfaceIndex = index,
                TriangleIndex = anchor.Ordinal,
                Barycentric = weights,
                Width = width,
                Height = height,
                RotationDegrees = zero.SignedAngle(across, normal),
                OffsetU = Vector3.Dot(off, across),
                OffsetV = Vector3.Dot(off, Vector3.Cross(across, normal)),
                LocalCenter = ellipse.Center,
                ExitDot = cluster.ExitDot,
                OpenEnds = cluster.OpenEnds,
            });
        }
    }

    /// <summary>
    /// Takes near triangles that face like the cluster, lie within depth of its plane and come
    /// within reach of the centre. The other wall of a double skin fails the first test if it faces
    /// the opposite way.
    /// </summary>
    static List<int> Covering(List<BodyTri> near, Cluster cluster, Vector3 center, float reach, float depth)
    {
        List<int> covering = [];
        for (int i = 0; i < near.Count; i++)
        {
            if (Vector3.Dot(near[i].Normal, cluster.Normal) < SameFacing) continue;
            Vector3 off = PointOf(near[i], ClosestBarycentric(center, near[i])) - center;
            if (Math.Abs(Vector3.Dot(off, cluster.Normal)) <= depth && off.ProjectOnPlane(cluster.Normal).Length() <= reach) covering.Add(i);
        }
        // Triangles that the pipe really crosses belong in any case, even if they failed a test
        // above; those already in are not added twice.
        covering.AddRange(cluster.BodyTris.Distinct().Except([.. covering]));
        return covering;
    }

    /// <summary>
    /// Looks at the points along the cluster's normal, finds the direction in which they spread
    /// most and measures their extent along it and across it.
    /// </summary>
    static Ellipse? FitClosedLoop(Cluster cluster)
    {
        Vector3 n = cluster.Normal, u = Vector3.Cross(n, AwayFrom(n)).Normalized(), v = Vector3.Cross(n, u);
        Vector3 middle = cluster.Points.Aggregate(Vector3.Add) / cluster.Points.Count;
        float xx = 0, yy = 0, xy = 0;
        foreach (Vector3 point in cluster.Points)
        {
            float x = Vector3.Dot(point - middle, u), y = Vector3.Dot(point - middle, v);
            (xx, yy, xy) = (xx + x * x, yy + y * y, xy + x * y);
        }
        // Half the angle of the doubled mixed sum gives the direction of greatest spread. With xx
        // = 1, yy = 9 and xy = 0, the angle is 180 degrees, its half is 90, and the long axis is
        // v.
        var (sine, cosine) = MathF.SinCos(MathF.Atan2(2 * xy, xx - yy) / 2);
        Vector3 major = u * cosine + v * sine, minor = Vector3.Cross(n, major);
        (float Middle, float Half) Span(Vector3 axis)
        {
            float low = cluster.Points.Min(point => Vector3.Dot(point - middle, axis)), high = cluster.Points.Max(point => Vector3.Dot(point - middle, axis));
            // The middle between the extremes, not the mean, is the centre, so crowded points on
            // one side do not pull it over.
            return ((low + high) / 2, (high - low) / 2);
        }
        var (along, across) = (Span(major), Span(minor));
        return new Ellipse(middle + major * along.Middle + minor * across.Middle, major, along.Half, across.Half);
    }

    /// <summary>A pipe that leaves at the edge of a panel: its circle is found across the pipe, then slid onto the skin.</summary>
    static Ellipse? FitPartialLoop(Cluster cluster, float unit)
    {
        Vector3 axis = cluster.Axis, n = cluster.Normal, e1 = Vector3.Cross(axis, AwayFrom(axis)).Normalized(), e2 = Vector3.Cross(axis, e1);
        Vector3 middle = cluster.Points.Aggregate(Vector3.Add) / cluster.Points.Count;
        (double X, double Y)[] flat = [.. cluster.Points.Select(point => ((double)Vector3.Dot(point - middle, e1), (double)Vector3.Dot(point - middle, e2)))];
        // Points almost on a line give a huge circle; the limit in metres refuses it.
        if (FitCircle(flat) is not var (x, y, radius) || radius * unit > MaxPipeRadiusMetres) return null;

        double[] angles = [.. flat.Select(point => Math.Atan2(point.Y - y, point.X - x)).Order()];
        // The gap that runs over from the last angle to the first. For crossings at 10, 60 and 130
        // degrees it is 240, the largest, so the arc covers 120 and is enough.
        double gap = angles[0] + Math.Tau - angles[^1];
        for (int i = 1; i < angles.Length; i++) gap = Math.Max(gap, angles[i] - angles[i - 1]);
        if ((Math.Tau - gap) * Maths.Rad2Deg < MinArcDegrees) return null;

        float facing = Vector3.Dot(axis, n);
        if (Math.Abs(facing) < 1e-4f) return null;
        Vector3 center = middle + e1 * (float)x + e2 * (float)y;
        // Moves the centre along the pipe until it lies in the skin's plane through the middle of
        // the points. This divides by facing, hence the check before it.
        center += axis * (Vector3.Dot(middle - center, n) / facing);
        // The pipe's direction as seen in the skin's plane. For a pipe that leaves straight it
        // vanishes, and any direction will do for a circle.
        Vector3 major = axis - n * facing;
        major = major.LengthSquared() > 1e-8f ? major.Normalized() : Vector3.Cross(n, AwayFrom(n)).Normalized();
        // A slanting cut stretches the circle only along the long axis: at a facing of 0.5 it is
        // twice the radius.
        return new Ellipse(center, major, (float)radius / Math.Abs(facing), (float)radius);
    }

    /// <summary>
    /// Fits x² + y² + first·x + second·y + third = 0 by least squares, solved with determinants.
    /// Points (1, 0), (3, 0), (2, 1) and (2, -1) give -4, 0 and 3, so the centre is (2, 0) and the
    /// radius the root of 4 - 3, which is 1.
    /// </summary>
    static (double X, double Y, double Radius)? FitCircle((double X, double Y)[] points)
    {
        double xx = 0, yy = 0, xy = 0, sx = 0, sy = 0, zx = 0, zy = 0, z = 0, n = points.Length;
        foreach (var (x, y) in points)
        {
            double square = x * x + y * y;
            xx += x * x;
            yy += y * y;
            xy += x * y;
            sx += x;
            sy += y;
            (zx, zy, z) = (zx + square * x, zy + square * y, z + square);
        }
        static double Determinant(double a, double b, double c, double d, double e, double f, double g, double h, double i) =>
            a * (e * i - f * h) - b * (d * i - f * g) + c * (d * h - e * g);
        double whole = Determinant(xx, xy, sx, xy, yy, sy, sx, sy, n);
        // Points on one line fix no circle and make this determinant vanish.
        if (Math.Abs(whole) < 1e-18) return null;
        double first = Determinant(-zx, xy, sx, -zy, yy, sy, -z, sy, n) / whole;
        double second = Determinant(xx, -zx, sx, xy, -zy, sy, sx, -z, n) / whole;
        double third = Determinant(xx, xy, -zx, xy, yy, -zy, sx, sy, -z) / whole;
        double squared = first * first / 4 + second * second / 4 - third;
        return squared > 0 ? (-first / 2, -second / 2, Math.Sqrt(squared)) : null;
    }

    /// <summary>
    /// A direction that is surely not parallel to the given unit vector, so that their cross
    /// product does not vanish.
    /// </summary>
    static Vector3 AwayFrom(Vector3 direction) => Math.Abs(direction.Y) < 0.9f ? Vector3.Up : Vector3.Right;

    static Vector3 PointOf(in BodyTri triangle, Vector3 weights) => triangle.A * weights.X + triangle.B * weights.Y + triangle.C * weights.Z;

    /// <summary>
    /// Shares of the triangle's point nearest to another: the corners are ruled out first, then the
    /// edges, and what remains lies over the inside. The order matters, since each test counts on
    /// the earlier ones having failed.
    /// </summary>
    static Vector3 ClosestBarycentric(Vector3 point, in BodyTri triangle)
    {
        Vector3 ab = triangle.B - triangle.A, ac = triangle.C - triangle.A, ap = point - triangle.A;
        Vector3 bp = point - triangle.B, cp = point - triangle.C;
        float d1 = Vector3.Dot(ab, ap), d2 = Vector3.Dot(ac, ap), d3 = Vector3.Dot(ab, bp), d4 = Vector3.Dot(ac, bp);
        float d5 = Vector3.Dot(ab, cp), d6 = Vector3.Dot(ac, cp);
        if (d1 <= 0 && d2 <= 0) return Vector3.UnitX;
        if (d3 >= 0 && d4 <= d3) return Vector3.UnitY;
        if (d6 >= 0 && d5 <= d6) return Vector3.UnitZ;
        float vc = d1 * d4 - d3 * d2, vb = d5 * d2 - d1 * d6, va = d3 * d6 - d5 * d4;
        // d1 - d3 is the squared length of ab. With ab 4 long and the point above 1, d1 is 4 and
        // d3 is -12, so B's share is 4 / 16 = 0.25.
        if (vc <= 0 && d1 >= 0 && d3 <= 0) return new(1 - d1 / (d1 - d3), d1 / (d1 - d3), 0);
        if (vb <= 0 && d2 >= 0 && d6 <= 0) return new(1 - d2 / (d2 - d6), 0, d2 / (d2 - d6));
        if (va <= 0 && d4 >= d3 && d5 >= d6) return new(0, 1 - (d4 - d3) / (d4 - d3 + d5 - d6), (d4 - d3) / (d4 - d3 + d5 - d6));
        float sum = va + vb + vc;
        return new Vector3(va, vb, vc) / sum;
    }
}

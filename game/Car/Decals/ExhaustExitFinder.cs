using System.Runtime.CompilerServices;
using Vantor.BodySculpt;
using Vantor.Car.Look;

namespace Vantor.Car.Decals;

/// <summary>
/// Finds where exhaust pipes pass through a car's painted skin: every pipe edge is cut with the skin, the cuts are joined into
/// loops, and an ellipse is laid round each loop. All places are in the space of the surface's mesh.
/// </summary>
public static partial class ExhaustExitFinder
{
    const float MaxExitAngleDegrees = 50, HoleScale = 1.3f;
    const float HoleMarginMetres = 0.012f, SculptReachMetres = 0.2f, HoleReachMetres = 0.08f, ShiftMarginMetres = 0.05f;
    const int MinCrossings = 4;

    static readonly float MinExitDot = MathF.Cos(MaxExitAngleDegrees * Maths.Deg2Rad);
    static readonly ConditionalWeakTable<Mesh, PipeData> Pipes = [];

    /// <summary>An opening in one connected piece of the skin.</summary>
    public struct Hole
    {
        public int SurfaceIndex, TriangleIndex;
        public Vector3 Barycentric;

        /// <summary>The ellipse's whole axes, and the turn of the first one as stickers count it.</summary>
        public float Width, Height, RotationDegrees;

        /// <summary>Where its middle lies from the anchor, along the two axes.</summary>
        public float OffsetU, OffsetV;
        public Vector3 LocalCenter;

        /// <summary>1 for a pipe that leaves straight out.</summary>
        public float ExitDot;

        /// <summary>0 where the whole pipe passes through the skin.</summary>
        public int OpenEnds;
    }

    /// <summary>A triangle of the skin near a pipe, sculpted if the body is.</summary>
    readonly record struct BodyTri(int Ordinal, Vector3 A, Vector3 B, Vector3 C, Vector3 Normal)
    {
        public Bounds Box => Bounds.Around([A, B, C]);
    }

    /// <summary>Appends the openings of all pipes in all painted surfaces.</summary>
    /// <param name="body">Null for the factory shape.</param>
    public static void Find(CarDecalSurfaces surfaces, IReadOnlyList<MeshRenderer> pipes, Resident? body, List<Hole> holes)
    {
        if (!surfaces.IsAlive() || pipes == null || holes == null) return;
        foreach (var (index, surface) in surfaces.Surfaces.Index())
        {
            if (surface is not { IsValid: true, IsPaint: true, Data.Triangles.Length: >= 3 }) continue;
            var shape = ShapeOf(surface, body);
            foreach (var pipe in pipes)
            {
                if (MeshOf(pipe) is { } mesh && Pipes.GetValue(mesh, static made => new PipeData(made)) is { Edges.Count: > 0 } data)
                    FindOnSurface(index, surface, shape, pipe.Node, data, holes);
            }
        }
    }

    /// <summary>
    /// How far the exhaust has to move with a sculpted body: across the way out as far as the body does on average, along it as far
    /// as it comes out at most.
    /// </summary>
    public static Vector3 MeasureSculptShift(CarDecalSurfaces surfaces, IReadOnlyList<MeshRenderer> pipes, Resident body, Vector3 exitAxis)
    {
        if (!surfaces.IsAlive() || pipes == null || !body.IsAlive()) return Vector3.Zero;
        Vector3 axis = exitAxis.Normalized(), sum = Vector3.Zero;
        float outermost = float.MinValue;
        int count = 0;
        foreach (var surface in surfaces.Surfaces)
        {
            if (surface is not { IsValid: true, IsPaint: true, Data: { } data } || ShapeOf(surface, body) is not { } shape) continue;
            Bounds? around = null;
            foreach (var pipe in pipes)
            {
                if (MeshOf(pipe) is not { } mesh) continue;
                Bounds box = mesh.Bounds.Transformed(ToSurface(pipe.Node, surface));
                if (around is { } known) box.Encapsulate(known);
                around = box;
            }
            if (around is not { } near) continue;
            near = near.Grown(ShiftMarginMetres / MetresPerUnit(surface));
            foreach (int corner in data.Triangles)
            {
                if (!near.Contains(data.Vertices[corner])) continue;
                Vector3 moved = surface.Transform.VectorToWorld(shape.Apply(data.Vertices[corner], corner) - data.Vertices[corner]);
                sum += moved;
                outermost = Math.Max(outermost, Vector3.Dot(axis, moved));
                count++;
            }
        }
        if (count == 0) return Vector3.Zero;
        Vector3 mean = sum / count;
        return mean + axis * (Math.Max(outermost, 0) - Vector3.Dot(axis, mean));
    }

    static Mesh? MeshOf(MeshRenderer pipe) => pipe.IsAlive() ? CarDetail.MeshOf(pipe, CarDetailLevel.Race).OrNull() : null;

    static Matrix4x4 ToSurface(Node pipe, CarDecalSurface surface) => pipe.LocalToWorld * surface.Transform.WorldToLocal;

    static float MetresPerUnit(CarDecalSurface surface) =>
        Math.Max(Vector3.Dot(Vector3.Abs(surface.Transform.Scale), Vector3.One) / 3, 1e-6f);

    /// <summary>Null for a surface in its factory shape.</summary>
    static BodySculptShape? ShapeOf(CarDecalSurface surface, Resident? body)
    {
        var shape = new BodySculptShape();
        shape.Prepare(body, surface.BodyPart, CarDecalSurface.Version);
        return shape.Deforming ? shape : null;
    }

    static void FindOnSurface(int index, CarDecalSurface surface, BodySculptShape? shape, Node pipe, PipeData data, List<Hole> holes)
    {
        float unit = MetresPerUnit(surface);
        Matrix4x4 toSurface = ToSurface(pipe, surface);
        Vector3[] places = Array.ConvertAll(data.Positions, place => Vector3.Transform(place, toSurface));
        Bounds box = Bounds.Around(places);
        var near = TrianglesNear(surface.Data!, shape, box, unit);
        if (near.Count == 0) return;

        var crossings = Cross(data, places, near);
        if (crossings.Count < MinCrossings) return;
        foreach (var loop in Join(data, crossings, near, toSurface)) FitHoles(index, surface, near, loop, unit, holes);
    }

    static List<BodyTri> TrianglesNear(GeodesicDecalGenerator.SurfaceData data, BodySculptShape? shape, Bounds pipe, float unit)
    {
        Bounds reach = pipe.Grown((shape == null ? HoleReachMetres : SculptReachMetres) / unit), shapedReach = pipe.Grown(HoleReachMetres / unit);
        List<BodyTri> near = [];
        for (int i = 0; i + 2 < data.Triangles.Length; i += 3)
        {
            int ia = data.Triangles[i], ib = data.Triangles[i + 1], ic = data.Triangles[i + 2];
            Vector3 a = data.Vertices[ia], b = data.Vertices[ib], c = data.Vertices[ic];
            if (!reach.Intersects(Bounds.Around([a, b, c]))) continue;
            if (shape != null)
            {
                (a, b, c) = (shape.Apply(a, ia), shape.Apply(b, ib), shape.Apply(c, ic));
                if (!shapedReach.Intersects(Bounds.Around([a, b, c]))) continue;
            }
            Vector3 normal = Vector3.Cross(b - a, c - a);
            if (normal.LengthSquared() >= 1e-20f) near.Add(new BodyTri(i / 3, a, b, c, normal / normal.Length()));
        }
        return near;
    }
}

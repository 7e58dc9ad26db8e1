/*
 * Drapes flat triangles of paint over the ground mesh. GatherGround must run first, as it fills
 * the shared vertex lists and sorts the ground's triangles into square cells in plan. Paint looks
 * up the triangles under a piece of paint and cuts the piece to each, and Vertex takes height,
 * normal and colour from that one ground triangle.
 */
namespace Vantor.Bakery.Levels;

// Each triangle of paint is cut along the ground's own triangles and lifted a little off them.
public sealed partial class GroundPaintMesher
{
    const float MinArea = 1e-6f, WeldGrid = 1e-4f, BucketSize = 2f;

    /// <summary>On steeper ground the lift grows no more.</summary>
    const float SteepestNormal = 0.3f;

    readonly record struct Brush(int Side, float Lift, Vector3 Colour);

    readonly record struct GroundTri(int i0, int i1, int i2, int side);

    readonly List<Vector3> gV = [], gN = [], gC = [];
    readonly List<GroundTri> groundTris = [];
    /// <summary>
    /// The ground triangle is part of the key, so pieces share vertices within one ground triangle
    /// but not across its edges.
    /// </summary>
    readonly Dictionary<(double X, double Z, Color32 Colour, int Tri), int> weld = [];
    ILookup<Int2, int> bucketTris;

    double CellArea, PaintArea;
    int Clipped;

    void GatherGround(IEnumerable<Mesh> meshes)
    {
        foreach (Mesh mesh in meshes.Where(mesh => mesh is { VertexCount: > 0 } && mesh.Layout.Has(VertexChannel.Color))) AddGround(mesh);
        bucketTris = groundTris.SelectMany((tri, index) => Cells(gV[tri.i0].XZ, gV[tri.i1].XZ, gV[tri.i2].XZ).Select(cell => (cell, index)))
            .ToLookup(entry => entry.cell, entry => entry.index);
    }

    void AddGround(Mesh mesh)
    {
        int first = gV.Count;
        gV.AddRange(mesh.ReadPositions());
        gN.AddRange(mesh.ReadNormals());
        gC.AddRange(mesh.Read(VertexChannel.Color).Select(colour => colour.AsVector3()));
        foreach (int[] tri in mesh.ReadIndices((int)TerrainMesher.Sub.Ground).Chunk(3))
        {
            // Vertices are taken to come in runs of Columns, even runs on the left and odd ones on
            // the right, so this depends on the order in which TerrainMesher writes them.
            int side = tri[0] / TerrainMesher.Columns % 2 == 0 ? Sides.Left : Sides.Right;
            groundTris.Add(new GroundTri(first + tri[0], first + tri[1], first + tri[2], side));
        }
    }

    static IEnumerable<Int2> Cells(Vector2 a, Vector2 b, Vector2 c)
    {
        Int2 low = Int2.Floor(Vector2.Min(a, Vector2.Min(b, c)) / BucketSize);
        Int2 high = Int2.Floor(Vector2.Max(a, Vector2.Max(b, c)) / BucketSize);
        for (int z = low.Y; z <= high.Y; z++)
        {
            for (int x = low.X; x <= high.X; x++) yield return new Int2(x, z);
        }
    }

    static float Area(Vector2 a, Vector2 b, Vector2 c) => MathF.Abs((b - a).PerpDot(c - a)) / 2f;

    void Paint(PlanClip.Vertex p0, PlanClip.Vertex p1, PlanClip.Vertex p2, in Brush brush)
    {
        CellArea += Area(p0.Plan, p1.Plan, p2.Plan);
        Span<PlanClip.Vertex> poly = stackalloc PlanClip.Vertex[PlanClip.MaxVertices];
        Span<int> polyIndex = stackalloc int[PlanClip.MaxVertices];
        // A ground triangle is listed in every cell that its bounds touch, so without Distinct it
        // could be painted twice.
        foreach (int index in Cells(p0.Plan, p1.Plan, p2.Plan).SelectMany(cell => bucketTris[cell]).Distinct())
        {
            GroundTri tri = groundTris[index];
            if (tri.side != brush.Side) continue;
            int count = PlanClip.Triangle(p0, p1, p2, gV[tri.i0].XZ, gV[tri.i1].XZ, gV[tri.i2].XZ, poly);
            float area = 0f;
            for (int k = 2; k < count; k++) area += Area(poly[0].Plan, poly[k - 1].Plan, poly[k].Plan);
            // Also catches pieces that were cut away entirely, whose count and area are 0.
            if (area < MinArea) continue;

            PaintArea += area;
            for (int k = 0; k < count; k++) polyIndex[k] = Vertex(poly[k], index, brush);
            for (int k = 2; k < count; k++) Tri(polyIndex[0], polyIndex[k - 1], polyIndex[k]);
        }
    }

    int Vertex(in PlanClip.Vertex p, int index, in Brush brush)
    {
        GroundTri tri = groundTris[index];
        Vector3 first = gV[tri.i0] - gV[tri.i2], second = gV[tri.i1] - gV[tri.i2];
        Vector2 offset = p.Plan - gV[tri.i2].XZ;
        float whole = first.XZ.PerpDot(second.XZ);
        // The shares of corners i0 and i1, with i2 getting the rest; at i0 itself they are 1 and
        // 0. A triangle with no area in plan would divide by zero, so its corners count equally.
        var (w0, w1) = MathF.Abs(whole) > 1e-12f ? (offset.PerpDot(second.XZ) / whole, first.XZ.PerpDot(offset) / whole) : (1f / 3, 1f / 3);
        Vector3 Blend(List<Vector3> values) => values[tri.i0] * w0 + values[tri.i1] * w1 + values[tri.i2] * (1f - w0 - w1);

        // At weight 0 this is the ground's colour divided by the paint's, so paint fades out by
        // matching the ground, not by alpha.
        Vector3 shade = Blend(gC) * Vector3.Lerp(groundOverPaint, brush.Colour * p.b, Maths.Clamp01(p.a));
        if (shade.Largest > 1.002f) Clipped++;
        Color32 colour = ((Color32)new Color(shade)).WithAlpha(ClassStrip);
        var key = (Math.Round(p.x / (double)WeldGrid), Math.Round(p.z / (double)WeldGrid), colour, index);
        if (weld.TryGetValue(key, out int known)) return known;

        // Dividing by the normal's Y keeps the gap square to the slope: 0.01 becomes 0.02 at a Y
        // of 0.5, and about 0.033 at most.
        float height = Blend(gV).Y + brush.Lift / MathF.Max(RoadSurfaceMesher.UpNormal(first, second).Y, SteepestNormal);
        return weld[key] = builder.AddVertex(p.Plan.AtHeight(height), Blend(gN).NormalizedOr(Vector3.Up), color: colour);
    }

    void Tri(int a, int b, int c)
    {
        // Welding can give two corners the same index, which would leave a triangle without area.
        if (a != b && b != c && a != c) builder.AddTriangleFacing(a, b, c, Vector3.Up);
    }
}

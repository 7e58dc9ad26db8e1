namespace Vantor.Bakery.Levels;

// What the game asks about roofs: how high they are, and what a camera may not pass through.
public sealed partial class StructureMesher
{
    /// <summary>The height of a tunnel's arch over the road, where it is lowest.</summary>
    public static float CrownOf(LevelGeometry g, RoadSurfaceContext ctx, StructureStyle style, EdgeStyle edges, in StructureSpans.Span tunnel)
    {
        var mesher = new StructureMesher(g, ctx, style, edges, 0f, 0f);
        return mesher.GatherAround(tunnel) ? mesher.Rows(tunnel.start, tunnel.end).Min(along => mesher.ProfileAt(mesher.At(along)).Crown) : 0f;
    }

    /// <summary>The bores, portals and roofs of the level without their stones, pillars and lamps.</summary>
    public static Mesh CameraBlock(LevelGeometry g, RoadSurfaceContext ctx, StructureStyle style, EdgeStyle edges)
    {
        var mesh = new Mesh();
        if (style == null || edges == null) return mesh;
        var mesher = new StructureMesher(g, ctx, style, edges, 0f, 0f);
        var block = new MeshBuilder();
        foreach (StructureSpans.Span span in StructureSpans.All.Where(span => span.kind != StructureKind.Bridge))
        {
            if (!mesher.GatherAround(span)) continue;
            mesher.Begin();
            if (span.kind == StructureKind.Tunnel) mesher.BlockTunnel(span);
            else new Gallery(mesher, span).BlockRoof();
            foreach (var triangle in mesher.triangles)
            {
                foreach (int corner in (ReadOnlySpan<int>)[triangle.A, triangle.B, triangle.C])
                    block.Indices().Add(block.AddVertex(mesher.vertices[corner].Position));
            }
        }
        if (block.VertexCount > 0) block.WriteTo(mesh);
        return mesh;
    }

    void BlockTunnel(in StructureSpans.Span span)
    {
        float depth = style.portalDepth;
        List<float> rows = Rows(span.start - depth, span.end + depth);
        foreach (var (from, to) in rows.Zip(rows.Skip(1)))
        {
            Profile a = ProfileAt(At(from)), b = ProfileAt(At(to));
            a.Measure();
            b.Measure();
            BuildSlice(At(from), a, At(to), b, inside: false);
        }
        BuildPortal(span.start - depth, -1, dressed: false);
        BuildPortal(span.end + depth, 1, dressed: false);
    }
}

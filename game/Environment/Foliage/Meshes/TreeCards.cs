namespace Vantor.Environment;

/// <summary>Joins the cards of many trees into one mesh. Safe on any thread.</summary>
public static class TreeCards
{
    readonly record struct Vertex(Vector3 Centre, Vector3 Offset, Color32 Tint, Vector2 Uv, Color32 Leaves, Color32 Bark);

    static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3), new(VertexChannel.Normal, VertexFormat.Float, 3),
        new(VertexChannel.Color, VertexFormat.UNorm8, 4), new(VertexChannel.Uv0, VertexFormat.Float, 2),
        new(VertexChannel.Uv1, VertexFormat.UNorm8, 4), new(VertexChannel.Uv2, VertexFormat.UNorm8, 4));

    public static Bounds BoxOf(in TreeField.Placement tree, TreeField.Variant model) =>
        new(tree.position + Vector3.Up * model.height * tree.scale / 2f, new Vector3(model.width, model.height, model.width) * tree.scale);

    public static Mesh Write(Mesh mesh, IEnumerable<TreeField.Placement> trees, TreeField.Variant[] variants)
    {
        var cards = new ScatterMeshBuilder.Buffers();
        List<Vertex> vertices = [];
        Bounds bounds = default;
        foreach (var tree in trees)
        {
            var model = variants[Math.Min(tree.variant, variants.Length - 1)];
            if (vertices.Count == 0) bounds = BoxOf(tree, model);
            else bounds.Encapsulate(BoxOf(tree, model));

            TreeMeshBuilder.AppendBillboard(cards, model, tree.position, tree.scale, tree.yawDegrees, tree.position, tree.shade,
                tree.silhouette);
            var bark = model.barkColour.WithAlpha((byte)(255f * Math.Min(1f, MathF.Tan(tree.tiltDegrees * Maths.Deg2Rad))));
            byte free = (byte)(255f * (1f - tree.hemmed));
            for (int i = vertices.Count; i < cards.vertexCount; i++)
            {
                var tint = cards.colors[i].WithAlpha(free);
                vertices.Add(new Vertex(cards.positions[i], cards.normals[i], tint, cards.uvs[i], model.leafColour, bark));
            }
        }

        mesh.SetVertices<Vertex>(Layout, [.. vertices]);
        if (vertices.Count > ushort.MaxValue) mesh.SetIndices(cards.indices.AsSpan(0, cards.indexCount));
        else mesh.SetIndices([.. cards.indices.Take(cards.indexCount).Select(index => (ushort)index)]);
        mesh.Bounds = bounds;
        return mesh;
    }
}

namespace Vantor.CityMap;

/// <summary>Many copies of one mesh in a single draw. The shader finds a copy's place and size in uv1, and its turn in uv2.x.</summary>
sealed class InstancedCards
{
    readonly Mesh mesh = new() { Bounds = Mesh.NeverCulled };
    readonly MeshRenderer renderer;
    readonly Instance[] instances;
    int count;

    public InstancedCards(Node parent, Mesh card, Material material, int capacity)
    {
        VertexLayout layout = new(
        [
            .. card.Layout.Fields,
            new(VertexChannel.Uv1, VertexFormat.Float, 4, VertexLayout.InstanceStream),
            new(VertexChannel.Uv2, VertexFormat.Float, 1, VertexLayout.InstanceStream),
        ]);
        mesh.SetVertices(layout, card.Vertices<byte>());
        mesh.SetIndices(card.ReadTriangles());
        instances = new Instance[capacity];
        renderer =
            new Node("Cards", parent) { Layer = parent.Layer }.Add(new MeshRenderer { Mesh = mesh, Material = material, Enabled = false });
    }

    public void Add(Vector3 worldPlace, float size, float yaw = 0f) =>
        instances[count++] = new Instance(new Vector4(worldPlace, size), yaw);

    /// <summary>Shows what was added since the last call.</summary>
    public void Show()
    {
        mesh.SetInstances<Instance>(instances.AsSpan(0, count));
        (renderer.Enabled, count) = (count > 0, 0);
    }

    public void Destroy() => mesh.Destroy();

    readonly record struct Instance(Vector4 Place, float Yaw);
}

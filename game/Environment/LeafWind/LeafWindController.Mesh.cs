/*
 * Draws all leaf slots as one mesh with two vertex streams. BuildMesh fills the first with the
 * shapes and sets up the renderer with its own material; Upload runs after the slots have changed
 * and rewrites the second where a slot's launch data differ from what was last sent. Between
 * uploads PushClock alone moves the leaves, by handing the shader the time.
 */
namespace Vantor.Environment;

// One quad a leaf. Its shape is written once, its flight whenever it is launched.
public sealed partial class LeafWindController
{
    const string FlightKeyword = "VANTOR_LEAF_FLIGHT";

    /// <summary>A leaf shrinks away in its last quarter of a second.</summary>
    const float ShrinkTime = 0.25f;

    /// <summary>
    /// The first caps the lifetime of lying leaves, which is float.MaxValue, before the shader gets
    /// it.
    /// </summary>
    const float LongestLifetime = 1e6f, BoundsMargin = 4f;

    static readonly ShaderId ClockId = "_LeafClock", TintId = "_Tint";

    /// <summary>
    /// Order and sizes must match ShapeVertex (36 bytes) and FlightVertex (48 bytes), which are
    /// written straight into the streams.
    /// </summary>
    static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3), new(VertexChannel.Normal, VertexFormat.Float, 3),
        new(VertexChannel.Color, VertexFormat.UNorm8, 4), new(VertexChannel.Uv0, VertexFormat.Float, 2),
        new(VertexChannel.Uv1, VertexFormat.Float, 4, Stream: 1), new(VertexChannel.Uv2, VertexFormat.Float, 4, Stream: 1),
        new(VertexChannel.Uv3, VertexFormat.Float, 4, Stream: 1));

    readonly record struct ShapeVertex(Vector3 Position, Vector3 Normal, Color32 Color, Vector2 Uv);

    /// <param name="A">The launch position and time.</param>
    /// <param name="B">The velocity and the sway's phase.</param>
    /// <param name="C">Lifetime, gravity, 1 when it flies, and the time in which it shrinks.</param>
    readonly record struct FlightVertex(Vector4 A, Vector4 B, Vector4 C);

    /// <summary>
    /// What the mesh holds for each leaf. It starts as zeros, which no real entry equals because
    /// ShrinkTime is not 0, so the first Upload writes the whole stream.
    /// </summary>
    readonly FlightVertex[] uploaded = new FlightVertex[Count];
    Mesh mesh;
    MeshRenderer draw;
    int stride;

    void BuildMesh(in LeafWindStyle style)
    {
        var buffers = new ScatterMeshBuilder.Buffers();
        for (int leaf = 0; leaf < Count; leaf++)
            ScatterMeshBuilder.AppendLeafPile(buffers, Vector3.Zero, 1f, ScatterMeshBuilder.SingleLeafClass, style.Leaf,
                (uint)(style.Seed + 37 * leaf));
        // Vertices per leaf; this relies on every leaf having the same number.
        stride = buffers.vertexCount / Count;
        mesh = new Mesh { Name = "Dry weather leaves" };
        mesh.AllocateVertices(Layout, buffers.vertexCount);
        var shape = mesh.EditVertices<ShapeVertex>(0, buffers.vertexCount);
        for (int i = 0; i < shape.Length; i++)
            shape[i] = new ShapeVertex(buffers.positions[i], Vector3.Up, buffers.colors[i], buffers.uvs[i]);
        mesh.SetIndices(Array.ConvertAll(buffers.indices[..buffers.indexCount], index => (ushort)index));

        // A copy, so that keyword, tint and clock do not alter the style's material.
        var material = style.Material.Copy();
        material.Name = "Dry weather leaves (flight)";
        material.SetKeyword(FlightKeyword, true);
        material.Properties.Set(TintId, style.Leaf.Tint);
        draw = new Node("Dry weather leaves", Node).Add(new MeshRenderer { Mesh = mesh, Material = material });
    }

    void Upload(Vector3 centre)
    {
        VisibleLeaves = 0;
        var bounds = new Bounds(centre, Vector3.Zero);
        int first = Count, last = -1;
        for (int i = 0; i < Count; i++)
        {
            ref readonly var leaf = ref leaves[i];
            if (leaf.end > 0f)
            {
                VisibleLeaves++;
                bounds.Encapsulate(PositionAt(leaf, simTime - leaf.start));
            }
            var flight = new FlightVertex(new Vector4(leaf.position, leaf.start), new Vector4(leaf.velocity, leaf.phase),
                new Vector4(Math.Min(leaf.end, LongestLifetime), leaf.gravity, leaf.moving ? 1f : 0f, ShrinkTime));
            // Piles are laid again on each tick with equal values, so they cost no upload here.
            if (flight == uploaded[i]) continue;
            uploaded[i] = flight;
            (first, last) = (Math.Min(first, i), i);
        }
        if (last >= first)
        {
            // One span from the first changed leaf to the last, unchanged ones between included:
            // with 4 vertices a leaf, changes in leaves 3 and 10 write 32 vertices from 12 on.
            var flights = mesh.EditVertices<FlightVertex>(first * stride, (last + 1 - first) * stride, stream: 1);
            for (int i = 0; i < flights.Length; i++) flights[i] = uploaded[first + i / stride];
        }
        // The box holds positions at this tick; the margin leaves room for the quads' size and
        // their flight until the next.
        mesh.Bounds = bounds.Grown(BoundsMargin / 2f);
    }

    /// <summary>
    /// The timer adds the time since the last tick, so leaves move in every frame and not just at
    /// ticks.
    /// </summary>
    void PushClock() => draw?.Material!.Properties.Set(ClockId, simTime + timer);
}

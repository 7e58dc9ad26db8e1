namespace Vantor.Car.Effects;

/// <summary>A corner of something that lies on the ground, in the world's space.</summary>
public record struct GroundVertex(Vector3 Position, Color32 Color, Vector2 Uv)
{
    public static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3),
        new(VertexChannel.Color, VertexFormat.UNorm8, 4),
        new(VertexChannel.Uv0, VertexFormat.Float, 2));
}

/// <summary>A few textured grids in one mesh, which their owner lays on the ground anew each frame. It owns its material.</summary>
sealed class GroundPatches
{
    /// <summary>Its vertices run in rows from the back to the front, each row from left to right.</summary>
    public readonly record struct Grid(int Columns, int Rows, Rect Uv);

    readonly Mesh mesh;

    public GroundPatches(string name, Material material, params ReadOnlySpan<Grid> grids)
    {
        Host = GroundFx.CreateMeshHost(name, material, out mesh);
        Renderer = Host.Get<MeshRenderer>()!;
        WriteGrids(mesh, grids);
    }

    public Node Host { get; }
    public MeshRenderer Renderer { get; }

    public static void WriteGrids(Mesh mesh, params ReadOnlySpan<Grid> grids)
    {
        List<GroundVertex> vertices = [];
        List<int> indices = [];
        foreach (var (columns, rows, uv) in grids)
        {
            for (int i = 0; i < columns * rows; i++)
            {
                var (row, column) = Math.DivRem(i, columns);
                int near = vertices.Count, far = near + columns;
                if (row < rows - 1 && column < columns - 1) indices.AddRange(near, far, near + 1, near + 1, far, far + 1);
                vertices.Add(new GroundVertex { Uv = uv.PointAt(new Vector2(column / (columns - 1f), row / (rows - 1f))) });
            }
        }
        mesh.SetVertices<GroundVertex>(GroundVertex.Layout, [.. vertices]);
        mesh.SetIndices([.. indices]);
    }

    /// <summary>From -1 at a grid's first row or column to 1 at its last.</summary>
    public static float Across(int index, int count) => 2f * index / (count - 1) - 1f;

    /// <summary>The vertices to move and colour; call <see cref="Show"/> afterwards.</summary>
    public Span<GroundVertex> Edit() => mesh.EditVertices<GroundVertex>(0, mesh.VertexCount);

    public void Show()
    {
        var vertices = mesh.Vertices<GroundVertex>();
        Vector3 min = vertices[0].Position, max = min;
        foreach (var vertex in vertices) (min, max) = (Vector3.MinNative(min, vertex.Position), Vector3.MaxNative(max, vertex.Position));
        mesh.Bounds = Bounds.FromMinMax(min, max);
        Renderer.Enabled = true;
    }

    public void Hide() => Renderer.Enabled = false;

    public void Destroy()
    {
        mesh.Destroy();
        Renderer.Material!.Destroy();
        Host.Destroy();
    }
}

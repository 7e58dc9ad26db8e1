/*
 * Measures the bare engine in two scenes, with a reset between them. MeasureHooks advances the
 * loop over components whose hooks do nothing. MeasureTriangles draws an empty frame for
 * comparison and then two landscapes of equal grids, where MeasureTiles builds, times and removes
 * the tiles and a function from a tile's corner and a share of its area to a point gives the
 * shape.
 */
namespace Vantor.Tools;

/// <summary>What the engine itself costs: hooks of idle components, and plain triangles through materials and queues.</summary>
public sealed class EngineBench : IBench
{
    /// <summary>
    /// Each node carries two components, which makes the 4000 in the printed names. A tile has 40
    /// by 40 cells of two triangles, 3200, and a hundred tiles have 320,000.
    /// </summary>
    const int NodeCount = 2000, Tiles = 10, CellsPerTile = 40;

    static readonly Vector2 TileSize = new(20, 40);

    public string Name => "engine";

    /// <summary>
    /// The hooks are overridden but empty, so what is measured is the calling of them.
    /// </summary>
    sealed class Idle : Component
    {
        protected override void OnPhysicsStep() { }
        protected override void OnFrame() { }
        protected override void OnLateFrame() { }
    }

    public void Run(Arguments arguments)
    {
        MeasureHooks();
        GameLoop.Reset();
        MeasureTriangles();
    }

    static void MeasureHooks()
    {
        for (int i = 0; i < NodeCount; i++) new Node("Idle").Add<Idle>().Node.Add<Idle>();
        Timings frames = Bench.Measure(500, static () => GameLoop.Advance());
        Bench.Report("engine.frame_of_4000_components", frames.Median, "ms");
        Bench.Report("engine.frame_of_4000_components.allocated", frames.BytesEach, "bytes");
    }

    static void MeasureTriangles()
    {
        Camera camera = new Node("Camera").Add<Camera>();
        // Taken before any tile exists, so it is the floor to compare the later figures with.
        Timings empty = Bench.Measure(100, static () => Pictures.DrawFrame());
        Bench.Report("engine.empty_frame", empty.Median, "ms");

        camera.Node.SetPose(new Vector3(0, 330, -330), Turn.AboutRight(48));
        MeasureTiles("solids", Ball);
        // The driver's dearest case: not one triangle faces away.
        MeasureTiles("all_facing", Hills);
    }

    static void MeasureTiles(string name, Func<Vector2, Vector2, Vector3> surface)
    {
        var root = new Node(name);
        Material plain = Assets.Load<Material>("Materials/Basic/Plain");
        for (int tile = 0; tile < Tiles * Tiles; tile++)
        {
            // Whole-number division gives the row. Tile 0 has its corner at (-100, -200) and tile
            // 99 at (80, 160).
            Vector2 corner = new Vector2(tile % Tiles - Tiles / 2, tile / Tiles - Tiles / 2) * TileSize;
            new Node("Tile", root).Add(new MeshRenderer { Mesh = Grid(share => surface(corner, share)), Material = plain });
        }
        Timings frames = Bench.Measure(100, static () => Pictures.DrawFrame());
        // The count is that of the last frame drawn, so the name follows what was really
        // submitted. It has to be read before the tiles are destroyed.
        Bench.Report($"engine.{Graphics.Triangles / 1000}k_triangles.{name}", frames.Median, "ms");
        Bench.Report($"engine.{Graphics.Triangles / 1000}k_triangles.{name}.allocated", frames.BytesEach, "bytes");
        root.DestroyNow();
    }

    /// <summary>
    /// The height depends on the position in the whole landscape, not in the tile, so neighbouring
    /// tiles meet without a step.
    /// </summary>
    static Vector3 Hills(Vector2 corner, Vector2 share)
    {
        Vector2 at = corner + share * TileSize;
        return new Vector3(at.X, 6 * MathF.Sin(at.X * 0.07f) * MathF.Cos(at.Y * 0.05f), at.Y);
    }

    /// <summary>
    /// A ball of radius 10, half a tile's width, around the middle of the tile's piece of hill. The
    /// share runs from pole to pole in Y and once round in X, so the first and last columns
    /// coincide.
    /// </summary>
    static Vector3 Ball(Vector2 corner, Vector2 share) =>
        Hills(corner, new Vector2(0.5f)) + Turn.Euler(90 - 180 * share.Y, -360 * share.X, 0).Forward * TileSize.X / 2;

    static Mesh Grid(Func<Vector2, Vector3> surface)
    {
        // One more vertex than cells each way, 41, so that the shares reach both 0 and 1.
        const int Side = CellsPerTile + 1;
        var builder = new MeshBuilder();
        for (int i = 0; i < Side * Side; i++)
        {
            builder.AddVertex(surface(new Vector2(i % Side, i / Side) / CellsPerTile));
            // A vertex closes the cell before it, once the other three corners exist. The first
            // column and the first row close none. Vertex 42 joins 0, 41, 42 and 1.
            if (i % Side > 0 && i >= Side) builder.AddQuad(i - Side - 1, i - 1, i, i - Side);
        }
        // Has to follow the last quad, as the normals come from the faces.
        builder.ComputeNormals();
        return builder.ToMesh();
    }
}

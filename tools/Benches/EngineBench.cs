namespace Vantor.Tools;

/// <summary>What the engine itself costs: hooks of idle components, and plain triangles through materials and queues.</summary>
public sealed class EngineBench : IBench
{
    const int NodeCount = 2000, Tiles = 10, CellsPerTile = 40;

    public string Name => "engine";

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
        Timings empty = Bench.Measure(100, static () => Pictures.DrawFrame());
        Bench.Report("engine.empty_frame", empty.Median, "ms");

        camera.Node.SetPose(new Vector3(0, 330, -330), Turn.AboutRight(48));
        Material plain = Assets.Load<Material>("Materials/Basic/Plain");
        for (int tile = 0; tile < Tiles * Tiles; tile++)
            new Node("Hills").Add(new MeshRenderer { Mesh = Hills(tile % Tiles, tile / Tiles), Material = plain });
        Timings frames = Bench.Measure(100, static () => Pictures.DrawFrame());
        Bench.Report($"engine.frame_of_{Graphics.Triangles}_triangles", frames.Median, "ms");
        Bench.Report("engine.drawn_frame.allocated", frames.BytesEach, "bytes");
    }

    static Mesh Hills(int column, int row)
    {
        const int Side = CellsPerTile + 1;
        var builder = new MeshBuilder();
        for (int i = 0; i < Side * Side; i++)
        {
            float x = ((column - Tiles / 2) * CellsPerTile + i % Side) * 0.5f, z = (row - Tiles / 2) * CellsPerTile + i / Side;
            builder.AddVertex(new Vector3(x, 6 * MathF.Sin(x * 0.07f) * MathF.Cos(z * 0.05f), z));
            if (i % Side > 0 && i >= Side) builder.AddQuad(i - Side - 1, i - 1, i, i - Side);
        }
        builder.ComputeNormals();
        return builder.ToMesh();
    }
}

namespace Vantor.Tools;

/// <summary>What screens cost: to build, to leave standing, to move and to draw.</summary>
public sealed class CanvasBench : IBench
{
    const float CrowdScale = 0.39f;

    static readonly string[] Widgets = ["Tile", "Chip", "Door", "Switch", "IconKey", "Tab", "Slider"];

    public string Name => "canvas";

    /// <summary>A grid of the kit's widgets, grown until it has this many nodes and shrunk so that 600 are in sight.</summary>
    public static Template CrowdedScreen(int nodes)
    {
        var root = Node.Dormant("Crowd");
        root.Rect().Size = new Vector2(1080f, 2160f) / CrowdScale;
        root.LocalScale = new Vector3(CrowdScale);
        root.Add(new GridLayout { CellSize = new Vector2(322f, 264f), Spacing = new Vector2(16f) });
        for (int i = 0; root.Tree().Count() < nodes; i++)
            Assets.Load<Template>("UI/Kit/" + Widgets[i % Widgets.Length]).Instantiate(root);
        return new Template(root);
    }

    public void Run(Arguments arguments)
    {
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        MeasureCrowd();
        foreach (string screen in (string[])["Sheet", "States"])
        {
            GameLoop.Reset();
            int graphics = GraphicsIn(ScreenStage.Show(Assets.Load<Template>("UI/Samples/" + screen)));
            Bench.Report($"canvas.{screen}.frame_drawn", Bench.Measure(60, static () => Pictures.DrawFrame()).Median, "ms");
            Bench.Report($"canvas.{screen}.draw_calls_{graphics}_graphics", Canvases.DrawCalls, "calls");
        }
    }

    static void MeasureCrowd()
    {
        var template = CrowdedScreen(600);
        var canvas = Canvas.Create("Canvas").Node;
        Node screen = null;
        void Build()
        {
            screen?.DestroyNow();
            screen = template.Instantiate(canvas);
            Update();
        }

        Bench.Report("canvas.build_600_nodes", Bench.Measure(60, Build, warmUpSeconds: 2).Median, "ms");
        Report("canvas.unchanged_600_nodes", Bench.Measure(500, Update));
        Report("canvas.moving_600_nodes", Bench.Measure(200, () =>
        {
            screen.Rect().Position = new Vector2(0f, Time.FrameCount % 2);
            Update();
        }));
        Bench.Report($"canvas.draw_calls_{GraphicsIn(screen)}_graphics", Canvases.DrawCalls, "calls");
    }

    // Asking for the draw calls joins the batches, which is all of a frame's work short of the graphics card's.
    static void Update()
    {
        GameLoop.Advance();
        _ = Canvases.DrawCalls;
    }

    static int GraphicsIn(Node screen) => screen.FindAllInChildren<Graphic>(Search.ActiveOnly).Count;

    static void Report(string name, Timings frames)
    {
        Bench.Report(name, frames.Median, "ms");
        Bench.Report(name + ".allocated", frames.BytesEach, "bytes");
    }
}

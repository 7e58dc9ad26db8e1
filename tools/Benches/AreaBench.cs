using Vantor.Environment;
using Vantor.Places;
using Vantor.Rendering;

namespace Vantor.Tools;

/// <summary>The frames of each menu area with its car: at rest, dragged round, and on coming back. Options: --area, --layers
/// (what each shader costs).</summary>
public sealed class AreaBench : IBench
{
    // The runtime compiles what runs often once more, which takes it a while.
    const int Frames = 90, WarmUpFrames = 240;
    const float DegreesAFrame = 0.4f;

    static readonly string[] Areas =
    [
        "Splash", "MainMenu", "PreRace@pair", "CarSelect", "Garage", "PaintBooth", "PaintBooth@Sunset", "CarVisit", "CarVisit@1",
        "ClubStore", "RetailStore",
    ];

    public string Name => "areas";

    public void Run(Arguments arguments)
    {
        foreach (string name in Areas.Where(name => name.StartsWith(arguments.Get("area", ""))))
        {
            GameLoop.Reset();
            Screen.Size = arguments.Get("size", new Int2(540, 1080));
            LightingGlobals.Install();
            MenuArea area = AreaSubject.Stage(name);
            for (int i = 0; i < WarmUpFrames; i++) Pictures.DrawFrame();
            Timings resting = Bench.Measure(Frames, static () => Pictures.DrawFrame());
            Bench.Report($"area {name}, at rest", resting.Median, "ms");
            Bench.Report($"area {name}, allocated", resting.BytesEach, "B/frame");
            if (arguments.Has("layers")) new ShaderCosts().Add().Report();
            if (area is ICarStage or CarVisitArea)
                Bench.Report($"area {name}, dragged", Bench.Measure(Frames, () => Drag(area)).Median, "ms");
            area.Deactivate();
            Pictures.DrawFrame();
            Bench.Report($"area {name}, return", Bench.Milliseconds(() => Return(area)), "ms");
        }
    }

    static void Drag(MenuArea area)
    {
        AreaSubject.Drag(area, DegreesAFrame);
        Pictures.DrawFrame();
    }

    static void Return(MenuArea area)
    {
        area.Activate();
        Pictures.DrawFrame();
    }
}

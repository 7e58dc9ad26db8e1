using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Hud;

namespace Vantor.Tools;

/// <summary>What the HUD costs while eight cars race at night: its own work, the canvas's, and the drawing.</summary>
public sealed class HudBench : IBench
{
    const float FrameSeconds = 1f / 60f, LeadInSeconds = 8f;
    const int Frames = 1200;

    public string Name => "hud";

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        TestDrive.Open(DriveSetup.From(null, new Arguments("--time", "night", "--rivals", "7"))).StartAutopilot(cornerBias: 1f);
        for (float time = 0f; time < LeadInSeconds; time += FrameSeconds) Pictures.DrawFrame(FrameSeconds);

        // The bench ticks the HUD in its host's place, and with the camera off it is all that is drawn.
        Scenes.Find<MenuUIManager>().Enabled = Camera.Main.Enabled = false;
        Canvas canvas = RacingHudScreenView.Current.Node.FindInParents<Canvas>();
        List<(Timings Work, Timings Drawn)> frames = [];
        while (frames.Count < Frames)
        {
            GameLoop.Advance(FrameSeconds);
            frames.Add((Once(TickAndBuild), Once(Draw)));
        }
        int draws = Canvases.DrawCalls;
        canvas.Enabled = false;
        double empty = Bench.Measure(Frames, Draw, warmUpSeconds: 0).Median, tick = Median(frames.Select(frame => frame.Work));
        Bench.Report("hud, without drawing", tick, "ms");
        Bench.Report("hud, with drawing", tick + Median(frames.Select(frame => frame.Drawn)) - empty, "ms");
        Bench.Report("hud, draws", draws, "a frame");
        Bench.Report("hud, frames that allocate", 100.0 * frames.Count(frame => frame.Work.BytesEach > 0) / Frames, "%");
    }

    // Asking for the draw calls rebuilds the meshes and joins the batches.
    static void TickAndBuild()
    {
        RacingHudScreenView.Current.Tick();
        Canvases.UpdateNow();
        _ = Canvases.DrawCalls;
    }

    static void Draw() => Pictures.DrawFrame(0f);

    static Timings Once(Action work) => Bench.Measure(1, work, warmUpSeconds: 0);

    static double Median(IEnumerable<Timings> frames) => frames.Select(frame => frame.Median).Order().ElementAt(Frames / 2);
}

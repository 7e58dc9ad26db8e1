using Vantor.Engine.UI;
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
        Action tick = RacingHudScreenView.Current.Tick, update = Canvases.UpdateNow;
        double[] work = new double[Frames];
        long allocated = 0;
        for (int i = 0; i < Frames; i++)
        {
            GameLoop.Advance(FrameSeconds);
            long before = GC.GetAllocatedBytesForCurrentThread();
            work[i] = Bench.Milliseconds(tick) + Bench.Milliseconds(update);
            allocated += GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Bench.Report("hud, without drawing", work.Order().ElementAt(Frames / 2), "ms");
        Bench.Report("hud, allocated", (double)allocated / Frames, "bytes a frame");

        Scenes.Find<MenuUIManager>().Enabled = true;
        double drawn = DrawnFrame();
        Bench.Report("hud, draws", Canvases.DrawCalls, "a frame");
        RacingHudScreenView.Current.Node.Active = Scenes.Find<MenuUIManager>().Enabled = false;
        Bench.Report("hud, with drawing", drawn - DrawnFrame(), "ms");
    }

    static double DrawnFrame() => Bench.Measure(Frames / 4, static () => Pictures.DrawFrame(FrameSeconds), warmUpSeconds: 0).Median;
}

/*
 * Resets and starts the game anew for each page, shows it through WidgetsSubject, then reports
 * median update and drawing times and the draw calls. Screen size is set before startup and the
 * page's loading.
 */
using Vantor.App;

namespace Vantor.Tools;

/// <summary>What a frame of each page of widgets costs, with and without drawing it.</summary>
public sealed class WidgetsBench : IBench
{
    const float SettleSeconds = 3f;
    const int Frames = 60;

    public string Name => "widgets";

    public void Run(Arguments arguments)
    {
        foreach (string page in WidgetPages.Names)
        {
            GameLoop.Reset();
            Screen.Size = arguments.Get("size", new Int2(540, 1080));
            GameStartup.Stages.Run(() => { });
            WidgetsSubject.Show(page);
            // Runs before measuring, so that the page's first three seconds stay out of the
            // medians.
            GameLoop.AdvanceFor(SettleSeconds);
            Bench.Report($"widgets.{page}.update", Bench.Measure(Frames, static () => GameLoop.Advance()).Median, "ms");
            Bench.Report($"widgets.{page}.frame_drawn", Bench.Measure(Frames, static () => Pictures.DrawFrame()).Median, "ms");
            Bench.Report($"widgets.{page}.draw_calls", Canvases.DrawCalls, "calls");
        }
    }
}

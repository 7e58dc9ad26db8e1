using Vantor.App;
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>What each real screen costs to open and to show, with its 3D area. Options: --screen NAME, --save NAME.</summary>
public sealed class MenuBench : IBench
{
    public string Name => "menus";

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        // As a player meets them, who has seen the title.
        if (Assets.Load<DataAsset>(CodeWarmup.Path) is { } code) CodeWarmup.Compile(code.Text);
        // A replay stays behind its cover until there is a race to show.
        string[] screens = arguments.Has("screen")
            ? [arguments.Get("screen", "")]
            : [.. MenuClasses.Screens.Where(screen => screen != MenuNavigator.Replay).Select(screen => screen.Name)];
        foreach (string screen in screens)
        {
            Arguments launch = arguments.With("screen", screen).With("save", arguments.Get("save", "mid"));
            ScriptedPlayer.Boot(launch).Picture();
            Timings frames = Bench.Measure(60, static () => Pictures.DrawFrame());
            Bench.Report($"menus.{screen}.frame_drawn", frames.Median, "ms");
            Bench.Report($"menus.{screen}.frame_allocates", frames.BytesEach, "bytes");

            string other = screen.StartsWith("SamplePages") ? "Sample" : "SamplePages";
            MenuUIManager host = ScriptedPlayer.Boot(launch.With("screen", other)).Navigator.Host;
            Bench.Report($"menus.{screen}.first_opening", Bench.Milliseconds(() =>
            {
                host.Show(MenuClasses.FindScreen(screen), SlideDirection.Right, immediate: true);
                GameLoop.Advance();
            }), "ms");
        }
    }
}

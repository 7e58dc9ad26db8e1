/*
 * Reads the memory of the process at named places along a run and reports the highest peak at the
 * end. Run picks Tour, which only drives, or Play, which goes round menus and races with one
 * scripted player. Both call Report at each place, which prints the figures and adds to the peaks
 * that Run sums up last.
 */
using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>
/// The memory of the process as the real game goes from menu to menu and from race to race, which must level off.
/// Options: --races N, --seconds of each race, --save NAME, --list N of the largest textures; --tour: driving alone, with --frames N of each
/// look, --looks N, --stage ID for only one road.
/// </summary>
public sealed partial class MemoryBench : IBench
{
    const float FrameSeconds = 1f / 10f, TourFrameSeconds = 1f / 30f;

    /// <summary>
    /// Roads and cars come back in later races, so a repeat can be compared with the first time.
    /// --races takes them from the front.
    /// </summary>
    static readonly (string Stage, string Time, string Weather, string Car)[] Races =
    [
        ("vuzezad-s1", "day", "clear", "Citizen"), ("dadoruri-s1", "sunset", "clear", "TR86"), ("akebi-s1", "night", "rain", "Akira"),
        ("dadoruri-s2", "day", "rain", "Citizen"), ("vuzezad-s2", "night", "clear", "TR86"), ("akebi-s2", "day", "clear", "Citizen"),
    ];

    readonly List<double> peaks = [];
    int listed;

    public string Name => "memory";

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        listed = arguments.Get("list", 0);
        if (arguments.Has("tour")) Tour(arguments);
        else Play(arguments);
        // Max throws on an empty list, so at least one Report must have run.
        Bench.Report("memory: most at any time", peaks.Max(), "MB");
    }

    void Play(Arguments arguments)
    {
        // Built anew instead of passing the bench's own options on: only the save is taken over.
        var player = ScriptedPlayer.Boot(new Arguments("--save", arguments.Get("save", "late"), "--screen", "MainMenu"));
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        Report("the first menu");
        foreach (var (stage, time, weather, car) in Races.Take(arguments.Get("races", Races.Length)))
        {
            Visit(player, MenuNavigator.VuviriCityMap);
            Visit(player, MenuNavigator.Garage);
            Visit(player, MenuNavigator.MainMenu);
            var options = new Arguments("--time", time, "--weather", weather, "--car", car, "--rivals", "3");
            player.StartRace(DriveSetup.From(stage, options)).Drive(arguments.Get("seconds", 20f));
            Report($"{stage}, {time}, {weather}");
            player.Navigator.EndRun();
            player.WaitFor(MenuNavigator.MainMenu);
        }
        // Taken on the main menu like the first report, so the difference is what the races left
        // behind.
        Report("the menu after them");
    }

    void Visit(ScriptedPlayer player, Type screen)
    {
        player.Navigator.ResetTo(null, screen, SlideDirection.Right);
        player.WaitFor(screen).Wait(1f);
        Report(screen.Name);
    }

    void Report(string place)
    {
        ProcessMemory now = ProcessMemory.Read();
        peaks.Add(now.Peak);
        Bench.Report($"memory: {place}", now.Resident, $"MB, at most {now.Peak:0}; {now}");
        // The peak is noted before this, as Run needs it with or without a list.
        if (listed == 0) return;
        var textures = Graphics.HeldTextures();
        // The sum covers all held textures, while the lines below show just the first ones, in the
        // order HeldTextures gives.
        Bench.Report("  textures", textures.Sum(entry => entry.Bytes) / 1e6, $"MB in {textures.Count}");
        foreach (var (texture, bytes) in textures.Take(listed))
            Bench.Report($"    {texture}", bytes / 1e6, $"MB, {texture.Width} x {texture.Height} {texture.Format}");
        Bench.Report("  shader variants", Graphics.HeldVariants, $"of {Graphics.CompiledVariants.Count()}");
    }
}

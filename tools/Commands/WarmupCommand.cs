/*
 * Plays scripted pieces of the game, collects the pipeline states drawn meanwhile and writes them
 * as JSON into the content folder. Run starts from the set already loaded and replaces just the
 * lists of the parts asked for. Record gathers what a series of plays draws, while RecordLooks
 * does its own gathering, since it must know which look each state was seen in. Both work through
 * the static Graphics.StatesDrawn, so recordings can't overlap, and both reset the game loop
 * between plays. The play methods each boot a player or a playthrough of their own.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using Vantor.Car.Preview;
using Vantor.CityMap;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.UI.CityMap;
using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Stores;

namespace Vantor.Tools;

/// <summary>
/// Records the pipeline states that are made ready before they are drawn. Run it again when cars, roads or the HUD are drawn in another way,
/// or just a part of it: "menus" plays what the title makes ready, which is a new player's first minutes, the garage, the map, the car shop
/// and cars in all paints; "visits" what menus show only later on; "looks" what each road draws at each hour and in each weather; "late" what
/// appears in a race once the cars are moving.
/// </summary>
public sealed class WarmupCommand : ICommand
{
    /// <summary>
    /// Frames are a fifteenth of a second long, so a second of play costs fifteen drawn frames.
    /// </summary>
    const float FrameSeconds = 1f / 15f, RaceSeconds = 40f, ResultSeconds = 5f;
    const int CardsSeen = 12;
    /// <summary>
    /// The separators on both sides make the search match a whole field of a state's text, not a
    /// part of a longer word.
    /// </summary>
    const string OnScreen = $" | {PipelineState.Screen} | ";

    static readonly JsonSerializerOptions format = new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    static readonly (string Stage, string Time, string Weather, string Car)[] races =
        [("vuzezad-s1", "day", "clear", "Citizen"), ("dadoruri-s2", "sunset", "clear", "GT4R"), ("akebi-s1", "night", "rain", "TR86")];

    public string Name => "warmup";
    public string Purpose => "Records what the first minutes draw, so that the title makes it ready.";
    public string Usage => "[looks|menus|late|visits]";

    public int Run(Arguments arguments)
    {
        if (!ContentCommand.BuildStale()) return 1;
        Log.ConsoleLevel = LogLevel.Warning;
        WarmupHelpers.CanStart = true;
        bool IsWanted(string part) => arguments.Words.Length == 0 || arguments.Words.Contains(part);
        // Supplies the lists of the parts that aren't recorded this time, so that running one part
        // leaves the others' results in the file. States and looks are taken as a pair, because
        // the states refer to looks by their index.
        ShaderWarmupSet set = ShaderWarmupSet.Loaded;
        (string[] raceStates, string[] looks) = IsWanted("looks") ? RecordLooks() : (set.raceStates, set.looks);
        string[] deviceStates = IsWanted("menus") ? RecordMenus() : set.deviceStates;
        string[] lateStates = set.lateStates;
        if (IsWanted("late"))
        {
            PipelineState[] seen = RecordRaces();
            // States that differ only in their look become equal once it is removed, hence the
            // Distinct after it and not before.
            lateStates = [.. seen.Where(ShaderWarmup.ComesLate).Select(state => ShaderWarmup.WithoutLook(state).ToString()).Distinct()];
            // Uses the number of looks just recorded or loaded, whichever list goes into the file.
            raceStates = WithRivalsCars(raceStates, looks.Length, seen);
        }
        // Leaves out what the menus part already covers, so a state isn't listed in both.
        string[] menuStates = !IsWanted("visits") ? set.menuStates
            : [.. Record(VisitStores, PhotographRivals, PhotoSubject.TakeUsedCars).Except(deviceStates)];
        // The names of these local variables become the JSON's keys and match the members read
        // from the loaded set, so renaming one changes the file's format.
        File.WriteAllText(Path.Combine(Folders.Content, ShaderWarmupSet.Path + ".json"),
            JsonSerializer.Serialize(new { deviceStates, lateStates, looks, menuStates, raceStates }, format) + "\n");
        Console.WriteLine($"{deviceStates.Length} pipeline states, {lateStates.Length} that come late in a race, {menuStates.Length} of later menus, "
            + $"and {raceStates.Length} of the roads in {looks.Length} looks");
        return 0;
    }

    /// <summary>
    /// Starts a short race for each weather, hour and track with a world, and notes which looks
    /// each scene state was drawn in. A look's number is its place in the list, in the order of
    /// first meeting, so changing the order of the loops renumbers them all.
    /// </summary>
    static (string[] States, string[] Looks) RecordLooks()
    {
        var seenIn = new SortedDictionary<string, SortedSet<int>>(StringComparer.Ordinal);
        List<string> looks = [];
        foreach (TrackWeather weather in Enum.GetValues<TrackWeather>())
        {
            foreach (TrackTimeOfDay time in Enum.GetValues<TrackTimeOfDay>())
            {
                foreach (TrackDefinition track in ContentRegistry.Tracks.Where(track => track.HasWorld))
                {
                    // Booting comes first and the empty collection after it, so what the boot
                    // itself drew isn't counted to this race.
                    ScriptedPlayer player = ScriptedPlayer.Boot("--save late --screen MainMenu");
                    (player.Draws, player.FrameSeconds, Graphics.StatesDrawn) = (true, FrameSeconds, []);
                    var options = new Arguments("--time", time.ToString(), "--weather", weather.ToString(), "--rivals", "3");
                    player.StartRace(DriveSetup.From(track.Stages[0].Id, options)).Wait(1f);
                    string look = string.Join(' ', ShaderWarmup.LookNow);
                    if (!looks.Contains(look)) looks.Add(look);
                    foreach (PipelineState state in Graphics.StatesDrawn.Where(state => state.Ground == PipelineState.Scene))
                    {
                        // Without its hour a state seen at day and at sunset is one line with two
                        // look numbers, instead of two lines.
                        string line = ShaderWarmup.WithoutHour(state).ToString();
                        if (!seenIn.ContainsKey(line)) seenIn[line] = [];
                        seenIn[line].Add(looks.IndexOf(look));
                    }
                    Console.WriteLine($"{track.Id}, {time}, {weather}: {look}");
                }
            }
        }
        // Ends the collecting before the last reset.
        Graphics.StatesDrawn = null;
        GameLoop.Reset();
        // Each line is the look numbers, a space and the state: one seen in looks 0 and 2 begins
        // with "02 ". WithRivalsCars relies on that first space.
        return ([.. seenIn.Select(entry => $"{string.Concat(entry.Value)} {entry.Key}")], [.. looks]);
    }

    // Of battles and races only the menus round them, since their covers ready the rest.
    static string[] RecordMenus() =>
    [
        .. Record(PlayFirstMinutes, LookRoundGarage, VisitCarShop, PhotoSubject.TakeAllPaints)
            .Union(Record(LookRoundMap, FightDriftBattle, RaceRival).Where(IsOfMenus))
            .Order(StringComparer.Ordinal),
    ];

    // A tale on the map shows a road, with its gate; and a rival's tuned car is photographed, where no hour changes it.
    static bool IsOfMenus(string state) => state.StartsWith("Shaders/Map/") || state.Contains(OnScreen)
        || (!state.Contains("VANTOR_") && (state.StartsWith("Shaders/Race/") || state.StartsWith("Shaders/Vehicle/")));

    /// <summary>
    /// Record returns text, which is parsed back because the callers ask for properties of the
    /// states.
    /// </summary>
    static PipelineState[] RecordRaces() =>
    [
        .. Record(() => Array.ForEach(races, race => Drive(race.Stage, race.Time, race.Weather, race.Car)), FightDriftBattle, RaceRival, RaceBetweenScenes)
            .Select(PipelineState.Parse),
    ];

    // The story's rivals have tuned cars and race on other stages than the looks were recorded on. All that may be met at every hour.
    static string[] WithRivalsCars(string[] raceStates, int looks, PipelineState[] seen)
    {
        // Cuts the look numbers off at the first space, so that states are compared without regard
        // to where they were seen.
        HashSet<string> known = [.. raceStates.Select(line => line.Split(' ', 2)[1])];
        // Three looks give "012", the same form that RecordLooks writes.
        string everyLook = string.Concat(Enumerable.Range(0, looks));
        // Keeps scene states of a race that don't come late. Adding to the known set is itself the
        // filter: it returns false for a state already there, so recording the same races again
        // appends nothing twice.
        var more = seen.Where(state => state.Ground == PipelineState.Scene && !ShaderWarmup.ComesLate(state) && ShaderWarmup.IsOfRace(state))
            .Select(state => ShaderWarmup.WithoutHour(state).ToString()).Distinct().Where(known.Add);
        return [.. raceStates, .. more.Select(state => $"{everyLook} {state}")];
    }

    /// <summary>
    /// Collects over all the plays together, then returns the states as text in ordinal order,
    /// which keeps the file's order the same on every machine. The reset after each play clears its
    /// game before the next boots.
    /// </summary>
    static string[] Record(params Action[] plays)
    {
        Graphics.StatesDrawn = [];
        foreach (Action play in plays)
        {
            play();
            GameLoop.Reset();
        }
        return [.. Graphics.StatesDrawn.Select(state => state.ToString()).Order(StringComparer.Ordinal)];
    }

    /// <summary>
    /// Waits for the splash screen before setting off the sky's moments, as these would otherwise
    /// come by chance and be missing from some recordings. Only then does the newcomer enter and
    /// play the first step.
    /// </summary>
    internal static void PlayFirstMinutes()
    {
        using var season = new Playthrough();
        ScriptedPlayer player = season.Newcomer.Player;
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        // What only now and then crosses the title's sky.
        player.WaitFor(MenuNavigator.Splash);
        foreach (SkyMomentEmitter emitter in SkyMomentEmitter.All) emitter.TriggerNow();
        season.Enter().PlayNextStep();
    }

    internal static void FightDriftBattle() => PlayStep("s1.cup.drift_qf");

    /// <summary>With nitro, bumps, and the prizes and shops that come after it.</summary>
    static void RaceRival() => PlayStep("s1.rival.reina_race");

    /// <summary>With scenes before and after it, which bring their own lamps.</summary>
    static void RaceBetweenScenes() => PlayStep("redline_01_kenjis_challenge");

    /// <summary>
    /// Opens a playthrough at the named step and plays that one step. The playthrough is disposed
    /// on return, before Record resets the loop.
    /// </summary>
    internal static void PlayStep(string name)
    {
        using var season = new Playthrough(name);
        (season.Newcomer.Player.Draws, season.Newcomer.Player.FrameSeconds) = (true, FrameSeconds);
        season.Enter().PlayNextStep();
    }

    internal static void LookRoundMap()
    {
        var player = ScriptedPlayer.Boot("--save late --screen VuviriCityMap");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        player.Settle().Wait(2f);
        // Which events there are goes by the hour, so any will do.
        Vector2 middle = (Vector2)Screen.Size / 2f;
        // Taps the pin whose label lies nearest the middle of the screen. At least one pin must be
        // shown, or this fails.
        player.Tap(player.View<VuviriCityMapScreenView>().ShownPins.Select(static pin => pin.Label)
            .MinBy(label => Vector2.Distance(label.Rect.ScreenRect.Center, middle)).Node).Wait(1f);
        // Goes on through the cards that the tapped pin opened, with a pause after each so that it
        // is drawn.
        for (int i = 0; i < CardsSeen; i++) player.Tap("nextButton").Wait(0.6f);
        foreach (TrackTimeOfDay hour in Enum.GetValues<TrackTimeOfDay>())
        {
            foreach (TrackWeather weather in Enum.GetValues<TrackWeather>())
            {
                // Sets hour and weather directly, so the map is seen in every combination without
                // playing until they come round.
                VuviriCityMapPresenter.ShowHour(new TrackConditions(hour, weather));
                player.Wait(0.6f);
            }
        }
    }

    internal static void LookRoundGarage()
    {
        var player = ScriptedPlayer.Boot("--save mid --screen Garage");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        // Held views are left out, and each remaining view gets a second on screen after it
        // settles.
        foreach (GarageView view in GarageSubject.Views.Where(view => !GarageScreenView.IsHeldView(view)))
        {
            player.View<GarageScreenView>().Push(view);
            player.Settle().Wait(1f);
        }
    }

    internal static void VisitCarShop()
    {
        var player = ScriptedPlayer.Boot("--save mid --screen MainMenu");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        foreach (ShopTab tab in (ShopTab[])[ShopTab.Home, ShopTab.Dealer, ShopTab.Marketplace])
        {
            player.Navigator.OpenCarShop(tab);
            // The cars' pictures are made while the shop is open. Leaving before the service is
            // idle would miss the states they draw with.
            player.Settle().Wait(2f).WaitUntil(() => !RuntimeCarPreviewService.IsBusy, "the cars' pictures");
        }
    }

    static void VisitStores()
    {
        var player = ScriptedPlayer.Boot("--save late --screen MainMenu");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        player.Navigator.OpenRetailStore();
        // Goes back to the menu, so that the second store is opened from the same place as the
        // first.
        player.Settle().Wait(1f).Back();
        player.Navigator.OpenClubStore();
        player.Settle().Wait(1f);
    }

    static void PhotographRivals()
    {
        ScriptedPlayer.Boot("--save late --screen MainMenu");
        PhotoSubject.TakeRivals();
    }

    /// <summary>
    /// Plays a race to its finish and then what follows: the result, the replay opened and closed,
    /// and the end of the run. Each navigator call comes after a wait and a settle, so the screen
    /// before it has been drawn.
    /// </summary>
    internal static void RaceToTheEnd()
    {
        var player = ScriptedPlayer.Boot("--save late --screen MainMenu --open-held");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        player.StartRace(DriveSetup.From("vuzezad-s1", new Arguments("--rivals", "1"))).Drive().Wait(ResultSeconds).Settle().Navigator.OpenReplay();
        player.Wait(ResultSeconds).Settle().Navigator.CloseReplay();
        player.Wait(ResultSeconds).Settle().Navigator.EndRun();
        player.Settle();
    }

    /// <summary>
    /// Races one stage for forty seconds at most under the given conditions. It resets the loop
    /// itself, because RecordRaces runs several of these inside a single play, and Record resets
    /// only after the whole play.
    /// </summary>
    static void Drive(string stage, string time, string weather, string car)
    {
        var player = ScriptedPlayer.Boot("--save late --screen MainMenu");
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        var options = new Arguments("--time", time, "--weather", weather, "--car", car, "--rivals", "3");
        player.StartRace(DriveSetup.From(stage, options)).Drive(RaceSeconds, cornerBias: 1f);
        GameLoop.Reset();
    }
}

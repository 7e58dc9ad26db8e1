using Vantor.App;
using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>
/// How long a player waits from a click until the next screen is at rest, or the car can be driven, at the pace of a window: the first time
/// and again. Most of it is the covers' own motion, so the time that nothing can be seen is told too. Options: --save NAME, --log, --covers to
/// hear of the long frames, --menus to leave out the race, and those of a drive.
/// </summary>
public sealed class WaitBench : IBench
{
    const float RestSeconds = 1f, LongMs = 33f;

    ScriptedPlayer player;
    string suffix;

    public string Name => "waits";

    MenuNavigator Menus => player.Navigator;

    static bool IsDriven => GameManager.Instance is { CurrentState: GameState.Racing };

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = arguments.Has("log") ? LogLevel.Info : LogLevel.Warning;
        (SaveCoordinator.WritesBehind, Preferences.WritesBehind, Graphics.IsPaced) = (true, true, true);
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        if (Assets.Load<DataAsset>(CodeWarmup.Path) is { } code) CodeWarmup.Compile(code.Text);
        player = ScriptedPlayer.Boot(arguments.With("screen", "MainMenu").With("save", arguments.Get("save", "late")));
        (player.Draws, player.KeepsPace) = (true, true);
        AudioSystem.OpenDevice();
        player.Wait(RestSeconds);
        using LongFrames frames = arguments.Has("covers") ? new(LongMs) { TellsHidden = true } : null;
        bool races = !arguments.Has("menus");
        var setup = DriveSetup.From(arguments.Get("stage", "vuzezad-s1"), arguments);
        foreach (string round in new[] { "", ", again" })
        {
            suffix = round;
            Visit("the map", Menus.OpenVuviriCityMap, races ? () => Race(setup) : null);
            Visit("the garage", Menus.OpenGarage);
            Visit("the car shop", () => Menus.OpenCarShop());
            Visit("the club store", () => Menus.OpenClubStore());
            Visit("the online hub", Menus.OpenOnline, () => Visit("friends", Menus.OpenFriends));
        }
        GameLoop.Reset();
        Preferences.Finish();
    }

    void Race(DriveSetup setup)
    {
        Await("a race until it is in sight", () => player.BeginRace(setup, RunTicket.ToOrigin(RunKind.Debug)), () => !Menus.IsRaceLoading());
        Await("and until it can be driven", () => { }, () => IsDriven);
        player.Wait(RestSeconds);
        Await("its retry until it can be driven", () => Menus.RetryRun(), () => IsDriven && !Menus.IsRaceLoading());
        player.Wait(RestSeconds);
        Await("from the race to the map", Menus.EndRun, () => player.CurrentScreen == MenuNavigator.VuviriCityMap && player.IsSettled);
        player.Wait(RestSeconds);
    }

    void Visit(string screen, Action open, Action there = null)
    {
        Type from = player.CurrentScreen;
        Await("to " + screen, open, () => player.CurrentScreen != from && player.IsSettled);
        player.Wait(RestSeconds);
        there?.Invoke();
        Await("back from " + screen, () => Menus.Back(), () => player.CurrentScreen == from && player.IsSettled);
        player.Wait(RestSeconds);
    }

    void Await(string name, Action click, Func<bool> isThere)
    {
        double began = Time.Real, hidden = 0, longest = 0;
        click();
        for (double last = began; !isThere(); last = Time.Real)
        {
            bool wasHidden = LongFrames.IsHidden;
            player.Frame();
            if (wasHidden) hidden += Time.Real - last;
            else longest = Math.Max(longest, Time.FrameEnded - Time.FrameBegan);
            if (Time.Real - began > 30) throw player.Failure($"Waited in vain {name}");
        }
        Bench.Report($"waits: {name}{suffix}", Time.Real - began, $"s, {hidden:0.00} of it under cover; longest frame in sight {longest * 1000:0} ms");
    }
}

using Vantor.App;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Replay;
using Vantor.Story;
using Vantor.Track;
using Vantor.UI.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// The longest frames in sight, each thing twice: a race, a ranked one against a ghost, a drift battle, a lesson and a delivery, the last
/// three from the map, and all of them back by way of their results; a close finish with its replay; a new player's first run; and the way
/// from the garage to the menu. Name an empty MESA_SHADER_CACHE_DIR to see a first start's. Options: --only NAME, --once; --step NAME for
/// any step of the season instead; --work counts only processor time, for a busy machine; --titled to pass the title's warm-up first;
/// --hurry draws few frames of the middle of races; --title alone watches the title in a window (SDL_VIDEODRIVER=offscreen serves) until it
/// has readied all; --seconds of a race, --long MS, --covers to hear of long frames under covers too, --paced to let covers last as long as
/// a player sees them, --stage, and those of a drive.
/// </summary>
public sealed class StallBench : IBench
{
    const float FrameSeconds = 1f / 30f, StallMs = 33f, UsualSeconds = 70f, ResultSeconds = 5f, MenuSeconds = 2f, ReplaySeconds = 12f;
    const float RivalBehind = 5f;    // metres at the line of a close finish

    // In a hurry: which frames are drawn all the same. Only the first in a row finds much that is new.
    const float SettingOffSeconds = 6f, FinishMetres = 150f;
    const int DrawnInARow = 3, DrawnEvery = 30;

    Arguments options;

    DriveSetup Setup => DriveSetup.From(options.Get("stage", "vuzezad-s1"), options);

    public string Name => "stalls";

    public void Run(Arguments arguments)
    {
        // As in a window.
        options = arguments;
        WarmupHelpers.CanStart = true;
        SaveCoordinator.WritesBehind = true;
        Preferences.WritesBehind = true;
        Graphics.IsPaced = true;
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        if (arguments.Has("title"))
        {
            Watch("title", WaitAtTheTitle);
            return;
        }
        if (arguments.Has("titled")) Bench.Report("stalls: the title's warm-up", Bench.Milliseconds(WarmUp), "ms");
        (string Name, Action<string> Play)[] cases =
        [
            ("race", name => Race(name)),
            ("ranked", name => Race(name, RecordGhost())),
            ("battle", name => PlayStep(name, "s1.cup.drift_qf")),
            ("lesson", name => PlayStep(name, MapCareerEvents.DriftPracticeId)),
            ("delivery", name => Deliver(name, "vuzezad.deliver_depot")),
            ("replay", FinishClosely),
            ("prologue", name => PlayStep(name, null)),
            ("garage", LeaveTheGarage),
        ];
        if (arguments.Has("step")) cases = [(arguments.Get("step", ""), name => PlayStep(name, arguments.Get("step", "")))];
        foreach (var (name, play) in cases.Where(entry => entry.Name.Contains(arguments.Get("only", ""))))
        {
            play(name);
            if (!arguments.Has("once")) play(name + " again");
        }
        // All that is saved is written before its folder goes.
        GameLoop.Reset();
        Preferences.Finish();
    }

    static bool IsAmidRace => GameManager.Instance is { CurrentState: GameState.Racing, FinishPresentationActive: false }
        && FinishLineTrigger.Instance is { RunElapsed: > SettingOffSeconds, RemainingDistance: > FinishMetres };

    static void WaitAtTheTitle()
    {
        Window.Open("Vantor", Screen.Size);
        GameStartup.Stages.Run(new Launch(new Arguments()).Boot);
        float doneAt = float.PositiveInfinity;
        Window.Presented += () =>
        {
            if (ShaderWarmup.IsDone) doneAt = Math.Min(doneAt, Time.UnscaledNow);
            if (Time.UnscaledNow > doneAt + ResultSeconds) Application.Quit();
        };
        Window.Run();
    }

    static void WarmUp()
    {
        // So that there is a screen, which the menus' shaders are made for.
        Pictures.DrawFrame();
        CodeWarmup.StartOnce();
        foreach (PipelineState state in ShaderWarmupSet.Recorded) Graphics.Warm(state, isForLater: true);
        Graphics.WarmSmoothing();
        Glow.Prepare();
    }

    byte[] RecordGhost()
    {
        ReplaySubject.Record(Setup, options.Get("seconds", UsualSeconds));
        return GhostRecorder.Instance.BuildGhostBytes();
    }

    void Race(string name, byte[] ghost = null)
    {
        ScriptedPlayer player = Draw(ScriptedPlayer.Boot("--save late --screen MainMenu")).Wait(0.5f);
        Watch(name, () =>
        {
            player.StartRace(Setup, ghost).Drive(options.Get("seconds", UsualSeconds), cornerBias: 1f);
            if (GameManager.Instance.CurrentState != GameState.Finished) return;
            MainThread.Post(player.Wait(ResultSeconds).Settle().Navigator.EndRun);
            player.Wait(MenuSeconds).Settle();
        });
    }

    void LeaveTheGarage(string name)
    {
        ScriptedPlayer player = Draw(ScriptedPlayer.Boot("--save late --screen Garage")).Wait(MenuSeconds).Settle();
        Watch(name, () => player.Back().Wait(MenuSeconds).Settle());
    }

    void FinishClosely(string name)
    {
        ScriptedPlayer player = Draw(ScriptedPlayer.Boot("--save late --screen MainMenu --open-held")).Wait(0.5f);
        Watch(name, () =>
        {
            player.StartRace(Setup with { Rivals = 1 }).Drive(SettingOffSeconds, cornerBias: 1f);
            RaceTrack road = GameManager.Instance.Track;
            void Place(CarController_V2 car, float beforeLine) =>
                car.TeleportToDistance(road.AdvanceRaceDistance(road.RaceStartDistance, road.RaceLength - beforeLine), 25f);
            Place(GameManager.Instance.PlayerCar, 30f);
            Place(RaceSession.Instance.Bots[0].Car, 30f + RivalBehind);
            player.Drive(5f).WaitFor<PostRaceScreenView>().Wait(ResultSeconds).Settle();
            Bench.Report($"stalls, {name}: shown slowly", GameManager.Instance.PhotoFinish ? 1 : 0, "");
            MainThread.Post(player.Navigator.OpenReplay);
            MainThread.Post(player.Wait(ReplaySeconds).Settle().Navigator.CloseReplay);
            MainThread.Post(player.Wait(MenuSeconds).Settle().Navigator.EndRun);
            player.Wait(MenuSeconds).Settle();
        });
    }

    void PlayStep(string name, string step)
    {
        using var season = new Playthrough(step);
        Draw(season.Newcomer.Player);
        if (step != null) season.Enter();
        Watch(name, () =>
        {
            if (step == null) season.Enter();
            season.PlayNextStep();
        });
    }

    void Deliver(string name, string course)
    {
        var visit = new JobVisit(options);
        Draw(visit.Player).Wait(0.5f);
        Watch(name, () => visit.Start(course).DriveToTheEnd().Leave());
    }

    void Watch(string name, Action play)
    {
        float limit = options.Get("long", StallMs);
        using var frames = new LongFrames(limit, onlyWork: options.Has("work"))
        {
            TellsHidden = options.Has("covers"),
            ExcusesNone = options.Has("title"),
        };
        play();
        Bench.Report($"stalls, {name}: covers hid", frames.HiddenMs / 1000,
            "s: " + string.Join(", ", frames.Covers.Select(cover => $"{cover.Seconds:0.0} before {cover.Screen}")));
        Bench.Report($"stalls, {name}: worst frame", frames.Longest, "ms");
        Bench.Report($"stalls, {name}: a 3D picture stood for at most", frames.LongestPicture, $"ms; shown again by {frames.Repeated} frames");
        Bench.Report($"stalls, {name}: frames over {limit} ms", frames.Long, $"of {frames.Seen}; {frames.Disturbed} more as other programs worked");
    }

    static void Pace(ScriptedPlayer player)
    {
        player.KeepsPace = LongFrames.IsHidden;
        if (!player.KeepsPace) player.FrameSeconds = FrameSeconds;
    }

    ScriptedPlayer Draw(ScriptedPlayer player)
    {
        if (options.Has("hurry")) GameLoop.EndOfFrame += () => player.Draws = !IsAmidRace || Time.FrameCount % DrawnEvery < DrawnInARow;
        // As in a window: sounds are then read by other threads.
        AudioSystem.OpenDevice();
        (player.Draws, player.FrameSeconds) = (true, FrameSeconds);
        if (options.Has("paced")) GameLoop.EndOfFrame += () => Pace(player);
        return player;
    }
}

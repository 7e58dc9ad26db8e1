using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.Vehicle;

namespace Vantor.AI;

/// <summary>
/// Races each ranked rival round each route, in their own car and manner, so that players meet runs that were really driven.
/// What becomes of the recordings is the capture's business.
/// </summary>
public sealed class RankedBotCampaignRunner : Component
{
    const float LongestTimeScale = 8f;
    const float LaunchSeconds = 20f, LaunchRetrySeconds = 0.2f, SpawnSeconds = 30f, RaceSeconds = 600f, PauseSeconds = 0.75f;

    Entry[] entries = [];
    bool running, contentReady, captureFinished;
    float requestedTimeScale = 1f, previousTimeScale = 1f;
    CarDefinition previousCar;
    BotDriverDefinition? runtimeDriver;
    StoreScope? loadout;

    static RankedBotCampaignRunner() => GameLoop.Resetting += () =>
    {
        Completed = Total = 0;
        CurrentLabel = "";
        LastError = "";
    };

    /// <summary>One run to record: whose, and on which track.</summary>
    public readonly record struct Entry(string IdentityKey, string RouteId);

    public static event Action Changed;

    public static RankedBotCampaignRunner? Instance { get; private set; }
    public static new bool IsRunning => Instance is { running: true };
    public static int Completed { get; private set; }
    public static int Total { get; private set; }
    public static string CurrentLabel { get; private set; } = "";
    public static string LastError { get; private set; } = "";

    /// <returns>False, with nothing changed, while a campaign runs or without anything to record.</returns>
    public static bool StartCampaign(IReadOnlyList<Entry> entries, float timeScale)
    {
        if (IsRunning || entries is not { Count: > 0 }) return false;
        var node = new Node(nameof(RankedBotCampaignRunner));
        node.KeepAcrossScenes();
        RankedBotCampaignRunner runner = node.Add<RankedBotCampaignRunner>();
        (runner.entries, runner.requestedTimeScale) = ([.. entries], Math.Clamp(timeScale, 1f, LongestTimeScale));
        runner.StartRoutine(runner.Campaign());
        return true;
    }

    public static void StopCampaign(string reason) => Instance?.FailAndStop(reason);

    protected override void OnCreate()
    {
        if (Instance.IsAlive()) Node.Destroy();
        else Instance = this;
    }

    protected override void OnDestroy()
    {
        if (Instance != this) return;
        if (running) CleanUp();
        Instance = null;
    }

    IEnumerator Campaign()
    {
        running = true;
        Completed = 0;
        Total = entries.Length;
        LastError = "";
        (previousTimeScale, previousCar) = (Time.Scale, SelectionState.SelectedCar);
        RankedBotCapture.Captured += OnCaptured;
        Changed.Raise();
        if (RankedBotIdentityLibrary.Load() is not { } library)
        {
            FailAndStop("No ranked bot identity library was found.");
            yield break;
        }
        for (int i = 0; i < entries.Length && running; i++)
        {
            yield return Capture(i, library.GetByKey(entries[i].IdentityKey), ContentRegistry.GetTrackById(entries[i].RouteId));
            if (!running) yield break;
            CloseLoadout();
            Completed++;
            Changed.Raise();
            yield return Wait.RealSeconds(PauseSeconds);
        }
        if (running) Finish();
    }

    IEnumerator Capture(int index, RankedBotIdentity? identity, TrackDefinition? track)
    {
        CarDefinition? car = identity?.ResolveCar();
        if (track is not { IsClosedLoop: true } || car?.Template == null)
        {
            FailAndStop($"Invalid campaign content for {entries[index].IdentityKey} / {entries[index].RouteId}.");
            yield break;
        }
        CurrentLabel = $"{index + 1}/{entries.Length}  {identity!.displayName}  {car.DisplayName}  {track.Id}  {identity.elo} ELO";
        Changed.Raise();
        (contentReady, captureFinished) = (false, false);
        loadout = RankedBotGarage.Dress(identity);
        SelectionState.SelectedTrack = track;
        SelectionState.SelectedCar = car;
        SelectionState.SelectedGameMode = GameMode.Timed;
        RankedContext.Clear();
        VersusContext.Clear();
        StoryRaceContext.Begin(new RaceConfig
        {
            Track = track,
            Mode = StoryRaceMode.Sprint,
            IsCustomRace = true,
            UseFullLoop = true,
            Title = "RANKED BOT CAPTURE",
            Subtitle = identity.displayName,
        });
        RankedBotCapture.ArmForRoute(identity.key, identity.displayName, identity.elo, track.Id);
        if (GameManager.Instance is not { } game)
        {
            FailAndStop("GameManager is not available.");
            yield break;
        }

        game.ContentSpawned += OnContentSpawned;
        bool launched = false;
        for (float giveUp = Time.UnscaledNow + LaunchSeconds; running && !launched && Time.UnscaledNow < giveUp;)
        {
            launched = MenuNavigator.Instance?.StartRace(RunTicket.ToOrigin(RunKind.Debug)) == true;
            if (!launched) yield return Wait.RealSeconds(LaunchRetrySeconds);
        }
        if (launched) yield return Await(() => contentReady, SpawnSeconds);
        game.OrNull()?.ContentSpawned -= OnContentSpawned;
        if (!launched) FailAndStop("The next race could not be launched from the current menu state.");
        else if (!contentReady) FailAndStop("Timed out while spawning the campaign car and route.");
        else ConfigurePlayerBot(game, identity);
        if (!running) yield break;

        // Every spawn puts the clock back to its usual pace.
        Time.Scale = requestedTimeScale;

        yield return Await(() => captureFinished, RaceSeconds);
        if (!captureFinished) FailAndStop("The active bot run did not finish within ten real-time minutes.");
    }

    IEnumerator Await(Func<bool> holds, float seconds)
    {
        for (float giveUp = Time.UnscaledNow + seconds; running && !holds() && Time.UnscaledNow < giveUp;) yield return null;
    }

    void ConfigurePlayerBot(GameManager game, RankedBotIdentity identity)
    {
        if (game.PlayerCar is not { } car || !game.Track.IsAlive())
        {
            FailAndStop("The spawned race has no player car or road.");
            return;
        }
        car.Node.Get<CarJoystickDriver_V2>()?.Enabled = false;
        runtimeDriver.OrNull()?.Destroy();
        runtimeDriver = new BotDriverDefinition();
        runtimeDriver.ConfigureRankedRuntime(identity);
        RaceTrackData road = RaceTrackData.Build(game.Track, GhostRecorder.CurrentTrackKey()).WithSpeedProfile(car.PersonalSpeedProfile);
        float skill = (identity.pace + identity.corneringSkill + identity.brakingSkill + identity.lineAccuracy) / 4f;
        var difficulty = RaceDifficultyProfile.Autopilot(
            skill, (int)MathF.Round(2f * identity.mistakeProneness), RivalNitroPolicy.Full, 0.86f + 0.14f * Maths.Clamp01(skill), 0f);
        car.Node.Add<BotDriver>().Configure(runtimeDriver, road, car, car, difficulty, seedSalt: 0);
    }

    void OnCaptured(string key, string name, int rating) => captureFinished = true;

    void OnContentSpawned() => contentReady = true;

    void FailAndStop(string reason)
    {
        if (!running && Instance != this) return;
        running = false;
        LastError = CurrentLabel = reason;
        RankedBotCapture.Cancel();
        CleanUp();
        Changed.Raise();
        Log.Warning($"[Ranked] Automated bot campaign stopped: {reason}");
        Node.Destroy();
    }

    void Finish()
    {
        running = false;
        CurrentLabel = $"Complete: {Completed}/{Total} runs recorded";
        CleanUp();
        Changed.Raise();
        Log.Info($"[Ranked] Automated bot campaign completed: {Completed}/{Total} runs.");
        Node.Destroy();
    }

    void CleanUp()
    {
        RankedBotCapture.Captured -= OnCaptured;
        GameManager.Instance?.ContentSpawned -= OnContentSpawned;
        CloseLoadout();
        Time.Scale = previousTimeScale;
        if (previousCar != null) SelectionState.SelectedCar = previousCar;
        runtimeDriver.OrNull()?.Destroy();
        runtimeDriver = null;
    }

    void CloseLoadout()
    {
        loadout?.Dispose();
        loadout = null;
    }
}

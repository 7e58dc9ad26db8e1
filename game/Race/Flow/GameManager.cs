using Vantor.App;
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.Track;
using Vantor.UI.Framework;
using Vantor.Vehicle;

namespace Vantor.Race;

public enum GameState { Loading, Racing, Finished }

/// <summary>Takes a run from its spawn through the countdown to the finish, and owns its car and road meanwhile.</summary>
public sealed partial class GameManager : Component
{
    Routine? beginRaceRoutine, finishRaceRoutine;
    Action<Exception> raceStartFault;
    bool replayWorldOnly, rollsIn = true, awaitsPlayer;

    public event Action<GameState> StateChanged;
    public event Action RacePreparationStarted;

    /// <summary>Raised once a run's car and road exist.</summary>
    public event Action ContentSpawned;

    /// <summary>Each number of the countdown, then 0 once the race is under way.</summary>
    public event Action<int> CountdownTick;
    public event Action RaceStarted, RunEnded, RaceStartFailed;

    public static GameManager Instance { get; private set; }

    public GameState CurrentState
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            StateChanged.Raise(value);
        }
    }

    /// <summary>Null once the car is destroyed.</summary>
    public CarController_V2 PlayerCar { get => field.OrNull()!; set; }
    public RaceTrack Track { get => field.OrNull()!; set; }
    public IReadOnlyList<CornerAnalyzer.CornerInfo>? Corners => PlayerCar?.Corners;

    public bool SpawnInProgress { get; private set; }

    /// <summary>From the spawn to the finish.</summary>
    public static bool IsRunUnderWay => Instance is { beginRaceRoutine: not null } or { CurrentState: GameState.Racing };

    /// <summary>A drift match or a job stands open while its verdict and results are shown, but there nobody has to take the wheel again.</summary>
    bool IsUnderWay => IsRunUnderWay && !IsTwoPlayerRace
        && DriftBattlePrototypeController.Instance is not { Phase: DriftBattlePrototypeController.BattlePhase.Verdict }
        && (MenuNavigator.Instance?.CurrentScreen is not { } screen || MenuNavigator.IsGameplayScreen(screen));

    /// <summary>What to tell the player about the last start that failed.</summary>
    public string? StartFailure { get; private set; }

    /// <summary>Starts a run from the current selection, whatever the last one was doing.</summary>
    /// <param name="isRetry">The player has just seen the cars roll in, and wants to drive.</param>
    public void SpawnAndBeginRace(bool isRetry = false)
    {
        rollsIn = !isRetry;
        Spawn(worldOnly: false);
    }

    /// <summary>Spawns road and car for a replay or a staged scene; no run follows.</summary>
    public void SpawnReplayWorld() => Spawn(worldOnly: true);

    /// <summary>Releases the car and starts the clock.</summary>
    public void BeginRace()
    {
        if (CurrentState == GameState.Racing)
        {
            Log.Error("[GameManager] BeginRace refused: a race is already running.");
            return;
        }
        AdoptSceneContent();
        if (PlayerCar == null || Track == null)
        {
            Log.Warning("[GameManager] Cannot begin race: car or track missing.");
            return;
        }
        PlayerCar.BeginNitroRace();
        PlayerCar.SetFrozen(false);
        PlayerCar.Node.Get<CarVisuals>()?.SetHeadlightGlowsVisible(false);
        CurrentState = GameState.Racing;
        FinishLineTrigger.Instance.BeginRun();
        Log.Info($"[GameManager] GO on {Track.Node.Name} in {PlayerCar.Node.Name}.");
        RaceStarted.Raise();
    }

    /// <summary>Drops the run in whatever phase it is, without a result, and leaves the car standing.</summary>
    public void AbandonRun()
    {
        HaltRun();
        GameplayCamera?.EndFinishLookBack();
    }

    /// <summary>The picture stays as it is until the wipe has covered it.</summary>
    public void ReturnToMenuFromMultiplayer()
    {
        HaltRun();
        if (MenuNavigator.Instance is not { } navigator) return;
        if (navigator.ActiveTicket.Issued) navigator.EndRun();
        else navigator.ReturnToOnlineLobby();
    }

    void HaltRun()
    {
        ResetRunState();
        PlayerCar?.EndNitroRace();
        PlayerCar?.SetFrozen(true);
    }

    /// <summary>Whoever comes back to his window needs a moment to take the wheel.</summary>
    void HoldForPlayer()
    {
        if (!IsUnderWay || SpawnInProgress || HeldForReveal) return;
        awaitsPlayer = Time.Held = true;
    }

    public void RestartRace()
    {
        CurrentState = GameState.Loading;
        if (Scenes.ActiveName.Length > 0) Scenes.Load(Scenes.ActiveName);
    }

    protected override void OnCreate()
    {
        if (Instance.IsAlive())
        {
            Node.Destroy();
            return;
        }
        Instance = this;
        raceStartFault = FailRaceStart;
        InstallServices();
    }

    protected override void OnFirstFrame()
    {
        EnsureGameplayCamera();
        bool runBegun = beginRaceRoutine != null || CurrentState != GameState.Loading;
        if (!runBegun && !HasMenus) StartRoutine(RaceSceneContent());
    }

    // No frame runs in a minimised window, and it often has the focus back before the next one.
    protected override void OnPause(bool paused) => HoldForPlayer();

    protected override void OnLateFrame()
    {
        if (!Application.IsFocused || Input.WasGamepadLost) HoldForPlayer();
        else if (!IsUnderWay || Input.WasAnythingPressed || Time.Scale <= 0f) awaitsPlayer = false;
        Time.Held = IsUnderWay && (awaitsPlayer || !Application.IsFocused);
    }

    protected override void OnDisable()
    {
        if (Instance == this) (Time.Scale, Time.Held, Graphics.IsSceneHeld) = (1f, false, false);
    }

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null!;
    }

    void Spawn(bool worldOnly)
    {
        StoryRaceContext.ResetResult();
        ResetRunState();
        replayWorldOnly = worldOnly;
        SpawnInProgress = true;
        StartFailure = null;
        Graphics.IsSceneHeld = true;
        RacePreparationStarted.Raise();
        Routine started = StartRoutine(GuardedRoutine.Run(BeginRaceRoutine(), raceStartFault));
        beginRaceRoutine = started.IsDone ? null : started;
    }

    void ResetRunState()
    {
        StopRoutine(beginRaceRoutine);
        StopRoutine(finishRaceRoutine);
        beginRaceRoutine = finishRaceRoutine = null;
        Time.Scale = 1f;
        RaceEndingDirector.Instance.Release();
        SpawnInProgress = Graphics.IsSceneHeld = FinishPresentationActive = FinishMomentSkipped = PhotoFinish = false;
        ClearStartFlags();
        FinishLineTrigger.Instance.ResetRun();
        CurrentState = GameState.Loading;
    }

    IEnumerator BeginRaceRoutine()
    {
        yield return SpawnSelectedContentAsync();
        yield return null;
        EnsureGameplayCamera();
        HologramGateSharedResources.Upload();
        CarEffects.Upload();
        AmbienceController.Instance?.ReadAhead(Track.AmbienceProfile!);
        Graphics.KeepPictures();
        // These cut from one view to another, or bring a car on later.
        if (StagesItsStart(StoryRaceContext.Active) || StoryRaceContext.Active is { IsOneWayDelivery: true } || DrivingTutorialRace.IsActive)
            Graphics.KeepShaders();
        ContentSpawned.Raise();
        yield return StartSequence();
        beginRaceRoutine = null;
    }

    /// <summary>A scene without menus races whatever car and road stand in it.</summary>
    IEnumerator RaceSceneContent()
    {
        AdoptSceneContent();
        PlayerCar?.SetFrozen(true);
        if (PlayerCar == null) Log.Warning("[GameManager] No CarController_V2 found.");
        if (Track == null) Log.Warning("[GameManager] No RoadGenerator found.");
        if (PlayerCar == null || Track == null) yield break;
        yield return null;
        if (beginRaceRoutine != null || CurrentState != GameState.Loading) yield break;
        ContentSpawned.Raise();
        BeginRace();
    }

    void AdoptSceneContent()
    {
        PlayerCar ??= Scenes.FindAll<CarController_V2>(Search.All).Find(car => car.Node.Get<DisplayCar>() == null)!;
        Track ??= Scenes.Find<RaceTrack>(Search.All)!;
        if (PlayerCar != null) CarEffects.Ensure(PlayerCar);
    }

    void FailRaceStart(Exception exception)
    {
        Log.Exception(exception);
        Log.Error("[GameManager] The race could not start; returning to the menu.");
        StartFailure = RaceStartException.Describe(exception);
        AbandonRun();
        RaceStartFailed.Raise();
    }
}

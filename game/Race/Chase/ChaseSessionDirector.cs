/*
 * Runs chase mode as a state machine fed by events: spawned content binds it to the player,
 * settings and track, the start of the run asks for the first rival, and a finished or reloading
 * race winds it down. Each frame it steps the catch dip and the fades, then retries a pending
 * spawn once its time has come. The player's progress is measured against a road window, which can
 * be opened only after the player, settings and road are bound.
 */
using Vantor.AI;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

public enum ChaseState { Inactive, SessionStarting, RivalApproach, ChaseActive, TransitionToNextRival, Failed, Results }

public enum ChaseFailureCause { None, RivalEscaped, RoadExhausted }

/// <summary>Runs chase mode: rivals appear ahead on a loop, and each must be passed before it escapes or its road runs out.</summary>
public sealed partial class ChaseSessionDirector : RaceService<ChaseSessionDirector>
{
    GameManager game;
    ChaseModeSettings settings;
    CarController_V2 player;
    RaceTrack road;
    ChaseCar rival;
    ChaseProgressTracker playerProgress;
    uint playerTeleportRevision;

    /// <summary>
    /// Static events outlive a scene, so a reset of the game loop drops all their subscribers;
    /// listeners have to subscribe again afterwards.
    /// </summary>
    static ChaseSessionDirector() =>
        GameLoop.Resetting += static () => Changed = ChaseStarted = EscapeDangerStarted = RivalCaught = RunFailed = null;

    /// <summary>The state, the road window or the escape warning has changed.</summary>
    public static event Action? Changed;
    public static event Action? ChaseStarted, EscapeDangerStarted, RivalCaught, RunFailed;

    public static bool PackMode => Config is { ChaseRivalsTogether: true, IsFiniteChase: true };

    public ChaseState State
    {
        get;
        private set
        {
            // Setting the present state again is silent, so Changed marks a real transition, and
            // listeners already read the new value.
            if (field == value) return;
            field = value;
            Changed.Raise();
        }
    }

    /// <summary>
    /// Failed still counts as active, so going back to loading from there passes through the
    /// cleanup in FollowRace.
    /// </summary>
    public bool IsActive => State is not (ChaseState.Inactive or ChaseState.Results);
    public bool IsChaseConfig => Config is { IsChase: true };
    public int TargetRivalCount => Config?.ChaseTargetCount ?? 0;

    /// <summary>Counts from 1, and on past the last catch.</summary>
    public int RivalNumber { get; private set; }
    public ChaseDuelPacer Duel { get; } = new();
    public Node? ActiveRival => rival?.Car.OrNull()?.Node;
    public BotDriver? ActiveRivalBot => rival?.Bot.OrNull();
    public float RivalPowerMultiplier { get; private set; } = 1f;

    // The road window: what the player may drive on the present rival.
    public int RoadWindowRevision { get; private set; }
    public float RoadWindowStart { get; private set; }
    public float RoadWindowLength { get; private set; }
    public float ChaseDistanceUsed => playerProgress.ForwardTravel;
    /// <summary>
    /// With a window of 2000 m and 500 m driven, 1500 m are left and ChaseDistance01 is 0.25.
    /// Driving beyond the end leaves them at 0 and 1.
    /// </summary>
    public float RoadLeft => MathF.Max(0f, RoadWindowLength - ChaseDistanceUsed);
    public float ChaseDistance01 => RoadWindowLength > 0f ? Maths.Clamp01(ChaseDistanceUsed / RoadWindowLength) : 0f;

    static RaceConfig Config => StoryRaceContext.Active!;

    /// <summary>
    /// Keeps the multiplier within 0.05 to 2, so 3 becomes 2. It is remembered when no rival is
    /// out, but only a present rival is told at once.
    /// </summary>
    public void SetRivalPower(float multiplier)
    {
        RivalPowerMultiplier = Maths.Clamp(multiplier, 0.05f, 2f);
        rival?.SetPower(RivalPowerMultiplier);
    }

    /// <summary>Appends the chase's cars for the results, the caught ones first.</summary>
    public void CollectStageRivals(List<(BotDriver Bot, bool Caught)> rivals)
    {
        rivals.AddRange(from caught in parkedCaught.Concat(fallingBack) where caught.Usable select (caught.Bot, true));
        // The present rival goes before the pack. It may be null, and the pattern drops it then,
        // along with cars that are no longer usable.
        rivals.AddRange(from free in pack.Prepend(rival) where free is { Usable: true } select (free.Bot, false));
    }

    protected override void OnEnable()
    {
        // Kept in a field so that OnDisable unsubscribes from the same manager that was subscribed
        // to here.
        game = GameManager.Instance;
        game?.ContentSpawned += Bind;
        game?.StateChanged += FollowRace;
        FinishLineTrigger.RunStarted += StartRun;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= Bind;
        game?.StateChanged -= FollowRace;
        FinishLineTrigger.RunStarted -= StartRun;
        CleanupAllRivals();
    }

    protected override void OnFrame()
    {
        TickCatchDip();
        TickFades();
        // The retry time is on the unscaled clock, so slowed game time does not put the spawn off.
        if (SpawnPending && IsChaseConfig && Time.UnscaledNow >= nextSpawnRetryAt) SpawnNextRival();
    }

    void Bind()
    {
        // Comes before the check of the config, so that rivals of an earlier chase are cleared
        // even when the new race is none.
        CleanupAllRivals();
        State = ChaseState.Inactive;
        if (!IsChaseConfig) return;
        (settings, player, road) = (ChaseModeSettings.Load(), game.PlayerCar, game.Track);
        if (player == null || road is not { ClosedLoop: true })
        {
            // The state stays Inactive here, which makes StartRun and FollowRace ignore the race.
            Log.Error("[CHASE] A live player and authored closed-loop road are required.");
            return;
        }
        RivalNumber = 1;
        RoadWindowRevision = 0;
        RivalFatigue01 = 0f;
        LogicalGap = 0f;
        ResetScore();
        OpenRoadWindow();
        BuildRoster();
        State = ChaseState.SessionStarting;
    }

    void StartRun()
    {
        // A start in any other state, such as Inactive after a refused bind, spawns nothing.
        if (State == ChaseState.SessionStarting) SpawnNextRival();
    }

    void FollowRace(GameState state)
    {
        if (State == ChaseState.Inactive) return;
        if (state == GameState.Finished)
        {
            // Records are saved before the state changes, so listeners to Changed that read them
            // for the results find them written.
            WindDown();
            SaveRecords();
            State = ChaseState.Results;
        }
        // Results is not active, so loading after a finished race leaves the state alone until
        // Bind resets it.
        if (state != GameState.Loading || !IsActive) return;
        // Left in mid-chase: nothing may go on spawning or slowing time behind the menus.
        CleanupAllRivals();
        State = ChaseState.Inactive;
    }

    /// <summary>
    /// Takes the start, teleport revision and pace at one moment, so that later comparisons share a
    /// baseline. The length is at least 1 m, and the revision rises even if the new window equals
    /// the old one.
    /// </summary>
    void OpenRoadWindow()
    {
        playerProgress.Reset(player.RoadDistance);
        (RoadWindowStart, RoadWindowLength) = (player.RoadDistance, MathF.Max(1f, settings.rivalRoadMetres));
        (playerTeleportRevision, playerPace) = (player.TeleportRevision, player.ActualSpeed);
        RoadWindowRevision++;
        Changed.Raise();
    }

    /// <summary>
    /// Measures round the loop by its spline length, which has a meaning only on the closed road
    /// that Bind insists on.
    /// </summary>
    float Gap(CarController_V2 from, CarController_V2 to) => ChaseLoopMath.SignedGap(from.RoadDistance, to.RoadDistance, road.SplineLength);

    float Wrap(float distance) => ChaseLoopMath.Wrap(distance, road.SplineLength);
}

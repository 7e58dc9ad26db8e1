/*
 * Holds the field of one race and drives its bookkeeping. A Prepare call leaves the config, Bind
 * builds the field from it when the content has spawned, and StartRun sets progress and results
 * back when the run begins. From then on the physics step counts progress, sorts the standings and
 * looks for finishers, until the end of the run leads to EndRun. The entrants list is the shared
 * state: the standings, finish times and slipstream all work from it, and Enter and
 * UnregisterDynamicEntrant keep the bots list in step with it.
 */
using Vantor.AI;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Knows who is in the race and in which order, and writes the results.</summary>
public sealed partial class RaceSession : RaceService<RaceSession>
{
    readonly List<Entrant> entrants = [];
    readonly List<BotDriver> bots = [];

    GameManager game;
    /// <summary>
    /// The pending config waits for the next Bind, which moves it to the active one and empties it.
    /// A race bound without a new Prepare call is therefore a solo race.
    /// </summary>
    RaceConfig? pendingStoryConfig, activeStoryConfig;
    Entrant playerEntrant;
    RaceTrack raceRoad;
    float raceTargetDistance;

    /// <summary>The run's clock when the progress was last counted. Frames fall between two steps.</summary>
    float countedAt;

    public IReadOnlyList<Entrant> Entrants => entrants;
    public IReadOnlyList<BotDriver> Bots => bots;
    public bool HasOpponents => bots.Count > 0;
    public CarController_V2? PlayerCar => playerEntrant?.Car.OrNull();
    public RaceFightLog FightLog { get; } = new();
    public float RivalGapSeconds => FightLog.GapSeconds;

    /// <summary>Two players who take turns are numbered, as on the card before and in the results after.</summary>
    static string? PlayerName => VersusContext.Phase switch
    {
        VersusPhase.None => LocalPlayerProfile.DisplayName,
        VersusPhase.Player2Racing => "PLAYER 2",
        _ => "PLAYER 1",
    };

    static float RunClock => FinishLineTrigger.Instance?.RunElapsed ?? 0f;

    public void PrepareSoloRace() => pendingStoryConfig = null;

    public void PrepareStoryRace(RaceConfig config) => pendingStoryConfig = config;

    /// <summary>Adds a car where it stands, while the run is on.</summary>
    public Entrant? RegisterDynamicEntrant(CarController_V2 car, BotDriver? bot, string displayName)
    {
        if (!car.IsAlive()) return null;
        float progress = MathF.Max(0f, raceRoad.OrNull()?.RaceDistanceFromStart(car.RoadDistance) ?? 0f);
        return Enter(car, bot, displayName.OrIfBlank("RIVAL"), progress);
    }

    public void UnregisterDynamicEntrant(Entrant? entrant)
    {
        // The player cannot be taken out. The lists change at once, so a call from inside a loop
        // over Entrants would break that loop.
        if (entrant == null || entrant == playerEntrant) return;
        SetContactPeer(entrant, false);
        entrants.Remove(entrant);
        bots.Remove(entrant.Bot!);
        standings.Remove(entrant);
        finishTimes.Remove(entrant);
    }

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += Bind;
        FinishLineTrigger.RunStarted += StartRun;
        FinishLineTrigger.RunFinished += EndRun;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= Bind;
        FinishLineTrigger.RunStarted -= StartRun;
        FinishLineTrigger.RunFinished -= EndRun;
    }

    protected override void OnPhysicsStep()
    {
        // A car alone gets no standings from here; its progress is still counted once, by EndRun.
        if (entrants.Count < 2 || !raceRoad.IsAlive()) return;
        bool running = FinishLineTrigger.IsRunUnderWay;
        ApplyAntiRamBrakes(Time.Step);
        // Progress comes first because the order, and then the finish, are judged by it. Sorting
        // goes on outside a run too, so there is an order before the start.
        if (running) UpdateProgress();
        UpdateSlipstream(Time.Step);
        if (running) FightLog.Step(Time.Step);
        SortStandings();
        UpdateRearThreat();
        if (running) DetectRaceFinishes();
    }

    protected override void OnFrame() => KeepCarsReady();

    void Bind()
    {
        Clear();
        if (game.PlayerCar is not { } car || game.Track is not { } road) return;
        (raceRoad, activeStoryConfig, pendingStoryConfig) = (road, pendingStoryConfig, null);
        // Progress is held against this over all laps: 3 laps of 2000 m make 6000 m.
        raceTargetDistance = road.RaceLength * FinishLineTrigger.LapsOf(activeStoryConfig, road);
        // The player enters before the grid is placed, and equal cars keep the order of entry, so
        // a tie leaves him ahead of those who came later.
        playerEntrant = Enter(car, null, PlayerName.OrIfBlank("YOU"), progress: 0f);
        playerEntrant.IsPlayer = true;
        playerEntrant.GridDistance = playerEntrant.PreviousDistance = road.RaceStartDistance;
        playerEntrant.GridLateral = 0f;
        if (activeStoryConfig != null) PlaceGrid(activeStoryConfig);
    }

    Entrant Enter(CarController_V2 car, BotDriver? bot, string name, float progress)
    {
        var entrant = new Entrant
        {
            Car = car,
            Bot = bot,
            Name = name,
            GridDistance = car.RoadDistance,
            GridLateral = car.LateralOffset,
            PreviousDistance = car.RoadDistance,
            Progress = progress,
        };
        entrants.Add(entrant);
        if (bot != null) bots.Add(bot);
        SetContactPeer(entrant, true);
        return entrant;
    }

    void Clear()
    {
        // The contacts have to be undone while the list still names the cars.
        foreach (Entrant entrant in entrants) SetContactPeer(entrant, false);
        entrants.Clear();
        bots.Clear();
        carParts.Clear();
        carsKept = 0;
        standings.Clear();
        ClearResults();
        playerEntrant = null!;
        raceRoad = null!;
        activeStoryConfig = null;
        raceTargetDistance = 0f;
        trackData = null;
        FightLog.End();
        SetRearThreat(default);
        // Whoever signed up for the tells before this point hears no more of them and has to sign
        // up again.
        RivalTells.Clear();
    }

    void StartRun()
    {
        MapCareerEvents.BeginAttempt(activeStoryConfig!, FinishLineTrigger.Instance.RunId);
        // The log follows one rival, the first entrant with a bot, and none in a chase.
        Entrant? rival = activeStoryConfig is { IsChase: true } ? null : entrants.Find(static entrant => entrant.Bot != null);
        FightLog.Begin(PlayerCar, rival);
        ClearResults();
        foreach (Entrant entrant in entrants)
        {
            if (!entrant.Car.IsAlive() || !raceRoad.IsAlive()) continue;
            entrant.PreviousDistance = entrant.Car.RoadDistance;
            // Measured from the start line, so a car that stands 8 m before it begins at -8 and
            // has to drive those metres as well.
            entrant.Progress = raceRoad.SignedDistanceDelta(raceRoad.RaceStartDistance, entrant.PreviousDistance);
            entrant.ForgetPassings(raceTargetDistance);
        }
    }

    void UpdateProgress()
    {
        if (!raceRoad.IsAlive()) return;
        foreach (Entrant entrant in entrants)
        {
            if (!entrant.Car.IsAlive()) continue;
            // Progress is a sum of small moves and not a place on the road, which lets it grow
            // past one lap; driving backwards takes metres off. The previous distance must move
            // along in the same pass, or the next call would count the same metres again.
            float driven = raceRoad.SignedDistanceDelta(entrant.PreviousDistance, entrant.Car.RoadDistance);
            entrant.Progress += driven;
            entrant.PreviousDistance = entrant.Car.RoadDistance;
            entrant.NotePassings(RunClock, driven);
        }
        countedAt = RunClock;
    }
}

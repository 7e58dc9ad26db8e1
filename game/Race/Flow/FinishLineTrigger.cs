using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Keeps the clock and the distance of the player's run. Every run ends through it, at the line or before.</summary>
public sealed class FinishLineTrigger : RaceService<FinishLineTrigger>
{
    public enum RunState { Idle, Running, Finished }

    const float FinishDistanceTolerance = 2f, FinishToleranceMaxFraction = 0.005f;

    GameManager game;
    CarController_V2? car;
    RaceTrack? road;
    float raceStart, raceLength, targetDistance, prevDistance;
    double startedAt, endedAt;
    bool distanceFinishHeld;

    /// <summary>Negative for whoever has turned round at the start: the way back counts for nothing.</summary>
    float travelled;

    static FinishLineTrigger() => GameLoop.Resetting += static () => RunStarted = RunFinished = null;

    /// <summary>Each is raised once a run.</summary>
    public static event Action? RunStarted, RunFinished;

    public static bool IsRunUnderWay => Instance is { State: RunState.Running };

    public RunState State { get; private set; }
    public string RunId { get; private set; }

    /// <summary>Exact in a physics step too, so that a finish takes as long on a slow computer as on a fast one.</summary>
    public float RunElapsed => (float)((State == RunState.Running ? Time.NowExact : endedAt) - startedAt);

    /// <summary>Metres driven forward since the start.</summary>
    public float RaceProgress => MathF.Max(0f, travelled);
    public bool Endless { get; private set; }
    public int TotalLaps { get; set; } = 1;

    public int CompletedLaps => raceLength > 0f ? (int)(RaceProgress / raceLength) : 0;
    public float TargetDistance => Endless ? 0f : targetDistance;
    public float RemainingDistance => MathF.Max(0f, TargetDistance - RaceProgress);
    public float Progress01 => TargetDistance > 0f ? Maths.Clamp01(RaceProgress / TargetDistance) : 0f;
    public bool IsFinished => HasReachedFinish(RaceProgress, targetDistance);

    public static bool HasReachedFinish(float progress, float targetDistance) => targetDistance > 0f
        && progress >= targetDistance - MathF.Min(FinishDistanceTolerance, targetDistance * FinishToleranceMaxFraction);

    /// <summary>Only a battle on a loop has more than one.</summary>
    public static int LapsOf(RaceConfig? config, RaceTrack? road) =>
        config?.Mode == StoryRaceMode.Battle && road is { ClosedLoop: true } ? Math.Max(config.BattleLapCount, 1) : 1;

    public void Bind()
    {
        car = GameManager.Instance?.PlayerCar ?? Scenes.Find<CarController_V2>();
        road = GameManager.Instance?.Track ?? Scenes.Find<RaceTrack>();
        (raceStart, raceLength) = (road?.RaceStartDistance ?? 0f, road?.RaceLength ?? 0f);
        RaceConfig? config = StoryRaceContext.Active;
        TotalLaps = LapsOf(config, road);
        targetDistance = raceLength * TotalLaps;
        Endless = config is { IsEndless: true } or { IsChase: true };
        prevDistance = car?.RoadDistance ?? raceStart;
    }

    public void BeginRun()
    {
        RunId = Guid.NewGuid().ToString("N");
        Restart(RunState.Running);
        RaceEndReport.Clear();
        RunStarted.Raise();
    }

    public void ResetRun()
    {
        distanceFinishHeld = false;
        Restart(RunState.Idle);
    }

    /// <summary>Leaves the end of this run to the caller. A leg above 0 becomes the target distance.</summary>
    public void HoldDistanceFinish(float legMetres)
    {
        distanceFinishHeld = true;
        if (legMetres > 0f) targetDistance = legMetres;
    }

    public void FinishEarly(RaceEndCause cause, string? detail = null)
    {
        if (State != RunState.Running) return;
        (endedAt, State) = (Time.NowExact, RunState.Finished);
        RaceEndReport.Report(cause, detail);
        StoryRaceContext.CaptureFinish();
        RunFinished.Raise();
        GameManager.Instance?.FinishRace();
    }

    /// <summary>Ends a running run as if the line were reached.</summary>
    public bool SkipToFinish()
    {
        if (State != RunState.Running) return false;
        RaceEndReport.MarkSkipped();
        travelled = MathF.Max(travelled, targetDistance);
        FinishEarly(RaceEndCause.FinishLine);
        return true;
    }

    /// <summary>Each step of the clock does; whoever moves the car while it stands asks for it.</summary>
    public void CountDistance()
    {
        if (!car.IsAlive() || !road.IsAlive()) return;
        travelled += road.SignedDistanceDelta(prevDistance, car.RoadDistance);
        prevDistance = car.RoadDistance;
    }

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += Bind;
    }

    protected override void OnDisable() => game?.ContentSpawned -= Bind;

    protected override void OnFirstFrame()
    {
        if (State == RunState.Idle && !distanceFinishHeld) Bind();
    }

    protected override void OnPhysicsStep()
    {
        if (!car.IsAlive() || !road.IsAlive() || raceLength <= 0f) return;
        CountDistance();
        if (!Endless && !distanceFinishHeld && IsFinished) FinishEarly(RaceEndCause.FinishLine);
    }

    void Restart(RunState state)
    {
        startedAt = endedAt = Time.NowExact;
        (State, travelled, prevDistance) = (state, 0f, car.OrNull()?.RoadDistance ?? 0f);
    }
}

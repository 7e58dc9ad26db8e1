using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>Watches a configured race on the road, and has it settled once when it ends.</summary>
public sealed class StoryRaceDirector : RaceService<StoryRaceDirector>
{
    GameManager game;
    DriftScoreTracker? tracker;
    CarDamageTracker? damageTracker;
    CleanDrivingMeter? cleanMeter;
    bool evaluated;

    /// <summary>The result now stands in <see cref="StoryRaceContext"/>.</summary>
    public static event Action Evaluated;

    public static string FormatOverrun(float seconds)
    {
        seconds = Math.Max(seconds, 0);
        return seconds < 60 ? $"{seconds:0.0}s OVER" : $"{(int)(seconds / 60)}:{seconds % 60:00.0} OVER";
    }

    /// <summary>Pays a race against a friend, once for each start. Returns the Silver.</summary>
    public static int SettleFriendRace(TrackDefinition track, bool won, double raceStart) => FriendRacePay.Settle(track, won, raceStart);

    public void Evaluate()
    {
        var config = StoryRaceContext.Active;
        if (evaluated || !(config == null ? RecordsRunPay.Applies : StoryRaceSettlement.Judges(config))) return;
        evaluated = true;
        StopTrackers();
        if (config != null) StoryRaceSettlement.Settle(config, ReadFacts(config));
        if (config != null || RecordsRunPay.Settle()) Evaluated.Raise();
    }

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += Arm;
        game?.StateChanged += OnStateChanged;
        game?.RunEnded += Evaluate;
        FinishLineTrigger.RunStarted += OnRunStarted;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= Arm;
        game?.StateChanged -= OnStateChanged;
        game?.RunEnded -= Evaluate;
        FinishLineTrigger.RunStarted -= OnRunStarted;
    }

    protected override void OnFrame()
    {
        if (evaluated || StoryRaceContext.Active is not { IsChase: false, IsRanked: false } config) return;
        if (game?.CurrentState != GameState.Racing || !FinishLineTrigger.IsRunUnderWay) return;
        var finish = FinishLineTrigger.Instance;
        if (StoryRaceSettlement.IsOverTime(config, finish.RunElapsed))
            finish.FinishEarly(RaceEndCause.TimeLimitExpired, FormatOverrun(finish.RunElapsed - config.TargetTime));
    }

    static void OnRunStarted() => MapCareerEvents.NoteRunStarted(StoryRaceContext.Active);

    static VehicleWearSettings DressedWear(RaceConfig config)
    {
        if ((config.LoanerCar ?? SelectionState.SelectedCar) is not { } car) return VehicleWearSettings.Clean;
        if (config.HasDressedLoaner) return config.LoanerLoadout!.ResolveVisualCustomization(car).Wear;
        return SelectionState.GetVisualCustomization(car).Wear;
    }

    static T Started<T>(CarController_V2 car) where T : CarTracker, new()
    {
        var started = car.Node.GetOrAdd<T>();
        started.SetRunning(true);
        return started;
    }

    void OnStateChanged(GameState state)
    {
        if (state == GameState.Finished) Evaluate();
    }

    void Arm()
    {
        StopTrackers();
        evaluated = false;
        tracker = null;
        damageTracker = null;
        cleanMeter = null;
        if (StoryRaceContext.Active is not { } config || game.PlayerCar is not { } car) return;
        if (config.PaysRace) (cleanMeter = Started<CleanDrivingMeter>(car)).Configure(car, RaceCycle.Minutes(config));
        if (config.IsChase || config.IsRanked) return;
        if (config.IsDriftScored) (tracker = Started<DriftScoreTracker>(car)).Configure(car);
        if (config.DamageLimit <= 0) return;
        (damageTracker = Started<CarDamageTracker>(car)).Configure(car, config.DamageLimit);
        car.Node.GetOrAdd<CarDamageScuffs>().Configure(car, damageTracker, DressedWear(config));
    }

    void StopTrackers()
    {
        tracker?.SetRunning(false);
        damageTracker?.SetRunning(false);
        cleanMeter?.SetRunning(false);
    }

    RaceFacts ReadFacts(RaceConfig config) => new()
    {
        Seconds = FinishLineTrigger.Instance?.RunElapsed ?? 0,
        BeatRivals = config.IsChase
            ? ChaseSessionDirector.Instance is { CareerGoalReached: true }
            : RaceSession.Instance?.Results is [{ IsPlayer: true }, ..],
        Progress01 = (config.IsChase ? ChaseSessionDirector.Instance?.Driven01 : FinishLineTrigger.Instance?.Progress01) ?? 0,
        MetresLeft = FinishLineTrigger.Instance?.RemainingDistance ?? 0,
        DriftScore = tracker?.Score ?? 0,
        Clean01 = cleanMeter?.Clean01 ?? RaceCycle.TypicalClean,
        DamageFailed = damageTracker is { Failed: true },
        Condition01 = 1 - damageTracker?.Damage01 ?? -1,
        LessonUnfinished = config is { IsDrivingTutorial: true, IsMissionRace: true } && !DrivingTutorialDirector.DeliveryRequirementsMet,
        Skipped = RaceEndReport.Skipped,
        PlaytestWin = RaceEndReport.PlaytestWin,
        EndCause = RaceEndReport.Cause.ToString(),
    };
}

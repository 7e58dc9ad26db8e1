/*
 * Collects a run's driving and outcome in one pending delta and adds it to PlayerStats by Flush.
 * StartRun writes what is left of the last run, binds to the game, session and car, and labels a
 * new delta; the physics step then fills it. FinishRun closes the driving and opens the outcome,
 * which the session, the story or a match may deliver before or after it. The flags for a counted
 * win and podium keep several reports from adding up. The write waits for a later frame, unless a
 * pause, a quit or a new run forces it.
 */
using Vantor.Online;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Adds every run's driving and outcome to the player's lifetime figures.</summary>
public sealed partial class StatsRecorder : Component
{
    /// <summary>
    /// Speeds are in metres a second, so the upper limit is 432 km/h.
    /// </summary>
    const float MaxPlausibleSpeed = 120f, MovingSpeed = 0.5f;
    const int PodiumPlaces = 3;

    GameManager? boundGame;
    RaceSession? boundSession;
    CarController_V2 car;
    StatsDelta pending;
    SlideMeter slide;

    // The fractions that have not yet made a whole metre or second.
    float meters, driveSeconds, nitroSeconds, driftMeters, driftSeconds;

    string? runStageKey;
    float runTopKmh;
    int runWallHits;
    bool runActive, outcomePending, winCounted, podiumCounted;

    /// <summary>When a run ended whose figures are still to be written. That frame has enough else to do.</summary>
    int? finishedInFrame;

    /// <summary>
    /// Driving and wall hits count under these conditions alone; a cutscene or a scripted pose adds
    /// nothing to the figures.
    /// </summary>
    bool IsSampling => runActive && car.IsAlive() && !car.ScriptedPoseActive && !GameManager.IsCutscenePlaying
        && boundGame is { CurrentState: GameState.Racing } && FinishLineTrigger.IsRunUnderWay;

    protected override void OnEnable()
    {
        FinishLineTrigger.RunStarted += StartRun;
        FinishLineTrigger.RunFinished += FinishRun;
        DriftBattlePrototypeController.MatchRetried += StartRun;
        DriftBattlePrototypeController.MatchDecided += FinishMatch;
        PartsRunDirector.ResultCaptured += FinishJob;
        StoryRaceDirector.Evaluated += CountStoryWin;
    }

    protected override void OnDisable()
    {
        FinishLineTrigger.RunStarted -= StartRun;
        FinishLineTrigger.RunFinished -= FinishRun;
        DriftBattlePrototypeController.MatchRetried -= StartRun;
        DriftBattlePrototypeController.MatchDecided -= FinishMatch;
        PartsRunDirector.ResultCaptured -= FinishJob;
        StoryRaceDirector.Evaluated -= CountStoryWin;
        // Takes the handlers off the game, the session and the car before the last write.
        Bind(null, null);
        Flush();
    }

    protected override void OnPause(bool paused)
    {
        if (paused) Flush();
    }

    protected override void OnQuit() => Flush();

    protected override void OnFrame()
    {
        // Verdicts that arrive in the frame of the finish go into the same write. Flush empties
        // the mark, so the sync is asked for once.
        if (finishedInFrame is not { } frame || Time.FrameCount == frame) return;
        Flush();
        SupabaseBootstrap.Instance?.RequestSync("stats changed");
    }

    protected override void OnPhysicsStep()
    {
        if (!IsSampling) return;
        float speed = car.ActualSpeed, travelled = speed * Time.Step;
        // A step outside the limits adds no distance, time or top speed, and it ends the slide, so
        // that a drift is not measured across a jump or a stop.
        if (speed is > MaxPlausibleSpeed or < MovingSpeed)
        {
            EndSlide();
            return;
        }
        pending.DistanceMeters += Carry(ref meters, travelled);
        pending.DriveSeconds += Carry(ref driveSeconds, Time.Step);
        (pending.TopSpeedKmh, runTopKmh) = (MathF.Max(pending.TopSpeedKmh, car.SpeedKmh), MathF.Max(runTopKmh, car.SpeedKmh));
        if (car.Nitro.IsActive) pending.NitroSeconds += Carry(ref nitroSeconds, Time.Step);
        if (!SlideMeter.IsSliding(car))
        {
            EndSlide();
            return;
        }
        slide.Add(Time.Step, travelled);
        pending.DriftMeters += Carry(ref driftMeters, travelled);
        pending.DriftSeconds += Carry(ref driftSeconds, Time.Step);
    }

    /// <summary>Adds to a fraction and takes the whole units out of it.</summary>
    static long Carry(ref float fraction, float amount)
    {
        // With 0.7 in the fraction, 0.6 more makes 1.3: 1 is returned and 0.3 stays. Cut to whole
        // units without it, a short step would add 0 each time.
        long whole = (long)(fraction += amount);
        fraction -= whole;
        return whole;
    }

    void Bind(GameManager? game, RaceSession? session)
    {
        // The old handlers go before the fields are overwritten, so binding to the same game again
        // does not count a hit or a place twice.
        boundGame?.StateChanged -= LeaveRace;
        boundSession?.ResultsFinalized -= CountPlace;
        LetGoOfCar();
        (boundGame, boundSession, car) = (game, session, game?.PlayerCar!);
        boundGame?.StateChanged += LeaveRace;
        boundSession?.ResultsFinalized += CountPlace;
        car?.WallHit += CountWallHit;
    }

    void StartRun()
    {
        // Comes before the new labels are set, or the last run's figures would be booked to this
        // one.
        Flush();
        Bind(GameManager.Instance, RaceSession.Instance);
        runActive = car != null;
        runStageKey = null;
        slide = default;
        runTopKmh = 0f;
        runWallHits = 0;
        // Reset before the early return, so a run without a car cannot inherit an open outcome.
        outcomePending = winCounted = podiumCounted = false;
        if (!runActive) return;
        RaceConfig? config = StoryRaceContext.Active;
        runStageKey = StageKey(config);
        pending =
            new StatsDelta { ModeId = ModeId(config), TrackId = TrackId(config), CarInstanceId = OdometerCarId(config, car), Started = 1 };
    }

    void FinishRun()
    {
        // RunFinished and a match's decision can both lead here; the second call stops, and the
        // finish is counted once.
        if (!runActive) return;
        EndSlide();
        (runActive, outcomePending) = (false, true);
        pending.Finished++;
        // A clean finish and a top speed record need the player's own finish at the line; a race
        // that a rival ended there does not qualify.
        if (RaceEndReport.Cause == RaceEndCause.FinishLine && boundSession is not { EndedByRival: true })
        {
            if (runWallHits == 0) pending.CleanFinishes++;
            LocalRecords.SaveTopSpeedIfBest(runStageKey, runTopKmh);
        }
        finishedInFrame = Time.FrameCount;
        // The session and the story hear of the finish earlier, so their verdicts may be in already.
        CountPlace();
        CountStoryWin();
    }

    void FinishMatch(bool won)
    {
        // Has to come first, since it opens the outcome that the next line asks for.
        FinishRun();
        if (won && outcomePending && !winCounted) (winCounted, pending.Wins) = (true, 1);
    }

    /// <summary>After a loss the next try goes on with the same run.</summary>
    void FinishJob(PartsRunResult job)
    {
        if (job.Delivered) FinishMatch(won: true);
    }

    void LeaveRace(GameState state)
    {
        if (state == GameState.Racing) return;
        // The run was left before its end: its driving is kept, but it does not count as finished.
        // A change of state while the run is under way, such as a pause, keeps run and car.
        if (runActive && !FinishLineTrigger.IsRunUnderWay)
        {
            EndSlide();
            runActive = false;
        }
        // A car that is gone would keep its whole road in memory.
        if (!runActive) LetGoOfCar();
        // After a finish the write waits a frame for the verdicts; on any other change it is made
        // at once.
        if (state == GameState.Finished) finishedInFrame = Time.FrameCount;
        else Flush();
    }

    void LetGoOfCar()
    {
        car?.WallHit -= CountWallHit;
        car = null!;
    }

    void CountPlace()
    {
        // Called by the session's event and by FinishRun, because either may come first. The call
        // that comes too early finds the outcome not open or the results not final, and returns.
        if (!outcomePending || boundSession is not { ResultsAreFinal: true, Results: var results }) return;
        int index = results.ToList().FindIndex(static entry => entry.IsPlayer);
        // A player beaten to the line has no time, yet his place counts.
        if (index < 0 || !(results[index].Finished || boundSession.EndedByRival)) return;
        // A race of the story may ask for more than the first place.
        bool storyJudges = StoryRaceContext.Active is { } config && StoryRaceSettlement.Judges(config);
        if (index == 0 && !winCounted && !storyJudges) (winCounted, pending.Wins) = (true, 1);
        // The last is on no podium.
        bool onPodium = index == 0 || index < Math.Min(PodiumPlaces, results.Count - 1);
        // Of 5 cars the first 3 are on the podium, of 3 the first 2, and of 2 the winner alone.
        if (onPodium && !podiumCounted) (podiumCounted, pending.Podiums) = (true, 1);
        finishedInFrame ??= Time.FrameCount;
    }

    void CountStoryWin()
    {
        if (!outcomePending || winCounted || StoryRaceContext.LastOutcome != RaceOutcome.Win) return;
        (winCounted, pending.Wins) = (true, 1);
        // A write that is already due keeps its frame; a verdict that comes after it asks for
        // another.
        finishedInFrame ??= Time.FrameCount;
    }

    void CountWallHit(float side, float severity)
    {
        if (IsSampling) (runWallHits, pending.WallHits) = (runWallHits + 1, pending.WallHits + 1);
    }

    void EndSlide()
    {
        if (slide.CountsAsDrift) pending.Drifts++;
        // The longest slide is taken even if it does not count as a drift: 10 m in 1 s falls short
        // of the 12 m but can still be the longest. An empty slide changes nothing, so this may be
        // called in every step.
        pending.LongestDriftMeters = MathF.Max(pending.LongestDriftMeters, slide.Meters);
        slide = default;
    }

    /// <summary>The labels stay, so that what comes later is booked to the same run.</summary>
    void Flush()
    {
        // Emptied before the early return, so a finish without figures does not stay due.
        finishedInFrame = null;
        if (pending.IsEmpty) return;
        PlayerStats.Apply(pending);
        pending = new StatsDelta { ModeId = pending.ModeId, TrackId = pending.TrackId, CarInstanceId = pending.CarInstanceId };
    }
}

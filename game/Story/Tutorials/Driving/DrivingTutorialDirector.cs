/*
 * Runs the driving tutorial from the spawning of the track to the end of the race.
 * OnContentSpawned opens a session by picking the lessons, capping the car's power and building
 * the rival; OnRaceStarted then starts the intro or resumes at a later corner. From there OnFrame
 * decides what happens next, and whatever takes time runs as the one routine held in flow. Finish
 * settles the result and leaves the race, and EndSession gives the car, stick and HUD back. The
 * car, road and tracker are set only during a session.
 */
using Vantor.Race;
using Vantor.Track;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>Teaches driving on the real road: two corners to steer, two to drift, and a car to pass.</summary>
public sealed partial class DrivingTutorialDirector : RaceService<DrivingTutorialDirector>
{
    const float FinishPauseSeconds = 0.4f, CompletionArmDelay = 0.8f;

    [Authored] DrivingTutorialLessonPlan.Settings course = new();
    [Authored] float driftCommitToScore = 0.25f;
    [Authored] float minimumRewindSpeedKmh = 35f;

    /// <summary>The share of its pace that is left to the car of somebody who keeps failing a corner.</summary>
    [Authored] float helpedPace = 0.7f;

    readonly List<CornerLesson> lessons = [];
    readonly TutorialPacing pacing = new();
    GameManager game;
    CarController_V2 car;
    RaceTrack road;
    DriftScoreTracker tracker;
    TutorialWallMarkers wallMarkers;
    Routine? flow;
    bool session;

    static DrivingTutorialDirector() => GameLoop.Resetting += static () => DeliveryRequirementsMet = false;

    /// <summary>The rival was passed. Without that, the first day's drive is not won.</summary>
    public static bool DeliveryRequirementsMet { get; private set; }

    public IReadOnlyList<CornerLesson> Lessons => lessons;
    public float PowerShare { get; private set; }

    /// <summary>The drive begins at a later corner, since those before it were passed before the game was closed.</summary>
    public bool GoesOn => session && LessonIndex > 0;

    /// <summary>A card, a rewind or the moment of the pass has slowed the race or stopped it.</summary>
    public bool HoldsClock => pacing.OwnsTime;

    static RacingHudScreenView? Hud => RacingHudScreenView.Current;
    static bool IsDelivery => StoryRaceContext.Active is { IsMissionRace: true };

    public static void SetVerticalInput(bool enabled) => TutorialPacing.Stick?.SetVerticalInputEnabled(enabled);

    public static void SetVerticalUpLocked(bool locked) => TutorialPacing.Stick?.SetVerticalUpLocked(locked);

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += OnContentSpawned;
        game?.RaceStarted += OnRaceStarted;
        game?.StateChanged += OnStateChanged;
        FinishLineTrigger.RunFinished += JudgeLead;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= OnContentSpawned;
        game?.RaceStarted -= OnRaceStarted;
        game?.StateChanged -= OnStateChanged;
        FinishLineTrigger.RunFinished -= JudgeLead;
        EndSession();
        wallMarkers.OrNull()?.Node.Destroy();
    }

    protected override void OnFrame()
    {
        if (!session) return;
        // Comes before the tests that read the car or the race state, so a car that has gone ends
        // the session even while a routine is running.
        if (!car.IsAlive() || !DrivingTutorialRace.IsActive) EndSession();
        else if (game.CurrentState != GameState.Racing || game.FinishPresentationActive || flow is { IsDone: false }) return;
        else if (pacing.NoticesIdling(car)) Restart(pacing.Nudge(Lesson?.Demo ?? default));
        else if (lessonsRunning) WatchLesson();
    }

    static void AllowSliding()
    {
        SetVerticalUpLocked(false);
        SetVerticalInput(true);
    }

    /// <summary>At most one routine teaches at a time.</summary>
    void Restart(IEnumerator? routine)
    {
        // Stops the old routine where it stands, so its remaining steps never run. A routine that
        // got here through its own call would stop itself.
        StopRoutine(flow);
        flow = null;
        if (routine != null) flow = StartRoutine(routine);
    }

    void OnContentSpawned()
    {
        // A respawn in the middle of a session cleans up the old one first, which also empties the
        // lesson list that BuildLessons appends to.
        EndSession();
        if (!DrivingTutorialRace.IsActive || game is not { PlayerCar: not null, Track: not null }) return;
        (car, road) = (game.PlayerCar, game.Track);
        BuildLessons();
        SetPower(DrivingTutorialRace.PerformanceCap);
        session = true;
        DeliveryRequirementsMet = false;
        wallsExplained = false;
        driftTaught = false;
        // Needs the lessons to be built. Saved progress is held to their number: 4 corners passed
        // on a road that offers 3 gives 3, which leaves no lesson and goes on to the chase. A
        // replay starts at 0.
        LessonIndex = IsDelivery ? Math.Min(StorySave.Data.drivingCornersPassed, lessons.Count) : 0;
        tracker = car.Node.GetOrAdd<DriftScoreTracker>();
        tracker.Configure(car);
        tracker.SetRunning(true);
        tracker.RequiredSlideCommit = driftCommitToScore;
        car.NitroActivationLocked = car.NitroRewardsLocked = true;
        BuildRival();
    }

    void BuildLessons()
    {
        List<DrivingTutorialLessonPlan.Pick> picks = [];
        int planned = DrivingTutorialLessonPlan.Plan.Count;
        // No corners, or too few, is logged but does not stop the race. The lessons that were
        // found are still taught.
        if (car.Corners.Count == 0) Log.Error("[DrivingTutorial] Track has no analysed corners: the tutorial runs with no lessons.");
        else if (DrivingTutorialLessonPlan.Build(road, car.Corners, course, picks) < planned)
            Log.Error($"[DrivingTutorial] Only {picks.Count} of {planned} lesson corners "
                + $"fit this {road.RaceLength:0} m course; the later lessons are skipped.");
        lessons.AddRange(picks.Select(pick => new CornerLesson(pick)));
    }

    void OnRaceStarted()
    {
        if (!session) return;
        car.Nitro.SetBankCharge(0f);
        // Without lessons no routine starts and lessonsRunning stays false, so the player simply
        // drives.
        Restart(lessons.Count == 0 ? null : GoesOn ? GoOn() : IntroSteer());
    }

    void OnStateChanged(GameState state)
    {
        // Replaces whatever card, rewind or chase routine is still running.
        if (session && state == GameState.Finished) Restart(Finish());
    }

    void StoreProgress()
    {
        // A replay must not overwrite the progress of the story.
        if (!IsDelivery) return;
        StorySave.Data.drivingCornersPassed = LessonIndex;
        StorySave.Save();
    }

    /// <summary>
    /// Sets engine power and pace together. The share is held between 0.7 and 1 and mapped on to
    /// the pace, which at present gives the same number: 0.85 gives 0.85. Help then lowers the pace
    /// alone; at Help 1 that is 0.85 * 0.7, or about 0.6. With no lesson left there is no such cut.
    /// </summary>
    void SetPower(float share)
    {
        PowerShare = car.ExternalDrivePowerMultiplier = Maths.Clamp(share, DrivingTutorialRace.PerformanceCap, 1f);
        float pace = Maths.Remap(PowerShare, DrivingTutorialRace.PerformanceCap, 1f, DrivingTutorialRace.OpeningPace, 1f);
        car.ExternalPaceMultiplier = pace * Maths.Lerp(1f, helpedPace, Lesson?.Help ?? 0f);
    }

    void WarpTo(float distance, float speed, int score)
    {
        if (!car.IsAlive()) return;
        // The minimum is in km/h and the car takes metres per second: 35 km/h is about 9.7 m/s, so
        // even a warp with speed 0 sets off rolling.
        car.WarpTo(distance, Math.Max(speed, minimumRewindSpeedKmh / 3.6f));
        // Takes back the points of the failed try, so that they do not count towards the next.
        tracker.RewindTo(score);
    }

    /// <summary>
    /// Lifts every limit of the lessons. Clearing lessonsRunning also stops the judging of corners
    /// and walls.
    /// </summary>
    void FreeDrive()
    {
        SetPower(1f);
        lessonsRunning = false;
        wallMarkers.OrNull()?.Hide();
        tracker.RequiredSlideCommit = 0f;
        Hud?.SetTutorialLessons(0, 0);
        Hud?.RevealTutorialRouteRibbon();
        AllowSliding();
    }

    IEnumerator Finish()
    {
        bool mission = IsDelivery;
        TutorialPacing.ClearOverlay();
        pacing.Release();
        // A delivery whose rival was not passed is driven again, and the routine ends here without
        // closing the session itself.
        if (mission && !DeliveryRequirementsMet && !RaceEndReport.PlaytestWin)
        {
            undelivered++;
            yield return pacing.Card("NOT DELIVERED", "Pass the car ahead.", "TRY AGAIN");
            StoryMissionFlow.RetryRaceStage();
            yield break;
        }
        if (RivalAlive) rival.SetRendezvousSpeedCap(ChaseDroppedPace * rival.Car.ActualSpeed, ChaseCapResponse);
        FreeDrive();
        Hud?.HideTutorialGoal();
        yield return Wait.RealSeconds(FinishPauseSeconds);
        if (!mission) yield return pacing.Card("TUTORIAL COMPLETE", "You're ready.", "TAP TO CONTINUE", CompletionArmDelay);

        // Ending the session would stop this routine too.
        flow = null;
        EndSession();
        bool sceneOver = false;
        // If a scene does play, the race is left only when its callback reports the end. Otherwise
        // it is left at once.
        if (mission && StoryMissionFlow.PlayVictoryBeforeResults(() => sceneOver = true)) yield return Wait.Until(() => sceneOver);
        DrivingTutorialRace.Leave();
    }

    void EndSession()
    {
        // Makes repeated calls harmless. Several paths lead here, some of them with no session
        // open.
        if (!session) return;
        Restart(null);
        // Emptied before SetPower, so that Lesson is null and no Help is left to slow the car that
        // is handed back.
        lessons.Clear();
        if (car.IsAlive())
        {
            SetPower(1f);
            car.NitroActivationLocked = car.NitroRewardsLocked = false;
        }
        tracker.RequiredSlideCommit = 0f;
        wallMarkers.OrNull()?.Hide();
        DespawnRival();
        Hud?.HideTutorialGoal();
        Hud?.SetTutorialLessons(0, 0);
        RaceGateDirector.Instance?.SetVisible(true);
        AllowSliding();
        TutorialPacing.ClearOverlay();
        pacing.Release();
        session = false;
        lessonsRunning = false;
        // Dropped last, because the steps above still use the car and the tracker.
        car = null!;
        road = null!;
        tracker = null!;
    }
}

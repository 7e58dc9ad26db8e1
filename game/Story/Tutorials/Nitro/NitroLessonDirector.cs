/*
 * Takes the player through two rounds of charging the nitro by drifting and firing it, as a chain
 * of steps. Bind checks the run, the car and the road once the content has spawned, OnRaceStarted
 * opens with the intro, and from then on OnFrame calls the watcher of the current step. A watcher
 * compares the car's race distance and the shots fired with the layout, then moves to the next
 * step or starts a beat that stops the race. A tank that is null means the lesson is not bound,
 * and nothing runs. EndLesson undoes the locks, the marks and the hold on time.
 */
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>The lesson in which the player fills the nitro by drifting and fires it, twice. It lives for one run.</summary>
public sealed partial class NitroLessonDirector : Component
{
    public enum Step { Waiting, Intro, Charge1, Boost1, Charge2, Boost2, Done }

    const float EndDelaySeconds = 2f, Boost2PromptBeforeEnd = 30f, CalloutSeconds = 1.8f;

    readonly NitroLessonPlan.Settings road = new();
    readonly TutorialPacing pacing = new();
    GameManager game;
    string eventId;
    RaceConfig? config;
    CarController_V2 car;
    NitroController tank;
    NitroLessonPlan.Layout layout;
    TutorialWallMarkers? lines;
    Routine flow;
    int baseShots, retries;
    bool zoneArmed;
    /// <summary>
    /// A negative endAt means that the countdown to the end has not begun.
    /// </summary>
    float zoneSpeed, endAt = -1f;

    public static NitroLessonDirector? Instance { get => field.OrNull(); private set; }

    public Step CurrentStep { get; private set; }

    /// <summary>A card, a scene or a rewind has the lesson, and perhaps the clock.</summary>
    public bool BeatRunning => flow is { IsDone: false };

    /// <summary>
    /// Counts from the start of the race: if the telemetry stood at 5 then, a reading of 7 means
    /// two shots.
    /// </summary>
    int ShotsFired => tank.Telemetry.shotsFired - baseShots;

    public static void Create(string careerEventId)
    {
        // The earlier director goes first, so its OnDisable gives back locks and time before the
        // new one takes over.
        Instance?.Node.DestroyNow();
        Instance = new Node(nameof(NitroLessonDirector)).Add(new NitroLessonDirector { eventId = careerEventId });
    }

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += Bind;
        game?.RaceStarted += OnRaceStarted;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= Bind;
        game?.RaceStarted -= OnRaceStarted;
        EndLesson();
    }

    protected override void OnFrame()
    {
        // config is null until Bind, so a director still waiting for its run is kept; once bound,
        // it goes when another run becomes the active one.
        if (config != null && config != StoryRaceContext.Active) Node.Destroy();
        else if (tank == null || !car.IsAlive() || BeatRunning || game.CurrentState != GameState.Racing) return;
        else if (pacing.NoticesIdling(car)) Run(pacing.Nudge(TutorialGestureKind.None));
        else if (CurrentStep == Step.Charge1) WatchFirstCharge();
        else if (CurrentStep == Step.Boost1) WatchFirstBoost();
        else if (CurrentStep == Step.Charge2) WatchSecondCharge();
        else if (CurrentStep == Step.Boost2) WatchSecondBoost();
    }

    static void Callout(string title, string detail, FeedbackTone tone) => TutorialPacing.Callout(title, detail, tone, CalloutSeconds);

    void Bind()
    {
        // Content can spawn again within a run, so whatever the last binding left is undone and
        // the lesson starts over from Waiting.
        EndLesson();
        config = StoryRaceContext.Active;
        if (config?.MapEventId != eventId)
        {
            Node.Destroy();
            return;
        }
        // Each early return from here on leaves tank null, which keeps OnRaceStarted and OnFrame
        // from doing anything.
        if ((car = game.PlayerCar!) == null || game.Track == null) return;
        if (!car.HasNitro)
        {
            Log.Error("[NitroLesson] The active car has no nitro (Stage I is not fitted); the lesson cannot run. The map blocks this launch.");
            return;
        }
        layout = NitroLessonPlan.Build(game.Track, car.Corners, road);
        if (!layout.Valid)
        {
            Log.Error($"[NitroLesson] Road '{config.TrackStageId}' has no room for the lesson (two drift zones around a long straight).");
            return;
        }
        Log.Info("[NitroLesson] " + NitroLessonPlan.Describe(layout));
        tank = car.Nitro;
        // Nothing can be earned until ArmZone lifts the lock on rewards, or fired until a shot is
        // ready in an armed zone or TapNitro asks for one.
        car.NitroActivationLocked = car.NitroRewardsLocked = true;
    }

    void OnRaceStarted()
    {
        // A start that comes while the lesson is under way must not play the intro again.
        if (tank == null || CurrentStep != Step.Waiting) return;
        tank.SetBankCharge(0f);
        (baseShots, CurrentStep) = (tank.Telemetry.shotsFired, Step.Intro);
        Run(Intro());
    }

    void WatchFirstCharge()
    {
        ArmZone(layout.Charge1);
        // A shot fired before the bends are over proves the point, so the beat that teaches the
        // button is passed over.
        if (ShotsFired >= 1)
        {
            LeaveZone(Step.Boost1);
            return;
        }
        if (zoneArmed && car.NitroActivationLocked && tank.ReadyShots > 0)
        {
            car.NitroActivationLocked = false;
            Callout("NITRO READY", TutorialWords.FireNitro, FeedbackTone.Triumph);
        }
        // The end of the bends decides: with no shot ready the car goes back to the checkpoint,
        // otherwise the race stops for the first shot.
        if (car.RaceDistance >= layout.Boost1Start) Run(tank.ReadyShots == 0 ? Retry(layout.Charge1) : FirstShot());
    }

    void WatchFirstBoost()
    {
        // The second zone is marked only when the first boost has burnt out.
        if (tank.Active) return;
        EnterStep(Step.Charge2, layout.Charge2);
        Callout("NICE", "DRIFT AGAIN TO REFILL", FeedbackTone.Triumph);
    }

    void WatchSecondCharge()
    {
        ArmZone(layout.Charge2);
        // A second shot ends the charging wherever it is fired, even before the straight.
        if (ShotsFired >= 2) LeaveZone(Step.Boost2);
        else if (car.RaceDistance < layout.Boost2Start) return;
        else if (tank.ReadyShots == 0) Run(Retry(layout.Charge2));
        else
        {
            LeaveZone(Step.Boost2);
            Callout("YOUR TURN", TutorialWords.FireNitro, FeedbackTone.Good);
        }
    }

    void WatchSecondBoost()
    {
        // With the second shot still to come, the prompt waits until 30 m before the end of the
        // straight: at 870 if it ends at 900. After the shot, the lesson ends two seconds after
        // the boost does, and a boost that starts meanwhile sets the countdown back.
        if (ShotsFired < 2)
        {
            if (car.RaceDistance >= layout.Boost2End - Boost2PromptBeforeEnd && tank.ReadyShots > 0) Run(LateShot());
        }
        else if (tank.Active) endAt = -1f;
        else if (endAt < 0f) endAt = Time.Now + EndDelaySeconds;
        else if (Time.Now >= endAt) Finish();
    }

    void EnterStep(Step charge, NitroLessonPlan.Zone zone)
    {
        (CurrentStep, zoneArmed) = (charge, false);
        lines = lines.OrNull() ?? TutorialWallMarkers.Create();
        // No curtains here, only the two bars at the ends of the zone.
        lines.Show(game.Track, [], zone.Start, zone.End);
    }

    void ArmZone(NitroLessonPlan.Zone zone)
    {
        // Happens once for each zone, at its checkpoint and so before the first blue line. The
        // speed is noted for Retry to give back.
        if (zoneArmed || car.RaceDistance < zone.Checkpoint) return;
        (zoneArmed, zoneSpeed, car.NitroRewardsLocked) = (true, car.ActualSpeed, false);
        // What was earned earlier does not count: the shot has to come from this zone. A boost
        // that is still burning keeps its charge.
        if (!tank.Active) tank.SetBankCharge(0f);
        Callout("DRIFT NOW", "FILL YOUR NITRO", FeedbackTone.Good);
    }

    void LeaveZone(Step next)
    {
        CurrentStep = next;
        zoneArmed = false;
        // The help that Retry gives grows with this count, so each zone begins without any.
        retries = 0;
        car.NitroRewardsLocked = true;
        lines!.Hide();
    }

    void Finish()
    {
        // EndLesson puts the step back to Waiting and stops the running beat, so Done and the
        // farewell have to come after it.
        EndLesson();
        CurrentStep = Step.Done;
        MapCareerEvents.CompleteLesson(config, won: true, "nitro");
        Run(Farewell());
    }

    void EndLesson()
    {
        StopRoutine(flow);
        if (car.IsAlive()) car.NitroActivationLocked = car.NitroRewardsLocked = false;
        lines.OrNull()?.Node.Destroy();
        // Before the intro and after the end the overlay is not this lesson's, and whatever is on
        // it stays.
        if (CurrentStep is not (Step.Waiting or Step.Done)) TutorialPacing.ClearOverlay();
        pacing.Release();
        tank = null!;
        lines = null;
        CurrentStep = Step.Waiting;
        endAt = -1f;
        zoneArmed = false;
    }
}

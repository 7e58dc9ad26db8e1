using Vantor.Audio;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>The screen over every race. It owns the HUD's pieces, and decides each frame which are shown and what they are fed.</summary>
public sealed partial class RacingHudScreenView : ScreenController, IOpensDirectly
{
    [Authored] CountdownLabel countdown;
    [Authored] UISteeringJoystick steeringJoystick;
    [Authored] NitroButton nitroButton;
    [Authored] DrivingBonusHUD bonusHud;
    [Authored] NitroChargeStream chargeStream;
    [Authored] GaugeClusterHost gaugeHost;
    [Authored] Button cameraViewButton;
    [Authored] DriftScorePanel driftScore;
    [Authored] ChaseReadout chaseReadout;
    [Authored] RearviewMirrorGraphic mirror;
    [Authored] CornerNotesHudView cornerNotes;
    [Authored] RouteRibbonController routeRibbon;
    [Authored] RaceFeedbackHudView raceFeedback;
    [Authored] TimeLimitClock timeLimit;

    [Authored] DriftBattleHud driftBattle;

    readonly DrivingBonusFeed bonusFeed = new();
    GameManager game;
    int? countDue;
    bool nitroWasActive;

    static RacingHudScreenView() => GameLoop.Resetting += static () => (Current, ScriptedPresentationActive) = (null, false);

    public static RacingHudScreenView? Current { get; private set; }

    /// <summary>Set while a job or a delivery drives the car by itself: the HUD is hidden meanwhile.</summary>
    public static bool ScriptedPresentationActive { get; set; }

    public UISteeringJoystick SteeringJoystick => steeringJoystick;
    public UiRect NitroButtonRect => nitroButton.Node.Rect();
    public RaceFeedbackHudView Feedback => raceFeedback;
    public DriftBattleHud DriftBattle => driftBattle;
    public MirrorFeed MirrorFeed => field ??= new MirrorFeed(mirror);

    bool IsRacing => game is { CurrentState: GameState.Racing };

    /// <summary>After the road has changed under the car, as when a job turns back.</summary>
    public void RebindRoute()
    {
        cornerNotes.Rebind();
        routeRibbon.Rebuild();
        raceFeedback.Rebind();
    }

    public void PrepareDirectOpen(Arguments arguments)
    {
        MenuNavigator.Instance.IssueTicket(RunTicket.ToMainMenu(RunKind.Debug, DriveSetup.LetGo));
        DriveSetup.From(arguments.Get<string>("drive", null!), arguments).Begin();
    }

    /// <summary>For a countdown that is broken off, and a word that has not been read to its end.</summary>
    public void HideCountdown()
    {
        countDue = null;
        countdown.Hide();
    }

    public override void Tick()
    {
        UpdateSidePause();
        UpdateHeld();
        if (countDue is { } remaining) countdown.ShowCount(remaining);
        countDue = null;
        countdown.Tick();
        if (Input.WasPressed(Key.V) || Input.WasPressed(PadButton.North)) cameraViewButton.Click();

        CarController_V2? car = game?.PlayerCar;
        FeedInstruments(car!);
        UpdateTimeLimit();
        cornerNotes.WayFromRoadBlocked = raceFeedback.BannerShowing || raceFeedback.TagFloats
            || DriftBattlePrototypeController.Instance is { PlayerJudge.State: DriftBattleRunState.Waiting };    // the start's word hangs ahead
        bool battleHoldsNotes = countdown.IsShowing || driftBattle is { SteppedAside: true } or { Node.Active: false } || game is { CountdownActive: true };
        if (driftBattleMode && battleHoldsNotes) cornerNotes.HideImmediate();
        // The large words stand where the notes come in.
        else if (!tutorialMode && !jobMode && !countdown.IsShowing) cornerNotes.Tick();
        if (driftBattleMode) routeRibbon.Node.Active = !driftBattle.Parked;
        // Before the next run of a battle it stands as it is until the wipe has closed.
        if (routeRibbon.Node.Active && DriftBattlePrototypeController.Instance is not { IsCovering: true }) routeRibbon.Tick();
        raceFeedback.Tick();
        if (mirror.Node.Active) MirrorFeed.Tick(car!, (game?.Track)!);
        if (storyDriftScoreMode) driftScore.UpdateStoryDriftScore(car?.Node.Get<DriftScoreTracker>());
        else if (driftMode && car?.Node.Get<DriftCompetitionScorer>() is { } scorer)
            driftScore.UpdateDriftScore(scorer.ChainActive, scorer.ActiveScore, scorer.Multiplier, scorer.TransitionCount,
                scorer.BankedTotal, scorer.LastBankViaWall);
        chaseReadout.Refresh();
    }

    protected override void OnBind()
    {
        BindSidePause();
        BindButton(cameraViewButton, OnCameraViewClicked);
    }

    protected override void OnShow()
    {
        (Current, game) = (this, GameManager.Instance);
        GaugeClusterSettings.Changed += gaugeHost.ApplyPreferences;
        FinishLineTrigger.RunFinished += HandleRunFinished;
        game?.ContentSpawned += OnContentRespawned;
        game?.CountdownTick += HandleCountdownTick;
        gaugeHost.ApplyPreferences();
        UIAudio.Prepare(UICue.RaceCount3, UICue.RaceFinish);
        UIAudio.Prepare(UICue.DriftScoreTick, UICue.DriftStreakLost);
        cornerNotes.Bind();
        routeRibbon.Bind();
        raceFeedback.Bind();
        ApplyLayout();
    }

    // Whoever hurries on from the line finds the result where the word stands.
    protected override void OnBeginHide() => HideCountdown();

    protected override void OnHide()
    {
        if (Current == this) Current = null;
        GaugeClusterSettings.Changed -= gaugeHost.ApplyPreferences;
        FinishLineTrigger.RunFinished -= HandleRunFinished;
        game?.ContentSpawned -= OnContentRespawned;
        game?.CountdownTick -= HandleCountdownTick;
        CloseSidePause();
        if (heldRoot.Active) heldRoot.Active = AudioListener.Paused = false;
        bonusFeed.Unbind();
        chargeStream.Unbind();
        cornerNotes.Unbind();
        routeRibbon.Unbind();
        raceFeedback.Unbind();
    }

    // After whatever cuts from one picture to another, or the first frame of the next would show the words of the last.
    protected override void OnLateFrame()
    {
        if (Visible) UpdateIntroHudVisibility();
    }

    static void OnCameraViewClicked() => GameManager.GameplayCamera?.CycleView();

    // A wreck, a lost duel or a skipped run ends early, and its short time is no best.
    static void KeepFinishBest()
    {
        bool finished = RaceEndReport.Cause == RaceEndCause.FinishLine && !RaceEndReport.Skipped
            && RaceSession.Instance is not { EndedByRival: true };
        if (!finished || StoryRaceContext.Active is { IsEndless: true } || DailyMissionRuntime.IsToolRun) return;
        string key = GhostRecorder.CurrentTrackKey();
        float elapsed = FinishLineTrigger.Instance.RunElapsed, personalBest = LocalRecords.FinishBest(key);
        if (personalBest < 0f || elapsed < personalBest) LocalRecords.SetFinishBest(key, elapsed);
    }

    void FeedInstruments(CarController_V2 car)
    {
        bool live = !introHudHidden && IsRacing, nitroActive = car is { Nitro.IsActive: true };

        // Slides are not praised while they cost the load.
        bool loaded = PartsRunDirector.Instance is { Phase: PartsRunPhase.ReturnDrive };
        bonusFeed.Tick(car, bonusHud, suppressed: !live || driftBattleMode || lessons.GoalShown || loaded);
        if (live && nitroActive && !nitroWasActive) HudHaptics.NitroFired();
        nitroWasActive = nitroActive;
        if (!sidePaused)
        {
            chargeStream.Tick(car, suppressed: !live || driftBattleMode);
            nitroButton.Refresh(car, chargeStream.ChargeInFlight);
        }
        gaugeHost.UpdateTelemetry(car, Time.Frame);
    }

    void OnContentRespawned()
    {
        RebindRoute();
        ApplyLayout();
        new PictureUploads(Node.Tree()).Finish();
        Canvases.BuildHidden();
    }

    // The frame that cuts to the grid, and that of GO, have enough to draw without the word, which the next shows.
    void HandleCountdownTick(int remaining) => (countdownFinalTick, countDue) = (remaining == 1, remaining);

    void HandleRunFinished()
    {
        KeepFinishBest();
        Feedback.HideBanner();
        countdown.ShowFinish();
        finishHudHidden = true;
        UIAudio.Play(RaceEndReport.LostEarly ? UICue.RaceAlert : UICue.RaceFinish);
        HudHaptics.Finish();
    }
}

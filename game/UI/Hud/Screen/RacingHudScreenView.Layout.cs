/*
 * Chooses the HUD's pieces from the active race config and fades the whole HUD around intros,
 * countdowns and finishes. ApplyLayout resets the state of the last race, sets the mode flags and
 * then arranges the pieces that depend on them. UpdateIntroHudVisibility advances the fades by
 * unscaled frame time and works out afresh what holds the HUD back. The clock is kept apart in
 * UpdateTimeLimit, which serves jobs and ordinary runs alike.
 */
using Vantor.Multiplayer;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Race;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

// Which pieces a kind of race has, and when the HUD as a whole is in sight.
public sealed partial class RacingHudScreenView
{
    public const float FinishHudFadeSeconds = 0.3f;
    const float CountdownHudFadeSeconds = 0.45f, UntoldWaitSeconds = 0.3f;

    /// <summary>In a drift battle the count stands below the line that says whose run begins.</summary>
    const float BattleCountdownDrop = 100f;

    [Authored] OpacityGroup hudGroup;
    [Authored] Text skipHint;
    [Authored] ArrivalCard arrival;
    [Authored] Node preparing;
    [Authored] ArcadeText preparingTitle;

    bool driftMode, storyDriftScoreMode, driftBattleMode, tutorialMode, jobMode;
    bool introHudHidden, finishHudHidden, countdownFinalTick, gaugeHidden;
    /// <summary>
    /// The countdown's authored height, taken at the first layout; each drop is measured from it,
    /// so repeated battles do not push the label further down.
    /// </summary>
    float? countdownHeight;
    float waited;

    /// <summary>
    /// Holds until the next call or the next ApplyLayout, which clears it.
    /// </summary>
    public void SetGaugeHiddenForVerdict(bool hidden) => gaugeHidden = hidden;

    void ApplyLayout()
    {
        RaceConfig? config = StoryRaceContext.Active;
        (finishHudHidden, countdownFinalTick, gaugeHidden, introHudHidden) = (false, false, false, true);
        countdown.Hide();
        MirrorFeed.Reset();
        ResetSidePause(config);
        // Must come before the tutorial layout, which reads driftBattleMode to decide on the
        // mirror. The config may be null here; the patterns inside then give false.
        ApplyDriftModeLayout(config!);
        ApplyTutorialLayout(config);
        timeLimit.SetLimit(config is { IsTimedTarget: true } ? config.TargetTime : 0f);
        chaseReadout.Refresh();
        UpdateIntroHudVisibility();
    }

    void ApplyDriftModeLayout(RaceConfig config)
    {
        driftBattle.SetShown(false);
        bool recordZones = DriftRecordZoneRun.Applies();
        driftBattleMode = recordZones || config is { IsDriftBattle: true };
        storyDriftScoreMode = config is { IsDriftScored: true };
        // A record run with zones uses the battle layout, so being a drift competition does not
        // also turn on the score mode for it.
        driftMode = storyDriftScoreMode || (DriftCompetitionDirector.IsDriftCompetition && !recordZones);
        UiRect count = countdown.Node.Rect();
        countdownHeight ??= count.Position.Y;
        count.Position = count.Position.WithY(countdownHeight.Value - (config is { IsDriftBattle: true } ? BattleCountdownDrop : 0f));
        bonusHud.ShowFigures(!driftMode);
        // TargetScore is read only in story score mode, which a null config cannot be in.
        driftScore.Begin(storyDriftScoreMode ? Math.Max(0, config.TargetScore) : 0, againstRival: GameManager.IsTwoPlayerRace);
    }

    void ApplyTutorialLayout(RaceConfig? config)
    {
        (tutorialMode, jobMode) = (config is { IsDrivingTutorial: true }, config is { IsWorkshopJob: true });
        routeRibbon.Node.Active = cameraViewButton.Node.Active = !tutorialMode;
        mirror.Node.Active = !tutorialMode && !jobMode && !driftBattleMode;    // the duel's bar takes its place
        nitroButton.HiddenForTutorial = tutorialMode;
        SetTutorialLessons(0, 0);
        HideTutorialGoal();
    }

    // A job's clock starts anew with each attempt, and may be longer after a loss.
    void UpdateTimeLimit()
    {
        PartsRunDirector? job = jobMode ? PartsRunDirector.Instance : null;
        // Set at each update, before the time is shown, so that the time is set against the
        // present attempt's limit.
        if (job != null) timeLimit.SetLimit(job.ClockSeconds);
        timeLimit.Show(job?.ReturnSeconds ?? FinishLineTrigger.Instance?.RunElapsed ?? 0f);
    }

    /// <summary>Whoever starts straight on a road has no card over its loading.</summary>
    void ShowPreparing(bool shown)
    {
        // The title is looked up only when the card comes into sight, not at every update.
        if (preparing.Active == shown) return;
        preparing.Active = shown;
        if (shown) preparingTitle.Text = VersusCardTexts.TrackTitle(SelectionState.SelectedTrack, StoryRaceContext.Active);
    }

    void UpdateIntroHudVisibility()
    {
        bool spawning = game is { SpawnInProgress: true };
        ShowPreparing(spawning);
        // Held means the picture belongs to something else: spawning, a scripted scene, a cutscene
        // or the intro.
        bool held = spawning || ScriptedPresentationActive || GameManager.IsCutscenePlaying || game is { IntroCinematicActive: true };
        bool over = finishHudHidden || DriftBattlePrototypeController.Instance is { IsBetweenRuns: true };
        bool counting = game is { CountdownActive: true }, hidden = held || counting || over;
        // On the last tick of the count the HUD already fades in, unless something else hides it.
        // Being held or counting otherwise cuts it to 0 at once, while a finish or a pause between
        // runs fades it out over 0.3 s.
        if (!hidden || (counting && countdownFinalTick && !held && !over)) hudGroup.Alpha += Time.UnscaledFrame / CountdownHudFadeSeconds;
        else if (held || counting) hudGroup.Alpha = 0f;
        else hudGroup.Alpha -= Time.UnscaledFrame / FinishHudFadeSeconds;
        // Follows the root group and not hudGroup, so the edges do not fade with the HUD when a
        // run is over.
        raceFeedback.EdgeAlpha = held || counting ? 0f : RootGroup.Alpha;

        // At the finish it fades with the rest.
        gaugeHost.SetSuppressed(held || counting || tutorialMode || sidePaused || driftBattle.IsPaused || gaugeHidden);
        // Stays true through the final tick, although the HUD is already fading in by then.
        introHudHidden = hidden;
        bool arrivals = game is { IntroCinematicActive: true, HeldForReveal: false } && !ScriptedPresentationActive;
        bool awaitsRival = game is { SpawnInProgress: false, HeldForReveal: false } && MultiplayerRaceController.Instance is { IsGettingReady: true };
        // Any break in the waiting starts the count again, so a wait of up to 0.3 s shows no
        // message.
        waited = awaitsRival ? waited + Time.UnscaledFrame : 0f;
        bool waits = waited > UntoldWaitSeconds;
        if (arrivals && !skipHint.Node.Active)
            skipHint.Value = TutorialWords.Prompt(LocalizationService.Get("ui.hud.skip_arrivals", "TAP TO SKIP"));
        // Written after the skip prompt, so the waiting message wins if both apply.
        if (waits) skipHint.Value = "WAITING FOR YOUR RIVAL";
        skipHint.Node.Active = arrivals || waits;
        // Called even without arrivals, because the card fades itself out and switches off in its
        // own Tick.
        arrival.Tick(game, arrivals);
    }
}

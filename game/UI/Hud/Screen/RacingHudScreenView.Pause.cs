using Vantor.Audio;
using Vantor.Multiplayer;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

// Side work and the nitro lesson show a button for their pause. In other races Escape and the pad's start button open it, unless
// somebody else's clock runs on: there they lead to the way out. Drift battles have a pause of their own.
public sealed partial class RacingHudScreenView
{
    [Authored] Button sidePauseButton, resumeButton, restartButton, quitButton;
    [Authored] Image sidePauseRoot;
    [Authored] Node heldRoot;
    [Authored] UiRect[] sidePauseHides = [];

    bool sidePauseMode, pausesByKey, sidePaused, sidePauseLeaving;
    float sidePausedTimeScale = 1f;

    public bool IsPaused => sidePaused;

    /// <summary>A pause that was asked for comes as soon as the race goes on.</summary>
    public bool PauseAwaited { get; private set; }

    /// <summary>A panel stands over the road and waits for an answer.</summary>
    public bool AsksPlayer => sidePaused || driftBattle.AsksPlayer
        || PartsRunDirector.Instance is { SessionActive: true, Phase: PartsRunPhase.Aborted };

    void BindSidePause()
    {
        BindButton(sidePauseButton, OpenSidePause);
        BindButton(resumeButton, Resume);
        BindButton(restartButton, OnSidePauseRestart);
        BindButton(quitButton, OnSidePauseQuit);
    }

    void ResetSidePause(RaceConfig? config)
    {
        CloseSidePause();
        PauseAwaited = false;
        sidePauseMode = config is { IsDriftBattle: false } && (config.IsSideWork || MapCareerEvents.IsNitroLesson(config));
        pausesByKey = config is not { IsDriftBattle: true } && !GameManager.IsTwoPlayerRace;
        restartButton.Interactable = !VersusContext.IsActive && !RankedContext.IsActive;
        string stake = RankedContext.Active is { elo_stake: > 0 } match ? $"  -{match.elo_stake} REP" : "";
        quitButton.Node.Get<Slab>()!.Label.Value = LocalizationService.Get("ui.hud.pause_quit", "QUIT") + stake;

        // The first drive leads to the first car, and there is nowhere else to go yet.
        quitButton.Interactable = config is not { IsDrivingTutorial: true, IsMissionRace: true };
        sidePauseLeaving = sidePauseButton.Node.Active = sidePauseRoot.Node.Active = false;
    }

    /// <summary>A lesson that has stopped the clock for a card would find it running after the pause.</summary>
    bool MayPause => !sidePaused && !sidePauseLeaving && !introHudHidden && !finishHudHidden && IsRacing
        && NitroLessonDirector.Instance is not ({ BeatRunning: true } or { CurrentStep: NitroLessonDirector.Step.Done })
        && DrivingTutorialDirector.Instance is not { HoldsClock: true };

    void UpdateSidePause()
    {
        SetShown(sidePauseButton, sidePauseMode && (sidePaused || MayPause));
        bool asked = Input.WasPressed(Key.Escape) || Input.WasPressed(PadButton.Start);
        if (sidePaused && (asked || Input.WasPressed(PadButton.East))) Resume();
        else if (asked && GameManager.IsTwoPlayerRace) AskToLeave();
        else if (asked || PauseAwaited) OpenSidePause();

        // Nothing can stop the countdown or a job's own drives, so a pause that was asked for in them comes with the wheel.
        // A lesson that holds the clock until somebody drives lets it go first. Whoever comes back to the window has had his pause.
        PauseAwaited = pausesByKey && !sidePaused && !Time.Held
            && (PauseAwaited || (asked && (game is { CountdownActive: true } || ScriptedPresentationActive || TutorialPacing.AwaitsThumb)));
    }

    void AskToLeave()
    {
        bool mayLeave = MayPause || MultiplayerRaceController.Instance is { IsGettingReady: true };
        if (mayLeave && PopupService.Instance is { IsOpen: false, IsMoving: false }) OnlineMultiplayerPopup.ShowLeaveRace();
    }

    /// <summary>Without the window's focus a race stands still, and says so. Where it can, it stays paused.</summary>
    void UpdateHeld()
    {
        if (Time.Held) OpenSidePause();
        bool held = Time.Held && !sidePaused && !driftBattle.IsPaused;
        if (heldRoot.Active == held) return;
        heldRoot.Active = held;
        AudioListener.Paused = held || sidePaused || driftBattle.IsPaused;
    }

    void OpenSidePause()
    {
        if (!pausesByKey || !MayPause) return;
        if (!Time.Held) UIAudio.PlayFallback(UICue.Click);
        (sidePaused, sidePausedTimeScale) = (true, Time.Scale > 0f ? Time.Scale : 1f);
        Time.Scale = 0f;
        AudioListener.Paused = true;
        ShowPause(true);
    }

    void ShowPause(bool shown)
    {
        SetShown(sidePauseRoot, shown);
        foreach (UiRect piece in sidePauseHides) SetShown(piece, !shown);
    }

    void Resume()
    {
        if (sidePauseLeaving) return;
        UIAudio.PlayFallback(UICue.Click);
        CloseSidePause();
    }

    void CloseSidePause()
    {
        if (!sidePaused) return;
        // Whoever has left the run by now has let the clock go.
        if (Time.Scale <= 0f) Time.Scale = sidePausedTimeScale;
        sidePaused = AudioListener.Paused = false;
        ShowPause(false);
    }

    // Either way out leaves the race standing, with nobody at the wheel, until the cover hides it and the run is dropped.
    void OnSidePauseRestart()
    {
        if (!sidePaused || sidePauseLeaving) return;
        RaceConfig? config = StoryRaceContext.Active;
        sidePauseLeaving = MapCareerEvents.RestartLesson(config) || RestartRace();
        if (sidePauseLeaving) MapCareerEvents.ResolveAttempt(config, won: false, skipped: true, "pause_restart");
        else
        {
            CloseSidePause();
            Log.Warning("[SidePause] restart refused");
        }
    }

    static bool RestartRace() => MenuNavigator.Instance is { IsBusy: false } navigator && navigator.RetryRun(BeginAgain);

    static IEnumerator BeginAgain()
    {
        StoryRaceContext.BeginAgain();
        yield break;
    }

    void OnSidePauseQuit()
    {
        if (!sidePaused || sidePauseLeaving || MenuNavigator.Instance is not { IsBusy: false } navigator) return;
        sidePauseLeaving = true;
        MapCareerEvents.ResolveAttempt(StoryRaceContext.Active, won: false, skipped: true, "pause_quit");
        navigator.GiveUpRun();
    }
}

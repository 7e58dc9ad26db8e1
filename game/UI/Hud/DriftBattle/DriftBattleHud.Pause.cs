using Vantor.Audio;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

// A battle is the one race that can be paused with the rest of the menu: go on, drive the stretch again, or give up.
public sealed partial class DriftBattleHud
{
    [Authored] Button pauseButton, pauseResumeButton, pauseRestartButton, pauseQuitButton;
    [Authored] Node pauseRoot, pauseQuitNote;
    [Authored] UiRect pausePanel;
    [Authored] float pausePanelHeight = 660f, pausePanelHeightWithNote = 740f;

    float pausedTimeScale = 1f;
    bool pauseLeaving;

    public bool IsPaused { get; private set; }

    /// <summary>A tap on the button is not one that skips something.</summary>
    public bool PausePressed => pauseButton.IsPressed;

    public void OpenPause()
    {
        if (IsPaused) return;
        if (!Time.Held) UIAudio.PlayFallback(UICue.Click);
        bool warns = Battle is { QuittingLoses: true };
        pauseQuitNote.Active = warns;
        pauseRestartButton.Interactable = Battle is { CanRestartStretch: true };
        pausePanel.Height = warns ? pausePanelHeightWithNote : pausePanelHeight;
        SetPaused(true);
        HideCounts();
    }

    public void ClosePause()
    {
        if (!IsPaused) return;
        SetPaused(false);
        // Both lines come back with the next report.
        (matchKey, zoneKey) = ((NotShown, 0, 0, 0), (NotShown, 0));
    }

    void SetPaused(bool paused)
    {
        if (paused) pausedTimeScale = Time.Scale > 0f ? Time.Scale : 1f;
        // Whoever has left the run by now has let the clock go.
        if (paused || Time.Scale <= 0f) Time.Scale = paused ? 0f : pausedTimeScale;
        (IsPaused, AudioListener.Paused, pauseLeaving) = (paused, paused, false);
        SetCovered(paused || StretchCardShown);
        ScreenBehaviour.SetShown(pauseRoot.Rect(), paused);
    }

    void BindPause()
    {
        pauseRoot.Active = false;
        pauseButton.BindWithSound(OpenPause);
        pauseResumeButton.BindWithSound(Resume);
        pauseRestartButton.BindWithSound(() => LeaveBy(static battle => battle.RestartStretch()));
        pauseQuitButton.BindWithSound(() => LeaveBy(static battle => battle.QuitMatch()));
    }

    void Resume()
    {
        if (pauseLeaving) return;
        UIAudio.PlayFallback(UICue.Click);
        ClosePause();
    }

    /// <summary>The cars stand, with nobody at the wheel, until the cover hides them.</summary>
    void LeaveBy(Action<DriftBattlePrototypeController> act)
    {
        if (!IsPaused || pauseLeaving) return;
        pauseLeaving = true;
        if (Battle is { } battle) act(battle);
    }
}

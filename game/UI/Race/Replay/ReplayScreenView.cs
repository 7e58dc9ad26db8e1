/*
 * Runs the replay screen on top of LastRaceReplayManager, which does the playing. OnShow begins
 * the playback and subscribes to its changes, and OnHide undoes both, so the replay field is set
 * only in between. Tick reads the keys, hides idle controls, fades them and feeds the gauge. Most
 * commands go through Touched, which restarts the countdown to hiding and returns the replay to
 * act on.
 */
using Vantor.Replay;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>Shows the last race as a film. Its controls step aside for the gauges while nobody touches them.</summary>
public sealed partial class ReplayScreenView : ScreenController
{
    const float AutoHideSeconds = 4f, FadeSeconds = 0.2f, ButtonSkipSeconds = 10f, KeySkipSeconds = 5f;

    [Authored] Button backButton, gaugeButton, speedButton, backTenButton, playPauseButton, forwardTenButton;
    [Authored] Button targetPreviousButton, targetButton, targetNextButton;
    [Authored] Button[] cameraModeButtons = [];
    [Authored] Slider timeline;
    [Authored] OpacityGroup controlsGroup;
    [Authored] PointerTapRelay pictureTap;
    [Authored] Node gaugeDock;
    [Authored] GaugeClusterHost gauge;

    LastRaceReplayManager replay;
    bool controlsShown = true, failed;
    float lastTouchTime;

    public override void Tick()
    {
        // Carries out the close that OnShow had to put off. The replay is null in that case, so
        // the tick ends on the next line.
        if (failed) Close();
        if (replay == null) return;
        HandleKeys();
        // The replay is told while the player holds the timeline, and holding it counts as a touch
        // on each tick, so the controls stay.
        replay.Held = timeline.IsHeld;
        if (replay.Held) Touched();
        // Controls hide only during playback, after four seconds without a touch. Unscaled time
        // keeps the countdown independent of the game's time scale.
        if (controlsShown && replay.Playing && Time.UnscaledNow - lastTouchTime >= AutoHideSeconds) SetControlsShown(false);
        // Moves a full fade in 0.2 seconds, so a frame of 0.05 seconds changes the alpha by 0.25.
        controlsGroup.Alpha = Maths.MoveTowards(controlsGroup.Alpha, controlsShown ? 1f : 0f, Time.UnscaledFrame / FadeSeconds);
        FeedGauge();
        RefreshFrame();
    }

    public override bool OnBackRequested()
    {
        Close();
        return true;
    }

    protected override void OnBind()
    {
        BindButton(backButton, Close);
        BindControl(playPauseButton, replay => replay.TogglePlaying());
        BindControl(backTenButton, replay => replay.Skip(-ButtonSkipSeconds));
        BindControl(forwardTenButton, replay => replay.Skip(ButtonSkipSeconds));
        BindControl(speedButton, replay => replay.CycleSpeed());
        BindControl(gaugeButton, replay => replay.ToggleGauge());
        BindControl(targetPreviousButton, replay => replay.CycleTarget(-1));
        BindControl(targetButton, replay => replay.CycleTarget(1));
        BindControl(targetNextButton, replay => replay.CycleTarget(1));
        // The loop variable is new in each round, so every handler keeps the mode of its own
        // button.
        foreach ((int mode, Button button) in cameraModeButtons.Index())
            BindControl(button, replay => replay.SetCameraMode((ReplayCameraMode)mode));

        timeline.Changed += time => Touched()?.Seek(time);
        pictureTap.Tapped += () => SetControlsShown(!controlsShown);
        gauge.SetAnchorToSafeArea(false);
        // The template only serves to be cloned. BuildMarkers switches the clones on as it needs
        // them.
        markerTemplate.Node.Active = false;
    }

    protected override void OnShow()
    {
        // The navigator is still on its way here, so the way back must wait for a tick.
        failed = LastRaceReplayManager.Instance?.BeginPlayback(oneByOne: true) != true;
        if (failed) return;

        timeline.SetWithoutNotice(0f);
        // The range is in seconds, so the slider's value can be passed to Seek as it is.
        timeline.SetRange(0f, LastRaceReplayManager.LastReplay!.Duration);
        (replay, markersCarIndex, controlsGroup.Alpha) = (LastRaceReplayManager.Instance!, -1, 1f);
        replay.PlaybackChanged += Refresh;
        gauge.ApplyPreferences();
        SetControlsShown(true);
        // The subscription above reports only later changes, so the first state is drawn here.
        Refresh();
    }

    // Until the controls have faded the picture is the replay's. The results, which come next, then find the real cars and the camera.
    protected override void OnHide()
    {
        // The replay is null here when the playback could not begin, hence the null checks.
        replay?.PlaybackChanged -= Refresh;
        replay?.EndPlayback();
        (replay, failed) = (null!, false);
    }

    static void Close() => MenuNavigator.Instance.CloseReplay();

    /// <summary>
    /// Wraps a command so that it counts as a touch and does nothing while there is no replay.
    /// </summary>
    void BindControl(Button button, Action<LastRaceReplayManager> control) => BindButton(button, () =>
    {
        if (Touched() is { } playing) control(playing);
    });

    LastRaceReplayManager Touched()
    {
        lastTouchTime = Time.UnscaledNow;
        return replay;
    }

    /// <summary>
    /// Tick calls this only after its null check, so the replay can be used directly. Each command
    /// has a key and a pad button.
    /// </summary>
    void HandleKeys()
    {
        if (Pressed(Key.Space, PadButton.South)) Touched().TogglePlaying();
        if (Pressed(Key.Left, PadButton.Left)) Touched().Skip(-KeySkipSeconds);
        if (Pressed(Key.Right, PadButton.Right)) Touched().Skip(KeySkipSeconds);
        if (Pressed(Key.C, PadButton.North)) Touched().CycleCameraMode(1);
        if (Pressed(Key.T, PadButton.RightShoulder)) Touched().CycleTarget(1);
        // Does not go through Touched, so switching the gauge leaves the countdown running.
        if (Pressed(Key.G, PadButton.West)) replay.ToggleGauge();
        if (Pressed(Key.H, PadButton.Up)) SetControlsShown(!controlsShown);

        static bool Pressed(Key key, PadButton button) => Input.WasPressed(key) || Input.WasPressed(button);
    }

    /// <summary>
    /// Input is switched at once, while the alpha follows over the next ticks. Showing the controls
    /// also restarts the countdown, or they could hide again on the next tick.
    /// </summary>
    void SetControlsShown(bool shown)
    {
        controlsGroup.BlocksRaycasts = controlsGroup.Interactable = controlsShown = shown;
        lastTouchTime = Time.UnscaledNow;
        ApplyGaugeVisibility();
    }

    /// <summary>
    /// The gauge and the controls take turns: it appears only while they are hidden and the replay
    /// has it switched on. Both conditions change separately, so Refresh and SetControlsShown each
    /// call this.
    /// </summary>
    void ApplyGaugeVisibility() => gaugeDock.Active = !controlsShown && replay is { GaugeVisible: true };

    void FeedGauge()
    {
        // A hidden gauge is not fed, and neither is one without a watched car.
        if (!gaugeDock.Active || replay.TargetActor is not { CurrentFrame: var frame } actor) return;
        gauge.UpdateReplayTelemetry(
            frame.Speed, frame.Rpm, actor.RedlineRpm, frame.Gear, frame.DriftAngle, frame.SlipYawVelocity, actor.BoostPercent, Time.Frame);
    }
}

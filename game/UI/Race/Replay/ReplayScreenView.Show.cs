/*
 * Brings the replay controls in line with the playback. Refresh covers what changes on a command
 * and runs on show and at each PlaybackChanged, while RefreshFrame covers the clock, the camera
 * shot and the position and also runs on every tick of a playing replay screen. The highlight
 * markers belong to the watched car and are rebuilt only when that car changes.
 */
using System.Globalization;
using Vantor.Replay;

namespace Vantor.UI.Race;

// What the controls say about the playback.
public sealed partial class ReplayScreenView
{
    const int MaxMarkers = 40;

    [Authored] Text courseLabel, modeLabel, cameraLabel, gaugeButtonLabel, speedLabel, currentTimeLabel, durationLabel;
    [Authored] Text targetNameLabel, targetCarLabel, positionLabel;
    [Authored] Node positionChip, markerTrack;
    [Authored] Graphic markerTemplate;
    [Authored] Image playPauseIcon;
    [Authored] Sprite playSprite, pauseSprite;
    [Authored] Color selectedFill = new(0.22f, 0.82f, 1f), idleFill = new(0.05f, 0.12f, 0.21f);
    [Authored] Color selectedText = new(0.03f, 0.08f, 0.15f), idleText = Color.White;
    [Authored] Color driftMarkColor = new(1f, 0.72f, 0.24f), impactMarkColor = new(1f, 0.36f, 0.36f);

    /// <summary>
    /// Markers are reused: the list grows when more are needed, and those left over are hidden.
    /// </summary>
    readonly List<Graphic> markers = [];
    /// <summary>
    /// What the label and the timeline show now, kept so that unchanged values are not written
    /// again. No car has index -1, so OnShow sets markersCarIndex to it to force new markers for a
    /// new recording.
    /// </summary>
    int shownPosition = -1, markersCarIndex = -1;

    /// <summary>
    /// Cuts to hundredths without rounding: 83.456 seconds become 8345 hundredths and read
    /// "1:23.45". Negative times show as zero. The stack buffer spares a string on each frame, and
    /// its 16 characters hold even the largest int, which takes 12.
    /// </summary>
    static void SetClock(Text label, float seconds)
    {
        int hundredths = (int)(MathF.Max(seconds, 0f) * 100f);
        Span<char> text = stackalloc char[16];
        text.TryWrite(
            CultureInfo.InvariantCulture, $"{hundredths / 6000}:{hundredths / 100 % 60:00}.{hundredths % 100:00}", out int length);
        label.SetCharacters(text[..length]);
    }

    void Refresh()
    {
        if (replay?.Recording is not { } recording) return;
        // Pausing brings the controls back, so a stopped picture is not left without them.
        if (!replay.Playing && !controlsShown) SetControlsShown(true);
        playPauseIcon.Sprite = replay.Playing ? pauseSprite : playSprite;
        // The invariant culture keeps the decimal point the same in every language.
        speedLabel.Value = FormattableString.Invariant($"SPEED {replay.PlaybackSpeed}×");
        gaugeButtonLabel.Value = replay.GaugeVisible ? "GAUGES ON" : "GAUGES OFF";
        ApplyGaugeVisibility();
        ShowCameraMode();

        (targetNameLabel.Value, targetCarLabel.Value) = (replay.TargetName.ToUpperInvariant(), replay.TargetCarName.ToUpperInvariant());
        // With a single car there is nobody to switch to, and a position would say nothing.
        targetButton.Interactable = replay.FieldSize > 1;
        targetPreviousButton.Node.Active = targetNextButton.Node.Active = positionChip.Active = replay.FieldSize > 1;
        (courseLabel.Value, modeLabel.Value) = (replay.TrackName.ToUpperInvariant(), recording.ModeLabel ?? "");
        SetClock(durationLabel, recording.Duration);
        if (replay.TargetCarIndex != markersCarIndex) BuildMarkers(recording);
        RefreshFrame();
    }

    void ShowCameraMode()
    {
        // The index of a button is read as a ReplayCameraMode, so the authored order must follow
        // that enum. Each button also needs the children "fill" and "label", each with a Graphic.
        foreach ((int mode, Button button) in cameraModeButtons.Index())
        {
            bool selected = mode == (int)replay.CameraMode;
            button.Node.Find("fill")!.Get<Graphic>()!.Color = selected ? selectedFill : idleFill;
            button.Node.Find("label")!.Get<Graphic>()!.Color = selected ? selectedText : idleText;
        }
    }

    void RefreshFrame()
    {
        cameraLabel.Value = replay.ActiveShot switch
        {
            ReplayCameraShot.Chase => "CHASE CAM",
            ReplayCameraShot.Bonnet => "BONNET CAM",
            _ => "TV CAM",
        };
        // The assignment inside the text stores the new position, so the string is built only when
        // the position changes.
        if (replay.TargetPosition != shownPosition) positionLabel.Value = $"P{shownPosition = replay.TargetPosition}";
        SetClock(currentTimeLabel, replay.PlaybackTime);
        // Set without notice, because the Changed handler would seek and count as a touch, and the
        // controls would not hide.
        timeline.SetWithoutNotice(replay.PlaybackTime);
    }

    void BuildMarkers(ReplayRecording recording)
    {
        markersCarIndex = replay.TargetCarIndex;
        // Takes the first highlights of the watched car up to the limit and leaves out the finish.
        ReplayHighlight[] marked = [.. recording.Highlights
            .Where(highlight => highlight.CarIndex == markersCarIndex && highlight.Type != ReplayHighlightType.Finish).Take(MaxMarkers)];
        while (markers.Count < marked.Length) markers.Add(markerTemplate.Node.Clone(markerTrack).Get<Graphic>()!);

        for (int i = 0; i < markers.Count; i++)
        {
            markers[i].Node.Active = i < marked.Length;
            if (i >= marked.Length) continue;
            markers[i].Color = marked[i].Type == ReplayHighlightType.Impact ? impactMarkColor : driftMarkColor;
            // The anchor is the share of the recording that has passed, so 30 seconds into 120
            // gives 0.25.
            markers[i].Rect.SetAnchors(new Vector2(Maths.Clamp01(marked[i].Time / recording.Duration), 0.5f));
        }
    }
}

/*
 * Decides what a back press or a finger on the bare map may do. Each gesture first asks whether a
 * show is running, which the press then hurries or skips, and only then whether the camera is
 * free; taking the camera also ends the garage's reveal. Taps close an open card or pick a
 * mountain, while drags and pinches go to the camera rig.
 */
using Vantor.App;
using Vantor.Audio;

namespace Vantor.UI.CityMap;

// Back, and what fingers do on the map itself.
public sealed partial class VuviriCityMapScreenView
{
    [Authored] VuviriCityMapInput input;

    bool gestureDown;

    bool CameraIsFree => presenter is { IsRevealing: false } && !BeatBlocking && !HandoffRequired;

    public override bool OnBackRequested()
    {
        if (presenter == null) return false;
        if (SkipShow() || garageRevealing || HandoffRequired) return true;
        // With nothing to close, the press is kept here only if the main menu cannot open.
        if (!HasSelection) return !FeatureAccess.Resolve(FeatureId.MainMenu).CanOpen;
        if (presenter.FocusedLocationId != null) presenter.ResetCamera();
        // displayedMission stays, so AnimateSelection can slide the card away with its words.
        selectedMission = null;
        presenter.ClearSelection();
        Refresh();
        return true;
    }

    void BindGestures()
    {
        input.GestureBegan += OnGestureBegan;
        input.GestureEnded += OnGestureEnded;
        input.Tapped += OnTapped;
        input.Panned += OnPanned;
        input.Zoomed += OnZoomed;
    }

    /// <summary>Hurries a celebration or ends a reveal. True if there was one, and the press is used up.</summary>
    bool SkipShow()
    {
        // SkipBeat comes first, as it also skips the reveal that a celebration holds.
        if (SkipBeat()) return true;
        presenter?.SkipReveal();
        return presenter is { IsRevealing: true };
    }

    /// <summary>Whether the player may move the camera; doing so ends the garage's reveal.</summary>
    bool TakeCamera()
    {
        if (!CameraIsFree) return false;
        FinishGarageReveal();
        return true;
    }

    void OnGestureBegan()
    {
        gestureDown = true;
        if (!SkipBeat()) TakeCamera();
    }

    void OnGestureEnded()
    {
        gestureDown = false;
        // If a show began while the finger was down, the rig is still let go, but without
        // EndGesture.
        if (CameraIsFree) presenter.EndGesture();
        else presenter?.CameraRig.Release();
    }

    void OnTapped(Vector2 point)
    {
        if (SkipShow() || !TakeCamera()) return;
        if (HasSelection)
        {
            UIAudio.Play(UICue.Back);
            OnBackRequested();
        }
        else if (presenter.TryPickMountain(point, out int track))
        {
            UIAudio.Play(UICue.Click);
            presenter.FocusMountain(track);
        }
    }

    void OnPanned(Vector2 previous, Vector2 current)
    {
        if (TakeCamera()) presenter.CameraRig.Pan(previous, current);
    }

    void OnZoomed(float factor, Vector2 anchor)
    {
        if (TakeCamera()) presenter.CameraRig.Zoom(factor, anchor);
    }
}

/*
 * Keeps the chosen stage or place and moves the camera so that it lies between the card and the
 * top of the band. Choosing an event takes two steps: SelectStage sets the stage and fits it, then
 * FocusEvent accepts only a pin of that stage and frames the open route if there is one. A place
 * and a stage exclude each other, so choosing one leaves the other. SelectionFocus does the shared
 * sum that turns a point into a camera focus.
 */
namespace Vantor.CityMap;

// Choosing a stage or a place, and framing it in the band of screen above the card.
public sealed partial class VuviriCityMapPresenter
{
    const float BandTop = 0.76f, PinGap = 0.15f, RouteZoomSlack = 1.25f, RouteFitMargin = 1.18f, RouteFitSideMargin = 1.4f;

    static readonly Rect InView = Rect.FromMinMax(0.12f, 0.2f, 0.88f, 0.72f);

    MapStage? selected;
    int focusedPin = -1;
    /// <summary>
    /// The screen shape the last framing was made for. Tick compares it with the camera's and calls
    /// FrameAgain when they differ.
    /// </summary>
    float selectedAspect;

    public int SelectedStage => selected?.Index ?? -1;
    public string? FocusedLocationId { get; private set; }

    /// <summary>The top of the screen's card, as a share of the screen's height.</summary>
    public float SheetTop01 { get; set; } = 0.32f;

    /// <summary>
    /// A card up to 0.32 gives a bottom of 0.36 and a frame top of 0.69. A card up to 0.60 gives
    /// 0.64 and 0.79, so at least PinGap is left between them.
    /// </summary>
    public float BandBottom => Maths.Clamp(SheetTop01 + 0.04f, 0.2f, 0.66f);
    public float FrameTop => MathF.Max(BandBottom + PinGap, 0.69f);

    /// <summary>
    /// During a reveal the camera belongs to the reveal, so requests to move are turned down.
    /// </summary>
    bool CanMove => IsBuilt && !IsRevealing;

    public bool PinOnShownTrack(int pin) => StageOf(pin) is { Track.Open: true };

    /// <summary>While a reveal crosses from one mountain to another, both count.</summary>
    public bool PinOnFocusedTrack(int pin) =>
        StageOf(pin)?.Track is { } track && (track == focused || (track == maskFromTrack && RevealSeconds < MoveEnd));

    public void SelectStage(int index, bool previewLockedVurov = false)
    {
        if (!CanMove || stages.ElementAtOrDefault(index) is not { } stage) return;
        // A closed track can't be chosen, except for the stage of the Vurov pin when the caller
        // asks for a preview.
        if (!stage.Track.Open && !(previewLockedVurov && stage == StageOf(MapPins.Vurov))) return;
        LeaveLocation();
        // Read before SetFocusedTrack, which would make each flight look like a short one.
        float seconds = stage.Track == focused ? StageFlySeconds : MountainFlySeconds;
        selected = stage;
        SetFocusedTrack(stage.Track);
        ApplyVisuals();
        FlyTo(cameraRig.Fit([stage.Bake], StageFitMargin), seconds);
        SelectionChanged.Raise();
    }

    public void FocusEvent(int pin)
    {
        // A pin of another stage is ignored, so SelectStage has to come first.
        if (selected == null || pin < 0 || pin >= MapPins.EventCount || selected != StageOf(pin)) return;
        // Set before FitRoute, which takes this pin into its box.
        focusedPin = pin;
        LeaveLocation();
        var (centre, size) = (EventAnchor(pin), cameraRig.Size);
        // The present zoom is kept if it is between 1 and 1.25 times the fitting size. For a fit
        // of 600, a size of 700 stays, 500 becomes 600 and 1000 becomes 750.
        if (HasRoute && FitRoute() is { Size: > 0f } fit)
            (centre, size) = (fit.Centre, Maths.Clamp(size, fit.Size, fit.Size * RouteZoomSlack));
        // The camera's own limits come last and win over the fit. The focus below needs this final
        // size.
        size = Maths.Clamp(size, cameraRig.MinSize, cameraRig.MaxSize);
        Vector3 target = SelectionFocus(centre, size, FrameTop);
        cameraRig.PanAndZoom(
            target, size, Vector3.Distance(target, cameraRig.Focus) > cameraRig.Size ? MountainFlySeconds : StageFlySeconds);
        selectedAspect = cameraRig.Aspect;
    }

    public bool FocusLocation(string id, bool keepZoom = false)
    {
        if (!CanMove || !TryLocation(id, out var place)) return false;
        if (selected != null) DropSelection();
        open = new();    // also the road of a card that has closed
        if (id == GarageLocationId && Home != null) SetFocusedTrack(Home);
        ApplyVisuals();
        (FocusedLocationId, selectedAspect) = (id, cameraRig.Aspect);
        if (keepZoom) cameraRig.PanKeepingZoom(SelectionFocus(place.anchor, cameraRig.Size), StageFlySeconds);
        else cameraRig.FlyToPlace(place.anchor, place.focusSize, TrackFlySeconds);
        SelectionChanged.Raise();
        return true;
    }

    public void ResetCamera()
    {
        if (!CanMove || focused == null) return;
        // Goes back to the nearest view that still applies: the framed event, the chosen stage or
        // the whole region. From a place it only lets go and settles in bounds.
        if (selected != null && cameraRig.IsSelectionFramed) FocusEvent(focusedPin);
        else if (selected != null) FlyTo(cameraRig.Fit([selected.Bake], StageFitMargin), TrackFlySeconds);
        else if (FocusedLocationId == null) FlyTo(FitRegion(), TrackFlySeconds);
        else
        {
            FocusedLocationId = null;
            cameraRig.SettleInBounds();
        }
    }

    public bool ClearSelection()
    {
        if (selected == null) return false;
        // The open route is left as it is, unlike in DropSelection, which empties it.
        selected = null;
        ApplyVisuals();
        cameraRig.SettleInBounds();
        SelectionChanged.Raise();
        return true;
    }

    /// <summary>Brings a pin into view unless it is there already.</summary>
    public bool FrameEvent(int pin)
    {
        if (!CanMove || pin < 0 || pin >= MapPins.EventCount || StageOf(pin) is not { } stage) return false;
        if (stage.Track != focused)
        {
            // A pin on another mountain moves the focus first. If that is refused, the camera
            // stays and the answer is false.
            if (!FocusMountain(stage.Track.Index)) return false;
            cameraRig.FlyTo(EventAnchor(pin), FitRegion().Size, MountainFlySeconds);
            return true;
        }
        Vector3 seen = WorldToScreen(EventAnchor(pin));
        // Depth is negative behind the camera and beyond the horizon, so it is tested before the
        // position, which is compared as a share of the screen. A pin in view counts as success
        // without a flight.
        if (seen.Z > 0f && InView.Contains(seen.XY / cameraRig.Camera.PixelRect.Size)) return true;
        LeaveLocation();
        cameraRig.FlyTo(EventAnchor(pin), cameraRig.Size, StageFlySeconds);
        return true;
    }

    public bool SnapToEvent(int pin)
    {
        if (!CanMove || !PinOnShownTrack(pin)) return false;
        LeaveLocation();
        cameraRig.Snap(SelectionFocus(EventAnchor(pin), cameraRig.Size), cameraRig.Size);
        return true;
    }

    public bool EaseToEvent(int pin, float seconds)
    {
        // A pin off the focused mountain is left to FrameEvent, which makes its own checks and
        // uses its own flight times instead of seconds.
        if (!CanMove || pin < 0 || StageOf(pin)?.Track != focused) return FrameEvent(pin);
        LeaveLocation();
        cameraRig.FlyTo(SelectionFocus(EventAnchor(pin), cameraRig.Size), cameraRig.Size, seconds);
        return true;
    }

    void FlyTo((Vector3 Focus, float Size) view, float seconds) => cameraRig.FlyTo(view.Focus, view.Size, seconds);

    void LeaveLocation()
    {
        // Without a place this must do nothing, or it would end the framing of a chosen event.
        if (FocusedLocationId == null) return;
        FocusedLocationId = null;
        cameraRig.FrameSelection(false);
    }

    void DropSelection()
    {
        (selected, open, FocusedLocationId) = (null, new(), null);
        cameraRig.FrameSelection(false);
    }

    void SnapToRegion()
    {
        var (focus, size) = FitRegion();
        cameraRig.SnapFree(focus, size);
        Focus(focused);
        selectedAspect = cameraRig.Aspect;
    }

    /// <summary>The window has another shape.</summary>
    void FrameAgain()
    {
        // A free camera goes back to the whole region, a framed one keeps its place or its event.
        if (!cameraRig.IsSelectionFramed) SnapToRegion();
        else if (TryLocation(FocusedLocationId, out var place))
            cameraRig.PanKeepingZoom(SelectionFocus(place.anchor, cameraRig.Size), StageFlySeconds);
        else FocusEvent(focusedPin);
        selectedAspect = cameraRig.Aspect;
    }

    /// <summary>The focus at which, at this size, the point lies in the middle of the band.</summary>
    Vector3 SelectionFocus(Vector3 centre, float size, float top = BandTop)
    {
        Vector2 middle = cameraRig.Camera.PixelRect.Size * new Vector2(0.5f, (BandBottom + top) / 2f);
        if (!cameraRig.TryGround(middle, out Vector3 ground)) return cameraRig.Focus;
        // The distance from the band's middle to the focus shrinks with the zoom: 40 at size 500
        // becomes 20 at size 250. If the ray misses the ground, the focus stays where it is.
        return centre + (cameraRig.Focus - ground).Flat * size / MathF.Max(cameraRig.Size, 1f);
    }

    (Vector3 Centre, float Size) FitRoute()
    {
        var box = new ViewBox(cameraRig.View);
        foreach (StageWindow stretch in open.Stretches) box.Add(stretch.Samples);
        box.Widen(EventAnchor(focusedPin));
        // A half height of 100 in a band from 0.36 to 0.69 needs about 358. A half width of 200 at
        // an aspect of 0.5 needs 560, and the larger of the two wins.
        float upright = box.HalfSize.Y / MathF.Max(FrameTop - BandBottom, PinGap) * RouteFitMargin;
        return (box.Centre, MathF.Max(upright, box.HalfSize.X / MathF.Max(cameraRig.Aspect, 0.1f) * RouteFitSideMargin));
    }
}

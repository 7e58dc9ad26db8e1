using Vantor.CityMap;

namespace Vantor.UI.CityMap;

// Every pin stands over its place, or on the edge of the free screen with its pointer towards it.
public sealed partial class VuviriCityMapScreenView
{
    const float SidePinScale = 0.8f, NextPinScale = 1.1f, ZoomedOutPinScale = 0.72f, PinSpacingReach = 1.2f;
    const float PinLift = 21f, PointerTip = 121f, EdgeBottom = 110f, EdgeTop = 480f, PinPopApart = 0.15f;

    [Authored] UiRect labelRoot;
    [Authored] Node pinRoot;
    [Authored] float pinPopSeconds = 0.45f, pinDrop = 90f;
    [Authored] float portraitRise = 100f;    // by which the card's portrait can stand above it

    PinPlace[] places = [];
    PinPlace garagePlace;
    PinSpacing spacing;
    (int Camera, Rect SafeArea, Rect Layer, float Selection) laidOut;
    (float Min, float Max, bool EventOpen) pinSizing;
    Rect pinEdgeRect;
    float edgeScale, edgePad;
    int revealPinOrder;
    bool pinsSettling;

    float PinZoomScale =>
        Maths.Lerp(
            1f, ZoomedOutPinScale, Maths.InverseLerp(presenter.CameraRig.MinSize, presenter.CameraRig.MaxSize, presenter.CameraRig.Size));

    void LayOut(float dt)
    {
        var now = (presenter.CameraRig.Version, Screen.SafeArea, labelRoot.ScreenRect, selectionProgress);
        if (now == laidOut && !presenter.IsRevealing && !garageRevealing && beat == null && !pinsSettling) return;
        laidOut = now;
        var safe = Rect.FromMinMax(labelRoot.ScreenToLocal(Screen.SafeArea.Min), labelRoot.ScreenToLocal(Screen.SafeArea.Max));
        float floor = Maths.Lerp(safe.YMin + MathF.Max(EdgeBottom, rowsTop), LayoutEventBanner(safe) + portraitRise, CardBlend);
        LayoutLabels(safe, floor);
        LayoutGarage(safe, floor);
        spacing.SpacePins(pinEdgeRect);

        // A road that opens lets the camera go further out, and all pins grow by that; so do they as the garage's card follows an event's.
        var sizing = (presenter.CameraRig.MinSize, presenter.CameraRig.MaxSize, openPin >= 0);
        bool rescaled = dt > 0f && pinSizing != sizing;
        pinSizing = sizing;
        pinsSettling = garagePlace.Settle(dt, rescaled);
        foreach (PinPlace place in places) pinsSettling |= place?.Settle(dt, rescaled) ?? false;

        // Whatever pushes the garage's pin aside covers its letters, and its own pointer lies across them.
        presenter.GarageSignSize = GarageUnlocked ? Maths.InverseLerp(SignCoveredAt, SignClearAt, garagePlace.Offset.Length()) : 0f;
        spacing.SortPinDrawOrder(SelectedPin >= 0 ? places[SelectedPin] : null);
        pinsSettling |= LayoutRouteMarkers(floor, dt);
    }

    /// <summary>Where a point of the map lies on the pins' layer, and whether it is on this side of the horizon.</summary>
    bool Project(Vector3 point, out Vector2 local)
    {
        Vector3 screen = presenter.WorldToScreen(point);
        local = labelRoot.ScreenToLocal(screen.XY);
        return screen.Z > 0f;
    }

    void LayoutLabels(Rect safe, float floor)
    {
        float canvasScale = MathF.Max(0.01f, labelRoot.ScreenRect.Width / labelRoot.Width);
        (edgeScale, revealPinOrder) = (MathF.Max(0.65f, 44f / (canvasScale * 136f)), 0);
        edgePad = 8f / canvasScale + edgeScale * 89f;
        pinEdgeRect = Rect.FromMinMax(safe.XMin + edgePad, floor + edgePad, safe.XMax - edgePad, safe.YMax - EdgeTop - edgePad);
        bool hasRoom = pinEdgeRect is { Width: > 0f, Height: > 0f };
        for (int pin = 0; pin < places.Length; pin++) places[pin]?.Shown = hasRoom && onMap[pin] && Place(pin, places[pin]);
    }

    bool Place(int pin, PinPlace place)
    {
        if (!Project(presenter.EventAnchor(pin), out place.Anchor)) return false;
        float halfHeight = place.Rect.Height / 2f, zoom = PinZoomScale;
        place.OnEdge = !pinEdgeRect.Contains(place.Anchor + Vector2.Up * (PinLift + halfHeight));

        bool open = place.Chosen = pin == openPin, side = pin >= MapPins.FirstSidePin;
        place.Alpha = openPin < 0 || open ? 1f : 1f - CardBlend * (presenter.PinCoversGate(pin) ? 1f : 0.5f);

        // Those on the edge would all rush across the picture on the way to another mountain.
        if (place.Alpha <= 0f || (place.OnEdge && (presenter.IsCrossing || !presenter.PinOnFocusedTrack(pin)))) return false;

        float scale = (place.OnEdge ? edgeScale : zoom) * (side ? SidePinScale : pin == nextPin ? NextPinScale : 1f);
        if (openPin >= 0) scale *= open ? 1f + CardBlend * 0.2f : 1f - CardBlend * 0.1f;
        if (pin == beat?.Pin) scale *= beat.PinScale;
        Vector2 foot = place.OnEdge
            ? OnEdge(place.Anchor, scale) - Vector2.Up * edgeScale * halfHeight
            : place.Anchor + Vector2.Up * PinLift * zoom;
        float popped = presenter.PinInReveal(pin)
            ? Maths.Clamp01((presenter.RevealSeconds - presenter.PinsStart - PinPopApart * revealPinOrder++) / pinPopSeconds)
            : 1f;
        place.Scale = scale * Easing.OutBack(popped);
        (place.Position, place.Rest) = (foot + Vector2.Up * (1f - popped) * pinDrop, foot + Vector2.Up * scale * halfHeight);
        place.Radius = place.OnEdge ? (MathF.Max(130f, edgeScale * 180f) - PinSpacing.PinGap) / 2f : scale * halfHeight * PinSpacingReach;
        place.Rank = SpaceRank(pin);
        return popped > 0f;
    }

    int SpaceRank(int pin) => pin == SelectedPin ? 0 : pin == nextPin ? 1 : pin < MapPins.FirstSidePin ? 2 : 3;

    // A larger pin stands further in, so that the tip of its pointer is seen too.
    Vector2 OnEdge(Vector2 anchor, float scale)
    {
        Rect room = pinEdgeRect.Grown(-MathF.Max(0f, scale * PointerTip - edgePad));
        Vector2 offset = anchor - room.Center, beyond = Vector2.Abs(offset) / (room.Size / 2f);
        return room.Center + offset / MathF.Max(1f, MathF.Max(beyond.X, beyond.Y));
    }

    void LayoutGarage(Rect safe, float floor)
    {
        PinPlace place = garagePlace;
        place.Shown = presenter.TryLocation(VuviriCityMapPresenter.GarageLocationId, out var garage)
            && Project(garage.anchor, out place.Anchor)
            && place.Anchor.Y > floor - PinLift && safe.Grown(place.Rect.Width).Contains(place.Anchor);
        float zoom = PinZoomScale, lift = zoom * place.Rect.Height / 2f;
        place.Scale = zoom;
        place.Position = place.Anchor + Vector2.Up * PinLift * zoom;
        (place.Rest, place.Radius, place.Rank) = (place.Position + Vector2.Up * lift, lift * PinSpacingReach, 4);
        garagePin.SetLocked(!GarageUnlocked);
    }
}

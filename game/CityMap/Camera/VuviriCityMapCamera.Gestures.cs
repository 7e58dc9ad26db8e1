/*
 * Turns drags and zooms into a target focus and size, each with its smoothing time. The first Pan
 * that finds ground under both points starts a drag through HoldStill. Release ends it and settles
 * the target within the strict limit, without give.
 */
namespace Vantor.CityMap;

// Where the player's fingers send it.
public sealed partial class VuviriCityMapCamera
{
    const float PanSmoothSeconds = 0.14f, ZoomSmoothSeconds = 0.16f;

    Vector3 dragFocus;
    Vector2 zoomAnchor;
    bool dragging, zoomAnchored;

    void HoldStill()
    {
        Stop();
        (dragFocus, zoomAnchored, dragging) = (focus, false, true);
    }

    /// <summary>Takes the camera out of any flight. A mere tap does not.</summary>
    public void Pan(Vector2 previous, Vector2 current)
    {
        if (!TryGround(previous, out Vector3 from) || !TryGround(current, out Vector3 to)) return;
        if (!dragging) HoldStill();
        // Summed unclamped, so that the resistance follows from the finger's whole pull and not
        // from an already limited target.
        dragFocus += (from - to).Flat;
        (targetFocus, focusSmooth) = (ClampFocus(dragFocus, elastic: true), PanSmoothSeconds);
    }

    public void Zoom(float sizeFactor, Vector2 anchor)
    {
        // Only a zoom's first step outside a drag calls Stop; later steps multiply the target
        // already set.
        if (!zoomAnchored && !dragging) Stop();
        (zoomAnchor, zoomAnchored) = (anchor, true);
        (targetSize, sizeSmooth) = (Maths.Clamp(targetSize * sizeFactor, minSize, maxSize), ZoomSmoothSeconds);
    }

    public void Release()
    {
        if (dragging) (dragging, targetFocus, focusSmooth) = (false, ClampFocus(targetFocus, elastic: false), SettleSeconds);
    }

    /// <summary>Also tells how far past the limit the finger had pulled.</summary>
    public bool ReleaseWithOverflow(out Vector3 overflow)
    {
        overflow = Vector3.Zero;
        if (!dragging) return false;
        overflow = (dragFocus - ClampFocus(dragFocus, elastic: false)).Flat;
        Release();
        return true;
    }

    Vector3? GroundUnderZoom()
    {
        if (!zoomAnchored) return null;
        Apply();
        return TryGround(zoomAnchor, out Vector3 point) ? point : null;
    }

    void Shift(Vector3 wanted)
    {
        // Keeps just the part of the move that the limit allows, and moves the drag by it too, so
        // that the next Pan goes on from there.
        Vector3 shift = ClampFocus(focus + wanted, dragging) - focus;
        focus += shift;
        dragFocus += shift;
        targetFocus = ClampFocus(targetFocus + shift, dragging);
    }
}

/*
 * Moves the camera at once or sets where it is to ease to. The snaps write the current focus and
 * size, bring the targets level with them through Stop, and place the camera with Apply in the
 * same call. The flights and pans go through EaseTo, which changes only targets and smoothing
 * times, so they show once Tick runs.
 */
namespace Vantor.CityMap;

// Where the game sends the camera.
public sealed partial class VuviriCityMapCamera
{
    const float SettleSeconds = 0.22f;

    public void Snap(Vector3 newFocus, float newSize) => SnapFree(Limited(newFocus), Maths.Clamp(newSize, minSize, maxSize));

    public void SnapFree(Vector3 newFocus, float newSize)
    {
        zoomAnchored = dragging = false;
        (focus, size) = (newFocus, MathF.Max(SmallestSize, newSize));
        Stop();
        Apply();
    }

    public void FlyTo(Vector3 newFocus, float newSize, float seconds) =>
        EaseTo(Limited(newFocus), Maths.Clamp(newSize, minSize, maxSize), seconds);

    /// <summary>Never closer than halfway between the limits of the zoom.</summary>
    public void FlyToPlace(Vector3 newFocus, float newSize, float seconds)
    {
        // Framing comes first: it makes Limited pass the focus on unclamped, and sets the maxSize
        // that FlyTo clamps against.
        FrameSelection(true);
        FlyTo(newFocus, MathF.Max(newSize, (browseMinSize + browseMaxSize) / 2f), seconds);
    }

    public void PanAndZoom(Vector3 newFocus, float newSize, float seconds)
    {
        selectionFraming = true;
        float smallest = browseMinSize > 0f ? browseMinSize : minSize, largest = browseMaxSize > 0f ? browseMaxSize : maxSize;
        EaseTo(newFocus, Maths.Clamp(newSize, smallest, largest), seconds);
    }

    public void PanKeepingZoom(Vector3 newFocus, float seconds)
    {
        selectionFraming = true;
        // Aims at the current size, not at targetSize, so a zoom still under way is given up.
        EaseTo(newFocus, size, seconds);
    }

    public void SettleInBounds()
    {
        // Has to run before the clamp below, which needs the browse limits that this puts back.
        FrameSelection(false);
        dragFocus = targetFocus;
        (targetFocus, targetSize) = (ClampFocus(targetFocus, elastic: false), Maths.Clamp(targetSize, minSize, maxSize));
        focusSmooth = sizeSmooth = SettleSeconds;
    }

    Vector3 Limited(Vector3 wanted) => selectionFraming ? wanted : ClampFocus(wanted, elastic: false);

    void EaseTo(Vector3 newFocus, float newSize, float seconds)
    {
        zoomAnchored = dragging = false;
        (targetFocus, targetSize) = (newFocus, newSize);
        // A flight of 1 second smooths over 0.33. The velocities are kept, so a new flight carries
        // on from the present motion.
        focusSmooth = sizeSmooth = MathF.Max(0.02f, 0.33f * seconds);
    }

    void Stop()
    {
        targetFocus = focus;
        targetSize = size;
        focusVelocity = Vector3.Zero;
        sizeVelocity = 0f;
    }
}

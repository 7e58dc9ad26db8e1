/*
 * Holds the camera's state twice, as the current focus and size and as the targets they ease
 * towards. Tick damps the one towards the other, slides the selection offset, and calls Apply when
 * something has changed; Apply alone turns the state into a pose and raises Version. The focus is
 * relative to Origin, so world positions need Origin added. Framing a selection loosens the limits
 * of the zoom, and the browse limits keep the values to return to.
 */
namespace Vantor.CityMap;

/// <summary>Places the map's camera from a point of focus and a size: half the height of the view at that point, in map metres.</summary>
public sealed partial class VuviriCityMapCamera : Component
{
    const float SelectionHeight = 0.45f, SelectionShare = 0.4f, OffsetSpeed = 0.48f, LongestStep = 0.05f, SmallestSize = 10f;

    [Authored] Camera mapCamera;
    [Authored(Optional = true)] Node origin;
    [Authored] float yaw = 65f, pitch = 45f, fieldOfView = 50f;
    [Authored] float minSize = 1300f, maxSize = 1500f, panMargin = 250f;
    [Authored] float topInset, bottomInset;    // shares of the screen's height that the screen covers

    FocusLimit limit = new(Vector2.Zero, Vector2.UnitX, new Vector2(1000f));
    Vector3 focus, targetFocus, focusVelocity;
    float size = 800f, targetSize = 800f, sizeVelocity, focusSmooth = 0.18f, sizeSmooth = 0.18f;
    /// <summary>
    /// The browse limits stay 0 until SetRegionLimit or FrameSelection first stores them, and 0 is
    /// read as not yet known.
    /// </summary>
    float selectionOffset, targetSelectionOffset, browseMinSize, browseMaxSize;
    bool dirty = true, selectionFraming;

    public Camera Camera => mapCamera;
    public Quaternion View => Turn.Euler(pitch, yaw, 0f);
    public float Size => size;
    public Vector3 Focus => focus;
    public Vector3 TargetFocus => targetFocus;

    /// <summary>The way that the focus has still to go, in sizes of the view.</summary>
    public float Flight => Vector3.Distance(focus, targetFocus) / size;

    public float MinSize => minSize;
    public float MaxSize => maxSize;
    public bool IsSelectionFramed => selectionFraming;
    /// <summary>
    /// The focus counts as arrived within 0.1 m, as the distance is compared squared, and the size
    /// within 0.01.
    /// </summary>
    public bool IsEasing => Vector3.DistanceSquared(focus, targetFocus) > 0.01f || MathF.Abs(size - targetSize) > 0.01f;
    public float Aspect => mapCamera is { PixelRect.Height: > 0f } ? mapCamera.Aspect : (float)Screen.Width / Math.Max(1, Screen.Height);

    /// <summary>Counts the camera's placements, for whatever is pinned to the map.</summary>
    public int Version { get; private set; }

    Vector3 Origin => origin?.Position ?? Vector3.Zero;
    /// <summary>
    /// The middle of the uncovered band, as a share of the height from the bottom: insets of 0.2 at
    /// the top and 0.1 at the bottom give 0.45.
    /// </summary>
    float BandMiddle => (bottomInset + 1f - topInset) / 2f;

    public (Vector3 Focus, float Size) Fit(IEnumerable<VuviriStageBake> stages, float margin)
    {
        var box = new ViewBox(View);
        foreach (VuviriStageBake stage in stages) box.Add(stage.polyline);
        if (box.Count == 0) return (Vector3.Zero, minSize);
        // The roads have to fit into this share of the height, so a half height of 400 with a
        // share of 0.8 needs a size of 500. The floor of 0.2 keeps large insets from blowing the
        // size up.
        float share = selectionFraming ? SelectionShare : MathF.Max(0.2f, 1f - topInset - bottomInset);
        return (box.Centre, MathF.Max(box.HalfSize.Y / share, box.HalfSize.X / Aspect) * margin);
    }

    /// <summary>Keeps the focus near these roads, and the zoom near the size that fits them.</summary>
    public void SetRegionLimit(IEnumerable<VuviriStageBake> stages, float fitSize, Vector3? extra)
    {
        Vector2[] roads = [.. stages.SelectMany(stage => stage.polyline).Select(point => point.XZ)];
        // Without roads the earlier limits stay in force.
        if (roads.Length == 0) return;
        limit = FocusLimit.Around(roads, extra?.XZ, View.Up.XZ, MathF.Max(1f, 0.2f * fitSize));
        minSize = MathF.Max(SmallestSize, 0.3f * fitSize);
        maxSize = MathF.Max(minSize, 1.25f * fitSize);
        // Once the camera has been placed, the limits widen to take in its current size, so that
        // new limits alone do not force a zoom.
        if (Version > 0) (minSize, maxSize) = (MathF.Min(minSize, size), MathF.Max(maxSize, size));
        (browseMinSize, browseMaxSize) = (minSize, maxSize);
    }

    public void SetFocusLimit(Vector3 centre, Vector3 halfExtent) =>
        limit = new FocusLimit(centre.XZ, Vector2.UnitX, new Vector2(halfExtent.XZ.Length() + panMargin));

    public Vector3 ClampFocus(Vector3 value, bool elastic) => limit.Clamp(value, elastic);

    public void FrameSelection(bool selected, float courseSize = 0f)
    {
        selectionFraming = selected;
        targetSelectionOffset = selected ? SelectionHeight - BandMiddle : 0f;
        // The limits are stored before maxSize is raised below, or leaving the selection would
        // bring back the raised one.
        if (browseMaxSize <= 0f) browseMaxSize = maxSize;
        if (browseMinSize <= 0f) browseMinSize = minSize;
        // Starts from browseMaxSize and not from maxSize, so repeated selections do not add up.
        if (selected) maxSize = MathF.Max(courseSize, browseMaxSize);
        else (minSize, maxSize) = (browseMinSize, browseMaxSize);
    }

    /// <summary>The point under a pixel, at the height of the focus.</summary>
    public bool TryGround(Vector2 screen, out Vector3 point)
    {
        point = Vector3.Zero;
        Ray ray = mapCamera.ScreenToRay(screen);
        if (Maths.Approximately(ray.Direction.Y, 0f)) return false;
        // Where the ray meets the level plane through the focus: from 1000 m above it, with a
        // downward slope of 0.5, that is 2000 m along. Zero or less means the plane lies behind
        // the ray.
        float distance = (Origin.Y + focus.Y - ray.Origin.Y) / ray.Direction.Y;
        if (distance <= 0f) return false;
        point = ray.PointAt(distance) - Origin;
        return true;
    }

    public void Apply()
    {
        dirty = false;
        Quaternion view = View;
        // A size of 1000 at 50 degrees puts the camera about 2145 m back. The lift shifts it along
        // its own up axis so that the focus appears at selectionOffset + BandMiddle of the height;
        // a sum of 0.45 gives a lift of -100.
        float distance = size / MathF.Tan(fieldOfView / 2f * Maths.Deg2Rad), lift = (selectionOffset + BandMiddle - 0.5f) * 2f * size;
        mapCamera.Node.SetPose(Origin + focus - view.Up * lift - view.Forward * distance, view);
        (mapCamera.orthographic, mapCamera.fieldOfView) = (false, fieldOfView);
        (mapCamera.near, mapCamera.far) = (MathF.Max(1f, 0.1f * distance), 3f * distance);
        Version++;
    }

    public void Tick(float unscaledDeltaTime)
    {
        // A long frame counts as 0.05 seconds at most, so a hitch does not make the camera leap.
        float dt = MathF.Min(unscaledDeltaTime, LongestStep);
        if (!Maths.Approximately(selectionOffset, targetSelectionOffset))
            (selectionOffset, dirty) = (Maths.MoveTowards(selectionOffset, targetSelectionOffset, OffsetSpeed * dt), true);
        if (dt > 0f && IsEasing)
        {
            focus = Smooth.Damp(focus, targetFocus, ref focusVelocity, focusSmooth, dt);
            // Taken after the focus has moved and before the size does, so the difference below
            // holds only the slip caused by the zoom. If either point is null the difference is
            // null too, and nothing shifts.
            Vector3? before = GroundUnderZoom();
            size = Smooth.Damp(size, targetSize, ref sizeVelocity, sizeSmooth, dt);
            if (before - GroundUnderZoom() is { } slipped) Shift(slipped.Flat);
            dirty = true;
        }
        if (dirty) Apply();
        if (!IsEasing) zoomAnchored = false;
    }
}

using Vantor.Places;
using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

// Along the shelves: the goods follow the player's finger, and the camera springs back from beyond the ends of the row.
public sealed partial class RetailStoreArea
{
    const float ShortestReturn = 0.001f;
    const int TapPauseFrames = 2;

    [Authored(Optional = true)] CameraPoint wheelBrowseCameraPoint;
    [Authored] float wheelMinimumZoomDistance = 2.5f, wheelMaximumZoomDistance = 4f, wheelZoomStep = 0.28f;

    /// <summary>The cards hide the foot of the picture, so the camera opens this much below the row's middle.</summary>
    [Authored] float browseOpeningDrop;
    [Authored] float wheelElasticDistance = 0.4f, wheelElasticReturnDuration = 0.22f;

    readonly ShelfBrowseRig browse = new();
    bool shelfCameraDragActive;
    Int2 fittedSize;
    int suppressShelfSelectionThroughFrame = -1;

    bool ShowsRims => ActiveDepartment == RetailDepartment.Wheels;
    bool CanBrowse => !HasFocusedItem && AreaCamera.IsAlive() && UsesAuthoredShelfCatalog(ActiveDepartment);

    /// <summary>A drag does not end in a tap.</summary>
    bool IgnoresTaps => shelfCameraDragActive || Time.FrameCount <= suppressShelfSelectionThroughFrame;

    public void BeginShelfCameraDrag()
    {
        if (!UsesAuthoredShelfCatalog(ActiveDepartment)) return;
        SetDragging(true);
        StopCameraMove();
    }

    public void PanShelfCamera(Vector2 pixels)
    {
        if (!CanBrowse) return;
        float metresAPixel = 2f * browse.Distance * MathF.Tan(AreaCamera.fieldOfView / 2f * Maths.Deg2Rad) / Math.Max(Screen.Height, 1);
        browse.PanBy(-pixels * metresAPixel, wheelElasticDistance);
        StartCameraMove(browse.Pose, immediate: true);
    }

    public void EndShelfCameraDrag()
    {
        if (!UsesAuthoredShelfCatalog(ActiveDepartment)) return;
        SetDragging(false);
        if (HasFocusedItem || Vector2.Distance(browse.Pan, browse.PanWithinLimits) < ShortestReturn) return;
        StopCameraMove();
        cameraMove = StartRoutine(ReturnPanToBounds());
    }

    /// <summary>Above 0 the camera comes nearer.</summary>
    public void ZoomShelfCamera(float steps)
    {
        if (!CanBrowse) return;
        browse.ZoomBy(wheelZoomStep * steps, wheelMinimumZoomDistance);
        if (!ShowsRims) browse.PanTo(browse.PanWithinLimits);
        StartCameraMove(browse.Pose, immediate: true);
    }

    // A window that takes another shape would cut the row's ends off.
    protected override void OnLateFrame()
    {
        if (Screen.Size == fittedSize || !CanBrowse) return;
        Vector2 pan = browse.Pan;
        AimBrowseCamera();
        browse.PanTo(pan);
        StartCameraMove(browse.Pose, immediate: true);
    }

    void SetDragging(bool dragging) =>
        (shelfCameraDragActive, suppressShelfSelectionThroughFrame) = (dragging, Time.FrameCount + TapPauseFrames);

    IEnumerator ReturnPanToBounds()
    {
        var (from, to) = (browse.Pan, browse.PanWithinLimits);
        yield return MenuMotion.Over(wheelElasticReturnDuration, t =>
        {
            browse.PanTo(Vector2.Lerp(from, to, Easing.OutCubic(t)));
            browse.Pose.ApplyTo(AreaCamera);
        });
        cameraMove = null;
    }

    void StandBeforeRow(bool immediate)
    {
        AimBrowseCamera();
        StartCameraMove(browse.Pose, immediate);
    }

    void AimBrowseCamera()
    {
        if (!AreaCamera.IsAlive()) return;
        fittedSize = Screen.Size;
        if (ShowsRims) ConfigureWheelBrowseCamera();
        else ConfigureStoreBrowseCamera(ShelvesFor(ActiveDepartment));
        browse.PanTo(browse.Pan - Vector2.Up * browseOpeningDrop);
    }

    // From the side on which the authored view, or else the camera, is.
    void ConfigureWheelBrowseCamera()
    {
        Node[] slots = [.. BrowsableWheelShelves.SelectMany(shelf => shelf.SpawnPositions)];
        if (slots.Length == 0) return;
        Bounds box = Bounds.Around(Array.ConvertAll(slots, slot => slot.Position));
        Vector3 eye = wheelBrowseCameraPoint?.Position ?? AreaCamera.Node.Position, side = slots[0].Right;
        side *= Maths.Sign(Vector3.Dot(side, eye - box.Center));
        browse.Aim(box, side, BrowseFieldOfView, MathF.Max(wheelMinimumZoomDistance, wheelMaximumZoomDistance),
            [.. BrowsableWheelShelves.Select(shelf => ShelfFittings.CentreOf(shelf.SpawnPositions))]);
    }

    // A picture narrower than the usual one shows as much of the row, and more above and below it.
    float BrowseFieldOfView
    {
        get
        {
            const float usualAspect = 0.5f;
            float slope = MathF.Tan((wheelBrowseCameraPoint?.FieldOfView ?? defaultFieldOfView) / 2f * Maths.Deg2Rad);
            return 2f * Maths.Rad2Deg * MathF.Atan(slope * MathF.Max(usualAspect / AreaCamera.Aspect, 1f));
        }
    }

    void ConfigureStoreBrowseCamera(StoreShelfController[] shelves)
    {
        Node[] slots = [.. shelves.SelectMany(shelf => shelf.SpawnPositions)];
        if (slots.Length == 0) return;
        Bounds box = Bounds.Around(Array.ConvertAll(slots, slot => slot.Position));
        Vector3[] centres = [.. shelves.Where(shelf => shelf.SlotCount > 0).Select(shelf => shelf.SlotCentre)];
        if (BrowseRowFor(ActiveDepartment) is not { } row)
        {
            AimFromTheHall(box, slots[0], centres);
            return;
        }
        Vector3 side = StoreShelfDisplayFace(shelves, slots[0]) * (row.ReverseBrowseSide ? -1f : 1f);
        browse.Aim(box, side, BrowseFieldOfView, wheelMaximumZoomDistance, centres);
    }

    // Goods stand beyond their shelf's own place, as seen by the shopper.
    static Vector3 StoreShelfDisplayFace(StoreShelfController[] shelves, Node anySlot)
    {
        Vector3 beyond = default;
        foreach (var shelf in shelves.Where(shelf => shelf.SlotCount > 0)) beyond += (shelf.SlotCentre - shelf.Node.Position).Flat.Normalized();
        return -beyond.NormalizedOr(anySlot.Forward.Flat.NormalizedOr(Vector3.Forward));
    }

    // Shelves that form no row are seen from the middle of the hall, from half as far again as it takes to see them all.
    void AimFromTheHall(Bounds box, Node anySlot, Vector3[] centres)
    {
        const float LeastHalfHeight = 0.75f, Above = 1.25f, Around = 1.2f, Nearest = 2.25f, LowestEye = 1.05f, Further = 1.5f;
        Vector3 inwards = ((storeRoot ?? Node).Position - box.Center).Flat.NormalizedOr(anySlot.Forward);
        float halfHeight = MathF.Max(Above * box.Extents.Y, LeastHalfHeight);
        float halfWidth = ShelfBrowseRig.ProjectedExtent(box, Vector3.Cross(Vector3.Up, inwards).Normalized());
        float slope = MathF.Tan(defaultFieldOfView / 2f * Maths.Deg2Rad);
        float distance = MathF.Max(Around * MathF.Max(halfHeight / slope, halfWidth / (slope * AreaCamera.Aspect)), Nearest);
        Vector3 eye = box.Center + inwards * distance, toEye = eye.WithY(MathF.Max(eye.Y, LowestEye)) - box.Center;
        browse.Aim(box, toEye.Normalized(), defaultFieldOfView, MathF.Max(wheelMaximumZoomDistance, Further * toEye.Length()), centres);
    }
}

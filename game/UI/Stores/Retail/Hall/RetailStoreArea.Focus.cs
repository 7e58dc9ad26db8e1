/*
 * Brings the camera close to one product, lets a drag swing it, and takes it back. PreviewItem
 * measures the product and sets focusPose and focusTarget; OrbitFocusedItem turns the camera about
 * that target, and EndFocusOrbit returns it to that pose. The index in focusedItemIndex decides
 * whether anything is focused, and cameraMove, which is set while the camera travels, holds off
 * the orbit and the price tags.
 */
using Vantor.Places;

namespace Vantor.UI.Stores;

// One product seen from close by. A drag turns the camera a little round it, and it springs back.
public sealed partial class RetailStoreArea
{
    const int NoItem = -1;
    /// <summary>
    /// RimMargin leaves 30 percent of room around a rim. LowestEye is the least height of the
    /// camera before other products.
    /// </summary>
    const float RimMargin = 1.3f, LowestEye = 0.9f;

    [Authored(Optional = true)] CameraPoint wheelFocusCameraPoint;
    [Authored] float fallbackFocusFieldOfView = 60f, wheelFocusDistance = 1.2f, productFocusDistance = 0.85f;
    [Authored] float focusOrbitSensitivity = 0.035f;    // degrees a pixel
    [Authored] float focusOrbitYawLimit = 10f, focusOrbitPitchLimit = 10f, focusOrbitReturnDuration = 0.24f;

    int focusedItemIndex = NoItem;
    CameraPose focusPose;
    Vector3 focusTarget;
    Vector2 focusOrbitAngles;
    bool focusOrbitReady, focusOrbitDragActive;

    public bool HasFocusedItem => focusedItemIndex >= 0;

    public bool IsItemFocused(int index) => index == focusedItemIndex;

    public void ExitProductFocus()
    {
        if (!HasFocusedItem) return;
        int left = focusedItemIndex;
        // Cleared before SelectItem, so that the product loses its place at the front of the
        // drawing order.
        focusedItemIndex = NoItem;
        ResetFocusInteraction();
        SelectItem(left);
        if (ShowsRims) StartCameraMove(browse.Pose, immediate: false, transitionDuration);
        else StartCameraMove(HasStoreShelves(ActiveDepartment) ? browse.Pose : DepartmentPose, immediate: false);
        StartRoutine(ShowPriceTagsFromAfar());
        ItemTapped.Raise(left);
    }

    public void BeginFocusOrbit()
    {
        if (!focusOrbitReady || !HasFocusedItem || !AreaCamera.IsAlive()) return;
        focusOrbitDragActive = shelfCameraDragActive = true;
    }

    public void OrbitFocusedItem(Vector2 pixels)
    {
        // A camera that is still on its way would be there at once.
        if (!focusOrbitDragActive || cameraMove != null || !AreaCamera.IsAlive()) return;
        // At 0.035 degrees a pixel, 100 pixels to the right add 3.5 degrees, and the limit of 10
        // is reached after about 286. The vertical axis is flipped.
        Vector2 limits = new(focusOrbitYawLimit, focusOrbitPitchLimit), turned = pixels * new Vector2(1f, -1f) * focusOrbitSensitivity;
        focusOrbitAngles = Vector2.Clamp(focusOrbitAngles + turned, -limits, limits);
        Quaternion turn = Turn.AboutUp(focusOrbitAngles.X) * Turn.About(focusPose.Rotation * Vector3.UnitX, focusOrbitAngles.Y);
        // Turned from focusPose and not from where the camera now is, so drags don't pile up
        // rounding errors and the distance to the target stays the same.
        Vector3 eye = focusTarget + turn * (focusPose.Position - focusTarget);
        CameraPose.LookingAt(focusTarget, eye, focusPose.FieldOfView).ApplyTo(AreaCamera);
    }

    public void EndFocusOrbit()
    {
        if (!focusOrbitDragActive) return;
        focusOrbitDragActive = false;
        SetDragging(false);
        // With the focus gone or a move under way, the camera already has somewhere to go and must
        // not be called back.
        if (!HasFocusedItem || cameraMove != null) return;
        StartCameraMove(focusPose, immediate: false, focusOrbitReturnDuration);
        focusOrbitAngles = default;
    }

    IEnumerator ShowPriceTagsFromAfar()
    {
        while (cameraMove != null) yield return null;
        // Asked after the wait, since another product may have been focused while the camera
        // travelled.
        if (!HasFocusedItem) SetWheelPriceTagsVisible(true);
    }

    void ResetFocusInteraction()
    {
        focusOrbitReady = false;
        focusOrbitDragActive = false;
        shelfCameraDragActive = false;
        focusOrbitAngles = default;
    }

    void PreviewItem(int index, bool forceBlackout)
    {
        if (UsesUiCatalog(ActiveDepartment)) return;
        SelectItem(index);
        // An item that is not on the shown page has no entry here, so it is selected but the
        // camera stays. FocusItem turns the page beforehand for that reason.
        if (!worldProducts.TryGetValue(selectedItemIndex, out DisplayedProduct product) || !product.Root.IsAlive()) return;
        if (!AreaCamera.IsAlive()) return;
        // Measured after SelectItem has set the scale, so the box fits the product as it is seen.
        Bounds box = ProductModels.ProductBounds(product.Root);
        focusTarget = box.Center;
        // Moves the browsing position along the row too, so that leaving the focus steps straight
        // back from this product.
        if (UsesAuthoredShelfCatalog(ActiveDepartment)) browse.CentreOn(box.Center);
        focusPose = ShowsRims ? BeforeRim(box) : BeforeProduct(box);
        (focusOrbitReady, focusOrbitAngles) = (true, default);
        StartCameraMove(focusPose, immediate: false, ShowsRims && !forceBlackout ? transitionDuration : UsualWay, forceBlackout);
    }

    // Straight on, and far enough off to have all of it in sight.
    CameraPose BeforeRim(Bounds box)
    {
        float fieldOfView = wheelFocusCameraPoint?.FieldOfView ?? fallbackFocusFieldOfView;
        float slope = MathF.Tan(fieldOfView / 2f * Maths.Deg2Rad);
        // Half the rim's size over the slope is the distance at which it just fills the view. At
        // 60 degrees the slope is 0.577: a half height of 0.3 needs 0.52, or 0.68 with the margin,
        // so wheelFocusDistance of 1.2 wins; 0.6 needs 1.35 and pushes the camera back.
        float forHeight = box.Extents.Y / slope, forWidth = ShelfBrowseRig.ProjectedExtent(box, browse.Right) / (slope * AreaCamera.Aspect);
        float distance = MathF.Max(wheelFocusDistance, RimMargin * MathF.Max(forHeight, forWidth));
        return browse.Pose with { Position = box.Center - browse.Forward * distance, FieldOfView = fieldOfView };
    }

    CameraPose BeforeProduct(Bounds box)
    {
        Vector3 from = HasStoreShelves(ActiveDepartment) ? browse.BrowsePosition : activeBinding.cameraSocket.Position;
        // Approaches along the line from the browsing place, then lifts the eye to LowestEye if
        // needed, so that goods near the floor are seen from above.
        Vector3 eye = box.Center + (from - box.Center).Normalized() * productFocusDistance;
        return CameraPose.LookingAt(box.Center, eye.WithY(MathF.Max(eye.Y, LowestEye)), fallbackFocusFieldOfView);
    }
}

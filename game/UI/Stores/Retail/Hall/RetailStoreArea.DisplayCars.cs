/*
 * Keeps a car on the plinth and brings the camera to it: the used market's first listing, or the
 * player's car with a rim or hanger on trial. Both stand on dailyCarDisplaySocket, so
 * BeginPartPreview clears the daily car before it shows its own, and ReleasePartPreviewCar clears
 * that one before the daily car returns. EndPartPreview releases at once, or through the routine
 * in partPreviewRelease when the camera must first travel back to a focused product.
 */
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Places;
using Vantor.Vehicle;

namespace Vantor.UI.Stores;

// On the plinth stands the first car of today's used market, or one of the player's own while a part is tried on it.
public sealed partial class RetailStoreArea
{
    const int BeforeTheHall = -1;

    [Authored(Optional = true)] Node dailyCarDisplaySocket;
    [Authored(Optional = true)] CameraPoint dailyCarCameraPoint;
    [Authored(Optional = true)] CameraPositionSet? partPreviewCameraPositions;
    [Authored] Vector3 partPreviewLocalEuler = new(0f, 80.66f, 0f);

    CarController_V2? dailyCarDisplay, partPreviewCar;
    UsedCarListing? dailyCarListing;
    RetailStoreItem? partPreviewItem;
    OwnedCarData? partPreviewOwnedCar;
    Routine? partPreviewRelease;

    public string DailyCarName => ContentRegistry.GetCarById(dailyCarListing?.carId)?.DisplayName ?? "DAILY CAR";
    public int DailyCarPrice => StoryMarket.UsedPrice(dailyCarListing);    // Silver
    public string DailyCarCondition => dailyCarListing == null ? "TODAY'S FIND" : StoryMarket.ConditionName(dailyCarListing.condition);
    public bool IsPartPreviewActive => partPreviewCar.IsAlive();

    /// <summary>
    /// Looked up among the hall's children at first use and then kept. While none is found, the
    /// next read searches again.
    /// </summary>
    CameraPositionSet? PreviewPositions => partPreviewCameraPositions ??= Node.FindInChildren<CameraPositionSet>();

    public void ShowDailyCar(bool immediate)
    {
        // Ending a preview already puts the daily car back, so the spawn below steps in just when
        // none is standing.
        EndPartPreview(restoreFocusedItem: false);
        focusedItemIndex = NoItem;
        ResetFocusInteraction();
        ClearProducts();
        if (!dailyCarDisplay.IsAlive()) SpawnDailyCarDisplay();
        MoveToPoint(dailyCarCameraPoint, immediate);
    }

    /// <summary>Puts the player's car on the plinth with a rim or a hanger that is for sale. False leaves everything as it was.</summary>
    public bool BeginPartPreview(RetailStoreItem item, OwnedCarData? ownedCar, HangerMountPosition mount)
    {
        if (item == null || dailyCarDisplaySocket == null) return false;
        // The request is built before anything is cleared, which is what lets a refusal leave the
        // plinth untouched.
        if (WithPart(CarPreviewRequest.ForOwnedCar(ownedCar), item, mount) is not { IsValid: true } request) return false;
        // This also empties partPreviewItem and partPreviewOwnedCar. SetPreviewHangerMount passes
        // those very fields in, but the parameters hold their values, and they are stored again
        // below.
        ClearPartPreviewCar();
        ClearDailyCarDisplay();
        (partPreviewItem, partPreviewOwnedCar) = (item, ownedCar);

        partPreviewCar = DisplayCarDresser.Show(request, dailyCarDisplaySocket, dailyCarDisplaySocket.Position.Y, $"PREVIEW_{item.Id}_");
        StageCloseUp(partPreviewCar.Node);
        Node car = partPreviewCar.Node;
        // The turn comes before the anchors are resolved, because Resolve is given the car's
        // position, rotation and scale as they are at that moment.
        car.LocalRotation = Turn.Euler(partPreviewLocalEuler);
        PreviewCarStaging.SyncFrozenBodies(partPreviewCar);
        PreviewPositions?.CarAnchors?.Resolve(partPreviewCar, car.Position, car.Rotation, car.Scale);
        MoveToPoint(ShotOf(item.Department, mount) ?? dailyCarCameraPoint, immediate: false);
        return true;
    }

    /// <summary>
    /// Dresses the car anew from the owned one, so a hanger tried at the front is gone from there
    /// once the rear is chosen. Without a hanger on trial nothing happens.
    /// </summary>
    public void SetPreviewHangerMount(HangerMountPosition mount)
    {
        if (partPreviewItem?.Department == RetailDepartment.Hangers) BeginPartPreview(partPreviewItem, partPreviewOwnedCar, mount);
    }

    /// <summary>The car stays until the camera has left it for the product that was focused.</summary>
    public void EndPartPreview(bool restoreFocusedItem)
    {
        // A release that is still waiting is stopped first. A second call without restoring
        // therefore frees the plinth at once instead of waiting for the camera.
        StopRoutine(partPreviewRelease);
        if (!IsPartPreviewActive) return;
        if (restoreFocusedItem && HasFocusedItem)
        {
            // The move must be started before the routine, which takes an empty cameraMove to mean
            // that the camera has arrived. If the product can't be shown and no move is under way,
            // the car goes without delay.
            PreviewItem(focusedItemIndex, forceBlackout: true);
            partPreviewRelease = StartRoutine(ReleasePartPreviewAfterCameraMove());
        }
        else ReleasePartPreviewCar();
    }

    // The car fills most of the view: it is drawn before the hall, which then is shaded only beside it. Flares would lie over the part
    // as a faint haze.
    static void StageCloseUp(Node car)
    {
        car.FindAllInChildren<MeshRenderer>().ForEach(renderer => renderer.SortingOrder = BeforeTheHall);
        car.FindAllInChildren<VehicleLightFlareEmitter>().ForEach(flares => flares.Enabled = false);
    }

    /// <summary>None for a part that a car cannot show.</summary>
    static CarPreviewRequest? WithPart(CarPreviewRequest car, RetailStoreItem item, HangerMountPosition mount)
    {
        if (!car.IsValid) return null;
        switch (item.Department)
        {
            // A wheel without a template fails this guard and falls through to the default, so
            // BeginPartPreview refuses it.
            case RetailDepartment.Wheels when ContentRegistry.GetWheelById(item.Id) is { HasTemplate: true } wheel:
                var (finish, color, lip) = RimInventory.NewSetLook(wheel);
                return car.Wearing(wheel, car.Customization.WithRim(finish, color, lip));
            case RetailDepartment.Hangers when ContentRegistry.GetHangerById(item.Id) is { Template: not null } hanger:
                CarHangerCustomization hangers = car.Customization.Hangers;
                // Ring and strap keep the colours of the slot's present hanger, so the trial shows
                // the new hanger in the player's own colours.
                HangerSlotCustomization old = hangers.For(mount), slot = new(hanger, old.RingColor, old.StrapColor, Vector3.Zero);
                // Just the chosen slot is replaced; the hanger at the other end stays as the car
                // has it.
                hangers = mount == HangerMountPosition.Front ? hangers with { Front = slot } : hangers with { Rear = slot };
                return car.Wearing(car.Wheel, car.Customization with { Hangers = hangers });
            default:
                return null;
        }
    }

    /// <summary>
    /// Null when there is no position set or the wanted point is missing; the caller then uses the
    /// daily car's camera point. Rims try three points in turn, hangers have one for each end.
    /// </summary>
    CameraPoint? ShotOf(RetailDepartment department, HangerMountPosition mount)
    {
        if (PreviewPositions is not { } shots) return null;
        if (department == RetailDepartment.Wheels) return shots.rimsPoint ?? shots.wheelFocusPoint ?? shots.defaultPoint;
        return mount == HangerMountPosition.Rear ? shots.rearPoint : shots.frontPoint;
    }

    void SpawnDailyCarDisplay()
    {
        ClearDailyCarDisplay();
        if (dailyCarDisplaySocket == null) return;
        dailyCarListing = StoryMarket.UsedListings.FirstOrDefault();
        // The listing is kept even when its photo request is not valid, so the screen can still
        // describe a car that does not stand on the plinth.
        if (StoryMarket.UsedPhotoRequest(dailyCarListing) is { IsValid: true } request)
            dailyCarDisplay = DisplayCarDresser.Show(request, dailyCarDisplaySocket, dailyCarDisplaySocket.Position.Y, "DISPLAY_DailyCar_");
    }

    /// <summary>
    /// Drops the listing with the car, so DailyCarCondition reads TODAY'S FIND while a part is on
    /// trial.
    /// </summary>
    void ClearDailyCarDisplay()
    {
        dailyCarDisplay.OrNull()?.Node.Retire();
        (dailyCarDisplay, dailyCarListing) = (null, null);
    }

    void ClearPartPreviewCar()
    {
        StopRoutine(partPreviewRelease);
        partPreviewCar.OrNull()?.Node.Retire();
        (partPreviewCar, partPreviewItem, partPreviewOwnedCar) = (null, null, null);
    }

    void ReleasePartPreviewCar()
    {
        ClearPartPreviewCar();
        SpawnDailyCarDisplay();
    }

    IEnumerator ReleasePartPreviewAfterCameraMove()
    {
        while (cameraMove != null) yield return null;
        // Forgotten before the release, which stops whatever routine this field holds and would
        // otherwise stop the one that is running.
        partPreviewRelease = null;
        ReleasePartPreviewCar();
    }
}

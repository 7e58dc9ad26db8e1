/*
 * Moves a hanger's hook over the car by a handle drawn on screen. Each Tick reads the handle: a
 * move casts a ray at the car, PlaceAt asks CarHangerMounts whether the hook may go there, and
 * Store saves an accepted offset. Refresh loads the saved offset and finds the preview car's
 * mounts, so it has to run on entering and whenever the mount changes.
 */
using Vantor.Car.Look;
using Refusal = Vantor.Car.Look.CarHangerMounts.Refusal;

namespace Vantor.UI.Garage;

/// <summary>Slides a hanger's hook along its bumper, and says why it cannot go where the finger is.</summary>
public sealed class GarageHangerPlacementPanel : GaragePanel
{
    /// <summary>Metres round the finger's ray.</summary>
    public const float PickRadius = 0.02f;

    [Authored] UiRect moveGizmo;
    [Authored] Button resetButton, doneButton, unmountButton, colorButton;
    [Authored] Text hintLabel;

    CarHandleDrag handle;
    /// <summary>
    /// Null unless the preview car has complete mounts; without them the handle hides and PlaceAt
    /// does nothing.
    /// </summary>
    CarHangerMounts? zoneMounts;
    HangerMountPosition mount;
    Vector3 offset;

    public void ConfigureMount(HangerMountPosition position)
    {
        mount = position;
        if (Active) Refresh();
    }

    public override UiRect Grip => moveGizmo;

    public override void Tick(float deltaTime)
    {
        switch (handle.UpdatePointer(Garage, Stage.AreaCamera, out Ray ray))
        {
            case CarHandleEvent.Released: ShowHint(Refusal.None); break;
            case CarHandleEvent.Move: DragTo(ray); break;
        }
        // Follows the last accepted offset and not the finger, so on a refusal the handle stays
        // where the hook really hangs.
        if (zoneMounts.IsAlive() && zoneMounts.TryGetWorldPoint(mount, offset, out Vector3 hook))
            handle.Track(Stage.AreaCamera, hook, deltaTime);
        else handle.Hide();
    }

    /// <summary>Hangs it at a point of the car's surface, if it may go there.</summary>
    public void PlaceAt(Vector3 point, Vector3 normal, bool onPaint)
    {
        if (!zoneMounts.IsAlive()) return;
        // A refused point leaves the offset alone and only changes the hint.
        if (zoneMounts.TryPlace(mount, point, normal, onPaint, out Vector3 placed, out Refusal refusal)) Store(placed);
        ShowHint(refusal);
    }

    protected override void OnBind()
    {
        handle = new CarHandleDrag(moveGizmo);
        Wire(resetButton, ResetToHook);
        Wire(doneButton, Garage.CloseHangerPlacement);
        Wire(unmountButton, Garage.UnmountHanger);
        Wire(colorButton, Garage.OpenHangerColors);
    }

    protected override void OnEnter()
    {
        handle.Reset();
        Refresh();
    }

    protected override void OnExit()
    {
        handle.Reset();
        handle.Hide();
        // Also lets go of the mounts, so nothing is placed until the next Refresh.
        ShowZone(null);
    }

    void Refresh()
    {
        offset = GarageCustomizationStore.GetHangerOffset(SelectionState.SelectedCar, mount);
        handle.Snap();
        var mounts = Stage.PreviewCar?.Node.FindInChildren<CarHangerMounts>();
        // Comes before IsComplete is read, which decides whether the zone can be used.
        mounts?.EnsureDerived();
        ShowZone(mounts is { IsComplete: true } ? mounts : null);
        ShowHint(Refusal.None);
    }

    void ShowZone(CarHangerMounts? mounts)
    {
        // The earlier mounts may have gone with their car, hence the check before their zone is
        // hidden.
        zoneMounts.OrNull()?.ShowZone(mount, visible: false);
        zoneMounts = mounts;
        mounts?.ShowZone(mount, visible: true);
    }

    void DragTo(Ray ray)
    {
        // The ray may meet any surface of the car; TryPlace judges whether it suits. Missing the
        // car altogether counts as being off the bumper.
        if (Stage.DecalRenderer is { } skin && skin.SphereCastAny(ray, PickRadius, out int surface, out var hit))
            PlaceAt(hit.WorldPoint, hit.WorldNormal, skin.IsPaintSurface(surface));
        else ShowHint(Refusal.OffBumper);
    }

    void ResetToHook()
    {
        // A zero offset is the hook's own place. Refresh then reads it back and snaps the handle
        // there.
        Store(Vector3.Zero);
        Refresh();
    }

    void Store(Vector3 placed)
    {
        // Kept here as well as in the store, because Tick places the handle by it every frame.
        offset = placed;
        GarageCustomizationStore.SetHangerOffset(SelectionState.SelectedCar, mount, placed);
        Garage.NotifyCustomizationChanged();
    }

    /// <summary>
    /// Facing and top refusals are worded for the front or rear mount. None falls to the last arm,
    /// which is the plain instruction.
    /// </summary>
    void ShowHint(Refusal refusal) => hintLabel.Value = refusal switch
    {
        Refusal.NoBumper or Refusal.OffBumper => "KEEP IT ON THE BUMPER",
        Refusal.NotPaint => "NOT ON THE GLASS",
        Refusal.WrongFacing => mount == HangerMountPosition.Front ? "HAS TO FACE FORWARD" : "HAS TO FACE BACKWARD",
        Refusal.OnTop => mount == HangerMountPosition.Front ? "NOT ON THE BONNET" : "NOT ON THE BOOT LID",
        Refusal.Hidden => "TOO HIGH - IT WOULD HANG OUT OF SIGHT",
        _ => "DRAG THE HANDLE ALONG THE BUMPER",
    };
}

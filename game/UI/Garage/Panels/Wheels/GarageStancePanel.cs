/*
 * Turns slider moves into stance and tyre settings for the axles in scope. A stance handler edits
 * a copy of Current and passes it to Commit, which clamps it, decides whether it is a try-on,
 * previews it and calls Sync. What may be kept waits in unsavedStance or unsavedTires until Store
 * writes it once the pointer is up. Tyre edits go through CommitTires and are not tried on.
 * Leaving or cancelling stores first, then restores the saved look.
 */
using Vantor.Car.Look;
using Vantor.UI.Widgets;
using static Vantor.Data.StanceTuning;

namespace Vantor.UI.Garage;

/// <summary>
/// Rim size, ride height, offset, camber and tyre size, for both axles or for one. Without a stance kit only modest rim sizes are
/// saved, and everything else is tried on.
/// </summary>
public sealed partial class GarageStancePanel : TryOnPanel
{
    /// <summary>
    /// A share of the slider's travel, within which the body drop snaps to the safe mark.
    /// </summary>
    const float SafeDetent = 0.025f;
    const float MinTireWidth = 0.72f, MaxTireWidth = 1.25f, MinTireProfile = 20f, MaxTireProfile = 55f;

    // Tabs and groups stand in the order of their enumerations.
    [Authored] ChoiceChip[] scopeTabs = [];
    [Authored] CatalogTab[] groupTabs = [];
    [Authored] UiRect[] groups = [];
    [Authored] Slider wheelSizeSlider, wheelWidthSlider, bodyDropSlider, offsetSlider, camberSlider, tireWidthSlider, tireProfileSlider;

    Scope scope;
    Group group;
    /// <summary>
    /// The full look being tried on, or null. While it is set, Current returns it and Kept still
    /// returns what will be saved.
    /// </summary>
    StanceSettings? tryOn;

    // What a slider has changed. It is stored when the finger lets go, since every store writes the save.
    StanceSettings? unsavedStance;
    TireSettings? unsavedTires;
    /// <summary>
    /// Solved on entering, on cancelling and when the rim size changes; the drop slider and its
    /// safe mark are measured against it.
    /// </summary>
    StanceLimits limits;

    public enum Scope { All, Front, Rear }

    public enum Group { RimDimension, Stance, Tire }

    /// <summary>
    /// Settings go by ref so that an edit to a value type reaches the copy held by Edited.
    /// </summary>
    delegate void AxleEdit<T>(ref T settings, bool front);

    public string CameraViewKey => "Suspension" + scope;

    StanceSettings Kept => unsavedStance ?? SelectionState.SelectedStanceForCurrentCar;
    StanceSettings Current => tryOn ?? Kept;
    TireSettings CurrentTires => (unsavedTires ?? SelectionState.SelectedTiresForCurrentCar).Resolved();
    bool TiresEditable => Garage.InventoryOwnedCar is not { } car || !RimInventory.IsStockLocked(car);

    /// <summary>The axles in scope; true stands for the front.</summary>
    bool[] Axles => scope == Scope.All ? [true, false] : [scope == Scope.Front];

    public override void Tick(float deltaTime)
    {
        // Changes made without a pointer are stored on the next tick. With nothing unsaved, Store
        // does nothing.
        if (!Input.IsPointerHeld) Store();
    }

    public void Store()
    {
        if (unsavedStance is { } stance) SelectionState.SelectedStanceForCurrentCar = stance;
        if (unsavedTires is { } tires)
        {
            // An owned car keeps its tyre fitment on its rim set; without one it goes to the
            // selection.
            if (Garage.InventoryOwnedCar is { } car) TireInventory.SetFitment(RimInventory.CustomizableSet(car), tires);
            else SelectionState.SelectedTiresForCurrentCar = tires.Resolved();
        }
        if (unsavedStance != null || unsavedTires != null) Garage.SaveAuthoringIfActive();
        (unsavedStance, unsavedTires) = (null, null);
    }

    protected override void OnBind()
    {
        base.OnBind();
        Wire(buyKitButton, Pay);
        foreach (var (index, tab) in scopeTabs.Index()) Wire(tab.Node.Get<Button>(), () => SelectScope((Scope)index));
        foreach (var (index, tab) in groupTabs.Index()) Wire(tab.Button, () => SelectGroup((Group)index));
        Wire(wheelSizeSlider, MinWheelScale, MaxWheelScale, OnWheelSizeChanged);
        Wire(wheelWidthSlider, MinWheelWidth, MaxWheelWidth, OnWheelWidthChanged);
        Wire(bodyDropSlider, 0f, 1f, OnBodyDropChanged);
        Wire(offsetSlider, 0f, MaxOffset, OnOffsetChanged);
        offsetSlider.SmallestStep = MaxOffset / OffsetSteps;
        Wire(camberSlider, 0f, -MinCamber, OnCamberChanged);
        Wire(tireWidthSlider, MinTireWidth, MaxTireWidth, OnTireWidthChanged);
        Wire(tireProfileSlider, MinTireProfile, MaxTireProfile, OnTireProfileChanged);
    }

    protected override void OnEnter()
    {
        (scope, group, tryOn) = (Scope.All, Group.RimDimension, null);
        // Limits come before Sync, which reads them. The plate then jumps to the size Sync worked
        // out, so it does not grow into place on opening.
        limits = StanceClearanceSolver.Solve(Stage.PreviewCar, Kept);
        Sync();
        (plate.Position, plate.Height) = (plate.Position.WithY(plateTop), plateHeight);
    }

    protected override void OnExit()
    {
        // The base restores the saved look, so pending edits must be saved by then or the car
        // would lose them.
        Store();
        base.OnExit();
    }

    protected override void Cancel()
    {
        Store();
        EndPreview();
        tryOn = null;
        limits = StanceClearanceSolver.Solve(Stage.PreviewCar, Kept);
        Sync();
    }

    void SelectScope(Scope target)
    {
        if (scope == target) return;
        scope = target;
        // Null stands for both axles, true for the front and false for the rear.
        Garage.FocusStanceAxle(target == Scope.All ? null : target == Scope.Front);
        Sync();
    }

    void SelectGroup(Group target)
    {
        if (target == Group.Tire && !TiresEditable)
        {
            Garage.ShowStockRimNotice();
            return;
        }
        group = target;
        // Tyres are edited on the kept stance, so a stance being tried on is dropped here. Cancel
        // ends with Sync itself.
        if (target == Group.Tire) Cancel();
        else Sync();
    }

    void OnWheelSizeChanged(float scale)
    {
        StanceSettings stance = Edited(Current, (ref stance, front) => stance.SetWheelScale(front, scale));
        // A new rim size changes the room for the body, and Commit's Sync already draws the drop
        // from these limits.
        limits = StanceClearanceSolver.Solve(Stage.PreviewCar, stance);
        Commit(stance, NeedsKitScale(scale));
    }

    void OnWheelWidthChanged(float width) =>
        Commit(Edited(Current, (ref stance, front) => stance.SetWheelWidth(front, width)), NeedsKitWidth(width));

    void OnBodyDropChanged(float share)
    {
        // With a safe share of 0.6, a slider at 0.58 snaps to 0.6. Each axle then takes that share
        // of its own ceiling: 0.06 of 0.10 in front, 0.048 of 0.08 at the rear.
        if (SafeShare < 1f && MathF.Abs(share - SafeShare) <= SafeDetent) share = SafeShare;
        Commit(Edited(Current, (ref stance, front) => stance.SetBodyDrop(front, share * DropCeiling(front))), needsKit: true);
    }

    void OnOffsetChanged(float offset) =>
        Commit(Edited(Current, (ref stance, front) => stance.SetOffset(front, SnapOffset(offset))), needsKit: true);

    void OnCamberChanged(float degrees) =>
        Commit(Edited(Current, (ref stance, front) => stance.SetCamber(front, -degrees)), needsKit: true);

    void OnTireWidthChanged(float scale) => CommitTires(Edited(CurrentTires, (ref tires, front) => tires.SetWidthScale(front, scale)));

    void OnTireProfileChanged(float percent) => CommitTires(Edited(CurrentTires, (ref tires, front) => tires.SetAspect(front, percent)));

    T Edited<T>(T settings, AxleEdit<T> edit)
    {
        foreach (bool front in Axles) edit(ref settings, front);
        return settings;
    }

    StanceSettings Clamped(StanceSettings stance) => StanceClearanceSolver.ClampToCar(Stage.PreviewCar, stance);

    void Commit(StanceSettings stance, bool needsKit)
    {
        stance = Clamped(stance);
        // A try-on stays one until it is cancelled or the kit is fitted, even if the next edit
        // needs no kit. After -3 degrees of camber, a modest rim size joins the try-on, and only
        // the rim size goes into unsavedStance.
        previewing = tryOn != null || (needsKit && !HasKit);
        unsavedStance = previewing ? Clamped(KitlessPartOf(stance)) : stance;
        if (previewing) tryOn = stance;
        Stage.PreviewStance(stance);
        Sync();
    }

    StanceSettings KitlessPartOf(StanceSettings tried)
    {
        StanceSettings kept = Kept;
        // Both axles are checked whatever the scope, since the try-on may hold edits made under
        // another scope. A value that needs the kit leaves the kept one in place.
        foreach (bool front in (bool[])[true, false])
        {
            float scale = tried.WheelScaleFor(front), width = tried.WheelWidthFor(front);
            if (!NeedsKitScale(scale)) kept.SetWheelScale(front, scale);
            if (!NeedsKitWidth(ResolveWheelWidth(width))) kept.SetWheelWidth(front, width);
        }
        return kept;
    }

    void CommitTires(TireSettings tires)
    {
        unsavedTires = tires;
        Stage.PreviewTires(tires.Resolved());
        Sync();
    }
}

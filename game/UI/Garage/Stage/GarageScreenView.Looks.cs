/*
 * Dresses the preview car in the saved look, or in a copy of it with one part exchanged for a
 * trial. Most previews pass such a copy to Wear, which applies the whole look; paint elements and
 * light weave take narrower calls. ApplySelectedCustomizationToPreview fits wheels, then exhaust
 * and spoiler, then prepares the body. The Notify methods dress the car from the save, so a panel
 * must have stored its change before it calls them.
 */
using Vantor.Car;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Data;

namespace Vantor.UI.Garage;

// A preview lives only on the car in the bay. Nothing of it is stored, so dressing the car from the save again undoes it.
public sealed partial class GarageScreenView
{
    /// <summary>
    /// Read anew for each preview, so trials do not add up: a stance tried after a paint shows the
    /// saved paint again.
    /// </summary>
    static CarVisualCustomization SavedLook => SelectionState.SelectedVisualCustomizationForCurrentCar;

    public void ApplySelectedCustomizationToPreview()
    {
        if (PreviewCar is not { } car) return;
        WheelVisualApplicator.ApplyToCar(car, SelectionState.SelectedWheelForCurrentCar, refreshTires: true);
        DressWithBoltOns(SelectionState.SelectedExhaustForCurrentCar, SelectionState.SelectedSpoilerForCurrentCar);
        PrepareBodySculptPreview();
    }

    public void RestoreSavedLook() => ApplySelectedCustomizationToPreview();

    /// <summary>For a panel that has stored a change.</summary>
    public void NotifyCustomizationChanged()
    {
        SaveAuthoringIfActive();
        ApplySelectedCustomizationToPreview();
    }

    public void NotifyStanceChanged() => NotifyCustomizationChanged();
    public void NotifyTiresChanged() => NotifyCustomizationChanged();

    public void PreviewPaint(PaintPreset preset, PaintColor color) => Wear(SavedLook with { PaintPreset = preset, PaintColor = color });
    public void PreviewRim(PaintPreset finish, PaintColor color, RimLip lip) => Wear(SavedLook.WithRim(finish, color, lip));
    public void PreviewUnderglow(UnderglowCustomization underglow) => Wear(SavedLook with { Underglow = underglow });

    /// <summary>
    /// Stance and tyres can change how high the car stands, so these two previews settle it
    /// afterwards; paint and underglow do not.
    /// </summary>
    public void PreviewStance(StanceSettings stance)
    {
        Wear(SavedLook with { Stance = stance });
        SettlePreviewCar();
    }

    public void PreviewTires(TireSettings tires)
    {
        Wear(SavedLook with { Tires = tires });
        SettlePreviewCar();
    }

    public void PreviewPaintElements(PaintElementSet elements)
    {
        if (PreviewCar is not { } car) return;
        CarVisualCustomization saved = SavedLook;
        CarVisualCustomizationApplicator.ApplyPaint(car, saved.PaintPreset, saved.PaintColor.Color, elements);
        decalRenderer.OrNull()?.RefreshLighting();
    }

    public void PreviewLightWeave(LightWeaveCustomization lightWeave) =>
        CarVisualCustomizationApplicator.ApplyLightWeave(PreviewCar, lightWeave);

    /// <param name="front">Which axle the camera goes to; none for both.</param>
    public void FocusStanceAxle(bool? front)
    {
        if (Current != GarageView.Suspension) return;
        string shot = front switch { true => "SuspensionFront", false => "SuspensionRear", null => "SuspensionAll" };
        garageCameraController?.SetViewAngle(shot, immediate: false);
    }

    /// <summary>
    /// The look goes on once the new parts are fitted, and settling comes last because it measures
    /// the wheels with the stance already applied.
    /// </summary>
    void DressWithBoltOns(ExhaustDefinition exhaust, SpoilerDefinition spoiler)
    {
        if (PreviewCar is not { } car) return;
        ExhaustVisualApplicator.ApplyToCar(car, exhaust, GarageCustomizationStore.GetExhaustFinishOf(exhaust, SelectedCar));
        SpoilerVisualApplicator.ApplyToCar(car, spoiler);
        Wear(SavedLook);
        SyncPreviewCarFakeLightLayer();
        SettlePreviewCar();
    }

    /// <summary>
    /// The steer is fitted to the front wheel scale of the look being tried, not of the saved one,
    /// and the stickers are relit after the look has changed.
    /// </summary>
    void Wear(in CarVisualCustomization look)
    {
        if (PreviewCar is not { } car) return;
        CarVisualCustomizationApplicator.ApplyAll(car, look);
        PreviewCarStaging.FitDisplaySteer(car, look.Stance.FrontWheelScale);
        decalRenderer.OrNull()?.RefreshLighting();
    }
}

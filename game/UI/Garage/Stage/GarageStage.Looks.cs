/*
 * Puts looks and engine parts on the preview car, from the save or as a trial. The paint, rim,
 * underglow, stance and tyre trials copy SavedLook with one part changed and hand it to Wear,
 * which applies the whole look, so a new trial replaces the last one instead of adding to it.
 * Whatever can change how the car stands ends in SettlePreviewCar. Engine trials go through
 * ApplyBuild, and previewingSetup remembers that the installed build has to come back.
 */
using Vantor.Car;
using Vantor.Car.Look;
using Vantor.Car.Preview;

namespace Vantor.UI.Garage;

// What the car wears, and what its engine is built of.
public sealed partial class GarageStage
{
    bool previewingSetup;

    public static CarVisualCustomization SavedLook => SelectionState.SelectedVisualCustomizationForCurrentCar;

    public void ApplySelectedCustomizationToPreview()
    {
        if (PreviewCar is not { } car) return;
        // Wheels go on first; DressWithBoltOns then wears the saved look over them and settles the
        // car once for both.
        WheelVisualApplicator.ApplyToCar(car, SelectionState.SelectedWheelForCurrentCar, refreshTires: true);
        DressWithBoltOns(SelectionState.SelectedExhaustForCurrentCar, SelectionState.SelectedSpoilerForCurrentCar);
        PrepareBodySculptPreview();
    }

    public void RestoreSavedLook() => ApplySelectedCustomizationToPreview();

    public void PreviewPaint(PaintPreset preset, PaintColor color) => Wear(SavedLook with { PaintPreset = preset, PaintColor = color });
    public void PreviewRim(PaintPreset finish, PaintColor color, RimLip lip) => Wear(SavedLook.WithRim(finish, color, lip));
    public void PreviewUnderglow(UnderglowCustomization underglow) => Wear(SavedLook with { Underglow = underglow });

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
        // Only the paint is applied, with the saved preset and colour under the tried elements, so
        // the car needs no levelling.
        CarVisualCustomizationApplicator.ApplyPaint(car, saved.PaintPreset, saved.PaintColor.Color, elements);
        decalRenderer.OrNull()?.RefreshLighting();
    }

    public bool HasFactoryTone(PaintElement element) => CarVisualCustomizationApplicator.HasFactoryTone(PreviewCar, element);

    public void PreviewLightWeave(LightWeaveCustomization lightWeave) =>
        CarVisualCustomizationApplicator.ApplyLightWeave(PreviewCar, lightWeave);

    public void PreviewWheels(WheelDefinition wheel, in CarVisualCustomization look)
    {
        if (PreviewCar is not { } car) return;
        WheelVisualApplicator.ApplyToCar(car, wheel, refreshTires: true);
        // The look comes from the caller, not from SavedLook, and goes on after the wheels;
        // settling is last because it measures where the wheels touch.
        Wear(look);
        SettlePreviewCar();
    }

    public void DressWithBoltOns(ExhaustDefinition? exhaust, SpoilerDefinition? spoiler)
    {
        if (PreviewCar is not { } car) return;
        ExhaustVisualApplicator.ApplyToCar(car, exhaust, GarageCustomizationStore.GetExhaustFinishOf(exhaust, SelectionState.SelectedCar));
        SpoilerVisualApplicator.ApplyToCar(car, spoiler);
        // This wears the saved look, so a paint or stance trial that was still on the car ends
        // here.
        Wear(SavedLook);
        SyncPreviewCarFakeLightLayer();
        SettlePreviewCar();
    }

    /// <summary>Lets the car idle on another engine path; with none it gets its own build back.</summary>
    public void PreviewSetup(InductionPath? path)
    {
        // With no path and no trial running nothing is rebuilt, so repeated calls with null cost
        // nothing.
        if (path is { } tried) ApplyBuild(PerformanceShop.BuildOn(SelectionState.SelectedCar, tried));
        else if (previewingSetup) ApplyPerformanceToPreview();
        previewingSetup = path != null;
    }

    public void ApplyPerformanceToPreview()
    {
        previewingSetup = false;
        if (SelectionState.SelectedCar is { } car) ApplyBuild(CarPerformanceStore.GetInstalled(car));
    }

    void ApplyBuild(IReadOnlyList<VehicleUpgradeDefinition> parts)
    {
        if (PreviewCar is not { } car) return;
        car.ApplyUpgrades(parts);
        // Read after ApplyUpgrades, so that the engine sound gets the induction of the new build.
        PreviewEngine?.SetForcedInductionState(car.ForcedInduction);
    }

    void Wear(in CarVisualCustomization look)
    {
        if (PreviewCar is not { } car) return;
        CarVisualCustomizationApplicator.ApplyAll(car, look);
        // The steering angle on display is fitted to the front wheel scale, so it has to follow
        // each change of look.
        PreviewCarStaging.FitDisplaySteer(car, look.Stance.FrontWheelScale);
        decalRenderer.OrNull()?.RefreshLighting();
    }
}

/*
 * Stores wear amounts for each region and kind, and hands them to the car's visuals through Apply.
 * Setters change only the stored values unless told to apply at once, so several changes can share
 * one Apply.
 */
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Lets a car carry its own dirt, scratches and rust, such as a wreck that stands in a scene.</summary>
public sealed class VehicleWearController : Component
{
    [Authored] VehicleWearSettings settings = VehicleWearSettings.Clean;
    [Authored] bool applyOnEnable = true;

    CarController_V2? car;

    public VehicleWearSettings Settings => settings;

    public void SetSettings(VehicleWearSettings value, bool applyImmediately)
    {
        // Whole sets are sanitized here before they are stored, whatever the caller passes.
        settings = value.Sanitized();
        if (applyImmediately) Apply();
    }

    public void SetAmount(VehicleWearRegion region, VehicleWearKind kind, float value, bool applyImmediately)
    {
        settings.Set(region, kind, value);
        if (applyImmediately) Apply();
    }

    public float GetAmount(VehicleWearRegion region, VehicleWearKind kind) => settings.Get(region).Of(kind);

    public void MakeCompletelyDirty() => SetSettings(VehicleWearSettings.CompletelyDirty, applyImmediately: true);

    public void CleanAndRestore() => SetSettings(VehicleWearSettings.Clean, applyImmediately: true);

    /// <summary>
    /// The car is looked up from this node through its parents on the first call and then kept.
    /// </summary>
    public void Apply() => CarVisualCustomizationApplicator.ApplyWear(car ??= Node.FindInParents<CarController_V2>(), settings);

    protected override void OnEnable()
    {
        if (applyOnEnable) Apply();
    }
}

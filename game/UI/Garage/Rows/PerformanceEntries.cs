/*
 * Holds what the garage's performance cards show for a slot, an engine path or a conversion. The
 * slot, path and conversion entries read the car's state from CarPerformanceStore once, while
 * being constructed, and keep it in readonly fields. After a purchase an existing entry therefore
 * still shows the old build, and a new one has to be made.
 */
namespace Vantor.UI.Garage;

public sealed record PerfUpgradeEntry(VehicleUpgradeDefinition Part);

/// <summary>How far one slot of a car is built, and what comes next in it.</summary>
public sealed class PerfSlotEntry
{
    public readonly UpgradeSlot Slot;
    public readonly int Level;
    public readonly VehicleUpgradeDefinition? Current, Next;
    public readonly bool ChoosesPath, Locked;

    public PerfSlotEntry(CarDefinition car, UpgradeSlot slot)
    {
        var plan = CarUpgradePlan.For(car);
        InductionPath path = CarPerformanceStore.GetPath(car);
        (Slot, Level) = (slot, CarPerformanceStore.SlotLevel(car, slot, path));
        (Current, Next) = (plan.Part(slot, Level, path), plan.Part(slot, Level + 1, path));
        // With nothing left to buy, Next is null and the slot counts as complete, not locked.
        Locked = Next != null && !CarPerformanceStore.CanBuyLevel(car, Level + 1);
        ChoosesPath = slot == UpgradeSlot.Engine && Level + 1 == CarUpgradePlan.FirstPathLevel && !Locked;
    }
}

public sealed class PerfPathEntry(CarDefinition car, InductionPath path)
{
    public readonly InductionPath Path = path;
    public readonly bool Choosing = CarPerformanceStore.IsPathOpen(car);
    /// <summary>
    /// While the path is still open no path is fitted, even if GetPath returns this one.
    /// </summary>
    public readonly bool Fitted = !CarPerformanceStore.IsPathOpen(car) && CarPerformanceStore.GetPath(car) == path;
    public readonly int Fee = StoryPricing.ConversionCost(car);
    public readonly VehicleUpgradeDefinition? Part = PerformanceShop.SetupPart(car, path);
}

public sealed class PerfConvertEntry(CarDefinition car)
{
    public readonly InductionPath Path = CarPerformanceStore.GetPath(car);
    public readonly Sprite? Icon = PerformanceShop.SetupPart(car, CarPerformanceStore.GetPath(car))?.Icon;
}

public readonly record struct InductionOption(string Name, Sprite? Icon, int Price, bool Fitted)
{
    /// <summary>
    /// The initializer runs only through the constructor, so default(InductionOption) has Valid
    /// false and marks an index with no option.
    /// </summary>
    public bool Valid { get; } = true;
}

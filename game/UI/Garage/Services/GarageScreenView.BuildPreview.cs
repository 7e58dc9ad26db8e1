/*
 * Answers, by index, what each engine path costs and whether it is fitted, previews it on the car,
 * and buys it. Each call builds a fresh PerfPathEntry through PathAt, so the answer follows the
 * selected car's present state. A purchase then goes to ChoosePath while the path is open, or to
 * ConvertEngine afterwards.
 */
using Vantor.Car.Preview;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// What a part or an engine path would do, on the car's sheet and in its sound.
public sealed partial class GarageScreenView
{
    [Authored(Optional = true)] PerformanceSummaryTile performanceTile;

    public InductionOption InductionOptionAt(int index)
    {
        if (PathAt(index) is not { } entry) return default;
        // A first choice costs its setup part, and a later switch costs the conversion fee.
        int price = entry.Choosing ? StoryPricing.UpgradeCost(SelectedCar, entry.Part) : entry.Fee;
        return new InductionOption(UpgradeSlots.DisplayName(entry.Path), entry.Part?.Icon, price, entry.Fitted);
    }

    public void PreviewInduction(int index)
    {
        UpdatePerformanceUpgradePreview(PathAt(index));
        WorkFlourish.LetHear(Stage.PreviewCar);
    }

    public void EndInductionPreview() => UpdatePerformanceUpgradePreview(null);

    public void BuyInduction(int index)
    {
        if (PathAt(index) is not { Fitted: false } entry) return;
        if (entry.Choosing) ChoosePath(entry);
        else ConvertEngine(entry.Path);
    }

    static PerfPathEntry? PathAt(int index) =>
        index is >= 0 and < UpgradeSlots.PathCount && SelectedCar is { } car ? new PerfPathEntry(car, (InductionPath)index) : null;

    /// <summary>
    /// Locked slots, slots that lead to the path choice and paths open only to conversion give
    /// null, so the tile shows no upgrade for them.
    /// </summary>
    static VehicleUpgradeDefinition? PartOf(object? item) => item switch
    {
        PerfUpgradeEntry entry => entry.Part,
        PerfSlotEntry { Locked: false, ChoosesPath: false } entry => entry.Next,
        PerfPathEntry { Choosing: true } entry => entry.Part,
        _ => null,
    };

    void UpdatePerformanceUpgradePreview(object? item)
    {
        // Null takes the previewed setup off again, which is how EndInductionPreview works.
        Stage.PreviewSetup(item is PerfPathEntry entry && Current == GarageView.InductionPaths ? entry.Path : null);
        var part = Current is GarageView.Performance or GarageView.InductionPaths ? PartOf(item) : null;
        performanceTile?.SetUpgradePreview(part, part != null && PerformanceShop.CompletesWorkingStage(SelectedCar, part));
    }

    void RefreshPerformanceTile()
    {
        if (performanceTile is { Node.IsActiveInTree: true }) performanceTile.Refresh();
    }
}

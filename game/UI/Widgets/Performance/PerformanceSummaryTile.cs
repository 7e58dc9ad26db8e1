/*
 * Draws a car's build from one of three sources: a comparison of two builds, a bound owned car, or
 * the selected car when neither is set. Bind, BindComparison and SetUpgradePreview store their
 * arguments and call Refresh, which picks the source. ShowCar and ShowComparison then work out the
 * completed stage and the parts in scope, and both write the labels through ShowSummary. While the
 * tile is enabled, a purchase redraws it, whereas a change of currency just calls
 * RefreshAffordability.
 */
namespace Vantor.UI.Widgets;

/// <summary>A car's build at a glance: name, stage, the parts of the stage, nitro and ratings. Every piece of it is optional.</summary>
public sealed partial class PerformanceSummaryTile : Component
{
    [Authored] ProgressScope scope;
    [Authored(Optional = true)] ArcadeText carName, stageText;
    [Authored(Optional = true)] Text flatCarName, upgradesText, stageWordLabel;
    [Authored(Optional = true)] NitroBuildGauge nitroGauge;

    /// <summary>
    /// LookedAt is shared by the tiles, so one subscription for the type empties it when the game
    /// loop resets.
    /// </summary>
    static PerformanceSummaryTile() => GameLoop.Resetting += LookedAt.Clear;

    OwnedCarData? boundCar;
    VehicleUpgradeDefinition? previewPart;
    bool previewCompletesStage;
    Build? comparison;
    /// <summary>
    /// Has meaning only while comparison is set.
    /// </summary>
    Build rival;

    public enum ProgressScope { CurrentStage, WholeCar }

    public string StageWord { get; private set; } = "";
    public int CompletedStage { get; private set; }

    List<PerformanceRatingBar> RatingBars => Node.FindAllInChildren<PerformanceRatingBar>();

    /// <param name="owned">None for the selected car.</param>
    public void Bind(OwnedCarData owned)
    {
        // A preview belongs to the car it was chosen for; binding the same car again keeps it.
        if (owned != boundCar) (previewPart, previewCompletesStage) = (null, false);
        (boundCar, comparison) = (owned, null);
        Refresh();
    }

    public void BindComparison(
        CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition> installed, CarDefinition rivalCar,
        IReadOnlyList<VehicleUpgradeDefinition> rivalInstalled)
    {
        (comparison, rival) = (new Build(car, installed ?? []), new Build(rivalCar, rivalInstalled ?? []));
        (boundCar, previewPart, previewCompletesStage) = (null, null, false);
        Refresh();
    }

    public void SetUpgradePreview(VehicleUpgradeDefinition? part, bool completesStage)
    {
        // A comparison takes no preview, and an unchanged pair returns early, so repeating the
        // same call costs no redraw.
        if (comparison != null || (part, completesStage) == (previewPart, previewCompletesStage)) return;
        (previewPart, previewCompletesStage) = (part, completesStage);
        Refresh();
    }

    public void Refresh()
    {
        // A comparison whose car is null does not fall back to the selected car, which would pass
        // the player's own car off as the compared one.
        if (comparison is { Car: not null } build) ShowComparison(build);
        else if (comparison == null && boundCar == null) ShowCar(SelectionState.SelectedCar);
        else if (CarInventory.DefinitionOf(boundCar) is not { } car) ShowCar(null);
        else
        {
            // Two owned cars can share a definition, so this car's loadout is in force while
            // ShowCar looks things up by definition, and is released straight after.
            using var loadout = CarLoadoutKey.Use(boundCar);
            ShowCar(car);
        }
    }

    protected override void OnEnable()
    {
        CarPerformanceStore.UpgradePurchased += OnUpgradePurchased;
        StoryEconomy.Changed += RefreshAffordability;
        WorkshopPoints.Changed += RefreshAffordability;
        Refresh();
    }

    protected override void OnDisable()
    {
        // The preview ends here, but the bound car or comparison stays and is drawn again by the
        // next OnEnable.
        CarPerformanceStore.UpgradePurchased -= OnUpgradePurchased;
        StoryEconomy.Changed -= RefreshAffordability;
        WorkshopPoints.Changed -= RefreshAffordability;
        (previewPart, previewCompletesStage) = (null, false);
    }

    void OnUpgradePurchased(CarDefinition car) => Refresh();

    void ShowCar(CarDefinition? car)
    {
        if (car == null)
        {
            ShowSummary("NO CAR", stage: 0, owned: 0, total: 0);
            return;
        }
        InductionPath path = CarPerformanceStore.GetPath(car);
        int stage = CarPerformanceStore.CompletedStage(car);
        var parts = PartsInScope(car, stage, path);
        var missing = parts.Where(part => !CarPerformanceStore.IsPurchased(car, part.Id)).ToList();
        nextPartKey = $"{CarLoadoutKey.For(car)} {missing.FirstOrDefault()?.Id}";
        // Previewing whichever part counts as having looked at the next missing one, under a key
        // made of loadout and part.
        if (previewPart != null) LookedAt.Add(nextPartKey);
        ShowSummary(car.DisplayName, stage, parts.Count - missing.Count, parts.Count);
        foreach (var bar in RatingBars)
            bar.Bind(car, CarPerformanceStore.GetInstalled(car), CarUpgradePlan.For(car).FullBuild(path), previewPart);
        ShowNextPart(car, missing.FirstOrDefault());
    }

    void ShowComparison(Build build)
    {
        int stage = CarPerformanceStore.CompletedStage(build.Car, build.Parts);
        var parts = PartsInScope(build.Car, stage, CarUpgradePlan.For(build.Car).PathOf(build.Parts));
        // Counts from the scope's side, so fitted parts outside it do not raise the number.
        int owned = parts.Count(part => build.Parts.Any(fitted => CarUpgradePlan.Same(fitted.Id, part.Id)));
        ShowSummary(build.Car.DisplayName, stage, owned, parts.Count);
        foreach (var bar in RatingBars) bar.BindComparison(build.Car, build.Parts, rival.Car, rival.Parts);
        nextUpgradeGroup?.Active = false;
        nextPrice = null;
    }

    /// <summary>
    /// For the current stage this is the kit being worked towards: with stage 1 complete, kit 2. At
    /// the last stage the index is capped, so the final kit stays on show.
    /// </summary>
    IReadOnlyList<VehicleUpgradeDefinition> PartsInScope(CarDefinition car, int stage, InductionPath path) =>
        scope == ProgressScope.WholeCar
            ? CarUpgradePlan.For(car).FullBuild(path)
            : CarUpgradePlan.For(car).KitFor(Math.Min(stage + 1, CarUpgradePlan.MaxStageIndex), path);

    void ShowSummary(string name, int stage, int owned, int total)
    {
        (CompletedStage, StageWord) = (stage, CarUpgradePlan.StageBadge(stage));
        carName?.Text = name.ToUpperInvariant();
        flatCarName?.Value = name.ToUpperInvariant();
        stageText?.Text = StageWord;
        stageWordLabel?.Value = StageWord;
        stageWordLabel?.Color = StageColors.For(stage);
        upgradesText?.Value = $"{owned}/{total}";
        nitroGauge?.Bind(stage);
        // With stage 1 complete and a part that finishes the next, the gauge previews 2; -1 means
        // no preview.
        nitroGauge?.SetPreviewStage(previewPart != null && previewCompletesStage && stage < CarUpgradePlan.MaxStageIndex ? stage + 1 : -1);
        ShowProgress(owned, total);
    }

    readonly record struct Build(CarDefinition Car, IReadOnlyList<VehicleUpgradeDefinition> Parts);
}

/*
 * Fills the skill bar from the challenge's tier and compares the player's car with the strongest
 * rival. Rating averages a car's performance kinds, ShareOf places that average within
 * PerformanceRange, and BindBars draws the lower share as the performance fill and the higher one
 * as the gap fill. hasRivalCar and gapShown record whether there is a comparison and whether it is
 * large enough to see.
 */
using Vantor.Story;

namespace Vantor.UI.Widgets;

public sealed partial class CareerLevelPreviewCard
{
    public const int SkillSteps = 5;

    const float SmallestGap = 0.005f;
    /// <summary>
    /// Measured on first use and then shared by all cards, so the registry must hold its cars
    /// before that.
    /// </summary>
    static (float Minimum, float Maximum)? performanceRange;

    [Authored] Graphic skillFill, performanceFill, performanceGap;
    [Authored] Color advantageColor = new(0.35f, 0.92f, 0.45f), deficitColor = new(0.95f, 0.22f, 0.18f);

    bool hasRivalCar = true, gapShown;

    /// <summary>From the weakest car as it leaves the factory to the strongest fully built.</summary>
    public static (float Minimum, float Maximum) PerformanceRange => performanceRange ??= MeasureRange();

    /// <summary>
    /// Tiers 1 to 5 give steps 1 to 5 and tier 6 starts again at 1; tiers below 1 count as 1.
    /// </summary>
    public static int DifficultyStep(int tier) => Math.Max(tier - 1, 0) % SkillSteps + 1;

    public static float Rating(CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition> build) =>
        Enum.GetValues<CarPerformanceRatingKind>().Average(kind => CarPerformanceRatings.Evaluate(car, kind, build));

    static (float, float) MeasureRange()
    {
        float lowest = ContentRegistry.Cars.Select(car => Rating(car, [])).DefaultIfEmpty().Min();
        float highest = ContentRegistry.Cars.Select(car => Rating(car, CarUpgradePlan.For(car).FullBuild())).DefaultIfEmpty().Max();
        // With no cars, or all rated alike, the ends would coincide and leave no span to place a
        // car on, so 0 to 100 stands in.
        return lowest < highest ? (lowest, highest) : (0f, 100f);
    }

    static float ShareOf(CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition> build) =>
        Maths.InverseLerp(PerformanceRange.Minimum, PerformanceRange.Maximum, Rating(car, build));

    void BindBars(CareerChallengeDefinition? challenge, CarDefinition playerCar)
    {
        BarFill.SetShare(skillFill, challenge == null ? 0f : DifficultyStep(challenge.Tier) / (float)SkillSteps);

        var rivals = challenge == null || mode == StoryRaceMode.Delivery ? [] : RaceConfigFactory.CareerPictureCars(challenge);
        float[] shares = [.. rivals.Where(rival => rival.Car != null)
            .Select(rival => ShareOf(rival.Car, BotCarSetup.ResolveBuild(rival.Driver, rival.Car, null)))];
        hasRivalCar = shares.Length > 0;
        // The performance bars and gapShown keep their last values here, so hasRivalCar has to be
        // checked first.
        if (!hasRivalCar) return;

        float best = shares.Max(), own = playerCar == null ? 0f : ShareOf(playerCar, CarPerformanceStore.GetInstalled(playerCar));
        // With own 0.4 and best 0.6, the fill ends at 0.4 and the gap at 0.6 in the deficit
        // colour; with own 0.7, they end at 0.6 and 0.7 in the advantage colour.
        BarFill.SetShare(performanceFill, Math.Min(own, best));
        BarFill.SetShare(performanceGap, Math.Max(own, best));
        gapShown = Math.Abs(own - best) > SmallestGap;
        performanceGap.Color = best < own ? advantageColor : deficitColor;
    }
}

/*
 * Builds the purchase offers for performance parts, for the first choice of an engine path and for
 * a later conversion. Parts and path choices are bought through ConfirmUpgrade, conversions
 * through ConfirmConversion, and both call ShowNewBuild after a successful purchase. Each offer
 * hands the popup callbacks that work out the price and validity anew, because the car can change
 * while it is open. The cost taken when the offer was made is the one passed on to
 * PerformanceShop.
 */
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// The offers for performance parts, the engine's path and its conversion.
public sealed partial class GarageScreenView
{
    static string PathPitch(InductionPath path) => path switch
    {
        InductionPath.Supercharger => "Strong pull at any speed. Best acceleration, lower top speed.",
        InductionPath.Turbo => "Slow to start, then pulls hard. Best top speed, slower acceleration.",
        _ => "Sharp throttle and loves to rev. A balance of acceleration and top speed.",
    };

    /// <summary>
    /// Captures the loadout key now and compares it later, so the offer lapses if another car is
    /// selected, the build changes or the part has been bought.
    /// </summary>
    static Func<bool> StillMissing(CarDefinition car, VehicleUpgradeDefinition part)
    {
        string loadout = CarLoadoutKey.For(car);
        return () => SelectedCar == car && CarLoadoutKey.For(car) == loadout && !CarPerformanceStore.IsPurchased(car, part.Id);
    }

    void PurchaseUpgrade(VehicleUpgradeDefinition? part)
    {
        if (SelectedCar is not { } car || part == null) return;
        int cost = StoryPricing.UpgradeCost(car, part);
        // The badge of the stage after the last completed one: with stage 2 complete, it is the
        // badge for 3. It is shown only if this part completes the working stage.
        string nextStage = CarUpgradePlan.StageBadge(CarPerformanceStore.CompletedStage(car) + 1);
        // Maintenance parts get the default coupon eligibility instead of the performance one. A
        // plain confirmation uses no coupons and no points.
        PurchasePopup.Show(new PurchaseOffer(
            null, part.DisplayName, cost, () => Confirm(0, 0), PurchaseCurrency.Silver, detail: part.Description,
            highlight: PerformanceShop.CompletesWorkingStage(car, part) ? "Completes the stage → " + nextStage : null,
            icon: part.Icon, confirmLabel: "INSTALL", fitCar: car,
            couponEligibility: PerformanceShop.IsRevisionPart(part) ? default : CouponEligibility.For(CouponCategory.Performance),
            confirmedWithCoupons: coupons => Confirm(coupons, 0), confirmedWithWorkshopPoints: Confirm,
            currentPrice: () => StoryPricing.UpgradeCost(car, part), revalidate: StillMissing(car, part)));

        void Confirm(int coupons, int points)
        {
            // The purchase comes first in the condition, so it is made even if the garage is being
            // left; only the refresh depends on IsStaying.
            if (ConfirmUpgrade(car, part, cost, coupons, points) && IsStaying) RefreshView(immediateCamera: false);
        }
    }

    void ChoosePath(PerfPathEntry entry)
    {
        if (SelectedCar is not { } car || entry.Part is not { } part) return;
        int cost = StoryPricing.UpgradeCost(car, part);
        string name = UpgradeSlots.DisplayName(entry.Path);
        Func<bool> missing = StillMissing(car, part);
        // Besides the usual check the path must still be open, since once one is chosen a change
        // has to go through ConvertEngine.
        PurchasePopup.Show(new PurchaseOffer(
            "Choose Your Engine Path", $"{name}\n{part.DisplayName}", cost, () => Confirm(0, 0), PurchaseCurrency.Silver,
            category: "Performance · " + car.DisplayName, detail: PathPitch(entry.Path) + " All paths are equally fast overall.",
            highlight: "Engine path: " + name, note: "You can switch later at the workshop for a fee. Your engine keeps its level.",
            icon: part.Icon, confirmLabel: "CHOOSE " + name, couponEligibility: CouponEligibility.For(CouponCategory.Performance),
            confirmedWithCoupons: coupons => Confirm(coupons, 0), confirmedWithWorkshopPoints: Confirm,
            currentPrice: () => StoryPricing.UpgradeCost(car, part), revalidate: () => missing() && CarPerformanceStore.IsPathOpen(car)));

        void Confirm(int coupons, int points)
        {
            // The path goes along with the part, so both are settled in one purchase. Success
            // leaves the path page, while a failed purchase stays on it.
            if (ConfirmUpgrade(car, part, cost, coupons, points, entry.Path)) GoBack();
        }
    }

    void ConvertEngine(InductionPath path)
    {
        // A fee of 0 or less means there is no conversion to sell, so no offer appears.
        if (SelectedCar is not { } car || StoryPricing.ConversionCost(car) is not (> 0 and var fee)) return;
        string name = UpgradeSlots.DisplayName(path);
        string level = UpgradeSlots.LevelMark(CarPerformanceStore.SlotLevel(car, UpgradeSlot.Engine));
        // The offer lapses once the car is already on the wanted path, so the same conversion is
        // not paid for twice.
        PurchasePopup.Show(new PurchaseOffer(
            "Engine Conversion", name + " ENGINE", fee, () => ConfirmConversion(car, path, fee, 0), PurchaseCurrency.Silver,
            category: "Performance · " + car.DisplayName,
            detail: $"{PathPitch(path)} Your engine keeps level {level}. Its parts swap to the {name.ToLowerInvariant()} set.",
            note: "Switching again costs another fee.", icon: PerformanceShop.SetupPart(car, path)?.Icon, confirmLabel: "CONVERT",
            confirmedWithWorkshopPoints: (_, points) => ConfirmConversion(car, path, fee, points),
            currentPrice: () => StoryPricing.ConversionCost(car), revalidate: () => CarPerformanceStore.GetPath(car) != path));
    }

    /// <summary>
    /// Returns false with nothing redrawn if the shop refuses; the callers refresh or go back only
    /// on true.
    /// </summary>
    bool ConfirmUpgrade(CarDefinition car, VehicleUpgradeDefinition part, int cost, int coupons, int points, InductionPath? path = null)
    {
        // Must be read before TryBuy, as afterwards the old stage is gone and both values would be
        // equal, for example 3 and 3 instead of 2 and 3.
        int stageBefore = CarPerformanceStore.CompletedStage(car);
        if (!PerformanceShop.TryBuy(car, part, cost, coupons, points, path)) return false;
        ShowNewBuild();
        if (!AuthoringLook) StageUpMoment.ShowIfAdvanced(car, stageBefore, CarPerformanceStore.CompletedStage(car), null);
        return true;
    }

    void ConfirmConversion(CarDefinition car, InductionPath path, int fee, int workshopPoints)
    {
        if (!PerformanceShop.TryConvert(car, path, fee, workshopPoints)) return;
        ShowNewBuild();
        RefreshView(immediateCamera: false);
        // The induction panel is refreshed separately from the view, so that its options show the
        // newly fitted path.
        inductionPanel?.Refresh();
    }

    void ShowNewBuild()
    {
        SaveAuthoringIfActive();
        Stage.ApplyPerformanceToPreview();
        ShowWorkPaid(onEngine: true);
    }
}

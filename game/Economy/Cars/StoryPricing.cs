namespace Vantor.Economy;

/// <summary>The Silver prices of cars, performance parts and stickers.</summary>
public static class StoryPricing
{
    const int PartPriceStep = 100;
    const int StickerPriceStep = 50;

    static readonly HashSet<string> reportedUnpriced = [];

    /// <summary>The price that all others of a model are worked out from.</summary>
    public static int DealerPrice(CarDefinition? car)
    {
        if (car == null) return 0;
        if (car.DealerPrice > 0) return car.DealerPrice;
        if (reportedUnpriced.Add(car.Name))
            Log.Error($"[StoryPricing] {car.Name} has no dealer price: set it (and its market band) on the CarDefinition.");
        return EconomyFormulas.CarBandRange(car.MarketBand == MarketBand.Unset ? MarketBand.Ordinary : car.MarketBand).Max;
    }

    public static int StickerPrice(StickerDefinition sticker, string finishId)
    {
        if (sticker is not { IsFree: false }) return 0;
        float multiplier = StickerFinishCatalog.GetById(finishId).Id switch
        {
            "engraved" => EconomyFormulas.Spec.cosmetics.StickerEngravedMultiplier,
            "chrome" => EconomyFormulas.Spec.cosmetics.StickerChromeMultiplier,
            _ => 1,
        };
        return RoundTo(sticker.Price * multiplier, StickerPriceStep);
    }

    public static int UpgradeCost(CarDefinition? car, VehicleUpgradeDefinition? part)
    {
        if (car == null || part == null || !CarUpgradePlan.For(car).TryLocate(part.Id, out _, out int level, out _)) return 0;
        return level == 0 ? EconomyFormulas.Spec.build.MaintenanceSilver : PartCost(level);
    }

    /// <summary>Moving a built engine to another kind of induction costs its latest part again.</summary>
    public static int ConversionCost(CarDefinition car) =>
        car != null && CarPerformanceStore.SlotLevel(car, UpgradeSlot.Engine) is > 1 and var level ? PartCost(level) : 0;

    /// <summary>The nearest multiple of a step, and never less than one step.</summary>
    public static int RoundTo(float value, int step) => step < 2 ? Maths.RoundToInt(value) : Math.Max(Amounts.Nearest(value, step), step);

    static int PartCost(int level) => RoundTo((float)EconomyFormulas.StageSilver(level) / UpgradeSlots.Count, PartPriceStep);
}

/*
 * Converts between minutes of play, Silver, Gold, workshop points and coupons, and prices cars,
 * upgrades and sales from the results. The methods read the current Spec on each call and keep no
 * results, so a changed sheet shows at once. Minutes become Silver in SilverForMinutes, on which
 * the car, build and shop prices rest. Gold and point costs go through StepsToCover, which rounds
 * up. For a sale, SalePrice joins CarSaleShare and LooksSaleShare, and BuybackPrice starts from
 * that sale price.
 */
namespace Vantor.Economy;

/// <summary>Turns the balance sheet into the amounts that the game pays and charges. Halves round to the even neighbour.</summary>
public static partial class EconomyFormulas
{
    public const int GoldPriceStep = 5;
    public const int DealerGoldStep = 50;
    public const int MaxCoupons = 4;    // on one purchase, which they make free

    const int CoarseShopPrices = 50_000;    // Silver from which prices go by thousands

    public static EconomySpec Spec => EconomyBalanceSettings.Instance.Spec;
    /// <summary>
    /// A missing section is filled with defaults and stored in the Spec, so later readers share the
    /// same object.
    /// </summary>
    public static EconomySpec.WorkshopPointsBalance WorkshopTuning => Spec.workshopPoints ??= new();
    public static EconomySpec.SilverBoosterBalance BoosterTuning => Spec.silverBooster ??= new();

    public static int SilverPerWorkshopPoint => Math.Max(1, WorkshopTuning.SilverPerPoint);
    /// <summary>
    /// At least 1, because GoldFor and GoldDealerPrice divide by it.
    /// </summary>
    public static int SilverPerGold => Math.Max(1, Spec.scale.SilverPerGold);
    public static int SideStarWorkshopBonus => Math.Max(0, WorkshopTuning.SideStarBonus);
    public static int StageCount => Spec.build.StageShares?.Length ?? 0;
    public static int SpoilerPrice => ShopRound(SilverForMinutes(Spec.cosmetics.Spoilers.Min));
    public static int ExhaustPrice => ShopRound(SilverForMinutes(Spec.cosmetics.Exhausts.Min));

    public static int SilverForMinutes(float minutes) => Amounts.Nearest(Spec.scale.SilverPerMinute * minutes, 1);

    public static float MinutesForSilver(long silver) => silver < 1 ? 0 : (float)silver / Spec.scale.SilverPerMinute;

    public static (int Min, int Max) SilverRange(MinuteBand band) => (SilverForMinutes(band.Min), SilverForMinutes(band.Max));

    /// <summary>
    /// Never returns less than one step, so even 0 Silver becomes 500. 7,700 becomes 7,500.
    /// </summary>
    public static int ShopRound(int silver)
    {
        int step = silver < CoarseShopPrices ? 500 : 1000;
        return Math.Max(Amounts.Nearest(silver, step), step);
    }

    /// <summary>What an amount of Gold is worth in Silver.</summary>
    public static long ShadowSilver(int gold) => (long)SilverPerGold * gold;

    /// <summary>The Gold that stands in for an amount of Silver, always rounded up.</summary>
    public static int GoldFor(int silver)
    {
        // Rounds up twice: 1,001 Silver at 50 per Gold needs 21 Gold, which becomes 25. The cap on
        // the next line keeps the product within an int.
        long steps = StepsToCover(StepsToCover(silver, SilverPerGold), GoldPriceStep);
        return (int)Math.Min(steps, int.MaxValue / GoldPriceStep) * GoldPriceStep;
    }

    /// <summary>
    /// Pays for each level gained, so 3 to 6 at 10 Gold gives 30. Equal or falling levels give 0,
    /// and the long subtraction cannot overflow.
    /// </summary>
    public static int LevelUpGold(int fromLevel, int toLevel) =>
        Amounts.Clamp(Math.Max(0, Spec.store.LevelUpGold) * Math.Max(0, (long)toLevel - fromLevel));

    public static (int Min, int Max) CarBandRange(MarketBand band) => band switch
    {
        MarketBand.Ordinary => SilverRange(Spec.cars.Ordinary),
        MarketBand.Desirable => SilverRange(Spec.cars.Desirable),
        MarketBand.Collector => SilverRange(Spec.cars.Collector),
        _ => (0, 0),
    };

    /// <summary>
    /// Spans the lowest Min to the highest Max whatever the order of the bands: 50 to 120 minutes
    /// give 25,000 to 60,000 Silver.
    /// </summary>
    public static (int Min, int Max) CarPriceRange()
    {
        MinuteBand[] bands = [Spec.cars.Ordinary, Spec.cars.Desirable, Spec.cars.Collector];
        return SilverRange(new(bands.Min(band => band.Min), bands.Max(band => band.Max)));
    }

    /// <summary>
    /// Rounds to the nearest 50 Gold, with halves going up, and asks at least 50. A price of 36,000
    /// is 720 Gold, which becomes 700; 36,250 is 725, which becomes 750.
    /// </summary>
    public static int GoldDealerPrice(int referencePrice)
    {
        if (referencePrice < 1) return 0;
        long gold = referencePrice / SilverPerGold;
        return Math.Max(DealerGoldStep, Amounts.Clamp((gold + DealerGoldStep / 2) / DealerGoldStep * DealerGoldStep));
    }

    /// <summary>Each of the three conditions has a third of the price range, and the roll picks a place within it.</summary>
    public static float UsedListingShare(int condition, float roll01)
    {
        var range = Spec.market.ListingPriceShare;
        float step = (range.Max - range.Min) / 3;
        // With shares from 0.85 to 1.1, condition 1 and a roll of 0.5 give about 0.975.
        return range.Min + step * Math.Clamp(condition, 0, 2) + step * Maths.Clamp01(roll01);
    }

    public static int FullBuildSilver() => SilverForMinutes(Spec.build.FullBuildMinutes);

    /// <summary>
    /// Stages count from 1, and one outside the table costs 0. Stage 2 takes 0.2 of 120,000, which
    /// is 24,000.
    /// </summary>
    public static int StageSilver(int stage) =>
        stage < 1 || stage > StageCount ? 0 : Amounts.Nearest(Spec.build.StageShares[stage - 1] * FullBuildSilver(), 1);

    public static int RoundTen(double value) => Amounts.Clamp(Maths.RoundToInt(value / 10) * 10L);

    /// <summary>
    /// The cap is a share of the car's price alone. At 0.4, 0.15 and 0.55 it takes hold once
    /// upgrades cost more than the car: 30,000 with 40,000 spent comes to 18,000 but pays 16,500.
    /// </summary>
    public static int CarSaleShare(int referencePrice, long upgradeSilverSpent)
    {
        var resale = Spec.resale;
        double worth = referencePrice * AsWritten(resale.CarShare) + Math.Max(0, upgradeSilverSpent) * AsWritten(resale.UpgradeShare);
        return RoundTen(Math.Min(worth, referencePrice * AsWritten(resale.CapShare)));
    }

    public static int LooksSaleShare(long looksShopValue) => RoundTen(Math.Max(0, looksShopValue) * AsWritten(Spec.resale.LooksShare));

    /// <summary>
    /// Looks are added after the cap, so they can lift the sale above it; a stripped car gets
    /// nothing for them.
    /// </summary>
    public static int SalePrice(int referencePrice, long upgradeSilverSpent, long looksShopValue, bool stripped) =>
        Amounts.Sum(CarSaleShare(referencePrice, upgradeSilverSpent), stripped ? 0 : LooksSaleShare(looksShopValue));

    public static int BuybackPrice(int salePrice) => Amounts.Nearest((1 + Spec.resale.BuybackPremium) * salePrice, 10);

    public static int CouponDiscountPercent(int count) => Math.Clamp(count, 0, MaxCoupons) * 100 / MaxCoupons;

    /// <summary>
    /// Works from the count, not the rounded percentage. The double keeps a high price from
    /// overflowing when multiplied: 10,000 with 3 coupons leaves 2,500.
    /// </summary>
    public static int PriceAfterCoupons(int price, int count) =>
        Maths.RoundToInt((double)Math.Max(0, price) * (MaxCoupons - Math.Clamp(count, 0, MaxCoupons)) / MaxCoupons);

    public static int WorkshopPointsForMinutes(float minutes) => Amounts.Nearest(Math.Max(0, minutes) * WorkshopTuning.PerMinute, 1);

    public static int WorkshopPointsToCover(int silverPrice) => StepsToCover(silverPrice, SilverPerWorkshopPoint);

    public static int SilverAfterWorkshopPoints(int silverPrice, int points) =>
        Amounts.Clamp(silverPrice - (long)SilverPerWorkshopPoint * Math.Max(0, points));

    /// <summary>As many points as cover the price, and no more than the wallet holds.</summary>
    public static int DefaultWorkshopPoints(int silverPrice, int walletPoints) =>
        Math.Min(WorkshopPointsToCover(silverPrice), Math.Max(0, walletPoints));

    /// <summary>
    /// The last row that matches wins, so rows must be in rising FromOrder. With the default rows,
    /// order 284 pays 350 and 285 pays 450.
    /// </summary>
    public static int FirstWinWorkshopBonus(int eventOrder)
    {
        if (WorkshopTuning.FirstWinBonuses is not { } rows) return 0;
        int points = 0;
        foreach (var row in rows)
        {
            // A null row compares as false, so its Points are not read.
            if (row?.FromOrder <= eventOrder) points = row.Points;
        }
        return Math.Max(0, points);
    }

    /// <summary>
    /// Division that rounds up without adding step to amount, which could overflow. The step must
    /// be at least 1, as the callers ensure.
    /// </summary>
    static int StepsToCover(int amount, int step) => amount < 1 ? 0 : (amount - 1) / step + 1;

    // A plain widening turns 0.4f into 0.4000000059, which would tip every exact half upwards.
    static double AsWritten(float share) => Math.Round((double)share, 6);
}

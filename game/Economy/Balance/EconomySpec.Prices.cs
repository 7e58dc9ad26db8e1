/*
 * Holds the default figures for car prices, builds, cosmetics, the used market, resale and the
 * store. A MinuteBand is in minutes and becomes Silver through EconomyFormulas.SilverForMinutes,
 * so a change to SilverPerMinute moves those prices together. Fields named for Silver or Gold are
 * amounts already and do not follow that rate.
 */
namespace Vantor.Economy;

public sealed partial class EconomySpec
{
    /// <summary>
    /// At 500 Silver a minute, Ordinary runs from 25,000 to 37,500 and Collector ends at 60,000.
    /// </summary>
    public sealed class CarPrices
    {
        public MinuteBand Ordinary = new(50, 75);
        public MinuteBand Desirable = new(80, 100);
        public MinuteBand Collector = new(110, 120);
        public float MaxSpread = 2.4f;    // reference
        public IntRange DealerGold = new(500, 1200);    // reference
    }

    public sealed class Build
    {
        public int FullBuildMinutes = 240;
        /// <summary>
        /// One share per stage, in order; the length sets StageCount. The shares add up to 1, so
        /// the stages of a 120,000 build cost 12,000, 24,000, 36,000 and 48,000.
        /// </summary>
        public float[] StageShares = [0.1f, 0.2f, 0.3f, 0.4f];
        public IntRange FirstPartSilver = new(1000, 2500);    // reference
        public int MaintenanceSilver = 500;
        public bool FlatAcrossCars = true;    // reference
    }

    /// <summary>Stickers, spoilers and exhausts are priced from here; the other bands are for reference.</summary>
    public sealed class Cosmetics
    {
        public MinuteBand Paint = new(2, 5);
        public MinuteBand CommonRims = new(10, 10);
        public MinuteBand DesirableRims = new(20, 20);
        public MinuteBand BodyPart = new(15, 15);
        public MinuteBand FullKit = new(35, 35);
        public MinuteBand Tyres = new(6, 12);
        public MinuteBand SteeringWheels = new(6, 12);
        public MinuteBand Hangers = new(2, 4);
        public MinuteBand Stickers = new(1, 2);
        public IntRange StickerVinylSilver = new(500, 1000);
        public int StickerPriceSteps = 6;
        public float StickerEngravedMultiplier = 1.5f;
        public float StickerChromeMultiplier = 2;
        public float MaxCategorySpread = 2;
        /// <summary>
        /// SpoilerPrice uses only Min: 15 minutes give 7,500 Silver.
        /// </summary>
        public MinuteBand Spoilers = new(15, 15);
        public MinuteBand Exhausts = new(10, 10);
        public FloatRange SpendShareAfterD7 = new(0.15f, 0.3f);
    }

    public sealed class Market
    {
        public int UsedSlots = 6;
        public int RefreshHours = 24;    // reference
        /// <summary>
        /// UsedListingShare splits this range into thirds, one for each condition.
        /// </summary>
        public FloatRange ListingPriceShare = new(0.85f, 1.1f);
        public float WishlistWeight = 3;
        public int MaxDaysUnlisted = 10;
        /// <summary>
        /// Used only while no valid remote value is active; see RemoteTuning.TodaysFindDiscount.
        /// </summary>
        public float TodaysFindDiscount = 0.25f;
        public int FirstMarketMaxCheapestSilver = 22000;
    }

    public sealed class Resale
    {
        public float CarShare = 0.4f;
        public float UpgradeShare = 0.15f;
        /// <summary>
        /// Equals CarShare plus UpgradeShare, so upgrades stop adding to the sale once their cost
        /// passes the car's price. Changing one of the three moves that point.
        /// </summary>
        public float CapShare = 0.55f;    // of the car's price, for car and upgrades together
        public float LooksShare = 0.4f;
        public bool AllowStripBeforeSale = true;    // reference
        public int BuybackHours = 24;
        /// <summary>
        /// Added on top of the sale price: a car sold for 15,000 costs 18,750 to buy back.
        /// </summary>
        public float BuybackPremium = 0.25f;
    }

    /// <summary>Only the Gold for a level is paid from here; the rest is for reference.</summary>
    public sealed class Store
    {
        public int FounderGold = 200;
        public int LevelUpGold = 10;
        public IntRange PremiumPaintGold = new(100, 200);
        public IntRange PremiumRimsGold = new(200, 350);
        public IntRange PremiumAeroGold = new(150, 300);
        public IntRange PremiumKitGold = new(400, 700);
        public IntRange AppearanceSetGold = new(700, 1000);
        public bool HonestBundleValue = true;
    }
}

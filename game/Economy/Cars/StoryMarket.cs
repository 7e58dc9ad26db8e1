/*
 * Prices and sells used cars, and keeps the wishlist that the rotation draws on. A listing stores
 * a share of the dealer price in thousandths, not a price, so RegularUsedPrice follows the dealer
 * and UsedPrice then takes off today's discount. TryBuyUsed pays, adds the car, gives it the
 * listing's look and takes the listing off the market. UsedListings is the way in for readers,
 * since it deals the day's cars first.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>Where cars are bought: a few used ones each day for Silver, and any model new for Gold.</summary>
public static partial class StoryMarket
{
    const int UsedPriceStep = 250;    // Silver

    public static event Action? MarketRotated;
    public static event Action? WishlistChanged;

    public static EconomySpec.Market Rules => EconomyFormulas.Spec.market;

    public static IReadOnlyList<UsedCarListing> UsedListings
    {
        get
        {
            EnsureUsedRotation();
            return Data.usedMarket;
        }
    }

    /// <summary>Today's find, until it is sold.</summary>
    public static UsedCarListing? DailyDealListing => UsedListings.FirstWhere(true, static (listing, deal) => listing.dailyDeal == deal);

    public static int TodaysFindPercent => Maths.RoundToInt(RemoteTuning.TodaysFindDiscount * 100);
    public static WheelDefinition? SafeFirstWheel => ContentRegistry.DefaultWheel;

    static StorySaveData Data => StorySave.Data;

    /// <summary>
    /// Goes through UsedListings, so after a change of day the new cars are dealt first and a
    /// listing from yesterday is refused.
    /// </summary>
    public static bool IsForSale(UsedCarListing listing) => listing != null && UsedListings.Contains(listing);

    public static bool IsDailyDeal(UsedCarListing? listing) => listing is { dailyDeal: true };

    public static string ConditionName(UsedCondition condition) => condition switch
    {
        UsedCondition.Rough => "ROUGH",
        UsedCondition.Fair => "FAIR",
        _ => "CLEAN",
    };

    /// <summary>
    /// The listing's own wear seed goes into both the photo and the bought car, so the buyer gets
    /// the wear that was shown.
    /// </summary>
    public static VehicleWearSettings ListingWear(UsedCarListing listing) => listing?.condition switch
    {
        null => VehicleWearSettings.Clean,
        UsedCondition.Rough => VehicleWearSettings.Uniform(dirt: 0.75f, scratches: 0.5f, rust: 0.3f, listing.wearSeed),
        UsedCondition.Fair => VehicleWearSettings.Uniform(dirt: 0.45f, scratches: 0.25f, rust: 0.08f, listing.wearSeed),
        _ => VehicleWearSettings.Uniform(dirt: 0.15f, scratches: 0, rust: 0, listing.wearSeed),
    };

    public static int RoundTo(float value, int step) => StoryPricing.RoundTo(value, step);

    public static int ListingPrice(CarDefinition car, int sharePermille) => ShareOf(StoryPricing.DealerPrice(car), sharePermille);

    public static int RegularUsedPrice(UsedCarListing? listing) =>
        listing != null && ContentRegistry.GetCarById(listing.carId) is { } car ? ListingPrice(car, listing.priceSharePermille) : 0;

    public static int UsedPrice(UsedCarListing? listing)
    {
        int regular = RegularUsedPrice(listing);
        // The discount comes off the rounded price, and the result is rounded again: 12000 with a
        // discount of 0.25 becomes 9000. A price of 0, for an unknown model, stays 0.
        return regular > 0 && IsDailyDeal(listing) ? RoundTo((1 - RemoteTuning.TodaysFindDiscount) * regular, UsedPriceStep) : regular;
    }

    /// <summary>
    /// The share at roll 0 of that condition.
    /// </summary>
    public static int LowestSharePermille(UsedCondition condition) => SharePermille(condition, 0);

    public static int LowestListingPrice(int referencePrice) => ShareOf(referencePrice, LowestSharePermille(UsedCondition.Rough));

    /// <summary>The new car, unless the listing is gone or cannot be paid for.</summary>
    public static OwnedCarData? TryBuyUsed(UsedCarListing listing, int approvedGold = 0)
    {
        if (!IsForSale(listing) || ContentRegistry.GetCarById(listing.carId) is not { } model) return null;
        // Split into Silver and Gold before paying, because the car records both amounts and
        // paying changes the balance that the split depends on.
        var quote = SilverCover.Quote(UsedPrice(listing), CurrencyFlow.UsedCar);

        using var scope = SaveCoordinator.BeginMutation(SaveReason.UsedCarPurchase);
        // A refusal returns before a car is added, and the listing stays on sale.
        if (!SilverCover.TrySpend(quote.Price, CurrencyFlow.UsedCar, model.Id, approvedGold)) return null;
        var car = CarInventory.AddCar(model.Id, CarAcquisitionSource.Used, quote.Silver, quote.Gold);
        ApplyCosmetics(car, model, listing.paintColorId, listing.paintPresetId, listing.wheelId, ListingWear(listing));
        // Selling the last listing leaves the list empty, which makes the next read of
        // UsedListings deal new cars on the same day.
        Data.usedMarket.Remove(listing);
        StorySave.Save();
        scope.Complete();
        return car;
    }

    public static bool IsWishlisted(string? carId) => !string.IsNullOrEmpty(carId) && Data.marketWishlist.Contains(carId);

    /// <summary>True when the model is on the list afterwards.</summary>
    public static bool ToggleWishlist(string? carId)
    {
        if (string.IsNullOrEmpty(carId)) return false;
        // The listings already dealt stay as they are; the next deal is the first to use the
        // changed list.
        bool wished = Data.marketWishlist.Toggle(carId);
        StorySave.Save();
        WishlistChanged.Raise();
        return wished;
    }

    /// <summary>
    /// A share of 0.6 is stored as 600.
    /// </summary>
    internal static int SharePermille(UsedCondition condition, float roll01) =>
        Maths.RoundToInt(EconomyFormulas.UsedListingShare((int)condition, roll01) * 1000);

    /// <summary>
    /// Multiplied as long, since 3000000 at 800 thousandths passes the range of int before the
    /// division. A price of 20000 at 600 gives 12000, already a multiple of the step.
    /// </summary>
    static int ShareOf(int price, int permille) => RoundTo((long)permille * price / 1000f, UsedPriceStep);

    static void ApplyCosmetics(
        OwnedCarData car, CarDefinition model, string? colorId, string presetId, string? wheelId, VehicleWearSettings wear)
    {
        // The store is addressed by model, so without this scope the look could land on another
        // car of the same model. An empty paint id or an unknown wheel leaves that part of the new
        // car as it is.
        using var scope = CarLoadoutKey.Use(car);
        if (!string.IsNullOrEmpty(presetId)) GarageCustomizationStore.SetPaintPreset(model, presetId);
        if (!string.IsNullOrEmpty(colorId)) GarageCustomizationStore.SetPaintColor(model, colorId);
        if (ContentRegistry.GetWheelById(wheelId) is { } wheel) GarageCustomizationStore.SetSelectedWheel(model, wheel);
        GarageCustomizationStore.SetVehicleWear(model, wear);

        // Its rims become an item at once: fitting others before that would throw them away.
        RimInventory.Reconcile();
    }
}

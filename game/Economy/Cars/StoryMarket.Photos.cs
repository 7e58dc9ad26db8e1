/*
 * Describes the pictures of cars on offer, for the preview renderer. Dealer cars stand in a
 * showroom. Used cars get their own paint, wheel and wear, and either a stage drawn from the
 * listing's seed or none for a cutout.
 */
using Vantor.Car.Preview;

namespace Vantor.Economy;

public static partial class StoryMarket
{
    public static IReadOnlyList<CarPreviewAngle> DealerPhotoAngles => ShopPhotoAngles.Dealer;

    public static CarPreviewRequest DealerPhotoRequest(DealerTrim trim) => trim?.car == null
        ? default
        : new(trim.car, trim.wheel, LookOf(trim.preset, trim.color, trim.wheel), CarPreviewAngle.Default, showroom: true);

    /// <summary>The car where its seller has parked it.</summary>
    public static CarPreviewRequest UsedPhotoRequest(UsedCarListing? listing) => UsedRequest(listing, UsedStage(listing));

    public static CarPreviewRequest UsedCutoutRequest(UsedCarListing listing) => UsedRequest(listing, UsedStageLook.None);

    /// <summary>
    /// A seed of 0 means that none was stored, so one is derived from the listing; every other
    /// value is used as it is.
    /// </summary>
    public static UsedStageLook UsedStage(UsedCarListing? listing) => listing?.presentationSeed switch
    {
        null => UsedStageLook.None,
        0 => UsedStageLook.FromSeed(UsedMarketDraws.DerivedPresentationSeed(listing)),
        int seed => UsedStageLook.FromSeed(seed),
    };

    public static IReadOnlyList<CarPreviewAngle> UsedPhotoAngles(UsedCarListing listing) =>
        ShopPhotoAngles.ForListing(ListingPhotoSeed(listing));

    /// <summary>
    /// Hashing car, paint, wheel and market day keeps a listing's angles the same all day, with
    /// nothing stored for it.
    /// </summary>
    static int ListingPhotoSeed(UsedCarListing listing) =>
        listing == null ? 0 : (int)Fnv.Hash32($"{listing.carId}|{listing.paintColorId}|{listing.wheelId}|{Data.usedMarketDay}");

    static CarPreviewRequest UsedRequest(UsedCarListing? listing, UsedStageLook stage)
    {
        // A listing whose model is unknown gives the default request, like no listing at all.
        if (listing == null || ContentRegistry.GetCarById(listing.carId) is not { } car) return default;
        var wheel = ContentRegistry.GetWheelById(listing.wheelId) ?? car.StockWheel ?? SafeFirstWheel;
        var finish = PaintPresetCatalog.GetById(listing.paintPresetId);
        // The color is resolved against the preset found, not the stored preset id, so the two
        // belong together.
        var color = PaintColorCatalog.Resolve(finish.Id, listing.paintColorId);
        var look = LookOf(finish, color, wheel) with { Wear = ListingWear(listing) };
        return new(car, wheel, look, CarPreviewAngle.Default, stage: stage);
    }

    // The buyer finds the rims as the photo showed them, in the finish that they come in.
    static CarVisualCustomization LookOf(PaintPreset paint, PaintColor color, WheelDefinition? wheel)
    {
        var (rimFinish, rimColor, _) = RimInventory.NewSetLook(wheel);
        return new(paint, color, StanceSettings.Default, rimFinish, rimColor);
    }
}

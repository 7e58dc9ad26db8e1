using Vantor.Car.Preview;
using Vantor.Data;

namespace Vantor.Economy;

public static partial class StoryMarket
{
    public static IReadOnlyList<CarPreviewAngle> DealerPhotoAngles => ShopPhotoAngles.Dealer;

    public static CarPreviewRequest DealerPhotoRequest(DealerTrim trim) => trim?.car == null
        ? default
        : new(trim.car, trim.wheel, new(trim.preset, trim.color, StanceSettings.Default), CarPreviewAngle.Default, showroom: true);

    /// <summary>The car where its seller has parked it.</summary>
    public static CarPreviewRequest UsedPhotoRequest(UsedCarListing listing) => UsedRequest(listing, UsedStage(listing));

    public static CarPreviewRequest UsedCutoutRequest(UsedCarListing listing) => UsedRequest(listing, UsedStageLook.None);

    public static UsedStageLook UsedStage(UsedCarListing listing) => listing?.presentationSeed switch
    {
        null => UsedStageLook.None,
        0 => UsedStageLook.FromSeed(UsedMarketDraws.DerivedPresentationSeed(listing)),
        int seed => UsedStageLook.FromSeed(seed),
    };

    public static IReadOnlyList<CarPreviewAngle> UsedPhotoAngles(UsedCarListing listing) =>
        ShopPhotoAngles.ForListing(ListingPhotoSeed(listing));

    static int ListingPhotoSeed(UsedCarListing listing) =>
        listing == null ? 0 : (int)Fnv.Hash32($"{listing.carId}|{listing.paintColorId}|{listing.wheelId}|{Data.usedMarketDay}");

    static CarPreviewRequest UsedRequest(UsedCarListing listing, UsedStageLook stage)
    {
        if (ContentRegistry.GetCarById(listing?.carId) is not { } car) return default;
        var wheel = ContentRegistry.GetWheelById(listing.wheelId) ?? car.StockWheel ?? SafeFirstWheel;
        var finish = PaintPresetCatalog.GetById(listing.paintPresetId);
        var color = PaintColorCatalog.Resolve(finish.Id, listing.paintColorId);
        var look = new CarVisualCustomization(finish, color, StanceSettings.Default) { Wear = ListingWear(listing) };
        return new(car, wheel, look, CarPreviewAngle.Default, stage: stage);
    }
}

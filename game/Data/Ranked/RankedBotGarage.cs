/*
 * Writes a ranked opponent's car into the garage and performance stores under a prefix made from
 * the opponent's key. Dress opens the scope, fills the stores through SeedStores and hands the
 * open scope to the caller, who must close it.
 */
using Garage = Vantor.Data.GarageCustomizationStore;

namespace Vantor.Data;

/// <summary>Dresses a car as a ranked opponent's, under a key of its own.</summary>
public static class RankedBotGarage
{
    public const string StorePrefixRoot = "ranked-bot::";

    public static string StorePrefixFor(RankedBotIdentity identity) => StoreScope.Prefix(StorePrefixRoot, identity?.key);

    /// <summary>Keep the result open while the car is spawned and raced.</summary>
    public static StoreScope Dress(RankedBotIdentity identity)
    {
        var scope = new StoreScope(StorePrefixFor(identity));
        // Must follow the opening of the scope, or the opponent's parts would be written under
        // whatever prefix was in force before.
        SeedStores(identity);
        return scope;
    }

    public static void SeedStores(RankedBotIdentity identity)
    {
        // Without a known car nothing is written, yet Dress still returns an open scope.
        if (identity?.ResolveCar() is not { } car) return;
        Garage.SetSelectedWheel(car, ContentRegistry.GetWheelById(identity.wheelId) ?? car.StockWheel);
        Garage.SetPaintPreset(car, identity.paintPresetId.OrIfEmpty(car.StockPaint.Id));
        Garage.SetPaintColor(car, identity.paintColorId.OrIfEmpty(car.StockPaintColor.Id));
        Garage.SetRimFinish(car, identity.rimFinishId);
        Garage.SetRimColor(car, identity.rimColorId);
        Garage.SetStanceSettings(car, identity.ResolveStance());
        Garage.SetSelectedMuffler(car, identity.ResolveMuffler());
        Garage.SetSelectedExhaust(car, ContentRegistry.GetExhaustById(identity.exhaustId) ?? FactoryParts.Exhaust(car));
        Garage.SetSelectedSpoiler(car, ResolveSpoiler(identity.spoilerId, car));
        // Emptied outright, as the other slots are all set, so that nothing from an earlier
        // seeding under this key shows on the car.
        Garage.SetDecals(car, []);
        CarPerformanceStore.SetPurchased(car, CarUpgradePlan.For(car).InstalledAt(identity.performanceStage).Select(part => part.Id));
    }

    public static SpoilerDefinition? ResolveSpoiler(string id, CarDefinition car) =>
        FactoryParts.SpoilerUnless(ContentRegistry.GetSpoilerById(id), car);
}

namespace Vantor.Car.Preview;

// Without a car, each of these gives the empty request.
public readonly partial struct CarPreviewRequest
{
    /// <summary>A car as the player has set it up.</summary>
    public static CarPreviewRequest ForLocalSetup(CarDefinition? car) => car == null ? default : new(
        car, GarageCustomizationStore.GetSelectedWheel(car), GarageCustomizationStore.GetVisualCustomization(car), CarPreviewAngle.Default,
        GarageCustomizationStore.GetDecals(car), GarageCustomizationStore.GetSelectedExhaust(car),
        GarageCustomizationStore.GetSelectedSpoiler(car), overrideSpoiler: true,
        bodyState: GarageCustomizationStore.GetBodyState(car),
        exhaustFinish: GarageCustomizationStore.GetSelectedExhaustFinish(car),
        fabricationState: GarageCustomizationStore.GetFabricationState(car));

    /// <summary>One of the player's cars in its own look, even if another of the same model is the active one.</summary>
    public static CarPreviewRequest ForOwnedCar(OwnedCarData? owned)
    {
        if (owned == null || ContentRegistry.GetCarById(owned.carId) is not { } car) return default;
        using var loadout = CarLoadoutKey.Use(owned);
        return ForLocalSetup(car);
    }

    /// <summary>A model as it stands in the player's garage, whichever car they drive now.</summary>
    public static CarPreviewRequest ForPlayersBuild(CarDefinition car) =>
        CarInventory.OfModel(car?.Id) is { } owned ? ForOwnedCar(owned) : ForLocalSetup(car);

    /// <summary>A driver's own car as built; any other as it left the factory, in the driver's colours.</summary>
    public static CarPreviewRequest ForBotDriver(BotDriverDefinition? driver, CarDefinition car) =>
        car != null && BotCarSetup.UsesAuthoredLoadout(driver, car) ? ForLivery(driver!, car) : ForStockCar(car, driver);

    /// <summary>Any car with all of a driver's parts and paint. Body work only fits the driver's own.</summary>
    public static CarPreviewRequest ForLivery(BotDriverDefinition driver, CarDefinition? car) => car == null ? default : new(
        car, driver.ResolveWheel(car), driver.ResolveVisualCustomization(car), CarPreviewAngle.Default, driver.Decals,
        driver.ResolveExhaust(car), driver.ResolveSpoiler(car), overrideSpoiler: true,
        bodyState: BotCarSetup.UsesAuthoredLoadout(driver, car) ? driver.BodyState : null,
        exhaustFinish: driver.ResolveExhaustFinish(car), fabricationState: driver.FabricationState);

    public static CarPreviewRequest ForStockCar(CarDefinition? car, BotDriverDefinition? driver = null)
    {
        if (car == null) return default;
        PaintPreset paint = driver?.ResolvePaintPreset(car) ?? car.StockPaint, rimFinish = RimFinishCatalog.GetById(driver?.RimFinishId);
        string colorId = string.IsNullOrEmpty(driver?.PaintColorId) ? car.StockPaintColor.Id : driver.PaintColorId;
        var look = new CarVisualCustomization(
            paint, PaintColorCatalog.Resolve(paint.Id, colorId), StanceSettings.Default,
            rimFinish, RimColorCatalog.Resolve(rimFinish.Id, driver?.RimColorId));
        return new(
            car, car.StockWheel, look, CarPreviewAngle.Default,
            exhaust: car.StockExhaust ?? ContentRegistry.DefaultExhaust, spoiler: car.StockSpoiler, overrideSpoiler: true);
    }

    public static CarPreviewRequest ForStarterOffer(StarterCarOffer offer, UsedStageLook stage) => offer?.Car == null ? default : new(
        offer.Car, offer.ResolveWheel(), offer.ResolveVisualCustomization(), CarPreviewAngle.Default, offer.Decals,
        offer.ResolveExhaust(), offer.ResolveSpoiler(), overrideSpoiler: true, bodyState: offer.BodyState, stage: stage,
        fabricationState: offer.FabricationState);
}

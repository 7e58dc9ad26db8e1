/*
 * Connects driver definitions with the garage, so that a rival's car can be dressed like a
 * player's. The selected driver is remembered by id in the preferences, and each driver gets a
 * store prefix of their own. An authoring session opens the store, seeds it from the driver, and
 * later reads the result back into the driver's fields. Writing the definition out is a separate
 * request through AuthoringAssetSave.
 */
namespace Vantor.Data;

/// <summary>Lets the game's makers dress a rival's car in the garage.</summary>
public static class BotLoadoutDebug
{
    public const string StorePrefixRoot = "bot-authoring::";
    public const string SelectedDriverKey = "bot_loadout_debug_selected_driver_v1";

    public static string SelectedDriverId
    {
        get => Preferences.GetString(SelectedDriverKey);
        set => Preferences.SetString(SelectedDriverKey, value);
    }

    public static BotDriverDefinition? SelectedDriver => ContentRegistry.GetBotDriverById(SelectedDriverId);

    public static CarDefinition? GetCar(BotDriverDefinition? driver) => driver?.PreferredCar;

    public static string GetCarId(BotDriverDefinition? driver) => GetCar(driver)?.Id ?? "";

    public static void SetCar(BotDriverDefinition? driver, CarDefinition car)
    {
        // A null car is ignored, so a driver's car can be replaced here but not cleared.
        if (car != null) driver?.SetGarageCar(car);
    }

    public static string StorePrefixFor(BotDriverDefinition? driver) => StoreScope.Prefix(StorePrefixRoot, driver?.Id);

    /// <summary>
    /// The caller owns the scope and has to dispose of it, as BotCarSetup does with a using
    /// declaration.
    /// </summary>
    public static StoreScope OpenStore(BotDriverDefinition driver) => new(StorePrefixFor(driver));

    /// <summary>
    /// Neither seeding nor saving opens a scope; both act on the store as the caller has set it.
    /// </summary>
    public static void SeedGarageStore(BotDriverDefinition? driver) => driver?.WriteToGarageStore();

    public static void SaveGarageStore(BotDriverDefinition? driver, CarDefinition car) => driver?.ReadFromGarageStore(car);
}

/// <summary>Where authoring code asks for a changed definition to be written back. In the game nobody listens.</summary>
public static class AuthoringAssetSave
{
    public static event Action<Asset> Requested;

    public static void Save(Asset asset) => Requested?.Invoke(asset);
}

/*
 * Carries a starter offer's look into the garage store and back. OpenStore makes a scope whose
 * prefix depends on the offer's car, SeedGarageStore writes the look out, and SaveGarageStore
 * reads it into the offer and saves the lineup.
 */
namespace Vantor.Data;

/// <summary>Lets the game's makers dress a starter car in the garage.</summary>
public static class StarterLoadoutDebug
{
    public const string StorePrefixRoot = "starter-authoring::";
    public const string SelectedCarKey = "starter_loadout_debug_selected_car_v1";

    public static string SelectedCarId
    {
        get => Preferences.GetString(SelectedCarKey);
        set => Preferences.SetString(SelectedCarKey, value);
    }

    /// <summary>
    /// Null when the lineup is missing, the stored id is empty or no offer has that car.
    /// </summary>
    public static StarterCarOffer? SelectedOffer => ContentRegistry.StarterCarLineup?.Find(SelectedCarId);

    public static string StorePrefixFor(StarterCarOffer? offer) => StoreScope.Prefix(StorePrefixRoot, offer?.Car?.Id);

    public static StoreScope OpenStore(StarterCarOffer offer) => new(StorePrefixFor(offer));

    public static void SeedGarageStore(StarterCarOffer? offer) => offer?.WriteToGarageStore();

    public static void SaveGarageStore(StarterCarOffer? offer)
    {
        if (offer is { IsValid: true }) StarterCarLineup.SaveFromGarage(offer, "[StarterLoadoutDebug]");
    }
}

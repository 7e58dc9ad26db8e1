/*
 * Picks the car to show while the player owns none, and passes the authored one to and from the
 * garage store for editing.
 */
namespace Vantor.Story;

/// <summary>The car that stands behind the menus until the player owns one.</summary>
public static class SplashDisplayCar
{
    public const string StorePrefix = "splash-authoring::";

    public static bool IsActive => CarInventory.OwnedCars.Count == 0;
    public static StarterCarOffer? Authored => ContentRegistry.StarterCarLineup?.SplashCar;
    public static string AuthoredCarId => Authored?.Car?.Id ?? "";
    /// <summary>
    /// An invalid authored offer gives way to the first starter offer; with no offers at all the
    /// result is null.
    /// </summary>
    public static StarterCarOffer? Offer => Authored is { IsValid: true } ? Authored : StoryStarterCars.GetStarterOffers().FirstOrDefault();

    public static void SetCar(CarDefinition car)
    {
        // Authored is read from StarterCarLineup, so once this test is passed the lineup is known
        // to exist for the save below.
        if (car == null || Authored == null) return;
        Authored.SetAuthoredCar(car);
        ContentRegistry.StarterCarLineup!.SaveAuthoringChange();
    }

    public static void SeedGarageStore() => Authored?.WriteToGarageStore();

    public static void SaveGarageStore() => StarterCarLineup.SaveFromGarage(Authored!, "[SplashDisplayCar]");
}

namespace Vantor.Data;

/// <summary>The cars offered to a new player, and the one that the menus show until they own one.</summary>
public sealed class StarterCarLineup : Asset
{
    public const string ResourcesPath = "StarterCarLineup";

    public List<StarterCarOffer> offers = [];
    public StarterCarOffer splashCar = new();

    public IReadOnlyList<StarterCarOffer> Offers => offers ??= [];
    public StarterCarOffer SplashCar => splashCar ??= new();

    public StarterCarOffer? Find(string carId) =>
        string.IsNullOrEmpty(carId) ? null : Offers.FirstOrDefault(offer => offer?.Car?.Id == carId);

    public void SaveAuthoringChange() => AuthoringAssetSave.Save(this);

    /// <summary>Takes what was done in the garage back into an offer.</summary>
    internal static void SaveFromGarage(StarterCarOffer offer, string logTag)
    {
        if (ContentRegistry.StarterCarLineup is not { } lineup)
        {
            Log.Warning($"{logTag} The starter car lineup is missing, so the change was not saved. Create content/{ResourcesPath}.json.");
            return;
        }
        if (!offer.IsValid) return;
        offer.ReadFromGarageStore();
        lineup.SaveAuthoringChange();
    }
}

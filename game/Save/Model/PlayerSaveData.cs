using Vantor.Story;

namespace Vantor.Save;

/// <summary>All of a player's progress. Field names and their order, here and in every section, are the stored format.</summary>
public sealed class PlayerSaveData
{
    public PlayerProfileSaveData profile = new();
    public StorySaveData story = new();
    public GarageCustomizationSave garageCustomization = new();
    public CarPerformanceSave performance = new();
    public ClubSaveData club = new();
    public RimShopState rimShop = new();
    public LocalRecordSaveData records = new();
    public OnboardingSaveData onboarding = new();
    public PlayerStatsSaveData stats = new();

    /// <summary>Holds progress worth protecting.</summary>
    public bool IsEstablished =>
        story.initialized || story.ownedCars.Count > 0 || club.gold > 0 || club.permanentEntitlementIds.Count > 0;

    internal PlayerSaveData Clone() => (PlayerSaveData)MemberwiseClone();

    /// <summary>Supplies every section and list that a stored text left out.</summary>
    public void Normalize()
    {
        (profile ??= new()).Normalize();
        (story ??= new()).Normalize();
        (garageCustomization ??= new()).Normalize();
        (performance ??= new()).Normalize();
        (club ??= new()).Normalize();
        (rimShop ??= new()).Normalize();
        (records ??= new()).Normalize();
        (onboarding ??= new()).Normalize();
        (stats ??= new()).Normalize();
    }
}

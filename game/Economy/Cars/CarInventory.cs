using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The cars that the player owns.</summary>
public static class CarInventory
{
    public static IReadOnlyList<OwnedCarData> OwnedCars => StorySave.Data.ownedCars;

    /// <summary>The car that the player drives: the chosen one, else the first; null before the first car.</summary>
    public static OwnedCarData ActiveCar => Find(StorySave.Data.activeCarInstanceId) ?? OwnedCars.FirstOrDefault();

    public static OwnedCarData Find(string instanceId) => OwnedCars.FirstOrDefault(car => car?.instanceId == instanceId);
}

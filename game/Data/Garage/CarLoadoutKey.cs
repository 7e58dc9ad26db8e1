using Vantor.Story;

namespace Vantor.Data;

/// <summary>
/// Decides under which key a car's look and build are kept: "#" and its instance id for the player's own car,
/// a prefix and the model's id while content is being dressed, and otherwise the model's id alone.
/// </summary>
public static class CarLoadoutKey
{
    public const string InstanceMarker = "#";

    const string Unresolved = "\0";

    static string? scopedKey, scopedCarId;
    static (string? InstanceId, string? CarId, string Key) active = (Unresolved, null, "");
    static (string InstanceId, string Key) picked;

    static CarLoadoutKey() => GameLoop.Resetting += InvalidateCache;

    public static string AuthoringPrefix { get; set; } = "";

    public static string For(CarDefinition? car)
    {
        if (car == null) return "";
        if (!string.IsNullOrEmpty(AuthoringPrefix)) return AuthoringPrefix + car.Id;
        if (scopedKey != null && scopedCarId == car.Id) return scopedKey;
        FollowActiveCar();
        return active.CarId == car.Id ? active.Key : PickedKey(car) ?? car.Id;
    }

    public static string ForInstance(string? instanceId) => InstanceMarker + instanceId;

    public static string? InstanceIdFor(CarDefinition car) => For(car) is ['#', .. string instanceId] ? instanceId : null;

    /// <summary>Addresses an owned car other than the active one, until the scope is cleared.</summary>
    public static void SetScope(OwnedCarData? owned) =>
        (scopedKey, scopedCarId) = string.IsNullOrEmpty(owned?.instanceId) ? default : (ForInstance(owned.instanceId), owned.carId);

    public static void ClearScope() => SetScope(null);

    /// <summary>Addresses an owned car until the result is disposed. Scopes nest.</summary>
    public static Scope Use(OwnedCarData? owned)
    {
        if (string.IsNullOrEmpty(owned?.instanceId)) return default;
        var scope = new Scope(scopedKey, scopedCarId);
        SetScope(owned);
        return scope;
    }

    public static void ForgetActive() => active = (Unresolved, null, "");

    public static void InvalidateCache()
    {
        AuthoringPrefix = "";
        picked = default;
        ClearScope();
        ForgetActive();
    }

    public static void CopyLoadout(OwnedCarData source, OwnedCarData target)
    {
        if (source == null || target == null) return;
        GarageCustomizationStore.CopyEntry(ForInstance(source.instanceId), ForInstance(target.instanceId));
        CarPerformanceStore.CopyEntry(ForInstance(source.instanceId), ForInstance(target.instanceId));
    }

    public static void ForgetLoadout(OwnedCarData? owned)
    {
        if (string.IsNullOrEmpty(owned?.instanceId)) return;
        GarageCustomizationStore.DeleteEntry(ForInstance(owned.instanceId));
        CarPerformanceStore.DeleteEntry(ForInstance(owned.instanceId));
    }

    /// <summary>Another of the player's cars, picked for a run, is driven as it stands in the garage. A lent one is not theirs.</summary>
    static string? PickedKey(CarDefinition car)
    {
        if (car != SelectionState.SelectedCar || StoryRaceContext.Active is { LoanerCar: not null }) return null;
        if (CarInventory.OfModel(car.Id) is not { instanceId.Length: > 0 } owned) return null;
        if (owned.instanceId != picked.InstanceId) picked = (owned.instanceId, ForInstance(owned.instanceId));
        return picked.Key;
    }

    static void FollowActiveCar()
    {
        string? instanceId = StorySave.Data.activeCarInstanceId;
        if (string.IsNullOrEmpty(instanceId)) instanceId = CarInventory.ActiveCar?.instanceId;
        if (instanceId == active.InstanceId) return;
        string? carId = string.IsNullOrEmpty(instanceId) ? null : CarInventory.GetByInstanceId(instanceId)?.carId;
        active = (instanceId, carId, ForInstance(instanceId));
    }

    /// <summary>Puts back the scope that was in force before it.</summary>
    public readonly struct Scope(string? previousKey, string? previousCarId) : IDisposable
    {
        readonly bool entered = true;

        public void Dispose()
        {
            if (entered) (scopedKey, scopedCarId) = (previousKey, previousCarId);
        }
    }
}

using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The cars that the player owns. Two of one model are two cars, each with its own look and build.</summary>
public static class CarInventory
{
    static readonly Random PlateSerials = new();

    public static event Action? Changed;

    public static IReadOnlyList<OwnedCarData> OwnedCars => Data.ownedCars;
    public static int Count => OwnedCars.Count;

    /// <summary>The car that the player drives: the chosen one, else the first.</summary>
    public static OwnedCarData? ActiveCar => GetByInstanceId(Data.activeCarInstanceId) ?? FallbackCar(Data);

    public static CarDefinition? ActiveCarDefinition => DefinitionOf(ActiveCar);

    static StorySaveData Data => StorySave.Data;

    public static OwnedCarData? GetByInstanceId(string? instanceId) =>
        string.IsNullOrEmpty(instanceId) ? null : OwnedCars.FirstWhere(instanceId, static (car, id) => car.instanceId == id);

    public static OwnedCarData? FallbackCar(StorySaveData story) => story.ownedCars is [var first, ..] ? first : null;

    public static CarDefinition? DefinitionOf(OwnedCarData? car) => ContentRegistry.GetCarById(car?.carId);

    /// <summary>Where another car of the same model is being worked on, its parts would answer.</summary>
    public static T AskActiveCar<T>(Func<CarDefinition, T> ask)
    {
        using var scope = CarLoadoutKey.Use(ActiveCar);
        return ask(ActiveCarDefinition!);
    }

    /// <summary>After a run in another car, or a look at one.</summary>
    public static void SelectActiveCar()
    {
        if (ActiveCarDefinition is { } own) SelectionState.SelectedCar = own;
    }

    /// <summary>The player's car of that model: the active one, else the first.</summary>
    public static OwnedCarData? OfModel(string? carId) =>
        ActiveCar is { } active && active.carId == carId ? active : OwnedCars.FirstWhere(carId, static (car, id) => car.carId == id);

    public static bool OwnsModel(string carId) => CountOfModel(carId) > 0;

    public static int CountOfModel(string carId) => OwnedCars.CountWhere(carId, static (car, id) => car.carId == id);

    /// <summary>Puts a new car into the garage, with a number plate of its own.</summary>
    public static OwnedCarData AddCar(string carId, CarAcquisitionSource source, int paidSilver = 0, int paidGold = 0)
    {
        using var scope = SaveCoordinator.BeginMutation(SaveReason.Story);
        var car = Add(carId, source, paidSilver, paidGold);
        if (DefinitionOf(car) is { } model)
        {
            using (CarLoadoutKey.Use(car)) GarageCustomizationStore.SetLicensePlateText(model, LicensePlateText.RandomSerial(PlateSerials));
        }
        scope.Complete();
        return car;
    }

    /// <summary>A second car with the same look, build and parts.</summary>
    public static OwnedCarData? Duplicate(OwnedCarData car)
    {
        if (car == null) return null;
        var copy = Add(car.carId, car.source, car.paidSilver, car.paidGold);
        copy.upgradeSilverSpent = car.upgradeSilverSpent;
        CarLoadoutKey.CopyLoadout(car, copy);
        ItemInventory.CloneFittedItems(car.instanceId, copy.instanceId);
        StorySave.Save();
        return copy;
    }

    /// <summary>Scraps a car with its look and build; its parts go to storage.</summary>
    public static bool RemoveCar(string instanceId)
    {
        if (GetByInstanceId(instanceId) is not { } car) return false;
        CarLoadoutKey.ForgetLoadout(car);
        ItemInventory.UnfitAllFrom(instanceId);
        return Detach(car);
    }

    /// <summary>Takes a car out of the garage and keeps its look and build, so that it can come back.</summary>
    public static bool Detach(OwnedCarData? car)
    {
        if (car == null || !Data.ownedCars.Remove(car)) return false;
        if (Data.activeCarInstanceId == car.instanceId) Activate(FallbackCar(Data));
        Commit();
        return true;
    }

    public static void Restore(OwnedCarData car)
    {
        if (car == null || GetByInstanceId(car.instanceId) != null) return;
        Data.ownedCars.Add(car);
        Commit();
    }

    public static bool SetActive(string instanceId)
    {
        if (GetByInstanceId(instanceId) is not { } car) return false;
        Activate(car);
        Commit();
        return true;
    }

    /// <summary>Stores the fallback when the chosen car is gone.</summary>
    public static void ReconcileActiveCar()
    {
        string target = ActiveCar?.instanceId ?? "";
        if ((Data.activeCarInstanceId ?? "") == target) return;
        Data.activeCarInstanceId = target;
        Commit();
    }

    /// <summary>Upgrades raise what a car fetches when it is sold.</summary>
    public static void RecordUpgradeSpend(CarDefinition car, int silver)
    {
        if (silver < 1 || GetByInstanceId(CarLoadoutKey.InstanceIdFor(car)) is not { } owned) return;
        owned.upgradeSilverSpent = Amounts.Sum(owned.upgradeSilverSpent, silver);
        StorySave.Save();
    }

    public static OwnedCarData Add(string carId, CarAcquisitionSource source, int paidSilver = 0, int paidGold = 0)
    {
        var model = ContentRegistry.GetCarById(carId);
        var car = new OwnedCarData
        {
            instanceId = Guid.NewGuid().ToString("N"),
            carId = carId,
            source = source,
            acquiredUtcTicks = StoryClock.NowUtcTicks,
            paidSilver = Math.Max(0, paidSilver),
            paidGold = Math.Max(0, paidGold),
            referencePrice = StoryPricing.DealerPrice(model),
        };
        Data.ownedCars.Add(car);
        Data.activeCarInstanceId = ActiveCar!.instanceId;
        ContentLocks.LiftItem(Data, ItemKind.Spoiler, model?.FactoryWingId);
        PlayerStats.CountCarAcquired();
        StorySave.Save();
        EconomyTelemetry.CarAcquired(car);
        Changed.Raise();
        return car;
    }

    static void Activate(OwnedCarData? car)
    {
        Data.activeCarInstanceId = car?.instanceId ?? "";
        if (DefinitionOf(car) is { } model) SelectionState.SelectedCar = model;
    }

    static void Commit()
    {
        StorySave.Save();
        Changed.Raise();
    }
}

/*
 * Offers the first cars and opens a new profile with the one chosen. StartNewGame gives a car for
 * free; BuyFromMarketplace credits the savings, then runs StartNewGame and the payment in one
 * outer transaction. Within it, OpenProfile resets the save before HandOver adds the car and
 * writes its set-up. Both entry points refuse when a profile exists.
 */
using Vantor.App;

namespace Vantor.Story;

/// <summary>The used cars that a new game starts from, and the start itself.</summary>
public static class StoryStarterCars
{
    public const int StarterOfferCount = 3;
    public const string SavingsGrantId = "silver.savings.starter";

    public static readonly IReadOnlyList<string> StarterCarIds = ["Citizen", "Akira", "Pacifico"];

    public static int StartingCash => EconomyBalanceSettings.Instance.StartingCash;
    public static bool IsFirstRun => !StorySave.HasProfile;

    /// <summary>
    /// BuyFromMarketplace and OpenProfile both call this during one purchase; the shared grant id
    /// is what keeps it to a single credit.
    /// </summary>
    public static void CreditSavings() => StoryEconomy.AddCashOnce(SavingsGrantId, StartingCash, CurrencyFlow.Onboarding);

    /// <summary>The authored line-up, or plain cars when it has none.</summary>
    public static List<StarterCarOffer> GetStarterOffers()
    {
        List<StarterCarOffer> offers = [.. ContentRegistry.StarterCarLineup?.Offers.Where(offer => offer is { IsValid: true }) ?? []];
        if (offers.Count > 0) return offers;
        // Ids that the registry doesn't know are dropped, so the list may be shorter or empty.
        return [.. StarterCarIds.Select(ContentRegistry.GetCarById).Where(car => car != null).Select(car => new StarterCarOffer(car!))];
    }

    public static List<CarDefinition> GetStarterCars() => GetStarterOffers().ConvertAll(offer => offer.Car);

    public static StarterCarOffer? FindOffer(string? carId) => GetStarterOffers().Find(offer => offer.Car.Id == carId);

    /// <summary>Starts the career with a car that costs nothing.</summary>
    public static bool StartNewGame(string carId)
    {
        if (StorySave.HasProfile || ContentRegistry.GetCarById(carId) is not { } car) return false;
        SaveCoordinator.Transact(SaveReason.StarterCar, () =>
        {
            OpenProfile(car);
            HandOver(car);
            StoryMarket.EnsureUsedRotation();
            OnboardingStateMachine.NotifyStarterCarChosen();
            // Published after the commit, so listeners don't react to a start that is still open.
            SaveCoordinator.AfterCommit(() => TutorialEventBus.Publish(TutorialSignals.StarterCarChosen, car.Id));
        });
        return true;
    }

    /// <summary>A purchase that fails leaves nothing behind but the savings.</summary>
    public static bool BuyFromMarketplace(StarterCarOffer? offer)
    {
        if (offer?.Car == null || StorySave.HasProfile) return false;
        // Credited outside the transaction, so that the price can be checked against the savings
        // and they outlast a failed purchase.
        CreditSavings();
        return StoryEconomy.CanAfford(offer.MarketPrice) && SaveCoordinator.Transact(SaveReason.StarterCar, () =>
        {
            if (!StartNewGame(offer.Car.Id) || CarInventory.ActiveCar is not { } owned) return false;
            if (!StoryEconomy.TrySpend(offer.MarketPrice, CurrencyFlow.StarterCar, offer.Car.Id)) return false;
            owned.paidSilver = offer.MarketPrice;
            StorySave.Save();
            return true;
        });
    }

    static void OpenProfile(CarDefinition car)
    {
        var data = StorySave.Data;
        data.initialized = true;
        CreditSavings();
        // Must come before HandOver, whose car would be cleared otherwise.
        data.ownedCars.Clear();
        data.usedMarket.Clear();
        data.usedMarketDay = -1;
        data.starterCarId = car.Id;
        EarlyCareerReceipts.StampNewProfile();
        StorySave.Save();
    }

    static void HandOver(CarDefinition car)
    {
        var owned = CarInventory.AddCar(car.Id, CarAcquisitionSource.Starter, 0, 0);
        CarInventory.SetActive(owned.instanceId);
        using var playersStore = new StoreScope("");
        using var thisCar = CarLoadoutKey.Use(owned);
        // Must run while both scopes above are open. A car without an offer gets nothing written.
        FindOffer(car.Id)?.WriteToGarageStore();
    }
}

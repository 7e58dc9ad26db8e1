using Vantor.Data;
using Vantor.Story;

namespace Vantor.UI.Garage;

// While a pick view is on the stack, the garage dresses a rival's, a starter's or the title screen's car and not an owned one.
public sealed partial class GarageScreenView
{
    bool botSectionActive, starterSectionActive, splashSectionActive;
    BotDriverDefinition selectedBotDriver;
    StarterCarOffer selectedStarterOffer;

    public bool AuthoringLook => botSectionActive || starterSectionActive || splashSectionActive;
    public bool InAuthoring => AuthoringLook;

    static StarterCarOffer FirstStarterOffer => StoryStarterCars.GetStarterOffers().FirstOrDefault();

    public void SaveAuthoringIfActive()
    {
        if (botSectionActive) BotLoadoutDebug.SaveGarageStore(selectedBotDriver, SelectionState.SelectedCar);
        else if (starterSectionActive) StarterLoadoutDebug.SaveGarageStore(selectedStarterOffer);
        else if (splashSectionActive) SplashDisplayCar.SaveGarageStore();
    }

    static void BeginAuthoring(string prefix, CarDefinition car)
    {
        CarLoadoutKey.ClearScope();
        CarLoadoutKey.AuthoringPrefix = prefix;
        if (car != null) SelectionState.SelectedCar = car;
    }

    static void AuthorSplashCar(CarDefinition car)
    {
        BeginAuthoring(SplashDisplayCar.StorePrefix, car);
        SplashDisplayCar.SeedGarageStore();
    }

    void SyncAuthoringSection()
    {
        var wanted = (
            stack.Contains(GarageView.BotDriverPick), stack.Contains(GarageView.StarterCarPick), stack.Contains(GarageView.SplashCarPick));
        if (wanted == (botSectionActive, starterSectionActive, splashSectionActive)) return;
        EndAuthoring();
        (botSectionActive, starterSectionActive, splashSectionActive) = wanted;
        AuthoringUnlock.Active = AuthoringLook;
        if (botSectionActive) AuthorBot(BotLoadoutDebug.SelectedDriver ?? ContentRegistry.BotDrivers.FirstOrDefault());
        else if (starterSectionActive && IsIntroBackdrop) ShowIntroCar();
        else if (starterSectionActive) AuthorStarter(StarterLoadoutDebug.SelectedOffer ?? FirstStarterOffer);
        else if (splashSectionActive) AuthorSplashCar(SplashDisplayCar.Authored?.Car);
        SpawnPreviewCar(0);
    }

    void EndAuthoring()
    {
        if (!AuthoringLook) return;
        botSectionActive = starterSectionActive = splashSectionActive = AuthoringUnlock.Active = false;
        (CarLoadoutKey.AuthoringPrefix, selectedBotDriver, selectedStarterOffer) = ("", null, null);
        EnsureFocusedOwnedCar();
    }

    // The customer's.
    static void ShowIntroCar()
    {
        StarterCarOffer offer = SplashDisplayCar.Offer;
        BeginAuthoring(SplashDisplayCar.StorePrefix, offer?.Car);
        offer?.WriteToGarageStore();
    }

    void AuthorBot(BotDriverDefinition driver)
    {
        selectedBotDriver = driver;
        BeginAuthoring(BotLoadoutDebug.StorePrefixFor(driver), driver?.PreferredCar);
        BotLoadoutDebug.SeedGarageStore(driver);
    }

    void AuthorStarter(StarterCarOffer offer)
    {
        selectedStarterOffer = offer;
        BeginAuthoring(StarterLoadoutDebug.StorePrefixFor(offer), offer?.Car);
        StarterLoadoutDebug.SeedGarageStore(offer);
    }

    void FocusStarterOffer(StarterCarOffer offer, int slideDirection)
    {
        if (offer?.Car == null || IsSelectedStarter(offer) || (starterSelectionMode && IsIntroBackdrop)) return;
        StarterLoadoutDebug.SelectedCarId = offer.Car.Id;
        AuthorStarter(offer);
        SpawnPreviewCar(slideDirection);
    }

    void FocusBotDriver(BotDriverDefinition driver, int slideDirection)
    {
        if (driver == null || driver == selectedBotDriver) return;
        BotLoadoutDebug.SelectedDriverId = driver.Id;
        AuthorBot(driver);
        SpawnPreviewCar(slideDirection);
    }

    void FocusBotCar(CarDefinition car, int slideDirection)
    {
        BotLoadoutDebug.SetCar(selectedBotDriver, car);
        BotLoadoutDebug.SeedGarageStore(selectedBotDriver);
        if (car == SelectionState.SelectedCar) return;
        SelectionState.SelectedCar = car;
        SpawnPreviewCar(slideDirection);
    }

    void FocusSplashCar(CarDefinition car, int slideDirection)
    {
        if (car == null || car.Id == SplashDisplayCar.AuthoredCarId) return;
        SplashDisplayCar.SetCar(car);
        AuthorSplashCar(car);
        SpawnPreviewCar(slideDirection);
    }
}

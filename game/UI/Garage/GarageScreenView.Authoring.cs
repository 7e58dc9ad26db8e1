/*
 * Lets the garage's tools work on a car that the player need not own, by giving the loadout keys a
 * prefix in place of an owned car's scope. SyncAuthoringSection compares the view stack with the
 * current look, ends the old one and begins the new. Each look goes through BeginAuthoring first
 * and fills the garage store after it. The Focus methods change the driver, offer or car within a
 * look, and EndAuthoring hands the garage back to an owned car.
 */
using Vantor.Story;

namespace Vantor.UI.Garage;

// While a pick view is on the stack, the garage dresses a rival's, a starter's or the title screen's car and not an owned one.
public sealed partial class GarageScreenView
{
    AuthoredLook authoredLook;
    BotDriverDefinition? selectedBotDriver;
    StarterCarOffer? selectedStarterOffer;

    enum AuthoredLook { None, Rival, Starter, Splash }

    public bool AuthoringLook => authoredLook != AuthoredLook.None;
    public bool InAuthoring => AuthoringLook;

    static StarterCarOffer? FirstStarterOffer => StoryStarterCars.GetStarterOffers().FirstOrDefault();

    /// <summary>
    /// Each look saves through its own helper; without a look nothing is written.
    /// </summary>
    public void SaveAuthoringIfActive()
    {
        if (authoredLook == AuthoredLook.Rival) BotLoadoutDebug.SaveGarageStore(selectedBotDriver, SelectionState.SelectedCar);
        else if (authoredLook == AuthoredLook.Starter) StarterLoadoutDebug.SaveGarageStore(selectedStarterOffer);
        else if (authoredLook == AuthoredLook.Splash) SplashDisplayCar.SaveGarageStore();
    }

    /// <summary>
    /// Must come before the store is seeded or written, as all callers do. A null car leaves the
    /// selected car as it was.
    /// </summary>
    static void BeginAuthoring(string prefix, CarDefinition? car)
    {
        CarLoadoutKey.ClearScope();
        CarLoadoutKey.AuthoringPrefix = prefix;
        if (car != null) SelectionState.SelectedCar = car;
    }

    static void AuthorSplashCar(CarDefinition? car)
    {
        BeginAuthoring(SplashDisplayCar.StorePrefix, car);
        SplashDisplayCar.SeedGarageStore();
    }

    void SyncAuthoringSection()
    {
        // The whole stack is searched, so a look survives while deeper views such as paint are
        // open above its pick view. If several pick views are stacked, rival wins over starter,
        // and starter over splash.
        AuthoredLook wanted = stack.Contains(GarageView.BotDriverPick) ? AuthoredLook.Rival
            : stack.Contains(GarageView.StarterCarPick) ? AuthoredLook.Starter
            : stack.Contains(GarageView.SplashCarPick) ? AuthoredLook.Splash
            : AuthoredLook.None;
        if (wanted == authoredLook) return;
        // Has to precede the assignment below, because it resets the look, the prefix and the
        // unlock. When no look is wanted, it has already focused an owned car for the preview.
        EndAuthoring();
        authoredLook = wanted;
        AuthoringUnlock.Active = AuthoringLook;
        if (wanted == AuthoredLook.Rival) AuthorBot(BotLoadoutDebug.SelectedDriver ?? ContentRegistry.BotDrivers.FirstOrDefault());
        else if (wanted == AuthoredLook.Starter && IsIntroBackdrop) ShowIntroCar();
        else if (wanted == AuthoredLook.Starter) AuthorStarter(StarterLoadoutDebug.SelectedOffer ?? FirstStarterOffer);
        else if (wanted == AuthoredLook.Splash) AuthorSplashCar(SplashDisplayCar.Authored?.Car);
        Stage.SpawnPreviewCar(0);
    }

    void EndAuthoring()
    {
        if (!AuthoringLook) return;
        authoredLook = AuthoredLook.None;
        selectedBotDriver = null;
        selectedStarterOffer = null;
        AuthoringUnlock.Active = false;
        // The prefix is emptied before an owned car is focused, since focusing sets that car's
        // scope.
        CarLoadoutKey.AuthoringPrefix = "";
        EnsureFocusedOwnedCar();
    }

    // The customer's.
    static void ShowIntroCar()
    {
        // Uses the splash car's prefix although the look is Starter, and leaves
        // selectedStarterOffer unset.
        StarterCarOffer? offer = SplashDisplayCar.Offer;
        BeginAuthoring(SplashDisplayCar.StorePrefix, offer?.Car);
        offer?.WriteToGarageStore();
    }

    void AuthorBot(BotDriverDefinition? driver)
    {
        selectedBotDriver = driver;
        BeginAuthoring(BotLoadoutDebug.StorePrefixFor(driver), driver?.PreferredCar);
        BotLoadoutDebug.SeedGarageStore(driver);
    }

    void AuthorStarter(StarterCarOffer? offer)
    {
        selectedStarterOffer = offer;
        BeginAuthoring(StarterLoadoutDebug.StorePrefixFor(offer), offer?.Car);
        StarterLoadoutDebug.SeedGarageStore(offer);
    }

    void FocusStarterOffer(StarterCarOffer offer, int slideDirection)
    {
        // Offers without a car, the one already selected, and any choice during the intro
        // selection are ignored, so the preview does not respawn needlessly.
        if (offer?.Car == null || IsSelectedStarter(offer) || (starterSelectionMode && IsIntroBackdrop)) return;
        StarterLoadoutDebug.SelectedCarId = offer.Car.Id;
        AuthorStarter(offer);
        Stage.SpawnPreviewCar(slideDirection);
    }

    void FocusBotDriver(BotDriverDefinition driver, int slideDirection)
    {
        if (driver == null || driver == selectedBotDriver) return;
        BotLoadoutDebug.SelectedDriverId = driver.Id;
        AuthorBot(driver);
        Stage.SpawnPreviewCar(slideDirection);
    }

    void FocusBotCar(CarDefinition car, int slideDirection)
    {
        // The driver's car is set and the store seeded again even if that car is already selected;
        // only the respawn is skipped then.
        BotLoadoutDebug.SetCar(selectedBotDriver, car);
        BotLoadoutDebug.SeedGarageStore(selectedBotDriver);
        if (car == SelectionState.SelectedCar) return;
        SelectionState.SelectedCar = car;
        Stage.SpawnPreviewCar(slideDirection);
    }

    void FocusSplashCar(CarDefinition car, int slideDirection)
    {
        // Choosing the authored car again stops here, before its store would be seeded anew.
        if (car == null || car.Id == SplashDisplayCar.AuthoredCarId) return;
        SplashDisplayCar.SetCar(car);
        AuthorSplashCar(car);
        Stage.SpawnPreviewCar(slideDirection);
    }
}

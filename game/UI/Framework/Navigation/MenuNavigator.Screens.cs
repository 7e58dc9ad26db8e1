namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    public static readonly Type Splash = MenuClasses.Named("SplashScreenView");
    public static readonly Type MainMenu = MenuClasses.Named("MainMenuScreenView");
    public static readonly Type RetailStore = MenuClasses.Named("RetailStoreScreenView");
    public static readonly Type RimCatalog = MenuClasses.Named("RimCatalogScreenView");
    public static readonly Type ClubStore = MenuClasses.Named("ClubStoreScreenView");
    public static readonly Type Play = MenuClasses.Named("PlayScreenView");
    public static readonly Type Garage = MenuClasses.Named("GarageScreenView");
    public static readonly Type Storage = MenuClasses.Named("StorageScreenView");
    public static readonly Type RecordsModeSelection = MenuClasses.Named("RecordsModeSelectionScreenView");
    public static readonly Type RecordRaceSetup = MenuClasses.Named("RecordRaceSetupScreenView");
    public static readonly Type TrackSelection = MenuClasses.Named("TrackSelectionScreenView");
    public static readonly Type PreRace = MenuClasses.Named("PreRaceScreenView");
    public static readonly Type Online = MenuClasses.Named("OnlineScreenView");
    public static readonly Type DailyRace = MenuClasses.Named("DailyRaceScreenView");
    public static readonly Type Ranked = MenuClasses.Named("RankedScreenView");
    public static readonly Type Friends = MenuClasses.Named("FriendsScreenView");
    public static readonly Type OnlineLobby = MenuClasses.Named("OnlineLobbyScreenView");
    public static readonly Type RacingHud = MenuClasses.Named("RacingHudScreenView");
    public static readonly Type PostRace = MenuClasses.Named("PostRaceScreenView");
    public static readonly Type Replay = MenuClasses.Named("ReplayScreenView");
    public static readonly Type RunAnalysis = MenuClasses.Named("RunAnalysisScreenView");
    public static readonly Type CustomMode = MenuClasses.Named("CustomModeScreenView");
    public static readonly Type OpponentSelect = MenuClasses.Named("OpponentSelectScreenView");
    public static readonly Type CarShop = MenuClasses.Named("CarShopScreenView");
    public static readonly Type CarVisit = MenuClasses.Named("CarVisitScreenView");
    public static readonly Type WheelSpin = MenuClasses.Named("WheelSpinScreenView");
    public static readonly Type TuneUp = MenuClasses.Named("TuneUpScreenView");
    public static readonly Type VuviriCityMap = MenuClasses.Named("VuviriCityMapScreenView");
    public static readonly Type Competition = MenuClasses.Named("CarSelectView");
    public static readonly Type DailyMissionsScreen = MenuClasses.Named("DailyMissionsScreenView");

    public static Type StarterCarSelect => Garage;
    public static Type CareerMap => VuviriCityMap;

    public static bool IsGameplayScreen(Type? screen) => screen == RacingHud;

    /// <summary>A screen that belongs to one run, and that back never returns to once the run is left.</summary>
    public static bool IsRunScreen(Type? screen) =>
        screen == PreRace || screen == RacingHud || screen == PostRace || screen == RunAnalysis || screen == Replay || screen == TuneUp
        || (screen == DailyMissionsScreen && ScreenStates.IsPostRaceRollUp);

    public static bool IsLeavingRun(Type? outgoing, Type target) =>
        !IsRunScreen(target)
        && (IsRunScreen(outgoing) || (outgoing == WheelSpin && target != WheelSpin && ScreenStates.IsMissionRewardClaim));
}

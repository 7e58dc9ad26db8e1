/*
 * Ties each menu screen to the 3D stage behind it, and each stage to the template it is loaded
 * from. One table, Stages, is flattened during static initialisation into two lookups by type:
 * ClassFor reads ScreenAreas to choose an area, and Resolve reads LazyAreaPaths when that area has
 * to be loaded. DynamicAreaFor is asked before ScreenAreas and can overrule it for a while.
 */
namespace Vantor.UI.Framework;

public sealed partial class MenuAreaManager
{
    const string AreaFolder = "UI/Menu/Areas/";

    /// <summary>
    /// Must stay above the fields built from it, because static initialisers run in textual order.
    /// A screen or an area listed twice makes ToDictionary throw. An empty list, as for
    /// PaintBoothArea, leaves an area that can be asked for by its class but that no screen leads
    /// to.
    /// </summary>
    static readonly (string Area, string Template, string[] Screens)[] Stages =
    [
        ("SplashArea", "Area_Splash", ["SplashScreenView"]),
        ("MainMenuArea", "Area_MainMenu",
        [
            "MainMenuScreenView", "CustomModeScreenView", "OpponentSelectScreenView", "OnlineLobbyScreenView",
            "PlayScreenView", "OnlineScreenView", "DailyRaceScreenView", "RankedScreenView",
            "FriendsScreenView", "RecordsModeSelectionScreenView", "CarShopScreenView",
        ]),
        ("RacingArea", "Area_Racing", ["RacingHudScreenView", "ReplayScreenView", "PostRaceScreenView", "TuneUpScreenView"]),
        ("CarSelectArea", "Area_CarSelect", ["CarSelectView"]),
        ("TrackSelectionArea", "Area_TrackSelect", ["TrackSelectionScreenView", "RunAnalysisScreenView"]),
        ("PreRaceArea", "Area_PreRace", ["PreRaceScreenView"]),
        ("RecordPreRaceArea", "Area_RecordPreRace", ["RecordRaceSetupScreenView"]),
        ("RetailStoreArea", "Area_RetailStore", ["RetailStoreScreenView"]),
        ("ClubStoreArea", "Area_ClubStore", ["ClubStoreScreenView"]),
        ("GarageArea", "Area_Garage", ["GarageScreenView", "StorageScreenView"]),
        ("PaintBoothArea", "Area_PaintBooth", []),
        ("EmptyArea", "Area_Empty",
            ["WheelSpinScreenView", "RimCatalogScreenView", "DailyMissionsScreenView", "SampleScreenView", "SamplePagesScreenView"]),
        ("CarVisitArea", "Area_CarVisit", ["CarVisitScreenView"]),
        ("VuviriCityArea", "Area_VuviriCity", ["VuviriCityMapScreenView"]),
    ];

    static readonly Type Racing = MenuClasses.Named("RacingArea"), MainMenu = MenuClasses.Named("MainMenuArea"), Empty = MenuClasses.Named("EmptyArea");

    /// <summary>
    /// GarageScreenView and StorageScreenView become two keys here, both with GarageArea as their
    /// value.
    /// </summary>
    internal static readonly Dictionary<Type, Type> ScreenAreas = Stages
        .SelectMany(stage => stage.Screens, (stage, screen) => (MenuClasses.Named(screen), MenuClasses.Named(stage.Area)))
        .ToDictionary();

    /// <summary>
    /// GarageArea, for example, gets "UI/Menu/Areas/Area_Garage".
    /// </summary>
    internal static readonly Dictionary<Type, string> LazyAreaPaths =
        Stages.ToDictionary(stage => MenuClasses.Named(stage.Area), stage => AreaFolder + stage.Template);

    /// <summary>The template of the stage behind a screen.</summary>
    public static string? PathFor(Type screen) =>
        ScreenAreas.TryGetValue(screen, out Type? area) ? LazyAreaPaths.GetValueOrDefault(area) : null;

    /// <summary>The missions board stands before the main menu's stage while it sums up a race.</summary>
    public static Type? DynamicAreaFor(Type screen) =>
        screen == MenuNavigator.DailyMissionsScreen && ScreenStates.IsPostRaceRollUp ? MainMenu : null;
}

using Vantor.UI.Stores;

namespace Vantor.UI.Framework;

/// <summary>What the back plaque says, and when the game's opening hours hide it.</summary>
public static class MenuBackButton
{
    public static string Label => ScreenStates.IsDailyClaim ? "CLAIM" : "BACK";

    public static bool IsStarterCarVisit => Navigator?.CurrentScreen == MenuNavigator.CarVisit && StoryStates.AwaitsStarterCar;

    /// <summary>On the map, while back has nothing to do or a sheet has its own way out.</summary>
    public static bool IsIdleMapBack =>
        Navigator?.CurrentScreen == MenuNavigator.VuviriCityMap && (!Navigator.MapBackActs || ScreenStates.MapSheetOpen);

    public static bool HiddenForIntro =>
        HiddenForPrologue || StoryStates.PaintTourRequired || StoryStates.CutsceneActive || ScreenStates.AsksForDriverName
        || IsIdleMapBack;

    static MenuNavigator Navigator => MenuNavigator.Instance;

    static bool IsStarterCarPage => StoryStates.AwaitsStarterCar && Navigator?.CurrentView is CarShopScreenView { Tab: ShopTab.Detail };

    static bool HiddenForPrologue => !StoryStates.PrologueComplete && !IsStarterCarVisit && !IsStarterCarPage
        && (StoryStates.GaragePreparationRequired || Navigator is not { IsMapGarageVisit: true });
}

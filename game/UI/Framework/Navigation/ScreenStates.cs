using Vantor.UI.CityMap;
using Vantor.UI.Popups;

namespace Vantor.UI.Framework;

/// <summary>The few things about particular screens that routing depends on.</summary>
static class ScreenStates
{
    public static bool IsPostRaceRollUp => false;    // Awaits DailyMissionsScreenView: DailyMissionsScreenView.IsPostRaceRollUp
    public static bool IsMissionRewardClaim => false;    // Awaits WheelSpinScreenView: WheelSpinScreenView.IsMissionRewardClaim
    public static bool IsDailyClaim => false;    // Awaits WheelSpinScreenView: WheelSpinScreenView.IsDailyClaim
    public static bool MapHasSelection => MenuNavigator.Instance?.CurrentView is VuviriCityMapScreenView { HasSelection: true };
    public static bool MapSheetOpen => VuviriCityMapScreenView.SheetOpen;
    public static bool AsksForDriverName => AccountCreationPrompt.Showing;
}

using Vantor.UI.CityMap;
using Vantor.UI.Popups;
using Vantor.UI.Race;
using Vantor.UI.Rewards;

namespace Vantor.UI.Framework;

/// <summary>The few things about particular screens that routing depends on.</summary>
static class ScreenStates
{
    public static bool IsPostRaceRollUp => DailyMissionsScreenView.IsPostRaceRollUp;
    public static bool IsMissionRewardClaim => WheelSpinScreenView.IsMissionRewardClaim;
    public static bool IsDailyClaim => WheelSpinScreenView.IsDailyClaim;
    public static bool ResultsUnfold => MenuNavigator.Instance?.CurrentView is PostRaceScreenView { Revealing: true };
    public static bool MapHasSelection => MenuNavigator.Instance?.CurrentView is VuviriCityMapScreenView { HasSelection: true };
    public static bool MapSheetOpen => VuviriCityMapScreenView.SheetOpen;
    public static bool AsksForDriverName => AccountCreationPrompt.Showing;
}

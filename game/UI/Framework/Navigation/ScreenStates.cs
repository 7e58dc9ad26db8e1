using Vantor.Cutscenes;
using Vantor.Story.Dialogue;
using Vantor.UI.CityMap;
using Vantor.UI.Popups;
using Vantor.UI.Race;
using Vantor.UI.Rewards;
using Vantor.UI.Tutorial;

namespace Vantor.UI.Framework;

/// <summary>The few things about particular screens that routing depends on.</summary>
static class ScreenStates
{
    public static bool IsPostRaceRollUp => DailyMissionsScreenView.IsPostRaceRollUp;
    public static bool IsMissionRewardClaim => WheelSpinScreenView.IsMissionRewardClaim;
    public static bool IsDailyClaim => WheelSpinScreenView.IsDailyClaim;
    public static bool ResultsUnfold => MenuNavigator.Instance?.CurrentView is PostRaceScreenView { Revealing: true };
    public static bool MapHasSelection => MenuNavigator.Instance?.CurrentView is VuviriCityMapScreenView { HasSelection: true };
    public static bool MapCelebratesStar => MenuNavigator.Instance?.CurrentView is VuviriCityMapScreenView { BeatActive: true };
    public static bool MapSheetOpen => VuviriCityMapScreenView.SheetOpen;

    /// <summary>A talk, a scene, a card or a celebration lies over the screen, and any press leads it on.</summary>
    public static bool OverlayGoesOn =>
        DialoguePlayer.IsPlaying || CutsceneRunner.IsActive || TutorialHighlighter.WaitsForTap || RewardOverlays.AnyVisible;

    public static bool AsksForDriverName => AccountCreationPrompt.Showing;
}

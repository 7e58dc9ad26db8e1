using Vantor.App;
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Garage;
using Vantor.UI.Popups;

namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    /// <summary>What stands behind the prologue when it is taken up again.</summary>
    public static Type IntroBackdropScreen() =>
        EarlyCareerReceipts.GarageRevealPending || EarlyCareerReceipts.MaintenanceLocationPending ? VuviriCityMap : Garage;

    /// <summary>Where the title will lead, as things stand.</summary>
    public static Type ScreenAfterSplash() => ScreenAfterSplash(StoryStates.PrologueComplete ? null : PrologueProgress.PendingMission);

    public void GoToMainMenuFromSplash()
    {
        if (CurrentScreen != Splash || TransitionRunning || IsBusy) return;
        UIAudio.Play(UICue.Confirm);
        LeaveSplash();
    }

    static Type ScreenAfterSplash(StoryMissionDefinition? resumed) =>
        resumed != null ? IntroBackdropScreen() : StoryStates.MainMenuOpen ? MainMenu : VuviriCityMap;

    void LeaveSplash()
    {
        splashContinued = true;
        if (!DrivingTutorialRace.IsHalfDriven(PrologueProgress.PendingMission))
        {
            RunTransition(SplashFadeStyle, FadeSplashToFirstScreen());
            return;
        }

        // A race brings a cover of its own, and could not start under another.
        history.BeginAt(Garage);
        BeginIntroResume(PrologueProgress.PendingMission);
    }

    IEnumerator FadeSplashToFirstScreen()
    {
        StoryMissionDefinition? resumed = StoryStates.PrologueComplete ? null : PrologueProgress.PendingMission;
        Type target = ScreenAfterSplash(resumed);
        GarageScreenView.PendingStarterSelection = resumed != null && StoryStarterCars.IsFirstRun;
        history.BeginAt(target);
        if (uiManager != null)
        {
            // A scene takes longer to set up than a menu, and plain black would look like a fault.
            uiManager.SetLoadingIndicatorVisible(resumed != null);
            yield return uiManager.FadeTo(target, () => ActivateArea(target), Arrive);
            uiManager.SetLoadingIndicatorVisible(false);
            if (CurrentScreen == null) TellNothingCanBeShown();
            yield break;
        }
        ActivateArea(target);
        Arrive();

        void Arrive()
        {
            VantorAnalytics.TrackScreenView(target, "splash_continue", Splash);
            if (resumed != null) BeginIntroResume(resumed);
        }
    }

    static void TellNothingCanBeShown() => PopupService.Instance?.Show(new PopupRequest(
        "The game cannot start", "Some of its files are missing or damaged. Your progress is safe.",
        [new("CLOSE THE GAME", _ => Application.Quit())], dismissal: PopupDismissal.None));

    void BeginIntroResume(StoryMissionDefinition? mission)
    {
        StoryRaceContext.Clear();
        SelectionState.SelectedGameMode = GameMode.Career;
        WithImmediateShows(() => StoryMissionFlow.Start(mission, false));
    }
}

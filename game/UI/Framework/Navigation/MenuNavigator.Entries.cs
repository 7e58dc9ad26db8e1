/*
 * Gives screens named calls in place of raw Requests, and fixes the direction, history mode and
 * source for each destination. Most go through Open, which makes a player's move and pushes the
 * screen being left. Work passed as apply runs once the move is admitted and about to switch, so a
 * refused move leaves that state alone. ShowAfterRace and the resets are the game's own moves.
 */
using Vantor.Story;
using Vantor.UI.Garage;
using Vantor.UI.Online;
using Vantor.UI.Race;
using Vantor.UI.Rewards;

namespace Vantor.UI.Framework;

/// <summary>The named ways to the hubs, the map and the modes.</summary>
public sealed partial class MenuNavigator
{
    public static bool ShouldClaimDailySpin() =>
        StoryMissions.IntroComplete && WheelSpinWallet.HasSpin && WheelSpinWallet.GrantedThisSession;

    public void GoToMainMenu() => Open(MainMenu);

    /// <summary>
    /// With a null root nothing lies behind the main menu afterwards.
    /// </summary>
    public void BackToMainMenu() => ResetTo(null, MainMenu, SlideDirection.Down, ClearMenuContexts);

    public void OpenPlay() => Open(Play);

    public void OpenCompetition() => Open(Competition);

    public void OpenTrackSelect() => Open(TrackSelection);

    public void OpenVuviriCityMap() => Open(VuviriCityMap);

    public void OpenCareerMap() => Open(CareerMap);

    /// <summary>
    /// Pushes nothing, so a later back skips the screen that the player left for the career map.
    /// </summary>
    public void EnterCareerMap() => Request(CareerMap, SlideDirection.Right, NavHistory.None, NavSource.User);

    /// <summary>
    /// The main menu becomes the root behind the map only if the story has opened it; otherwise the
    /// map stands alone.
    /// </summary>
    public void ReturnToPrologueMap() => ResetTo(StoryStates.MainMenuOpen ? MainMenu : null, VuviriCityMap, SlideDirection.Right);

    /// <summary>The map or, during the prologue, its next mission.</summary>
    public void OpenStory()
    {
        if (!splashContinued) return;
        // After the prologue this resets to the map; before that, the pending mission decides
        // where the player goes.
        if (StoryStates.PrologueComplete) ReturnToPrologueMap();
        else StoryMissionFlow.Start(PrologueProgress.PendingMission, false);
    }

    public void OpenCareerMode() => OpenStory();

    /// <summary>
    /// The mode has no effect: the call leads to the same place as OpenStory.
    /// </summary>
    public void OpenCareerLevelGrid(StoryRaceMode mode) => OpenStory();

    public void OpenCustomMode() => Open(CustomMode, ClearCustomRaceContexts);

    public void OpenCustomCarPicker(CustomRaceSetup.Pick pick) => Open(Competition, () => CustomRaceSetup.ActivePick = pick);

    public void OpenCustomTrackPicker() => Open(TrackSelection, () => CustomRaceSetup.ActivePick = CustomRaceSetup.Pick.Track);

    public void OpenCustomOpponentPicker() => Open(OpponentSelect, () => CustomRaceSetup.ActivePick = CustomRaceSetup.Pick.Opponent);

    public void GoToPreRace()
    {
        // A race set up from the records mode selection keeps its records context; coming from any
        // other screen clears it.
        if (CurrentScreen != RecordsModeSelection) RecordsRaceContext.Clear();
        uiManager?.GetView<PreRaceScreenView>()?.RefreshSelection();
        Request(PreRace, SlideDirection.Up, NavHistory.Push, NavSource.User);
    }

    public void OpenWheelSpin()
    {
        // While the navigator is busy the call waits under a pending kind of its own, and runs
        // this method again later.
        if (IsBusy) Queue(PendingKind.WheelSpin, WheelSpin, OpenWheelSpin);
        else Request(WheelSpin, SlideDirection.Up, NavHistory.Push, NavSource.User);
    }

    public void ShowDailyMissionWheelClaim(Action? onContinue)
    {
        // The claim is armed before the wheel is opened, so it is already in place even if the
        // opening has to wait.
        WheelSpinScreenView.ArmMissionRewardClaim(() => LeaveMissionRewardWheel(onContinue));
        OpenWheelSpin();
    }

    public void OpenDailyMissions() => Open(DailyMissionsScreen, DailyMissionsScreenView.PrepareForPanelEntry);

    public void ShowDailyMissionsAfterRace(Action onContinue) =>
        ShowAfterRace(DailyMissionsScreen, () => DailyMissionsScreenView.PrepareForPostRace(onContinue));

    public void ShowTuneUpAfterRace(Action onContinue, Action onHidden) =>
        ShowAfterRace(TuneUp, () => TuneUpScreenView.PrepareForPostRace(onContinue, onHidden));

    /// <summary>
    /// As a player's move this faces all the admission checks and may be queued; true can therefore
    /// mean that it is still waiting.
    /// </summary>
    bool Open(Type screen, Action? apply = null) => Request(screen, SlideDirection.Right, NavHistory.Push, NavSource.User, apply);

    /// <summary>
    /// As the game's move this is not queued and skips the player's checks, but a locked feature
    /// still refuses it.
    /// </summary>
    void ShowAfterRace(Type screen, Action apply) => Request(screen, SlideDirection.Up, NavHistory.Push, NavSource.System, apply);
}

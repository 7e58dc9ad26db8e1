using Vantor.App;
using Vantor.Audio;
using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

// The ways on from the results.
public sealed partial class PostRaceScreenView
{
    [Authored] OpacityGroup actionsRow, linksRow, publishRow;
    [Authored] Button primaryButton, secondaryButton, replayButton, detailsButton, publishButton, notNowButton;
    [Authored] Text primaryLabel, secondaryLabel, publishPrompt, publishLabel, notNowLabel;
    [Authored] Image primaryIcon, secondaryIcon;

    const float CelebrationPatience = 1.5f;

    /// <summary>With the crossfade. Whoever hurries the finish on may press once more than it takes.</summary>
    const float UnreadSeconds = 0.9f;

    float readFrom;
    bool bankingRewards;

    // The contexts are being set up for what comes next, and no longer tell of this run.
    bool departing;

    /// <summary>The player has gone on from the results, and a new level may be celebrated before anything else is asked of them.</summary>
    public bool AwaitsCelebration { get; private set; }

    static MenuNavigator Navigator => MenuNavigator.Instance;

    static bool MissionsWait =>
        MenuClasses.Exists(MenuNavigator.DailyMissionsScreen) && FeatureAccess.Resolve(FeatureId.DailyMissions).CanOpen
        && PrologueProgress.Complete && !PrologueProgress.IsMapRace(StoryRaceContext.Active) && DailyMissionSession.HasProgress;

    void Choose(ResultAction action)
    {
        if (Time.UnscaledNow < readFrom) return;
        CompleteReveal();
        if (bankingRewards || Navigator is not { CanStartRun: true }) return;
        if (action != ResultAction.PlayAgainRanked) RankedEntryFlow.GiveUp();
        bool leaves = action is ResultAction.Continue or ResultAction.Leave or ResultAction.JobExit or ResultAction.DriftContinue;
        if (leaves && winnings.SilverEarned > 0 && currencyFlyout.Play(WheelSpinPrizeKind.Silver, coinIcon, () => OnBanked(action), BankSilver))
        {
            bankingRewards = true;
            SetRowsLive(false);
        }
        else Run(action);
    }

    void OnBanked(ResultAction action) => StartRoutine(LeaveBanked(action));

    // Whoever taps the wallet as the coins fly into it reads first what it has to say.
    IEnumerator LeaveBanked(ResultAction action)
    {
        while (PopupService.Instance is { IsOpen: true }) yield return null;
        bankingRewards = false;
        SetRowsLive(true);
        // The other player may just have agreed to race again, and both are on their way to the lobby.
        if (!Navigator.TransitionRunning) Run(action);
    }

    void Run(ResultAction action)
    {
        // These go on in the same run, and lead to results of their own.
        needsReveal |= action is ResultAction.JobRetry or ResultAction.DriftRetryMatch;
        switch (action)
        {
            case ResultAction.Continue:
                PlayOutcomeScene();
                break;
            case ResultAction.Retry:
                Retry();
                break;
            case ResultAction.NextRoad:
                departing = true;
                DriveSetup.Current!.WithNextStage().Choose();
                Navigator.StartRace(Navigator.ActiveTicket);
                break;
            case ResultAction.JobRetry:
                PartsRunDirector.Instance.RequestRetry();
                break;
            case ResultAction.JobExit:
                departing = true;
                PartsRunDirector.Instance.RequestExit();
                break;
            case ResultAction.PlayAgainRanked:
                RankedEntryFlow.Start(RefreshAfterEvaluation);
                Present(result);
                break;
            case ResultAction.NextDriver:
                HandOver();
                break;
            case ResultAction.Rematch:
                MultiplayerRaceController.Instance?.RequestRematch();
                (primaryLabel.Value, primaryButton.Interactable) = (LocalizationService.Get("ui.postrace.waiting", "WAITING"), false);
                break;
            case ResultAction.DriftRetryMatch when DriftBattlePrototypeController.Instance is { MatchOver: true } match:
                match.RetryMatch();
                break;
            case ResultAction.DriftContinue:
                UnveilPrize(() => CelebrateBefore(GoThroughMissions));
                break;
            case ResultAction.Leave:
                UnveilPrize(LeaveResults);
                break;
        }
    }

    void Retry()
    {
        departing = true;
        StoryRaceContext.BeginAgain();
        RecordsRaceLaunch.RenewTarget();
        Navigator.RetryRun();
    }

    // A retry would leave out the card and the arrival, which tell whose turn it is.
    static void HandOver()
    {
        VersusContext.StartPlayer2Run();
        SelectionState.SelectedCar = VersusContext.Player2Car!;
        Navigator.StartRace(Navigator.ActiveTicket);
    }

    void PlayOutcomeScene()
    {
        var (eventId, trigger) = (StoryRaceContext.PendingOutcomeEvent, StoryRaceContext.PendingOutcomeTrigger);
        (StoryRaceContext.PendingOutcomeEvent, StoryRaceContext.PendingOutcomeTrigger) = (null, null);
        if (MapCareerEvents.HasTrigger(eventId, trigger)) SetSheetShown(false);
        MapCareerEvents.PlayTrigger(eventId, trigger, () => UnveilPrize(OfferTuneUp));
    }

    // By then somebody has said what it is. The sheet does not come back once it has been unveiled.
    void UnveilPrize(Action then)
    {
        WheelSpinPrize? prize = StoryRaceContext.LastPrize;
        StoryRaceContext.LastPrize = null;
        if (prize != null)
        {
            CurrencyWallet.ReleaseSilverNow();
            ClosingScenes.StrikePrize();
        }
        if (RewardPopup.Show(prize, then)) SetSheetShown(false);
        else then();
    }

    static void PrepareTuneUp()
    {
        if (!TuneUpOffer.ShouldShow(StoryRaceContext.Active)) return;
        VehicleUpgradeDefinition[] parts = [.. TuneUpOffer.NextParts(TuneUpOffer.Car)];
        // They share a page, which comes with the first.
        parts[0].FindIcon(_ =>
        {
            foreach (Texture? picture in parts.Select(static part => part.Icon?.Texture).Distinct()) PictureUploads.Prepare(picture);
        });
    }

    void OfferTuneUp()
    {
        stage.HoldStage = MenuClasses.Exists(MenuNavigator.TuneUp) && TuneUpOffer.ShouldShow(StoryRaceContext.Active);
        CelebrateBefore(ShowTuneUp);
    }

    // Over the tune-up or the missions it would interrupt what the player has begun to read.
    void CelebrateBefore(Action next)
    {
        if (LevelUpPopup.IsBusy && (stage.HoldStage || MissionsWait)) StartRoutine(Celebrate(next));
        else next();
    }

    IEnumerator Celebrate(Action next)
    {
        AwaitsCelebration = true;
        SetRowsLive(false);
        for (float waited = 0f; LevelUpPopup.IsBusy && waited < CelebrationPatience; waited += Time.UnscaledFrame)
        {
            if (LevelUpScreenView.Instance is { Visible: true }) (waited, sheet.Alpha) = (0f, sheet.Alpha - Time.UnscaledFrame / SheetFadeSeconds);
            yield return null;
        }
        AwaitsCelebration = false;
        next();
    }

    void ShowTuneUp()
    {
        if (stage.HoldStage) Navigator.ShowTuneUpAfterRace(GoThroughMissions, stage.ReleaseStage);
        else GoThroughMissions();
    }

    void GoThroughMissions()
    {
        if (MissionsWait)
        {
            Navigator.ShowDailyMissionsAfterRace(LeaveResults);
            return;
        }
        DailyMissions.ConsumePendingNotices();
        DailyMissionSession.Clear();
        LeaveResults();
    }

    void LeaveResults()
    {
        departing = true;
        if (MultiplayerSessionService.HasActiveSession) StartRoutine(LeaveOnlineSession());
        else Navigator.EndRun();
    }

    /// <summary>The lobby has gone with the session, so the way leads past it. The server may take its time to answer.</summary>
    IEnumerator LeaveOnlineSession()
    {
        SetRowsLive(false);
        yield return MultiplayerSessionService.Instance!.LeaveAsync();
        SetRowsLive(true);
        Navigator.LeaveOnlinePlay();
    }

    void OpenReplay()
    {
        if (!ReplayOffered) return;
        CompleteReveal();
        Navigator.OpenReplay();
    }

    static void OpenDetails()
    {
        if (RunAnalysisRecorder.LastRun is { HasMap: true }) Navigator.OpenRunAnalysis();
    }

    static void Publish()
    {
        if (!OnlineStatus.HasAccount && !OnlineAccess.TryEnter("Records", requiresConnection: false, OnlineFeature.Records)) return;
        if (StageRecordPublish.Publish()) UIAudio.Play(UICue.Confirm);
    }

    static void Decline()
    {
        if (StageRecordPublish.Decline()) UIAudio.Play(UICue.Press);
    }
}

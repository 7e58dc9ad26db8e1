using Vantor.App;
using Vantor.Multiplayer;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>The results of a run, over the parked field: verdict, figure, winnings, and the ways on.</summary>
public sealed partial class PostRaceScreenView : ScreenController
{
    const float FrameHeight = 2337f;    // of the canvas that the level-up's takeover is laid out for
    const float SheetFadeSeconds = 0.2f;
    const int StageDelayFrames = 2;

    static readonly ShaderId VeilId = "_VantorVeil";

    [Authored] ResultStage stage;
    [Authored] Button skipCatcher;
    [Authored] UiRect[] takeoverCluster = [];

    readonly Dictionary<Node, Vector2> homes = [];
    PostRaceResult result;
    MultiplayerRaceController? onlineRace;
    bool needsReveal = true;
    int stageDelay;
    Routine sheetFade;

    public float ElapsedTime { get; private set; }
    public PostRaceResult Result => result;

    public static string FormatTime(float seconds)
    {
        int milliseconds = Maths.RoundToInt(seconds * 1000f);    // as precisely as the boards
        return milliseconds > 0 ? RecordsRaceContext.FormatTime(milliseconds) : "0:00.000";
    }

    public void SetTime(float seconds) => ElapsedTime = MathF.Max(0f, seconds);

    public override bool OnBackRequested()
    {
        if (PostRaceResult.IsDirectDrive && !Revealing && !departing && Navigator.CanStartRun) LeaveResults();
        else CompleteReveal();
        return true;
    }

    public override void Tick()
    {
        if (stageDelay > 0 && --stageDelay == 0) StageLate();
        else if (stageDelay == 0 && Revealing) TickReveal(revealClock += Time.UnscaledFrame);
        if (!Revealing) RaiseDock(RevealTimes.Settled);
        if (Input.WasTapKeyPressed) CompleteReveal();

        if (winnings.LevelShown) levelRing.Tick(Time.UnscaledFrame);
        TickRecount(Time.UnscaledNow);
        TickLoops(Time.UnscaledNow);
        Shader.Globals.Set(VeilId, OpacityGroup.AlphaOf(sheet.Node));
    }

    /// <summary>Reads the result again, when a late evaluation or an answer of the server has come.</summary>
    public void RefreshAfterEvaluation()
    {
        if (!Visible || Leaving || departing) return;
        // PLAY AGAIN has begun the next match, and this run is told of no more.
        if (RankedContext.IsActive && !RankedContext.HasResult) return;
        // Both players race again, and are on their way to the lobby.
        if (onlineRace is { Phase: MultiplayerPhase.ReturningToLobby }) return;
        PostRaceResult previous = result;
        result = PostRaceResult.Build(ElapsedTime);
        if (stageDelay == 0 && ResultStage.LitChanged(previous, result)) stage.StageField(result, lightAtOnce: lightStruck);
        if (previous.IsUndecided && !result.IsUndecided) BeginReveal(afterWait: true);
        Present(result);
        FillRewards();
        if (!Revealing) ShowFinished();
    }

    protected override void OnBind()
    {
        BindButton(primaryButton, () => Choose(result.Primary));
        BindButton(secondaryButton, () => Choose(result.Secondary));
        BindButton(replayButton, OpenReplay);
        BindButton(detailsButton, OpenDetails);
        BindButton(adButton, ClaimRewardedCash);
        BindButton(publishButton, Publish);
        BindButton(notNowButton, Decline);
        skipCatcher.Clicked += CompleteReveal;
        FinishLineTrigger.RunStarted += OnRunStarted;
        FinishLineTrigger.RunFinished += stage.ReadySpotlight;
        levelRing.RingFilled += OnRingFilled;
        levelRing.LevelReached += OnLevelReached;

        Component[] moved = [publishRow, deltaGroup, rewardsRow, actionsRow, linksRow, adLabel, battleRowsGroup, worstCornerGroup];
        foreach (Component widget in moved.Concat(takeoverCluster)) homes[widget.Node] = widget.Node.Rect().Position;
        (heroCount, silverCount) = (new CountLabel(heroValue, ""), new CountLabel(silverLabel, "+"));
        (coinIconSize, adLabelWidth) = (coinIcon.Size, adLabel.Rect.Width);
        stage.Bind();
    }

    protected override void OnUnbind()
    {
        FinishLineTrigger.RunStarted -= OnRunStarted;
        FinishLineTrigger.RunFinished -= stage.ReadySpotlight;
        stage.Unbind();
    }

    protected override void OnShow()
    {
        FirstReturnPermissionSequence.NotifyRaceCompleted();
        StoryRaceDirector.Evaluated += RefreshAfterEvaluation;
        RankedContext.Changed += RefreshAfterEvaluation;
        DailyRaceContext.Changed += RefreshAfterEvaluation;
        StageRecordPublish.PromptChanged += RefreshPublishRow;
        OnlineRaceRecord.Changed += RefreshAfterEvaluation;
        onlineRace = MultiplayerRaceController.Instance;
        onlineRace?.ResultsChanged += RefreshAfterEvaluation;
        RefreshPublishRow();
        SetSheetShown(true);

        result = PostRaceResult.Build(ElapsedTime);
        bool hurried = needsReveal && GameManager.Instance is { FinishMomentSkipped: true };
        bool reveal = needsReveal && !hurried;
        readFrom = Time.UnscaledNow + (hurried ? UnreadSeconds : 0f);
        needsReveal = false;
        departing = false;
        rewardsFilled = false;
        silverBanked = false;
        recounting = false;
        ringStarted = false;
        LiftTakeoverCluster();

        // The directors of a run settle in the frames after its finish, and the field is sent to its marks only once.
        stageDelay = RaceEndingDirector.Instance is { Coasting: true } && !ResultStage.EndedParked ? StageDelayFrames : 0;
        if (stageDelay == 0) stage.StageField(result, lightAtOnce: !reveal);
        Present(result);
        FillRewards();
        if (reveal) BeginReveal();
        else ShowFinished();
        PrepareTuneUp();
    }

    protected override void OnHide()
    {
        Shader.Globals.Set(VeilId, 0f);
        currencyFlyout.Cancel();
        // After a replay the wallet is back a moment before the results, and the coins have yet to fly into it.
        if (Manager.CurrentScreen != MenuNavigator.Replay) CurrencyWallet.ReleaseSilverNow();
        bankingRewards = AwaitsCelebration = false;
        StoryRaceDirector.Evaluated -= RefreshAfterEvaluation;
        RankedContext.Changed -= RefreshAfterEvaluation;
        DailyRaceContext.Changed -= RefreshAfterEvaluation;
        StageRecordPublish.PromptChanged -= RefreshPublishRow;
        OnlineRaceRecord.Changed -= RefreshAfterEvaluation;
        onlineRace?.ResultsChanged -= RefreshAfterEvaluation;
        if (!stage.HoldStage) stage.ReleaseStage();
        Revealing = false;
        StopLoops();
    }

    void OnRunStarted()
    {
        needsReveal = true;
        StageRecordPublish.ClearPrompt();
    }

    void StageLate()
    {
        result = PostRaceResult.Build(ElapsedTime);
        stage.StageField(result, lightAtOnce: lightStruck);
        Present(result);
    }

    void LiftTakeoverCluster()
    {
        float height = Node.FindInParents<Canvas>()?.Root.Node.Rect().Height ?? 0f;
        float lift = height is > 1f and < FrameHeight ? (FrameHeight - height) / 2f : 0f;
        foreach (UiRect rect in takeoverCluster) PlaceFromHome(rect, 0f, lift);
    }

    void PlaceFromHome(Component widget, float x, float y) => widget.Node.Rect().Position = homes[widget.Node] + new Vector2(x, y);

    // The screen's own group belongs to the host's crossfade.
    // It is there at once, and gives way to a scene as the figures and their box come.
    void SetSheetShown(bool shown)
    {
        StopRoutine(sheetFade);
        (sheet.BlocksRaycasts, sheet.Interactable) = (shown, shown);
        if (shown) sheet.Alpha = 1f;
        else sheetFade = StartRoutine(MenuMotion.Over(SheetFadeSeconds, t => sheet.Alpha = MathF.Min(sheet.Alpha, 1f - t)));
    }
}

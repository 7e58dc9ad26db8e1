using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.FrontEnd;
using Vantor.UI.Garage;
using Vantor.UI.Hud;
using Vantor.UI.Race;
using Vantor.UI.Tutorial;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>The overlay that celebrates new levels. Rises wait here, joined where they touch, until the menus have been calm a while.</summary>
public sealed partial class LevelUpScreenView : RewardOverlay<LevelUpScreenView>
{
    [Authored] Canvas screenCanvas;
    [Authored] float presentDelaySeconds = 0.45f;

    readonly List<QueuedLevelUp> queue = [];
    float? gateOpenSince;

    public int PendingCount => queue.Count;
    public bool Visible => screenCanvas.Enabled;
    public bool ShowingOrAboutTo => Visible || (PendingCount > 0 && MenusReady());

    /// <summary>A drift match shows its results before its run has ended.</summary>
    static bool RaceRuns => GameManager.Instance is { CurrentState: GameState.Racing }
        && MenuNavigator.Instance?.CurrentView is not PostRaceScreenView { AwaitsCelebration: true };

    public static bool MenusReady()
    {
        if (RaceRuns || MenuNavigator.Instance is not { Phase: NavPhase.Idle, IsBusy: false } navigator) return false;
        if (StoryStates.CutsceneActive || StoryStates.DialoguePlaying || TutorialHighlighter.IsActive) return false;
        if (navigator.CurrentView is null or SplashScreenView or GarageScreenView or RacingHudScreenView) return false;

        // Whoever opens the replay or the details from the results has yet to leave them.
        if (navigator.CurrentView is PostRaceScreenView { AwaitsCelebration: false } or ReplayScreenView or RunAnalysisScreenView) return false;

        bool revealWaits = PrologueProgress.K2Open && !StorySave.Data.vuzezadK2RevealSeen;
        return !revealWaits && RewardPopupScreenView.Instance is not { Visible: true };
    }

    /// <summary>The rise's Gold is kept out of the shown balance until its coins land.</summary>
    public bool Enqueue(LevelUpRequest request, Action? onDismissed)
    {
        if (!request.IsValid) return false;
        Bind();
        if (Instance != this) return false;

        if (queue is [.., var newest] && newest.Request.Touches(request))
            queue[^1] = new(newest.Request.MergedWith(request), newest.Dismissed + onDismissed);
        else queue.Add(new(request, onDismissed));
        CurrencyWallet.HoldGold(request.Gold);
        return true;
    }

    /// <summary>Drops what shows and what waits without noting it as seen, so that it is found again.</summary>
    public override void HideImmediate()
    {
        queue.Clear();
        ResetPresentation();
        DropGold();
    }

    protected override void OnFrame()
    {
        if (!Bound) return;
        if (Visible)
        {
            if (RewardOverlays.ContinuePressed && RewardPopupScreenView.Instance is not { Visible: true }) OnContinuePressed();
            return;
        }

        if (queue.Count == 0 && !RaceRuns) LevelUpPopup.RecoverPending();
        TryPresentQueued();
    }

    protected override void OnDestroy()
    {
        if (Bound) DropGold();
    }

    void TryPresentQueued()
    {
        gateOpenSince = queue.Count > 0 && MenusReady() ? gateOpenSince ?? Time.UnscaledNow : null;
        if (gateOpenSince is not { } since || Time.UnscaledNow - since < presentDelaySeconds) return;

        QueuedLevelUp next = queue[0];
        queue.RemoveAt(0);
        Present(next.Request, next.Dismissed);
    }

    readonly record struct QueuedLevelUp(LevelUpRequest Request, Action? Dismissed);
}

using Vantor.App;
using Vantor.Rendering;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

/// <summary>
/// The title. It lets the boot cover lift, warms the shaders while it waits, and hands over to the menus on any tap or key.
/// </summary>
public sealed class SplashScreenView : ScreenController
{
    const float TitleReadyTimeout = 1.5f, ShortestFlash = 0.01f;
    const double WarmupIdleBudgetMs = 4, WarmupWaitingBudgetMs = 50;

    [Authored(Optional = true)] OpacityGroup tapToContinueLabel;
    [Authored(Optional = true)] PackedAlphaVideo titleVideo;
    [Authored(Optional = true)] Node warmupStatus;
    [Authored(Optional = true)] Graphic warmupFill;
    [Authored] float flashInterval = 1.15f, flashMinAlpha = 0.32f;

    float elapsed, readyWait;
    bool navigating, reportedReady, waitingForWarmup;
    string pendingInput;
    FirstStagePreload? preload;
    Rehearsal firstLook;
    bool isPrepared;

    // Behind the story's first scene nobody would see what the save asks, and nothing would be kept. Under the wipe that brings the player
    // back to the title there is no way on yet.
    static bool IsHeld => SaveRuntime.AwaitsPlayer || PopupService.Instance is { IsOpen: true } or { IsMoving: true }
        || MenuNavigator.Instance is { IsBusy: true };

    public override void Tick()
    {
        ReportWhenReady();
        if (!BootHandoff.Active)
        {
            CodeWarmup.StartOnce();
            ShaderWarmup.Step(waitingForWarmup ? WarmupWaitingBudgetMs : WarmupIdleBudgetMs);
        }
        if (ShaderWarmup.IsDone && Graphics.DeviceName != "") (preload ??= new(MenuNavigator.ScreenAfterSplash())).Step();
        Flash();
        if (navigating || IsHeld) return;
        if (waitingForWarmup) FollowWarmup();
        else if (PressedInput() is { } input) Continue(input);
    }

    protected override void OnShow()
    {
        // A note that was due when the game was closed waits for the menus.
        ContextualTutorialService.Hold();
        readyWait = 0f;
        elapsed = 0f;
        waitingForWarmup = false;
        navigating = false;
        reportedReady = !BootHandoff.Active;
        ShowWarmupStatus(false);
        SetLabelAlpha(1f);
        if (BootHandoff.Active) titleVideo?.Prepare();
        else titleVideo?.PlayFromStart();
    }

    protected override void OnHide()
    {
        ContextualTutorialService.Release();
        SetLabelAlpha(1f);
        ShowWarmupStatus(false);
        titleVideo?.Release();
        preload = null;
    }

    static string? PressedInput()
    {
        foreach (PointerInput pointer in Input.Pointers)
        {
            if (pointer.Action == PointerAction.Down) return Pointers.TapsNothing ? null : "pointer";
        }
        return Input.WasAnythingPressed ? "keyboard" : null;
    }

    static void HandOver(string input)
    {
        VantorAnalytics.TrackSplashContinue(input);
        MenuNavigator.Instance.GoToMainMenuFromSplash();
    }

    void ReportWhenReady()
    {
        if (reportedReady || titleVideo == null) return;
        if (!BootHandoff.Active)
        {
            // On a slow start the cover has not waited any longer.
            reportedReady = true;
            titleVideo.PlayFromStart();
            return;
        }
        readyWait += Time.UnscaledFrame;
        if (!titleVideo.HasFrame && !titleVideo.Failed && readyWait <= TitleReadyTimeout) return;
        if (!isPrepared) Prepare();
        if (firstLook is { IsUnderWay: true }) return;
        Assets.SweepUp();
        reportedReady = true;
        BootHandoff.SplashReady(() => titleVideo.PlayFromStart());
    }

    // What would take longer than a frame while the title is in sight.
    void Prepare()
    {
        isPrepared = true;
        ShaderWarmup.Probe();
        EarlyAccessWelcome.Rehearse();
        if (Graphics.DeviceName != "")
        {
            Glow.Prepare();
            ArcadeText.Prepare();
        }
        _ = MenuNavigator.ScreenAfterSplash();    // loads the story
        if (!ShaderWarmup.IsShared) return;
        // The car turns and crows will come, and a driver that knows nothing yet would halt the scene for each new side of it.
        firstLook = Graphics.RehearseFirstSight(SkyMomentEmitter.ToCome);
        // In sight it would compete with the copies for the last free processor.
        CodeWarmup.StartOnce();
    }

    void Flash()
    {
        elapsed += Time.UnscaledFrame;
        float phase = elapsed / Math.Max(flashInterval, ShortestFlash) % 2f;
        SetLabelAlpha(Maths.Lerp(1f, flashMinAlpha, Maths.SmoothStep(1f - Math.Abs(phase - 1f))));
    }

    void FollowWarmup()
    {
        SetWarmupFill(ShaderWarmup.Progress);
        if (!ShaderWarmup.IsDone) return;
        waitingForWarmup = false;
        ShowWarmupStatus(false);
        Continue(pendingInput);
    }

    void Continue(string input)
    {
        if (!ShaderWarmup.IsDone)
        {
            (pendingInput, waitingForWarmup) = (input, true);
            ShowWarmupStatus(true);
            return;
        }
        navigating = true;
        EarlyAccessWelcome.ShowOnceThen(() => FirstReturnPermissionSequence.AskAnalyticsThen(() => HandOver(input)));
    }

    void ShowWarmupStatus(bool show)
    {
        warmupStatus?.Active = show;
        tapToContinueLabel?.Node.Active = !show;
        if (show) SetWarmupFill(ShaderWarmup.Progress);
    }

    void SetWarmupFill(float progress) => BarFill.SetShare(warmupFill, progress);

    void SetLabelAlpha(float alpha) => tapToContinueLabel?.Alpha = alpha;
}

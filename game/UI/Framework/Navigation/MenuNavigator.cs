using Vantor.App;
using Vantor.Story;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.UI.Framework;

/// <summary>The one router of the menus: every change of screen, every back, and the start and end of every run go through it.</summary>
public sealed partial class MenuNavigator : Component
{
    /// <summary>Whoever hurries prizes on with the key for the way back needs a moment to see that they are over.</summary>
    const float DeafAfterRewards = 0.6f;

    [Authored(Optional = true)] MenuUIManager uiManager;
    [Authored] float postTransitionCooldown = 0.06f;
    [Authored] bool handleHardwareBack = true, logRejectedNavigation;

    MenuInputBlocker inputBlocker;
    float userCooldownUntil, backListensFrom;
    int externalLocks;
    bool splashContinued;

    public static MenuNavigator Instance { get; private set; }

    public NavPhase Phase { get; private set; }
    public MenuUIManager Host => uiManager;
    public Type? CurrentScreen => uiManager?.CurrentScreen;
    public ScreenController? CurrentView => uiManager?.GetViewByType(CurrentScreen);
    public bool Settling => Phase != NavPhase.Idle || externalLocks > 0 || Time.UnscaledNow < userCooldownUntil;
    public bool IsBusy => Settling || pending != null;
    public bool AcceptsUserNavigation => !IsBusy;

    public static bool BackPressedThisFrame() => Input.WasPressed(Key.Escape) || Input.WasPressed(PadButton.East);

    public static void ActivateArea(Type screen)
    {
        ScreenController? view = Instance?.Host?.GetViewByType(screen);
        MenuAreaManager.Instance?.SwitchTo(screen, isHidden: view is { HidesStage: true });
        view?.DressStage();
    }

    /// <summary>Until the lock is given back, the player's moves wait.</summary>
    public void PushNavigationLock() => externalLocks++;

    public void PopNavigationLock() => externalLocks = Math.Max(0, externalLocks - 1);

    public void ForceUnlock()
    {
        ClearStagedWorldLaunch();
        transitionToken++;
        if (Phase == NavPhase.Transitioning) Phase = NavPhase.Idle;
        (externalLocks, pending) = (0, null);
        inputBlocker.SetBlocking(false);
    }

    protected override void OnCreate()
    {
        Instance = this;
        uiManager ??= Scenes.Find<MenuUIManager>()!;
        inputBlocker = MenuInputBlocker.Create(Node);
    }

    protected override void OnEnable()
    {
        FollowGameManager();
        MenuUIManager.ScreenShown += HandleScreenShown;
    }

    protected override void OnDisable()
    {
        ForgetGameManager();
        MenuUIManager.ScreenShown -= HandleScreenShown;
        StopRoutine(transition);
        EndTransition();
        ForceUnlock();
    }

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null!;
    }

    protected override void OnFirstFrame()
    {
        Phase = NavPhase.Idle;
        if (Launch.Current.Screen is { } asked && OpenDirectly(asked, Launch.Current.Arguments)) return;
        history.BeginAt(Splash);
        ActivateArea(Splash);
        if (uiManager?.Show(Splash, SlideDirection.Right, immediate: true) == true) VantorAnalytics.TrackScreenView(Splash, "system", null);
        else LeaveSplash();
    }

    protected override void OnFrame()
    {
        if (!Settling)
        {
            (currentIntentIsBack, currentIntentTarget) = (false, null);
            RunPending();
        }
        if (CurrentScreen == MainMenu && !IsBusy && PopupService.Instance is not { IsOpen: true } && SpecialSpinWaits) OpenWheelSpin();
        OpenIfStuck();
        if (RewardOverlays.AnyVisible) backListensFrom = Time.UnscaledNow + DeafAfterRewards;
        if (handleHardwareBack && BackPressedThisFrame()) TakeBack();
    }

    // Whatever lies above the screen comes first, also when the press had to wait.
    void TakeBack()
    {
        if (StoryStates.CutsceneActive || Time.UnscaledNow < backListensFrom || LetterKeys.IsOpen || InfoTip.IsOpen) return;
        if (PopupService.Instance?.TryHandleBack() != true && !Input.WantsText) SystemBack();
    }

    static bool SpecialSpinWaits =>
        WheelSpinWallet.SpecialGrantPending && StorySave.HasProfile && FeatureAccess.Resolve(FeatureId.WheelSpin).CanOpen;

    // For the makers: no splash and no admission, and back leads to the main menu.
    bool OpenDirectly(Type screen, Arguments arguments)
    {
        if (uiManager?.CanShow(screen) != true) return false;
        splashContinued = true;
        history.BeginAt(screen);
        if (screen != MainMenu && MenuClasses.Exists(MainMenu)) history.Push(new RouteEntry(MainMenu, SlideDirection.Right));
        (uiManager.GetViewByType(screen) as IOpensDirectly)?.PrepareDirectOpen(arguments);
        ActivateArea(screen);
        BootHandoff.SplashReady(null);
        return uiManager.Show(screen, SlideDirection.Right, immediate: true);
    }
}

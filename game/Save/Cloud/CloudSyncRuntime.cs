using Vantor.App;
using Vantor.Online;
using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.Save;

/// <summary>
/// Syncs the save while the game runs: it turns what happens in the game into syncs, holds them back during a race, and asks the
/// player whenever only the player can tell which save to keep.
/// </summary>
public sealed partial class CloudSyncRuntime : Component
{
    const float CommitDebounceSeconds = 20;

    static CloudSyncRuntime instance;

    CloudSyncCoordinator coordinator;

    /// <summary>When the last local commits are uploaded, in unscaled time; negative when there are none.</summary>
    float uploadDueAt = -1;

    bool deferredUntilNotRacing, mainMenuVisible, switchFailed;
    volatile bool remoteChangePending;

    static CloudSyncRuntime() => GameLoop.Resetting += () => InitialCheckDone = false;

    /// <summary>The provider's sign-in has answered.</summary>
    public static event Action PlatformSignInChanged;

    /// <summary>The coordinator's status is another, or the coordinator is.</summary>
    public static event Action StatusChanged;

    public static CloudSyncCoordinator? Coordinator => instance.OrNull()?.coordinator;

    /// <summary>The system closes a program that does not answer for much longer. A test gives a busy disk more time.</summary>
    public static TimeSpan LongestFarewell { get; set; } = TimeSpan.FromSeconds(3);

    /// <summary>The first sync since the start has ended, or there is nothing to wait for.</summary>
    public static bool InitialCheckDone { get; set; }

    public static bool AccountSwitchPending => Coordinator is { } cloud
        && (instance.switchedAccount || cloud.Status == CloudSyncStatus.AccountSwitchPending);

    static bool IsRacing => GameManager.Instance is { CurrentState: GameState.Racing };

    public static void Boot()
    {
        if (instance.IsAlive()) return;
        var node = new Node("[Cloud Sync]");
        node.KeepAcrossScenes();
        instance = node.Add<CloudSyncRuntime>();
        if (CloudFolder.TakeNamed() is { } named)
        {
            if (MayBeFriends(named.Player)) instance.doubtfulFolder = named;
            else CloudFolder.Choose(named.Folder, named.Player);
        }
        instance.Use(CreatePlatformProvider());
    }

    public static void UseFolder(string folder, string player)
    {
        CloudFolder.Choose(folder, player);
        ChooseProviderAgain();
    }

    /// <summary>Takes up the folder that was just chosen, or lets go of the last one.</summary>
    public static void ChooseProviderAgain() => instance.OrNull()?.Use(CreatePlatformProvider());

    /// <summary>Another player's folder lies where the chosen one was: on a stick that was swapped, perhaps.</summary>
    public static async void FollowFolder(string folder)
    {
        if (CloudFolder.Path == folder && await CloudFolder.LookIntoAsync(folder) is { Error: null } found) UseFolder(folder, found.Player);
    }

    public static void SyncNow() => instance.OrNull()?.SignInAndRequest(CloudSyncTrigger.Manual, otherwise: CloudSyncTrigger.Manual);

    public static IPlatformCloudSaveProvider CreatePlatformProvider()
    {
        var snapshots = PlayGamesSnapshots.OfPlayer();
        return snapshots.IsConfigured
            ? new GooglePlayCloudSaveProvider(snapshots)
            : new NullCloudSaveProvider(CloudFolder.PlayerWithoutFolder());
    }

    internal void Use(IPlatformCloudSaveProvider provider)
    {
        // The former folder gets the last changes too: its player's other computers go on from there.
        if (uploadDueAt >= 0) _ = coordinator?.SyncAsync(CloudSyncTrigger.LocalCommit);
        uploadDueAt = -1;
        if (coordinator?.Provider is ICloudRemoteChanges former) former.RemoteChanged -= OnRemoteChanged;
        Bind(provider);
        if (provider is ICloudRemoteChanges next) next.RemoteChanged += OnRemoteChanged;
        InitialCheckDone = !provider.IsSupported;
        SignInAndRequest(CloudSyncTrigger.Authenticated, otherwise: CloudSyncTrigger.ColdLaunch);
    }

    protected override void OnEnable()
    {
        SaveCoordinator.Committed += OnCommitted;
        SaveCoordinator.SavingFailing += OnSavingFailing;
        MenuUIManager.ScreenShown += OnScreenShown;
        OnlineStatus.Changed += OnOnlineChanged;
        Application.PauseChanged += OnPauseChanged;
    }

    protected override void OnDisable()
    {
        SaveCoordinator.Committed -= OnCommitted;
        SaveCoordinator.SavingFailing -= OnSavingFailing;
        MenuUIManager.ScreenShown -= OnScreenShown;
        OnlineStatus.Changed -= OnOnlineChanged;
        Application.PauseChanged -= OnPauseChanged;
    }

    protected override void OnFrame()
    {
        if (savingFailedNoticePending) TryShowSavingFailed();
        if (coordinator == null) return;
        RequestWhatIsDue();
        if (coordinator.IsRunning || resolving) return;
        if (coordinator.Status == CloudSyncStatus.AccountSwitchPending && !switchFailed && !switchedAccount && SafeToReplaceSave())
            OpenSignedInAccountSave();
        else if ((replacedByCloud || switchedAccount) && !IsRacing) ReloadAfterReplace();
        else ShowPrompts();
    }

    // Another computer may have played while this window was out of sight.
    protected override void OnFocus(bool focused)
    {
        if (focused) _ = Request(CloudSyncTrigger.Resume);
    }

    // The next computer should find the last of it, even when the game is left in the middle of a race.
    protected override void OnQuit() => MainThread.Finish(async () =>
    {
        await EndOfSync();
        if (coordinator is { Provider.IsSupported: true }) await coordinator.SyncAsync(CloudSyncTrigger.Background);
    }, LongestFarewell);

    void Bind(IPlatformCloudSaveProvider provider)
    {
        SaveCoordinator save = SaveCoordinator.Current;
        CloudSyncCoordinator? former = coordinator is { IsRunning: true } ? coordinator : coordinator?.Former;
        coordinator = new CloudSyncCoordinator(save, provider) { IsSafeToApply = SafeToReplaceSave, Former = former };
        coordinator.StatusChanged += () => StatusChanged.Raise();
        StatusChanged.Raise();
    }

    void SignInAndRequest(CloudSyncTrigger signedIn, CloudSyncTrigger otherwise)
    {
        if (coordinator?.Provider is not ICloudSignIn signIn || !coordinator.Provider.IsSupported)
        {
            _ = Request(otherwise);
            return;
        }
        signIn.SignIn(answer =>
        {
            _ = Request(signedIn);
            PlatformSignInChanged.Raise();
        });
    }

    async Task Request(CloudSyncTrigger trigger)
    {
        if (coordinator is not { Provider.IsSupported: true })
        {
            InitialCheckDone = true;
            return;
        }
        switchFailed = false;
        if (IsRacing)
        {
            deferredUntilNotRacing = true;
            return;
        }
        try
        {
            await coordinator.SyncAsync(trigger);
        }
        catch (Exception exception) when (exception is not SaveFaultInjectedException)
        {
            Log.Warning("[CloudSync] Sync failed: " + exception.Message);
        }
        finally
        {
            // A request that came while the first one waits for a slow folder is answered at once, and knows nothing yet.
            InitialCheckDone |= !coordinator.IsRunning;
        }
    }

    void RequestWhatIsDue()
    {
        if (remoteChangePending)
        {
            remoteChangePending = false;
            _ = Request(CloudSyncTrigger.RemoteChanged);
        }
        if (IsRacing) return;
        if (deferredUntilNotRacing)
        {
            deferredUntilNotRacing = false;
            _ = Request(CloudSyncTrigger.ReturnToMenu);
        }
        if (uploadDueAt >= 0 && Time.UnscaledNow >= uploadDueAt)
        {
            uploadDueAt = -1;
            _ = Request(CloudSyncTrigger.LocalCommit);
        }
    }

    void OnCommitted(SaveCommitInfo commit)
    {
        if (commit.Reason is SaveReason.CloudDownload or SaveReason.CloudChoice) replacedByCloud = true;
        else if (coordinator is { Provider.IsSupported: true }) uploadDueAt = Time.UnscaledNow + CommitDebounceSeconds;
    }

    // Once every component has put what it kept into the save.
    void OnPauseChanged(bool paused)
    {
        if (!paused) SignInAndRequest(CloudSyncTrigger.Resume, otherwise: CloudSyncTrigger.Resume);
        else if (!Application.IsQuitRequested)
        {
            MainThread.Finish(async () =>
            {
                await EndOfSync();
                await Request(CloudSyncTrigger.Background);
            }, LongestFarewell);
        }
    }

    // While one is under way, held up by a slow folder perhaps, any other is answered at once and copies nothing. A folder that has just been
    // turned off still gets the last changes.
    async Task EndOfSync()
    {
        while (coordinator is { IsRunning: true } or { Former.IsRunning: true }) await Task.Yield();
    }

    void OnScreenShown(Type screen)
    {
        bool wasVisible = mainMenuVisible;
        // The main menu opens late in the story. Until then the title stands in for it, or whoever has two careers would play on for an hour.
        mainMenuVisible = screen == MenuNavigator.MainMenu
            || (screen == MenuNavigator.Splash && !FeatureAccess.Resolve(FeatureId.MainMenu).CanOpen);
        if (mainMenuVisible && !wasVisible) _ = Request(CloudSyncTrigger.ReturnToMenu);
    }

    void OnOnlineChanged()
    {
        if (OnlineStatus.IsOnline) _ = Request(CloudSyncTrigger.ConnectivityRestored);
    }

    void OnRemoteChanged() => remoteChangePending = true;
}

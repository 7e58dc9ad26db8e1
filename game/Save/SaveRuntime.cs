using Vantor.App;

namespace Vantor.Save;

/// <summary>
/// Keeps the save moving: one commit at the end of a frame that changed it, the play clock, and a flush before the game stops.
/// </summary>
public sealed class SaveRuntime : Component
{
    /// <summary>Of a save that the disk did not take.</summary>
    const float RetrySeconds = 10f;

    static SaveRuntime? instance;

    bool problemShown;
    float retryAt;

    /// <summary>Set by whoever can show popups. Until then a problem with the save waits to be told.</summary>
    public static Action<SaveNotice> PresentNotice { get; set; }

    /// <summary>The player has yet to hear that the save cannot be used, or to say what becomes of one that cannot be read.</summary>
    public static bool AwaitsPlayer =>
        Save.WritesBlocked && instance.IsAlive() && !(instance.problemShown && Save.LoadStatus == SaveLoadStatus.UnsupportedNewer);

    static SaveCoordinator Save => SaveCoordinator.Current;

    public static void Boot()
    {
        if (instance.IsAlive()) return;
        Save.CoalesceUntilEndOfFrame = true;
        var node = new Node("[Save Runtime]");
        node.KeepAcrossScenes();
        instance = node.Add<SaveRuntime>();
    }

    protected override void OnEnable()
    {
        GameLoop.EndOfFrame += CommitFrame;
        Application.PauseChanged += OnPauseChanged;
    }

    protected override void OnDisable()
    {
        GameLoop.EndOfFrame -= CommitFrame;
        Application.PauseChanged -= OnPauseChanged;
    }

    protected override void OnFrame()
    {
        Save.AddPlayTime(Time.UnscaledFrame);
        RetryFailedWrite();
        if (!problemShown && Save.WritesBlocked) TryShowProblem(Save);
    }

    protected override void OnQuit() => FlushAll();

    // The player may have made room, and should else hear of it soon: not only after more changes, which could all be lost.
    void RetryFailedWrite()
    {
        if (Save is not { ConsecutiveFailedCommits: > 0, IsDirty: true }) retryAt = Time.UnscaledNow + RetrySeconds;
        else if (Time.UnscaledNow >= retryAt)
        {
            retryAt = Time.UnscaledNow + RetrySeconds;
            Save.MarkChanged(SaveReason.Unspecified);
        }
    }

    protected override void OnDestroy()
    {
        if (instance != this) return;
        instance = null;
        Save.Flush(SaveReason.Unspecified);
        Save.CoalesceUntilEndOfFrame = false;
    }

    static void CommitFrame() => Save.CommitCoalesced();

    // After every component's own hook: what they put into the save there has no frame left to be written in.
    static void OnPauseChanged(bool paused)
    {
        if (paused) FlushAll();
    }

    static void FlushAll()
    {
        BoosterService.PersistClockBoundary();
        Save.Flush(SaveReason.Unspecified);
    }

    void TryShowProblem(SaveCoordinator save)
    {
        if (PresentNotice == null) return;
        if (save.LoadStatus == SaveLoadStatus.UnsupportedNewer)
        {
            problemShown = true;
            PresentNotice(new(
                "UPDATE REQUIRED", "Your save is from a newer version. Update the game to keep playing. Nothing was changed."));
            return;
        }
        if (!CloudSyncRuntime.InitialCheckDone || CloudSyncRuntime.AccountSwitchPending) return;

        problemShown = true;
        var cloud = CloudSyncRuntime.Coordinator;
        var copy = cloud?.PendingConflict is { Kind: CloudConflictKind.LocalUnreadable } conflict ? conflict.CloudOptions[0] : null;
        string ways = (copy == null ? "" : "restore it from your cloud save, ")
            + "close the game and try again, or start a new game (the unreadable files are kept aside)."
            + (copy == null ? "" : "\n\n" + CloudSyncRuntime.Describe("CLOUD", copy));
        SaveNotice.Choice[] choices = [new("CLOSE THE GAME", Application.Quit), new("START A NEW GAME", ConfirmStartOver)];
        if (copy != null) choices = [new("RESTORE FROM CLOUD", () => RestoreFromCloud(cloud!)), .. choices];
        PresentNotice(new(
            "CAN'T READ SAVE", "Your progress on this device could not be read. Nothing has been deleted: " + ways, choices));
    }

    async void RestoreFromCloud(CloudSyncCoordinator cloud)
    {
        // The tap that chose this may also have brought the window to the front, which starts a sync.
        while (cloud.IsRunning) await Task.Yield();
        CloudResolveOutcome outcome = await cloud.ResolveAsync(CloudChoice.UseCloud);
        problemShown = false;
        if (outcome == CloudResolveOutcome.Resolved) ReloadGame();
        else Log.Error($"[Save] Cloud restore did not complete: {outcome}");
    }

    void ConfirmStartOver() => PresentNotice(new(
        "START A NEW GAME?", "Your old save stays on this device. A new game starts.",
        new("BACK", () => problemShown = false),
        new("START NEW GAME", StartOver)));

    void StartOver()
    {
        problemShown = false;
        if (!Save.StartOverFromUnreadable(out string? error))
        {
            Log.Error("[Save] Could not start over: " + error);
            return;
        }
        CloudSyncRuntime.Coordinator?.AskAboutNewGame();
        ReloadGame();
    }

    static void ReloadGame()
    {
        SaveStateManager.FlushRuntimeCaches();
        SaveStateManager.ReloadGame();
    }
}

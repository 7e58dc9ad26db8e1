using Vantor.Economy;
using Vantor.Race;

namespace Vantor.Save;

/// <summary>
/// Keeps the save moving: one commit at the end of a frame that changed it, the play clock, and a flush before the game stops.
/// </summary>
public sealed class SaveRuntime : Component
{
    static SaveRuntime instance;

    bool problemShown, savingFailedNoticePending;

    /// <summary>Set by whoever can show popups. Until then a problem with the save waits to be told.</summary>
    public static Action<SaveNotice> PresentNotice { get; set; }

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
        SaveCoordinator.SavingFailing += OnSavingFailing;
    }

    protected override void OnDisable()
    {
        GameLoop.EndOfFrame -= CommitFrame;
        SaveCoordinator.SavingFailing -= OnSavingFailing;
    }

    protected override void OnFrame()
    {
        Save.AddPlayTime(Time.UnscaledFrame);
        if (!problemShown && Save.WritesBlocked) TryShowProblem(Save);
        if (savingFailedNoticePending) TryShowSavingFailed();
    }

    protected override void OnPause(bool paused)
    {
        if (paused) FlushAll();
    }

    protected override void OnQuit() => FlushAll();

    protected override void OnDestroy()
    {
        if (instance != this) return;
        instance = null;
        Save.Flush(SaveReason.Unspecified);
        Save.CoalesceUntilEndOfFrame = false;
    }

    static void CommitFrame() => Save.CommitCoalesced();

    static void FlushAll()
    {
        BoosterService.PersistClockBoundary();
        Save.Flush(SaveReason.Unspecified);
    }

    void OnSavingFailing() => savingFailedNoticePending = true;

    void TryShowSavingFailed()
    {
        if (PresentNotice == null || GameManager.Instance is { CurrentState: GameState.Racing }) return;
        savingFailedNoticePending = false;
        PresentNotice(new("COULD NOT SAVE", "Could not save. Free some space on your computer.", new SaveNotice.Choice("OK", () => { })));
    }

    void TryShowProblem(SaveCoordinator save)
    {
        if (PresentNotice == null) return;
        problemShown = true;
        PresentNotice(save.LoadStatus == SaveLoadStatus.UnsupportedNewer
            ? new("UPDATE REQUIRED", "Your save is from a newer version. Update the game to keep playing. Nothing was changed.")
            : new("CAN'T READ SAVE",
                "Your progress on this device could not be read. Nothing has been deleted: "
                + "close the game and try again, or start a new game (the unreadable files are kept aside).",
                new("CLOSE THE GAME", Application.Quit),
                new("START A NEW GAME", ConfirmStartOver)));
    }

    void ConfirmStartOver() => PresentNotice(new(
        "START A NEW GAME?", "Your old save stays on this device. A new game starts.",
        new("START NEW GAME", StartOver),
        new("BACK", () => problemShown = false)));

    void StartOver()
    {
        problemShown = false;
        if (!Save.StartOverFromUnreadable(out string error))
        {
            Log.Error("[Save] Could not start over: " + error);
            return;
        }
        SaveStateManager.FlushRuntimeCaches();
        SaveStateManager.ReloadGame();
    }
}

/*
 * Lists the steps of a sync pass and offers the ways to request one. SyncSteps is an iterator, so
 * the code between two steps runs when the pass asks for the next, and sees what earlier steps
 * changed. Identity comes first, because the later steps read and write under it.
 */
namespace Vantor.Online;

// What the sync pass does, in this order.
public sealed partial class SupabaseBootstrap
{
    /// <summary>While the computer changes hands, one player's name and bests would go to the other's account.</summary>
    internal bool SyncCanContinue => OnlineStatus.IsOnline && !OnlineStatus.UpdateRequired && !OnlineStatus.Maintenance
        && !deletionInFlight && !CloudSyncRuntime.AccountSwitchPending;

    public bool IsSyncing => syncPass.IsRunning;

    public void RequestSync(string reason) => syncPass.Request(reason);

    public void MarkSyncStepFailed() => syncPass.MarkStepFailed();

    /// <summary>
    /// The node may be destroyed before the posted action runs, hence the check inside it.
    /// </summary>
    void RequestSyncNextFrame(string reason) => MainThread.Post(() =>
    {
        if (this.IsAlive()) RequestSync(reason);
    });

    internal IEnumerable<IEnumerator> SyncSteps()
    {
        yield return BindPlatformIdentityRoutine();
        yield return BindDeviceIdentityRoutine();
        // Taken after both identities are bound, since binding can change the player; a change
        // forces a fresh snapshot with records.
        bool playerChanged = TakePlayerChange();
        yield return RefreshAccountSnapshotRoutine(playerChanged, playerChanged);
        yield return identitySync.SyncRoutine();
        yield return SyncLocaleRoutine();
        // Closed features are checked when their turn comes, so one closed during this pass is
        // skipped.
        if (!OnlineStatus.IsClosed(OnlineFeature.Profile))
        {
            yield return SyncProfileCardRoutine();
            yield return SyncBadgesRoutine();
        }
        foreach (IEnumerator step in Records.Steps()) yield return step;
        if (!OnlineStatus.IsClosed(OnlineFeature.Ranked)) yield return SyncRankedPendingRoutine();
        if (!OnlineStatus.IsClosed(OnlineFeature.DailyRace)) yield return SyncDailyPendingRoutine();
    }
}

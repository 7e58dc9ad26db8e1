using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// The sync pass sends all that waits. It keeps no work itself: each step keeps its own until the server has taken it.
public sealed partial class SupabaseBootstrap
{
    static readonly float[] SyncRetrySeconds = [15, 30, 60, 120, 300];

    bool syncDirty, syncStepFailed;
    int syncFailures;
    float syncRetryAt;

    public bool IsSyncing { get; private set; }

    bool SyncCanContinue => OnlineStatus.IsOnline && !OnlineStatus.UpdateRequired && !OnlineStatus.Maintenance && !deletionInFlight;

    /// <summary>However many come during a pass, they cause one more cycle.</summary>
    public void RequestSync(string reason)
    {
        syncDirty = true;
        if (IsSyncing || !SyncCanContinue || !sessionEstablished) return;
        Step(Sync, $"Sync pass starting ({reason}).");
        StartRoutine(SyncPassRoutine());
    }

    public void MarkSyncStepFailed() => syncStepFailed = true;

    void NoteSyncResponse(NetResponse response) => syncStepFailed |= response.IsServerSide;

    void RequestSyncNextFrame(string reason) => MainThread.Post(() =>
    {
        if (this.IsAlive()) RequestSync(reason);
    });

    IEnumerator SyncPassRoutine()
    {
        IsSyncing = true;
        try
        {
            while (syncDirty && SyncCanContinue)
            {
                syncDirty = syncStepFailed = false;
                foreach (IEnumerator step in SyncSteps())
                {
                    yield return Guarded(step);
                    if (!SyncCanContinue) yield break;
                }
                EndSyncCycle();
            }
        }
        finally
        {
            IsSyncing = false;
            if (!SyncCanContinue) Think(Sync, "Sync pass stopped because the device went offline; it resumes on reconnect.");
        }
    }

    IEnumerable<IEnumerator> SyncSteps()
    {
        yield return BindPlatformIdentityRoutine();
        yield return BindDeviceIdentityRoutine();
        bool playerChanged = TakePlayerChange();
        yield return RefreshAccountSnapshotRoutine(playerChanged, playerChanged);
        yield return identitySync.SyncRoutine();
        yield return SyncLocaleRoutine();
        if (!OnlineStatus.IsClosed(OnlineFeature.Profile))
        {
            yield return SyncProfileCardRoutine();
            yield return SyncBadgesRoutine();
        }
        if (recordsDirty && !OnlineStatus.IsClosed(OnlineFeature.Records))
        {
            recordsDirty = false;
            bool whole = false;
            try
            {
                yield return SyncAllLocalBestsRoutine();
                yield return SyncAllLocalDriftBestsRoutine();
                whole = !syncStepFailed;
            }
            finally
            {
                recordsDirty |= !whole;
                // Once for all of them: whoever reads a board meanwhile would be sent back to its top by each.
                if (Interlocked.Exchange(ref boardsOutdated, false)) InvalidateLeaderboardCache("personal bests submitted");
            }
        }
        if (!OnlineStatus.IsClosed(OnlineFeature.Ranked)) yield return SyncRankedPendingRoutine();
        if (!OnlineStatus.IsClosed(OnlineFeature.DailyRace)) yield return SyncDailyPendingRoutine();
    }

    void EndSyncCycle()
    {
        if (!syncStepFailed)
        {
            syncFailures = 0;
            Ok(Sync, "Sync pass complete; nothing is waiting to be sent.");
            return;
        }
        float delay = SyncRetrySeconds[Math.Min(syncFailures++, SyncRetrySeconds.Length - 1)];
        syncRetryAt = Time.UnscaledNow + delay;
        Warn(Sync, $"Sync pass finished with server-side failures; the queued work is kept and retried in {delay:F0}s.");
    }

    void RetrySyncWhenDue()
    {
        if (syncRetryAt <= 0 || Time.UnscaledNow < syncRetryAt) return;
        syncRetryAt = 0;
        RequestSync("retrying after a server error");
    }

    /// <summary>An exception stops only the routine that threw it, however deeply that is nested.</summary>
    IEnumerator Guarded(IEnumerator step)
    {
        using var disposal = step as IDisposable;
        while (TryAdvance(step)) yield return step.Current is IEnumerator nested ? Guarded(nested) : step.Current;
    }

    bool TryAdvance(IEnumerator step)
    {
        try
        {
            return step.MoveNext();
        }
        catch (Exception exception)
        {
            MarkSyncStepFailed();
            Fail(Sync, $"A sync step threw and was stopped: {exception}");
            return false;
        }
    }
}

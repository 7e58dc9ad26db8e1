/*
 * Refreshes the player id, name, ranked status and, when due, the records from the server, and
 * restores cached values at start. One client_bootstrap call normally brings everything; if the
 * server lacks that function, separate calls do the same work. A stamp in the cache records the
 * last complete read and lets later sync passes skip the request while it is fresh. Failures go to
 * the sync pass.
 */
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// The server's view of the account, read now and then and kept in the cache.
public sealed partial class SupabaseBootstrap
{
    const string SnapshotStampKey = "account.snapshot";
    const long SnapshotFreshSeconds = 600;

    /// <summary>
    /// Once set, later refreshes go straight to the individual calls instead of meeting the same
    /// 404 each time.
    /// </summary>
    bool snapshotRpcMissing;

    /// <summary>
    /// With a stamp 300 seconds old and nothing forced or due, no request is made. Due records
    /// override the freshness, and recordsDue also decides whether the server is asked to include
    /// them.
    /// </summary>
    public IEnumerator RefreshAccountSnapshotRoutine(bool force, bool forceRecords)
    {
        long age = OnlineCache.AgeOf(SnapshotStampKey);
        bool recordsDue = forceRecords || RecordSync.IsReconcileDue;
        if (age < SnapshotFreshSeconds && !force && !recordsDue)
        {
            Think(Sync, $"Account snapshot is {age}s old; no request needed.");
            yield break;
        }

        NetResponse response = NetResponse.None;
        if (!snapshotRpcMissing) yield return Ask("client_bootstrap", new { p_include_records = recordsDue }, r => response = r, Sync);
        // The code matters as well as the outcome: a local refusal for a foreign address is
        // Rejected too, but with code 0.
        if (response is { Outcome: NetOutcome.Rejected, Code: 404 })
        {
            Warn(Sync, "The server has no client_bootstrap function yet; reading the account with individual calls.");
            snapshotRpcMissing = true;
        }

        if (snapshotRpcMissing) yield return RefreshSnapshotIndividuallyRoutine(recordsDue);
        else if (!response.Ok) syncPass.NoteResponse(response);
        else if (Parse<AccountSnapshot>(response.Text, Sync, "Account snapshot could not be parsed", null) is not { } snapshot)
            MarkSyncStepFailed();
        else
        {
            ApplyPlayerId(snapshot.player_id, "server account snapshot");
            // If the id just applied means another player, this snapshot is dropped and a new one
            // is read with records, so the reconciliation covers that player in full.
            if (TakePlayerChange()) yield return RefreshAccountSnapshotRoutine(force: true, forceRecords: true);
            else ApplySnapshot(snapshot);
        }
    }

    void ApplySnapshot(AccountSnapshot snapshot)
    {
        ApplyUsername(snapshot.username);
        ApplyRankedStatus(snapshot.ranked);
        string reconciled = "";
        // Without this flag the lists say nothing about the records, so local ones are left alone.
        // With it, a missing list counts as empty.
        if (snapshot.records_included)
        {
            Records.ApplyRecordTruth(snapshot.times ??= [], snapshot.drift_scores ??= []);
            reconciled = $", {snapshot.times.Length} time(s) + {snapshot.drift_scores.Length} drift score(s) reconciled";
        }
        // Stamped after everything has been applied, so an exception on the way leaves the
        // snapshot due.
        OnlineCache.Stamp(SnapshotStampKey);
        string rating = snapshot.ranked is { qualified: true } ? $"{snapshot.ranked.elo} ELO" : "unrated";
        Ok(Sync, $"Account snapshot refreshed (name {Quote(Username)}, ranked {rating}{reconciled}).");
    }

    /// <summary>
    /// Each call is made only if the one before it succeeded, so response ends up holding the first
    /// failure, or the last success.
    /// </summary>
    IEnumerator RefreshSnapshotIndividuallyRoutine(bool includeRecords)
    {
        NetResponse response = NetResponse.None;
        yield return FetchUsernameRoutine(r => response = r);
        if (response.Ok) yield return Ask("ranked_get_status", null, r => response = r, Sync);
        ApplyRankedStatus(ReplyOf<RankedStatus>(response));
        if (response.Ok && includeRecords)
        {
            yield return Ask("get_my_times", null, r => response = r, Sync);
            MyTimeRow[]? times = response.Ok ? ParseArray<MyTimeRow>(response.Text) : null;
            if (response.Ok) yield return Ask("get_my_drift_scores", null, r => response = r, Sync);
            MyDriftScoreRow[]? scores = response.Ok ? ParseArray<MyDriftScoreRow>(response.Text) : null;
            // Both lists must be readable before records are reconciled. If one is not, the
            // routine leaves without a stamp and the next pass reads again.
            if (times != null && scores != null) Records.ApplyRecordTruth(times, scores);
            else if (response.Ok) yield break;
        }
        if (response.Ok) OnlineCache.Stamp(SnapshotStampKey);
        else syncPass.NoteResponse(response);
    }

    /// <summary>
    /// Runs at creation and again when a session is first established. Missing entries reset their
    /// value to empty, so nothing of an earlier account remains in these fields.
    /// </summary>
    void HydrateFromCache()
    {
        PlayerId = OnlineCache.Read<PlayerIdDoc>(PlayerIdCacheKey)?.player_id ?? "";
        AdoptUsername(OnlineCache.Read<CachedUsername>(UsernameCacheKey)?.username ?? "");
        AdoptRankedStatus(OnlineCache.Read<RankedStatus>(RankedStatusKey));
        LoadBadgeCache();
    }

    void AdoptRankedStatus(RankedStatus? status)
    {
        CachedRankedStatus = status;
        RankedContext.SetStatus(status?.elo ?? 0, status?.qualified ?? false);
    }
}

/*
 * Turns a finished race into a RankedPending item and stores it in the outbox before any network
 * traffic. OnRankedRunFinished serves a running match, an armed bot capture, or both with one
 * item, and RankedRoute decides whether the run counts. After the item is stored, the match gets
 * its local finish and the capture is used up. Delivery follows in a sync pass requested for the
 * next frame.
 */
using Vantor.Story;

namespace Vantor.Online;

// Writes a finished ranked run down before anything is sent.
public sealed partial class SupabaseBootstrap
{
    /// <summary>
    /// Stamped on runs that belong to no match. SyncRankedPendingRoutine discards queued bot
    /// captures with another number, so raising it drops those still waiting.
    /// </summary>
    public const int RankedCompatibilityVersion = 3;

    public static string RankedPendingPath => Path.Combine(ServerScope.Folder, "ranked_pending_v1.json");

    /// <summary>
    /// Created at first use and then kept, so all callers share one queue and one folder of ghost
    /// files.
    /// </summary>
    public Outbox<RankedPending> RankedOutbox => field ??= new(RankedPendingPath, Path.Combine(ServerScope.Folder, "RankedPending"),
        trouble => Log.Warning($"[Ranked] Pending result queue {trouble}"));

    public int PendingRankedBotCaptureCount => RankedOutbox.Items.Count(item => item.IsBotCapture);

    public void RetryPendingRankedUploads() => RequestSync("ranked uploads retried by hand");

    public void OnRankedRunFinished(FinishedRun run)
    {
        // A match that already has a result is treated as no match, so a second finish cannot
        // queue another result for it.
        RankedContext.Match? match = RankedContext.HasResult ? null : RankedContext.Active;
        bool capturing = RankedBotCapture.IsArmed;
        if (match == null && !capturing || RankedRoute() is not { } route) return;

        var item = new RankedPending
        {
            account = CloudFolder.Account,
            match_id = match?.match_id ?? "",
            player_run_id = Guid.NewGuid().ToString(),
            route_id = route,
            compatibility_version = match?.compatibility_version ?? RankedCompatibilityVersion,
            finish_time_ms = run.TimeMs,
            car_snapshot = run.Ghost.Length > 0 ? run.Snapshot : "{}",
            bot_key = capturing ? RankedBotCapture.BotKey : "",
            bot_name = capturing ? RankedBotCapture.BotName : "",
            bot_rank = capturing ? RankedBotCapture.AssignedRank : 0,
        };
        // The ghost is staged before the item is added, so the stored item already knows its file.
        // If staging fails, local_ghost_path stays null and the run is queued without a ghost.
        string file = item.player_run_id + ".bin";
        if (run.Ghost.Length > 0
            && RankedOutbox.TryStage(file, run.Ghost, error => Log.Warning($"[Ranked] Ghost could not be staged: {error}")))
            item.local_ghost_path = RankedOutbox.GhostPath(file);
        RankedOutbox.Add(item);

        if (match != null) RankedContext.FinishLocally(item.finish_time_ms);
        // Reached only after the item is queued. A run that RankedRoute turns down returns earlier
        // and leaves the capture armed for another try.
        if (capturing) RankedBotCapture.Consume();
        RequestSyncNextFrame("ranked run finished");
    }

    /// <summary>The track just raced, if the run counts.</summary>
    static string? RankedRoute()
    {
        if (StoryRaceContext.Active is not { Mode: StoryRaceMode.Sprint, UseFullLoop: true }
            || SelectionState.SelectedTrack is not { IsClosedLoop: true } track)
        {
            if (RankedBotCapture.IsArmed) Log.Warning("[Ranked] Bot capture ignored: the run was not a full-loop Sprint.");
            return null;
        }
        string? expected = RankedBotCapture.IsArmed ? RankedBotCapture.ExpectedRoute : null;
        // With no capture armed, or one without an expected route, any closed loop driven as a
        // full-loop Sprint is accepted.
        if (string.IsNullOrEmpty(expected) || expected == track.Id) return track.Id;
        Log.Warning($"[Ranked] Bot capture remains armed: expected {expected}, but the completed route was {track.Id}.");
        return null;
    }
}

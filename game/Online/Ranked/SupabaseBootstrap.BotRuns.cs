/*
 * Lists and deletes the recorded runs of the ranked rivals, and starts the background recorder on
 * a private server. A deletion first removes the rows through the server and then the ghost
 * objects those rows pointed to. DeleteRankedBotRuns checks the ids before its routine sends
 * anything.
 */
using Vantor.UI.Framework;

namespace Vantor.Online;

// The rivals' recorded runs, for an account that may record them.
public sealed partial class SupabaseBootstrap
{
    const int MaxBotRunsDeletedAtOnce = 500;

    /// <summary>
    /// Stays null until a start succeeds, so a failed start is tried again at the next call of
    /// RecordRivalsForMyself.
    /// </summary>
    RivalRecorder? rivalRecorder;

    public void FetchRankedBotRuns(Action<RankedBotRunInventory?> onFetched, Action<string> onError) =>
        Call("ranked_list_bot_runs", null, response =>
        {
            var inventory = ReplyOf<RankedBotRunInventory>(response);
            // A reply without a list becomes an empty one, so the caller need not check runs for
            // null.
            inventory?.runs ??= [];
            if (response.Ok) onFetched?.Invoke(inventory);
            else onError?.Invoke("Could not load the ranked bot library.");
        });

    /// <summary>Answers how many were deleted, and how many an open match still holds.</summary>
    public void DeleteRankedBotRuns(IReadOnlyList<string> runIds, Action<int, int> onDeleted, Action<string> onError)
    {
        // Ids that are no GUIDs are dropped and the rest is cut to the limit: of 600 valid ids,
        // the first 500 are sent. An empty selection succeeds with zeros, while a selection of
        // nothing but bad ids is an error.
        string[] valid = [.. (runIds ?? []).Where(id => Guid.TryParse(id, out _)).Take(MaxBotRunsDeletedAtOnce)];
        if (runIds is not { Count: > 0 }) onDeleted?.Invoke(0, 0);
        else if (valid.Length == 0) onError?.Invoke("No valid run ids were selected.");
        else StartRoutine(DeleteRankedBotRunsRoutine(valid, onDeleted, onError));
    }

    /// <summary>A private server has nobody to race but the rivals, whose runs are driven in the background, once.</summary>
    void RecordRivalsForMyself()
    {
        if (rivalRecorder == null && link is { IsPrivate: true, Address: { } address } && !ComingSoonNotice.Ranked)
            rivalRecorder = RivalRecorder.Start(address.Text);
    }

    IEnumerator DeleteRankedBotRunsRoutine(string[] runIds, Action<int, int> onDeleted, Action<string> onError)
    {
        RankedBotDeleteResult? result = null;
        yield return Ask(
            "ranked_delete_bot_runs", new { p_run_ids = runIds }, response => result = ReplyOf<RankedBotDeleteResult>(response));
        if (result == null)
        {
            onError?.Invoke("The bot runs were not deleted. This account may not be an authorized recorder.");
            yield break;
        }
        string[] paths = result.deleted_paths ?? [];
        // Starts as true because a reply without paths leaves nothing to clean up.
        bool cleaned = true;
        if (paths.Length > 0) yield return DeleteGhostObjectsRoutine(paths, ok => cleaned = ok);
        // The rows are already gone, so leftover ghost objects are logged and the deletion is
        // still reported as done.
        if (!cleaned) Log.Warning("[Ranked] Run rows were deleted, but some ghost objects need storage cleanup.");
        onDeleted?.Invoke(paths.Length, result.blocked_ids?.Length ?? 0);
    }
}

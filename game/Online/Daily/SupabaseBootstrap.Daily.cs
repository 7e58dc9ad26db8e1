/*
 * Asks the server about the daily event and hands typed replies to callbacks, with OnlineCache in
 * between. Status and board come from the cache while young enough or while offline, and the
 * cached copy also stands in when a call brings no usable reply. End times are moved to
 * OnlineClock before they are stored: a status reply carries the server's own time for this, and
 * the board and a prepared attempt borrow the moved end from the cached status of the same event.
 * Replays need two stages, a manifest and then one download per car.
 */
using System.Globalization;

namespace Vantor.Online;

// Today's shared race: its status and board, entering it, and its replays.
public sealed partial class SupabaseBootstrap
{
    public const string DailyGhostBucket = "daily-race-ghosts";
    const string DailyStatusKey = "daily.status", DailyBoardKey = "daily.board";
    const long DailyStatusFreshSeconds = 90, DailyBoardFreshSeconds = 20;

    /// <summary>Until its event ends.</summary>
    public DailyStatus? CachedDailyStatus =>
        OnlineCache.Read<DailyStatus>(DailyStatusKey) is { } status && !DailyEventEnded(status.current) ? status : null;

    /// <summary>
    /// A missing event counts as ended, but one whose end cannot be read counts as still running.
    /// At exactly ends_at it has ended.
    /// </summary>
    public static bool DailyEventEnded(DailyEventStatus? status) =>
        status == null || InstantOf(status.ends_at) is { } end && end <= OnlineClock.Now;

    /// <summary>
    /// The server's named refusals are looked for first, because the outcome alone cannot tell them
    /// apart.
    /// </summary>
    public static string DailyError(NetResponse response)
    {
        if (response.Mentions("daily_closed")) return "Today's Daily Race has closed. Load the new event.";
        if (response.Mentions("daily_attempt_not_started")) return "That Daily Race attempt is no longer available.";
        if (response.Mentions("daily_replay_not_earned")) return "Complete the Daily Race to unlock its replay.";
        if (response.Mentions("daily_replay_gone")) return "That race is too long ago to replay.";
        return response.Outcome switch
        {
            NetOutcome.Offline => "Daily Race needs an internet connection for this.",
            NetOutcome.NotSignedIn => "Daily Race needs your Vantor account. Try again in a moment.",
            _ => "Daily Race is temporarily unavailable.",
        };
    }

    public void FetchDailyStatus(Action<DailyStatus?> onComplete)
    {
        DailyStatus? cached = CachedDailyStatus;
        // Offline, a cached status of any age will do while its event runs. Online, a stale one is
        // held back for the callback in case the call brings nothing.
        if (cached != null && (OnlineCache.AgeOf(DailyStatusKey) < DailyStatusFreshSeconds || !OnlineStatus.IsOnline))
        {
            onComplete?.Invoke(cached);
            return;
        }
        Call("daily_get_status", null, response =>
        {
            var status = ReplyOf<DailyStatus>(response);
            if (status?.current != null)
            {
                // Done before the write, so that CachedDailyStatus and EndByOwnClock find the
                // moved end.
                TellEndByOwnClock(status);
                OnlineCache.Write(DailyStatusKey, status);
            }
            onComplete?.Invoke(status ?? cached);
        });
    }

    /// <summary>On a computer whose clock is wrong the day would else be over too soon, or never.</summary>
    static void TellEndByOwnClock(DailyStatus status)
    {
        // If the server says 12:00 with the end at 18:00 while OnlineClock says 15:00, six hours
        // are left and 21:00 is stored. When one of the times cannot be read, the end stays as
        // sent.
        if (InstantOf(status.server_now) is { } now && status.current is { } today && InstantOf(today.ends_at) is { } end)
            today.ends_at = (OnlineClock.Now + (end - now)).ToString("o", CultureInfo.InvariantCulture);
    }

    /// <summary>For answers that do not tell the server's time: the status of the same day did.</summary>
    string? EndByOwnClock(string? eventId, string? endsAt) =>
        CachedDailyStatus?.current is { } today && today.event_id == eventId ? today.ends_at : endsAt;

    /// <summary>
    /// Text without an offset is read as UTC. Null or unreadable text gives null, and the caller
    /// decides what that means.
    /// </summary>
    static DateTimeOffset? InstantOf(string? text) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out DateTimeOffset instant) ? instant : null;

    public void FetchDailyBoard(Action<DailyBoard?> onComplete, bool force = false)
    {
        // Comparing a null end gives false, so a board whose end cannot be read is not reused;
        // DailyEventEnded leans the other way.
        DailyBoard? cached = OnlineCache.Read<DailyBoard>(DailyBoardKey, out long age) is { rows: not null } kept
            && InstantOf(kept.ends_at) > OnlineClock.Now ? kept : null;
        // Force skips only the age check: offline, the kept board still answers.
        if (cached != null && (!force && age < DailyBoardFreshSeconds || !OnlineStatus.IsOnline))
        {
            onComplete?.Invoke(cached);
            return;
        }
        Call("daily_get_board", null, response =>
        {
            var board = ReplyOf<DailyBoard>(response);
            board?.ends_at = EndByOwnClock(board.event_id, board.ends_at);
            if (board?.rows != null) OnlineCache.Write(DailyBoardKey, board);
            onComplete?.Invoke(board ?? cached);
        });
    }

    public void PrepareDailyAttempt(Action<DailyPrepared> onPrepared, Action<string> onError) =>
        Call("daily_prepare_attempt", null, response =>
        {
            if (ReplyOf<DailyPrepared>(response) is not { attempt_id.Length: > 0 } prepared)
            {
                onError?.Invoke(response.Ok ? "The Daily Race assignment was invalid." : DailyError(response));
                return;
            }
            // Must come before the delete below, since EndByOwnClock reads the very status that is
            // deleted; afterwards only the end as sent would be left.
            prepared.ends_at = EndByOwnClock(prepared.event_id, prepared.ends_at);
            OnlineCache.Delete(DailyStatusKey);
            onPrepared?.Invoke(prepared);
        });

    /// <param name="kind">"top10" or "personal".</param>
    public void FetchDailyReplay(string eventId, string kind, Action<DailyReplayManifest> onFetched, Action<string> onError) =>
        StartRoutine(FetchDailyReplayRoutine(eventId, kind, onFetched, onError));

    IEnumerator FetchDailyReplayRoutine(string eventId, string kind, Action<DailyReplayManifest> onFetched, Action<string> onError)
    {
        // Event and kind are both in the key, and no age is checked: a stored manifest with cars
        // is used again without asking the server.
        string key = $"daily.replay.{eventId}.{kind}";
        var manifest = OnlineCache.Read<DailyReplayManifest>(key);
        if (manifest?.cars == null)
        {
            NetResponse response = NetResponse.None;
            yield return Ask("daily_get_replay_manifest", new { p_event_id = eventId, p_kind = kind }, r => response = r);
            manifest = ReplyOf<DailyReplayManifest>(response);
            if (manifest?.cars == null)
            {
                onError?.Invoke(response.Ok ? "The recorded Daily Race field could not be read." : DailyError(response));
                yield break;
            }
            OnlineCache.Write(key, manifest);
        }
        foreach (DailyReplayCar car in manifest.cars)
        {
            // All or nothing: the first car without bytes ends the routine with an error, so
            // onFetched gets only a manifest whose cars all have their replay.
            yield return DownloadGhostRoutine(DailyGhostBucket, car.ghost_path, bytes => car.ghost_bytes = bytes);
            if (car.ghost_bytes != null) continue;
            onError?.Invoke(OnlineStatus.IsOnline
                ? "One of the recorded Daily Race runs could not be downloaded."
                : "Reconnect to download this replay.");
            yield break;
        }
        onFetched?.Invoke(manifest);
    }
}

/*
 * Sends what a player does to another to the server and gives the caller one outcome. Most methods
 * only build arguments for RunFriendAction, where null arguments mean unusable input and end as
 * NotFound without a call; ReportPlayer has its own outcome type and calls RunQuiet itself. Once
 * the server has given a definite answer, NoteFriendsChanged drops the cached friends and raises
 * FriendsChanged, on which FriendsCoordinator fetches anew. SendFriendRequest also holds back
 * handles whose last request failed.
 */
using static Vantor.Online.SupabaseLog;
using Outcome = Vantor.Online.FriendActionOutcome;

namespace Vantor.Online;

// All that a player can do to another.
public sealed partial class SupabaseBootstrap
{
    const float FriendLinkBackoffFirstSeconds = 30, FriendLinkBackoffMaxSeconds = 600;
    const int FriendLinkBackoffMaxHandles = 16;

    readonly Dictionary<string, FriendLinkBackoff> friendLinkBackoff = [];

    /// <summary>
    /// Until is in unscaled game time. The default value, with no failures and Until at 0, stands
    /// for a handle without an entry and holds nothing back.
    /// </summary>
    readonly record struct FriendLinkBackoff(int Failures, float Until);

    public void SendFriendRequest(string typed, Action<Outcome> onComplete)
    {
        if (NormalizeFriendHandle(typed) is not { } handle) onComplete?.Invoke(Outcome.NotFound);
        else if (friendLinkBackoff.GetValueOrDefault(handle).Until > Time.UnscaledNow) onComplete?.Invoke(Outcome.Failed);
        else
        {
            RunFriendAction("send_friend_request", new { p_handle = handle }, Outcome.Requested, outcome =>
            {
                NoteFriendLinkOutcome(handle, outcome);
                onComplete?.Invoke(outcome);
            });
        }
    }

    /// <summary>
    /// Goes by profile id and takes no part in the backoff, which is kept by handle.
    /// </summary>
    public void SendFriendRequestTo(string? profileId, Action<Outcome> onComplete) =>
        RunFriendAction("send_friend_request_to", About(profileId), Outcome.Requested, onComplete);

    /// <summary>
    /// Accepted is the success value even for a refusal; Declined comes from the server's own word
    /// in the reply.
    /// </summary>
    public void AnswerFriendRequest(string? profileId, bool accept, Action<Outcome> onComplete) => RunFriendAction("answer_friend_request",
        IsUuid(profileId) ? new { p_profile_id = profileId, p_accept = accept } : null, Outcome.Accepted, onComplete);

    public void RemoveFriend(string? profileId, Action<Outcome> onComplete) =>
        RunFriendAction("remove_friend", About(profileId), Outcome.Removed, onComplete);

    /// <summary>
    /// The id joins BlockedIds only after the server has confirmed the block.
    /// </summary>
    public void BlockPlayer(string profileId, Action<Outcome> onComplete) =>
        RunFriendAction("block_player", About(profileId), Outcome.Done, onComplete, () => BlockedIds.Add(profileId));

    public void UnblockPlayer(string? profileId, Action<Outcome> onComplete) =>
        RunFriendAction("unblock_player", About(profileId), Outcome.Done, onComplete, () => BlockedIds.Remove(profileId!));

    public void SetFriendRequests(bool allow, Action<Outcome> onComplete) =>
        RunFriendAction("set_friend_requests", new { p_allow = allow }, Outcome.Done, onComplete);

    public void MarkFriendNewsSeen(Action<Outcome>? onComplete) =>
        RunFriendAction("mark_friend_news_seen", new { }, Outcome.Done, onComplete);

    public void PublishShowcase(string carId, string snapshotJson, bool picked, int level, Action<Outcome> onComplete)
    {
        var showcase = new { p_car_id = carId, p_snapshot = snapshotJson, p_picked = picked, p_level = Math.Max(level, 0) };
        if (string.IsNullOrEmpty(carId) || string.IsNullOrEmpty(snapshotJson)) onComplete?.Invoke(Outcome.Failed);
        else RunFriendAction("publish_showcase", showcase, Outcome.Done, onComplete);
    }

    /// <summary>
    /// An empty subject is treated like a bad id: it yields null arguments and so NotFound.
    /// </summary>
    public void GiveRespect(string? profileId, string subject, Action<Outcome> onComplete) => RunFriendAction("give_respect",
        IsUuid(profileId) && !string.IsNullOrEmpty(subject) ? new { p_profile_id = profileId, p_subject = subject } : null,
        Outcome.RespectGiven, onComplete);

    /// <param name="reason">"name", "cheating" or "other".</param>
    public void ReportPlayer(string profileId, string reason, Action<ReportOutcome> onComplete)
    {
        if (!IsUuid(profileId)) onComplete?.Invoke(ReportOutcome.NotFound);
        else if (reason is not ("name" or "cheating" or "other")) onComplete?.Invoke(ReportOutcome.Failed);
        else
        {
            // A report changes no friendship, so the friends cache stays and FriendsChanged is not
            // raised.
            RunQuiet("report_player", new { p_target_profile_id = profileId, p_reason = reason }, response =>
            {
                ReportOutcome outcome = response.Ok ? ReportOutcome.Sent : FriendReplies.ReportErrorOutcome(response);
                Think(Friends, $"report_player: {outcome}.");
                onComplete?.Invoke(outcome);
            });
        }
    }

    static object? About(string? profileId) => IsUuid(profileId) ? new { p_profile_id = profileId } : null;

    void RunFriendAction(string rpc, object? arguments, Outcome success, Action<Outcome>? onComplete, Action? onSuccess = null)
    {
        if (arguments == null)
        {
            onComplete?.Invoke(Outcome.NotFound);
            return;
        }
        RunQuiet(rpc, arguments, response =>
        {
            Outcome outcome = FriendReplies.OutcomeOf(response, success);
            // Comes before NoteFriendsChanged, so that the blocked ids kept there already hold
            // this change.
            if (outcome == success) onSuccess?.Invoke();
            // A refusal such as AlreadyFriends or FriendsFull refreshes too, since it may show
            // that the cached list is out of date. Offline and Failed tell nothing about the
            // friends.
            if (outcome is not (Outcome.Offline or Outcome.Failed)) NoteFriendsChanged(rpc);
            Think(Friends, $"{rpc}: {outcome}.");
            onComplete?.Invoke(outcome);
        });
    }

    void NoteFriendsChanged(string what)
    {
        // Who is blocked must outlast the snapshot that said so.
        blockedIds = BlockedIds;
        OnlineCache.Delete(FriendsCacheKey);
        friendsCacheEpoch++;
        // Only actions that change who is a friend or blocked reach the leaderboards; respect,
        // showcase and seen news leave that cache alone.
        if (what is "send_friend_request" or "send_friend_request_to" or "answer_friend_request" or "remove_friend" or "block_player"
            or "unblock_player")
            InvalidateLeaderboardCache("friends changed");
        // Raised last, because listeners fetch at once and must not find the old cache.
        FriendsChanged.Raise();
    }

    void NoteFriendLinkOutcome(string handle, Outcome outcome)
    {
        // No verdict from the server, so an earlier failure count and its pause stay as they are.
        if (outcome == Outcome.Offline) return;
        // Takes the entry out whatever the outcome, so anything but Failed ends the backoff.
        // Without an entry, earlier has 0 failures.
        friendLinkBackoff.Remove(handle, out FriendLinkBackoff earlier);
        if (outcome != Outcome.Failed) return;
        // A full table is emptied as a whole; this handle's own count survives in earlier.
        if (friendLinkBackoff.Count >= FriendLinkBackoffMaxHandles) friendLinkBackoff.Clear();
        // Doubles with each failure: 30, 60, 120, 240 and 480 seconds, then 600 instead of 960.
        // The exponent stops at 10 because failures keep counting and a larger shift would
        // overflow.
        float delay = Math.Min(FriendLinkBackoffFirstSeconds * (1 << Math.Min(earlier.Failures, 10)), FriendLinkBackoffMaxSeconds);
        friendLinkBackoff[handle] = new(earlier.Failures + 1, Time.UnscaledNow + delay);
        Warn(Friends, $"A friend request failed on the server; that tag is not resent for {delay:F0}s.");
    }
}

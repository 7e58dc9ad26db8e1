/*
 * Sends lobby requests through RunQuiet and hands each result to a callback. FetchLobbies alone
 * keeps state: the last listing, its time and a flag that lets one request run at a time. The
 * invite and the match report turn the server's one-word reply into an outcome or a text for the
 * caller.
 */
namespace Vantor.Online;

// Tells friends about a hosted two-player session, and finds theirs.
public sealed partial class SupabaseBootstrap
{
    const float LobbiesMinIntervalSeconds = 15;

    FriendLobby[] lastLobbies = [];
    float lastLobbiesAt;
    bool lobbiesRequestActive;

    public void FetchLobbies(Action<FriendLobby[]> onComplete, bool allowStale = false)
    {
        // A caller during a running request gets the last listing at once rather than waiting.
        // With allowStale, a listing read at 100 still serves at 114, and at 115 the server is
        // asked.
        if (!OnlineStatus.MayAsk || lobbiesRequestActive || allowStale && Time.UnscaledNow - lastLobbiesAt < LobbiesMinIntervalSeconds)
        {
            onComplete?.Invoke(OnlineStatus.MayAsk ? lastLobbies : []);
            return;
        }
        // Set before the call, because the callback that clears it may run before RunQuiet
        // returns.
        lobbiesRequestActive = true;
        RunQuiet("get_lobbies", null, response =>
        {
            lobbiesRequestActive = false;
            // A failed or unreadable reply keeps the old listing and its time, and the caller
            // still gets that listing.
            if (response.Ok && ParseArray<FriendLobby>(response.Text) is { } lobbies)
                (lastLobbies, lastLobbiesAt) = (lobbies, Time.UnscaledNow);
            onComplete?.Invoke(lastLobbies);
        });
    }

    /// <summary>Opening it again renews the listing.</summary>
    public void OpenLobby(string joinCode, string trackId, string modeId, bool visibleToFriends, Action<bool>? onComplete) =>
        RunQuiet("open_lobby",
            new { p_join_code = joinCode ?? "", p_track = trackId ?? "", p_mode = modeId ?? "", p_visible = visibleToFriends },
            response => onComplete?.Invoke(response.Ok));

    public void CloseLobby(string joinCode) => RunQuiet("close_lobby", new { p_join_code = joinCode }, null);

    public void InviteToLobby(string profileId, Action<FriendActionOutcome> onComplete)
    {
        if (About(profileId) is not { } guest)
        {
            onComplete?.Invoke(FriendActionOutcome.NotFound);
            return;
        }
        // A failed call is mapped by its error. Of the successful replies only "invited" counts as
        // done; another word means NotFound.
        RunQuiet("invite_to_lobby", guest, response => onComplete?.Invoke(!response.Ok ? FriendReplies.FriendErrorOutcome(response)
            : TrimJsonString(response.Text) == "invited" ? FriendActionOutcome.Done : FriendActionOutcome.NotFound));
    }

    /// <summary>
    /// A null iWon is passed on as null, not as a loss. The callback gets the server's word, or
    /// "failed".
    /// </summary>
    public void ReportLiveResult(string sessionId, string opponentHandle, bool? iWon, Action<string>? onComplete) =>
        RunQuiet("report_live_result", new { p_session_id = sessionId ?? "", p_opponent_handle = opponentHandle ?? "", p_i_won = iWon },
            response => onComplete?.Invoke(response.Ok ? TrimJsonString(response.Text) : "failed"));
}

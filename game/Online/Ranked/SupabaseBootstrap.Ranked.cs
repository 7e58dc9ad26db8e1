/*
 * Keeps the player's rating and gets, starts and leaves ranked matches. CreateRankedMatch first
 * delivers queued results and then asks for an opponent; StartRankedMatch takes the stake, and
 * LeaveRankedMatch gives the race up. The rating lives in CachedRankedStatus and in the online
 * cache, which are updated together after a start, a status reply or a confirmed result. A start
 * whose outcome is unknown is kept in unansweredStart and handed out again in place of a new
 * match.
 */
namespace Vantor.Online;

// The player's rating, and getting a match against a rival's ghost.
public sealed partial class SupabaseBootstrap
{
    const string RankedStatusKey = "ranked.status", RecentOpponentsKey = "ranked_recent_opponents_v1";
    const int MaxRecentOpponents = 8;

    // Its stake may be taken: nobody knows whether the server heard of the start.
    RankedContext.Match? unansweredStart;

    public RankedStatus? CachedRankedStatus { get; private set; }

    public long RankedStatusAgeSeconds => OnlineCache.AgeOf(RankedStatusKey);

    /// <summary>
    /// Newest first, as RememberRankedOpponent writes them. The ids are joined by commas, so an id
    /// must not contain one.
    /// </summary>
    static string[] RecentOpponents =>
        Preferences.GetString(CareerScope.Key(RecentOpponentsKey)).Split(',', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// Known error codes are checked before the general outcome, because they tell the player more.
    /// Whatever matches neither becomes the "temporarily unavailable" sentence.
    /// </summary>
    public static string RankedErrorMessage(NetResponse response)
    {
        if (response.Mentions("ranked_no_compatible_opponents"))
            return "Ranked has no compatible ghost runs yet. Record and upload bot coverage for the loop routes.";
        if (response.Mentions("ranked_no_qualifier_benchmarks"))
            return "Ranked needs more benchmark runs before a qualifier can be calculated.";
        if (response.Mentions("ranked_match_expired")) return "That ranked assignment expired. Please start a new one.";
        if (response.Mentions("rate_limited")) return "Too many Ranked requests. Wait a few minutes and try again.";
        return response.Outcome switch
        {
            NetOutcome.Offline => "Ranked needs an internet connection to find an opponent.",
            NetOutcome.NotSignedIn => "Ranked needs your Vantor account. Try again in a moment.",
            _ => "Ranked matchmaking is temporarily unavailable.",
        };
    }

    public void FetchRankedStatus(Action<RankedStatus?> onComplete, long maxAgeSeconds)
    {
        // While offline a cached status is good at any age. While online it must be younger than
        // maxAgeSeconds, and LeaveRankedMatch passes 0 to have the server asked.
        if (CachedRankedStatus != null && (!OnlineStatus.IsOnline || RankedStatusAgeSeconds < maxAgeSeconds))
        {
            onComplete?.Invoke(CachedRankedStatus);
            return;
        }
        Call("ranked_get_status", null, response =>
        {
            // A failed reply changes nothing, so the callback then gets the older status, or null
            // if there has been none.
            ApplyRankedStatus(ReplyOf<RankedStatus>(response));
            onComplete?.Invoke(CachedRankedStatus);
        });
    }

    public void CreateRankedMatch(Action<RankedContext.Match> onCreated, Action<string> onError) =>
        StartRoutine(CreateRankedMatchRoutine(onCreated, onError));

    /// <summary>Takes the stake; the match then holds the figures that count.</summary>
    public void StartRankedMatch(RankedContext.Match? match, Action<RankedContext.Match> onStarted, Action<string> onError)
    {
        if (string.IsNullOrEmpty(match?.match_id))
        {
            onError?.Invoke("The ranked assignment was invalid.");
            return;
        }
        // Set before the call goes out, so that a start whose reply is lost is still known.
        unansweredStart = match;
        Call("ranked_start_match", new { p_match_id = match.match_id }, response =>
        {
            // Cleared once the server has clearly accepted or refused. After a timeout or a
            // similar failure it stays, and CreateRankedMatchRoutine offers the same match again.
            if (response.Ok || response.IsDefinitive) unansweredStart = null;
            if (ReplyOf<RankedStart>(response) is not { started: true } start)
            {
                onError?.Invoke(RankedErrorMessage(response));
                return;
            }
            (match.reserved_elo, match.elo_stake, match.win_elo) = (start.elo, start.elo_stake, start.win_elo);
            // Whoever leaves the race finds the rating without the stake.
            if (CachedRankedStatus is { qualified: true } status)
            {
                // Only the copy on this device changes here; the final rating comes with the
                // confirmed result.
                status.elo = start.elo;
                OnlineCache.Write(RankedStatusKey, status);
            }
            onStarted?.Invoke(match);
        });
    }

    /// <summary>Whoever leaves the race before its end has lost it, and finds that in the record.</summary>
    public void LeaveRankedMatch()
    {
        // A race that already has a result is finished and must not be reported as left.
        if (RankedContext.Active is not { } match || RankedContext.HasResult) return;
        Call("ranked_leave_match", new { p_match_id = match.match_id }, _ => FetchRankedStatus(static _ => { }, maxAgeSeconds: 0));
    }

    IEnumerator CreateRankedMatchRoutine(Action<RankedContext.Match> onCreated, Action<string> onError)
    {
        while (rankedSyncing) yield return null;
        // SyncRankedPendingRoutine returns at once while another delivery runs, so that one is
        // waited for first. Only then does this call really try to send what is queued.
        yield return SyncRankedPendingRoutine();
        // An unsent result would leave the rating behind the races driven. Results queued by
        // another account do not hold this player up.
        if (RankedOutbox.Items.Exists(item => item.AwaitsResult && !CloudFolder.IsAnothers(item.account)))
        {
            onError?.Invoke("Your last Ranked result is still syncing. Try again in a moment.");
            yield break;
        }

        // A new match would make a loss of one that was never driven. Starting it again takes nothing more.
        if (unansweredStart is { } started)
        {
            onCreated?.Invoke(started);
            yield break;
        }

        NetResponse response = NetResponse.None;
        yield return Ask("ranked_create_match", new { p_recent_opponent_ids = RecentOpponents }, r => response = r);
        // A reply counts as a match only with a non-empty match_id. A successful response without
        // one gets its own message, since no server error explains it.
        if (ReplyOf<RankedContext.Match>(response) is not { match_id.Length: > 0 } match)
        {
            onError?.Invoke(response.Ok ? "The ranked match response was invalid." : RankedErrorMessage(response));
            yield break;
        }
        // Remembered after the match is known to be valid, so failed requests do not push real
        // opponents off the list.
        RememberRankedOpponent(match.opponent_identity_id);
        onCreated?.Invoke(match);
    }

    static void RememberRankedOpponent(string identityId)
    {
        if (string.IsNullOrWhiteSpace(identityId)) return;
        // The newest id goes to the front and its older copy drops out: B added to "A,B,C" gives
        // "B,A,C". Beyond eight the oldest falls away.
        Remember(RecentOpponentsKey, string.Join(',', RecentOpponents.Prepend(identityId).Distinct().Take(MaxRecentOpponents)));
    }

    void ApplyRankedStatus(RankedStatus? status)
    {
        if (status == null) return;
        OnlineCache.Write(RankedStatusKey, status);
        AdoptRankedStatus(status);
    }

    void ApplyConfirmedRankedResult(RankedResult result)
    {
        // A result can be confirmed before any status was fetched. The counts then start from zero
        // until the server's status replaces them.
        RankedStatus status = CachedRankedStatus ??= new();
        (status.qualified, status.elo) = (true, result.confirmed_elo);
        // Qualifiers do not count as matches, and a result the server had already processed must
        // not count twice. A win at 10 played and 6 won gives 11 and 7; the same result sent again
        // leaves both as they are. The rating is set, not added, so repeating it does no harm.
        if (!result.is_qualifier && !result.already_processed)
        {
            status.matches_played++;
            if (result.won) status.wins++;
            else status.losses++;
        }
        OnlineCache.Write(RankedStatusKey, status);
    }
}

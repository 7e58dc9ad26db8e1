/*
 * Answers from the cached snapshot while it is fresh, and otherwise gathers callers in
 * friendsWaiters behind one running request. FetchFriends makes that choice; FetchFriendsRoutine
 * asks the server, repeats if friendsCacheEpoch moved meanwhile, stores the result and then
 * answers the waiters. Storing also replaces the set behind IsBlocked and drops cached
 * leaderboards when friends or news differ from the last time. RunQuiet is the plain path for
 * calls that need none of this.
 */
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// Reads the friends snapshot, through one cache and one call for all who ask.
public sealed partial class SupabaseBootstrap
{
    const string FriendsCacheKey = "friends.v1";
    const string FriendsToldKey = "friends.told";
    const long FriendsFreshSeconds = 600;

    bool friendsRequestActive;
    Action<FriendsSnapshot?>? friendsWaiters;
    int friendsCacheEpoch;
    HashSet<string>? blockedIds;

    /// <summary>An action may have changed what the server holds.</summary>
    public static event Action? FriendsChanged;

    /// <summary>
    /// Built from the cached snapshot on first use, so IsBlocked can answer before any fetch.
    /// StoreFriends later swaps in a new set.
    /// </summary>
    HashSet<string> BlockedIds => blockedIds ??= BlockedOf(OnlineCache.Read<FriendsSnapshot>(FriendsCacheKey));

    /// <summary>"Name#0042" from that or from "Name-0042".</summary>
    public static string? NormalizeFriendHandle(string? text)
    {
        string? handle = text?.Trim().Replace('-', '#');
        // Exactly one '#' may remain after the replacement: "Max_1-7" gives "Max_1#7", while
        // "Max-1-7" splits into three and fails. The tag is not padded and the case is kept.
        bool valid = handle?.Split('#') is [{ Length: >= 3 and <= 16 } name, { Length: >= 1 and <= 4 } tag]
            && name.All(c => char.IsAsciiLetterOrDigit(c) || c == '_') && tag.All(char.IsAsciiDigit);
        return valid ? handle : null;
    }

    /// <summary>
    /// TryParseExact tolerates white space around the value; the length check does not.
    /// </summary>
    public static bool IsUuid([NotNullWhen(true)] string? value) => value?.Length == 36 && Guid.TryParseExact(value, "D", out _);

    /// <summary>
    /// Strips one pair of quotes and leaves escapes inside as they are. A lone quote does not match
    /// the pattern and stays.
    /// </summary>
    public static string TrimJsonString(string raw) => (raw ?? "").Trim() switch { ['"', .. var inner, '"'] => inner, var bare => bare };

    public bool IsBlocked(string? profileId) => !string.IsNullOrEmpty(profileId) && BlockedIds.Contains(profileId);

    public void FetchFriends(Action<FriendsSnapshot?> onComplete, bool forceRefresh = false)
    {
        var cached = OnlineCache.Read<FriendsSnapshot>(FriendsCacheKey, out long age);
        // Where reading is not allowed, the cached copy goes out whatever its age, even null and
        // even with forceRefresh. Otherwise an age of 599 is served from the cache and 600 asks
        // the server.
        if (!OnlineStatus.MayRead(OnlineFeature.Friends) || cached != null && age < FriendsFreshSeconds && !forceRefresh)
        {
            onComplete?.Invoke(cached);
            return;
        }
        // A caller who arrives during a request shares its result, even with forceRefresh, since
        // no second routine starts.
        friendsWaiters += onComplete;
        if (!friendsRequestActive) StartRoutine(FetchFriendsRoutine(cached));
    }

    /// <summary>With a new best the player may have answered what was told of friends.</summary>
    public void RenewNews()
    {
        if (OnlineCache.Read<FriendsSnapshot>(FriendsCacheKey)?.news?.Length > 0) NoteFriendsChanged("personal bests submitted");
    }

    public void FetchDailyFriends(Action<DailyFriendsSnapshot?> onComplete) => RunQuiet("daily_friends", null, response =>
    {
        // If the reply yields no snapshot the caller gets null; otherwise both lists are filled in
        // and need no null check.
        var snapshot = ReplyOf<DailyFriendsSnapshot>(response, Friends, "daily_friends");
        snapshot?.today ??= [];
        snapshot?.week ??= [];
        onComplete?.Invoke(snapshot);
    });

    /// <summary>A call that touches no cache and raises no event.</summary>
    void RunQuiet(string rpc, object? arguments, Action<NetResponse>? onComplete)
    {
        // The offline answer comes before this method returns, so callers must set their own state
        // before they call it.
        if (OnlineStatus.MayAsk) Call(rpc, arguments, onComplete, Friends);
        else onComplete?.Invoke(new NetResponse(NetOutcome.Offline, 0, ""));
    }

    IEnumerator FetchFriendsRoutine(FriendsSnapshot? stale)
    {
        friendsRequestActive = true;
        FriendsSnapshot? snapshot = null;
        IEnumerator Fetch()
        {
            NetResponse response = NetResponse.None;
            yield return Ask("get_friends", new { p_with_seen_news = true }, answer => response = answer, Friends);
            // Parsing runs on a worker thread, so a long reply does not hold up the frame.
            Task<FriendsSnapshot?> reading = Task.Run(() => ReplyOf<FriendsSnapshot>(response, Friends, "get_friends"));
            yield return reading;
            snapshot = reading.Result;
        }

        // When an action ends meanwhile, the answer may be from before it.
        int epoch;
        do
        {
            // Taken anew before each request, so a change during the repeat causes another. A
            // failed request leaves snapshot null and ends the loop.
            epoch = friendsCacheEpoch;
            yield return Fetch();
        }
        while (snapshot != null && epoch != friendsCacheEpoch);
        if (snapshot != null) StoreFriends(snapshot);

        // The list is taken and the flag cleared before anyone is called. A waiter that calls
        // FetchFriends from its callback then starts a new request instead of joining a finished
        // one.
        Action<FriendsSnapshot?>? waiters = friendsWaiters;
        (friendsRequestActive, friendsWaiters) = (false, null);
        waiters.Raise(snapshot ?? stale);
    }

    void StoreFriends(FriendsSnapshot snapshot)
    {
        // The lists are filled in first, because DropBoardsOlderThan reads friends and news
        // without a null check.
        snapshot.friends ??= [];
        snapshot.incoming ??= [];
        snapshot.outgoing ??= [];
        snapshot.blocked ??= [];
        snapshot.news ??= [];
        snapshot.respects ??= [];
        OnlineCache.Write(FriendsCacheKey, snapshot);
        blockedIds = BlockedOf(snapshot);
        DropBoardsOlderThan(snapshot);
    }

    /// <summary>A board that was read before somebody became a friend, or before a friend beat the player's record, tells nothing of it.</summary>
    void DropBoardsOlderThan(FriendsSnapshot snapshot)
    {
        // Friends a and b with one news item at t give "a|b|t". Order counts, so the same friends
        // in another order also drop the boards.
        string told = string.Join('|', [.. snapshot.friends!.Select(friend => friend.id), .. snapshot.news!.Select(news => news.at)]);
        OnlineCache.TryRead(FriendsToldKey, out string? before, out _);
        if (told == before.OrIfEmpty("")) return;
        OnlineCache.Write(FriendsToldKey, told);
        InvalidateLeaderboardCache("news of friends");
    }

    static HashSet<string> BlockedOf(FriendsSnapshot? snapshot) => [.. snapshot?.blocked?.Select(entry => entry?.id ?? "") ?? []];
}

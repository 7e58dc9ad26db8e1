/*
 * Serves leaderboard rows from OnlineCache or the server. The Fetch methods turn their parameters
 * into a request and hand it to RequestBoardRows, which answers at once from the cache or puts the
 * caller on a BoardRequest. PumpBoardRequestQueue starts queued requests as places come free,
 * FetchBoardRoutine asks and has the answer parsed, and TakeBoardRows answers the waiters and
 * frees the place. The dictionary holds requests that can still be joined and the queue those not
 * yet started, so a request may be in both.
 */
using Vantor.Multiplayer;
using Vantor.Race;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// Reads the boards: cached for five minutes, equal requests merged, two at a time.
public sealed partial class SupabaseBootstrap
{
    const string BoardCachePrefix = "board.", LastTrackKey = "rankings_last_track";
    const long BoardFreshSeconds = 300;
    const int MaxActiveBoardRequests = 2;

    /// <summary>No car's look takes more, so a longer one is a stranger's mischief.</summary>
    const int LargestSnapshot = MultiplayerCarCustomization.MaximumSerializedBytes;

    /// <summary>
    /// Keyed by cache key. A request leaves when its answer is taken or when
    /// InvalidateLeaderboardCache clears the dictionary. In the second case the queue or the
    /// running routine still holds it, so its waiters get their answer.
    /// </summary>
    readonly Dictionary<string, BoardRequest> boardRequests = [];
    readonly Queue<BoardRequest> boardRequestQueue = [];
    int activeBoardRequests;

    sealed record CachedBoard(List<LeaderboardRow> rows);

    /// <summary>
    /// Stale holds the rows that were cached, but too old, when the request was made; the waiters
    /// get them if the server gives none.
    /// </summary>
    sealed record BoardRequest(string Key, string Rpc, GetLeaderboardsRequest Arguments, List<LeaderboardRow>? Stale)
    {
        public Action<List<LeaderboardRow>?>? Waiters;
    }

    /// <summary>What the boards show may be out of date.</summary>
    public static event Action? BoardsChanged;

    /// <summary>The record key of the last finished run.</summary>
    public static string LastPlayedTrack => Preferences.GetString(LastTrackKey);

    /// <summary>
    /// An unknown word or null becomes global, so the cache key and the request carry one of four
    /// words.
    /// </summary>
    public static string NormalizeBoardScope(string? scope) => scope is "country" or "region" or "friends" ? scope : "global";

    /// <summary>Without a car id the board is that of all cars.</summary>
    public void FetchLeaderboards(
        string trackId, string carId, int limit, Action<List<LeaderboardRow>?> onComplete, string scope = "global") =>
        RequestBoardRows(drift: false, "top", BoardArguments(trackId, carId, scope, 0, limit, 0), onComplete);

    public void FetchDriftLeaderboards(
        string trackId, string carId, int limit, Action<List<LeaderboardRow>?> onComplete, string scope = "global") =>
        RequestBoardRows(drift: true, "top", BoardArguments(trackId, carId, scope, 0, limit, 0), onComplete);

    /// <summary>The top rows and those around the player.</summary>
    public void FetchBoardTop(
        bool drift, string trackId, string? carId, string scope, Action<BoardPage?> onComplete, int top = 10, int window = 2) =>
        FetchBoardRange(drift, trackId, carId, scope, 0, top, window, onComplete);

    public void FetchBoardPage(
        bool drift, string trackId, string? carId, string? scope, int offset, Action<BoardPage?> onComplete, int count = 25) =>
        FetchBoardRange(drift, trackId, carId, scope, offset, count, 0, onComplete);

    public void FetchBoardRange(
        bool drift, string trackId, string? carId, string? scope, int offset, int count, int window, Action<BoardPage?> onComplete)
    {
        GetLeaderboardsRequest arguments = BoardArguments(trackId, carId, scope, Math.Max(offset, 0), count, window);
        // BoardCacheKey leaves out p_offset and p_window, so the range text has to carry them:
        // offset 25 with window 0 gives range-25-0. A negative offset has become 0 by now and
        // shares the entry of offset 0.
        RequestBoardRows(drift, $"range-{arguments.p_offset}-{window}", arguments, rows => onComplete?.Invoke(BuildBoardPage(rows)));
    }

    /// <summary>
    /// Entries and open requests go before the event is raised, so a listener that asks again at
    /// once neither reads the old rows nor joins an old request.
    /// </summary>
    public void InvalidateLeaderboardCache(string reason)
    {
        OnlineCache.DeletePrefix(BoardCachePrefix);
        boardRequests.Clear();    // their answers may be from before, so nobody joins them any more
        Records.MarkBestRecordsDirty();
        Think(Board, $"Leaderboard cache cleared: {reason}.");
        BoardsChanged.Raise();
    }

    static GetLeaderboardsRequest BoardArguments(string trackId, string? carId, string? scope, int offset, int limit, int window) => new()
    {
        p_track_id = trackId,
        p_car_id = carId,
        p_limit = limit,
        p_scope = NormalizeBoardScope(scope),
        p_offset = offset,
        p_window = window,
    };

    static void OnLeaderboardRunFinished()
    {
        Preferences.SetString(LastTrackKey, RecordKey.Current());
        Preferences.Save();
    }

    BoardPage? BuildBoardPage(List<LeaderboardRow>? rows)
    {
        // Null means that no rows are known, which a caller can tell from a page of an empty
        // board.
        if (rows == null) return null;
        // The player's own level and badge are those of this moment.
        foreach (LeaderboardRow row in rows.Where(row => row.is_me)) (row.level, row.badge) = (StoryEconomy.Level, ProfileBadges.Worn);
        return new(rows, row => !row.is_me && IsBlocked(row.profile_id));
    }

    /// <summary>
    /// Country and region are in the key although the request does not carry them, so rows fetched
    /// for one place are not shown after a move to another.
    /// </summary>
    string BoardCacheKey(string kind, GetLeaderboardsRequest board) => BoardCachePrefix
        + Digest.Sha1Hex($"{CountryCode}|{RegionCode}|{kind}|{board.p_track_id}|{board.p_car_id ?? "*"}|{board.p_limit}|{board.p_scope}");

    void RequestBoardRows(bool drift, string range, GetLeaderboardsRequest arguments, Action<List<LeaderboardRow>?> onComplete)
    {
        string key = BoardCacheKey($"{(drift ? "drift" : "time")}-{range}", arguments);
        List<LeaderboardRow>? cached = OnlineCache.Read<CachedBoard>(key, out long age)?.rows;
        // While MayAsk is false the caller gets what is cached, however old, or null. Otherwise
        // rows aged 299 seconds are still served, and at 300 the server is asked.
        if (!OnlineStatus.MayAsk || cached != null && age < BoardFreshSeconds)
        {
            onComplete?.Invoke(cached);
            return;
        }
        if (!boardRequests.TryGetValue(key, out BoardRequest? request))
        {
            request = boardRequests[key] = new BoardRequest(key, drift ? "get_drift_leaderboards" : "get_leaderboards", arguments, cached);
            boardRequestQueue.Enqueue(request);
        }
        request.Waiters += onComplete;
        PumpBoardRequestQueue();
    }

    void PumpBoardRequestQueue()
    {
        while (activeBoardRequests < MaxActiveBoardRequests && boardRequestQueue.TryDequeue(out BoardRequest? next))
        {
            activeBoardRequests++;
            StartRoutine(FetchBoardRoutine(next));
        }
    }

    // Other drivers' cars can make a board long, so another thread reads it and writes it down.
    IEnumerator FetchBoardRoutine(BoardRequest request)
    {
        NetResponse response = NetResponse.None;
        yield return Ask(request.Rpc, request.Arguments, answer => response = answer, Board);
        var reading = Task.Run(() => ReadBoard(response));
        yield return reading;
        TakeBoardRows(request, reading.Result.Rows, reading.Result.Document);
    }

    static (List<LeaderboardRow> Rows, string Document) ReadBoard(NetResponse response)
    {
        // The default is a pair of nulls, which makes TakeBoardRows fall back on the stale rows.
        if (!response.Ok || ParseArray<LeaderboardRow>(response.Text) is not { } read) return default;
        List<LeaderboardRow> rows = [.. read.OfType<LeaderboardRow>()];
        // The row keeps its place and loses just its snapshot. This comes before the document is
        // written, so the cached copy lacks it too.
        foreach (LeaderboardRow row in rows.Where(row => row.car_snapshot?.Length > LargestSnapshot)) row.car_snapshot = "";
        return (rows, WireJson.Write(new CachedBoard(rows)));
    }

    void TakeBoardRows(BoardRequest request, List<LeaderboardRow> rows, string document)
    {
        // After an invalidation the key is free or belongs to a newer request. This answer then
        // still reaches its own waiters, but it is not stored and does not remove the newer
        // request.
        if (ReferenceEquals(boardRequests.GetValueOrDefault(request.Key), request))
        {
            boardRequests.Remove(request.Key);
            OnlineCache.Write(request.Key, document);
        }
        request.Waiters.Raise(rows ?? request.Stale);
        activeBoardRequests--;
        PumpBoardRequestQueue();
    }
}

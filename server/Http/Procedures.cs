/*
 * Ties each method and path to the code that answers it, and to the flags by which the Gateway
 * decides whether it may run. Gateway.Answer looks a route up in All, then asks
 * GhostStorage.ProcedureFor, and runs the Procedure with a Call that has no Sql yet. Reads and
 * Writes wrap a handler so that it gets one with a transaction. An entry without flags needs a
 * login, a build that is new enough and a server that is not in maintenance. A new call needs a
 * line in All, or in Results if it comes in a batch.
 */
using static Vantor.Online.OnlineFeature;

namespace Vantor.Server;

/// <summary>One thing that a client can ask. It reads or writes in one transaction, or sees to its transactions itself.</summary>
public sealed record Procedure(Func<Call, object?> Run, OnlineFeature Feature = None)
{
    /// <summary>Needs no login.</summary>
    public bool IsOpen { get; init; }

    /// <summary>Answers builds that are too old, and during maintenance.</summary>
    public bool IsAlwaysOn { get; init; }
}

/// <summary>The whole contract: every method and path, and what stands behind it.</summary>
public static class Procedures
{
    /// <summary>
    /// The Gateway compares routes with both. SignUp has a further limit for each address. Submit
    /// must stay out of All: a batch runs only when no procedure is found for its route, and its
    /// items are then looked up in Results by their "rpc" name.
    /// </summary>
    public const string SignUp = "POST /auth/v1/signup", Submit = "POST /functions/v1/submit-result";
    /// <summary>
    /// Beginnings of the keys below. Keys are compared exactly, so the method is in capitals, one
    /// space follows, and a path with another case or a slash at its end does not match.
    /// </summary>
    const string Rpc = "POST /rest/v1/rpc/", Function = "POST /functions/v1/";

    /// <summary>
    /// Neither has a fixed route in All. The Gateway knows Upload by reference, gives it the larger
    /// size limit and leaves its body unparsed, with default Args. A copy made with "with" would
    /// not be recognised and would be treated as JSON. Upload is built without Reads or Writes and
    /// so sees to its transactions itself, while Download runs inside one read.
    /// </summary>
    public static readonly Procedure Upload = new(GhostStorage.Upload), Download = Reads(GhostStorage.Download);

    /// <summary>Reached only as items of a submitted batch.</summary>
    public static readonly IReadOnlyDictionary<string, Procedure> Results = new Dictionary<string, Procedure>
    {
        ["submit_time"] = Writes(Submissions.Time, Records),
        ["submit_drift_score"] = Writes(Submissions.DriftScore, Records),
        ["daily_submit_result"] = Writes(DailyRuns.Submit, DailyRace),
        ["ranked_submit_result"] = Writes(RankedResults.Submit, Ranked),
    };

    /// <summary>
    /// A route written twice raises no error here, as the indexer keeps the later entry. The order
    /// of the lines has no other meaning. Deleting an account is always on, so it works from an old
    /// build and during maintenance, but unlike the Open entries it still needs a login. Handlers
    /// that serve both times and drift scores get their Board through a lambda. Deleting ghosts
    /// uses plain new, as its handler opens its own transactions.
    /// </summary>
    public static readonly IReadOnlyDictionary<string, Procedure> All = new Dictionary<string, Procedure>
    {
        ["GET /auth/v1/health"] = Open(Reads(_ => new { })),
        [SignUp] = Open(Writes(Logins.SignUp)),
        ["POST /auth/v1/token"] = Open(Writes(Logins.Refresh)),
        [Rpc + "get_client_config"] = Open(Reads(Configuration.Client)),
        [Rpc + "get_remote_config"] = Open(Reads(Configuration.Remote)),
        [Rpc + "client_bootstrap"] = Reads(Accounts.Snapshot),
        [Rpc + "bind_device_identity"] = Writes(Bindings.Device),
        [Function + "bind-platform-identity"] = Writes(Bindings.Platform),
        [Function + "delete-account"] = Writes(Accounts.Delete) with { IsAlwaysOn = true },
        [Rpc + "set_username"] = Writes(Accounts.SetUsername),
        ["GET /rest/v1/profiles"] = Reads(Accounts.OwnRow),
        [Rpc + "set_locale"] = Writes(Accounts.SetLocale),

        [Rpc + "publish_profile_card"] = Writes(Cards.Publish, Profile),
        [Rpc + "get_profile_card"] = Reads(Cards.Get, Profile),
        [Rpc + "publish_badges"] = Writes(Cards.PublishBadges, Profile),
        [Rpc + "get_my_badges"] = Reads(Cards.MyBadges, Profile),
        [Rpc + "set_worn_badge"] = Writes(Cards.Wear, Profile),

        ["POST /storage/v1/object/list/ghosts"] = Reads(GhostStorage.List),
        ["DELETE /storage/v1/object/ghosts"] = new(GhostStorage.Delete),

        [Rpc + "get_leaderboards"] = Reads(call => BoardPages.Get(call, Board.Time), Records),
        [Rpc + "get_drift_leaderboards"] = Reads(call => BoardPages.Get(call, Board.Drift), Records),
        [Rpc + "get_my_best_records"] = Reads(OwnRecords.Best, Records),
        [Rpc + "get_my_times"] = Reads(OwnRecords.Times, Records),
        [Rpc + "get_my_drift_scores"] = Reads(OwnRecords.DriftScores, Records),
        [Rpc + "delete_my_times"] = Writes(call => OwnRecords.Delete(call, Board.Time), Records),
        [Rpc + "delete_my_drift_scores"] = Writes(call => OwnRecords.Delete(call, Board.Drift), Records),

        // Any of these may be the first call of a day, which opens its event and closes the last.
        [Rpc + "daily_get_status"] = Writes(DailyViews.Status, DailyRace),
        [Rpc + "daily_get_board"] = Writes(DailyViews.Board, DailyRace),
        [Rpc + "daily_get_replay_manifest"] = Writes(DailyViews.Replay, DailyRace),
        [Rpc + "daily_friends"] = Writes(DailyViews.Friends, DailyRace),
        [Rpc + "daily_prepare_attempt"] = Writes(DailyRuns.Prepare, DailyRace),
        [Rpc + "daily_start_run"] = Writes(DailyRuns.Start, DailyRace),
        [Rpc + "daily_claim_rewards"] = Writes(DailyPrizes.Claim, DailyRace),
        [Rpc + "daily_confirm_rewards"] = Writes(DailyPrizes.Confirm, DailyRace),

        [Rpc + "ranked_get_status"] = Reads(RankedMatches.Status, Ranked),
        [Rpc + "ranked_create_match"] = Writes(RankedMatches.Create, Ranked),
        [Rpc + "ranked_start_match"] = Writes(RankedMatches.Start, Ranked),
        [Rpc + "ranked_leave_match"] = Writes(RankedMatches.Leave, Ranked),
        [Function + "measure-ranked-ghost"] = Reads(RankedResults.Measure, Ranked),
        [Rpc + "ranked_register_bot_run"] = Writes(RivalRuns.Register, Ranked),
        [Rpc + "ranked_list_bot_runs"] = Reads(RivalRuns.List, Ranked),
        [Rpc + "ranked_delete_bot_runs"] = Writes(RivalRuns.Delete, Ranked),

        [Rpc + "get_friends"] = Reads(FriendLists.Get, Friends),
        [Rpc + "mark_friend_news_seen"] = Writes(FriendLists.MarkNewsSeen, Friends),
        [Rpc + "send_friend_request"] = Writes(Friendships.RequestByHandle, Friends),
        [Rpc + "send_friend_request_to"] = Writes(Friendships.RequestById, Friends),
        [Rpc + "answer_friend_request"] = Writes(Friendships.Answer, Friends),
        [Rpc + "remove_friend"] = Writes(Friendships.Remove, Friends),
        [Rpc + "block_player"] = Writes(Friendships.Block, Friends),
        [Rpc + "unblock_player"] = Writes(Friendships.Unblock, Friends),
        [Rpc + "set_friend_requests"] = Writes(Friendships.AllowRequests, Friends),
        [Rpc + "publish_showcase"] = Writes(Gestures.PublishShowcase, Friends),
        [Rpc + "give_respect"] = Writes(Gestures.GiveRespect, Friends),
        [Rpc + "report_player"] = Writes(Gestures.Report, Friends),

        [Rpc + "open_lobby"] = Writes(Listings.Open, Lobbies),
        [Rpc + "close_lobby"] = Writes(Listings.Close, Lobbies),
        [Rpc + "invite_to_lobby"] = Writes(Listings.Invite, Lobbies),
        [Rpc + "get_lobbies"] = Reads(Listings.Get, Lobbies),
        [Rpc + "report_live_result"] = Writes(Listings.ReportResult, Lobbies),

        ["POST /rooms/create"] = Reads(RoomCalls.Create, Lobbies),
        ["POST /rooms/join"] = Reads(RoomCalls.Join, Lobbies),
        ["POST /rooms/reconnect"] = Reads(RoomCalls.Reconnect, Lobbies),
        ["POST /rooms/mine"] = Reads(RoomCalls.Mine, Lobbies),
        ["POST /rooms/leave"] = Reads(RoomCalls.Leave, Lobbies),
    };

    /// <summary>
    /// The handler must work with the Call it is given, since the outer one still has a null Sql.
    /// Its answer has to be complete when it returns: Gateway.Handle writes it as JSON only after
    /// the transaction is over, too late for a query that is still to be run.
    /// </summary>
    static Procedure Reads(Func<Call, object?> run, OnlineFeature feature = None) => new(call => call.Read(run), feature);

    /// <summary>
    /// Like Reads, but for handlers that change the database. Each run opens its own transaction,
    /// so a batch of three results makes three of them. The feature is not checked here; the
    /// Gateway does that before it runs the procedure.
    /// </summary>
    static Procedure Writes(Func<Call, object?> run, OnlineFeature feature = None) => new(call => call.Write(run), feature);

    /// <summary>
    /// Sets both flags on a copy and keeps the handler and the feature. Such a call passes without
    /// a login, from an old build and during maintenance, yet it still needs the server's key and
    /// counts towards the caller's limit, by address if there is no login.
    /// </summary>
    static Procedure Open(Procedure procedure) => procedure with { IsOpen = true, IsAlwaysOn = true };
}

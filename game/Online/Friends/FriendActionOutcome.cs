/*
 * Turns server replies about friends and reports into enum values that callers can switch on.
 * OutcomeOf reads the text of a successful reply, and hands a failed one to FriendErrorOutcome,
 * which goes by the error message. ReportErrorOutcome does the same for reports. Unknown text
 * becomes the caller's success value in a good reply and Failed in a bad one.
 */
namespace Vantor.Online;

public enum FriendActionOutcome
{
    Requested, Accepted, AlreadyRequested, AlreadyFriends, Declined, Removed, Done, NotFound, Self,
    FriendsFull, TheirFriendsFull, TheirRequestsFull, BlocksFull, RateLimited, NameRequired,
    RespectGiven, AlreadyRespected, Offline, Failed,
}

public enum ReportOutcome { Sent, RateLimited, Self, NotFound, Offline, Failed }

/// <summary>What the server's words about friends mean.</summary>
public static class FriendReplies
{
    /// <param name="success">What a reply means that says nothing more.</param>
    public static FriendActionOutcome OutcomeOf(NetResponse response, FriendActionOutcome success) =>
        !response.Ok ? FriendErrorOutcome(response) : SupabaseBootstrap.TrimJsonString(response.Text) switch
        {
            "requested" => FriendActionOutcome.Requested,
            "accepted" => FriendActionOutcome.Accepted,
            "already_requested" => FriendActionOutcome.AlreadyRequested,
            "already_friends" => FriendActionOutcome.AlreadyFriends,
            "declined" => FriendActionOutcome.Declined,
            "not_found" or "false" => FriendActionOutcome.NotFound,
            "given" => FriendActionOutcome.RespectGiven,
            "already" => FriendActionOutcome.AlreadyRespected,
            _ => success,
        };

    /// <summary>
    /// The guarded arm stands first, so being offline wins over whatever message the response
    /// carries. "player_not_found" and "not_friends" both give NotFound, and callers can't tell
    /// them apart. A missing message falls through to Failed.
    /// </summary>
    public static FriendActionOutcome FriendErrorOutcome(NetResponse response) => response.ErrorMessage switch
    {
        _ when response.Outcome == NetOutcome.Offline => FriendActionOutcome.Offline,
        "friends_full" => FriendActionOutcome.FriendsFull,
        "their_friends_full" => FriendActionOutcome.TheirFriendsFull,
        "their_requests_full" => FriendActionOutcome.TheirRequestsFull,
        "self" => FriendActionOutcome.Self,
        "rate_limited" => FriendActionOutcome.RateLimited,
        "player_not_found" or "not_friends" => FriendActionOutcome.NotFound,
        "blocks_full" => FriendActionOutcome.BlocksFull,
        "name_required" => FriendActionOutcome.NameRequired,
        _ => FriendActionOutcome.Failed,
    };

    /// <summary>
    /// Meant for failed responses only, as it does not look at Ok: ReportPlayer tests that before
    /// it calls here.
    /// </summary>
    public static ReportOutcome ReportErrorOutcome(NetResponse response) => response.ErrorMessage switch
    {
        _ when response.Outcome == NetOutcome.Offline => ReportOutcome.Offline,
        "rate_limited" => ReportOutcome.RateLimited,
        "report_self" => ReportOutcome.Self,
        "report_unknown_player" => ReportOutcome.NotFound,
        _ => ReportOutcome.Failed,
    };
}

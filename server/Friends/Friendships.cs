/*
 * Keeps what players are to each other as one-way rows in links, at most one for each ordered
 * pair. A request is one row from sender to receiver, a block one row from the blocker, and a
 * friendship two rows, one each way. Request, Answer and Block check the state before they write.
 * Link sets one row, Befriend sets both, and Part clears both directions but spares blocks.
 */
namespace Vantor.Server;

/// <summary>Requests, friendships and blocks.</summary>
public static class Friendships
{
    public const string Requested = "requested", Friends = "friends", Blocked = "blocked";
    const int MostFriends = 100, MostIncoming = 100, MostBlocks = 200, RequestsPerDay = 30;

    /// <summary>
    /// In Request an unknown player, a block in either direction, a ban and closed requests all
    /// give this same refusal, so the caller cannot tell them apart.
    /// </summary>
    static Refusal NotFound => new("player_not_found");

    /// <summary>The ids of a player and their friends.</summary>
    public static FormattableString CircleOf(Player me) =>
        $"(select other from links where player = {me.id} and state = {Friends} union all select {me.id})";

    /// <summary>To someone whom a player has blocked, that player does not exist.</summary>
    public static Player VisibleTo(Call call, Player? other) =>
        other != null && StateOf(call.Sql, other.id, call.Me.id) != Blocked ? other : throw NotFound;

    /// <summary>On a board whoever the caller has blocked keeps the place, without the name.</summary>
    public static string NameOnBoard(Call call, string player, string? handle) =>
        StateOf(call.Sql, call.Me.id, player) == Blocked ? "" : handle ?? "";

    /// <summary>The friend whom the call names.</summary>
    public static Player NamedFriend(Call call) =>
        StateOf(call.Sql, call.Me.id, OtherId(call)) == Friends ? Player.Known(call.Sql, OtherId(call)) : throw new Refusal("not_friends");

    public static string RequestByHandle(Call call) => Request(call, Player.ByHandle(call.Sql, call.Args.Text("p_handle")));

    public static string RequestById(Call call) => Request(call, Player.ById(call.Sql, OtherId(call)));

    public static string Answer(Call call)
    {
        string sender = OtherId(call);
        bool accept = call.Args.Bool("p_accept");
        string? state = StateOf(call.Sql, sender, call.Me.id);
        // Accepting again changes nothing and gives the same answer. Declining someone who is
        // already a friend falls through to "not_found" and leaves the friendship.
        if (accept && state == Friends) return "accepted";
        if (state != Requested) return "not_found";
        if (accept) return Befriend(call, sender);
        call.Sql.Run($"delete from links where player = {sender} and other = {call.Me.id}");
        return "declined";
    }

    /// <summary>Also withdraws a request.</summary>
    public static object Remove(Call call) => Part(call.Sql, call.Me.id, OtherId(call));

    public static object Block(Call call)
    {
        (Sql sql, string me, string other) = (call.Sql, call.Me.id, OtherId(call));
        if (other == me) throw new Refusal("self");
        if (Player.ById(sql, other) == null) throw NotFound;
        // Comes before the count, so that blocking someone again succeeds even when all 200 places
        // are taken.
        if (StateOf(sql, me, other) == Blocked) return true;
        if (CountOf(sql, me, Blocked) >= MostBlocks) throw new Refusal("blocks_full");
        // Link replaces only the row from me to other. Part is needed for a friendship or request
        // the other way and for invites between the two; a block that the other has set stays.
        Part(sql, me, other);
        Link(call, me, other, Blocked);
        return true;
    }

    /// <summary>
    /// The state in the condition keeps this from deleting a friendship or a request.
    /// </summary>
    public static object Unblock(Call call) =>
        call.Sql.Run($"delete from links where player = {call.Me.id} and other = {OtherId(call)} and state = {Blocked}") > 0;

    public static object AllowRequests(Call call) =>
        call.Sql.Run($"update players set allow_requests = {call.Args.Bool("p_allow")} where id = {call.Me.id}") > 0;

    static string OtherId(Call call) => call.Args.Id("p_profile_id");

    /// <summary>
    /// Direction matters: this is the row from player to other, and null where there is none.
    /// </summary>
    static string? StateOf(Sql sql, string player, string other) =>
        sql.One<string>($"select state from links where player = {player} and other = {other}");

    static int CountOf(Sql sql, string player, string state) => sql.Count($"links where player = {player} and state = {state}");

    static string Request(Call call, Player? found)
    {
        (Sql sql, Player me) = (call.Sql, call.Me);
        if (!me.IsNamed) throw new Refusal("name_required");
        Player other = VisibleTo(call, found);
        if (other.id == me.id) throw new Refusal("self");
        switch (StateOf(sql, me.id, other.id))
        {
            case Friends: return "already_friends";
            case Requested: return "already_requested";
            case Blocked: throw NotFound;
        }
        // The other has already asked, so this request counts as the answer. It skips their
        // setting, the limit on incoming requests and the daily quota; Befriend still checks for
        // room.
        if (StateOf(sql, other.id, me.id) == Requested) return Befriend(call, other.id);

        if (!other.allow_requests || other.banned) throw NotFound;
        RequireRoom(call, other.id);
        if (sql.Count($"links where other = {other.id} and state = {Requested}") >= MostIncoming) throw new Refusal("their_requests_full");
        // Comes after the checks above, so a request that they refuse costs nothing of the day's
        // 30.
        call.Spend("friend request", RequestsPerDay);
        Link(call, me.id, other.id, Requested);
        return "requested";
    }

    /// <summary>
    /// Checks for room again, because either list may have filled up while the request waited. Both
    /// rows are needed, as lists and counts of friends read only those that start at the player.
    /// </summary>
    static string Befriend(Call call, string other)
    {
        RequireRoom(call, other);
        Link(call, call.Me.id, other, Friends);
        Link(call, other, call.Me.id, Friends);
        return "accepted";
    }

    static void RequireRoom(Call call, string other)
    {
        // Checked before a row is added: with 99 friends the 100th still fits, with 100 the next
        // is refused.
        if (CountOf(call.Sql, call.Me.id, Friends) >= MostFriends) throw new Refusal("friends_full");
        if (CountOf(call.Sql, other, Friends) >= MostFriends) throw new Refusal("their_friends_full");
    }

    /// <summary>
    /// Values go by column position. On conflict last_raced keeps its value while since starts
    /// anew, so a friendship dates from its acceptance, not from the request.
    /// </summary>
    static void Link(Call call, string player, string other, string state) => call.Sql.Run($"""
        insert into links values ({player}, {other}, {state}, {call.Now}, '')
        on conflict (player, other) do update set state = excluded.state, since = excluded.since
        """);

    /// <summary>Ends all between the two but blocks. True when there was something.</summary>
    static bool Part(Sql sql, string one, string other)
    {
        sql.Run($"delete from invites where host in ({one}, {other}) and guest in ({one}, {other})");
        return sql.Run($"delete from links where player in ({one}, {other}) and other in ({one}, {other}) and state <> {Blocked}") > 0;
    }
}

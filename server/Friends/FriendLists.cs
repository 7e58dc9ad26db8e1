/*
 * Answers the friends screen from links, whose rows run one way, from player to other. Get runs a
 * query for each list; Entries takes the join condition and the where clause as one nested
 * statement, so four lists share a select. News compares friends' records with the caller's, and
 * Respects reads who admired the caller's car. Moments and board values are converted after the
 * rows are read.
 */
namespace Vantor.Server;

/// <summary>All that the friends screen shows, in one answer.</summary>
public static class FriendLists
{
    const int NewestShown = 20;

    public static FriendsSnapshot Get(Call call)
    {
        Player me = call.Me;
        // Rows that start at the caller: friends, requests sent and blocks. Incoming requests end
        // at the caller, so that list swaps player and other.
        FormattableString Own(string state) => $"p.id = l.other where l.player = {me.id} and l.state = {state}";
        return new FriendsSnapshot
        {
            allow_requests = me.allow_requests,
            my_showcase_car = me.car,
            my_showcase_picked = me.picked,
            news_seen_at = Moments.Instant(me.news_seen_at),
            friends = Entries(call.Sql, Own(Friendships.Friends)),
            incoming = Entries(call.Sql, $"p.id = l.player where l.other = {me.id} and l.state = {Friendships.Requested}"),
            outgoing = Entries(call.Sql, Own(Friendships.Requested)),
            blocked = Entries(call.Sql, Own(Friendships.Blocked)),
            // Older games take all that they get for fresh.
            news = News(call.Sql, me, call.Args.Has("p_with_seen_news") ? 0 : me.news_seen_at),
            respects = Respects(call.Sql, me),
        };
    }

    public static object MarkNewsSeen(Call call) =>
        call.Sql.Run($"update players set news_seen_at = {call.Now} where id = {call.Me.id}") > 0;

    // Moments come from the database as digits and leave as instants.
    static string Instant(string moment) => Moments.Instant(long.Parse(moment));

    /// <summary>
    /// The text in joined must end with its where clause, since order by follows directly. An elo
    /// of -1 stands for a player who is not qualified.
    /// </summary>
    static FriendEntry[] Entries(Sql sql, FormattableString joined)
    {
        FriendEntry[] entries = sql.All<FriendEntry>($"""
            select p.id, p.handle, cast(l.since as text) as since, l.last_raced, case when p.qualified = 1 then p.elo else -1 end as elo,
              p.car as car_id, case when l.state = {Friendships.Friends} then p.snapshot else '' end as snapshot, p.level
            from links l join players p on {joined} order by l.since desc
            """);
        foreach (FriendEntry entry in entries) entry.at = entry.since = Instant(entry.since!);
        return entries;
    }

    /// <summary>Friends' records that beat the player's, and are newer than it, the friendship and that moment.</summary>
    static FriendNews[] News(Sql sql, Player me, long after)
    {
        // A lower sort is better. The inner join on mine drops boards where the player has no
        // record. With a friendship since 50, an own record at 70 and after at 60, a friend's
        // better record from 80 is news, one from 65 is not.
        FriendNews[] news = sql.All<FriendNews>($"""
            select p.id as friend_id, p.handle, b.kind, b.track as track_id, theirs.car as car_id, theirs.sort as their_value,
              mine.sort as my_value, theirs.ghost_path, theirs.snapshot as car_snapshot, p.country as country_code,
                cast(theirs.at as text) as at
            from links l
            join records mine on mine.player = l.player
            join boards b on b.id = mine.board and b.car = {Board.AllCars}
            join records theirs on theirs.board = mine.board and theirs.player = l.other
            join players p on p.id = l.other
            where l.player = {me.id} and l.state = {Friendships.Friends}
              and theirs.sort < mine.sort and theirs.at > mine.at and theirs.at > l.since and theirs.at > {after}
            order by theirs.at desc limit {NewestShown}
            """);
        foreach (FriendNews item in news)
            (item.their_value, item.my_value, item.at) =
                (Board.Flip(item.kind!, item.their_value), Board.Flip(item.kind!, item.my_value), Instant(item.at!));
        return news;
    }

    /// <summary>
    /// Dapper fills the tuple by position, so the columns must keep this order. Respect from
    /// someone who is no longer a friend stays stored but is not listed.
    /// </summary>
    static FriendRespect[] Respects(Sql sql, Player me) => Array.ConvertAll(sql.All<(string Id, string Handle, string Car, long At)>($"""
        select p.id, p.handle, r.car, r.at from respects r join players p on p.id = r.giver
        where r.receiver = {me.id} and r.giver in {Friendships.CircleOf(me)} order by r.at desc limit {NewestShown}
        """), row => new FriendRespect
    {
        id = row.Id, handle = row.Handle, subject = Gestures.Car, car_id = row.Car, at = Moments.Instant(row.At)
    });
}

namespace Vantor.Server;

/// <summary>Two-player sessions that their hosts show to friends. A host has one, and it is shown for as long as its room has a place.</summary>
public static class Listings
{
    /// <summary>A host who waits with the game minimised renews nothing.</summary>
    const long Life = Moments.Day;

    public static object Open(Call call)
    {
        Args args = call.Args;
        string code = args.Text("p_join_code", 12);
        if (code.Length < 4 || !code.All(char.IsAsciiLetterOrDigit)) throw Refusal.InvalidRequest;
        if (!call.Backend.Rooms.IsHostedBy(call.Me, code)) throw Refusal.Forbidden;

        // Invites belong to the session, and go with its code.
        call.Sql.Run($"delete from listings where host = {call.Me.id} and code <> {code}");
        call.Sql.Run($"""
            insert into listings values
            ({call.Me.id}, {code}, {args.Text("p_track", 64)}, {args.Text("p_mode", 32)}, {args.Bool("p_visible")}, {call.Now + Life})
            on conflict (host) do update set track = excluded.track, mode = excluded.mode, visible = excluded.visible,
              until = excluded.until
            """);
        return true;
    }

    /// <summary>Of the session that has ended, since the player may by now host another at another computer. Older games don't name it.</summary>
    public static object Close(Call call)
    {
        string code = call.Args.OptionalText("p_join_code");
        call.Sql.Run($"delete from listings where host = {call.Me.id} and ({code} = '' or code = {code})");
        return true;
    }

    public static string? Invite(Call call)
    {
        Player guest = Friendships.NamedFriend(call);
        if (!call.Sql.Any($"listings where host = {call.Me.id} and until > {call.Now}")) return null;
        call.Sql.Run($"insert into invites values ({call.Me.id}, {guest.id}) on conflict do nothing");
        return "invited";
    }

    public static FriendLobby[] Get(Call call)
    {
        FriendLobby[] lobbies = call.Sql.All<FriendLobby>($"""
            select s.host, p.handle, s.code as join_code, s.track as track_id, s.mode as mode_id,
              case when i.guest is null then 0 else 1 end as invited, cast(s.until as text) as expires_at
            from links l join listings s on s.host = l.other join players p on p.id = s.host
            left join invites i on i.host = s.host and i.guest = l.player
            where l.player = {call.Me.id} and l.state = {Friendships.Friends} and s.until > {call.Now}
              and (s.visible = 1 or i.guest is not null)
            """);
        foreach (FriendLobby lobby in lobbies) lobby.expires_at = Moments.Instant(long.Parse(lobby.expires_at!));
        // A room that ended, or filled up, since it was last shown cannot be joined.
        return Array.FindAll(lobbies, lobby => call.Backend.Rooms.HasPlaceIn(lobby.join_code!));
    }

    /// <summary>A race counts only when the server saw both in its room. It changes no rating.</summary>
    public static string ReportResult(Call call)
    {
        string room = call.Args.Text("p_session_id").Split(':')[0];
        if (Player.ByHandle(call.Sql, call.Args.Text("p_opponent_handle")) is not { } rival) return "ignored";
        if (!call.Backend.Rooms.HaveMet(room, call.Me.id, rival.id)) return "ignored";
        call.Sql.Run($"""
            update links set last_raced = {Moments.Date(call.Today)}
            where (player = {call.Me.id} and other = {rival.id}) or (player = {rival.id} and other = {call.Me.id})
            """);
        return "recorded";
    }
}

namespace Vantor.Server;

/// <summary>A row of "players".</summary>
public sealed class Player
{
    public string id, name, handle, country, region, car, snapshot;
    public int tag, level, distance_km, stars, badge, elo, wins, losses;
    public long since, news_seen_at;
    public bool has_card, picked, qualified, allow_requests, recorder, banned;

    public bool IsNamed => tag > 0;

    /// <summary>Empty before naming.</summary>
    public string Username => IsNamed ? handle : "";

    /// <summary>The region with its country, since two countries may use one code; empty without both.</summary>
    public string RegionArea => country.Length > 0 && region.Length > 0 ? $"{country}/{region}" : "";

    public static Player? ById(Sql sql, string id) => sql.One<Player>($"select * from players where id = {id}");

    public static Player Known(Sql sql, string id) => sql.Only<Player>($"select * from players where id = {id}");

    public static Player? ByHandle(Sql sql, string handle) => handle.Split('#') is [var name, var tag]
        ? sql.One<Player>($"select * from players where lower(handle) = {$"{name}#{tag.PadLeft(4, '0')}".ToLowerInvariant()} and tag > 0")
        : null;

    /// <summary>With all logins, rows and ghosts.</summary>
    public static void Remove(Sql sql, string id)
    {
        Standings.RemoveAll(sql, id);
        sql.Run($"delete from players where id = {id}");
    }
}

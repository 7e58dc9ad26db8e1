using Microsoft.AspNetCore.Http;

namespace Vantor.Server;

/// <summary>What a procedure works with: its transaction, its arguments and who is calling.</summary>
public sealed record Call(Backend Backend, Sql Sql, Args Args, string? Login)
{
    public HttpRequest Request { get; init; }
    public byte[] Body { get; init; }
    public int Build { get; init; }

    /// <summary>Unix milliseconds.</summary>
    public long Now { get; } = Backend.Now;

    public long Today => Moments.DayOf(Now);
    public Catalogue Catalogue => Backend.Catalogue;

    /// <summary>As the player stood when first asked for.</summary>
    public Player Me => field ??=
        Sql.One<Player>($"select p.* from logins l join players p on p.id = l.player where l.id = {Login}")
            ?? throw Refusal.NotAuthenticated;

    /// <summary>
    /// Turns down a run that does not fit what the server knows of the game. A later version of it may know better, and keeps the run until
    /// the host has updated.
    /// </summary>
    public Refusal Unfit(string code) => Build > Backend.Build ? Outdated() : new(code);

    public Refusal Outdated()
    {
        Backend.TellHost("A player's game is newer than this server. What it doesn't know yet, such as a new car's times, waits until you update it.");
        return new("server_outdated", 503);
    }

    /// <summary>Does that much of the work in a transaction of its own.</summary>
    public T Read<T>(Func<Call, T> work) => Backend.Database.Read(sql => work(this with { Sql = sql }));

    /// <inheritdoc cref="Read"/>
    public T Write<T>(Func<Call, T> work) => Backend.Database.Write(sql => work(this with { Sql = sql }));

    /// <summary>Counts one more of something that a player may do only so often a day.</summary>
    public void Spend(string what, int perDay)
    {
        int used = Sql.One<int>($"""
            insert into quotas values ({Me.id}, {what}, {Today}, 1) on conflict (player, what, day) do update set n = quotas.n + 1
              returning n
            """);
        if (used > perDay) throw Refusal.RateLimited;
    }
}

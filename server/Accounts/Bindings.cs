namespace Vantor.Server;

/// <summary>A secret that a device or a shared save folder keeps leads a new login back to its player.</summary>
public static class Bindings
{
    /// <summary>The "platform" in the proof of a player's cloud saves.</summary>
    public const string CloudSaves = "google_play_games";
    const string DeviceKind = "device";
    const int ShortestSecret = 32, BindingsPerDay = 20;

    public static BindResponse Device(Call call)
    {
        (Sql sql, string hash) = (call.Sql, HashOf(call, "p_device_hash"));
        // The cloud saves have had the last word, and the device follows it.
        if (OwnerOf(sql, DeviceKind, hash) is { } owner && sql.Any($"logins where id = {call.Login} and platform_bound = 1"))
        {
            sql.Run($"update bindings set player = {call.Me.id} where kind = {DeviceKind} and secret_hash = {hash}");
            RemoveIfLost(sql, owner);
        }
        return Bind(call, DeviceKind, hash);
    }

    /// <summary>Only a secret is taken as proof; nothing that a proof names is ever fetched.</summary>
    public static BindResponse Platform(Call call)
    {
        if (call.Args.Text("platform") != CloudSaves) throw new Refusal("platform_unsupported");
        call.Sql.Run($"update logins set platform_bound = 1 where id = {call.Login}");
        return Bind(call, CloudSaves, HashOf(call, "serverAuthCode"), merge: call.Request.Query["merge"] == "true");
    }

    static string HashOf(Call call, string name) =>
        call.Args.Text(name) is { Length: >= ShortestSecret } secret ? Digest.Sha256Hex(secret) : throw Refusal.InvalidRequest;

    /// <param name="merge">
    /// The caller has always been the player whom the secret names. Older games have one login for all players of a computer, and can't say so.
    /// </param>
    static BindResponse Bind(Call call, string kind, string hash, bool merge = false)
    {
        static BindResponse Answer(Player player, string outcome) =>
            new() { player_id = player.id, outcome = outcome, username = player.Username };

        (Sql sql, Player me) = (call.Sql, call.Me);
        string? owner = OwnerOf(sql, kind, hash);
        if (owner == me.id) return Answer(me, "same");
        if (owner == null)
        {
            call.Spend("binding", BindingsPerDay);
            sql.Run($"insert into bindings values ({kind}, {hash}, {me.id})");
            return Answer(me, "created");
        }
        sql.Run($"update logins set player = {owner} where id = {call.Login}");
        sql.Run($"update objects set player = {owner} where player = {me.id} and path like {call.Login + "/%"}");
        if (merge) sql.Run($"update bindings set player = {owner} where player = {me.id}");
        RemoveIfLost(sql, me.id);
        return Answer(Player.Known(sql, owner), "joined");
    }

    static string? OwnerOf(Sql sql, string kind, string hash) =>
        sql.One<string>($"select player from bindings where kind = {kind} and secret_hash = {hash}");

    /// <summary>A player to whom nothing leads back would hold a name and places on the boards for good.</summary>
    static void RemoveIfLost(Sql sql, string player)
    {
        if (!sql.Any($"logins where player = {player}") && !sql.Any($"bindings where player = {player}")) Player.Remove(sql, player);
    }
}

/*
 * Reads and changes the calling player's row in "players". A new name is checked, given a tag that
 * is free for it and stored as a handle, while a new place is also carried into the player's
 * records, so that the board tallies follow. Renames and moves draw on daily allowances, which are
 * spent once the input has passed its checks.
 */
namespace Vantor.Server;

/// <summary>The caller's own account: its name, its place, and its end.</summary>
public static class Accounts
{
    const int RenamesPerDay = 5, MovesPerDay = 20, LargestTag = 9999;

    public static AccountSnapshot Snapshot(Call call)
    {
        bool withRecords = call.Args.Bool("p_include_records");
        return new AccountSnapshot
        {
            player_id = call.Me.id,
            username = call.Me.Username,
            ranked = RankedMatches.Status(call),
            records_included = withRecords,
            times = withRecords ? OwnRecords.Times(call) : [],
            drift_scores = withRecords ? OwnRecords.DriftScores(call) : [],
        };
    }

    /// <summary>
    /// Answers a filter on the login's id, not the player's. Another filter gets an empty list
    /// rather than an error.
    /// </summary>
    public static ProfileRow[] OwnRow(Call call) =>
        call.Request.Query["id"] == "eq." + call.Login ? [new() { username = call.Me.name, tag = call.Me.tag }] : [];

    public static string? SetUsername(Call call)
    {
        string name = call.Args.Text("new_username");
        if (name.Length is < 3 or > 16) throw new Refusal("username_invalid_length");
        if (!char.IsAsciiLetter(name[0]) || !name.All(c => char.IsAsciiLetterOrDigit(c) || c == '_'))
            throw new Refusal("username_invalid_chars");
        // Returns before the allowance is touched, so sending the same name again costs nothing.
        if (name == call.Me.name) return call.Me.handle;

        call.Spend("rename", RenamesPerDay);
        // A change of case alone keeps the tag: Ada#0042 becomes ADA#0042. Another name needs a
        // tag that is free under it.
        int tag = name.Equals(call.Me.name, StringComparison.OrdinalIgnoreCase) ? call.Me.tag : FreeTag(call.Sql, name);
        string handle = $"{name}#{tag:0000}";
        call.Sql.Run($"update players set name = {name}, tag = {tag}, handle = {handle} where id = {call.Me.id}");
        return handle;
    }

    public static object? SetLocale(Call call)
    {
        Player me = call.Me;
        string country = call.Args.Text("p_country", 2);
        string region = call.Args.Text("p_region", 8), regionName = call.Args.Text("p_region_name", 64);
        // The region may be empty, the country not. Letters and digits alone also keep out the
        // slash that RegionArea puts between the two.
        if (country.Length != 2 || !(country + region).All(char.IsLetterOrDigit)) throw Refusal.InvalidRequest;
        call.Sql.Run($"update players set country = {country}, region = {region}, region_name = {regionName} where id = {me.id}");
        if (country == me.country && region == me.region) return null;

        call.Spend("move", MovesPerDay);
        (me.country, me.region) = (country, region);
        // RegionArea must be read after the new place is set on the player, or the records would
        // move to the old region. Replacing takes them out of the old tallies and adds them to the
        // new.
        foreach (Standing old in Standings.AllOf(call.Sql, me.id))
            call.Sql.RunAll(Standings.Replacing(old, old with { country = country, region = me.RegionArea }));
        return null;
    }

    public static object Delete(Call call)
    {
        Player.Remove(call.Sql, call.Me.id);
        return new { };
    }

    static int FreeTag(Sql sql, string name)
    {
        string start = name.ToLowerInvariant() + "#";
        // Tags are padded to four digits, so the order of the text is that of the numbers, and one
        // range of handles, such as ada#0001 to ada#9999, covers the name.
        int[] taken = sql.All<int>($"""
            select tag from players where lower(handle) between {start + "0001"} and {start + "9999"} and tag > 0
              and lower(name) = {name.ToLowerInvariant()}
            """);
        int[] free = [.. Enumerable.Range(1, LargestTag).Except(taken)];
        return free.Length > 0 ? free[Random.Shared.Next(free.Length)] : throw new Refusal("username_full");
    }
}

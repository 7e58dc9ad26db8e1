using System.Data.Common;

namespace Vantor.Server;

/// <summary>A mistake on the command line; its message is all that the host needs to see.</summary>
public sealed class CommandException(string message) : Exception(message);

/// <summary>What the host of a server can do, also while it runs. Each answers what to print.</summary>
public static class HostCommands
{
    /// <summary>Says whose data it is, so that nobody takes another folder for the server's.</summary>
    public static string? Describe(Backend backend) => backend.Database.CountPlayers() is { } players
        ? $"The server in {backend.Folder} knows {players} players."
        : throw new CommandException(
            $"No server has kept its data in {backend.Folder}. If yours has a folder of its own, name it with --data.");

    /// <summary>A host who changes to PostgreSQL begins with an empty server. Null where nobody is missing.</summary>
    public static string? DescribeLeftBehind(Backend backend)
    {
        if (backend.Database.IsSqlite || backend.Database.CountPlayers() > 0) return null;
        using var before = new Database(backend.Folder, "");
        return before.CountPlayers() is > 0 and var players
            ? $"PostgreSQL has no players yet. The {players} in {Path.Combine(backend.Folder, Database.FileName)} stay there: "
                + $"to serve them again, take \"Database\" out of {ServerSettings.FileName}."
            : null;
    }

    public static string Reports(Backend backend)
    {
        var reports = backend.Database.Read(sql => sql.All<(string Handle, string Reason, int Count, long Day)>($"""
            select case when p.tag > 0 then p.handle else p.id end, r.reason, count(*) as n, max(r.day)
            from reports r join players p on p.id = r.target
            where p.banned = 0 group by p.id, p.handle, p.tag, r.reason order by n desc
            """));
        return reports.Length == 0
            ? "No reports."
            : string.Join('\n', reports.Select(row => $"{row.Handle,-22} {row.Reason,-9} {row.Count,4}  last {Moments.Date(row.Day)}"));
    }

    public static string Ban(Backend backend, string handle) => backend.Database.Write(sql =>
    {
        Player player = Find(sql, handle);
        sql.Run($"update players set banned = 1 where id = {player.id}");
        sql.Run($"delete from attempts where player = {player.id} and final_rank = 0");
        sql.Run($"delete from links where (player = {player.id} or other = {player.id}) and state <> {Friendships.Blocked}");
        Standings.RemoveAll(sql, player.id);
        return $"{player.handle} is banned, and their records are gone.";
    });

    /// <param name="what">"recorder", or a badge's code.</param>
    public static string Grant(Backend backend, string handle, string what) => backend.Database.Write(sql =>
    {
        Player player = Find(sql, handle);
        if (what == "recorder") sql.Run($"update players set recorder = 1 where id = {player.id}");
        else if (Array.Find(backend.Catalogue.badges, badge => $"{badge.code}" == what) is { } badge)
            Cards.Grant(sql, player.id, badge.code);
        else throw new CommandException(
            $"Grant \"recorder\" or a badge: {string.Join(", ", backend.Catalogue.badges.Select(known => known.code))}.");
        return $"Granted to {player.handle}.";
    });

    public static string Backup(Backend backend, string file)
    {
        if (!backend.Database.IsSqlite) throw new CommandException("This server keeps its data in PostgreSQL; back it up with pg_dump.");
        if (File.Exists(file)) throw new CommandException($"{file} exists already.");
        OwnerOnlyFile.Write(file, []);
        try
        {
            backend.Database.Outside(sql => sql.Run($"vacuum into {Path.GetFullPath(file)}"));
        }
        catch (DbException)
        {
            // Half a backup must not pass for one.
            File.Delete(file);
            File.Delete(file + "-journal");
            throw;
        }
        return $"All {backend.Database.CountPlayers()} players with their records and ghosts are in {file}.";
    }

    // Whoever has not taken a name goes by the id that the reports show.
    static Player Find(Sql sql, string handle) =>
        Player.ByHandle(sql, handle.Replace('-', '#')) ?? Player.ById(sql, handle) ?? throw new CommandException($"Nobody is called {handle}.");
}

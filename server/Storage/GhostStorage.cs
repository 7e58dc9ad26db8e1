using System.Buffers.Text;
using Vantor.Replay;

namespace Vantor.Server;

/// <summary>Ghost files, kept as rows. A path is the uploader's login id, "/" and a name; it is a key, never a file name.</summary>
public static class GhostStorage
{
    public const string Ghosts = "ghosts", DailyGhosts = "daily-race-ghosts";
    const string UploadRoot = "/storage/v1/object/", DownloadRoot = UploadRoot + "authenticated/";

    /// <summary>Room for a best with every car on every road.</summary>
    const long BytesPerPlayer = 160 << 20;

    /// <summary>Of the disk's free space a player's ghosts may take one part in so many, so that nobody ever fills it.</summary>
    const int PartsOfDisk = 16;

    const int LongestName = 200, LongestCarId = 64, LargestPage = 100, MostDeletedAtOnce = 5000, RemovedInOneStep = 50;
    const int CopySlackMs = 1000, MostCompared = 2000;
    const double LeastSteered = 0.1;

    /// <summary>Whether the object "o" is a record's or a rival's ghost, which anyone may race.</summary>
    static readonly FormattableString IsRaceable = $"""
        (o.bucket = 'ghosts' and (exists (select 1 from records where ghost_path = o.path)
          or exists (select 1 from rival_runs where ghost_path = o.path)))
        """;

    public static readonly FormattableString IsNamed = $"""
        ({IsRaceable} or o.bucket = 'daily-race-ghosts' and exists (select 1 from attempts where ghost_path = o.path))
        """;

    public static Procedure? ProcedureFor(string route) =>
        route.StartsWith("GET " + DownloadRoot) ? Procedures.Download : route.StartsWith("POST " + UploadRoot) ? Procedures.Upload : null;

    public static FormattableString IsCallers(Call call) => $"(o.player = {call.Me.id} or o.path like {call.Login + "/%"})";

    /// <summary>Measures it first, since nobody else can write while it is stored.</summary>
    public static object Upload(Call call)
    {
        (string bucket, string path) = Locate(call, UploadRoot);
        if (!path.StartsWith(call.Login + "/", StringComparison.Ordinal)) throw Refusal.Forbidden;
        string sha256 = Digest.Sha256Hex(call.Body);
        if (call.Body.Length == 0 || AnnouncedHash(call) is { } announced && announced != sha256) throw Refusal.InvalidRequest;
        if (GhostFormat.IsOfLaterVersion(call.Body)) throw call.Outdated();
        GhostMeasure ghost = GhostFormat.Measure(call.Body, out GhostRecordingFrame[] frames) is { CarId.Length: <= LongestCarId } read
            && !read.CarId.Contains('\0') && double.IsFinite(read.Metres) ? read : new("", 0, 0);
        long duration = (long)Math.Round(ghost.Seconds * 1000);
        Trail? trail = duration > 0 ? Trail.Of(frames, ghost.Seconds, call.Catalogue.roads) : null;
        // On a private server everybody is the same player, who may have begun a new account.
        // And all who only hold the same key drive the same run.
        bool mayBeCopied = trail != null && !call.Backend.IsPrivate && ghost.Steered > LeastSteered;
        bool copied = mayBeCopied && call.Read(step => IsAnothers(step, trail!, duration));

        // A private server's disk is the player's own.
        long share = call.Backend.IsPrivate ? long.MaxValue
            : Math.Min(BytesPerPlayer, new DriveInfo(call.Backend.Folder).AvailableFreeSpace / PartsOfDisk);
        return call.Write(step =>
        {
            if (step.Sql.Any($"objects where bucket = {bucket} and path = {path}")) throw new Refusal("Duplicate", 409);
            long stored = step.Sql.One<long>($"select coalesce(sum(size), 0) from objects where player = {step.Me.id}");
            if (stored + call.Body.Length > share) throw OutOfRoom(call, share);
            step.Sql.Run($"""
                insert into objects values ({bucket}, {path}, {step.Me.id}, {sha256}, {call.Body.Length}, {call.Now},
                  {ghost.CarId}, {duration}, {ghost.Metres}, {call.Body})
                """);
            if (call.Catalogue.roads.Count > 0) step.Sql.Run($"""
                insert into trails values ({bucket}, {path}, {trail?.Road ?? ""}, {trail?.Start ?? 0}, {trail?.Metres ?? 0}, {duration},
                  {copied}, {WireJson.Write(trail?.Marks ?? [])})
                """);
            return new { };
        });
    }

    public static byte[] Download(Call call)
    {
        (string bucket, string path) = Locate(call, DownloadRoot);
        return call.Sql.One<byte[]>($"""
            select bytes from objects o where bucket = {bucket} and path = {path} and ({IsCallers(call)} or {IsRaceable}
              or o.bucket = {DailyGhosts}
                and exists (select 1 from attempts where ghost_path = o.path and final_rank between 1 and {DailyViews.Top}))
            """) ?? throw Refusal.NotFound;
    }

    public static StorageObject[] List(Call call)
    {
        string folder = call.Login + "/";
        if (call.Args.Text("prefix") != folder) return [];
        return call.Sql.All<StorageObject>($"""
            select substr(path, {folder.Length + 1}) as name from objects
            where player = {call.Me.id} and bucket = {Ghosts} and path like {folder + "%"} and path not like {folder + "%/%"}
            order by path limit {call.Args.Clamped("limit", 0, LargestPage)} offset {call.Args.Clamped("offset", 0, int.MaxValue)}
            """);
    }

    public static object Delete(Call call)
    {
        Remove(call.Backend.Database, Ghosts, call.Args.Texts("prefixes", MostDeletedAtOnce), call.Read(IsCallers));
        return Array.Empty<string>();
    }

    /// <summary>Deletes what is older and named by nothing.</summary>
    public static void Sweep(Database database, long before)
    {
        foreach (string bucket in new[] { Ghosts, DailyGhosts })
        {
            // Their age lies beside their bytes, far apart on the disk, so only that of the few is read.
            string[] unnamed = database.Read(sql => sql.All<string>($"select path from objects o where bucket = {bucket} and not {IsNamed}"));
            Remove(database, bucket, unnamed, $"at < {before}");
        }
    }

    /// <summary>Takes a few at a time, so that nobody's write waits for a long list.</summary>
    static void Remove(Database database, string bucket, string[] paths, FormattableString condition)
    {
        foreach (string[] few in paths.Chunk(RemovedInOneStep))
        {
            FormattableString listed = few.Select(path => (FormattableString)$"{path}").Aggregate((all, next) => $"{all}, {next}");
            FormattableString doomed = $"objects as o where bucket = {bucket} and path in ({listed}) and {condition} and not {IsNamed}";
            if (database.Read(sql => sql.Any(doomed))) database.Write(sql => sql.Run($"delete from {doomed}"));
        }
    }

    static bool IsAnothers(Call call, Trail trail, long duration) => call.Sql.All<string>($"""
        select t.marks from trails t join objects o on o.bucket = t.bucket and o.path = t.path
        where t.road = {trail.Road} and t.duration_ms between {duration - CopySlackMs} and {duration + CopySlackMs}
          and (o.player is null or o.player <> {call.Me.id})
        order by o.at limit {MostCompared}
        """).Any(marks => Trail.AreSame(trail.Marks, WireJson.Read<int[]>(marks)!));

    static Refusal OutOfRoom(Call call, long share)
    {
        if (share < BytesPerPlayer) call.Backend.TellHost("The disk is nearly full: records of players with many ghosts no longer reach the boards.");
        return new("storage_full");
    }

    static (string Bucket, string Path) Locate(Call call, string root)
    {
        if (call.Request.Path.Value![root.Length..].Split('/', 3) is not [(Ghosts or DailyGhosts) and var bucket, var owner, var name])
            throw Refusal.NotFound;
        string path = $"{owner}/{name}";
        bool plain = name.Length is > 0 and <= LongestName && !path.Contains("..")
            && path.All(c => char.IsAsciiLetterOrDigit(c) || "-_./".Contains(c));
        return plain ? (bucket, path) : throw Refusal.InvalidRequest;
    }

    static string? AnnouncedHash(Call call)
    {
        string? metadata = call.Request.Headers["x-metadata"];
        if (metadata == null) return null;
        return Base64.IsValid(metadata)
            ? Args.Parse(Convert.FromBase64String(metadata)).Text("daily_sha256")
            : throw Refusal.InvalidRequest;
    }
}

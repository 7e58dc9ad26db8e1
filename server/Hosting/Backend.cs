using Microsoft.Data.Sqlite;

namespace Vantor.Server;

/// <summary>The server without its door: database, catalogue, settings and clock.</summary>
public sealed class Backend : IDisposable
{
    const int DailyGhostDays = 14;

    /// <summary>The version of the game that this server came with, as games name theirs: 1.2.3 is 1002003.</summary>
    public static readonly int Build =
        typeof(Backend).Assembly.GetName().Version is { } version ? (version.Major * 1000 + version.Minor) * 1000 + version.Build : 0;

    readonly string settingsFile;
    readonly TimeProvider clock;
    readonly Dictionary<string, long> toldOn = [];
    ServerSettings settings;
    DateTime settingsWritten;

    public Backend(string folder, Catalogue catalogue, TimeProvider clock)
    {
        (Folder, Catalogue, this.clock) = (Path.GetFullPath(folder), catalogue, clock);
        settingsFile = Path.Combine(Folder, ServerSettings.FileName);
        (settingsWritten, settings) = (File.GetLastWriteTimeUtc(settingsFile), ServerSettings.Read(settingsFile));
        Database = new Database(Folder, settings.Database);
    }

    public string Folder { get; }
    public Catalogue Catalogue { get; }
    public Database Database { get; }
    public Rooms Rooms { get; } = new();

    /// <summary>Since when it serves.</summary>
    public long Since { get; private set; }

    /// <summary>It serves the one game that started it: there are no lobbies, and every account may record rivals.</summary>
    public bool IsPrivate { get; init; }

    public long Now => clock.GetUtcNow().ToUnixTimeMilliseconds();
    public string[] FeaturesOff => IsPrivate ? [.. Settings.FeaturesOff, "lobbies"] : Settings.FeaturesOff;

    /// <summary>Read anew when their file has changed. A faulty file leaves them as they were.</summary>
    public ServerSettings Settings
    {
        get
        {
            DateTime written = File.GetLastWriteTimeUtc(settingsFile);
            lock (settingsFile)
            {
                try
                {
                    if (written != settingsWritten) settings = ServerSettings.Read(settingsFile);
                }
                catch (Exception exception) when (exception is InvalidDataException or IOException)
                {
                    Journal.Note($"{ServerSettings.FileName} was not taken over: {exception.Message}");
                }
                settingsWritten = written;
                return settings;
            }
        }
    }

    /// <summary>What has to be done before it serves. The host's other commands must not: a server may be at work on the data.</summary>
    public void Prepare()
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(Folder);
        else Directory.CreateDirectory(Folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        try
        {
            PrepareDatabase();
        }
        catch (SqliteException damage)
            when (IsPrivate && damage.SqliteErrorCode is SQLitePCL.raw.SQLITE_CORRUPT or SQLitePCL.raw.SQLITE_NOTADB)
        {
            // Its one game has all that matters, and sends it again.
            Journal.Note($"The data is damaged and set aside: {damage.Message}");
            Database.SetAside();
            PrepareDatabase();
        }
        Since = Now;
    }

    /// <summary>Of what players wait for and only the host can mend. Their games try again and again, so it is told once a day.</summary>
    public void TellHost(string trouble)
    {
        long today = Moments.DayOf(Now);
        lock (toldOn)
        {
            if (toldOn.GetValueOrDefault(trouble) == today) return;
            toldOn[trouble] = today;
        }
        Journal.Note(trouble);
    }

    /// <summary>Throws away what nobody can ask for any more.</summary>
    public void Sweep()
    {
        long today = Moments.DayOf(Now);
        FormattableString oldEvents = $"(select id from events where day < {today - DailyGhostDays})";
        Database.Write(sql =>
        {
            sql.Run($"update attempts set ghost_path = '', snapshot = '' where ghost_path > '' and event in {oldEvents}");
            sql.Run($"delete from quotas where day < {today}");
            sql.Run($"delete from listings where until < {Now}");
        });
        GhostStorage.Sweep(Database, Now - Moments.Day);
    }

    public void Dispose() => Database.Dispose();

    void PrepareDatabase()
    {
        Database.Migrate();
        Database.Write(sql => Standings.ApplyResets(sql, Catalogue));
    }
}

/*
 * Hosts the real Backend and ServerHost for a test and is itself the TimeProvider they are given.
 * The constructor writes the settings and starts; Stop and Start may then alternate, and folder,
 * database, key and port stay the same, so callers find their server and its data again.
 */
using System.Net;
using Npgsql;
using Vantor.Online;
using Vantor.Server;

namespace Vantor.Tests;

/// <summary>The real server on loopback, with a clock moved by hand. On PostgreSQL where VANTOR_TEST_POSTGRES names a cluster.</summary>
public sealed class TestServer : TimeProvider, IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vantor-server-").FullName;
    readonly string database = NewPostgresDatabase(), key = Digest.NewSecret();
    ServerHost host;
    /// <summary>
    /// Port 0 lets the system choose a free one at the first start; Start then keeps that number
    /// for later starts.
    /// </summary>
    int port, settingsWritten;

    public TestServer(Catalogue catalogue)
    {
        Catalogue = catalogue;
        Configure(_ => { });
        Start();
    }

    public Catalogue Catalogue { get; }
    public Backend Backend { get; private set; }
    public DateTimeOffset Now { get; set; } = new(2031, 3, 10, 12, 0, 0, TimeSpan.Zero);
    public ServerAddress Address => new($"http://{Host}:{port}", key, Pin);

    /// <summary>By which name games reach it.</summary>
    public string Host { get; set; } = "127.0.0.1";
    public string Pin { get; set; } = "";

    public override DateTimeOffset GetUtcNow() => Now;

    /// <summary>From its next start on it serves one game alone.</summary>
    public bool IsPrivate { get; set; }

    /// <summary>Writes the settings file anew, from the defaults.</summary>
    public void Configure(Action<ServerSettings> change)
    {
        var settings = new ServerSettings { Database = database, TrustedProxy = "127.0.0.1" };
        change(settings);
        string file = Path.Combine(folder, ServerSettings.FileName);
        File.WriteAllText(file, WireJson.Write(settings));
        // Each write gets a time one day after the last, so two quick writes never share a
        // timestamp.
        File.SetLastWriteTimeUtc(file, DateTime.UnixEpoch.AddDays(++settingsWritten));
    }

    public void Start()
    {
        Backend = new Backend(folder, Catalogue, this) { IsPrivate = IsPrivate };
        Backend.Prepare();
        host = new ServerHost(Backend, key, IPAddress.Loopback, port);
        port = host.Port;
    }

    public void Stop()
    {
        // The host goes first, so that no request reaches a disposed backend. It is already null
        // when Dispose follows a Stop.
        host?.Dispose();
        Backend.Dispose();
        host = null;
    }

    public int Count(FormattableString from) => Backend.Database.Read(sql => sql.Count(from));

    public void Dispose()
    {
        // Stops first, as files still in use can't be deleted on every system.
        Stop();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Returns an empty string if no cluster is named. Otherwise it creates a database with a
    /// random name, so tests don't share data, and returns the cluster's connection string pointed
    /// at it.
    /// </summary>
    static string NewPostgresDatabase()
    {
        if (global::System.Environment.GetEnvironmentVariable("VANTOR_TEST_POSTGRES") is not { Length: > 0 } cluster) return "";
        string name = $"test_{Guid.NewGuid():N}";
        using var source = NpgsqlDataSource.Create(cluster);
        source.CreateCommand($"create database {name}").ExecuteNonQuery();
        return new NpgsqlConnectionStringBuilder(cluster) { Database = name }.ToString();
    }
}

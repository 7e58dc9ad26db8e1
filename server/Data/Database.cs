using System.Data;
using System.Data.Common;
using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;
using Npgsql;

namespace Vantor.Server;

/// <summary>SQLite in the data folder, or PostgreSQL by a connection string. All SQL is what both understand.</summary>
public sealed class Database : IDisposable
{
    public const string FileName = "vantor.db";
    const int MaxRepeats = 8;

    readonly string file;
    readonly string? sqlite;
    readonly DbDataSource? postgres;
    readonly Lock writing = new();

    /// <summary>Creates nothing; only <see cref="Migrate"/> does.</summary>
    public Database(string folder, string? connectionString)
    {
        file = Path.Combine(folder, FileName);
        if (!string.IsNullOrEmpty(connectionString)) postgres = ConnectToPostgres(connectionString);
        else sqlite = $"{new SqliteConnectionStringBuilder { DataSource = file, ForeignKeys = true, Mode = SqliteOpenMode.ReadWrite }}";
    }

    public bool IsSqlite => sqlite != null;

    /// <summary>Null where no server has ever kept its data.</summary>
    public int? CountPlayers()
    {
        const string noSuchTable = "42P01";
        if (IsSqlite && !File.Exists(file)) return null;
        try
        {
            return Read(sql => sql.Count($"players"));
        }
        catch (DbException exception) when (exception.SqlState == noSuchTable
            || exception is SqliteException { SqliteErrorCode: SQLitePCL.raw.SQLITE_ERROR })
        {
            return null;
        }
    }

    /// <summary>Makes the database, or brings it up to date. Only whoever serves it may: an older server could be at work on it.</summary>
    public void Migrate()
    {
        if (IsSqlite)
        {
            KeepToOwner();
            Outside(sql => sql.Run($"pragma journal_mode = wal"));
        }
        Write(Migrate);
    }

    /// <summary>Sees one state of the database throughout.</summary>
    public T Read<T>(Func<Sql, T> work) => InTransaction(work, connection => connection is SqliteConnection file
        ? file.BeginTransaction(deferred: true)
        : connection.BeginTransaction(IsolationLevel.RepeatableRead));

    /// <summary>One serialisable transaction, undone by any exception. The work may be repeated, so it must touch nothing else.</summary>
    public T Write<T>(Func<Sql, T> work)
    {
        static DbTransaction Begin(DbConnection connection) => connection.BeginTransaction(IsolationLevel.Serializable);
        if (IsSqlite)
        {
            lock (writing) return InTransaction(work, Begin);
        }
        for (int repeats = 0; ; repeats++)
        {
            try
            {
                return InTransaction(work, Begin);
            }
            catch (DbException clash) when (clash.SqlState is "40001" or "40P01" or "23505" && repeats < MaxRepeats)
            {
                Thread.Sleep(Random.Shared.Next(2 << repeats));
            }
        }
    }

    public void Write(Action<Sql> work) => Write(sql =>
    {
        work(sql);
        return true;
    });

    /// <summary>For the statements that no transaction may hold.</summary>
    public void Outside(Action<Sql> work)
    {
        using DbConnection connection = Open();
        work(new Sql(connection, null));
    }

    /// <summary>Makes room for a new SQLite file. Only the last damaged one is kept.</summary>
    public void SetAside()
    {
        Dispose();
        File.Move(file, file + ".damaged", overwrite: true);
        File.Delete(file + "-wal");
        File.Delete(file + "-shm");
    }

    public void Dispose()
    {
        postgres?.Dispose();
        if (IsSqlite) SqliteConnection.ClearPool(new SqliteConnection(sqlite));
    }

    // Apart, so that a private server never loads that library.
    [MethodImpl(MethodImplOptions.NoInlining)]
    static DbDataSource ConnectToPostgres(string connectionString) =>
        NpgsqlDataSource.Create(new NpgsqlConnectionStringBuilder(connectionString) { MaxAutoPrepare = 200, NoResetOnClose = true });

    DbConnection Open()
    {
        if (postgres != null) return postgres.OpenConnection();
        var connection = new SqliteConnection(sqlite);
        connection.Open();
        new Sql(connection, null).Run($"pragma synchronous = normal");
        return connection;
    }

    T InTransaction<T>(Func<Sql, T> work, Func<DbConnection, DbTransaction> begin)
    {
        using DbConnection connection = Open();
        using DbTransaction transaction = begin(connection);
        T result = work(new Sql(connection, transaction));
        transaction.Commit();
        return result;
    }

    void Migrate(Sql sql)
    {
        sql.Run($"create table if not exists migrations (name text primary key)");
        string[] scripts = [.. typeof(Database).Assembly.GetManifestResourceNames().Order(StringComparer.Ordinal)];
        if (sql.All<string>($"select name from migrations").Except(scripts).Any())
            throw new InvalidDataException("A newer version of the game has already served this data. Update this one, too.");
        foreach (string name in scripts)
        {
            if (sql.Run($"insert into migrations values ({name}) on conflict do nothing") == 0) continue;
            using var script = new StreamReader(typeof(Database).Assembly.GetManifestResourceStream(name)!);
            sql.RunScript(script.ReadToEnd().Replace("BYTES", IsSqlite ? "blob" : "bytea"));
        }
    }

    /// <summary>No other user of the computer may read the players' data, wherever the folder lies.</summary>
    void KeepToOwner()
    {
        if (!File.Exists(file)) OwnerOnlyFile.Write(file, []);
        if (OperatingSystem.IsWindows()) return;
        foreach (string part in new[] { file, file + "-wal", file + "-shm" }.Where(File.Exists))
        {
            try
            {
                File.SetUnixFileMode(part, UnixFileMode.UserRead | UnixFileMode.UserWrite);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                Journal.Note($"Other users of this computer may be able to read {part}: {exception.Message}");
            }
        }
    }
}

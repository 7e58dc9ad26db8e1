using System.Data;
using System.Data.Common;
using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;
using Npgsql;

namespace Vantor.Server;

/// <summary>SQLite in the data folder, or PostgreSQL by a connection string. All SQL is what both understand.</summary>
public sealed class Database : IDisposable
{
    const int MaxRepeats = 8;

    readonly string sqlite;
    readonly DbDataSource postgres;
    readonly Lock writing = new();

    public Database(string folder, string connectionString)
    {
        if (string.IsNullOrEmpty(connectionString))
            sqlite = new SqliteConnectionStringBuilder { DataSource = Path.Combine(folder, "vantor.db"), ForeignKeys = true }.ToString();
        else postgres = ConnectToPostgres(connectionString);
        if (IsSqlite) Outside(sql => sql.Run($"pragma journal_mode = wal"));
        Write(Migrate);
    }

    public bool IsSqlite => sqlite != null;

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
        if (!IsSqlite) return postgres.OpenConnection();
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
        foreach (string name in typeof(Database).Assembly.GetManifestResourceNames().Order(StringComparer.Ordinal))
        {
            if (sql.Run($"insert into migrations values ({name}) on conflict do nothing") == 0) continue;
            using var script = new StreamReader(typeof(Database).Assembly.GetManifestResourceStream(name));
            sql.RunScript(script.ReadToEnd().Replace("BYTES", IsSqlite ? "blob" : "bytea"));
        }
    }
}

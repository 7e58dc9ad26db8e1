/*
 * Times board reads and score submissions on a board filled with a million records, first on
 * SQLite and then, if asked, on PostgreSQL. Measure sets up a backend in a temporary folder, has
 * Fill insert the rows directly, and then prints the figures. The timed calls go through the same
 * Args, Call and database methods as the server's own code, with a random login each time.
 */
using System.Diagnostics;
using System.Text;

namespace Vantor.Server;

/// <summary>Measures a board of a million drivers in a scratch database, without the network. One line a figure.</summary>
public static class ServerBench
{
    const int Drivers = 1_000_000, Readings = 300, Submitters = 4, SubmissionsEach = 1500;
    const string Track = "Bench.loop", Car = "Bench";

    static readonly Catalogue Game = new() { boards = { [Track] = new(Track, 0, 1000) }, cars = [Car], driftPointsPerMetre = 10_000 };

    /// <param name="postgres">The connection string of an empty database to measure as well.</param>
    public static void Run(string? postgres)
    {
        Measure("sqlite", "");
        if (!string.IsNullOrEmpty(postgres)) Measure("postgres", postgres);
    }

    static void Measure(string name, string database)
    {
        DirectoryInfo folder = Directory.CreateTempSubdirectory("vantor-bench-");
        try
        {
            File.WriteAllText(Path.Combine(folder.FullName, ServerSettings.FileName), WireJson.Write(new { Database = database }));
            // Reads the settings file, which must therefore be written first. It is disposed as
            // the try block ends, before finally deletes the folder with its data.
            using var backend = new Backend(folder.FullName, Game, TimeProvider.System);
            backend.Prepare();
            backend.Database.Write(Fill);
            // As PostgreSQL would by itself, long before a real board had grown so large.
            backend.Database.Outside(sql => sql.RunScript(backend.Database.IsSqlite ? "analyze" : "vacuum analyze"));
            // Reads are timed before the submissions, which change the board.
            Console.WriteLine($"server.{name}.top-100 {MedianMs(backend, limit: 100, window: 0):F2} ms");
            Console.WriteLine($"server.{name}.own-rank {MedianMs(backend, limit: 0, window: 2):F2} ms");
            // The first round prepares the statements and compiles the code.
            SubmissionsPerSecond(backend);
            Console.WriteLine($"server.{name}.submissions {SubmissionsPerSecond(backend):F0} /s");
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    static void Fill(Sql sql)
    {
        long board = new Board(Board.Drift, Track, Board.AllCars).Id;
        // Set in front of each insert that needs it, this yields the numbers 1 to 1,000,000.
        FormattableString numbers = $"with recursive n (i) as (select 1 union all select i + 1 from n where i < {Drivers})";
        sql.Run($"{numbers} insert into players (id) select 'p' || i from n");
        sql.Run($"{numbers} insert into logins select 'l' || i, 'p' || i, '', 0, '', '', 0, 0 from n where i % 100 = 0");
        // The remainder spreads the sorts over 9,000,000 to 9,059,999, with 16 or 17 drivers on
        // each value; driver 1 gets 9,007,919. Without the cast, a million times 7919 would
        // overflow PostgreSQL's 32-bit integer.
        sql.Run($"""
            {numbers} insert into records
            select {board}, 'p' || i, 9000000 + cast(i as bigint) * 7919 % 60000, i, '', '', {Car}, '', '' from n
            """);
        // The records went in directly, so the count for each band of sorts is made here to match
        // them.
        sql.Run($"""
            insert into tallies select {board}, '', band, count(*)
            from (select sort / {Standings.BandWidth} as band from records) r group by band
            """);
    }

    static Args ArgsOf(object arguments) => Args.Parse(Encoding.UTF8.GetBytes(WireJson.Write(arguments)));

    /// <summary>
    /// Fill gives a login to every hundredth driver. Next yields 1 to 9,999, hence l100 to l999900,
    /// all of which exist.
    /// </summary>
    static string AnyLogin() => $"l{Random.Shared.Next(1, Drivers / 100) * 100}";

    static double MedianMs(Backend backend, int limit, int window)
    {
        Args args = ArgsOf(new GetLeaderboardsRequest { p_track_id = Track, p_scope = "global", p_limit = limit, p_window = window });
        double Read(int _)
        {
            long start = Stopwatch.GetTimestamp();
            // The time covers the query and writing its answer as JSON, but not building the
            // arguments.
            WireJson.Write(backend.Database.Read(sql => BoardPages.Get(new Call(backend, sql, args, AnyLogin()), Board.Drift)));
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        // Of the 300 sorted times, index 150 is the upper of the two middle ones, so a few slow
        // reads hardly move it.
        return Enumerable.Range(0, Readings).Select(Read).Order().ElementAt(Readings / 2);
    }

    static double SubmissionsPerSecond(Backend backend)
    {
        long start = Stopwatch.GetTimestamp();
        Parallel.For(0, Submitters, _ =>
        {
            for (int i = 0; i < SubmissionsEach; i++)
            {
                Args args = ArgsOf(
                    new SubmitDriftScoreRequest { p_track_id = Track, p_car_id = Car, p_score = Random.Shared.Next(1_000_000, 1_100_000) });
                string login = AnyLogin();
                backend.Database.Write(sql => Submissions.DriftScore(new Call(backend, sql, args, login)));
            }
        });
        // Divides by the time that all loops took together: 6,000 submissions in 3 seconds give
        // 2,000 a second.
        return Submitters * SubmissionsEach / Stopwatch.GetElapsedTime(start).TotalSeconds;
    }
}

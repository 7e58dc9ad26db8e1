/*
 * Tests the work around a running server: host commands, migrations, console warnings, damaged
 * files and file permissions. Some tests open a second Backend or Database on a folder themselves,
 * others stop and start the server around a change to its data. What applies to one kind of
 * database is skipped on the other by asking IsSqlite.
 */
using Microsoft.Data.Sqlite;

namespace Vantor.Tests;

/// <summary>What a host does beside a server that runs.</summary>
[Collection(nameof(HostTests))]
[CollectionDefinition(nameof(HostTests), DisableParallelization = true)]    // it hears the console of all servers
public sealed class HostTests : ServerTest
{
    /// <summary>
    /// The path is only made up here; the folder exists solely while a test creates it.
    /// </summary>
    readonly string empty = Path.Combine(Path.GetTempPath(), $"vantor-none-{Guid.NewGuid():N}");

    [Fact]
    public void ACommandNeedsAServersDataAndLeavesItAsItIs()
    {
        using (var nowhere = new Backend(empty, Server.Catalogue, Server))
        {
            if (nowhere.Database.IsSqlite)
                Assert.Contains(empty, Assert.Throws<CommandException>(() => HostCommands.Describe(nowhere)).Message);
        }
        // Checked after the backend is disposed, so neither opening, describing nor closing may
        // have created the folder.
        Assert.False(Directory.Exists(empty));

        Caller ann = SignUp("Ann");
        ann.Drive(Stage, Coupe, 60_000);
        // This catalogue resets the Stage's times, which makes it visible whether a command has
        // applied it: Ann's row outlives both commands and goes only with Prepare.
        var newer = new Catalogue { boards = Server.Catalogue.boards, resets = [new(Stage, timesAt: 5, driftsAt: 0, build: 2000)] };
        using var updated = new Backend(Server.Backend.Folder, newer, Server);
        Assert.Contains("1 players", HostCommands.Describe(updated));
        Assert.Equal("No reports.", HostCommands.Reports(updated));
        Assert.Single(Rows(ann));
        updated.Prepare();
        Assert.Empty(Rows(ann));
    }

    [Fact]
    public void DataOfANewerVersionIsRefused()
    {
        // The name stands for a migration this server does not know, which is how it recognises
        // data from a later version.
        Server.Backend.Database.Write(sql => sql.Run($"insert into migrations values ('Vantor.Server.Data.Migrations.999-later.sql')"));
        Server.Stop();
        Assert.Throws<InvalidDataException>(Server.Start);
    }

    [Fact]
    public void OnceADayTheHostHearsThatANewerGamesRunsWait()
    {
        TextWriter usual = Console.Error;
        using var heard = new StringWriter();
        Console.SetError(TextWriter.Synchronized(heard));
        try
        {
            Caller ann = SignUp();
            ann.Build = Backend.Build + 1;
            void Drive() => Assert.Equal("server_outdated",
                ann.Submit("submit_time", new SubmitTimeRequest { p_track_id = "NewPass.s1", p_car_id = Coupe, p_time_ms = 60_000 }).Error);
            Drive();
            Drive();
            Pass(TimeSpan.FromDays(1), ann);
            Drive();
            // Two warnings split the text into three parts: one for the first day, whose second
            // run stays silent, and one for the next.
            Assert.Equal(3, heard.ToString().Split("newer than this server").Length);

            Console.SetError(new FullDisk());
            Pass(TimeSpan.FromDays(1), ann);
            // Drive still expects the usual refusal, so a console that cannot be written to must
            // not change the player's answer.
            Drive();
        }
        finally
        {
            // The error stream belongs to the whole process, so it is put back even when an assert
            // fails.
            Console.SetError(usual);
        }
    }

    [Fact]
    public void OnlyAPrivateServerBeginsAnewWhereItsDataIsDamaged()
    {
        if (!Server.Backend.Database.IsSqlite) return;
        SignUp();
        Server.Stop();
        string file = Path.Combine(Server.Backend.Folder, Database.FileName);
        byte[] damaged = File.ReadAllBytes(file);
        // The first 100 bytes are SQLite's file header, without which the file no longer opens as
        // a database.
        damaged.AsSpan(0, 100).Clear();
        File.WriteAllBytes(file, damaged);
        Assert.Throws<SqliteException>(Server.Start);
        Server.IsPrivate = true;
        Server.Start();
        SignUp();
        // Only the second sign-up is counted: the new database starts empty, and the damaged file
        // is kept beside it byte for byte.
        Assert.Equal(1, Server.Count($"players"));
        Assert.Equal(damaged, File.ReadAllBytes(file + ".damaged"));
    }

    [Fact]
    public void OnlyItsOwnerReadsTheData()
    {
        if (OperatingSystem.IsWindows()) return;
        Directory.CreateDirectory(empty);
        try
        {
            using var database = new Database(empty, "");
            string file = Path.Combine(empty, Database.FileName);
            // The file is created beforehand with ordinary permissions, so Migrate has to tighten
            // an existing file too.
            File.WriteAllBytes(file, []);
            database.Migrate();
            database.Write(sql => sql.Run($"insert into players (id) values ('a')"));
            // The database is still open, so files SQLite keeps beside it at that time are checked
            // as well. It is closed on leaving the try block, before the folder is deleted.
            Assert.All(Directory.GetFiles(empty), part => Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(part)));
        }
        finally
        {
            Directory.Delete(empty, recursive: true);
        }
    }

    [Fact]
    public void ChangingToPostgresTellsOfThePlayersLeftBehind()
    {
        Assert.Null(HostCommands.DescribeLeftBehind(Server.Backend));
        if (Server.Backend.Database.IsSqlite) return;
        // Puts a SQLite database with one player into the folder of a server that uses another
        // database.
        using var before = new Database(Server.Backend.Folder, "");
        before.Migrate();
        before.Write(sql => sql.Run($"insert into players (id) values ('a')"));
        Assert.Contains("The 1 ", HostCommands.DescribeLeftBehind(Server.Backend));
        SignUp();
        // The notice ends as soon as the new database has a player of its own.
        Assert.Null(HostCommands.DescribeLeftBehind(Server.Backend));
    }

    sealed class FullDisk : StringWriter
    {
        public override void WriteLine(string line) => throw new IOException("No space left on device");
    }
}

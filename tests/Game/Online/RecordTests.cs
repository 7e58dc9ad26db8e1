/*
 * Publishes best times and drift scores to a test server and checks what reaches the boards, what
 * stays on this computer and what is sent again. PublishTime offers a new local best, while Stage
 * offers a run for catching up without making it one; Settle or Sync then lets the client send,
 * and Top reads the board back. Where a refusal is wanted, a time is paired with a ghost of
 * another length. Times go in as seconds and come back as milliseconds.
 */
using Vantor.App;
using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Tests.Online;

public sealed class RecordTests : OnlineTest
{
    [Theory]
    [InlineData("/object/ghosts")]
    [InlineData("submit_time")]
    public void APublishedBestArrivesWithItsGhostThoughAnAnswerIsLost(string step)
    {
        GoOnline();
        Line.LoseAnswer(step);
        PublishTime(90);
        Settle();

        LeaderboardRow mine = Top().Mine;
        // Fetched by another account, so the ghost is both whole and readable by others.
        Assert.Equal(Ghost(90), Caller.SignUp(Server).Download(mine.ghost_path).Bytes);
        Assert.True(GhostCar.TryBuildPreviewRequest(mine.car_snapshot, out var preview) && preview.Car.Id == Car);
        Assert.False(Assert.Single(StageRecordPublish.Rows).queued);
        Assert.Equal(1, Assert.Single(Answer<BestRecord[]>(Client.Records.FetchMyBestRecords)).rank);
    }

    /// <summary>
    /// A 500 may pass, so the ghost is tried again and arrives with the score. A 400 is a refusal,
    /// after which the score goes up with an empty ghost_path.
    /// </summary>
    [Theory]
    [InlineData(500, true)]
    [InlineData(400, false)]
    public void ADriftScoreGivesUpItsGhostOnlyAfterARefusal(int status, bool withGhost)
    {
        GoOnline();
        Line.Answer("/object/ghosts", status);
        // The ghost file and the local best that names it by id must exist before the offer.
        File.WriteAllBytes(GhostRecorder.DriftGhostFilePath(Key, Car), Ghost(90));
        LocalRecords.SetDriftBest(Key, Car, 4200, GhostFormat.IdOf(Ghost(90)));
        StageRecordPublish.OfferDrift(Key, Car, 4200);
        Settle();
        Sync();
        Assert.Equal((4200, withGhost), Top(drift: true).Mine is var mine ? (mine.score, mine.ghost_path.Length > 0) : default);
    }

    [Fact]
    public void BoardsAreCachedMergedAndPartedAtTheGap()
    {
        // Sixteen drivers take 70 to 85 seconds, so this client's 90 comes in at rank 17.
        Caller[] others = [.. Enumerable.Range(0, 16).Select(i => Caller.SignUp(Server, $"Driver{i}"))];
        foreach ((int index, Caller other) in others.Index()) other.Drive(Key, Car, 70_000 + index * 1000);
        GoOnline();
        PublishTime(90);
        Settle();
        Assert.Equal(FriendActionOutcome.Done, Answer<FriendActionOutcome>(done => Client.BlockPlayer(others[0].Id, done)));

        List<BoardPage> pages = [];
        // Three requests in a row share one call to the server, which the count of 1 below
        // confirms.
        for (int i = 0; i < 3; i++) Client.FetchBoardTop(drift: false, Key, null, "Country", pages.Add);
        RunUntil(() => pages.Count == 3);
        // The blocked driver's row is missing but keeps position 1, so the list begins at 2. Nine
        // rows lead up to 10, then the board jumps to 15, hence GapIndex 9.
        Assert.Equal([2, 3, 4, 5, 6, 7, 8, 9, 10, 15, 16, 17], pages[2].Rows.Select(row => row.pos));
        Assert.True(pages[2] is { GapIndex: 9, Total: 17, Mine.rank: 17 });

        // At 299 seconds the cached board still serves. One second later it is asked for again,
        // and as that call fails, the old copy with its 17 entries is shown.
        Server.Now += TimeSpan.FromSeconds(299);
        Top();
        Assert.Equal(1, Line.Count("get_leaderboards"));
        Server.Now += TimeSpan.FromSeconds(1);
        Line.Answer("get_leaderboards", 500);
        Assert.Equal((17, 2), (Top().Total, Line.Count("get_leaderboards")));
    }

    [Fact]
    public void ASlowerRunCatchesUpABoardThatRefusedTheBest()
    {
        GoOnline();
        PublishTime(100);
        Settle();
        // The ghost lasts 120 seconds and the time says 80, so the server refuses the best and the
        // board stays at 100 seconds.
        PublishTime(80, ghost: Ghost(120));
        Settle();
        Assert.Equal(100_000, Top().Mine.time_ms);

        // The board holds 100 and the local best is 80. A run of 101 would not improve the board
        // and 80 is no slower than the refused best, so just 90 is queued.
        foreach (int seconds in new[] { 101, 80, 90 })
        {
            Stage(seconds);
            Assert.Equal(seconds == 90 ? 1 : 0, Client.Records.CatchUpQueue.Items.Count);
        }
        Settle();
        Assert.Equal(90_000, Top().Mine.time_ms);
        Assert.Empty(Directory.GetFiles(RecordSync.CatchUpDirectory, "*.bin"));
    }

    [Fact]
    public void WhereTheFirstBestIsRefusedTheNextRunIsSent()
    {
        GoOnline();
        // With this best refused the board has no time at all for the client, so the 90 second run
        // needs no older entry to beat.
        PublishTime(80, ghost: Ghost(120));
        Settle();
        Assert.Null(Top().Mine);
        Stage(90);
        Settle();
        Assert.Equal(90_000, Top().Mine.time_ms);
    }

    [Fact]
    public void WhereABestWasDrivenOnAnotherComputerTheBestRunOfThisOneIsSent()
    {
        File.WriteAllBytes(GhostRecorder.CarGhostFilePath(Key, Car), Ghost(80.1f));
        // The record names another run's ghost, so the file on this computer does not belong to it
        // and the 80 seconds are not sent. The staged 85 becomes the entry instead.
        LocalRecords.SetBestTime(Key, Car, 80, "another run's");
        StageRecordPublish.OfferTime(Key, Car, 80);
        GoOnline();
        Assert.Null(Top().Mine);

        Stage(85);
        Settle();
        Assert.Equal(85_000, Top().Mine.time_ms);
    }

    [Fact]
    public void ManyBestsChangeTheBoardsOnce()
    {
        GoOnline();
        int changes = 0;
        SupabaseBootstrap.BoardsChanged += () => changes++;
        string[] keys = [.. RecordRow.RecordKeyVariants.Take(8)];
        foreach (string key in keys) PublishTime(90, key);
        Settle();
        Assert.Equal(keys.Length, Server.Count($"boards where car = {Car}"));
        // Eight bests are stored but announced together. One change each would give 8.
        Assert.InRange(changes, 1, 2);
    }

    [Fact]
    public void ABestIsStillSentWhenAPassBreaksDownBeforeIt()
    {
        var held = new TaskCompletionSource();
        // Holding the badges answer stops the pass midway, which leaves time to damage the records
        // before it goes on.
        Line.HoldAnswer("get_my_badges", held.Task);
        Launch();
        LocalPlayerProfile.TrySetDisplayName("Ann", out _);
        PublishTime(90);
        RunUntil(() => Line.Count("get_my_badges") > 0);
        held.SetResult();
        List<string> errors = [];
        RunUntil(() =>
        {
            // Whoever saves meanwhile repairs it.
            if (!LocalRecords.Data.timed.Contains(null)) LocalRecords.Data.timed.Insert(0, null);
            return (errors = TakeErrors()).Count > 0;
        });
        Assert.Contains("A sync step threw", Assert.Single(errors));
        // With the entry gone and game time moved on, the best must still arrive: the broken pass
        // may not have lost it.
        LocalRecords.Data.timed.Remove(null);
        Settle();
        GameLoop.Advance(16);
        Settle();
        Assert.Equal(90_000, Top().Mine.time_ms);
    }

    [Fact]
    public void ARecordThatTheServerLostIsSentAgainWithinADay()
    {
        GoOnline();
        PublishTime(90);
        Settle();
        // Removed in the database behind the client's back, so the client has to find out for
        // itself that its record is missing.
        Server.Backend.Database.Write(sql => Vantor.Server.Standings.RemoveAll(sql, Client.PlayerId));
        Server.Now += TimeSpan.FromDays(1);
        Sync();
        Assert.Equal(90_000, Top().Mine.time_ms);
    }

    [Fact]
    public void ResettingABoardSparesThoseWhoseKeysBeginTheSame()
    {
        GoOnline();
        PublishTime(90);
        // This key begins with the whole of Key, so a reset that went by prefix alone would take
        // it too.
        PublishTime(91, Key + "__yb");
        Settle();
        Caller.SignUp(Server).Drive(Key, Car, 95_000);

        Assert.True(Answer<bool>(done => Client.Records.ResetMyRecords(Key, wipeLocalBests: true, done)));
        Assert.Equal((null, 91_000), (Top().Mine, Top(Key + "__yb").Mine.time_ms));
        // The two objects left are the ghost of the longer key and that of the other driver. The
        // local ghost of the reset board is gone.
        Assert.Equal((2, false), (Server.Count($"objects"), File.Exists(GhostRecorder.CarGhostFilePath(Key, Car))));
    }

    /// <summary>
    /// After the prefix must come a car, perhaps the drift mark, and a number. An extra part such
    /// as rev or yb makes it another board's ghost though the prefix fits; a missing car or a tail
    /// that is no number rules it out as well.
    /// </summary>
    [Theory]
    [InlineData("Pass_s1__Car__61234.bin", true)]
    [InlineData("Pass_s1__Car__drift__900.bin", true)]
    [InlineData("Pass_s1__rev__Car__61234.bin", false)]
    [InlineData("Pass_s1__yb__Car__drift__900.bin", false)]
    [InlineData("Pass_s1__61234.bin", false)]
    [InlineData("Pass_s1__Car__x.bin", false)]
    public void AGhostBelongsToExactlyOneBoard(string name, bool belongs) =>
        Assert.Equal(belongs, SupabaseBootstrap.BelongsToTrack(name, "Pass_s1__"));

    [Fact]
    public void ABoardResetDropsOlderLocalBestsBeforeTheyAreSent()
    {
        // The reset asks for one build above the running one, so a run driven now counts as too
        // old.
        Server.Catalogue.resets = KnownResets.All = [new(Key, 1, 0, ClientBuild.Number + 1)];
        PublishTime(90);
        PublishTime(91, Key + "__yb");
        GoOnline();
        Assert.Equal((false, true), (LocalRecords.HasBestTime(Key, Car), LocalRecords.HasBestTime(Key + "__yb", Car)));
        string ghost = GhostRecorder.CarGhostFilePath(Key, Car);
        // The dropped ghost is set aside as .old and not deleted. The single submit is the time of
        // the other key.
        Assert.Equal((false, true, 1), (File.Exists(ghost), File.Exists(ghost + ".old"), Line.Count("submit_time")));
    }

    [Fact]
    public void AServerCannotTakeARunThatTheGameKnowsToBeFromTodaysRoad()
    {
        const long far = long.MaxValue;
        // The game's own list is content with the current build, while the server's asks for the
        // highest numbers there are. The game's knowledge wins, so times and ghosts remain for
        // each key.
        KnownResets.All = [new(Key, 1, 0, ClientBuild.Number)];
        Server.Catalogue.resets = [.. RecordRow.RecordKeyVariants.Select(key => new Catalogue.BoardReset(key, far, far, int.MaxValue))];
        foreach (string key in RecordRow.RecordKeyVariants) PublishTime(90, key);
        GoOnline();
        Assert.All(RecordRow.RecordKeyVariants, key => Assert.True(File.Exists(GhostRecorder.CarGhostFilePath(key, Car)) && LocalRecords.HasBestTime(key, Car)));
    }

    /// <summary>
    /// Offers a run to the catch-up queue and waits until the routine has decided on it. Nothing is
    /// settled here, so a caller can look at the queue before it is sent.
    /// </summary>
    static void Stage(int seconds)
    {
        var row = new RecordRow(Key, Car, Drift: false);
        Routine staging = Client.StartRoutine(Client.Records.StageCatchUpRoutine(row, seconds * 1000, Run(seconds)));
        RunUntil(() => staging.IsDone);
    }
}

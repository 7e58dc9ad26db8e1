/*
 * Follows the daily race from the first start to the confirmed prize, moving the server's clock to
 * cross the end of a day. Tests drive with RaceDaily where the whole run matters, and split it
 * into StartDailyRun and Submit where time or a restart has to fall between the two. Results count
 * for the current day until it closes; after that the status reports them as previous, and rewards
 * and replays open up. Several tests depend on the exact order of clock changes and calls.
 */
using System.Text.Json.Nodes;

namespace Vantor.Tests;

public sealed class DailyTests : ServerTest
{
    [Fact]
    public void TheFieldIsRankedAndPaidByBrackets()
    {
        Caller[] field = [.. Enumerable.Range(0, 16).Select(i => SignUp($"Driver{i}"))];
        // Driver i finishes in 80,000 + i * 1000 ms and so holds rank i + 1; the rest of the test
        // counts on that.
        string[] attempts = [.. field.Select((driver, i) => driver.RaceDaily(80_000 + i * 1000).attempt_id)];
        // A slower second run raises the run count but leaves the best time, and with it the rank,
        // alone.
        Assert.True(
            field[14].RaceDaily(99_000) is { is_best: false, best_time_ms: 94_000, runs: 2, rank: 15, total: 16, neighbors.Length: 4 });
        var board = field[14].Ask("daily_get_board").As<DailyBoard>();
        // The board shows the first ten and two ranks either side of the caller's 15; rank 17 does
        // not exist.
        Assert.Equal([.. Enumerable.Range(1, 10), 13, 14, 15, 16], board.rows.Select(row => row.rank));
        // The brackets are shares of the 16 drivers: 10 % is 1.6 and is cut to rank 1, 25 % is 4
        // and 50 % is 8. Rank 4 drove 80,000 + 3 * 1000 = 83,000.
        Assert.Equal([("top_10", 1, 80_000), ("top_25", 4, 83_000), ("top_50", 8, 87_000)],
            board.cutoffs.Select(c => (c.bracket, c.rank, c.time_ms)));
        field[2].Befriend(field[5]);
        field[3].Ask("block_player", new { p_profile_id = field[0].Id });
        // A blocked driver keeps the row and the rank, and only the name is blanked for the one
        // who blocked.
        Assert.Equal(["", field[1].Handle], field[3].Ask("daily_get_board").As<DailyBoard>().rows[..2].Select(row => row.username));
        Assert.Equal([3, 6], field[5].Ask("daily_friends").As<DailyFriendsSnapshot>().today.Select(row => row.best_rank));

        DailyReward Claim(int i) => field[i].Ask("daily_claim_rewards", new { p_attempt_id = attempts[i] }).As<DailyReward>();
        DailyReward finish = Claim(0);
        Assert.True(finish is { granted: true, final: false, silver: 2250 });
        object replay = new { p_event_id = board.event_id, p_kind = "top10" };
        // The same request succeeds below for the same last-placed driver, so it is the end of the
        // day that opens the replays, not a rank.
        Assert.Equal("daily_replay_not_earned", field[15].Ask("daily_get_replay_manifest", replay).Error);

        Pass(TimeSpan.FromDays(1), field);
        // Indexes 0, 3 and 7 are the last ranks inside the three brackets; index 8, at rank 9, is
        // the first outside and gets nothing.
        Assert.Equal(
            [(0, 1), (4000, 0), (2000, 0), (0, 0)], new[] { 0, 3, 7, 8 }.Select(Claim).Select(prize => (prize.silver, prize.triple_spins)));
        // Claiming again repeats the transaction of the claim made during the day instead of
        // booking a new one.
        Assert.Equal(finish.transaction_id, Claim(0).participation.transaction_id);
        DailyReplayCar[] cars = field[15].Ask("daily_get_replay_manifest", replay).As<DailyReplayManifest>().cars;
        Assert.Equal(10, cars.Count(car => field[15].Download(car.ghost_path, "daily-race-ghosts").Status == 200));
    }

    [Fact]
    public void ARunThatBeganBeforeMidnightHasAQuarterOfAnHourToArrive()
    {
        // The numbers fit a clock that begins at noon: it is now 23:59, later 00:14 and finally
        // 00:16.
        Server.Now += new TimeSpan(11, 59, 0);
        Caller ann = SignUp();
        JsonObject inTime = ann.StartDailyRun(90_000), tooLate = ann.StartDailyRun(80_000);
        string Start(DateTimeOffset began) =>
            ann.Ask("daily_start_run",
                new { p_attempt_id = inTime["p_attempt_id"], p_run_id = Guid.NewGuid(), p_client_started_at = began }).Error;

        Server.Now += TimeSpan.FromMinutes(15);
        // What decides is when the run began: 23:59 is still taken at 00:14, but a start at 00:14
        // is too late for that day.
        Assert.Null(Start(Server.Now.AddMinutes(-15)));
        Assert.Equal("daily_closed", Start(Server.Now));
        Assert.True(ann.Submit("daily_submit_result", inTime).As<DailyResult>().accepted);

        Server.Now += TimeSpan.FromMinutes(2);
        Assert.Equal("daily_closed", ann.Submit("daily_submit_result", tooLate).Error);
        // Sending an accepted result again succeeds even after the deadline, so a client that lost
        // the answer can repeat it.
        Assert.True(ann.Submit("daily_submit_result", inTime).As<DailyResult>().accepted);
        Assert.True(ann.Ask("daily_get_status")
            .As<DailyStatus>() is { current.runs: 0, previous: { rank: 1, finish_time_ms: 90_000, bracket: "" } });
    }

    [Fact]
    public void WhoeverStartsOverAllDayStillCounts()
    {
        Caller ann = SignUp();
        JsonObject run = ann.StartDailyRun(90_000);
        // The answers are not checked; what matters is that the finished run below is taken and
        // counts as the only one.
        for (int i = 0; i < 250; i++)
            ann.Ask("daily_start_run", new { p_attempt_id = (string)run["p_attempt_id"], p_run_id = Guid.NewGuid(), p_client_started_at = Server.Now });
        Assert.True(ann.RaceDaily(80_000) is { is_best: true, runs: 1 });
    }

    [Fact]
    public void ARunThatWaitedForAServerThatWasOffStillCounts()
    {
        Caller ann = SignUp();
        JsonObject run = ann.StartDailyRun(90_000);
        Server.Stop();
        Server.Now += TimeSpan.FromDays(1);
        Server.Start();
        ann.Refresh();
        // Asking for the status first must not settle the day before the waiting run has arrived.
        Assert.False(ann.Ask("daily_get_status").As<DailyStatus>().previous.participated);
        Assert.True(ann.Submit("daily_submit_result", run).As<DailyResult>().accepted);
        // The quarter of an hour has to pass after the restart before the day is ranked.
        Server.Now += TimeSpan.FromMinutes(16);
        Assert.Equal(1, ann.Ask("daily_get_status").As<DailyStatus>().previous.rank);
    }

    [Fact]
    public void ADayThatAWrongClockClosedOpensAgain()
    {
        Caller ann = SignUp(), bob = SignUp();
        ann.RaceDaily(90_000);
        Server.Now += TimeSpan.FromDays(2);
        // The newcomer's look shows the day as closed, with Ann's run in it, though a day without
        // runs lies between.
        Assert.Single(SignUp().Ask("daily_get_status").As<DailyStatus>().previous.top_ten);

        Server.Now -= TimeSpan.FromDays(2);
        // Ann's result has to survive the reopening, hence a total of 2.
        Assert.True(bob.RaceDaily(80_000) is { rank: 1, total: 2 });
        Assert.True(ann.Ask("daily_get_status").As<DailyStatus>() is { previous.participated: false, current.runs: 1 });
        Pass(TimeSpan.FromDays(1), ann);
        Assert.True(ann.Ask("daily_get_status").As<DailyStatus>().previous is { rank: 2, total: 2 });
    }

    [Fact]
    public void APrizeIsOfferedUntilTheGameHasIt()
    {
        Caller ann = SignUp(), bob = SignUp();
        string attempt = ann.RaceDaily(90_000).attempt_id;
        Pass(TimeSpan.FromDays(1), bob);
        bob.RaceDaily(90_000);
        Pass(TimeSpan.FromDays(2), ann);
        DailyPreviousResult Previous() => ann.Ask("daily_get_status").As<DailyStatus>().previous;

        ann.Ask("daily_claim_rewards", new { p_attempt_id = attempt });
        // Claiming alone does not move the status on to Bob's later day; only the confirmation
        // does.
        Assert.Equal(attempt, Previous().attempt_id);
        ann.Ask("daily_confirm_rewards", new { p_attempt_id = attempt });
        Assert.True(Previous() is { participated: false, event_date: "2031-03-11", top_ten.Length: 1 });
    }

    [Theory]
    [InlineData("p_run_id", "\"00000000-0000-0000-0000-000000000001\"")]
    [InlineData("p_ghost_sha256", "\"00\"")]
    [InlineData("p_finish_time_ms", "80000")]
    [InlineData("p_performance_data", """{"performance_standard":"own"}""")]
    public void ARunThatDoesNotAddUpIsRefusedForGood(string argument, string json)
    {
        Caller ann = SignUp();
        JsonObject run = ann.StartDailyRun(90_000);
        // The values are JSON text, so one theory can put in strings, numbers and objects; all
        // other arguments stay as the run produced them.
        run[argument] = JsonNode.Parse(json);
        Assert.Equal("invalid_run", ann.Submit("daily_submit_result", run).Error);
    }
}

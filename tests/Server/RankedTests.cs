/*
 * Plays ranked matches against a live test server and checks ratings, refusals and repeated
 * submissions; the odds alone are checked without requests. A played match needs recorded rivals
 * first, then a qualified driver, a started match and a run, which goes in through
 * ranked_submit_result. Server.Now is the clock the server judges by, and Qualified and RankedRun
 * move it by the length of the run.
 */
using System.Text.Json.Nodes;

namespace Vantor.Tests;

public sealed class RankedTests : ServerTest
{
    /// <summary>
    /// A lead of 2000 makes the odds about ten to one, so 91 is staked to win 9. The last two rows
    /// are the limits: a player with 20 stakes 20 instead of 50, and a win still brings 1.
    /// </summary>
    [Theory]
    [InlineData(1000, 1000, 50, 50)]
    [InlineData(3000, 1000, 91, 9)]
    [InlineData(20, 20, 20, 50)]
    [InlineData(10_000, 0, 100, 1)]
    public void TheStakeFollowsTheOdds(int own, int rival, int stake, int win) => Assert.Equal((stake, win), Ratings.Terms(own, rival));

    [Fact]
    public void TheQualifierRatesByHowManyRivalsWereBeaten()
    {
        Caller recorder = SignUp("Rec");
        // Asks as a new player each time, so one refusal can't influence the next.
        string Refusal() => SignUp().Ask("ranked_create_match", new { p_recent_opponent_ids = Array.Empty<string>() }).Error;
        Assert.Equal("ranked_no_compatible_opponents", Refusal());
        recorder.RecordRivals(Route, 2);
        Assert.Equal("ranked_no_qualifier_benchmarks", Refusal());
        recorder.RecordRivals(Route, 4);

        // Beating nobody gives 0; one or two rivals give 300 or 1200, the ratings of Ash and Birch
        // in the catalogue. The fastest run gets 2500, less than Cedar's 4000.
        Assert.Equal([0, 300, 1200, 2500], new[] { 200_000, 195_000, 185_000, 100_000 }.Select(time => Status(Qualified(time)).elo));
        Assert.Equal("c", (string)CreateMatch(recorder, "a", "b", "d")["opponent_identity_id"]);
    }

    [Fact]
    public void SixteenCopiesOfAWinAtOnceCountOnce()
    {
        SignUp("Rec").RecordRivals(Route, 4);
        Caller ann = Qualified(185_000);
        JsonNode match = StartMatch(ann);
        // Built once, before the threads start, because RankedRun moves the clock and uploads a
        // ghost. All copies must name the same match, time and ghost.
        object run = RankedRun(ann, match, 100_000);
        var results = new RankedResult[16];
        Thread[] threads = [.. Enumerable.Range(0, 16).Select(i => new Thread(() =>
            results[i] = WireJson.Read<RankedResult>(ann.Submit("ranked_submit_result", run).Text)))];
        Array.ForEach(threads, thread => thread.Start());
        Array.ForEach(threads, thread => thread.Join());

        Assert.All(results, result => Assert.True(result.accepted));
        Assert.Single(results, result => !result.already_processed);
        // A qualifier of 185,000 ms gave 1200. The qualifier itself is not in matches_played, so
        // one match is expected.
        Assert.Equal(
            (1200 + (int)match["win_elo"], 1, 1), Status(ann) is var status ? (status.elo, status.wins, status.matches_played) : default);
    }

    [Fact]
    public void TyingLeavingAndDawdlingAllLose()
    {
        SignUp("Rec").RecordRivals(Route, 4);
        Caller ann = Qualified(100_000);
        // Starting the second match forfeits the first, whose stake is lost as well.
        JsonNode left = StartMatch(ann), tied = StartMatch(ann);
        Reply Submit(JsonNode match, int time) =>
            ann.Submit("ranked_submit_result", new { p_match_id = match["match_id"], p_finish_time_ms = time });

        Assert.Equal("ranked_match_forfeited", Submit(left, 100_000).Error);
        // No time has passed since the start, so a run of 100 seconds can't have been driven yet.
        Assert.Equal("ranked_finish_time_out_of_range", Submit(tied, 100_000).Error);
        Server.Now += TimeSpan.FromMinutes(4);
        Assert.Equal("ranked_ghost_required", Submit(tied, 100_000).Error);
        Assert.Equal("ranked_finish_time_out_of_range", Submit(tied, 1000).Error);
        // A tie is a loss, and a loss is accepted without a ghost.
        Assert.False(Submit(tied, (int)tied["opponent_finish_time_ms"]).As<RankedResult>().won);
        Assert.Equal((2500 - (int)left["elo_stake"] - (int)tied["elo_stake"], 2), (Status(ann).elo, Status(ann).losses));

        JsonNode unstarted = CreateMatch(ann);
        Pass(TimeSpan.FromMinutes(11));
        Assert.Equal("ranked_match_expired", ann.Ask("ranked_start_match", new { p_match_id = unstarted["match_id"] }).Error);
        JsonNode forgotten = StartMatch(ann);
        Pass(TimeSpan.FromDays(31), ann);
        Assert.Equal("ranked_match_expired", ann.Submit("ranked_submit_result", RankedRun(ann, forgotten, 100_000)).Error);
    }

    [Fact]
    public void AWinWaitsForAServerThatIsOffForAWeek()
    {
        SignUp("Rec").RecordRivals(Route, 4);
        Caller ann = Qualified(100_000);
        // The run is driven and its ghost uploaded before the stop; only the submission comes a
        // week late.
        object run = RankedRun(ann, StartMatch(ann), 100_000);
        Server.Stop();
        Server.Now += TimeSpan.FromDays(7);
        Server.Start();
        ann.Refresh();
        Assert.True(ann.Submit("ranked_submit_result", run).As<RankedResult>().won);
    }

    [Fact]
    public void AWinOfALaterVersionWaitsUntilTheServerKnowsIt()
    {
        SignUp("Rec").RecordRivals(Route, 4);
        Caller ann = Qualified(185_000);
        JsonNode match = StartMatch(ann);
        object run = RankedRun(ann, match, 100_000);
        byte[] later = Caller.Ghost(Coupe, 100_000, 4000);
        // Raising this one byte makes the upload answer server_outdated.
        later[4]++;
        Assert.Equal("server_outdated", ann.Send($"POST /storage/v1/object/ghosts/{ann.Login}/later.bin", later).Error);
        string newRoad = ann.Upload(Caller.Ghost("New", 100_000, 3000));
        object onNewRoad = new { p_match_id = (string)match["match_id"], p_finish_time_ms = 100_000, p_ghost_path = newRoad };
        // The same submission is judged by the caller's build: a newer one is told to wait with
        // 503, an equal one is rejected for good. Neither uses up the match, so the proper run
        // still wins.
        ann.Build = Backend.Build + 1;
        Reply wait = ann.Submit("ranked_submit_result", onNewRoad);
        Assert.Equal((503, "server_outdated"), (wait.Status, wait.Error));
        ann.Build = Backend.Build;
        Assert.Equal("ranked_ghost_rejected", ann.Submit("ranked_submit_result", onNewRoad).Error);
        Assert.True(ann.Submit("ranked_submit_result", run).As<RankedResult>().won);
    }

    static RankedStatus Status(Caller caller) => caller.Ask("ranked_get_status").As<RankedStatus>();

    /// <summary>
    /// Needs recorded rivals, or the match is refused. A new player's first match is the qualifier.
    /// </summary>
    Caller Qualified(int timeMs)
    {
        Caller driver = SignUp();
        Assert.True(driver.Submit("ranked_submit_result", RankedRun(driver, StartMatch(driver), timeMs)).As<RankedResult>().is_qualifier);
        return driver;
    }
}

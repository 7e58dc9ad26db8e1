/*
 * Plays ranked matches through the client against a test server and checks which rating, outbox
 * entries and recorded rival runs are left when an answer is lost, refused or late. A test usually
 * calls Qualify for a starting rating, StartMatch to create and begin a match, and Finish to hand
 * in a run; Settle, Sync or RunUntil then let the client work before anything is asserted. Faults
 * are set on Line just before the step that is to meet them, because a qualifier runs through the
 * same calls as a rated match.
 */
using Vantor.Online;
using Vantor.Server;
using Vantor.Story;
using Vantor.UI.Race;

namespace Vantor.Tests.Online;

public sealed class RankedTests : OnlineTest
{
    [Theory]
    [InlineData("POST /storage/v1/object/ghosts")]
    [InlineData("measure-ranked-ghost")]
    [InlineData("ranked_submit_result")]
    [InlineData("DELETE")]
    public void AWinIsRatedOnceWhicheverAnswerIsLost(string step)
    {
        int before = Qualify();
        RankedContext.Match match = StartMatch();
        // Set after Qualify and StartMatch, so that the loss falls on this match's result and not
        // on the qualifier's.
        Line.LoseAnswer(step);
        Finish(100);
        // The relaunch waits until the client has noticed the loss. The result must therefore
        // survive a restart and be sent again from the outbox.
        RunUntil(() => OnlineStatus.State == OnlineState.Offline);
        Launch();
        Settle();

        Assert.Empty(Client.RankedOutbox.Items);
        // A result rated twice would give before + 2 * win_elo. The qualifier adds no win either:
        // two races were finished, yet wins is 1.
        Assert.Equal(before + match.win_elo, RankedContext.ConfirmedElo);
        Assert.True(Answer<RankedStatus>(done => Client.FetchRankedStatus(done, 0)) is { wins: 1, losses: 0 });
    }

    [Fact]
    public void ARefusedGhostHoldsUpNewMatchesOnlyForAWhile()
    {
        int before = Qualify();
        RankedContext.Match lost = StartMatch();
        // Ninety-nine refusals outlast the passes below, so the result has to be rated while its
        // ghost is still being turned away.
        Line.Answer("POST /storage/v1/object/ghosts", 400, times: 99);
        Finish(250);
        Settle();
        // The callback stands in the failure position, so Answer returns the refusal's text. While
        // the result waits for its ghost, no new match is given out.
        Assert.Contains("still syncing", Answer<string>(done => Client.CreateRankedMatch(null, done)));

        // After three more passes the loss counts without the ghost: the rating falls by
        // elo_stake, nothing is pending, and the next match brings another opponent.
        for (int pass = 0; pass < 3; pass++) Sync();
        Assert.Equal((before - lost.elo_stake, false), (RankedContext.ConfirmedElo, RankedContext.ResultPending));
        Assert.NotEqual(lost.opponent_identity_id, StartMatch().opponent_identity_id);
    }

    [Fact]
    public void AQualifierThatTheServerRefusesQualifiesNobody()
    {
        // Qualify is not used here, since it asserts a rating and this qualifier must earn none.
        Caller.SignUp(Server, "Recorder").RecordRivals(Loop, 8);
        GoOnline();
        Assert.True(StartMatch().is_qualifier);
        // The server's clock goes back 60 seconds and Finish moves it on by 100, so the server
        // sees 40 seconds pass for a run of 100 and refuses it.
        Server.Now -= TimeSpan.FromMinutes(1);
        Finish(100);
        Settle();
        var result = PostRaceResult.Build(100f);
        Assert.Equal(("FINISHED", "NOT COUNTED", "PLAY AGAIN"), (result.Verdict, result.Delta, result.PrimaryLabel));
    }

    [Fact]
    public void AStartWhoseAnswerWasLostIsNoLoss()
    {
        int before = Qualify();
        // Created without StartMatch, because the start itself has to fail and its error text is
        // wanted.
        var match = Answer<RankedContext.Match>(done => Client.CreateRankedMatch(done, Assert.Fail));
        Line.LoseAnswer("ranked_start_match");
        Assert.Contains("internet connection", Answer<string>(done => Client.StartRankedMatch(match, null, done)));
        Settle();

        // Asking again yields the same match instead of a second one. Its reserved_elo already has
        // the stake taken off, so leaving later costs exactly that and nothing more.
        RankedContext.Match again = StartMatch();
        Assert.Equal((match.match_id, before - match.elo_stake), (again.match_id, again.reserved_elo));
        // Whoever leaves now sees what it has cost.
        Client.LeaveRankedMatch();
        RunUntil(() => Client.CachedRankedStatus.losses > 0);
        Assert.Equal((again.reserved_elo, 1), (Client.CachedRankedStatus.elo, Client.CachedRankedStatus.matches_played));
    }

    [Fact]
    public void AResultThatWaitsIsSentOnlyForWhoeverDroveIt()
    {
        int before = Qualify();
        (string ann, string bob) = (new('a', 32), new('b', 32));
        // The save is claimed for Ann before the match starts, so that the waiting result is hers.
        Assert.True(SaveCoordinator.Current.TryClaim(ann, out _));
        RankedContext.Match match = StartMatch();
        Line.Answer("ranked_submit_result", 500);
        Finish(100);
        Settle();

        // Counted before the switch: Bob's pass must add no request and must leave Ann's entry in
        // the outbox. It is sent once her account is back.
        int sent = Line.Count("ranked_submit_result");
        Assert.True(SaveCoordinator.SwitchAccount(bob, out _));
        Assert.True(LocalPlayerProfile.TrySetDisplayName("Bob", out _));
        Sync();
        Assert.Equal((sent, 1), (Line.Count("ranked_submit_result"), Client.RankedOutbox.Items.Count));
        Assert.True(SaveCoordinator.SwitchAccount(ann, out _));
        Sync();
        Assert.Equal((before + match.win_elo, 0), (RankedContext.ConfirmedElo, Client.RankedOutbox.Items.Count));
    }

    [Fact]
    public void AResultOutlivesABuildFloor()
    {
        Qualify();
        StartMatch();
        // A 426 turns away the client's build and not the result, so the entry stays in the outbox
        // instead of being dropped as refused.
        Line.Answer("ranked_submit_result", 426, """{"code":"client_too_old"}""");
        Finish(100);
        Settle();
        Assert.Single(Client.RankedOutbox.Items);
    }

    [Fact]
    public void ARecorderRegistersListsAndDeletesARivalsRun()
    {
        GoOnline();
        HostCommands.Grant(Server.Backend, Client.Username, "recorder");
        Catalogue.Rival rival = Server.Catalogue.rivals[0];
        RankedBotCapture.ArmForRoute(rival.key, rival.name, rival.elo, Loop);
        // The server has stored the run though the client never hears of it. The repeat must not
        // register it twice, which Assert.Single checks below.
        Line.LoseAnswer("ranked_register_bot_run");
        Finish(200);
        Settle();

        RankedBotRunInfo run = Assert.Single(Answer<RankedBotRunInventory>(done => Client.FetchRankedBotRuns(done, Assert.Fail)).runs);
        Assert.Equal((rival.key, 0, false), (run.bot_key, Client.PendingRankedBotCaptureCount, RankedBotCapture.IsArmed));
        // An unknown id is passed over: of two ids one run is gone and none is held back. The
        // run's ghost goes with it, leaving no stored objects.
        Assert.Equal((1, 0),
            Answer<(int, int)>(done => Client.DeleteRankedBotRuns(["junk", run.id], (gone, held) => done((gone, held)), Assert.Fail)));
        Assert.Equal(0, Server.Count($"objects"));
    }

    [Fact]
    public void AMatchWhoseRunBecomesARivalsLeavesItItsGhost()
    {
        Qualify();
        HostCommands.Grant(Server.Backend, Client.Username, "recorder");
        StartMatch();
        Catalogue.Rival rival = Server.Catalogue.rivals[0];
        // Armed while a match is open, so that one run serves both as the match result and as the
        // rival's recording.
        RankedBotCapture.ArmForRoute(rival.key, rival.name, rival.elo, Loop);
        Finish(200);
        Settle();

        Assert.Empty(Client.RankedOutbox.Items);
        // Qualify had another caller record rivals, so the list holds foreign runs too and is
        // narrowed to the one this client owns.
        RankedBotRunInfo run = Answer<RankedBotRunInventory>(done => Client.FetchRankedBotRuns(done, Assert.Fail)).runs.Single(run => run.owned);
        Assert.Equal((rival.key, 1), (run.bot_key, Server.Count($"objects where path = {run.ghost_path}")));
    }

    /// <summary>
    /// Brings the client to its first rating and returns it. The rivals are recorded before the
    /// match is asked for, so that there is somebody to race.
    /// </summary>
    int Qualify()
    {
        Caller.SignUp(Server, "Recorder").RecordRivals(Loop, 8);
        GoOnline();
        Assert.True(StartMatch().is_qualifier);
        Finish(100);
        Settle();
        Assert.True(RankedContext.ConfirmedElo > 0);
        return RankedContext.ConfirmedElo;
    }

    /// <summary>
    /// Returns the match as it was created, while RankedContext begins with the answer to the start
    /// call. Either call failing ends the test through Assert.Fail.
    /// </summary>
    static RankedContext.Match StartMatch()
    {
        var match = Answer<RankedContext.Match>(done => Client.CreateRankedMatch(done, Assert.Fail));
        RankedContext.Begin(Answer<RankedContext.Match>(done => Client.StartRankedMatch(match, done, Assert.Fail)));
        return match;
    }

    /// <summary>
    /// The server's clock moves on by the length of the run, or the run would claim more time than
    /// has passed since the start. The track and race mode are set before the result is handed in,
    /// and one short frame follows.
    /// </summary>
    void Finish(float seconds)
    {
        Server.Now += TimeSpan.FromSeconds(seconds);
        SelectionState.SelectedTrack = ContentRegistry.GetTrackById(Loop);
        StoryRaceContext.Active = new RaceConfig { Mode = StoryRaceMode.Sprint, UseFullLoop = true };
        Client.OnRankedRunFinished(Run(seconds));
        GameLoop.Advance(0.001f);
    }
}

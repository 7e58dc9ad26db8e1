/*
 * Checks that daily runs are counted once, paid once and credited to the right driver, even if
 * answers get lost, the clock is wrong or days go by. Race drives nothing: it prepares an attempt,
 * then reports start and finish straight to the client. From there the run waits in
 * Client.DailyOutbox until Launch, Settle or Sync carries it through start, ghost upload, result
 * and claim. Tests make Line lose or fail one of these steps, or move Server.Now, and then compare
 * outbox, cash and what the server reports.
 */
using Vantor.Online;
using Vantor.Story;
using Vantor.UI.Online;
using Vantor.UI.Race;

namespace Vantor.Tests.Online;

public sealed class DailyRaceTests : OnlineTest
{
    /// <summary>
    /// The steps in the order in which a run takes them. When an answer is lost the client cannot
    /// know whether the server acted, so it must repeat the step without being counted or paid
    /// twice.
    /// </summary>
    [Theory]
    [InlineData("daily_start_run")]
    [InlineData("/object/daily-race-ghosts")]
    [InlineData("daily_submit_result")]
    [InlineData("daily_claim_rewards")]
    public void ARunIsCountedAndPaidOnceWhicheverAnswerIsLost(string step)
    {
        GoOnline();
        int cash = StoryEconomy.Cash;
        Line.LoseAnswer(step);
        Race(100);
        RunUntil(() => OnlineStatus.State == OnlineState.Offline);
        Launch();
        Settle();

        Assert.Empty(Client.DailyOutbox.Items);
        // One run, although a step of it was sent again. The next race makes it two, and only the
        // day's first is paid, so the cash grows by 2250 once.
        Assert.True(Answer<DailyStatus>(Client.FetchDailyStatus).current is { runs: 1, finish_time_ms: 100_000 });
        Race(99);
        Settle();
        Assert.True(DailyRaceContext.Active.Result is { is_best: true, runs: 2 });
        Assert.Equal(cash + 2250, StoryEconomy.Cash);
        Assert.Empty(Directory.GetFiles(Scratch, "*-*.bin", SearchOption.AllDirectories));
    }

    [Fact]
    public void TheResultsOfTheDaysFirstRunTellWhatItPays()
    {
        GoOnline();
        foreach (int silver in new[] { 2250, 0 })
        {
            Race(100);
            Settle();
            Assert.Equal(silver, DailyRaceContext.Active.Pay);
        }
    }

    [Fact]
    public void ARunThatWaitsIsSentOnlyForWhoeverDroveIt()
    {
        GoOnline();
        (string ann, string bob) = (GooglePlayCloudSaveProvider.AccountOf(CloudFolder.PlayerWithoutFolder().id), new('b', 32));
        // Both failures are used up by Ann's own tries, which leaves her run in the outbox. Bob's
        // sync must then make no third request.
        Line.Answer("daily_start_run", 500, times: 2);
        Race(100);
        Settle();

        Assert.True(SaveCoordinator.Current.TryClaim(ann, out _));
        Assert.True(SaveCoordinator.SwitchAccount(bob, out _));
        Assert.True(LocalPlayerProfile.TrySetDisplayName("Bob", out _));
        Sync();
        Assert.Equal((2, 1), (Line.Count("daily_start_run"), Client.DailyOutbox.Items.Count));
        Assert.True(SaveCoordinator.SwitchAccount(ann, out _));
        Sync();
        Assert.Empty(Client.DailyOutbox.Items);
    }

    [Fact]
    public void AWrongClockLeavesTheDayAsLongAsItIs()
    {
        GoOnline();
        OnlineClock.Source = new AheadClock(Server, TimeSpan.FromDays(2));
        DailyEventStatus today = Answer<DailyStatus>(Client.FetchDailyStatus).current;
        // By the client's own clock the day would have ended 36 hours ago: 12 hours left less 48
        // ahead. The 12 shows that the server's time is used.
        Assert.Equal(12, DailyRaceEntryFlow.TimeLeft(today.ends_at).Value.TotalHours, 0.01);
        Assert.NotNull(Client.CachedDailyStatus);
        // The second board must come from the cache. One request shows that the wrong clock does
        // not make it look stale.
        for (int i = 0; i < 2; i++) Answer<DailyBoard>(done => Client.FetchDailyBoard(done));
        Assert.Equal(1, Line.Count("daily_get_board"));
        // Else the results would offer no other try.
        Assert.Equal(today.ends_at, Answer<DailyPrepared>(done => Client.PrepareDailyAttempt(done, Assert.Fail)).ends_at);
    }

    [Fact]
    public void ARunAfterTheDaysEndSaysThatItDoesNotCount()
    {
        GoOnline();
        Race(100);
        Settle();
        Server.Now += TimeSpan.FromDays(1);
        // Called directly because Race would prepare a new attempt for the new day. This run still
        // belongs to the attempt of the day before.
        Client.OnDailyRaceStarted();
        Client.OnDailyRaceFinished(Run(99));
        Settle();
        var result = PostRaceResult.Build(99f);
        Assert.Equal(("THE DAY IS OVER", ResultAction.None), (result.Delta, result.Secondary));
    }

    sealed class AheadClock(TimeProvider right, TimeSpan ahead) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => right.GetUtcNow() + ahead;
    }

    [Theory]
    [InlineData("daily_claim_rewards")]
    [InlineData("daily_confirm_rewards")]
    public void TheFinalPrizeOutlastsSkippedDaysAndALostAnswer(string step)
    {
        Caller rival = Caller.SignUp(Server, "Bob");
        rival.RaceDaily(120_000);
        GoOnline();
        Race(100);
        Settle();
        // Read after the first run has been paid, so the 2000 below is the final prize alone.
        int cash = StoryEconomy.Cash;
        Server.Now += TimeSpan.FromDays(1);
        rival.Refresh();
        // The rival races on a later day as well, so the day Ann is owed for is no longer the
        // latest when she returns.
        rival.RaceDaily(120_000);
        Server.Now += TimeSpan.FromDays(2);

        Line.LoseAnswer(step);
        DailyPreviousResult first = null;
        // Three visits with two minutes between them give the lost step time to be repeated.
        // However often she claims, the prize may arrive once.
        for (int visit = 0; visit < 3; visit++)
        {
            Server.Now += TimeSpan.FromMinutes(2);
            DailyPreviousResult previous = Answer<DailyStatus>(Client.FetchDailyStatus).previous;
            // Keeps the day from the first visit, as later answers need not name it once it is
            // settled.
            first ??= previous;
            Answer<bool>(done => Client.ClaimFinalDailyRewards(previous, () => done(true)));
            Settle();
        }
        Assert.Equal(cash + 2000, StoryEconomy.Cash);
        var replay = Answer<DailyReplayManifest>(done => Client.FetchDailyReplay(first.event_id, "top10", done, Assert.Fail));
        Assert.True(replay.cars is [{ is_me: true }, { ghost_bytes.Length: > 0 }]);

        Server.Now += TimeSpan.FromDays(20);
        Server.Backend.Sweep();
        // The callbacks are swapped on purpose: success gives null and fails the test, while the
        // error text becomes the answer.
        string gone = Answer<string>(done => Client.FetchDailyReplay(first.event_id, "personal", _ => done(null), done));
        Assert.Contains("too long ago", gone);
    }

    [Fact]
    public void ARunWhoseGhostIsGoneIsGivenUpWithoutTouchingWhatItsPathNames()
    {
        GoOnline();
        string precious = Path.Combine(Scratch, "precious.bin");
        File.WriteAllBytes(precious, Ghost(100));
        Line.Answer("daily_start_run", 500, times: 2);
        Race(100);
        Settle();
        // The item now points at a file that is not the outbox's own. Giving up the run must
        // neither upload nor delete it, though it holds a proper ghost.
        Client.DailyOutbox.Items[0].local_ghost_path = precious;

        for (int pass = 0; pass < 6; pass++) Sync();
        Assert.Equal((0, 0, true), (Client.DailyOutbox.Items.Count, Line.Count("/object/"), File.Exists(precious)));
    }

    /// <summary>
    /// Also used by ChangedHandsTests. It returns with the run on its way, so callers that want the
    /// outcome must Settle or Sync first.
    /// </summary>
    internal static void Race(float seconds)
    {
        DailyRaceContext.Begin(Answer<DailyPrepared>(done => Client.PrepareDailyAttempt(done, Assert.Fail)));
        SelectionState.SelectedCar = ContentRegistry.GetCarById(Car);
        StoryRaceContext.Active = new RaceConfig { IsDailyRace = true };
        // The finish comes while the start is still on its way.
        Client.OnDailyRaceStarted();
        Client.OnDailyRaceFinished(Run(seconds));
        GameLoop.Advance(0.001f);
    }
}

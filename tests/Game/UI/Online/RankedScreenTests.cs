/*
 * Follows ranked racing from the menus through the qualifier, the staked match and the results,
 * and checks the server's matches along with the screens. RankedContext holds the game's view of
 * the rating and the active match, while the client caches the server's, so several tests compare
 * the two. Where the search matters, the answer to "ranked_create_match" is held back with a task
 * and released once the player has moved on. Rating changes that come from elsewhere are written
 * into the database and fetched by a requested sync.
 */
using Vantor.AI;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Race;

namespace Vantor.Tests.UI.Online;

public sealed class RankedScreenTests : OnlineScreenTest
{
    [Fact]
    public void AQualifierRatesThePlayerAndARivalIsRacedForAStake()
    {
        // Another account records the rivals before the game starts, so that there are runs to
        // race against.
        Caller.SignUp(Server, "Recorder").RecordRivals("Vuzezad", 6);
        Open("--screen Online --open-held");
        // The row of entries is dragged sideways first, and RANKED is tapped once it has come to
        // rest.
        Player.CheckScreen().Drag("RECORDS", new Vector2(500f, 0f)).Wait(1f).Tap("RANKED").WaitFor<RankedScreenView>()
            .WaitForText("UNRATED").CheckScreen();
        Snap("ranked-unrated");
        // There is no game manager before the first race, hence the question mark, which the later
        // waits do without.
        Player.Tap("startButton").WaitUntil(() => GameManager.Instance?.CurrentState == GameState.Racing, "the first race");
        // The run takes its time on the server's clock too.
        Server.Now += TimeSpan.FromMinutes(10);
        // The results screen comes before the server's rating does, so the tap waits until nothing
        // is pending.
        Player.Drive().WaitFor<PostRaceScreenView>()
            .WaitUntil(() => !RankedContext.ResultPending, "the rating").TapAnywhere().CheckScreen();
        Snap("ranked-qualified");
        Assert.True(RankedContext.IsQualified);
        // The rating shown and the one the client keeps must agree, or the next match would start
        // from a wrong number.
        Assert.Equal(RankedContext.ConfirmedElo, Client.CachedRankedStatus.elo);

        // Read before the match, as the stake is taken when the race starts and not when it is
        // lost. A rating of 500 with a stake of 20 reads 480 from the start on.
        int elo = RankedContext.ConfirmedElo;
        Player.Tap("START RANKED").WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the second race");
        Assert.True(RankedContext.Active is { is_qualifier: false });
        int left = elo - RankedContext.Active.elo_stake;
        Assert.Equal(left, RankedContext.ConfirmedElo);
        // Giving up costs the stake, and nobody starts a match over.
        Player.Drive(seconds: 1f).Press(Engine.Key.Escape).Settle().CheckScreen();
        Snap("ranked-paused");
        // Tap throws when it finds nothing to press, which proves that the pause menu offers no
        // restart.
        Assert.Throws<PlayException>(() => Player.Tap("RESTART"));
        Player.Tap("quitButton").WaitFor<RankedScreenView>().WaitForText("FIND RIVAL").CheckScreen();
        Snap("ranked");
        // Quitting takes nothing further: the rating is still the one from the start of the race.
        Assert.Equal(left, Client.CachedRankedStatus.elo);

        // Whoever goes on at once does not want another race, and pays for none.
        // What a friend asks meanwhile is answered first, and not over the road.
        int matches = Server.Count($"matches");
        // The invitation has to come up while the search is running, so the tap does not wait for
        // the screen to settle.
        Player.TapNow("FIND RIVAL");
        Player.Popups.ShowConfirmation("Race Invite", "BOB invited you to race.", "JOIN", null, "LATER");
        // Matches are counted against the number from before, because the earlier races left
        // theirs in the table.
        Player.WaitUntil(() => Server.Count($"matches") > matches, "a rival");
        // The server answers in real time: long enough for the rival's run to come, and for the stake to be taken.
        for (int i = 0; i < 200; i++, Thread.Sleep(2)) Player.Frame();
        Player.Settle().CheckScreen();
        Snap("ranked-invited");
        // The match has been created but not started, so no stake is taken as long as the question
        // is open.
        Assert.Equal((typeof(RankedScreenView), 0), (Player.CurrentScreen, Server.Count($"matches where state = 'started'")));
        // Answering the friend is what lets the waiting race begin.
        Player.Tap("LATER").WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the third race");
        Server.Now += TimeSpan.FromMinutes(10);
        Player.Drive().WaitFor<PostRaceScreenView>().WaitUntil(() => !RankedContext.ResultPending, "the rating").TapAnywhere();
        // PLAY AGAIN starts a search at once, and CONTINUE leaves it. The two seconds after that
        // give a late rival the chance to start a race, which must not happen.
        Assert.True(Player.TapNow("PLAY AGAIN").Sees("FINDING RACE..."));
        Player.TapNow("CONTINUE").WaitFor(MenuNavigator.DailyMissionsScreen).Wait(2f);
        Assert.Equal((MenuNavigator.DailyMissionsScreen, 0), (Player.CurrentScreen, Server.Count($"matches where state = 'started'")));
    }

    [Fact]
    public void ARivalsRunIsReallyDrivenAndDelivered()
    {
        // Any screen will do to start from. The grant has to come before the campaign, whose runs
        // are delivered under this account.
        Open("--screen Sample --open-held");
        Vantor.Server.HostCommands.Grant(Server.Backend, Client.Username, "recorder");
        CarDefinition own = SelectionState.SelectedCar;
        RankedBotIdentity rival = RankedBotIdentityLibrary.Load().Identities[^1];
        // A campaign without tasks is refused, and the next one can start nevertheless.
        Assert.False(RankedBotCampaignRunner.StartCampaign([], 8f));
        // One route exists and one does not. The campaign starts all the same, completes the first
        // and reports the second as its last error.
        Assert.True(RankedBotCampaignRunner.StartCampaign([new(rival.key, "Vuzezad"), new(rival.key, "Nowhere")], 20f));
        Player.WaitUntil(() => !RankedBotCampaignRunner.IsRunning, "the campaign", 700f);
        Assert.Equal((1, $"Invalid campaign content for {rival.key} / Nowhere."),
            (RankedBotCampaignRunner.Completed, RankedBotCampaignRunner.LastError));
        // The campaign has to give back the car the player had selected and the normal speed of
        // time.
        Assert.Equal((own, 1f), (SelectionState.SelectedCar, Time.Scale));
        // A run that was driven is not yet delivered, so the server is asked only when no capture
        // is pending.
        Player.WaitUntil(() => Client.PendingRankedBotCaptureCount == 0, "the upload");
        Assert.Equal(1, Server.Count($"rival_runs where bot = {rival.key} and route = 'Vuzezad'"));
    }

    [Fact]
    public void ARatingThatComesLaterIsShownAtOnce()
    {
        Open("--screen Ranked --open-held");
        Player.WaitForText("UNRATED");
        // The rating changes behind the game's back while the licence is open, and the sync below
        // must bring it onto the same screen.
        Server.Backend.Database.Write(sql => sql.Run($"update players set elo = 480, qualified = {true} where id = {Client.PlayerId}"));
        Server.Now += TimeSpan.FromMinutes(11);
        Client.RequestSync("test");
        Player.WaitForText("480 REP");
    }

    [Fact]
    public void TheSearchForARivalIsShownUntilItEnds()
    {
        Open("--screen Online --open-held");
        var rival = new TaskCompletionSource();
        // The server's answer stays away until the task is completed, which keeps the search going
        // for as long as the test needs.
        Line.HoldAnswer("ranked_create_match", rival.Task);
        // As from the results, which the player then leaves.
        RankedEntryFlow.Start();
        RankedEntryFlow.GiveUp();
        Player.Navigator.OpenRanked();
        Player.WaitFor<RankedScreenView>().WaitForText("UNRATED").Settle();
        // Whoever presses on meanwhile does not leave.
        for (int press = 0; press < 3; press++) Player.Press(Engine.Key.Enter).Wait(0.6f);
        // Checked twice: after the key presses, and again after a sync has renewed the rating, as
        // neither may wipe the search off the screen.
        Assert.True(Player.Sees("FINDING RACE..."));
        Server.Now += TimeSpan.FromMinutes(11);
        Client.RequestSync("test");
        Player.WaitUntil(() => !Client.IsSyncing, "the rating");
        Assert.True(Player.Sees("FINDING RACE..."));
        rival.SetResult();
        // No rivals were recorded in this test, and the released answer ends in a notice. It is
        // closed by key, because the last check is about where the key cursor goes.
        Player.WaitForText("Ranked Unavailable").Settle().Press(Engine.Key.Enter).WaitForText("QUALIFY").Settle().Wait(0.5f);
        Assert.Equal("startButton", KeyCursor.Target.Name);
    }

    [Fact]
    public void WhoeverLeavesDuringTheSearchAndComesBackPaysForNoRace()
    {
        Caller.SignUp(Server, "Recorder").RecordRivals("Vuzezad", 6);
        Open("--screen Ranked --open-held");
        var rival = new TaskCompletionSource();
        Line.HoldAnswer("ranked_create_match", rival.Task);
        // The player goes back while the answer is still held, so the search has nobody waiting
        // for it when the rival comes.
        Player.WaitForText("UNRATED").TapNow("startButton").WaitForText("FINDING RACE...").Back();
        Player.Navigator.OpenRanked();
        Player.WaitFor<RankedScreenView>().WaitForText("QUALIFY").Settle();
        rival.SetResult();
        // Shows that the released answer was acted upon. Checking earlier would prove nothing,
        // since no race could have started yet.
        Player.WaitUntil(() => Line.Count("object/authenticated") > 0, "the rival's run");
        // The server answers in real time: long enough for the stake to be taken.
        for (int i = 0; i < 200; i++, Thread.Sleep(2)) Player.Frame();
        Assert.Equal((typeof(RankedScreenView), 0), (Player.CurrentScreen, Server.Count($"matches where state = 'started'")));
    }

    [Fact]
    public void TheHubCountsAWinThatComesLater()
    {
        Open("--screen Online --open-held");
        Player.Drag("RECORDS", new Vector2(500f, 0f)).Wait(1f);
        // Changes the wins on the server only; the hub, already open, must show them with a
        // thousands separator.
        Server.Backend.Database.Write(sql => sql.Run($"update players set qualified = {true}, wins = 1234 where id = {Client.PlayerId}"));
        Server.Now += TimeSpan.FromMinutes(11);
        Client.RequestSync("test");
        Player.WaitForText("1,234");
    }

    [Fact]
    public void WithoutAServerTheLicenceWaits()
    {
        var player = ScriptedPlayer.Boot("--screen Ranked --save mid --open-held").CheckScreen();
        Assert.True(player.Sees("RANKED OFFLINE"));
        // Starting without a server gives a notice in place of a search that could not end.
        player.Tap("startButton").WaitForText("You're Offline").Settle().Tap("OK");
    }
}

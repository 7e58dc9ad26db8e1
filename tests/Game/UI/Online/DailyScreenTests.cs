/*
 * Plays the daily race against a test server whose clock the tests move by hand, with other
 * drivers signed up as callers. Most tests open a screen, change something on the server or in the
 * client, and wait for the text that should follow without any tap. Server.Now decides which day
 * it is and what the countdown shows, and Line can make a request fail. The first test takes the
 * whole way from the entry to the next day's result.
 */
using Vantor.Audio;
using Vantor.Online;
using Vantor.Story;
using Vantor.Tests.Online;
using Vantor.UI.Framework;
using Vantor.UI.FrontEnd;
using Vantor.UI.Online;
using Vantor.UI.Race;

namespace Vantor.Tests.UI.Online;

public sealed class DailyScreenTests : OnlineScreenTest
{
    [Fact]
    public void TheDaysRaceIsEnteredDrivenRankedAndPaidTheNextDay()
    {
        // The others need from 100 to 560 seconds, 20 apart, so that the driven run lands
        // somewhere between them: neither first nor last of 25.
        for (int i = 0; i < 24; i++) Caller.SignUp(Server, $"Daily{i}").RaceDaily(100_000 + i * 20_000);
        Open("--screen Play --open-held");
        Player.WaitForText("FULL COURSE").CheckScreen();
        Snap("daily-panel");
        Player.Tap("DAILY RACE").WaitFor<DailyRaceScreenView>().WaitForText("DAILY0").CheckScreen();
        Snap("daily");
        int silver = StoryEconomy.Cash;
        Player.Tap("ENTER").WaitFor<PreRaceScreenView>().CheckScreen().Tap("START").Drive().WaitFor<PostRaceScreenView>();
        Player.WaitUntil(() => DailyRaceContext.HasResult && !Client.IsSyncing, "the result").TapAnywhere().WaitForText("+2,250").CheckScreen();
        Snap("daily-result");
        DailyResult result = DailyRaceContext.Active.Result;
        Assert.True(result is { is_best: true, total: 25, rank: > 1 and < 25 });
        Assert.Equal(2250, EconomyFormulas.Spec.daily.DailyRaceFirstRun);
        // Checks a lower bound, so further earnings from the same race do not break the test.
        Assert.True(StoryEconomy.Cash >= silver + 2250);

        Player.Navigator.EndRun();
        Player.WaitFor<DailyRaceScreenView>().WaitForText("YOU").CheckScreen();
        Snap("daily-placed");
        Player.Back().WaitFor<PlayScreenView>();

        Server.Now += TimeSpan.FromDays(1);
        // On the first visit of a new day the screen opens on yesterday's result, with the rank
        // that was noted after the race.
        Player.Tap("DAILY RACE").WaitForText("THE TEN BEST").WaitForText($"#{result.rank} OF 25").CheckScreen();
        Snap("yesterday");
        Player.Tap("TODAY'S RACE").CheckScreen();
        Snap("daily-next");
        // Back from yesterday's page leads to today's page and not off the screen, as the second
        // tap on YESTERDAY needs it.
        Player.Tap("YESTERDAY").Back().Tap("YESTERDAY").Tap("TOP 10 REPLAY").WaitFor(MenuNavigator.Replay, seconds: 60f);
        Snap("daily-replay");
        Assert.Equal(RadioMode.Menu, RadioController.Instance.Mode);
    }

    [Fact]
    public void ARunThatArrivesLaterJoinsTheOpenBoard()
    {
        Open("--screen DailyRace --open-held");
        Player.WaitForText("NO TIMES YET");
        // Race takes seconds: 100 is shown as 1:40.000.
        DailyRaceTests.Race(100);
        Player.WaitForText("1:40.000");
    }

    [Fact]
    public void ThePlayersPlaceStaysInSightAndIsATapAway()
    {
        // These drivers need 60 to 83 seconds, so the player's 100 comes last, right below
        // Daily23, and out of sight from the top.
        for (int i = 0; i < 24; i++) Caller.SignUp(Server, $"Daily{i}").RaceDaily(60_000 + i * 1000);
        Open("--screen DailyRace --open-held");
        DailyRaceTests.Race(100);
        Player.WaitForText("1:40.000").Settle().CheckScreen();
        Snap("daily-pinned");
        Player.Tap("pinnedRow").WaitForText("DAILY23").Settle().CheckScreen();
        Snap("daily-own-place");
        // Once the real row is in view the pinned one must be gone, or YOU would be there twice.
        Assert.Single(Player.Texts, "YOU");

        // The row is just out of sight below the others when a better run puts it above them.
        Node page = Player.View<DailyRaceScreenView>().Node;
        Vector2 middle = Screen.Size / 2, lower = middle - new Vector2(0f, 0.1f * Screen.Height);
        // The finger stays down while the better run arrives, so the board changes in the middle
        // of a drag.
        Player.Wait(1f).Touch(PointerAction.Down, middle).Touch(PointerAction.Move, lower).Wait(0.5f);
        Assert.True(page.FindDescendant("pinnedRow").Active);
        DailyRaceTests.Race(50);
        Player.WaitForText("0:50.000").Touch(PointerAction.Up, lower).DragAt(middle, new Vector2(0f, Screen.Height)).Wait(1f);
        // At 50 seconds the player leads, which makes Daily8 the tenth. With 24 drivers no other
        // name starts like that, so Single finds exactly one.
        Text tenth = page.FindAllInChildren<Text>().Single(static text => text.Value.StartsWith("DAILY8"));
        Assert.True(tenth.Rect.ScreenRect.YMin > page.FindDescendant("pinnedRow").Rect().ScreenRect.YMax, "the player's row hides the last");
    }

    [Fact]
    public void AtMidnightTheNextDaysRaceTakesThePlace()
    {
        Open("--screen Play --open-held");
        Player.WaitForText("12H 0M");
        Server.Now += TimeSpan.FromHours(12);
        Player.WaitForText("24H 0M").Tap("DAILY RACE").WaitFor<DailyRaceScreenView>().WaitForText("ENTER");
        Server.Now += TimeSpan.FromHours(23);
        Player.WaitForText("1H 0M");
        // Nobody sees the day's last second end at once.
        Server.Now += TimeSpan.FromHours(1) - TimeSpan.FromSeconds(0.5);
        // Bob's run still counts for the day that is ending. The forced fetch puts it on the open
        // board, so the empty board after midnight proves that the new day was really loaded.
        Caller.SignUp(Server, "Bob").RaceDaily(100_000);
        Answer<DailyBoard>(done => Client.FetchDailyBoard(done, force: true));
        Player.WaitForText("0M 00S");
        Server.Now += TimeSpan.FromSeconds(0.5);
        Player.WaitForText("24H 0M").WaitForText("NO TIMES YET").Tap("ENTER").WaitFor<PreRaceScreenView>();
    }

    [Fact]
    public void AServerThatStumblesAtMidnightIsAskedAgain()
    {
        Open("--screen DailyRace --open-held");
        Player.WaitForText("12H 0M");
        // Set only after the day has been shown, so that the error meets the request made at
        // midnight. The screen says CLOSED until a later try succeeds, for which 90 seconds are
        // allowed.
        Line.Answer("daily_get_status", 500);
        Server.Now += TimeSpan.FromHours(12);
        Player.WaitForText("CLOSED").WaitUntil(() => Player.Sees("24H 0M"), "the next day's race", 90f);
    }

    [Fact]
    public void ADayThatCouldNotBeReadIsAskedForAgain()
    {
        // Here the very first request fails, so the screen has no day to show until it asks again
        // by itself.
        Line.Answer("daily_get_status", 500);
        Open("--screen DailyRace --open-held");
        Assert.False(Player.Wait(1f).Sees("12H 0M"));
        Player.WaitUntil(() => Player.Sees("12H 0M"), "the day's race", 90f);
    }

    [Fact]
    public void ARunThatArrivesLaterShowsOnTheCardOfThePlayScreen()
    {
        Open("--screen Play --open-held");
        // Before the run the card offers the prize; afterwards it shows the time, with two
        // decimals where the board has three.
        Player.WaitForText("+2,250");
        DailyRaceTests.Race(100);
        Player.WaitForText("1:40.00");
    }

    [Fact]
    public void WhoReadsYesterdaysResultIsNotTakenAwayFromIt()
    {
        Open("--screen DailyRace --open-held");
        DailyRaceTests.Race(100);
        Player.WaitForText("1:40.000").WaitUntil(() => !Client.IsSyncing, "the prize");
        Server.Now += TimeSpan.FromDays(1);
        Player.WaitForText("THE TEN BEST").Tap("TODAY'S RACE").Tap("YESTERDAY").WaitForText("THE TEN BEST");
        // A change of the service switches reaches the open screen too. It must not throw the
        // reader back to today's race.
        OnlineStatus.SetServiceSwitches(false, OnlineFeatures.Bit(OnlineFeature.Lobbies));
        Assert.True(Player.Wait(1f).Sees("THE TEN BEST"));
    }

    [Fact]
    public void WhoTurnsBackBeforeTheStartHasNoDailyRaceOn()
    {
        Open("--screen Play --open-held");
        Player.Tap("DAILY RACE").WaitFor<DailyRaceScreenView>().WaitUntil(() => !Client.IsSyncing, "the day's race").Wait(0.5f);
        Player.Tap("ENTER").WaitFor<PreRaceScreenView>().Back().WaitFor<DailyRaceScreenView>();
        // Entering sets up the race before the start, so going back has to clear both contexts;
        // otherwise the next race could count as a daily one.
        Assert.Equal((false, false), (DailyRaceContext.IsActive, StoryRaceContext.IsActive));
    }
}

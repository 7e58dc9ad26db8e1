/*
 * Plays through the main menu and the Play screen as a player would, with a ScriptedPlayer booted
 * from a command line that names the start screen and a save. The tests then change static game
 * state such as the spin wallet, receipts or online status, send taps, keys or drags, and read
 * texts, popups and positions frame by frame. They cover what the cards say, how the keyboard
 * frame moves, and the order in which the hub shows news, introductions and questions. That order
 * matters throughout, because one message has to wait for another.
 */
using Vantor.App;
using Vantor.Online;
using Vantor.Places;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.FrontEnd;
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI.FrontEnd;

public sealed class HubTests : SceneTest
{
    /// <summary>
    /// Seconds are dropped, not rounded: 3599 is 59 minutes and 59 seconds and shows 59m. From an
    /// hour on the minutes take two digits, so 7500 gives 2h 05m.
    /// </summary>
    [Theory]
    [InlineData(30, "<1m")]
    [InlineData(3599, "59m")]
    [InlineData(3600, "1h 00m")]
    [InlineData(7500, "2h 05m")]
    public void TheWheelCountsDownInMinutes(int seconds, string shown) =>
        Assert.Equal(shown, MainMenuScreenView.FormatSpinCountdown(TimeSpan.FromSeconds(seconds)));

    [Fact]
    public void TheWheelsTileAndTheRankFollowWhatThePlayerHas()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save late");
        // Adding the difference brings the balance to exactly 73, whatever the save holds.
        WheelSpinWallet.Add(73 - WheelSpinWallet.Spins);
        Assert.True(player.Sees("WHEEL SPIN") && player.Texts.Contains("73"));
        WheelSpinWallet.Add(WheelSpinType.TripleSuper, 1);
        // An unacknowledged special spin would lead the menu on to the wheel, as the next test
        // relies on, and the tile could not be read here.
        WheelSpinWallet.AcknowledgeSpecialGrant();
        Assert.True(player.Sees("SUPER SPIN") && !player.Texts.Contains("73"));

        Assert.False(player.Sees(" REP"));
        // One point below 10000 the menu shows +1, and at 10000 MAXED takes over.
        RankedContext.SetStatus(9999, qualified: true);
        Assert.Contains("+1", player.Wait(0.5f).CheckScreen().Texts);
        RankedContext.SetStatus(10000, qualified: true);
        Assert.True(player.Sees("MAXED") && player.Sees("DRAGON"));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void TheMainMenuLeadsOnOnceItsNewsHaveBeenRead(bool toTheWheel)
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save late");
        player.Popups.ShowMessage("NEWS", "Somebody was faster.");
        // Either change gives the menu a reason to move on, to the wheel or to the Play screen
        // with its online introduction.
        if (toTheWheel) WheelSpinWallet.Add(WheelSpinType.Super, 1);
        else EarlyCareerReceipts.Data.earlyCareerReceiptIds.Remove(EarlyCareerReceipts.OnlineIntroSeen);
        // The open message must hold that move back, so the menu is still there after 1.5 seconds
        // and leaves after OK.
        Assert.Equal(MenuNavigator.MainMenu, player.Wait(1.5f).CurrentScreen);
        player.Tap("OK").WaitFor(toTheWheel ? MenuNavigator.WheelSpin : MenuNavigator.Play);
    }

    [Fact]
    public void TheFirstEnterTakesTheCardThatLeadsOn()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        // No arrow is pressed first, so Enter has to find its card without a cursor on the screen.
        player.Wait(1f).Press(Key.Enter).WaitFor<PlayScreenView>();
    }

    [Fact]
    public void TheArrowsFrameKeepsToTheCardThatSlides()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid").Press(Key.Down).Wait(0.5f);
        UiRect frame = Scenes.Find<KeyCursorFrame>().Node.FindDescendant("frame").Rect();
        // Read afresh at every call, because the framed card changes with the key press and both
        // rectangles move.
        float Margin() => KeyCursor.Framed.ScreenRect.Min.X - frame.ScreenRect.Min.X;
        float atRest = Margin();
        player.Press(Key.Right);
        // Checked on 20 frames in a row, since a frame that trails the sliding card would be right
        // again once both are at rest.
        for (int i = 0; i < 20; i++, player.Frame()) Assert.Equal(atRest, Margin(), 1f);
    }

    [Fact]
    public void TheArrowsFrameGoesRoundWhatHangsFromTheWallet()
    {
        ScriptedPlayer.Boot("--screen Storage --save late").Press(Key.Up).Press(Key.Up).Press(Key.Up).Wait(0.5f);
        // The chip is looked up beneath the framed node, so this also relies on the three presses
        // having reached the wallet.
        Node chip = KeyCursor.Framed.Node.FindDescendant("workshopChip");
        UiRect frame = Scenes.Find<KeyCursorFrame>().Node.FindDescendant("frame").Rect();
        Assert.True(frame.ScreenRect.Min.Y < chip.Rect().ScreenRect.Min.Y);
    }

    [Fact]
    public void TheWordOnACardThatStepsAsideComesToRestWithoutAHop()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid").Wait(0.5f);
        UiRect word = player.View<MainMenuScreenView>().Node.FindDescendant("play").FindDescendant("label").Rect();
        float chosen = word.ScreenRect.Center.X;
        // The wait lets the quick part of the slide pass, so that the 40 frames recorded next show
        // how the word comes to rest.
        player.Press(Key.Right).Press(Key.Right).Wait(0.3f);
        List<float> places = [];
        for (int i = 0; i < 40; i++, player.Frame()) places.Add(word.ScreenRect.Center.X);
        Assert.True(chosen - places[^1] > 50f);
        // Zip pairs each place with the one after it. The biggest step between two frames must
        // stay under 3 pixels, which a hop at the end would exceed.
        Assert.True(places.Zip(places.Skip(1), (before, now) => Math.Abs(now - before)).Max() < 3f);
    }

    [Fact]
    public void TheArrowsFrameFadesInAndOut()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid").Wait(0.5f);
        var frame = Scenes.Find<KeyCursorFrame>().Node.FindDescendant("frame").Get<OpacityGroup>();
        // Starting from 0 makes the very first appearance count as a step too.
        List<float> alphas = [0f];
        foreach (Key key in (Key[])[Key.Down, Key.Enter])
        {
            player.Press(key);
            // An inactive frame is invisible whatever its group's alpha says, so it counts as 0.
            for (int i = 0; i < 20; i++, player.Frame()) alphas.Add(frame.Node.Active ? frame.Alpha : 0f);
        }
        Assert.True(alphas.Max() > 0.6f && alphas.Contains(0f));
        // The alpha rises above 0.6, so a frame that popped up or vanished at once would make a
        // step larger than 0.5.
        Assert.True(alphas.Zip(alphas.Skip(1), (before, now) => Math.Abs(now - before)).Max() < 0.5f);
    }

    [Fact]
    public void TheArrowsFrameStaysAroundTheCardThatGrowsAsItIsTaken()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid").Wait(0.5f);
        UiRect frame = Scenes.Find<KeyCursorFrame>().Node.FindDescendant("frame").Rect();
        player.Press(Key.Down).Wait(0.3f);
        UiRect card = KeyCursor.Framed;
        float before = card.ScreenRect.Height;
        // Runs from the key press until the frame disappears, and on every frame in between it
        // must be as tall as the card or at most 20 pixels taller.
        for (player.Press(Key.Enter); frame.Node.Active; player.Frame()) Assert.InRange(frame.ScreenRect.Height - card.ScreenRect.Height, 0f, 20f);
        // The card has to grow by more than that margin, or a frame of fixed size could pass as
        // well.
        Assert.True(card.ScreenRect.Height > before + 20f);
    }

    [Theory]
    [InlineData("prologue-done", "CONTINUE: FOUR HUNDRED")]
    [InlineData("late", "SEASON COMPLETE")]
    public void TheStoryCardSaysWhereTheSeasonStands(string save, string status) =>
        Assert.True(ScriptedPlayer.Boot($"--screen Play --save {save}").CheckScreen().Sees(status));

    [Fact]
    public void TheTickerTurnsByItselfFollowsAFlickAndOpensTheStoreOnlyOnATap()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        var ticker = player.View<MainMenuScreenView>().Node.FindInChildren<StoreOfferTicker>();
        List<StoreTeaserPage> pages = [];
        // Builds the expected pages from the same source, so the test does not depend on which
        // offers are current.
        StoreTeasers.Build(pages, maxDeals: 5);
        Assert.True(player.Sees(pages[0].Title) && pages.Count == ticker.PageCount);
        Text price = ticker.Node.FindDescendant("priceText").Get<Text>();
        string first = price.Value;
        player.WaitUntil(() => price.Value != first, "the next price");
        // The text is swapped while it is almost transparent, so nobody sees the price jump.
        Assert.InRange(OpacityGroup.AlphaOf(price.Node), 0f, 0.2f);
        player.Wait(0.5f);
        Assert.Equal((1, 1f), (ticker.Index, OpacityGroup.AlphaOf(price.Node)));

        var right = new Vector2(Screen.Size.X * 0.3f, 0f);
        // A drag to the right turns back, here from page 1 to page 0.
        player.Drag("storeTicker", right).Wait(1f);
        Assert.Equal(0, ticker.Index);
        // From page 0 it wraps round to the last one. The page must still be there after 6
        // seconds, and 3 seconds later the ticker has turned by itself and wrapped forwards to 0.
        player.Drag("storeTicker", right).Wait(6f);
        Assert.Equal(ticker.PageCount - 1, ticker.Index);
        player.Wait(3f);
        Assert.Equal(0, ticker.Index);

        // A hand that rests before it lets go does not flick.
        Vector2 from = player.Locate("storeTicker"), to = from + right / 3f;
        player.Touch(PointerAction.Down, from).Touch(PointerAction.Move, to).Wait(0.5f).Touch(PointerAction.Up, to).Wait(1f);
        Assert.Equal(0, ticker.Index);
        player.Tap("storeTicker").WaitFor(MenuNavigator.ClubStore).Back().WaitFor<MainMenuScreenView>();
    }

    /// <summary>
    /// A discount is trimmed and put in capitals. Other labels give an empty note, not null.
    /// </summary>
    [Theory]
    [InlineData(" save 20% ", "SAVE 20%")]
    [InlineData("Club exclusive", "")]
    public void OnlyADiscountBecomesATeasersNote(string label, string note) => Assert.Equal(note, StoreTeasers.DiscountLabel(label));

    [Fact]
    public void TheRivalsCarStandsOnTheStageOnlyWhileTheStoryIsChosen()
    {
        var player = ScriptedPlayer.Boot("--screen Play --save mid");
        var stage = MenuAreaManager.Instance.AreaFor(typeof(PlayScreenView)).Node.FindInChildren<MenuCarStage>();
        BotDriverDefinition rival = MapCareerEvents.FaceDriver(MapCareerEvents.FrontStory);
        Assert.Same(rival, stage.DisplayLivery);
        player.Tap("ONLINE");
        // Null stands for no rival on the stage.
        Assert.Null(stage.DisplayLivery);
        player.Back().WaitFor<MainMenuScreenView>();
        // Going back brings the rival out again, although ONLINE was the last card chosen.
        Assert.Same(rival, stage.DisplayLivery);
        player.Tap("PLAY").WaitFor<PlayScreenView>();
        player.Navigator.OpenCustomMode();
        player.Settle();
        Assert.Null(stage.DisplayLivery);
    }

    [Fact]
    public void TheOnlineCardNamesTheWorstTrouble()
    {
        var player = ScriptedPlayer.Boot("--screen Play --save mid");
        Assert.True(player.Sees("OFFLINE"));
        OnlineStatus.SetServiceSwitches(maintenance: true, 0);
        // The first tap chooses the card and the second opens it, which gives the explanation in
        // place of online play.
        player.Tap("MAINTENANCE").Wait(0.5f).Tap("ONLINE").WaitForText("Online Maintenance").Settle().Tap("OK");
        OnlineStatus.SetUpdateRequired(true);
        // Maintenance is still switched on, so this shows that a required update outranks it.
        Assert.True(player.Sees("UPDATE GAME") && !player.Sees("MAINTENANCE"));
    }

    [Fact]
    public void AfterThePaintTourTheHubAsksForANameAndOpensOnlinePlay()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save prologue-done");
        // Without this receipt the online introduction counts as not yet seen, and the name is
        // asked for on the way to it.
        EarlyCareerReceipts.Data.earlyCareerReceiptIds.Remove(EarlyCareerReceipts.OnlineIntroSeen);
        OnboardingStateMachine.Data.requiresExplicitDriverName = true;
        player.WaitFor<PlayScreenView>().WaitForText("0/16").Settle().CheckScreen();
        SelectionCard online = player.View<PlayScreenView>().Node.FindInChildren<HorizontalCarousel>().Cards[1];

        // Neither Back nor a tap elsewhere may close the question, for the loop below goes on
        // typing into it.
        player.Back().TapAnywhere();
        foreach (string refused in (string[])["ab", "9lives", "<b>Mika</b>", "ミカミカ", "Mi ka"])
        {
            // Emptied before each try, so that one refused name does not run into the next.
            player.Popups.Top.Content.InputField.Value = "";
            player.Popups.Top.Content.InputField.Focus();
            player.Type(refused);
            Assert.False(player.Popups.Top.Buttons[0].Button.IsUsable, refused);
        }
        player.Popups.Top.Content.InputField.Value = "";
        // The field cuts the name at 16 characters instead of refusing it, so Mika_of_the_mountain
        // becomes Mika_of_the_moun.
        player.Type("Mika_of_the_mountain").Tap("CONFIRM").WaitForText("Welcome to online racing, Mika_of_the_moun.").Settle();
        // The name alone opens nothing: the card unlocks after CONTINUE, and the introduction
        // stays pending until it is tapped away.
        Assert.True(online.IsLocked && EarlyCareerReceipts.OnlineIntroPending);

        player.Tap("CONTINUE").WaitUntil(() => !online.IsLocked, "the online card to open").Wait(1f);
        Assert.True(player.Sees("ONLINE IS OPEN") && EarlyCareerReceipts.OnlineIntroPending);

        // The tap that ends the introduction lands on the card, and must not open it.
        player.TapAt(online.VisualRect.ScreenRect.Center).Wait(1.5f).View<PlayScreenView>();
        Assert.False(EarlyCareerReceipts.OnlineIntroPending);
        player.Back().WaitFor<MainMenuScreenView>();
    }

    /// <summary>Whoever came by a friend's link has just sent them a request.</summary>
    [Fact]
    public void AnAnswerOfTheServerWaitsUntilTheOnlineCardHasBeenShown()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save prologue-done");
        EarlyCareerReceipts.Data.earlyCareerReceiptIds.Remove(EarlyCareerReceipts.OnlineIntroSeen);
        player.WaitForText("ONLINE IS OPEN").Wait(0.5f);
        // The introduction is still up at this point, so the message has to queue. The tap that
        // ends the introduction lets it through.
        FriendsCoordinator.Say("Request sent.");
        Assert.False(player.Wait(1f).Popups.IsOpen);
        player.TapAnywhere().WaitForText("Request sent.").CheckScreen();
    }

    [Fact]
    public void TheWayFromThePaintTourToTheHubIsCoveredAndTheNameIsAskedForAfterIt()
    {
        var player = ScriptedPlayer.Boot("--screen Garage --save prologue-done");
        EarlyCareerReceipts.Data.earlyCareerReceiptIds.Remove(EarlyCareerReceipts.OnlineIntroSeen);
        OnboardingStateMachine.Data.requiresExplicitDriverName = true;
        player.Press(Key.Escape).WaitUntil(() => player.Navigator.Host.HidesAll, "the wipe");
        // The garage is still the current screen when the cover hides everything, so the change of
        // screens happens out of sight.
        Assert.Equal(MenuNavigator.Garage, player.CurrentScreen);
        player.WaitUntil(() => player.CurrentScreen == MenuNavigator.Play, "the hub").WaitUntil(() => player.Popups.IsOpen, "the question");
        // By the time the question opens the cover must be gone, or it would be asked behind or
        // during the wipe.
        Assert.False(player.Navigator.Host.AnyCoverShown);
    }

    [Fact]
    public void ATakenNameIsAskedForAgainOnlyOnACalmScreen()
    {
        var player = ScriptedPlayer.Boot("--screen Play --save mid");
        LocalPlayerProfile.MarkSyncFailed(LocalPlayerProfile.DisplayName, "taken", conflict: true);
        // The Play screen does not interrupt the player. The question waits for the return to the
        // main menu.
        Assert.False(player.Wait(0.5f).Popups.IsOpen);
        player.Back().WaitForText($"{LocalPlayerProfile.DisplayName} is taken.").Settle().CheckScreen();
        player.Type("Other").Tap("CONFIRM").Tap("CONTINUE").Wait(0.5f);
        Assert.Equal(("Other", false), (LocalPlayerProfile.DisplayName, player.Popups.IsOpen));
    }

    [Fact]
    public void ATakenNameIsNotAskedForWhileARaceLoads()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid");
        Assert.True(MapCareerEvents.LaunchRace(MapCareerEvents.Find("s1.sprint.race2")!, out _));
        // The conflict arrives after the launch, while the race is loading, and must still be
        // unasked when the racing HUD appears.
        LocalPlayerProfile.MarkSyncFailed(LocalPlayerProfile.DisplayName, "taken", conflict: true);
        player.WaitFor(MenuNavigator.RacingHud, 60f);
        Assert.False(player.Popups.IsOpen);
    }
}

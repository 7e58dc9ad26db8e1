/*
 * Drives the menu navigator between two sample screens, Home and Pages, and checks history, wipes,
 * locks, refused or failing moves and the way into and out of a race. MenuTest boots the game on
 * Home before the constructor here subscribes to ScreenShown, so shown lists only the screens that
 * a test itself brings up. Tests add rows to the static CoveredMoves to choose how a move is
 * covered, and Dispose removes them along with the subscription. Moves take time, so results are
 * read after Settle, WaitFor or a measured Wait.
 */
using Vantor.App;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Samples;

namespace Vantor.Tests;

public sealed class NavigatorTests : MenuTest
{
    static readonly Type Home = typeof(SampleScreenView), Pages = typeof(SamplePagesScreenView);

    readonly List<Type> shown = [];

    public NavigatorTests() => MenuUIManager.ScreenShown += shown.Add;

    MenuNavigator Navigator => Player.Navigator;

    public override void Dispose()
    {
        // Each use of shown.Add makes a new delegate, but delegates with the same target and
        // method are equal, so this removes the one added in the constructor.
        MenuUIManager.ScreenShown -= shown.Add;
        // The table is static, so rows left in it would change how later tests move away from
        // Home.
        MenuNavigator.CoveredMoves.RemoveAll(row => row.A == Home);
        base.Dispose();
    }

    [Fact]
    public void Back_walks_through_a_screens_pages_before_it_leaves()
    {
        // The wait keeps the tap on NEXT from counting as the second half of a double tap on
        // PAGES.
        Player.CheckScreen().Tap("PAGES").Wait(Pointers.DoubleClickSeconds).Tap("NEXT").WaitForText("SECOND PAGE");
        Assert.Contains("disabled", Assert.Throws<PlayException>(() => Player.Tap("NEXT")).Message);

        Assert.True(Player.Tap("BACK").Wait(0.2f).CheckScreen().Sees("FIRST PAGE"));
        Player.Press(PadButton.East).WaitFor(Home).Tap("PAGES").Tap("BACK").WaitFor(Home);
        // Turning a page inside the screen is no move, so neither NEXT nor the first BACK appears
        // in the list.
        Assert.Equal([Pages, Home, Pages, Home], shown);
    }

    [Theory]
    [InlineData(MenuNavigator.CoverTier.None)]
    [InlineData(MenuNavigator.CoverTier.Quick)]
    [InlineData(MenuNavigator.CoverTier.Full)]
    public void A_double_tap_opens_once_and_back_during_the_move_is_kept(MenuNavigator.CoverTier tier)
    {
        MenuNavigator.CoveredMoves.Add((Home, Pages, tier));
        int depth = Navigator.HistoryDepth;
        Vector2 button = Player.Locate("PAGES");
        // The second tap comes while the first is still taking effect, and GoTo then asks for the
        // same screen once more. Together they must leave only one entry in the history.
        Player.TapAt(button).TapAt(button);
        GoTo(Pages);
        Assert.Equal(tier != MenuNavigator.CoverTier.None, Navigator.TransitionRunning);

        // Two Escapes during the move must make one way back: Home is shown once and the history
        // is as deep as before.
        Player.Press(Key.Escape).Press(Key.Escape).Settle().WaitFor(Home);
        Assert.Equal([Pages, Home], shown);
        Assert.Equal(depth, Navigator.HistoryDepth);
        // A move that was turned round halfway must not leave the screen partly faded.
        Assert.Equal(1f, Navigator.CurrentView.RootGroup.Alpha);
    }

    [Fact]
    public void A_wipe_lasts_hardly_longer_at_thirty_frames_a_second()
    {
        MenuNavigator.CoveredMoves.Add((Home, Pages, MenuNavigator.CoverTier.Full));
        // Times the same move at 60 and then at 29.9 frames a second, from the tap until Pages is
        // reached. The slower run may take at most 0.3 seconds longer.
        float[] seconds = [.. new[] { 1f / 60f, 1f / 29.9f }.Select(frame =>
        {
            Player.FrameSeconds = frame;
            float from = Time.UnscaledNow;
            Player.TapNow("PAGES").WaitFor(Pages);
            float taken = Time.UnscaledNow - from;
            Player.Back().WaitFor(Home);
            return taken;
        })];
        Assert.InRange(seconds[1] - seconds[0], -0.1f, 0.3f);
    }

    [Theory]
    [InlineData(0.45f, false, false)]
    [InlineData(0.15f, false, true)]
    [InlineData(0.45f, true, false)]
    [InlineData(0.15f, true, true)]
    [InlineData(0f, true, true)]
    public void A_press_on_what_the_wipe_has_laid_bare_counts_once_that_is_gone(float secondsBefore, bool byKeys, bool counts)
    {
        MenuNavigator.CoveredMoves.Add((Home, Pages, MenuNavigator.CoverTier.Full));
        Player.Tap("PAGES").Wait(1f);
        // The first visit only serves to find where NEXT lies, which cannot be looked up later
        // while the wipe still covers it.
        Vector2 next = Player.Locate("NEXT");
        Player.Back().Wait(1f);

        // A trial run measures how long the wipe lasts, so that the press below can be placed a
        // given time before its end.
        float from = Time.UnscaledNow;
        Player.TapNow("PAGES").WaitUntil(() => !Navigator.TransitionRunning, "the wipe to go");
        float lasts = Time.UnscaledNow - from;
        Player.Settle().Back().Wait(1f);

        // A press 0.45 seconds before the end is too early and is lost, while one at 0.15 is kept
        // and takes effect when the wipe has gone. With keys, Enter first opens Pages and then
        // presses there.
        if (byKeys) Player.Press(Key.Enter).Wait(lasts - secondsBefore).Press(Key.Enter);
        else Player.TapNow("PAGES").Wait(lasts - secondsBefore).TapAt(next);
        // Checks the timing of the test itself: the press must have come during the wipe, except
        // at 0, when the wipe is just over.
        Assert.Equal(secondsBefore > 0f, Navigator.TransitionRunning);
        Assert.Equal(counts, Player.Settle().Wait(0.5f).Sees("SECOND PAGE"));
    }

    [Fact]
    public void A_back_that_waited_for_the_wipe_does_not_leave_from_below_a_popup()
    {
        MenuNavigator.CoveredMoves.Add((Home, Pages, MenuNavigator.CoverTier.Full));
        // The popup opens as soon as Pages is shown, still under the wipe, and the Escape comes
        // during the wipe. When it is let through it must not take Pages away from beneath the
        // popup.
        Navigator.Request(
            Pages, SlideDirection.Right, NavHistory.Push, NavSource.User, afterShown: () => Player.Popups.ShowMessage("GOLD", "Wins pay it."));
        Player.Wait(0.3f).Press(Key.Escape).Settle().Wait(1f);
        Assert.Equal([Pages], shown);
        Player.Press(Key.Escape).WaitFor(Home);
    }

    [Fact]
    public void The_players_panel_leads_to_the_garage_under_a_wipe_from_everywhere() => Assert.All(
        MenuClasses.Screens.Where(screen => !screen.Name.StartsWith("Sample") && HasPanel(screen)),
        screen => Assert.True(MenuNavigator.TryWipeStyle(screen, MenuNavigator.Garage, returning: false, out _), screen.Name));

    /// <summary>
    /// A screen with no template, or whose root does not carry its view, fails the pattern match
    /// and counts as having no panel.
    /// </summary>
    static bool HasPanel(Type screen) => Assets.Load<Template>(ScreenPrefabs.PathFor(screen))?.Root.Get(screen) is ScreenController view
        && view.SharedChrome.HasFlag(SharedMenuChrome.PlayerPanel);

    [Theory]
    [InlineData(1f, true)]
    [InlineData(2.5f, false)]
    public void A_move_waits_behind_a_lock_but_not_for_ever(float seconds, bool made)
    {
        // The tap comes while the lock is held, so nothing may be shown. A move that has waited
        // one second is made after the unlock; after 2.5 seconds it has lapsed and the player
        // stays on Home.
        Navigator.PushNavigationLock();
        Player.TapNow("PAGES").Wait(seconds);
        Assert.Empty(shown);
        Navigator.PopNavigationLock();
        Assert.Equal(made ? Pages : Home, Player.Settle().CurrentScreen);
    }

    [Fact]
    public void Going_on_to_a_screen_that_lies_behind_cuts_the_history()
    {
        int depth = Navigator.HistoryDepth;
        Player.Tap("PAGES").Tap("NEXT");
        // Asks for a push, yet Home already lies in the history, so the depth must fall back to
        // its first value instead of growing.
        GoTo(Home);
        Assert.Equal(depth, Player.Settle().Navigator.HistoryDepth);
    }

    [Fact]
    public void A_move_of_the_game_voids_a_back_that_waits_for_the_plaque()
    {
        // TapNow leaves the way back pending. ResetTo then builds a new history with Home behind
        // Pages, and the old back must not be carried out on it.
        Player.Tap("PAGES").TapNow("BACK");
        Navigator.ResetTo(Home, Pages, SlideDirection.Right);
        Assert.Equal(Pages, Player.Settle().CurrentScreen);
        Player.Tap("BACK").WaitFor(Home);
    }

    /// <summary>
    /// Two ways to be broken: valid markup whose root is not the screen, and markup that cannot be
    /// parsed.
    /// </summary>
    [Theory]
    [InlineData("<Node fill=\"0\"/>")]
    [InlineData("<SamplePagesScreenView")]
    public void A_broken_screen_is_reported_and_the_player_stays(string template)
    {
        WriteContent(ScreenPrefabs.PathFor(Pages) + ".xml", template);
        Player.Tap("PAGES");
        Assert.Contains(TakeErrors(), error => error.Contains("cannot be shown"));
        // The tap proves that Home is not only visible but still takes input.
        Assert.True(Player.Tap("CONFIRM").Popups.IsOpen);
    }

    [Fact]
    public void Work_that_fails_under_a_wipe_does_not_leave_the_pointer_blocked()
    {
        Navigator.LeaveRunUnderWipe(() => throw new InvalidOperationException());
        // The wipe must lift although its work threw; if it kept blocking input, this tap could
        // not reach the button.
        Player.Settle().Tap("PAGES").WaitFor(Pages);
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void A_race_whose_preparation_fails_lifts_its_cover_and_returns()
    {
        bool cleaned = false;
        Player.Tap("PAGES");
        Assert.True(Navigator.StartRace(RunTicket.ToOrigin(RunKind.Debug, () => cleaned = true), Fail));
        // While the first race is being prepared a second one is refused, so only one ticket is
        // active at a time.
        Assert.False(Navigator.StartRace(RunTicket.ToOrigin(RunKind.Debug)));
        Player.WaitUntil(() => cleaned, "the clean-up").WaitFor(Pages);
        Assert.Single(TakeErrors());
        Assert.False(Navigator.ActiveTicket.Issued);

        static IEnumerator Fail()
        {
            // Lets one frame pass, so the exception comes while the preparation is running and not
            // at its start.
            yield return null;
            throw new InvalidOperationException();
        }
    }

    [Fact]
    public void A_race_loads_behind_the_versus_card_and_ends_where_it_began()
    {
        // Leaves Home first, so that the return to the origin can be told apart from a return to
        // the first screen.
        Player.Tap("PAGES");
        Navigator.StartRace(RunTicket.ToOrigin(RunKind.Custom));
        Player.Wait(1.6f).CheckScreen();
        Assert.True(Player.Sees("TIME ATTACK") && Navigator.IsRaceLoading());

        Player.Drive(seconds: 2f);
        Assert.True(GameManager.Instance.PlayerCar.ActualSpeed > 3f);
        Assert.Equal(MenuNavigator.RacingHud, Player.CurrentScreen);
        Navigator.EndRun();
        Player.WaitFor(Pages).Tap("BACK").WaitFor(Home);
    }

    [Fact]
    public void The_prologue_keeps_a_new_player_from_other_screens()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save new");
        Assert.Equal(Home, player.Tap("PAGES").CurrentScreen);
        // The play screen is locked even for the system, while the garage is closed only to the
        // user: the game itself may still lead there.
        Assert.StartsWith("feature locked", player.Navigator.AdmissionBlockReason(MenuNavigator.Play, NavSource.System));
        Assert.Equal("prologue step", player.Navigator.AdmissionBlockReason(MenuNavigator.Garage, NavSource.User));
        Assert.Null(player.Navigator.AdmissionBlockReason(MenuNavigator.Garage, NavSource.System));
    }

    [Fact]
    public void Services_wait_for_the_main_scene_and_the_title_for_the_cover()
    {
        var order = new List<string>();
        // Begin hands over before start-up is done, so both callbacks can be registered in time.
        // The service must run once Main is the active scene, and the title only after it.
        var player = ScriptedPlayer.Begin(new Arguments("--screen", "Sample"));
        StartupSceneGate.RunAfterBoot(() => order.Add("service in " + Scenes.ActiveName));
        player.WaitUntil(() => player.CurrentScreen != null, "a screen");
        BootHandoff.SplashReady(() => order.Add("title"));
        player.Settle();
        Assert.Equal(["service in Main", "title"], order);
    }

    /// <summary>
    /// Bypasses the buttons and asks for the screen directly, as a user's push.
    /// </summary>
    void GoTo(Type screen) => Navigator.Request(screen, SlideDirection.Right, NavHistory.Push, NavSource.User);
}

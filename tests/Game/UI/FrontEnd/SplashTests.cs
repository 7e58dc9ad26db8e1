/*
 * Follows the title screen from its film to the main menu and checks when it takes a tap or key
 * and when it lets one pass. Each test boots a save of its own and mostly waits for a condition,
 * such as a text or a screen, before the next input. The first test also relies on Restart keeping
 * the answers already given.
 */
using Vantor.App;
using Vantor.UI.Framework;
using Vantor.UI.FrontEnd;
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI.FrontEnd;

public sealed class SplashTests : SceneTest
{
    [Fact]
    public void TheTitleWaitsUnderTheCoverAndLeadsThroughWelcomeAndConsentToEveryHub()
    {
        var player = ScriptedPlayer.Boot("--save prologue-done");
        var film = player.View<SplashScreenView>().Node.FindInChildren<PackedAlphaVideo>();
        // At most frame 3 right after the boot: the film must not have played on while the cover
        // hid it.
        Assert.InRange(film.Frame, 0, 3);
        player.WaitUntil(() => film.Finished, "the title's film").CheckScreen();

        player.TapAnywhere().WaitForText("Early Access").Settle().Press(Key.Enter).WaitForText("Help improve").Settle();
        player.Device = InputDevice.Gamepad;
        player.Tap("NO THANKS").WaitFor<MainMenuScreenView>().CheckScreen();
        player.Device = InputDevice.Pointer;
        Assert.False(VantorAnalytics.CollectionAllowed || film.HasFrame);

        player.Tap("PLAY").WaitFor<PlayScreenView>().CheckScreen();
        player.Tap("PLAY").WaitFor(MenuNavigator.VuviriCityMap).Back().WaitFor<PlayScreenView>();
        // The first tap on GARAGE brings its card to the front and the second opens it; on return
        // the carousel still stands at index 1.
        player.Tap("BACK").WaitFor<MainMenuScreenView>().Tap("GARAGE").Wait(0.5f).Tap("GARAGE");
        player.WaitFor(MenuNavigator.Garage).Back().WaitFor<MainMenuScreenView>();
        Assert.Equal(1, player.View<MainMenuScreenView>().Node.FindInChildren<HorizontalCarousel>().SelectedIndex);

        // The next day neither question comes again, and any key will do.
        player.Restart().Press(Key.A).WaitFor<MainMenuScreenView>();
        Assert.False(player.Popups.IsOpen);
    }

    [Fact]
    public void ADoubleClickOnANoteOverTheTitleDoesNotBeginTheGame()
    {
        var player = ScriptedPlayer.Boot("--save prologue-done");
        player.Popups.ShowMessage("COULD NOT SAVE", "Could not save.");
        Vector2 ok = player.Settle().Wait(0.5f).Locate("OK");
        // The first tap closes the message. The second lands 0.2 seconds later on the bare title
        // and has to be ignored, yet the same spot works again after half a second.
        player.TapAt(ok).Wait(0.2f).TapAt(ok).Wait(0.5f);
        Assert.Equal((false, false), (player.Popups.IsOpen, player.Navigator.IsBusy));
        player.TapAt(ok).WaitForText("Early Access");
    }

    [Fact]
    public void AKeyPressedWhileTheWipeStillGoesLeavesTheTitleListening()
    {
        var player = ScriptedPlayer.Boot("--screen Play --save new");
        // With the welcome seen and consent answered, no question stands between a key press and
        // the start of the game.
        Preferences.SetInt(EarlyAccessWelcome.SeenKey, 1);
        VantorAnalytics.SetCollectionConsent(false);
        player.Navigator.LeaveRunUnderWipe(() => player.Navigator.ReturnToOrigin(null));
        player.WaitUntil(() => player.CurrentScreen == MenuNavigator.Splash, "the title under the wipe").Press(Key.A);
        // Proves that the key really came during the wipe; otherwise the test would say nothing
        // about that moment.
        Assert.True(player.Navigator.TransitionRunning);

        player.Settle().Press(Key.A).WaitUntil(() => player.CurrentScreen != MenuNavigator.Splash, "the game to begin");
    }
}

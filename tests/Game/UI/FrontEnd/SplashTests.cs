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
        Assert.InRange(film.Frame, 0, 3);
        player.WaitUntil(() => film.Finished, "the title's film").CheckScreen();

        player.TapAnywhere().WaitForText("Early Access").Settle().Press(Key.Enter).WaitForText("Help improve").Settle();
        player.Device = InputDevice.Gamepad;
        player.Tap("NO THANKS").WaitFor<MainMenuScreenView>().CheckScreen();
        player.Device = InputDevice.Pointer;
        Assert.False(VantorAnalytics.CollectionAllowed || film.HasFrame);

        player.Tap("PLAY").WaitFor<PlayScreenView>().CheckScreen();
        player.Tap("PLAY").WaitFor(MenuNavigator.VuviriCityMap).Back().WaitFor<PlayScreenView>();
        player.Tap("BACK").WaitFor<MainMenuScreenView>().Tap("GARAGE").Wait(0.5f).Tap("GARAGE");
        player.WaitFor(MenuNavigator.Garage).Back().WaitFor<MainMenuScreenView>();
        Assert.Equal(1, player.View<MainMenuScreenView>().Node.FindInChildren<HorizontalCarousel>().SelectedIndex);

        // The next day neither question comes again, and any key will do.
        player.Restart().Press(Key.A).WaitFor<MainMenuScreenView>();
        Assert.False(player.Popups.IsOpen);
    }
}

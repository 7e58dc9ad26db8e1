/*
 * Opens the city map in a scripted player and asks for a song card at once, then checks that the
 * card stays invisible until the navigator is no longer busy and shows fully a second later.
 */
using Vantor.Audio;
using Vantor.UI.Framework;

namespace Vantor.Tests;

public sealed class RadioCardPageTests : SceneTest
{
    [Fact]
    public void TheCardComesAfterThePageThatASongBeginsWith()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid --radio");
        RadioNowPlayingPresenter card = RadioNowPlayingPresenter.Current;
        MenuNavigator.Instance.OpenVuviriCityMap();
        card.Show(new RadioSongDefinition { title = "City After Six" }, "VANTOR RADIO");
        for (player.Frame(); MenuNavigator.Instance.IsBusy; player.Frame()) Assert.Equal(0f, card.Alpha);
        player.Wait(1f);
        Assert.Equal(1f, card.Alpha);
    }
}

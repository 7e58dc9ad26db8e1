/*
 * Boots the menus on a prepared save and checks that the welcome stands in the way only once and
 * that side work records the player's presence.
 */
using Vantor.App;
using Vantor.Story;

namespace Vantor.Tests.Story;

public sealed class CareerInTheMenusTests : SceneTest
{
    [Fact]
    public void TheWelcomeComesOnceHoweverItIsClosed()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save new");
        int continued = 0;
        EarlyAccessWelcome.ShowOnceThen(() => continued++);
        player.Wait(1).CheckScreen();
        Assert.Equal(0, continued);
        player.Back();
        EarlyAccessWelcome.ShowOnceThen(() => continued++);
        // Closing with Back makes it 1, and the second call goes on at once, without a welcome,
        // and makes it 2.
        Assert.Equal(2, continued);

        EarlyAccessWelcome.Show();
        player.Wait(1).Tap("OK");
    }

    [Fact]
    public void SideWorkNoticesThatThePlayerIsThere()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        player.Wait(1.5f);
        Assert.True(SideWork.Data.lastSeenUtc > 0);
    }
}

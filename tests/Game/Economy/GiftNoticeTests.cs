using Vantor.Economy;
using Vantor.Save;
using Vantor.UI.FrontEnd;
using Vantor.UI.Rewards;

namespace Vantor.Tests.Economy;

public class GiftNoticeTests : MenuTest
{
    [Fact]
    public void GiftsArePaidAtOnceButWaitForAHubToBeAnnounced()
    {
        int gold = ClubEconomy.Gold;
        ProfileBadges.SetServerCodes([1, 2]);
        ClubEconomy.GrantGift(new() { id = "unannounced" });

        Assert.False(Player.Settle().Popups.IsOpen);
        Assert.Equal(gold + 200, ClubEconomy.Gold);
        Assert.Equal([("founder_gift", false), ("day_one", false)], GiftNotice.Received.Select(gift => (gift.id, gift.shown)));
        Assert.Equal(("GOT THE PRE GIFT: 200 GOLD", null), (GiftNotice.FeedLine("founder_gift"), GiftNotice.FeedLine("unannounced")));
    }

    [Fact]
    public void OnAHubEachGiftIsUnveiledAndThenExplained()
    {
        Player.Navigator.OpenPlay();
        Player.WaitFor<PlayScreenView>().Settle();
        ProfileBadges.SetServerCodes([1, 2]);
        foreach ((string unveiled, string explained) in new[] { ("+200", "200 Gold is yours"), ("DAY ONE", "The Day One rims are yours") })
        {
            Player.WaitUntil(() => RewardOverlays.AnyVisible && Player.Sees(unveiled), unveiled).Wait(1f).CheckScreen();
            Player.TapAnywhere().WaitForText(explained).Settle().CheckScreen();
            Player.Tap("NICE!");
        }
        Assert.False(Player.Wait(1f).Popups.IsOpen || RewardOverlays.AnyVisible);
    }
}

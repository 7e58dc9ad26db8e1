using Vantor.Economy;
using Vantor.Save;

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
}

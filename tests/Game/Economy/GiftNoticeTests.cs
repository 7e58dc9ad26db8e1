/*
 * Checks that a gift is paid when it arrives while its notice waits for a hub screen. The first
 * test reads the balance and the list of received gifts with no notice open; the second goes from
 * the garage to the play screen and closes the notices one by one.
 */
using Vantor.UI.Framework;
using Vantor.UI.Rewards;

namespace Vantor.Tests.Economy;

public class GiftNoticeTests : MenuTest
{
    [Fact]
    public void GiftsArePaidAtOnceButWaitForAHubToBeAnnounced()
    {
        int gold = ClubEconomy.Gold;
        ProfileBadges.SetServerCodes([1, 2]);
        // A gift without an announcement gets no feed line and stays off the received list.
        ClubEconomy.GrantGift(new() { id = "unannounced" });

        Assert.False(Player.Settle().Popups.IsOpen);
        Assert.Equal(gold + 200, ClubEconomy.Gold);
        Assert.Equal([("founder_gift", false), ("day_one", false)], GiftNotice.Received.Select(gift => (gift.id, gift.shown)));
        Assert.Equal(("GOT THE PRE GIFT: 200 GOLD", null), (GiftNotice.FeedLine("founder_gift"), GiftNotice.FeedLine("unannounced")));
    }

    [Fact]
    public void OffAHubTheyWaitAndThereEachIsToldOnce()
    {
        Player.Navigator.OpenGarage();
        Player.WaitFor(MenuNavigator.Garage).Settle();
        ProfileBadges.SetServerCodes([1, 2]);
        Assert.False(Player.Wait(1f).Popups.IsOpen);

        Player.Navigator.OpenPlay();
        // The pause outlasts the double-click time, so the tap on the second notice can't join the
        // first.
        foreach (string told in new[] { "200 Gold is yours", "The Day One rims are yours" })
            Player.WaitForText(told).Settle().Wait(Pointers.DoubleClickSeconds).CheckScreen().Tap("NICE!");
        Assert.False(Player.Wait(4f).Popups.IsOpen || RewardOverlays.AnyVisible);
    }
}

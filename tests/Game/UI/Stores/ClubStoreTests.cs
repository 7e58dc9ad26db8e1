/*
 * Buys, claims and is refused in the club store, mostly by tapping, and checks the purse and the
 * inventory after it. The constructor turns the adverts on and opens the store, so each test
 * starts on its page with offers laid out. Tests that depend on the day move Clock past midnight,
 * which brings the next offers and a new bonus.
 */
using Vantor.UI.Stores;

namespace Vantor.Tests;

public sealed class ClubStoreTests : StoreTest
{
    public ClubStoreTests()
    {
        OfferAdverts();
        Player.Navigator.OpenClubStore();
        Player.WaitFor<ClubStoreScreenView>().Wait(0.3f);
    }

    ClubStoreScreenView Store => Player.View<ClubStoreScreenView>();

    [Fact]
    public void An_offer_is_refused_without_its_Gold_and_then_bought_once_and_kept()
    {
        ClubOffer offer = ClubStoreCatalog.FindOffer(Store.DealCards[0].ItemId);
        // One Gold too few is the nearest case that must still be refused, and the attempt may not
        // touch the purse.
        SetPurse(0, offer.GoldPrice - 1);
        Player.Wait(0.5f).CheckScreen().Tap("infoButton").WaitForText(offer.Description).Tap("Close");
        Player.Tap("garageRow/buyButton").WaitForText("Not Enough Gold").CheckScreen().Tap("Close");
        Player.Tap("Wallet/goldMoreSign").WaitForText("Level-ups and the prize wheel pay Gold").Tap("Close");
        Assert.Equal(offer.GoldPrice - 1, Purse.Gold);

        // Enough for three, so that a second purchase by the double tap would go through and show.
        // One purchase leaves twice the price.
        SetPurse(0, 3 * offer.GoldPrice);
        Player.Tap("garageRow/buyButton").CheckScreen().Tap("CANCEL");
        Assert.Equal(3 * offer.GoldPrice, Purse.Gold);
        Player.Tap("garageRow/buyButton");
        PayTwice().Restart("--screen Sample");
        Assert.Equal(2 * offer.GoldPrice, Purse.Gold);
        // Read after the restart: one of each rim means that the delivery was saved and not
        // repeated.
        Assert.All(offer.ContentIds, id => Assert.Equal(1, RimInventory.CountOf(ContentRegistry.GetWheelById(id))));
    }

    [Fact]
    public void Whoever_has_the_rims_already_is_told_before_the_Gold_goes()
    {
        ClubOffer offer = ClubStoreCatalog.FindOffer(Store.DealCards[0].ItemId);
        SetPurse(0, offer.GoldPrice);
        Player.Tap("garageRow/buyButton");
        Assert.False(Player.Sees("You own"));
        Player.Tap("CANCEL");
        // Delivers one of the rims without a purchase. The same question, which said nothing a
        // moment ago, must now mention it.
        ClubItemDelivery.Deliver(offer.ContentIds.Take(1));
        Player.Tap("garageRow/buyButton").WaitForText("You own 1").CheckScreen();
    }

    [Fact]
    public void The_bonus_pays_once_and_midnight_brings_it_back_with_the_next_offers()
    {
        SetPurse(0, 0);
        // The offers move on by one place a day, so the second of today has to be the first of
        // tomorrow.
        string secondOffer = Store.DealCards[1].ItemId;
        Player.Navigator.OpenClubStore(StoreSection.DailyBonus);
        Player.Wait(0.2f);
        TapTwice("dailyBonusButton").Wait(2f).TapAnywhere().Wait(2f);
        Assert.Equal(AdRewards.Rules.DailyBonusSilver, Purse.Silver);
        Assert.True(Player.Sees("BACK IN 12:00:00") && Player.Sees("1,000"));
        Player.CheckScreen();

        // The countdown stood at 12 hours, so this is half an hour past midnight.
        Clock.Wait(hours: 12.5);
        Player.Wait(1.1f);
        Assert.Equal((secondOffer, false), (Store.DealCards[0].ItemId, Player.Sees("CLAIMED")));
    }

    [Fact]
    public void A_price_out_of_reach_says_what_is_missing()
    {
        // Exactly 5,000 silver are missing, and that difference is what the message must name, not
        // the price.
        SetPurse(StoryMarket.UsedPrice(StoryMarket.DailyDealListing) - 5000, 0);
        Player.Tap("dailyCarButton").WaitForText("5,000").CheckScreen().Tap("Close");
        Assert.Equal(typeof(ClubStoreScreenView), Player.CurrentScreen);
    }

    [Fact]
    public void The_window_leads_to_the_market_and_is_sold_out_with_todays_find()
    {
        SetPurse(900_000, 0);
        // Days pass until the find is at least fifth in the market's list, so that the window has
        // to lead to a car further down. A find missing from the list gives -1 and also counts as
        // not there yet.
        while (StoryMarket.UsedListings.ToList().IndexOf(StoryMarket.DailyDealListing) < 4)
        {
            Clock.Wait(hours: 24);
            StoryMarket.EnsureUsedRotation();
        }
        Player.Wait(1f).Tap("dailyCarButton").WaitFor<CarShopScreenView>().WaitForText("/marketplace");
        Assert.True(Player.Sees("TODAY'S FIND"));
        // Bought directly, behind the open page, which must notice the sale when the player goes
        // back.
        StoryMarket.TryBuyUsed(StoryMarket.DailyDealListing);
        Player.Back().WaitForText("Today's find is sold").Wait(0.5f).CheckScreen().Back().WaitFor<ClubStoreScreenView>().CheckScreen();
        Assert.True(Player.Sees("SOLD OUT") && !Player.Sees("ENDS IN"));
    }
}

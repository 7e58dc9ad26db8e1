/*
 * Walks through the car shop as a player does: browsing, visiting, buying, scrolling and going
 * back, with the purse and the owned cars checked afterwards. The tests of CarShopTests start in
 * an open shop and steer two things, the purse through SetPurse and the day through Clock. Waiting
 * 13 hours carries the clock past midnight, when the used listings change. FirstCarTests begins
 * with a new save instead and reaches the shop through the prologue mission, where it offers three
 * starter cars.
 */
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Garage;
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class CarShopTests : StoreTest
{
    /// <summary>
    /// xUnit builds a new instance for each test case, so each one begins on the shop's first page.
    /// </summary>
    public CarShopTests()
    {
        Player.Navigator.OpenCarShop();
        Player.WaitFor<CarShopScreenView>();
    }

    /// <summary>
    /// Looked up at each use, because tests leave the shop and come back to it.
    /// </summary>
    CarShopScreenView Shop => Player.View<CarShopScreenView>();

    /// <summary>What is left in the purse would not pay for the car again, which the page must not say.</summary>
    void BuyWithADoubleTap()
    {
        // The place is found once and tapped twice, since the button need not be there any more
        // for the second tap. That tap must neither buy again nor hit something else.
        Vector2 pixel = Player.Locate("confirmBuyButton");
        Player.TapAt(pixel).TapAt(pixel);
        Assert.False(Player.Sees("NOT ENOUGH"));
        Player.Wait(0.12f);
        Assert.True(Player.Sees("BUY THIS CAR?"));    // or the page behind it would flash before the wipe
        Player.WaitFor<GarageScreenView>();
    }

    [Fact]
    public void Todays_find_is_bought_once_at_the_shown_price_with_Gold_for_the_gap_and_survives_a_restart()
    {
        UsedCarListing find = StoryMarket.DailyDealListing;
        int cars = CarInventory.OwnedCars.Count, gap = EconomyFormulas.GoldFor(1000);
        // The silver is 1,000 short and the Gold one short of covering that, so the car can't be
        // paid for yet.
        SetPurse(StoryMarket.UsedPrice(find) - 1000, gap - 1);
        Player.Wait(0.5f).CheckScreen().Tap("VIEW").Wait(0.5f).CheckScreen();
        Assert.True(Player.Sees("/marketplace/") && Player.Sees("NO FUNDS"));

        // The purse now holds gap + 5 Gold. The gap goes into the missing 1,000 silver, which
        // leaves 0 silver and 5 Gold.
        ClubEconomy.AddGold(6, CurrencyFlow.Unknown);
        Player.Tap("ADD TO WISHLIST").Tap("BUY NOW").Wait(0.3f).CheckScreen();
        // Backing out of the question and asking again must cost nothing, or the purse below would
        // not add up.
        Player.Back().Tap("BUY NOW");
        BuyWithADoubleTap();
        Assert.Equal((0, 5), Purse);

        // The cars are counted after the restart, so they come from the save. One car more also
        // rules out that the double tap bought two.
        Player.Restart("--screen Sample");
        Assert.Equal((cars + 1, find.carId), (CarInventory.OwnedCars.Count, CarInventory.OwnedCars[^1].carId));
        Assert.True(StoryMarket.IsWishlisted(find.carId));
    }

    [Fact]
    public void A_new_car_is_visited_and_bought_for_Gold()
    {
        SetPurse(0, 0);
        Player.Tap("navDealerButton").Wait(0.5f);
        Player.Tap("AKIRA PEBBLE").Tap("VISIT").WaitFor<CarVisitScreenView>().CheckScreen();
        Assert.True(Player.Sees("NOT ENOUGH GOLD") && Player.Sees("PRISTINE") && Player.Sees("Drag to look"));
        int refusals = 0;
        // Played is static and would keep the handler beyond this test. It is attached for this
        // one tap alone, so that no other sound is counted.
        UIAudio.Played += Count;
        Player.TapAt(Player.View<CarVisitScreenView>().Node.FindDescendant("buyButton").Rect().ScreenRect.Center);
        UIAudio.Played -= Count;
        Assert.Equal(1, refusals);
        // This drag teaches the gesture. The hint must then stay away on the next visit, which is
        // a new opening of the screen.
        Player.Drag("gestureSurface", new Vector2(300f, 0f)).Wait(0.5f).Back().WaitFor<CarShopScreenView>();
        Assert.Equal(ShopTab.Detail, Shop.Tab);

        // One Gold above the price has to be left over, which shows that exactly the dealer's
        // price was taken.
        SetPurse(0, StoryMarket.DealerGoldPrice(ContentRegistry.GetCarById("Akira")) + 1);
        Player.Wait(0.5f).Tap("VISIT").WaitFor<CarVisitScreenView>();
        Assert.False(Player.Sees("Drag to look"));
        Player.Tap("buyButton");
        BuyWithADoubleTap();
        Assert.Equal(((0, 1), "Akira"), (Purse, CarInventory.OwnedCars[^1].carId));

        void Count(UICue cue) => refusals += cue == UICue.Denied ? 1 : 0;
    }

    [Theory]
    [InlineData("navHomeButton", null)]
    [InlineData("navMarketButton", null)]
    [InlineData("navHomeButton", "VIEW")]
    public void Photos_are_sharp_again_once_the_window_has_grown(string page, string link)
    {
        // The window is shrunk before the page opens, so that its photos are first made for few
        // pixels. It then grows fourfold in each direction, and a photo on display has to become
        // at least twice as wide.
        Screen.Size = new Int2(270, 540);
        Player.Tap(page).Wait(1f);
        if (link != null) Player.Tap(link).Wait(1f);
        // Only a photo that is visible and held has a texture whose width can be compared.
        ShopPhoto photo = Shop.Node.FindAllInChildren<ShopPhoto>().First(photo => photo.Node.IsActiveInTree && photo.IsHeld);
        int before = photo.Texture.Width;
        Screen.Size = new Int2(1080, 2160);
        Player.Wait(1.5f).CheckScreen();
        Assert.True(photo.Texture.Width >= 2 * before, $"{before} pixels became {photo.Texture.Width}");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_listing_that_midnight_takes_away_costs_nothing_and_says_so(bool visiting)
    {
        SetPurse(900_000, 0);
        // The tab given here is the one to return to, and the last assertion expects it once the
        // message is closed.
        Shop.OpenDetail(Shop.BuildMarketplaceItems().First(item => item.baseRequest.IsValid), ShopTab.Marketplace);
        if (visiting) Player.Tap("VISIT").WaitFor<CarVisitScreenView>();
        Player.Tap("buyButton");
        // Midnight passes while the question is open. The confirmation therefore concerns a
        // listing that no longer exists and must leave all 900,000 silver in the purse.
        Clock.Wait(hours: 13);
        Player.Tap("confirmBuyButton").WaitForText("LISTING GONE").Tap("OK").WaitFor<CarShopScreenView>();
        Assert.Equal(((900_000, 0), ShopTab.Marketplace), (Purse, Shop.Tab));
    }

    [Fact]
    public void Back_retraces_the_pages_and_only_cards_near_the_viewport_hold_photos()
    {
        Player.Tap("VIEW").Back();
        Assert.Equal(ShopTab.Home, Shop.Tab);
        Player.Tap("navDealerButton").Wait(0.5f).CheckScreen();
        // Kept as a list, so that the same photos are compared before and after scrolling, and
        // once the shop is closed.
        var pictured = Shop.Panels.Where(card => card.Photo.Request.IsValid).Select(card => card.Photo).ToList();
        Assert.Equal((true, false), (pictured[0].IsHeld, pictured[^1].IsHeld));
        Player.Scroll("list", -200f).Wait(0.2f);
        // At the other end of the list the roles are swapped: the first card has let go of its
        // photo and the last one holds it.
        Assert.Equal((false, true), (pictured[0].IsHeld, pictured[^1].IsHeld));

        Player.Tap("BACK").Tap("BACK").Settle();
        Assert.NotEqual(typeof(CarShopScreenView), Player.CurrentScreen);
        // Leaving the shop must release them all, or their textures would stay in use behind other
        // screens.
        Assert.DoesNotContain(pictured, photo => photo.IsHeld);
    }

    [Fact]
    public void A_cars_large_photo_fades_in_and_does_not_flicker_as_the_small_ones_arrive()
    {
        Player.Tap("navDealerButton").Settle().TapNow("AKIRA PEBBLE");
        var photo = Shop.Node.FindDescendant("heroPhoto").Get<ShopPhoto>();
        RawImage picture = photo.Node.FindInChildren<CarPhotoFrame>().Photo;
        Player.WaitUntil(() => photo.Texture != null, "the photo");
        float before = 0f;
        for (int frame = 0; frame < 30; frame++, Player.Frame())
        {
            // The alpha may never fall, which would be a flicker, nor rise by more than half in
            // one frame. Going from 0 to 0.5 to 1 passes, while a jump from 0 to 1 does not count
            // as a fade.
            Assert.InRange(picture.Alpha - before, 0f, 0.5f);
            before = picture.Alpha;
        }
        Assert.Equal(1f, before);
    }

    [Fact]
    public void The_player_comes_back_to_the_place_that_he_left()
    {
        Player.Tap("navDealerButton").Wait(0.5f).Scroll("list", -12f).Wait(0.3f);
        // The upper edge of the first card moves with the list and so tells how far it is
        // scrolled, even when that card is out of sight.
        float Top() => Shop.Panels[0].Rect.ScreenRect.YMax;
        float before = Top();
        Player.Tap(Shop.Panels[8].Node).Wait(0.5f).Back().Wait(0.5f);
        // Up to two pixels of difference are allowed.
        Assert.Equal(before, Top(), 2f);

        // The long way round: from the car to its visit, by the wallet into the club store, and
        // back through each of them. The list must still stand where it was.
        Player.Tap(Shop.Panels[8].Node).Tap("VISIT").WaitFor<CarVisitScreenView>().Wait(0.5f).Tap("Wallet/goldMoreSign");
        Player.WaitFor<ClubStoreScreenView>().Wait(0.5f).Tap("Close").Back().WaitFor<CarVisitScreenView>();
        Player.Wait(0.5f).Back().WaitFor<CarShopScreenView>().Wait(0.5f).Back().Wait(0.5f);
        Assert.Equal(before, Top(), 2f);
    }

    [Fact]
    public void Midnight_deals_new_cars_to_an_open_shop_and_back_does_not_run_in_a_circle_after_a_purchase()
    {
        Player.Tap("navMarketButton").Wait(0.5f);
        // The shop stays open over midnight. Both the listings and the cards on screen have to
        // follow, in the same order.
        Clock.Wait(hours: 13);
        Player.Wait(0.5f);
        Assert.Equal(StoryMarket.UsedListings.Select(listing => listing.carId), Shop.BuildMarketplaceItems().Select(item => item.car.Id));
        Assert.Equal(Shop.BuildMarketplaceItems().Select(item => item.car.DisplayName.ToUpperInvariant()), Shop.Panels.Select(card => card.NameLabel.Value));

        Player.Navigator.OpenGarage();
        Player.WaitFor<GarageScreenView>().Settle().Navigator.OpenClubStore();
        // Stands for the end of a purchase, which shows the car in the garage. Back from there
        // must not lead into the store again, or store and garage would send the player to and
        // fro.
        Player.WaitFor<ClubStoreScreenView>().Settle().Navigator.RevealCarInGarage(CarInventory.ActiveCar.instanceId);
        Player.WaitFor<GarageScreenView>().Wait(4f).Back().Settle();
        Assert.NotEqual(typeof(ClubStoreScreenView), Player.CurrentScreen);
    }

    [Fact]
    public void New_listings_keep_todays_find_until_the_offer_is_used_up()
    {
        OfferAdverts();
        string find = StoryMarket.DailyDealListing.carId;
        Player.Tap("navMarketButton");
        // Takes every refresh that the adverts allow. The button must then be gone, while today's
        // find still heads the list.
        for (int i = 0; i < AdRewards.Cap(AdPlacement.MarketRefresh); i++) Player.Tap("NEW CARS").Wait(0.5f);
        Assert.False(Player.Sees("NEW CARS"));
        Assert.True(Player.Sees("TODAY'S FIND"));
        Assert.Equal(find, StoryMarket.UsedListings[0].carId);
    }
}

/// <summary>
/// The argument makes StoreTest begin with a new player's save.
/// </summary>
public sealed class FirstCarTests() : StoreTest("new")
{
    [Fact]
    public void A_new_player_looks_the_three_cars_over_and_buys_one()
    {
        var mission = PrologueProgress.PendingMission;
        // Progress is saved before the mission starts, so that it takes up at this stage.
        StoryMissions.SaveStageProgress(mission, mission.IndexOfStage("starter-1"));
        StoryMissionFlow.Start(mission);
        Player.Settle();
        Conversation.HearOut();
        var shop = Player.WaitFor<CarShopScreenView>().Wait(0.5f).Back().CheckScreen().View<CarShopScreenView>();
        Assert.Equal(3, shop.BuildStarterItems().DistinctBy(item => item.stage.Background).Count());
        // A new player needs a car first, so the shop offers neither a way out nor the dealer.
        Assert.False(Player.Sees("BACK") || Player.Sees("DEALER"));

        Player.Tap(shop.Panels[1].Node).Wait(0.5f).CheckScreen();
        var paintless = ContentRegistry.DefaultWheel.PreviewImage;
        // The default wheel's own picture must not turn up on the page of a starter car.
        Assert.DoesNotContain(shop.Node.FindAllInChildren<Image>(Search.ActiveOnly), image => image.Sprite == paintless);
        Player.Back().Tap(shop.Panels[2].Node).Tap("VISIT").WaitFor<CarVisitScreenView>().Tap("BACK").WaitFor<CarShopScreenView>();
        Assert.Equal(ShopTab.Detail, shop.Tab);
        Player.Wait(0.5f).Back().Tap(shop.Panels[0].Node).Tap("VISIT").WaitFor<CarVisitScreenView>().CheckScreen();
        Player.Tap("buyButton");
        for (int i = 0; i < 5; i++) Player.Press(Key.Enter);    // an impatient thumb buys nothing
        Assert.Equal(0, CarInventory.Count);
        // Enter alone did nothing, so the choice has to be moved to the purchase before it is
        // confirmed.
        Player.Press(Key.Down).Press(Key.Enter).WaitFor<GarageScreenView>();
        // The purchase also ends the starter listing, and the shop is an ordinary one from then
        // on.
        Assert.Equal((1800, "Citizen", false), (Purse.Silver, CarInventory.ActiveCar.carId, CarShopScreenView.StarterListing));
    }
}

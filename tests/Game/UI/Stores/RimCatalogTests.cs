/*
 * Turns the pages of the rim catalogue and buys from it, checking order, prices, ownership and the
 * countdown to new stock. The constructor fills the purse with 50,000 Silver and 1,000 Gold and
 * opens the catalogue, and the tests compute their expected purse from these amounts. Open brings
 * up a rim's popup, and PayTwice then completes the purchase.
 */
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class RimCatalogTests : StoreTest
{
    public RimCatalogTests()
    {
        SetPurse(50_000, 1000);
        Player.Navigator.OpenRimCatalog();
        Player.WaitFor<RimCatalogScreenView>();
    }

    RimCatalogScreenView Catalog => Player.View<RimCatalogScreenView>();

    [Fact]
    public void Every_rim_for_sale_stands_on_a_clean_page_with_the_stocked_ones_first()
    {
        var listed = new List<string>();
        foreach (CatalogTab tab in Catalog.Node.FindAllInChildren<CatalogTab>())
        {
            Player.Tap(tab.Node).CheckScreen();
            // True sorts above false and the sort is stable, so the page equals its sorted self
            // only if the stocked rims already lead. The order within either group is left free.
            Assert.Equal(Catalog.Page.OrderByDescending(rim => RimShopService.IsInStock(rim.Id)), Catalog.Page);
            listed.AddRange(Catalog.Page.Select(rim => rim.Id));
        }
        // Both lists are sorted but keep duplicates, so a rim that is missing or listed under two
        // tabs fails the test.
        Assert.Equal(RimShopService.Catalog.Where(rim => !rim.Exclusive).Select(rim => rim.Id).Order(), listed.Order());
        // The clock stands at noon and new stock comes at four in the morning, 16 hours later.
        Assert.True(Player.Sees("new stock in 16h 00m"));
    }

    [Fact]
    public void The_photo_that_ends_a_short_page_fills_a_window_that_grows()
    {
        UiRect photo = Player.Tap("STEELIES").View<RimCatalogScreenView>().Node.FindDescendant("closingPhoto").Rect();
        float before = photo.Height;
        Screen.Size += new Int2(0, 200);
        Player.Wait(0.2f);
        Assert.True(photo.Height > before + 300f);
    }

    [Theory]
    [InlineData("IN STOCK")]
    [InlineData("ORDER")]
    [InlineData("CLUB")]
    public void A_rim_is_bought_once_on_the_terms_of_its_card_and_kept(string how)
    {
        WheelDefinition rim = RimShopService.Catalog.First(rim => !rim.Exclusive && HowOf(rim) == how);
        int owned = RimInventory.CountOf(rim);
        Open(rim);
        PayTwice();
        // A price of 0 Gold marks the purchase in Silver, so only one of the two currencies may go
        // down.
        int gold = how switch { "ORDER" => RimPricing.Gold(rim), "CLUB" => ClubContentAccess.GoldPrice(rim.Id), _ => 0 };
        Player.Restart("--screen Sample");
        Assert.Equal((50_000 - (gold == 0 ? RimPricing.Silver(rim) : 0), 1000 - gold), Purse);
        Assert.Equal(owned + 1, RimInventory.CountOf(ContentRegistry.GetWheelById(rim.Id)));
    }

    [Fact]
    public void A_rim_that_leaves_the_shelf_during_the_question_is_not_sold_for_Silver()
    {
        WheelDefinition rim = RimShopService.CurrentStockDefinitions[0];
        Open(rim);
        // Lets days pass with the question open until the rim has left the stock, for 30 days at
        // most. A rim still in stock then would be sold and fail the test.
        for (int day = 0; day < 30 && RimShopService.IsInStock(rim.Id); day++) Clock.Wait(hours: 24);
        PayTwice();
        Assert.Equal((50_000, 1000), Purse);
    }

    [Fact]
    public void A_page_tells_of_its_first_rim_too_that_the_player_owns_it()
    {
        WheelDefinition rim = Catalog.Page[0];
        for (int owned = 0; owned < 2; owned++) RimInventory.Grant(rim, ItemAcquisitionSource.Reward);
        // Goes to another tab and back, so that the page is filled again after the two rims were
        // granted.
        Player.Tap("TUNER").Tap($"Tab_{rim.Category}").CheckScreen();
        Assert.True(Player.Sees($"OWNED ×{RimInventory.CountOf(rim)}"));
    }

    [Fact]
    public void An_open_catalogue_is_restocked_at_four()
    {
        // Noon plus 17 hours is five in the morning, an hour past the restock, so 23 hours remain.
        Clock.Wait(hours: 17);
        Player.Frame();
        Assert.True(Player.Sees("new stock in 23h 00m"));
        Clock.Wait(hours: 0.5);
        Player.Frame();
        Assert.True(Player.Sees("new stock in 22h 30m"));
    }

    /// <summary>
    /// Club membership is asked first, so a club rim counts as CLUB even when it is in stock.
    /// </summary>
    static string HowOf(WheelDefinition rim) =>
        ClubContentAccess.IsClubItem(rim.Id) ? "CLUB" : RimShopService.IsInStock(rim.Id) ? "IN STOCK" : "ORDER";

    void Open(WheelDefinition rim)
    {
        Player.Tap($"Tab_{rim.Category}");
        int index = Catalog.Page.ToList().IndexOf(rim);
        // The feature and the first entry can be reached at once; cards further down are scrolled
        // towards first.
        if (index > 1) Player.Scroll("scroll", -3f);
        Node card = index == 0
            ? Catalog.Node.FindInChildren<RimCatalogFeature>().Node
            : Catalog.Node.FindAllInChildren<RimCatalogEntry>(Search.ActiveOnly).Find(entry => entry.Index == index).Node;
        Player.Tap(card).CheckScreen();
    }
}

using Vantor.Data;
using Vantor.Economy;
using Vantor.Places;
using Vantor.Retail;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Stores;

namespace Vantor.Tests;

public sealed class RetailStoreTests : StoreTest
{
    public RetailStoreTests() => ComingSoonNotice.Held = false;

    static RetailStoreArea Hall => MenuAreaManager.Instance.Get<RetailStoreArea>();

    static Camera Eye => Hall.AreaCamera;

    [Fact]
    public void A_rim_is_picked_off_the_shelf_tried_on_bought_once_and_fitted_in_the_garage()
    {
        SetPurse(50_000, 0);
        Player.Navigator.OpenGarage();
        Player.WaitFor<GarageScreenView>().Tap("CUSTOMISE").Wait(0.5f).Tap("WHEELS").Wait(0.5f).Tap("SHOP");
        Player.WaitFor<RetailStoreScreenView>().CheckScreen();
        RetailStoreItem rim = RetailStoreCatalog.DailyWheelStock[1];
        TapProduct(rim);
        Assert.Equal((true, true), (Hall.IsItemFocused(1), Player.Sees("IN STOCK")));

        Player.CheckScreen().Tap("TRY ON").Wait(0.5f).CheckScreen();
        Assert.True(Hall.IsPartPreviewActive);
        Player.Tap("buyButton");
        PayTwice().CheckScreen();
        Assert.Equal((50_000 - rim.Price, 1), (Purse.Silver, RimInventory.CountOf(ContentRegistry.GetWheelById(rim.Id))));
        Assert.True(Player.Sees("YOU OWN 1"));

        Player.Back().Wait(0.5f).Back().Wait(0.5f);
        Assert.Equal((false, false), (Hall.IsPartPreviewActive, Hall.HasFocusedItem));
        Player.Back().WaitFor<GarageScreenView>();
    }

    // A product in the hall, through the pointer.
    void TapProduct(RetailStoreItem item)
    {
        Node product = Hall.Node.Tree().First(node => node.IsActiveInTree && node.Name.EndsWith(" - " + item.Id));
        Player.TapAt(Eye.WorldToScreen(ProductModels.BoundsOf(product).Center).XY).Settle().Wait(0.6f);
    }
}

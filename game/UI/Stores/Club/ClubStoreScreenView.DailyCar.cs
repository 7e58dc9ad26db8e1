/*
 * Presents the day's used car: its name, price and buttons on the page, and the car itself in the
 * hall behind. FollowStoreArea has to run before StageDailyCar and FitCarWindow, since it finds
 * the area whose car and camera they set. RefreshDailyCar only rewrites the texts and buttons, so
 * it can run whenever the wallet changes.
 */
using Vantor.Places;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

// Today's find stands in the club's hall behind the page, and is seen through a hole in it.
public sealed partial class ClubStoreScreenView
{
    [Authored] ArcadeText dailyCarName;
    [Authored] Text dailyCarRegularPrice, dailyCarClock;
    [Authored] Node dailyCarClockPlate;
    [Authored] PayButton dailyCarPay;
    [Authored] Button dailyCarButton, dailyCarPreviewButton;
    [Authored] UiRect dailyCarSlot, carWindow, carWindowHole;
    [Authored] float carWindowRim = 6f;

    ClubStoreArea? storeArea;

    void FollowStoreArea()
    {
        storeArea = MenuAreaManager.Instance?.Get<ClubStoreArea>();
        storeArea?.TrackUiSlot(dailyCarSlot);
    }

    void StageDailyCar() => storeArea.OrNull()?.ShowDailyDeal(StoryMarket.DailyDealListing);

    void RefreshDailyCar()
    {
        UsedCarListing? find = StoryMarket.DailyDealListing;
        var price = new CarPrice(StoryMarket.UsedPrice(find), Gold: false, CurrencyFlow.UsedCar);
        dailyCarName.Text = ContentRegistry.GetCarById(find?.carId) is { } car ? CarSale.NameOf(car) : "SOLD OUT";
        dailyCarPay.Set(find == null ? "-" : price.Text, price.CanAfford);
        SetText(dailyCarRegularPrice, find == null ? "" : $"{StoryMarket.TodaysFindPercent}% BELOW MARKET");
        dailyCarPay.Node.Active = dailyCarPreviewButton.Node.Active = dailyCarClockPlate.Active = find != null;
        SetInteractable(dailyCarButton, find != null);
        SetInteractable(dailyCarPreviewButton, find != null);
    }

    /// <summary>
    /// Takes no money: a player who can afford the car is sent to the marketplace tab, and anyone
    /// else is told the shortfall, so a price of 12,000 against 9,500 Silver reads as 2,500 more.
    /// </summary>
    static void BuyDailyCar()
    {
        int price = StoryMarket.UsedPrice(StoryMarket.DailyDealListing);
        if (new CarPrice(price, Gold: false, CurrencyFlow.UsedCar).CanAfford) OpenMarketplace();
        else StoreNotices.Show("Not Enough Silver",
            $"You need {CurrencyIcons.Silver(price - StoryEconomy.Cash)} more. {PurchaseOffer.SilverShortNote}", items: []);
    }

    /// <summary>
    /// The parameter only fits the Scrolled event; the position is measured afresh from the rects,
    /// which is why other callers can pass default.
    /// </summary>
    void FitCarWindow(Vector2 scrolledTo)
    {
        UiRect parent = carWindowHole.Parent!;
        // The window without its rim, cut to the part inside the scrolled viewport, with both
        // measured in the parent's space so that they can be intersected.
        Rect hole = carWindow.BoundsIn(parent).Grown(-carWindowRim).Intersection(scroll.Viewport.BoundsIn(parent));
        var middle = carWindowHole.Pivot = new Vector2(0.5f);
        // Pivot and both anchors sit at the parent's middle, so the offset is simply centre minus
        // centre. Max keeps the size from going below zero when the window is scrolled out of
        // view.
        carWindowHole.Set(middle, middle, hole.Center - parent.Local.Center, Vector2.Max(hole.Size, Vector2.Zero));

        // The page hides the rest of the hall, which is most of what a frame would cost.
        Rect band = carWindowHole.ScreenRect.Grown(carWindowRim);
        // Heights become shares of the screen: a band from 300 to 900 on a screen 1200 high gives
        // 0.25 to 0.75.
        float bottom = Maths.Clamp01(band.YMin / Screen.Height), top = Maths.Clamp01(band.YMax / Screen.Height);
        storeArea.OrNull()?.AreaCamera.SeenPart = Rect.FromMinMax(0f, bottom, 1f, top);
    }
}

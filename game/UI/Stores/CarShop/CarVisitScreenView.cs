/*
 * Shows one car for sale and sells it, driven by the CarVisitContext that a caller puts into
 * Pending before the screen opens. OnShow takes the context, has the area stage the car, fills the
 * labels and starts watching the wallets, so that RefreshBuyState follows each change in funds.
 * Buying runs from OnBuy through the confirmation to DoPurchase, and both steps ask whether the
 * car is still for sale. OnBeginHide gives the car back, and OnHide stops the watch before it
 * drops the context.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Places;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>Lets the player walk round a car for sale, in the showroom or on its seller's lot, and buy it there.</summary>
public sealed partial class CarVisitScreenView : ScreenController, IOpensDirectly
{
    const string UnitFormat = "<size=55%><color=#B8CCDB> {0}</color></size>";

    [Authored] ArcadeText carTitle;
    [Authored] Text sourceLabel, powerValue, driveValue, weightValue, specLabel;
    [Authored] Text priceCaption, priceLabel, consequenceLabel, fundsLabel;
    [Authored] Text[] stateChipLabels = [];
    [Authored] Button buyButton;
    [Authored] PayButton payButton;
    [Authored] CarPurchaseConfirm confirmOverlay;
    [Authored] string dealerSource = "DEALER", marketplaceSource = "USED MARKET";
    [Authored] string dealerPriceCaption = "DEALER PRICE", marketplacePriceCaption = "MARKET PRICE";
    [Authored] string notEnoughSilver = "NOT ENOUGH SILVER", notEnoughGold = "NOT ENOUGH GOLD";

    CarVisitContext context;
    CarVisitArea? area;

    /// <summary>
    /// Pending is static and outlives a view, so it is cleared when the game loop resets.
    /// </summary>
    static CarVisitScreenView() => GameLoop.Resetting += () => Pending = null;

    /// <summary>The car that the next showing is about.</summary>
    public static CarVisitContext? Pending { get; set; }

    public bool IsConfirmShown => confirmOverlay.IsShown;

    /// <summary>
    /// Built from the context on each read, so it must not be read before OnShow or after OnHide.
    /// </summary>
    CarPrice Price => new(context.Price, context.Gold, context.Flow);
    bool StillForSale => context.StillForSale?.Invoke() ?? true;

    /// <summary>Shows the used market's first car.</summary>
    public void PrepareDirectOpen(Arguments arguments)
    {
        UsedCarListing listing = StoryMarket.UsedListings[0];
        Pending = new CarVisitContext
        {
            Source = CarVisitSource.Marketplace,
            Car = ContentRegistry.GetCarById(listing.carId),
            Appearance = StoryMarket.UsedPhotoRequest(listing).WithAngle(CarPreviewAngle.Default),
            Stage = StoryMarket.UsedStage(listing),
            Price = StoryMarket.UsedPrice(listing),
            StateLine = StoryMarket.ConditionName(listing.condition),
            Flow = CurrencyFlow.UsedCar,
            Purchase = approvedGold => StoryMarket.TryBuyUsed(listing, approvedGold) != null,
        };
    }

    public void HideConfirm() => confirmOverlay.Hide();

    /// <summary>
    /// Back closes an open confirmation first; false leaves the request to the caller.
    /// </summary>
    public override bool OnBackRequested()
    {
        if (!IsConfirmShown) return false;
        HideConfirm();
        return true;
    }

    protected override void OnBind()
    {
        BindButton(buyButton, OnBuy);
        UIAudio.AddRefusalSound(buyButton);
        BindGestures();
    }

    protected override void OnUnbind()
    {
        UnbindButton(buyButton, OnBuy);
        UnbindGestures();
    }

    protected override void OnShow()
    {
        // Pending is read but not cleared, so showing the screen again without a new one brings up
        // the same car.
        context = Pending!;
        HideConfirm();
        area = MenuAreaManager.Instance?.Get<CarVisitArea>();
        // Covers both a missing area and a car that could not be staged. Returning here leaves the
        // labels unfilled and the wallets unwatched.
        if (area?.Stage(context) != true)
        {
            Log.Error("[CarVisitScreenView] Could not stage the visited car; returning to the shop.");
            MenuNavigator.Instance.Back();
            return;
        }

        bool dealer = context.Source == CarVisitSource.Dealer;
        carTitle.Text = CarSale.NameOf(context.Car);
        SetText(sourceLabel, dealer ? dealerSource : marketplaceSource);
        FillStateChips(context.StateLine ?? "");
        FillSpecs(context.Car);
        SetText(priceCaption, dealer ? dealerPriceCaption : marketplacePriceCaption);
        SetText(priceLabel, Price.Text);
        ResetHint();
        StoreWallets.Watch(RefreshBuyState);
        RefreshBuyState();
    }

    /// <summary>
    /// The car goes as hiding begins, while the context stays until OnHide, since the buy state may
    /// still be refreshed in between.
    /// </summary>
    protected override void OnBeginHide() => area.OrNull()?.ReleaseCar();

    protected override void OnHide()
    {
        StoreWallets.Unwatch(RefreshBuyState);
        HideConfirm();
        (context, area) = (null!, null);
    }

    /// <summary>
    /// Used when the car was sold in the meantime. The tab is requested before going back, so the
    /// shop can read it as it opens.
    /// </summary>
    static void LeaveUnavailable()
    {
        CarShopScreenView.RequestedTab = ShopTab.Marketplace;
        StoreNotices.ListingGone();
        MenuNavigator.Instance.Back();
    }

    /// <summary>
    /// "Good · 2 owners" gives GOOD and 2 OWNERS; empty pieces are dropped, so an empty line gives
    /// no chips.
    /// </summary>
    void FillStateChips(string line) => BoxedLabels.Fill(stateChipLabels,
        line.ToUpperInvariant().Split('·', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries));

    void FillSpecs(CarDefinition? car)
    {
        // The unit is formatted in first, which leaves the figure's own placeholder as the only
        // one for CarSale.Figure. A missing car counts as 0.
        SetText(powerValue, CarSale.Figure("{0:0}" + string.Format(UnitFormat, "HP"), car?.EnginePowerHp ?? 0f));
        SetText(driveValue, car?.Drivetrain.ToString() ?? "-");
        SetText(weightValue, CarSale.Figure("{0:N0}" + string.Format(UnitFormat, "KG"), car?.WeightKg ?? 0f));
        // A missing or zero value becomes null and is dropped by OfType, so six gears without a
        // redline read "6-SPEED" with no separator.
        string?[] specs = [car?.GearCount > 0 ? $"{car.GearCount}-SPEED" : null, car?.RedlineRpm > 0f ? $"{car.RedlineRpm:N0} RPM" : null];
        SetText(specLabel, string.Join("  ·  ", specs.OfType<string>()));
    }

    void RefreshBuyState()
    {
        // A wallet change may arrive when no car is shown, and Price needs the context.
        if (context == null) return;
        bool affordable = Price.CanAfford;
        SetInteractable(buyButton, affordable);
        payButton.Set(Price.PayText, affordable);
        SetText(fundsLabel, affordable ? "" : context.Gold ? notEnoughGold : notEnoughSilver);
        SetShown(fundsLabel, !affordable);
        SetText(consequenceLabel, context.ConsequenceLine?.ToUpperInvariant());
    }

    void OnBuy()
    {
        // Funds are checked again here, not only through the button's state.
        if (context?.Purchase == null || !Price.CanAfford) return;
        if (StillForSale) confirmOverlay.Show(context.Car, context.Appearance, Price, DoPurchase);
        else LeaveUnavailable();
    }

    void DoPurchase(int confirmGold)
    {
        // The confirmation can stay open for a while, so the car may have gone since OnBuy asked.
        if (!StillForSale)
        {
            LeaveUnavailable();
            return;
        }
        // A car that has just been bought must not read as one that costs too much.
        StoreWallets.Unwatch(RefreshBuyState);
        // On success the watch stays off, and HandOver takes the player on.
        if (context.Purchase(confirmGold))
        {
            CarSale.HandOver(context.Starter);
            return;
        }
        // Refused: watch again, and refresh by hand because changes made during the attempt went
        // unseen.
        StoreWallets.Watch(RefreshBuyState);
        RefreshBuyState();
    }
}

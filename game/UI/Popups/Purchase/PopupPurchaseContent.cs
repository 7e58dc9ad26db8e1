/*
 * Fills the body of a purchase popup from the PurchaseOffer in the request's payload. OnBound
 * shows the item once, then binds the coupon selector and the workshop split, whose callbacks lead
 * to RefreshReceipt. That method rewrites the sums from the offer, which holds the choices, so a
 * choice must be stored there before it runs. OnLateFrame then follows the height of the column
 * and asks for a refit while the panel's height differs from it.
 */
using Vantor.Car.Preview;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

/// <summary>The receipt in a purchase popup: what is bought, the ways to lower its price, and what is left afterwards.</summary>
public sealed class PopupPurchaseContent : PopupContentView
{
    const float GapAboveHelp = 14f, GapAboveButtons = 44f, ButtonsHeight = 168f;

    [Authored] ColumnLayout column;
    [Authored] Node iconTile, fitHero, fitCar, fitPartTile, highlightChip, titleSpace, receipt;
    [Authored] Image icon, fitCarPhoto, fitPartIcon;
    [Authored] Text categoryLabel, itemNameLabel, highlightLabel, priceValue, balanceLabel, balanceValue, afterLabel, afterValue;
    [Authored] InfoTip infoTip;
    [Authored] UiRect itemRow, helpPanel;
    [Authored] CouponSelector couponSelector;
    [Authored] WorkshopPointsSplit workshopSplit;
    [Authored] Color afterColor = new(0.53f, 0.9f, 0.64f), shortColor = new(1f, 0.42f, 0.32f);

    readonly List<CarPreviewHandle> photoHandles = new(1);
    PurchaseOffer offer;
    /// <summary>
    /// The authored colour of afterLabel, read in OnBound before RefreshReceipt can paint the label
    /// in shortColor, so that it can come back when the offer is affordable again.
    /// </summary>
    Color captionColor;
    float fittedHeight;

    public override bool SupportsInput => false;
    /// <summary>
    /// The panel shrinks to short content but does not outgrow the base size: with a base height of
    /// 900, content of 640 gives 640 and content of 1000 gives 900.
    /// </summary>
    public override Vector2 PreferredPanelSize => base.PreferredPanelSize.WithY(Math.Min(base.PreferredPanelSize.Y, fittedHeight));

    protected override void OnBound()
    {
        if (Request.Payload is not PurchaseOffer bound) return;
        (offer, captionColor) = (bound, afterLabel.Color);
        titleSpace.Active = !string.IsNullOrWhiteSpace(offer.Heading);
        ShowItem();
        couponSelector.Bind(offer, () =>
        {
            // Paying can change the balance that the receipt reads, so after payment the sums are
            // left alone.
            if (offer.Paid) return;
            // The split goes before the receipt: a change of coupons also resets the workshop
            // points, and RefreshReceipt ends in FitHelp, which measures the split's node.
            workshopSplit.Refresh();
            RefreshReceipt();
        });
        workshopSplit.Bind(offer, RefreshReceipt);
        // RefreshReceipt only ever turns the receipt on, so it has to start hidden here.
        receipt.Active = false;
        RefreshReceipt();
        // The row's height and the content height read below are right only after the layout has
        // taken in the new texts.
        Layouts.RebuildNow(column.Node);
        // From under its button it would cut the second line of a name.
        helpPanel.Position -= Vector2.UnitY * (itemRow.Height - infoTip.Node.Rect().Height) / 2f;
        // Set outright, so that the popup starts at its full height and only later changes go
        // through MenuMotion.Grow.
        fittedHeight = ContentHeight();
    }

    // The slider goes when coupons make the part free, and an error needs a line.
    protected override void OnLateFrame()
    {
        float height = ContentHeight();
        if (height == fittedHeight) return;
        fittedHeight = MenuMotion.Grow(fittedHeight, height);
        RequestRefit();
    }

    protected override void OnDestroy() => CarPreviewCards.ReleaseAll(photoHandles);

    static string YourCurrency(string currency) =>
        LocalizationService.Format(LocKey.UiPopupYourCurrency, "YOUR {currency}", new { currency });

    static void ShowCapitals(Text label, string text) =>
        (label.Value, label.Node.Active) = (PopupText.Upper(text), !string.IsNullOrWhiteSpace(text));

    float ContentHeight() => Layouts.Measure(column.Node, axis: 1).Preferred;

    // It ends where something that it covers ends, or it would cut that in two.
    void FitHelp()
    {
        // The tip may just have changed, and its height is measured on the next line.
        Layouts.RebuildNow(helpPanel.Node);
        float textHeight = helpPanel.Node.Get<ColumnLayout>()!.Measure(axis: 1).Preferred, height = -GapAboveHelp;
        foreach (Node below in (ReadOnlySpan<Node>)[highlightChip, couponSelector.Node, workshopSplit.Node, receipt])
        {
            // The panel grows by whole nodes until the text fits. With a spacing of 20, a text of
            // 150 and nodes of 90 and 80, height goes from -14 to 96 and then to 196, where it
            // stops.
            if (below.Active && height < textHeight) height += column.Spacing + below.Rect().Height;
        }
        // A text that overruns the last node by no more than the gap of 44 ends in that gap.
        // Beyond it the panel takes in the buttons too: at a height of 96, a text of 150 gives
        // 264.
        if (height + GapAboveButtons < textHeight) height += ButtonsHeight;
        helpPanel.Node.Get<LayoutSize>()!.Minimum = new Vector2(-1f, height);
    }

    void ShowItem()
    {
        CarPreviewCards.ReleaseAll(photoHandles);
        fitHero.Active = offer.Photo != null;
        fitPartTile.Active = offer.Icon != null;
        // With a photo the icon is left to fitPartTile, so the same icon does not appear twice.
        iconTile.Active = offer.Icon != null && !fitHero.Active;
        icon.ShowSprite(offer.Icon);
        icon.Tint = offer.IconTint;
        fitPartIcon.ShowSprite(offer.Icon);
        if (!fitPartTile.Active) fitCar.Rect().Position = Vector2.Zero;
        if (offer.Photo is { } photo) CarPreviewCards.BindImage(fitCarPhoto, photo, photoHandles);
        ShowCapitals(categoryLabel, offer.Category);
        ShowCapitals(itemNameLabel, offer.ItemName);
        ShowCapitals(highlightLabel, offer.Highlight);
        highlightChip.Active = highlightLabel.Node.Active;
    }

    /// <summary>
    /// Run after each change of choice. The receipt stays once shown, because |= cannot turn it
    /// off: taking workshop points back brings it in, and putting them in again does not remove it.
    /// </summary>
    void RefreshReceipt()
    {
        // What workshop points pay whole needs no sums in Silver, until the player keeps some of them back.
        receipt.Active |= offer.FinalPrice > 0 || offer.SelectedWorkshopPoints == 0;
        string tip = offer.TipText(offer.Affordable);
        infoTip.SetText(tip);
        infoTip.Node.Active = tip != "";
        // What is left to pay in Silver, or the sum below would not come out.
        string reduced = offer.PriceAfterCoupons == 0 ? LocalizationService.Get(LocKey.UiCouponsFree, "FREE") : offer.Money(offer.FinalPrice);
        priceValue.Value = offer.FinalPrice == offer.Price ? offer.PriceText : $"{offer.PriceText} → {reduced}";
        (balanceLabel.Value, balanceValue.Value) = (YourCurrency(offer.CurrencyName), offer.Money(offer.Balance));
        (afterLabel.Color, afterValue.Color) = offer.Affordable ? (captionColor, afterColor) : (shortColor, shortColor);
        // A Silver shortfall that Gold covers also counts as Affordable, so this case must come
        // before the plain one. The payment draws on both balances, so each gets a before and an
        // after.
        if (offer.Cover is { Affordable: true, NeedsGold: true } cover)
        {
            balanceValue.Value += " → " + offer.Money(offer.Balance - cover.Silver);
            afterLabel.Value = YourCurrency(LocalizationService.Get(LocKey.UiPopupCurrencyGold, "GOLD"));
            afterValue.Value = $"{CurrencyIcons.Gold(ClubEconomy.Gold)} → {CurrencyIcons.Gold(ClubEconomy.Gold - cover.Gold)}";
        }
        else if (offer.Affordable)
        {
            afterLabel.Value = LocalizationService.Get(LocKey.UiPopupAfterPurchase, "AFTER PURCHASE");
            afterValue.Value = offer.Money(offer.Balance - offer.FinalPrice);
        }
        else
        {
            afterLabel.Value = LocalizationService.Get(LocKey.UiPopupYouNeed, "YOU NEED");
            afterValue.Value = LocalizationService.Format(
                LocKey.UiPopupAmountMore, "{amount} MORE", new { amount = offer.Money(offer.Shortfall) });
        }
        // Last, because it measures the tip and the nodes that were changed or shown above.
        FitHelp();
    }
}

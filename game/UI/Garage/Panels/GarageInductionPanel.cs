/*
 * Shows a card for each induction option and lets the player try one before paying. A tap goes to
 * Pick, which asks the garage screen for a preview and keeps the index in picked; Sync then
 * redraws the cards and the checkout from that index. Cancel and OnExit end the preview and put
 * picked back to None. Buying is left to Garage.BuyInduction, so nothing here marks an option as
 * fitted.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>The engine's three paths. Picking one lets the car idle on it; paying chooses it, or converts to it.</summary>
public sealed class GarageInductionPanel : GaragePanel
{
    const int None = -1;

    /// <summary>
    /// Shares its index with cells and Garage.InductionOptionAt, so all three must keep one order.
    /// A valid option at index 3 would run past the end.
    /// </summary>
    static readonly (string Key, string English)[] Traits =
    [
        (LocKey.UiGarageInductionTraitNatural, "RESPONSE"),
        (LocKey.UiGarageInductionTraitSupercharged, "LOW END"),
        (LocKey.UiGarageInductionTraitTurbo, "TOP END"),
    ];

    [Authored] PartGridCard[] cells = [];
    [Authored] Button cartButton, cancelButton;
    [Authored] PayButton payButton;
    [Authored] Node previewTag;

    int picked = None;

    public override bool OnBackRequested()
    {
        if (picked == None) return false;
        Cancel();
        return true;
    }

    /// <summary>
    /// Drops the pick but does not end a running preview; Cancel does that first.
    /// </summary>
    public void Refresh()
    {
        picked = None;
        Sync();
    }

    protected override void OnBind()
    {
        Wire(cartButton, () => Garage.BuyInduction(picked));
        Wire(cancelButton, Cancel);
        foreach (var (index, cell) in cells.Index()) Wire(cell.Button, () => Pick(index));
    }

    protected override void OnEnter() => Refresh();

    protected override void OnExit()
    {
        if (picked != None) Garage.EndInductionPreview();
        picked = None;
        // Sync hides the back button during a checkout, so it is given back here even if the panel
        // is left with a pick open.
        Garage.SetBackShown(true);
    }

    void Pick(int index)
    {
        // An invalid or already fitted option cannot be bought, so tapping it works as a cancel.
        if (Garage.InductionOptionAt(index) is not { Valid: true, Fitted: false })
        {
            Cancel();
            return;
        }
        picked = index;
        Garage.PreviewInduction(index);
        Sync();
    }

    void Cancel()
    {
        // Tested before Refresh, which clears picked and with it the sign that a preview is
        // running.
        if (picked != None) Garage.EndInductionPreview();
        Refresh();
    }

    void Sync()
    {
        foreach (var (index, cell) in cells.Index())
        {
            InductionOption option = Garage.InductionOptionAt(index);
            cell.Node.Active = option.Valid;
            if (!option.Valid) continue;
            cell.SetDetails(GarageScreenView.Text(Traits[index].Key, Traits[index].English), option.Name);
            cell.SetArtwork(option.Icon);
            var state = option.Fitted ? PartGridCard.State.OnCar : PartGridCard.State.Price;
            cell.SetPart(state, PriceText(option.Price), index == picked, copies: 0);
        }
        bool atCheckout = picked != None;
        SetShown(previewTag.Rect(), atCheckout);
        SetShown(cartButton, atCheckout);
        SetShown(cancelButton, atCheckout);
        Garage.SetBackShown(!atCheckout);
        if (!atCheckout) return;
        int price = Garage.InductionOptionAt(picked).Price;
        payButton.Set(PriceText(price), WorkshopPoints.CanAffordPart(price));
    }

    /// <summary>In what the offer will take: points, if they cover it.</summary>
    static string PriceText(int price) =>
        new WorkshopPoints.PartQuote(price) is { EnoughPoints: true } quote ? CurrencyIcons.WorkshopPoints(quote.Points) : CurrencyIcons.Silver(price);
}

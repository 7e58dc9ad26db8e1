using Vantor.Audio;
using Vantor.UI.Animation;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// Exhausts and spoilers: one that is at hand is fitted with a tap, any other is tried on, and the dock then offers it.
public sealed partial class GarageScreenView
{
    // Just above the grid of parts, and above the lower card of an exhaust.
    const float PartTagY = 1040f, ExhaustTagY = 650f;

    [Authored(Optional = true)] ShownFade partPreviewTag;
    [Authored(Optional = true)] Button partCancelButton, partCartButton;
    [Authored(Optional = true)] PayButton partPayButton;

    BoltOn? previewedBoltOn;

    static string? BoltOnId(object definition) => BoltOn.Of(definition)?.Id;

    void TryOnBoltOn(BoltOn part)
    {
        if (InventoryOwnedCar is not { } car) return;
        if (part.IsOn(car)) DropBoltOnPreview();
        else ShowBoltOnLook(part);
    }

    void ShowBoltOnLook(BoltOn part)
    {
        Stage.DressWithBoltOns(
            part.Definition as ExhaustDefinition ?? SelectionState.SelectedExhaustForCurrentCar,
            part.Definition as SpoilerDefinition ?? SelectionState.SelectedSpoilerForCurrentCar);
        previewedBoltOn = part;
        RefreshPartCards();
    }

    void DropBoltOnPreview()
    {
        if (previewedBoltOn == null) return;
        previewedBoltOn = null;
        Stage.ApplySelectedCustomizationToPreview();
        RefreshPartCards();
    }

    void SelectBoltOn(BoltOn part)
    {
        if (InventoryOwnedCar is not { } car) return;
        if (part.IsStock)
        {
            // With no copy to take off, the car may still have been told to go without a wing.
            if (!BoltOnInventory.RemoveFrom(car, part.Kind)) BoltOnInventory.Sync(car.instanceId, part.Kind);
            ShowFittedBoltOn();
        }
        else if (part.IsOn(car)) DropBoltOnPreview();
        else if (!FitBoltOn(BoltOnInventory.FirstLoose(part.Kind, part.Id), car)) ShowBoltOnLook(part);
    }

    bool FitBoltOn(OwnedItemData? copy, OwnedCarData car)
    {
        if (copy == null || !IsEditing(car) || !BoltOnInventory.Fit(copy, car)) return false;
        UIAudio.Play(UICue.Equip);
        ShowFittedBoltOn();
        ShowWorkDone();
        return true;
    }

    void RemoveSpoiler()
    {
        BoltOnInventory.SetNoSpoiler(InventoryOwnedCar);
        ShowFittedBoltOn();
    }

    void ShowFittedBoltOn()
    {
        previewedBoltOn = null;
        ApplyFittedPart(rebuild: true);
    }

    void PayPartTryOn()
    {
        if (Current == GarageView.GaugeThemes) gaugePage.PayGaugeFace();
        else if (previewedBoltOn != null) OfferBoltOn(previewedBoltOn);
    }

    void CancelPartTryOn()
    {
        if (Current == GarageView.GaugeThemes) gaugePage.BrowseGaugeTheme(gaugePage.FittedGaugeTheme);
        else if (Current == GarageView.ExhaustMenu && openedExhaust != null) CloseExhaustDetail();
        else DropBoltOnPreview();
        partGrid?.Select(items.FindIndex(IsSelected), immediate: true, scrolls: false);
    }

    void SetBoltOnState(PartGridCard card, BoltOn part)
    {
        if (InventoryOwnedCar is not { } car)
        {
            card.SetPart(IsSelected(part.Definition) ? PartGridCard.State.OnCar : PartGridCard.State.None, null, picked: false, copies: 0);
            return;
        }
        var copies = part.CopiesFor(car);
        bool picked = previewedBoltOn?.Id == part.Id, onCar = part.IsOn(car);
        var state = onCar && !picked ? PartGridCard.State.OnCar
            : onCar || part.IsReady ? PartGridCard.State.Owned
            : copies.OnOtherCars > 0 ? PartGridCard.State.InUse
            : ContentLocks.IsUnlocked(part.RequiredLevel) ? PartGridCard.State.Price
            : PartGridCard.State.Locked;
        card.SetPart(state, PriceOrLevel(part.Price, part.RequiredLevel), picked, copies.Total);
    }

    public static string PriceOrLevel(int price, int level) =>
        ContentLocks.IsUnlocked(level) ? CurrencyIcons.Silver(price) : ContentLocks.Label(level);

    // While something unpaid shows on the car, CANCEL and its price stand where BACK was.
    void SyncPartDock()
    {
        GarageBill? bill = null;
        if (Current == GarageView.GaugeThemes) bill = gaugePage.GaugeBill;
        else if (previewedBoltOn != null && InventoryOwnedCar != null && IsBoltOnView(Current) && !IsOpenedExhaustReady) bill = BoltOnBill(previewedBoltOn);
        bool shown = bill != null, wasShown = partPreviewTag is { IsShown: true };
        partPreviewTag?.SetShown(shown);
        if (shown) partPreviewTag?.Node.Rect().Position = new Vector2(0f, Current == GarageView.ExhaustMenu ? ExhaustTagY : PartTagY);
        SetShown(partCancelButton, shown);
        SetShown(partCartButton, shown);
        if (wasShown || IsPartGridView(Current)) SetBackShown(!shown);
        bill?.ShowOn(partPayButton);
    }

    GarageBill BoltOnBill(BoltOn part)
    {
        if (!ContentLocks.IsUnlocked(part.RequiredLevel)) return GarageBill.Skip(part.Price);
        if (part.CopiesFor(InventoryOwnedCar) is { Free: 0, OnOtherCars: > 0 }) return GarageBill.Word(Text(LocKey.UiGarageCopiesGet, "GET IT"));
        return GarageBill.Silver(part.Price, BoltOnInventory.Flow(part.Kind), CouponCategory.BodyPart);
    }
}

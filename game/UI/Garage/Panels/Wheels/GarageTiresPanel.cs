/*
 * Lists the tyre compounds as cards and fits, tries on or sells the one picked. Pick chooses the
 * path: the fitted compound cancels a try-on, an owned one is fitted, and another is previewed
 * until Pay opens the purchase popup. ShowFitted ends the try-on and rebuilds the cards through
 * Fill. Sync then marks the cards and sets the checkout, so it has to follow Fill.
 */
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>The tyres for the rims on the car. A compound that the car has had is fitted with a tap; any other is tried on.</summary>
public sealed class GarageTiresPanel : TryOnPanel
{
    [Authored] VerticalCardGrid grid;

    /// <summary>
    /// In the order of the grid's cards: an index from the grid is an index into this array.
    /// </summary>
    TireCompound[] options = [];
    TireCompound? tryOn;

    OwnedItemData? Set => RimInventory.CustomizableSet(Garage.InventoryOwnedCar);
    /// <summary>
    /// Without an owned car compounds cost nothing and are written straight to the selection.
    /// </summary>
    bool Authoring => Garage.InventoryOwnedCar == null;
    TireCompound CurrentCompound => Authoring ? SelectionState.SelectedTiresForCurrentCar.Compound : TireInventory.CompoundOn(Set);

    protected override void OnBind()
    {
        base.OnBind();
        grid.SelectionChanged += Pick;
        grid.Confirmed += Pick;
    }

    protected override void OnEnter()
    {
        tryOn = null;
        Garage.DockBack(carList: false);
        Fill();
        Sync();
    }

    protected override void Cancel()
    {
        EndPreview();
        tryOn = null;
        Sync();
    }

    protected override void Pay()
    {
        if (tryOn is not { } compound || Set is not { } set) return;
        PurchasePopup.Show(new PurchaseOffer(
            LocalizationService.Get(LocKey.UiGarageCategoryTires, "TIRES"), compound.DisplayName, PriceOf(compound), () => Complete(0, 0),
            PurchaseCurrency.Silver, icon: TirePreviewCatalog.Get(compound.Id),
            couponEligibility: CouponEligibility.For(CouponCategory.Tire), confirmedWithCoupons: coupons => Complete(coupons, 0),
            currentPrice: () => PriceOf(compound), revalidate: StillWanted, coverFlow: CurrencyFlow.Tyres, confirmedWithCover: Complete));

        // The popup outlives this call, so the panel, the rim set and the compound are compared
        // with those captured when it opened.
        bool StillWanted() => Active && Set == set && tryOn?.Id == compound.Id;

        void Complete(int coupons, int approvedGold)
        {
            if (!StillWanted()) return;
            // If fitting fails, tryOn stays set and Sync leaves the checkout open for another
            // attempt.
            if (TireInventory.Fit(set, compound.Id, coupons, approvedGold))
            {
                ShowFitted();
                Garage.ShowWorkPaid();
            }
            Sync();
        }
    }

    int PriceOf(TireCompound compound) => Authoring ? 0 : TireInventory.PriceFor(Garage.InventoryOwnedCar, compound);

    void Pick(int index)
    {
        if (index < 0 || index >= options.Length) return;
        // The grid keeps no selection of its own; Sync marks the cards from the fitted and the
        // tried compound.
        grid.Select(VerticalCardGrid.NoSelection, immediate: true);
        TireCompound compound = options[index];
        // This comes first, so picking the fitted tyre ends a try-on and never reaches payment or
        // fitting.
        if (compound.Id == CurrentCompound.Id) Cancel();
        else if (Authoring)
        {
            // Replacing just the compound keeps the width and profile already set.
            SelectionState.SelectedTiresForCurrentCar = SelectionState.SelectedTiresForCurrentCar with { CompoundId = compound.Id };
            ShowFitted();
        }
        else if (Set == null) return;
        else if (compound.Id == tryOn?.Id) KeyCursor.LeadOn(payButton.Node);    // whoever chooses it again wants it
        else if (!TireInventory.Owns(Garage.InventoryOwnedCar, compound))
        {
            (tryOn, previewing) = (compound, true);
            // The preview lasts until Cancel or OnExit restores the saved look, or until
            // ShowFitted makes it the fitted one.
            Stage.PreviewTires(TireSettings.For(compound));
        }
        else if (TireInventory.Fit(Set, compound.Id)) ShowFitted();
        Sync();
    }

    /// <summary>
    /// Clearing previewing here, without EndPreview, keeps a later exit from restoring a look over
    /// the tyre just fitted. Callers run Sync afterwards to renew prices and marks.
    /// </summary>
    void ShowFitted()
    {
        (tryOn, previewing) = (null, false);
        Garage.NotifyTiresChanged();
        Fill();
    }

    /// <summary>The tyre on the car comes first, and into sight.</summary>
    void Fill()
    {
        // The old order is copied before options is replaced, so that Rearrange receives both.
        List<object> before = [.. options];
        string fittedId = CurrentCompound.Id;
        // True sorts before false when descending. With a fitted tyre at 900, a stock one and
        // others at 500 and 300, the order is 900, stock, 300, 500.
        options = [.. TireCompoundCatalog.All.OrderByDescending(compound => compound.Id == fittedId)
            .ThenByDescending(TireInventory.IsStock).ThenBy(compound => compound.SilverPrice)];
        grid.EnsureCardCount(options.Length);
        grid.Rearrange(before, [.. options]);
        string stock = LocalizationService.Get(LocKey.UiGarageRimStockTire, "STOCK");
        foreach (var (compound, card) in options.Zip(grid.Cards))
        {
            card.SetDetails(null, TireInventory.IsStock(compound) ? stock : compound.DisplayName.ToUpperInvariant());
            card.SetArtwork(TirePreviewCatalog.Get(compound.Id));
        }
        grid.Select(VerticalCardGrid.NoSelection, immediate: true);
        grid.ScrollTo(0);
    }

    void Sync()
    {
        // Pairing goes by position, so the cards must be TireGridCards throughout; one of another
        // type would be dropped and shift those after it.
        foreach (var (compound, card) in options.Zip(grid.Cards.OfType<TireGridCard>()))
        {
            // A price of zero becomes null, so the card gets no price text.
            string? price = PriceOf(compound) is > 0 and var silver ? CurrencyIcons.Silver(silver) : null;
            card.SetTire(price, onCar: compound.Id == CurrentCompound.Id, picked: compound.Id == tryOn?.Id);
        }
        // Without a try-on the bill is null, which hides the pay buttons and brings BACK into view
        // again.
        ShowCheckout(tryOn != null, tryOn is { } tried ? GarageBill.Silver(PriceOf(tried), CurrencyFlow.Tyres, CouponCategory.Tire) : null);
    }
}

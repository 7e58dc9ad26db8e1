/*
 * Prices the sculpted body by its deviation from the factory shape and takes the payment.
 * OutstandingPrice sets the present deviation against the progress in the paid ledger, and Sync,
 * which also runs on every active tick, shows the result. Pay spends, advances the ledger and asks
 * for the save in one transaction, then makes the shape the new savedValues, against which IsDirty
 * compares. A look that is not billed skips all this: Persist has it saved after each commit.
 */
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// What the new shape costs. Going back towards the factory's is free, and so is coming out again as far as was paid for once.
public sealed partial class GarageBodyPanel
{
    /// <summary>
    /// A squared distance, so the limit is 0.00001. A value moved by 0.00002 gives 4e-10 and counts
    /// as changed; one moved by 0.000005 gives 2.5e-11 and does not.
    /// </summary>
    const float SameShapeSquared = 1e-10f;

    static readonly Color Affordable = new(0.45f, 0.95f, 0.62f), TooDear = new(1f, 0.45f, 0.4f);

    /// <summary>The shape that was last paid for or found.</summary>
    readonly Vector4[] savedValues = new Vector4[RigAsset.Capacity];

    /// <summary>
    /// The gold part of the quote on display. Pay and SyncPrice both pass it on, so that they work
    /// from the price the player sees.
    /// </summary>
    int shownGold;
    (int Price, int Cash, int Gold) shownQuote = (-1, 0, 0);
    (uint Version, int Price)? quoted;

    /// <summary>A player's own car is paid for; an authored look is not.</summary>
    public bool Billed => Garage is { InventoryOwnedCar: not null } && SelectionState.SelectedCar != null;

    public bool IsDirty
    {
        get
        {
            if (session == null || !IsReady) return false;
            for (int i = 0; i < savedValues.Length; i++)
            {
                if (Vector4.DistanceSquared(savedValues[i], resident.State.Values[i]) >= SameShapeSquared) return true;
            }
            return false;
        }
    }

    static CarDefinition Car => SelectionState.SelectedCar;
    float Deviation => BodySculptCost.Deviation01(resident.State, editAsset);

    int OutstandingPrice
    {
        get
        {
            if (!Billed || session == null) return 0;
            // The price is kept until the shape's version changes. A change to the ledger leaves
            // that version alone, so whoever makes one has to set quoted to null.
            if (quoted is not { } known || known.Version != resident.State.ChangeVersion)
            {
                float paid = GarageCustomizationStore.GetPaidProgress(Car, PaidLedger.BodyWork);
                quoted = known = (resident.State.ChangeVersion, BodySculptCost.Charge(paid, Deviation));
            }
            return known.Price;
        }
    }

    /// <summary>A shape that was measured in another way is not charged again.</summary>
    void SyncLedger()
    {
        quoted = null;
        if (!Billed || GarageCustomizationStore.GetBodyWorkMeasureVersion(Car) == BodySculptCost.MeasureVersion) return;
        // Takes the present deviation as paid. StartSession calls this before it puts an
        // interrupted shape back; the other way round, unpaid work would be booked as paid.
        GarageCustomizationStore.SetPaidProgress(Car, PaidLedger.BodyWork, Deviation);
        GarageCustomizationStore.SetBodyWorkMeasureVersion(Car, BodySculptCost.MeasureVersion);
    }

    void Persist()
    {
        // What lies on the body follows every commit, but a billed shape is saved only by Pay.
        ShapeCommitted?.Invoke(resident);
        if (!Billed) SaveRequested?.Invoke(resident);
    }

    void Pay()
    {
        // Encoding is tried before any money moves, so a shape that cannot be stored is not
        // charged for.
        if (session == null || !IsReady || comparing || HasGesture || !BodySculptApplicator.TryEncode(resident, out _)) return;
        bool paid = SaveCoordinator.Transact(SaveReason.PaidCustomization, () =>
        {
            // With nothing owed the spending is skipped but the shape is still saved, as when it
            // went back towards the factory's.
            if (OutstandingPrice is > 0 and var price)
            {
                // On false nothing is saved and savedValues stays, so the shape remains dirty and
                // the checkout stays up.
                if (!SilverCover.TrySpend(price, CurrencyFlow.BodyWork, detail: null, shownGold)) return false;
                GarageCustomizationStore.AdvancePaidProgress(Car, PaidLedger.BodyWork, Deviation);
            }
            SaveRequested?.Invoke(resident);
            return true;
        });
        if (paid)
        {
            resident.State.CopyTo(savedValues);
            Garage.ShowWorkPaid();
        }
        // The ledger may have moved while the shape's version did not, so the kept price would be
        // stale.
        quoted = null;
        Sync();
    }

    void AskToDiscard()
    {
        // Without a popup service there is nobody to ask, and the changes are dropped at once.
        if (PopupService.Instance is not { } popups) DiscardAndLeave();
        else
        {
            popups.ShowConfirmation(
                "LEAVE THE BOOTH?", "These changes are unpaid. Leaving restores the original body shape.", "LEAVE", DiscardAndLeave,
                "KEEP WORKING");
        }
    }

    void DiscardAndLeave()
    {
        // Ending the session first makes IsDirty false, so an OnExit that follows does not discard
        // a second time.
        StopSession();
        Stage.DiscardBodyEdits();
        Garage.CloseBodyEditor();
    }

    void Sync()
    {
        // Checkout waits until no line is selected. Pay and cancel then stand in for the back
        // button, so unpaid work is not left unasked.
        bool selected = HasSelection, idle = session is { IsDragging: false } && !comparing, checkout = !selected && Billed && IsDirty;
        SetShown(editControls.Rect(), selected);
        SetShown(deselectButton, selected);
        SetShown(payButton, checkout);
        SetShown(cancelButton, checkout);
        Garage.SetBodyBackVisible(!selected && !checkout);
        SetUsable(undoButton, idle && session.CanUndo);
        SetUsable(redoButton, idle && session.CanRedo);
        SetUsable(resetFeatureButton, idle);
        SetUsable(resetAllButton, idle && !resident.State.IsStock);
        deselectButton.Interactable = !comparing;
        selectionStrengthSlider.Interactable = idle;
        mirrorToggle.Interactable = idle;
        stockButton.Interactable = session != null;
        SyncPrice(checkout);
    }

    void SyncPrice(bool checkout)
    {
        int price = OutstandingPrice;
        SetShown(costTag.Rect(), price > 0 && !checkout);
        // Cash and gold belong to the key because what is affordable changes with them even when
        // the price does not.
        var state = (price, StoryEconomy.Cash, ClubEconomy.Gold);
        if (state != shownQuote)
        {
            shownQuote = state;
            SilverCoverQuote quote = SilverCover.Quote(price, CurrencyFlow.BodyWork);
            shownGold = quote.Gold;
            costLabel.Value = SilverCover.Label(quote);
            costLabel.Color = quote.Affordable ? Affordable : TooDear;
            // A changed shape that costs nothing shows a dash in place of a price.
            payButton.Set(price > 0 ? SilverCover.Label(quote) : CurrencyIcons.SilverTag + "-", quote.Affordable);
        }
        // Set on every call, since the comparison can begin or end without the quote changing.
        payButton.Button.Interactable = !comparing && SilverCover.CanSpend(price, CurrencyFlow.BodyWork, shownGold);
    }
}

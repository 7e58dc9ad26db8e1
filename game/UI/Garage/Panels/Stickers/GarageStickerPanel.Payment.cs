/*
 * Works out what a new sticker still costs, sells the missing copies and stores the result. Cost
 * compares the copies needed with those in the drawer, and SyncDock shows it on the pay button.
 * OnPay commits at once when nothing is missing; otherwise it opens the offer that fits, whose
 * success leads through CommitBought to Commit. Commit takes the copies and persists the decals in
 * one transaction, and only then ends the edit.
 */
using Vantor.Audio;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// A new sticker on the player's own car uses up copies from the drawer. Those that are missing are bought first.
public sealed partial class GarageStickerPanel
{
    const float EditTagY = -251f, TintTagY = -186f;
    const string Note = "Bought and placed on the car.", Done = "DONE";

    [Authored] PayButton payLabel;

    /// <param name="Missing">Copies that are still needed.</param>
    /// <param name="Silver">Their price.</param>
    /// <param name="Club">Sold for Gold by the club.</param>
    readonly record struct Bill(int Missing, int Silver, bool Club, bool Locked, bool Unavailable);

    int CopiesNeeded => hand.BothSides ? 2 : 1;
    /// <summary>
    /// Sticker and finish each have a level of their own, and the higher one decides.
    /// </summary>
    int LockLevel => Math.Max(ContentLocks.RequiredLevel(EditedSticker), ContentLocks.RequiredLevelForStickerFinish(brushFinishId));

    /// <summary>
    /// The default bill, with nothing missing, stands for all that costs nothing: an edit of a
    /// placed sticker, a free sticker, another car or enough copies in the drawer.
    /// </summary>
    Bill Cost
    {
        get
        {
            if (hand is not { EditingNew: true } || !OwnedCar || EditedSticker is not { IsFree: false } sticker) return default;
            // With both sides on and one copy in the drawer, one is missing and only that one is
            // priced. Copies in another finish do not count.
            int missing = CopiesNeeded - StickerInventory.AvailableCount(brushStickerId, brushFinishId);
            if (missing <= 0) return default;
            bool club = ClubContentAccess.IsClubItem(sticker.Id);
            return new(missing, StoryPricing.StickerPrice(sticker, brushFinishId) * missing, club,
                Locked: !club && !ContentLocks.IsUnlocked(LockLevel), Unavailable: !club && !sticker.IsPurchasable);
        }
    }

    void SyncDock()
    {
        if (view != View.Edit || hand == null)
        {
            ShowDock(shown: false, preview: false);
            return;
        }
        // While the tint is open the button only closes it, so the default bill makes it read
        // DONE.
        Bill bill = TintOpen ? default : Cost;
        ShowDock(shown: true, preview: bill is { Missing: > 0, Unavailable: false });
        // The order matters, as a bill can fit several cases: a sticker that cannot be bought says
        // so even if it is locked as well.
        GarageBill shown = bill switch
        {
            { Missing: < 1 } => GarageBill.Word(Done),
            { Unavailable: true } => new(NoneLeft, Enabled: false, IsPrice: false),
            { Club: true } => new(GoldText(bill.Missing * ClubContentAccess.GoldPrice(brushStickerId)), Enabled: true),
            { Locked: true } => GarageBill.Word(LevelText(LockLevel)),
            _ => GarageBill.Silver(bill.Silver, CurrencyFlow.Stickers),
        };
        shown.ShowOn(payLabel);
    }

    void ShowDock(bool shown, bool preview)
    {
        SetShown(cancelButton, shown);
        SetShown(payButton, shown);
        previewTag.Rect().Position = previewTag.Rect().Position.WithY(TintOpen ? TintTagY : EditTagY);
        SetShown(previewTag.Rect(), preview);
        Garage.SetBackShown(!shown);
    }

    void OnPay()
    {
        if (TintOpen)
        {
            CloseTint(revert: false);
            return;
        }
        // Asked anew at the press, so the bill reflects the drawer as it is now and not as the
        // button last showed it.
        if (EditedSticker is not { } sticker || Cost is not { Missing: > 0 } bill)
        {
            Commit();
            return;
        }
        if (bill.Unavailable) return;
        // The offer is answered later, so the finish is held here; price, check and purchase then
        // all speak of the same one.
        string finishId = brushFinishId;
        if (bill.Club) ClubItemPurchase.Show(sticker.Id, sticker.DisplayName, "Club sticker · vinyl", sticker.Sprite, CommitBought, Note);
        else if (bill.Locked)
            LockedContentNotice.OfferSkip(
                LockLevel, $"The {sticker.DisplayName} sticker", sticker.DisplayName, bill.Silver, SkipAndPlace, Note, sticker.Sprite);
        else
            PurchasePopup.Show(new PurchaseOffer(
                bill.Missing == 1 ? "Buy Sticker" : $"Buy {bill.Missing} Stickers", sticker.DisplayName, bill.Silver, () => Buy(0, 0),
                PurchaseCurrency.Silver, $"Sticker · {StickerFinishCatalog.GetById(finishId).DisplayName} finish", note: Note,
                icon: sticker.Sprite, couponEligibility: CouponEligibility.For(CouponCategory.Sticker),
                confirmedWithCoupons: coupons => Buy(coupons, 0),
                currentPrice: () => StoryPricing.StickerPrice(sticker, finishId) * bill.Missing,
                revalidate: () => ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForStickerFinish(finishId)),
                coverFlow: CurrencyFlow.Stickers, confirmedWithCover: Buy));

        void Buy(int coupons, int approvedGold)
        {
            // A null result means that nothing was bought, and the edit then stays open.
            if (StickerInventory.Buy(sticker, finishId, coupons, approvedGold, bill.Missing) != null) CommitBought();
        }

        bool SkipAndPlace()
        {
            // The finish may carry a lock of its own, which is lifted along with the granting of
            // the copies.
            ContentLocks.Lift(ContentLocks.StickerFinishKey, finishId);
            for (int i = 0; i < bill.Missing; i++)
                if (StickerInventory.Grant(sticker, finishId, ItemAcquisitionSource.Store) == null) return false;
            CommitBought();
            return true;
        }
    }

    void CommitBought()
    {
        UIAudio.Play(UICue.Purchase);
        Commit();
    }

    /// <summary>Stores the stickers as the car shows them.</summary>
    void Commit()
    {
        if (Edited == null) return;
        bool stored = SaveCoordinator.Transact(SaveReason.PaidCustomization, () =>
        {
            // Returning false tells the transaction that nothing is to be stored, and the decals
            // are not persisted.
            if (!TakeCopies()) return false;
            Garage.PersistDecals();
            return true;
        });
        if (!stored)
        {
            // The edit stays open, and the dock shows what is missing now.
            SyncDock();
            return;
        }
        UIAudio.Play(UICue.Place);
        EndEdit(View.Home);
    }

    bool TakeCopies()
    {
        if (!hand.EditingNew || !OwnedCar || EditedSticker is not { IsFree: false }) return true;
        int wanted = hand.HasTwin ? 2 : 1;
        // The count is checked before any copy is used, so that a pair with only one copy left
        // does not use up that one. All stops at the first copy that cannot be taken.
        return StickerInventory.AvailableCount(brushStickerId, brushFinishId) >= wanted
            && Enumerable.Range(0, wanted).All(_ => StickerInventory.TryConsume(brushStickerId, brushFinishId));
    }
}

using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// Getting a bolt-on that is not at hand: past its lock for Gold, off another car, or new.
public sealed partial class GarageScreenView
{
    void OfferBoltOn(BoltOn part)
    {
        if (InventoryOwnedCar is not { } car) return;
        if (!ContentLocks.IsUnlocked(part.RequiredLevel))
        {
            LockedContentNotice.OfferSkip(
                part.RequiredLevel, LockOf(part.Definition).Subject, Capitals(part.Name), part.Price, () => GrantBoltOn(part, car),
                $"It goes straight onto {CarName(car)}.", part.Art);
        }
        else if (!ShowCopiesPicker(part, car)) OfferBoltOnPurchase(part, car);
    }

    bool GrantBoltOn(BoltOn part, OwnedCarData car)
    {
        if (BoltOnInventory.Grant(part.Kind, part.Id, ItemAcquisitionSource.Store) is not { } copy) return false;
        if (IsEditing(car) && BoltOnInventory.Fit(copy, car)) SaveCoordinator.AfterCommit(ShowFittedBoltOn);
        return true;
    }

    bool ShowCopiesPicker(BoltOn part, OwnedCarData car)
    {
        var copies = new List<OwnedItemData>();
        BoltOnInventory.OtherHolders(part.Kind, part.Id, car, copies);
        if (copies.Count == 0) return false;
        var values = new { part = Capitals(part.Name), count = part.CopiesFor(car).Total };
        string message = values.count < 2
            ? LocalizationService.Format(
                LocKey.UiGarageCopiesMessageOne,
                "Your {part} is on another car. Take it off that car (it goes back to stock) or buy one more.", values)
            : LocalizationService.Format(
                LocKey.UiGarageCopiesMessageMany,
                "You own {count} {part}. All of them are on other cars. Take one off a car (it goes back to stock) or buy one more.",
                values);
        string buyMore = Text(LocKey.UiGarageCopiesBuyMore, "BUY ONE MORE") + "\n" + CurrencyIcons.Silver(part.Price);
        PopupHandle? picker = null;
        var rows = copies.ConvertAll(copy => new PartCopiesData.Row(CarName(BoltOnInventory.HolderOf(copy)), () =>
        {
            picker!.Close();
            FitBoltOn(copy, car);
        }));
        picker = PartCopiesPopup.Show(
            Text(LocKey.UiGarageCopiesTitle, "ALL IN USE"), message, new PartCopiesData(part.Art, rows),
            new PopupButtonDefinition(buyMore, _ => OfferBoltOnPurchase(part, car), style: PopupButtonStyle.Pay),
            new PopupButtonDefinition(Text(LocKey.UiStorePopupCancel, "CANCEL"), style: PopupButtonStyle.Cancel));
        return picker != null;
    }

    void OfferBoltOnPurchase(BoltOn part, OwnedCarData car) => PurchasePopup.Show(new PurchaseOffer(
        "Buy " + part.Word, Capitals(part.Name), part.Price, () => BuyBoltOn(part, car, 0, 0), PurchaseCurrency.Silver,
        category: $"{part.Word} · {CarName(car)}", note: $"Same price on every car. It goes straight onto {CarName(car)}.", icon: part.Art,
        couponEligibility: CouponEligibility.For(CouponCategory.BodyPart), currentPrice: () => part.Price, revalidate: () => IsEditing(car),
        coverFlow: BoltOnInventory.Flow(part.Kind), confirmedWithCover: (coupons, gold) => BuyBoltOn(part, car, coupons, gold)));

    void BuyBoltOn(BoltOn part, OwnedCarData car, int coupons, int approvedGold)
    {
        bool bought = IsEditing(car) && SaveCoordinator.Transact(SaveReason.PartPurchase, () =>
            BoltOnInventory.Buy(part.Kind, part.Id, coupons, CarInventory.DefinitionOf(car), approvedGold) is { } copy
            && BoltOnInventory.Fit(copy, car));
        if (!bought) return;
        ShowFittedBoltOn();
        ShowWorkPaid();
    }
}

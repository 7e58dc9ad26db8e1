namespace Vantor.Economy;

public static partial class ClubEconomy
{
    /// <summary>The id that is owned now, and whether it was only restored, which listeners ignore.</summary>
    public static event Action<string, bool>? EntitlementAdded;

    /// <summary>An offer that cannot be delivered in full costs nothing.</summary>
    public static bool TryBuyOffer(ClubOffer offer)
    {
        if (string.IsNullOrEmpty(offer?.Id) || offer.ContentIds.All(string.IsNullOrWhiteSpace)) return false;
        return SaveCoordinator.Transact(SaveReason.ClubOffer, () =>
            TrySpendGold(offer.GoldPrice, CurrencyFlow.StoreOffer, offer.Id) && ClubItemDelivery.Deliver(offer.ContentIds));
    }

    /// <summary>Pays the gift's Gold and goods once. True when the player holds it afterwards, safely on disk.</summary>
    public static bool GrantGift(ClubGift gift)
    {
        if (string.IsNullOrEmpty(gift?.Id)) return false;
        if (HasEntitlement(gift.Id)) return true;

        bool saved = SaveCoordinator.TransactDurable(SaveReason.StoreGrant, () =>
        {
            Data.permanentEntitlementIds.Add(gift.Id);
            AddGold(gift.Gold, CurrencyFlow.StoreOffer, gift.Id);
            Commit();
            return ClubItemDelivery.Deliver(gift.UnlimitedContentIds, ItemAcquisitionSource.Reward);
        });
        if (!saved)
        {
            Log.Error($"[Club] Gift {gift.Id} was not saved; it is tried again on the next badge answer.");
            return false;
        }
        Log.Info($"[Club] Gift {gift.Id} granted.");
        EntitlementAdded.Raise(gift.Id, false);
        return true;
    }
}

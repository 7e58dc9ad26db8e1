/*
 * Picks the Gold offers for the current day, binds them to two authored rows of cards and handles
 * a tap on one. BuildDealCards does the whole job: it releases the old cards, records the day,
 * selects through OffersOfDay and fills the slots from the garage row on into the style row.
 * dealCards holds just the cards bound at present, and the rest of the screen refreshes and
 * unbinds through it. catalogDay tells Tick when the selection has gone stale.
 */
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Stores;

// Six of the Gold offers, in a window that moves on by one each day.
public sealed partial class ClubStoreScreenView
{
    const int CardsInRow = 3;

    [Authored] ClubStoreDealCard[] garageCards = [], styleCards = [];
    [Authored] Node[] garageRows = [], styleRows = [];

    readonly List<ClubStoreDealCard> dealCards = [];
    long catalogDay = -1;

    public IReadOnlyList<ClubStoreDealCard> DealCards => dealCards;

    bool HasCompleteAuthoredSlots =>
        garageCards.Length == CardsInRow && styleCards.Length == CardsInRow && !garageCards.Concat(styleCards).Contains(null);

    /// <summary>
    /// With 8 eligible offers, day 13 starts at 13 % 8 = 5 and shows 5, 6, 7, 0, 1, 2; day 14
    /// starts at 6. With fewer than six, each shows once and only the order turns. With none, the
    /// range is empty and the modulo is never reached.
    /// </summary>
    public static List<ClubOffer> OffersOfDay(IEnumerable<ClubOffer> catalog, long day)
    {
        List<ClubOffer> eligible = [.. catalog.Where(offer => offer.Visible && !HoldsHeldContent(offer.Rewards)).OrderBy(offer => offer.SortOrder)];
        return [.. Enumerable.Range(0, Math.Min(eligible.Count, 2 * CardsInRow)).Select(slot => eligible[(int)((day + slot) % eligible.Count)])];
    }

    /// <summary>
    /// One held reward is enough to keep a whole offer out; a null row or an id that can't be
    /// classified does not count as held.
    /// </summary>
    static bool HoldsHeldContent(ClubRewardDisplay[] rewards) =>
        rewards.Any(row => PrizeTaxonomy.TryClassify(row?.ContentId, out var kind, out _) && IsHeld(kind));

    static bool IsHeld(WheelSpinPrizeKind kind) => kind switch
    {
        WheelSpinPrizeKind.SteeringWheel => ComingSoonNotice.HoldsStore(StoreIntent.SteeringWheels),
        WheelSpinPrizeKind.Hanger => ComingSoonNotice.HoldsStore(StoreIntent.Hangers),
        WheelSpinPrizeKind.Sticker => ComingSoonNotice.HoldsStore(StoreIntent.Stickers),
        _ => false,
    };

    static void ShowRows(Node[] rows, bool shown) => Array.ForEach(rows, row => row?.Active = shown);

    // So much Gold takes long to earn, so here too the player is asked before it goes.
    static void BuyOffer(string offerId)
    {
        // An unknown id is ignored. An affordable offer goes on to ClubItemPurchase, with Welcome
        // as the callback that plays the sound and lists the rewards.
        if (ClubStoreCatalog.FindOffer(offerId) is not { } offer) return;
        if (!ClubEconomy.CanAfford(offer.GoldPrice)) StoreNotices.HowToEarnGold("Not Enough Gold");
        else ClubItemPurchase.Show(
            offer, offer.DisplayName, offer.MarketingLabel, ClubRewardVisual.PictureOf(offer.ContentIds.FirstOrDefault()), Welcome, offer.Description);

        void Welcome()
        {
            UIAudio.Play(UICue.Purchase);
            StoreNotices.Show("Added to Garage", offer.DisplayName + " is yours.", ClubRewardVisual.Build(offer));
        }
    }

    void BuildDealCards()
    {
        ClearDealCards();
        // Recorded before the slot check, so that a page with missing slots logs its error once
        // for the day and not at each second's tick.
        catalogDay = StoryClock.DayIndex;
        if (!HasCompleteAuthoredSlots)
        {
            Log.Error("[Club Store] An authored offer slot or section reference is missing.");
            return;
        }

        List<ClubOffer> offers = OffersOfDay(ClubStoreCatalog.GoldOffers, catalogDay);
        ShowRows(garageRows, offers.Count > 0);
        // The second row needs a fourth offer; with three or fewer it is hidden whole.
        ShowRows(styleRows, offers.Count > CardsInRow);
        foreach (var (slot, card) in garageCards.Concat(styleCards).Index())
        {
            card.Node.Active = slot < offers.Count;
            if (!card.Node.Active) continue;
            card.Bind(offers[slot], BuyOffer);
            dealCards.Add(card);
        }
        // Cards and rows have just been switched on or off, and OnShow sets the scroll position
        // straight after, which needs the new content height.
        Layouts.RebuildNow(scroll.Content.Node);
    }

    void ClearDealCards()
    {
        foreach (ClubStoreDealCard card in dealCards) card.Unbind();
        dealCards.Clear();
    }
}

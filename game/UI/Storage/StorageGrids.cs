/*
 * Fill makes cards until there is one for each group, binds them in order and hides the rest, so
 * the number of cards never shrinks. The two grids below differ in what they bind: parts are
 * filtered first and load their pictures later, coupons are bound as they come.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Storage;

/// <summary>Cards that are made when a place is first needed, and after that only shown and hidden.</summary>
public abstract class StorageGrid<TCard> : Component where TCard : Component
{
    [Authored] protected Template cardTemplate;

    protected readonly List<TCard> cards = [];

    protected void Fill<TGroup>(IReadOnlyList<TGroup> groups, Action<TCard, TGroup> bind)
    {
        while (cards.Count < groups.Count) cards.Add(cardTemplate.Instantiate<TCard>(Node));
        foreach (var (index, card) in cards.Index())
        {
            // Going from five groups to three binds cards 0 to 2 again and hides 3 and 4, which
            // keep their old content.
            card.Node.Active = index < groups.Count;
            if (index < groups.Count) bind(card, groups[index]);
        }
    }
}

public sealed class StoragePartGrid : StorageGrid<StoragePartCard>
{
    public void Show(
        IEnumerable<StoragePartGroup> groups, Func<StoragePartGroup, bool> include, Func<StoragePartGroup, string> state,
        Action<StoragePartGroup> selected) => Fill([.. groups.Where(include)], (card, group) => card.Bind(group, state(group), selected));

    /// <summary>
    /// Needed after filling and after scrolling, since binding shows just the pictures that are
    /// already loaded. Hidden cards are passed over by the card itself.
    /// </summary>
    public void RefreshArtwork(UiRect viewport)
    {
        foreach (StoragePartCard card in cards) card.LoadArtworkIfVisible(viewport);
    }
}

public sealed class StorageCouponGrid : StorageGrid<CouponTicketView>
{
    public void Show(IReadOnlyList<StorageCouponGroup> groups, Action<StorageCouponGroup> selected) => Fill(groups, (card, group) =>
    {
        card.Bind(group.Category, group.Owned);
        card.SetAction(() => selected?.Invoke(group));
    });
}

/*
 * Puts goods on the shelf, either one shelf of the day's stock or a page of the catalogue. Both
 * entry points describe their content in a signature and pass Stock a function from slot to item
 * index. Stock rebuilds the rims when the signature differs or none is left standing, and
 * otherwise keeps them. In both cases it binds the price tags, and RearmStock then wakes the rims
 * and reports them to the caller.
 */
namespace Vantor.UI.Stores;

// Goods for sale. A shelf that is asked for what it holds already only wakes it up again.
public sealed partial class RimShelfController
{
    /// <summary>Shows one of the two shelves of the day's stock.</summary>
    /// <param name="onPlaced">Gets each rim and the index of its item.</param>
    /// <returns>How many rims stand on the shelf.</returns>
    public int PopulateDailyStock(
        IReadOnlyList<RetailStoreItem> items, IReadOnlyList<RimShopStockEntry> entries, int shelfIndex, Action<Node, int> onPlaced)
    {
        // Null entries match no shelf, and a null list gives an empty one.
        RimShopStockEntry[] own = [.. entries?.Where(entry => entry?.shelfIndex == shelfIndex) ?? []];
        // Two rims on shelf 0 give something like "daily/0|0:a|1:b". Prices are not part of it,
        // which is why Stock binds the tags even when the rims stay.
        string signature = $"daily/{shelfIndex}" + string.Concat(own.Select(entry => $"|{entry.slotIndex}:{entry.rimId}"));
        return Stock(signature, items, slot => FindDailyItemIndex(items, own, slot), "Daily Rim - ", hasPair: _ => false, onPlaced, null);
    }

    /// <summary>Shows an item to a slot, some with a second rim beside them, which is not counted.</summary>
    public int PopulateCatalogPage(IReadOnlyList<RetailStoreItem> items, int startIndex, Action<Node, int> onPlaced, Action<Node> onPairPlaced)
    {
        string signature = RetailStoreCatalog.PageSignature(items, startIndex, SlotCount);
        return Stock(signature, items, slot => startIndex + slot, "Shelf Rim - ", ShouldPairItem, onPlaced, onPairPlaced);
    }

    /// <summary>Always the same answer for one item, so that a page does not change between showings.</summary>
    public bool ShouldPairItem(int itemIndex) => secondWheelChance >= 1f || ShelfFittings.Chance(seed, itemIndex) < secondWheelChance;

    static int FindDailyItemIndex(IReadOnlyList<RetailStoreItem> items, RimShopStockEntry[] entries, int slot)
    {
        // If a slot's first entry names a rim that is not among the items, the next entry for that
        // slot is tried. With none left the result is -1, an empty slot.
        foreach (RimShopStockEntry entry in entries.Where(entry => entry.slotIndex == slot))
        {
            for (int i = 0; i < items?.Count; i++)
            {
                if (items[i] != null && Ids.SameIgnoringCase(items[i].Id, entry.rimId)) return i;
            }
        }
        return -1;
    }

    int Stock(
        string signature, IReadOnlyList<RetailStoreItem> items, Func<int, int> itemIndexAt, string prefix, Predicate<int> hasPair,
        Action<Node, int> onPlaced, Action<Node>? onPairPlaced)
    {
        // A shelf of cartons alone does not count as standing and is built again.
        bool standing = signature == stockedSignature && HasStandingStock;
        if (!standing) ClearRuntime();
        // Set after ClearRuntime, which resets it to null.
        stockedSignature = signature;
        for (int slot = 0; slot < SlotCount; slot++)
        {
            int index = itemIndexAt(slot);
            // An index of -1 or one past the end gives null, which hides the tag and leads to
            // cartons below.
            RetailStoreItem? item = items?.ElementAtOrDefault(index);
            BindPriceTag(slot, item);
            if (standing || SpawnPositions[slot] is not { } anchor) continue;
            if (item?.DisplayTemplate == null)
            {
                if (cartonTemplate != null) PlaceCartons(anchor);
                continue;
            }

            Node rim = PlaceItem(item, anchor, prefix + item.Id, default, default);
            // Keeps the scale as mounted, so that RearmStock can undo later changes to it.
            runtimePrimaries.Add(new StockedRim(rim, index, rim.LocalScale));
            if (hasPair(index)) runtimePairs.Add(PlaceItem(item, anchor, $"{rim.Name} (Pair)", secondWheelOffset, secondWheelRotationOffset));
        }
        return RearmStock(onPlaced, onPairPlaced);
    }

    void PlaceCartons(Node anchor)
    {
        // Placed under the shelf node rather than Holder, so the scale for rims does not apply to
        // cartons.
        Node placed = Copy(cartonTemplate, Node);
        ShelfFittings.Pose(placed, anchor, basePositionOffset, baseRotationOffset);
        cartons.Add(placed);
    }

    Node PlaceItem(RetailStoreItem item, Node anchor, string name, Vector3 extraOffset, Vector3 extraDegrees)
    {
        Node rim = Copy(item.DisplayTemplate!, Holder);
        rim.Name = name;
        Mount(rim, anchor, extraOffset, extraDegrees, Copy);
        // Runs after Mount, when the rim house already hangs under the rim.
        ApplyFactoryAppearance(rim, item.Id);
        return rim;
    }

    int RearmStock(Action<Node, int> onPlaced, Action<Node>? onPairPlaced)
    {
        // Rims destroyed since the last showing are dropped first, so they are neither touched nor
        // counted.
        runtimePrimaries.RemoveAll(static rim => !rim.Instance.IsAlive());
        foreach (var (rim, itemIndex, scale) in runtimePrimaries)
        {
            (rim.Active, rim.LocalScale) = (true, scale);
            // The callback must not restock or clear this shelf, as the list is being walked.
            onPlaced?.Invoke(rim, itemIndex);
        }
        // Also removes dead pairs from the list, so the loop below meets living ones.
        SetPairsVisible(true);
        foreach (Node pair in runtimePairs) onPairPlaced?.Invoke(pair);
        return runtimePrimaries.Count;
    }
}

/*
 * Finds, grants, fits, loosens, copies and discards the owned items in the current save. An item
 * sits on a car by carrying that car's id and a slot. GrantInternal and FitInternal change records
 * without saving, so that several steps can share one Commit, which saves and then raises Changed.
 * Car looks are left to ItemMoves, which builds on these steps and syncs the cars it touched
 * before it commits.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>Every part that the player owns, in storage or on a car. The inventory of each kind adds that kind's rules.</summary>
public static class ItemInventory
{
    public static event Action? Changed;

    public static IReadOnlyList<OwnedItemData> All => Items;
    public static int Count => Items.Count;

    /// <summary>
    /// Looked up on each use, so that the code works on the list of the save that is current, not
    /// on one kept from before.
    /// </summary>
    static List<OwnedItemData> Items => StorySave.Data.ownedItems;

    /// <summary>
    /// The id is passed in as an argument because a static lambda cannot capture it, which spares a
    /// closure on each lookup.
    /// </summary>
    public static OwnedItemData? Get(string? instanceId) =>
        string.IsNullOrEmpty(instanceId) ? null : All.FirstWhere(instanceId, static (item, id) => item.instanceId == id);

    public static int CountOf(ItemKind kind, string? definitionId) => string.IsNullOrEmpty(definitionId)
        ? 0
        : All.CountWhere((kind, definitionId), static (item, wanted) => item.Is(wanted.kind, wanted.definitionId));

    public static bool Owns(ItemKind kind, string definitionId) => CountOf(kind, definitionId) > 0;

    /// <summary>
    /// The list is new, so a caller may grant or discard while walking it, but the items in it are
    /// the save's own.
    /// </summary>
    public static List<OwnedItemData> OfKind(ItemKind kind) => Items.FindAll(item => item?.kind == kind);

    /// <summary>
    /// The slot tells apart places for the same kind, such as a hanger's two mounts.
    /// </summary>
    public static OwnedItemData? FittedTo(string? carInstanceId, ItemKind kind, int slot = 0) => All.FirstWhere(
        (carInstanceId, kind, slot), static (item, place) => item.kind == place.kind && item.SitsOn(place.carInstanceId, place.slot));

    public static List<OwnedItemData> AllFittedTo(string carInstanceId, ItemKind kind) =>
        AllOn(carInstanceId).FindAll(item => item.kind == kind);

    /// <summary>The first one in storage; without a definition, any of the kind.</summary>
    public static OwnedItemData? FirstFree(ItemKind kind, string? definitionId = null) => All.FirstWhere(
        (kind, definitionId), static (item, wanted) => !item.IsFitted && item.Is(wanted.kind, wanted.definitionId ?? item.definitionId));

    public static OwnedItemData? Grant(ItemKind kind, string? definitionId, ItemAcquisitionSource source, int paidPrice = 0)
    {
        if (string.IsNullOrWhiteSpace(definitionId)) return null;
        var item = GrantInternal(StorySave.Data, kind, definitionId, source, paidPrice);
        Commit();
        return item;
    }

    /// <summary>Leaves the commit to the caller. The stock rim is never an item.</summary>
    public static OwnedItemData? GrantInternal(
        StorySaveData data, ItemKind kind, string definitionId, ItemAcquisitionSource source, int paidPrice = 0)
    {
        if (kind == ItemKind.Rim && RimInventory.IsStockRimId(definitionId)) return null;
        var item = new OwnedItemData
        {
            instanceId = Guid.NewGuid().ToString("N"),
            kind = kind,
            definitionId = definitionId,
            fittedCarInstanceId = "",
            source = source,
            paidPrice = paidPrice,
            acquiredUtcTicks = StoryClock.NowUtcTicks,
        };
        data.ownedItems.Add(item);
        // Done here so that bought, adopted and cloned items all lift their lock, in the same
        // story as the item.
        ContentLocks.LiftItem(data, kind, definitionId);
        return item;
    }

    /// <summary>
    /// Does not sync a car's look. ItemMoves.Discard does that for a fitted item.
    /// </summary>
    public static bool Discard(string instanceId)
    {
        if (Get(instanceId) is not { } item) return false;
        Items.Remove(item);
        Commit();
        return true;
    }

    /// <summary>Returns the item that had to make room, which is in storage now.</summary>
    public static OwnedItemData? Fit(OwnedItemData item, string carInstanceId, int slot = 0)
    {
        var displaced = FitInternal(item, carInstanceId, slot);
        Commit();
        return displaced;
    }

    /// <summary>
    /// Null means that nothing had to make room, either because the place was empty or because
    /// nothing was done. ItemMoves.Move relies on these guards in a swap: if the item came from
    /// storage there is no former car, so the displaced one stays in storage.
    /// </summary>
    public static OwnedItemData? FitInternal(OwnedItemData? item, string carInstanceId, int slot = 0)
    {
        if (item == null || string.IsNullOrEmpty(carInstanceId) || item.SitsOn(carInstanceId, slot)) return null;
        // Looked up before the item moves in, since afterwards the search could return the item
        // itself.
        var displaced = FittedTo(carInstanceId, item.kind, slot);
        displaced?.Loosen();
        (item.fittedCarInstanceId, item.fittedSlot) = (carInstanceId, slot);
        return displaced;
    }

    public static void Unfit(OwnedItemData item)
    {
        if (item is not { IsFitted: true }) return;
        item.Loosen();
        Commit();
    }

    public static void UnfitAllFrom(string? carInstanceId)
    {
        var fitted = AllOn(carInstanceId);
        foreach (var item in fitted) item.Loosen();
        if (fitted.Count > 0) Commit();
    }

    public static void CloneFittedItems(string fromCarInstanceId, string toCarInstanceId)
    {
        // With the same car on both sides, each copy would push its original into storage.
        if (string.IsNullOrEmpty(toCarInstanceId) || fromCarInstanceId == toCarInstanceId) return;
        var originals = AllOn(fromCarInstanceId);
        foreach (var original in originals)
        {
            // The copy gets its own instanceId but keeps source and price. GrantInternal gives
            // null for a stock rim, which FitInternal and the settings loop let pass.
            var copy = GrantInternal(StorySave.Data, original.kind, original.definitionId, original.source, original.paidPrice);
            FitInternal(copy, toCarInstanceId, original.fittedSlot);
            foreach (var setting in original.settings) copy?.SetSetting(setting?.key, setting?.value);
        }
        if (originals.Count > 0) Commit();
    }

    public static void MarkStorageSeen(IEnumerable<string> instanceIds)
    {
        // Ids without an item drop out as nulls. The list is built before the marking, because a
        // lazy query would test storageSeen again, count 0 and skip the commit.
        List<OwnedItemData> unseen = [.. instanceIds.Select(Get).OfType<OwnedItemData>().Where(item => !item.storageSeen)];
        foreach (var item in unseen) item.storageSeen = true;
        if (unseen.Count > 0) Commit();
    }

    public static void Commit()
    {
        // Saving comes first, so listeners run after the save has been asked for.
        StorySave.Save();
        Changed.Raise();
    }

    /// <summary>The save's own record of an item. One kept across a rollback is only a copy, and changing it changes nothing.</summary>
    internal static OwnedItemData? Live(OwnedItemData? item, ItemKind kind) => item?.kind == kind ? Get(item.instanceId) : null;

    /// <summary>
    /// FindAll builds a separate list, which CloneFittedItems needs because it adds to ownedItems
    /// inside its loop.
    /// </summary>
    static List<OwnedItemData> AllOn(string? carInstanceId) =>
        Items.FindAll(item => item is { IsFitted: true } && item.fittedCarInstanceId == carInstanceId);
}

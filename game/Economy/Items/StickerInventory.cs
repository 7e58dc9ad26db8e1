/*
 * Tracks stickers as single copies, each with a finish, next to a lasting list of the ids that the
 * player has discovered. Buy and Grant add copies and TryConsume takes one away, but the
 * discovered list keeps the sticker in the picker after the last copy is gone. Free stickers skip
 * both: they count as owned and known without an item or an entry. Reconcile fills gaps in the
 * discovered list from stored copies and from decals on cars, and KnownDefinitions runs it before
 * building the picker's list.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The player's stickers. Placing one uses up a copy; a sticker once seen stays in the picker; free ones never run out.</summary>
public static class StickerInventory
{
    public const string FinishSettingKey = "finish";

    /// <summary>What the picker offers, in the catalogue's order.</summary>
    public static List<StickerDefinition> KnownDefinitions
    {
        get
        {
            Reconcile();
            var catalogue = ContentRegistry.Stickers;
            // OfType drops ids whose definition is gone, since their lookup gives null.
            var discovered = Discovered.Select(ContentRegistry.GetStickerById).OfType<StickerDefinition>();
            // Union removes doubles, so a free sticker that is also on the discovered list appears
            // once.
            return [.. discovered.Union(catalogue.Where(sticker => sticker.IsFree)).OrderBy(sticker => Array.IndexOf(catalogue, sticker))];
        }
    }

    public static List<StickerDefinition> OwnedDefinitions => KnownDefinitions;

    /// <summary>
    /// An absent list is created inside the save data itself, so that later additions land in the
    /// save.
    /// </summary>
    static List<string> Discovered => StorySave.Data.discoveredStickerIds ??= [];
    static List<string> Favorites => StorySave.Data.favoriteStickerIds ??= [];

    public static bool Owns(string stickerId) => Owns(ContentRegistry.GetStickerById(stickerId));

    public static bool Owns(StickerDefinition? sticker) => sticker != null && (sticker.IsFree || CountOf(sticker) > 0);

    public static int CountOf(StickerDefinition? sticker) => AvailableCount(sticker?.Id);

    public static int AvailableCount(string? stickerId) => ItemInventory.CountOf(ItemKind.Sticker, stickerId);

    /// <summary>
    /// The finish is resolved before counting, because IsCopyIn compares resolved ids. Both wanted
    /// values travel as one tuple to avoid a closure.
    /// </summary>
    public static int AvailableCount(string stickerId, string finishId) =>
        ItemInventory.All.CountWhere((stickerId, ResolveFinish(finishId)), IsCopyIn);

    public static bool IsCopyOf(OwnedItemData item, string stickerId) => item != null && item.Is(ItemKind.Sticker, stickerId);

    public static List<string> OwnedFinishes(string stickerId) =>
        [.. StickerFinishCatalog.All.Select(finish => finish.Id).Where(finishId => AvailableCount(stickerId, finishId) > 0)];

    public static string FinishOf(OwnedItemData item) => ResolveFinish(item?.GetSetting(FinishSettingKey));

    /// <summary>
    /// Turns an absent or stored id into the catalogue's own id, so that two finishes can be
    /// compared directly.
    /// </summary>
    public static string ResolveFinish(string? finishId) => StickerFinishCatalog.GetById(finishId).Id;

    public static void StampFinish(OwnedItemData item, string? finishId)
    {
        if (item == null) return;
        // The stored form comes from StoredId and may differ from the id asked for, so read it
        // through FinishOf and not from the raw setting.
        item.SetSetting(FinishSettingKey, StickerFinishCatalog.StoredId(finishId));
        ItemInventory.Commit();
    }

    /// <summary>
    /// Owning a copy is enough, even before Reconcile has put the id on the list.
    /// </summary>
    public static bool HasDiscovered(string stickerId) =>
        !string.IsNullOrWhiteSpace(stickerId) && (IsFree(stickerId) || Discovered.Contains(stickerId) || AvailableCount(stickerId) > 0);

    /// <summary>Leaves the commit to the caller.</summary>
    public static void Discover(string stickerId)
    {
        if (!string.IsNullOrWhiteSpace(stickerId) && !IsFree(stickerId) && !Discovered.Contains(stickerId)) Discovered.Add(stickerId);
    }

    public static OwnedItemData? Grant(StickerDefinition? sticker, string? finishId, ItemAcquisitionSource source, int paidPrice = 0)
    {
        if (sticker == null) return null;
        // Comes before StampFinish, whose commit then covers the discovery, the copy and its
        // finish.
        Discover(sticker.Id);
        var copy = ItemInventory.GrantInternal(StorySave.Data, ItemKind.Sticker, sticker.Id, source, paidPrice)!;
        StampFinish(copy, finishId);
        return copy;
    }

    /// <summary>Several copies are one purchase: coupons and Gold cover them together, as the price was shown.</summary>
    public static OwnedItemData? Buy(StickerDefinition sticker, string finishId, int coupons = 0, int approvedGold = 0, int copies = 1)
    {
        finishId = ResolveFinish(finishId);
        if (copies < 1 || sticker is not { IsPurchasable: true } || !ContentLocks.IsUnlocked(sticker)) return null;
        // The finish has its own level requirement, apart from the lock on the sticker.
        if (!ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForStickerFinish(finishId))) return null;
        int price = StoryPricing.StickerPrice(sticker, finishId);
        // One payment covers the whole lot, but each copy records the price of a single one: 3
        // copies at 200 cost 600, and each stores 200.
        return new ItemSale(CouponCategory.Sticker, CurrencyFlow.Stickers, sticker.Id, price * copies).Close(coupons, approvedGold, () =>
        {
            // Starts at 1 because the return below grants the last copy: with 3 copies the loop
            // runs twice.
            for (int extra = 1; extra < copies; extra++) Grant(sticker, finishId, ItemAcquisitionSource.Store, price);
            return Grant(sticker, finishId, ItemAcquisitionSource.Store, price);
        });
    }

    /// <summary>Uses up the newest copy in this finish.</summary>
    public static bool TryConsume(string stickerId, string finishId)
    {
        if (IsFree(stickerId)) return true;
        // The newest copy is the last match in the list, so this relies on new items being added
        // at the end.
        if (StorySave.Data.ownedItems.FindLast(item => IsCopyIn(item, (stickerId, ResolveFinish(finishId)))) is not { } copy) return false;
        // Done before the copy goes: afterwards Reconcile could no longer find the sticker in
        // storage.
        Discover(stickerId);
        return ItemInventory.Discard(copy.instanceId);
    }

    public static bool ReturnsWhenRemoved(string stickerId) => ContentRegistry.GetStickerById(stickerId) is { IsLimited: true };

    /// <summary>
    /// Only limited stickers come back, as a new copy with the source WithCar; for others this
    /// returns false and grants nothing.
    /// </summary>
    public static bool ReturnFromCar(string stickerId, string finishId) =>
        ReturnsWhenRemoved(stickerId) && Grant(ContentRegistry.GetStickerById(stickerId), finishId, ItemAcquisitionSource.WithCar) != null;

    public static bool IsFavorite(string stickerId) => !string.IsNullOrEmpty(stickerId) && Favorites.Contains(stickerId);

    public static bool ToggleFavorite(string stickerId)
    {
        if (string.IsNullOrEmpty(stickerId)) return false;
        bool favorite = Favorites.Toggle(stickerId);
        StorySave.Save();
        return favorite;
    }

    public static void Reconcile() => ItemMoves.Reconcile(Reconcile);

    /// <summary>Discovers every sticker that lies in storage or sticks on a car.</summary>
    public static bool Reconcile(StorySaveData data)
    {
        if (data == null) return false;
        var stored = data.ownedItems.Where(item => item?.kind == ItemKind.Sticker).Select(item => item.definitionId);
        var placed = data.ownedCars.SelectMany(DecalsOn).Select(decal => decal.StickerId);
        // Except drops known ids and doubles. The result is copied into a list because the query
        // reads discoveredStickerIds, which is extended below.
        List<string> unseen = [.. stored.Concat(placed).Except(data.discoveredStickerIds ??= [])];
        // Removes free stickers, which need no entry, and ids without a definition.
        unseen.RemoveAll(id => ContentRegistry.GetStickerById(id) is not { IsFree: false });
        data.discoveredStickerIds.AddRange(unseen);
        return unseen.Count > 0;
    }

    internal static List<DecalPlacement> DecalsOn(OwnedCarData car)
    {
        if (CarInventory.DefinitionOf(car) is not { } model) return [];
        // GetDecals is given only the model, so the scope has to name this very car while the
        // decals are read.
        using var scope = CarLoadoutKey.Use(car);
        return GarageCustomizationStore.GetDecals(model);
    }

    static bool IsFree(string stickerId) => ContentRegistry.GetStickerById(stickerId) is { IsFree: true };

    static bool IsCopyIn(OwnedItemData item, (string StickerId, string FinishId) wanted) =>
        IsCopyOf(item, wanted.StickerId) && FinishOf(item) == wanted.FinishId;
}

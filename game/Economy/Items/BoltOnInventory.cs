/*
 * Manages spoilers and exhausts as owned items that lie in storage or are fitted to a car. Buy and
 * Grant only add an item; Fit and RemoveFrom move it through the ItemMoves of its kind. What a car
 * wears is also kept in the garage customization: Sync writes it there from the inventory, while
 * Reconcile goes the other way and makes items for worn parts that have none. Factory parts exist
 * only in the car's definition, so Reconcile passes over them.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The player's spoilers and exhausts. Those that a car left the factory with are never items.</summary>
public static class BoltOnInventory
{
    /// <summary>
    /// Each mover gets a callback that syncs its own kind, by the car's instance id.
    /// </summary>
    static readonly ItemMoves Spoilers = new(ItemKind.Spoiler, car => Sync(car, ItemKind.Spoiler));
    static readonly ItemMoves Exhausts = new(ItemKind.Exhaust, car => Sync(car, ItemKind.Exhaust));

    /// <summary>The copies of one part: all of them, those in storage, and those on cars other than the one asked about.</summary>
    public readonly record struct CopyCount(int Total, int Free, int OnOtherCars);

    public static List<OwnedItemData> Owned
    {
        get
        {
            // Reconciling first puts worn parts that had no item yet on the list. The result is a
            // new list, spoilers before exhausts.
            Reconcile();
            return [.. ItemInventory.OfKind(ItemKind.Spoiler), .. ItemInventory.OfKind(ItemKind.Exhaust)];
        }
    }

    public static bool IsBoltOn(ItemKind kind) => kind is ItemKind.Spoiler or ItemKind.Exhaust;

    public static CurrencyFlow Flow(ItemKind kind) => kind == ItemKind.Spoiler ? CurrencyFlow.Spoiler : CurrencyFlow.Exhaust;

    public static int Price(ItemKind kind) => kind == ItemKind.Spoiler ? EconomyFormulas.SpoilerPrice : EconomyFormulas.ExhaustPrice;

    public static ExhaustDefinition? StockExhaust(CarDefinition? car) => FactoryParts.Exhaust(car);

    /// <summary>
    /// A blank id counts as stock, so after a false answer the id is known to hold text.
    /// </summary>
    public static bool IsStock(CarDefinition? car, ItemKind kind, [NotNullWhen(false)] string? definitionId) =>
        string.IsNullOrEmpty(definitionId) || definitionId == (kind == ItemKind.Exhaust ? StockExhaust(car)?.Id : car?.StockSpoiler?.Id);

    public static bool FitsCar(ItemKind kind, string? definitionId, OwnedCarData car) =>
        FitsCar(kind, definitionId, CarInventory.DefinitionOf(car));

    /// <summary>
    /// Only spoilers can fail to fit. An unknown spoiler id or a missing car also gives true, so
    /// this does not prove that the part exists.
    /// </summary>
    public static bool FitsCar(ItemKind kind, string? definitionId, CarDefinition? car) =>
        kind != ItemKind.Spoiler || car == null || (ContentRegistry.GetSpoilerById(definitionId)?.HasFitOn(car) ?? true);

    /// <summary>
    /// Falls back to the raw id when the registry no longer knows the part.
    /// </summary>
    public static string? DisplayName(OwnedItemData item) => item == null ? null : NameOf(item.kind, item.definitionId) ?? item.definitionId;

    public static OwnedItemData? FittedItem(OwnedCarData car, ItemKind kind) => ItemInventory.FittedTo(car?.instanceId, kind);

    public static OwnedCarData? HolderOf(OwnedItemData item) => ItemMoves.HolderOf(item);

    public static int CountOf(ItemKind kind, string definitionId) => ItemInventory.CountOf(kind, definitionId);

    /// <summary>
    /// Copies on the car asked about are in Total only. With one in storage, one on this car and
    /// one on another, the result is 3, 1 and 1.
    /// </summary>
    public static CopyCount Count(ItemKind kind, string definitionId, OwnedCarData? car) => string.IsNullOrEmpty(definitionId)
        ? default
        : new(
            Total: CountOf(kind, definitionId),
            Free: ItemInventory.All.CountWhere((kind, definitionId), IsLoose),
            OnOtherCars: ItemInventory.All.CountWhere((kind, definitionId, car), IsOnOtherCar));

    public static OwnedItemData? FirstLoose(ItemKind kind, string definitionId) =>
        ItemInventory.All.FirstWhere((kind, definitionId), IsLoose);

    public static OwnedItemData? FirstOnOtherCar(ItemKind kind, string definitionId, OwnedCarData? car) =>
        ItemInventory.All.FirstWhere((kind, definitionId, car), IsOnOtherCar);

    /// <summary>
    /// Fills the caller's list, dropping what it held before.
    /// </summary>
    public static void OtherHolders(ItemKind kind, string definitionId, OwnedCarData car, List<OwnedItemData> holders)
    {
        holders.Clear();
        holders.AddRange(ItemInventory.OfKind(kind).Where(item => IsOnOtherCar(item, (kind, definitionId, car))));
    }

    /// <summary>
    /// The kind must be checked before MovesOf, which treats everything but a spoiler as an
    /// exhaust.
    /// </summary>
    public static bool Fit(OwnedItemData item, OwnedCarData car) =>
        item != null && IsBoltOn(item.kind) && FitsCar(item.kind, item.definitionId, car) && MovesOf(item.kind).Fit(item, car);

    /// <summary>Puts the factory's part back. True when an item was fitted.</summary>
    public static bool RemoveFrom(OwnedCarData car, ItemKind kind) => car != null && IsBoltOn(kind) && MovesOf(kind).Remove(car);

    public static void SetNoSpoiler(OwnedCarData? car)
    {
        if (car == null) return;
        // Removal comes first because Sync, the mover's callback, writes the same spoiler key and
        // could overwrite a choice stored earlier.
        RemoveFrom(car, ItemKind.Spoiler);
        GarageCustomizationStore.SetSpoilerIdForKey(ItemMoves.KeyOf(car), "");
    }

    public static void Sync(string carInstanceId, ItemKind kind)
    {
        if (string.IsNullOrEmpty(carInstanceId)) return;
        string key = CarLoadoutKey.ForInstance(carInstanceId);
        // The fitted item decides what is written, whatever the customization held before; without
        // one, the stored part is cleared.
        string? fittedId = ItemInventory.FittedTo(carInstanceId, kind)?.definitionId;
        if (kind == ItemKind.Spoiler) GarageCustomizationStore.SetSpoilerIdForKey(key, fittedId);
        if (kind == ItemKind.Exhaust) GarageCustomizationStore.SetExhaustIdForKey(key, fittedId ?? "");
    }

    public static OwnedItemData? Grant(ItemKind kind, string definitionId, ItemAcquisitionSource source, int paidPrice = 0) =>
        IsBoltOn(kind) ? ItemInventory.Grant(kind, definitionId, source, paidPrice) : null;

    /// <summary>The part goes to storage. A wing made for certain cars is sold only for a car that it fits.</summary>
    public static OwnedItemData? Buy(ItemKind kind, string definitionId, int coupons = 0, CarDefinition? forCar = null, int approvedGold = 0)
    {
        // Checked before the sale is set up, so a part that is locked, unknown or unfit costs
        // nothing.
        if (!IsForSale(kind, definitionId, forCar)) return null;
        // The item records the full list price as paid, even when coupons lower the cost. The
        // grant is handed to the sale as a callback, so it is not made here directly.
        return new ItemSale(CouponCategory.BodyPart, Flow(kind), definitionId, Price(kind))
            .Close(coupons, approvedGold, () => Grant(kind, definitionId, ItemAcquisitionSource.Store, Price(kind)));
    }

    public static void Reconcile() => ItemMoves.Reconcile(Reconcile);

    /// <summary>
    /// Returns true when at least one item was adopted.
    /// </summary>
    public static bool Reconcile(StorySaveData data)
    {
        bool changed = false;
        foreach (var car in data.ownedCars.Where(car => !string.IsNullOrEmpty(car?.instanceId)))
        {
            var (model, key) = (CarInventory.DefinitionOf(car), ItemMoves.KeyOf(car));
            // The |= operator does not short-circuit, so the spoiler is still checked after an
            // exhaust was adopted.
            changed |= ReconcileOne(data, car, model, ItemKind.Exhaust, GarageCustomizationStore.GetExhaustIdForKey(key));
            changed |= ReconcileOne(data, car, model, ItemKind.Spoiler, GarageCustomizationStore.GetSpoilerIdForKey(key));
        }
        return changed;
    }

    static bool ReconcileOne(StorySaveData data, OwnedCarData car, CarDefinition? model, ItemKind kind, string? wornId)
    {
        // Nothing to adopt when the car wears a factory part or one that the registry does not
        // know.
        if (IsStock(model, kind, wornId) || NameOf(kind, wornId) == null) return false;
        // A car that already has an item of this kind is left alone, so repeated runs do not add
        // copies.
        if (!MovesOf(kind).CarsWithout(data).Contains(car) || !FitsCar(kind, wornId, model)) return false;
        MovesOf(kind).Adopt(data, car, wornId);
        return true;
    }

    /// <summary>
    /// Without a car, a car-exclusive spoiler is not for sale; with one, the spoiler must have a
    /// fit on it. Exhausts ignore the car.
    /// </summary>
    static bool IsForSale(ItemKind kind, string definitionId, CarDefinition? forCar) => kind switch
    {
        ItemKind.Exhaust => ContentRegistry.GetExhaustById(definitionId) is { } exhaust && ContentLocks.IsUnlocked(exhaust),
        ItemKind.Spoiler => ContentRegistry.GetSpoilerById(definitionId) is { } spoiler && ContentLocks.IsUnlocked(spoiler)
            && (forCar == null ? !spoiler.CarExclusive : spoiler.HasFitOn(forCar)),
        _ => false,
    };

    /// <summary>
    /// Null also means that the part is unknown, which ReconcileOne uses as its test.
    /// </summary>
    static string? NameOf(ItemKind kind, string? definitionId) => kind switch
    {
        ItemKind.Exhaust => ContentRegistry.GetExhaustById(definitionId)?.DisplayName,
        ItemKind.Spoiler => ContentRegistry.GetSpoilerById(definitionId)?.DisplayName,
        _ => null,
    };

    static ItemMoves MovesOf(ItemKind kind) => kind == ItemKind.Spoiler ? Spoilers : Exhausts;

    static bool IsLoose(OwnedItemData item, (ItemKind Kind, string Id) part) => item.Is(part.Kind, part.Id) && HolderOf(item) == null;

    /// <summary>
    /// Cars are compared by instance id. Without a car to exclude, a copy on any car that has an
    /// instance id counts.
    /// </summary>
    static bool IsOnOtherCar(OwnedItemData item, (ItemKind Kind, string Id, OwnedCarData? Car) part) =>
        item.Is(part.Kind, part.Id) && HolderOf(item) is { } holder && holder.instanceId != part.Car?.instanceId;
}

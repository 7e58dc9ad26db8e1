/*
 * Sells a car for Silver and keeps it as a SoldCarData until its buyback time is over. Sell moves
 * the car from the owned to the sold list together with its parts, or strips them into storage
 * first; its look and build stay stored under its instance id. Buyback pays and puts car and parts
 * back under that same id. SoldCars and Buyback call PurgeExpired first, which drops entries that
 * are too old and only then forgets the stored look and build.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>Sells an owned car, whole or stripped of its parts, and for a day lets the player buy it back.</summary>
public static partial class CarSale
{
    /// <summary>
    /// At least one hour, even when the tuning says 0.
    /// </summary>
    public static int BuybackHours => Math.Max(1, EconomyFormulas.Spec.resale.BuybackHours);

    /// <summary>The cars that can still be bought back, newest sale first.</summary>
    public static List<SoldCarData> SoldCars
    {
        get
        {
            PurgeExpired();
            // The sort is stable, so reversing first puts the later of two sales with the same
            // time in front.
            return [.. Enumerable.Reverse(Sold).OrderByDescending(sold => sold.soldUtcTicks)];
        }
    }

    static List<SoldCarData> Sold => StorySave.Data.soldCars ??= [];

    public static bool CanSell(OwnedCarData car, out string? reason)
    {
        // The order decides which reason is shown: a player whose only car is the starter reads
        // about the story car, not about needing a second one. The count is checked last, and it
        // guarantees that a car is left to drive after the sale.
        reason = CarInventory.GetByInstanceId(car?.instanceId) switch
        {
            null => "This car is not in your garage.",
            { source: CarAcquisitionSource.Starter } => "This is your story car. It stays with you and can't be sold.",
            _ when CarInventory.Count < 2 => "You need another car that runs before you can sell this one.",
            _ => null,
        };
        return reason == null;
    }

    /// <summary>The Silver paid, or -1 when the car cannot be sold.</summary>
    public static int Sell(OwnedCarData car, bool stripped)
    {
        if (!CanSell(car, out _)) return -1;
        using var scope = SaveCoordinator.BeginMutation(SaveReason.CarSale);
        // Detach removes by reference, so the stored object is needed, even if the caller passed
        // another one with the same id.
        car = CarInventory.GetByInstanceId(car.instanceId)!;
        // Quoted before stickers and parts come off, while the car still carries all that the
        // price is based on.
        var quote = QuoteFor(car)!;
        var sold = new SoldCarData { car = car, stripped = stripped, salePrice = quote.Total(stripped) };
        sold.soldUtcTicks = StoryClock.NowUtcTicks;

        ReturnLimitedStickers(car, CarInventory.DefinitionOf(car));
        // Such rims are missing from the quote's looks, so a whole sale would leave them fitted to
        // a car that is gone.
        if (RimInventory.IsGrantedOnly(RimInventory.FittedItem(car))) RimInventory.RemoveFrom(car);
        if (stripped) Strip(car);
        else SendLooksAlong(quote, sold);

        Sold.Add(sold);
        // Detach keeps the stored look and build, which RemoveCar would forget, and picks another
        // active car if this one was active.
        CarInventory.Detach(car);
        StoryEconomy.AddCash(sold.salePrice, CurrencyFlow.CarSale, car.carId);
        EconomyTelemetry.CarSold(car, stripped, sold.salePrice);
        scope.Complete();
        return sold.salePrice;
    }

    public static void ReturnLimitedStickers(OwnedCarData? car, CarDefinition? def)
    {
        if (def == null) return;
        using var scope = CarLoadoutKey.Use(car);
        // The predicate does the work: ReturnFromCar is asked once for each decal, and those it
        // accepts leave the car. The list is written back only if one did. The scope makes the
        // store answer for this car and not for another of the same model.
        var decals = GarageCustomizationStore.GetDecals(def);
        if (decals.RemoveAll(decal => StickerInventory.ReturnFromCar(decal.StickerId, decal.Finish)) > 0)
            GarageCustomizationStore.SetDecals(def, decals);
    }

    /// <summary>
    /// With 24 buyback hours, a car sold 23 hours ago has 1 hour left. One sold 30 hours ago would
    /// have -6, which is raised to zero, the value that PurgeExpired takes as expired.
    /// </summary>
    public static TimeSpan TimeLeft(SoldCarData sold) => sold == null
        ? TimeSpan.Zero
        : TimeSpan.FromTicks(Math.Max(0, sold.soldUtcTicks + BuybackHours * TimeSpan.TicksPerHour - StoryClock.NowUtcTicks));

    public static int BuybackPrice(SoldCarData sold) => sold == null ? 0 : EconomyFormulas.BuybackPrice(sold.salePrice);

    /// <summary>Lets go of the cars whose time is up, with their looks and the parts that were sold on them.</summary>
    public static void PurgeExpired()
    {
        // Broken entries without a car are dropped along with the expired ones. When there are
        // none, no transaction is opened and nothing is saved.
        if (Sold.FindAll(sold => sold?.car == null || TimeLeft(sold) == TimeSpan.Zero) is not { Count: > 0 } expired) return;
        SaveCoordinator.Transact(SaveReason.Story, () =>
        {
            Sold.RemoveAll(expired.Contains);
            foreach (var car in expired.Select(sold => sold?.car))
            {
                CarLoadoutKey.ForgetLoadout(car);
                // Sold looks vanish with their entry. Items that were not in the quote stayed in
                // the save under the car's id, and are freed now that it cannot come back.
                ItemInventory.UnfitAllFrom(car?.instanceId);
            }
            StorySave.Save();
        });
    }

    public static bool Buyback(SoldCarData sold, int approvedGold = 0)
    {
        PurgeExpired();
        // An expired sale was just purged, so an entry still held by an open screen is refused
        // here.
        if (!Sold.Contains(sold)) return false;
        int price = BuybackPrice(sold);
        return SaveCoordinator.Transact(SaveReason.Buyback, () =>
        {
            // Payment comes first: when it is refused, the sold entry, the items and the garage
            // are as they were.
            if (!SilverCover.TrySpend(price, CurrencyFlow.CarBuyback, sold.car.carId, approvedGold)) return false;
            Sold.Remove(sold);
            // Empty after a stripped sale; those parts are in storage already and are not fitted
            // again.
            StorySave.Data.ownedItems.AddRange(sold.items);
            CarInventory.Restore(sold.car);
            ItemInventory.Commit();
            EconomyTelemetry.CarBoughtBack(sold.car, price, sold.stripped);
            return true;
        });
    }

    static void Strip(OwnedCarData car)
    {
        RimInventory.RemoveFrom(car);
        SteeringWheelInventory.RemoveFrom(car);
        GaugeFaceInventory.RemoveFrom(car);
        foreach (var mount in HangerInventory.Mounts) HangerInventory.RemoveFrom(car, mount);
        BoltOnInventory.RemoveFrom(car, ItemKind.Exhaust);
        // A car that goes without a wing comes back without one.
        if (BoltOnInventory.FittedItem(car, ItemKind.Spoiler) != null) BoltOnInventory.RemoveFrom(car, ItemKind.Spoiler);
    }

    // The parts keep the car's id, so they sit on it again the moment it comes back.
    static void SendLooksAlong(Quote quote, SoldCarData sold)
    {
        foreach (var line in quote.Looks)
        {
            // An item joins the sale only if it really left the player's storage, so it cannot be
            // in both lists.
            if (StorySave.Data.ownedItems.Remove(line.Item)) sold.items.Add(line.Item);
        }
        ItemInventory.Commit();
    }
}

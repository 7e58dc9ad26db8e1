/*
 * Reports cars bought, sold and bought back through Emit, and skips a null car. The number of cars
 * owned is read at the call, not at the commit, so it depends on whether the caller has changed
 * the inventory yet.
 */
using Vantor.Story;

namespace Vantor.Economy;

public static partial class EconomyTelemetry
{
    public static void CarAcquired(OwnedCarData car)
    {
        if (car == null) return;
        Emit("car_acquired", F("car_id", car.carId), F("source", car.source), F("paid_silver", car.paidSilver),
            F("paid_gold", car.paidGold), F("reference_price", car.referencePrice), F("cars_owned", CarInventory.Count));
    }

    public static void CarSold(OwnedCarData car, bool stripped, int price)
    {
        if (car == null) return;
        // A car without an acquisition time reports -1 days, which no real age is mistaken for;
        // one owned for 36 hours reports 1.5.
        double days = car.acquiredUtcTicks > 0 ? TimeSpan.FromTicks(StoryClock.NowUtcTicks - car.acquiredUtcTicks).TotalDays : -1;
        Emit("car_sold", F("car_id", car.carId), F("source", car.source), F("stripped", stripped), F("price", price),
            F("paid_silver", car.paidSilver), F("paid_gold", car.paidGold), F("reference_price", car.referencePrice),
            F("upgrade_silver", car.upgradeSilverSpent), F("days_owned", Math.Round(days, 2)), F("cars_owned", CarInventory.Count));
    }

    public static void CarBoughtBack(OwnedCarData car, int price, bool stripped)
    {
        if (car != null) Emit("car_bought_back", F("car_id", car.carId), F("price", price), F("stripped", stripped));
    }
}

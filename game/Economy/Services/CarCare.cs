/*
 * Prices and removes dirt, scratches and rust on a car. QuoteFor reads the wear from
 * GarageCustomizationStore and is the one source of prices, on which Needs, CanAfford and
 * TryDetail all build. TryDetail takes payment and then cleans, while Repainted cleans without
 * charge and without raising Serviced. The class keeps no wear of its own.
 */
namespace Vantor.Economy;

/// <summary>The wash and the body shop.</summary>
public static class CarCare
{
    public const int WashPrice = 100;
    public const int BodyworkBasePrice = 80;
    public const int BodyworkPricePerDamage = 160;
    public const float DirtWorthWashing = 0.02f;
    public const float DamageWorthFixing = 0.02f;

    public readonly record struct Quote(int Wash, int Bodywork)
    {
        public int Total => Wash + Bodywork;
    }

    /// <summary>Raised after a detailing that was paid for.</summary>
    public static event Action<CarDefinition>? Serviced;

    public static bool NeedsWash(VehicleWearSettings wear) => wear.Max(VehicleWearKind.Dirt) > DirtWorthWashing;

    /// <summary>
    /// The highest value decides whether work is due, while QuoteFor prices it by the averages. One
    /// bad spot is enough to make a car need the body shop.
    /// </summary>
    public static bool NeedsBodywork(VehicleWearSettings wear) =>
        Math.Max(wear.Max(VehicleWearKind.Scratches), wear.Max(VehicleWearKind.Rust)) > DamageWorthFixing;

    /// <summary>
    /// This works because either job, once due, has a price above zero. A null car gets an empty
    /// quote and so needs nothing.
    /// </summary>
    public static bool Needs(CarDefinition car) => Price(car) > 0;

    public static bool IsSpotless(CarDefinition car) => !Needs(car);

    public static int Price(CarDefinition car) => QuoteFor(car).Total;

    public static bool CanAfford(CarDefinition car) => StoryEconomy.CanAfford(Price(car));

    public static Quote QuoteFor(CarDefinition car)
    {
        if (car == null) return default;
        var wear = GarageCustomizationStore.GetVehicleWear(car);
        float damage = wear.Average(VehicleWearKind.Scratches) + wear.Average(VehicleWearKind.Rust);
        // Averages of 0.3 scratches and 0.2 rust give 80 + 0.5 * 160 = 160 for bodywork, and 260
        // with a wash.
        return new(
            Wash: NeedsWash(wear) ? WashPrice : 0,
            Bodywork: NeedsBodywork(wear) ? BodyworkBasePrice + Amounts.Nearest(damage * BodyworkPricePerDamage, 10) : 0);
    }

    public static bool TryDetail(CarDefinition car) => Needs(car) && SaveCoordinator.Transact(SaveReason.PaidCustomization, () =>
    {
        // Payment comes first, so a refusal leaves the wear as it was.
        if (!StoryEconomy.TrySpend(Price(car), CurrencyFlow.CarCare, car.Id)) return false;
        RemoveWear(car);
        // Listeners hear of the service only after the commit, not while the transaction is still
        // open.
        SaveCoordinator.AfterCommit(() => Serviced.Raise(car));
        return true;
    });

    /// <summary>New paint covers all dirt and damage, for nothing.</summary>
    public static void Repainted(CarDefinition car)
    {
        if (car != null && GarageCustomizationStore.GetVehicleWear(car).HasAnyWear) RemoveWear(car);
    }

    /// <summary>
    /// Removes all three kinds, including one too slight to be charged for; other kinds of wear
    /// stay.
    /// </summary>
    static void RemoveWear(CarDefinition car) => GarageCustomizationStore.SetVehicleWear(car, GarageCustomizationStore.GetVehicleWear(car)
        .Without(VehicleWearKind.Dirt).Without(VehicleWearKind.Scratches).Without(VehicleWearKind.Rust));
}

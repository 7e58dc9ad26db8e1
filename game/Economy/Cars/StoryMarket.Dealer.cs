/*
 * Offers each model new for Gold, in one factory trim, and sells it. DealerTrims builds the trim
 * with the current price, and TryBuyDealer checks that price again, takes the Gold, adds the car
 * and dresses it as the trim showed, in one transaction.
 */
namespace Vantor.Economy;

/// <summary>A new car as the dealer offers it.</summary>
public sealed class DealerTrim
{
    public required CarDefinition car;
    public required string name;
    public PaintColor color;
    public PaintPreset preset;
    public WheelDefinition? wheel;
    public int price;    // Gold
}

public static partial class StoryMarket
{
    public static IReadOnlyList<CarDefinition> DealerCars => ContentRegistry.Cars;

    public static int DealerGoldPrice(CarDefinition car) => EconomyFormulas.GoldDealerPrice(StoryPricing.DealerPrice(car));

    public static List<DealerTrim> DealerTrims(CarDefinition car) => car == null ? [] :
    [
        new()
        {
            // The wheel made for the dealer goes before the stock wheel, and the default wheel
            // stands in when the car has neither.
            car = car,
            name = "FACTORY",
            color = car.StockPaintColor,
            preset = car.StockPaint,
            wheel = car.DealerWheel ?? car.StockWheel ?? SafeFirstWheel,
            price = DealerGoldPrice(car),
        },
    ];

    /// <summary>Refused when the trim's price is no longer the dealer's.</summary>
    public static bool TryBuyDealer(DealerTrim trim)
    {
        if (trim?.car == null || trim.price <= 0 || trim.price != DealerGoldPrice(trim.car)) return false;
        return SaveCoordinator.Transact(SaveReason.DealerPurchase, () =>
        {
            // Gold is taken before the car is added, so a refusal leaves the garage untouched.
            if (!ClubEconomy.TrySpendGold(trim.price, CurrencyFlow.DealerCar, trim.car.Id)) return false;
            var car = CarInventory.AddCar(trim.car.Id, CarAcquisitionSource.GoldDealer, paidGold: trim.price);
            // The look is stored per car, so it can be applied only once AddCar has made the
            // instance.
            ApplyCosmetics(car, trim.car, trim.color.Id, trim.preset.Id, trim.wheel?.Id, VehicleWearSettings.Clean);
            return true;
        });
    }
}

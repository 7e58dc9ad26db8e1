/*
 * Turns a garage item into the CardVisual that its card shows. Describe picks by item type and
 * hands the longer cases to the Describe methods below, which start from a name and art and add
 * price, lock level, specs or preview. Car and part names go through Capitals, and rim names also
 * through a split that separates a brand logo from the label. The result depends on the current
 * selection and the inventory, so it has to be made again when those change.
 */
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

public sealed partial class GarageScreenView
{
    /// <summary>
    /// A missing car, or one whose definition is not found, is called THE OTHER CAR.
    /// </summary>
    public static string CarName(OwnedCarData? car) =>
        Capitals(CarInventory.DefinitionOf(car)?.DisplayName ?? TheOtherCar);

    static string TheOtherCar => Text(LocKey.UiGaragePopupOtherCar, "THE OTHER CAR");

    // Of two cars of one model, the name means the one that is worked on.
    string HolderName(OwnedCarData? holder) => holder?.carId == InventoryOwnedCar?.carId ? TheOtherCar : CarName(holder);

    string OnCar(OwnedCarData? holder) =>
        LocalizationService.Format(LocKey.UiGarageCardOnCar, "ON {car}", new { car = HolderName(holder) });

    static string Capitals(string? name) => (name ?? "-").ToUpperInvariant();

    static string? OneLine(string text) => text?.Replace('\n', ' ');

    /// <summary>
    /// Arm order matters for PerfSlotEntry: a slot that still chooses a path must be caught first,
    /// as the next arm takes Next for granted. BuildPerformanceItems lists only slots that have
    /// one.
    /// </summary>
    CardVisual Describe(object item) => item switch
    {
        OwnedCarData owned => DescribeOwned(owned),
        SoldCarEntry entry => DescribeSold(entry),
        StarterOfferEntry { Offer: var offer } =>
            new(Capitals(offer.Car?.DisplayName), Header: "NEW GAME OFFER") { PreviewRequest = PhotoOf(offer) },
        BotDriverEntry entry => new(Capitals(entry.Driver.DisplayName), Header: "SELECT DRIVER"),
        BotCarEntry { Car: var car } => new(Capitals(car.DisplayName), Header: "BOT RIDE") { PreviewCar = car },
        SplashCarEntry { Car: var car } => new(Capitals(car.DisplayName), Header: "SPLASH CAR")
        {
            PreviewRequest = IsSelected(item) ? PhotoOf(SplashDisplayCar.Authored) : null,
            PreviewCar = IsSelected(item) ? null : car,
        },
        CategoryEntry entry => new(entry.Label),

        PerfUpgradeEntry entry => DescribeUpgrade(entry.Part),
        PerfSlotEntry { ChoosesPath: true } entry => new(Text(LocKey.UiGaragePerfChoosePath, "CHOOSE ENGINE PATH"), entry.Current?.Icon),
        PerfSlotEntry entry => DescribeUpgrade(entry.Next!),
        PerfConvertEntry entry => new(
            LocalizationService.Format(
                LocKey.UiGaragePerfConvert, "CONVERT {path} ENGINE", new { path = UpgradeSlots.DisplayName(entry.Path) }),
            entry.Icon),

        WheelDefinition wheel => DescribeRimName(wheel.DisplayName, wheel.PreviewImage),
        StockRimEntry => DescribeStockRim(StockWheelOfSelectedCar),
        PartEntry part => DescribePart(part),
        ExhaustDefinition or SpoilerDefinition => DescribeBoltOn(BoltOn.Of(item)!),
        StockSpoilerEntry => new(Text(LocKey.UiGarageCardStockNone, "STOCK / NONE")),
        NoSteeringWheelEntry => new(Text(LocKey.UiGarageCardNone, "NONE")),
        HangerDefinition hanger => new(Capitals(hanger.DisplayName), hanger.PreviewImage) { RequiredLevel = LockOf(item).Level },
        SteeringWheelDefinition wheel => new(Capitals(wheel.DisplayName), wheel.Image) { RequiredLevel = LockOf(item).Level },
        StickerDefinition sticker => new(Capitals(sticker.DisplayName) + StatusLine(stickerPanel?.CardStatus(sticker)), sticker.Sprite)
        {
            // Without an owned car the stickers come from the catalogue, so a count of zero does
            // not dim them.
            Dimmed = InventoryOwnedCar != null && StickerInventory.AvailableCount(sticker.Id) == 0,
            RequiredLevel = LockOf(item).Level,
        },
        GaugeLayoutEntry entry => new(GaugeClusterSettings.LayoutName(entry.Layout)),
        GaugeThemeEntry entry => new(GaugeClusterSettings.ThemeName(entry.Theme)),
        _ => new("-"),
    };

    /// <summary>
    /// The status goes on a line of its own below the name, and null adds nothing, not even the
    /// line break.
    /// </summary>
    static string StatusLine(string? status) => status == null ? "" : $"\n<size=55%><color=#5CE8FF>{status}</color></size>";

    /// <summary>
    /// Null for a missing or invalid offer, which makes FillCard fall through to the next kind of
    /// preview.
    /// </summary>
    static CarPreviewRequest? PhotoOf(StarterCarOffer? offer) =>
        offer is { IsValid: true } ? CarPreviewRequest.ForStarterOffer(offer, UsedStageLook.None) : null;

    static CardVisual DescribeOwned(OwnedCarData owned)
    {
        if (CarInventory.DefinitionOf(owned) is not { } car) return new CardVisual("-");
        // Stays in use until the method returns, because CompletedStage is given only the model
        // and not which owned car is meant.
        using var loadout = CarLoadoutKey.Use(owned);
        int stage = CarPerformanceStore.CompletedStage(car);
        return new CardVisual(Capitals(car.DisplayName), Header: stage >= 1 ? CarUpgradePlan.StageBadge(stage) : null)
        {
            PreviewCar = car,
            PreviewOwned = owned,
        };
    }

    static CardVisual DescribeSold(SoldCarEntry entry)
    {
        CarDefinition? car = CarInventory.DefinitionOf(entry.Sold.car);
        // Rounded up and at least 1, so 90 minutes left reads 2H, and a sale in its last minutes
        // or just past its time reads 1H.
        int hours = Math.Max(1, (int)Math.Ceiling(CarSale.TimeLeft(entry.Sold).TotalHours));
        return new CardVisual(Capitals(car?.DisplayName), Header: $"SOLD · {hours}H TO BUY BACK")
        {
            Dimmed = true,
            Price = CarSale.BuybackPrice(entry.Sold),
            PreviewCar = car,
            PreviewOwned = entry.Sold.car,
        };
    }

    static CardVisual DescribeUpgrade(VehicleUpgradeDefinition part) =>
        new(Capitals(part.DisplayName), part.Icon) { Price = StoryPricing.UpgradeCost(SelectedCar, part), TakesWorkshopPoints = true };

    static CardVisual DescribeRimName(string name, Sprite? art)
    {
        RimBrands.Split(Capitals(name), out Sprite? logo, out string label);
        return new CardVisual(label, art) { BrandLogo = logo };
    }

    // Most cars leave the factory on something better than the steelies.
    CardVisual DescribeStockRim(WheelDefinition? wheel)
    {
        // While the stock rim is on the car, RimPicture stands in for the wheel's catalogue image.
        Sprite? art = IsSelected(StockRimEntry.Instance) ? RimPicture : wheel?.PreviewImage;
        CardVisual visual = wheel == null || ContentRegistry.IsDefaultWheel(wheel)
            ? new CardVisual(Text(LocKey.UiGarageCardRustySteelie, "RUSTY\nSTEELIE"), art)
            : DescribeRimName(wheel.DisplayName, art);
        // Specs are added in both cases, so a car with no known wheel still gets the default
        // finish and color.
        return visual with { Specs = RimSpecs.Stock(wheel) };
    }

    CardVisual DescribePart(PartEntry part)
    {
        CardVisual visual = DescribeRimName(part.Title, part.Artwork) with
        {
            Header = part.Header,
            Specs = part.Item.kind == ItemKind.Rim ? RimSpecs.Of(part.Item) : null,
        };
        // A part on another car is dimmed, and its holder goes on a line above the name.
        if (part.Placement != PartPlacement.OtherCar) return visual;
        var names = new { car = HolderName(part.Holder), title = visual.Title };
        string title = LocalizationService.Format(LocKey.UiGarageCardOnCarTitled, "ON {car}\n{title}", names);
        return visual with { Title = title, Dimmed = true };
    }

    CardVisual DescribeBoltOn(BoltOn part)
    {
        var visual = new CardVisual(Capitals(part.Name), part.Art) { RequiredLevel = part.RequiredLevel };
        // The first match wins: stock, fitted, loose, then on another car or not owned. With two
        // free copies and none fitted the title ends in LOOSE x2; without an owned car it is the
        // bare name.
        if (InventoryOwnedCar is not { } car) return visual;
        if (part.IsStock) return visual with { Title = visual.Title + "\nSTOCK" };
        if (part.IsOn(car)) return visual with { Title = visual.Title + "\nFITTED" };
        if (part.CopiesFor(car).Free is > 0 and var loose) return visual with { Title = $"{visual.Title}\nLOOSE x{loose:N0}" };
        string where = part.OtherHolder(car) is { } holder ? "\nON " + HolderName(holder) : "\nNOT OWNED";
        // Reached only with no free copy, so a price is shown even when another car holds one.
        return visual with { Title = visual.Title + where, Dimmed = true, Price = part.Price };
    }
}

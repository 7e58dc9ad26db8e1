/*
 * Works out what an owned car would bring if sold now, without selling it. QuoteFor adds a share
 * for the car, from its reference price and upgrade spending, to a share for the parts found by
 * LookItemsOn, priced by ShopPriceOf. Sell pays the quote's total and hands the same list of parts
 * to the sold car, so what is priced is also what leaves.
 */
namespace Vantor.Economy;

public static partial class CarSale
{
    /// <summary>A part on the car, and what it costs in the shop.</summary>
    public readonly record struct LookLine(OwnedItemData Item, string? Name, int ShopPrice);

    /// <summary>What a car would fetch now, in Silver.</summary>
    public sealed class Quote
    {
        public required OwnedCarData Car;
        public required string CarName;
        public int CarShare;
        public int LooksShare;
        public int ReferencePrice;
        public int UpgradeSpent;
        public List<LookLine> Looks = [];
        public int CommonStickers;    // leave with the car
        public int LimitedStickers;    // return to storage

        /// <summary>
        /// A whole sale adds both shares, a stripped one pays for the car alone: with shares of
        /// 8000 and 500, Total(false) is 8500 and Total(true) is 8000. BuybackPrice follows
        /// whichever total was chosen.
        /// </summary>
        public int Whole => Amounts.Sum(CarShare, LooksShare);
        public int Stripped => CarShare;

        public int Total(bool stripped) => stripped ? Stripped : Whole;

        public int BuybackPrice(bool stripped) => EconomyFormulas.BuybackPrice(Total(stripped));
    }

    public static Quote? QuoteFor(OwnedCarData? car)
    {
        if (car == null) return null;
        // The fitted parts are read below, so the looks have to be reconciled first.
        ItemMoves.ReconcileLooks();
        var model = CarInventory.DefinitionOf(car);
        // A car stored without a reference price is valued at today's dealer price; otherwise the
        // price noted when it was added counts, whatever the dealer asks now.
        int referencePrice = car.referencePrice >= 1 ? car.referencePrice : StoryPricing.DealerPrice(model);
        // The shop prices are added up as long further down, because Sum over int throws on
        // overflow.
        var looks = LookItemsOn(car).ConvertAll(item => new LookLine(item, NameOf(item), ShopPriceOf(item)));
        // An entry without a definition is null and matches neither pattern below. A free sticker
        // is counted only when it is limited.
        var stickers = StickerInventory.DecalsOn(car).ConvertAll(decal => ContentRegistry.GetStickerById(decal.StickerId));
        return new()
        {
            Car = car,
            CarName = (model?.DisplayName).OrIfEmpty(car.carId).OrIfEmpty("CAR").ToUpperInvariant(),
            ReferencePrice = referencePrice,
            UpgradeSpent = car.upgradeSilverSpent,
            CarShare = EconomyFormulas.CarSaleShare(referencePrice, car.upgradeSilverSpent),
            Looks = looks,
            LooksShare = EconomyFormulas.LooksSaleShare(looks.Sum(line => (long)line.ShopPrice)),
            CommonStickers = stickers.Count(sticker => sticker is { IsFree: false, IsLimited: false }),
            LimitedStickers = stickers.Count(sticker => sticker is { IsLimited: true }),
        };
    }

    /// <summary>The parts that leave with a car sold whole. Rims that were a gift never do.</summary>
    public static List<OwnedItemData> LookItemsOn(OwnedCarData car)
    {
        // Mounts and slots with nothing fitted give null here, and OfType drops them.
        OwnedItemData?[] items =
        [
            RimInventory.FittedItem(car),
            SteeringWheelInventory.FittedItem(car),
            .. HangerInventory.Mounts.Select(mount => HangerInventory.FittedItem(car, mount)),
            BoltOnInventory.FittedItem(car, ItemKind.Spoiler),
            BoltOnInventory.FittedItem(car, ItemKind.Exhaust),
        ];
        return [.. items.OfType<OwnedItemData>().Where(item => !RimInventory.IsGrantedOnly(item))];
    }

    public static string? NameOf(OwnedItemData item)
    {
        string? name = item?.kind switch
        {
            ItemKind.Rim => RimInventory.DefinitionOf(item)?.DisplayName,
            ItemKind.SteeringWheel => SteeringWheelInventory.DefinitionOf(item)?.DisplayName,
            ItemKind.Hanger => HangerInventory.DefinitionOf(item)?.DisplayName,
            ItemKind.Spoiler or ItemKind.Exhaust => BoltOnInventory.DisplayName(item),
            ItemKind.GaugeFace => GaugeFaceInventory.DisplayName(item),
            _ => null,
        };
        // An item without a known display name falls back to its definition id. Custom tires are
        // part of the rim's line, not a line of their own.
        name = name.OrIfEmpty(item?.definitionId);
        return TireInventory.HasCustomTires(item) ? $"{name} + {TireInventory.CompoundOn(item).DisplayName}" : name;
    }

    /// <summary>
    /// An item that is null, of another kind, or a gauge face whose id cannot be parsed is priced
    /// at 0, so it adds nothing to the looks share.
    /// </summary>
    public static int ShopPriceOf(OwnedItemData item) => item?.kind switch
    {
        ItemKind.Rim => RimPricing.SilverOf(item.definitionId),
        ItemKind.SteeringWheel => RetailPrice(RetailDepartment.Steering, item.definitionId),
        ItemKind.Hanger => RetailPrice(RetailDepartment.Hangers, item.definitionId),
        ItemKind.Spoiler or ItemKind.Exhaust => BoltOnInventory.Price(item.kind),
        ItemKind.GaugeFace when GaugeFaceInventory.TryParse(item.definitionId, out var theme) => GaugeFaceInventory.Price(theme),
        _ => 0,
    };

    /// <summary>
    /// A negative catalog price is raised to 0, so that a part cannot lower the value of the car it
    /// sits on.
    /// </summary>
    public static int RetailPrice(RetailDepartment department, string? id) =>
        Math.Max(0, RetailStoreCatalog.CurrentSilverPrice(department, id));
}

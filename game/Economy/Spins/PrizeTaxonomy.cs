/*
 * Holds the fixed facts about prize kinds: rarity, label and precedence, all read from the one
 * table in Describe. Money is the exception, as RarityOfCurrency ranks it by amount. TryClassify
 * works the other way round and finds the kind of a content id by asking the registries in turn.
 */
using Kind = Vantor.Economy.WheelSpinPrizeKind;

namespace Vantor.Economy;

public enum WheelSpinPrizeKind
{
    /// <summary>
    /// Values count up from Silver at 0 to Car at 8, then jump to TuningKit at 10, so Coupon is 11
    /// and SilverBooster 12. A kind inserted in between shifts those after it up to the next
    /// explicit number.
    /// </summary>
    Silver, Gold, Rim, SteeringWheel, Hanger, Spoiler, Exhaust, Sticker, Car, TuningKit = 10, Coupon, SilverBooster,
}

/// <summary>
/// Listed from lowest to highest, so comparing the numeric values compares the ranks.
/// </summary>
public enum PrizeRarity { Common, Uncommon, Rare, Epic, Legendary }

/// <summary>How each kind of prize is called and ranked.</summary>
public static class PrizeTaxonomy
{
    public static PrizeRarity RarityOf(Kind kind) => Describe(kind).Rarity;

    public static string LabelOf(Kind kind) => Describe(kind).Label;

    /// <summary>The higher, the more a prize deserves the best place among others.</summary>
    public static int PrecedenceOf(Kind kind) => Describe(kind).Precedence;

    /// <summary>
    /// The limits belong to the higher rank: 1499 Silver is common, 1500 uncommon and 10000 rare;
    /// 59 Gold is rare and 60 epic.
    /// </summary>
    public static PrizeRarity RarityOfCurrency(Kind kind, int amount) => kind switch
    {
        Kind.Silver => amount switch { < 1500 => PrizeRarity.Common, < 10000 => PrizeRarity.Uncommon, _ => PrizeRarity.Rare },
        Kind.Gold => amount < 60 ? PrizeRarity.Rare : PrizeRarity.Epic,
        _ => PrizeRarity.Common,
    };

    /// <summary>Finds out what kind of content an id names.</summary>
    public static bool TryClassify(string? contentId, out Kind kind, out string displayName)
    {
        (kind, displayName) =
            ContentRegistry.GetCarById(contentId) is { } car ? (Kind.Car, car.DisplayName ?? "")
            : ContentRegistry.GetWheelById(contentId) is { } rim ? (Kind.Rim, rim.DisplayName ?? "")
            : ContentRegistry.GetSteeringWheelById(contentId) is { } wheel ? (Kind.SteeringWheel, wheel.DisplayName)
            : ContentRegistry.GetSpoilerById(contentId) is { } spoiler ? (Kind.Spoiler, spoiler.DisplayName)
            : ContentRegistry.GetExhaustById(contentId) is { } exhaust ? (Kind.Exhaust, exhaust.DisplayName)
            : ContentRegistry.GetHangerById(contentId) is { } hanger ? (Kind.Hanger, hanger.DisplayName)
            : ContentRegistry.GetStickerById(contentId) is { } sticker ? (Kind.Sticker, sticker.DisplayName)
            : default;
        // Without a match the tuple is default, with a null name and Silver as the kind, so the
        // kind means something only when this returns true. Cars and rims turn a missing name into
        // an empty one and still count as found.
        return displayName != null;
    }

    /// <summary>
    /// The booster's label is looked up in the current language at each call, so text copied from
    /// here goes stale when the language changes.
    /// </summary>
    static (PrizeRarity Rarity, string Label, int Precedence) Describe(Kind kind) => kind switch
    {
        Kind.Silver => (PrizeRarity.Common, "SILVER", 0),
        Kind.Gold => (PrizeRarity.Rare, "GOLD", 1),
        Kind.Sticker => (PrizeRarity.Uncommon, "STICKER", 2),
        Kind.Hanger => (PrizeRarity.Uncommon, "HANGER", 3),
        Kind.Coupon => (PrizeRarity.Uncommon, "COUPONS", 4),
        Kind.SilverBooster => (PrizeRarity.Rare, LocalizationService.Get(LocKey.UiBoosterTitle, "SILVER BOOSTER"), 4),
        Kind.Exhaust => (PrizeRarity.Rare, "EXHAUST", 5),
        Kind.TuningKit => (PrizeRarity.Rare, "TUNING KIT", 5),
        Kind.Spoiler => (PrizeRarity.Rare, "SPOILER", 6),
        Kind.SteeringWheel => (PrizeRarity.Epic, "STEERING WHEEL", 7),
        Kind.Rim => (PrizeRarity.Epic, "RIMS", 8),
        Kind.Car => (PrizeRarity.Legendary, "CAR", 9),
        _ => (PrizeRarity.Common, "CAR", 0),
    };
}

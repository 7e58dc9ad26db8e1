/*
 * Describes one prize with its weight and display text, and hands it to the player through Grant.
 * The constructor cleans its input, so text properties are never null and the weight is never
 * negative. The pools also set Slice and Value, which WheelSpinPool reads to name and compare
 * prizes. CanGrant tells beforehand whether the content behind a sticker, car or coupon can still
 * be found; Grant doesn't ask it, so that is up to the caller.
 */
namespace Vantor.Economy;

/// <summary>One thing that a reel can stop on.</summary>
public sealed partial class WheelSpinPrize(
    WheelSpinPrizeKind kind, PrizeRarity rarity, string definitionId, int amount, string displayName, string kindLabel, float weight,
    bool countsAsRare = false)
{
    const string GrantSource = "wheel_spin";

    public WheelSpinPrizeKind Kind { get; } = kind;
    public PrizeRarity Rarity { get; } = rarity;
    /// <summary>
    /// Empty for money and boosters, which have no content id.
    /// </summary>
    public string DefinitionId { get; } = definitionId ?? "";
    public int Amount { get; } = amount;
    /// <summary>
    /// A blank name shows as a question mark, so a tile is never empty.
    /// </summary>
    public string DisplayName { get; } = displayName.OrIfBlank("?").ToUpperInvariant();
    public string KindLabel { get; } = kindLabel?.ToUpperInvariant() ?? "";
    /// <summary>
    /// A negative weight becomes 0, which keeps it from lowering the totals that chances are worked
    /// out from.
    /// </summary>
    public float Weight { get; } = Math.Max(0, weight);

    /// <summary>It is good enough for the welcome spin, and starts the wait for a rare prize again.</summary>
    public bool CountsAsRare { get; } = countsAsRare;

    public bool IsCurrency => Kind is WheelSpinPrizeKind.Silver or WheelSpinPrizeKind.Gold;
    /// <summary>
    /// Built on first read and then kept, which is sound because the amount and name never change.
    /// </summary>
    public string TileLine => field ??= IsCurrency ? Amount.ToString("N0") : DisplayName;

    /// <summary>
    /// Kinds without a check here count as grantable, even if their id no longer names anything.
    /// </summary>
    public bool CanGrant => Kind switch
    {
        WheelSpinPrizeKind.Sticker => ContentRegistry.GetStickerById(DefinitionId) != null,
        WheelSpinPrizeKind.Car => ContentRegistry.GetCarById(DefinitionId) != null,
        WheelSpinPrizeKind.Coupon => TryGetCouponCategory(out _),
        _ => true,
    };

    /// <summary>The label of the table's row that it came from; a prize made outside the pools has none.</summary>
    internal string? Slice { get; init; }

    /// <summary>Its worth in Silver; a prize made outside the pools has none.</summary>
    internal float? Value { get; init; }

    /// <summary>
    /// Rim is the fallback for kinds not listed, money and cars included, so the result means
    /// something only for kinds that are items. Grant handles rims itself and never relies on that
    /// fallback.
    /// </summary>
    public static ItemKind ItemKindOf(WheelSpinPrizeKind kind) => kind switch
    {
        WheelSpinPrizeKind.SteeringWheel => ItemKind.SteeringWheel,
        WheelSpinPrizeKind.Hanger => ItemKind.Hanger,
        WheelSpinPrizeKind.Spoiler => ItemKind.Spoiler,
        WheelSpinPrizeKind.Exhaust => ItemKind.Exhaust,
        WheelSpinPrizeKind.Sticker => ItemKind.Sticker,
        _ => ItemKind.Rim,
    };

    /// <summary>
    /// Other kinds pass null instead of their id, so that an id of theirs is never taken for a
    /// coupon category.
    /// </summary>
    public bool TryGetCouponCategory(out CouponCategory category) =>
        CouponWallet.TryResolve(Kind == WheelSpinPrizeKind.Coupon ? DefinitionId : null, out category);

    /// <summary>
    /// Pays out once per call and keeps no note of it, so the caller must call it once for each
    /// win. The wheel's pity counters are moved by WheelSpinPool.RecordWin, not here.
    /// </summary>
    public void Grant()
    {
        switch (Kind)
        {
            case WheelSpinPrizeKind.Silver:
                StoryEconomy.AddCash(Amount, CurrencyFlow.WheelSpin);
                break;
            case WheelSpinPrizeKind.Gold:
                ClubEconomy.AddGold(Amount, CurrencyFlow.WheelSpin);
                break;
            case WheelSpinPrizeKind.Rim:
                RimInventory.Grant(ContentRegistry.GetWheelById(DefinitionId), ItemAcquisitionSource.Reward);
                break;
            case WheelSpinPrizeKind.Sticker:
                StickerInventory.Grant(ContentRegistry.GetStickerById(DefinitionId), finishId: null, ItemAcquisitionSource.Reward);
                break;
            case WheelSpinPrizeKind.Car:
                CarInventory.AddCar(DefinitionId, CarAcquisitionSource.WheelSpin);
                break;
            case WheelSpinPrizeKind.TuningKit:
                TuningKits.Grant(TuningKit.Stance, ItemAcquisitionSource.Reward);
                break;
            case WheelSpinPrizeKind.Coupon:
                // At least one coupon is given even if the amount is 0 or less. An unknown
                // category is logged and grants nothing.
                if (TryGetCouponCategory(out var category)) CouponWallet.Grant(category, Math.Max(1, Amount), GrantSource);
                else Log.Warning("[WheelSpin] Unknown coupon category: " + DefinitionId);
                break;
            case WheelSpinPrizeKind.SilverBooster:
                BoosterWallet.Grant(BoosterType.Silver, Math.Max(1, Amount), GrantSource);
                break;
            default:
                // Steering wheels, hangers, spoilers and exhausts end up here, with ItemKindOf
                // naming the inventory kind. A new prize kind without its own case would land here
                // too and be granted as a rim.
                ItemInventory.Grant(ItemKindOf(Kind), DefinitionId, ItemAcquisitionSource.Reward);
                break;
        }
    }
}

/*
 * Gives a prize its text line and picture by looking up its content by kind and id. TryResolveIcon
 * is the way in for pictures: money goes to CurrencyArtwork, a sticker to its own texture, and
 * other kinds through Picture.
 */
namespace Vantor.Economy;

public sealed partial class WheelSpinPrize
{
    /// <summary>The prize in a line of text, money with its icon.</summary>
    public string RewardLine => Kind switch
    {
        WheelSpinPrizeKind.Silver => CurrencyIcons.Silver(Amount),
        WheelSpinPrizeKind.Gold => CurrencyIcons.Gold(Amount),
        WheelSpinPrizeKind.SilverBooster => $"{DisplayName} x{Math.Max(1, Amount)}",
        _ => DisplayName,
    };

    public Sprite? StickerSprite => Sticker?.Sprite;

    /// <summary>
    /// Null for other kinds, so their ids are never looked up among the stickers.
    /// </summary>
    StickerDefinition? Sticker => Kind == WheelSpinPrizeKind.Sticker ? ContentRegistry.GetStickerById(DefinitionId) : null;

    /// <summary>
    /// Evaluated anew on each read. A coupon whose category can't be resolved falls through to
    /// null, as do stickers and money.
    /// </summary>
    Sprite? Picture => Kind switch
    {
        WheelSpinPrizeKind.Rim => ContentRegistry.GetWheelById(DefinitionId)?.PreviewImage,
        WheelSpinPrizeKind.SteeringWheel => ContentRegistry.GetSteeringWheelById(DefinitionId)?.Image,
        WheelSpinPrizeKind.Hanger => ContentRegistry.GetHangerById(DefinitionId)?.PreviewImage,
        WheelSpinPrizeKind.Spoiler => ContentRegistry.GetSpoilerById(DefinitionId)?.PreviewImage,
        WheelSpinPrizeKind.Exhaust => ContentRegistry.GetExhaustById(DefinitionId)?.PreviewImage,
        WheelSpinPrizeKind.Car => ContentRegistry.GetCarById(DefinitionId)?.PreviewImage,
        WheelSpinPrizeKind.TuningKit => TuningKits.Icon,
        WheelSpinPrizeKind.Coupon when TryGetCouponCategory(out var category) => CouponPresentation.Icon(category),
        WheelSpinPrizeKind.SilverBooster => BoosterArtwork.Icon,
        _ => null,
    };

    /// <summary>False when the prize has no picture.</summary>
    public bool TryResolveIcon(out Texture? texture, out Rect uv)
    {
        if (IsCurrency) return CurrencyArtwork.TryResolve(Kind, Amount, out texture, out uv);
        var sprite = Picture;
        // Stickers have no case in Picture, so they arrive here without a sprite and use their
        // texture with the full 0 to 1 area.
        texture = sprite?.Texture ?? Sticker?.Texture;
        uv = sprite?.Uv ?? new Rect(0, 0, 1, 1);
        return texture != null;
    }
}

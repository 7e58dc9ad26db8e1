using Vantor.Car.Preview;

namespace Vantor.UI.Rewards;

/// <summary>One reward to show: a picture with its amount or a caption, or a coupon.</summary>
public readonly struct RewardPopupRequest(
    Texture? texture, Rect uv, int amount, Color? glowColor = null, CouponCategory couponCategory = default, string? caption = null,
    Color? captionColor = null)
{
    public static readonly Rect WholePicture = new(0f, 0f, 1f, 1f);

    public RewardPopupRequest(Texture texture, int amount, Color? glowColor = null) : this(texture, WholePicture, amount, glowColor) { }

    public CouponCategory CouponCategory { get; } = couponCategory;
    public Texture? Texture { get; } = texture;
    public Rect Uv { get; } = uv;
    public int Amount { get; } = Math.Max(1, amount);
    public Color GlowColor { get; } = glowColor ?? Color.White;

    /// <summary>Stands in place of the amount.</summary>
    public string? Caption { get; } = caption;

    public Color CaptionColor { get; } = captionColor ?? Color.White;

    /// <summary>What the thing is called, above its picture. It may be left out.</summary>
    public string Name { get; init; }

    /// <summary>A car to be rendered, which takes the place of the picture when it is ready.</summary>
    public CarPreviewRequest Photo { get; init; }

    /// <summary>That car is the player's, and sounds as it was built.</summary>
    public bool IsOwnCar { get; init; }

    public bool IsCoupon => CouponWallet.IsValid(CouponCategory);
    public bool IsValid => Texture != null || IsCoupon || Photo.IsValid;

    public static RewardPopupRequest FromSprite(
        Sprite sprite, int amount, Color? glowColor = null, string? caption = null, Color? captionColor = null) =>
        sprite == null ? default : new(sprite.Texture, sprite.Uv, amount, glowColor, default, caption, captionColor);
}

using Vantor.Car.Decals;

namespace Vantor.Data;

public enum StickerAvailability { Retail, Limited, RewardOnly, Free, Exclusive }

/// <summary>One sticker. Its artwork is named by path, so that listing the stickers loads no pictures.</summary>
public sealed class StickerDefinition : Asset, IIdentified
{
    const string SampleText = "Vantor";

    public string id;
    public string displayName;
    public string textureResourcePath;
    public string category;
    public StickerAvailability availability;
    public int price;    // 0: the store picks one
    public int requiredLevel;
    public Color tint = Color.White;
    public bool allowPlayerTint;
    public float metallic;
    public float smoothness = 0.2f;
    public string textFontResourcePath;    // makes this a sticker that shows the player's own text

    Sprite? sprite;
    Font? textFont;

    public new string Id => id.OrIfBlank(Name);
    public string DisplayName => ContentLocalization.Field(this, "sticker", "displayName", displayName.OrIfBlank(Id));
    public string CategoryName => category.OrIfBlank("Logos").Trim();
    public bool IsText => !string.IsNullOrEmpty(textFontResourcePath);

    /// <summary>Letters, and drawings that hold some, cannot be mirrored.</summary>
    public bool HasLetters => CategoryName != "Shapes";

    public bool IsFree => IsText || availability == StickerAvailability.Free;
    public bool IsPurchasable => !IsText && availability == StickerAvailability.Retail;
    public bool IsLimited => !IsText && availability == StickerAvailability.Limited;
    public bool IsExclusive => !IsText && availability == StickerAvailability.Exclusive;
    public int Price => IsFree ? 0 : price > 0 ? price : RetailStoreCatalog.FallbackStickerPrice(this);
    public Font? TextFont => textFont ??= Assets.Load<Font>(textFontResourcePath);
    public Texture? Texture => Sprite?.Texture;

    /// <summary>The whole of a texture of its own, since the car's paint shows all of that.</summary>
    public Sprite? Sprite => sprite ??= IsText ? new Sprite(TextStickerArtwork.Create(this, SampleText)) : LoadArtwork();

    public string TextureResourcePath => textureResourcePath;
    public string Category => category;
    public StickerAvailability Availability => availability;
    public int RequiredLevel => requiredLevel;
    public Color Tint => tint;
    public bool AllowPlayerTint => allowPlayerTint;
    public float Metallic => metallic;
    public float Smoothness => smoothness;

    Sprite? LoadArtwork()
    {
        if (string.IsNullOrEmpty(textureResourcePath)) return null;
        var artwork = Assets.Load<Sprite>(textureResourcePath);
        if (artwork == null) Log.Warning($"[StickerDefinition] '{Name}' found nothing at \"{textureResourcePath}\".");
        return artwork;
    }
}

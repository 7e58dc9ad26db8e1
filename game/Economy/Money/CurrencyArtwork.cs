/*
 * Looks up currency pictures in one sprite sheet, loaded through a shared KeptAsset, and hands
 * them out as a sprite or as a texture with its rectangle.
 */
namespace Vantor.Economy;

/// <summary>Finds the pictures of the currency sheet for images, as opposed to texts.</summary>
public static class CurrencyArtwork
{
    public const string ResourcePath = "Sprite Assets/Currency";

    static readonly KeptAsset<SpriteSheet> sprites = new(ResourcePath);

    public static Sprite? Find(string spriteName) => sprites.LoadOnce()?.Find(spriteName);

    public static bool TryResolve(string spriteName, [NotNullWhen(true)] out Texture? texture, out Rect uv)
    {
        // If the sheet or sprite is missing, the result is false with a null texture, and uv
        // covers the full picture instead of being empty.
        var sprite = Find(spriteName);
        (texture, uv) = (sprite?.Texture, sprite?.Uv ?? new Rect(0f, 0f, 1f, 1f));
        return sprite != null;
    }

    public static bool TryResolve(WheelSpinPrizeKind kind, long amount, [NotNullWhen(true)] out Texture? texture, out Rect uv) =>
        TryResolve(CurrencyIcons.SpriteFor(kind, amount), out texture, out uv);
}

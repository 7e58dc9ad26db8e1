namespace Vantor.UI.Widgets;

/// <summary>
/// One state of a graphic's look, for a widget that swaps between several: a sprite for an image, tones for a plate, a kind for a
/// slab. What it leaves out stays as it is.
/// </summary>
public sealed class GraphicSkin
{
    [Authored(Optional = true)] public Sprite sprite;
    public Color? top, bottom, rim, halo;
    public float? rimWidth;
    public SlabKind? slab;

    public static implicit operator GraphicSkin?(Sprite? sprite) => sprite == null ? null : new GraphicSkin { sprite = sprite };
}

/// <summary>Lets code dress whatever graphic a template has put into a field.</summary>
public static class GraphicSkins
{
    public static void Wear(this Graphic? graphic, GraphicSkin? skin)
    {
        if (skin == null) return;
        switch (graphic)
        {
            case Image image:
                image.Sprite = skin.sprite ?? image.Sprite;
                break;
            case Slab slab:
                slab.Kind = skin.slab ?? slab.Kind;
                break;
            case Plate plate:
                plate.Top = skin.top ?? plate.Top;
                plate.Bottom = skin.bottom ?? plate.Bottom;
                plate.Rim = skin.rim ?? plate.Rim;
                plate.RimWidth = skin.rimWidth ?? plate.RimWidth;
                plate.Halo = skin.halo ?? plate.Halo;
                break;
        }
    }

    /// <summary>Shows a sprite in an image, or a window of it (in shares of the sprite) in a raw image; none hides the graphic.</summary>
    public static void ShowSprite(this Graphic? graphic, Sprite? sprite, Rect? window = null)
    {
        if (graphic == null) return;
        graphic.Enabled = sprite != null;
        if (graphic is Image image) image.Sprite = sprite;
        if (graphic is not RawImage raw || sprite == null) return;

        raw.Picture = sprite.Texture;
        raw.UvRect = window is { } part ? new Rect(sprite.Uv.PointAt(part.Min), sprite.Uv.Size * part.Size) : sprite.Uv;
    }
}

namespace Vantor.UI.Widgets;

/// <summary>The lower layer of a <see cref="StickerBagUI"/>: the card with the sticker on it.</summary>
public sealed class StickerBagCardGraphic : Graphic
{
    [Authored(Optional = true)] Sprite sticker;
    [Authored] int plasticVariant;

    public override Texture Texture => sticker?.Texture ?? Texture.White;

    public Sprite Sticker { get => sticker; set => Change(ref sticker, value); }
    public int PlasticVariant { get => plasticVariant; set => Change(ref plasticVariant, StickerBagVertices.ClampVariant(value)); }

    protected override void BuildMesh(UiMesh mesh) => StickerBagVertices.AddQuad(mesh, Rect.Local, Color, sticker, plasticVariant);
}

/// <summary>The upper layer of a <see cref="StickerBagUI"/>: the plastic.</summary>
public sealed class StickerBagFilmGraphic : Graphic
{
    [Authored] int plasticVariant;

    public override Texture Texture => Texture.White;

    public int PlasticVariant { get => plasticVariant; set => Change(ref plasticVariant, StickerBagVertices.ClampVariant(value)); }

    protected override void BuildMesh(UiMesh mesh) => StickerBagVertices.AddQuad(mesh, Rect.Local, Color, null, plasticVariant);
}

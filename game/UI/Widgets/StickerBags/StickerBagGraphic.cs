/*
 * Draws either a single bag quad or the base image, as renderAsStickerBag says. Present chooses
 * between the two, and setting Sticker always chooses the bag. Both end in ApplyMode, which swaps
 * the material and marks the mesh dirty for BuildMesh.
 */
namespace Vantor.UI.Widgets;

/// <summary>An image that shows a sticker as the shop sells it, on a card in a clear bag, or else any sprite as it is.</summary>
public sealed class StickerBagGraphic : Image
{
    const float BagAspect = 0.67f, ReferenceWidth = 220f;

    [Authored(Optional = true)] Sprite? sticker;
    [Authored] Material stickerBagMaterial;
    [Authored] bool renderAsStickerBag = true;
    [Authored] int plasticVariant;

    public override Texture? Texture => renderAsStickerBag ? sticker?.Texture ?? Texture.White : base.Texture;

    public Sprite? Sticker
    {
        get => sticker;
        set
        {
            (sticker, renderAsStickerBag) = (value, true);
            ApplyMode();
        }
    }

    public Material StickerBagMaterial
    {
        get => stickerBagMaterial;
        set
        {
            // In image mode the material is only stored; ApplyMode assigns it at the next switch
            // to the bag.
            if (Change(ref stickerBagMaterial, value) && renderAsStickerBag) Material = value;
        }
    }

    public int PlasticVariant { get => plasticVariant; set => Change(ref plasticVariant, StickerBagVertices.ClampVariant(value)); }

    public void Present(Sprite? sprite, bool asStickerBag)
    {
        renderAsStickerBag = asStickerBag;
        (sticker, Sprite) = asStickerBag ? (sprite, (Sprite?)null) : (null, sprite);
        ApplyMode();
    }

    public void SetReferenceAspect()
    {
        // A rect without width falls back to 220, which gives a height of 220 / 0.67, about 328.
        float width = Rect.Width > 0f ? Rect.Width : ReferenceWidth;
        Rect.Size = new Vector2(width, width / BagAspect);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // In image mode ApplyMode would clear the material and turn PreserveAspect on, so the
        // authored values are left alone.
        if (renderAsStickerBag) ApplyMode();
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        if (!renderAsStickerBag)
        {
            base.BuildMesh(mesh);
            return;
        }
        var bag = Engine.Rect.FromCenter(Rect.Local.Center, Rect.Size.FitAspect(BagAspect));
        StickerBagVertices.AddQuad(mesh, bag, Color, sticker, plasticVariant, BagAspect);
    }

    void ApplyMode()
    {
        (Material, PreserveAspect) = (renderAsStickerBag ? stickerBagMaterial : null, !renderAsStickerBag);
        MarkMeshDirty();
    }
}

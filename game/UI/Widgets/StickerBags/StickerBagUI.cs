/*
 * Keeps two child graphics, card and film, in step with the settings held here. OnEnable finds or
 * creates the children, and from then on each setter stores its value and pushes the whole state
 * to both through Apply. The one-layer mode reuses the card with another material and switches the
 * film's node off.
 */
namespace Vantor.UI.Widgets;

public enum StickerBagUIMode { HighQualityTwoLayer, MobileLiteOneLayer }

/// <summary>A sticker bag on the canvas whose card and plastic are two graphics.</summary>
public sealed class StickerBagUI : Component
{
    const float ReferenceWidth = 220f, Narrowest = 0.1f;

    [Authored(Optional = true)] Sprite sticker;
    [Authored] StickerBagUIMode mode;
    [Authored] Material cardMaterial, filmMaterial, mobileLiteMaterial;
    [Authored] bool enableFilm = true;
    [Authored] int plasticVariant;

    StickerBagCardGraphic card;
    StickerBagFilmGraphic film;

    public Sprite Sticker { get => sticker; set => Set(ref sticker, value); }
    public StickerBagUIMode Mode { get => mode; set => Set(ref mode, value); }
    public Material CardMaterial { get => cardMaterial; set => Set(ref cardMaterial, value); }
    public Material FilmMaterial { get => filmMaterial; set => Set(ref filmMaterial, value); }
    public Material MobileLiteMaterial { get => mobileLiteMaterial; set => Set(ref mobileLiteMaterial, value); }
    public bool EnableFilm { get => enableFilm; set => Set(ref enableFilm, value); }
    public int PlasticVariant { get => plasticVariant; set => Set(ref plasticVariant, StickerBagVertices.ClampVariant(value)); }

    public void SetReferenceAspect()
    {
        // A width of 0.1 or less counts as not set; 220 then gives a height of 220 / 0.6875 = 320.
        float width = Node.Rect().Width > Narrowest ? Node.Rect().Width : ReferenceWidth;
        Node.Rect().Size = new Vector2(width, width / StickerBagVertices.CardAspect);
    }

    protected override void OnEnable()
    {
        card = EnsureChild<StickerBagCardGraphic>("__Card", 0);
        film = EnsureChild<StickerBagFilmGraphic>("__Film", 1);
        Apply();
    }

    T EnsureChild<T>(string name, int place) where T : Graphic, new()
    {
        Node child = Node.Find(name) ?? new Node(name, Node);
        child.Rect().Fill();
        // The place is set on reused children too, so the film stays above the card even if the
        // order was changed.
        child.SiblingIndex = place;
        return child.GetOrAdd<T>();
    }

    void Set<T>(ref T field, T value)
    {
        field = value;
        Apply();
    }

    void Apply()
    {
        // Setters may run before OnEnable has made the children. The values wait in the fields
        // until OnEnable calls Apply.
        if (card == null || film == null) return;
        bool twoLayers = mode == StickerBagUIMode.HighQualityTwoLayer;
        card.Sticker = sticker;
        card.PlasticVariant = film.PlasticVariant = plasticVariant;
        (card.Material, film.Material) = (twoLayers ? cardMaterial : mobileLiteMaterial, filmMaterial);
        film.Node.Active = twoLayers && enableFilm && filmMaterial != null;
    }
}

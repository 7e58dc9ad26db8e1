/*
 * Puts words and a picture on the card and frames that picture. The picture is either a sprite,
 * through SetArtwork, or part of a rendered texture, through SetArtworkTexture;
 * runtimeArtworkAspect is above zero while a texture is the current one. Both paths call
 * ApplyArtworkCover, which sizes the picture from its proportions when the style pins the framing.
 * ApplyPinnedArtworkScale then works against the card's own scale, so it has to run again whenever
 * that scale changes.
 */
namespace Vantor.UI.Widgets;

// The artwork is an image, which shows textures through a presenter, or a raw image, which shows both by itself.
public partial class SelectionCard
{
    const float ArcadePixelSize = 104f;
    static readonly Vector2 ArcadePlace = new(0f, -31f), ArcadeSize = new(360f, 126f);

    [Authored(Optional = true)] ArcadeText customArcadeLabel;
    [Authored] Vector2 artworkOffset;

    CarPreviewTexturePresenter? runtimeArtwork;
    float runtimeArtworkAspect;
    /// <summary>
    /// Kept because ArtworkSprite can read a sprite back from an Image but not from other artwork,
    /// and because ClearArtworkTexture puts it back on a raw image.
    /// </summary>
    Sprite? artworkSprite;

    public Vector2 ArtworkOffset
    {
        get => artworkOffset;
        set
        {
            artworkOffset = value;
            artwork?.Rect.Position = value;
        }
    }

    Sprite? ArtworkSprite => artwork is Image image ? image.Sprite : artworkSprite;

    /// <summary>Without a sprite, a rendered picture that is showing stays.</summary>
    public virtual void SetContent(string? value, Sprite? sprite)
    {
        customArcadeLabel?.Node.Active = false;
        label?.Value = value;
        label?.Node.Active = !string.IsNullOrEmpty(value);
        // With a texture of aspect 1.5 showing, a null sprite changes nothing; with aspect 0 it
        // empties the artwork.
        if (sprite != null || runtimeArtworkAspect <= 0f) SetArtwork(sprite);
    }

    public virtual void SetDetails(string? header, string? title)
    {
        // Hands the current sprite back, so that new words alone do not remove the picture.
        SetContent(title, runtimeArtworkAspect > 0f ? null : ArtworkSprite);
        headerLabel ??= Node.FindAllInChildren<Text>().Find(text => text != label && text.Node.Name == "HeaderLabel");
        headerLabel?.Node.Active = !string.IsNullOrEmpty(header);
        headerLabel?.Value = header;
    }

    public void SetArcadeContent(string value, Sprite sprite, bool wrapTitle = false)
    {
        customArcadeLabel ??= CreateCustomArcadeLabel();
        (customArcadeLabel.Wrap, customArcadeLabel.Text) = (wrapTitle, value);
        customArcadeLabel.Node.Active = !string.IsNullOrEmpty(value);
        label?.Node.Active = false;
        SetArtwork(sprite);
    }

    public void SetArtwork(Sprite? sprite, bool asStickerBag = false)
    {
        if (artwork == null) return;
        // Resets the texture's aspect to 0, so that ApplyArtworkCover below measures the new
        // sprite and not the texture that was there.
        ClearArtworkTexture();
        artworkSprite = sprite;
        if (artwork is StickerBagGraphic bag) bag.Present(sprite, asStickerBag);
        else artwork.ShowSprite(sprite);
        ShowArtwork(sprite != null);
        ApplyArtworkCover();
    }

    /// <summary>Shows a part of a rendered picture; none leaves the card without artwork.</summary>
    public void SetArtworkTexture(Texture? texture, Rect uv)
    {
        if (artwork == null) return;
        runtimeArtwork ??= CarPreviewTexturePresenter.For(artwork as Image);    // it counts from here how long the place is empty
        // Clearing can enable the artwork again, so ShowArtwork has to come after it.
        if (texture == null) ClearArtworkTexture();
        ShowArtwork(texture != null);
        if (texture == null) return;

        // Proportions of the part in texels: a uv 0.5 wide and 1 high on a 1024 by 512 texture
        // gives 512 / 512 = 1.
        runtimeArtworkAspect = uv.Width * texture.Width / Math.Max(uv.Height * texture.Height, 1f);
        ApplyArtworkCover();
        if (artwork is RawImage raw) (raw.Picture, raw.UvRect) = (texture, uv);
        runtimeArtwork?.Show(texture, uv);
        runtimeArtwork?.SetColor(artwork.Color * artwork.Tint);
        ApplyPinnedArtworkScale();
    }

    public void ClearArtworkTexture()
    {
        runtimeArtwork?.Hide();
        // Reads the aspect before it is reset below, because a raw image needs its sprite back
        // just when a texture had replaced it.
        if (runtimeArtworkAspect > 0f && artwork is RawImage) artwork.ShowSprite(artworkSprite);
        else artwork?.Enabled = true;
        runtimeArtworkAspect = 0f;
    }

    public void SetBrandLogo(Sprite? logo)
    {
        if (brandLogo == null) return;
        (brandLogo.Sprite, brandLogo.PreserveAspect, brandLogo.Node.Active) = (logo, true, logo != null);
    }

    // A look keeps its lock on the picture's node, so that node stays.
    void ShowArtwork(bool shown)
    {
        artwork!.Enabled = shown;
        artwork.Node.Active = shown || (look != null && artwork is RawImage);
    }

    ArcadeText CreateCustomArcadeLabel()
    {
        var node = new Node("ArcadeLabel", AnimatedRect.Node) { Active = false, Layer = Node.Layer };
        // Top centre serves as pivot and as both anchors, so ArcadePlace sets the label's top edge
        // 31 units below that of the animated part.
        var top = node.Rect().Pivot = new Vector2(0.5f, 1f);
        node.Rect().Set(top, top, ArcadePlace, ArcadeSize);
        node.Add<RawImage>();
        var title = node.Add<ArcadeText>();
        title.Configure("", ArcadePixelSize);
        return title;
    }

    void ApplyArtworkCover()
    {
        if (!PinnedFraming(Style) || artwork == null || artworkRoot == null) return;
        float aspect = runtimeArtworkAspect > 0f ? runtimeArtworkAspect : ArtworkSprite?.Aspect ?? 0f;
        if (aspect <= 0f) return;
        var middle = artwork.Rect.Pivot = new Vector2(0.5f);
        artwork.Rect.Set(middle, middle, artworkOffset, Vector2.Max(artworkRoot.Size, Vector2.One).CoverAspect(aspect));
    }

    // The artwork is as large as the chosen card needs it, whatever the card's scale.
    void ApplyPinnedArtworkScale()
    {
        if (!PinnedFraming(Style) || artworkRoot == null) return;
        // Takes the mask's lower left inset off twice, which counts on equal insets on opposite
        // sides.
        var inner = Vector2.Max(RectTransform.Size - 2f * (artworkMask?.OffsetMin ?? Vector2.Zero), Vector2.One);
        var needed = inner / Vector2.Max(artworkRoot.Size, Vector2.One) * SelectedScale;
        // The larger axis wins, so that both are covered. If inner and root are equal, the chosen
        // scale is 1.1 by 1.2 and the overscan is 1, the zoom is 1.2; a card shown at 0.8 then
        // gets a local scale of 1.5, which is 1.2 on screen.
        float pinnedArtworkZoom = Style.imageOverscan * Math.Max(needed.X, needed.Y);
        artworkRoot.Node.LocalScale = new Vector3(new Vector2(pinnedArtworkZoom) / ShownScale, 1f);
    }
}

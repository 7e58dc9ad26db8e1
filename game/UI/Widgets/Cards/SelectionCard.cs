/*
 * Holds the card's parts and state and takes the calls that change them. Changes of selection and
 * lock go through ApplyTargets, while a new style or framing goes through ApplyStyle, which also
 * updates overlays and artwork and ends in an immediate ApplyTargets. OnFrame blends towards the
 * targets unless an external animation holds the card. Touches are moved to the animated part as
 * soon as that has a size, which is why EnsureHitArea is tried again from OnFrame.
 */
namespace Vantor.UI.Widgets;

/// <summary>
/// A card to pick in a carousel or grid. Chosen, it grows, brightens, glows and draws above its neighbours. Every part is optional;
/// with a <see cref="CardLook"/>, that does the tinting.
/// </summary>
public partial class SelectionCard : Component
{
    public static readonly Color LockedTint = new(0.376f, 0.404f, 0.439f);

    [Authored(Optional = true)] Graphic? frame, artwork, glow, selectionIcon, vignette, topFade, hitArea;
    [Authored(Optional = true)] UiRect animationRoot, artworkMask, artworkRoot;
    [Authored(Optional = true)] Text? label, headerLabel;
    [Authored(Optional = true)] Image brandLogo;
    [Authored(Optional = true)] PriceTag priceTag;
    [Authored(Optional = true)] Canvas? sortingCanvas;
    [Authored(Optional = true)] CardLook look;
    [Authored] GraphicSkin selectedFrame, unselectedFrame;
    [Authored] Color selectedTint = Color.White, unselectedTint = new(0.55f, 0.58f, 0.64f);
    [Authored] float animationSpeed = 14f;
    [Authored] CardStyle style = new();
    [Authored] bool selected = true, locked;

    bool hitAreaResolved, externalAnimation;
    float targetHorizontalOffset;

    public Button? Button => field ??= Node.Get<Button>();
    public UiRect RectTransform => field ??= Node.Rect();

    /// <summary>The part of the card that scales and slides.</summary>
    public UiRect AnimatedRect => animationRoot ?? RectTransform;

    public UiRect VisualRect => AnimatedRect;
    public bool IsSelected => selected;
    public bool IsLocked => locked;
    public Graphic? GlowImage => glow;
    public CardStyle Style => style ??= new CardStyle();
    /// <summary>
    /// Goes up with each ConfigureStyle call, even for the same style object, so comparing numbers
    /// reveals a call in between.
    /// </summary>
    public int StyleVersion { get; private set; }
    public bool HasBrandLogoSlot => brandLogo != null;
    public CardLook Look => look;
    /// <summary>
    /// Starts at the parent, so that the card cannot count as its own outer card.
    /// </summary>
    public bool NestedInCard => Node.Parent?.FindInParents<SelectionCard>() != null;

    /// <summary>False for a kind of card that shows by itself that it is chosen.</summary>
    protected virtual bool DriveSelectionVisuals => true;

    protected virtual bool DriveSelectionGlow => DriveSelectionVisuals;
    protected virtual bool AllowDarkeningOverlays => true;

    /// <summary>
    /// A null style counts as tinting the frame, and in PinnedFraming below as not pinned.
    /// </summary>
    public static bool FrameTints(CardStyle style) => style?.frameTintsWithSelection ?? true;

    public static bool PinnedFraming(CardStyle style) => style?.pinnedArtworkFraming ?? false;

    /// <summary>
    /// Without immediate, the marker, the sorting order and the frame's skin still switch at once;
    /// scale, glow and blended tints follow over the next frames.
    /// </summary>
    public virtual void SetSelected(bool value, bool immediate = false)
    {
        selected = value;
        Button?.Chosen = value;
        ApplyTargets(immediate);
    }

    public void SetLocked(bool value, bool immediate = false)
    {
        locked = value;
        ApplyTargets(immediate);
    }

    /// <summary>Locks the card if the player is below that level. An open card's price tag is left alone.</summary>
    public void SetRequiredLevel(int? level, bool immediate = false)
    {
        // No level means an open card. Past the return below the card is locked, so level has a
        // value there and may be unwrapped.
        SetLocked(level is { } needed && !ContentLocks.IsUnlocked(needed), immediate);
        if (!locked) return;
        priceTag?.ShowRequiredLevel(level!.Value);
        look?.ShowLevel(level!.Value);
    }

    public void SetPrice(long? amount, bool affordable)
    {
        // Null hides the tag, while a price of 0 is still shown.
        if (amount is { } price) priceTag?.Show(price, affordable);
        else priceTag?.Hide();
    }

    public void SetPartPrice(WorkshopPoints.PartQuote quote) => priceTag?.ShowPart(quote);

    /// <summary>Holds the card still for another animation.</summary>
    public void BeginExternalAnimation() => externalAnimation = true;

    public void EndExternalAnimation(bool immediate = true)
    {
        externalAnimation = false;
        // ApplyTargets sets the glow's alpha but not its scale, so a jump has to reset the scale
        // here.
        if (immediate && DriveSelectionGlow) glow?.Node.LocalScale = Vector3.One;
        ApplyTargets(immediate);
    }

    public void ConfigureStyle(CardStyle value)
    {
        style = value;
        StyleVersion++;
        ApplyStyle();
    }

    public void Configure(Graphic frame, Graphic artwork, Graphic glow, Text label, GraphicSkin selectedFrame, GraphicSkin unselectedFrame)
    {
        this.frame = frame;
        this.artwork = artwork;
        this.glow = glow;
        this.label = label;
        (this.selectedFrame, this.unselectedFrame) = (selectedFrame, unselectedFrame);
        ApplyTargets(immediate: true);
    }

    public void ConfigureFraming(UiRect mask, UiRect pinnedArtwork, Graphic vignette, Graphic topFade)
    {
        artworkMask = mask;
        artworkRoot = pinnedArtwork;
        this.vignette = vignette;
        this.topFade = topFade;
        // The overlays and the artwork's cover depend on the parts just assigned, so ApplyTargets
        // alone would not be enough.
        ApplyStyle();
    }

    public void SetAnimationRoot(UiRect root)
    {
        (animationRoot, hitAreaResolved) = (root, false);
        EnsureHitArea();
        ApplyTargets(immediate: true);
    }

    public void SetHorizontalOffset(float offset, bool immediate = false)
    {
        targetHorizontalOffset = offset;
        // Otherwise OnFrame slides the card there, provided that it drives its selection visuals.
        if (immediate) Slide(1f);
    }

    protected override void OnCreate() => Button?.Tinted = null;

    protected override void OnEnable()
    {
        EnsureHitArea();
        ApplyStyle();
    }

    protected override void OnFrame()
    {
        // Comes before the check for an external animation, so that a held card still gets its hit
        // area.
        EnsureHitArea();
        if (externalAnimation) return;
        // Unscaled time keeps the cards moving while the game's time is slowed or stopped.
        float blend = Smooth.Factor(animationSpeed, Time.UnscaledFrame);
        if (DriveSelectionVisuals) AnimateSelectionVisuals(blend);
        AnimateGlow(blend);
    }

    /// <summary>
    /// Also runs while an external animation holds the card, so the marker keeps its shape under
    /// the scale which that animation sets.
    /// </summary>
    protected override void OnLateFrame() => ApplySelectionIconScale();

    // Taps must land on the part that is scaled, not on the place that the layout keeps for it.
    void EnsureHitArea()
    {
        // An animated part not yet laid out is skipped without marking it resolved, so a later
        // frame tries again.
        if (hitAreaResolved || AnimatedRect == RectTransform || AnimatedRect.Width <= 1f || AnimatedRect.Height <= 1f) return;
        // Set before the search, so that a missing graphic is logged once and not every frame.
        hitAreaResolved = true;
        hitArea ??= AnimatedRect.Node.Get<Graphic>();
        if (hitArea == null)
        {
            Log.Error($"[SelectionCard] {Node.Name} has no visual hit-area graphic; it must be added in the card's template.");
            return;
        }

        // The order matters: if the card's own graphic is also the hit area, the next line makes
        // it touchable again.
        Node.Get<Graphic>()?.Touchable = false;
        hitArea.Touchable = true;
    }

    void ApplySortingOrder()
    {
        sortingCanvas ??= Node.Get<Canvas>();
        // Inside a grid, a shelf or another card, the card gives up its own sorting and draws in
        // order with its surroundings; a missing canvas is no error there.
        bool clipped = Node.FindInParents<VerticalCardGrid>() != null || Node.FindInParents<ShelfScrollRect>() != null;
        if (NestedInCard || clipped) sortingCanvas?.OwnSorting = false;
        else if (sortingCanvas == null)
            Log.Error($"[SelectionCard] {Node.Name} has no sorting canvas; it must be added in the card's template.");
        else (sortingCanvas.OwnSorting, sortingCanvas.SortingOrder) = (true, OrderOf(sortingCanvas.Parent) + (selected ? 1 : 0));
    }

    /// <summary>
    /// Climbs past canvases without their own sorting to the one that sets the order, or to the
    /// outermost; no canvas counts as 0. If that order is 20, a chosen card gets 21 and the others
    /// 20.
    /// </summary>
    static int OrderOf(Canvas? canvas) =>
        canvas is { OwnSorting: false, Parent: { } outer } ? OrderOf(outer) : canvas?.SortingOrder ?? 0;
}

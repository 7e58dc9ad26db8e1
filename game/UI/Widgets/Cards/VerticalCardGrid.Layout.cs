/*
 * Lays the cards out in centred columns, sizes the scrolled content and, with fitToRows, the panel
 * around it. Reflow does the placing when the cards or the header band change, or when OnLateFrame
 * notices another width. FitToRows settles the wanted height: it applies at once before the grid
 * has been seen, and afterwards OnLateFrame grows the panel towards it. Fitted heights start from
 * the authored sizes in Fit, so repeated passes do not add up.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

public sealed partial class VerticalCardGrid : IResizeHandler
{
    const float SmallestWidthChange = 0.1f, OverflowTolerance = 1f;

    [Authored] Vector2 cellSize = new(320f), spacing = new(16f);
    [Authored] Vector4 padding = new(20f, 32f, 20f, 20f);    // left, bottom, right, top
    [Authored(Optional = true)] Node[] scrollCues = [];
    [Authored] bool fitToRows;

    float lastViewportWidth = -1f, headerBand;
    float? fittedHeight;
    bool fitting, isSeen;

    public float RowStep => cellSize.Y + spacing.Y;

    UiRect Panel => Node.Rect();
    UiRect Area => content.Parent ?? Panel;
    UiRect? Bar => Node.FindInChildren<ScrollBar>()?.Node.Rect();

    // Taken once, so that fitting never loses what the template said.
    AuthoredFit Fit => field ??= new AuthoredFit(Panel.Height, Panel.OffsetMin.Y, Area == Panel ? 0f : -Area.OffsetMax.Y,
        Area == Panel ? 0f : Area.OffsetMin.Y, Bar?.OffsetMax.Y ?? 0f);

    /// <summary>Keeps room above the cards, by which a panel that fits its rows grows.</summary>
    public void SetHeaderBand(float height)
    {
        height = Math.Max(height, 0f);
        if (!fitToRows || content == null || Maths.Approximately(height, headerBand)) return;
        // Must be read before the offsets below change, since the first read records the
        // template's values.
        var fit = Fit;
        headerBand = height;
        if (Area != Panel) Area.OffsetMax = Area.OffsetMax.WithY(-fit.TopInset - height);
        Bar?.OffsetMax = Bar.OffsetMax.WithY(fit.ScrollbarTop - height);
        content.Position = Vector2.Zero;
        Reflow();
    }

    /// <summary>
    /// No real width is within reach of -1, so the next late frame reflows even if the width stayed
    /// the same.
    /// </summary>
    void IResizeHandler.OnResized() => lastViewportWidth = -1f;

    protected override void OnLateFrame()
    {
        if (content != null && Math.Abs(Area.Width - lastViewportWidth) >= SmallestWidthChange) Reflow();
        if (fittedHeight is { } wanted) SetHeight(MenuMotion.Grow(Panel.Height, wanted));
        isSeen = true;
    }

    protected override void OnDisable() => isSeen = false;

    void Reflow()
    {
        // FitToRows changes rects that can lead back here; the flag stops such a nested pass.
        if (scrollRect == null || fitting) return;
        var step = cellSize + spacing;
        float usable = Math.Max(cellSize.X, Area.Width - padding.X - padding.Z);
        // An area 1080 wide with side padding of 20 leaves 1040. With cells of 320 and gaps of 16,
        // 1056 / 336 gives 3 columns, and 7 cards need 9 / 3 = 3 rows.
        int columns = Math.Max(1, Maths.FloorToInt((usable + spacing.X) / step.X)), rows = (cards.Count + columns - 1) / columns;
        // Centres the columns in what is left over: 20 + (1040 - 1008 + 16) / 2 = 44 in that
        // example.
        float left = padding.X + Math.Max(0f, (usable - columns * step.X + spacing.X) / 2f);
        for (int i = 0; i < cards.Count; i++)
        {
            // A card that is gone leaves its cell empty; the others keep the places of their
            // indices.
            if (cards[i].OrNull()?.RectTransform is not { } card) continue;
            var middle = new Vector2(left, padding.W) + new Vector2(i % columns, i / columns) * step + cellSize / 2f;
            card.Pivot = new Vector2(0.5f);
            card.Set(Vector2.UnitY, Vector2.UnitY, middle.WithY(-middle.Y), cellSize);
        }

        float height = Math.Max(0f, rows * step.Y - spacing.Y) + padding.Y + padding.W;
        content.Pivot = new Vector2(0.5f, 1f);
        content.Set(Vector2.UnitY, Vector2.One, content.Position.WithX(0f), new Vector2(0f, height));
        // Fits where the upper and lower anchors meet, since a stretched panel takes its height
        // from its parent.
        if (fitToRows && Maths.Approximately(Panel.AnchorMin.Y, Panel.AnchorMax.Y)) FitToRows(height);

        // The panel may still be growing, so the height yet to come is counted as room already
        // there.
        bool overflows = Area.Height + (fittedHeight - Panel.Height ?? 0f) + OverflowTolerance < height;
        scrollRect.Vertical = scrollCues.Length == 0 || overflows;
        Bar?.Node.Active = overflows;
        if (!scrollRect.Vertical) content.Position = Vector2.Zero;
        foreach (var cue in scrollCues)
            cue.Active = scrollRect.Vertical;
        lastViewportWidth = Area.Width;
    }

    void FitToRows(float contentHeight)
    {
        var fit = Fit;
        bool overflows = contentHeight > fit.Height - fit.TopInset - fit.BottomInset + OverflowTolerance;
        // An authored height of 800 with insets of 60 above and 100 below holds 640. Content of
        // 500 fits, the lower inset drops to 60 and the panel becomes 620; longer content keeps
        // 800 and scrolls.
        float bottomInset = overflows ? fit.BottomInset : Math.Min(fit.TopInset, fit.BottomInset);
        float height = headerBand + (overflows ? fit.Height : Math.Min(fit.Height, fit.TopInset + contentHeight + bottomInset));

        fitting = true;
        if (Area != Panel) Area.OffsetMin = Area.OffsetMin.WithY(bottomInset);
        fittedHeight = height;
        if (!isSeen) SetHeight(height);
        if (!overflows) content.Position = Vector2.Zero;
        fitting = false;
    }

    /// <summary>
    /// Keeps the lower edge where the template has it, so the panel grows upwards.
    /// </summary>
    void SetHeight(float height) => Panel.SetOffsets(Panel.OffsetMin.WithY(Fit.Bottom), Panel.OffsetMax.WithY(Fit.Bottom + height));

    sealed record AuthoredFit(float Height, float Bottom, float TopInset, float BottomInset, float ScrollbarTop);
}

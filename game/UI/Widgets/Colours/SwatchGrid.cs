/*
 * Fills its node with colour cells, one per paint in a palette, and remembers each cell with its
 * paint and required level. Build makes the list that selection, lock checks and layout read, so
 * it comes first. Arrange places the cells from the current width and runs again on a resize.
 * Selecting only recolours rings; the choice itself is not stored.
 */
namespace Vantor.UI.Widgets;

/// <summary>A whole palette as a grid of swatches that fills its own width.</summary>
public sealed class SwatchGrid : Component, IResizeHandler
{
    [Authored] Template cellTemplate;
    [Authored] Color ringSelected = new(0.36f, 0.91f, 1f), ringRest = new(1f, 1f, 1f, 0.1f), lockedPlate = new(0.07f, 0.08f, 0.1f);
    [Authored] float lockedColorStrength = 0.26f, cellGap = 4f;
    [Authored] float cellHeight;    // 0: square
    [Authored] int columnsOverride;
    [Authored] bool opaqueFill, centreLastRow;

    readonly List<(ColourCell Cell, PaintColor Color, int Level)> swatches = [];

    public int Count => swatches.Count;
    public UiRect Rect => Node.Rect();

    public void Build(IEnumerable<PaintColor> palette, Action<PaintColor> onPick, Func<PaintColor, int>? requiredLevelOf = null)
    {
        // A null palette leaves the old swatches standing; an empty one clears them.
        if (palette == null) return;
        foreach (var child in Node.Children.ToArray())
        {
            child.Active = false;
            child.Destroy();
        }

        swatches.Clear();
        foreach (var color in palette)
        {
            var cell = ColourCell.Create(cellTemplate, Node, "Swatch-" + color.Id, onPick == null ? null : () => onPick(color));
            int level = requiredLevelOf?.Invoke(color) ?? 1;
            // At the default strength of 0.26 the locked look is 26% paint and 74% plate.
            var dimmed = Color.Lerp(lockedPlate, color.Color, lockedColorStrength);
            cell.Paint(opaqueFill ? color.Color.WithAlpha(1f) : color.Color, dimmed, level);
            swatches.Add((cell, color, level));
        }

        ClearSelection();
        Arrange();
    }

    /// <summary>Answers the swatch's index, or 0 if there is none.</summary>
    public int SelectById(string colorId) => Select(color => color.Id == colorId);

    /// <summary>
    /// Comparing RGB hex text leaves alpha out of the match.
    /// </summary>
    public int SelectByColor(Color color) => Select(swatch => swatch.Color.ToHexRgb() == color.ToHexRgb());

    public void ClearSelection() => Select(_ => false);

    /// <summary>
    /// A colour outside the grid counts as level 1, as does a palette built without a level
    /// function.
    /// </summary>
    public int RequiredLevelOf(PaintColor color) =>
        swatches.Where(swatch => swatch.Color.Id == color.Id).Select(swatch => swatch.Level).FirstOrDefault(1);

    public bool IsLocked(PaintColor color) => !ContentLocks.IsUnlocked(RequiredLevelOf(color));

    void IResizeHandler.OnResized() => Arrange();

    int Select(Func<PaintColor, bool> matches)
    {
        foreach (var swatch in swatches)
            swatch.Cell.Ring.Color = matches(swatch.Color) ? ringSelected : ringRest;
        // If several swatches match, they all light up and the last one's index is returned.
        return Math.Max(0, swatches.FindLastIndex(swatch => matches(swatch.Color)));
    }

    void Arrange()
    {
        if (Count == 0 || Rect.Width <= 0f) return;
        int columns = columnsOverride > 0 ? columnsOverride : PaintColorCatalog.GridColumns;
        var step = new Vector2(Rect.Width / columns, cellHeight > 0f ? cellHeight + cellGap : Rect.Width / columns);
        for (int i = 0; i < Count; i++)
        {
            var (row, column) = Math.DivRem(i, columns);
            // With 10 swatches in 4 columns, row 2 has 12 - 10 = 2 places free and moves right by
            // 1 column. Fuller rows give a negative number, which becomes 0.
            float shift = centreLastRow ? Math.Max(0, columns * (row + 1) - Count) / 2f : 0f;
            var middle = new Vector2(column + shift + 0.5f, -row - 0.5f) * step;
            swatches[i].Cell.Rect.Set(Vector2.UnitY, Vector2.UnitY, middle, step - new Vector2(cellGap));
        }

        // Only a rect with no vertical stretch takes its height from the rows, rounded up: 10
        // swatches in 4 columns need 3.
        if (Rect.AnchorMin.Y == Rect.AnchorMax.Y) Rect.Height = step.Y * ((Count + columns - 1) / columns);
    }
}

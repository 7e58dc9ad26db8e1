/*
 * Keeps one chosen column and row in a palette and paints two strips of cells from them. Build
 * takes the palette and makes the cells, and Refresh paints them anew after each change of choice,
 * palette or car colour. Pick answers a tap and reports it to the callback, while SelectById moves
 * the choice and scrolls to it without a report. A flat palette has row 0 only and hides the
 * shades.
 */
namespace Vantor.UI.Widgets;

/// <summary>A palette as a strip of hues that scrolls, over the ten shades of the chosen hue. A small palette is one flat strip.</summary>
public sealed class HueShadeRows : Component
{
    const int Columns = PaintColorCatalog.GridColumns, Rows = PaintColorCatalog.GridRows, SwatchRow = PaintColorCatalog.VividRow;
    const float LockedDarkening = 0.1f;

    [Authored] Template cellTemplate;
    [Authored] UiRect colourContent, shadeRow;
    [Authored] ScrollView colourScroll;
    [Authored(Optional = true)] ScrollCues colourCues;
    [Authored] float colourWidth = 130f, colourGap = 12f, shadeGap = 10f;
    [Authored] Color ringSelected = new(0.56f, 0.92f, 1f), lockShade = new(0.03f, 0.06f, 0.1f);

    readonly List<ColourCell> colours = [], shades = [];
    IReadOnlyList<PaintColor> palette = [];
    Action<PaintColor> picked;
    Func<PaintColor, int>? levelOf;
    int column, row;
    string? onCarId;

    /// <summary>
    /// An empty palette does not count as flat, so it still gets the full set of cells.
    /// </summary>
    public bool Flat => palette.Count is > 0 and < Columns * Rows;

    int Hues => Flat ? palette.Count : Columns;
    float Step => colourWidth + colourGap;

    public void Build(IReadOnlyList<PaintColor> colors, Action<PaintColor> onPick, Func<PaintColor, int>? requiredLevelOf = null)
    {
        (palette, picked, levelOf) = (colors ?? [], onPick, requiredLevelOf);
        (column, row) = (Math.Min(column, Hues - 1), Flat ? 0 : row);
        CreateCells();
        shadeRow.Node.Active = !Flat;
        // The last cell has no gap after it: 5 colours take 5 * 142 - 12 = 698.
        FitStrip(Hues * Step - colourGap);
        Refresh();
    }

    /// <summary>Answers the colour's index, or -1 if the palette lacks it.</summary>
    public int SelectById(string colorId)
    {
        int index = palette.Select(color => color.Id).ToList().IndexOf(colorId);
        if (index < 0) return -1;
        (row, column) = Math.DivRem(index, Hues);
        Refresh();
        colourScroll.RevealSideways(column * Step, column * Step + colourWidth, colourGap, colourWidth / 2f);
        return index;
    }

    public void SetOnCar(string? colorId)
    {
        onCarId = colorId;
        Refresh();
    }

    public int RequiredLevel(PaintColor color) => levelOf?.Invoke(color) ?? 1;

    // Another finish has as many colours, and leaves them where they stand.
    void FitStrip(float width)
    {
        if (colourContent.Width == width) return;
        colourContent.Width = width;
        colourCues?.Refresh();
    }

    void CreateCells()
    {
        // Cells are only added, and Refresh hides those beyond a smaller palette, so a later Build
        // can use them again.
        while (colours.Count < Hues)
        {
            // The local copy gives each callback its own hue, while row is a field and is read at
            // the tap, so a new hue keeps the chosen shade.
            int hue = colours.Count;
            var cell = ColourCell.Create(cellTemplate, colourContent.Node, "Colour-" + hue, () => Pick(hue, row));
            cell.Rect.Set(Vector2.Zero, Vector2.UnitY, new Vector2(hue * Step + colourWidth / 2f, 0f), new Vector2(colourWidth, 0f));
            colours.Add(cell);
        }

        while (shades.Count < Rows)
        {
            int shade = shades.Count;
            var cell = ColourCell.Create(cellTemplate, shadeRow.Node, "Shade-" + shade, () => Pick(column, shade));
            cell.Rect.Cover(new Vector2(shade / (float)Rows, 0f), new Vector2((shade + 1f) / Rows, 1f));
            // Half a gap goes on each inner side, so neighbours stand a whole gap apart and the
            // outer cells touch the ends of the row.
            cell.Rect.SetOffsets(Vector2.Right * (shade > 0 ? shadeGap / 2f : 0f), Vector2.Left * (shade < Rows - 1 ? shadeGap / 2f : 0f));
            shades.Add(cell);
        }
    }

    /// <summary>
    /// The palette lists all hues of one shade, then all of the next. A flat one has no shades, so
    /// the shade is ignored.
    /// </summary>
    PaintColor At(int hue, int shade) => palette[Flat ? hue : hue + Columns * shade];

    // A hue shows its middle shade, but is locked as the chosen shade of it is.
    void Refresh()
    {
        // At would index into nothing here.
        if (palette.Count == 0) return;
        for (int hue = 0; hue < colours.Count; hue++)
        {
            colours[hue].Node.Active = hue < Hues;
            if (hue >= Hues) continue;
            // The hue is ticked if any of its shades is on the car, even one that is not shown.
            bool onCar = Enumerable.Range(0, Rows).Any(shade => At(hue, shade).Id == onCarId);
            Paint(colours[hue], At(hue, SwatchRow), RequiredLevel(At(hue, row)), hue == column, onCar);
        }

        for (int shade = 0; shade < Rows && !Flat; shade++)
            Paint(shades[shade], At(column, shade), RequiredLevel(At(column, shade)), shade == row, At(column, shade).Id == onCarId);
    }

    void Paint(ColourCell cell, PaintColor color, int level, bool selected, bool onCar)
    {
        cell.Paint(color.Color, Color.Lerp(color.Color, lockShade, LockedDarkening), level, onCar);
        cell.Ring.Tint = selected ? ringSelected : Color.Clear;
    }

    /// <summary>
    /// The choice is stored and painted before the callback runs, so the callback already meets the
    /// new state.
    /// </summary>
    void Pick(int hue, int shade)
    {
        if (palette.Count == 0) return;
        (column, row) = (hue, shade);
        Refresh();
        picked?.Invoke(At(hue, shade));
    }
}

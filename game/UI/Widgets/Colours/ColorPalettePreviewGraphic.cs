/*
 * Draws the palette that PaintColorCatalog gives for a null finish as squares, filled row by row
 * from the top left.
 */
namespace Vantor.UI.Widgets;

/// <summary>The catalogue's grid of vivid colours as one picture, with a ring round the first.</summary>
public sealed class ColorPalettePreviewGraphic : Graphic
{
    [Authored] float gap = 4f, selectionRing = 3f;
    [Authored] Color selectedColor = new(0.36f, 0.91f, 1f);

    protected override void BuildMesh(UiMesh mesh)
    {
        float cell = Rect.Width / PaintColorCatalog.GridColumns;
        foreach (var (index, color) in PaintColorCatalog.PaletteFor(null).Index())
        {
            var (row, column) = Math.DivRem(index, PaintColorCatalog.GridColumns);
            // Half the gap comes off each side, so neighbours stand a full gap apart.
            var square = new Rect(Rect.Local.XMin + cell * column, Rect.Local.YMax - cell * (row + 1), cell, cell).Grown(-gap / 2f);
            // The ring is a full square that the smaller colour square then covers but for its
            // edge.
            if (index == 0) mesh.AddRect(square, selectedColor);
            mesh.AddRect(index == 0 ? square.Grown(-selectionRing) : square, color.Color);
        }
    }
}

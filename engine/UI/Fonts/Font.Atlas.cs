/*
 * Packs glyphs into atlas pages and fills their cells with signed distances. Reserve claims a cell
 * through MakeRoom and records the glyph, then Draw writes its texels. The shelf fields describe
 * the last page only, so space left on earlier pages is not used again.
 */
namespace Vantor.Engine.UI;

public sealed partial class Font
{
    // Glyphs fill a page in shelves from the bottom up.
    [Stored] int shelfX, shelfY, shelfHeight;

    /// <summary>Puts a character into the atlas; false when the face lacks it or the last page is full.</summary>
    public bool TryAdd(int code)
    {
        if (glyphs.ContainsKey(code)) return true;
        if (!typeface.Has(code) || Reserve(code) is not { } glyph) return false;
        Draw(glyph);
        return true;
    }

    public void Add(string characters) => Add(characters.EnumerateRunes().Select(rune => rune.Value));

    /// <summary>Adds all that the face has and the pages can hold.</summary>
    public void Add(IEnumerable<int> codes)
    {
        // Distinct matters: the sort reads all codes before the first Reserve, so the glyphs check
        // would let a repeated code through twice. Similar heights side by side waste less of a
        // shelf.
        var tallestFirst = codes.Distinct().Where(code => typeface.Has(code) && !glyphs.ContainsKey(code))
            .OrderByDescending(code => (typeface.OutlineOf(code).Max - typeface.OutlineOf(code).Min).Y);
        // ToList finishes the reservations one after another, since they move the shared shelf
        // position; only the drawing runs in parallel. Glyphs that found no room drop out in
        // OfType.
        Parallel.ForEach(tallestFirst.Select(Reserve).OfType<Glyph>().ToList(), Draw);
    }

    Glyph? Reserve(int code)
    {
        var outline = typeface.OutlineOf(code);
        var size = (outline.Max - outline.Min) * PointSize;
        var glyph = new Glyph { Font = this, Code = code, Advance = typeface.AdvanceOf(code) * PointSize };
        // A blank takes no cell but is recorded for its advance; Draw skips it by its zero width.
        if (outline.IsEmpty) return glyphs[code] = glyph;

        (glyph.Width, glyph.Height) = (Maths.CeilToInt(size.X), Maths.CeilToInt(size.Y));
        (glyph.BearingX, glyph.BearingY) = (outline.Min.X * PointSize, outline.Min.Y * PointSize + glyph.Height);
        // The cell has padding on both sides: a 30 by 40 glyph with padding 8 takes 46 by 56
        // texels.
        if (!MakeRoom(glyph.Width + 2 * Padding, glyph.Height + 2 * Padding)) return null;

        (glyph.Page, glyph.X, glyph.Y) = (pages.Count - 1, shelfX + Padding, shelfY + Padding);
        shelfX += glyph.Width + 2 * Padding;
        shelfHeight = Math.Max(shelfHeight, glyph.Height + 2 * Padding);
        return glyphs[code] = glyph;
    }

    bool MakeRoom(int width, int height)
    {
        if (width > PageSize || height > PageSize) return false;
        // A full shelf closes at its tallest cell, and the next starts above it.
        if (shelfX + width > PageSize) (shelfX, shelfY, shelfHeight) = (0, shelfY + shelfHeight, 0);
        if (shelfY + height <= PageSize) return true;
        if (pages.Count >= settings.mostPages) return false;
        AddPage();
        return true;
    }

    void AddPage()
    {
        pages.Add(new Texture(PageSize, PageSize, settings.precise ? TextureFormat.R16 : TextureFormat.R8));
        (shelfX, shelfY, shelfHeight) = (0, 0, 0);
    }

    void Draw(Glyph glyph)
    {
        if (glyph.Width == 0) return;
        int width = glyph.Width + 2 * Padding, height = glyph.Height + 2 * Padding;
        // Scales ems to texels first, then moves the padded box's lower corner to the cell's
        // origin.
        var toCell = Matrix3x2.CreateScale(PointSize) * Matrix3x2.CreateTranslation(-glyph.Box(Padding).Min);
        float[] distances = typeface.OutlineOf(glyph.Code).Transformed(toCell).SignedDistances(width, height);

        var coarse = glyph.Atlas.Edit<byte>();
        var fine = glyph.Atlas.Edit<ushort>();
        for (int i = 0; i < distances.Length; i++)
        {
            int texel = (glyph.Y - Padding + i / width) * PageSize + glyph.X - Padding + i % width;
            // With padding 8 the scale is 16: a distance of 0 gives 0.5, 4 gives 0.75, and -8 or
            // less gives 0.
            float value = Maths.Clamp01(0.5f + distances[i] / GradientScale);
            if (settings.precise) fine[texel] = (ushort)MathF.Round(value * ushort.MaxValue);
            else coarse[texel] = Color32.ToByte(value);
        }
    }
}

namespace Vantor.Engine.UI;

/// <summary>The outlines and measures of a face, in ems, with the baseline at y 0 and y up.</summary>
public sealed class Typeface : Asset
{
    const int FixedFigureCodes = 0xE000, GlyphCodes = 0x110000;

    public float Ascent, Descent, LineGap, CapHeight;

    /// <summary>The advance of every figure in clocks and counters.</summary>
    public float FixedFigure;

    [Stored] readonly Dictionary<int, Entry> entries = [];
    [Stored] readonly Dictionary<long, float> kerning = [];
    [Stored] readonly List<Vector2> points = [];
    [Stored] readonly List<int> contourStarts = [0];

    public IEnumerable<int> Codes => entries.Keys;

    /// <summary>The private code under which a face may keep another drawing of a figure for clocks.</summary>
    public static int FixedFigureCode(int digit) => FixedFigureCodes + digit;

    /// <summary>The code, beyond all characters, under which a face for shaping keeps a glyph of its file.</summary>
    public static int GlyphCode(uint index) => GlyphCodes + (int)index;

    /// <summary>All glyphs of a TrueType file, each under its <see cref="GlyphCode"/>.</summary>
    public static Typeface OfEveryGlyph(byte[] file) => TrueTypeFace.ReadEveryGlyph(file);

    public bool Has(int code) => entries.ContainsKey(code);

    public float AdvanceOf(int code) => entries[code].Advance;

    public Outline OutlineOf(int code)
    {
        var contours = Enumerable.Range(entries[code].FirstContour, entries[code].Contours);
        return new Outline([.. contours.Select(contour => points[contourStarts[contour]..contourStarts[contour + 1]].ToArray())]);
    }

    /// <summary>What is added to the advance between two characters.</summary>
    public float Kerning(int left, int right) => kerning.TryGetValue(Pair(left, right), out float value) ? value : 0f;

    public void Add(int code, float advance, Outline outline)
    {
        entries[code] = new Entry(advance, contourStarts.Count - 1, outline.Contours.Length);
        foreach (var contour in outline.Contours)
        {
            points.AddRange(contour);
            contourStarts.Add(points.Count);
        }
    }

    public void SetKerning(int left, int right, float value) => kerning[Pair(left, right)] = value;

    // A code has 21 bits. The dictionary hashes by folding the halves, which would map many pairs onto one if we shifted by 32.
    static long Pair(int left, int right) => (long)left << 21 | (uint)right;

    readonly record struct Entry(float Advance, int FirstContour, int Contours);
}

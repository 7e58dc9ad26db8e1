/*
 * Turns a TrueType file into a Typeface measured in ems, through the stb_truetype port. Read picks
 * glyphs by character and adds kerning, while ReadEveryGlyph stores them by glyph index. Both
 * start from EmptyFace, whose unit scales the advances and outlines that Add stores.
 */
using static StbTrueTypeSharp.StbTrueType;

namespace Vantor.Engine.UI;

/// <summary>Reads the Latin, Greek and Cyrillic letters and the common marks of a TrueType file, with curves cut into lines.</summary>
static unsafe class TrueTypeFace
{
    const int LinesPerCurve = 4;
    const float UsualCapHeight = 0.7f;    // for scripts without capitals

    /// <summary>
    /// Both ends are included, hence the + 1 where the ranges are walked.
    /// </summary>
    static readonly (int First, int Last)[] Ranges = [(0x20, 0x24F), (0x370, 0x4FF), (0x1E00, 0x1EFF), (0x2010, 0x27BF)];

    /// <param name="kerned">The characters between which kerning is kept.</param>
    public static Typeface Read(byte[] file, int[] kerned)
    {
        using var font = CreateFont(file, 0) ?? throw new InvalidDataException("The font file cannot be read.");
        Typeface face = EmptyFace(font, out float unit);

        foreach (int code in Ranges.SelectMany(range => Enumerable.Range(range.First, range.Last - range.First + 1)))
        {
            // Index 0 means that the font lacks the character, so it is left out and the face does
            // not claim to have it.
            if (stbtt_FindGlyphIndex(font, code) is var glyph and not 0) Add(face, code, font, glyph, unit);
        }
        // Measured from the stored glyphs, so this must follow the loop above.
        face.CapHeight = face.OutlineOf('H').Max.Y;
        // The widest digit sets the width, so that each of the others fits in it.
        face.FixedFigure = "0123456789".Max(figure => face.AdvanceOf(figure));

        foreach (int left in kerned)
        {
            foreach (int right in kerned)
            {
                // Tries each ordered pair, so the work grows with the square of the kerned count;
                // zero kerning is not stored.
                if (stbtt_GetCodepointKernAdvance(font, left, right) is var kern and not 0) face.SetKerning(left, right, kern * unit);
            }
        }
        return face;
    }

    public static Typeface ReadEveryGlyph(byte[] file)
    {
        using var font = CreateFont(file, 0) ?? throw new InvalidDataException("The font file cannot be read.");
        Typeface face = EmptyFace(font, out float unit);
        for (int glyph = 0; glyph < font.numGlyphs; glyph++) Add(face, Typeface.GlyphCode((uint)glyph), font, glyph, unit);
        face.CapHeight = UsualCapHeight;
        return face;
    }

    static Typeface EmptyFace(stbtt_fontinfo font, out float unit)
    {
        // The size of one font unit in ems: with 2048 units per em, an advance of 1024 becomes
        // 0.5.
        unit = stbtt_ScaleForMappingEmToPixels(font, 1f);
        int ascent, descent, lineGap;
        stbtt_GetFontVMetrics(font, &ascent, &descent, &lineGap);
        return new Typeface { Ascent = ascent * unit, Descent = descent * unit, LineGap = lineGap * unit };
    }

    static void Add(Typeface face, int code, stbtt_fontinfo font, int glyph, float unit)
    {
        int advance, bearing;
        stbtt_GetGlyphHMetrics(font, glyph, &advance, &bearing);
        face.Add(code, advance * unit, OutlineOf(font, glyph).Transformed(Matrix3x2.CreateScale(unit)));
    }

    static Outline OutlineOf(stbtt_fontinfo font, int glyph)
    {
        stbtt_vertex* steps;
        // A glyph without a shape, such as a space, gives no steps: its outline is empty, but Add
        // still keeps its advance.
        int count = stbtt_GetGlyphShape(font, glyph, &steps);
        var contours = new List<List<Vector2>>();
        foreach (var step in new ReadOnlySpan<stbtt_vertex>(steps, count))
        {
            Vector2 to = new(step.x, step.y), control = new(step.cx, step.cy);
            if (step.type == STBTT_vmove) contours.Add([]);
            if (step.type == STBTT_vcurve)
            {
                // The curve starts at the last point so far, which must be taken before the loop
                // appends more.
                var from = contours[^1][^1];
                // Adds the points at t = 0.25, 0.5 and 0.75; the end point follows below, which
                // makes four lines. From (0, 0) by control (2, 4) to (4, 0), the middle point is
                // (2, 2).
                for (float t = 1f / LinesPerCurve; t < 1f; t += 1f / LinesPerCurve)
                    contours[^1].Add(Vector2.Lerp(Vector2.Lerp(from, control, t), Vector2.Lerp(control, to, t), t));
            }
            contours[^1].Add(to);
        }
        if (steps != null) stbtt_FreeShape(font, steps);
        // Fewer than three points enclose no area, so such contours are dropped.
        return new Outline([.. contours.Where(contour => contour.Count > 2).Select(contour => contour.ToArray())]);
    }
}

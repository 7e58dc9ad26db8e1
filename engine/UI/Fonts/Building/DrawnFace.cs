/*
 * Turns the JSON of a drawn face into a Typeface in one pass: measures first, then glyphs, then
 * kerning. Lengths in the file are in font units and leave here as shares of an em, so other sizes
 * need only a multiplication. A missing property throws.
 */
using System.Text.Json;

namespace Vantor.Engine.UI;

/// <summary>Reads a face of our own: JSON with measures, straight-edged contours for each character, and kerning pairs.</summary>
public static class DrawnFace
{
    const string FixedFigureEnding = ".fixed";

    public static Typeface Read(string json)
    {
        using var document = JsonDocument.Parse(json);
        var root = document.RootElement;
        // Read before anything else, because Length divides by it: with 1000 units per em, an
        // advance of 600 becomes 0.6.
        float em = root.GetProperty("unitsPerEm").GetSingle();
        var face = new Typeface
        {
            Ascent = Length(root.GetProperty("ascent")),
            Descent = Length(root.GetProperty("descent")),
            LineGap = Length(root.GetProperty("lineGap")),
            CapHeight = Length(root.GetProperty("capHeight")),
            FixedFigure = Length(root.GetProperty("fixedFigure")),
        };

        foreach (var glyph in root.GetProperty("glyphs").EnumerateObject())
        {
            // A name such as "7.fixed" stores its outline under the separate code for a fixed
            // figure 7; otherwise the name's first char is the code.
            int code = glyph.Name.EndsWith(FixedFigureEnding) ? Typeface.FixedFigureCode(glyph.Name[0]) : glyph.Name[0];
            var contours = glyph.Value.GetProperty("contours").EnumerateArray().Select(Contour);
            face.Add(code, Length(glyph.Value.GetProperty("advance")), new Outline([.. contours]));
        }
        foreach (var pair in root.GetProperty("kerning").EnumerateObject())
            face.SetKerning(pair.Name[0], pair.Name[1], Length(pair.Value));
        return face;

        float Length(JsonElement units) => units.GetSingle() / em;

        Vector2[] Contour(JsonElement points) => [.. points.EnumerateArray().Select(xy => new Vector2(Length(xy[0]), Length(xy[1])))];
    }
}

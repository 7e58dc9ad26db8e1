namespace Vantor.UI.Hud;

/// <summary>The box of a label that its pivot refers to.</summary>
public enum GaugeTextBox { GlyphBounds, CapHeight, AscenderDescender }

/// <summary>Lays one short line of a font's glyphs into a mesh, at any place and angle.</summary>
/// <param name="characterSpacing">In hundredths of the font size.</param>
public struct GaugeTextRun(Font font, float fontSize, bool bold, bool italic, float characterSpacing)
{
    readonly float elementScale = fontSize / font.PointSize;

    /// <summary>Characters that the font lacks, white space apart.</summary>
    public int MissingGlyphs { get; private set; }

    public readonly float AdvanceOf(Glyph glyph) => elementScale * glyph.Advance + characterSpacing * fontSize * 0.01f;

    public readonly Rect Measure(string text, GaugeTextBox box)
    {
        Rect? ink = null;
        float pen = 0f;
        foreach (char character in text)
        {
            if (font.Find(character) is not { } glyph) continue;
            var own = new Rect(glyph.Box().Min * elementScale + new Vector2(pen, 0f), glyph.Box().Size * elementScale);
            if (glyph is { Width: > 0, Height: > 0 }) ink = ink?.Union(own) ?? own;
            pen += AdvanceOf(glyph);
        }
        if (box == GaugeTextBox.GlyphBounds && ink != null) return ink.Value;
        (float bottom, float top) = box == GaugeTextBox.AscenderDescender ? (font.DescentLine, font.AscentLine) : (0f, font.CapLine);
        return Rect.FromMinMax(0f, bottom * elementScale, pen, top * elementScale);
    }

    /// <summary>Writes the label with the pivot of its box on its position, and returns the number of glyph quads.</summary>
    public int Emit(UiMesh sink, in GaugeLabelPlacement label, Vector2 pivot, GaugeTextBox box)
    {
        if (label.Scale <= 0f || label.Color.A <= 0f) return 0;
        Matrix3x2 place = Matrix3x2.CreateTranslation(-Measure(label.Text, box).PointAt(pivot)) * Matrix3x2.CreateScale(label.Scale)
            * Matrix3x2.CreateRotation(label.RotationDegrees * Maths.Deg2Rad) * Matrix3x2.CreateTranslation(label.Position);
        (float pen, int quads) = (0f, 0);
        foreach (char character in label.Text)
        {
            if (font.Find(character) is not { } glyph)
            {
                if (!char.IsWhiteSpace(character)) MissingGlyphs++;
                continue;
            }
            if (glyph is { Width: > 0, Height: > 0 })
            {
                AddGlyph(sink, glyph, pen, place, label.Color);
                quads++;
            }
            pen += AdvanceOf(glyph);
        }
        return quads;
    }

    readonly void AddGlyph(UiMesh sink, Glyph glyph, float pen, Matrix3x2 place, Color32 color)
    {
        sink.Use(font.Material, glyph.Atlas);
        var character = new TextCharacter
        {
            Origin = new Vector2(pen, 0f), Size = fontSize,
            Style = (bold ? CharacterStyle.Bold : 0) | (italic ? CharacterStyle.Italic : 0),
        };
        Text.AddGlyph(sink, character, glyph, 0f, color);
        foreach (ref SlimVertex corner in sink.Vertices[^4..])
            corner.Position = new Vector3(Vector2.Transform(corner.Position.XY, place), 0f);
    }
}

/*
 * Turns a label's broken lines into placed glyphs. Layout calls Place last; it takes the lines
 * from the top, and AddLine fills each from the left with a pen that AddRun, AddSprite and
 * AddEllipsis move on by their advances. Until Align shifts everything into box, positions count
 * from zero, with y growing upward. Each TextLine holds a range of indices into Glyphs, so neither
 * list may be reordered or cut alone.
 */
using System.Runtime.InteropServices;

namespace Vantor.Localization.Shaping;

// Putting each line into the order that it is seen in, and its glyphs into the label's box.
public sealed partial class ShapedLayout
{
    readonly List<TextLine> placedLines = [];

    /// <summary>Makes the glyphs what a label's layout holds, so that the label and its effects draw them like any others.</summary>
    public void WriteInto(TextLayout layout) =>
        layout.Replace([.. Glyphs.Select(AsCharacter)], CollectionsMarshal.AsSpan(placedLines), FontSize, new Vector2(Width, Height));

    /// <summary>
    /// Starts from the first character that the glyph shows, so whatever is not set here keeps that
    /// character's value. A hidden glyph gets line -1 but keeps its advance.
    /// </summary>
    TextCharacter AsCharacter(Glyph glyph) => characters[glyph.Character] with
    {
        Sprite = glyph.Sprite ? characters[glyph.Character].Sprite : null,
        Font = glyph.Font ?? primary.Font,
        Glyph = glyph.Font?.Find(Typeface.GlyphCode(glyph.Id)),
        Line = glyph.Visible ? glyph.Line : -1,
        Origin = new Vector2(glyph.X, glyph.Y),
        Size = glyph.Ellipsis ? size : PointSize(glyph.Character),
        Advance = glyph.Advance,
    };

    void Place(bool endsInEllipsis)
    {
        // LargestFit lays the label out once for each size it tries, so the last try's result must
        // go first.
        Glyphs.Clear();
        placedLines.Clear();
        (Width, Height) = (0f, 0f);
        float baseline = 0f;
        foreach (var (index, line) in lines.Index())
        {
            var (ascent, descent, height) = Metrics(line);
            // With ascent 8, descent 2 and height 12, two baselines lie at -8 and -20, and Height
            // becomes 2 + 20 = 22.
            if (index == 0) baseline = -ascent;
            int first = Glyphs.Count;
            float width = AddLine(index, baseline, endsInEllipsis && index == lines.Count - 1);
            placedLines.Add(new TextLine
            {
                Start = first, End = Glyphs.Count, Width = width, Ascent = ascent, Descent = -descent, Baseline = baseline,
            });
            (Width, Height) = (Math.Max(Width, width), Math.Max(Height, descent - baseline));
            baseline -= height;
        }
        // Needs the final Height, so it follows the loop. It adds to the positions in place, so it
        // may run just once for each Place.
        Align();
    }

    float AddLine(int line, float baseline, bool withEllipsis)
    {
        var pen = new Vector2(0f, baseline);
        (int start, int end) = lines[line];
        // Blanks at the line's end take the paragraph's level, so that they go to its far end and
        // not between words. A copy is changed, since another size may break the lines elsewhere.
        byte[] lineLevels = [.. levels];
        for (int i = end - 1; i >= start && IsBlank(codepoints[i]); i--) lineLevels[i] = ParagraphLevel;

        // Lines are filled from the left, and a right-to-left line ends there, so its ellipsis has
        // to come first.
        if (withEllipsis && RightToLeft) AddEllipsis(line, ref pen);
        foreach (Range segment in SegmentsFromTheLeft(start, end, lineLevels))
        {
            if (IsShaped(segment.Start.Value)) AddRun(segment, lineLevels[segment.Start], line, ref pen);
            else AddSprite(segment.Start.Value, line, ref pen);
        }
        if (withEllipsis && !RightToLeft) AddEllipsis(line, ref pen);
        return pen.X;
    }

    /// <summary>
    /// Relies on the order of BidiClass: the range runs from BoundaryNeutral over both separators
    /// to WhiteSpace.
    /// </summary>
    bool IsBlank(int code) => IsDirectionControl(code) || data.GetBidiClass(code) is >= BidiClass.BoundaryNeutral and <= BidiClass.WhiteSpace;

    IEnumerable<Range> SegmentsFromTheLeft(int start, int end, byte[] lineLevels)
    {
        List<Range> segments = [];
        for (int next; start < end; start = next)
        {
            next = SegmentEnd(start, end, lineLevels);
            if (!IsFormatting(codepoints[start])) segments.Add(start..next);
        }
        // After ReorderLine, order[0] is the index of the segment that stands furthest left. A
        // segment goes by the level of its first character.
        var order = new int[segments.Count];
        BidiEngine.ReorderLine([.. segments.Select(segment => lineLevels[segment.Start])], 0, order.Length - 1, order);
        return order.Select(index => segments[index]);
    }

    void AddRun(Range run, byte level, int line, ref Vector2 pen)
    {
        Shape(run, level, lines[line].Start..lines[line].End);
        ShapingFont.Face face = faces[run.Start];
        float em = PointSize(run.Start.Value);
        foreach (var (index, glyph) in shaped.Index())
        {
            var baked = face.Font.Find(Typeface.GlyphCode(glyph.glyphId))
                ?? throw new InvalidOperationException("Shaper emitted an unbaked glyph: " + glyph.glyphId);
            // Offsets are in font units: 100 of them at em 20 and 1000 units per em shift the
            // glyph by 2. The pen itself moves by the advance alone.
            Vector2 origin = pen + new Vector2(glyph.xOffset, glyph.yOffset) * em / face.UnitsPerEm;
            Glyphs.Add(GlyphOf(glyph.cluster, line, origin, AdvanceOf(index)) with
            {
                Id = glyph.glyphId,
                Font = face.Font,
                Scale = em / face.Font.PointSize,
                Visible = glyph.cluster < label.VisibleCharacters && baked.Width > 0,
            });
            pen.X += Glyphs[^1].Advance;
        }
    }

    void AddSprite(int character, int line, ref Vector2 pen)
    {
        Glyphs.Add(GlyphOf(character, line, pen, advances[character]) with { Sprite = true, Visible = character < label.VisibleCharacters });
        pen.X += advances[character];
    }

    void AddEllipsis(int line, ref Vector2 pen)
    {
        // Borrows the look of the line's first character, but its place in the text is the line's
        // end, with length 0. It shows whatever VisibleCharacters says.
        Glyphs.Add(GlyphOf(lines[line].Start, line, pen, EllipsisWidth) with
        {
            Id = (uint)(EllipsisGlyph.Code - Typeface.GlyphCode(0)),
            Cluster = SourceIndexOf(lines[line].End),
            Length = 0,
            Font = primary.Font,
            Scale = size / primary.Font.PointSize,
            Visible = true,
            Ellipsis = true,
        });
        pen.X += EllipsisWidth;
    }

    /// <summary>
    /// Length reaches to the next cluster's start: with starts at 0 and 2 in text without tags,
    /// character 0 gets 2. A true must follow in startsCluster, since IndexOf otherwise gives -1,
    /// which is no index.
    /// </summary>
    Glyph GlyphOf(int character, int line, Vector2 origin, float advance) => new()
    {
        Character = character, Cluster = SourceIndexOf(character),
        Length = SourceIndexOf(Array.IndexOf(startsCluster, true, character + 1)) - SourceIndexOf(character),
        Line = line, X = origin.X, Y = origin.Y, Advance = advance,
    };

    int SourceIndexOf(int character) => character < characters.Length ? characters[character].SourceIndex : label.Value.Length;

    /// <summary>
    /// With MaxHeight 100 and Height 40, a vertical alignment of 1 starts the text 30 below the
    /// box's top, and 2 starts it 60 below.
    /// </summary>
    void Align()
    {
        // Both kinds of alignment count 0, 1, 2 from one side over the middle to the other.
        float top = box.YMax - (MaxHeight - Height) * (int)label.VerticalAlign / 2f;
        foreach (ref TextLine line in CollectionsMarshal.AsSpan(placedLines))
        {
            line.Baseline += top;
            float left = box.XMin + (MaxWidth - line.Width) * (int)label.Align / 2f;
            foreach (ref Glyph glyph in CollectionsMarshal.AsSpan(Glyphs)[line.Start..line.End])
                (glyph.X, glyph.Y) = (glyph.X + left, glyph.Y + top);
        }
    }
}

/*
 * Splits the characters that Read prepared into lines and trims them when the box is too small.
 * Break is the core: it refills the line list, the font size and the block size from scratch, so
 * the searches for a size or a width call it repeatedly and the last call decides what stands.
 * Build breaks first, then balances, then cuts, and calls Place last, because until then x counts
 * from the line's start and baselines from a top of 0, with lower lines more negative.
 */
namespace Vantor.Engine.UI;

public sealed partial class TextLayout
{
    const float Tolerance = 0.01f;
    const float SizePrecision = 0.25f;
    const float BalancePrecision = 0.25f;    // in ems
    const int MostBalancedLines = 4;
    const int EllipsisCode = '…';

    /// <summary>
    /// Set by FillLine when a line had to end inside a word, and cleared by Break. Fits and the
    /// balancing steps count such a result as a failure.
    /// </summary>
    bool brokeWord;

    /// <summary>
    /// Tries the largest size, then halves the range: from 18 to 36 it tests 36, 27 and so on,
    /// until the range is 0.14 after seven halvings. The minimum itself goes untested, so when
    /// nothing fits the text takes that size and may run over.
    /// </summary>
    void BreakAtLargestFit(Vector2 room)
    {
        float low = format.MinimumSize, high = Math.Max(low, format.MaximumSize);
        if (Fits(high, room)) return;
        while (high - low > SizePrecision)
        {
            float middle = (low + high) / 2f;
            if (Fits(middle, room)) low = middle;
            else high = middle;
        }
        // The last trial may have been a size that failed, and its lines would still be in the
        // list.
        Break(low, room.X);
    }

    bool Fits(float size, Vector2 room)
    {
        Break(size, room.X);
        return !brokeWord && Size.X <= room.X + Tolerance && Size.Y <= room.Y + Tolerance;
    }

    /// <summary>Splits the characters into lines; origins come out relative to their line, baselines relative to the top.</summary>
    void Break(float size, float width)
    {
        FontSize = size;
        brokeWord = false;
        lines.Clear();
        // FillLine returns an end beyond its start, so this comes to an end. A newline as the very
        // last character opens no empty line after it.
        for (int start = 0; start < characters.Count;)
        {
            int end = FillLine(start, width);
            AddLine(start, end);
            start = end;
        }
        MeasureBlock();
    }

    /// <summary>One that fills half a line, or is a sentence, looks as if it were meant to stand there.</summary>
    bool LastWordStandsAlone
    {
        get
        {
            if (lines is not [.., _, var last] || last.Width > Size.X / 2f || Characters[last.Start - 1].Code == '\n') return false;
            // Leaves out the character at the break, so that in "Go on. Stop" the full stop is
            // seen and not the space.
            if (Characters[..(last.Start - 1)] is [.., { Code: '.' or '!' or '?' }]) return false;
            var end = Characters[last.Start..last.End];
            while (end is [.., { IsSpace: true }]) end = end[..^1];
            foreach (ref var character in end)
                if (character.IsBlank) return false;
            return true;
        }
    }

    /// <summary>Leaves no word alone below the others; centred lines become about equally long.</summary>
    void Balance(float width)
    {
        // A jump is reckoned from the width given to Break, so trial widths would move it.
        if (lines.Count < 2 || brokeWord || characters.Exists(character => character.Jump != null)) return;
        if (format.Align == TextAlign.Center) EvenOut(width);
        else if (LastWordStandsAlone) JoinLastWords(width);
    }

    /// <summary>Takes the word before the last one down to it, unless that makes the text wider or higher.</summary>
    void JoinLastWords(float width)
    {
        Vector2 size = Size;
        ref var between = ref Characters[lines[^1].Start - 1];
        var style = between.Style;
        // Forbids the break that was used, so FillLine falls back to the one before: "one two
        // three / four" becomes "one two / three four".
        between.Style |= CharacterStyle.NoBreak;
        Break(FontSize, width);
        if (Size.X <= size.X && Size.Y <= size.Y + Tolerance && !brokeWord) return;
        between.Style = style;
        Break(FontSize, width);
    }

    void EvenOut(float width)
    {
        int count = lines.Count;
        if (count > MostBalancedLines) return;
        float low = Size.X / count, high = Size.X;
        while (high - low > BalancePrecision * FontSize)
        {
            float middle = (low + high) / 2f;
            Break(FontSize, middle);
            if (lines.Count == count && !brokeWord && Size.X <= middle + Tolerance) high = middle;
            else low = middle;
        }
        Break(FontSize, Math.Min(high, width));
    }

    /// <summary>
    /// Returns the end of the line, exclusive, and sets size, origin and advance on the way.
    /// Characters after a break are set again by the next line.
    /// </summary>
    int FillLine(int start, float width)
    {
        var all = Characters;
        float pen = 0f;
        int lastBreak = -1;
        for (int i = start; i < all.Length; i++)
        {
            ref var character = ref all[i];
            character.Size = character.SizeTag.Of(FontSize);
            // An unlimited width gives a jump no place to go, so the character then follows the
            // one before it.
            if (character.Jump is { } jump && float.IsFinite(width)) pen = jump.Of(width);
            else if (i > start) pen += (character.KerningEm + format.CharacterSpacing / 100f) * character.Size;
            pen += character.Lead.Of(character.Size);
            character.Origin = new Vector2(pen, character.Raise.Of(character.Size));
            character.Advance = character.AdvanceEm * character.Size;
            pen += character.Advance;

            if (character.Code == '\n') return i + 1;
            // Spaces may hang over the edge, and the first character stays however wide it is, so
            // each line takes at least one.
            if (format.Wrap && i > start && !character.IsSpace && pen > width + Tolerance)
            {
                brokeWord |= lastBreak < 0;
                return lastBreak < 0 ? i : lastBreak;
            }
            // The break lies behind the space or dash, which therefore stays on the upper line.
            if ((character.IsSpace || i > start && JoinsWords(i)) && !character.Has(CharacterStyle.NoBreak)) lastBreak = i + 1;
        }
        return all.Length;
    }

    /// <summary>A dash within a word, but none before a figure: "TRI-7" is one name.</summary>
    bool JoinsWords(int place)
    {
        var all = Characters;
        return all[place].Code == '-' && !all[place - 1].IsSpace && (place + 1 == all.Length || all[place + 1].Code is < '0' or > '9');
    }

    void AddLine(int start, int end)
    {
        var line = new TextLine { Start = start, End = end };
        float size = 0f;
        foreach (ref var character in Characters[start..end])
        {
            character.Line = lines.Count;
            size = Math.Max(size, character.Size);
            if (!character.IsSpace) line.Width = Math.Max(line.Width, character.Origin.X + character.Advance);
        }

        var face = format.Font.Typeface;
        line.Ascent = face.Ascent * size;
        line.Descent = face.Descent * size;
        line.CapHeight = face.CapHeight * size;
        line.Gap = face.LineGap * size + format.LineSpacing / 100f * FontSize;
        // Descent is negative. With ascent 30, descent -8 and gap 4 the baselines are -30 and -72,
        // and two lines are 80 high.
        line.Baseline = (lines.Count == 0 ? 0f : lines[^1].Baseline + lines[^1].Descent - lines[^1].Gap) - line.Ascent;
        lines.Add(line);
    }

    void MeasureBlock()
    {
        float width = 0f;
        foreach (ref var line in Lines)
            width = Math.Max(width, line.Width);
        Size = new Vector2(width, lines.Count == 0 ? 0f : -(lines[^1].Baseline + lines[^1].Descent));
    }

    /// <summary>Drops the lines below the box (never the first) and the characters beyond its right edge.</summary>
    bool Cut(Vector2 room)
    {
        int kept = lines.Count;
        while (kept > 1 && -(lines[kept - 1].Baseline + lines[kept - 1].Descent) > room.Y + Tolerance)
            kept--;

        bool linesDropped = kept < lines.Count, cut = linesDropped;
        // Must come before the lines are removed, since it needs the start of the first one
        // dropped.
        if (linesDropped) Hide(lines[kept].Start, characters.Count);
        lines.RemoveRange(kept, lines.Count - kept);
        for (int i = 0; i < kept; i++)
        {
            // When lines were dropped, the last one kept is cut even if it fits, so that the
            // ellipsis can show that more followed.
            if (lines[i].Width <= room.X + Tolerance && !(linesDropped && i == kept - 1)) continue;
            CutLine(i, room.X);
            cut = true;
        }
        MeasureBlock();
        return cut;
    }

    void CutLine(int index, float width)
    {
        ref var line = ref Lines[index];
        var all = Characters;
        bool marked = format.Overflow == TextOverflow.Ellipsis;
        // Takes size and style from the line's last character, but not its picture or glyph, which
        // would otherwise show if the font has no ellipsis.
        var ellipsis = all[line.End - 1] with { Code = EllipsisCode, Sprite = null, Glyph = null };
        FindGlyph(ref ellipsis);
        ellipsis.Advance = marked ? ellipsis.AdvanceEm * ellipsis.Size : 0f;

        // The ellipsis takes the place of the first character that is left out, so there must be one.
        int end = marked ? Math.Min(line.End, all.Length - 1) : line.End;
        // Leaves room for the ellipsis: with characters and ellipsis 10 wide each and a width of
        // 45, three characters stay.
        while (end > line.Start && (all[end - 1].IsSpace || all[end - 1].Origin.X + all[end - 1].Advance + ellipsis.Advance > width))
            end--;

        float pen = end > line.Start ? all[end - 1].Origin.X + all[end - 1].Advance : 0f;
        // Hides first, because the ellipsis then takes over the slot at the end and gets its line
        // back.
        Hide(end, line.End);
        if (marked)
        {
            all[end] = ellipsis with { Origin = new Vector2(pen, 0f), Line = index, SourceIndex = all[end].SourceIndex };
            end++;
        }
        line.End = end;
        line.Width = pen + ellipsis.Advance;
    }

    /// <summary>
    /// Hidden characters stay in the list, so that indices remain valid.
    /// </summary>
    void Hide(int start, int end)
    {
        foreach (ref var character in Characters[start..end])
            character.Line = -1;
    }
}

/*
 * Turns the analysed text into lines at the current size. Measure shapes the text in uniform runs
 * and stores an advance per character, BreakLines sums these into index ranges, and Cut drops or
 * shortens lines that exceed the label's bounds. They depend on each other in that order, and a
 * change of size makes the advances and lines stale. The list of shaped glyphs is shared and
 * overwritten by each call of Shape.
 */
using UiGlyph = Vantor.Engine.UI.Glyph;

namespace Vantor.Localization.Shaping;

// Measuring the clusters at a size, breaking them into lines, and cutting off what finds no room.
public sealed partial class ShapedLayout
{
    const int EllipsisCode = 0x2026;
    const float BoldSpacing = 4f;    // hundredths of an em

    /// <summary>
    /// End is exclusive, and the next line begins there.
    /// </summary>
    readonly List<(int Start, int End)> lines = [];
    float[] advances = [];
    bool[] startsCluster = [];

    UiGlyph EllipsisGlyph => primary.Handle.TryGetGlyph(EllipsisCode, out uint id) && primary.Font.Find(Typeface.GlyphCode(id)) is { } glyph
        ? glyph
        : throw new InvalidOperationException("The primary static corpus needs an ellipsis glyph for this overflow mode.");

    float EllipsisWidth => EllipsisGlyph.Advance * size / primary.Font.PointSize;

    /// <summary>A size that a tag gives in units stays as it is while the label shrinks.</summary>
    float PointSize(int character) => characters[character].HasFixedSize
        ? characters[character].SizeAt(size)
        : characters[character].SizeAt(label.FontSize) * size / Math.Max(label.FontSize, Slack);

    /// <summary>
    /// Spacing is given in hundredths of an em: bold text at size 50 with no other spacing gets 4 *
    /// 50 / 100 = 2 more per cluster.
    /// </summary>
    float Spacing(int character) => (label.CharacterSpacing + (characters[character].Has(CharacterStyle.Bold) ? BoldSpacing : 0f)) * size / 100f;

    bool IsShaped(int character) => characters[character].Sprite == null && !IsFormatting(codepoints[character]);

    /// <summary>
    /// Both conditions count: a ligature can join several graphemes in one cluster, which cannot be
    /// divided without shaping again.
    /// </summary>
    bool CanCutBefore(int character) => graphemes[character] && startsCluster[character];

    /// <summary>
    /// Extends the run while level, face, script and size stay equal, since one call of the shaper
    /// takes one of each. A sprite or control character forms a run of its own, and the result is
    /// at least start + 1, so callers advance.
    /// </summary>
    int SegmentEnd(int start, int end, byte[] lineLevels)
    {
        int next = start + 1;
        while (IsShaped(start) && next < end && IsShaped(next) && lineLevels[next] == lineLevels[start] && faces[next] == faces[start]
            && scripts[next] == scripts[start] && PointSize(next) == PointSize(start)) next++;
        return next;
    }

    void Shape(Range run, byte level, Range context) =>
        HB.Shape(faces[run.Start].Handle, buffer, codepoints, context, run, level % 2 == 1, ScriptTag(scripts[run.Start]), shaped);

    /// <summary>Of one of the glyphs that were shaped last.</summary>
    float AdvanceOf(int glyph)
    {
        int cluster = shaped[glyph].cluster;
        bool endsCluster = glyph + 1 == shaped.Count || shaped[glyph + 1].cluster != cluster;
        // Converts design units to the drawn size: 600 of 1000 units at size 20 give 12. Spacing
        // is added at the last glyph of a cluster only, so a letter with separate marks is spaced
        // once.
        return shaped[glyph].xAdvance * PointSize(cluster) / faces[cluster].UnitsPerEm + (endsCluster ? Spacing(cluster) : 0f);
    }

    void Measure()
    {
        int count = codepoints.Length;
        (advances, startsCluster) = (new float[count], new bool[count + 1]);
        // The end of the text counts as a cluster start, so a cut there is allowed.
        startsCluster[count] = true;
        for (int start = 0, end; start < count; start = end)
        {
            end = SegmentEnd(start, count, levels);
            if (!IsShaped(start))
            {
                startsCluster[start] = true;
                advances[start] = characters[start].Sprite == null ? 0f : characters[start].AdvanceAt(PointSize(start));
                continue;
            }
            // The whole text is the context, so letters at the edge of a run still take the form
            // that their neighbours call for.
            Shape(start..end, levels[start], 0..count);
            for (int glyph = 0; glyph < shaped.Count; glyph++)
            {
                // Adds up, because several glyphs can share a cluster. The other characters of a
                // ligature keep advance 0 and are no cluster start.
                advances[shaped[glyph].cluster] += AdvanceOf(glyph);
                startsCluster[shaped[glyph].cluster] = true;
            }
        }
    }

    /// <summary>
    /// Breaks greedily at the last chance that still fitted. With advances of 10, a limit of 35 and
    /// a chance before character 2, character 3 brings the width to 40; the line (0, 2) closes and
    /// the next goes on with 40 - 20 = 20. A stretch without a chance runs over the limit. The last
    /// line is added only if breaks marks the end of the text as mandatory.
    /// </summary>
    void BreakLines()
    {
        lines.Clear();
        int start = 0, chance = 0;
        float width = 0f, widthToChance = 0f;
        for (int i = 0; i < codepoints.Length; i++)
        {
            width += advances[i];
            if (label.Wrap && width > MaxWidth && chance > start)
            {
                lines.Add((start, chance));
                (start, width) = (chance, width - widthToChance);
            }
            if (breaks[i + 1] == LineBreakType.Mandatory)
            {
                lines.Add((start, i + 1));
                (start, width) = (i + 1, 0f);
            }
            else if (breaks[i + 1] == LineBreakType.Optional && CanCutBefore(i + 1)) (chance, widthToChance) = (i + 1, width);
        }
    }

    /// <summary>The height of a line is the distance to the next baseline.</summary>
    (float Ascent, float Descent, float Height) Metrics((int Start, int End) line)
    {
        (float ascent, float descent, float height) = (0f, 0f, 0f);
        // An empty range, which Cut can leave, is still measured by the character at its start.
        for (int i = line.Start; i < Math.Max(line.End, line.Start + 1); i++)
        {
            (Typeface face, float em) = (faces[i].Font.Typeface, PointSize(i));
            (ascent, descent) = (Math.Max(ascent, face.Ascent * em), Math.Max(descent, -face.Descent * em));
            height = Math.Max(height, (face.Ascent - face.Descent + face.LineGap) * em);
        }
        return (ascent, descent, height + label.LineSpacing * size / 100f);
    }

    /// <summary>
    /// Returns true if the last remaining line was cut to the room, and false if everything fits or
    /// no line is left. The first line that is too wide becomes the last one.
    /// </summary>
    bool Cut(TextOverflow overflow)
    {
        float room = Math.Max(0f, MaxWidth - (overflow == TextOverflow.Ellipsis ? EllipsisWidth : 0f));
        int kept = LinesThatFitInHeight();
        int tooWide = lines.FindIndex(0, kept, line => advances[line.Start..line.End].Sum() > MaxWidth + Slack);
        if (tooWide < 0 && kept == lines.Count) return false;

        if (tooWide >= 0) kept = tooWide + 1;
        lines.RemoveRange(kept, lines.Count - kept);
        if (kept == 0) return false;
        (int start, int end) = lines[^1];
        lines[^1] = (start, start);
        // Keeps the longest beginning that fits and ends on a cluster: with room for 90 and
        // advances of 30, three characters stay. If not even the first cluster fits, the line
        // stays empty.
        for (int i = start; i < end && (room -= advances[i]) >= -Slack; i++)
            if (CanCutBefore(i + 1)) lines[^1] = (start, i + 1);
        return true;
    }

    /// <summary>
    /// Only the first line adds its ascent; later baselines follow by line height. With ascent 18,
    /// descent 4, height 24 and a limit of 50, the lines reach down to 22, 46 and 70, so two fit.
    /// </summary>
    int LinesThatFitInHeight()
    {
        float baseline = 0f;
        foreach (var (index, line) in lines.Index())
        {
            var (ascent, descent, height) = Metrics(line);
            if (index == 0) baseline = ascent;
            if (baseline + descent > MaxHeight + Slack) return index;
            baseline += height;
        }
        return lines.Count;
    }
}

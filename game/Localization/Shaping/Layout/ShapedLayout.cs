namespace Vantor.Localization.Shaping;

/// <summary>Lays out a label whose script joins, stacks or runs from the right. What it cannot show rightly, it refuses.</summary>
public sealed partial class ShapedLayout : IDisposable
{
    /// <param name="Character">The index among the label's characters of the first that it shows.</param>
    /// <param name="Cluster">Where those start in the label's text.</param>
    /// <param name="Scale">From the font's texels to the label's units.</param>
    public record struct Glyph(uint Id, int Character, int Cluster, int Length, int Line, Font Font, float X, float Y, float Advance,
        float Scale, bool Sprite, bool Visible, bool Ellipsis);

    const int SizeBisections = 10;
    const float Slack = 0.01f;

    readonly ShapingFont.Face primary;
    readonly ShapingFont.Face? fallback;
    readonly HarfBuzzSharp.Buffer buffer;
    readonly UnicodeDataProvider data;
    readonly List<HB.GlyphInfo> shaped = [];
    bool disposed;

    Text label;
    Rect box;
    float size;

    public ShapedLayout(LocaleTypographyProfile profile)
    {
        try
        {
            data = UnicodeData.Provider;
            primary = profile.shapingFont.Open();
            fallback = profile.shapingFallback?.Open();
            buffer = new HarfBuzzSharp.Buffer();
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>Line by line, each from the left.</summary>
    public List<Glyph> Glyphs { get; } = [];

    public int Lines => lines.Count;
    public bool RightToLeft { get; private set; }
    public float Width { get; private set; }
    public float Height { get; private set; }
    public float FontSize { get; private set; }

    float MaxWidth => Math.Max(Slack, box.Width);
    float MaxHeight => Math.Max(Slack, box.Height);
    bool Fits => Width <= MaxWidth + Slack && Height <= MaxHeight + Slack;

    /// <param name="info">The label's characters as its tags left them.</param>
    public void Build(Text source, ReadOnlySpan<TextCharacter> info, bool rightToLeft, TextOverflow overflow)
    {
        Refuse(source, info);
        (label, box, RightToLeft) = (source, source.TextBox, rightToLeft);
        Analyse(info);
        FontSize = source.AutoSize ? LargestFit(Math.Min(source.MinimumSize, source.FontSize), source.FontSize) : source.FontSize;
        Layout(FontSize, overflow);
    }

    public void Dispose()
    {
        if (disposed) return;
        disposed = true;
        buffer?.Dispose();
        primary?.Dispose();
        fallback?.Dispose();
    }

    public static string ScriptTag(UnicodeScript script) => script switch
    {
        UnicodeScript.Latin => "Latn",
        UnicodeScript.Greek => "Grek",
        UnicodeScript.Cyrillic => "Cyrl",
        UnicodeScript.Hebrew => "Hebr",
        UnicodeScript.Arabic => "Arab",
        UnicodeScript.Devanagari => "Deva",
        UnicodeScript.Thai => "Thai",
        _ => "Zyyy",
    };

    float LargestFit(float least, float most)
    {
        Layout(most, TextOverflow.Overflow);
        if (Fits) return most;
        for (int step = 0; step < SizeBisections; step++)
        {
            Layout((least + most) / 2f, TextOverflow.Overflow);
            (least, most) = Fits ? (size, most) : (least, size);
        }
        return least;
    }

    void Layout(float target, TextOverflow overflow)
    {
        size = target;
        Measure();
        BreakLines();
        bool wasCut = overflow != TextOverflow.Overflow && Cut(overflow);
        Place(endsInEllipsis: wasCut && overflow == TextOverflow.Ellipsis && EllipsisWidth <= MaxWidth);
    }
}

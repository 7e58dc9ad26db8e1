using System.Diagnostics.CodeAnalysis;

namespace Vantor.Engine.UI;

/// <summary>
/// A label: lays its words out in its rect and draws them from a distance-field font. Every measure is available at once.
/// </summary>
public partial class Text : Graphic, ILayoutItem
{
    static readonly TextLayout measuring = new();

    [Authored] string text = "";
    [Authored] Font? font;
    [Authored] SpriteSheet? sprites;
    [Authored] float fontSize = 36f;
    [Authored] bool autoSize;
    [Authored] float minimumSize = 18f;
    [Authored] bool wrap;
    [Authored] TextOverflow overflow;
    [Authored] TextAlign align = TextAlign.Center;
    [Authored] TextVerticalAlign verticalAlign = TextVerticalAlign.Middle;
    [Authored] Vector4 margin;
    [Authored] float lineSpacing, characterSpacing;
    [Authored] bool bold, italic, upperCase, fixedFigures;
    [Authored] bool richText = true;

    TextLayout? layout;
    bool layoutDirty = true;
    char[] buffer = [];
    int bufferLength = -1;
    float? preferredWidth;
    (float Width, float Height)? measuredHeight;

    /// <summary>The words, with their tags. Null counts as empty.</summary>
    [AllowNull]
    public string Value
    {
        get => bufferLength < 0 ? text : Source.ToString();
        set
        {
            if (bufferLength < 0 && text == (value ?? "")) return;
            (text, bufferLength) = (value ?? "", -1);
            Invalidate();
        }
    }

    public Font? Font { get => font ?? TextDefaults.Current.font; set => Reformat(ref font, value); }

    /// <summary>Pictures for the sprite tag beside those that every label knows.</summary>
    public SpriteSheet? Sprites { get => sprites; set => Reformat(ref sprites, value); }

    /// <summary>With <see cref="AutoSize"/>, the largest size.</summary>
    public float FontSize { get => fontSize; set => Reformat(ref fontSize, value); }

    /// <summary>Shrinks the text until it fits the rect, down to <see cref="MinimumSize"/>.</summary>
    public bool AutoSize { get => autoSize; set => Reformat(ref autoSize, value); }

    public float MinimumSize { get => minimumSize; set => Reformat(ref minimumSize, value); }
    public bool Wrap { get => wrap; set => Reformat(ref wrap, value); }
    public TextOverflow Overflow { get => overflow; set => Reformat(ref overflow, value); }
    public TextAlign Align { get => align; set => Reformat(ref align, value); }
    public TextVerticalAlign VerticalAlign { get => verticalAlign; set => Reformat(ref verticalAlign, value); }

    /// <summary>Left, bottom, right, top.</summary>
    public Vector4 Margin { get => margin; set => Reformat(ref margin, value); }

    /// <summary>In hundredths of an em, as is <see cref="CharacterSpacing"/>.</summary>
    public float LineSpacing { get => lineSpacing; set => Reformat(ref lineSpacing, value); }

    public float CharacterSpacing { get => characterSpacing; set => Reformat(ref characterSpacing, value); }
    public bool Bold { get => bold; set => Reformat(ref bold, value); }

    /// <summary>Leans the letters by 12 degrees.</summary>
    public bool Italic { get => italic; set => Reformat(ref italic, value); }

    public bool UpperCase { get => upperCase; set => Reformat(ref upperCase, value); }

    /// <summary>Gives all figures one width, so that a running clock stands still.</summary>
    public bool FixedFigures { get => fixedFigures; set => Reformat(ref fixedFigures, value); }

    public bool RichText { get => richText; set => Reformat(ref richText, value); }

    /// <summary>Places the characters anew after every layout, for scripts in which one character is not one glyph.</summary>
    public Action<TextLayout>? Shaper { get; set => Reformat(ref field, value); }

    /// <summary>The characters and lines as they stand in the rect now.</summary>
    public TextLayout Layout
    {
        get
        {
            layout ??= new TextLayout();
            if (!layoutDirty) return layout;
            layoutDirty = false;
            if (Font == null) return layout;
            layout.Build(Source, Format, TextBox);
            Shaper?.Invoke(layout);
            return layout;
        }
    }

    /// <summary>The rect less the margins.</summary>
    public Rect TextBox => Rect.Local.Inset(margin);

    public int LineCount => Layout.Lines.Length;
    public int CharacterCount => Layout.Characters.Length;

    /// <summary>The width of the longest line without wrapping, margins included.</summary>
    public float PreferredWidth => preferredWidth ??= Measure(Source, float.PositiveInfinity).X;

    public float PreferredHeight => PreferredHeightAt(Rect.Width);

    ReadOnlySpan<char> Source => bufferLength < 0 ? text : buffer.AsSpan(0, bufferLength);

    TextFormat Format => new(Font!, fontSize)
    {
        AutoSize = autoSize, MinimumSize = Math.Min(minimumSize, fontSize), MaximumSize = fontSize,
        Wrap = wrap, Overflow = overflow, Align = align, VerticalAlign = verticalAlign,
        LineSpacing = lineSpacing, CharacterSpacing = characterSpacing,
        Bold = bold, Italic = italic, UpperCase = upperCase, FixedFigures = fixedFigures, RichText = richText, Sprites = sprites,
    };

    /// <summary>Sets the words without allocating, for numbers that change every frame.</summary>
    public void SetCharacters(ReadOnlySpan<char> characters)
    {
        if (characters.SequenceEqual(Source)) return;
        if (buffer.Length < characters.Length) buffer = new char[Math.Max(16, characters.Length * 2)];
        characters.CopyTo(buffer);
        bufferLength = characters.Length;
        Invalidate();
    }

    public float PreferredHeightAt(float width)
    {
        if (measuredHeight?.Width != width) measuredHeight = (width, Measure(Source, width).Y);
        return measuredHeight.Value.Height;
    }

    /// <summary>The room that other words would take in this label at a width, margins included.</summary>
    public Vector2 Measure(ReadOnlySpan<char> words, float width = float.PositiveInfinity)
    {
        var margins = new Vector2(margin.X + margin.Z, margin.Y + margin.W);
        return margins + (Font == null ? Vector2.Zero : measuring.Measure(words, Format, width - margins.X));
    }

    /// <summary>The id of the link under a screen point, or null.</summary>
    public string? LinkAt(Vector2 pixel) => Layout.LinkAt(Rect.ScreenToLocal(pixel)) is >= 0 and var link ? LinkId(link) : null;

    public string LinkId(int link) => Source[Layout.Links[link]].ToString();

    public override void OnResized()
    {
        layoutDirty = true;
        base.OnResized();
    }

    LayoutWish ILayoutItem.Measure(int axis) => new(0f, axis == 0 ? PreferredWidth : PreferredHeight, -1f);

    protected override void OnEnable() => Invalidate();

    protected override void OnDisable() => Layouts.MarkDirty(Node);

    void Reformat<T>(ref T field, T value)
    {
        if (Change(ref field, value)) Invalidate();
    }

    void Invalidate()
    {
        layoutDirty = true;
        preferredWidth = null;
        measuredHeight = null;
        MarkMeshDirty();
        if (IsRunning) Layouts.MarkDirty(Node);
    }
}

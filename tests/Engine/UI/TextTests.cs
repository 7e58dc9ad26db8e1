/*
 * Checks how a label breaks, cuts, tags, colours and measures its text, and how fonts replace
 * missing letters. Most layout tests build a label with Label, whose font from Squares makes every
 * character 10 units wide, so that expected positions can be counted. They then set properties and
 * read the layout, which has to follow each change. The last tests load real fonts, because
 * kerning, figures of equal width and fallbacks need them.
 */
using Vantor.Engine.UI;

namespace Vantor.Tests.UI;

public sealed class TextTests : CanvasTest
{
    /// <summary>
    /// Has to be a constant, because an attribute below takes it as an argument.
    /// </summary>
    const string TitleFont = "Fonts/Oxanium-ExtraBold SDF";

    /// <summary>A face whose letters are all one em wide, set at size 10, so that widths can be counted.</summary>
    static Font Squares()
    {
        var face = new Typeface { Ascent = 0.8f, Descent = -0.2f, CapHeight = 0.7f };
        foreach (char letter in "abcdefghijklmnopqrstuvwxyz<>/=-?…")
            face.Add(letter, 1f, new Outline([[new(0f, 0f), new(1f, 0f), new(1f, 0.7f), new(0f, 0.7f)]]));
        face.Add(' ', 1f, Outline.Empty);
        return new Font(face, new FontSettings { pointSize = 8, padding = 2, pageSize = 32, mostPages = 20 });
    }

    /// <summary>
    /// Joins the lines with a bar and trims the space that stays at the end of a broken line. An
    /// empty line shows as two bars in a row.
    /// </summary>
    static string Shown(Text label) => string.Join('|', label.Layout.Lines.ToArray().Select(line =>
        string.Concat(label.Layout.Characters[line.Start..line.End].ToArray().Select(character => (char)character.Code)).TrimEnd()));

    Text Label(string words, float width = 1000f, float height = 100f)
    {
        var label = new Text { Font = Squares(), FontSize = 10f, Align = TextAlign.Left, Value = words };
        new Node("Label", Canvas.Node).Add(label);
        label.Rect.Size = new Vector2(width, height);
        return label;
    }

    /// <summary>
    /// A width of 70 holds seven characters and a height of 20 two lines. "a TRI-" would just fit
    /// into 60, so that case shows that a hyphen before a digit is no place to break, unlike the
    /// one in "well-known". The ellipsis needs room itself: "one two" fills the line, so its last
    /// letter gives way. A box too low for one line still shows the first. Unknown tags and bad
    /// values stay as text, while a stray closing tag vanishes.
    /// </summary>
    [Theory]
    [InlineData("one two three", 70, 100, TextOverflow.Overflow, "one two|three")]
    [InlineData("one\n\ntwo", 70, 100, TextOverflow.Overflow, "one||two")]
    [InlineData("well-known", 70, 100, TextOverflow.Overflow, "well-|known")]
    [InlineData("a TRI-7", 60, 100, TextOverflow.Overflow, "a|TRI-7")]
    [InlineData("unbreakable", 50, 100, TextOverflow.Overflow, "unbre|akabl|e")]
    [InlineData("go <nobr>a b c</nobr>", 60, 100, TextOverflow.Overflow, "go|a b c")]
    [InlineData("one two three four", 70, 20, TextOverflow.Ellipsis, "one two|three…")]
    [InlineData("one two three", 70, 10, TextOverflow.Ellipsis, "one tw…")]
    [InlineData("one two three", 70, 1, TextOverflow.Truncate, "one two")]
    [InlineData("a<x>b</b><size=big><noparse><b></noparse>", 1000, 100, TextOverflow.Overflow, "a<x>b<size=big><b>")]
    public void WordsAreBrokenAndCut(string words, float width, float height, TextOverflow overflow, string lines)
    {
        var label = Label(words, width, height);
        (label.Wrap, label.Overflow) = (true, overflow);
        Assert.Equal(lines, Shown(label));
    }

    /// <summary>
    /// A line holds 13 characters. Left-aligned text fills its lines, but a short last word such as
    /// "six" gets "f" for company; "eleven" is long enough to stand alone. "ten?" is not pulled
    /// down to join "six". Centred text evens the lengths out: 11 and 5 become 7 and 9. "thirteenth
    /// one" needs 14, so that text cannot break any other way.
    /// </summary>
    [Theory]
    [InlineData("one two six ten a", "one two six|ten a", "one two|six ten a")]
    [InlineData("one two\nsix ten a", "one two|six ten a", "one two|six ten a")]
    [InlineData("a b c d e f six", "a b c d e|f six", "a b c d|e f six")]
    [InlineData("a b c d e f eleven", "a b c d e f|eleven", "a b c d e|f eleven")]
    [InlineData("one two ten? six", "one two ten?|six", "one two|ten? six")]
    [InlineData("a thirteenth one", "a thirteenth|one", "a thirteenth|one")]
    public void NoWordIsLeftAloneAndCentredLinesAreEvenlyLong(string words, string left, string centred)
    {
        var label = Label(words, width: 130);
        label.Wrap = true;
        Assert.Equal(left, Shown(label));
        label.Align = TextAlign.Center;
        Assert.Equal(centred, Shown(label));
    }

    /// <summary>
    /// A relative size counts from the label's own size and not from the enclosing tag: "+5" gives
    /// 10 + 5 = 15, and 25 + 15 puts "c" at 40.
    /// </summary>
    [Theory]
    [InlineData("a<size=200%>b</size>c", 30, 0)]
    [InlineData("<size=25>a<size=+5>b</size></size>c", 40, 0)]
    [InlineData("a<space=0.5em>c", 15, 0)]
    [InlineData("a<pos=50%>c", 500, 0)]
    [InlineData("<align=right>ac", 990, 0)]
    [InlineData("a<voffset=-0.3em>c", 10, -3)]
    [InlineData("""<sprite name="gold" tint=1>c""", 13f, 0)]
    public void TagsMoveTheLastCharacter(string words, float x, float aboveBaseline)
    {
        var label = Label(words);
        // The label is 1000 wide about its centre, so its left edge lies at -500.
        AssertNear(new Vector2(x, aboveBaseline), label.Layout.Characters[^1].Origin - new Vector2(-500, label.Layout.Lines[0].Baseline));
    }

    [Fact]
    public void ColoursNestAndOnlyTheFirstCharactersOfATypingTextAreDrawn()
    {
        var label = Label("a<color=#FF0000>b<color=#00FF0080>c</color>d</color>ef");
        label.VisibleCharacters = 5;
        Color32 red = new(255, 0, 0);
        // A character is drawn as a quad of four vertices, so the first vertex of each chunk gives
        // its colour. Five quads are expected, yet the preferred width still counts all six
        // characters.
        var colors = label.Mesh.Vertices.ToArray().Chunk(4).Select(quad => quad[0].Color);
        Assert.Equal([Color32.White, red, new(0, 255, 0, 128), red, Color32.White], colors);
        Assert.Equal(60, label.PreferredWidth);
    }

    [Fact]
    public void AnAutomaticSizeShrinksBeforeItBreaksAWord()
    {
        var label = Label("abcdefghij", width: 200f);
        label.Wrap = true;
        label.AutoSize = true;
        label.FontSize = 60f;
        label.MinimumSize = 5f;
        // Ten letters fit into 200 at size 20. At 60 the word would have to be broken, so the size
        // must fall first.
        Assert.InRange(label.Layout.FontSize, 19.7f, 20.01f);
        Assert.Equal(1, label.LineCount);
    }

    [Fact]
    public void ALinkIsFoundUnderAScreenPoint()
    {
        var label = Label("""go <link="terms">here</link> now""");
        // The index counts shown characters without the tags: 4 is the first "e" of "here", 1 the
        // "o" of "go".
        Assert.Equal("terms", label.LinkAt(label.Rect.LocalToScreen(label.Layout.BoxOf(4).Center)));
        Assert.Null(label.LinkAt(label.Rect.LocalToScreen(label.Layout.BoxOf(1).Center)));
    }

    [Theory]
    [InlineData(TitleFont)]
    [InlineData("Fonts/Kanit-Regular SDF")]
    public void TheGamesFontsKernLettersAndKeepClocksStill(string path)
    {
        var label = Label("");
        (label.Font, label.FixedFigures) = (Assets.Load<Font>(path), true);
        Assert.True(label.Measure("AV").X < label.Measure("A").X + label.Measure("V").X - 0.3f);
        Assert.Equal(label.Measure("74:08").X, label.Measure("11:11").X, 0.001f);
    }

    [Fact]
    public void WhatTheTitleFaceLacksComesFromItsFallbackOrBecomesAQuestionMark()
    {
        var font = Assets.Load<Font>(TitleFont)!;
        Assert.Equal((font.Fallback, (int)'Ж'), (font.Resolve('Ж')!.Font, font.Resolve('Ж')!.Code));
        Assert.Equal('?', font.Resolve('車')!.Code);
    }

    [Fact]
    public void ARunningClockAllocatesNothing()
    {
        var label = Label("");
        (label.Font, label.FixedFigures) = (Assets.Load<Font>(TitleFont), true);
        void Run()
        {
            Span<char> digits = stackalloc char[8];
            for (int time = 1000; time < 1020; time++)
            {
                time.TryFormat(digits, out int length);
                label.SetCharacters(digits[..length]);
                GameLoop.Advance();
                _ = Canvases.DrawCalls;
            }
        }
        // The first run fills whatever is built once, so that the second measures only the steady
        // state. Value is read after it, outside the measurement.
        Run();
        Assert.Equal(0, AllocatedBy(Run));
        Assert.Equal("1019", label.Value);
    }
}

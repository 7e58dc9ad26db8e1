/*
 * Checks shaping and line layout of Arabic, Hebrew, Thai and Latin labels as TextEngine rendered
 * them. Label puts a text on the canvas with a profile for its font, and LayoutOf fetches the
 * finished ShapedLayout or fails the test if there is none. The tests then read glyph ids,
 * clusters, lines and widths, where a cluster is an index into the source text.
 */
using Vantor.Localization.Shaping;

namespace Vantor.Tests.Localization;

public sealed class ShapedLabelTests : CanvasTest
{
    /// <summary>
    /// Only the Arabic and Hebrew fonts get a right-to-left profile.
    /// </summary>
    Text Label(string font, string words, float width = 900f, float height = 400f) =>
        ScriptsSubject.Label(Canvas.Node, ScriptsSubject.Profile(font, font is "SansArabic" or "SansHebrew"), words, new(width, height));

    static ShapedLayout LayoutOf(Text label)
    {
        Assert.True(TextEngine.TryGetRenderedLayout(label, out ShapedLayout layout));
        return layout;
    }

    /// <summary>
    /// One letter three times takes its initial, medial and final shape, hence three different
    /// glyph ids.
    /// </summary>
    [Fact]
    public void ArabicLettersTakeTheirJoinedShapes() =>
        Assert.Equal(3, LayoutOf(Label("SansArabic", "ههه")).Glyphs.DistinctBy(glyph => glyph.Id).Count());

    [Fact]
    public void LatinAndFiguresRunForwardsInsideHebrew()
    {
        var run = new PositionedTextRun();
        run.Capture(Label("SansHebrew", "אב GT4 ג"), "he", backendReady: true);
        // Sorted from left to right, the Hebrew runs backwards from index 7 while "GT4" keeps 3,
        // 4, 5.
        Assert.Equal([7, 6, 3, 4, 5, 2, 1, 0], run.Characters.Take(run.Count).OrderBy(glyph => glyph.Origin).Select(glyph => glyph.Cluster));
    }

    [Fact]
    public void ThaiWrapsBetweenItsWords()
    {
        ShapedLayout layout = LayoutOf(Label("SansThai", "ภูเขาภูเขาภูเขา", width: 200f));
        // Each word is five UTF-16 units long and there are no spaces, so the lines have to start
        // at 0, 5 and 10.
        Assert.Equal([0, 5, 10], layout.Glyphs.GroupBy(glyph => glyph.Line, (_, line) => line.Min(glyph => glyph.Cluster)));
    }

    [Fact]
    public void AShrinkingLabelFitsAndKeepsSizesGivenInUnits()
    {
        Text label = Label("SansHebrew", "<size=50>א</size>בגדהוזחטיכל", width: 200f);
        label.AutoSize = true;
        Assert.InRange(LayoutOf(label).Width, 195f, 200.01f);
        // The enlarged letter comes first in the text but last in Characters. It keeps its 50
        // while the others shrink.
        Assert.Equal((50f, true), (label.Layout.Characters[^1].Size, label.Layout.Characters[0].Size < 50f));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheEllipsisStandsWhereTheLineEnds(bool rightToLeft)
    {
        var profile = ScriptsSubject.Profile("Mono", rightToLeft);
        Text label = ScriptsSubject.Label(Canvas.Node, profile, "one two three four five six", new Vector2(300f, 80f));
        // The overflow is changed between Restore and Apply, so that the later Restore hands back
        // Ellipsis as the label's own setting.
        TextEngine.Restore(label);
        label.Overflow = TextOverflow.Ellipsis;
        TextEngine.Apply(label, profile);

        ShapedLayout layout = LayoutOf(label);
        Assert.Equal((1, true, true), (layout.Lines, layout.Width <= 300f, layout.Glyphs[rightToLeft ? 0 : ^1].Ellipsis));
        TextEngine.Restore(label);
        Assert.Equal(TextOverflow.Ellipsis, label.Overflow);
    }

    /// <summary>
    /// A failing label shows no characters and logs its reason; new words clear the failure.
    /// </summary>
    [Theory]
    [InlineData("א中", "Scalar is outside the generated shaping corpus: U+4E2D")]
    [InlineData("<voffset=4>א", "This layout-changing rich-text tag is outside the verified complex-label contract.")]
    public void WhatCannotBeShownRightlyIsBlankUntilTheWordsChange(string words, string failure)
    {
        Text label = Label("SansHebrew", words);
        Assert.Equal((failure, 0), (TextEngine.Failure(label), label.CharacterCount));
        Assert.Equal(["[TextEngine] " + failure], TakeErrors());

        label.Value = "א";
        Assert.Equal((null, 1), (TextEngine.Failure(label), label.CharacterCount));
    }
}

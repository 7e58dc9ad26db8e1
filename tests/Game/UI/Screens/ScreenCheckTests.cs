/*
 * Lays small pieces of markup on a test canvas and compares what ScreenCheck.Run reports with the
 * expected fault, where null stands for a clean screen. A faulty row must yield exactly one
 * message.
 */
namespace Vantor.Tests;

public sealed class ScreenCheckTests : CanvasTest
{
    /// <summary>
    /// Text boxes 60 high and set 50 apart still pass, though they share 10. An Image between two
    /// texts covers the lower one, so they don't count as overlapping, and a missing picture goes
    /// unreported in a group whose alpha is 0.
    /// </summary>
    [Theory]
    [InlineData("""<Text size="400 60" text="Fine"/><Text at="0 -50" size="400 60" text="Also fine"/>""", null)]
    [InlineData("""<Text size="400 60" text="One"/><Text at="10 0" size="400 60" text="Two"/>""", "overlaps")]
    [InlineData("""<Text size="400 60" text="One"/><Image size="500 200" color="#102030"/><Text size="400 60" text="Two"/>""", null)]
    [InlineData("""<Text size="400 60" fontSize="20" text="Small"/>""", "only 20")]
    [InlineData("""<Text size="400 60" scale="0.5" text="Scaled"/>""", "only 18")]
    [InlineData("""<Text size="60 60" text="Much too long"/>""", "out of its box")]
    [InlineData("""<Text at="520 0" size="400 60" text="Over the edge"/>""", "clipped")]
    [InlineData("""<RectClip size="80 60"><Text size="400 60" text="Behind a clip"/></RectClip>""", "clipped")]
    [InlineData("""<RawImage size="200 200"/>""", "missing")]
    [InlineData("""<OpacityGroup alpha="0"><RawImage size="200 200"/></OpacityGroup>""", null)]
    public void Names_what_is_wrong(string nodes, string fault)
    {
        Show($"""<Node fill="0">{nodes}</Node>""");
        if (fault == null) Assert.Empty(ScreenCheck.Run());
        else Assert.Contains(fault, Assert.Single(ScreenCheck.Run()));
    }
}

/*
 * Checks where the layout puts rectangles, in canvas units and in screen pixels, and how faulty
 * markup is reported. The tests show a small piece of markup and compare its rectangle with
 * numbers worked out by hand. Screen positions count from the bottom left.
 */
using Vantor.Engine.UI;

namespace Vantor.Tests.UI;

public sealed class RectTests : CanvasTest
{
    /// <summary>
    /// Expand takes the smaller of the two ratios to 1080 by 2160: for 1080 by 1920 that is 1920 /
    /// 2160 = 0.889, and 1080 / 0.889 = 1215 units. The Balanced case has ratios 4 and 1 and comes
    /// out at 2, their geometric mean.
    /// </summary>
    [Theory]
    [InlineData(540, 1080, CanvasScaling.Expand, 1080, 2160)]
    [InlineData(1080, 1920, CanvasScaling.Expand, 1215, 2160)]
    [InlineData(1080, 2337, CanvasScaling.Expand, 1080, 2337)]
    [InlineData(4320, 2160, CanvasScaling.Balanced, 2160, 1080)]
    public void TheCanvasFollowsTheScreen(int width, int height, CanvasScaling scaling, float unitsWide, float unitsHigh)
    {
        var cover = Show("""<Node fill="0"/>""").Rect();
        (Screen.Size, Canvas.Scaling) = (new Int2(width, height), scaling);
        GameLoop.Advance();
        AssertNear(new Vector2(unitsWide, unitsHigh), cover.Size);
        AssertNear(new Rect(0, 0, width, height), cover.ScreenRect);
    }

    /// <summary>
    /// A size is added to the span of the anchors, so -80 across the full width leaves 1000. In the
    /// last case 200 by 100 doubles to 400 by 200, and the quarter turn swaps the sides.
    /// </summary>
    [Theory]
    [InlineData("""size="200 100" """, 440, 1030, 200, 100)]
    [InlineData("""anchor="0 1" pivot="0 1" at="40 -50" size="200 100" """, 40, 2010, 200, 100)]
    [InlineData("""fill="10 20 30 40" """, 10, 20, 1040, 2100)]
    [InlineData("""anchor="0 0 1 0" pivot="0.5 0" size="-80 160" """, 40, 0, 1000, 160)]
    [InlineData("""anchor="0.5 0.5 1 1" """, 540, 1080, 540, 1080)]
    [InlineData("""size="200 100" turn="90" scale="2" """, 440, 880, 200, 400)]
    public void AttributesPlaceARect(string attributes, float x, float y, float width, float height) =>
        AssertNear(new Rect(x, y, width, height), Show($"<Image {attributes}/>").Rect().ScreenRect);

    [Fact]
    public void ARectIsRightAtOnceWhenItsParentChangesEvenWhileItIsInactive()
    {
        var root = Show("""<Node size="200 200"><Node id="on" anchor="1 1"/><Node id="off" fill="10" active="false"/></Node>""");
        // No frame is advanced after this, so the children must already be right when they are
        // read.
        root.Rect().Size = new Vector2(400f);
        AssertNear(new Vector2(740, 1280), root.Find("on")!.Position.XY);

        Span<Vector2> corners = stackalloc Vector2[4];
        root.Find("off")!.Rect().GetScreenCorners(corners);
        Assert.Equal([new(350, 890), new(350, 1270), new(730, 1270), new(730, 890)], corners.ToArray());
    }

    [Fact]
    public void APointOfTheWorldLandsWhereTheCameraShowsIt()
    {
        var camera = new Node("Camera").Add<Camera>();
        var rect = Show("""<Image at="100 0" scale="2"/>""").Rect();
        // The point shows in the middle of the screen, 100 left of the image's centre; a scale of
        // 2 halves that to -50.
        AssertNear(new Vector2(-50, 0), rect.WorldToLocal(camera, new Vector3(0, 0, 10))!.Value);
        Assert.Null(rect.WorldToLocal(camera, new Vector3(0, 0, -10)));
    }

    [Theory]
    [InlineData("""<Image anchor="1 2 3"/>""", "anchor: expected one point or two")]
    [InlineData("""<Text style="shouty"/>""", "has no \"shouty\" for a Text")]
    [InlineData("""<Button id="b" onClick="#b.Explode"/>""", "onClick: expected")]
    public void AMistakeIsReportedWithItsLine(string element, string fault)
    {
        Show($"<Node fill=\"0\">\n{element}\n</Node>");
        // The fault is spliced into a regular expression, so special characters in a new case need
        // escaping.
        Assert.Matches($@"^Tests/Screen0\.xml\(2\): .*{fault}", Assert.Single(TakeErrors()));
    }
}

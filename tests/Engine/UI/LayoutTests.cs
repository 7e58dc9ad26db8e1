/*
 * Checks the sizes and places that row, column, grid and aspect layouts give their children, with
 * numbers that can be worked out by hand. Each test shows a small tree from markup, in most cases
 * changes it, and brings the layout up to date before reading the rects: by a frame, by
 * Canvases.UpdateNow or by Layouts.RebuildNow.
 */
using Vantor.Engine.UI;

namespace Vantor.Tests.UI;

public sealed class LayoutTests : CanvasTest
{
    /// <summary>
    /// Padding and spacing take 40, and the inactive image takes neither room nor a gap. At 700 the
    /// remaining 660 cover the preferred 50, 200 and 100, and the spare 310 goes to the flexible
    /// last one: 410. At 390 the preferred widths fit exactly. At 290 there are 250: after the
    /// minimums 50, 100 and 0, the last 100 is shared evenly, which gives 150 and 50.
    /// </summary>
    [Theory]
    [InlineData(700, new float[] { 10, 50, 70, 200, 280, 410 })]
    [InlineData(390, new float[] { 10, 50, 70, 200, 280, 100 })]
    [InlineData(290, new float[] { 10, 50, 70, 150, 230, 50 })]
    public void ARowGivesTheMinimumThenThePreferredThenTheFlexibleRoom(float width, float[] leftsAndWidths)
    {
        var row = Show($"""
            <RowLayout anchor="0 0" pivot="0 0" size="{width} 100" padding="10 0 10 0" spacing="10">
              <Image size="50 50"/>
              <Image active="false"/>
              <Image><With is="LayoutSize" minimum="100 -1" preferred="200 -1"/></Image>
              <Image><With is="LayoutSize" preferred="100 -1" flexible="1 -1"/></Image>
            </RowLayout>
            """);
        var rects = row.FindAllInChildren<Image>(Search.ActiveOnly).Select(image => image.Rect.ScreenRect);
        Assert.Equal(leftsAndWidths, rects.SelectMany(rect => new[] { MathF.Round(rect.X), MathF.Round(rect.Width) }));
    }

    /// <summary>
    /// The text's height depends on its width, which the row inside the column sets: 400 less the
    /// image's 100 leaves 300. One RebuildNow must settle width, wrapping and the panel's height
    /// together, with no frame between.
    /// </summary>
    [Fact]
    public void NestedLayoutsAroundWrappingTextAreFinalInTheSameCall()
    {
        var panel = Show("""
            <ColumnLayout size="400 0" padding="0 20 0 20" expandWidth="true">
              <With is="ContentFit" height="Preferred"/>
              <RowLayout><Image size="100 10"/><Text id="words" wrap="true" text="Short"/></RowLayout>
            </ColumnLayout>
            """);
        var words = panel.FindInChildren<Text>()!;
        words.Value = "A sentence that needs more than two lines at this width, by far.";
        Layouts.RebuildNow(panel);
        Assert.True(words.LineCount > 2);
        AssertNear(new Vector2(400, words.PreferredHeightAt(300) + 40), panel.Rect().Size);

        // Without the row nothing is left but the padding of 20 above and 20 below.
        words.Node.Parent!.Active = false;
        Canvases.UpdateNow();
        Assert.Equal(40, panel.Rect().Height);
    }

    /// <summary>
    /// Three cells need 3 * 100 + 2 * 10 = 320 of the 330, so the fourth wraps. The grid hangs from
    /// the screen's top at 2160: the first row begins at 2110, the second at 2110 - 5 - 50 = 2055,
    /// and both together are 105 high.
    /// </summary>
    [Fact]
    public void AGridWrapsAtItsWidthAndGrowsWithItsChildren()
    {
        var grid = Show("""
            <GridLayout anchor="0 1" pivot="0 1" size="330 0" cellSize="100 50" spacing="10 5">
              <With is="ContentFit" height="Preferred"/>
            </GridLayout>
            """);
        var cells = Enumerable.Range(0, 4).Select(_ => new Node("Cell", grid).Rect()).ToList();
        GameLoop.Advance();
        AssertNear(new Rect(220, 2110, 100, 50), cells[2].ScreenRect);
        AssertNear(new Rect(0, 2055, 100, 50), cells[3].ScreenRect);
        Assert.Equal(105, grid.Rect().Height);
    }

    /// <summary>
    /// In a parent of 300 by 300 an aspect of 2 fits inside as 300 by 150 and covers it as 600 by
    /// 300. The parent starts at 10 by 10 and grows afterwards, so the child has to follow the
    /// change.
    /// </summary>
    [Theory]
    [InlineData("InsideParent", 300, 150)]
    [InlineData("CoverParent", 600, 300)]
    public void AnAspectFollowsItsParent(string mode, float width, float height)
    {
        var parent = Show($"""<Node size="10 10"><AspectFit mode="{mode}" aspect="2"/></Node>""");
        parent.Rect().Size = new Vector2(300f);
        Canvases.UpdateNow();
        AssertNear(new Vector2(width, height), parent.Child(0).Rect().Size);
    }
}

/*
 * Checks the figure drawings from both ends: faulty figure text has to be refused with its file,
 * line and reason, and the finished pictures have to match the measurements in the characters'
 * definitions. Extent supplies those measurements from the opacity of the texture.
 */
using Vantor.Bakery.People;

namespace Vantor.Tests;

public sealed class FigureTests : SceneTest
{
    [Theory]
    [InlineData("person a\nshape coat 0,0 9,9\n  lien=2", 3, "shape has no option \"lien\"")]
    [InlineData("piece defaults\nperson a\n\nuse b wide=2\npiece b width=1", 4, "b has no parameter \"wide\"")]
    [InlineData("piece defaults\nperson a\nshape coat 0,0 9,9", 3, "no colour \"coat\"")]
    [InlineData("1,2 3,4", 1, "expected a verb")]
    public void AMistakeIsRefusedWithItsPlace(string text, int line, string message)
    {
        var library = new FigureLibrary();
        var fault = Assert.Throws<FigureFault>(() =>
        {
            library.Add("a.figure", text);
            new FigureCrops(library, "a").Logo();
        });
        Assert.Equal(("a.figure", line, message), (fault.File, fault.Line, fault.Message));
    }

    [Fact]
    public void EveryoneHasTheirPicturesAndStandsWhereTheirDefinitionSays()
    {
        Assert.Equal(12, ContentRegistry.UnknownDrivers.Count(driver => driver is { Artwork: not null, MapFace: not null }));
        foreach (var person in ContentRegistry.Characters)
        {
            Assert.True(person is { Portrait: not null, MapFace: not null, Team: null or { Logo: not null } }, person.Id);
            Assert.True(Vector2.Distance(Extent(person.FullBody, 70, 130), person.DialogueStance) < 0.015f, person.Id);
            Assert.True(Vector2.Distance(Extent(person.FullBody, 0, 1312), person.DialogueBounds) < 0.015f, person.Id);
        }
    }

    /// <summary>
    /// Left and right edge of the opaque pixels in the rows from fromRow up to but not including
    /// toRow, as shares of the width. In a texture 200 wide, pixels 50 to 149 give (0.25, 0.75).
    /// Rows with nothing opaque give (1, 0).
    /// </summary>
    static Vector2 Extent(Sprite figure, int fromRow, int toRow)
    {
        int width = figure.Texture.Width, left = width, right = 0;
        for (int i = fromRow * width; i < toRow * width; i++)
            if (figure.Texture.OpacityAt(i % width, i / width) > 0.5f) (left, right) = (Math.Min(left, i % width), Math.Max(right, i % width + 1));
        return new Vector2(left, right) / width;
    }
}

/*
 * Checks the upright picture's place in a window: 1920 x 1040 keeps a width of 1040 * 9 / 16 =
 * 585, centred at 667, and an empty window still gives 1 x 1.
 */
namespace Vantor.Engine.Tests;

public sealed class PortraitTests
{
    [Theory]
    [InlineData(540, 1080, 0, 0, 540, 1080)]
    [InlineData(1920, 1040, 667, 0, 585, 1040)]
    [InlineData(360, 1200, 0, 180, 360, 840)]
    [InlineData(0, 0, 0, 0, 1, 1)]
    public void ThePictureStaysUprightAndCentred(int windowWidth, int windowHeight, int left, int bottom, int width, int height) =>
        Assert.Equal(new Portrait(new Int2(left, bottom), new Int2(width, height)), Portrait.In(new Int2(windowWidth, windowHeight)));
}

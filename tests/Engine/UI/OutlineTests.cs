using Vantor.Engine.UI;

namespace Vantor.Tests.UI;

public sealed class OutlineTests
{
    static Vector2[] Box(float left, float bottom, float right, float top) => [new(left, bottom), new(right, bottom), new(right, top), new(left, top)];

    /// <summary>The bar of a packaged A runs into its stems. A seam there would show as a hairline.</summary>
    [Fact]
    public void Strokes_that_overlap_make_one_shape()
    {
        var cross = new Outline([Box(8f, 2f, 12f, 18f), Box(2f, 8f, 18f, 12f)]);
        float[] distances = cross.SignedDistances(20, 20);

        Assert.Equal(MathF.Sqrt(4.5f), distances[9 * 20 + 10], 3);    // the middle: the notches are nearest
        Assert.Equal(1.5f, distances[4 * 20 + 9], 3);
        Assert.Equal(-2.5f, distances[5 * 20 + 5], 3);
    }
}

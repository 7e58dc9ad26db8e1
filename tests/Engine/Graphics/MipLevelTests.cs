/*
 * Checks that halving a picture keeps a plain colour exactly and averages neighbours, for even,
 * odd and single-pixel sides.
 */
namespace Vantor.Engine.Tests;

public sealed class MipLevelTests
{
    [Theory]
    [InlineData(4, 2)]
    [InlineData(1, 6)]
    [InlineData(5, 3)]
    [InlineData(7, 1)]
    [InlineData(9, 7)]
    public void Half_a_picture_keeps_its_colours_and_mixes_its_neighbours(int width, int height)
    {
        var size = new Int2(width, height);
        Int2 half = MipLevels.SizeBelow(size);
        uint[] smaller = new uint[half.X * half.Y];
        MipLevels.Halve([.. Enumerable.Repeat(0x80FF4020u, width * height)], size, smaller);
        Assert.All(smaller, pixel => Assert.Equal(0x80FF4020u, pixel));

        uint[] checks = [.. Enumerable.Range(0, width * height).Select(i => (i % width + i / width) % 2 == 0 ? 0xFFFFFFFF : 0xFF000000)];
        MipLevels.Halve(checks, size, smaller);
        uint[] inPlace = [.. checks];
        // Writing over the source must give the same result, so no pixel may be overwritten before
        // it has been read.
        MipLevels.Halve(inPlace, size, inPlace);
        Assert.Equal(smaller, inPlace[..smaller.Length]);
        // Along an even side black and white weigh the same: 127.5 rounds to 0x80.
        if (width % 2 == 0 || height % 2 == 0) Assert.All(smaller, pixel => Assert.Equal(0xFF808080u, pixel));
    }
}

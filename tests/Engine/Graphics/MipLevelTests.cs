namespace Vantor.Engine.Tests;

public sealed class MipLevelTests
{
    [Theory]
    [InlineData(4, 2)]
    [InlineData(1, 6)]
    [InlineData(5, 3)]
    [InlineData(7, 1)]
    public void Half_a_picture_keeps_its_colours_and_mixes_its_neighbours(int width, int height)
    {
        var size = new Int2(width, height);
        Int2 half = MipLevels.SizeBelow(size);
        uint[] smaller = new uint[half.X * half.Y];
        MipLevels.Halve([.. Enumerable.Repeat(0x80FF4020u, width * height)], size, smaller);
        Assert.All(smaller, pixel => Assert.Equal(0x80FF4020u, pixel));

        uint[] checks = [.. Enumerable.Range(0, width * height).Select(i => (i % width + i / width) % 2 == 0 ? 0xFFFFFFFF : 0xFF000000)];
        MipLevels.Halve(checks, size, smaller);
        if (width % 2 == 0 || height % 2 == 0) Assert.All(smaller, pixel => Assert.Equal(0xFF808080u, pixel));
    }

    [Fact]
    public void A_single_channel_mixes_four_neighbours_and_in_a_thin_picture_two()
    {
        byte[] smaller = new byte[2];
        MipLevels.Halve([0, 100, 8, 8, 100, 200, 8, 8], new Int2(4, 2), smaller);
        Assert.Equal([100, 8], smaller);
        MipLevels.Halve([0, 100, 40, 60], new Int2(1, 4), smaller);
        Assert.Equal([50, 50], smaller);
    }
}

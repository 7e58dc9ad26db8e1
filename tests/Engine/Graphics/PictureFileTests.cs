/*
 * Checks that pictures come back from files as they were written, that reading at half size equals
 * dropping the finest level, and that other content is refused.
 */
namespace Vantor.Engine.Tests;

public sealed class PictureFileTests : SceneTest
{
    /// <summary>
    /// Allows the decoder 512 KiB besides the pixels.
    /// </summary>
    const int DecodersOwnBytes = 1 << 19;

    static Texture Speckled(int width, int height)
    {
        var texture = new Texture(width, height);
        // The fixed seed gives the same noise in each run.
        var random = new Random(1);
        foreach (ref Color32 pixel in texture.Edit<Color32>()) pixel = new Color32((byte)random.Next(256), 40, 200);
        return texture;
    }

    [Fact]
    public void A_picture_is_read_as_it_was_written()
    {
        Texture drawn = Speckled(21, 10);
        string file = Path.Combine(Folders.Persistent, "picture.png");
        Png.Write(file, drawn);
        Assert.Equal(drawn.Pixels<uint>(), Png.Read(file).Pixels<uint>());
    }

    [Theory]
    [InlineData(1024, 640)]
    [InlineData(101, 67)]
    public void A_picture_read_at_half_its_size_leaves_none_of_its_finest_pixels_behind(int width, int height)
    {
        string file = Path.Combine(Folders.Persistent, "picture.jpg");
        Jpeg.Write(file, Speckled(width, height));
        Texture whole = Png.Read(file, Mips.Authored);

        long before = GC.GetAllocatedBytesForCurrentThread();
        Texture half = Png.Read(file, Mips.Authored, halved: true);
        long made = GC.GetAllocatedBytesForCurrentThread() - before;

        // At 1024 by 640 the half picture has 655,360 bytes, so the limit is 1,835,008. The full
        // picture would need 2,621,440, so it cannot have been allocated here on the way. The
        // counter covers managed memory of this thread only.
        Assert.InRange(made, 0, 2 * half.Pixels<byte>().Length + DecodersOwnBytes);
        Assert.Equal((whole.Width / 2, whole.Height / 2, whole.LevelCount - 1), (half.Width, half.Height, half.LevelCount));
        // Level 0 of the half must equal level 1 of the whole, and so on down. Odd sides round
        // down: 101 by 67 gives 50 by 33.
        for (int level = 0; level < half.LevelCount; level++) Assert.Equal(whole.Pixels<uint>(level + 1), half.Pixels<uint>(level));
    }

    [Fact]
    public void What_is_no_picture_is_refused()
    {
        string file = Path.Combine(Folders.Persistent, "letter.png");
        File.WriteAllText(file, "Dear driver");
        Assert.Throws<InvalidDataException>(() => Png.Read(file));
    }
}

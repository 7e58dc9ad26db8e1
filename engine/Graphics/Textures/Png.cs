using System.Runtime.InteropServices;
using StbImageSharp;
using StbImageWriteSharp;

namespace Vantor.Engine;

/// <summary>Textures of four 8-bit channels to and from PNG files.</summary>
public static class Png
{
    const int BytesPerPixel = 4, ReadAtOnce = 1 << 16;

    public static Texture Read(string file) => Read(file, Mips.Automatic);

    /// <summary>
    /// The decoder's pixels are outside the runtime's memory, and what is not wanted of them never enters it: a race collects no garbage,
    /// so that two pictures of some megabytes would use up what it may leave behind.
    /// </summary>
    /// <param name="mips">Authored if they are to be made here, and not at the upload.</param>
    /// <param name="halved">Leaves out the finest level.</param>
    public static unsafe Texture Read(string file, Mips mips, bool halved = false)
    {
        using var source = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.Read, ReadAtOnce);
        int width, height, channels;
        byte* decoded = StbImage.stbi__load_and_postprocess_8bit(new StbImage.stbi__context(source), &width, &height, &channels, BytesPerPixel);
        if (decoded == null) throw new InvalidDataException($"It is not a picture ({StbImage.stbi__g_failure_reason}).");
        try
        {
            StbImage.stbi__vertical_flip(decoded, width, height, BytesPerPixel);
            var size = new Int2(width, height);
            var pixels = new Span<uint>(decoded, width * height);
            if (halved)
            {
                MipLevels.Halve(pixels, size, pixels);
                size = MipLevels.SizeBelow(size);
            }
            var texture = new Texture(size.X, size.Y, mips: mips) { CameFromFile = true };
            pixels[..(size.X * size.Y)].CopyTo(texture.Edit<uint>());
            if (mips == Mips.Authored) texture.FillLevels();
            return texture;
        }
        finally
        {
            Marshal.FreeHGlobal((nint)decoded);
        }
    }

    public static void Write(string file, Texture texture)
    {
        if (texture.Format != TextureFormat.Rgba8) throw new ArgumentException("Only Rgba8 textures can be written.", nameof(texture));
        byte[] rows = new byte[texture.Pixels<byte>().Length];
        CopyUpsideDown(texture.Pixels<byte>(), rows, texture.Height);
        using var stream = new MemoryStream();
        new ImageWriter().WritePng(rows, texture.Width, texture.Height, StbImageWriteSharp.ColorComponents.RedGreenBlueAlpha, stream);
        SafeFile.Write(file, stream.ToArray());
    }

    internal static void CopyUpsideDown(ReadOnlySpan<byte> from, Span<byte> to, int rows)
    {
        int length = from.Length / rows;
        for (int row = 0; row < rows; row++) from.Slice(row * length, length).CopyTo(to[((rows - 1 - row) * length)..]);
    }
}

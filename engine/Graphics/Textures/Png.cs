using StbImageSharp;
using StbImageWriteSharp;

namespace Vantor.Engine;

/// <summary>Textures of four 8-bit channels to and from PNG files.</summary>
public static class Png
{
    public static Texture Read(string file) => Read(file, Mips.Automatic);

    /// <param name="mips">Authored if they are to be made here, and not at the upload.</param>
    public static Texture Read(string file, Mips mips)
    {
        ImageResult image;
        try
        {
            image = ImageResult.FromMemory(File.ReadAllBytes(file), StbImageSharp.ColorComponents.RedGreenBlueAlpha);
        }
        catch (InvalidOperationException exception)
        {
            throw new InvalidDataException($"It is not a picture ({exception.Message}).");
        }
        var texture = new Texture(image.Width, image.Height, mips: mips) { CameFromFile = true };
        CopyUpsideDown(image.Data, texture.Edit<byte>(), texture.Height);
        if (mips == Mips.Authored) texture.FillLevels();
        return texture;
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

using StbImageWriteSharp;
using Vantor.Engine.UI;

namespace Vantor.Engine;

/// <summary>Large opaque pictures, which screens show whole.</summary>
public static class Jpeg
{
    const int Quality = 88;

    // The same decoder knows both formats.
    public static Sprite Read(string file) => new(Png.Read(file));

    public static void Write(string file, Texture texture)
    {
        byte[] rows = new byte[texture.Pixels<byte>().Length];
        Png.CopyUpsideDown(texture.Pixels<byte>(), rows, texture.Height);
        using var stream = new MemoryStream();
        new ImageWriter().WriteJpg(rows, texture.Width, texture.Height, ColorComponents.RedGreenBlueAlpha, stream, Quality);
        SafeFile.Write(file, stream.ToArray());
    }
}

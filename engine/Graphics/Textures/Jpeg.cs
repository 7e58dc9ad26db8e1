using StbImageWriteSharp;
using Vantor.Engine.UI;

namespace Vantor.Engine;

/// <summary>Large opaque pictures, which screens show whole.</summary>
public static class Jpeg
{
    public const string Ending = ".jpg";

    const int Quality = 88;

    // The same decoder knows both formats.
    public static Sprite Read(string file)
    {
        // On a small screen the finest pixels would only take memory and time.
        Texture picture = Png.Read(file, Mips.Authored, halved: Graphics.SparedLevels > 0);
        picture.DrawnOnly = true;
        return new Sprite(picture);
    }

    /// <summary>Null if it cannot be read, whatever the reason.</summary>
    public static Sprite? TryRead(string file)
    {
        try
        {
            return Read(file);
        }
        catch (Exception exception) when (exception is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public static void Write(string file, Texture texture)
    {
        byte[] rows = new byte[texture.Pixels<byte>().Length];
        Png.CopyUpsideDown(texture.Pixels<byte>(), rows, texture.Height);
        using var stream = new MemoryStream();
        new ImageWriter().WriteJpg(rows, texture.Width, texture.Height, ColorComponents.RedGreenBlueAlpha, stream, Quality);
        SafeFile.Write(file, stream.ToArray());
    }
}

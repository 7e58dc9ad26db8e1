/*
 * Packs a colour into bytes and converts to and from the float Color, only rescaling between
 * 0..255 and 0..1, with no sRGB step.
 */
namespace Vantor.Engine;

/// <summary>A colour of four bytes, as vertices and pictures hold it.</summary>
public record struct Color32
{
    public byte R, G, B, A;

    public Color32(byte r, byte g, byte b, byte a = 255)
    {
        R = r;
        G = g;
        B = b;
        A = a;
    }

    public static Color32 White => new(255, 255, 255);
    public static Color32 Black => new(0, 0, 0);
    public static Color32 Clear => default;

    public static implicit operator Color32(Color color) => new(ToByte(color.R), ToByte(color.G), ToByte(color.B), ToByte(color.A));

    public static implicit operator Color(Color32 color) => new Vector4(color.R, color.G, color.B, color.A) / 255f;

    /// <summary>
    /// Blends in floats and rounds once at the end, with t clamped by Color.Lerp. Black to white at
    /// 0.5 gives 127.5, which rounds to the even 128.
    /// </summary>
    public static Color32 Lerp(Color32 from, Color32 to, float t) => Color.Lerp(from, to, t);

    public readonly Color32 WithAlpha(byte alpha) => new(R, G, B, alpha);

    /// <summary>A channel of 0..1 as the nearest byte.</summary>
    public static byte ToByte(float channel) => (byte)MathF.Round(Maths.Clamp01(channel) * 255f);
}

/*
 * Holds a colour as four floats, with arithmetic and conversion to and from sRGB, HSV and hex
 * text. The operators cast to Vector4, compute there and cast back, so opacity takes part like any
 * other channel; WithAlpha, Faded and Brightened change one side and keep the other. Nothing
 * records whether a value is linear or sRGB, so callers must keep track and convert with ToLinear
 * or ToSrgb.
 */
using System.Globalization;

namespace Vantor.Engine;

/// <summary>A colour with straight opacity. Channels are usually 0..1 and may exceed it for light.</summary>
public record struct Color
{
    public float R, G, B, A;

    public Color(float r, float g, float b, float a = 1f)
    {
        R = r;
        G = g;
        B = b;
        A = a;
    }

    public Color(Vector3 rgb, float a = 1f)
    {
        R = rgb.X;
        G = rgb.Y;
        B = rgb.Z;
        A = a;
    }

    public static Color White => new(1f, 1f, 1f);
    public static Color Black => new(0f, 0f, 0f);
    public static Color Clear => default;
    public static Color Grey => new(0.5f, 0.5f, 0.5f);
    public static Color Red => new(1f, 0f, 0f);
    public static Color Green => new(0f, 1f, 0f);
    public static Color Blue => new(0f, 0f, 1f);
    public static Color Cyan => new(0f, 1f, 1f);
    public static Color Magenta => new(1f, 0f, 1f);

    public readonly Vector3 Rgb => new(R, G, B);
    public readonly float MaxChannel => Rgb.Largest;

    /// <summary>How bright a linear colour looks.</summary>
    public readonly float Luminance => 0.2126f * R + 0.7152f * G + 0.0722f * B;

    public static implicit operator Vector4(Color color) => new(color.R, color.G, color.B, color.A);

    public static implicit operator Color(Vector4 vector) => new(vector.X, vector.Y, vector.Z, vector.W);

    public static Color operator +(Color a, Color b) => (Vector4)a + (Vector4)b;

    public static Color operator -(Color a, Color b) => (Vector4)a - (Vector4)b;

    public static Color operator *(Color a, Color b) => (Vector4)a * (Vector4)b;

    /// <summary>Scales the opacity too; see <see cref="Brightened"/>.</summary>
    public static Color operator *(Color color, float factor) => (Vector4)color * factor;

    public static Color operator *(float factor, Color color) => color * factor;

    public static Color operator /(Color color, float divisor) => (Vector4)color / divisor;

    public static Color Lerp(Color from, Color to, float t) => LerpUnclamped(from, to, Maths.Clamp01(t));

    public static Color LerpUnclamped(Color from, Color to, float t) => from + (to - from) * t;

    public readonly Color WithAlpha(float alpha) => new(R, G, B, alpha);

    public readonly Color Faded(float factor) => new(R, G, B, A * factor);

    public readonly Color Brightened(float factor) => new(Rgb * factor, A);

    /// <summary>
    /// Sums the squared differences of the four channels, opacity included, so the colours must lie
    /// within 0.00001 of each other; the record's own == wants equal channels.
    /// </summary>
    public readonly bool Approximately(Color other) => Vector4.DistanceSquared(this, other) < 1e-10f;

    public readonly Color ToLinear() => new(SrgbToLinear(R), SrgbToLinear(G), SrgbToLinear(B), A);

    public readonly Color ToSrgb() => new(LinearToSrgb(R), LinearToSrgb(G), LinearToSrgb(B), A);

    /// <summary>
    /// Near black the curve is a straight line, which also keeps negative input away from
    /// MathF.Pow, where it would give NaN. 0.5 becomes about 0.214.
    /// </summary>
    public static float SrgbToLinear(float value) => value <= 0.04045f ? value / 12.92f : MathF.Pow((value + 0.055f) / 1.055f, 2.4f);

    /// <summary>
    /// Undoes SrgbToLinear; the limit is the same point seen from the linear side, 0.04045 / 12.92.
    /// </summary>
    public static float LinearToSrgb(float value) => value <= 0.0031308f ? value * 12.92f : 1.055f * MathF.Pow(value, 1f / 2.4f) - 0.055f;

    /// <summary>All three in 0..1; the hue wraps.</summary>
    public static Color FromHsv(float hue, float saturation, float value, float alpha = 1f)
    {
        float sixths = Maths.Repeat(hue, 1f) * 6f;
        // Each channel is a ramp over the six sectors of hue, cut flat by the clamp below. At
        // sixths = 1 this gives (1, 1, -1), clamped to (1, 1, 0), which is yellow.
        var pure = new Vector3(MathF.Abs(sixths - 3f) - 1f, 2f - MathF.Abs(sixths - 2f), 2f - MathF.Abs(sixths - 4f));
        pure = Vector3.Clamp(pure, Vector3.Zero, Vector3.One);
        return new(Vector3.Lerp(Vector3.One, pure, saturation) * value, alpha);
    }

    public readonly (float Hue, float Saturation, float Value) ToHsv()
    {
        float value = MaxChannel;
        float spread = value - MathF.Min(R, MathF.Min(G, B));
        // Grey has no spread to divide by and black no value, so hue and saturation are reported
        // as 0.
        if (spread <= 0f || value <= 0f) return (0f, 0f, value);
        // The largest channel picks the base, 0, 2 or 4, and the other two shift it by at most 1.
        // Magenta (1, 0, 1) takes the red case and gives -1, which Repeat wraps to a hue of 5/6.
        float sixths = value == R ? (G - B) / spread : value == G ? 2f + (B - R) / spread : 4f + (R - G) / spread;
        return (Maths.Repeat(sixths / 6f, 1f), spread / value, value);
    }

    /// <summary>From a number written 0xRRGGBB.</summary>
    public static Color FromRgb(uint rgb, float alpha = 1f) =>
        new(new Vector3((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb) / 255f, alpha);

    /// <summary>Reads #RGB, #RGBA, #RRGGBB or #RRGGBBAA.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = default;
        if (text is not { Length: 4 or 5 or 7 or 9 } || text[0] != '#') return false;
        int digits = text.Length <= 5 ? 1 : 2;
        // Starting from ones leaves the colour opaque when the text has no opacity digits.
        var channels = Vector4.One;
        for (int channel = 0; channel < (text.Length - 1) / digits; channel++)
        {
            ReadOnlySpan<char> hex = text.Slice(1 + channel * digits, digits);
            if (!byte.TryParse(hex, NumberStyles.AllowHexSpecifier, null, out byte level)) return false;
            // One digit over 15 equals the doubled digit over 255: 8 / 15 = 136 / 255, so #888 and
            // #888888 agree.
            channels[channel] = level / (digits == 1 ? 15f : 255f);
        }
        color = channels;
        return true;
    }

    public static Color Parse(string text) =>
        TryParse(text, out var color) ? color : throw new FormatException($"Expected a colour such as #RRGGBB, found '{text}'.");

    /// <summary>RRGGBB, without a leading #.</summary>
    public readonly string ToHexRgb() => ToHexRgba()[..6];

    /// <summary>RRGGBBAA, without a leading #.</summary>
    public readonly string ToHexRgba()
    {
        // This conversion clamps and rounds, so a channel of 2 is written as FF.
        Color32 bytes = this;
        return $"{bytes.R:X2}{bytes.G:X2}{bytes.B:X2}{bytes.A:X2}";
    }

    public override readonly string ToString() => $"({R}, {G}, {B}, {A})";
}

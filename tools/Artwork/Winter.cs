namespace Vantor.Tools;

/// <summary>Lays snow on a picture that was taken by day, by the colours that only woods, roofs, roads and the sky have.</summary>
static class Winter
{
    static readonly Gradient Woods = Steps((0.12f, 0x24384C), (0.27f, 0x4A6C86), (0.34f, 0x8DB0C6), (0.42f, 0xD2E4EF), (0.55f, 0xF3F9FD));
    static readonly Gradient Roofs = Steps((0.27f, 0x2A3C50), (0.31f, 0x9DB8CB), (0.4f, 0xDCEAF3), (0.5f, 0xF6FAFD));
    static readonly Gradient RedRoofs = Steps((0.6f, 0xC4D7E4), (0.7f, 0xE2EDF5), (0.82f, 0xF6FAFD));
    static readonly Gradient Roads = Steps((0.22f, 0x5F7488), (0.36f, 0x8FA6B8), (0.47f, 0xC9D8E3), (0.62f, 0xE6EFF5), (1f, 0xFFFFFF));
    static readonly Color Sky = Color.FromRgb(0xC3D6E4);
    const float Haze = 0.12f;    // the saturation of the haze and the clouds, which stay as they are

    /// <param name="roadFrom">The share of the picture's height, from the top, above which nothing grey is road.</param>
    public static void Cover(Texture picture, float roadFrom)
    {
        Span<byte> pixels = picture.Edit<byte>();
        for (int i = 0; i < pixels.Length; i += 4)
        {
            bool low = i / 4 / picture.Width < (1f - roadFrom) * picture.Height;
            Color snowy = Cover(new Color(pixels[i] / 255f, pixels[i + 1] / 255f, pixels[i + 2] / 255f), low);
            for (int channel = 0; channel < 3; channel++) pixels[i + channel] = (byte)(Maths.Clamp01(snowy.Rgb[channel]) * 255f + 0.5f);
        }
    }

    static Color Cover(Color color, bool low)
    {
        var (hue, saturation, value) = color.ToHsv();
        float degrees = hue * 360f;
        if (degrees is > 62f and < 178f && saturation > 0.14f) return Woods.Evaluate(value);
        if (degrees is >= 178f and <= 235f && saturation > Haze && value > 0.45f)
            return Color.Lerp(color, Sky, 0.72f * (low ? 1f : Maths.InverseLerp(Haze, 0.25f, saturation)));
        if (degrees is > 195f and < 250f && saturation > 0.2f && value < 0.45f) return Roofs.Evaluate(value);
        if (!low && degrees is > 5f and < 24f && saturation > 0.3f && value > 0.5f) return RedRoofs.Evaluate(value);
        return low && saturation < 0.2f && value > 0.22f ? Roads.Evaluate(value) : color;
    }

    static Gradient Steps(params (float Value, uint Rgb)[] steps) =>
        new([.. steps.Select(step => new GradientColorKey(Color.FromRgb(step.Rgb), step.Value))], []);
}

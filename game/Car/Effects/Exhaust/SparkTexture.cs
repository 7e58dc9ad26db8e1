namespace Vantor.Car.Effects;

/// <summary>A round spot that is nearly opaque in the middle and gone at its rim.</summary>
static class SparkTexture
{
    const int Size = 32;

    static Texture shared;

    public static Texture Shared => shared = shared.OrNull() ?? Paint();

    static Texture Paint()
    {
        var texture = new Texture(Size, Size) { Name = "Exhaust Spark Radial", Wrap = TextureWrap.Clamp };
        Span<Color32> pixels = texture.Edit<Color32>();
        for (int i = 0; i < pixels.Length; i++)
        {
            Vector2 place = new Vector2(i % Size + 0.5f, i / Size + 0.5f) * 2f / Size - Vector2.One;
            pixels[i] = Color.White.WithAlpha(MathF.Pow(Maths.Clamp01(1f - place.Length()), 2.4f));
        }
        return texture;
    }
}

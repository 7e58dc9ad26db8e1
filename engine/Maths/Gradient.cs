namespace Vantor.Engine;

/// <summary>A colour of a <see cref="Gradient"/>; its opacity is not used.</summary>
public struct GradientColorKey(Color color, float time)
{
    public Color color = color;
    public float time = time;
}

/// <summary>An opacity of a <see cref="Gradient"/>.</summary>
public struct GradientAlphaKey(float alpha, float time)
{
    public float alpha = alpha;
    public float time = time;
}

/// <summary>Colour and opacity over 0..1, each blended between keys of its own in order of time. Without keys it is opaque white.</summary>
public sealed class Gradient
{
    public GradientColorKey[] colorKeys = [];
    public GradientAlphaKey[] alphaKeys = [];

    public Gradient()
    {
    }

    public Gradient(GradientColorKey[] colorKeys, GradientAlphaKey[] alphaKeys)
    {
        this.colorKeys = [.. colorKeys.OrderBy(key => key.time)];
        this.alphaKeys = [.. alphaKeys.OrderBy(key => key.time)];
    }

    public static Gradient Between(Color from, Color to) => new([new(from, 0f), new(to, 1f)], [new(from.A, 0f), new(to.A, 1f)]);

    public Color Evaluate(float time) => ColorAt(time).WithAlpha(AlphaAt(time));

    Color ColorAt(float time)
    {
        if (colorKeys.Length == 0) return Color.White;
        for (int i = 1; i < colorKeys.Length; i++)
        {
            var (from, to) = (colorKeys[i - 1], colorKeys[i]);
            if (time < to.time) return Color.Lerp(from.color, to.color, Maths.InverseLerp(from.time, to.time, time));
        }
        return colorKeys[^1].color;
    }

    float AlphaAt(float time)
    {
        if (alphaKeys.Length == 0) return 1f;
        for (int i = 1; i < alphaKeys.Length; i++)
        {
            var (from, to) = (alphaKeys[i - 1], alphaKeys[i]);
            if (time < to.time) return Maths.Remap(time, from.time, to.time, from.alpha, to.alpha);
        }
        return alphaKeys[^1].alpha;
    }
}

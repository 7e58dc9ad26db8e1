namespace Vantor.Environment;

/// <summary>The look of the forest's edge: upright bands, several layers deep, that show strips of an atlas. Lengths are metres.</summary>
public sealed class RibbonStyle : Asset
{
    /// <summary>The atlas strips that a layer chooses from.</summary>
    public struct LayerVariants(int first, int count)
    {
        public int first = first, count = count;
    }

    public Material material;
    public int atlasVariants = 4;
    public float tileMeters = 48f;

    /// <summary>From the road outward; the last entry serves all further layers.</summary>
    public LayerVariants[] layerVariants = [new(0, 1), new(1, 1), new(2, 2)];
    public float variantPatchLength = 96f;

    /// <summary>The least and the greatest height of the inner layers.</summary>
    public Vector2 height = new(11f, 17f);
    public float heightPatchLength = 36f;
    public float outerHeight = 17f;
    public float burial = 0.75f;
    public float lateralJitter = 1.5f, lateralPatchLength = 28f;

    public Color tintMin = new(0.78f, 0.74f, 0.67f), tintMax = new(0.96f, 0.9f, 0.78f);
    public Color shadeColor = Color.White;

    /// <summary>How much darker the shade may make the forest, 0 to 1.</summary>
    public float shadeCap;
    public int footAlpha = 205;
    public int seed;

    public Color ShadeMultiplier
    {
        get
        {
            const float screenGamma = 2.2f;
            Color shade = shadeColor.ToLinear().WithAlpha(1f);
            float darkness = 1f - shade.Luminance;
            if (shadeCap <= 0f || darkness <= 0.0001f) return Color.White;
            return Color.Lerp(Color.White, shade, (1f - MathF.Pow(1f - Maths.Clamp01(shadeCap), screenGamma)) / darkness);
        }
    }

    public LayerVariants Variants(int layer) =>
        layerVariants is { Length: > 0 } ? layerVariants[Math.Clamp(layer - 1, 0, layerVariants.Length - 1)] : new LayerVariants(0, 1);
}

/// <summary>The forest's edge at one road sample: a blend from one style to another.</summary>
public struct RibbonLook
{
    public RibbonStyle from, to;
    public float t;
    public uint fromHash, toHash;
    public GiantStands stands;

    public static RibbonLook Plain(RibbonStyle style) => new() { from = style, to = style };
}

namespace Vantor.Bakery.Levels;

/// <summary>A painted line of a glyph: x to the reader's right, y towards the top. It is closed when it ends where it starts.</summary>
public sealed class RoadStroke
{
    public Vector2[] points = [];
}

/// <summary>A character or symbol as it is painted on a road.</summary>
public sealed class RoadGlyph
{
    public string id = "glyph";
    public Vector2 box = Vector2.One;
    public Vector2 origin;
    public float length = 1f;       // stretches the glyph along the road
    public RoadStroke[] strokes = [];

    public float Length => length > 0f ? length : 1f;
}

/// <summary>The glyphs that a road style's symbols and words are made of.</summary>
public sealed class RoadGlyphSet : Asset
{
    public RoadGlyph[] glyphs = [];

    public RoadGlyph Find(string id) => string.IsNullOrEmpty(id) ? null : glyphs?.FirstOrDefault(glyph => glyph?.id == id);

    public static RoadStroke S(params Vector2[] points) => new() { points = points };

    public static Vector2 P(float x, float y) => new(x, y);

    /// <summary>
    /// The word "stop" and the diamond before a crossing. Strokes end half a stroke short of each other, never overlapping.
    /// </summary>
    public static RoadGlyph[] Defaults() =>
    [
        Letter("tome", 1.5f,
            S(P(0.02f, 0.12f), P(0.78f, 0.12f)),
            S(P(0.43f, 1.17f), P(0.43f, 0.195f)),
            S(P(0.505f, 0.68f), P(0.75f, 0.68f)),
            S(P(0.14f, 0.72f), P(0.14f, 0.195f))),
        Letter("ma", 1f,
            S(P(0.05f, 0.99f), P(0.355f, 0.99f)),
            S(P(0.505f, 0.99f), P(0.75f, 0.99f)),
            S(P(0.11f, 0.75f), P(0.355f, 0.75f)),
            S(P(0.505f, 0.75f), P(0.69f, 0.75f)),
            S(P(0.43f, 1.17f), P(0.43f, 0.47f), P(0.425f, 0.36f), P(0.406f, 0.212f), P(0.385f, 0.151f), P(0.347f, 0.101f),
                P(0.296f, 0.066f), P(0.239f, 0.051f), P(0.18f, 0.056f), P(0.125f, 0.082f), P(0.081f, 0.126f), P(0.052f, 0.183f),
                P(0.04f, 0.247f), P(0.047f, 0.312f), P(0.073f, 0.372f), P(0.114f, 0.419f), P(0.167f, 0.449f), P(0.225f, 0.46f),
                P(0.29f, 0.458f), P(0.355f, 0.452f)),
            S(P(0.505f, 0.452f), P(0.58f, 0.43f), P(0.66f, 0.38f), P(0.72f, 0.31f), P(0.76f, 0.22f))),
        Letter("re", 1f,
            S(P(0.29f, 1.17f), P(0.29f, 0.03f)),
            S(P(0.01f, 0.84f), P(0.215f, 0.84f)),
            S(P(0.215f, 0.74f), P(0.12f, 0.54f), P(0.03f, 0.36f)),
            S(P(0.365f, 0.56f), P(0.42f, 0.66f), P(0.47f, 0.715f), P(0.52f, 0.745f), P(0.56f, 0.755f), P(0.595f, 0.748f),
                P(0.625f, 0.728f), P(0.645f, 0.7f), P(0.655f, 0.65f), P(0.655f, 0.24f), P(0.67f, 0.15f), P(0.71f, 0.1f), P(0.78f, 0.08f))),
        new() { id = "diamond", strokes = [S(P(0.5f, 0f), P(1f, 0.5f), P(0.5f, 1f), P(0f, 0.5f), P(0.5f, 0f))] },
    ];

    static RoadGlyph Letter(string id, float length, params RoadStroke[] strokes) =>
        new() { id = id, box = P(0.8f, 1.2f), origin = P(0.4f, 1.2f), length = length, strokes = strokes };
}

/// <summary>Measures painted words.</summary>
public static class RoadGlyphLayout
{
    /// <summary>Metres of road that a row of glyphs takes at full size.</summary>
    public static float Room(RoadGlyphSet set, string[] glyphs, float advance, float gap) =>
        glyphs is { Length: > 0 } ? (glyphs.Length - 1) * gap + glyphs.Sum(id => advance * (set?.Find(id)?.Length ?? 1f)) : 0f;
}

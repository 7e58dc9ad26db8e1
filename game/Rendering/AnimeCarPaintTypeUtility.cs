namespace Vantor.Rendering;

/// <summary>Switches a paint material between its kinds of paint. It never carries the keywords of two.</summary>
public static class AnimeCarPaintTypeUtility
{
    const string MixedKeyword = "_PAINT_MIXED";

    static readonly ShaderId PaintTypeId = "_PaintType";

    // In the order of the paint types.
    static readonly string[] Keywords =
    [
        "_PAINTTYPE_GLOSS", "_PAINTTYPE_METALLIC", "_PAINTTYPE_MATTE", "_PAINTTYPE_PEARL",
        "_PAINTTYPE_CANDY", "_PAINTTYPE_COLORSHIFT", "_PAINTTYPE_CHROME", "_PAINT_PATTERN",
    ];

    public static void Apply(Material material, AnimeCarPaintType paintType)
    {
        ArgumentNullException.ThrowIfNull(material);
        if (!Enum.IsDefined(paintType)) throw new ArgumentOutOfRangeException(nameof(paintType), paintType, null);
        KeepOnly(material, Keywords[(int)paintType]);
        material.Properties.Set(PaintTypeId, (float)paintType);
    }

    /// <summary>For a paint made of several elements.</summary>
    public static void ApplyMixed(Material material)
    {
        ArgumentNullException.ThrowIfNull(material);
        KeepOnly(material, MixedKeyword);
    }

    static void KeepOnly(Material material, string wanted)
    {
        foreach (string keyword in Keywords.Append(MixedKeyword)) material.SetKeyword(keyword, keyword == wanted);
    }
}

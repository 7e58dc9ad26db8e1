namespace Vantor.UI.Widgets;

/// <summary>
/// What every bag tells its material. The first texture set runs across the bag, the second is the sticker's place in its texture,
/// and the third holds the sticker's aspect, the bag's aspect and the kind of plastic.
/// </summary>
static class StickerBagVertices
{
    public const float CardAspect = 11f / 16f, Flat = 0.001f;

    const int LastVariant = 3;

    static readonly Vector2[] Corners = [new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)];

    public static int ClampVariant(int variant) => Math.Clamp(variant, 0, LastVariant);

    public static Vector4 OuterUv(Sprite? sticker) => sticker?.Uv is { } uv ? new(uv.XMin, uv.YMin, uv.XMax, uv.YMax) : Vector4.Zero;

    public static Vector4 Shape(Sprite? sticker, float bagAspect, int variant) =>
        new(sticker?.Size.Y > Flat ? sticker.Aspect : 1f, bagAspect, ClampVariant(variant), 0f);

    public static void AddQuad(UiMesh mesh, Rect bag, Color color, Sprite? sticker, int variant, float fallbackAspect = CardAspect)
    {
        var vertex = new UiVertex { Color = color, Uv1 = OuterUv(sticker) };
        vertex.Uv2 = Shape(sticker, bag.Height > Flat ? bag.Width / bag.Height : fallbackAspect, variant);
        int first = mesh.VertexCount;
        foreach (Vector2 corner in Corners)
            mesh.Add(vertex with { Position = new Vector3(bag.PointAt(corner), 0f), Uv0 = new Vector4(corner, 0f, 0f) });
        mesh.AddQuad(first, first + 1, first + 2, first + 3);
    }
}

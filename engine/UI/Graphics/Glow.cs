namespace Vantor.Engine.UI;

/// <summary>
/// A soft shadow or glow: a blurred copy of the graphic on its node, drawn behind it, or inside it when inset. The copy is a small
/// picture that is made again only when the graphic's mesh or the glow's shape changes; its colour changes for nothing.
/// </summary>
public sealed class Glow : Component
{
    // A blur hides that its picture is coarse, so the texel grows with it.
    const int BlurRadius = 1, BlurPasses = 3, BlurReach = BlurRadius * BlurPasses;
    const int InsetFineness = 3;
    const int LargestTexture = 256;

    // A clear texel all round keeps the filter from reading the neighbours on the page.
    static readonly Int2 Margin = new(1, 1);

    [Authored] Color color = new(0f, 0f, 0f, 0.6f);
    [Authored] float size = 16f, spread;
    [Authored] float offsetDistance, offsetAngle = 90f;
    [Authored] bool inset, additive, matchCasterColor;

    /// <summary>Stays dim where the graphic surrounds it: the inside of a D would else be a bright square.</summary>
    [Authored] bool aroundOnly;

    readonly UiMesh mesh = new();
    GlowCell? cell;
    int casterVersion = -1;

    public Color Color { get => color; set => color = value; }

    /// <summary>How far it reaches beyond the edge, in canvas units.</summary>
    public float Size { get => size; set => Change(ref size, value); }

    /// <summary>0 fades from the edge on; towards 1 it stays solid further out.</summary>
    public float Spread { get => spread; set => Change(ref spread, value); }

    public float OffsetDistance { get => offsetDistance; set => Change(ref offsetDistance, value); }

    /// <summary>In degrees clockwise from the right: 90 is down.</summary>
    public float OffsetAngle { get => offsetAngle; set => Change(ref offsetAngle, value); }

    public bool Inset { get => inset; set => Change(ref inset, value); }
    public bool Additive { get => additive; set => Change(ref additive, value); }

    /// <summary>Multiplies its colour by the graphic's.</summary>
    public bool MatchCasterColor { get => matchCasterColor; set => matchCasterColor = value; }

    Vector2 Offset => Vector2.FromAngle(-offsetAngle) * offsetDistance;

    /// <summary>For the cover of the start.</summary>
    public static void Prepare() => GlowAtlas.Open();

    /// <summary>Makes the copy again, as is needed after the pixels of the graphic's texture have changed.</summary>
    public void Rebuild() => casterVersion = -1;

    protected override void OnDestroy() => ReturnCell();

    internal Color ColorFor(Graphic caster) => matchCasterColor ? color * caster.Color.WithAlpha(1f) : color;

    internal UiMesh RefreshMesh(UiMesh caster)
    {
        if (casterVersion == caster.Version) return mesh;
        casterVersion = caster.Version;
        mesh.Clear();
        if (caster.IndexCount > 0) Build(caster);
        mesh.Finish();
        return mesh;
    }

    void Change<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (!field.Equals(value)) Rebuild();
        field = value;
    }

    void Build(UiMesh caster)
    {
        var area = caster.Bounds.Grown(size + (inset ? offsetDistance : 0f));
        int fineness = inset ? InsetFineness : 1;
        float texel = Math.Max(size / (BlurReach * fineness), caster.PixelSize);
        texel = Math.Max(texel, Math.Max(area.Width, area.Height) / LargestTexture);
        area = area.Grown(texel);
        var grid = new Int2(Maths.CeilToInt(area.Width / texel), Maths.CeilToInt(area.Height / texel));
        area = new Rect(area.Min, (Vector2)grid * texel);

        var blurred = MeshSilhouette.Take(caster, inset ? area with { X = area.X - Offset.X, Y = area.Y - Offset.Y } : area, grid);
        blurred.Blur(Maths.RoundToInt(size / texel / BlurPasses), BlurPasses);
        var sharp = inset ? MeshSilhouette.Take(caster, area, grid) : default;
        var room = RoomFor(grid + Margin * 2);
        Store(blurred, sharp, grid, room);
        blurred.Dispose();
        sharp.Dispose();

        mesh.Use(UiMaterials.Glow, room.Page);
        var uv = new Rect((Vector2)(room.Corner + Margin) / room.Page.Width, (Vector2)grid / room.Page.Width);
        mesh.AddRect(inset ? area : new Rect(area.Min + Offset, area.Size), Color32.White, uv);
        foreach (ref var corner in mesh.Vertices) corner.Uv.Z = additive ? 1f : 0f;
    }

    GlowCell RoomFor(Int2 size)
    {
        if (cell?.Holds(size) == false) ReturnCell();
        return cell ??= GlowAtlas.Take(size);
    }

    void ReturnCell()
    {
        if (cell is { } taken) GlowAtlas.Return(taken);
        cell = null;
    }

    void Store(MeshSilhouette blurred, MeshSilhouette sharp, Int2 grid, GlowCell room)
    {
        int stride = room.Page.Width;
        var texels = room.Page.EditRows<byte>(room.Corner.Y, room.Size.Y)[room.Corner.X..];
        for (int y = 0; y < room.Size.Y; y++) texels.Slice(y * stride, room.Size.X).Clear();

        float gain = 1f / Math.Max(1f - spread, 0.05f);
        for (int y = 0, i = 0; y < grid.Y; y++)
        {
            for (int x = 0; x < grid.X; x++, i++)
            {
                float value = inset ? Math.Min(1f, (1f - blurred[i]) * gain) * sharp[i]
                    : (aroundOnly ? Math.Min(blurred[i], 1f - blurred[i]) : blurred[i]) * gain;
                texels[(y + Margin.Y) * stride + x + Margin.X] = Color32.ToByte(value);
            }
        }
    }
}

/*
 * Rewrites the mesh of a UI graphic so that it samples the picture in entry and has room for a
 * glow. Modify picks the way by target: plain pictures become one wider quad, sliced ones a new
 * grid, tiled and filled ones keep their shape with new UVs, and text has each glyph quad widened.
 * All of them build vertices through Vertex, which adds the hologram's own data.
 */
namespace Vantor.Rendering;

// The second texture set of every vertex holds its place in the rect, the phase and the palette.
public sealed partial class Y2KHologramGraphic
{
    const float TextGlowTexels = 5f;
    static readonly Rect Whole = new(0f, 0f, 1f, 1f);

    void IMeshEffect.Modify(UiMesh mesh)
    {
        var rect = Target.Rect.Local;
        if (installedMaterial == null) WarnOnce();
        // Leaves the mesh as it was. The later code reads the first vertex and divides by the
        // rect's size, so neither may be missing or zero.
        if (installedMaterial == null || mesh.VertexCount == 0 || rect.Width <= 0.001f || rect.Height <= 0.001f) return;

        switch (Target)
        {
            case Text label:
                WidenGlyphs(mesh, label, rect);
                break;
            // A sliced image with almost no border falls through to the plain quad.
            case Image { Type: ImageType.Sliced, Sprite: { } sprite } image when sprite.Border.LengthSquared() >= 0.001f:
                NineSlice(mesh, rect, image);
                break;
            case Image { Type: ImageType.Tiled or ImageType.Filled, Sprite: { } sprite }:
                Remap(mesh, rect, sprite.Uv);
                break;
            case Image { Type: ImageType.Simple, PreserveAspect: true, Sprite: { } sprite }:
                var size = rect.Size.FitAspect(sprite.Aspect);
                // The fitted rect is placed so that the pivot stays at the origin: 100 by 50 with
                // a centred pivot starts at (-50, -25).
                Quad(mesh, new Rect(-size * Target.Rect.Pivot, size));
                break;
            case RawImage raw when raw.UvRect != Whole:
                Remap(mesh, rect, Whole);
                break;
            default:
                Quad(mesh, rect);
                break;
        }
    }

    /// <summary>The glow's border as a share of the picture.</summary>
    Vector2 GlowShare => entry.padding / entry.pixelSize;

    void Quad(UiMesh mesh, Rect rect)
    {
        // Read before Clear empties the mesh.
        var tint = mesh.Vertices[0].Color;
        mesh.Clear();
        // Position and UV grow by the same share, so the picture keeps its size. Padding 8 on 64
        // pixels gives 0.125, so the quad runs from -0.125 to 1.125.
        var around = Rect.FromMinMax(-GlowShare, Vector2.One + GlowShare);
        foreach (var corner in (ReadOnlySpan<Vector2>)[Vector2.Zero, Vector2.UnitY, Vector2.One, Vector2.UnitX])
            mesh.Add(Vertex(rect, rect.PointAt(around.PointAt(corner)), entry.innerUV.PointAt(around.PointAt(corner)), tint));
        mesh.AddQuad(0, 1, 2, 3);
    }

    void NineSlice(UiMesh mesh, Rect rect, Image image)
    {
        const int Lines = 6;
        var (tint, sprite) = (mesh.Vertices[0].Color, image.Sprite!);
        Vector2 low = new(sprite.Border.X, sprite.Border.Y), high = new(sprite.Border.Z, sprite.Border.W);
        // Size of one border texel, for each axis by itself. Borders that do not fit shrink: 40
        // texels in a width of 20 give 0.5. The floor of one avoids dividing by zero without a
        // border.
        var unit = Vector2.Min(new Vector2(1f / image.PixelsPerUnit), rect.Size / Vector2.Max(low + high, Vector2.One));
        var glow = Vector2.Min(GlowShare * sprite.Size / image.PixelsPerUnit, rect.Size * 0.25f);
        // Six lines on each axis: glow, edge, border, border, edge, glow. The shares below must
        // keep the same order, since both are indexed by row and column.
        ReadOnlySpan<Vector2> edges = [rect.Min - glow, rect.Min, rect.Min + low * unit, rect.Max - high * unit, rect.Max, rect.Max + glow];
        ReadOnlySpan<Vector2> shares =
            [-GlowShare, Vector2.Zero, low / sprite.Size, Vector2.One - high / sprite.Size, Vector2.One, Vector2.One + GlowShare];

        mesh.Clear();
        for (int i = 0; i < Lines * Lines; i++)
        {
            var (row, column) = Math.DivRem(i, Lines);
            var uv = entry.innerUV.PointAt(new Vector2(shares[column].X, shares[row].Y));
            mesh.Add(Vertex(rect, new Vector2(edges[column].X, edges[row].Y), uv, tint));
            // The last row and column only close the quads before them, so 36 vertices make 25
            // quads.
            if (row < Lines - 1 && column < Lines - 1) mesh.AddQuad(i, i + Lines, i + Lines + 1, i + 1);
        }
    }

    /// <summary>
    /// Keeps the positions and translates only the UVs, so no glow border is added. With pictureUv
    /// from 0.5 to 0.75, a UV of 0.625 becomes share 0.5 and then the middle of entry.innerUV.
    /// </summary>
    void Remap(UiMesh mesh, Rect rect, Rect pictureUv)
    {
        for (int i = 0; i < mesh.VertexCount; i++)
        {
            var vertex = mesh[i];
            var share = Vector2.Clamp((vertex.Uv0.AsVector2() - pictureUv.Min) / pictureUv.Size, Vector2.Zero, Vector2.One);
            mesh[i] = Vertex(rect, vertex.Position.XY, entry.innerUV.PointAt(share), vertex.Color);
        }
    }

    // A label's quads end at the ink, and the glow needs room beyond it.
    void WidenGlyphs(UiMesh mesh, Text label, Rect rect)
    {
        foreach (ref var character in label.Layout.Characters)
        {
            // Characters without a quad or a glyph have nothing to widen.
            if (character is not { Vertex: >= 0 and var first, Glyph: { } glyph }) continue;
            UiVertex low = mesh[first], high = mesh[first + 2];
            Vector2 middle = (low.Position + high.Position).XY / 2f, size = (high.Uv0 - low.Uv0).AsVector2();
            // Edge vectors instead of a box, so slanted or turned glyphs keep their form. The
            // quad's vertices run low, up, opposite, across.
            Vector2 across = (mesh[first + 3].Position - low.Position).XY, up = (mesh[first + 1].Position - low.Position).XY;
            // The widening stops half a texel short of the font's padding.
            var uv = glyph.Uv(Math.Min(TextGlowTexels, glyph.Font.Padding - 0.5f));
            for (int i = 0; i < 4; i++)
            {
                var corner = new Vector2(i / 2, i is 1 or 2 ? 1f : 0f);
                // Scales the quad by as much as its UVs grew, so the ink stays the same size. Ink
                // 20 texels wide widened to 30 gives a reach of 0.75 to each side, in place of
                // 0.5.
                var reach = (corner - new Vector2(0.5f)) * uv.Size / size;
                mesh[first + i] = Vertex(rect, middle + across * reach.X + up * reach.Y, uv.PointAt(corner), low.Color);
            }
        }
    }

    /// <summary>
    /// The place in the rect goes below 0 and above 1 in the glow border, as it is not clamped.
    /// </summary>
    UiVertex Vertex(Rect rect, Vector2 position, Vector2 uv, Color32 color) => new()
    {
        Position = new Vector3(position, 0f),
        Color = color.WithAlpha((byte)Maths.RoundToInt(color.A * amount)),
        Uv0 = new Vector4(uv, 0f, 0f),
        Uv1 = new Vector4((position - rect.Min) / rect.Size, phase, (float)palette),
    };
}

/*
 * Builds the quads or triangle fan of a coloured rectangle or a sprite. Setters go through Change,
 * which marks the mesh dirty when the value differs, and Graphic calls BuildMesh on a cleared mesh
 * when one is next needed. BuildMesh chooses one of the Add methods, which work in the rect's
 * local space and in the sprite's share of its texture. The fitted box of PreserveAspect applies
 * to simple and filled images, not to sliced or tiled ones.
 */
namespace Vantor.Engine.UI;

public enum ImageType { Simple, Sliced, Tiled, Filled }

public enum FillMethod { Horizontal, Vertical, Radial }

/// <summary>Shows a sprite stretched, nine-sliced, tiled or partly filled. Without a sprite it is a plain rectangle.</summary>
public class Image : Graphic
{
    const int MostTilesEachWay = 64;
    const float ThickestLinePixels = 3f;

    [Authored(Optional = true)] Sprite? sprite;
    [Authored] ImageType type;
    [Authored] bool preserveAspect;
    [Authored] float pixelsPerUnit = 1f;
    [Authored] FillMethod fillMethod;
    [Authored] float fillAmount = 1f;

    public override Texture? Texture => sprite?.Texture;

    public Sprite? Sprite { get => sprite; set => Change(ref sprite, value); }
    public ImageType Type { get => type; set => Change(ref type, value); }
    public bool PreserveAspect { get => preserveAspect; set => Change(ref preserveAspect, value); }

    /// <summary>Texels for each canvas unit in borders and tiles.</summary>
    public float PixelsPerUnit { get => pixelsPerUnit; set => Change(ref pixelsPerUnit, Math.Max(0.01f, value)); }

    public float FillAmount { get => fillAmount; set => Change(ref fillAmount, Maths.Clamp01(value)); }

    Rect Uv => sprite?.Uv ?? new Rect(0f, 0f, 1f, 1f);

    protected override void BuildMesh(UiMesh mesh)
    {
        var rect = Rect.Local;
        if (rect.Width <= 0f || rect.Height <= 0f) return;
        if (sprite == null) rect = Engine.Rect.FromCenter(rect.Center, new(Even(rect.Width, mesh.PixelSize), Even(rect.Height, mesh.PixelSize)));
        // Without a sprite, Sliced and Tiled fall through to the plain rectangle. A filled image
        // at 1 takes that path too, so the partial fills below see amounts strictly between 0 and
        // 1.
        if (sprite != null && type == ImageType.Sliced) AddSliced(mesh, rect, sprite);
        else if (sprite != null && type == ImageType.Tiled) AddTiled(mesh, rect, sprite.Size / pixelsPerUnit);
        else if (type != ImageType.Filled || fillAmount >= 1f) mesh.AddRect(Fitted(rect), Color, Uv);
        else if (fillAmount <= 0f) return;
        else if (fillMethod == FillMethod.Radial) AddRadial(mesh, Fitted(rect));
        else AddLinear(mesh, Fitted(rect));
    }

    // Lines of one design are equally thick wherever they lie, and none falls between two pixels and is gone.
    static float Even(float size, float pixel) =>
        size > ThickestLinePixels * pixel ? size : MathF.Max(MathF.Round(size / pixel), 1f) * pixel;

    /// <summary>
    /// Puts the pivot of the fitted box at the local origin: a size of 100 by 50 with its pivot at
    /// the middle starts at (-50, -25).
    /// </summary>
    Rect Fitted(Rect rect)
    {
        if (!preserveAspect || sprite == null) return rect;
        var size = rect.Size.FitAspect(sprite.Aspect);
        return new Rect(-size * Rect.Pivot, size);
    }

    void AddSliced(UiMesh mesh, Rect rect, Sprite sprite)
    {
        Vector2 low = new(sprite.Border.X, sprite.Border.Y), high = new(sprite.Border.Z, sprite.Border.W);

        // Borders that are wider than the rect shrink together until they meet.
        var unit = Vector2.Min(new Vector2(1f / pixelsPerUnit), rect.Size / Vector2.Max(low + high, Vector2.One));
        // Each axis shrinks by itself. Borders of 20 and 20 texels in a width of 30, at one texel
        // a unit, get a unit of 0.75, so both inner edges meet at 15 and the middle column is
        // empty.
        Span<Vector2> edges = [rect.Min, rect.Min + low * unit, rect.Max - high * unit, rect.Max];
        // Borders are taken here at their full texel size, so shrunken ones are squeezed and not
        // cropped.
        Span<Vector2> uvs = [Uv.Min, Uv.PointAt(low / sprite.Size), Uv.PointAt(Vector2.One - high / sprite.Size), Uv.Max];
        for (int cell = 0; cell < 9; cell++)
        {
            var (y, x) = Math.DivRem(cell, 3);
            var piece = Engine.Rect.FromMinMax(edges[x].X, edges[y].Y, edges[x + 1].X, edges[y + 1].Y);
            if (piece.Width <= 0f || piece.Height <= 0f) continue;
            mesh.AddRect(piece, Color, Engine.Rect.FromMinMax(uvs[x].X, uvs[y].Y, uvs[x + 1].X, uvs[y + 1].Y));
        }
    }

    void AddTiled(UiMesh mesh, Rect rect, Vector2 tile)
    {
        // Tiles grow rather than exceed the limit: at a width of 6400, a tile of 10 is stretched
        // to 100. This bounds the number of quads, and with it the work of the loops below.
        tile = Vector2.Max(tile, rect.Size / MostTilesEachWay);
        for (float y = rect.YMin; y < rect.YMax; y += tile.Y)
        {
            for (float x = rect.XMin; x < rect.XMax; x += tile.X)
            {
                // Tiles start at the lower left, and those at the right and top are cut along with
                // their texture. A width of 100 with tiles of 40 gives 40, 40 and 20, the last
                // showing half the sprite.
                var piece = new Rect(new Vector2(x, y), tile).Intersection(rect);
                mesh.AddRect(piece, Color, new Rect(Uv.Min, Uv.Size * piece.Size / tile));
            }
        }
    }

    void AddLinear(UiMesh mesh, Rect rect)
    {
        // Scaling the rect and its texture part alike uncovers the sprite from the left or bottom
        // without squashing it.
        var share = fillMethod == FillMethod.Horizontal ? new Vector2(fillAmount, 1f) : new Vector2(1f, fillAmount);
        mesh.AddRect(new Rect(rect.Min, rect.Size * share), Color, new Rect(Uv.Min, Uv.Size * share));
    }

    // Clockwise from the top, a fan to the rectangle's border, with a spoke into every corner that the sweep passes.
    void AddRadial(UiMesh mesh, Rect rect)
    {
        float angle = 0f, end = fillAmount * 360f;
        int centre = mesh.Add(rect.Center, Color, Uv.Center);
        int previous = AddSpoke(mesh, rect, angle);
        while (angle < end)
        {
            // Goes on to the next corner or the end, whichever comes first. Half a fill has spokes
            // at 0, 45, 135 and 180 degrees, making three triangles; without the corner spokes the
            // fan would cut the corners off.
            angle = Math.Min(end, (MathF.Floor((angle - 45f) / 90f) + 1f) * 90f + 45f);
            int next = AddSpoke(mesh, rect, angle);
            mesh.AddTriangle(centre, previous, next);
            previous = next;
        }
    }

    int AddSpoke(UiMesh mesh, Rect rect, float degreesFromTop)
    {
        var direction = Vector2.FromAngle(90f - degreesFromTop);
        // Dividing by the longer component pushes the direction out to the border of a unit
        // square, so 45 degrees gives the share (1, 1). The angles are therefore those of a
        // square, and the corners stay at 45, 135 and so on in a rect of any proportions.
        var share = new Vector2(0.5f) + direction * 0.5f / Math.Max(Math.Abs(direction.X), Math.Abs(direction.Y));
        return mesh.Add(rect.PointAt(share), Color, Uv.PointAt(share));
    }
}

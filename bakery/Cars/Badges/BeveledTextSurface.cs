/*
 * Cuts a line of letters out of a distance field and gives them height. Fill lays a grid over the
 * field and hands two triangles for each cell to ClipTriangle, which keeps what lies inside the
 * outline. Emit lifts these pieces by their distance from the outline, and adds walls and, if
 * wanted, a back. All triangles pass through AddTriangle and Index, which weld corners that
 * coincide into shared vertices. Vertices and Triangles grow with each call of Fill, so call it
 * once and read them afterwards.
 */
using Vantor.Rendering;
using Settings = Vantor.Bakery.Cars.BeveledTextMeshBuilder.Settings;

namespace Vantor.Bakery.Cars;

/// <summary>The triangles of one line of raised letters, cut out of its distance field.</summary>
sealed class BeveledTextSurface(Settings settings, ArcadeTextRenderer.TextField field, float bevelPixels)
{
    /// <summary>
    /// In metres. Neighbouring triangles work out a shared crossing separately, and rounding may
    /// set their results a hair apart.
    /// </summary>
    const float WeldQuantum = 1e-5f;

    /// <summary>The outline, in pixels of distance: a hair inside, where the field is smooth.</summary>
    const float Iso = 0.02f;

    readonly float _unitsPerPixel = settings.CapHeight / field.FontSize;
    /// <summary>
    /// Vertices are shared only within one dictionary. Surfaces welded apart get their own vertices
    /// along a common edge, and so can have their own normals there.
    /// </summary>
    readonly Dictionary<(int, int, int), int> _weldFace = [], _weldWall = [], _weldBack = [];

    public List<Vector3> Vertices { get; } = [];
    public List<int> Triangles { get; } = [];
    public float BevelPixels => bevelPixels;

    public void Fill()
    {
        // In pixels, and at least one: a font size of 160 at density 36 gives cells of about 4.4.
        float cell = Math.Max(field.FontSize / Math.Max(settings.Density, 4), 1);
        for (int row = 0; row < Maths.CeilToInt(field.Height / cell); row++)
        {
            for (int column = 0; column < Maths.CeilToInt(field.Width / cell); column++)
            {
                Vector2 low = new Vector2(column, row) * cell;
                Vector2 high = Vector2.Min(low + new Vector2(cell), new Vector2(field.Width - 1, field.Height - 1)), size = high - low;
                // No corner is further from the centre than half the diagonal, so a centre this
                // deep outside rules out the whole cell. A cell of 4 by 4 is skipped below -8,
                // though its corners are only 2.8 away. Cells that the field's border has squeezed
                // to nothing go too.
                if (size.X <= 0 || size.Y <= 0 || Level((low + high) / 2) < -size.X - size.Y) continue;
                Vector2 right = new(high.X, low.Y), left = new(low.X, high.Y);
                // The diagonal alternates like a chessboard, so that the dome is not creased in
                // one direction. Both ways of cutting wind the same way round.
                bool odd = (row + column) % 2 == 1;
                ClipTriangle(low, right, odd ? left : high);
                ClipTriangle(odd ? right : low, high, left);
            }
        }
    }

    float Level(Vector2 pixel) => field.Sample(pixel.X, pixel.Y);

    void ClipTriangle(Vector2 a, Vector2 b, Vector2 c)
    {
        Vector2[] corners = [a, b, c];
        float[] levels = [Level(a) - Iso, Level(b) - Iso, Level(c) - Iso];
        int inside = levels.Count(level => level >= 0);
        if (inside == 0) return;
        if (inside == 3)
        {
            Emit(corners, outlineEdge: -1);
            return;
        }

        // Starts with the corner that is alone on its side of the outline.
        int alone = Array.FindIndex(levels, level => level >= 0 == (inside == 1)), next = (alone + 1) % 3, last = (alone + 2) % 3;
        // An outline edge is named by the corner it starts from. Here it runs between the two
        // crossings, which come second and third in a triangle, third and fourth in a quad.
        if (inside == 1) Emit([corners[alone], Cross(alone, next), Cross(last, alone)], outlineEdge: 1);
        else Emit([corners[next], corners[last], Cross(last, alone), Cross(alone, next)], outlineEdge: 2);

        Vector2 Cross(int from, int to)
        {
            float span = levels[from] - levels[to];
            // Distance is taken as linear along the edge: levels of 3 and -1 cross at 3 / 4 of the
            // way. Equal levels would divide by zero, so they meet halfway.
            return Vector2.Lerp(corners[from], corners[to], Maths.Approximately(span, 0) ? 0.5f : Maths.Clamp01(levels[from] / span));
        }
    }

    void Emit(Vector2[] polygon, int outlineEdge)
    {
        // Letters read from the front, where x points to the left.
        Vector3[] top = Array.ConvertAll(polygon, pixel => World(pixel, settings.BaseThickness + Height(pixel)));
        // The top has to run anticlockwise to face along z, and the wall's direction follows from
        // it. Reversing renumbers the edges: in a quad, edge 2 between corners 2 and 3 becomes
        // edge 0.
        if ((top[1] - top[0]).XY.PerpDot((top[2] - top[0]).XY) < 0)
        {
            Array.Reverse(top);
            if (outlineEdge >= 0) outlineEdge = polygon.Length - outlineEdge - 2;
        }
        for (int i = 1; i < top.Length - 1; i++)
        {
            AddTriangle(_weldFace, top[0], top[i], top[i + 1]);
            // The last two corners are swapped, so that the back faces away from the top.
            if (settings.BackCap) AddTriangle(_weldBack, top[0].WithZ(0), top[i + 1].WithZ(0), top[i].WithZ(0));
        }
        if (outlineEdge < 0 || settings.BaseThickness <= 0) return;
        var wall = settings.HardRimEdge ? _weldWall : _weldFace;
        Vector3 from = top[outlineEdge], to = top[(outlineEdge + 1) % top.Length];
        // With an anticlockwise top this order makes the wall face out of the letter.
        AddTriangle(wall, from, from.WithZ(0), to.WithZ(0));
        AddTriangle(wall, from, to.WithZ(0), to);
    }

    Vector3 World(Vector2 pixel, float height) => new(-pixel.X * _unitsPerPixel, (field.Baseline - pixel.Y) * _unitsPerPixel, height);

    /// <summary>
    /// The level is blended with its four neighbours, half and four eighths, which softens creases
    /// in the field. Its share of the bevel's width then sets the height, full from bevelPixels
    /// inwards. At a share of .5 the quarter circle reaches .87 of the depth and the soft slope .5;
    /// Roundness mixes the two.
    /// </summary>
    float Height(Vector2 pixel)
    {
        float around = Level(pixel - Vector2.UnitX) + Level(pixel + Vector2.UnitX) + Level(pixel - Vector2.UnitY) + Level(pixel + Vector2.UnitY);
        float share = Maths.Clamp01((0.5f * Level(pixel) + 0.125f * around) / bevelPixels);
        float circle = MathF.Sqrt(Math.Max(0, 1 - Maths.Square(1 - share)));
        return Math.Max(settings.BevelDepth, 0) * Maths.Lerp(Maths.SmoothStep(share), circle, Maths.Clamp01(settings.Roundness));
    }

    void AddTriangle(Dictionary<(int, int, int), int> weld, Vector3 a, Vector3 b, Vector3 c)
    {
        var (first, second, third) = (Index(weld, a), Index(weld, b), Index(weld, c));
        // Welding can draw a sliver's corners together, and it would then have no area. Vertices
        // added for it stay in the list.
        if (first != second && second != third && third != first) Triangles.AddRange([first, second, third]);
    }

    /// <summary>
    /// The first position in a rounding step wins, and later ones take its index.
    /// </summary>
    int Index(Dictionary<(int, int, int), int> weld, Vector3 position)
    {
        Vector3 place = position / WeldQuantum;
        var key = (Maths.RoundToInt(place.X), Maths.RoundToInt(place.Y), Maths.RoundToInt(place.Z));
        if (weld.TryGetValue(key, out int index)) return index;
        Vertices.Add(position);
        return weld[key] = Vertices.Count - 1;
    }
}

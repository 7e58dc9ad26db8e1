using Vantor.Environment;

namespace Vantor.Bakery.Levels;

// Where the ground falls away, copies of a ribbon (bands) are stacked above it, each a little nearer to the road, to stay in view.
public sealed partial class RibbonMesher
{
    public const int MaxBands = 4;
    public const float BandStep = 0.8f, BandInset = 0.4f;

    /// <summary>A quad that tapers is cut into rows, or its texture would shear visibly.</summary>
    public const float MaxRowTilt = 0.05f;
    public const int MaxRows = 12;

    const int NoColumn = -1;
    const float StripMargin = 0.002f;

    readonly MeshBuilder builder = new();
    readonly List<Material> SubMaterials = [];
    readonly List<List<int>> SubTriangles = [];

    /// <summary>The first vertex of the previous column of the ribbon itself (0) and of each band.</summary>
    readonly int[] PrevBand = new int[MaxBands + 1];

    List<Vector3> Vertices => builder.Positions;

    void Emit()
    {
        Array.Fill(PrevBand, NoColumn);
        for (int k = 0; k < Cols.Count; k++)
        {
            int bandsBehind = Math.Max(BandsAt(k), BandsAt(k - 1));
            if (k > 0 && Cols[k - 1].next.material != Cols[k].next.material)
            {
                AddColumns(k, Cols[k - 1].next, bandsBehind, bandsBehind);
                Array.Fill(PrevBand, NoColumn);
            }
            AddColumns(k, Cols[k].next, Math.Max(bandsBehind, BandsAt(k + 1)), bandsBehind);
        }
    }

    /// <summary>Adds a column with some of its bands and joins it, and as many bands as reach back, to the one before.</summary>
    void AddColumns(int k, RibbonStyle look, int bands, int joinedBands)
    {
        Vector2 strip = Strip(look);
        for (int band = 0; band <= MaxBands; band++)
        {
            int column = band <= bands ? BandColumn(k, band, strip) : NoColumn;
            if (!Cols[k].skip && band <= joinedBands && PrevBand[band] != NoColumn)
                Quad(PrevBand[band], column, look.material, Cols[k].shrunk || band > 0);
            PrevBand[band] = column;
        }
    }

    int BandsAt(int k) => k >= 0 && k < Cols.Count && Cols[k] is { rise: > 0.05f, height: > 0.5f } col
        ? Math.Min(MaxBands, Maths.CeilToInt(col.rise / (BandStep * col.height)))
        : 0;

    int BandColumn(int k, int band, Vector2 strip)
    {
        Col col = Cols[k];
        int bands = BandsAt(k);
        float lift = bands == 0 ? 0f : MathF.Min(col.rise / bands, BandStep * col.height) * Math.Min(band, bands);
        Vector2 foot = col.foot + col.inward * (band * BandInset);
        float low = col.bottom + lift, high = col.top + lift;
        Color32 dark = col.c.WithAlpha((byte)Math.Clamp(style.footAlpha, 0, 255));
        int bottom = Add(foot.AtHeight(low), new(col.u, strip.X), dark, SinkAt(col, low));
        Add(foot.AtHeight(high), new(col.u, strip.Y), col.c, SinkAt(col, high));
        return bottom;
    }

    void Quad(int a, int c, Material material, bool shrunk)
    {
        if (RibbonGap.In(side, Outermost, Vertices[a].XZ, Vertices[c].XZ) || (HeightOf(a) <= 0f && HeightOf(c) <= 0f)) return;

        List<int> triangles = TrianglesOf(material);
        int rows = shrunk ? Rows(a, c) : 1, lowA = a, lowC = c;
        for (int row = 1; row <= rows; row++)
        {
            int highA = row == rows ? a + 1 : Between(a, (float)row / rows), highC = row == rows ? c + 1 : Between(c, (float)row / rows);
            RoadSurfaceMesher.Quad(triangles, lowA, lowC, highA, highC);
            (lowA, lowC) = (highA, highC);
        }
    }

    /// <summary>
    /// In place of a normal, and packed like one: which way the ribbon faces, and in y how far it can sink there where it is seen along, as a share
    /// of <see cref="DeepestSink"/>.
    /// </summary>
    static Vector3 SinkAt(in Col col, float height) =>
        col.facing.AtHeight(MathF.Max(0f, height - col.ground) / DeepestSink);

    float HeightOf(int column) => Vertices[column + 1].Y - Vertices[column].Y;

    int Rows(int a, int c)
    {
        float apart = Vector2.Distance(Vertices[a].XZ, Vertices[c].XZ), taper = MathF.Abs(HeightOf(c) - HeightOf(a));
        return apart < 0.001f ? 1 : Math.Clamp(Maths.CeilToInt(taper / apart / MaxRowTilt - 0.0001f), 1, MaxRows);
    }

    int Between(int v, float f) => Add(
        Vector3.Lerp(Vertices[v], Vertices[v + 1], f),
        Vector4.Lerp(builder.Uvs()[v], builder.Uvs()[v + 1], f).AsVector2(),
        Color32.Lerp(builder.Colors[v], builder.Colors[v + 1], f),
        Vector3.Lerp(builder.Normals[v], builder.Normals[v + 1], f));

    int Add(Vector3 position, Vector2 uv, Color32 color, Vector3 sink) => builder.AddVertex(position, sink, uv, color);

    /// <summary>The bottom and top of the atlas strip that this layer shows throughout the sector.</summary>
    Vector2 Strip(RibbonStyle look)
    {
        int strips = Math.Max(1, look.atlasVariants), variant = Math.Clamp(Variant(look.Variants(layer)), 0, strips - 1);
        return new Vector2((float)variant / strips + StripMargin, (variant + 1f) / strips - StripMargin);
    }

    int Variant(RibbonStyle.LayerVariants choice)
    {
        if (choice.count < 2) return choice.first;
        float noise = Noise(Cols[count / 2].foot, style.variantPatchLength, side + 3 * layer + style.seed + 53);
        return choice.first + Math.Min(choice.count - 1, (int)(noise * choice.count));
    }

    List<int> TrianglesOf(Material material)
    {
        if (!SubMaterials.Contains(material))
        {
            // The level's own material comes first.
            int place = material == style.material ? 0 : SubMaterials.Count;
            SubMaterials.Insert(place, material);
            SubTriangles.Insert(place, []);
        }
        return SubTriangles[SubMaterials.IndexOf(material)];
    }

    void Write(Mesh mesh, List<Material> materials)
    {
        if (SubMaterials.Count == 0) TrianglesOf(style.material);
        for (int sub = 0; sub < SubTriangles.Count; sub++) builder.Indices(sub).AddRange(SubTriangles[sub]);
        builder.WriteTo(mesh);
        materials?.Clear();
        materials?.AddRange(SubMaterials);
    }
}

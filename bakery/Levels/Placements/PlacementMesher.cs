using Site = Vantor.Bakery.Levels.PlacementSites.Site;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Copies the roadside objects of a sector into one mesh. Its submeshes are the wires, then the glow cards, then for each
/// palette entry the near and the mid-distance pieces; the level renderer relies on this order.
/// </summary>
public sealed partial class PlacementMesher
{
    public const int BuildVersion = 7;

    const float GlowBorderUv = 0.25f;
    static ReadOnlySpan<float> GlowUv => [0, GlowBorderUv, 1 - GlowBorderUv, 1];

    readonly PlacementStyle style;
    readonly int wireSubs;
    readonly MeshBuilder builder = new();

    PlacementMesher(PlacementStyle placementStyle) => (style, wireSubs) = (placementStyle, placementStyle.WireSubCount);

    /// <summary>Refills the mesh with what stands between two distances along the road.</summary>
    public static void Build(float start, float end, Mesh mesh)
    {
        mesh.Clear();
        if (PlacementSites.Style == null || PlacementSites.Catalog == null) return;

        var placements = new PlacementMesher(PlacementSites.Style);
        placements.builder.Indices(GlowSubmesh(placements.wireSubs));
        foreach (var (site, kind, model) in MergedSites(start, end)) placements.Append(site, kind, model);
        RailMesher.Append(start, end, placements.style, PlacementSites.Catalog, placements.builder);
        WireMesher.Append(start, end, placements.style, placements.builder, firstSubmesh: 0);
        placements.builder.WriteTo(mesh);
    }

    /// <summary>None for a kind that is not merged or has nothing to draw.</summary>
    public static ModelCache.Flat Model(PlacementKind kind) => kind?.draw == PlacementDraw.Merged ? ModelCache.Of(kind.model) : null;

    public static Material PieceMaterial(PlacementKind kind, ModelCache.Flat model, int piece) =>
        kind.materials?.ElementAtOrDefault(piece) ?? model.materials[piece];

    public static Material FootingMaterial(PlacementKind kind, ModelCache.Flat footing, int piece) =>
        kind.footing.material ?? footing.materials[piece];

    static IEnumerable<(Site site, PlacementKind kind, ModelCache.Flat model)> MergedSites(float start, float end) =>
        from site in PlacementSites.All
        where site.valid && PlacementSites.Owns(site.along, start, end)
        let kind = PlacementSites.Catalog.kinds[site.kind]
        let model = Model(kind)
        where model != null
        select (site, kind, model);

    static ModelCache.Flat FootingOf(in Site site, PlacementKind kind) => site.onGround ? ModelCache.Of(kind.footing.model) : null;

    void Append(in Site site, PlacementKind kind, ModelCache.Flat model)
    {
        AppendModel(site, kind, model, piece => PieceMaterial(kind, model, piece));
        foreach (var glow in kind.glows) AppendGlow(site, glow);
        if (FootingOf(site, kind) is { } footing) AppendModel(site, kind, footing, piece => FootingMaterial(kind, footing, piece));
        AppendLamp(site, kind);
    }

    void AppendModel(in Site site, PlacementKind kind, ModelCache.Flat model, Func<int, Material> materialOf)
    {
        int first = builder.VertexCount;
        for (int i = 0; i < model.vertices.Length; i++)
        {
            builder.AddVertex(site.Point(model.vertices[i]), site.Normal(model.normals[i]), model.uv[i], model.colors?[i] ?? Color32.White);
        }
        for (int piece = 0; piece < model.pieces.Length; piece++)
        {
            int entry = style.PaletteIndex(materialOf(piece));
            if (entry < 0 || model.pieces[piece].Length == 0) continue;

            var indices = builder.Indices(Submesh(wireSubs, entry, kind.distanceClass == PlacementDistance.Mid));
            indices.AddRange(ModelCache.Renumbered(model.pieces[piece], first, site.mirrored));
        }
    }

    /// <summary>Three by three quads: the card itself, and a border that takes the outer quarter of the texture.</summary>
    void AppendGlow(in Site site, in PlacementGlow glow)
    {
        Vector3 right = site.Normal(glow.halfRight * site.scale), up = site.Normal(glow.halfUp * site.scale);
        if (right.Length() < 0.0001f || up.Length() < 0.0001f) return;

        var front = site.Normal(glow.front).Normalized();
        var centre = site.Point(glow.centre) - front * glow.behind;
        for (int row = 0; row < GlowUv.Length; row++)
        {
            for (int column = 0; column < GlowUv.Length; column++)
            {
                var position = centre + Edge(column, right, glow.margin) + Edge(row, up, glow.margin);
                int last = builder.AddVertex(position, front, new(GlowUv[column], GlowUv[row]), Color32.White);
                if (row == 0 || column == 0) continue;

                // Wound by the card's front, or a mirrored site would show it only from behind.
                int below = last - GlowUv.Length;
                builder.AddTriangleFacing(below - 1, last - 1, last, front, GlowSubmesh(wireSubs));
                builder.AddTriangleFacing(below - 1, last, below, front, GlowSubmesh(wireSubs));
            }
        }
    }

    /// <summary>One of the four grid lines of a glow card, from its centre.</summary>
    static Vector3 Edge(int line, Vector3 half, float margin) =>
        (half + half.Normalized() * (line is 0 or 3 ? margin : 0)) * (line < 2 ? -1 : 1);
}

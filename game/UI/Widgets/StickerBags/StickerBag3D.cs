/*
 * Shows a bag as two grid meshes on child nodes, a flat card and a finer film, which share one
 * grid builder and differ in cell count and depth function. Enabling the component builds both.
 * Later the setters for materials and visibility only reassign materials, while the others rebuild
 * everything, because sticker, size and variant are written into the vertices. The component owns
 * both meshes and destroys them before each replacement and at its own end.
 */
namespace Vantor.UI.Widgets;

public enum StickerBag3DMode { HighQualityTwoLayer, MobileLiteOneLayer }

/// <summary>A sticker bag on a shelf: a flat card, and before it, towards -z, a film that bulges and wrinkles.</summary>
public sealed class StickerBag3D : Component
{
    /// <summary>
    /// The bulge is zero along the edges, so a film of a single cell would have no vertex that
    /// rises. Three columns by four rows leave at least 2 * 3 = 6 inner vertices.
    /// </summary>
    const int FewestColumns = 3, FewestRows = 4;
    const float LowestHeight = 0.0001f, NarrowestAspect = 0.05f;

    static readonly ShaderId MainTexId = "_MainTex";

    [Authored(Optional = true)] Sprite? sticker;
    [Authored] StickerBag3DMode mode;
    [Authored] Material cardMaterial, filmMaterial, mobileLiteMaterial;
    [Authored] int plasticVariant;
    [Authored] bool renderSource = true;
    [Authored] Vector2 sizeMeters = new(0.11f, 0.16f);
    [Authored] int filmSubdivisionsX = 9, filmSubdivisionsY = 13;
    [Authored] float centerBulge = 0.0012f, geometryWrinkle = 0.00028f, filmOffset = 0.00014f;    // metres

    public Sprite? Sticker { get => sticker; set => Reshape(ref sticker, value); }
    public StickerBag3DMode Mode { get => mode; set => Reshape(ref mode, value); }
    public Vector2 SizeMeters { get => sizeMeters; set => Reshape(ref sizeMeters, value); }
    public int PlasticVariant { get => plasticVariant; set => Reshape(ref plasticVariant, StickerBagVertices.ClampVariant(value)); }
    public Material CardMaterial { get => cardMaterial; set => Redress(ref cardMaterial, value); }
    public Material FilmMaterial { get => filmMaterial; set => Redress(ref filmMaterial, value); }
    public Material MobileLiteMaterial { get => mobileLiteMaterial; set => Redress(ref mobileLiteMaterial, value); }
    public bool RenderSource { get => renderSource; set => Redress(ref renderSource, value); }

    /// <summary>What the card is drawn with in the present mode.</summary>
    public Material SharedMaterial
    {
        get => HasTwoLayers ? cardMaterial : mobileLiteMaterial;
        set
        {
            // A card material that is already there stays; only an empty one is filled. The
            // property on the next line then applies both.
            cardMaterial ??= value;
            MobileLiteMaterial = value;
        }
    }

    public Mesh CardMesh { get; private set; }
    public Mesh FilmMesh { get; private set; }
    public MeshRenderer CardRenderer { get; private set; }
    public MeshRenderer FilmRenderer { get; private set; }

    bool HasTwoLayers => mode == StickerBag3DMode.HighQualityTwoLayer;

    public void Rebuild()
    {
        (CardRenderer, FilmRenderer) = (EnsureChild("__Card"), EnsureChild("__Film"));
        DestroyMeshes();
        CardRenderer.Mesh = CardMesh = BuildGridMesh(1, 1, static _ => 0f, "StickerBagV2_Card");
        FilmRenderer.Mesh = FilmMesh =
            BuildGridMesh(Math.Max(FewestColumns, filmSubdivisionsX), Math.Max(FewestRows, filmSubdivisionsY), FilmDepth, "StickerBagV2_Film");
        ApplyMaterials();
        // Without the clearing, the previous sticker's texture would stay on the card when the new
        // sticker is null.
        CardRenderer.Block.Clear();
        if (sticker != null) CardRenderer.Block.Set(MainTexId, sticker.Texture);
    }

    protected override void OnEnable()
    {
        // With only the mobile material assigned, two-layer mode would find no card material and
        // hide both layers. The field is set directly because Rebuild follows.
        if (cardMaterial == null && filmMaterial == null && mobileLiteMaterial != null) mode = StickerBag3DMode.MobileLiteOneLayer;
        Rebuild();
    }

    protected override void OnDestroy() => DestroyMeshes();

    MeshRenderer EnsureChild(string name) => (Node.Find(name) ?? new Node(name, Node) { Layer = Node.Layer }).GetOrAdd<MeshRenderer>();

    void DestroyMeshes()
    {
        CardMesh?.Destroy();
        FilmMesh?.Destroy();
    }

    /// <summary>
    /// Does not compare old and new, so even an equal value costs a full rebuild.
    /// </summary>
    void Reshape<T>(ref T field, T value)
    {
        field = value;
        Rebuild();
    }

    void Redress<T>(ref T field, T value)
    {
        field = value;
        ApplyMaterials();
    }

    void ApplyMaterials()
    {
        // A material set before the first Rebuild is only stored; Rebuild creates the renderers
        // and then comes here.
        if (CardRenderer == null || FilmRenderer == null) return;
        (CardRenderer.Material, FilmRenderer.Material) = (SharedMaterial, filmMaterial);
        CardRenderer.Enabled = renderSource && SharedMaterial != null;
        FilmRenderer.Enabled = renderSource && HasTwoLayers && filmMaterial != null;
    }

    // The wrinkles are strongest at the seams, where the film is not stretched.
    float FilmDepth(Vector2 uv)
    {
        // This is 1 at the centre and 0 on the edges. The wrinkle's weight runs the other way: (1
        // - 0) * 0.75 + 0.25 = 1 at a seam, 0.25 at the centre.
        float bulge = MathF.Sin(MathF.PI * uv.X) * MathF.Sin(MathF.PI * uv.Y);
        float wrinkle = MathF.Sin(MathF.PI * (1.4f * uv.Y + 2.7f * uv.X)) * MathF.Sin(MathF.PI * (3.2f * uv.Y - 0.9f * uv.X + 0.21f));
        return -filmOffset - bulge * centerBulge - ((1f - Maths.Clamp01(bulge)) * 0.75f + 0.25f) * wrinkle * geometryWrinkle;
    }

    Mesh BuildGridMesh(int columns, int rows, Func<Vector2, float> depthAt, string name)
    {
        var grid = new MeshBuilder();
        // The two floors prevent a division by a zero height and an aspect of 0 from a zero width.
        // The default size gives 0.11 / 0.16 = 0.6875.
        float bagAspect = MathF.Max(sizeMeters.X / MathF.Max(sizeMeters.Y, LowestHeight), NarrowestAspect);
        for (int row = 0; row <= rows; row++)
        {
            for (int column = 0; column <= columns; column++)
            {
                var uv = new Vector2(column / (float)columns, row / (float)rows);
                int corner = grid.AddVertex(new Vector3((uv - new Vector2(0.5f)) * sizeMeters, depthAt(uv)), uv: uv);
                grid.Uvs(1).Add(StickerBagVertices.OuterUv(sticker));
                grid.Uvs(2).Add(StickerBagVertices.Shape(sticker, bagAspect, plasticVariant));
                if (row == rows || column == columns) continue;
                // A row holds columns + 1 vertices, so corner + columns + 1 lies one row up and is
                // added later in the loop. The one-cell card gets the triangles 0, 2, 1 and 1, 2,
                // 3.
                grid.AddTriangle(corner, corner + columns + 1, corner + 1);
                grid.AddTriangle(corner + 1, corner + columns + 1, corner + columns + 2);
            }
        }
        grid.ComputeNormals();
        return grid.ToMesh(name);
    }
}

/*
 * Makes and keeps the meshes, materials and flipbook catalogues that the flames have in common.
 * EnsureSharedAssets fills in whatever is still null, so it has to run before layers or particles
 * are built from these fields. Upload does the same and then hands the textures to the graphics.
 * When the game loop resets, the handler from the static constructor empties the fields and sets
 * the cursors back, and the next call of EnsureSharedAssets builds everything again.
 */
namespace Vantor.Car.Effects;

// What all flames of all cars share. The first flame makes it.
public sealed partial class ExhaustFlameVfx
{
    /// <summary>An animation as one sheet, its first frame at the top left.</summary>
    /// <param name="OneShot">It plays once over an effect's life instead of looping.</param>
    readonly record struct Flipbook(Texture Texture, int Columns, int Rows, bool OneShot, float FramesPerSecond)
    {
        public int FrameCount => Columns * Rows;
    }

    /// <summary>
    /// The same fireball sheet serves the combustion layers and the fire particles, so its 8 by 8
    /// grid is given twice, in EnsureSharedAssets and in MakeFireParticleMaterial; the two must
    /// agree.
    /// </summary>
    const string Folder = "ExhaustVFX/", Books = Folder + "Flipbooks/", Fireball = "FireBall04_8x8";
    /// <summary>
    /// 18 sides of 20 degrees each, and one vertex more to close the ring.
    /// </summary>
    const int RingVertices = 19, FireParticleQueue = 3050;

    /// <summary>From the tailpipe to the tip: how far along the flame, and how wide it is there.</summary>
    static readonly Vector2[] Stations =
    [
        new(0f, 0.48f), new(0.035f, 0.73f), new(0.11f, 0.94f), new(0.25f, 1f), new(0.43f, 0.91f), new(0.6f, 0.73f), new(0.74f, 0.53f),
        new(0.86f, 0.31f), new(0.94f, 0.12f),
    ];

    static readonly ShaderId IntensityId = "_Intensity", CoverageId = "_Coverage", WhiteHotId = "_WhiteHot", TintBlendId = "_TintBlend";
    static readonly ShaderId MainTextureId = "_MainTex", BaseMapId = "_BaseMap";

    static Mesh? sharedPlateMesh, sharedFlameVolumeMesh;
    static Material? sharedFlameMaterial, sharedSmokeMaterial, sharedSparkMaterial, sharedFireParticleMaterial;
    /// <summary>
    /// Null means not loaded yet, while an empty array means that the sheet was not found.
    /// </summary>
    static Flipbook[] combustionCatalog, flashCatalog, smokeCatalog;
    /// <summary>
    /// Shared by the flames of all cars: each pick moves them on, so the next burst starts at the
    /// next entry, whichever flame it belongs to.
    /// </summary>
    static int combustionCursor, flashCursor, smokeCursor;

    /// <summary>
    /// Runs once, before the type is first used, so the handler is added a single time. A new
    /// shared asset needs its line here too, or its ??= would hold on to the old one after a reset.
    /// </summary>
    static ExhaustFlameVfx() => GameLoop.Resetting += () =>
    {
        (sharedPlateMesh, sharedFlameVolumeMesh) = (null, null);
        sharedFlameMaterial = null;
        sharedSmokeMaterial = null;
        sharedSparkMaterial = null;
        sharedFireParticleMaterial = null;
        (combustionCatalog, flashCatalog, smokeCatalog) = (null!, null!, null!);
        (combustionCursor, flashCursor, smokeCursor) = (0, 0, 0);
    };

    /// <summary>
    /// Can be called before there is any flame, as it makes the shared assets itself. An empty
    /// catalogue simply adds nothing to the list.
    /// </summary>
    public static void Upload()
    {
        EnsureSharedAssets();
        foreach (Flipbook book in (Flipbook[])[.. combustionCatalog, .. flashCatalog, .. smokeCatalog]) Graphics.Upload(book.Texture);
        Graphics.Upload(SparkTexture.Shared);
    }

    static void EnsureSharedAssets()
    {
        sharedPlateMesh ??= BuildPlate();
        sharedFlameVolumeMesh ??= BuildFlameVolume();
        // One test stands for all three, since they are filled together here and dropped together
        // on a reset.
        if (combustionCatalog == null)
        {
            combustionCatalog = Catalog(Fireball, 8, 8, oneShot: false, 30f);
            flashCatalog = Catalog("Explosion00_5x5", 5, 5, oneShot: true, 60f);
            smokeCatalog = Catalog("WispySmoke01_8x8", 8, 8, oneShot: false, 24f);
        }
        // The flame material is a copy of the authored one, so the new name goes to the copy and
        // not to the loaded asset. Without an authored one it is made from the shader by name.
        sharedFlameMaterial ??= Named(Assets.Load<Material>(Folder + "ExhaustVolumetricFlame")?.Copy()
            ?? new Material(Shader.Find("Vantor/Exhaust Volumetric Flame")), "Exhaust Volumetric Flame (Runtime)");
        sharedSmokeMaterial ??= FromShader("ExhaustFlipbookSmoke", "Exhaust CC0 Flipbook Smoke (Runtime)");
        sharedSparkMaterial ??= MakeSparkMaterial("Exhaust Spark (Runtime)");
        sharedFireParticleMaterial ??= MakeFireParticleMaterial();
    }

    /// <summary>The sparks of fire and of metal are drawn alike.</summary>
    internal static Material MakeSparkMaterial(string name)
    {
        Material material = FromShader("ExhaustSpark", name);
        // The texture goes into whichever slot the shader has, _BaseMap before _MainTex.
        material.Properties.Set(material.Has(BaseMapId) ? BaseMapId : MainTextureId, SparkTexture.Shared);
        return material;
    }

    static Material FromShader(string shader, string name) => Named(new Material(Assets.Load<Shader>(Folder + shader)), name);

    static Material Named(Material material, string name)
    {
        material.Name = name;
        return material;
    }

    /// <summary>
    /// A missing sheet gives an empty catalogue and not null, so the pickers test the length. A
    /// found one gives a single entry, on which every cursor and step lands.
    /// </summary>
    static Flipbook[] Catalog(string name, int columns, int rows, bool oneShot, float framesPerSecond) =>
        Assets.Load<Texture>(Books + name) is { } sheet ? [new(sheet, columns, rows, oneShot, framesPerSecond)] : [];

    /// <summary>
    /// The look comes from the shared settings and is only a starting point: BuildFireball sets the
    /// same five values again on each cloud's own block.
    /// </summary>
    static Material MakeFireParticleMaterial()
    {
        Material material = FromShader("ExhaustFireParticle", "Exhaust Animated Fire Particles (Runtime)");
        BackfireFlameSettings settings = BackfireFlameSettings.Shared;
        material.Queue = FireParticleQueue;
        material.Properties.Set(MainTextureId, Assets.Load<Texture>(Books + Fireball));
        material.Properties.Set(TintId, settings.fireballTint);
        material.Properties.Set(IntensityId, settings.fireballIntensity);
        material.Properties.Set(CoverageId, settings.fireballCoverage);
        material.Properties.Set(WhiteHotId, settings.fireballWhiteHot);
        material.Properties.Set(TintBlendId, settings.fireballTintBlend);
        material.Properties.Set(ColumnsId, 8f);
        material.Properties.Set(RowsId, 8f);
        return material;
    }

    /// <summary>A level sheet from the tailpipe backwards.</summary>
    static Mesh BuildPlate()
    {
        var plate = new MeshBuilder();
        // The corners span x from -1 to 1 and z from 0 to 1, so a node's scale reads directly as
        // half width and length. The corner (-1, 1) gets the uv (0, 1).
        foreach (var (x, z) in ((float, float)[])[(-1f, 0f), (1f, 0f), (-1f, 1f), (1f, 1f)])
            plate.AddVertex(new(x, 0f, z), Vector3.Up, new((x + 1f) / 2f, z));
        plate.AddTriangle(0, 2, 1);
        plate.AddTriangle(1, 2, 3);
        Mesh mesh = plate.ToMesh("Crossed CC0 Exhaust Flipbook Plate");
        // Larger than the sheet itself, which is 2 wide, 1 long and has no height.
        mesh.Bounds = new(new(0f, 0f, 0.5f), new(2.6f, 0.15f, 1.25f));
        return mesh;
    }

    /// <summary>A closed drop: u runs round it and v along it. The first vertex of each ring comes again at its end.</summary>
    static Mesh BuildFlameVolume()
    {
        const int Sides = RingVertices - 1;
        var drop = new MeshBuilder();
        foreach (Vector2 station in Stations)
        {
            // The last vertex lies where the first does but has u = 1 instead of 0. Were the first
            // one used again, the last side would run the whole texture backwards.
            for (int j = 0; j < RingVertices; j++)
            {
                float round = j / (float)Sides;
                drop.AddVertex(new(Vector2.FromAngle(round * 360f) * station.Y, station.X), uv: new(round, station.X));
            }
        }
        // These two come after the 9 * 19 = 171 ring vertices, so adding them earlier would shift
        // the ring indices that the loops below rely on.
        int root = drop.AddVertex(Vector3.Zero, uv: new(0.5f, 0.04f)), tip = drop.AddVertex(Vector3.Forward, uv: new(0.5f, 0.92f));

        // The last ring starts at 8 * 19 = 152. The loop stops before it, because each pass joins
        // a ring to the one after it.
        int lastRing = (Stations.Length - 1) * RingVertices;
        for (int ring = 0; ring < lastRing; ring += RingVertices)
        {
            for (int b = ring; b < ring + Sides; b++)
            {
                // Two triangles for each side: for b = 0 they are 0, 1, 19 and 1, 20, 19. Thanks
                // to the repeated vertex b + 1 never leaves its ring.
                drop.AddTriangle(b, b + 1, b + RingVertices);
                drop.AddTriangle(b + 1, b + RingVertices + 1, b + RingVertices);
            }
        }
        // Two fans close the ends. They run in opposite directions, so that both wind the same way
        // as the sides they touch; turning one round would make it face inwards.
        for (int b = 1; b <= Sides; b++)
        {
            drop.AddTriangle(root, b, b - 1);
            drop.AddTriangle(tip, lastRing + b - 1, lastRing + b);
        }
        // Has to follow the last triangle, as the normals come from the faces.
        drop.ComputeNormals();
        Mesh mesh = drop.ToMesh("Closed Procedural Exhaust Flame Volume");
        mesh.Bounds = new(new(0f, 0f, 0.5f), new(2.5f, 2.5f, 1.2f));
        return mesh;
    }
}

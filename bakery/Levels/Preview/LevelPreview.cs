/*
 * Describes a LevelBuild as a LevelGame asset, and keeps a second set of renderers by sector for
 * debug materials. Describe lays out the asset with unfilled group meshes and no materials.
 * MergeGroup then works on the meshes of one group, while ApplyMaterials sorts the material fields
 * into the level and goes on to the sector views. Bind creates those views, so it has to run
 * before Cull, ApplyMaterials, Renderers or Targets is used.
 */
using Vantor.Track;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Bakery.Levels;

public enum RibbonDebugView { Off, BakeState, Strips, TextureFlow }

public enum ViewDebug { Off, Solid, UvGrid }

/// <summary>
/// How an editing tool wants a build shown. It describes the build as the game asset that the renderer knows how to draw.
/// </summary>
public sealed class LevelPreview(LevelBuild build) : ILevelPreview
{
    /// <summary>
    /// A road counts as styled with exactly this many materials: the first becomes the asphalt, the
    /// other three the overlays. With another count the level falls back to surfaceMaterial.
    /// </summary>
    const int StyledRoadMaterials = 4;

    /// <summary>
    /// Describe raises values below 1 to 1. MergeGroup reads the level's copy, so a change here
    /// does not shift the groups of a level already described.
    /// </summary>
    public int sectorsPerGroup = 4;
    public float detailDistance = 150f, railDistance = 300f;

    /// <summary>For a road or a ribbon that has no material of its own.</summary>
    public Material surfaceMaterial;

    // Each in the order of its mesh's sub-meshes.
    public Material[] roadMaterials = [], edgeMaterials = [], structureMaterials = [], wireMaterials = [];
    public Material[] placementMaterials = [], placementUnlit = [];

    /// <summary>Ground, river, ground paint, then the kinds of water.</summary>
    public Material[] terrainMaterials = [];

    public Material terrainDebugMaterial;
    public bool terrainDebug;

    public Material ribbonMaterial;
    public Material[] ribbonMaterials = [];
    public RibbonDebugView ribbonDebug;

    /// <summary>Two states of a baked ribbon, then: not baked, strips, texture flow.</summary>
    public Material[] ribbonDebugMaterials = new Material[5];

    /// <summary>The debug material of each sector's left and right ribbon.</summary>
    public byte[] ribbonStates = [];

    public Material viewMaterial, viewUvGridMaterial;
    public ViewDebug viewDebug;

    SectorDebugViews sectorViews;

    public Material ViewMaterial => viewMaterial;
    public bool PerSector => ribbonDebug != RibbonDebugView.Off;
    public IEnumerable<MeshRenderer> Renderers => sectorViews.Renderers;
    public MeshRenderer[] Targets => sectorViews.Targets;

    internal bool IsStyled => roadMaterials.Length == StyledRoadMaterials;
    internal Material[] TexturedRibbons => ribbonMaterials.Length > 0 || ribbonMaterial == null ? ribbonMaterials : [ribbonMaterial];

    public void Bind(Node parent) => sectorViews = new SectorDebugViews(parent, build);

    public void Cull(LevelVisibility visibility, int cell) => sectorViews.Cull(visibility, cell);

    /// <summary>
    /// The meshes of a group lie side by side from group * Parts on. Parts has to match the number
    /// of Part values, because Describe lays out one mesh per value.
    /// </summary>
    public void MergeGroup(LevelGame level, int group) =>
        RenderGroups.MergeGroup(build, group, level.sectorsPerGroup, IsStyled, TexturedRibbons, level.groupMeshes, group * LevelGame.Parts);

    public void ApplyMaterials(LevelGame level, Material[] wall)
    {
        // Must come first: the sector views take ground, water and faces from the level that this
        // fills.
        DescribeMaterials(build.source, level);
        sectorViews.ApplyMaterials(this, level, wall);
    }

    public LevelGame Describe()
    {
        // Rounds up, so the last group may be short: 10 sectors at 4 to a group give (10 + 3) / 4
        // = 3 groups, the last with 2 sectors. No sectors give no groups.
        int perGroup = Math.Max(1, sectorsPerGroup), groups = (build.sectors.Count + perGroup - 1) / perGroup;
        var level = new LevelGame
        {
            sectorCount = build.sectors.Count,
            sectorsPerGroup = perGroup,
            groupMeshes = [.. Enumerable.Range(0, groups).SelectMany(_ => Enum.GetValues<Part>(),
                (group, part) => new Mesh { Name = LevelRenderer.GroupPartName(group, part) })],
            visibility = build.VisibilityFresh ? build.visibility : new LevelVisibility(),
            sunCover = build.sunCover,
            detailDistance = detailDistance,
            railDistance = railDistance,
            sky = build.source?.sky,
            look = build.source?.look,
            views = DescribeViews(),
            lightPoints = build.game?.lightPoints ?? [],
        };
        DescribeBuildings(level);
        return level;
    }

    public void DescribeBuildings(LevelGame level) =>
        (level.buildings, level.buildingSectors, level.trains) =
        ([.. build.source?.buildings ?? [], .. build.placementInstances], build.buildingSectors, [.. build.trains]);

    /// <summary>
    /// Pairs by position and stops at the shorter list, so a built view without an authored one is
    /// left out.
    /// </summary>
    public LevelGameView[] DescribeViews() =>
        [.. build.views.Zip(build.source?.views ?? [], (built, authored) => DescribeView(built, authored, build.source))];

    void DescribeMaterials(LevelData source, LevelGame level)
    {
        (level.asphalt, level.overlays) = IsStyled ? (roadMaterials[0], roadMaterials[1..]) : (surfaceMaterial, []);
        // The plain surface goes last, so its index is the number of textured ribbons: after 2
        // textured ones it sits at 2.
        level.ribbons = [.. TexturedRibbons, surfaceMaterial];
        RenderGroups.SplitEdgeMaterials(edgeMaterials, out level.structures, out level.retaining, out level.trim, out level.fences);
        RenderGroups.SplitStructureMaterials(structureMaterials, source?.placementStyle, out level.bores, out level.props, out level.glow);
        (level.placements, level.placementsUnlit, level.wires) = (placementMaterials, placementUnlit, wireMaterials);

        level.ground = terrainDebug ? terrainDebugMaterial : terrainMaterials.ElementAtOrDefault(0);
        level.groundPaint = terrainDebug ? terrainDebugMaterial : terrainMaterials.ElementAtOrDefault(2);
        (level.water, level.waterKinds) = (terrainMaterials.ElementAtOrDefault(1), [.. terrainMaterials.Skip(3)]);
        List<Material> faces = [];
        source?.faceStyle?.Materials(faces);
        level.faces = [.. faces];
    }

    LevelGameView DescribeView(ViewBuild built, LevelView authored, LevelData source)
    {
        var view = new LevelGameView
        {
            floor = built.mesh,
            floorMaterial = WaterStyle.FloorMaterial(source, authored.floorWater) ?? viewMaterial,
            firstSector = built.firstSector,
            lastSector = built.lastSector,
        };
        var layers = authored.layers?.ToArray() ?? [];
        // Layers and their materials are matched by index, so 3 authored layers against 2 built
        // ones show just the floor.
        if (viewDebug == ViewDebug.Solid || layers.Length == 0 || layers.Length != built.layers.Count) return view;

        // Without a grid material this stays null, and the layers keep their own materials and
        // depth materials even in the grid view.
        var grid = viewDebug == ViewDebug.UvGrid ? viewUvGridMaterial : null;
        view.layers = [.. built.layers];
        view.layerMaterials = Array.ConvertAll(layers, layer => grid ?? layer.material);
        view.depthMaterials = grid == null ? Array.ConvertAll(layers, layer => layer.depthMaterial) : null;
        return view;
    }
}

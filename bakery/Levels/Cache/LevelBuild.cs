using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>All that was built for a level: each sector's meshes with the hashes of their inputs, and the bakes of the whole.</summary>
public sealed class LevelBuild : Asset
{
    public LevelData source;
    public List<SectorBuild> sectors = [];
    public List<ViewBuild> views = [];
    public LevelVisibility visibility = new();
    public LevelSunCover sunCover = new();
    public ulong[] sunCoverKeys = [];
    public string levelHash = "";
    public List<LevelBuilding> placementInstances = [];
    public List<LevelGameTrain> trains = [];
    public BuildingSectors buildingSectors = new();
    public LevelGame game;

    /// <summary>The visibility table was baked for the road as it is now.</summary>
    public bool VisibilityFresh =>
        visibility is { IsBaked: true } && visibility.levelHash == levelHash
        && visibility.targetCount == sectors.Count * LevelVisibility.TargetsPerSector;
}

/// <summary>The meshes of one backdrop view.</summary>
public sealed class ViewBuild
{
    public Mesh mesh;
    public List<Mesh> layers = [];
    public int firstSector, lastSector;
    public uint hash;

    public LevelGameView ForGame(LevelView view, LevelData data) => new()
    {
        floor = view.floorWater > 0 ? mesh : null,
        floorMaterial = WaterStyle.FloorMaterial(data, view.floorWater),
        layers = [.. layers],
        layerMaterials = [.. (view.layers ?? []).Select(layer => layer.material)],
        depthMaterials = [.. (view.layers ?? []).Select(layer => layer.depthMaterial)],
        firstSector = firstSector,
        lastSector = lastSector,
    };
}

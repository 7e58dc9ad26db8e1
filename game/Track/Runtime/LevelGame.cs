using Vantor.Environment;

namespace Vantor.Track;

/// <summary>Everything that the race needs to draw a level, as the level bake wrote it.</summary>
public sealed partial class LevelGame : Asset
{
    /// <summary>The meshes of one render group, in the order in which they are stored.</summary>
    public enum Part
    {
        Asphalt, Overlays, Ribbons, Walls, Structures, Retaining, Trim, Fences, Bores,
        Props, Glow, Ground, Water, PlacementsNear, Placements, Wires, Pads, Faces,
    }

    public const int Parts = 18;

    public string sourceHash = "";
    public int sectorCount, partsWritten;
    public int sectorsPerGroup = 4;

    /// <summary>Part k of group g stands at g x <see cref="Parts"/> + k.</summary>
    public Mesh[] groupMeshes = [];

    /// <summary>Beside each group mesh the one of fewer triangles that stands in for it from afar, or none.</summary>
    public Mesh[] farMeshes = [];

    public LevelVisibility visibility;
    public LevelSunCover sunCover;

    /// <summary>Which of the lamps can be seen from each cell of the road.</summary>
    public LevelVisibility? lampSight;

    /// <summary>Beyond these many metres small things, and then rails, are no longer drawn.</summary>
    public float detailDistance = 150f, railDistance = 300f;

    /// <summary>Beyond these many metres a part is drawn with its far mesh.</summary>
    public float farDistance = 60f;

    public Material asphalt, wall, ground, water, groundPaint, pads;
    public Material[] overlays = [], ribbons = [], structures = [], retaining = [], trim = [], fences = [];
    public Material[] bores = [], props = [], glow = [], waterKinds = [], faces = [], wires = [];

    /// <summary>The materials of roadside things while the lamps are lit, and while they are not.</summary>
    public Material[] placements = [], placementsUnlit = [];

    public LevelSky sky;

    /// <summary>The atmosphere when the sky has no look to give one.</summary>
    public EnvironmentAtmosphereSettings look;

    public LevelGameView[] views = [];
    public Material viewFloor;
    public LevelLightPoint[] lightPoints = [];
    public LevelBuilding[] buildings = [];
    public BuildingSectors buildingSectors = new();
    public LevelGameTrain[] trains = [];
    public LevelLeafWind leafWind;

    public int GroupCount => groupMeshes.Length / Parts;

    /// <summary>The asset is whole and of this build's layout. A level that is not ready is not drawn.</summary>
    public bool Ready =>
        GroupCount > 0 && partsWritten == Parts && visibility?.targetCount == sectorCount * LevelVisibility.TargetsPerSector;
}

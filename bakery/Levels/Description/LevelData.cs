using Vantor.Audio;
using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>One level as its author describes it: the road's nodes, everything laid along the road, and the styles that dress it.</summary>
public sealed class LevelData : Asset
{
    public string displayName = "Level";
    public bool closedLoop = true;
    public int nextNodeId;
    public LevelSettings settings = new();
    public DriveSettings drive = new();

    public AmbienceProfile ambience;
    public RoadStyle roadStyle;
    public RibbonStyle ribbonStyle;
    public EdgeStyle edgeStyle;
    public StructureStyle structureStyle;
    public TerrainStyle terrainStyle;
    public StripStyle stripStyle;
    public WaterStyle waterStyle;
    public FrontageStyle frontageStyle;
    public DrainageCatalog drainage;
    public FaceStyle faceStyle;
    public RailStyle railStyle;
    public EnvironmentAtmosphereSettings look;
    public LevelSky sky;
    public LevelFoliage foliage;

    /// <summary>In driving order.</summary>
    public List<RoadNode> nodes = [];
    public List<RoadFence> fences = [];
    public List<RoadMark> roadMarks = [];
    public List<RoadStructure> structures = [];
    public List<RoadJunction> junctions = [];
    public List<GroundStrip> strips = [];
    public List<RoadChannel> channels = [];
    public List<WaterBody> waters = [];
    public List<LevelFogZone> fogZones = [];
    public List<LevelCityHide> cityHide = [];
    public List<TerrainSculpt> sculpts = [];
    public List<LevelView> views = [];
    public ViewLook viewLook = new();
    public List<LevelBuilding> buildings = [];
    public List<LevelPlacement> placements = [];
    public List<LevelLine> lines = [];
    public List<RailLine> rails = [];
    public PlacementStyle placementStyle;
    public int nextPlacementId = 1;

    /// <summary>Segment s runs from node s to node s + 1; the last one of a loop runs back to node 0.</summary>
    public int SegmentCount => nodes.Count < 2 ? 0 : closedLoop ? nodes.Count : nodes.Count - 1;

    public int NewNodeId() => nextNodeId++;

    public int IndexOfNode(int id) => nodes.FindIndex(node => node.id == id);
}

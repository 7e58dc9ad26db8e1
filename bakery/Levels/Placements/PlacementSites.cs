using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>Where every roadside object of the level stands and every wire hangs; the site planner fills it for the meshers.</summary>
public static class PlacementSites
{
    /// <summary>Metres that a wire must stay above the asphalt.</summary>
    public const float LaneClearance = 4.6f;

    /// <summary>One object beside the road. Only valid sites are built; the others keep the reason for their refusal.</summary>
    public struct Site
    {
        public float along;
        public Vector3 position;
        public Quaternion rotation;
        public int kind;            // in the catalog
        public int side;            // 0 when it does not stand beside the road
        public bool mirrored;
        public bool onGround;       // past the road's paving, where it needs a footing
        public float scale;
        public bool valid;
        public string reason;
        public int record, id;      // of the hand-placed record it came from; -1 and 0 for a rule's

        public readonly Vector3 Point(Vector3 local) => position + Normal(local * scale);

        public readonly Vector3 Normal(Vector3 local) => rotation * (mirrored ? local.WithX(-local.X) : local);
    }

    /// <summary>One wire between two sites.</summary>
    public struct Span
    {
        public float along;
        public Vector3 a, b;
        public int tier;
        public int from, to;        // in the list of sites
        public float clearance;     // above the asphalt; infinite when it crosses none
    }

    sealed class State
    {
        public readonly List<Site> all = [];
        public readonly List<Span> spans = [];
        public PlacementCatalog catalog;
        public uint[] kindHash = [];
        public PlacementStyle style;
        public float lap;
        public LevelGeometry road;
        public RoadSurfaceContext roadContext;
    }

    public static List<Site> All => Level.all;
    public static List<Span> Spans => Level.spans;
    public static ref PlacementCatalog Catalog => ref Level.catalog;
    public static ref PlacementStyle Style => ref Level.style;
    public static ref float Lap => ref Level.lap;
    public static ref LevelGeometry Road => ref Level.road;
    public static ref RoadSurfaceContext RoadContext => ref Level.roadContext;

    /// <summary>For each kind of the catalog, a hash of its fields and its models.</summary>
    public static ref uint[] KindHash => ref Level.kindHash;

    /// <summary>The lamps of the level, each with its light's position in the world.</summary>
    public static IEnumerable<PlacementLight> Lights => All
        .Where(site => site.valid)
        .Select(site => Catalog.kinds[site.kind].light with { position = site.Point(Catalog.kinds[site.kind].light.position) })
        .Where(light => light.on);

    /// <summary>What stands as an object of its own instead of being merged into a mesh.</summary>
    public static IEnumerable<LevelBuilding> Standing =>
        from site in All
        where site.valid
        let kind = Catalog.kinds[site.kind]
        where kind.draw == PlacementDraw.Prefab && kind.prefab != null
        select new LevelBuilding { name = "", prefab = kind.prefab, position = site.position, rotation = site.rotation };

    static State Level => LevelScope.State<State>();

    /// <summary>What stands exactly on a border belongs to the later sector.</summary>
    public static bool Owns(float along, float start, float end) => Laps.Inside(along, start, end, Lap);

    public static void Clear()
    {
        All.Clear();
        Spans.Clear();
        Catalog = null;
        Style = null;
        Road = null;
        RoadContext = null;
        Lap = 0;
    }
}

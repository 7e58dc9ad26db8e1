namespace Vantor.Bakery.Levels;

// A place along the road is the id of a node and an offset in metres from it.

public enum StructureKind { Tunnel, Bridge, Gallery }

public enum JunctionKind { SideRoad, Mouth }

/// <summary>A run of fence beside the road.</summary>
public struct RoadFence
{
    public string name, kit;
    public int side, startNode, endNode;
    public float startOffset, endOffset;
    public float offset;            // lateral
    public bool beyondStructure;
    public int junction;
}

/// <summary>Something painted on the road, one of the road style's mark kinds.</summary>
public struct RoadMark
{
    public string name;
    public int kind, node;
    public float offset;
    public int endNode;
    public float endOffset;
    public int side, crossingSign;
}

/// <summary>A tunnel, a bridge with the river under it, or a gallery.</summary>
public struct RoadStructure
{
    public string name;
    public StructureKind kind;
    public int startNode, endNode;
    public float startOffset, endOffset;
    public int side;
    public float girderDepth;
    public int piers;
    public float depth;
    public int nameplate, lamps;
    public float riverBed, riverBank, riverDepth, riverWater, riverAngle, riverOffset;
}

/// <summary>A side road, or a plain mouth where the verge opens to a lot.</summary>
public struct RoadJunction
{
    public string name;
    public JunctionKind kind;
    public int side, node;
    public float offset;
    public int endNode;
    public float endOffset;
    public float width;
    public int lanes;
    public float grade, angle;
    public JunctionLeg[] legs;
    public float flareAhead, flareBehind, openingMargin;
    public bool barricade;
    public float barricadeGap;
    public bool edgeLines;
    public int stopMarking, stopSign, centreLine, frontJoin;
    public float padDepth;
    public RoadPad pad;
}

/// <summary>One leg of a side road: it turns evenly, positive towards the main road's direction.</summary>
public struct JunctionLeg
{
    public float length, turn;
}

/// <summary>The flat ground behind a mouth.</summary>
public struct RoadPad
{
    public float startShift, endShift, heightOffset;
    public bool level;
    public int frontage;
    public float yardBare, yardDepth;
}

/// <summary>Something set beside the road by hand: a sign, a pole, a lamp.</summary>
public struct LevelPlacement
{
    public int id;
    public string kind;
    public bool fixedInWorld;
    public Vector3 position;
    public int node;
    public float offset;
    public int side;
    public float setBack, turn, lift;
    public bool pinned;
    public int rule, junction;
}

/// <summary>Wires strung from placement to placement.</summary>
public struct LevelLine
{
    public int id, tierSet;
    public int[] placements;
}

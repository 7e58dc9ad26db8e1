namespace Vantor.Bakery.Levels;

public enum PlacementCategory { Sign, Chevron, Mirror, Pole, Shrine, Prop, Lamp }

/// <summary>Whether a kind is copied into its sector's mesh or stands as an object of its own.</summary>
public enum PlacementDraw { Merged, Prefab }

/// <summary>What the foot of a placement stands on.</summary>
public enum PlacementMount { Ground, Strip, RailTop, WallFace }

/// <summary>Where the front of a placement looks.</summary>
public enum PlacementAim { FaceRoad, FaceTraffic, Bisector, AlongRoad, Free }

/// <summary>How far away a placement is still drawn.</summary>
public enum PlacementDistance { Near, Mid }

/// <summary>One kind of roadside object: its model, how it is set up beside the road, and the light it gives. Lengths are metres.</summary>
public sealed class PlacementKind
{
    public const int AllEdges = -1;

    public string id;
    public PlacementCategory category;
    public Template model;
    public Material[] materials = [];    // per piece of the model; an empty entry keeps the model's own
    public Material[] lit = [];          // per piece, what is drawn while the street lamps are off
    public Template prefab;
    public PlacementDraw draw;

    public PlacementMount mount;
    public int allowedEdges = AllEdges;  // bit n allows edge kind n
    public float setBack = 0.6f;
    public float sink = 0.05f;
    public float clearEnds = 3f;         // kept from where the road edge changes kind
    public float clearStructures = 8f;   // kept from tunnels and galleries; 0 also stands inside them
    public float footprint = 0.4f;       // radius in plan

    public PlacementAim aim;
    public Vector3 forward = Vector3.UnitZ;
    public Vector3 up = Vector3.UnitY;
    public float aimAhead = 1f;          // weight of the lane past a mirror against the lane before it
    public bool courseOnly;              // serves the course's direction on either side of the road
    public bool mirrorOnLeft;
    public float scale = 1f;

    public PlacementAttach[] attach = [];
    public PlacementGlow[] glows = [];
    public PlacementLight light;
    public PlacementLamp lamp;
    public PlacementFooting footing;
    public PlacementDistance distanceClass;

    public bool IsLamp => category == PlacementCategory.Lamp || lamp.Flare || lamp.Pool;
    public float Scale => scale > 0 ? scale : 1f;

    /// <summary>The rotation that brings the model's authored front and up onto +z and +y.</summary>
    public Quaternion Basis => Quaternion.Inverse(Turn.Look(Usable(forward, Vector3.UnitZ), Usable(up, Vector3.UnitY)));

    public bool Allows(int edgeKind) => edgeKind is < 0 or > 31 || (allowedEdges >> edgeKind & 1) != 0;

    /// <summary>Finds where the wire of a slot hangs, in model space.</summary>
    public bool Attach(string slot, out Vector3 point)
    {
        int index = Array.FindIndex(attach ?? [], entry => entry.slot == slot);
        point = index < 0 ? default : attach[index].point;
        return index >= 0;
    }

    static Vector3 Usable(Vector3 direction, Vector3 fallback) => direction.LengthSquared() > 1e-6f ? direction : fallback;
}

/// <summary>A named point of a pole from which a wire hangs.</summary>
public struct PlacementAttach
{
    public string slot;
    public Vector3 point;
}

/// <summary>A card that shines back at headlights, in model space.</summary>
public struct PlacementGlow
{
    public Vector3 centre, halfRight, halfUp, front;
    public float margin;     // width of the soft border
    public float behind;     // pushed back against the front
}

/// <summary>The light point of a lamp.</summary>
public struct PlacementLight
{
    public bool on;
    public Vector3 position;
    public Color color;
    public float range, strength;
    public bool litOnly;     // shines only while the street lamps are on
}

/// <summary>The flare around a lamp and the pool of light it throws on the road.</summary>
public struct PlacementLamp
{
    public float flareSize;
    public Vector2 poolSize;     // across and along the road
    public float poolAim;        // the pool's centre, as a share of the half road width on the lamp's side
    public Material pool, flare;

    public readonly bool Flare => flareSize > 0;
    public readonly bool Pool => poolSize.X > 0.1f && poolSize.Y > 0.1f;
}

/// <summary>A block under a placement that stands on open ground; its origin is the middle of its top face.</summary>
public struct PlacementFooting
{
    public Template model;
    public Material material;
}

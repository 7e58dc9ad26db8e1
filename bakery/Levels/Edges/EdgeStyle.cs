namespace Vantor.Bakery.Levels;

/// <summary>The cross-section of a guard rail.</summary>
public enum RailShape { WBeam, TwinTube }

/// <summary>How a folded beam ends where nothing takes over from it.</summary>
public enum RailEndStyle { Curl, TurnDown }

/// <summary>The materials and sizes of a level's road edges: rails, walls, supports, gutters and fences. Lengths are metres.</summary>
public sealed class EdgeStyle : Asset
{
    public Material rail, railFoot, delineatorFace, wall;
    public Material[] wallStyles = new Material[3];    // wall styles 1 to 3; an empty entry falls back to the plain wall
    public Material support, ivy, damage, drainage, fence, fenceNet, fenceNetGalv;
    public FenceKit[] fenceKits = [];
    public FenceLook[] fenceLooks = [];
    public Template barricadeModel;
    public Material barricade;

    public float transition = 3f;                // a feature grows to its full size over this length
    public float cornerRailLeadIn = 6f;
    public float cornerRailLeadOut = 6f;
    public float cornerRailTunnelClear;
    public float cornerRailGalleryClear = 2f;

    public RailShape shape = RailShape.WBeam;
    public float railHeight = 0.6f;              // of the beam's centre
    public float beamThickness = 0.3f;
    public float beamDepth = 0.22f;

    /// <summary>The beam from bottom to top: share of its height, and depth (negative lies away from the road).</summary>
    public Vector2[] beamProfile = [new(0, 0), new(0.25f, 0), new(0.4f, -0.1f), new(0.6f, -0.1f), new(0.75f, 0), new(1, 0)];
    public float tubeRadius = 0.035f;
    public float tubeOverhang = 0.15f;

    public float postSpacing = 2.5f;
    public float postWidth = 0.1f;
    public float postDepth = 0.15f;
    public float postSetback = 0.05f;
    public Vector3 footSize = new(0.4f, 0.1f, 0.4f);    // across, thickness, along

    public RailEndStyle railEnd = RailEndStyle.Curl;
    public float endFlare = 0.35f;
    public float curlRadius = 0.125f;
    public float curlReturn = 0.05f;
    public float curlReach = 0.5f;               // from a curled end to its post
    public float curlFlatten = 0.3f;
    public float curlSheet = 0.02f;

    public float delineatorSpacing = 10f;
    public float delineatorOffset = 0.1f;
    public float railPad = 0.6f;                 // paving beyond the road edge above a support
    public float openPad = 0.5f;

    public float wallHeight = 6f;
    public float wallBatter = 0.5f;              // outward lean per metre of height
    public float wallCap = 0.35f;
    public float wallFootSetback = 0.8f;
    public float uvTiling = 0.3f;
    public float supportHeight = 7.5f;
    public float supportBatter = 0.25f;

    public float crownSpacing = 5f;
    public float vineChance;
    public int shapeVariants = 1;
    public float gapChance;
    public float reachJitter;
    public float ivyEndMargin = 4f;
    public float skinTop;                        // share of the wall face that leaves always cover
    public float skinCascade;                    // share that a cascade reaches; no skin at all when 0
    public float skinThreshold = 0.5f;
    public float skinStep = 1f;
    public float contactWidth = 0.035f;          // share of the face
    public float damageSpacing = 5f;
    public float damageChance = 0.08f;

    public float gutterSetback = 0.31f;
    public float gutterWidth = 0.4f;
    public float curbWidth = 0.1f;
    public float gutterDepth = 0.035f;
    public float curbHeight = 0.055f;
    public float jointPitch = 0.6f;

    public float BeamTop => railHeight + beamThickness * 0.5f;
    public float BeamBottom => railHeight - beamThickness * 0.5f;
    public float PostHeight => shape == RailShape.TwinTube ? BeamTop - 0.01f : railHeight + 0.05f;

    /// <summary>From the road edge to the back of the kerb.</summary>
    public float GutterRun => gutterSetback + gutterWidth + curbWidth + 0.01f;

    /// <summary>The height of a retaining wall where the road asks for <paramref name="authored"/> (0: no wish).</summary>
    public float WallHeightOr(float authored) => authored > 0.01f ? authored : wallHeight;

    /// <summary>The height of a support where the road asks for <paramref name="authored"/> (0: no wish).</summary>
    public float SupportHeightOr(float authored) => authored > 0.01f ? authored : supportHeight;

    /// <summary>One material for each submesh of an edge mesh, in submesh order.</summary>
    public Material[] Materials() =>
    [
        rail, railFoot, delineatorFace, wall, WallStyle(1), WallStyle(2), WallStyle(3), support, ivy, damage, drainage,
        fence, fenceNet, fenceNetGalv, barricade, .. (fenceLooks ?? []).Select(look => look.material),
    ];

    /// <summary>The material of wall style 1, 2 or 3; none when that style is not set.</summary>
    public Material WallStyle(int number) => wallStyles?.ElementAtOrDefault(number - 1);
}

/// <summary>The models from which a run of fence is laid.</summary>
public sealed class FenceKit
{
    public string id;
    public Template module, alternate, start, end;
    public float moduleLength = 2f;
    public float startLength;
}

/// <summary>Draws the fence geometry that carries one material with another.</summary>
public sealed class FenceLook
{
    public Material source, material;
}

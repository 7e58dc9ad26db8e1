namespace Vantor.Car.Effects;

/// <summary>One lamp assembly. Its zones and glow shapes lie in its light chart: the lens laid flat, from 0 to 1 both ways.</summary>
public sealed class CarLightIsland
{
    public string id, displayName;
    public CarLightLocation location;
    public CarLightSide side;
    public CarLightSignal baseSignal;
    public Color baseColor = Color.White;
    public float baseEmission = 1.5f;
    public CarLightLensSettings lens = new();
    public List<CarLightZone> zones = [];
    public List<CarLightGlowShape> glowShapes = [];

    // How the lamp was made. Of these the game reads only the chart's size in metres, projectionSize.
    public List<CarLightBulb> bulbs = [];
    public string sourceRendererPath;
    public int sourceSubMesh;
    public Mesh sourceMesh;
    public List<int> sourceTriangles = [];
    public Vector3 projectionOrigin, projectionRight = Vector3.Right, projectionUp = Vector3.Up, outward = Vector3.Forward;
    public CarLightUnwrapMode unwrapMode;
    public float horizontalUnfold = 1, verticalUnfold, dominantFaceAngle = 42;
    public Vector3 unwrapDominantDirection = Vector3.Forward;
    public Vector2 projectionMin, projectionSize = Vector2.One;
    public List<Vector3> unwrapPositions = [];
    public List<Vector2> unwrapPoints = [], outline = [];
    public Mesh assemblyMesh, lensMesh, housingMesh;

    /// <summary>Three tiles from the bottom up: the shares of zones 0 to 3, of zones 4 to 7, and relief and edge distance.</summary>
    public Texture zoneMask;

    /// <summary>Two tiles from the bottom up: the weights of glow shapes 0 to 3 and 4 to 7.</summary>
    public Texture emissionMask;

    public LightWeaveSurface lightWeave;

    /// <summary>The two tiles as pictures of their own, used when there is no <see cref="emissionMask"/>.</summary>
    public Texture legacyEmissionMask0, legacyEmissionMask1;
}

public sealed class CarLightLensSettings
{
    public Color tint = new(0.92f, 0.97f, 1);
    public CarLightLensPattern pattern;
    public float patternScale = 18, patternStrength = 0.22f, unlitOpacity = 1;
    public Color unlitTint = new(0.86f, 0.9f, 0.94f);
}

/// <summary>A coloured part of a lens.</summary>
public sealed class CarLightZone
{
    public string name = "Zone";
    public CarLightSignal signal;
    public Color color = Color.White;
    public float standbyEmission, emission = 2.5f;
    public List<Vector2> polygon = [];
}

/// <summary>For authoring: a bulb behind the lens.</summary>
public sealed class CarLightBulb
{
    public string name = "Bulb";
    public CarLightSignal signal = CarLightSignal.LowBeam;
    public Color color = new(1, 0.92f, 0.72f);
    public Vector2 position = new(0.5f);
    public float depth = 0.035f, radius = 0.035f, emission = 8;
    public bool castBeam;
    public float beamIntensity = 8, beamAngle = 54, beamRange = 32;
}

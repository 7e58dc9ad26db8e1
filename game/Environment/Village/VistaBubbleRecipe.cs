/*
 * Holds the settings of far scenery as plain data: one list of layers, plus values for ground,
 * haze, shell, sun and painting that apply to the whole recipe. No method here reads, checks or
 * clamps them, so whatever builds from a recipe meets the values just as they were entered. A new
 * recipe has numbers to start from, but no textures, no materials and no layers.
 */
namespace Vantor.Environment;

/// <summary>
/// For the makers' tools: the shell of far scenery round a scene that has no level, as a list of painted and modelled layers. Metres and
/// degrees.
/// </summary>
public sealed class VistaBubbleRecipe : Asset
{
    /// <summary>
    /// Ridge comes first and so has the value zero, which makes it the kind of a new layer; another
    /// member put before it would change that default.
    /// </summary>
    public enum LayerKind { Ridge, Fields, River, ForestPatches, Canopy, Hamlet, TreeLine, Card, BandRibbon, Lake, Painted, Mist }

    public sealed class Layer
    {
        public string name = "Layer";
        public LayerKind kind;
        public bool enabled = true;
        public int seed = 1;
        public bool box, skyline, faceEye, projected;
        /// <summary>
        /// Null in a new layer, with both atlas rectangles and artAspect at zero, so a layer can
        /// exist without art.
        /// </summary>
        public Texture art, artNext;
        public Rect atlasRect, atlasRectNext;
        public float artAspect;
        /// <summary>
        /// In these defaults the smaller number stands in X and the larger in Y; nothing here sorts
        /// a pair entered the other way round.
        /// </summary>
        public Vector2 azimuth = new(-60f, 60f), distance = new(400f, 520f), height = new(60f, 140f);
        public float detail = 6f;
        public int count = 48;
        public float lift;
        public Color colorA = new(0.3f, 0.36f, 0.28f), colorB = new(0.45f, 0.48f, 0.36f), colorC = new(0.2f, 0.24f, 0.18f);
        public float dapple = 0.5f, nightLights, hazeBias, sideFade, baseFade, baseShade, baseShadeTop = 0.5f, baseShadeFull = 0.6f;
        public float topWave, footSolid, crestElevation = 8f, skirtDegrees = 3f, artOffset, artScale = 1f;
        public bool mirror;
        public float flareSolid = 0.3f, cutEndFadeDegrees = 25f;
    }

    public Texture groundArt;
    public float groundTileMeters = 60f, floorHeight = -120f, floorUndulation = 6f, floorRisePer100m = 3f;
    public bool conformToScene = true;
    public int conformMask = Layers.AllMask;
    public float maxContentHeight = 10000f;
    /// <summary>
    /// By default the driving surface and the walls are in this mask and in conformMask as well,
    /// since that one takes in all layers.
    /// </summary>
    public int avoidMask = Layers.Mask(Layers.DrivingSurface, Layers.Wall);

    public float hazeStart = 150f, hazeEnd = 900f, hazeMax = 0.85f;
    public float mistTop = -1000f, mistDepth = 30f, mistStrength, mistStartDistance = 60f;

    public float shellLiftDeg = 4f, shellEndReach = -1f, shellFogDensity = -1f;
    public bool shellOwnLook;
    public float shellEndOut = 3f, shellCentreRaise = 0.15f, shellRibbonEndLift;
    /// <summary>
    /// Null until it is filled, unlike layers, which starts as an empty array and can be looped
    /// over at once.
    /// </summary>
    public Vector2[] shellOutline;

    public Texture classicFarArt, classicSlopeArt;
    public float classicFarDistance = 170f, classicFarTop = 16f, classicSlopeDistance = 60f, classicSlopeTop = -6f;
    public float classicHalfWidth = 62f, classicWing = 30f, classicFogPull;
    public bool classicFitRibbon;

    public float sunAzimuth = -40f, sunElevation = 35f, shadowShade = 0.62f;
    public int toonSteps = 3;

    public float crownTileMeters = 40f;
    public Material kitMaterial, cardMaterial, bandMaterial;
    public float bandTileMeters = 48f;
    public int paintedEdgeSoftPx = 28;
    public Material paintedMaterial;
    public int paintedRows = 4;
    public Vector3 eye = new(0f, 6f, 10f);
    public int bandAtlasVariants = 4;

    public Layer[] layers = [];
}

namespace Vantor.Bakery.Levels;

/// <summary>How finely a road is sampled, how far its roadside reaches and how its visibility is baked. Metres unless said.</summary>
public sealed class LevelSettings
{
    public float maxSampleStep = 2.5f;
    public float maxSampleTurn = 4f;        // degrees
    public float skirtDepth = 0.6f;

    public int ribbonLayers = 3;
    public float minRibbonBand = 4f;        // least room between the clear verge and the edge
    public float ribbonInnerHeight = 7f;
    public float ribbonOuterHeight = 13f;
    public float ribbonDepth = 4f;          // below the road, where the ground is not known
    public float ribbonZoneBlend = 24f;     // from one forest's ribbon style to the next
    public float ribbonEndGather = 30f;
    public float ribbonInnerSpread = 1f;

    public float hardCap = 60f;             // the roadside never reaches further
    public float otherRoadMargin = 2f;
    public float bendRadiusShare = 0.9f;    // of a bend's radius, for the roadside inside it
    public float smoothWindow = 15f;
    public float maxEdgeSlope = 1f;         // metres outward per metre along
    public float wallGap = 0.5f;
    public float wallDown = 100f;
    public float wallUp = 200f;

    public float eyeLateral = 4f;
    public int raysPerEye = 720;
    public float rayReach = 1500f;
    public float seenTolerance = 0.5f;
}

/// <summary>The invisible walls that keep cars on the road, the camera's reach and the banking.</summary>
public sealed class DriveSettings
{
    public float boundaryWallHeight = 8f;
    public float boundaryWallDepth = 2f;
    public float boundaryWallThickness = 0.25f;
    public float boundaryWallOffset;
    public float cameraFarPlane = 1000f;
    public BankSettings bank = new();
}

/// <summary>How bends are banked. Percent means centimetres of fall for each metre across.</summary>
public sealed class BankSettings
{
    public float maxBankPercent = 12f;
    public float tunnelMaxBankPercent = 2.5f;
    public float junctionMaxBankPercent = 2.5f;
    public bool levelOverPads = true;
    public float zoneBlend = 20f;                   // metres over which those limits ease in
    public float fastTwistPercentPerMetre = 1f;
    public float normalPercent = 2f;
    public float maxSuperPercent = 8f;              // reached at fullRadius
    public float fullRadius = 35f;
    public float noRadius = 350f;                   // wider bends stay level
    public float runoff = 36f;                      // metres over which the banking builds up
    public float variation = 1f;                    // 0 banks all bends of one radius alike
    public float bankGainFromPercent = 9.5f;        // from here on a bend counts as fast
}

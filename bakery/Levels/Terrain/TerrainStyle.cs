namespace Vantor.Bakery.Levels;

/// <summary>The look and the shape of the ground beside the road. Lengths are metres, angles degrees.</summary>
public sealed class TerrainStyle : Asset
{
    public Material ground, water, debug;

    public float colourHeadroom = 2f;                    // vertex colours are divided by this, so paint can be lighter
    public Color shadeColor = new(0.56f, 0.46f, 0.58f, 1f);
    public Vector2 shadeLateral = new(0.5f, 10.5f);      // past the road edge: where shade begins, where it is full
    public Vector2 shadeDepth = new(1f, 11f);            // below the road
    public Vector2 shadeRise = new(0.5f, 3f);            // above the road; off unless y exceeds x
    public int shadeSteps = 3;

    public float bankRise = 2f;
    public float bankWidth = 9f;
    public float dropFall = 2f;
    public float dropWidth = 12f;
    public float dropSeatDepth = 3f;     // the ground meets a drop wall at most this far below the road; 0: at its foot
    public float levelFall = 0.3f;
    public float viewFall = 1f;          // metres down per metre out in a view window
    public float viewDrop = 25f;
    public float shoulderDrop = 0.08f;
    public float maxSlope = 33f;
    public float blendWindow = 10f;      // profiles blend over this much road before and after

    public float hillCover = 8.5f;       // of the crest above a tunnel's portal blocks
    public float hillHeadwall = 38f;
    public float hillSideFalloff = 22f;
    public float portalApron = 12f;

    public float bridgeClearance = 1f;
    public float embankment = 45f;
    public float riverWaterDrop = 3.7f;

    public float sideRoadClearance = 0.3f;
    public float sideRoadApron = 3f;
    public float sideRoadBlend = 6f;
    public float otherRoadClearance = 0.8f;

    /// <summary>Between two stretches that run side by side, their banks and drops give way to one unbroken slope.</summary>
    public bool joinSlopes;
}

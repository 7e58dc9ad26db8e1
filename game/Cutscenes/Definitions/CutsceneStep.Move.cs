namespace Vantor.Cutscenes;

// What a CarMove step says.
public sealed partial class CutsceneStep
{
    public float fromAlong = -30f, toAlong = -4f, fromLateral, toLateral = 2.4f;
    public bool faceBackward;
    public bool driveAway;    // goes on at the end, until its group is done
    public bool steerToPath;
    public float lateralFrom, lateralTo = 1f;    // the share of a steered move in which the lane changes
    public float startHold;

    // Out of a site: back out, creep to its edge, wait, and pull on to the road.
    public string fromSite = "";
    public Vector2 siteSpot, backSpot, edgeSpot;
    public float siteHeading, backHeading, edgeHeading;
    public float backSeconds, backHold = 0.5f;
    public float edgeSeconds = 2.5f, edgeHold = 1f, edgeRollSpeed;
    public float turnAlong;    // where the car joins or leaves the road

    // A free path through that site.
    public List<Vector2> pathPoints = [];
    public bool pathFromRoad, pathToRoad;
    public float slipDegrees, slipFrom, slipTo = 1f;
    public float spinDegrees;
    public CutsceneEase spinEase = CutsceneEase.Out;
    public bool impactAtEnd;
    public float impactStrength = 1f;
    public CutsceneDamageZone damageZone = CutsceneDamageZone.Front;

    public float LateralFrom => Maths.Clamp01(lateralFrom);
    public float LateralTo => Maths.Clamp01(lateralTo);
    public float StartHold => Math.Max(startHold, 0f);
    public float BackSeconds => Math.Max(backSeconds, 0f);
    public float BackHold => Math.Max(backHold, 0f);
    public float EdgeSeconds => Math.Max(edgeSeconds, 0.1f);
    public float EdgeHold => Math.Max(edgeHold, 0f);
    public float EdgeRollSpeed => Math.Max(edgeRollSpeed, 0f);
    public float SlipDegrees => Math.Max(slipDegrees, 0f);
    public float SlipFrom => Maths.Clamp01(slipFrom);
    public float SlipTo => Maths.Clamp01(slipTo);
    public float ImpactStrength => Maths.Clamp01(impactStrength);
}

namespace Vantor.Bakery.Levels;

/// <summary>What borders the asphalt. The last three are never authored: junctions and structures force them.</summary>
public enum EdgeKind { Open, Rail, RailOnly, Wall, Cut, Fence, Entrance, Tunnel, Bridge }

/// <summary>How the ground runs away from the road.</summary>
public enum GroundProfile { Auto, Level, BankUp, DropAway }

/// <summary>A control point of the road and what holds on either side of it. Lateral distances count from the centre line.</summary>
public record struct RoadNode
{
    public int id;
    public Vector3 position;
    public float widthLeft, widthRight;                 // half widths of the asphalt
    public float bank;                                  // degrees; positive lowers the right side
    public float outerLeft, outerRight;                 // wanted reach of the roadside
    public float clearLeft, clearRight;                 // wanted reach of the clear verge
    public float ribbonShrinkLeft, ribbonShrinkRight;   // 0 = the full forest edge, 1 = none
    public float ribbonGatherLeft, ribbonGatherRight;   // 0..1, pulls the forest's layers outward
    public float laneLeft, laneRight;                   // 0..1, lane lines where the road is widened
    public float paintWear, patches;                    // 0 = as the style says
    public int centerLine;                              // 0 automatic, 1 dashed, 2 solid, 3 none
    public int antiSkid, decelBars, guides, approachDots;   // 0 automatic, 1 on, 2 off
    public int edgeLeft, edgeRight;                     // EdgeKind
    public float wallLeft, wallRight;
    public float dropLeft, dropRight;
    public int wallStyleLeft, wallStyleRight;
    public int delineators;
    public float apronLeft, apronRight;
    public int groundLeft, groundRight;                 // GroundProfile
    public float riseLeft, riseRight;
    public int faceLeft, faceRight;                     // 1-based face treatment, 0 = the style's default
    public float faceHeightLeft, faceHeightRight;
    public bool sectorStart;
    public int bankGrip;                                // 0 by the banking, 1 slow, 2 normal, 3 fast
}

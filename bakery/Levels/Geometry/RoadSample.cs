namespace Vantor.Bakery.Levels;

/// <summary>A point of the centre line with its level frame and all that the nodes say about it (see <see cref="RoadNode"/>).</summary>
public struct RoadSample
{
    public Vector3 position, forward, right;
    public float widthLeft, widthRight, bank;
    public float wantLeft, wantRight, clearLeft, clearRight;
    public float shrinkLeft, shrinkRight, gatherLeft, gatherRight;
    public float laneLeft, laneRight, paintWear, patches;
    public int centerLine, antiSkid, decelBars, guides, approachDots;
    public int edgeLeft, edgeRight, wallStyleLeft, wallStyleRight, delineators;
    public float wallLeft, wallRight, dropLeft, dropRight, apronLeft, apronRight;
    public int groundLeft, groundRight;
    public float riseLeft, riseRight;
    public int faceLeft, faceRight;
    public float faceHeightLeft, faceHeightRight;

    public readonly Vector2 Plan => new(position.X, position.Z);

    public readonly int Edge(int side) => side < 0 ? edgeLeft : edgeRight;

    public readonly int Ground(int side) => side < 0 ? groundLeft : groundRight;

    public readonly float Rise(int side) => side < 0 ? riseLeft : riseRight;

    public readonly float Width(int side) => side < 0 ? widthLeft : widthRight;

    public readonly float Want(int side) => side < 0 ? wantLeft : wantRight;

    public readonly float ClearWant(int side) => side < 0 ? clearLeft : clearRight;

    public readonly float Shrink(int side) => side < 0 ? shrinkLeft : shrinkRight;

    public readonly float RibbonScale(int side) => 1f - Math.Clamp(Shrink(side), 0f, 1f);

    /// <summary>The plan point that lies a distance from the centre line on one side.</summary>
    public readonly Vector2 Beside(int side, float lateral) => Plan + new Vector2(right.X, right.Z) * (side * lateral);
}

/// <summary>A run of segments that is meshed and culled as one.</summary>
public struct Sector
{
    public int startNodeId, firstSegment, segmentCount;
}

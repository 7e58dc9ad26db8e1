namespace Vantor.Vehicle;

/// <summary>
/// One car as the contact solver sees it, in plan: (x, y) is the world's (x, z), and yaw runs counter-clockwise from the x axis,
/// the other way round than everywhere else in the drive model.
/// </summary>
public struct CollisionBody
{
    public Vector2 Com;
    public float Yaw;

    /// <summary>What the car would move at by the end of this step if nothing were in its way.</summary>
    public Vector2 Velocity;
    public float YawRate;

    /// <summary>The body box's centre from the centre of mass: x forward, y left.</summary>
    public Vector2 HullOffset;

    /// <summary>How far the rear axle lies behind the centre of mass.</summary>
    public float PivotBack;
    public float HalfLength, HalfWidth, Height;
    public int PeerGroup;
    public bool HasWalls;

    /// <summary>The wall gap accepted in the step before, or NaN when it has to be measured.</summary>
    public float StartWallGap;
    public Vector2 RoadRightNow;

    // The solver's answer.
    public Vector2 SolvedVelocity, InputVelocity;
    public float SolvedYawRate;
    public bool LinearChanged, YawChanged;
    public float WallGap;
    public bool WallPushed;
    public Vector2 WallNormal, WallPoint;

    /// <summary>The body that pushed this one hardest, or -1.</summary>
    public int ContactBody;
    public Vector2 ContactNormal;
    public float ContactImpulse;
}

/// <summary>The two wall lines beside one probe of a car, as offsets from a point of the centre line.</summary>
public readonly record struct WallSample(Vector2 RoadPoint, Vector2 RoadRight, float LeftWall, float RightWall)
{
    public float Lateral(Vector2 point) => Vector2.Dot(point - RoadPoint, RoadRight);

    public float Penetration(Vector2 point)
    {
        float lateral = Lateral(point);
        return MathF.Max(0f, MathF.Max(lateral - RightWall, LeftWall - lateral));
    }
}

/// <summary>What one step of the contact solver met. Gaps are negative where things overlap.</summary>
public struct CollisionStepStats
{
    public int Bodies, Pairs, PairContacts, WallPushes;
    public float MinWallGap, MinPairGap;
}

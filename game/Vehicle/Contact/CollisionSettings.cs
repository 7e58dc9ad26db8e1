namespace Vantor.Vehicle;

/// <summary>The tuning of contact between cars and with walls.</summary>
public static class CollisionSettings
{
    /// <summary>The gap in metres that is kept between two cars.</summary>
    public const float CarSlop = 0.03f;

    /// <summary>The share of an existing overlap that is worked off in one step.</summary>
    public const float CarRecoveryStiffness = 0.2f, WallRecoveryStiffness = 0.5f;

    public const float MaxRecoverySpeed = 1f;       // m/s
    public const float SwingPushSpeed = 2f;         // m/s at which a swinging nose or tail may always shove the car aside
    public const float SwingOverlapBudget = 0.15f;  // m a swing may overlap before it is slowed
    public const float EngageMargin = 0.1f;         // m
    public const float PairHeightWindow = 1.6f;     // m: cars further apart in height are on different stretches of the road
    public const int SolverIterations = 8;
    public const int MaxBodies = 16;
}

using Vantor.Vehicle;

namespace Vantor.AI;

/// <summary>What the other cars mean to a driver in one step. Metres and m/s.</summary>
public struct TrafficView()
{
    /// <summary>How fast he may be without running into anyone.</summary>
    public float SpeedCap = float.PositiveInfinity;

    /// <summary>To the nearest cars, from middle to middle.</summary>
    public float AheadGap = float.PositiveInfinity, ChaserGap = float.PositiveInfinity;

    /// <summary>Where the other cars leave room, right of the road's centre.</summary>
    public float LaneFrom = float.NegativeInfinity, LaneTo = float.PositiveInfinity;

    /// <summary>Door to door with another car, where nobody slides.</summary>
    public bool IsBeside, IsSoonBeside;

    /// <summary>Another car is level, in whichever lane.</summary>
    public bool IsFlanked;

    /// <summary>Another car is level on that side, or nearly.</summary>
    public bool IsLeftTaken, IsRightTaken;

    /// <summary>He moves at once, and faster than he changes lanes.</summary>
    public bool Evades;

    /// <summary>He is still in the lane that he leaves to a faster car.</summary>
    public bool IsLeavingLane;

    /// <summary>Close behind another car. Under nitro a car hardly changes lanes, so a shot would be wasted.</summary>
    public bool IsBoxedIn;

    /// <summary>About to leave the other's wake, with the road about to open.</summary>
    public bool SetsUpShot;
}

/// <summary>The pass that a driver means to make, if he has a target.</summary>
public struct Overtake
{
    public CarController_V2 Target;

    /// <summary>1 is right, 0 none.</summary>
    public int Side;

    /// <summary>Out of the wake, on the way past.</summary>
    public bool IsOnRun;
}

/*
 * Adds up the stat changes of a build and turns the sums into multipliers. Points are summed
 * before conversion, so +10 and +5 give 1.15, not 1.10 × 1.05 = 1.155.
 */
namespace Vantor.Data;

/// <summary>What an upgrade can improve.</summary>
public enum VehicleUpgradeStat
{
    /// <summary>
    /// The values index the array in VehicleUpgradeStatBlock, so they must run from 0 without gaps.
    /// </summary>
    Acceleration, LowSpeedPull, HighSpeedPull, ThrottleResponse, SpeedRecovery, CourseSpeed, MaximumSpeed, ShiftSpeed,
    SteeringResponse, CornerGrip, CornerSpeed, DriftRotation, DriftControl, DriftExit,
    BrakingPower, BrakeControl, HeatResistance, BuildStrength, PowerLimit, BrakingStability, BrakeResponse,
    PowerConsistency, CornerPowerConsistency, UphillPerformance, LongRaceShiftSpeed,
}

/// <summary>A change of one stat; 10 points are 10 per cent.</summary>
public struct VehicleUpgradeModifier(VehicleUpgradeStat stat, float percentagePoints)
{
    public VehicleUpgradeStat stat = stat;
    public float percentagePoints = percentagePoints;

    public readonly VehicleUpgradeStat Stat => stat;
    /// <summary>
    /// No points give exactly 1, and negative points go below it: -20 gives 0.8.
    /// </summary>
    public readonly float Multiplier => 1 + percentagePoints * 0.01f;
}

/// <summary>The points of a whole build, summed for each stat.</summary>
public sealed class VehicleUpgradeStatBlock
{
    static readonly int StatCount = Enum.GetValues<VehicleUpgradeStat>().Length;

    readonly float[] percentagePoints = new float[StatCount];

    public float GetPercentagePoints(VehicleUpgradeStat stat) => percentagePoints[(int)stat];

    /// <summary>
    /// Borrows the modifier's conversion, so that one part and a whole build follow the same
    /// formula.
    /// </summary>
    public float GetMultiplier(VehicleUpgradeStat stat) => new VehicleUpgradeModifier(stat, GetPercentagePoints(stat)).Multiplier;

    public void Add(VehicleUpgradeModifier modifier) => percentagePoints[(int)modifier.stat] += modifier.percentagePoints;
}

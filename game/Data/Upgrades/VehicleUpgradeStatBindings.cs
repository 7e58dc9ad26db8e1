/*
 * Links each upgrade stat to the tuning value of the car that it stands for, or to none. The
 * lookup is a fixed switch that holds no state and applies nothing itself: it only names the
 * target, and the size of the change comes from VehicleUpgradeStatBlock.
 */
using Binding = Vantor.Data.VehicleUpgradeRuntimeBinding;
using Stat = Vantor.Data.VehicleUpgradeStat;

namespace Vantor.Data;

/// <summary>The tuning values of a car that upgrade stats stand for.</summary>
public enum VehicleUpgradeRuntimeBinding
{
    /// <summary>
    /// Marks a stat without a tuning value of its own. As the first member it is also the enum's
    /// default value.
    /// </summary>
    UpgradeSystemOnly,
    PropulsionBaseAcceleration, PropulsionLowSpeedAcceleration, PropulsionHighSpeedAcceleration, PropulsionThrottleResponse,
    PropulsionSpeedRecovery, PropulsionEffectiveCourseSpeed, PropulsionMaximumEffectiveSpeed,
    CarDefinitionShiftDuration,
    SteeringResponse, SteeringGripTurningRate, SteeringCornerSpeedRetention,
    DriftTurningRate, DriftStability, DriftExitAcceleration,
    BrakingStrength, BrakingModulation, BrakingStability, BrakingResponse,
    EnvironmentUphillPower,
}

/// <summary>Which tuning value each stat stands for.</summary>
public static class VehicleUpgradeStatBindings
{
    /// <summary>
    /// No two stats share a tuning value, apart from those that reach the last arm: HeatResistance,
    /// BuildStrength, PowerLimit, PowerConsistency, CornerPowerConsistency and LongRaceShiftSpeed.
    /// A new stat without an arm joins them silently, so add its arm along with the enum member.
    /// </summary>
    public static Binding GetBinding(Stat stat) => stat switch
    {
        Stat.Acceleration => Binding.PropulsionBaseAcceleration,
        Stat.LowSpeedPull => Binding.PropulsionLowSpeedAcceleration,
        Stat.HighSpeedPull => Binding.PropulsionHighSpeedAcceleration,
        Stat.ThrottleResponse => Binding.PropulsionThrottleResponse,
        Stat.SpeedRecovery => Binding.PropulsionSpeedRecovery,
        Stat.CourseSpeed => Binding.PropulsionEffectiveCourseSpeed,
        Stat.MaximumSpeed => Binding.PropulsionMaximumEffectiveSpeed,
        Stat.ShiftSpeed => Binding.CarDefinitionShiftDuration,
        Stat.SteeringResponse => Binding.SteeringResponse,
        Stat.CornerGrip => Binding.SteeringGripTurningRate,
        Stat.CornerSpeed => Binding.SteeringCornerSpeedRetention,
        Stat.DriftRotation => Binding.DriftTurningRate,
        Stat.DriftControl => Binding.DriftStability,
        Stat.DriftExit => Binding.DriftExitAcceleration,
        Stat.BrakingPower => Binding.BrakingStrength,
        Stat.BrakeControl => Binding.BrakingModulation,
        Stat.BrakingStability => Binding.BrakingStability,
        Stat.BrakeResponse => Binding.BrakingResponse,
        Stat.UphillPerformance => Binding.EnvironmentUphillPower,
        _ => Binding.UpgradeSystemOnly,
    };
}

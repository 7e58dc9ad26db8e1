/*
 * Gathers the tuning groups of one car model and turns the current race modes into a single pace
 * factor. Each group is a public field with a property beside it, and code should read the
 * property, because the field itself may be null.
 */
namespace Vantor.Data;

/// <summary>What makes one model drive like itself: factors around 1, laid over the handling that all cars share.</summary>
public sealed class VehiclePerformanceProfile
{
    public VehiclePropulsionTuning propulsion = new();
    public VehicleSteeringTuning steering = new();
    public VehicleDriftTuning drift = new();
    public VehicleBrakingTuning braking = new();
    public VehicleTransmissionTuning transmission = new();
    public VehicleCollisionTuning collision = new();
    public VehicleEnvironmentTuning environment = new();
    public VehicleProgressionTuning progression = new();
    public VehicleModeTuning modes = new();

    /// <summary>
    /// A null group is replaced by one with default values and stored, so later reads return the
    /// same object and edits to it last.
    /// </summary>
    public VehiclePropulsionTuning Propulsion => propulsion ??= new();
    public VehicleSteeringTuning Steering => steering ??= new();
    public VehicleDriftTuning Drift => drift ??= new();
    public VehicleBrakingTuning Braking => braking ??= new();
    public VehicleTransmissionTuning Transmission => transmission ??= new();
    public VehicleCollisionTuning Collision => collision ??= new();
    public VehicleEnvironmentTuning Environment => environment ??= new();
    public VehicleProgressionTuning Progression => progression ??= new();
    public VehicleModeTuning Modes => modes ??= new();

    public float ResolveModeMultiplier(VehiclePerformanceMode mode)
    {
        // Starts from 1, so VehiclePerformanceMode.None changes nothing. Flags combine by
        // multiplying: 1.1 for Story and 0.9 for Battle give 0.99.
        float factor = 1;
        if ((mode & VehiclePerformanceMode.Story) != 0) factor *= Modes.storyModePerformanceModifier;
        if ((mode & VehiclePerformanceMode.TimeAttack) != 0) factor *= Modes.timeAttackModifier;
        if ((mode & VehiclePerformanceMode.Battle) != 0) factor *= Modes.battleModeModifier;
        return Maths.Clamp(factor, 0.5f, 1.5f);
    }
}

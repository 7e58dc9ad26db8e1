/*
 * Turns a car's figures and its installed upgrades into a rating for one of four bars. Evaluate
 * works out a raw figure for the chosen kind, places it on that kind's scale, then adds points for
 * the upgrades. The raw figures come from gearing, weight, engine output and the performance
 * profile, adjusted by the car's balance overlay except for braking. Upgrades enter just through
 * the added points, not through the raw figure.
 */
using static Vantor.Data.VehicleUpgradeStat;

namespace Vantor.Data;

public enum CarPerformanceRatingKind { Speed, Handling, Acceleration, Braking }

/// <summary>The four bars, 0 to 100, by which players compare cars.</summary>
public static class CarPerformanceRatings
{
    const float LowestRating = 8;
    const float HighestRating = 100;
    const float ReferenceHpPerTonne = 210;
    const float ReferenceNmPerTonne = 230;
    /// <summary>
    /// A floor for divisors and square roots, so zero or negative car data cannot divide by zero or
    /// give NaN there.
    /// </summary>
    const float Tiny = 0.01f;

    /// <summary>A rating: the range of factory figures that it spans, and what each upgrade point of its stats adds.</summary>
    sealed record Scale(float Minimum, float Maximum, float PointsToRating, VehicleUpgradeStat[] Stats);

    /// <summary>
    /// Indexed by the number of the rating kind, so the rows must keep the order of
    /// CarPerformanceRatingKind: speed, handling, acceleration, braking.
    /// </summary>
    static readonly Scale[] Scales =
    [
        new(160, 470, 0.28f, [MaximumSpeed, CourseSpeed, HighSpeedPull]),
        new(0.72f, 1.48f, 0.22f, [SteeringResponse, CornerGrip, CornerSpeed, DriftRotation, DriftControl, DriftExit]),
        new(0.42f, 1.65f, 0.12f, [Acceleration, LowSpeedPull, SpeedRecovery, ThrottleResponse, ShiftSpeed, UphillPerformance]),
        new(0.72f, 1.48f, 0.55f, [BrakingPower, BrakeControl, BrakingStability, BrakeResponse]),
    ];

    public static float Evaluate(CarDefinition car, CarPerformanceRatingKind kind, IReadOnlyList<VehicleUpgradeDefinition> installed)
    {
        // An undefined kind must be turned away here, as it would index outside Scales further
        // down.
        if (car == null || !Enum.IsDefined(kind)) return 0;
        // Build progress is fixed at 0, so the stock balance applies even to an upgraded car.
        // Without overlay settings the factors are neutral.
        var overlay = CarBalanceOverlaySettings.LoadDefault()?.Resolve(car.Id, 0) ?? CarBalanceMultipliers.Neutral;
        float figure = kind switch
        {
            CarPerformanceRatingKind.Speed => GearedTopSpeedKmh(car) * car.Performance.Propulsion.maximumEffectiveSpeed * overlay.topSpeed,
            CarPerformanceRatingKind.Handling => Grip(car.Performance, overlay),
            CarPerformanceRatingKind.Acceleration => Pull(car, overlay),
            _ => Brakes(car.Performance.Braking),
        };
        var scale = Scales[(int)kind];
        float points = PositivePoints(VehicleUpgradeResolver.Resolve(installed), scale.Stats);
        float effect = PerformanceBalanceSettings.LoadDefault().UpgradeEffect;
        return AddUpgradeRating(ToRating(figure, scale.Minimum, scale.Maximum), points, effect, scale.PointsToRating);
    }

    /// <summary>
    /// Each stat is floored at zero on its own before the sum, so a drawback never cancels a gain:
    /// 10 and -4 give 10, not 6.
    /// </summary>
    public static float PositivePoints(VehicleUpgradeStatBlock block, params VehicleUpgradeStat[] stats) =>
        stats.Sum(stat => Math.Max(block.GetPercentagePoints(stat), 0));

    /// <summary>
    /// On the speed scale of 160 to 470, a figure of 315 lies half way and rates 54, the middle of
    /// 8 and 100.
    /// </summary>
    public static float ToRating(float value, float minimum, float maximum) =>
        Maths.Lerp(LowestRating, HighestRating, Maths.InverseLerp(minimum, maximum, value));

    /// <summary>
    /// A rating of 54 with 50 points, a global effect of 1 and 0.28 per point gives 68. A negative
    /// global effect counts as zero, so upgrades cannot lower a bar.
    /// </summary>
    public static float AddUpgradeRating(float factoryRating, float positivePoints, float globalEffect, float pointsToRating) =>
        Maths.Clamp(factoryRating + Math.Max(globalEffect, 0) * positivePoints * pointsToRating, 0, HighestRating);

    /// <summary>The speed at the redline in top gear.</summary>
    public static float GearedTopSpeedKmh(CarDefinition car)
    {
        // The last ratio is taken as top gear, so the list must run from first gear upwards. An
        // empty or missing list counts as a ratio of 1.
        float topGear = car.gearRatios is [.., float last] ? Math.Max(last, Tiny) : 1;
        float wheelRpm = car.redlineRpm / (topGear * Math.Max(car.finalDriveRatio, Tiny));
        // Wheel turns per minute times the circumference in metres gives metres per minute, then
        // km/h. At 7000 rpm with ratios 0.8 and 4, the wheel turns 2187.5 times a minute, and a
        // radius of 0.3 m gives about 247 km/h.
        return wheelRpm * (Math.Max(car.drivenWheelRadiusM, Tiny) * Maths.Tau) * 60 / 1000;
    }

    static float Grip(VehiclePerformanceProfile profile, CarBalanceMultipliers overlay)
    {
        var (steering, drift) = (profile.Steering, profile.Drift);
        // The gripping weights add up to 0.70 and the sliding ones to 0.30. With each tuning and
        // overlay value at 1 the figure is therefore 1, which rates about 42; changing one weight
        // alone shifts that.
        float gripping = 0.16f * steering.steeringResponse + 0.22f * steering.gripTurningRate
            + 0.12f * steering.gripStability + 0.20f * steering.cornerSpeedRetention;
        float sliding = 0.10f * drift.driftTurningRate + 0.08f * drift.driftStability + 0.12f * drift.driftSpeedRetention;
        // These weights add up to 1, so a neutral overlay leaves the figure alone. Cornering grip
        // multiplies the whole result and so counts more than any factor in here.
        float balance = 0.35f * overlay.gripTurning + 0.35f * overlay.cornerSpeedRetention
            + 0.15f * overlay.driftTurning + 0.15f * overlay.driftSpeedRetention;
        return (gripping + sliding) * overlay.corneringGrip * balance;
    }

    static float Pull(CarDefinition car, CarBalanceMultipliers overlay)
    {
        var propulsion = car.Performance.Propulsion;
        // Weight is held to at least 1 kg, because both engine figures are divided by it.
        float tonnes = Math.Max(car.weightKg, 1) / 1000;
        // Measured against the reference: 294 hp in 1400 kg is 210 hp per tonne, which gives 1.
        float power = Math.Max(car.enginePowerHp / tonnes / ReferenceHpPerTonne, Tiny);
        float torque = Math.Max(car.peakTorqueNm / tonnes / ReferenceNmPerTonne, Tiny);
        float balance = (0.55f * overlay.lowSpeedPull + 0.45f * overlay.highSpeedPull) * overlay.drive;
        float tuning = propulsion.baseAcceleration * (0.55f * propulsion.lowSpeedAcceleration + 0.45f * propulsion.highSpeedAcceleration);
        // The square roots flatten big engines: four times the power per tonne only doubles the
        // power term. Power weighs more than torque, and the two weights add up to 1.
        return (0.62f * MathF.Sqrt(power) + 0.38f * MathF.Sqrt(torque)) * balance * tuning;
    }

    /// <summary>
    /// The weights add up to 1, with braking strength counting for nearly half. No overlay is
    /// taken, so balance factors do not move this bar.
    /// </summary>
    static float Brakes(VehicleBrakingTuning braking) =>
        0.45f * braking.brakingStrength + 0.2f * braking.brakeResponse + 0.2f * braking.brakeModulation + 0.15f * braking.brakingStability;
}

/*
 * Groups the values that make up a car's performance profile, one class for each side of its
 * handling. Each public field has a read-only property, and nearly all of these return the field
 * as it stands, so a caller must cope with whatever value was stored. The work is done in two
 * methods: EvaluatePower reads the power curve within limits, and ResolveCourse finds the car's
 * factors for one road.
 */
namespace Vantor.Data;

/// <summary>How a car gathers speed.</summary>
public sealed class VehiclePropulsionTuning
{
    public float baseAcceleration = 1;
    public float lowSpeedAcceleration = 1;
    public float highSpeedAcceleration = 1;
    public float speedRecovery = 1;
    public float effectiveCourseSpeed = 1;
    public float maximumEffectiveSpeed = 1;
    public float throttleResponse = 1;
    /// <summary>
    /// A speed, not a factor around 1 like the rest of this class: 90 km/h is 25 m/s.
    /// </summary>
    public float lowSpeedThresholdKmh = 90;

    /// <summary>
    /// Reads the field anew on each call, so a value edited during play shows at the next read.
    /// </summary>
    public float BaseAcceleration => baseAcceleration;
    public float LowSpeedAcceleration => lowSpeedAcceleration;
    public float HighSpeedAcceleration => highSpeedAcceleration;
    public float SpeedRecovery => speedRecovery;
    public float EffectiveCourseSpeed => effectiveCourseSpeed;
    public float MaximumEffectiveSpeed => maximumEffectiveSpeed;
    public float ThrottleResponse => throttleResponse;
    public float LowSpeedThresholdKmh => lowSpeedThresholdKmh;
}

/// <summary>How a car turns while it grips.</summary>
public sealed class VehicleSteeringTuning
{
    public float steeringResponse = 1;
    public float steeringSensitivity = 1;
    public float gripTurningRate = 1;
    public float gripStability = 1;
    public float steeringSpeedLossThreshold = 1;
    public float steeringSpeedLossStrength = 1;
    public float cornerSpeedRetention = 1;
    /// <summary>
    /// The two biases start at 0 while the other values here start at 1, so a new instance leans
    /// neither way.
    /// </summary>
    public float understeerBias;
    public float oversteerBias;

    public float SteeringResponse => steeringResponse;
    public float SteeringSensitivity => steeringSensitivity;
    public float GripTurningRate => gripTurningRate;
    public float GripStability => gripStability;
    public float SteeringSpeedLossThreshold => steeringSpeedLossThreshold;
    public float SteeringSpeedLossStrength => steeringSpeedLossStrength;
    public float CornerSpeedRetention => cornerSpeedRetention;
    public float UndersteerBias => understeerBias;
    public float OversteerBias => oversteerBias;
}

/// <summary>How a car slides.</summary>
public sealed class VehicleDriftTuning
{
    public float driftEntryThreshold = 0.45f;    // the demand of steering, slide and brakes, 0 to 1, that lets go of the rear
    public float driftEntryResponse = 1;
    public float driftTurningRate = 1;
    public float driftAngleGain = 1;
    /// <summary>
    /// An angle among factors: a 1 here would mean a single degree, not a neutral setting.
    /// </summary>
    public float maximumDriftAngle = 60;    // degrees
    public float driftStability = 1;
    public float driftSpeedRetention = 1;
    public float driftExitResponse = 1;
    public float driftExitAcceleration = 1;

    public float DriftEntryThreshold => driftEntryThreshold;
    public float DriftEntryResponse => driftEntryResponse;
    public float DriftTurningRate => driftTurningRate;
    public float DriftAngleGain => driftAngleGain;
    public float MaximumDriftAngle => maximumDriftAngle;
    public float DriftStability => driftStability;
    public float DriftSpeedRetention => driftSpeedRetention;
    public float DriftExitResponse => driftExitResponse;
    public float DriftExitAcceleration => driftExitAcceleration;
}

/// <summary>How a car stops.</summary>
public sealed class VehicleBrakingTuning
{
    public float brakingStrength = 1;
    public float brakeResponse = 1;
    public float brakeModulation = 1;
    /// <summary>
    /// Its neutral value is 0, not 1, because it is an amount gained and not a multiplier.
    /// </summary>
    public float brakingRotation;    // turn-in gained by trailing the brakes
    public float brakingStability = 1;

    public float BrakingStrength => brakingStrength;
    public float BrakeResponse => brakeResponse;
    public float BrakeModulation => brakeModulation;
    public float BrakingRotation => brakingRotation;
    public float BrakingStability => brakingStability;
}

/// <summary>Where in the rev range a car's power lies, and how it shifts.</summary>
public sealed class VehicleTransmissionTuning
{
    /// <summary>
    /// A flat line at 1, so a car without a curve of its own has the same power factor at all revs.
    /// </summary>
    public Curve powerCurve = Curve.Linear(0, 1, 1, 1);
    public float optimalShiftPoint = 1;    // share of the redline
    public float postShiftRecovery = 1;

    public Curve PowerCurve => powerCurve;
    public float OptimalShiftPoint => optimalShiftPoint;
    public float PostShiftRecovery => postShiftRecovery;

    /// <summary>
    /// Revs are limited to 0 to 1 before the curve is read, so revs past the redline read the
    /// curve's end. The result is then held to 0.1 to 2: a curve that falls to 0 still leaves a
    /// tenth, and a peak of 2.6 counts as 2. A null or empty curve gives 1.
    /// </summary>
    public float EvaluatePower(float normalizedRpm) =>
        powerCurve is { IsEmpty: false } ? Maths.Clamp(powerCurve.Evaluate(Maths.Clamp01(normalizedRpm)), 0.1f, 2) : 1;
}

/// <summary>How a car takes the walls.</summary>
public sealed class VehicleCollisionTuning
{
    public float collisionWidth = 1;
    public float collisionLength = 1;
    /// <summary>
    /// The sign matters: a negative value moves the centre of mass backward, and 0 leaves it alone.
    /// </summary>
    public float rotationPivotPosition;    // metres that the centre of mass lies forward
    public float wallContactSpeedPenalty = 1;
    public float wallContactAccelerationPenalty = 1;
    public float wallRecoveryDuration = 1;    // seconds

    public float CollisionWidth => collisionWidth;
    public float CollisionLength => collisionLength;
    public float RotationPivotPosition => rotationPivotPosition;
    public float WallContactSpeedPenalty => wallContactSpeedPenalty;
    public float WallContactAccelerationPenalty => wallContactAccelerationPenalty;
    public float WallRecoveryDuration => wallRecoveryDuration;
}

/// <summary>How a car takes slopes, surfaces and particular roads.</summary>
public sealed class VehicleEnvironmentTuning
{
    public float uphillPowerMultiplier = 1;
    public float downhillAccelerationMultiplier = 1;
    public float surfaceGripMultiplier = 1;
    public List<VehicleCourseModifier> courseSpecialistModifiers = [];

    /// <summary>
    /// Stores an empty list in place of a null one, so callers can loop without a test. They get
    /// the live list behind a read-only type, so later changes to the field's list show through.
    /// </summary>
    public IReadOnlyList<VehicleCourseModifier> CourseSpecialistModifiers => courseSpecialistModifiers ??= [];
    public float UphillPowerMultiplier => uphillPowerMultiplier;
    public float DownhillAccelerationMultiplier => downhillAccelerationMultiplier;
    public float SurfaceGripMultiplier => surfaceGripMultiplier;

    /// <summary>
    /// Returns both factors unlimited, as the entry holds them: one with 1.05 and 0.97 gives (1.05,
    /// 0.97). A road without an entry gives (1, 1), which changes nothing.
    /// </summary>
    public (float Speed, float Cornering) ResolveCourse(string? trackId)
    {
        // Keeps a race without a track id from being compared with entries whose own id was left
        // empty.
        if (string.IsNullOrEmpty(trackId)) return (1, 1);
        // Find stops at the first match, so a second entry for the same road has no effect. A null
        // list counts as no match, and a null slot is compared as a null id.
        var course = courseSpecialistModifiers?.Find(entry => Ids.SameIgnoringCase(entry?.trackId, trackId));
        return course == null ? (1, 1) : (course.courseSpeedMultiplier, course.courseCorneringMultiplier);
    }
}

/// <summary>A road on which a car is at home, or is not.</summary>
public sealed class VehicleCourseModifier
{
    /// <summary>
    /// Has no default, so a new entry belongs to no road until this is filled in. Upper and lower
    /// case are treated alike when it is looked up.
    /// </summary>
    public string trackId;
    public float courseSpeedMultiplier = 1;
    public float courseCorneringMultiplier = 1;

    public string TrackId => trackId;
    public float CourseSpeedMultiplier => courseSpeedMultiplier;
    public float CourseCorneringMultiplier => courseCorneringMultiplier;
}

/// <summary>How a car answers to tuning.</summary>
public sealed class VehicleProgressionTuning
{
    /// <summary>
    /// The multipliers in this class start above 1, so the defaults already stand for a gain from
    /// tuning. To make a car ignore it, set them to 1.
    /// </summary>
    public float tunePowerMultiplier = 1.18f;
    public float tuneCorneringMultiplier = 1.12f;
    /// <summary>
    /// Works the other way round from the multipliers: 0 takes nothing away, while 0.35 turns a
    /// loss of 10 into 6.5.
    /// </summary>
    public float tuneSteeringLossReduction = 0.35f;    // share of the speed lost to steering that upgrades take away
    public float tuneBrakingMultiplier = 1.15f;
    public float tuneResponseMultiplier = 1.12f;
    /// <summary>
    /// Only stored here. No multiplier above is checked against it, so the code that combines them
    /// has to apply it.
    /// </summary>
    public float performanceCap = 1.35f;

    public float TunePowerMultiplier => tunePowerMultiplier;
    public float TuneCorneringMultiplier => tuneCorneringMultiplier;
    public float TuneSteeringLossReduction => tuneSteeringLossReduction;
    public float TuneBrakingMultiplier => tuneBrakingMultiplier;
    public float TuneResponseMultiplier => tuneResponseMultiplier;
    public float PerformanceCap => performanceCap;
}

/// <summary>A car's pace in each kind of race.</summary>
public sealed class VehicleModeTuning
{
    /// <summary>
    /// VehiclePerformanceProfile.ResolveModeMultiplier multiplies the modifiers of the modes in
    /// force and limits only the product, to 0.5 to 1.5. So 1.8 alone counts as 1.5, but together
    /// with a 0.8 it gives 1.44.
    /// </summary>
    public float storyModePerformanceModifier = 1;
    public float timeAttackModifier = 1;
    public float battleModeModifier = 1;

    public float StoryModePerformanceModifier => storyModePerformanceModifier;
    public float TimeAttackModifier => timeAttackModifier;
    public float BattleModeModifier => battleModeModifier;
}

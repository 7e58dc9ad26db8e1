/*
 * Describes a car by plain numbers and derives from them the accelerations, in m/s², and limits
 * that a simulation needs. The internal members put floors under mass and speed, so zero or
 * negative inputs do not lead to a division by zero. Speeds passed in are in m/s, while
 * maximumSpeedKmh is in km/h.
 */
namespace Vantor.Track;

/// <summary>A car as a point mass: all that the speed bake and the racing lines need to know of it.</summary>
public sealed class TrackSpeedVehicleModel
{
    public string name = "Reference car";
    public float massKg = 940f;
    public float tyreFriction = 2.04f;
    public float tyreLoadSensitivity = 0.08f;
    public float referenceMassKg = 940f;
    public float peakDriveForceN = 6800f;
    public float peakPowerW = 92000f;
    public float peakBrakeForceN = 7520f;
    public float aeroDragCoefficient = 0.38f;
    public float aerodynamicDownforceCoefficient = 3.2f;
    public float rollingResistanceCoefficient = 0.012f;
    public float maximumSpeedKmh = 220f;
    public float driftSpeedRetention = 1f;
    public float driftExitAcceleration = 1f;
    public float cornerSpeedRetention = 1f;
    public float plannedCornerLateralAcceleration = 26f;
    public float automaticBrakeDeceleration = 18f;
    public float automaticBrakeResponse = 1f;
    public float automaticSpeedHeadroom = 1.05f;
    public float racingLineTransitionResponse = 1f;
    public float headingResponse = 5f;
    public float zeroCommitHeadingInfluence = 0.72f;
    public float fullCommitHeadingInfluence = 0.35f;
    public float maximumDriftAngle = 60f;
    public float driftEntryThreshold = 0.45f;
    public float driftTurningRate = 1f;
    public float driftAngleGain = 1f;
    public float driftStability = 1f;
    public float understeerBias;
    public float oversteerBias;
    public float corneringTuneMultiplier = 1f;

    internal const float Gravity = 9.81f, KmhPerMetreASecond = 3.6f;

    internal float Mass => Math.Max(100f, massKg);
    /// <summary>
    /// The default 220 km/h becomes about 61.1 m/s.
    /// </summary>
    internal float TopSpeed => Math.Max(5f, maximumSpeedKmh / KmhPerMetreASecond);
    /// <summary>
    /// Below 1 for a car heavier than its reference: 940 kg over 1880 kg gives 0.5.
    /// </summary>
    internal float LoadRatio => Math.Max(0.1f, referenceMassKg / Mass);
    internal float TransitionResponse => Math.Clamp(racingLineTransitionResponse, 0.5f, 1.75f);

    /// <summary>The share of its brakes that the car really uses.</summary>
    internal float BrakeFactor => 0.82f + 0.18f * Maths.Clamp01(automaticBrakeResponse - 0.5f);

    /// <summary>
    /// A shallow copy is enough while the fields are numbers and a string; an array added here
    /// would be shared between copies.
    /// </summary>
    public TrackSpeedVehicleModel Copy() => (TrackSpeedVehicleModel)MemberwiseClone();

    /// <summary>
    /// Force limits the car at low speed and power above that; with the default values they cross
    /// at 92000 / 6800, about 13.5 m/s.
    /// </summary>
    internal float EngineAcceleration(float speed) => Math.Min(peakDriveForceN / Mass, peakPowerW / (Math.Max(4f, speed) * Mass));

    /// <summary>
    /// At 50 m/s the default car loses about 0.12 to rolling and 1.01 to drag.
    /// </summary>
    internal float Resistance(float speed) => rollingResistanceCoefficient * Gravity + aeroDragCoefficient * speed * speed / Mass;
}

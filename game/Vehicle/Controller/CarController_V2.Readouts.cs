using Vantor.Car;
using Vantor.Track;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// What the rest of the game reads off a car, where no one concern owns it.
public sealed partial class CarController_V2
{
    const float KmhPerMps = 3.6f;
    const float fullDriftPresentationAngle = 35f;

    [Authored] WheelController frontLeftWheel, frontRightWheel, rearLeftWheel, rearRightWheel;
    [Authored] float legacyBrakeDeceleration = 8f;

    List<CornerAnalyzer.CornerInfo>? corners;

    float IVehiclePresentationSource.Speed => ActualSpeed;

    /// <summary>The speed over the ground in m/s; falling does not count.</summary>
    public float ActualSpeed => WorldVelocity.Flat.Length();

    /// <summary>The speed as the gauge shows it.</summary>
    public float SpeedKmh => ActualSpeed * KmhPerMps / EffectiveCourseSpeedMultiplier;

    public Vector3 WorldVelocity =>
        ScriptedPoseActive ? ScriptedKinematics.TravelDirection * ScriptedKinematics.Speed : Rigidbody?.Velocity ?? Vector3.Zero;

    /// <summary>The velocity along the road (x) and across it to the right (y).</summary>
    public Vector2 RoadPlaneVelocity => Rigidbody == null
        ? Vector2.Zero
        : new(Vector3.Dot(PlanarVelocity, RoadOrBodyForward), Vector3.Dot(PlanarVelocity, RightOf(RoadOrBodyForward)));

    public float TrackProgress => road.IsAlive() ? Clamp01(road.RaceDistanceFromStart(RoadDistance) / road.RaceLength) : 0f;

    public IReadOnlyList<CornerAnalyzer.CornerInfo> Corners => road.IsAlive() ? corners ??= CornerAnalyzer.Analyze(road, -1f, -1f) : [];

    public float Brake => MathF.Max(BrakeInput, AutomaticCornerBrake01);
    public bool IsBraking => MathF.Max(EffectiveBrakeInput, Brake) > brakeThreshold;
    public bool ShouldShowBrakeLights => IsBraking;
    public float BrakeDeceleration => legacyBrakeDeceleration;

    /// <summary>Degrees between the path and the nose as drawn; positive when the nose points right of the path.</summary>
    public float BodyDriftAngle
    {
        get
        {
            if (ScriptedPoseActive) return ScriptedKinematics.SlipAngle;
            if (Rigidbody == null || PlanarVelocity.LengthSquared() < Square(standstillSpeed)) return 0f;
            return YawBetween(PlanarVelocity, FlattenDirection(carRigidbody.Rotation.Forward, PlanarVelocity));
        }
    }

    /// <summary>The slide that the path answers to: the body's angle without the share that is only show.</summary>
    public float DriftAngle => BodyDriftAngle / BodySlideAngleMultiplier;

    /// <summary>The yaw rate in degrees a second, scaled like <see cref="DriftAngle"/>.</summary>
    public float SlipYawVelocity =>
        (ScriptedPoseActive ? ScriptedKinematics.BodyYawRate : (Rigidbody?.AngularVelocity.Y ?? 0f) * Rad2Deg) / BodySlideAngleMultiplier;

    public float DriftFactor => MathF.Min(MathF.Abs(DriftAngle) / fullDriftPresentationAngle, 1f);

    /// <summary>
    /// As <see cref="DriftFactor"/>, for what a driver sees. A slide that he commits to reaches the body's greatest angle first, and would
    /// hardly count for what it is, least of all on keys, which commit fully.
    /// </summary>
    public float ShownDriftFactor => MathF.Min(MathF.Abs(BodyDriftAngle) / AuthoredBodyGain / fullDriftPresentationAngle, 1f);
    public float DriftEngagement => DriftState01;
    public float PowerOverWheelspin01 => Clamp01(DriftFactor * 0.25f * DriveCharacter.SustainedPowerOverSpinScale);

    public WheelController FrontLeftWheel => frontLeftWheel;
    public WheelController FrontRightWheel => frontRightWheel;
    public WheelController RearLeftWheel => rearLeftWheel;
    public WheelController RearRightWheel => rearRightWheel;
    public IEnumerable<WheelController> Wheels => Enumerable.Range(0, WheelCount).Select(WheelAt).Where(wheel => wheel.IsAlive());
    public float VisualFrontWheelSteerAngle => FrontWheelSteerAngle;
    public float VisualFrontWheelSteerNormalized => ClampSigned(FrontWheelSteerAngle / FullSpecVisualSteeringLock);

    // The names under which effects, scoring and the camera know the handling's values.
    public bool IsScraping => IsWallScraping;
    public float DistanceAlongSpline => RoadDistance;
    public float CornerInducedAngle => TargetControlSlideAngle;
    public float TargetVisualSlideAngle => TargetBodySlideAngle;
    public float DriftArcCurvature => UpcomingCurvature;
    public float SmoothedLateralVelocity => LateralSpeed;
    public float PlannedCornerSpeed => cornerState.TargetCornerSpeed;

    // The same for every driven car; replayed and scripted cars answer some of these with values of their own.
    public float WheelRadius => 0.295f;
    public float RideHeight => 1.1f;
    public float MaxLateralSpeed => 12f;
    public float CornerEntryWindow => 6f;
    public float ControlHeadingInfluence => controlHeadingInfluence;
    public float ControlHeadingResponse => controlHeadingResponse;
    public float SmoothedSteer => 0f;
    public float VisualBodyAngle => 0f;
    public float WallContactSide => 0f;
    public float DitchDepth01 => 0f;
    public float DitchSide => 0f;
    public bool IsInDitch => false;
    public bool IsDriftBraking => false;
    public bool IsDriftingInCorner => false;
    public int CurrentCornerIndex => -1;

    public static string WheelName(int wheelIndex) => wheelIndex switch { 0 => "FL", 1 => "FR", 2 => "RL", _ => "RR" };

    /// <summary>Front left, front right, rear left; any other index is the rear right.</summary>
    public WheelController WheelAt(int index) =>
        index switch { 0 => frontLeftWheel, 1 => frontRightWheel, 2 => rearLeftWheel, _ => rearRightWheel };

    internal void SetWheels(WheelController[] wheels)
    {
        frontLeftWheel = wheels[0];
        frontRightWheel = wheels[1];
        rearLeftWheel = wheels[2];
        rearRightWheel = wheels[3];
    }
}

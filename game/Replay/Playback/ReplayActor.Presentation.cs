/*
 * Answers what effects, gauges and the camera ask of a car, from the moment that Apply last read
 * from the track. Nothing is simulated here: between two calls of Apply the recorded values stand
 * still. Speed, revs, brake and flags come from CurrentFrame, fixed facts such as the redline from
 * the recording's data, and the wheels and nitro from the copy that the actor moves. Slip, wheel
 * spin and the bonnet view are worked out on demand from those values and the node's pose.
 */
using Vantor.Car;
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Replay;

// What the car's effects, the gauges and the camera are told.
public sealed partial class ReplayActor : ITyreEffectSource, ISlideSmokeSource, IVehiclePresentationSource
{
    const float FullTyreSlipAngle = 35f, FullSteerAngle = 35f, FullDriftAngle = 48f, LeastSlipSpeed = 0.5f;
    const float BonnetFov = 90f, WidestBonnetFov = 104f;

    /// <summary>Seconds. The cars of a recorded race are all followed to its end, give or take a step.</summary>
    const float SameArrival = 2.5f * Time.Step;

    static readonly Vector3 BonnetFromLamps =
        new(0f, ChaseCameraController.FrontHeightAboveHeadlights, -ChaseCameraController.FrontDistanceBehindHeadlights);

    static readonly Vector3 UsualBonnet = new(0f, 1.05f, 3.2f);

    /// <summary>
    /// Raised from StrikeWall when a recorded scrape begins, with the side and a fixed severity.
    /// </summary>
    public event Action<float, float> WallHit;

    public float Speed => CurrentFrame.Speed;
    public float CurrentSpeed => Speed;
    public float SpeedKmh => Speed * 3.6f;

    /// <summary>Along the road. On a loop it counts on from lap to lap.</summary>
    public float CurrentDistance => CurrentFrame.Distance;

    public (float From, float To) Driven => track.Driven;

    public Vector3 Velocity => moment.Velocity;

    /// <summary>At the finish each stands where its recording ends, give or take a metre: there it counts who came first.</summary>
    public bool IsAheadOf(ReplayActor other)
    {
        // The later clock is held against the earlier arrival, so both cars change to the order of
        // arrival together, even if only one has been moved to the new time. With arrivals at 60
        // and 62 s, the order is settled from 60 s on; arrivals within two and a half steps count
        // as equal, and distance decides.
        bool arrived = MathF.Max(appliedTime, other.appliedTime) >= MathF.Min(ArrivesAt, other.ArrivesAt);
        return arrived && MathF.Abs(ArrivesAt - other.ArrivesAt) > SameArrival
            ? ArrivesAt < other.ArrivesAt
            : CurrentDistance > other.CurrentDistance;
    }

    public float Rpm => CurrentFrame.Rpm;
    public float IdleRpm => data.IdleRpm;
    public float RedlineRpm => data.RedlineRpm;
    public float RevLimiterPulse => CurrentFrame.LimiterPulse;
    public float BoostPercent => (engineAudio?.TurboChargePressure01 ?? 0f) * 100f;
    public int Gear => CurrentFrame.Gear;
    public int GearCount => data.GearCount;
    public NitroController Nitro => car.Nitro;
    public DrivetrainLayout DriveLayout => data.DriveLayout;

    public float Brake => CurrentFrame.Brake;
    public float BurnoutIntensity01 => CurrentFrame.Burnout;
    /// <summary>
    /// The side is dropped: 24 degrees either way gives 0.5, and 48 or more gives 1.
    /// </summary>
    public float DriftFactor => MathF.Min(MathF.Abs(CurrentFrame.DriftAngle) / FullDriftAngle, 1f);
    public float SmoothedSteer => Maths.ClampSigned(CurrentFrame.SteerAngle / FullSteerAngle);
    public bool IsDriftBraking => CurrentFrame.HasFlag(ReplayFrame.DriftBraking);
    public bool IsScraping => CurrentFrame.HasFlag(ReplayFrame.Scraping);
    public float WallContactSide => !IsScraping ? 0f : CurrentFrame.HasFlag(ReplayFrame.ScrapingRight) ? 1f : -1f;
    public bool SlideEffectsActive => playbackSpeed > 0f;

    public float WheelRadius => MathF.Max(data.WheelRadius, 0.01f);
    public WheelController FrontLeftWheel => car.FrontLeftWheel;
    public WheelController FrontRightWheel => car.FrontRightWheel;
    public WheelController RearLeftWheel => car.RearLeftWheel;
    public WheelController RearRightWheel => car.RearRightWheel;

    /// <summary>Level, and of length 1; where the nose points while the car stands.</summary>
    public Vector3 TravelDirection => (moment.Velocity.Flat.LengthSquared() > 1e-6f ? moment.Velocity : Node.Forward).Flat.Normalized();

    public float GameplayFrontFieldOfView
    {
        get
        {
            // In a six-speed car, third gear gives (3 - 1) / (6 - 1) = 0.4. With fewer than two
            // gears there is no range to divide by, so the share is 0.
            float gear = GearCount >= 2 ? Maths.InverseLerp(1f, GearCount, Gear) : 0f;
            // The power keeps the view calm at middling revs: halfway from idle to redline counts
            // as about 0.39 before the smoothing.
            float revs = Maths.SmoothStep(MathF.Pow(Maths.InverseLerp(IdleRpm, RedlineRpm, Rpm), 1.35f));
            float drift = Maths.InverseLerp(8f, 42f, MathF.Abs(CurrentFrame.DriftAngle));
            // With each share at 1 the sum is 90 + 4.5 + 3.5 + 3 = 101, which leaves 3 degrees
            // below the ceiling for heavier weights.
            return MathF.Min(BonnetFov + 4.5f * gear + 3.5f * revs + 3f * drift, WidestBonnetFov);
        }
    }

    public void GetGameplayFrontCameraPose(out Vector3 position, out Quaternion rotation)
    {
        if (carVisuals == null || !carVisuals.TryGetBodyPoseDelta(out Matrix4x4 sway)) sway = Matrix4x4.Identity;
        rotation = Quaternion.CreateFromRotationMatrix(sway).Normalized() * Node.Rotation;
        // The offset is turned with the swaying body and added to the lamps' midpoint. The
        // fallback point is fixed to the node, so the sway has to be applied to it separately.
        position = carVisuals != null && carVisuals.TryGetHeadlightMidpoint(out Vector3 lamps)
            ? lamps + rotation * BonnetFromLamps
            : Vector3.Transform(Node.PointToWorld(UsualBonnet), sway);
    }

    /// <summary>
    /// The velocity of a point on a rigid body: at 1 radian a second, a point 2 m from the axis
    /// gains 2 m/s across its arm.
    /// </summary>
    public Vector3 GetContactPointVelocity(Vector3 worldPoint) =>
        moment.Velocity + Vector3.Cross(moment.AngularVelocity, worldPoint - Node.Position);

    public float GetWheelLateralSlip01(WheelController? wheel)
    {
        // At a standstill TravelDirection falls back to the nose, and front wheels turned by 35
        // degrees would otherwise count as fully sliding.
        if (wheel == null || Speed < LeastSlipSpeed) return 0f;
        Vector3 heading = Turn.About(Node.Up, IsFront(wheel) ? CurrentFrame.SteerAngle : 0f) * Node.Forward;
        // The angle between where the wheel points and where the car goes: 14 degrees gives 14 /
        // 35 = 0.4.
        return MathF.Min(heading.Flat.Angle(TravelDirection) / FullTyreSlipAngle, 1f);
    }

    public float GetWheelDriveSpin01(WheelController? wheel)
    {
        if (wheel == null) return 0f;
        var character = DrivetrainCharacter.For(DriveLayout);
        // Sliding and burnout are not added up: the larger one counts, and is then scaled by the
        // drive share of the wheel's axle.
        float sliding = GetWheelLateralSlip01(wheel) * character.OverspinScale * character.SustainedPowerOverSpinScale;
        float driven = IsFront(wheel) ? character.FrontDriveSpin : character.RearDriveSpin;
        return Maths.Clamp01(driven * MathF.Max(sliding, BurnoutIntensity01));
    }

    bool IsFront(WheelController? wheel) => wheel == FrontLeftWheel || wheel == FrontRightWheel;
}

using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// Forces along the road: drive, brake, rolling resistance. Turning is no tyre force here; the slide steering does that.
public sealed partial class CarController_V2
{
    public const float SlipstreamTopSpeedBonus = 0.04f, SlipstreamBuildSeconds = 1.5f;
    const float frontFriction = 1.2f, rearFriction = 1.75f, rollingResistanceCoefficient = 0.012f;
    const float maxBrakeAcceleration = 20f, frontBrakeBias = 0.65f, brakeReferenceMass = 940f, minimumBrakeForceSpeed = 0.001f;
    const float tyreForceAntiPitch = 0.75f;
    const float aerodynamicDownforce = 1.5f;    // N per (m/s)²
    const float crossfallGravityShare = 0.2f, uphillGravityCompensation = 0.25f;
    const float minimumRaceSpeedKmh = 15f, minimumRaceSpeed = minimumRaceSpeedKmh / KmhPerMps;
    const float squareToWall = 0.98f;    // the cosine of 11 degrees

    bool minimumSpeedArmed;

    /// <summary>What the tyres gave in this step, m/s²; negative under braking.</summary>
    public float AppliedDriveAcceleration { get; private set; }
    public float AppliedBrakeAcceleration { get; private set; }
    public float Slipstream01 { get; private set; }
    public float SlipstreamTopSpeedMultiplier => 1f + SlipstreamTopSpeedBonus * Slipstream01;
    public float FrontAxleSpeed => AxleSpeed(0, 1);
    public float RearAxleSpeed => AxleSpeed(2, 3);

    static float Gravity => Physics.Gravity.Length();

    float BrakeStrength => CalculateBrakeMassMultiplier() * PerformanceProfile.Braking.brakingStrength
        * tune.Braking * EffectiveSurfaceGripMultiplier;

    public void StepSlipstream(bool inTow, float dt) =>
        Slipstream01 = MoveTowards(Slipstream01, inTow ? 1f : 0f, dt / SlipstreamBuildSeconds);

    /// <summary>Takes speed along the road away at once, but never sends the car backwards.</summary>
    public void ApplyForwardSpeedBrake(float speedDrop)
    {
        if (ControlsFrozen || Rigidbody == null || speedDrop <= 0f) return;
        Vector3 forward = RoadOrBodyForward;
        carRigidbody.Velocity -= forward * Clamp(Vector3.Dot(forward, carRigidbody.Velocity), 0f, speedDrop);
    }

    public float CalculateBrakeMassMultiplier() =>
        Clamp(brakeReferenceMass / MathF.Max(Rigidbody?.Mass ?? brakeReferenceMass, minimumDefinitionMass), 0.65f, 1.5f);

    float CalculateUphillGravityCompensation() => Gravity * MathF.Max(roadSlopeSine, 0f) * uphillGravityCompensation;

    void ApplyTyreForces()
    {
        AppliedDriveAcceleration = AppliedBrakeAcceleration = 0f;
        if (GroundedWheelCount == 0) return;

        int driven = CountDrivenGroundedWheels();
        float drivePerWheel = driven == 0 ? 0f : CalculateRequestedDriveAcceleration() * carRigidbody.Mass / driven;
        Vector3 forward = GetControlBodyForward(DesiredControlForward);
        var sum = Vector3.Zero;
        for (int i = 0; i < WheelCount; i++)
            if (struts[i].Grounded) sum += ApplyTyreForce(i, forward, IsDrivenWheel(i) ? drivePerWheel : 0f);

        AppliedDriveAcceleration = Vector3.Dot(forward, sum) / carRigidbody.Mass;
        if (IsBraking && MathF.Abs(ForwardSpeed) > minimumBrakeForceSpeed)
            AppliedBrakeAcceleration = MathF.Max(0f, -Sign(ForwardSpeed) * AppliedDriveAcceleration);
    }

    Vector3 ApplyTyreForce(int index, Vector3 forward, float drive)
    {
        ref var strut = ref struts[index];
        Vector3 point = strut.Hit.Point, normal = strut.Hit.Normal;
        Vector3 rolling = forward.ProjectOnPlane(normal).Normalized();
        bool isFront = index < 2;
        strut.WheelSpeed = Vector3.Dot(rolling, carRigidbody.VelocityAt(point));

        float wanted = drive + CalculateRollingResistanceForce(strut.WheelSpeed, carRigidbody.Mass / GroundedWheelCount)
            + CalculateWheelBrakeForce(strut.WheelSpeed, isFront, CountGroundedWheels(0, 1), CountGroundedWheels(2, 3));
        float grip = (isFront ? frontFriction : rearFriction) * strut.Force * EffectiveSurfaceGripMultiplier;

        // A tuned engine always gives more than the tyres pass on, so what it is good at has to show behind them.
        float pull = drive > 0f ? engineCharacter.PullAt(SpeedKmh) : 1f;
        strut.TyreForce = rolling * (pull * ClampSigned(wanted, grip));

        // Arcade power would rock the car off its driven wheels, so it pushes nearly level with the centre of mass.
        float lever = Vector3.Dot(normal, carRigidbody.WorldCenterOfMass - point);
        carRigidbody.AddForceAt(strut.TyreForce, point + normal * (tyreForceAntiPitch * lever));
        return strut.TyreForce;
    }

    static float CalculateRollingResistanceForce(float wheelLongitudinalSpeed, float supportedMass) =>
        Resist(wheelLongitudinalSpeed, Gravity * rollingResistanceCoefficient) * supportedMass;

    float CalculateWheelBrakeForce(float wheelLongitudinalSpeed, bool isFront, int groundedFrontCount, int groundedRearCount)
    {
        var (own, other) = isFront ? (groundedFrontCount, groundedRearCount) : (groundedRearCount, groundedFrontCount);
        if (EffectiveBrakeInput <= 0f || own == 0) return 0f;
        float axleShare = other == 0 ? 1f : isFront ? frontBrakeBias : 1f - frontBrakeBias;
        float deceleration = CalculatePaceBrakeAuthority() * maxBrakeAcceleration * EffectiveBrakeInput;
        return axleShare / own * Resist(wheelLongitudinalSpeed, deceleration) * carRigidbody.Mass;
    }

    /// <summary>An acceleration against a speed, never more than stops it within the step.</summary>
    static float Resist(float speed, float deceleration) =>
        MathF.Abs(speed) < minimumBrakeForceSpeed ? 0f : -ClampSigned(speed / Time.Step, deceleration);

    void ApplyAerodynamicLoad()
    {
        if (GroundedWheelCount == 0) return;
        Vector3 up = carRigidbody.Rotation.Up;
        carRigidbody.AddForce(-up * (aerodynamicDownforce * carRigidbody.Velocity.ProjectOnPlane(up).LengthSquared()));
    }

    /// <summary>A banked road should not pull a car aside that the thumb holds straight.</summary>
    void ApplyCrossfallCompensation()
    {
        if (!hasRoadBoundaryFrame) return;
        float supported = (float)GroundedWheelCount / WheelCount;
        carRigidbody.AddAcceleration(roadRight * (supported * Gravity * roadCrossSlope * (1f - crossfallGravityShare)));
    }

    /// <summary>Turns the level forces so far into velocity now, so that the rest of the step works with the real speed.</summary>
    void IntegratePlanarContactForces(float deltaTime)
    {
        Vector3 force = carRigidbody.GatheredForce.Flat;
        carRigidbody.AddForce(-force);
        // A held body would keep the speed until its release.
        if (!ControlsFrozen) carRigidbody.Velocity += force * (deltaTime / carRigidbody.Mass);
    }

    /// <summary>A car that races never stands: the player has no way to back out of a corner.</summary>
    void ApplyMinimumRaceSpeed()
    {
        Vector3 velocity = PlanarVelocity;
        float speed = velocity.Length();
        minimumSpeedArmed = !ControlsFrozen && !cinematicDriveActive && (minimumSpeedArmed || speed >= minimumRaceSpeed);
        if (!minimumSpeedArmed || speed >= minimumRaceSpeed || GroundedWheelCount == 0) return;

        // With the nose square to a wall, only the road leads on.
        Vector3 direction = BodyForward;
        if (IsWallScraping && Vector3.Dot(direction, WallContactNormal) < -squareToWall) direction = RoadOrBodyForward;
        else if (speed > 0.5f && Vector3.Dot(velocity, direction) > 0f) direction = velocity / speed;
        carRigidbody.Velocity = (direction * minimumRaceSpeed).WithY(carRigidbody.Velocity.Y);
    }

    float AverageWheelSpeed(int firstIndex, int secondIndex) =>
        (struts[firstIndex].WheelSpeed + struts[secondIndex].WheelSpeed) / Math.Max(CountGroundedWheels(firstIndex, secondIndex), 1);

    /// <summary>How fast an axle's wheels are seen to turn: the driven ones spin through a launch.</summary>
    float AxleSpeed(int firstIndex, int secondIndex)
    {
        float speed = cinematicDriveActive ? cinematicSpeed : AverageWheelSpeed(firstIndex, secondIndex);
        return IsDrivenWheel(firstIndex) ? Lerp(speed, GetGearTopSpeed(MinimumGear), Burnout01) : speed;
    }
}

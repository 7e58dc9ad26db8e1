/*
 * Prepares the car's body once, then runs it through a fixed sequence on each physics step.
 * OnCreate gathers the parts and makes the body dynamic, and OnPhysicsStep calls Simulate only
 * while it stays so. Simulate bounds the body's state and takes inputs before forces are applied,
 * and settles penalties, rewards and observed acceleration towards the end. The stages hand
 * results to each other through shared fields, so moving a call changes which step's values the
 * others see.
 */
using Vantor.Car;

namespace Vantor.Vehicle;

/// <summary>
/// The one vehicle of the game. A body on four ray-cast struts turns steering, accelerator and brake into forces of its own:
/// ground, walls and other cars never reach it through the physics engine. This file holds the order of a step; every
/// stage of it lives in a file named after its concern.
/// </summary>
public sealed partial class CarController_V2 : Component, IVehiclePresentationSource
{
    public const int WheelCount = 4;
    public const int carPhysicsLayer = Layers.CarPhysics, drivingSurfaceLayer = Layers.DrivingSurface, wallLayer = Layers.Wall;
    /// <summary>
    /// These are bit masks, whereas the constants above are layer numbers; the two cannot be
    /// swapped.
    /// </summary>
    public const int groundLayers = 1 << drivingSurfaceLayer, wallLayers = 1 << wallLayer;
    const float centerOfMassY = -0.25f;

    const float maximumYawSpeed = 4f, maximumPitchRollSpeed = 2f;   // rad/s
    const float maximumPlanarPhysicsSpeed = 120f, maximumUpwardPhysicsSpeed = 25f, maximumDownwardPhysicsSpeed = 40f;
    const float maximumDistanceFromLastRoadSample = 25f;
    const float maximumDepthBelowRoad = 1f;     // deeper than this the struts cannot dig the car out
    const float minimumRecoverableBodyUpDot = 0.2f;

    Body carRigidbody;
    float previousPlanarSpeedForAcceleration;
    bool hasPreviousPlanarSpeedForAcceleration;

    /// <summary>
    /// Looked up on first use and still null if the node has no body. Code that reads carRigidbody
    /// directly relies on this property having been read before, as IsSimulated does ahead of
    /// Simulate.
    /// </summary>
    public Body Rigidbody => carRigidbody ??= Node.Get<Body>()!;

    /// <summary>The change of <see cref="ActualSpeed"/> over the last step, m/s².</summary>
    public float LongitudinalAcceleration { get; private set; }

    bool IsSimulated => Rigidbody is { IsKinematic: false };
    Vector3 PlanarVelocity => carRigidbody.Velocity.Flat;

    /// <summary>The body's own rotation; the node shows a pose between two steps.</summary>
    Quaternion BodyRotation => IsSimulated ? carRigidbody.Rotation : Node.Rotation;

    protected override void OnCreate()
    {
        ConfigureNitro();
        wallAssistSensor = Node.Get<CarAssistSystem_V2>();
        IsolateColliders();
        ResolveSuspensionAnchors();
        CachePhysicsAnchorPositions();
        ResolveWallSlideCollisionProxy();
        if (Rigidbody != null) ConfigureBody();
        Node.GetOrAdd<CarTransmissionController_V2>();
        ResetControlTargets();
    }

    protected override void OnEnable() => CarCollisionWorld.Register(this);

    protected override void OnFirstFrame()
    {
        // A definition applied before the first frame is kept; only a car without one takes the
        // current selection.
        if (AppliedDefinition == null) ApplyDefinition(SelectionState.SelectedCar);
    }

    protected override void OnPhysicsStep()
    {
        // A kinematic car skips the step, yet its written-this-step flags must still drop, or they
        // would claim fresh input on a later step.
        if (IsSimulated) Simulate(Time.Step);
        else driveInputsWrittenThisStep = GearWrittenThisStep = false;
    }

    protected override void OnLateFrame() => SettleScriptedIfIdle();

    protected override void OnDisable()
    {
        Nitro.Stop();
        ResetNitroActions();
    }

    void Simulate(float dt)
    {
        // Comes first so that the stages after it do not compute forces from broken or excessive
        // values.
        EnsureBoundedPhysicsState();
        if (wrongWay.IsTooFar) TurnRound();
        TakeInputs();
        CountDownCarContact(dt);
        // Cleared before this step's contacts are recorded; otherwise an old touch would count as
        // a new one.
        WallTouchedThisStep = hasWallContactSampleThisStep = false;
        BeginWallDiagnostics();
        shiftTimer = MathF.Max(0f, shiftTimer - dt);
        UpdatePerformanceState(dt);

        RecoverBuriedSuspensionOrigins();
        ApplySuspension(dt);
        ApplyAirborneGravity();
        UpdateCurvatureSlideSteering(dt);
        ApplyAntiRollBars();
        ApplyTyreForces();

        UpdateNitroDrive(dt);
        ApplyLaunchWindow(dt);
        UpdateRevs(dt);

        ApplyAerodynamicLoad();
        ApplyCrossfallCompensation();
        ApplySideRearWallRecoveryAssist();
        IntegratePlanarContactForces(dt);

        ConsumeCollisionReport(dt);
        UpdateWallContactPenalty(dt);
        UpdateNitroRewards(dt);
        ApplyMinimumRaceSpeed();
        Nitro.EndStep();
        EndWallDiagnostics();
        // Comes last so that it compares the speeds left after the whole step.
        UpdateObservedAcceleration(dt);
    }

    void IsolateColliders()
    {
        // Covers the car layer itself as well, so the engine does not push cars apart either.
        // Triggers keep their own layers below.
        for (int layer = 0; layer < Layers.Count; layer++) Physics.SetLayersCollide(carPhysicsLayer, layer, false);
        foreach (var collider in Node.FindAllInChildren<Collider>())
            if (!collider.IsTrigger) collider.Node.Layer = carPhysicsLayer;
    }

    void ConfigureBody()
    {
        MakeBodyDynamic();
        carRigidbody.MaxAngularSpeed = maximumYawSpeed;
        // Carries an existing freeze over, so configuring the body does not release a car that is
        // being held.
        carRigidbody.Frozen = ControlsFrozen ? FrozenAxes.All : FrozenAxes.None;
        PlaceCenterOfMass();
    }

    void PlaceCenterOfMass() => carRigidbody.CenterOfMass = new(0f, centerOfMassY, PerformanceProfile.Collision.rotationPivotPosition);

    void MakeBodyDynamic()
    {
        carRigidbody.IsKinematic = false;
        carRigidbody.UseGravity = true;
        carRigidbody.DetectCollisions = true;
        carRigidbody.Interpolate = true;
    }

    void EnsureBoundedPhysicsState()
    {
        // A lost body is recovered instead of clamped, because clamping cannot turn NaN back into
        // a number.
        if (IsBodyLost())
        {
            RecoverToRoad();
            return;
        }

        Vector3 velocity = carRigidbody.Velocity, spin = carRigidbody.AngularVelocity;
        float climb = Math.Clamp(velocity.Y, -maximumDownwardPhysicsSpeed, maximumUpwardPhysicsSpeed);
        // Ground speed and vertical speed are limited apart, so a fast fall takes nothing from
        // forward speed: 150 forward and 50 down become 120 and 40.
        carRigidbody.Velocity = velocity.Flat.ClampLength(maximumPlanarPhysicsSpeed).WithY(climb);
        // Pitch and roll share one limit of 2 on their combined length, while yaw has its own of 4
        // either way.
        carRigidbody.AngularVelocity = spin.Flat.ClampLength(maximumPitchRollSpeed).WithY(Maths.ClampSigned(spin.Y, maximumYawSpeed));
    }

    bool IsBodyLost()
    {
        var body = carRigidbody;
        // Has to be tested first: comparisons with NaN are false, so the checks below would pass a
        // broken body as fine.
        if (!(body.Position.IsFinite() && body.Rotation.IsFinite() && body.Velocity.IsFinite() && body.AngularVelocity.IsFinite()))
            return true;
        // An up component under 0.2 means a tilt of more than about 78 degrees.
        if (body.Rotation.Up.Y < minimumRecoverableBodyUpDot) return true;
        // Without a recovery pose there is no point to measure from, so only the two checks above
        // apply.
        if (!hasRoadRecoveryPose) return false;

        Vector3 offset = body.Position - roadRecoverySurfacePoint;
        // Depth is taken along the road's own up direction, so a banked or sloping road is judged
        // correctly. It needs a current road sample, while the 25 m distance check does not.
        bool underRoad = HasRoadSample && Vector3.Dot(offset, roadRecoveryRotation.Up) < -maximumDepthBelowRoad;
        return underRoad || offset.Length() > maximumDistanceFromLastRoadSample;
    }

    void UpdateObservedAcceleration(float dt)
    {
        float speed = ActualSpeed;
        // The first step reports 0, since there is no earlier speed to compare with. After that,
        // 20 to 20.2 m/s in 0.02 s gives 10 m/s².
        LongitudinalAcceleration = hasPreviousPlanarSpeedForAcceleration ? (speed - previousPlanarSpeedForAcceleration) / dt : 0f;
        previousPlanarSpeedForAcceleration = speed;
        hasPreviousPlanarSpeedForAcceleration = true;
    }
}

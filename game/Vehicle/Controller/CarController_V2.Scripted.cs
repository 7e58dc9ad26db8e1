using Vantor.Car;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// A car moved by hand, for cutscenes and stages: it sits on the ground under its wheels and looks and sounds driven.
public sealed partial class CarController_V2
{
    const float ScriptedPitchRollSmoothTime = 0.08f, ScriptedHeightSmoothTime = 0.03f;
    const float SagReleaseRate = 1.5f;
    const float ScriptedGroundProbeAbove = 1.5f, ScriptedGroundProbeLength = 4f;
    const float ScriptedGroundRetryAbove = 4f, ScriptedGroundRetryLength = 8f;
    const float SettleBelowSpeed = 0.3f;

    bool scriptedFitPrimed;
    float scriptedPitch, scriptedPitchVelocity, scriptedRoll, scriptedRollVelocity, scriptedHeight, scriptedHeightVelocity;
    int scriptedDrivenFrame = -1;

    /// <summary>How many metres the air still presses the car down, which it did when the script took it over at speed.</summary>
    float scriptedSag;
    Vector3 scriptedLastPoint, scriptedLastFacing;

    bool cinematicDriveActive;
    float cinematicSpeed, cinematicThrottle;

    public bool ScriptedPoseActive { get; private set; }
    public ScriptedDriveKinematics ScriptedKinematics { get; } = new();

    /// <summary>Metres a second that the road lifts a scripted car, which its velocity leaves out.</summary>
    public float ScriptedClimb { get; private set; }

    /// <summary>
    /// One frame of a scripted drive. A negative speed is measured from the motion; a parked steer of NaN leaves the wheels be.
    /// </summary>
    public void DriveScripted(Vector3 groundPoint, Vector3 facing, float speedMs, float throttle01, float parkedSteer = float.NaN)
    {
        EnterScriptedPose();
        scriptedDrivenFrame = Time.FrameCount;
        Vector3 moved = groundPoint - scriptedLastPoint;
        scriptedLastPoint = groundPoint;
        scriptedLastFacing = facing;

        var motion = ScriptedKinematics;
        facing = FlattenDirection(facing, Node.Forward);
        motion.Step(groundPoint, facing, speedMs, Time.Frame, ScriptedWheelbase(), VisualSteeringLock, parkedSteer);
        if (motion.PrimedThisStep) scriptedFitPrimed = false;
        FitScriptedPose(groundPoint, moved, Turn.Look(facing), Time.Frame, out var position, out var rotation);
        MoveBodyAndNode(position, rotation);

        LateralSpeed = 0f;
        ForwardSpeed = motion.Speed;
        FrontWheelSteerAngle = motion.SteerAngle;
        LongitudinalAcceleration = motion.Acceleration;
        BrakeInput = EffectiveBrakeInput = motion.Brake01;
        SetCinematicDrive(motion.Speed, MathF.Max(motion.Throttle01, throttle01));
    }

    public void CinematicPlaceOnRoad(float distance, float lateral, float speedMs, float throttle01, bool faceBackward = false)
    {
        if (TryGetSurfacePoint(distance, lateral, out var point, out var tangent, out _))
            DriveScripted(point, faceBackward ? -tangent : tangent, MathF.Max(speedMs, 0f), throttle01);
    }

    /// <summary>Lets a car that its script has left standing go on settling, with the throttle closed.</summary>
    public bool SettleScriptedIfIdle()
    {
        bool idle = ScriptedPoseActive && scriptedDrivenFrame >= 0 && scriptedDrivenFrame != Time.FrameCount;
        if (!idle || ScriptedKinematics.Speed >= SettleBelowSpeed) return false;
        DriveScripted(scriptedLastPoint, scriptedLastFacing, 0f, 0f);
        return true;
    }

    public void EnterScriptedPose()
    {
        if (ScriptedPoseActive) return;
        scriptedSag = MathF.Max(0f, Enumerable.Range(0, WheelCount).Average(GetWheelVisualOffset));
        if (!ControlsFrozen) SetFrozen(true);
        ScriptedPoseActive = true;
        scriptedFitPrimed = WallTouchedThisStep = IsWallScraping = false;
        // No step counts these down now, and what sounds would sound for as long as the script lasts.
        AdaptiveCornerDeceleration = shownPaceBrake = carContactHoldTimer = CarRub01 = shiftTimer = 0f;
        ScriptedKinematics.Reset();
        ResetNitroActions();
        Nitro.SetCleanDriving(false);
        EnsureAnchorsResolved();
        if (Rigidbody == null) return;
        carRigidbody.IsKinematic = true;
        carRigidbody.DetectCollisions = carRigidbody.Interpolate = false;
    }

    /// <summary>Hands the car back to the physics. It stays frozen until it is released.</summary>
    public void EndScriptedPose()
    {
        if (!ScriptedPoseActive) return;
        ScriptedPoseActive = HasRoadSample = false;
        wrongWay = default;
        // The last recovery point lies where the script began, which may be a long way back.
        hasRoadRecoveryPose = false;
        if (Rigidbody != null) MakeBodyDynamic();
        // No step may fall into this frame, and the wheels are drawn by what the struts feel.
        for (int i = 0; i < WheelCount; i++) FeelGround(i, Node.Up);
    }

    /// <summary>One frame of the speed, throttle and revs that the engine shows while no physics drives it.</summary>
    public void SetCinematicDrive(float speedMs, float throttle01)
    {
        float dt = MathF.Max(Time.Frame, 0.0001f);
        cinematicDriveActive = true;
        cinematicSpeed = MathF.Max(speedMs, 0f);
        cinematicThrottle = Slew(cinematicThrottle, Clamp01(throttle01), rise: 12f * dt, fall: 4f * dt);
        revs.FollowScript(Clamp01(MathF.Max(cinematicSpeed / 9f, 0.85f * cinematicThrottle)), dt);
    }

    public void ClearCinematicDrive()
    {
        EndScriptedPose();
        cinematicDriveActive = false;
        cinematicThrottle = cinematicSpeed = 0f;
    }

    float ScriptedWheelbase() => MathF.Abs(AxleZ(0) - AxleZ(2));

    float AxleZ(int leftIndex) => (struts[leftIndex].RootLocalPosition.Z + struts[leftIndex + 1].RootLocalPosition.Z) * 0.5f;

    void FitScriptedPose(Vector3 point, Vector3 moved, Quaternion yaw, float dt, out Vector3 position, out Quaternion rotation)
    {
        Span<Vector3> contacts = stackalloc Vector3[WheelCount];
        for (int i = 0; i < WheelCount; i++)
        {
            Vector3 offset = (struts[i].RootLocalPosition * Vector3.Abs(Node.Scale)).Flat;
            contacts[i] = offset.WithY(GroundHeightNear(point + yaw * offset));
        }

        Vector3 along = (contacts[0] + contacts[1] - contacts[2] - contacts[3]) * 0.5f;
        Vector3 across = (contacts[1] + contacts[3] - contacts[0] - contacts[2]) * 0.5f;
        float pitch = -MathF.Atan2(along.Y, MathF.Max(along.Z, 0.5f)) * Rad2Deg;
        float roll = MathF.Atan2(across.Y, MathF.Max(across.X, 0.5f)) * Rad2Deg;
        float height = (contacts[0].Y + contacts[1].Y + contacts[2].Y + contacts[3].Y) / WheelCount;
        float slope = along.Y / MathF.Max(along.Z, 0.5f);
        SmoothScriptedFit(pitch, roll, height, slope * Vector3.Dot(moved, yaw * Vector3.Forward), dt);

        rotation = yaw * Turn.Euler(scriptedPitch, 0f, scriptedRoll);
        scriptedSag = Smooth.Towards(scriptedSag, 0f, SagReleaseRate, dt);
        position = StandOn(point.WithY(scriptedHeight), rotation) - rotation.Up * scriptedSag;
    }

    /// <param name="climb">What the slope alone lifts the car in this frame. Smoothed too, it would float downhill and sink in uphill.</param>
    void SmoothScriptedFit(float pitch, float roll, float height, float climb, float dt)
    {
        if (dt <= 0f || !scriptedFitPrimed)
        {
            scriptedPitch = pitch;
            scriptedRoll = roll;
            scriptedHeight = height;
            scriptedPitchVelocity = scriptedRollVelocity = scriptedHeightVelocity = ScriptedClimb = 0f;
            scriptedFitPrimed = true;
            return;
        }
        scriptedPitch = Smooth.Damp(scriptedPitch, pitch, ref scriptedPitchVelocity, ScriptedPitchRollSmoothTime, dt);
        scriptedRoll = Smooth.Damp(scriptedRoll, roll, ref scriptedRollVelocity, ScriptedPitchRollSmoothTime, dt);
        scriptedHeight = Smooth.Damp(scriptedHeight + climb, height, ref scriptedHeightVelocity, ScriptedHeightSmoothTime, dt);
        ScriptedClimb = climb / dt + scriptedHeightVelocity;
    }

    static float GroundHeightNear(Vector3 point) =>
        TryGetGroundHit(point + Vector3.Up * ScriptedGroundProbeAbove, Vector3.Down, ScriptedGroundProbeLength, out var hit)
        || TryGetGroundHit(point + Vector3.Up * ScriptedGroundRetryAbove, Vector3.Down, ScriptedGroundRetryLength, out hit)
            ? hit.Point.Y
            : point.Y;

    /// <summary>Moves towards a target by one step when rising and by another when falling.</summary>
    static float Slew(float current, float target, float rise, float fall) => MoveTowards(current, target, target > current ? rise : fall);
}

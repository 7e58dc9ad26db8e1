/*
 * Steers, rolls and raises the wheel anchors, from physics in UpdateLiveWheels or from the root's
 * motion in UpdateDisplayWheels. Both smooth the steering in Steer, work out a roll rate for each
 * axle, let Spin write the rotations and let Raise write the heights. Steer comes first because
 * Spin and RollingRates read the smoothed angle. Wheels 0 and 1 are the front pair, and even
 * indices are on the left.
 */
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Look;

// Steers, spins and springs the wheels. Angles are degrees.
public sealed partial class CarVisuals
{
    const float wheelSteerSmoothTime = 0.12f, wheelSteerFollowRate = 240, wheelSteerTargetDeadband = 0.35f;
    const float wheelTravelSmoothTime = 0.04f;
    const float DeepestDroop = 0.3f, SmallestWheelRadius = 0.01f;    // m

    float frontWheelRollAngle, rearWheelRollAngle;
    float smoothedWheelSteerAngle, wheelSteerVelocity, heldWheelSteerTarget;
    float appliedWheelDropLeft, appliedWheelDropRight;
    bool wheelTravelScripted;
    /// <summary>
    /// Null means no earlier position, so the next measurement yields no velocity.
    /// </summary>
    Vector3? prevWheelWorldPosition;
    DriftWheelSpin driftSpin;

    /// <summary>Degrees a second.</summary>
    public float FrontSpinRate { get; private set; }
    public float RearSpinRate { get; private set; }

    static bool IsFront(int wheelIndex) => wheelIndex < 2;

    /// <summary>
    /// Speed over radius is radians a second: 10 m/s on a 0.33 m wheel gives about 1736 degrees a
    /// second. Reversing gives a negative rate.
    /// </summary>
    static float RollingRate(float speed, float radius) => speed / Math.Max(radius, SmallestWheelRadius) * Rad2Deg;

    /// <summary>The wheels turn by the size that they are seen to have, which is not that of the physics.</summary>
    public float DrawnRadius(bool front, float fallback) => wheels[front ? 0 : 2].Radius is > 0 and var radius ? radius : fallback;

    float AppliedWheelDrop(int wheelIndex) => wheelIndex % 2 == 0 ? appliedWheelDropLeft : appliedWheelDropRight;

    void UpdateLiveWheels(float dt)
    {
        if (dt <= 0) return;
        Steer(car.FrontWheelSteerAngle, dt);
        Spin(
            RollingRate(car.FrontAxleSpeed, DrawnRadius(front: true, car.WheelRadius)),
            RollingRate(car.RearAxleSpeed, DrawnRadius(front: false, car.WheelRadius)), dt);

        // True on entering and on leaving a scripted pose, so the wheels jump to the new height
        // and do not glide there.
        bool snapWheelTravel = wheelTravelScripted != car.ScriptedPoseActive;
        wheelTravelScripted = car.ScriptedPoseActive;
        for (int i = 0; i < WheelCount; i++)
        {
            ref var wheel = ref wheels[i];
            // Until the arch envelope is ready, the target itself serves as the upper limit.
            float target = car.GetWheelVisualOffset(i), highest = wheelArchEnvelopeReady ? wheel.ArchClearance : target;
            if (snapWheelTravel) wheel.Travel = new Damped(target);
            wheel.Travel.Toward(target, wheelTravelSmoothTime, dt);
            // Written back into the damped value, so the next step continues from the height that
            // is shown.
            wheel.Travel.Value = SuspensionTravelMath.ClampVisualOffset(wheel.Travel.Value, highest, DeepestDroop);
            Raise(i, wheel.Travel.Value);
        }
    }

    /// <summary>For a car that something else moves: the wheels follow its motion, and play at wheelspin and the handbrake.</summary>
    void UpdateDisplayWheels(float dt)
    {
        const float believableExcess = 20;    // m/s over twice the top speed
        if (dt <= 0) return;
        // A jump of the root looks like enormous speed. With a top speed of 50 m/s, anything above
        // 120 is refused and the car's own velocity is used, as it is when there is no earlier
        // position.
        Vector3 velocity = MeasureVelocity(dt) is { } measured && measured.Length() <= 2 * car.MaxSpeed + believableExcess
            ? measured
            : car.WorldVelocity.Flat;
        Steer(car.VisualFrontWheelSteerAngle, dt);

        var character = car.DriveCharacter;
        // The handbrake's share is taken off the rear rolling rate only. Wheelspin is blended in
        // after that, so power can still turn a braked rear wheel.
        float free = 1 - driftSpin.StepHandbrake(car.DriftState01, car.DriftAngle, character, dt);
        float launch = driftSpin.StepLaunch(car.DriftFactor, car.RaceLaunchBurnout01, character, dt);
        float spinning = DriftWheelSpin.Overspin(character) + RollingRate(Math.Abs(car.TargetSpeed), car.WheelRadius);
        var (front, rear) = RollingRates(velocity, car.WheelRadius);
        // Each axle goes from its rolling rate towards the spinning rate by its drive share:
        // wheelspin 0.5 with share 1 lands halfway, and share 0 leaves the axle rolling with the
        // road.
        Spin(
            Lerp(front, spinning, car.PowerOverWheelspin01 * character.FrontDriveSpin) + character.FrontDriveSpin * launch,
            Lerp(rear * free, spinning, car.PowerOverWheelspin01 * character.RearDriveSpin) + character.RearDriveSpin * launch, dt);

        // Only the wheels on the ditch side drop, by up to 0.16 m, following the same smoothed
        // depth as the body.
        float drop = smoothedDitchDepth * ditchMaxWheelDrop;
        (appliedWheelDropLeft, appliedWheelDropRight) = ditchVisualSide > 0 ? (0f, drop) : (drop, 0f);
        for (int i = 0; i < WheelCount; i++) Raise(i, -AppliedWheelDrop(i));
    }

    Vector3? MeasureVelocity(float dt)
    {
        // Also moves the stored position on, so a second call in the same frame would measure no
        // travel. Callers make sure that dt is above 0.
        Vector3? travel = Node.Position - prevWheelWorldPosition;
        prevWheelWorldPosition = Node.Position;
        return travel?.Flat / dt;
    }

    (float Front, float Rear) RollingRates(Vector3 velocity, float radius)
    {
        // Only motion along a wheel's own heading rolls it: at 10 m/s straight ahead with 20
        // degrees of steer, the front rolls at about 9.4 m/s. A purely sideways slide leaves the
        // rear still.
        Vector3 ahead = Node.Forward.Flat.NormalizedOr(Vector3.Forward), steered = Turn.AboutUp(smoothedWheelSteerAngle) * ahead;
        return (RollingRate(Vector3.Dot(velocity, steered), DrawnRadius(front: true, radius)),
            RollingRate(Vector3.Dot(velocity, ahead), DrawnRadius(front: false, radius)));
    }

    void Steer(float target, float dt)
    {
        if (!float.IsFinite(target) || !IsUsableStep(dt)) return;
        // Small changes are ignored to stop jitter: with 10 held, 10.3 is dropped and 10.4 is
        // taken. Exactly 0 is accepted at once, so the wheels can come fully straight.
        if (target == 0 || Math.Abs(target - heldWheelSteerTarget) > wheelSteerTargetDeadband) heldWheelSteerTarget = target;
        smoothedWheelSteerAngle = Smooth.Damp(
            smoothedWheelSteerAngle, heldWheelSteerTarget, ref wheelSteerVelocity, wheelSteerSmoothTime, dt, wheelSteerFollowRate);
    }

    void Spin(float frontRate, float rearRate, float dt)
    {
        (FrontSpinRate, RearSpinRate) = (frontRate, rearRate);
        // Wrapped to one turn, because an ever-growing angle would lose float precision.
        frontWheelRollAngle = Repeat(frontWheelRollAngle + frontRate * dt, 360);
        rearWheelRollAngle = Repeat(rearWheelRollAngle + rearRate * dt, 360);
        for (int i = 0; i < WheelCount; i++)
        {
            if (WheelAt(i) is not { } wheel) continue;
            var (steer, angle) = IsFront(i) ? (smoothedWheelSteerAngle, frontWheelRollAngle) : (0, rearWheelRollAngle);

            // An anchor that is mounted the other way round must turn the other way to roll forwards.
            Quaternion rest = wheels[i].RestRotation, roll = Turn.AboutRight(angle * Sign(rest.Right.X));
            // The roll acts first, in the wheel's own axes, then the mounting, then the steer
            // about the upright axis. In another order the steering axis would turn with the
            // wheel.
            wheel.Anchor.LocalRotation = Turn.AboutUp(steer) * rest * roll;
            wheel.ApplyBrakeCounterRoll(roll);
        }
    }

    /// <summary>
    /// Set from the rest position each time, so offsets do not add up over frames.
    /// </summary>
    void Raise(int wheelIndex, float metres) =>
        WheelAt(wheelIndex)?.Anchor.LocalPosition = wheels[wheelIndex].RestPosition + Vector3.Up * metres;
}

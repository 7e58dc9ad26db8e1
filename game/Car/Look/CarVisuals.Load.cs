/*
 * Turns the movement of the root into the accelerations that lean and pitch the body, and into the
 * public cornering load. UpdateCorneringLoad gathers frame time until there is enough to measure,
 * then hands one velocity to UpdateBodyAcceleration and FollowPath. The previous position,
 * direction and velocity carry over between measurements; null means no history, so a fresh start
 * or a teleport causes no jolt.
 */
namespace Vantor.Car.Look;

// What the body feels is measured from how the root moves, so that it works the same for cars without physics.
public sealed partial class CarVisuals
{
    const float minSpeedForCorneringLoad = 1.5f;                // m/s
    const float maxPathYawRate = 200;                           // degrees a second
    const float maximumPresentationTravelPerFrame = 250;        // m; more is a teleport
    const float maximumBodySpeedForAcceleration = 90;           // m/s
    const float maximumBodyAcceleration = 40;                   // m/s²

    /// <summary>Seconds. A car moves evenly between two physics steps, so the short frames of a slow motion are measured together.</summary>
    const float leastMeasuredTime = 0.7f * Time.Step;

    [Authored] float bodyAccelerationResponse = 8, corneringLeanResponse = 14;

    Vector3? previousTravelPosition, previousTravelDirection, previousTravelVelocity;
    Vector3 smoothedBodyAcceleration;
    float smoothedLateralAcceleration, bodyLateralAcceleration, bodyForwardAcceleration;
    float unmeasuredTime;
    uint teleportRevision;

    /// <summary>In m/s², positive while the path turns right.</summary>
    public float CorneringLoad => smoothedLateralAcceleration;

    void UpdateCorneringLoad(float dt)
    {
        if (!IsUsableStep(dt)) return;
        // Stands before the time check, so a teleport clears the history even in a frame too short
        // to measure.
        if (Car is { } driven && driven.TeleportRevision != teleportRevision)
        {
            teleportRevision = driven.TeleportRevision;
            previousTravelPosition = previousTravelDirection = previousTravelVelocity = null;
            (smoothedBodyAcceleration, smoothedLateralAcceleration) = (Vector3.Zero, 0f);
        }
        // From here dt is the time since the last measurement. Frames of 0.3 physics steps add up
        // to 0.3, 0.6 and 0.9, and the third one measures over 0.9.
        dt = unmeasuredTime += dt;
        if (dt < leastMeasuredTime) return;
        unmeasuredTime = 0f;

        Vector3 position = Node.Position;
        Vector3? previous = previousTravelPosition;
        previousTravelPosition = position.IsFinite() ? position : null;
        // The first finite position only sets a starting point. One that is not finite goes on to
        // the check below, which clears the history.
        if (previous == null && position.IsFinite()) return;

        Vector3 travel = position - previous.GetValueOrDefault(), velocity = travel.Flat / dt;
        if (!travel.IsFinite() || travel.Length() > maximumPresentationTravelPerFrame || !float.IsFinite(velocity.Length()))
        {
            (previousTravelVelocity, previousTravelDirection, smoothedLateralAcceleration) = (null, null, 0);
            return;
        }
        UpdateBodyAcceleration(velocity, dt);
        FollowPath(velocity, dt);
    }

    void FollowPath(Vector3 velocity, float dt)
    {
        float speed = velocity.Length(), pathYawRate = 0;
        Vector3? before = previousTravelDirection;
        // Below this speed the direction is dropped and the load fades to 0, since tiny movements
        // give no steady heading.
        previousTravelDirection = speed < minSpeedForCorneringLoad ? null : velocity / speed;
        if (previousTravelDirection is { } direction)
        {
            // With no earlier direction there is no turn to measure, so the load is held for this
            // round.
            if (before == null) return;
            pathYawRate = Maths.ClampSigned(before.Value.SignedAngle(direction, Vector3.Up) / dt, maxPathYawRate);
        }
        // Speed times yaw rate in radians: 20 m/s at 30 degrees a second gives about 10.5 m/s².
        float load = speed * pathYawRate * Maths.Deg2Rad;
        smoothedLateralAcceleration = Smooth.Towards(smoothedLateralAcceleration, load, corneringLeanResponse, dt);
    }

    void UpdateBodyAcceleration(Vector3 velocity, float dt)
    {
        bool isPlausible = velocity.Length() <= maximumBodySpeedForAcceleration;
        Vector3 measured = isPlausible && previousTravelVelocity is { } before ? (velocity - before) / dt : Vector3.Zero;
        // Written as a negation so that NaN is dropped too. Excess is discarded and not clamped:
        // 10 to 12 m/s in 0.02 s would be 100 m/s², and counts as 0.
        if (!(measured.Length() <= maximumBodyAcceleration)) measured = Vector3.Zero;
        previousTravelVelocity = isPlausible ? velocity : null;

        smoothedBodyAcceleration = Smooth.Towards(smoothedBodyAcceleration, measured, bodyAccelerationResponse, dt);
        // Smoothing is done in world space and split along the car's present axes afterwards, so a
        // turning car does not drag old sideways load along.
        bodyLateralAcceleration = Vector3.Dot(smoothedBodyAcceleration, Node.Right.Flat.Normalized());
        bodyForwardAcceleration = Vector3.Dot(smoothedBodyAcceleration, Node.Forward.Flat.Normalized());
    }

    static bool IsUsableStep(float dt) => dt > 0 && float.IsFinite(dt);
}

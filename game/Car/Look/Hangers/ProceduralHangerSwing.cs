/*
 * Drives the node's local rotation from the motion of its parent, the anchor. Each late frame
 * compares the anchor's pose with the last one, works out velocity, acceleration and turning, and
 * lets pitch and roll follow them smoothly on top of restRotation. Initialize must find a parent
 * first; until then nothing swings.
 */
namespace Vantor.Car.Look;

/// <summary>Swings a hanger back in the wind and out in a bend, by how its hook moves. Angles are degrees.</summary>
public sealed class ProceduralHangerSwing : Component
{
    const float LongestStep = 0.05f, ShortestStep = 0.0001f;
    const float HardestAcceleration = 35;    // m/s²
    const float SwingsPerSecond = 8;

    [Authored] float smoothTime = 0.14f, maximumAngle = 24;
    [Authored] float accelerationResponse = 0.85f, speedResponse = 0.18f, yawResponse = 0.45f;
    [Authored] float teleportDistance = 4;

    Node anchor;
    Quaternion restRotation = Quaternion.Identity, lastRotation;
    Vector3 lastPosition, lastVelocity;
    float pitch, roll, pitchVelocity, rollVelocity;
    bool initialized;

    protected override int Order => HookOrder.Presentation + 2;

    public void Initialize()
    {
        (anchor, restRotation) = (Node.Parent!, Node.LocalRotation);
        initialized = anchor != null;
        ResetMotion();
    }

    /// <summary>
    /// The present swing is kept on top of the new rest pose, so moving a hanger does not jolt it.
    /// </summary>
    public void SetRestRotation(Quaternion rotation)
    {
        restRotation = rotation;
        Node.LocalRotation = initialized ? rotation * Turn.Euler(pitch, 0, roll) : rotation;
    }

    public void ResetMotion()
    {
        Node.LocalRotation = restRotation;
        pitch = 0;
        roll = 0;
        pitchVelocity = 0;
        rollVelocity = 0;
        lastVelocity = Vector3.Zero;
        // Starting from the anchor's present pose keeps the next frame from seeing a jump as
        // speed.
        if (anchor != null) (lastPosition, lastRotation) = (anchor.Position, anchor.Rotation);
    }

    protected override void OnEnable() => Initialize();

    protected override void OnDisable()
    {
        // Enabling reads the local rotation as the rest pose, so a swung pose left here would
        // become the new rest.
        if (initialized) Node.LocalRotation = restRotation;
        initialized = false;
    }

    protected override void OnLateFrame()
    {
        if (!initialized || !anchor.IsAlive()) Initialize();
        float dt = Math.Min(Time.Frame, LongestStep);
        // A frame with almost no time, as in a pause, would make the divisions by dt explode.
        if (!initialized || dt <= ShortestStep) return;

        Vector3 travel = anchor.Position - lastPosition;
        if (travel.Length() > teleportDistance) ResetMotion();
        else Swing(travel / dt, dt);
    }

    void Swing(Vector3 velocity, float dt)
    {
        Vector3 acceleration = ((velocity - lastVelocity) / dt).ClampLength(HardestAcceleration);
        // In the anchor's axes, a steady 20 m/s straight along its Z adds 20 * 0.18 = 3.6 degrees
        // of pitch.
        Vector3 push = anchor.DirectionToLocal(acceleration * accelerationResponse + velocity * speedResponse);
        // Wraps the angle to the short way round, so a turn of 350 degrees counts as -10.
        float turned = Maths.DeltaAngle(0, Turn.ToAxisAngle(anchor.Rotation * lastRotation.Inverted(), out Vector3 axis));
        float yawRate = turned * Vector3.Dot(axis, anchor.Up) / dt;

        pitch = Follow(pitch, push.Z, ref pitchVelocity, dt);
        roll = Follow(roll, -(push.X + yawResponse * yawRate * 0.01f), ref rollVelocity, dt);
        Node.LocalRotation = restRotation * Turn.Euler(pitch, 0, roll);
        (lastPosition, lastRotation, lastVelocity) = (anchor.Position, anchor.Rotation, velocity);
    }

    /// <summary>
    /// The target is held within 24 degrees either way, and the angle moves by at most 24 * 8 = 192
    /// degrees a second.
    /// </summary>
    float Follow(float angle, float target, ref float rate, float dt) =>
        Smooth.DampAngle(angle, Maths.ClampSigned(target, maximumAngle), ref rate, smoothTime, dt, maximumAngle * SwingsPerSecond);
}

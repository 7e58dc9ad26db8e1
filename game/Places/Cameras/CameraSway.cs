namespace Vantor.Places;

/// <summary>The small look round that a drag gives a still shot. It stiffens as it goes, and partly stays when let go.</summary>
public sealed class CameraSway
{
    const float NearestPivot = 0.8f, FarthestPivot = 8f, RestAngle = 0.001f, RestSpeed = 0.01f;

    public float maximumYaw = 14f, maximumPitchUp = 8f, maximumPitchDown = 2f, restPortion = 0.6f;
    public float yawPerScreen = 40f, pitchPerScreen = 20f, followSharpness = 14f, returnTime = 0.3f;

    // x is the yaw and y the pitch, in degrees.
    Vector2 raw, offset, rest, velocity;
    bool dragging;

    public bool IsActive => dragging || offset != Vector2.Zero;
    public float Yaw => offset.X;

    public static float SoftLimit(float raw, float max) => max <= 0f ? 0f : max * MathF.Tanh(raw / max);

    public static float InverseSoftLimit(float value, float max) =>
        max <= 0f ? 0f : max * MathF.Atanh(Maths.ClampSigned(value / max, 0.999f));

    public void Drag(Vector2 deltaScreenFraction)
    {
        if (!dragging) raw = new Vector2(InverseSoftLimit(offset.X, maximumYaw), InverseSoftLimit(offset.Y, PitchLimit(offset.Y)));
        (dragging, velocity) = (true, Vector2.Zero);
        raw += deltaScreenFraction * new Vector2(yawPerScreen, -pitchPerScreen);
    }

    public void Release()
    {
        if (!dragging) return;
        dragging = false;
        float kept = Maths.Clamp01(restPortion);
        rest = Vector2.Clamp(offset, new Vector2(-maximumYaw, -maximumPitchDown) * kept, new Vector2(maximumYaw, maximumPitchUp) * kept);
    }

    /// <summary>Eases back to the shot.</summary>
    public void ReturnHome() => (dragging, rest) = (false, Vector2.Zero);

    /// <summary>Jumps back to the shot.</summary>
    public void Clear()
    {
        dragging = false;
        raw = offset = rest = velocity = Vector2.Zero;
    }

    /// <returns>Whether the offset may have changed.</returns>
    public bool Tick(float deltaTime)
    {
        if (dragging)
        {
            var wanted = new Vector2(SoftLimit(raw.X, maximumYaw), SoftLimit(raw.Y, PitchLimit(raw.Y)));
            offset = Smooth.Towards(offset, wanted, MathF.Max(followSharpness, 1f), deltaTime);
            return true;
        }
        if (offset == rest) return false;
        offset = Smooth.Damp(offset, rest, ref velocity, MathF.Max(returnTime, 0.01f), deltaTime);
        if (Vector2.Distance(offset, rest) < RestAngle && velocity.Length() < RestSpeed) (offset, velocity) = (rest, Vector2.Zero);
        return true;
    }

    /// <summary>Swings a shot round the point of its line of sight that is as far away as the focus.</summary>
    public void Compose(Vector3 basePosition, Quaternion baseRotation, Vector3 focus, out Vector3 position, out Quaternion rotation)
    {
        (position, rotation) = (basePosition, baseRotation);
        if (offset == Vector2.Zero) return;
        float depth = Maths.Clamp(Vector3.Dot(focus - basePosition, baseRotation.Forward), NearestPivot, FarthestPivot);
        Vector3 pivot = basePosition + baseRotation.Forward * depth;
        Quaternion swing = Turn.AboutUp(offset.X) * Turn.About(baseRotation.Right, offset.Y);
        (position, rotation) = (pivot + swing * (basePosition - pivot), swing * baseRotation);
    }

    float PitchLimit(float pitch) => pitch >= 0f ? maximumPitchUp : maximumPitchDown;
}

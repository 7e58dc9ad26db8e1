namespace Vantor.Places;

/// <summary>The small look round that a drag gives a still shot. It stiffens as it goes, and partly stays when let go.</summary>
public sealed class CameraSway
{
    const float NearestPivot = 0.8f, FarthestPivot = 8f, RestAngle = 0.001f;

    public float maximumYaw = 14f, maximumPitchUp = 8f, maximumPitchDown = 2f, restPortion = 0.6f;
    public float yawPerScreen = 40f, pitchPerScreen = 20f, followSharpness = 14f, returnTime = 0.3f;

    // x is the yaw and y the pitch, in degrees. The view always follows what is wanted of it, so that it does not stop dead when let go.
    Vector2 _raw, _wanted, _offset, _rest, _velocity;
    bool _dragging;

    public bool IsActive => _dragging || _offset != Vector2.Zero;
    public float Yaw => _offset.X;

    public static float SoftLimit(float raw, float max) => max <= 0f ? 0f : max * MathF.Tanh(raw / max);

    public static float InverseSoftLimit(float value, float max) =>
        max <= 0f ? 0f : max * MathF.Atanh(Maths.ClampSigned(value / max, 0.999f));

    public void Drag(Vector2 deltaScreenFraction)
    {
        if (!_dragging) _raw = new Vector2(InverseSoftLimit(_offset.X, maximumYaw), InverseSoftLimit(_offset.Y, PitchLimit(_offset.Y)));
        (_dragging, _velocity) = (true, Vector2.Zero);
        _raw += deltaScreenFraction * new Vector2(yawPerScreen, -pitchPerScreen);
    }

    public void Release()
    {
        if (!_dragging) return;
        _dragging = false;
        float kept = Maths.Clamp01(restPortion);
        _rest = Vector2.Clamp(_wanted, new Vector2(-maximumYaw, -maximumPitchDown) * kept, new Vector2(maximumYaw, maximumPitchUp) * kept);
    }

    /// <summary>Eases back to the shot.</summary>
    public void ReturnHome() => (_dragging, _rest) = (false, Vector2.Zero);

    /// <summary>Jumps back to the shot.</summary>
    public void Clear()
    {
        _dragging = false;
        _raw = _wanted = _offset = _rest = _velocity = Vector2.Zero;
    }

    /// <returns>Whether the offset may have changed.</returns>
    public bool Tick(float deltaTime)
    {
        if (!_dragging && _offset == _rest) return false;
        _wanted = _dragging
            ? new Vector2(SoftLimit(_raw.X, maximumYaw), SoftLimit(_raw.Y, PitchLimit(_raw.Y)))
            : Smooth.Damp(_wanted, _rest, ref _velocity, MathF.Max(returnTime, 0.01f), deltaTime);
        _offset = Smooth.Towards(_offset, _wanted, MathF.Max(followSharpness, 1f), deltaTime);
        bool rests = !_dragging && Vector2.Distance(_wanted, _rest) < RestAngle && Vector2.Distance(_offset, _rest) < RestAngle;
        if (rests) (_wanted, _offset, _velocity) = (_rest, _rest, Vector2.Zero);
        return true;
    }

    /// <summary>Swings a shot round the point of its line of sight that is as far away as the focus.</summary>
    public void Compose(Vector3 basePosition, Quaternion baseRotation, Vector3 focus, out Vector3 position, out Quaternion rotation)
    {
        (position, rotation) = (basePosition, baseRotation);
        if (_offset == Vector2.Zero) return;
        float depth = Maths.Clamp(Vector3.Dot(focus - basePosition, baseRotation.Forward), NearestPivot, FarthestPivot);
        Vector3 pivot = basePosition + baseRotation.Forward * depth;
        Quaternion swing = Turn.AboutUp(_offset.X) * Turn.About(baseRotation.Right, _offset.Y);
        (position, rotation) = (pivot + swing * (basePosition - pivot), swing * baseRotation);
    }

    float PitchLimit(float pitch) => pitch >= 0f ? maximumPitchUp : maximumPitchDown;
}

namespace Vantor.Places;

/// <summary>From where a camera looks at what it circles: a heading and an elevation, in degrees.</summary>
public record struct OrbitAngles(float Yaw, float Pitch)
{
    /// <summary>From the centre towards the camera.</summary>
    public readonly Vector3 Direction => Turn.Euler(-Pitch, Yaw, 0f).Forward;

    public static OrbitAngles Of(Vector3 offset) =>
        new(Turn.Heading(offset), MathF.Asin(Maths.ClampSigned(offset.Normalized().Y)) * Maths.Rad2Deg);

    /// <summary>A share of the way to other angles, the short way round.</summary>
    public readonly OrbitAngles Towards(OrbitAngles target, float share) =>
        new(Yaw + Maths.DeltaAngle(Yaw, target.Yaw) * share, Maths.Lerp(Pitch, target.Pitch, share));
}

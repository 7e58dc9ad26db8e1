namespace Vantor.Engine;

/// <summary>
/// Rotations, in degrees. A positive turn about up is clockwise from above, about right it lowers the nose, about forward it
/// raises the right side. The product a * b applies b first.
/// </summary>
public static class Turn
{
    public static Quaternion AboutUp(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, degrees * Maths.Deg2Rad);

    public static Quaternion AboutRight(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitX, degrees * Maths.Deg2Rad);

    public static Quaternion AboutForward(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitZ, degrees * Maths.Deg2Rad);

    /// <summary>The axis may have any length; without one there is no turn.</summary>
    public static Quaternion About(Vector3 axis, float degrees)
    {
        axis = axis.Normalized();
        return axis == Vector3.Zero ? Quaternion.Identity : Quaternion.CreateFromAxisAngle(axis, degrees * Maths.Deg2Rad);
    }

    /// <summary>Turns about z, then x, then y.</summary>
    public static Quaternion Euler(float x, float y, float z) =>
        Quaternion.CreateFromYawPitchRoll(y * Maths.Deg2Rad, x * Maths.Deg2Rad, z * Maths.Deg2Rad);

    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    /// <summary>The angles for <see cref="Euler(Vector3)"/>, each in 0..360. Looking straight up or down, z is 0.</summary>
    public static Vector3 ToEuler(Quaternion rotation)
    {
        var m = Matrix4x4.CreateFromQuaternion(rotation.Normalized());
        float level = MathF.Sqrt(m.M31 * m.M31 + m.M33 * m.M33);
        float pitch = Positive(MathF.Atan2(-m.M32, level));
        if (level < 1e-4f) return new(pitch, Positive(MathF.Atan2(-m.M13, m.M11)), 0f);
        return new(pitch, Positive(MathF.Atan2(m.M31, m.M33)), Positive(MathF.Atan2(m.M12, m.M22)));
    }

    /// <summary>The heading of a direction on the ground, in -180..180: 0 along z, 90 along x.</summary>
    public static float Heading(Vector3 direction) => MathF.Atan2(direction.X, direction.Z) * Maths.Rad2Deg;

    public static Quaternion Look(Vector3 forward) => Look(forward, Vector3.UnitY);

    /// <summary>Points z along forward, with y as near to up as it can be.</summary>
    public static Quaternion Look(Vector3 forward, Vector3 up)
    {
        forward = forward.Normalized();
        if (forward == Vector3.Zero) return Quaternion.Identity;
        var right = Vector3.Cross(up, forward).Normalized();
        if (right == Vector3.Zero) return FromTo(Vector3.UnitZ, forward);
        up = Vector3.Cross(forward, right);
        var axes = Matrix4x4.Create(new Vector4(right, 0f), new Vector4(up, 0f), new Vector4(forward, 0f), Vector4.UnitW);
        return Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(axes));
    }

    /// <summary>The shortest rotation that takes one direction to another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        from = from.Normalized();
        to = to.Normalized();
        if (from == Vector3.Zero || to == Vector3.Zero) return Quaternion.Identity;
        var halfway = (from + to).Normalized();
        if (halfway == Vector3.Zero) return new(from.AnyPerpendicular(), 0f);
        return Quaternion.Normalize(new(Vector3.Cross(from, halfway), Vector3.Dot(from, halfway)));
    }

    public static Quaternion Slerp(Quaternion from, Quaternion to, float t) => SlerpUnclamped(from, to, Maths.Clamp01(t));

    public static Quaternion SlerpUnclamped(Quaternion from, Quaternion to, float t) => Quaternion.Slerp(from, to, t).Normalized();

    /// <summary>The angle between two rotations, in 0..180.</summary>
    public static float Angle(Quaternion a, Quaternion b) => ToAxisAngle(Quaternion.Conjugate(a) * b, out _);

    /// <summary>The short way round: gives the angle in 0..180 and its axis, which is x where there is no turn.</summary>
    public static float ToAxisAngle(Quaternion rotation, out Vector3 axis)
    {
        var scaledAxis = new Vector3(rotation.X, rotation.Y, rotation.Z) * Maths.Sign(rotation.W);
        float sine = scaledAxis.Length();
        axis = sine > 1e-12f ? scaledAxis / sine : Vector3.UnitX;
        return 2f * MathF.Atan2(sine, MathF.Abs(rotation.W)) * Maths.Rad2Deg;
    }

    static float Positive(float radians)
    {
        // Rounding noise just below zero must not read as a full turn.
        const float Noise = 1e-4f;
        float degrees = radians * Maths.Rad2Deg;
        return degrees < -Noise ? degrees + 360f : MathF.Max(degrees, 0f);
    }
}

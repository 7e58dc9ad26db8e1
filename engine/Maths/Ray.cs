namespace Vantor.Engine;

/// <summary>A half line. Its direction has unit length, or is zero when none was given.</summary>
public readonly struct Ray(Vector3 origin, Vector3 direction)
{
    public readonly Vector3 Origin = origin;
    public readonly Vector3 Direction = direction.Normalized();

    public Vector3 PointAt(float distance) => Origin + Direction * distance;

    /// <summary>Whether the ray meets a plane, from either side, and how far along.</summary>
    public bool HitsPlane(Vector3 point, Vector3 normal, out float distance)
    {
        float approach = Vector3.Dot(Direction, normal);
        distance = approach == 0f ? 0f : Vector3.Dot(point - Origin, normal) / approach;
        return distance > 0f;
    }

    /// <summary>One over each part of a direction, kept finite so that box tests never multiply zero by infinity.</summary>
    internal static Vector3 Reciprocal(Vector3 direction) =>
        Vector3.One / Vector3.CopySign(Vector3.MaxNative(Vector3.Abs(direction), new(1e-20f)), direction);
}

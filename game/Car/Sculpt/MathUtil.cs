namespace Vantor.BodySculpt;

public static class MathUtil
{
    const float ShortestSegmentSquared = 1e-8f;

    /// <summary>1 at no distance, falling smoothly to 0 at the radius.</summary>
    public static float Falloff(float distance, float radius) => Maths.SmoothStep(Maths.Clamp01(1 - distance / Math.Max(radius, .0001f)));

    /// <summary>The same place or movement on the other side of the car.</summary>
    public static Vector3 Mirror(Vector3 v) => v.WithX(-v.X);

    /// <param name="t">Where on the segment the point is nearest to it, 0 to 1.</param>
    public static float SegmentDistanceSquared(Vector2 point, Vector2 a, Vector2 b, out float t)
    {
        Vector2 along = b - a;
        float squared = along.LengthSquared();
        t = squared <= ShortestSegmentSquared ? 0 : Maths.Clamp01(Vector2.Dot(point - a, along) / squared);
        return Vector2.DistanceSquared(point, a + along * t);
    }
}

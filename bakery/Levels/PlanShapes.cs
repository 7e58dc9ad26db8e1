namespace Vantor.Bakery.Levels;

/// <summary>Segments and polygons seen from above.</summary>
public static class PlanShapes
{
    /// <summary>Squared distance from a point to the segment from a to b.</summary>
    public static float SegmentDistanceSq(Vector2 p, Vector2 a, Vector2 b)
    {
        Vector2 step = b - a;
        float lengthSq = step.LengthSquared();
        float t = lengthSq <= 1e-8f ? 0f : Math.Clamp(Vector2.Dot(p - a, step) / lengthSq, 0f, 1f);
        return Vector2.DistanceSquared(p, a + step * t);
    }

    /// <summary>Squared distance from a point to the nearest edge of a closed outline.</summary>
    public static float OutlineDistanceSq(ReadOnlySpan<Vector2> outline, Vector2 p)
    {
        float nearest = float.MaxValue;
        for (int i = 0, j = outline.Length - 1; i < outline.Length; j = i++)
            nearest = MathF.Min(nearest, SegmentDistanceSq(p, outline[j], outline[i]));
        return nearest;
    }

    /// <summary>Even-odd test of a point against a closed outline.</summary>
    public static bool Contains(ReadOnlySpan<Vector2> outline, Vector2 p)
    {
        bool inside = false;
        for (int i = 0, j = outline.Length - 1; i < outline.Length; j = i++)
            inside ^= Crosses(outline[i], outline[j], p);
        return inside;
    }

    public static bool Contains(ReadOnlySpan<Vector3> outline, Vector2 p)
    {
        bool inside = false;
        for (int i = 0, j = outline.Length - 1; i < outline.Length; j = i++)
            inside ^= Crosses(outline[i].XZ, outline[j].XZ, p);
        return inside;
    }

    static bool Crosses(Vector2 a, Vector2 b, Vector2 p) =>
        p.Y < b.Y != p.Y < a.Y && p.X < a.X + (p.Y - a.Y) * (b.X - a.X) / (b.Y - a.Y);
}

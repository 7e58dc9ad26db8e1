namespace Vantor.Engine.UI;

/// <summary>What rectangles and matrices need on a flat screen.</summary>
public static class FlatGeometry
{
    /// <summary>The matrix as it acts on points with z = 0, seen from the front.</summary>
    public static Matrix3x2 Flattened(this in Matrix4x4 m) => new(m.M11, m.M12, m.M21, m.M22, m.M41, m.M42);

    /// <summary>The upright box around the transformed rectangle.</summary>
    public static Rect Transformed(this Rect rect, in Matrix3x2 matrix)
    {
        var size = Vector2.Abs(matrix.X * rect.Width) + Vector2.Abs(matrix.Y * rect.Height);
        return Rect.FromCenter(Vector2.Transform(rect.Center, matrix), size);
    }

    /// <summary>Smaller by insets in the order left, bottom, right, top.</summary>
    public static Rect Inset(this Rect rect, Vector4 insets) =>
        new(rect.X + insets.X, rect.Y + insets.Y, rect.Width - insets.X - insets.Z, rect.Height - insets.Y - insets.W);

    /// <summary>The largest size of this width over height that fits inside.</summary>
    public static Vector2 FitAspect(this Vector2 room, float aspect) => new Vector2(aspect, 1f) * Math.Min(room.X / aspect, room.Y);

    /// <summary>The smallest size of this width over height that covers it.</summary>
    public static Vector2 CoverAspect(this Vector2 room, float aspect) => new Vector2(aspect, 1f) * Math.Max(room.X / aspect, room.Y);
}

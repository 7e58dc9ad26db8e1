namespace Vantor.UI.Widgets;

/// <summary>
/// A line through authored points, or a stretch of it: a rail, a bracket, a pointer's tip. Each point is a share of the rect and an
/// offset from there, so that its ends can follow the rect's edges while its bends keep their size.
/// </summary>
public sealed class PathLine : Graphic
{
    const int SmoothSteps = 8;

    [Authored] Vector4[] points = [];

    // 0 fills the points as a convex outline, anticlockwise.
    [Authored] float width = 3f;
    [Authored] bool smooth;
    [Authored] float from, to = 1f;

    protected override void BuildMesh(UiMesh mesh)
    {
        if (points.Length < 2) return;
        Span<Vector2> path = stackalloc Vector2[(points.Length - 1) * (smooth ? SmoothSteps : 1) + 1];
        for (int i = 0; i < path.Length; i++)
            path[i] = smooth ? OnCurve(i / SmoothSteps, i % SmoothSteps / (float)SmoothSteps) : Point(i);

        int first = Maths.RoundToInt(Maths.Clamp01(from) * (path.Length - 1));
        int last = Maths.RoundToInt(Maths.Clamp01(to) * (path.Length - 1));
        if (width <= 0f) mesh.Fill(path, Color);
        else if (last > first) mesh.Stroke(path[first..(last + 1)], width, Color);
    }

    Vector2 Point(int index)
    {
        var point = points[Math.Clamp(index, 0, points.Length - 1)];
        return Rect.Local.PointAt(point.AsVector2()) + new Vector2(point.Z, point.W);
    }

    Vector2 OnCurve(int index, float t)
    {
        Vector2 start = Point(index), end = Point(index + 1);
        Vector2 leaving = (end - Point(index - 1)) / 2f, arriving = (Point(index + 2) - start) / 2f;
        return new Vector2(
            Maths.Hermite(start.X, leaving.X, end.X, arriving.X, t),
            Maths.Hermite(start.Y, leaving.Y, end.Y, arriving.Y, t));
    }
}

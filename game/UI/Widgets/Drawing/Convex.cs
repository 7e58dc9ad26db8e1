using System.Runtime.CompilerServices;

namespace Vantor.UI.Widgets;

/// <summary>A small convex polygon, anticlockwise, that lives on the stack: the outlines of plates and slabs, and slices of them.</summary>
public struct Convex
{
    const int Capacity = 14;

    Corners corners;
    int count;

    [UnscopedRef] public readonly ReadOnlySpan<Vector2> Points => ((ReadOnlySpan<Vector2>)corners)[..count];

    /// <summary>A rectangle with its corners cut at 45 degrees; the cuts run clockwise from the top left.</summary>
    public static Convex Cut(Rect rect, Vector4 cuts)
    {
        Span<Vector2> points = stackalloc Vector2[8];
        UiVectorMesh.ChamferedRect(rect, Vector4.Min(cuts, new Vector4(Math.Min(rect.Width, rect.Height) / 2f)), points);
        return Of(points);
    }

    /// <summary>A parallelogram inside the rectangle that leans like the titles, with its two sharp corners cut.</summary>
    public static Convex Leaning(Rect rect, float cut = 0f)
    {
        float shift = Math.Min(rect.Height * Text.Lean, rect.Width);
        return Of(
        [
            new(rect.XMin + cut, rect.YMin), new(rect.XMax - shift, rect.YMin), new(rect.XMax - cut * Text.Lean, rect.YMax - cut),
            new(rect.XMax - cut, rect.YMax), new(rect.XMin + shift, rect.YMax), new(rect.XMin + cut * Text.Lean, rect.YMin + cut),
        ]);
    }

    public static Convex Of(ReadOnlySpan<Vector2> points)
    {
        var shape = new Convex();
        foreach (var point in points)
            shape.Add(point);
        return shape;
    }

    /// <summary>The part on the side of a line through the point that the normal points to.</summary>
    public readonly Convex Towards(Vector2 normal, Vector2 point)
    {
        var kept = new Convex();
        for (int i = 0; i < count; i++)
        {
            Vector2 from = corners[i], to = corners[(i + 1) % count];
            float start = Vector2.Dot(from - point, normal), end = Vector2.Dot(to - point, normal);
            if (start >= 0f) kept.Add(from);
            if (start >= 0f != end >= 0f) kept.Add(Vector2.Lerp(from, to, start / (start - end)));
        }
        return kept;
    }

    public readonly Convex Above(float y) => Towards(Vector2.UnitY, new Vector2(0f, y));

    public readonly Convex Below(float y) => Towards(-Vector2.UnitY, new Vector2(0f, y));

    /// <summary>The part inside a strip of this width that rises from a point and moves right by the lean.</summary>
    public readonly Convex Strip(Vector2 foot, float width, float lean) =>
        Towards(new Vector2(1f, -lean), foot).Towards(new Vector2(-1f, lean), foot + new Vector2(width, 0f));

    void Add(Vector2 point)
    {
        if (count > 0 && (IsSame(point, corners[count - 1]) || IsSame(point, corners[0]))) return;
        corners[count++] = point;
    }

    static bool IsSame(Vector2 a, Vector2 b) => Vector2.DistanceSquared(a, b) < 1e-4f;

    [InlineArray(Capacity)]
    struct Corners
    {
        Vector2 first;
    }
}

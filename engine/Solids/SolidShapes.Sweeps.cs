namespace Vantor.Engine;

public static partial class SolidShapes
{
    /// <summary>
    /// Draws an outline along a path and closes the ends. It starts with x to the right and y up, and never twists. The taper is its
    /// size at the end as a share of that at the start. A path whose last point is its first makes a ring.
    /// </summary>
    public static SolidShape Sweep(Vector2[] outline, Vector3[] path, float taper = 1f)
    {
        List<Vector3[]> rings = RingsAlong(Outlines.Anticlockwise(outline), path, taper);
        return IsRing(path) ? Sleeve(rings) : Closed(rings);
    }

    /// <summary>A round rod along a path or, given the thickness of a wall, a pipe with open ends.</summary>
    public static SolidShape Tube(Vector3[] path, float radius, int sides = 12, float wall = 0f, float taper = 1f)
    {
        if (wall <= 0f || wall >= radius || IsRing(path)) return Sweep(Outlines.Circle(radius, sides), path, taper);
        List<Vector3[]> outside = RingsAlong(Outlines.Circle(radius, sides), path, taper);
        List<Vector3[]> inside = RingsAlong(Outlines.Circle(radius - wall, sides), path, taper);
        inside.Reverse();
        return Sleeve(outside).Add(Sleeve([outside[^1], .. inside, outside[0]]));
    }

    static bool IsRing(Vector3[] path) => path.Length > 2 && path[0].Approximately(path[^1]);

    static List<Vector3[]> RingsAlong(Vector2[] outline, Vector3[] path, float taper)
    {
        Vector3[] legs = [.. path.Zip(path.Skip(1), (from, to) => to - from)];
        float length = legs.Sum(leg => leg.Length()), travelled = 0f;
        Quaternion frame = Turn.Look(IsRing(path) ? legs[^1] : legs[0]);
        var rings = new List<Vector3[]>();
        for (int i = 0; i < path.Length; i++)
        {
            Vector3 arriving = frame.Forward;
            Vector3 leaving = (i < legs.Length ? legs[i] : IsRing(path) ? legs[0] : arriving).NormalizedOr(arriving);
            float size = Maths.Remap(travelled, 0f, length, 1f, taper);
            rings.Add([.. outline.Select(point => path[i] + Mitred(frame * new Vector3(point * size, 0f), arriving, leaving))]);
            frame = Turn.FromTo(arriving, leaving) * frame;
            if (i < legs.Length) travelled += legs[i].Length();
        }
        if (IsRing(path)) rings[^1] = rings[0];
        return rings;
    }

    // Sliding each point along the path into the plane that halves the bend keeps the full thickness through it.
    static Vector3 Mitred(Vector3 offset, Vector3 arriving, Vector3 leaving)
    {
        Vector3 halfway = arriving + leaving;
        return offset - arriving * (Vector3.Dot(offset, halfway) / MathF.Max(Vector3.Dot(arriving, halfway), 0.1f));
    }
}

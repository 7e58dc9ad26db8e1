namespace Vantor.Engine;

/// <summary>Work on the lines that shapes are made from. An outline is closed by itself: its first point is not repeated.</summary>
public static class Outlines
{
    const float DegreesPerFilletStep = 22.5f;

    public static Vector2[] Circle(float radius, int sides) =>
        [.. Enumerable.Range(0, sides).Select(side => Vector2.FromAngle(360f * side / sides) * radius)];

    public static Vector2[] Rectangle(Vector2 size) =>
        [size * -0.5f, size * new Vector2(0.5f, -0.5f), size * 0.5f, size * new Vector2(-0.5f, 0.5f)];

    /// <summary>Positive when the outline runs anticlockwise.</summary>
    public static float Area(Vector2[] outline) =>
        outline.Select((point, i) => point.PerpDot(outline[(i + 1) % outline.Length])).Sum() * 0.5f;

    public static Vector2[] Anticlockwise(Vector2[] outline) => Area(outline) >= 0f ? outline : [.. Enumerable.Reverse(outline)];

    /// <summary>Moves every edge of an anticlockwise outline inwards.</summary>
    public static Vector2[] Inset(Vector2[] outline, float distance) => [.. outline.Select((point, i) =>
    {
        Vector2 before = (point - outline[Maths.Wrap(i - 1, outline.Length)]).Normalized().Perpendicular;
        Vector2 after = (outline[(i + 1) % outline.Length] - point).Normalized().Perpendicular;
        return point + (before + after) * (distance / MathF.Max(1f + Vector2.Dot(before, after), 0.25f));
    })];

    /// <summary>Rounds each corner of a line by its radius, or by as much as there is room for.</summary>
    public static Vector3[] Rounded(Vector3[] points, float[] radii, bool closed)
    {
        var rounded = new List<Vector3>();
        bool IsRound(int i) => radii[i] > 0f && (closed || (i > 0 && i < points.Length - 1));
        float Room(int i, int neighbour) => Vector3.Distance(points[i], points[neighbour]) * (IsRound(neighbour) ? 0.5f : 1f);
        for (int i = 0; i < points.Length; i++)
        {
            (int before, int after) = (Maths.Wrap(i - 1, points.Length), (i + 1) % points.Length);
            float room = MathF.Min(Room(i, before), Room(i, after));
            rounded.AddRange(IsRound(i) ? Fillet(points[before], points[i], points[after], radii[i], room) : [points[i]]);
        }
        Vector3[] distinct = [.. rounded.Where((point, i) => i == 0 || !point.Approximately(rounded[i - 1]))];
        return closed && distinct.Length > 1 && distinct[0].Approximately(distinct[^1]) ? distinct[..^1] : distinct;
    }

    /// <summary>Indices of triangles that fill an outline and run the same way round as it does.</summary>
    public static List<int> Triangulate(Vector2[] outline)
    {
        float sense = Maths.Sign(Area(outline));
        List<int> left = [.. Enumerable.Range(0, outline.Length)], triangles = [];
        while (left.Count >= 3)
        {
            // An outline that crosses itself may have no ear; any corner will then do.
            int ear = Enumerable.Range(0, left.Count).FirstOrDefault(i => IsEar(outline, left, i, sense));
            triangles.AddRange(left[Maths.Wrap(ear - 1, left.Count)], left[ear], left[(ear + 1) % left.Count]);
            left.RemoveAt(ear);
        }
        return triangles;
    }

    static bool IsEar(Vector2[] outline, List<int> left, int i, float sense)
    {
        Vector2 Corner(int place) => outline[left[Maths.Wrap(place, left.Count)]];
        (Vector2 a, Vector2 b, Vector2 c) = (Corner(i - 1), Corner(i), Corner(i + 1));
        float Side(Vector2 from, Vector2 to, Vector2 point) => (to - from).PerpDot(point - from) * sense;
        bool Inside(Vector2 p) => p != a && p != b && p != c && Side(a, b, p) >= 0f && Side(b, c, p) >= 0f && Side(c, a, p) >= 0f;
        return Side(a, b, c) > 0f && !left.Exists(index => Inside(outline[index]));
    }

    static IEnumerable<Vector3> Fillet(Vector3 before, Vector3 corner, Vector3 after, float radius, float room)
    {
        (Vector3 arriving, Vector3 leaving) = ((corner - before).Normalized(), (after - corner).Normalized());
        float turn = arriving.Angle(leaving);
        if (turn is < 1f or > 179f) return [corner];
        float tangent = MathF.Tan(turn * 0.5f * Maths.Deg2Rad);
        float setBack = MathF.Min(radius * tangent, room);
        Vector3 axis = Vector3.Cross(arriving, leaving).Normalized();
        Vector3 spoke = Vector3.Cross(arriving, axis) * (setBack / tangent);
        Vector3 centre = corner - arriving * setBack - spoke;
        int steps = Maths.CeilToInt(turn / DegreesPerFilletStep - 0.01f);
        return Enumerable.Range(0, steps + 1).Select(step => centre + Turn.About(axis, turn * step / steps) * spoke);
    }
}

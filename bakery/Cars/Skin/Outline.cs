/*
 * Turns rounded polygons, read from statements or built as boxes and ovals, into loops of points
 * that cut a skin. The constructor settles the winding first and rounds the corners second,
 * because the outward side of an edge follows from the winding. CutFrom then splits the skin's
 * faces along one side after another and keeps those whose centre lies inside. Grown builds a new
 * shape from the corners as they were before rounding.
 */
using Vantor.Car.Effects;

namespace Vantor.Bakery.Cars;

/// <summary>A closed shape in a chart, convex or not, with rounded corners.</summary>
public sealed class Outline
{
    /// <summary>
    /// On a circle the flat sides run at most 1 - cos(180/28 degrees), or .63% of the radius,
    /// inside the true curve.
    /// </summary>
    const int DiscSides = 28;

    readonly (Vector2 Place, float Rounding)[] corners;

    /// <param name="corners">Each with the metres that its rounding reaches along both of its sides.</param>
    public Outline(IEnumerable<(Vector2 Place, float Rounding)> corners)
    {
        this.corners = [.. corners];
        // Twice the signed area. A negative sum means the opposite winding, and reversing the
        // corners keeps Outwards pointing out of the shape.
        float area = this.corners.Select((corner, i) => corner.Place.PerpDot(Corner(i + 1))).Sum();
        if (area < 0) Array.Reverse(this.corners);
        Points = [.. this.corners.SelectMany((_, i) => Rounded(i))];
        // Aggregate throws on an empty loop, so a shape needs at least one corner.
        Min = Points.Aggregate(Vector2.Min);
        Max = Points.Aggregate(Vector2.Max);
    }

    public Vector2[] Points { get; }
    public Vector2 Min { get; }
    public Vector2 Max { get; }
    public Vector2 Size => Max - Min;
    public Vector2 Centre => (Min + Max) / 2;

    /// <summary>
    /// The outlines of a statement: a disc, an oval in a box, a box by two corners, or a polygon; repeated when it says "times".
    /// </summary>
    /// <param name="discUnit">The metres that a disc's radius of 1 stands for.</param>
    public static List<Outline> Read(CarStatement statement, Func<double, double, Vector2> toChart, float discUnit = 1)
    {
        var points = statement.Points();
        if (points.Count == 0) throw statement.Error("an outline needs points such as .2,.5");
        double[] step = statement.Numbers("step", 0, 0);
        // The step is added before toChart, so it counts in the statement's units: step .1,0 with
        // times 3 shifts the copies by 0, .1 and .2.
        return [.. Enumerable.Range(0, (int)statement.Number("times", 1)).Select(copy =>
            ReadOne(statement, points, (x, y) => toChart(x + step[0] * copy, y + step[1] * copy), discUnit))];
    }

    public static Outline Box(Vector2 min, Vector2 max, float rounding) =>
        new([(min, rounding), (new(max.X, min.Y), rounding), (max, rounding), (new(min.X, max.Y), rounding)]);

    public static Outline Oval(Vector2 centre, Vector2 radii) => new(Enumerable.Range(0, DiscSides).Select(i =>
        (centre + radii * Vector2.FromAngle(360f * i / DiscSides), 0f)));

    /// <summary>The same shape with every side moved outwards.</summary>
    public Outline Grown(float by) => new(corners.Select((corner, i) =>
    {
        Vector2 before = Outwards(Corner(i - 1), corner.Place), after = Outwards(corner.Place, Corner(i + 1));
        // At a box's corner the normals sum to (1, 1) and the divisor is 1, so both sides move by
        // exactly the distance. The floor of .25 keeps the tip of a thin spike within 2.83 times
        // the distance.
        var mitre = (before + after) / Math.Max(.25f, 1 + Vector2.Dot(before, after));
        return (corner.Place + mitre * by, corner.Rounding > 0 ? Math.Max(0, corner.Rounding + by) : 0);
    }));

    /// <summary>
    /// Compares bounding boxes only, and boxes that just touch count as overlapping.
    /// </summary>
    public bool Overlaps(Vector2 min, Vector2 max) => min.X <= Max.X && max.X >= Min.X && min.Y <= Max.Y && max.Y >= Min.Y;

    public float Distance(Vector2 point) => CarLightGlowShapeUtility.PolygonDistance(point, Points);

    /// <summary>Divides the skin along this outline and selects the faces inside it.</summary>
    public List<SkinFace> CutFrom(Skin skin, Chart chart, Func<SkinFace, bool> allowed = null)
    {
        var known = new Dictionary<SkinVertex, Vector2>();
        Vector2 Place(SkinVertex vertex) => known.TryGetValue(vertex, out var place) ? place : known[vertex] = chart.Of(vertex);
        bool Touches(SkinFace face, Vector2 min, Vector2 max)
        {
            Vector2 a = Place(face.Corners[0]), b = Place(face.Corners[1]), c = Place(face.Corners[2]);
            Vector2 low = Vector2.Min(a, Vector2.Min(b, c)), high = Vector2.Max(a, Vector2.Max(b, c));
            return low.X <= max.X && high.X >= min.X && low.Y <= max.Y && high.Y >= min.Y;
        }

        // A coarse choice by bounding box. Divide appends the new halves to this list, which works
        // only while it is the faces' latest selection.
        var faces = skin.Select(face => chart.Covers(face) && allowed?.Invoke(face) != false && Touches(face, Min, Max));
        for (int i = 0; i < Points.Length; i++)
        {
            Vector2 from = Points[i], to = Points[(i + 1) % Points.Length], outwards = Outwards(from, to);
            // The field is zero along the side's endless line, so only faces near the side itself
            // are divided. The margin gives the box of a level or upright side some width.
            Vector2 min = Vector2.Min(from, to) - new Vector2(1e-4f), max = Vector2.Max(from, to) + new Vector2(1e-4f);
            skin.Divide(faces, vertex => Vector2.Dot(chart.Of(vertex) - from, outwards), face => Touches(face, min, max));
        }
        return Skin.Select(faces, face => Distance((Place(face.Corners[0]) + Place(face.Corners[1]) + Place(face.Corners[2])) / 3) < 0);
    }

    static Outline ReadOne(CarStatement statement, List<double[]> points, Func<double, double, Vector2> toChart, float discUnit)
    {
        var first = toChart(points[0][0], points[0][1]);
        if (statement.Has("disc")) return Oval(first, new Vector2((float)statement.Number("disc", 0) * discUnit));
        if (points.Count < 2) throw statement.Error("an outline needs two points or more");

        var second = toChart(points[1][0], points[1][1]);
        if (statement.Has("oval")) return Oval((first + second) / 2, Vector2.Abs(second - first) / 2);
        float rounding = (float)statement.Number("r", 0);
        if (points.Count == 2) return Box(first, second, rounding);
        // A third number in a point replaces r for that corner alone.
        return new Outline(points.Select(point => (toChart(point[0], point[1]), point.Length > 2 ? (float)point[2] : rounding)));
    }

    Vector2 Corner(int index) => corners[(index + corners.Length) % corners.Length].Place;

    IEnumerable<Vector2> Rounded(int index)
    {
        var (corner, rounding) = corners[index];
        if (rounding <= 0) return [corner];
        // A rounding takes at most .49 of a side, so those at its two ends cannot meet.
        Vector2 Towards(Vector2 other) => Vector2.Lerp(corner, other, Math.Min(.49f, rounding / Vector2.Distance(corner, other)));
        Vector2 from = Towards(Corner(index - 1)), to = Towards(Corner(index + 1));
        // A rounding of .01 gives 2 steps, .04 gives 5, and .13 or more gives 10.
        int steps = Math.Clamp((int)(MathF.Sqrt(rounding) * 28), 2, 10);
        return Profile.Divide(0, 1, steps)
            .Select(t => Vector2.Lerp(Vector2.Lerp(from, corner, (float)t), Vector2.Lerp(corner, to, (float)t), (float)t));
    }

    static Vector2 Outwards(Vector2 from, Vector2 to) => (from - to).Perpendicular.Normalized();
}

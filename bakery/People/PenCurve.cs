namespace Vantor.Bakery.People;

/// <summary>A written point. A corner breaks the curve; a lifted pen leaves the run after it without outline.</summary>
readonly record struct Knot(Vector2 At, float Width, bool Corner, bool PenUp);

/// <summary>A smooth run from corner to corner as short straight steps, with the written widths carried along.</summary>
sealed partial class PenCurve
{
    public readonly List<Vector2> Points = [];
    public readonly List<float> Widths = [];
    public bool PenUp, Loop;
    float[] distances;

    public float Length => Distances[^1];

    float[] Distances
    {
        get
        {
            if (distances != null) return distances;
            distances = new float[Points.Count];
            for (int i = 1; i < Points.Count; i++) distances[i] = distances[i - 1] + Vector2.Distance(Points[i - 1], Points[i]);
            return distances;
        }
    }

    (int Index, float Share) Find(float t)
    {
        float wanted = Math.Clamp(t, 0, 1) * Length;
        int i = Array.BinarySearch(distances, wanted);
        i = Math.Clamp(i < 0 ? ~i - 1 : i, 0, Points.Count - 2);
        return (i, (wanted - distances[i]) / Math.Max(1e-6f, distances[i + 1] - distances[i]));
    }

    /// <summary>The point at the share t of the length.</summary>
    public Vector2 At(float t)
    {
        var (i, s) = Find(t);
        return Vector2.Lerp(Points[i], Points[i + 1], s);
    }

    public float WidthAt(float t)
    {
        var (i, s) = Find(t);
        return float.Lerp(Widths[i], Widths[i + 1], s);
    }

    /// <summary>The unit vector to the right of the way of travel, as seen on the page.</summary>
    public Vector2 Side(float t)
    {
        float step = Math.Min(.2f, 1.5f / Math.Max(Length, 1e-3f));
        Vector2 way = At(t + step) - At(t - step);
        return way == Vector2.Zero ? Vector2.UnitY : Vector2.Normalize(new(-way.Y, way.X));
    }

    /// <summary>The outline of the strip between two sideways offsets, each a function of t.</summary>
    public List<Vector2> Strip(Func<float, float> left, Func<float, float> right, float from = 0, float to = 1, bool roundEnds = false)
    {
        int steps = Math.Clamp((int)(Length * (to - from) / 2), 10, 240);
        var outline = new List<Vector2>(2 * steps + 16);
        for (int i = 0; i <= steps; i++) Add(float.Lerp(from, to, (float)i / steps), left);
        if (roundEnds) Cap(to, 1);
        for (int i = steps; i >= 0; i--) Add(float.Lerp(from, to, (float)i / steps), right);
        if (roundEnds) Cap(from, -1);
        return outline;

        void Add(float t, Func<float, float> offset) => outline.Add(At(t) + Side(t) * offset(t));

        void Cap(float t, int sign)
        {
            Vector2 side = Side(t) * (right(t) - left(t)) / 2 * sign, ahead = new(side.Y, -side.X);
            Vector2 middle = At(t) + Side(t) * (right(t) + left(t)) / 2;
            for (int i = 1; i < 8; i++) outline.Add(middle - side * MathF.Cos(i * MathF.PI / 8) + ahead * MathF.Sin(i * MathF.PI / 8));
        }
    }

    public List<Vector2> Ribbon(Func<float, float> width, float from = 0, float to = 1, bool roundEnds = true) =>
        Strip(t => -width(t) / 2, t => width(t) / 2, from, to, roundEnds);

    public static IEnumerable<Vector2> Circle(int steps) =>
        Enumerable.Range(0, steps).Select(i => new Vector2(MathF.Cos(i * MathF.Tau / steps), MathF.Sin(i * MathF.Tau / steps)));

    public static PenCurve Of(IEnumerable<Vector2> points, bool loop = false)
    {
        var curve = new PenCurve { Loop = loop };
        curve.Points.AddRange(points);
        if (loop) curve.Points.Add(curve.Points[0]);
        curve.Widths.AddRange(curve.Points.Select(_ => 1f));
        return curve;
    }
}

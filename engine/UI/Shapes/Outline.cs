namespace Vantor.Engine.UI;

/// <summary>A flat shape as closed polygons, filled by the non-zero rule: a letter, or one colour of an icon.</summary>
public sealed class Outline
{
    public static readonly Outline Empty = new([]);

    public Outline(Vector2[][] contours)
    {
        Contours = contours;
        var points = contours.SelectMany(contour => contour).DefaultIfEmpty().ToArray();
        Min = points.Aggregate(Vector2.Min);
        Max = points.Aggregate(Vector2.Max);
    }

    public Vector2[][] Contours { get; }
    public Vector2 Min { get; }
    public Vector2 Max { get; }
    public bool IsEmpty => Contours.Length == 0;

    public Outline Transformed(Matrix3x2 matrix) =>
        new([.. Contours.Select(contour => contour.Select(point => Vector2.Transform(point, matrix)).ToArray())]);

    /// <summary>How much of each pixel of a grid at the origin the shape covers, 0 to 1, in rows of growing y.</summary>
    public float[] Coverage(int width, int height)
    {
        const int LinesPerPixel = 8;
        var coverage = new float[width * height];
        var spans = new List<(float From, float To)>();
        int end = Math.Min(height, (int)MathF.Ceiling(Max.Y)) * LinesPerPixel;
        for (int line = Math.Max(0, (int)Min.Y) * LinesPerPixel; line < end; line++)
        {
            FindSpans((line + 0.5f) / LinesPerPixel, spans);
            var row = coverage.AsSpan(line / LinesPerPixel * width, width);
            foreach (var (from, to) in spans)
            {
                for (int x = Math.Max(0, (int)from); x < width && x < to; x++)
                    row[x] += Math.Max(0f, Math.Min(to, x + 1) - Math.Max(from, x)) / LinesPerPixel;
            }
        }
        return coverage;
    }

    /// <summary>The exact distance from each pixel's middle to the edge, positive inside, in rows of growing y.</summary>
    public float[] SignedDistances(int width, int height)
    {
        var distances = new float[width * height];
        var spans = new List<(float From, float To)>();
        for (int y = 0; y < height; y++)
        {
            var row = distances.AsSpan(y * width, width);
            for (int x = 0; x < width; x++)
                row[x] = -DistanceToEdge(new Vector2(x + 0.5f, y + 0.5f));

            FindSpans(y + 0.5f, spans);
            foreach (var (from, to) in spans)
            {
                for (int x = Math.Max(0, (int)MathF.Ceiling(from - 0.5f)); x < width && x + 0.5f < to; x++)
                    row[x] = Math.Abs(row[x]);
            }
        }
        return distances;
    }

    float DistanceToEdge(Vector2 point)
    {
        float nearest = float.MaxValue;
        foreach (var contour in Contours)
        {
            var from = contour[^1];
            foreach (var to in contour)
            {
                Vector2 edge = to - from, offset = point - from;
                float along = Math.Clamp(Vector2.Dot(offset, edge) / Math.Max(edge.LengthSquared(), 1e-12f), 0f, 1f);
                nearest = Math.Min(nearest, (offset - edge * along).LengthSquared());
                from = to;
            }
        }
        return MathF.Sqrt(nearest);
    }

    void FindSpans(float y, List<(float From, float To)> spans)
    {
        var crossings = new List<(float X, int Turn)>();
        foreach (var contour in Contours)
        {
            var from = contour[^1];
            foreach (var to in contour)
            {
                if (from.Y <= y != to.Y <= y)
                    crossings.Add((from.X + (y - from.Y) / (to.Y - from.Y) * (to.X - from.X), to.Y > from.Y ? 1 : -1));
                from = to;
            }
        }
        crossings.Sort();

        spans.Clear();
        int winding = 0;
        float start = 0f;
        foreach (var (x, turn) in crossings)
        {
            if (winding == 0) start = x;
            winding += turn;
            if (winding == 0) spans.Add((start, x));
        }
    }
}

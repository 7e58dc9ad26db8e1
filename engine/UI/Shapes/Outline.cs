/*
 * Tells, for a shape made of polygons, how much of each pixel it covers or how far each pixel's
 * middle lies from its border. The constructor turns the contours into directed edges, and
 * FindSpans cuts these with a horizontal line to find which stretches of x are inside. Coverage
 * adds up many such lines. SignedDistances takes its signs from them and its lengths from the
 * pieces of edge that Rim keeps.
 */
namespace Vantor.Engine.UI;

/// <summary>A flat shape as closed polygons, filled by the non-zero rule: a letter, or one colour of an icon.</summary>
public sealed class Outline
{
    public static readonly Outline Empty = new([]);

    readonly (Vector2 From, Vector2 To)[] edges;

    public Outline(Vector2[][] contours)
    {
        // The arrays are kept, not copied, while edges and bounds are worked out once here, so the
        // points must not change afterwards.
        Contours = contours;
        // The first point is joined to the last, which closes the contour. FindSpans needs the
        // direction of each edge for its count.
        edges = [.. contours.SelectMany(contour => contour.Select((to, i) => (contour[i > 0 ? i - 1 : ^1], to)))];
        // Aggregate throws on an empty sequence, so an outline without points gets a single (0, 0)
        // as its bounds.
        var points = contours.SelectMany(contour => contour).DefaultIfEmpty().ToArray();
        Min = points.Aggregate(Vector2.Min);
        Max = points.Aggregate(Vector2.Max);
    }

    public Vector2[][] Contours { get; }
    public Vector2 Min { get; }
    public Vector2 Max { get; }
    public bool IsEmpty => Contours.Length == 0;

    /// <summary>
    /// A mirroring matrix reverses all contours alike, which leaves a non-zero fill as it was.
    /// </summary>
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
                // Across x the cover is exact: a span from 1.25 to 3.5 adds 0.75, 1 and 0.5
                // eighths to pixels 1, 2 and 3.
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
        var rim = Rim();
        var spans = new List<(float From, float To)>();
        for (int y = 0; y < height; y++)
        {
            var row = distances.AsSpan(y * width, width);
            // Each pixel starts as outside, and the spans below flip those whose middle they hold.
            for (int x = 0; x < width; x++)
                row[x] = -DistanceTo(rim, new Vector2(x + 0.5f, y + 0.5f));

            FindSpans(y + 0.5f, spans);
            foreach (var (from, to) in spans)
            {
                // Starts at the first middle that is not left of the span: 1.25 to 3.5 takes
                // pixels 1 and 2, as 3.5 itself is past the end.
                for (int x = Math.Max(0, (int)MathF.Ceiling(from - 0.5f)); x < width && x + 0.5f < to; x++)
                    row[x] = Math.Abs(row[x]);
            }
        }
        return distances;
    }

    // Contours may overlap, as the stems and the bar of an A do: what of an edge lies inside the shape bounds nothing.
    List<(Vector2 From, Vector2 To)> Rim()
    {
        const float Beside = 0.01f;
        var rim = new List<(Vector2 From, Vector2 To)>();
        var spans = new List<(float From, float To)>();
        foreach (var (from, to) in edges)
        {
            Vector2 edge = to - from, side = new Vector2(-edge.Y, edge.X).Normalized() * Beside;
            // Cut wherever another edge meets it, so that one test at the middle of a piece
            // answers for the whole piece.
            float[] cuts = [0f, .. edges.Select(other => Crossing(from, edge, other.From, other.To - other.From)).OfType<float>().Order(), 1f];
            for (int i = 1; i < cuts.Length; i++)
            {
                var middle = from + edge * ((cuts[i - 1] + cuts[i]) / 2f);
                if (Holds(middle + side) != Holds(middle - side)) rim.Add((from + edge * cuts[i - 1], from + edge * cuts[i]));
            }
        }
        return rim;

        bool Holds(Vector2 point)
        {
            FindSpans(point.Y, spans);
            return spans.Exists(span => span.From < point.X && point.X < span.To);
        }
    }

    /// <summary>The share of the first edge at which the second one crosses it.</summary>
    static float? Crossing(Vector2 from, Vector2 edge, Vector2 otherFrom, Vector2 other)
    {
        // Parallel edges, and an edge against itself, make this 0; the shares become infinite or
        // NaN and fail the range checks. The first edge's own ends are left out because Rim adds 0
        // and 1 itself.
        float turn = edge.PerpDot(other);
        float share = (otherFrom - from).PerpDot(other) / turn, otherShare = (otherFrom - from).PerpDot(edge) / turn;
        return share is > 0f and < 1f && otherShare is >= 0f and <= 1f ? share : null;
    }

    static float DistanceTo(List<(Vector2 From, Vector2 To)> rim, Vector2 point)
    {
        float nearest = float.MaxValue;
        foreach (var (from, to) in rim)
        {
            Vector2 edge = to - from, offset = point - from;
            // The clamp makes an end point the nearest beyond the piece, and the floor prevents 0
            // / 0 on a piece without length.
            float along = Math.Clamp(Vector2.Dot(offset, edge) / Math.Max(edge.LengthSquared(), 1e-12f), 0f, 1f);
            nearest = Math.Min(nearest, (offset - edge * along).LengthSquared());
        }
        return MathF.Sqrt(nearest);
    }

    /// <summary>
    /// Replaces what is in the list with the inside stretches at this y, in growing x.
    /// </summary>
    void FindSpans(float y, List<(float From, float To)> spans)
    {
        var crossings = new List<(float X, int Turn)>();
        foreach (var (from, to) in edges)
        {
            // An end exactly on the line counts with the smaller y. A contour passing through a
            // corner is thus crossed once, and a horizontal edge never, which would divide by
            // zero.
            if (from.Y <= y != to.Y <= y)
                crossings.Add((from.X + (y - from.Y) / (to.Y - from.Y) * (to.X - from.X), to.Y > from.Y ? 1 : -1));
        }
        crossings.Sort();

        spans.Clear();
        int winding = 0;
        float start = 0f;
        foreach (var (x, turn) in crossings)
        {
            // Upward crossings at 0 and 2 and downward ones at 3 and 5 count 1, 2, 1, 0 and give
            // one span, 0 to 5. A hole wound the other way brings the count to 0 early and splits
            // the span.
            if (winding == 0) start = x;
            winding += turn;
            if (winding == 0) spans.Add((start, x));
        }
    }
}

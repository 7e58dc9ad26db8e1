/*
 * Works out the points that the line passes through, from straight to stepped, and rounds its
 * corners. BuildRoute lays the bends into RouteBuffer as if the line ran along x, swaps the
 * coordinates back for an upright one, and copies the result through RoundCorners into
 * FilletBuffer. Both lists are static and shared by all lines, so a result must be used up before
 * the next call.
 */
namespace Vantor.UI.Widgets;

public sealed partial class ConnectorLine
{
    public enum RouteStyle { Straight, Chamfer, Elbow, Step }

    public enum RouteAxis { Auto, Horizontal, Vertical }

    const float SmallestRadius = 0.5f, AlmostStraight = -0.9995f;
    static readonly List<Vector2> RouteBuffer = new(16), FilletBuffer = new(64);

    [Authored] RouteStyle route = RouteStyle.Chamfer;
    [Authored] RouteAxis axis;
    [Authored] float leadLength = 24f, bendAngle = 45f, bendPosition = 0.5f, cornerRadius;
    [Authored] int cornerSegments = 4;

    public RouteStyle Route { get => route; set => Change(ref route, value); }
    public RouteAxis Axis { get => axis; set => Change(ref axis, value); }
    public float LeadLength { get => leadLength; set => Change(ref leadLength, Math.Max(0f, value)); }
    /// <summary>
    /// The limits keep the tangent in AddChamfer well above zero and finite.
    /// </summary>
    public float BendAngle { get => bendAngle; set => Change(ref bendAngle, Maths.Clamp(value, 5f, 89f)); }
    public float BendPosition { get => bendPosition; set => Change(ref bendPosition, Maths.Clamp01(value)); }
    public float CornerRadius { get => cornerRadius; set => Change(ref cornerRadius, Math.Max(0f, value)); }

    /// <summary>The rounded way between two points, in a list that the next call reuses.</summary>
    internal List<Vector2> BuildRoute(Vector2 start, Vector2 end)
    {
        var span = Vector2.Abs(end - start);
        // Auto follows the longer side, and a tie counts as horizontal.
        bool horizontal = axis == RouteAxis.Horizontal || (axis == RouteAxis.Auto && span.X >= span.Y);

        // Every route is laid along x; an upright one is mirrored in the diagonal before and after.
        RouteBuffer.Clear();
        AddBends(horizontal ? start : Swapped(start), horizontal ? end : Swapped(end));
        for (int i = 0; !horizontal && i < RouteBuffer.Count; i++)
            RouteBuffer[i] = Swapped(RouteBuffer[i]);
        RoundCorners();
        return FilletBuffer;
    }

    static Vector2 Swapped(Vector2 point) => new(point.Y, point.X);

    /// <summary>
    /// Skips a point that repeats the last one, so the bend code may add the same place twice and
    /// no segment has zero length.
    /// </summary>
    static void Append(List<Vector2> points, Vector2 point)
    {
        if (points.Count == 0 || Vector2.DistanceSquared(points[^1], point) >= Epsilon) points.Add(point);
    }

    void AddBends(Vector2 start, Vector2 end)
    {
        Append(RouteBuffer, start);
        if (route == RouteStyle.Chamfer) AddChamfer(start, end);
        else if (route != RouteStyle.Straight)
        {
            // An elbow turns at the end's x, so its last two points coincide and Append keeps one.
            // A step from (0, 0) to (100, 40) at 0.5 turns at (50, 0) and (50, 40).
            float bend = route == RouteStyle.Step ? Maths.Lerp(start.X, end.X, bendPosition) : end.X;
            Append(RouteBuffer, start.WithX(bend));
            Append(RouteBuffer, end.WithX(bend));
        }

        Append(RouteBuffer, end);
    }

    /// <summary>
    /// Leaves and arrives level, with a slope between the leads. From (0, 0) to (200, 40), with
    /// leads of 24, 45 degrees and a bend position of 0.5, free is 152 and run is 40. The slope
    /// then goes from (80, 0) to (120, 40).
    /// </summary>
    void AddChamfer(Vector2 start, Vector2 end)
    {
        float sign = end.X < start.X ? -1f : 1f, leadOut = start.X + leadLength * sign, leadIn = end.X - leadLength * sign;
        float free = sign * (leadIn - leadOut), run = Math.Abs(end.Y - start.Y) / MathF.Tan(bendAngle * Maths.Deg2Rad);
        Append(RouteBuffer, start.WithX(leadOut));
        // Without room for the slope at this angle, one straight piece joins the two leads
        // instead.
        if (run < free - Epsilon)
        {
            float bend = leadOut + sign * (free - run) * bendPosition;
            Append(RouteBuffer, start.WithX(bend));
            Append(RouteBuffer, end.WithX(bend + sign * run));
        }

        Append(RouteBuffer, end.WithX(leadIn));
    }

    void RoundCorners()
    {
        FilletBuffer.Clear();
        for (int i = 0; i < RouteBuffer.Count; i++)
        {
            if (i == 0 || i == RouteBuffer.Count - 1 || cornerRadius <= SmallestRadius) FilletBuffer.Add(RouteBuffer[i]);
            else AddCorner(RouteBuffer[i], RouteBuffer[i - 1] - RouteBuffer[i], RouteBuffer[i + 1] - RouteBuffer[i]);
        }
    }

    void AddCorner(Vector2 corner, Vector2 back, Vector2 ahead)
    {
        // The directions to both neighbours are nearly opposite, so there is no bend to round.
        if (Vector2.Dot(back.Normalized(), ahead.Normalized()) < AlmostStraight)
        {
            FilletBuffer.Add(corner);
            return;
        }

        // At most half of the shorter side, so that the curves of two neighbouring corners cannot
        // overlap.
        float radius = Math.Min(cornerRadius, Math.Min(back.Length(), ahead.Length()) / 2f);
        for (int i = 0, steps = Math.Max(cornerSegments, 1); i <= steps; i++)
        {
            float t = i / (float)steps;
            // A quadratic curve pulled towards the corner: it starts a radius back along one side,
            // at t = 0, and ends a radius along the other, at t = 1.
            FilletBuffer.Add(corner + radius * (back.Normalized() * Maths.Square(1f - t) + ahead.Normalized() * t * t));
        }
    }
}

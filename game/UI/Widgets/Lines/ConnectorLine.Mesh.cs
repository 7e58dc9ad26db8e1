/*
 * Turns the route between the two ends into a stroked line with optional outline, dashes, colour
 * ramp, arrow and dots. BuildMesh takes the route, shortens it for the arrow, measures it, adds
 * points at the ramp's keys and then strokes it. These steps edit the route's shared list in
 * place, and their order matters: the ramp and the dashes count distance along the shortened
 * route.
 */
namespace Vantor.UI.Widgets;

public sealed partial class ConnectorLine
{
    const float ArrowLength = 0.85f;    // of its width
    const float KeyMargin = 0.001f, PointMargin = 0.01f;
    /// <summary>
    /// Holds one dash at a time; the next call of Stretch overwrites it.
    /// </summary>
    static readonly List<Vector2> DashBuffer = new(64);

    [Authored] float thickness = 4f;
    [Authored] JoinStyle join;
    [Authored] CapStyle cap;
    [Authored] float miterLimit = 4f;
    [Authored] int roundJoinSegments = 6;
    [Authored] bool useGradient;
    [Authored] Gradient gradient = MakeDefaultGradient();
    [Authored] float dashLength = 12f, dashGap, outlineWidth;
    [Authored] Color outlineColor = new(0f, 0f, 0f, 0.6f);
    [Authored] float arrowSize, startDotRadius, endDotRadius;

    public float Thickness { get => thickness; set => Change(ref thickness, Math.Max(0f, value)); }
    public JoinStyle Join { get => join; set => Change(ref join, value); }
    public CapStyle Cap { get => cap; set => Change(ref cap, value); }
    public bool UseGradient { get => useGradient; set => Change(ref useGradient, value); }
    public float DashLength { get => dashLength; set => Change(ref dashLength, Math.Max(0f, value)); }
    public float DashGap { get => dashGap; set => Change(ref dashGap, Math.Max(0f, value)); }
    public float OutlineWidth { get => outlineWidth; set => Change(ref outlineWidth, Math.Max(0f, value)); }
    public Color OutlineColor { get => outlineColor; set => Change(ref outlineColor, value); }
    public float ArrowSize { get => arrowSize; set => Change(ref arrowSize, Math.Max(0f, value)); }

    /// <summary>The colours along the line. Setting it switches them on.</summary>
    public Gradient ColorRamp
    {
        get => gradient;
        // Null brings back the default ramp, white fading to clear, and still switches the ramp
        // on.
        set
        {
            (gradient, useGradient) = (value ?? MakeDefaultGradient(), true);
            RefreshGradient();
        }
    }

    Gradient? Ramp => useGradient ? gradient : null;

    /// <summary>To be called after the ramp's keys were changed in place.</summary>
    public void RefreshGradient() => MarkMeshDirty();

    public void SetDotRadius(float start, float end) =>
        _ = Change(ref startDotRadius, Math.Max(0f, start)) | Change(ref endDotRadius, Math.Max(0f, end));

    public Color SampleAt(Color tint, float t) => Ramp == null ? tint : tint * Ramp.Evaluate(Maths.Clamp01(t));

    protected override void BuildMesh(UiMesh mesh)
    {
        // Without a stroke or an outline the arrow and dots are left out too.
        if (thickness <= 0f && outlineWidth <= 0f) return;
        var points = BuildRoute(Start, End);
        // An arrow of size 20 is 17 long, so the line stops 17 short and the tip lands on the true
        // end.
        TrimEnd(points, ArrowLength * arrowSize);
        float total = 0f;
        for (int i = 1; i < points.Count; i++)
            total += Vector2.Distance(points[i - 1], points[i]);
        // Also makes sure of two points, which the arrow's direction needs: trimming can leave
        // just one.
        if (total <= Epsilon) return;

        SplitAtKeys(points, total);
        var pen = new LinePen(mesh, thickness / 2f, Color, Ramp, total, join, cap, miterLimit, roundJoinSegments);
        if (outlineWidth > 0f)
            Stroke(pen with { HalfWidth = pen.HalfWidth + outlineWidth, Tint = outlineColor.Faded(Color.A), Ramp = null }, points);
        if (thickness > 0f) Stroke(pen, points);
        if (arrowSize > 0f) AddArrow(mesh, points[^1], (points[^1] - points[^2]).Normalized() * arrowSize);
        pen.Disc(points[0], startDotRadius, 0f);
        pen.Disc(points[^1], endDotRadius, total);
    }

    static Gradient MakeDefaultGradient() => Gradient.Between(Color.White, Color.White.WithAlpha(0f));

    static void TrimEnd(List<Vector2> points, float amount)
    {
        // Whole segments go first. Taking 17 off segments of 30 and 10 drops the last one and cuts
        // the other to 23. A route shorter than the amount keeps only its first point.
        while (points.Count > 1 && amount > Epsilon)
        {
            float length = Vector2.Distance(points[^1], points[^2]);
            if (amount < length) points[^1] = points[^1].MoveTowards(points[^2], amount);
            else points.RemoveAt(points.Count - 1);
            amount -= length;
        }
    }

    // Colours blend evenly between vertices, so every key of the ramp needs one.
    void SplitAtKeys(List<Vector2> points, float total)
    {
        if (Ramp == null) return;
        foreach (var key in Ramp.colorKeys)
            SplitAt(points, key.time, total);
        foreach (var key in Ramp.alphaKeys)
            SplitAt(points, key.time, total);
    }

    static void SplitAt(List<Vector2> points, float time, float total)
    {
        // The two ends have vertices already.
        if (time is <= KeyMargin or >= 1f - KeyMargin) return;
        float left = time * total;
        for (int i = 1; i < points.Count && left > PointMargin; i++)
        {
            float length = Vector2.Distance(points[i - 1], points[i]);
            // A key within the margin of an existing point gets none of its own. For a key at 50
            // on segments of 30 and 70, the new point lies 20 into the second. Once the key's
            // segment is passed, left is spent and the loop ends.
            if (left < length - PointMargin) points.Insert(i, points[i - 1].MoveTowards(points[i], left));
            left -= length;
        }
    }

    void Stroke(in LinePen pen, List<Vector2> points)
    {
        // A dash or gap of zero means a solid line, which also keeps the step of the loop below
        // above zero.
        if (dashLength <= Epsilon || dashGap <= Epsilon) pen.Stroke(points, 0f);
        else
        {
            for (float start = 0f; start < pen.Total; start += dashLength + dashGap)
                pen.Stroke(Stretch(points, start, start + dashLength), start);
        }
    }

    /// <summary>The part of the route between two distances along it, with the corners that it covers.</summary>
    static List<Vector2> Stretch(List<Vector2> points, float from, float to)
    {
        DashBuffer.Clear();
        float walked = 0f;
        for (int i = 1; i < points.Count && walked < to; i++)
        {
            float length = Vector2.Distance(points[i - 1], points[i]);
            if (walked + length > from)
            {
                Append(DashBuffer, points[i - 1].MoveTowards(points[i], Math.Max(0f, from - walked)));
                // MoveTowards stops at the segment's end, so a dash that goes on gets the corner
                // here. The next segment begins with that same corner, and Append drops the
                // repeat.
                Append(DashBuffer, points[i - 1].MoveTowards(points[i], to - walked));
            }

            walked += length;
        }

        return DashBuffer;
    }

    void AddArrow(UiMesh mesh, Vector2 foot, Vector2 ahead)
    {
        var side = ahead.Perpendicular / 2f;
        UiVectorMesh.AddTriangle(mesh, foot + ahead * ArrowLength, foot + side, foot - side, SampleAt(Color, 1f));
    }
}

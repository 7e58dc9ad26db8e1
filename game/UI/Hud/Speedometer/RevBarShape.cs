/*
 * Computes an arched band from a rectangle and a few proportions. Rebuild must run first, and
 * again after any change to the rectangle or the fields: it fills the top and bottom edges for
 * drawing, then a separately sampled centre line with its running length. Queries by share of
 * length go through Locate, which finds the stretch of centre line in that table. In a rectangle
 * too small to draw the lists stay empty and the queries fall back to plain values.
 */
namespace Vantor.UI.Hud;

/// <summary>An arched band across a rectangle. Places on it are shares of its length; lanes run across it from -0.5 to 0.5.</summary>
public sealed class RevBarShape
{
    const float SmallestSide = 0.01f;
    const int PeakSamples = 24;

    public int segments = 48, lengthSamples = 96;

    /// <summary>Shares of the rectangle's width, and of its height.</summary>
    public float horizontalPadding = 0.02f, flatTopFraction = 0.18f;
    public float thickness = 0.22f, curvature = 0.34f, centerlineCurveHeight = 0.5f, verticalOffset = -0.12f;
    public bool useCenterlineCurve, useRoundedCaps;
    public Curve centerlineCurve = DefaultCenterlineCurve(), widthCurve = Curve.Constant(1f);

    Rect rect;

    public List<Vector2> TopPoints { get; } = [];
    public List<Vector2> BottomPoints { get; } = [];
    public List<Vector2> CenterPoints { get; } = [];
    public List<float> CumulativeLengths { get; } = [];
    public float TotalLength => CumulativeLengths.Count > 0 ? CumulativeLengths[^1] : 0f;

    /// <summary>
    /// With the offset at -0.12 this lies at 0.38 of the height, and Lift is added on top.
    /// </summary>
    float Baseline => rect.Y + (0.5f + verticalOffset) * rect.Height;

    public static Curve DefaultCenterlineCurve() => new(new(0f, -0.25f), new(0.5f, 0.75f), new(1f, -0.1f));

    public void Rebuild(Rect within)
    {
        // Set before any sampling, because every helper below reads it.
        rect = within;
        TopPoints.Clear();
        BottomPoints.Clear();
        CenterPoints.Clear();
        CumulativeLengths.Clear();
        if (rect.Width <= SmallestSide || rect.Height <= SmallestSide) return;
        // Both ends are included, so 48 segments give 49 columns.
        for (int i = 0, columns = Math.Max(2, segments); i <= columns; i++)
        {
            SampleColumn((float)i / columns, out Vector2 top, out Vector2 bottom);
            // Caps pull the first and last column inwards by 1% of the shorter side. The centre
            // line stays, so lengths do not change.
            float inwards = !useRoundedCaps ? 0f : i == 0 ? 1f : i == columns ? -1f : 0f;
            Vector2 cap = Vector2.Right * (inwards * 0.01f * MathF.Min(rect.Width, rect.Height));
            TopPoints.Add(top + cap);
            BottomPoints.Add(bottom + cap);
        }
        BuildLengthTable();
    }

    /// <summary>
    /// The angle is that of the straight stretch between two samples, in degrees. A lane of 0.5 or
    /// beyond ends half a thickness from the centre line, measured at right angles to it.
    /// </summary>
    public void GetPointAndRotation(float normalizedDistance, float laneOffset, out Vector2 point, out float zRotation)
    {
        (point, zRotation) = (CenterPoints.FirstOrDefault(), 0f);
        if (TotalLength <= 0f) return;
        (int end, float share) = Locate(normalizedDistance);
        Vector2 direction = (CenterPoints[end] - CenterPoints[end - 1]).Normalized();
        Vector2 across = direction.Perpendicular * (Maths.ClampSigned(laneOffset, 0.5f) * GetThickness(normalizedDistance));
        point = Vector2.Lerp(CenterPoints[end - 1], CenterPoints[end], share) + across;
        zRotation = MathF.Atan2(direction.Y, direction.X) * Maths.Rad2Deg;
    }

    /// <summary>
    /// The width curve runs over the share of the width, not of the length, so the place found is
    /// turned back into a sample position: halfway between samples 47 and 48 of 96 is 47.5 / 96,
    /// about 0.495.
    /// </summary>
    public float GetThickness(float normalizedDistance)
    {
        if (TotalLength <= 0f) return EvaluateThickness(Maths.Clamp01(normalizedDistance));
        (int end, float share) = Locate(normalizedDistance);
        return EvaluateThickness((end - 1 + share) / (CenterPoints.Count - 1));
    }

    /// <summary>
    /// A missing curve counts as 1, and the floor keeps the band from vanishing or turning inside
    /// out where the curve drops to zero or below.
    /// </summary>
    float EvaluateThickness(float t) => rect.Height * thickness * MathF.Max(widthCurve?.Evaluate(t, 1f) ?? 1f, 0.001f);

    /// <summary>
    /// Without the curve this is a parabola: 0 at both ends, the full curvature in the middle, and
    /// three quarters of it at t = 0.25.
    /// </summary>
    float Lift(float t) =>
        useCenterlineCurve ? (centerlineCurve?.Evaluate(t) ?? 0f) * centerlineCurveHeight : (1f - Maths.Square(2f * t - 1f)) * curvature;

    /// <summary>
    /// The curve's peak is taken from 25 even samples, and never below the baseline.
    /// </summary>
    float GetPeakCenterlineOffset() => rect.Height * (useCenterlineCurve
        ? Enumerable.Range(0, PeakSamples + 1).Select(i => Lift((float)i / PeakSamples)).Append(0f).Max()
        : curvature);

    Vector2 SampleCenter(float t)
    {
        float across = Maths.Lerp(Maths.Clamp01(horizontalPadding), Maths.Clamp01(1f - horizontalPadding), t);
        return new Vector2(rect.X + rect.Width * across, Baseline + Lift(t) * rect.Height);
    }

    void SampleColumn(float t, out Vector2 top, out Vector2 bottom)
    {
        Vector2 centre = SampleCenter(t), half = Vector2.Up * (EvaluateThickness(t) / 2f);
        // A fraction of 0.18 flattens the top edge from t = 0.41 to 0.59. The bottom edge and the
        // centre line keep their arch.
        bool flat = flatTopFraction > 0f && MathF.Abs(t - 0.5f) <= flatTopFraction / 2f;
        (top, bottom) = ((flat ? centre.WithY(Baseline + GetPeakCenterlineOffset()) : centre) + half, centre - half);
    }

    void BuildLengthTable()
    {
        for (int i = 0, samples = Math.Max(2, lengthSamples); i <= samples; i++)
        {
            CenterPoints.Add(SampleCenter((float)i / samples));
            // TotalLength reads the last entry, so each new one adds its stretch to the sum so
            // far.
            CumulativeLengths.Add(i == 0 ? 0f : TotalLength + Vector2.Distance(CenterPoints[i - 1], CenterPoints[i]));
        }
    }

    (int End, float Share) Locate(float normalizedDistance)
    {
        // Needs at least two table entries; callers make sure by checking TotalLength first.
        float length = Maths.Clamp01(normalizedDistance) * TotalLength;
        // Starts at 1 and stops at the last entry, so both end - 1 and end are valid indices.
        int end = 1;
        while (end < CumulativeLengths.Count - 1 && CumulativeLengths[end] < length) end++;
        return (end, Maths.InverseLerp(CumulativeLengths[end - 1], CumulativeLengths[end], length));
    }
}

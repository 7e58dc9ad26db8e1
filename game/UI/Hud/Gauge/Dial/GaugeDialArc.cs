namespace Vantor.UI.Hud;

/// <summary>The circle that a gauge face follows. Angles are degrees clockwise from straight up.</summary>
public sealed class GaugeDialArc
{
    public Vector2 center;
    public float radius = 110f, startAngle = -125f, endAngle = 125f;

    public float Sweep => endAngle - startAngle;

    public static Vector2 Direction(float degrees) => new(MathF.Sin(degrees * Maths.Deg2Rad), MathF.Cos(degrees * Maths.Deg2Rad));

    public static Vector2 Tangent(float degrees) => Direction(degrees + 90f);

    public float AngleAt(float normalized) => startAngle + Sweep * normalized;

    /// <summary>The turn that lays an upward needle on this position.</summary>
    public float NeedleRotationAt(float normalized) => -AngleAt(normalized);

    public Vector2 Point(float degrees, float distance) => center + distance * Direction(degrees);

    public Vector2 PointAt(float normalized, float distance) => Point(AngleAt(normalized), distance);

    /// <summary>Centres it in a rect, with this share of the radius left free. A rect without size changes nothing.</summary>
    public void FitTo(Rect rect, float padding)
    {
        float side = MathF.Min(rect.Width, rect.Height);
        if (side > 2f) (center, radius) = (rect.Center, (1f - padding) * side / 2f);
    }
}

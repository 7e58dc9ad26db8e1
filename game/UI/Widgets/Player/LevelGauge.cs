namespace Vantor.UI.Widgets;

/// <summary>A dial with the driver's level in it, filled by the share of that level already earned.</summary>
public sealed class LevelGauge : Component
{
    public const float SweepDegrees = 270f, StartAngle = 135f;

    // Its arc spans the dial's sweep.
    [Authored(Optional = true)] ArcBar fill;
    [Authored(Optional = true)] Node hand;
    [Authored(Optional = true)] Text number;

    public void Set(int level, float share)
    {
        share = Maths.Clamp01(share);
        fill?.Value = share;
        hand?.LocalRotation = Turn.Euler(0f, 0f, StartAngle - SweepDegrees * share);
        number?.Value = $"{level}";
    }
}

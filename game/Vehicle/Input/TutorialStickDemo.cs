/*
 * Computes the pose of a demonstrating thumb from a gesture and a running time in seconds. Pose
 * wraps the time into a cycle, lets Flick or Hold give reach and press, then scales reach by side
 * and height; the horizontal swipe is a plain sine.
 */
using static Vantor.Engine.Maths;
using static Vantor.Vehicle.TutorialGestureKind;

namespace Vantor.Vehicle;

public enum TutorialGestureKind
{
    /// <summary>
    /// Pose matches flicks and holds as ranges, so the order of these values matters.
    /// </summary>
    None, SwipeHorizontal, FlickLeft, FlickRight, FlickUpLeft, FlickUpRight,
    HoldLeft, HoldRight, HoldUpLeft, HoldUpRight, HoldDownLeft, HoldDownRight,
}

/// <summary>The motion of a thumb that demonstrates a gesture on the steering bar, over and over.</summary>
public static class TutorialStickDemo
{
    public const float SweepPeriod = 3f, HoldPeriod = 2.6f, FlickPeriod = 1.6f;
    public const float UpReach = 0.6f, SideReach = 0.8f;

    public static bool IsRight(TutorialGestureKind kind) => kind is FlickRight or FlickUpRight or HoldRight or HoldUpRight or HoldDownRight;

    public static bool IsUp(TutorialGestureKind kind) => kind is FlickUpLeft or FlickUpRight or HoldUpLeft or HoldUpRight;

    public static (float Steer, float Lift, float Press) Pose(TutorialGestureKind kind, float time)
    {
        if (kind == SwipeHorizontal) return (SideReach * MathF.Sin(Tau * time / SweepPeriod), 0f, 1f);
        var (reach, press) = kind switch
        {
            >= FlickLeft and <= FlickUpRight => Flick(Repeat(time / FlickPeriod, 1f)),
            >= HoldLeft and <= HoldDownRight => Hold(Repeat(time / HoldPeriod, 1f)),
            _ => (0f, 0f),
        };
        return ((IsRight(kind) ? SideReach : -SideReach) * reach, IsUp(kind) ? UpReach * reach : 0f, press);
    }

    /// <summary>
    /// The thumb darts out from 0.48 to 0.67 s, and lifts at 1.2 s while the reach eases back to 0,
    /// so the loop restarts without a jump.
    /// </summary>
    static (float Reach, float Press) Flick(float t) =>
        (Square(InverseLerp(0.3f, 0.42f, t)) - SmoothRamp(0.75f, 1f, t), t < 0.75f ? 1f : 0f);

    /// <summary>
    /// The press is complete before the thumb moves, and fades as it returns.
    /// </summary>
    static (float Reach, float Press) Hold(float t) =>
        (SmoothRamp(0.15f, 0.38f, t) - SmoothRamp(0.82f, 1f, t), InverseLerp(0f, 0.05f, t) - InverseLerp(0.82f, 0.88f, t));
}

/*
 * Indicators that move their node or a rect between two authored poses, one for the minimum and
 * one for the maximum. The base class delivers the position, and the sliding and the combined one
 * bend it with a curve first.
 */
namespace Vantor.UI.Hud;

/// <summary>Turns its node.</summary>
public sealed class GaugeNeedle : GaugeIndicator
{
    [Authored] float minimumAngle = -220f, maximumAngle = -40f;

    public float CurrentAngle { get; private set; }

    /// <summary>
    /// Goes round channel, range and smoothing. It also records 0 as the displayed value, from
    /// which the next smoothed telemetry starts.
    /// </summary>
    public void SetValue(float value01) => SetPreview(value01, 0f, 0f);

    protected override void ApplyValue(float normalized, float rawValue, float time)
    {
        // Not clamped, so headroom shows as overshoot: with the default angles 0.5 gives -130
        // degrees and 1.1 gives -22.
        CurrentAngle = Maths.LerpUnclamped(minimumAngle, maximumAngle, normalized);
        Node.LocalRotation = Turn.AboutForward(CurrentAngle);
    }
}

/// <summary>Slides a rect along a line.</summary>
public sealed class GaugeLinearNeedle : GaugeIndicator
{
    [Authored(Optional = true)] UiRect target;
    [Authored] Vector2 minimumPosition = new(-100f, 0f), maximumPosition = new(100f, 0f);
    [Authored] Curve movement = GaugeCurve.Linear();

    protected override void ApplyValue(float normalized, float rawValue, float time) =>
        (target ??= Node.Rect()).Position = Vector2.Lerp(minimumPosition, maximumPosition, GaugeCurve.Evaluate(movement, normalized));
}

/// <summary>Moves, turns and scales a rect.</summary>
public sealed class GaugeTransform : GaugeIndicator
{
    [Authored(Optional = true)] UiRect target;
    [Authored] Vector2 minimumPosition, maximumPosition;
    [Authored] float minimumRotation, maximumRotation;
    [Authored] Vector2 minimumScale = Vector2.One, maximumScale = Vector2.One;
    [Authored] Curve valueCurve = GaugeCurve.Linear();

    protected override void ApplyValue(float normalized, float rawValue, float time)
    {
        float share = GaugeCurve.Evaluate(valueCurve, normalized);
        target ??= Node.Rect();
        // These are absolute values, not offsets: fields left at their defaults put the rect at
        // position zero, unturned and at scale 1, whatever its node was authored with.
        target.Position = Vector2.Lerp(minimumPosition, maximumPosition, share);
        target.Node.LocalRotation = Turn.AboutForward(Maths.LerpUnclamped(minimumRotation, maximumRotation, share));
        target.Node.LocalScale = new Vector3(Vector2.Lerp(minimumScale, maximumScale, share), 1f);
    }
}

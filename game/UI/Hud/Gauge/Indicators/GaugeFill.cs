/*
 * Drives one property of an image, an arc or a rect from the position in the range. ApplyValue
 * bends the position with fillCurve into a share, which is either the fill itself or the way
 * between an authored minimum and maximum. Neither step clamps, so an overshoot that the range
 * lets through also stretches the rect beyond its maximum.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

public enum GaugeFillMode { ImageFill, HorizontalScale, VerticalScale, Width, Height }

/// <summary>Fills an image or an arc, or stretches a rect.</summary>
public sealed class GaugeFill : GaugeIndicator
{
    [Authored] GaugeFillMode mode;
    [Authored(Optional = true)] Graphic? image;
    [Authored(Optional = true)] UiRect target;
    [Authored] bool reverse;
    [Authored] float minimumSize, maximumSize = 200f, minimumScale, maximumScale = 1f;
    [Authored] Curve fillCurve = GaugeCurve.Linear();

    protected override void ApplyValue(float normalized, float rawValue, float time)
    {
        // Reversing comes before the curve: at 0.2 a reversed fill reads the curve at 0.8.
        float share = GaugeCurve.Evaluate(fillCurve, reverse ? 1f - normalized : normalized);
        float scale = Maths.LerpUnclamped(minimumScale, maximumScale, share), size = Maths.LerpUnclamped(minimumSize, maximumSize, share);
        target ??= Node.Rect();
        switch (mode)
        {
            case GaugeFillMode.ImageFill: Fill(share); break;
            case GaugeFillMode.HorizontalScale: target.Node.LocalScale = target.Node.LocalScale.WithX(scale); break;
            case GaugeFillMode.VerticalScale: target.Node.LocalScale = target.Node.LocalScale.WithY(scale); break;
            case GaugeFillMode.Width: target.Width = size; break;
            case GaugeFillMode.Height: target.Height = size; break;
        }
    }

    void Fill(float share)
    {
        // Any graphic that is neither an Image nor an ArcBar passes both casts by unchanged.
        image ??= Node.Get<Graphic>();
        (image as Image)?.FillAmount = share;
        (image as ArcBar)?.Value = share;
    }
}

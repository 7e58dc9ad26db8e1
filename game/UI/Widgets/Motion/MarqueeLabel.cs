/*
 * Measures how far a text exceeds its viewport and moves the label left and back in a repeating
 * cycle of rest, scroll, rest and return. OnFrame calls Measure each time, but it does its work
 * again just when the text or the width has changed. The overflowWidth that it leaves drives both
 * the motion and ForwardPassSeconds.
 */
namespace Vantor.UI.Widgets;

/// <summary>Scrolls a line that is too long for its box to its end, rests, and eases back.</summary>
public sealed class MarqueeLabel : Component
{
    [Authored(Optional = true)] UiRect viewport;
    [Authored] Text label;
    [Authored] float scrollSpeed = 55f, startDwellSeconds = 0.9f, endDwellSeconds = 0.8f, returnSeconds = 0.45f;
    [Authored] float overflowTolerance = 2f;

    string? measuredText;
    float measuredViewportWidth = -1f, overflowWidth, phaseTime;

    public UiRect Viewport => viewport ?? Node.Rect();

    /// <summary>How long it takes until the end of the text has been seen; 0 for one that fits.</summary>
    public float ForwardPassSeconds
    {
        get
        {
            Measure();
            return overflowWidth > 0f ? startDwellSeconds + overflowWidth / Speed : 0f;
        }
    }

    /// <summary>
    /// At least 1, so that the divisions by it hold for an authored speed of 0 or less.
    /// </summary>
    float Speed => Math.Max(scrollSpeed, 1f);

    public void Restart()
    {
        measuredText = null;
        // No real width matches -1, so the next Measure cannot leave early.
        measuredViewportWidth = -1f;
        overflowWidth = 0f;
        phaseTime = 0f;
        Place(0f);
    }

    protected override void OnEnable()
    {
        if (label == null) return;
        label.Wrap = label.AutoSize = false;
        label.Overflow = default;
        Restart();
    }

    protected override void OnFrame()
    {
        Measure();
        if (overflowWidth <= 0f) return;

        float forward = overflowWidth / Speed;
        phaseTime = Maths.Repeat(phaseTime + Time.UnscaledFrame, startDwellSeconds + forward + endDwellSeconds + returnSeconds);
        // An overflow of 110 at speed 55 scrolls for 2 s. At 1.9 s moving is 1 and the offset 55;
        // from 3.7 s returning is positive. During the two rests the clamp below holds the offset
        // at 0 or at the full overflow.
        float moving = phaseTime - startDwellSeconds, returning = moving - forward - endDwellSeconds;
        Place(returning > 0f
            ? overflowWidth * (1f - Maths.SmoothStep(returning / returnSeconds))
            : Maths.Clamp(moving * Speed, 0f, overflowWidth));
    }

    void Measure()
    {
        float width = Viewport.Width;
        if (label == null || width <= 0f || (label.Value == measuredText && Maths.Approximately(width, measuredViewportWidth))) return;

        (measuredText, measuredViewportWidth, phaseTime) = (label.Value, width, 0f);
        float needed = MathF.Ceiling(label.PreferredWidth);
        overflowWidth = Math.Max(0f, needed - width - overflowTolerance);
        var rect = label.Rect;
        // Pivot and anchors go to the left edge, so that extra width grows to the right and offset
        // 0 shows the start of the text.
        rect.Pivot = rect.Pivot.WithX(0f);
        rect.SetAnchors(rect.AnchorMin.WithX(0f), rect.AnchorMax.WithX(0f));
        rect.Width = overflowWidth > 0f ? needed + overflowTolerance : width;
        Place(0f);
    }

    void Place(float offset) => label?.Rect.Position = label.Rect.Position.WithX(-offset);
}

/*
 * Draws a danger from 0 to 1 as a bar with a coloured figure. SetDanger smooths the danger against
 * the last one shown, and the bar's length and both tints follow that smoothed value, while the
 * text is the caller's own.
 */
using Vantor.Race;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>A budget of damage or time, as a bar that runs out.</summary>
public sealed class MeterReadout : Component
{
    [Authored] Graphic fillGraphic;
    [Authored] Text captionLabel, valueLabel;
    [Authored] bool emptiesWithDanger = true, vertical, rampsFromGood;
    [Authored] float smoothingSeconds = 0.1f;

    /// <summary>
    /// Null until the first reading, which is therefore shown at once.
    /// </summary>
    float? displayed;

    public void SetDanger(float danger01, ReadOnlySpan<char> value, float deltaTime, FeedbackTone toneOverride = FeedbackTone.Calm)
    {
        float danger = Maths.Clamp01(danger01);
        if (displayed is { } before && smoothingSeconds > 0f) danger = Smooth.Towards(before, danger, 1f / smoothingSeconds, deltaTime);
        displayed = danger;

        // A danger of 0.3 leaves 70 percent when the bar empties, and fills 30 otherwise.
        float percent = 100f * (emptiesWithDanger ? 1f - danger : danger);
        if (vertical) UiFill.SetPercentVertical(fillGraphic.Rect, percent);
        else UiFill.SetPercent(fillGraphic.Rect, percent);
        // Calm stands for no override, so it cannot be forced as a tone.
        fillGraphic.Tint = valueLabel.Tint = toneOverride != FeedbackTone.Calm ? FeedbackPalette.Pulsed(toneOverride, danger)
            : rampsFromGood ? FeedbackPalette.RampPulsed(danger)
            : FeedbackPalette.Pulsed(FeedbackPalette.Escalate(danger), danger);
        valueLabel.SetCharacters(value);
    }

    public void SetCaption(string caption) => captionLabel.Value = caption;

    public void ResetState() => displayed = null;
}

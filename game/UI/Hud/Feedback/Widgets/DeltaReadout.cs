/*
 * Writes a signed difference and tints it by whether it is good for the player. Less is better in
 * SetSeconds, more is better in SetScore, and ShowNoReference puts a dash where there is nothing
 * to compare; all end in Apply.
 */
using Vantor.Race;

namespace Vantor.UI.Hud;

/// <summary>How the run compares with another, in seconds or points: green when better.</summary>
public sealed class DeltaReadout : Component
{
    const int Decimals = 2, HundredthsAMinute = 6000;
    const float EvenSeconds = 0.02f;

    [Authored] Text valueLabel, captionLabel;

    /// <summary>
    /// Differences under 0.02 seconds either way count as even.
    /// </summary>
    public static FeedbackTone ToneFor(float deltaSeconds) =>
        MathF.Abs(deltaSeconds) < EvenSeconds ? FeedbackTone.Info : deltaSeconds < 0f ? FeedbackTone.Good : FeedbackTone.Danger;

    public void SetSeconds(float deltaSeconds, string caption)
    {
        // Scaled without its sign, which is written separately: 61.5 seconds are 6150 and read as
        // a clock, 5.25 are 525 and read as a plain number.
        long hundredths = HudText.Scale(MathF.Abs(deltaSeconds), Decimals);
        HudText.Begin();
        HudText.Append(deltaSeconds < 0f ? '-' : '+');
        if (hundredths >= HundredthsAMinute) HudText.AppendClock(hundredths, Decimals);
        else HudText.AppendFixed(hundredths, Decimals);
        HudText.Apply(valueLabel);
        Apply(ToneFor(deltaSeconds), caption);
    }

    public void SetScore(int delta, string caption)
    {
        HudText.ShowGrouped(valueLabel, delta, delta >= 0 ? "+" : "");
        Apply(delta < 0 ? FeedbackTone.Danger : FeedbackTone.Good, caption);
    }

    public void ShowNoReference(string caption)
    {
        valueLabel.Value = "-";
        Apply(FeedbackTone.Info, caption);
    }

    void Apply(FeedbackTone tone, string caption)
    {
        valueLabel.Tint = FeedbackPalette.Of(tone);
        // An empty caption leaves the last one standing.
        if (!string.IsNullOrEmpty(caption)) captionLabel.Value = caption;
    }
}

namespace Vantor.Race;

/// <summary>How urgent a piece of feedback is.</summary>
public enum FeedbackTone { Calm, Info, Good, Caution, Danger, Critical, Triumph }

/// <summary>The colour of each tone. Urgent ones pulse, the faster and deeper the more urgent.</summary>
public static class FeedbackPalette
{
    public static readonly Color Neutral = new(0.86f, 0.88f, 0.94f), Info = new(0.62f, 0.78f, 0.92f), Good = new(0.3f, 0.95f, 0.55f);
    public static readonly Color Caution = new(1f, 0.6f, 0.16f), Danger = new(0.96f, 0.24f, 0.18f), Critical = new(1f, 0.16f, 0.12f);
    public static readonly Color Triumph = new(0.45f, 0.92f, 1f);

    /// <summary>The shares of danger from which each tone holds.</summary>
    public const float CautionFrom = 0.25f, DangerFrom = 0.55f, CriticalFrom = 0.85f;

    public static Color Of(FeedbackTone tone) => tone switch
    {
        FeedbackTone.Info => Info,
        FeedbackTone.Good => Good,
        FeedbackTone.Caution => Caution,
        FeedbackTone.Danger => Danger,
        FeedbackTone.Critical => Critical,
        FeedbackTone.Triumph => Triumph,
        _ => Neutral,
    };

    public static float PulseHz(FeedbackTone tone) =>
        tone switch { FeedbackTone.Caution => 1.6f, FeedbackTone.Danger => 3f, FeedbackTone.Critical => 5.5f, _ => 0f };

    public static float PulseFloor(FeedbackTone tone) =>
        tone switch { FeedbackTone.Caution => 0.62f, FeedbackTone.Danger => 0.34f, FeedbackTone.Critical => 0.18f, _ => 1f };

    public static Color WithPulse(Color color, FeedbackTone tone, float strength01) =>
        color.Faded(Maths.Lerp(Maths.Lerp(1f, PulseFloor(tone), strength01), 1f, Maths.PingPong(PulseHz(tone) * Time.UnscaledNow, 1f)));

    public static Color Pulsed(FeedbackTone tone, float strength01) => WithPulse(Of(tone), tone, strength01);

    /// <summary>From green through orange to red.</summary>
    public static Color Ramp(float danger01) =>
        danger01 < 0.5f ? Color.Lerp(Good, Caution, 2f * danger01) : Color.Lerp(Caution, Critical, 2f * danger01 - 1f);

    public static FeedbackTone Escalate(float danger01) => danger01 switch
    {
        >= CriticalFrom => FeedbackTone.Critical,
        >= DangerFrom => FeedbackTone.Danger,
        >= CautionFrom => FeedbackTone.Caution,
        _ => FeedbackTone.Calm,
    };

    public static Color RampPulsed(float danger01) => WithPulse(Ramp(danger01), Escalate(danger01), danger01);
}

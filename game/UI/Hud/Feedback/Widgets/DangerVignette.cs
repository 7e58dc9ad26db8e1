using Vantor.Race;

namespace Vantor.UI.Hud;

/// <summary>Washes the edges of the screen in the colour of the danger; a flash overrules that for a moment.</summary>
public sealed class DangerVignette : Component
{
    const float ShortestFlash = 0.05f;

    [Authored] Graphic wash;
    [Authored] float maximumAlpha = 0.42f, riseSeconds = 0.18f, fallSeconds = 0.55f;

    FeedbackTone tone, flashTone;
    float intensity, displayed, flashUntil = -1f;

    public FeedbackTone ActiveTone => IsFlashing ? flashTone : tone;

    bool IsFlashing => Time.UnscaledNow < flashUntil;

    public void SetTone(FeedbackTone tone, float intensity01) =>
        (this.tone, intensity) = (tone, tone == FeedbackTone.Calm ? 0f : Maths.Clamp01(intensity01));

    public void Clear() => SetTone(FeedbackTone.Calm, 0f);

    public void Flash(FeedbackTone tone, float seconds)
    {
        if (tone != FeedbackTone.Calm) (flashTone, flashUntil) = (tone, Time.UnscaledNow + MathF.Max(ShortestFlash, seconds));
    }

    public void ResetState()
    {
        Clear();
        (displayed, flashUntil, wash.Alpha) = (0f, -1f, 0f);
    }

    public void Animate(float unscaledDeltaTime)
    {
        float target = IsFlashing ? 1f : intensity;
        displayed = Maths.MoveTowards(displayed, target, unscaledDeltaTime / (target > displayed ? riseSeconds : fallSeconds));

        // On its way out it keeps the last colour, since calm would turn it white.
        Color color = ActiveTone == FeedbackTone.Calm ? wash.Tint.WithAlpha(1f) : FeedbackPalette.Pulsed(ActiveTone, intensity);
        wash.Tint = color.Faded(maximumAlpha * displayed);
    }

    protected override void OnCreate() => ResetState();
}

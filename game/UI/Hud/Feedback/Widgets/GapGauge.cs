/*
 * Shows one race gap as a bar, a signed figure and a caption. SetGap and SetOneSided each pass the
 * new reading through Glide, turn the smoothed result into a share of the limit, lay the bar with
 * SetSpan and colour bar and figure through ShowValue. They share the smoothed value and the last
 * tone, so each call builds on the one before. ResetState cuts that link.
 */
using Vantor.Race;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>A gap in metres against the one that ends the race: from the left edge, or to either side of the middle.</summary>
public sealed class GapGauge : Component
{
    const string CaptionKnockout = " m FROM KNOCKOUT", CaptionBeingOut = " m FROM BEING OUT";

    [Authored] UiRect fill;
    [Authored] Text valueLabel, captionLabel, leadEndLabel, trailEndLabel;
    [Authored] Graphic[] tintTargets = [];
    /// <summary>
    /// The hysteresis is a share of the limit: 0.07 is 7 m when the limit is 100 m.
    /// </summary>
    [Authored] float smoothingSeconds = 0.35f, toneHysteresis = 0.07f;

    /// <summary>
    /// While hasValue is false the next reading is taken as it is, without gliding.
    /// </summary>
    bool hasValue, oneSidedLosing, captionOwnedByCaller;
    float shownMetres;

    /// <summary>
    /// Smoothed and held within the limit. SetGap keeps the sign in it, SetOneSided feeds it a bare
    /// distance.
    /// </summary>
    public float DisplayedMetres { get; private set; }
    public FeedbackTone ActiveTone { get; private set; } = FeedbackTone.Info;

    /// <param name="signedMetres">Positive while the player leads.</param>
    public void SetGap(float signedMetres, float limitMetres, float deltaTime)
    {
        float limit = MathF.Max(1f, limitMetres);
        Glide(Maths.ClampSigned(signedMetres, limit), deltaTime);
        // At -40 m of 100 the share is 0.4, the bar runs from 0.3 to 0.5 and the caption counts 60
        // m.
        float metres = MathF.Abs(DisplayedMetres), share = Maths.Clamp01(metres / limit);
        bool behind = DisplayedMetres < 0f;
        if (behind) SetSpan(0.5f - share / 2f, 0.5f, pinnedRight: true);
        else SetSpan(0.5f, 0.5f + share / 2f, pinnedRight: false);
        // The tone goes by the gliding bar, the sign and figure by the gap as passed in.
        ShowValue(ResolveTone(!behind, share), signedMetres < 0f, MathF.Abs(signedMetres));
        if (captionOwnedByCaller) return;
        HudText.ShowInt(captionLabel, Maths.RoundToInt(limit - metres), behind ? CaptionBeingOut : CaptionKnockout);
    }

    public void SetOneSided(float metres, float limitMetres, bool losing, float deltaTime)
    {
        float limit = MathF.Max(1f, limitMetres);
        (hasValue, oneSidedLosing) = (hasValue && losing == oneSidedLosing, losing);
        // A changed losing has just cleared hasValue, so the bar jumps to its new length instead
        // of gliding there.
        Glide(MathF.Min(MathF.Abs(metres), limit), deltaTime);
        float share = Maths.Clamp01(DisplayedMetres / limit);
        SetSpan(0f, share, pinnedRight: false);
        FeedbackTone danger = share >= FeedbackPalette.CriticalFrom ? FeedbackTone.Critical : FeedbackTone.Danger;
        ShowValue(losing ? danger : FeedbackTone.Good, losing, MathF.Abs(metres));
        // This also wipes a text from SetCaption, so a caller who wants one sets it after each
        // call.
        captionLabel.Value = "";
    }

    public void SetEndCaptions(string leadEnd, string trailEnd)
    {
        leadEndLabel.Value = leadEnd;
        trailEndLabel.Value = trailEnd;
    }

    /// <summary>From now on the gauge leaves the caption alone.</summary>
    public void SetCaption(string caption)
    {
        captionOwnedByCaller = true;
        captionLabel.Value = caption;
    }

    public void SetCaption(int value, string suffix)
    {
        captionOwnedByCaller = true;
        HudText.ShowInt(captionLabel, value, suffix);
    }

    public void ResetState()
    {
        // Fill and labels keep their last look until the next reading.
        hasValue = false;
        DisplayedMetres = 0f;
        ActiveTone = FeedbackTone.Info;
        captionOwnedByCaller = false;
    }

    void Glide(float metres, float deltaTime)
    {
        bool glides = hasValue && smoothingSeconds > 0f;
        (DisplayedMetres, hasValue) = (glides ? Smooth.Towards(DisplayedMetres, metres, 1f / smoothingSeconds, deltaTime) : metres, true);
    }

    FeedbackTone ResolveTone(bool ahead, float share)
    {
        // A lead turns Good only once it is larger than the danger share; below that it stays
        // neutral.
        if (ahead) return share > Threshold(FeedbackTone.Good, FeedbackPalette.DangerFrom) ? FeedbackTone.Good : FeedbackTone.Info;
        if (share >= Threshold(FeedbackTone.Critical, FeedbackPalette.CriticalFrom)) return FeedbackTone.Critical;
        if (share >= Threshold(FeedbackTone.Danger, FeedbackPalette.DangerFrom)) return FeedbackTone.Danger;
        return share >= Threshold(FeedbackTone.Caution, FeedbackPalette.CautionFrom) ? FeedbackTone.Caution : FeedbackTone.Info;
    }

    /// <summary>
    /// The tone now shown gets a lower threshold, so it does not flicker at the border: one that
    /// starts at 0.60 holds down to 0.53.
    /// </summary>
    float Threshold(FeedbackTone tone, float from) => tone == ActiveTone ? from - toneHysteresis : from;

    void SetSpan(float from, float to, bool pinnedRight)
    {
        // Decided before the widening below, which would otherwise give a gap of zero a visible
        // bar.
        fill.Node.Active = from < to;
        float narrowest = fill.Parent is { Width: > 0f } track ? BarFill.MinWidth(fill) / track.Width : 0f;
        // Only the free end moves. With a least width of 0.05, a span from 0.49 to 0.5 becomes
        // 0.45 to 0.5.
        if (pinnedRight) from = MathF.Max(0f, MathF.Min(from, to - narrowest));
        else to = MathF.Min(1f, MathF.Max(to, from + narrowest));
        fill.Cover(new Vector2(from, 0f), new Vector2(to, 1f));
    }

    /// <summary>Only the bar glides, and ends at the limit: other figures beside it tell the same gap.</summary>
    void ShowValue(FeedbackTone tone, bool negative, float metres)
    {
        ActiveTone = tone;
        foreach (Graphic target in tintTargets) target.Tint = FeedbackPalette.Of(tone);
        valueLabel.Tint = FeedbackPalette.Of(tone);
        metres = HudText.Steady(ref shownMetres, metres, step: 1f);
        HudText.ShowFixed(valueLabel, metres == 0f ? "" : negative ? "-" : "+", metres, decimals: 0, " m");
    }
}

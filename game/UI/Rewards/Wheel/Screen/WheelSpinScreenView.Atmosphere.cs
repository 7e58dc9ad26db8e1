/*
 * Drives the colours of backdrop and stripes, the stripes' speed and the reel glow through a spin.
 * DriveSpinAtmosphere blends them each frame from normalGround, heldGround and two weights; while
 * PlayLandingCelebration runs, it stands aside and the routine writes them instead. OnLanded
 * starts that routine, which ends by making the prize's ground the held one and calling
 * ShowNextReward. ReleaseHeldColours opens the next spin from whatever is showing, and
 * ResetSpinAtmosphere goes back to the normal ground at once.
 */
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

// The ground dims and its stripes race while the reels roll; at the landing it takes the prize's colour, and keeps it until the next spin.
public sealed partial class WheelSpinScreenView
{
    const float PrizeBackdropDepth = 0.55f, FaintestPrizeStripes = 0.5f;

    [Authored] Graphic backdrop, stripes;
    [Authored] Spinner stripesSpinner;
    [Authored] UiAttentionGlow reelGlow;
    [Authored] float spotlightFadeOutSeconds = 0.24f, spinDarkening = 0.42f, spinDesaturation = 0.5f, spinDimSeconds = 0.22f;
    [Authored] float stripesSpinBoost = 260f, stripesSpeedResponse = 5f, stripesCelebrationSpeed = 130f;
    [Authored] float landingHoldSeconds = 0.35f, celebrationRiseSeconds = 0.3f, celebrationHoldSeconds = 0.6f, celebrationFadeOutSeconds = 0.35f;
    [Authored] float backdropPrizeTint = 0.92f, stripesBaseWhiteness = 0.12f;

    /// <summary>
    /// The authored ground is captured at bind; the normal one is that or its super look, by the
    /// selected type; the held one is what prizeHold blends towards.
    /// </summary>
    Ground authoredGround, normalGround, heldGround;
    Routine? landingCelebration;
    /// <summary>
    /// Weights from 0 to 1: how far the ground is dimmed, and how much of heldGround covers
    /// normalGround.
    /// </summary>
    float spinDim, prizeHold;
    bool holdingPrize;

    float StripesRestSpeed => stripesSpinner.AuthoredSpeed;

    Ground ShownGround
    {
        get => new(backdrop.Color, stripes.Color);
        set => (backdrop.Color, stripes.Color) = value;
    }

    public static Color CelebrationColorOf(PrizeRarity rarity) => rarity switch
    {
        PrizeRarity.Uncommon => new(0.05f, 0.82f, 0.44f),
        PrizeRarity.Rare => new(0.06f, 0.47f, 1f),
        PrizeRarity.Epic => new(0.73f, 0.16f, 1f),
        PrizeRarity.Legendary => new(1f, 0.38f, 0.035f),
        _ => new(0.025f, 0.72f, 0.78f),
    };

    void ResetSpinAtmosphere()
    {
        StopCelebration();
        (heldGround, ShownGround, prizeHold) = (normalGround, normalGround, 0f);
        stripesSpinner.ResetSpeed();
        reelGlow.SetHighlighted(false, immediate: true);
    }

    // The last prize's colours fade out as the dimming comes in.
    void ReleaseHeldColours()
    {
        // Stopping clears holdingPrize, so prizeHold then falls from 1 to 0. The colours on show
        // become the held ones, so nothing jumps although spinDim restarts at 0.
        StopCelebration();
        (heldGround, prizeHold) = (ShownGround, 1f);
        reelGlow.SetHighlighted(false);
    }

    void StopCelebration()
    {
        StopRoutine(landingCelebration);
        DismissSpotlight();
        (landingCelebration, holdingPrize, spinDim) = (null, false, 0f);
    }

    void DismissSpotlight()
    {
        reelSpotlight?.Dismiss();
        reelSpotlight = null;
    }

    void DriveSpinAtmosphere(float deltaTime)
    {
        if (landingCelebration != null) return;
        // A full fade takes spinDimSeconds; the floor of 0.01 keeps a zero setting from dividing
        // by zero.
        float step = deltaTime / MathF.Max(spinDimSeconds, 0.01f);
        spinDim = Maths.MoveTowards(spinDim, AnyReelSpinning ? 1f : 0f, step);
        prizeHold = Maths.MoveTowards(prizeHold, holdingPrize ? 1f : 0f, step);
        Ground ground = normalGround.Towards(heldGround, prizeHold);
        ShownGround = new(Subdued(ground.Backdrop, spinDim), Subdued(ground.Stripes, spinDim));

        float reelSpeed = 0f;
        // The fastest reel sets the pace, so the stripes slow to their rest speed only as the last
        // reel stops.
        foreach (WheelSpinReel each in ActiveReels) reelSpeed = MathF.Max(reelSpeed, each.SpinSpeed);
        float target = StripesRestSpeed + reelSpeed * stripesSpinBoost;
        stripesSpinner.Speed = Smooth.Towards(stripesSpinner.Speed, target, stripesSpeedResponse, deltaTime);
    }

    /// <summary>
    /// At amount 1 and the default settings the colour goes halfway to the grey of its own luma,
    /// then is brightened by 0.58. Pure red has luma 0.299 and so becomes about (0.65, 0.15, 0.15)
    /// before that last step.
    /// </summary>
    Color Subdued(Color colour, float amount)
    {
        float luma = 0.299f * colour.R + 0.587f * colour.G + 0.114f * colour.B;
        Color pale = Color.Lerp(colour, new Color(luma, luma, luma, colour.A), spinDesaturation);
        return Color.Lerp(colour, pale.Brightened(1f - spinDarkening), amount);
    }

    /// <summary>
    /// With the defaults the first reward comes after 0.35 + 0.24 + 0.3 + 0.6 + 0.35 = 1.84
    /// seconds.
    /// </summary>
    IEnumerator PlayLandingCelebration(Color tint)
    {
        reelGlow.Color = tint;
        reelGlow.SetHighlighted(true);
        yield return Wait.RealSeconds(landingHoldSeconds);
        DismissSpotlight();
        yield return Wait.RealSeconds(spotlightFadeOutSeconds);

        var prize = new Ground(
            Color.Lerp(normalGround.Backdrop, tint.Brightened(PrizeBackdropDepth), backdropPrizeTint).WithAlpha(normalGround.Backdrop.A),
            Color.Lerp(tint, Color.White, stripesBaseWhiteness).WithAlpha(MathF.Max(normalGround.Stripes.A, FaintestPrizeStripes)));
        reelGlow.Burst(prize.Stripes.WithAlpha(1f), celebrationRiseSeconds + celebrationHoldSeconds);
        yield return TweenAtmosphere(prize, StripesRestSpeed + stripesCelebrationSpeed, celebrationRiseSeconds);
        yield return Wait.RealSeconds(celebrationHoldSeconds);
        reelGlow.SetHighlighted(false);
        // The ground is already the prize's, so this tween only brings the stripes back to their
        // rest speed.
        yield return TweenAtmosphere(prize, StripesRestSpeed, celebrationFadeOutSeconds);

        // With these four values DriveSpinAtmosphere yields the same prize ground when it takes
        // over, so the handover does not show.
        heldGround = prize;
        holdingPrize = true;
        prizeHold = 1f;
        spinDim = 0f;
        landingCelebration = null;
        ShowNextReward();
    }

    /// <summary>
    /// Not an iterator itself: the starting ground and speed are read when it is called, which is
    /// when the celebration reaches that step.
    /// </summary>
    IEnumerator TweenAtmosphere(Ground to, float speedTo, float seconds)
    {
        (Ground from, float speedFrom) = (ShownGround, stripesSpinner.Speed);
        return MenuMotion.Over(seconds, t =>
        {
            ShownGround = from.Towards(to, MenuMotion.Ease(t));
            stripesSpinner.Speed = Maths.Lerp(speedFrom, speedTo, MenuMotion.Ease(t));
        });
    }

    readonly record struct Ground(Color Backdrop, Color Stripes)
    {
        public Ground Towards(Ground other, float t) => new(Color.Lerp(Backdrop, other.Backdrop, t), Color.Lerp(Stripes, other.Stripes, t));
    }
}

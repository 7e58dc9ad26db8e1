/*
 * Plays the badge part of a celebration. Celebrate runs Sweep to fill the ring, then Flip to
 * change the number and send off the level's Gold, and Over drives both, so a hurried pace
 * shortens them. The wallet holds that Gold back until LandGold releases it; DropGold is the way
 * out when the celebration is abandoned.
 */
using Vantor.Audio;
using Vantor.UI.Animation;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

// The ring that fills, the number that flips in a burst of light, and the level's Gold on its way to the wallet.
public sealed partial class LevelUpScreenView
{
    const float LeastFill = 0.001f, BadgePunchShare = 0.3f, RingFadePace = 4f;

    [Authored] Node badgeRoot, levelNumberRoot;
    [Authored] ArcBar ringFill;
    [Authored] Glow ringGlow;
    [Authored] Graphic levelNumberGlow;
    [Authored] ArcadeText levelNumber;
    [Authored] Text captionLabel;
    [Authored] CurrencyFlyout currencyFlyout;
    [Authored] Graphic[] streaks = [], shockwaves = [];
    [Authored] float flipSeconds = 0.5f, flipPunchScale = 1.32f, burstSeconds = 0.7f, shockwaveEndScale = 2.1f;
    [Authored] Vector2 streakRadius = new(180f, 470f);
    [Authored] Color glowColor = new(0.176f, 0.714f, 0.98f), glowFlashColor = new(0.85f, 0.98f, 1f);
    [Authored] string captionFormat = "XP LEVEL {0}";

    /// <summary>
    /// Enqueue holds the request's whole Gold, and the shares from GoldForLevel add up to it, so
    /// each share must be released once.
    /// </summary>
    int flyingGold;

    void ResetBadge(int level)
    {
        (ringFill.Value, ringGlow.Enabled) = (0f, false);
        SetLevel(level, gold: 0);
        Punch(1f);
        LevelBurst.Hide(streaks, shockwaves);
    }

    void SetLevel(int level, int gold)
    {
        levelNumber.Text = $"{level}";
        string caption = string.Format(LocalizationService.Get(LocKey.UiProgressionNewAtLevel, captionFormat), level);
        captionLabel.Value = gold > 0 ? $"{caption}   +{CurrencyIcons.Gold(gold)}" : caption;
    }

    /// <summary>
    /// Starts from an empty ring each time, as the target is scaled by t; Flip has faded the old
    /// ring out by then.
    /// </summary>
    IEnumerator Sweep(float to, float seconds)
    {
        (ringGlow.Enabled, ringFill.Alpha) = (false, 1f);
        yield return Over(seconds, t => ringFill.Value = to * Easing.InOutCubic(t));
        ringGlow.Enabled = to > LeastFill;
    }

    IEnumerator Flip(int level, int gold)
    {
        UIAudio.Play(UICue.LevelUp);
        SetLevel(level, gold);
        float seconds = MathF.Max(flipSeconds, burstSeconds);
        yield return Over(seconds, t =>
        {
            // With the default times the flip is done at 0.5 of 0.7 seconds while the burst goes
            // on.
            Punch(Maths.Clamp01(t * seconds / flipSeconds));
            LevelBurst.Pose(streaks, shockwaves, streakRadius, shockwaveEndScale, Maths.Clamp01(t * seconds / burstSeconds));
            ringFill.Alpha = MathF.Min(1f, RingFadePace * (1f - t));    // it begins anew
        });
        FlyGold(gold);    // the coins cover the sum, so it is read first
    }

    /// <summary>Whoever hurries on need not watch them land.</summary>
    IEnumerator WatchGoldLand()
    {
        while (currencyFlyout.Playing && pace <= 1f) yield return null;
    }

    /// <summary>
    /// At t = 0 the number stands at 1.32 by default and the badge, with its 30% share, at about
    /// 1.1; both end at 1.
    /// </summary>
    void Punch(float t)
    {
        float scale = Maths.LerpUnclamped(flipPunchScale, 1f, Easing.OutBack(t));
        levelNumberRoot.SetFlatScale(scale);
        badgeRoot.SetFlatScale(1f + (scale - 1f) * BadgePunchShare);
        ringGlow.Color = levelNumberGlow.Tint = Color.Lerp(glowFlashColor, glowColor, Easing.OutCubic(t));
    }

    void FlyGold(int gold)
    {
        // A hurried player skips the wait for the coins, so an earlier sum may still be in flight
        // and would be lost when overwritten.
        LandGold();
        flyingGold = gold;
        if (gold > 0 && !currencyFlyout.Play(WheelSpinPrizeKind.Gold, GoldLineWorld(), onFirstArrival: LandGold)) LandGold();
    }

    void LandGold()
    {
        // Zeroing the sum afterwards lets the first coin, the next flight and the end of the
        // celebration each call this without releasing it twice.
        CurrencyWallet.ReleaseGold(flyingGold);
        flyingGold = 0;
    }

    void DropGold()
    {
        flyingGold = 0;
        CurrencyWallet.ReleaseGoldNow();
    }

    // The coin in the caption, on the screen.
    Vector2 GoldLineWorld()
    {
        // Searched from the end, because SetLevel writes the Gold after the caption.
        TextLayout layout = captionLabel.Layout;
        for (int i = layout.Characters.Length - 1; i >= 0; i--)
        {
            if (layout.Characters[i].Sprite != null) return Vector2.Transform(layout.BoxOf(i).Center, captionLabel.Rect.ToScreen);
        }
        return captionLabel.Rect.ScreenRect.Center;
    }
}

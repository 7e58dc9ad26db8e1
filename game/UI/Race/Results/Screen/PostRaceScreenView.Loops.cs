/*
 * Keeps the finished screen moving and counts up to a changed silver amount. StartLoops fixes a
 * common origin on the unscaled clock, and TickLoops derives the motion from the time since then,
 * so both need the same clock. The recount runs apart from the loops, with its own start and flag.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

// What still moves after the reveal: the main button, a bonus that waits, and silver that came late.
public sealed partial class PostRaceScreenView
{
    const float AdShinePhase = 0f, PrimaryShinePhase = 1.3f;
    const float AdBounceEvery = 2.6f, AdBouncePeriod = 1.3f, AdBounceAmount = 0.075f, AdBounceDecay = 1.6f, AdBounceGain = 2.2f;

    [Authored] ShineSweep primaryShine;
    [Authored] float pulseHz = 1.25f, pulseGrowth = 0.04f;

    bool pulsing, adLoop, recounting;
    float loopOrigin, recountStart;
    int recountFrom;

    void StartLoops()
    {
        // Clears scales and shines left by an earlier run before the flags are set anew.
        StopLoops();
        (loopOrigin, pulsing, adLoop) = (Time.UnscaledNow, primaryButton.Interactable, winnings.AdShown && adButton.Interactable);
        if (pulsing) primaryShine.StartLoop(loopOrigin, PrimaryShinePhase);
        if (adLoop) adShine.StartLoop(loopOrigin, AdShinePhase);
    }

    void StopLoops()
    {
        pulsing = false;
        primaryShine.Stop();
        primaryButton.Node.SetFlatScale(1f);
        StopBonusLoop();
    }

    void StopBonusLoop()
    {
        adLoop = false;
        adShine.Stop();
        adChip.Node.SetFlatScale(adBaseScale);
    }

    void TickLoops(float now)
    {
        if (pulsing)
        {
            primaryButton.Node.Breathe(now - loopOrigin, pulseHz, pulseGrowth);
            primaryShine.Tick(now);
        }
        if (!adLoop) return;

        // The sine is zero at age 0 and at 2.6, two whole periods of 1.3, so the wrap does not
        // jump. At age 0.325 the sine is 1 and the decay about 0.59, which gives a scale near
        // 1.10.
        float age = MathF.Max(0f, now - loopOrigin) % AdBounceEvery;
        float bounce = MathF.Abs(MathF.Sin(Maths.Tau * age / AdBouncePeriod)) * MathF.Exp(-AdBounceDecay * age);
        adChip.Node.SetFlatScale(adBaseScale * (1f + AdBounceGain * AdBounceAmount * bounce));
        adShine.Tick(now);
    }

    /// <summary>
    /// Starts from the figure now on show, with a negative one taken as zero.
    /// </summary>
    void BeginRecount() => (recounting, recountStart, recountFrom) = (true, Time.UnscaledNow, Math.Max(silverCount.Shown, 0));

    void TickRecount(float now)
    {
        if (!recounting) return;
        float share = RevealTimes.Ramp(now, recountStart, RevealTimes.RecountSeconds);
        silverCount.Write(Maths.Lerp(recountFrom, winnings.SilverEarned, Easing.OutQuart(share)));
        PunchSilverTile(share);
        // The last pass has a share of one, so it writes the exact sum and brings the tile back to
        // scale one before the sound.
        recounting = share < 1f;
        if (!recounting) PlayCoinLand();
    }
}

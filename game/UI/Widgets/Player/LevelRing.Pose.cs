/*
 * Turns the elapsed time into what the ring shows: the arc, its head, the number, the words, the
 * glow and the burst. Pose counts the flips passed, has RaiseEvents report the new ones, and then
 * sets each part from Since, the clamped share of a phase that has gone by. Plan must have run
 * first, as it fills the level strings and times that are read here. The ring's home place, and
 * whether it is away from it, carry over from pose to pose.
 */
namespace Vantor.UI.Widgets;

public sealed partial class LevelRing
{
    const float LeastShare = 0.002f, DimOutSeconds = 0.3f, WordOutSeconds = 0.2f, FillOutSeconds = 0.15f;

    [Authored] ArcBar fill;
    [Authored] Text levelText;
    [Authored(Optional = true)] Node headPivot, levelTextRoot, levelUpRoot;
    [Authored(Optional = true)] Graphic glow;
    [Authored(Optional = true)] OpacityGroup dim, flash, levelUpGroup, newChip;
    [Authored(Optional = true)] Graphic[] streaks = [], shockwaves = [];
    [Authored] float glowBase = 0.55f, glowPulse = 0.18f, glowPulseSpeed = 3.2f;
    [Authored] int segments = 24;
    [Authored] float sweepDegrees = 360f, headStartAngle;
    [Authored] bool headAlwaysOn;
    [Authored] float takeoverScale = 2f, dimSeconds = 0.25f;
    [Authored] Vector2 streakRadius = new(150f, 330f);
    [Authored] float shockwaveEndScale = 1.9f, burstSeconds = 0.7f, flashSeconds = 0.25f, flipPunchScale = 1.32f, labelBreathe = 0.04f;

    Vector2 homeLocal;
    Vector3 homeScale = Vector3.One;
    /// <summary>
    /// While true, Plan leaves the recorded home alone: a Play in mid-flight would otherwise take
    /// the flown position for it.
    /// </summary>
    bool away;

    float Pulse => MathF.Sin(pulseClock * glowPulseSpeed);

    protected override void OnEnable()
    {
        Burst(-1f);
        flash?.Alpha = 0f;
    }

    float Since(float start, float seconds) => Maths.Clamp01((elapsed - start) / seconds);

    void Pose()
    {
        int flipsShown = 0;
        while (flipsShown < flips && elapsed >= FlipAt(flipsShown)) flipsShown++;
        RaiseEvents(flipsShown);

        float share = Share();
        // Fills in whole segments: of 24, a share of 0.53 shows 12, which is 0.5. The small addend
        // keeps a share on a boundary from losing a segment to rounding.
        if (share < 0.9999f && segments > 0) share = MathF.Floor(share * segments + 0.0001f) / segments;
        fill.Value = share * sweepDegrees / 360f;
        fill.Alpha = LeveledUp && elapsed < RefillAt ? MathF.Min(1f, (RefillAt - elapsed) / FillOutSeconds) : 1f;    // it begins anew
        headPivot?.Active = share > LeastShare || headAlwaysOn;
        headPivot?.LocalRotation = Turn.AboutForward(headStartAngle - share * sweepDegrees);

        if (Takeover) PoseTakeover();
        PoseNumber(flipsShown);
        PoseWords();
        Burst(LeveledUp ? (elapsed - FlipAt(0)) / burstSeconds : -1f);
        flash?.Alpha = flipsShown > 0 ? 1f - Since(FlipAt(0), flashSeconds) : 0f;
        PulseGlow(share > LeastShare ? 1f : 0f, hot: LeveledUp && elapsed >= FullAt ? 1f - Since(RefillAt, refillSeconds) : 0f);
    }

    /// <summary>
    /// Sweeps from the old share to the new one or, at a level up, to full; from RefillAt on it
    /// grows again from 0 to the new share.
    /// </summary>
    float Share()
    {
        if (LeveledUp && elapsed >= RefillAt) return toShare * Easing.OutCubic(Since(RefillAt, refillSeconds));
        return Maths.Lerp(fromShare, LeveledUp ? 1f : toShare, Easing.InOutCubic(Since(0f, sweepSeconds)));
    }

    void PoseTakeover()
    {
        // Out and back are multiplied, so it is 0 before FullAt, 1 while held, and 0 again
        // flyBackSeconds after BackAt.
        float flown = Easing.OutCubic(Since(FullAt, flyOutSeconds)) * (1f - Easing.InOutCubic(Since(BackAt, flyBackSeconds)));
        if (!LeveledUp) flown = 0f;
        Vector2 target = flyRoot.Parent!.ScreenToLocal(takeoverTarget.ScreenPosition);
        away = flown > 0f;
        flyRoot.LocalPosition = away ? Vector2.Lerp(homeLocal, target, flown) : homeLocal;
        flyRoot.Node.LocalScale = homeScale * Maths.Lerp(1f, takeoverScale, flown);
        dim?.Alpha = LeveledUp ? Since(FullAt, dimSeconds) * (1f - Since(BackAt, DimOutSeconds)) : 0f;
    }

    void PoseNumber(int flipsShown)
    {
        levelText.Value = levelStrings[flipsShown];
        // A flip before the last settles in multiFlipSeconds, which is also the gap between flips,
        // so it is at rest when the next one lands.
        float settled = flipsShown == 0 ? 1f : Since(FlipAt(flipsShown - 1), flipsShown == flips ? flipSeconds : multiFlipSeconds);
        levelTextRoot?.SetFlatScale(Maths.LerpUnclamped(flipPunchScale, 1f, Easing.OutBack(settled)));
    }

    void PoseWords()
    {
        float fade = Takeover && LeveledUp ? 1f - Since(BackAt, WordOutSeconds) : 1f;
        float word = LeveledUp ? Since(Takeover ? FullAt + wordDelay : FlipAt(0), popSeconds) : 0f;
        levelUpGroup?.Alpha = fade * Maths.Clamp01(2f * word);
        levelUpRoot?.SetFlatScale(word > 0f ? Easing.OutBack(word) * (1f + labelBreathe * Pulse) : 0f);

        float chip = newUnlocks > 0 ? Since(ChipAt, popSeconds) : 0f;
        newChip?.Alpha = fade * Maths.Clamp01(2f * chip);
        newChip?.Node.SetFlatScale(Maths.LerpUnclamped(1.4f, 1f, Easing.OutBack(chip)));
    }

    /// <summary>
    /// Dividing the sweep out of fill.Value gives back the share, so the glow grows with the ring;
    /// hot sets a floor under it.
    /// </summary>
    void PulseGlow(float visible, float hot) =>
        glow?.Alpha = MathF.Max((glowBase + glowPulse * Pulse) * fill.Value * 360f / sweepDegrees, hot) * visible;

    void Burst(float t)
    {
        if (t is < 0f or >= 1f) LevelBurst.Hide(streaks, shockwaves);
        else LevelBurst.Pose(streaks, shockwaves, streakRadius, shockwaveEndScale, t);
    }
}

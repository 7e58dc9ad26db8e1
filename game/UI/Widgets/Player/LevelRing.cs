/*
 * Plans the timeline of an XP gain and drives it. Play and SetInstant have Plan work out levels,
 * shares and flips, then pose the ring; Tick and Complete go through Seek, which moves elapsed and
 * poses again. The phase times are derived properties that build on one another: fill, flips,
 * flight back, refill. RaiseEvents remembers what it has fired until the next Plan, so seeking
 * backwards raises nothing twice.
 */
using Vantor.Audio;

namespace Vantor.UI.Widgets;

/// <summary>
/// The ring round the driver's level, which fills with a race's XP and celebrates each new level. All that it shows follows from the
/// elapsed time, so it can be played, scrubbed and skipped. Its screen ticks it.
/// </summary>
public sealed partial class LevelRing : Component
{
    const int MostFlips = 5;

    [Authored(Optional = true)] UiRect flyRoot, takeoverTarget;
    [Authored(Optional = true)] Text newChipLabel;
    [Authored] string newChipFormat = "{0} NEW";
    [Authored] float flyOutSeconds = 0.4f, flyBackSeconds = 0.45f, wordDelay = 0.45f, chipDelay = 1.2f, holdSeconds = 2.2f;
    [Authored] float hitHoldSeconds = 0.2f, flipSeconds = 0.5f, multiFlipSeconds = 0.35f, refillSeconds = 0.5f, popSeconds = 0.3f;
    [Authored] int maxFlips = 3;
    [Authored] bool playCues = true;

    readonly string[] levelStrings = new string[MostFlips + 1];
    int fromLevel, toLevel, flips, flipsFired, newUnlocks;
    float fromShare, toShare, sweepSeconds, elapsed, pulseClock;
    bool playing, filledFired;

    public event Action<int> LevelReached;
    public event Action RingFilled;

    public bool Running => playing && elapsed < Duration;
    public bool LeveledUp => flips > 0;
    public bool Takeover => flyRoot != null && takeoverTarget != null;
    public float FullAt => sweepSeconds;
    public float BackAt => FullAt + holdSeconds;
    /// <summary>
    /// Waits for both the last flip and the flight home. With a sweep of 1 s, two flips, a takeover
    /// and the default times, the flips are at 1.2 and 1.55 and BackAt is 3.2, so this is max(2.05,
    /// 3.65) = 3.65.
    /// </summary>
    public float RefillAt => MathF.Max(FlipAt(flips - 1) + flipSeconds, Takeover ? BackAt + flyBackSeconds : 0f);
    public float ChipAt => Takeover ? FullAt + chipDelay : RefillAt + refillSeconds;
    public float Duration => LeveledUp ? MathF.Max(RefillAt + refillSeconds, newUnlocks > 0 ? ChipAt + popSeconds : 0f) : FullAt;

    public float FlipAt(int index) => FullAt + hitHoldSeconds + multiFlipSeconds * index;

    public void Play(int fromXp, int toXp, float duration, int unlocks)
    {
        Plan(fromXp, toXp, MathF.Max(duration, 0.05f), unlocks);
        playing = true;
        Pose();
    }

    public void SetInstant(int lifetimeXp)
    {
        // Since divides by the sweep, so it must not be 0.
        Plan(lifetimeXp, lifetimeXp, 0.0001f, unlocks: 0);
        playing = false;
        Pose();
    }

    public void Tick(float deltaTime)
    {
        pulseClock += deltaTime;
        // Goes on for burstSeconds past Duration, so that a late burst can finish though Running
        // is already false; afterwards just the glow moves.
        if (playing && elapsed < Duration + burstSeconds) Seek(elapsed + deltaTime);
        else PulseGlow(visible: 1f, hot: 0f);
    }

    public void Seek(float seconds)
    {
        if (!playing) return;
        elapsed = MathF.Max(0f, seconds);
        Pose();
    }

    /// <summary>
    /// The jump still raises, in order, the events that it passes over.
    /// </summary>
    public void Complete() => Seek(Duration);

    void Plan(int fromXp, int toXp, float sweep, int unlocks)
    {
        PlayerProgression.Progress from = PlayerProgression.Evaluate(Math.Max(0, fromXp));
        PlayerProgression.Progress to = PlayerProgression.Evaluate(Math.Max(0, toXp));
        (fromLevel, toLevel) = (from.Level, Math.Max(from.Level, to.Level));
        (fromShare, toShare, sweepSeconds) = (Maths.Clamp01(from.Normalized), Maths.Clamp01(to.Normalized), sweep);
        // A gain of many levels is cut to maxFlips: from 3 to 10 with 3 flips the number shows 3,
        // 4, 5 and 10, as LevelAfter sends the last flip to the real level. LeveledUp reads flips,
        // so what depends on it comes after.
        flips = Math.Min(toLevel - fromLevel, Math.Clamp(maxFlips, 1, MostFlips));
        newUnlocks = LeveledUp ? Math.Max(unlocks, 0) : 0;
        for (int i = 0; i <= flips; i++) levelStrings[i] = $"{LevelAfter(i)}";
        if (newUnlocks > 0) newChipLabel?.Value = string.Format(newChipFormat, newUnlocks);
        if (flyRoot != null && !away) (homeLocal, homeScale) = (flyRoot.LocalPosition, flyRoot.Node.LocalScale);
        (elapsed, flipsFired, filledFired) = (0f, 0, !LeveledUp);
    }

    int LevelAfter(int flip) => flip == flips ? toLevel : fromLevel + flip;

    void RaiseEvents(int flipsShown)
    {
        if (!filledFired && elapsed >= FullAt)
        {
            // Marked before the call, so that a handler that seeks does not raise it again.
            filledFired = true;
            if (playCues) Haptics.Medium();
            RingFilled?.Invoke();
        }
        while (flipsFired < flipsShown)
        {
            flipsFired++;
            if (playCues) PlayFlipCue();
            LevelReached?.Invoke(LevelAfter(flipsFired));
        }
    }

    void PlayFlipCue()
    {
        UIAudio.Play(UICue.LevelUp);
        if (flipsFired == 1) Haptics.Heavy();
        else Haptics.Light();
    }
}

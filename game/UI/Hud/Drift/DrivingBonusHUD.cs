/*
 * Animates the figures it is given. The setters store targets and restart ages, the seconds since
 * each event; OnFrame advances the ages and derives the fade, count, swell, message and pop from
 * them. SetChainScore and ShowBonus enable the component, and HideImmediate disables it once the
 * group has faded out. The group stays up only during a chain or a bank, so a message alone does
 * not hold it.
 */
using Vantor.Audio;

namespace Vantor.UI.Hud;

/// <summary>The chain's score, which counts up and swells while a drift lasts, with its multiplier and its grade.</summary>
public sealed class DrivingBonusHUD : Component
{
    /// <summary>
    /// LongAgo marks an event as over, so it must stay longer than messageSeconds,
    /// multiplierPopSeconds and tickPunchSeconds.
    /// </summary>
    const float LongAgo = 10f, SwellRate = 12f, MessageInSeconds = 0.12f, MessageOutSeconds = 0.25f;

    [Authored] OpacityGroup group;
    [Authored] Text scoreLabel, multiplierLabel, bonusLabel;
    [Authored] float messageSeconds = 1.1f, countSpeed = 14f, fadeSeconds = 0.2f, slidePixels = 8f, idleAlpha = 0.72f;
    [Authored] float normalPeakScale = 1.05f, strongPeakScale = 1.08f, exceptionalPeakScale = 1.1f;
    [Authored] float multiplierPeakScale = 1.2f, multiplierPopSeconds = 0.3f;
    [Authored] Color accent = new(0.3f, 1f, 1f);
    [Authored] int tickStep = 25, fullDriftPoints = 6000;
    [Authored] float tickPunch = 0.05f, tickPunchSeconds = 0.09f, maxScoreGrowth = 0.8f, maxTickPitch = 1.3f, swellResetSeconds = 0.35f;

    Vector2? bonusPosition;
    float visibleScore, targetScore, multiplier, messageAge, popAge, tickAge, bankAge, messageScale, swell, targetSwell;
    Color messageColor;
    int lastTick;
    bool chain;

    /// <summary>Where slides are what is scored, that score stands alone, and here only the words.</summary>
    public void ShowFigures(bool shown) => scoreLabel.Node.Active = multiplierLabel.Node.Active = shown;

    public void SetChainScore(int score)
    {
        // Only a new chain starts from zero; within a chain the count goes on from the number on
        // show.
        if (!chain) (visibleScore, swell, lastTick) = (0f, 0f, 0);
        (chain, targetScore, Enabled) = (true, Math.Max(0, score), true);
    }

    /// <summary>
    /// With a pop of 0.3 seconds, an age of 0.05 stays, 0.2 turns back to 0.1, and a finished pop
    /// starts at 0. A value that is not finite changes nothing, and one below 1 is shown as 1.
    /// </summary>
    public void SetMultiplier(float value)
    {
        if (!float.IsFinite(value)) return;
        // In a good drift it rises twelve times a second, and a pop that began anew each time would flicker. So it goes on from its size.
        if (value > multiplier) popAge = MathF.Max(0f, MathF.Min(popAge, multiplierPopSeconds - popAge));
        multiplier = MathF.Max(1f, value);
        HudText.ShowFixed(multiplierLabel, "×", multiplier, decimals: 1);
    }

    /// <summary>
    /// The root makes the early points count most: 1500 of 6000 already gives half the swell.
    /// </summary>
    public void SetDriftPoints(int points) => targetSwell = MathF.Sqrt(Maths.Clamp01((float)points / fullDriftPoints));

    public void ShowBonus(string text, BonusTier tier)
    {
        (bonusLabel.Value, messageAge, Enabled) = (text, 0f, true);
        messageColor = tier == BonusTier.Normal ? Color.White : accent;
        messageScale = tier switch { BonusTier.Normal => normalPeakScale, BonusTier.Strong => strongPeakScale, _ => exceptionalPeakScale };
    }

    public void EndChain() => (chain, bankAge) = (false, LongAgo);

    /// <summary>After the chain's end: what a clean drift has brought stays up, as large as it has grown, until it could be read.</summary>
    public void Bank() => bankAge = 0f;

    /// <summary>Between chains it is disabled, and costs nothing.</summary>
    public void HideImmediate()
    {
        chain = false;
        swell = 0f;
        targetSwell = 0f;
        visibleScore = 0f;
        targetScore = 0f;
        lastTick = 0;
        // At creation the multiplier is still 0, so this call starts a pop; the ages must be set
        // after it to end that pop again.
        SetMultiplier(1f);
        messageAge = popAge = tickAge = bankAge = LongAgo;
        (group.Alpha, bonusLabel.Alpha, Enabled) = (0f, 0f, false);
    }

    bool IsBanked => bankAge < messageSeconds;

    protected override void OnCreate() => HideImmediate();

    protected override void OnFrame()
    {
        float dt = Time.Frame;
        messageAge += dt;
        popAge += dt;
        tickAge += dt;
        bankAge += dt;
        bool stays = chain || IsBanked;
        group.Alpha = Maths.MoveTowards(group.Alpha, stays ? 1f : 0f, dt / fadeSeconds);
        // Waiting for zero alpha lets the last score fade out before its values are cleared.
        if (!stays && group.Alpha <= 0f)
        {
            HideImmediate();
            return;
        }
        CountUp(dt);
        ShowMessage();
        float pop = popAge < multiplierPopSeconds ? Easing.Arch(popAge / multiplierPopSeconds) : 0f;
        multiplierLabel.Node.LocalScale = new Vector3(Maths.Lerp(1f, multiplierPeakScale, pop));
        multiplierLabel.Tint = Color.Lerp(Color.White, accent, pop);
    }

    void CountUp(float dt)
    {
        visibleScore = Smooth.Towards(visibleScore, targetScore, countSpeed, dt);
        // Easing only comes near its target, so the last half point is closed in one step.
        if (MathF.Abs(targetScore - visibleScore) <= 0.5f) visibleScore = targetScore;
        // With a step of 25, a shown score of 260 is tick 10. The Max keeps a step of zero from
        // dividing.
        int shown = Maths.RoundToInt(visibleScore), tick = shown / Math.Max(1, tickStep);
        HudText.ShowGrouped(scoreLabel, shown);
        // A frame that passes several steps still plays one tick, and the pitch rises with the
        // swell.
        if (chain && tick > lastTick)
        {
            UIAudio.PlayDetail(UICue.DriftScoreTick, Maths.Lerp(1f, maxTickPitch, swell));
            tickAge = 0f;
        }
        lastTick = tick;

        // Growth is eased, while shrinking is linear and takes swellResetSeconds from full size. A
        // banked score keeps its size although its target is already 0.
        if (targetSwell > swell) swell = Smooth.Towards(swell, targetSwell, SwellRate, dt);
        else if (!IsBanked) swell = Maths.MoveTowards(swell, targetSwell, dt / swellResetSeconds);
        float punch = Maths.Lerp(tickPunch, 0f, tickAge / tickPunchSeconds);
        // At full swell a fresh tick gives 1.05 times 1.8, or 1.89.
        scoreLabel.Node.LocalScale = new Vector3((1f + punch) * (1f + maxScoreGrowth * swell));
    }

    void ShowMessage()
    {
        float arrived = Maths.Clamp01(messageAge / MessageInSeconds);
        // With 1.1 seconds in all, the message starts to fade at 0.85 and is half gone at 0.975.
        float staying = Maths.Clamp01((messageSeconds - messageAge) / MessageOutSeconds);
        // The resting place is stored before the first slide, so the offsets do not add up from
        // frame to frame.
        bonusPosition ??= bonusLabel.Rect.Position;
        bonusLabel.Tint = messageColor.WithAlpha(arrived * staying);
        bonusLabel.Rect.Position = bonusPosition.Value + Vector2.Down * ((1f - arrived) * slidePixels);
        bonusLabel.Node.LocalScale = new Vector3(Maths.Lerp(messageScale, 1f, arrived));
        // The score dims to idleAlpha as the message leaves.
        scoreLabel.Alpha = Maths.Lerp(idleAlpha, 1f, staying);
    }
}

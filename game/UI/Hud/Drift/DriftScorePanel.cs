/*
 * Shows drift points in two scoring modes. Begin clears the state for a race and places the total;
 * after that UpdateStoryDriftScore or UpdateDriftScore passes in the current figures, and both
 * draw through Show. Show keeps its own displayed total and eases it towards the real one, so it
 * has to be called repeatedly for the number to arrive. Number easing runs on frame time, while
 * the pops and the wall tint run on unscaled time.
 */
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>The score of a drift race: the running chain, the total, and how near that is to the target.</summary>
public sealed class DriftScorePanel : Component
{
    public const float EaseRate = 14f;

    const float StandingHeight = 140f;
    const float ScorePopSeconds = 0.13f, TotalPopSeconds = 0.18f, ScorePop = 0.1f, TotalPop = 0.14f, WallSeconds = 0.45f;

    static readonly Color DriftIdle = new(0.86f, 0.88f, 0.94f), DriftWall = new(0.96f, 0.26f, 0.2f);

    [Authored] Node live, total;
    [Authored] Text scoreLabel, multiplierLabel, totalCaption, totalLabel;
    [Authored] Graphic targetFill;

    int targetScore, lastBankedTotal, lastTransitions;
    bool targetWasMet;
    /// <summary>
    /// The two pop values run from 0, just begun, to 1, at rest. totalWallUntil is a moment on the
    /// unscaled clock.
    /// </summary>
    float displayActive, displayTotal, scorePopT = 1f, totalPopT = 1f, totalWallUntil;
    float? totalHeight;

    /// <param name="target">0 for none.</param>
    /// <param name="againstRival">The player's place stands where the total usually is.</param>
    public void Begin(int target, bool againstRival = false)
    {
        UiRect place = total.Rect();
        // The height is remembered only at the first call, so a second Begin against a rival does
        // not lower the total by another 140.
        totalHeight ??= place.Position.Y;
        place.Position = place.Position.WithY(totalHeight.Value - (againstRival ? StandingHeight : 0f));
        targetScore = target;
        targetWasMet = false;
        lastBankedTotal = 0;
        lastTransitions = 0;
        displayActive = 0f;
        displayTotal = 0f;
        scorePopT = 1f;
        totalPopT = 1f;
        totalWallUntil = -1f;
        totalCaption.Value = target > 0 ? $"TARGET {target:N0}" : "TOTAL SCORE";
        (totalLabel.Value, live.Active, targetFill.Node.Active) = ("0", false, target > 0);
        UiFill.SetPercent(targetFill.Rect, 0f);
    }

    /// <summary>A story race, in which every slide adds straight to the total.</summary>
    public void UpdateStoryDriftScore(DriftScoreTracker? tracker)
    {
        int score = tracker?.Score ?? 0;
        scoreLabel.Value = "DRIFTING";
        Show(tracker is { IsScoring: true }, tracker?.Combo ?? 1f, score);

        bool met = targetScore > 0 && score >= targetScore;
        // A score of 1500 against a target of 3000 fills 50 percent. Without a target the division
        // is skipped.
        UiFill.SetPercent(targetFill.Rect, targetScore > 0 ? score * 100f / targetScore : 0f);
        targetFill.Color = met ? HudColors.CountdownGo : Color.White;
        // targetWasMet holds until the next Begin, so the cue plays once even if the score dips
        // and passes the target again.
        if (!met || targetWasMet) return;
        (targetWasMet, totalPopT) = (true, 0f);
        UIAudio.Play(UICue.RaceGood);
    }

    /// <summary>A competition, in which a chain is banked when it ends.</summary>
    public void UpdateDriftScore(bool chainActive, float activeScore, float multiplier, int transitions, int banked, bool bankedByWall)
    {
        // The comparison with the last banked total makes the pop fire once per change, though the
        // method may be called every frame. Begin sets it to 0, so an opening total of 0 stays
        // quiet.
        if (banked != lastBankedTotal) PopDriftTotal(bankedByWall);
        if (transitions != lastTransitions)
        {
            scorePopT = 0f;
            UIAudio.Play(UICue.RaceTick);
        }
        (lastBankedTotal, lastTransitions) = (banked, transitions);
        // The running number drops to 0 at once when the chain ends, so the next chain counts up
        // from nothing.
        displayActive = chainActive && activeScore > 0f ? Smooth.Towards(displayActive, activeScore, EaseRate, Time.Frame) : 0f;
        HudText.ShowGrouped(scoreLabel, Maths.RoundToInt(displayActive), "+");
        Show(chainActive, multiplier, banked);
    }

    void Show(bool scoring, float multiplier, int score)
    {
        live.Active = scoring;
        scoreLabel.Tint = HudColors.DriftActive;
        HudText.ShowFixed(multiplierLabel, "x", multiplier, decimals: 1);
        displayTotal = Smooth.Towards(displayTotal, score, EaseRate, Time.Frame);
        HudText.ShowGrouped(totalLabel, Maths.RoundToInt(displayTotal));
        totalLabel.Tint = Time.UnscaledNow < totalWallUntil ? DriftWall : DriftIdle;

        // At 60 frames a second each step is about 0.13, so this pop lasts some eight frames and
        // then rests at 1.
        scorePopT = MathF.Min(1f, scorePopT + Time.UnscaledFrame / ScorePopSeconds);
        totalPopT = MathF.Min(1f, totalPopT + Time.UnscaledFrame / TotalPopSeconds);
        live.LocalScale = new Vector3(1f + ScorePop * Easing.Arch(scorePopT));
        total.LocalScale = new Vector3(1f + TotalPop * Easing.Arch(totalPopT));
    }

    void PopDriftTotal(bool byWall)
    {
        totalPopT = 0f;
        UIAudio.Play(byWall ? UICue.RaceAlert : UICue.RaceGood);
        if (byWall) totalWallUntil = Time.UnscaledNow + WallSeconds;
        else HudHaptics.DriftBank();
    }
}

/*
 * Drives the gauge, the pursuit marker and the washes where a rival or mere distance is the goal.
 * TickChase reads the chase director and sets the wash in order of weight: the escape, then its
 * countdown, which overrides it, and the road only if the tone is still calm. The lesson is fed
 * from outside through ShowTutorialChase and must be ended with HideTutorialChase, which clears
 * the state for the next showing. Passes in both end in AnnouncePass.
 */
using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.UI.Hud;

// Runs without a finish line: the chase, its lesson, and the endless drive.
public sealed partial class RaceFeedbackHudView
{
    const float ChaseShowGapMetres = 30f, RoadWashFrom = 0.85f, TutorialGaugeMetres = 60f, PassFlashSeconds = 0.5f, PassHoldSeconds = 1.1f;
    const string CaptionToCatch = " m TO CATCH";

    ChaseState lastChaseState;
    float cleanStreakStart, shownToCatch;

    /// <param name="gap">The metres that the rival is ahead.</param>
    public void ShowTutorialChase(string rivalName, float gap, float closingRate, Node rival)
    {
        if (Mode != FeedbackMode.Tutorial) return;
        // Only on the first call of a showing; a reset on each call would throw away the gauge's
        // state all the time.
        if (!gapGauge.Node.Active)
        {
            gapGauge.ResetState();
            gapGauge.SetEndCaptions("CAUGHT", "");
        }
        ScreenBehaviour.SetShown(gapGauge, true);
        pursuit.Node.Active = true;
        // With the rival 12 m behind, gap is -12: the gauge stands at 0 without a caption, while
        // the pursuit marker still gets 12 m.
        float behind = MathF.Max(0f, gap), metres = MathF.Abs(gap);
        int left = Maths.RoundToInt(HudText.Steady(ref shownToCatch, behind, step: 1f));
        if (left > 0) gapGauge.SetCaption(left, CaptionToCatch);
        else gapGauge.SetCaption("");
        gapGauge.SetGap(-behind, TutorialGaugeMetres, Time.Frame);
        // The gap in seconds at the player's speed: 30 m at 20 is 1.5 s. Below 1, or without a
        // car, the speed counts as 1, which avoids a division by zero.
        pursuit.SetGap(rivalName, metres, metres / MathF.Max(1f, playerCar.OrNull()?.ActualSpeed ?? 1f), closingRate, gap > 0f, rival);
    }

    public void HideTutorialChase()
    {
        ScreenBehaviour.SetShown(gapGauge, false);
        pursuit.Node.Active = false;
        gapGauge.ResetState();
        pursuit.ResetState();
    }

    public void AnnounceTutorialPass()
    {
        if (Mode == FeedbackMode.Tutorial) AnnouncePass("PASSED", null);
    }

    void TickChase()
    {
        if (ChaseSessionDirector.Instance is not { } chase) return;
        // Compared before the state is stored, so a failure flashes once and not on every frame.
        if (chase.State != lastChaseState && chase.State == ChaseState.Failed) vignette.Flash(FeedbackTone.Critical, 1.2f);
        lastChaseState = chase.State;

        // A negative time left means that no escape is being counted.
        bool active = chase.State == ChaseState.ChaseActive, escaping = active && chase.EscapeSecondsLeft >= 0f;
        float metres = MathF.Max(0f, chase.LogicalGap);
        // An escape shows the gauge at any distance. Otherwise it appears at 30 m and goes below
        // 26 m, so a gap around the limit does not make it flicker.
        ShowGauge(escaping || (active && GapIsWorthShowing(metres, ChaseShowGapMetres)), metres, chase.EscapeDistance, losing: true);
        stakeLabel.Node.Active = active && chase.TracksScore;
        if (stakeLabel.Node.Active) HudText.ShowGrouped(stakeLabel, chase.ProjectedAward, "¥");

        float proximity = chase.EscapeProximity01;
        if (proximity > 0.01f) wash = (chase.EscapeDanger ? FeedbackTone.Critical : FeedbackPalette.Escalate(proximity), proximity);
        // While escaping this replaces the wash above, with a strength from 0.6 at full grace to 1
        // at none. Otherwise it only ends the countdown.
        TickKnockoutCountdown(escaping, chase.EscapeSecondsLeft, chase.EscapeGraceSeconds, BattleLossHold.None);
        if (wash.Tone == FeedbackTone.Calm && chase.ChaseDistance01 >= RoadWashFrom)
            wash = (FeedbackTone.Danger, Maths.InverseLerp(RoadWashFrom, 1f, chase.ChaseDistance01));
    }

    void HandleRivalCaught()
    {
        // The last one ends the chase, which has a word of its own.
        if (ChaseSessionDirector.Instance is { TargetRivalCount: >= 1 } won && won.RivalsCaught >= won.TargetRivalCount)
        {
            vignette.Flash(FeedbackTone.Good, PassFlashSeconds);
            return;
        }
        // The first match counts, so a chase for score names the award even if it has a target
        // count; without either there is no detail.
        AnnouncePass("PASSED!", ChaseSessionDirector.Instance switch
        {
            { TracksScore: true } chase => $"+¥{chase.LastAward:n0}",
            { TargetRivalCount: >= 1 } chase => $"{chase.RivalsCaught} / {chase.TargetRivalCount}",
            _ => null,
        });
    }

    void AnnouncePass(string title, string? detail)
    {
        vignette.Flash(FeedbackTone.Good, PassFlashSeconds);
        Announce(title, detail, FeedbackTone.Good, PassHoldSeconds);
    }

    void TickEndless(FinishLineTrigger run)
    {
        if (!FinishLineTrigger.IsRunUnderWay) return;
        if (run.RaceProgress < MetresAKilometre)
        {
            HudText.ShowInt(distanceLabel, Maths.RoundToInt(run.RaceProgress), " m");
            return;
        }
        HudText.Begin();
        AppendKilometres(run.RaceProgress);
        HudText.Append("\n<nobr>CLEAN ");
        // The distance since the clean streak began: at 5200 m, with a start at 3000 m, it reads
        // 2.2 km.
        AppendKilometres(run.RaceProgress - cleanStreakStart);
        HudText.Apply(distanceLabel);
    }

    /// <summary>
    /// Only appends; the caller begins the text and applies it, so two distances can share one
    /// label.
    /// </summary>
    static void AppendKilometres(float metres)
    {
        HudText.AppendFixed(HudText.Scale(metres / MetresAKilometre, decimals: 1), decimals: 1);
        HudText.Append(" km");
    }
}

/*
 * Shows the week's count and the steps towards the triple prize, either as they stand or climbing
 * from where they were before a race. Refresh reads the totals through ShowWeek and sets weekFrom
 * equal to weekTo, which leaves Roll nothing to do. Rewind has to follow a Refresh; it sets
 * weekFrom back and paints the earlier state. Roll then starts RollWeek, which fills the week and,
 * if the target was reached on the way, one step.
 */
using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>The week's missions towards the Superspin, and the weeks towards the triple one. After a race both climb in turn.</summary>
public sealed class WeekCard : Component
{
    const string StepsPaidCue = "NEW ROUND NEXT WEEK", ThisWeekCue = "BIG WEEK! KEEP GOING", NextWeekCue = "3× WEEK IS NEXT";
    const float WeekRollSeconds = 0.6f, StepRollSeconds = 0.45f, PopSeconds = 0.3f, StepPop = 1.12f;

    [Authored] Text weeklyCountLabel, weeklyTripleLabel, weeklyCaptionLabel;
    [Authored] LeaningBar weeklyFill, weeklyStepFill;
    [Authored] Graphic weeklyRim, weeklyRimFill, weeklyStepTrack;
    [Authored] Node weeklyPrizeSingle, weeklyPrizeTriple, weeklyPaidMark, stepBar;
    [Authored] Color tripleRim = new(1f, 0.749f, 0f), tripleFill = new(0.2f, 0.153f, 0.043f), tripleBar = new(1f, 0.839f, 0.298f);
    [Authored] Color tripleStepTrack = new(0.353f, 0.29f, 0.118f);

    (Color Rim, Color Fill, Color Bar, Color StepTrack)? restingColors;
    string restingCaption;
    int weekFrom, weekTo, weekTarget, stepTo, stepCount;
    Routine roll;

    public UiRect Rect => Node.Rect();
    public bool Rolling => roll is { IsDone: false };

    /// <summary>
    /// True if the roll crosses the target, as from 9 to 10 of 10. At stepTo 0 there is no step to
    /// climb.
    /// </summary>
    bool StepRolls => weekFrom < weekTarget && weekTo >= weekTarget && stepTo > 0;

    /// <summary>Shows the week as it stands, and ends a roll.</summary>
    public void Refresh()
    {
        StopRoutine(roll);
        stepBar.SetFlatScale(1f);
        ShowWeek();
        weekFrom = weekTo;
    }

    /// <summary>Goes back to before the race, until <see cref="Roll"/>.</summary>
    public void Rewind(int newlyCompleted)
    {
        // Missions beyond the target were not what earned the prize.
        weekFrom = Math.Clamp(DailyMissions.WeekProgress.Done - newlyCompleted, 0, weekTo);
        // With a target of 10, 12 done and 3 of them new, the week rolls from 9 to 10. With 1 new,
        // 11 is clamped to 10 and nothing rolls.
        if (weekFrom == weekTo) return;

        // Adds back the week that is about to be won: with 4 steps and 3 weeks left, stepTo is 1
        // and the label starts at 4 weeks to go.
        ShowState(paid: false, triple: false, StepRolls ? stepCount - stepTo + 1 : DailyMissions.WeeksToTripleSuper);
        PaintWeek(weekFrom);
        if (StepRolls) PaintSteps(stepTo - 1);
    }

    public void Roll()
    {
        if (weekFrom < weekTo) roll = StartRoutine(RollWeek());
    }

    static string InWeeksCopy(int weeks) => $"{weeks} WEEKS TO GO";

    string CountCopy(int count) => $"{count} / {weekTarget} MISSIONS";

    void ShowWeek()
    {
        (int count, weekTarget, bool paid) = DailyMissions.WeekProgress;
        bool triple = paid && DailyMissions.LastWeeklyWasTriple;
        weekTo = Math.Min(count, weekTarget);
        stepCount = Math.Max(1, EconomyFormulas.Spec.daily.MonthlyTripleSuperspinWeeks);
        stepTo = stepCount - (triple ? 0 : DailyMissions.WeeksToTripleSuper);

        // ShowState has to come after this, since it puts the words for an earned prize over the
        // count written here.
        PaintWeek(paid ? weekTarget : weekTo);
        PaintSteps(stepTo);
        ShowState(paid, triple, DailyMissions.WeeksToTripleSuper);
    }

    void ShowState(bool paid, bool triple, int weeksToTriple)
    {
        // Taken on the first call, before the triple look can overwrite the authored colours, and
        // kept from then on.
        restingColors ??= (weeklyRim.Color, weeklyRimFill.Color, weeklyFill.Color, weeklyStepTrack.Color);
        restingCaption ??= weeklyCaptionLabel.Value;
        bool tripleLook = triple || (!paid && weeksToTriple < 2);

        (weeklyRim.Color, weeklyRimFill.Color, weeklyFill.Color, weeklyStepTrack.Color) =
            tripleLook ? (tripleRim, tripleFill, tripleBar, tripleStepTrack) : restingColors.Value;
        (weeklyPrizeSingle.Active, weeklyPrizeTriple.Active, weeklyPaidMark.Active) = (!paid && !tripleLook, !paid && tripleLook, paid);
        weeklyCaptionLabel.Value = paid ? CountCopy(weekTarget) : restingCaption;
        // With one week left, the cue speaks of next week if this week's prize is paid, and of
        // this week if it is not.
        weeklyTripleLabel.Value = triple ? StepsPaidCue : weeksToTriple >= 2 ? InWeeksCopy(weeksToTriple) : paid ? NextWeekCue : ThisWeekCue;
        if (paid) weeklyCountLabel.Value = triple ? "3× SUPERSPIN EARNED" : "SUPERSPIN EARNED";
    }

    /// <summary>
    /// A target below 1 gives a full bar instead of a division by zero.
    /// </summary>
    void PaintWeek(float count) =>
        (weeklyCountLabel.Value, weeklyFill.Value) = (CountCopy((int)MathF.Round(count)), weekTarget < 1 ? 1f : count / weekTarget);

    void PaintSteps(float steps) => weeklyStepFill.Value = steps / stepCount;

    IEnumerator RollWeek()
    {
        yield return MenuMotion.Over(WeekRollSeconds, t => PaintWeek(Maths.Lerp(weekFrom, weekTo, Easing.OutCubic(t))));
        // Refresh would not do here: it stops this routine and sets weekFrom to weekTo, which
        // makes StepRolls false.
        ShowWeek();
        if (!StepRolls) yield break;

        yield return MenuMotion.Over(StepRollSeconds, t => PaintSteps(stepTo - 1 + Easing.OutCubic(t)));
        UIAudio.Play(UICue.Milestone);
        yield return MenuMotion.Over(PopSeconds, t => stepBar.SetFlatScale(Maths.Lerp(StepPop, 1f, Easing.OutCubic(t))));
    }
}

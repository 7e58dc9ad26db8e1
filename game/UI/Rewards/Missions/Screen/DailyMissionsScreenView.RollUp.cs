/*
 * Runs the show after a race on one clock, entranceElapsed, which is negative while no show runs.
 * BeginMoment starts it, TickMoment slides the cards and lets TickRoll move the bars, and when the
 * last bar is full the week card starts its own roll. EndMoment follows once the week and the pops
 * have come to rest, and may start the pulse of the button. TrySkip jumps to the end values.
 */
using Vantor.Audio;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

// After a race: the cards slide in, their bars roll up one after another, the week climbs, and a spin that waits makes the button breathe.
public sealed partial class DailyMissionsScreenView
{
    const float CardEnterSeconds = 0.38f, CardStagger = 0.08f, CardEnterOffset = 1150f, EntranceSeconds = 0.62f;
    const float RollsStartAfter = 0.45f, RowStagger = 0.2f, RollDuration = 0.85f;
    const string SpinSign = "<color=#59FFBF><sprite name=\"wheel_spin\" tint=1></color> ";

    [Authored] Text continueLabel;
    [Authored] ShineSweep sweepBar;
    [Authored] string continueCopy = "CONTINUE", spinCopy = "SPIN THE WHEEL";
    [Authored] float pulseHz = 1.25f, pulseGrowth = 0.04f;

    float entranceElapsed = -1f, pulseStart;
    bool rolling, spinState, pulsing;

    static bool SpinWaits => IsPostRaceRollUp && DailyMissionSession.WheelSpinsEarned > 0 && WheelSpinWallet.HasSpin;

    void BeginMoment(bool rollUp)
    {
        spinState = SpinWaits;
        continueLabel.Value = spinState
            ? SpinSign + LocalizationService.Get("ui.dailymissions.spin_the_wheel", spinCopy)
            : LocalizationService.Get("ui.dailymissions.label.continuebutton_label", continueCopy);
        SetPulse(false);
        if (!rollUp) return;

        // Needs the rows from BuildRows and the totals from weekCard.Refresh, so OnShow has to
        // make both before this runs.
        weekCard.Rewind(rows.Count(row => row.Rolls && row.Completed));
        (entranceElapsed, rolling) = (0f, true);
        // Moves the cards to their start, 1150 to the side, without waiting for the next tick.
        TickMoment(0f);
    }

    void TickMoment(float deltaTime)
    {
        if (pulsing) TickPulse(Time.UnscaledNow);
        if (entranceElapsed < 0f) return;

        entranceElapsed += deltaTime;
        if (rolling) TickRoll();
        bool popping = false;
        for (int i = 0; i < missionCards.Length; i++)
        {
            // The third card sets off at 0.16 s and arrives at 0.54 s, within the 0.62 s of the
            // entrance.
            float away = 1f - Easing.OutCubic((entranceElapsed - CardStagger * i) / CardEnterSeconds);
            missionCards[i].Rect.Position = cardHome[i] + new Vector2(CardEnterOffset * away, 0f);
            missionCards[i].Tick(deltaTime);
            popping |= missionCards[i].IsPopping;
        }
        if (!rolling && !weekCard.Rolling && !popping && entranceElapsed >= EntranceSeconds) EndMoment();
    }

    void TickRoll()
    {
        float delay = RollsStartAfter;
        // Worked out anew on each pass, and true while a bar is short of its end. Rows that do not
        // roll add no delay: two that do start at 0.45 and 0.65 s and end at 1.3 and 1.5 s.
        rolling = false;
        foreach (Row row in rows)
        {
            if (!row.Rolls) continue;
            float rolled = (entranceElapsed - delay) / RollDuration;
            (delay, rolling) = (delay + RowStagger, rolling || rolled < 1f);
            if (rolled < 0f || row.Announced) continue;

            row.Card.ShowGain(row.Gain);
            row.Paint(rolled);
            row.Announced = rolled >= 1f;
            if (!row.Announced || !row.Completed) continue;

            UIAudio.Play(UICue.Milestone);
            // Comes after Paint, which has just switched the stamp on.
            row.Card.Stamp();
        }
        if (!rolling) weekCard.Roll();
    }

    bool TrySkip()
    {
        // With no bar rolling there is nothing to skip before the show or after the entrance time.
        // The week's climb alone does not use up the press.
        if (!rolling && entranceElapsed is < 0f or >= EntranceSeconds) return false;
        (rolling, entranceElapsed) = (false, MathF.Max(entranceElapsed, EntranceSeconds));
        foreach (Row row in rows.Where(row => row.Rolls))
        {
            row.Paint(1f);
            row.Card.ShowGain(row.Gain);
        }
        // Ends in weekCard.Refresh, which stops the week's roll and shows its final state.
        RefreshExtras();
        return true;
    }

    void EndMoment()
    {
        entranceElapsed = -1f;
        SetPulse(spinState && !continuing);
    }

    void SetPulse(bool on)
    {
        (pulsing, pulseStart) = (on, Time.UnscaledNow);
        continueButton.Node.SetFlatScale(1f);
        if (on) sweepBar.StartLoop(pulseStart);
        else sweepBar.Stop();
    }

    void TickPulse(float now)
    {
        continueButton.Node.Breathe(now - pulseStart, pulseHz, pulseGrowth);
        sweepBar.Tick(now);
    }
}

/*
 * Turns the gap between the player and a chase rival into the power, cornering and top speed
 * multipliers that the rival drives with. StepApproach serves while the player closes in and also
 * returns a speed to hold; StepDuel runs the timers for pressure, giving way and counterattack.
 * Both move the same Assist by a limited step per call and hand it to Apply, so the rival's
 * strength does not jump when one takes over from the other. Spent is final until Reset, which
 * therefore has to come before another duel.
 */
using Vantor.AI;
using Vantor.Vehicle;

namespace Vantor.Race;

public enum ChaseDuelPhase { Approach, Matching, Duel, Counter, Spent }

/// <summary>
/// Paces a chase's rival. Pressed from behind it fights, leaves openings, tires and gives up; passed, it strikes back once.
/// A lead is the rival's, in metres, and negative while the player is ahead.
/// </summary>
public sealed class ChaseDuelPacer
{
    public const float MatchEndGap = 10f, RunAwayGap = 30f;

    const float MatchStartGap = 60f, MatchedClosingSpeed = 1f, FullPushShortfall = 5f;
    const float PressureGap = 8f, GiveGap = 25f, EaseGap = 16f, RunAwayBlend = 10f, TiringShare = 0.7f;
    const float ResponseSeconds = 0.8f, SpentResponseSeconds = 2f, CounterattackSeconds = 3f;
    const float SpentPower = 0.7f, SpentPace = 0.88f, AnswerLead = 20f, AnswerSpeed = 12f;

    /// <summary>The lead with which a rival counts as ahead again: side by side it trembles, and one pass would be two.</summary>
    const float RegainedLead = 1f;

    float budget = 10f, holdSeconds, giveSeconds = float.PositiveInfinity, openingEvery = 3f;
    float pressureTimer, counterTimer, duelTime, giveTimer, spentTime;
    bool counterUsed, wasPassed, nitroAnswered, playerNitroWas, tiringRaised;

    /// <summary>From -1, easing off, to 1, pushing.</summary>
    public float Assist { get; private set; }
    public ChaseDuelPhase Phase { get; private set; }

    /// <summary>Seconds under pressure so far.</summary>
    public float BudgetUsed { get; private set; }
    public bool Spent { get; private set; }
    public int OpeningsForced { get; private set; }

    /// <summary>
    /// Jumps to 1 once the rival is spent, even with budget left, as after a second pass. Reset
    /// keeps the budget at 1 second or more, so the division holds.
    /// </summary>
    public float Tired01 => Spent ? 1f : Maths.Clamp01(BudgetUsed / budget);
    public float SpentFade01 => Maths.Clamp01(spentTime / SpentResponseSeconds);
    public bool Counterattacking => counterTimer > 0f;

    /// <summary>At the start of a duel the rival does not yield to pressure.</summary>
    public bool Holding => !Spent && duelTime < holdSeconds;

    /// <summary>
    /// Without a profile there is no hold, the rival never gives way by time alone, and openings
    /// come every 3 seconds of pressure.
    /// </summary>
    public void Reset(float budgetSeconds, RaceDifficultyProfile profile)
    {
        (budget, holdSeconds) = (MathF.Max(1f, budgetSeconds), profile?.duelHoldSeconds ?? 0f);
        (giveSeconds, openingEvery) = (profile?.duelGiveSeconds ?? float.PositiveInfinity, profile?.openingEverySeconds ?? 3f);
        Assist = BudgetUsed = pressureTimer = counterTimer = duelTime = giveTimer = spentTime = 0f;
        Spent = counterUsed = wasPassed = nitroAnswered = playerNitroWas = tiringRaised = false;
        (Phase, OpeningsForced) = (ChaseDuelPhase.Approach, 0);
    }

    /// <returns>The speed that the rival should hold while the player closes in.</returns>
    public float StepApproach(float dt, ChaseCar rival, CarController_V2 player, float playerPace, float lead,
        float closingSpeed, float minimumSpeed, RaceDifficultyProfile profile, float fatiguePower)
    {
        // The bounds run from far to near, so this grows from 0 at 60 m to 1 at 10 m, and the
        // closing speed shifts to 1 with it.
        float match = Maths.SmoothRamp(MatchStartGap, MatchEndGap, lead);
        Phase = match > 0f ? ChaseDuelPhase.Matching : ChaseDuelPhase.Approach;
        float pace = MathF.Max(minimumSpeed, playerPace - Maths.Lerp(closingSpeed, MatchedClosingSpeed, match));
        // Pushes only as hard as the rival is short of its pace: at full match, 2.5 too slow gives
        // 0.5.
        float target = player.Nitro.IsActive ? 0f : match * Maths.Clamp01((pace - rival.Car.ActualSpeed) / FullPushShortfall);
        Assist = Maths.MoveTowards(Assist, target, dt / ResponseSeconds);
        Apply(rival, profile, fatiguePower, lead);
        return pace;
    }

    public void StepDuel(float dt, ChaseCar rival, CarController_V2 player, float lead, RaceDifficultyProfile profile, float fatiguePower)
    {
        bool nitro = player.Nitro.IsActive, nitroStarted = nitro && !playerNitroWas;
        playerNitroWas = nitro;
        duelTime += dt;
        if (Spent) spentTime += dt;
        // An answer given during the hold does not use up the single one allowed after it.
        if (Holding) nitroAnswered = false;
        StepGiving(dt, rival, lead);
        StepPressure(dt, rival, lead);
        // Once passed, the rival must lead by 1 m to count as ahead: leads of -0.2, 0.4 and -0.1
        // are one pass.
        StepCounterattack(dt, rival, passed: lead < (wasPassed ? RegainedLead : 0f));
        // Read after the three steps, since each of them can end in MarkSpent.
        Phase = Spent ? ChaseDuelPhase.Spent : Counterattacking ? ChaseDuelPhase.Counter : ChaseDuelPhase.Duel;
        Assist = Maths.MoveTowards(Assist, TargetAssist(lead, nitro), dt / (Spent ? SpentResponseSeconds : ResponseSeconds));
        Apply(rival, profile, fatiguePower, lead);

        bool canAnswer = !nitroAnswered && !Spent && profile.nitro != RivalNitroPolicy.None && rival.Car.ActualSpeed > AnswerSpeed;
        // Only the frame in which nitro starts can draw an answer; if it is refused then, the
        // player has to start nitro anew.
        if (!nitroStarted || !canAnswer || lead >= AnswerLead) return;
        nitroAnswered = true;
        rival.AnswerNitro();
    }

    public void MarkSpent(ChaseCar rival)
    {
        // Several rules can end the duel, and this lets the tell go out just once.
        if (Spent) return;
        (Spent, counterTimer) = (true, 0f);
        RivalTells.RaiseSpent(rival.Bot);
    }

    public void Apply(ChaseCar rival, RaceDifficultyProfile profile, float fatiguePower, float lead)
    {
        float power = 1f + Assist * profile.maxPowerBonus, corner = 1f + Assist * profile.maxCornerBonus;
        // The top speed bonus is for a rival in front; one that has been passed gains only power
        // and cornering.
        float top = lead >= 0f ? 1f + Assist * profile.maxTopSpeedBonus : 1f;
        if (Assist < 0f)
        {
            // Half eased, a spent rival has 0.85 of its power.
            power = Maths.Lerp(1f, Spent ? SpentPower : profile.easePowerFloor, -Assist);
            corner = top = RaceDifficultyProfile.EasedPace(Spent ? SpentPace : profile.easePaceFloor, -Assist);
        }
        rival.SetPerformance(power * fatiguePower, corner * profile.basePace, top * profile.basePace);
    }

    /// <summary>A player who only stays near gets past in the end.</summary>
    void StepGiving(float dt, ChaseCar rival, float lead)
    {
        // The timer runs only while the lead is under 25 m, also when the player is ahead, and
        // keeps its total when the gap opens.
        if (Spent || lead >= GiveGap || (giveTimer += dt) < giveSeconds) return;
        rival.LeaveOpening();
        MarkSpent(rival);
    }

    void StepPressure(float dt, ChaseCar rival, float lead)
    {
        if (Spent || Holding || lead is < 0f or > PressureGap)
        {
            // Out of the pressure range the wait for an opening drains at twice the speed it
            // filled, while BudgetUsed stays as it is.
            pressureTimer = MathF.Max(0f, pressureTimer - 2f * dt);
            return;
        }
        (BudgetUsed, pressureTimer) = (BudgetUsed + dt, pressureTimer + dt);
        if (pressureTimer >= openingEvery)
        {
            (pressureTimer, OpeningsForced) = (0f, OpeningsForced + 1);
            rival.LeaveOpening();
        }
        if (!tiringRaised && BudgetUsed >= TiringShare * budget)
        {
            tiringRaised = true;
            RivalTells.RaiseTiringStarted(rival.Bot);
        }
        // With a budget of 10 seconds the tiring tell comes at 7 and the end at 10.
        if (BudgetUsed >= budget) MarkSpent(rival);
    }

    void StepCounterattack(float dt, ChaseCar rival, bool passed)
    {
        // The first pass starts the counterattack, and a second one spends the rival.
        bool justPassed = passed && !wasPassed && !Spent;
        wasPassed = passed;
        if (justPassed && counterUsed) MarkSpent(rival);
        else if (justPassed)
        {
            (counterUsed, counterTimer) = (true, CounterattackSeconds);
            RivalTells.RaiseCounterattackStarted(rival.Bot);
        }
        if (!Counterattacking) return;
        // Retaking the lead ends the counterattack at once; still being behind after 3 seconds
        // spends the rival.
        counterTimer = passed ? counterTimer - dt : 0f;
        if (passed && counterTimer <= 0f) MarkSpent(rival);
    }

    // Far ahead the easing fades out: a rival that has got away is not handed back.
    float TargetAssist(float lead, bool playerNitro)
    {
        float within = 1f - Maths.Clamp01((lead - RunAwayGap) / RunAwayBlend);
        if (Spent) return -within;
        if (Counterattacking) return 1f;
        // Eases by 0.4 at 20 m and by 0.5 at 35 m, where half has faded out again; from 40 m on
        // there is none.
        if (lead > EaseGap) return -Maths.Clamp01((lead - EaseGap) / RunAwayBlend) * within;
        // The push grows as the player nears: none at 12 m, half at 7 m, full at 2 m.
        return playerNitro && !Holding ? 0f : Maths.InverseLerp(12f, 2f, lead);
    }
}

/*
 * Runs the duel with one rival as nested coroutines. Chase spawns the rival and lets the player
 * close in, Fight has it resist and then tire, and Pass celebrates a lead that was held long
 * enough. In each frame of both loops SteerRival caps the rival's speed by Phase, and FellBehind
 * tells whether CatchUpRewind must set the player closer. JudgeLead accepts a lead at the finish
 * line instead; either way Phase becomes Passed and DeliveryRequirementsMet is set.
 */
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Story;

// After the lessons, a car ahead: it lets itself be caught, fights back for a while, and tires.
public sealed partial class DrivingTutorialDirector
{
    public enum ChasePhase { None, Approach, Resist, Tired, Passed }

    const float ChaseResistGain = 0.5f, ChaseCapResponse = 1.5f, ChaseDroppedPace = 0.6f, TiredPower = 0.5f;
    const float ChaseFallBehindSeconds = 1.2f, ChaseStallSpeed = 3f, ChaseStallSeconds = 2.5f, ChasePassConfirmSeconds = 0.5f;
    const float ApproachSlack = 40f, FightingShare = 0.6f, PassLengths = 1.2f;
    const float PassDipScale = 0.4f, PassDipEase = 0.06f, PassDipHold = 0.16f, PassDipRecover = 0.34f;

    [Authored] float chaseApproachClosing = 5f, chaseCardGap = 30f, chaseResistGap = 12f, chaseResistSeconds = 20f;
    [Authored] float chaseTireBeforeEnd = 280f, chaseTiredPace = 0.82f, chaseFallBehindGap = 55f, chaseRewindBehind = 18f;

    float lastChaseGap = float.NaN, behindSeconds, stallSeconds;

    /// <summary>Finishes without a pass. After each the rival tires sooner.</summary>
    int undelivered;

    public ChasePhase Phase { get; private set; }

    /// <summary>
    /// Positive while the rival is ahead. Without a rival it is infinite, so that its absence
    /// cannot pass for a lead.
    /// </summary>
    float RivalGap => RivalAlive ? rival.Car.RaceDistance - car.RaceDistance : float.PositiveInfinity;
    /// <summary>
    /// After one finish without a pass, the default of 280 becomes 560.
    /// </summary>
    float TireBeforeEnd => chaseTireBeforeEnd * (1 + undelivered);
    float RoadLeft => road.RaceLength - car.RaceDistance;

    IEnumerator Chase()
    {
        SpawnRival();
        if (!RivalAlive)
        {
            Log.Error("[DrivingTutorial] Invalid delivery rival content; restarting the race.");
            StoryMissionFlow.RetryRaceStage();
            yield break;
        }
        (Phase, behindSeconds, stallSeconds) = (ChasePhase.Approach, 0f, 0f);

        // The last corner's praise is read first.
        float announceAt = Time.Now + CalloutSeconds;
        while (RivalAlive && RivalGap > chaseCardGap)
        {
            if (Time.Now >= announceAt)
            {
                announceAt = float.PositiveInfinity;
                TutorialPacing.Callout("YOU'RE READY", "SOMEONE'S UP AHEAD", FeedbackTone.Triumph, 2.4f);
            }
            SteerRival();

            // Where the road is too short to close the gap by driving, the player is set behind the rival instead.
            yield return FellBehind(chaseSpawnAhead.Y + ApproachSlack) || RoadLeft <= chaseTireBeforeEnd ? CatchUpRewind() : null;
        }
        yield return Fight();
    }

    IEnumerator Fight()
    {
        (Phase, behindSeconds, stallSeconds) = (ChasePhase.Resist, 0f, 0f);
        float foughtSeconds = 0f, leadSeconds = 0f;
        while (RivalAlive)
        {
            float gap = RivalGap;
            // Only time spent within 0.6 × 55 = 33 of the rival wears it out, so hanging far back
            // does not. When the road runs short it tires regardless.
            if (gap < FightingShare * chaseFallBehindGap) foughtSeconds += Time.Frame;
            if (Phase == ChasePhase.Resist && (foughtSeconds >= chaseResistSeconds || RoadLeft <= TireBeforeEnd)) TireRival();
            SteerRival();
            FeedChaseHud(gap);
            // With half lengths of 2.1 each, the lead must be 1.2 × 4.2 = 5.04, and one frame
            // below that starts the half second again.
            leadSeconds = -gap >= PassLengths * (car.BodyHalfLength + rival.Car.BodyHalfLength) ? leadSeconds + Time.Frame : 0f;
            if (leadSeconds >= ChasePassConfirmSeconds)
            {
                yield return Pass();
                yield break;
            }
            yield return FellBehind(chaseFallBehindGap) ? CatchUpRewind() : null;
        }
    }

    void TireRival()
    {
        Phase = ChasePhase.Tired;
        rival.SetModeDrivePowerMultiplier(TiredPower);
        // A player who is already in front is not told to go past.
        if (RivalGap > 0f) TutorialPacing.Callout("THEY'RE FADING", "GO PAST NOW", FeedbackTone.Good, CalloutSeconds);
    }

    void SteerRival()
    {
        float speed = car.ActualSpeed;
        // The caps follow the player's own speed. In Resist, a gap of 4 gives (12 - 4) × 0.5 = 4
        // above it, so the rival pulls away; a gap of 30 gives -9, held to -4, so it lets the
        // player come back.
        rival.SetRendezvousSpeedCap(Phase switch
        {
            ChasePhase.Approach => speed - chaseApproachClosing,
            ChasePhase.Resist => speed + Maths.Clamp((chaseResistGap - RivalGap) * ChaseResistGain, -4f, 5f),
            ChasePhase.Tired => speed * chaseTiredPace,
            _ => speed * ChaseDroppedPace,
        }, ChaseCapResponse);
    }

    bool FellBehind(float gapLimit)
    {
        // Call this once a frame, since it advances both timers itself. Each starts again from 0
        // as soon as its condition lapses, so short dips do not add up to a rewind.
        behindSeconds = RivalGap > gapLimit ? behindSeconds + Time.Frame : 0f;
        stallSeconds = car.ActualSpeed < ChaseStallSpeed ? stallSeconds + Time.Frame : 0f;
        return behindSeconds >= ChaseFallBehindSeconds || stallSeconds >= ChaseStallSeconds;
    }

    void FeedChaseHud(float gap)
    {
        // Positive while the gap shrinks. The first frame after a rewind has no earlier gap and
        // shows 0, where the jump would have given a huge speed.
        float closing = float.IsNaN(lastChaseGap) || Time.Frame <= 0f ? 0f : (lastChaseGap - gap) / Time.Frame;
        lastChaseGap = gap;
        Hud?.ShowTutorialChase(RivalName, gap, closing, rival.Car.Node);
    }

    IEnumerator CatchUpRewind()
    {
        (behindSeconds, stallSeconds, lastChaseGap) = (0f, 0f, float.NaN);
        yield return pacing.StopAndWipe(() =>
        {
            // The player gets the rival's speed, so the new gap does not open or close at once,
            // and keeps the drift score. Near the start the place is held at 0.
            if (RivalAlive) WarpTo(Math.Max(0f, rival.Car.RaceDistance - chaseRewindBehind), rival.Car.ActualSpeed, tracker.Score);
            Hud?.HideTutorialChase();    // or it tells the old gap until the player drives on
        });
        TutorialPacing.Callout("CATCH UP", "STAY ON THEIR TAIL", FeedbackTone.Caution, RewindCalloutSeconds);
        yield return TutorialPacing.WaitForThumb(() => session, TutorialGestureKind.None);
        pacing.Unfreeze();
    }

    /// <summary>Whoever leads at the line has passed the rival, even if he has not held it for long. The race is judged right after this.</summary>
    void JudgeLead()
    {
        // Phase is Passed once Pass has begun, so a finish during its slow motion is not judged a
        // second time. In Approach a lead does not count.
        if (!session || Phase is not (ChasePhase.Resist or ChasePhase.Tired)) return;
        Restart(null);
        Hud?.HideTutorialChase();
        if (RivalGap < 0f) (Phase, DeliveryRequirementsMet) = (ChasePhase.Passed, true);
    }

    /// <summary>
    /// Success is recorded before the effect starts, so reaching the line during the slow motion
    /// cannot lose it.
    /// </summary>
    IEnumerator Pass()
    {
        (Phase, DeliveryRequirementsMet) = (ChasePhase.Passed, true);
        Hud?.HideTutorialChase();
        Hud?.AnnounceTutorialPass();
        WithdrawRival();
        StartRoutine(FadeRivalOut());

        const float HoldEnd = PassDipEase + PassDipHold;
        // Counted in unscaled time, because the loop slows the game's own clock and would stretch
        // itself. Depth reaches 1 at 0.06 seconds, holds until 0.22 and is back to 0 at 0.56,
        // which takes the time scale from 1 to 0.4 and back.
        for (float t = 0f; t < HoldEnd + PassDipRecover; t += Time.UnscaledFrame)
        {
            float depth = Maths.SmoothRamp(0f, PassDipEase, t) - Maths.SmoothRamp(HoldEnd, HoldEnd + PassDipRecover, t);
            pacing.SetTimeScale(Maths.Lerp(1f, PassDipScale, depth));
            yield return null;
        }
        // The last pass of the loop comes before the ramp's end, so full speed is set outright.
        pacing.SetTimeScale(1f);
    }
}

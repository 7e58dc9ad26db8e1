/*
 * Spin plants a prize already drawn in a slot ahead of the marker and fixes the length and shape
 * of the whole approach before anything moves. After that Tick calls Roll, which advances a clock
 * and asks Sample where the strip stands at that time. The offset depends on the clock and not on
 * earlier frames, so Hurry can jump ahead and still arrive at the same prize. Running out of time
 * and being cut short both end in FinishImmediately, which snaps to the prize and raises Landed.
 */
namespace Vantor.UI.Rewards;

// A spin cruises, brakes to a point just past or short of the prize, waits there, and settles on it.
public sealed partial class WheelSpinReel
{
    const float SoonestHurry = 0.5f;

    [Authored] int minimumTravelSlots = 78, travelSlotJitter = 20;
    [Authored] float spinDuration = 6.6f, spinDurationJitter = 0.9f;
    [Authored] float settleOvershoot = 0.32f, settleOvershootJitter = 0.55f, undershootChance = 0.3f, maxSwingSlots = 0.46f;
    [Authored] float settleFraction = 0.12f, settleFractionJitter = 0.35f, settleHold = 0.2f;
    [Authored] float cruiseFractionMin = 0.22f, cruiseFractionMax = 0.4f, brakeTaper = 1.5f;
    [Authored] float teaseChance = 0.25f, teaseCloseFraction = 0.2f, teaseHoldScale = 1.7f;

    WheelSpinPrize winner;
    int winnerSlot, spinSlotSpan;
    float releaseOffset, spinEnd, spinElapsed, travelSpeed, peakTravelSpeed;
    float cruiseFraction, approachTarget, settlePortion, settleHoldTime;

    public event Action<WheelSpinPrize> Landed;

    public bool Spinning { get; private set; }

    /// <summary>In seconds, of the present or the last spin.</summary>
    public float SpinLength { get; private set; }

    /// <summary>As a share of the highest speed of this spin.</summary>
    public float SpinSpeed => Spinning && peakTravelSpeed > 0f ? travelSpeed / peakTravelSpeed : 0f;

    /// <summary>
    /// Measured by distance and not by time, so it climbs fastest during the cruise and hardly
    /// moves in the last seconds.
    /// </summary>
    public float SpinProgress => Spinning ? Maths.InverseLerp(releaseOffset, spinEnd, offset) : 0f;

    public bool Spin(WheelSpinPrize prize)
    {
        if (!IsBuilt || prize == null || Spinning) return false;
        // At least one slot, because ReportCrossings divides by this span.
        spinSlotSpan = Math.Max(1, minimumTravelSlots + Chance.Range(0, travelSlotJitter + 1));
        (winner, winnerSlot, releaseOffset) = (prize, MarkerSlot(offset) + spinSlotSpan, offset);
        spinEnd = stride * winnerSlot;

        // No near miss of something better.
        SetPrizeAt(winnerSlot, prize);
        // The winner is set before these, since the draws on either side of it compare themselves
        // with it to avoid a twin.
        foreach (int beside in (ReadOnlySpan<int>)[-2, -1, 1, 2]) SetPrizeAt(winnerSlot + beside, DrawFillerFor(winnerSlot + beside, prize)!);

        // Comes before the length is worked out, which includes the hold rolled here.
        RollApproach();
        SpinLength = settleHoldTime + MathF.Max(spinDuration + Chance.Range(0f, spinDurationJitter), 0.5f);
        spinElapsed = 0f;
        travelSpeed = 0f;
        peakTravelSpeed = 0f;
        Resting = false;
        Spinning = true;
        return true;
    }

    /// <summary>Leaves out the middle of the spin, once it has got going.</summary>
    public bool Hurry(float secondsLeft)
    {
        // Refused in the first half second, and when no more than the wanted time is left, so the
        // clock never runs backwards. A 7 second spin hurried to 2 at second 1 goes on from second
        // 5.
        if (!Spinning || spinElapsed < SoonestHurry || SpinLength - spinElapsed <= secondsLeft) return false;
        spinElapsed = SpinLength - secondsLeft;
        // Moved here and not in the next Roll, which would otherwise take the jump for travel and
        // raise the peak that SpinSpeed is measured against.
        offset = Sample(spinElapsed);
        return true;
    }

    public void FinishImmediately()
    {
        if (!Spinning) return;
        // Cleared before Landed is raised, so a handler may start the next spin.
        Spinning = false;
        Resting = true;
        offset = spinEnd;
        // Keeps the ReportCrossings that follows in the same Tick from announcing the last face
        // with a share of 0, as Spinning is false by then.
        lastCrossedSlot = winnerSlot;
        Layout();
        Landed?.Invoke(winner);
    }

    static float Jitter(float share) => Chance.Range(1f - share, 1f + share);

    // The swing stays below half a slot, so the marker never leaves the prize again.
    void RollApproach()
    {
        bool tease = spinSlotSpan > 2 && Chance.Roll(teaseChance);
        float maxSwing = Maths.Clamp(maxSwingSlots, 0.05f, 0.49f);
        float over = settleOvershoot * Jitter(settleOvershootJitter) * (Chance.Roll(undershootChance) ? -1f : 1f);

        cruiseFraction = Maths.Clamp(Chance.Range(cruiseFractionMin, cruiseFractionMax), 0f, 0.9f);
        settleHoldTime = settleHold * Chance.Range(0.85f, 1.2f) * (tease ? teaseHoldScale : 1f);
        // A tease stops 85 to 100% of the swing short, which is 0.39 to 0.46 of a slot with the
        // authored 0.46. Otherwise the roll may fall on either side and is cut to the swing.
        approachTarget = spinEnd + stride * (tease ? -maxSwing * Chance.Range(0.85f, 1f) : Maths.Clamp(over, -maxSwing, maxSwing));
        settlePortion = tease ? teaseCloseFraction : Maths.Clamp(settleFraction * Jitter(settleFractionJitter), 0.02f, 0.45f);
    }

    void Roll(float deltaTime)
    {
        spinElapsed += deltaTime;
        (float previous, offset) = (offset, Sample(spinElapsed));
        travelSpeed = deltaTime > 0f ? MathF.Abs(offset - previous) / deltaTime : 0f;
        peakTravelSpeed = MathF.Max(peakTravelSpeed, travelSpeed);
        if (spinElapsed >= SpinLength) FinishImmediately();
    }

    float Sample(float elapsed)
    {
        // With a length of 7, a hold of 0.2 and a settle portion of 0.12, 6.8 seconds are for
        // moving: travel ends at 5.98, the settling starts at 6.18 and is done at 7. Capping the
        // hold at half the length leaves time to move.
        float hold = MathF.Min(settleHoldTime, SpinLength / 2f), moving = SpinLength - hold;
        float settle = settlePortion * moving, travel = moving - settle;
        return elapsed <= travel
            ? Maths.Lerp(releaseOffset, approachTarget, TravelEase(elapsed / travel))
            : Maths.Lerp(approachTarget, spinEnd, Easing.InOutSine((elapsed - travel - hold) / settle));
    }

    // A steady speed, and then braking by a power law from that same speed to none.
    float TravelEase(float t)
    {
        // This speed makes cruise and braking add up to exactly 1. With a cruise of 0.3 and a
        // power of 2.5 it is 1 / (0.3 + 0.7 / 2.5), about 1.72, so the cruise covers 0.52 of the
        // way and the braking 0.48.
        float power = MathF.Max(brakeTaper, 1f) + 1f, braking = 1f - cruiseFraction, speed = 1f / (cruiseFraction + braking / power);
        if (t <= cruiseFraction) return speed * t;
        return speed * (cruiseFraction + braking * Easing.OutPower((t - cruiseFraction) / braking, power) / power);
    }
}

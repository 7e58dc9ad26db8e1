/*
 * Turns plain numbers about the car, the corner and the walls into slide plans, brake shares and
 * steering corrections. CalculateCarCornerCommitPlan builds on CalculateDriftSweetSpotDegrees, and
 * the angle and commitment it returns fit the preferred values that CalculateCornerCommitError and
 * CalculateDriftBrakeRelease01 compare with the real slide. EvaluateWallAvoidance works apart from
 * the slide and weighs the two walls through its local function Threat. No state is kept, so
 * results depend on the arguments alone. Names that end in 01 stand for shares from 0 to 1, while
 * slide angles and steering corrections carry a sign for their side.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>
/// The arithmetic of the driving assists: the slide that a corner calls for, when braking lets go, and the threat of walls.
/// </summary>
public static class AdaptiveDrivingAssistMath
{
    /// <summary>
    /// The angle keeps the sign of the required acceleration; the commitment comes from the size of
    /// that angle alone.
    /// </summary>
    public readonly record struct CornerCommitPlan(float PreferredAngleDegrees, float PreferredCommit01);

    /// <summary>
    /// The correction points away from the more threatening wall, and the projected position uses
    /// the same axis as the limits.
    /// </summary>
    public readonly record struct WallAvoidanceResult(float Correction, float Threat01, float ProjectedLateralPosition);

    /// <summary>How abruptly the steering demand rose.</summary>
    public static float CalculateTurnInSnap01(float previousDemand, float currentDemand, float deltaTime, float rateStart, float rateFull)
    {
        // Only a rise counts, so holding or easing the demand gives 0. The time check also keeps
        // the division below from zero.
        if (previousDemand >= currentDemand || deltaTime <= 0f) return 0f;
        // The ramp is at least 0.01 wide. A demand going from 0.2 to 0.5 in 0.1 s rises at 3 per
        // second, which is midway between a start of 2 and a full rate of 4.
        return SmoothRamp(rateStart, MathF.Max(rateFull, rateStart + 0.01f), (currentDemand - previousDemand) / deltaTime);
    }

    /// <summary>The slide angle whose pull on the path supplies just the required lateral acceleration.</summary>
    public static float CalculateDriftSweetSpotDegrees(
        float signedRequiredAcceleration, float planarSpeed, float headingResponse, float headingInfluence, float maximumAngleDegrees)
    {
        // Runs acceleration = speed * response * sin(influence * angle) backwards. A need of 10
        // with speed * response at 20 gives a sine of 0.5, so 30 degrees of heading, and an
        // influence of 0.6 makes that 50 degrees of slide before the cap. The clamp keeps Asin
        // defined when the need exceeds what the car can turn.
        float sine = ClampSigned(signedRequiredAcceleration / MathF.Max(planarSpeed * headingResponse, 0.01f));
        return ClampSigned(float.RadiansToDegrees(MathF.Asin(sine)) / MathF.Max(headingInfluence, 0.2f), MathF.Abs(maximumAngleDegrees));
    }

    /// <summary>The slide angle and commitment that suit this car in a corner.</summary>
    public static CornerCommitPlan CalculateCarCornerCommitPlan(
        float signedRequiredAcceleration, float planarSpeed, float headingResponse,
        float zeroCommitHeadingInfluence, float fullCommitHeadingInfluence, float maximumDriftAngleDegrees,
        float driftEntryThreshold, float driftTurningRate, float driftAngleGain, float driftStability,
        float driftSpeedRetention, float cornerSpeedRetention, float understeerBias, float oversteerBias, float corneringTuneMultiplier)
    {
        // Neutral is 1: an angle gain of 1, equal retentions, equal biases and an entry threshold
        // of 0.45 cancel the four terms. An angle gain of 1.5 alone adds 0.18.
        float appetite = 1f + 0.36f * (driftAngleGain - 1f) + 0.3f * (driftSpeedRetention - cornerSpeedRetention)
            + 0.22f * (oversteerBias - understeerBias) + 0.25f * (0.45f - driftEntryThreshold);
        // A car that turns faster in a slide needs less angle, so a turning rate of 1.44 divides
        // the appetite by 1.2.
        float style = Math.Clamp(appetite / MathF.Sqrt(MathF.Max(driftTurningRate, 0.5f)), 0.68f, 1.38f);
        float ceiling = MathF.Abs(maximumDriftAngleDegrees);
        // A ceiling of 60 degrees allows 43.2; from about 64 degrees upwards the fixed 46 rules.
        float largest = MathF.Min(0.72f * ceiling, 46f);
        float entryAngle = Lerp(3.5f, 8f, InverseLerp(0.05f, 1f, driftEntryThreshold));
        // With the three tunes at 1 the factors are 1, 0.49 and 1.01, so full commitment under a
        // 60 degree ceiling falls at about 29.7 degrees.
        float reach = MathF.Sqrt(MathF.Max(corneringTuneMultiplier, 0.5f))
            * Lerp(0.4f, 0.58f, driftAngleGain - 0.5f) * Lerp(0.94f, 1.08f, driftStability - 0.5f);
        // Staying 8 degrees above the entry angle keeps the commitment ramp from collapsing when
        // the ceiling is low.
        float fullCommitAngle = MathF.Max(entryAngle + 8f, reach * ceiling);

        // Commitment loosens the pull, which asks for more angle; one refinement is close enough.
        return PlanAt(PlanAt(0f).PreferredCommit01);

        // The limit is applied again after the style factor, because a style of up to 1.38 can
        // lift a capped sweet spot past it.
        CornerCommitPlan PlanAt(float commit)
        {
            float influence = Lerp(zeroCommitHeadingInfluence, fullCommitHeadingInfluence, commit);
            float sweetSpot = CalculateDriftSweetSpotDegrees(signedRequiredAcceleration, planarSpeed, headingResponse, influence, largest);
            float angle = ClampSigned(style * sweetSpot, largest);
            return new(angle, SmoothRamp(entryAngle, fullCommitAngle, MathF.Abs(angle)));
        }
    }

    /// <summary>Positive when the driver slides more than the plan asks.</summary>
    public static float CalculateCornerCommitError(
        float actualAngleDegrees, float actualCommit01, float preferredAngleDegrees, float preferredCommit01)
    {
        float preferred = MathF.Abs(preferredAngleDegrees);
        // Multiplying by the preferred sign makes a slide to the wrong side count as too little.
        // For a preferred -20, an actual -30 gives +0.5, while +10 gives -1.5. The floor of 8
        // keeps small plans from magnifying small misses.
        float angleError = (Sign(preferredAngleDegrees) * actualAngleDegrees - preferred) / MathF.Max(preferred, 8f);
        return ClampSigned(0.68f * angleError + 0.32f * (Clamp01(actualCommit01) - Clamp01(preferredCommit01)));
    }

    public static float CalculateDriftSweetSpotQuality01(
        float actualAngleDegrees, float sweetSpotAngleDegrees, float fullCreditToleranceDegrees, float fadeToleranceDegrees,
        float outwardWash01)
    {
        float miss = MathF.Abs(DeltaAngle(actualAngleDegrees, sweetSpotAngleDegrees));
        // The fade must end after full credit does, even if the tolerances arrive equal or
        // swapped.
        float fadeEnd = MathF.Max(fadeToleranceDegrees, fullCreditToleranceDegrees + 0.01f);
        return (1f - SmoothRamp(MathF.Max(fullCreditToleranceDegrees, 0f), fadeEnd, miss)) * (1f - Clamp01(outwardWash01));
    }

    /// <summary>The share of corner braking that a well-held slide is spared.</summary>
    public static float CalculateDriftBrakeRelease01(
        float slideCommit01, float driftState01, float trackingQuality01, float outwardWash01,
        float sweetSpotQuality01, float preferredCommit01)
    {
        float commit = Clamp01(slideCommit01), sweetSpot = Clamp01(sweetSpotQuality01);
        // Credit for following the plan is gone once the commitment is 0.35 away from the
        // preferred one.
        float onPlan = sweetSpot * (1f - Clamp01(MathF.Abs(commit - Clamp01(preferredCommit01)) / 0.35f));
        float inControl = Clamp01(trackingQuality01) * (1f - Clamp01(outwardWash01)) * MathF.Max(commit, Clamp01(driftState01));
        // A controlled slide off the plan still earns part of the release. With a commitment of
        // 0.6, full tracking, no wash and a sweet spot of 0.8, control gives 0.38, but matching
        // the preferred commitment gives 0.8 and wins.
        return MathF.Max(onPlan, inControl * Lerp(0.3f, 0.72f, sweetSpot));
    }

    /// <summary>
    /// Every condition must hold, though either commitment or drift state can prove the slide. A
    /// NaN among the numbers fails its comparison and so keeps the brake.
    /// </summary>
    public static bool ShouldFullyReleasePaceBrakeForCleanDrift(
        float slideCommit01, float driftState01, float trackingQuality01, float outwardWash01, float wallIntervention01,
        bool wallContact) =>
        MathF.Max(slideCommit01, driftState01) >= 0.2f && trackingQuality01 >= 0.55f
        && outwardWash01 <= 0.15f && wallIntervention01 <= 0.05f && !wallContact;

    /// <summary>Braking belongs before the corner: it fades as the car turns in, and returns when it runs wide or nears a wall.</summary>
    public static float CalculateCornerBrakeAuthority01(float cornerEntryProgress01, float outwardWash01, float wallIntervention01)
    {
        float ahead = 1f - Clamp01(cornerEntryProgress01);
        // The fade follows the power 2.5, so halfway into the entry only 0.18 is left. Taking the
        // largest term lets a wall or a wide line restore braking at any progress.
        return Clamp01(MathF.Max(ahead * ahead * MathF.Sqrt(ahead), MathF.Max(wallIntervention01, SmoothRamp(0.25f, 0.8f, outwardWash01))));
    }

    public static WallAvoidanceResult EvaluateWallAvoidance(
        float lateralPosition, float lateralSpeed, float steeringInput, float planarSpeed, float leftLimit, float rightLimit,
        float lookAheadMin, float lookAheadMax, float lookAheadFullSpeed,
        float baseMargin, float speedMargin, float lateralSpeedMargin, float emergencyMargin, float maximumCorrection)
    {
        float lookAhead = Lerp(lookAheadMin, lookAheadMax, planarSpeed / MathF.Max(lookAheadFullSpeed, 0.01f));
        // The look-ahead is a time, since it multiplies a speed to give a distance.
        float projected = lateralPosition + lateralSpeed * lookAhead;
        float right = Threat(1f, rightLimit), left = Threat(-1f, leftLimit);
        float threat = MathF.Max(right, left);
        return new(ClampSigned(-Sign(right - left) * threat * MathF.Max(maximumCorrection, 0f)), threat, projected);

        float Threat(float side, float limit)
        {
            // Only speed towards this wall widens its margin; moving away adds nothing.
            float margin = baseMargin + planarSpeed * speedMargin + MathF.Max(side * lateralSpeed, 0f) * lateralSpeedMargin;
            // Room is 1 at a full margin or more and 0 at the wall or past it. With a right limit
            // of 5, a projected position of 4 and a margin of 2, half the room is left.
            float roomAhead = Clamp01(side * (limit - projected) / MathF.Max(margin, 0.01f));
            float roomNow = Clamp01(side * (limit - lateralPosition) / MathF.Max(emergencyMargin, 0.01f));
            float heading = Clamp01(MathF.Max(Closing01(side * lateralSpeed), 0.75f * side * steeringInput));
            // The projected threat counts only as far as the car heads for the wall, and steering
            // alone reaches at most 0.75 of it. The present threat ignores heading, so a car
            // running parallel inside the emergency margin is still pushed off.
            return MathF.Max((1f - roomAhead) * heading, 1f - roomNow);
        }
    }

    /// <summary>How firmly the car moves towards a wall, from its speed that way in m/s.</summary>
    public static float Closing01(float speedTowardsWall) => InverseLerp(0.05f, 2.5f, speedTowardsWall);
}

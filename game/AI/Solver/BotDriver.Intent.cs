/*
 * Works out the slide wanted at a distance and books how the driven metres matched it.
 * SampleIntent blends the schedule's corner slide with a sine weave, weighted by
 * StraightLinkWeight. ClassifyDrift compares liveIntent with the car's actual angle, and
 * AccumulateCoverage adds each step to a total according to driftStatus and the intent's phase, so
 * both must be current when it runs.
 */
using Vantor.Data;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// The slide that is wanted at each place, and an account of how much of it was really driven.
public sealed partial class BotDriver
{
    /// <summary>A longer step is a teleport.</summary>
    const float LongestCoverageStep = 20f;

    DriftIntent liveIntent;
    DriftStatus driftStatus;
    /// <summary>
    /// In metres. The requested distance is the sum of satisfied, building and under-drift;
    /// transition and recovery stay outside it and so don't lower the coverage.
    /// </summary>
    float driftRequestedDistance, driftSatisfiedDistance, driftBuildingDistance, underDriftDistance, transitionDistance, recoveryDistance;
    float lastCoverageDistance;
    /// <summary>
    /// False while there is no earlier distance to measure from; the next step then counts as 0.
    /// </summary>
    bool coveragePrimed;

    public DriftPhase IntentPhase => liveIntent.Phase;
    public float DriftCoverage01 => driftSatisfiedDistance / MathF.Max(driftRequestedDistance, 0.001f);

    public void ResetDriftCoverage()
    {
        driftRequestedDistance = driftSatisfiedDistance = driftBuildingDistance = underDriftDistance = 0f;
        (transitionDistance, recoveryDistance, coveragePrimed) = (0f, 0f, false);
    }

    void ResetDriftIntent()
    {
        (driftSchedule, liveIntent, driftStatus) = (default, default, DriftStatus.NotRequested);
        (maneuverStyleVariation, styledManeuver, coveragePrimed, joinedDriftSchedule) = (0f, -1, false, false);
    }

    /// <summary>The corner's own slide, which for a drift lead fades into a weave on the straights.</summary>
    DriftIntent SampleIntent(in DriftSchedule schedule, float distance)
    {
        DriftIntent corner = schedule.SampleCornerIntent(Ahead(schedule.Anchor, distance), Predictive);
        float weight = StraightLinkWeight(schedule, distance);
        if (weight <= 0f) return corner;

        float swing = MathF.Sin(StraightLinkPhase(distance));
        float widest = MathF.Min(Predictive.straightSlipDegrees * LeadAngleScale, driftAngleCapability * Predictive.slipCapabilityFraction);
        // Signed, so that opposite slides cancel on the way over. A corner slip of 20 and a weave
        // of -15 at weight 0.25 give 11.25.
        float slip = Lerp(corner.Direction * corner.PreferredSlip, -swing * widest, weight);
        // Nothing is demanded while the weave swings through the middle: the share is 0 at a swing
        // of 0.3 and half at 0.5.
        float minimum = SmootherStep(InverseLerp(0.3f, 0.7f, MathF.Abs(swing))) * Predictive.minimumSlipFraction * MathF.Abs(slip);
        return new DriftIntent(MathF.Abs(swing) < 0.3f ? DriftPhase.Transition : DriftPhase.Carry, Sign(slip), MathF.Abs(slip), minimum,
            Lerp(corner.Commitment, 0.9f * Predictive.maximumCommit, weight));
    }

    /// <summary>
    /// Runs from 0, the corner's slide alone, to 1, the weave alone. With a weave length of 80 m it
    /// fades out over the 20 m before PrepareFrom, and it returns between SustainTo and ExitTo
    /// unless another corner follows.
    /// </summary>
    float StraightLinkWeight(in DriftSchedule schedule, float distance)
    {
        if (!IsDriftLead || !Predictive.leadStraightLinking || Predictive.straightWeaveMetres <= 0f || !schedule.Valid) return 0f;
        if (!schedule.Requested) return 1f;
        float ahead = Ahead(schedule.Anchor, distance);
        if (ahead < schedule.PrepareFrom)
            return SmootherStep((schedule.PrepareFrom - ahead) / MathF.Max(0.25f * Predictive.straightWeaveLength, 12f));
        return schedule.HasNext ? 0f : SmootherStep(InverseLerp(schedule.SustainTo, schedule.ExitTo, ahead));
    }

    /// <summary>In radians. A whole number of waves fits round a loop.</summary>
    float StraightLinkPhase(float distance)
    {
        float wave = MathF.Max(Predictive.straightWeaveLength, 40f);
        // Without this the weave would jump at the seam. A loop of 1000 m and a wave of 70 m make
        // 14 waves of 71.4 m.
        if (geometry.Loop) wave = geometry.Length / MathF.Max(1f, MathF.Round(geometry.Length / wave));
        return Tau * (distance / wave + BotNoise.Hash01(seed + 2719, 0));
    }

    DriftStatus ClassifyDrift(bool risk)
    {
        if (risk || IsRecoveringByPlan) return DriftStatus.Recovery;
        if (!liveIntent.DemandsSlip) return DriftStatus.NotRequested;
        // The direction gives the angle its sign, so a slide to the wrong side counts as negative
        // and can't meet a positive minimum.
        if (liveIntent.MinimumSlip <= car.BodyDriftAngle * liveIntent.Direction) return DriftStatus.Satisfied;
        if (liveIntent.Phase is DriftPhase.Entry or DriftPhase.Transition) return DriftStatus.Building;
        return styleLimited ? DriftStatus.Limited : DriftStatus.UnderDrift;
    }

    void AccumulateCoverage(float distance)
    {
        // Metres rolled backwards count as well.
        float step = coveragePrimed ? MathF.Abs(Ahead(lastCoverageDistance, distance)) : 0f;
        (lastCoverageDistance, coveragePrimed) = (distance, true);
        // The new distance is already stored, so after a teleport counting resumes from the new
        // place.
        if (step > LongestCoverageStep) return;
        if (driftStatus == DriftStatus.Recovery) recoveryDistance += step;
        else if (liveIntent.Phase == DriftPhase.Transition) transitionDistance += step;
        else if (liveIntent.DemandsSlip)
        {
            driftRequestedDistance += step;
            if (driftStatus == DriftStatus.Satisfied) driftSatisfiedDistance += step;
            else if (liveIntent.Phase == DriftPhase.Entry) driftBuildingDistance += step;
            else underDriftDistance += step;
        }
    }
}

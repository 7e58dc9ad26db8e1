/*
 * Turns the tallies of a run into a rating of four parts less the penalties, and records its total
 * every ten metres. CreditQuality adds up each step weighted by metres, before StepLink and
 * WatchFaults handle that step; FillTrace comes after them and so sees their results. RatingAt
 * combines these sums with the link and fault tallies on demand and changes nothing.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Race;

// What the run is worth out of 100, and how that grew along the road.
public sealed partial class DriftBattleJudge
{
    const float CommitmentMax = 30f, AngleMax = 25f, PaceMax = 20f, FlowMax = 25f, TraceStep = 10f, MinProgress = 60f;
    const float CoverageFull = 0.8f, LongestFull = 0.6f, CoverShare = 0.65f, PresenceFull = 0.4f;
    const float PaceZeroRatio = 0.45f, PaceFullRatio = 0.95f, DriftPaceWeight = 2f, SpeedCreditZero = 0.55f, SpeedCreditFull = 0.8f;
    const float JitterRate = 160f, JitterStability = 0.4f, StabilityShare = 0.6f, FlickPenalty = 0.12f, CorrectionPenalty = 0.08f;
    const float HardHitFlowKeep = 0.6f, QualityFloor = 0.35f, FullCredit = 0.4f, LeastLinkedShare = 0.4f;

    /// <summary>What a slide's angle is credited with: too little shows nothing, too much is a spin.</summary>
    static readonly Vector2[] AngleCurve = [new(8f, 0f), new(20f, 0.4f), new(35f, 0.8f), new(52f, 1f), new(62f, 1f), new(95f, 0f)];

    float[] trace = [];
    /// <summary>
    /// driftDist counts metres held, even of slides too short to be linked; CoveredMetres in the
    /// link also includes bridged gaps.
    /// </summary>
    float driftDist, angleQSum, stableDist, qualitySum, paceSum, paceWeight;

    public DriftBattleRating Rating => RatingAt(State == DriftBattleRunState.Waiting ? 0f : Clamp(Distance - JudgedStart, 0f, Length));
    public float Total => Rating.Total;

    /// <summary>How much of the sliding was both turned enough and quick enough.</summary>
    public float DriftQuality01 => driftDist > 0f ? qualitySum / driftDist : 0f;

    /// <summary>The totals every ten metres so far.</summary>
    public int TraceCount { get; private set; }
    public float TraceSpan => Length / TraceStep;

    public float TraceValue(int index) => TraceCount > 0 ? trace[Math.Clamp(index, 0, TraceCount - 1)] : 0f;

    /// <summary>
    /// 25 metres past the start is position 2.5, halfway between samples 2 and 3. Beyond the newest
    /// sample the value stays at that sample.
    /// </summary>
    public float RatingSoFarAt(float roadDistance)
    {
        float position = Clamp((roadDistance - JudgedStart) / TraceStep, 0f, MathF.Max(0, TraceCount - 1));
        return Lerp(TraceValue((int)position), TraceValue((int)position + 1), position % 1f);
    }

    /// <summary>
    /// Only the distance is a parameter; the tallies are the present ones. An earlier rating must
    /// therefore be read from the trace, not asked for here.
    /// </summary>
    public DriftBattleRating RatingAt(float progressMetres)
    {
        // Shares are taken of at least 60 metres, or one slide just after the start would look
        // like a fully covered run.
        float driven = MathF.Max(progressMetres, MinProgress);
        float coverage = Clamp01(CoveredMetres / driven), full = Clamp01(coverage / CoverageFull), presence = Clamp01(coverage / PresenceFull);
        float longest = Clamp01(LongestSequenceMetres / (LongestFull * driven));
        float quality = QualityFloor + (1f - QualityFloor) * DriftQuality01;

        float stability = driftDist > 0f ? stableDist / driftDist : 0f;
        // With transfers the mix is 60% steadiness and 40% their grade: 0.8 and 0.5 give 0.68. One
        // flick then leaves 0.56, and one hard hit multiplies that by 0.6 to about 0.34.
        if (Transfers > 0) stability = Lerp(TransferGrade, stability, StabilityShare);
        float flow = Clamp01(stability - FlickPenalty * Flicks - CorrectionPenalty * Corrections) * MathF.Pow(HardHitFlowKeep, hardHits);
        float angle = driftDist > 0f ? angleQSum / driftDist : 0f;

        return new DriftBattleRating(
            CommitmentMax * Lerp(longest, full, CoverShare) * quality,
            AngleMax * angle * presence * Lerp(LeastLinkedShare, 1f, full) * quality,
            paceWeight > 0f ? PaceMax * paceSum / paceWeight : 0f,
            FlowMax * flow * presence * Lerp(LeastLinkedShare, 1f, longest) * quality,
            WallLoss + SpinLoss + OffRoadLoss + StraightenLoss);
    }

    void ResetQuality()
    {
        TraceCount = 0;
        driftDist = angleQSum = stableDist = qualitySum = paceSum = paceWeight = 0f;
    }

    void CreditQuality(in Step step, float linkRatio, float paceRatio)
    {
        if (step.Holding)
        {
            float credit = AngleCredit(step.Angle);
            driftDist += step.Metres;
            angleQSum += step.Metres * credit;
            // Both factors must be there: 20 degrees already earns the full angle factor, but at
            // 0.55 of the link reference speed or less the metres add nothing.
            qualitySum += step.Metres * MathF.Min(1f, credit / FullCredit) * SmoothRamp(SpeedCreditZero, SpeedCreditFull, linkRatio);
            stableDist += step.Metres * (step.AngleRate > JitterRate ? JitterStability : 1f);
        }
        // Metres in a slide or a linked gap weigh double in the pace average. Link is still the
        // state left by the previous step.
        float weight = step.Metres * (step.Holding || Link != DriftBattleLink.None ? DriftPaceWeight : 1f);
        paceSum += weight * SmoothRamp(PaceZeroRatio, PaceFullRatio, paceRatio);
        paceWeight += weight;
    }

    void FillTrace(float progress)
    {
        int last = Math.Min((int)(progress / TraceStep), trace.Length - 1);
        // Returning here spares a rating on the steps that reach no new ten-metre mark; a step
        // that passes several gives them all the same total.
        if (last < TraceCount) return;
        float total = RatingAt(progress).Total;
        while (TraceCount <= last) trace[TraceCount++] = total;
    }

    static float AngleCredit(float angle)
    {
        // Finds the first point at or above the angle and interpolates from the one before: 27.5
        // degrees lies halfway from 20 to 35 and earns 0.6. Past 95 it earns nothing. The caller
        // passes held angles only, so 9 is the least.
        for (int i = 1; i < AngleCurve.Length; i++)
            if (angle <= AngleCurve[i].X) return Remap(angle, AngleCurve[i - 1].X, AngleCurve[i].X, AngleCurve[i - 1].Y, AngleCurve[i].Y);
        return 0f;
    }
}

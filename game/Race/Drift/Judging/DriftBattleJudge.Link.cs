/*
 * Joins slides into sequences and measures the road they cover. StepLink runs once per credited
 * step: FollowCandidate times the present slide, then Link moves from None to Held once that slide
 * is established, to Neutral when it is lost, and back to Held or to None as StepNeutral decides.
 * Metres count for both the sequence and the run's coverage, and RatingAt reads these with the
 * transfer grade, flicks and corrections. Sever lets a fault break the chain from outside this
 * cycle.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Race;

// How the slides of a run follow one another: a sequence goes on through short corrections and through transfers to the other side.
public sealed partial class DriftBattleJudge
{
    const float EstablishSeconds = 0.3f, GripGraceSeconds = 0.35f, CorrectionMinSeconds = 0.15f;
    const float TransferWindowSeconds = 0.9f, MinHoldBeforeTransfer = 0.6f, TransferNeutralBest = 0.35f;
    const float TransferRetentionWorst = 0.7f, TransferRetentionBest = 0.92f;
    const float TransferRateBest = 250f, TransferRateWorst = 500f, TransferHoldFullAngle = 25f;

    int heldDir, leftDir, candDir;
    float holdTime, heldFor, neutralTime, candTime;
    float gapDist, candDist, longestDist;
    float speedAtLeave, maxNeutralRate, transferGradeSum;

    public DriftBattleLink Link { get; private set; }

    /// <summary>Metres of the sequence under way.</summary>
    public float SequenceMetres { get; private set; }
    public float LongestSequenceMetres => MathF.Max(SequenceMetres, longestDist);
    public float CoveredMetres { get; private set; }
    public float LinkedShare => Clamp01(CoveredMetres / Length);
    public float LongestLinkShare => Clamp01(LongestSequenceMetres / Length);

    public int Transfers { get; private set; }
    public int Flicks { get; private set; }
    public int Corrections { get; private set; }
    public float TransferGrade => Transfers > 0 ? transferGradeSum / Transfers : 0f;

    void ResetLink()
    {
        Link = DriftBattleLink.None;
        heldDir = leftDir = candDir = Transfers = Flicks = Corrections = 0;
        holdTime = heldFor = neutralTime = candTime = gapDist = candDist = longestDist = 0f;
        speedAtLeave = maxNeutralRate = transferGradeSum = SequenceMetres = CoveredMetres = 0f;
    }

    void StepLink(in Step step)
    {
        // Must come first: candTime then includes this step, and StartSequence copies what the
        // candidate has gathered.
        FollowCandidate(step);
        bool established = step.Holding && candTime >= EstablishSeconds;
        if (Link == DriftBattleLink.None)
        {
            if (established) StartSequence();
            return;
        }
        if (Link == DriftBattleLink.Held)
        {
            if (step.Holding && step.Direction == heldDir)
            {
                holdTime += step.Dt;
                Extend(step.Metres);
                return;
            }
            // The step that loses the slide falls through to StepNeutral, so its time and metres
            // already belong to the gap.
            Link = DriftBattleLink.Neutral;
            leftDir = heldDir;
            heldFor = holdTime;
            speedAtLeave = step.Speed;
            neutralTime = gapDist = maxNeutralRate = straightenTime = 0f;
            straightened = false;
        }
        StepNeutral(step, established);
    }

    void StepNeutral(in Step step, bool established)
    {
        maxNeutralRate = MathF.Max(maxNeutralRate, step.AngleRate);
        neutralTime += step.Dt;
        gapDist += step.Metres;
        WatchStraightening(step);

        if (step.Holding && step.Direction == leftDir)
        {
            // A return to the same side needs no 0.3 seconds of proof. After 0.1 seconds it goes
            // unnoticed, after 0.2 it counts as a correction, and after 0.4 the sequence is over.
            if (neutralTime <= GripGraceSeconds)
            {
                if (neutralTime >= CorrectionMinSeconds) Corrections++;
                // The hold resumes with the gap added, as if never left, so a short correction
                // does not cost the slide its right to a transfer.
                GoOn(leftDir, neutralTime + heldFor);
                return;
            }
            EndSequence();
            if (established) StartSequence();
        }
        else if (established)
        {
            // neutralTime runs on until the new side is established. Left held for 0.8 seconds,
            // 0.2 of grip and 0.3 of right make a gap of 0.5, which is a transfer; with left held
            // for only 0.4 it would be a flick.
            if (neutralTime <= TransferWindowSeconds && heldFor >= MinHoldBeforeTransfer)
            {
                GradeTransfer(step);
                GoOn(step.Direction, candTime);
                return;
            }
            if (heldFor < MinHoldBeforeTransfer) Flicks++;
            EndSequence();
            StartSequence();
        }
        else if (neutralTime > TransferWindowSeconds) EndSequence();
    }

    void FollowCandidate(in Step step)
    {
        if (!step.Holding)
        {
            candDir = 0;
            candTime = candDist = 0f;
        }
        else if (step.Direction == candDir) (candTime, candDist) = (candTime + step.Dt, candDist + step.Metres);
        else
        {
            candDir = step.Direction;
            candTime = step.Dt;
            candDist = step.Metres;
        }
    }

    void StartSequence()
    {
        Link = DriftBattleLink.Held;
        heldDir = candDir;
        holdTime = candTime;
        SequenceMetres = 0f;
        // Credits the metres slid while the slide was still proving itself.
        Extend(candDist);
    }

    /// <summary>The gap counts as part of the sequence.</summary>
    void GoOn(int direction, float heldSeconds)
    {
        Link = DriftBattleLink.Held;
        heldDir = direction;
        holdTime = heldSeconds;
        // gapDist already holds the new slide's first metres; adding candDist too would count them
        // twice.
        Extend(gapDist);
    }

    void Extend(float metres) => (SequenceMetres, CoveredMetres) = (SequenceMetres + metres, CoveredMetres + metres);

    void EndSequence()
    {
        // Must precede the zeroing, since the property compares the sequence under way with the
        // longest so far. CoveredMetres is kept.
        longestDist = LongestSequenceMetres;
        SequenceMetres = holdTime = 0f;
        Link = DriftBattleLink.None;
    }

    /// <summary>A fault ends the sequence, and the slide under way cannot start the next.</summary>
    void Sever()
    {
        // The candidate starts from nothing, so sliding on must last another 0.3 seconds before it
        // opens a sequence.
        candDir = 0;
        candTime = candDist = 0f;
        EndSequence();
    }

    void GradeTransfer(in Step step)
    {
        // Four equal parts, each running from its worst to its best figure. A gap of 0.625
        // seconds, 81% of the speed kept, a peak of 375 degrees a second and an angle of 17 each
        // give 0.5.
        float timing = InverseLerp(TransferWindowSeconds, TransferNeutralBest, neutralTime);
        float kept = InverseLerp(TransferRetentionWorst, TransferRetentionBest, step.Speed / MathF.Max(1f, speedAtLeave));
        float calm = InverseLerp(TransferRateWorst, TransferRateBest, maxNeutralRate);
        float angle = InverseLerp(HoldAngle, TransferHoldFullAngle, step.Angle);
        transferGradeSum += (timing + kept + calm + angle) / 4f;
        Transfers++;
    }
}

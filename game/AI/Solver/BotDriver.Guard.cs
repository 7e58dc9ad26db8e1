/*
 * Chooses the plan that the car follows. RunGuard rolls out the present plan from the live state
 * and keeps it if it validates and no probe is due. Otherwise the alternatives from
 * BuildCandidates are rolled out from that same state, and Displaces lets each one challenge the
 * best so far. Adopt then stores the winner and sets the recovery hold, on which the next run's
 * choice depends.
 */
using static Vantor.Engine.Maths;
using static Vantor.Vehicle.CarController_V2;

namespace Vantor.AI;

// Planning: keep the plan while it holds up, else try a few others and take the safest good one.
public sealed partial class BotDriver
{
    const int MostCandidates = 8;

    readonly ManeuverPlan[] candidatePlans = new ManeuverPlan[MostCandidates];

    bool HoldsRecovery => predictiveRecovery > 0f;

    void RunGuard(in PredictionState live, in SolveContext context, int tick)
    {
        solveCount++;
        solveEpoch++;
        solveContext = context;
        RolloutState start = MakeRolloutState(live);
        int count = BuildCandidates(context, Predictive.rolloutBudget);
        ManeuverPlan best = candidatePlans[0];
        RolloutResult bestResult = Rollout(context, best, start);

        bool needsRepair = HoldsRecovery || best.IsRecovery || !Validates(bestResult);
        // Even a plan that validates is challenged now and then, so that a cheaper one can replace
        // it.
        if (needsRepair || predictiveTick >= nextStyleProbeTick)
        {
            repairPasses++;
            nextStyleProbeTick = predictiveTick + Math.Max(1, CeilToInt(Predictive.styleProbeSeconds / context.Dt));
            foreach (ManeuverPlan candidate in candidatePlans.AsSpan(1, count - 1))
            {
                // While the hold lasts, a safe recovery plan gives way only to another recovery
                // plan. An unsafe one may be replaced by anything better.
                bool held = bestResult.Safe && HoldsRecovery && best.IsRecovery && !candidate.IsRecovery;
                if (held || candidate == best) continue;
                RolloutResult result = Rollout(context, candidate, start);
                if (Displaces(candidate, result, best, bestResult)) (best, bestResult) = (candidate, result);
            }
        }
        else validationPasses++;

        // Must come before Reason, which reads the plan and styleLimited that are set here.
        Adopt(best, bestResult);
        (planTrack, planTick) = (start, tick);
        PredictionReason = Reason(bestResult, needsRepair);
    }

    bool Validates(in RolloutResult result) => result is { Safe: true, PreservesManeuver: true }
        && result.Clearance >= Predictive.comfortClearance && result.BandedError <= Predictive.qualityAcceptance;

    /// <summary>
    /// The tests run in order of weight: safety, then the smaller violation if both are unsafe,
    /// then leaving a recovery whose hold is over, then keeping the manoeuvre, and cost last.
    /// </summary>
    bool Displaces(in ManeuverPlan candidate, in RolloutResult result, in ManeuverPlan best, in RolloutResult bestResult)
    {
        if (result.Safe != bestResult.Safe) return result.Safe;
        if (!result.Safe) return result.Violation < bestResult.Violation;
        if (best.IsRecovery && !candidate.IsRecovery && !HoldsRecovery && result.Clearance >= Predictive.comfortClearance) return true;
        if (result.PreservesManeuver != bestResult.PreservesManeuver) return result.PreservesManeuver;
        // The margin stops near-equal plans from swapping back and forth. With a cost of 10 and a
        // threshold of 0.05, a rival must come in below 9.5.
        return result.Cost < bestResult.Cost - MathF.Max(MathF.Abs(bestResult.Cost) * Predictive.improvementThreshold, 0.001f);
    }

    void Adopt(in ManeuverPlan best, in RolloutResult result)
    {
        // Compares with the old plan, so it has to run before the plan is overwritten. An unsafe
        // result or a fresh recovery starts the hold anew; a safe recovery that merely goes on
        // leaves it as it is.
        if (!result.Safe || (best.IsRecovery && !plan.IsRecovery)) predictiveRecovery = MathF.Max(Predictive.recoveryHoldSeconds, 0.1f);
        else if (!best.IsRecovery) predictiveRecovery = 0f;
        (plan, hasPlan, planAgeTicks, PredictionClearance) = (best, true, 0, result.Clearance);
        styleLimited = result.Safe && result.SlipDeficit > Predictive.slipDeficitTolerance;
        ForgetDeparture();
    }

    string Reason(in RolloutResult result, bool repaired)
    {
        if (!result.Safe) return "NoSafeCandidateFound";
        if (plan.IsRecovery) return "Recovery";
        if (styleLimited) return "StyleLimited";
        return repaired ? RepairReason(plan.Kind) : "Held";
    }

    static string RepairReason(PlanKind kind) => kind switch
    {
        PlanKind.MoreAngle => "Repaired:MoreAngle",
        PlanKind.LessAngle => "Repaired:LessAngle",
        PlanKind.Recovery => "Repaired:Recovery",
        _ => "Repaired:Nominal",
    };

    /// <summary>
    /// Slot 0 must be the present plan, which RunGuard measures the others against. The budget is
    /// held to 2 to 4 and cuts from the end, so a budget of 3 drops the last slot.
    /// </summary>
    int BuildCandidates(in SolveContext context, int budget)
    {
        bool cramped = hasPlan && PredictionClearance < Predictive.comfortClearance && !mistakes.Scrapes;
        bool offerRecovery = HoldsRecovery || (!plan.IsRecovery && (car.IsWallScraping || cramped));
        // From a bias of 0 and a step of 0.15 the two become -0.15 and 0.15. From -0.8 they become
        // -0.85 and 0, as neither crosses zero.
        float less = Clamp(plan.CommitBias - MathF.Max(Predictive.commitmentStep, 0.1f), -0.85f, 0f);
        float more = Clamp(plan.CommitBias + MathF.Max(Predictive.commitmentStep, 0.08f), 0f, 0.25f);

        candidatePlans[0] = plan;
        candidatePlans[1] = offerRecovery ? BuildRecoveryPlan(context) : ManeuverPlan.Neutral;
        candidatePlans[2] = new ManeuverPlan(0f, less, 1f, PlanKind.LessAngle, SkipFeint: true);
        candidatePlans[3] = plan.IsRecovery ? BuildRecoveryPlan(context) : new(0f, more, 1f, PlanKind.MoreAngle, SkipFeint: false);
        return Clamp(budget, 2, 4);
    }

    /// <summary>No slide, back to the middle, and the slower the nearer the wall is.</summary>
    ManeuverPlan BuildRecoveryPlan(in SolveContext context)
    {
        float spare = geometry.Room(car.Rigidbody.WorldCenterOfMass, roadCursor) - context.LineMargin;
        // With half of WallClearance to spare the risk is 0.5, which gives a factor of 0.67.
        float risk = car.IsWallScraping ? 1f : 1f - spare / WallClearance;
        // Beside another car, or out of its way, the room is short on purpose, and whoever lifts is passed or run into.
        bool byChoice = !car.IsWallScraping && (traffic.Now.IsBeside || traffic.StepsAside);
        return new ManeuverPlan(0f, -1f, byChoice ? 1f : Lerp(0.82f, 0.52f, risk), PlanKind.Recovery, SkipFeint: false);
    }
}

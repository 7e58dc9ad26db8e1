/*
 * Decides when the driver's plan is tested again and what replaces it. Steer calls ClaimGuard each
 * tick, and only when that returns true does RunGuard roll out the current plan from the live
 * state. If that plan fails, or a periodic probe is due, the alternatives from BuildCandidates
 * compete with it through Displaces. Adopt stores the winner, and the model is reset to the live
 * car, so that later ticks measure departure from this moment.
 */
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Planning: keep the plan while it holds up, else try a few others and take the safest good one.
public sealed partial class SlideSolver
{
    const int MostCandidates = 4;

    readonly ManeuverPlan[] candidates = new ManeuverPlan[MostCandidates];

    ManeuverPlan plan = ManeuverPlan.Neutral;
    bool hasPlan, isStyleLimited;
    /// <summary>
    /// planTick is in the scheduler's ticks, nextStyleProbeTick in this solver's own, so the two
    /// must not be compared.
    /// </summary>
    int planTick, planAgeTicks, nextStyleProbeTick;

    /// <summary>Seconds for which a recovery is still held.</summary>
    float recovery;

    /// <summary>Metres to spare at the plan's nearest to an edge.</summary>
    public float Clearance { get; private set; }

    bool HoldsRecovery => recovery > 0f;

    /// <summary>
    /// With an interval of 10, a plan aged 20 ticks or more claims as a deadline, as does having no
    /// plan. A refused claim leaves isUrgent set, so the request is made again next tick.
    /// </summary>
    bool ClaimGuard()
    {
        int interval = Math.Max(1, settings.guardIntervalTicks);
        bool deadline = !hasPlan || planAgeTicks >= 2 * interval;
        bool wanted = deadline || isUrgent || BotPredictionScheduler.IsDue(driver.SchedulerSlot, interval);
        if (!wanted || !BotPredictionScheduler.TryClaimGuard(deadline)) return false;
        isUrgent = false;
        return true;
    }

    void RunGuard(in SolveContext context)
    {
        policy.BeginSolve();
        int count = BuildCandidates(context);
        ManeuverPlan best = candidates[0];
        RolloutResult bestResult = policy.Rollout(context, best, live);

        // A plan under recovery needs repair even when its rollout was good; otherwise the car
        // could stay in recovery until the next probe.
        bool needsRepair = HoldsRecovery || best.IsRecovery || !Validates(bestResult);
        if (needsRepair || ticks >= nextStyleProbeTick)
        {
            driver.SlideRecord.Counts.Repairs++;
            nextStyleProbeTick = ticks + Math.Max(1, CeilToInt(settings.styleProbeSeconds / context.Dt));
            foreach (ManeuverPlan candidate in candidates.AsSpan(1, count - 1))
            {
                // While the hold runs, a safe recovery plan is not exchanged for an ordinary one.
                // An unsafe one may be.
                bool held = bestResult.Safe && HoldsRecovery && best.IsRecovery && !candidate.IsRecovery;
                // Plans compare by value, so a neutral plan offered against itself costs no second
                // rollout.
                if (held || candidate == best) continue;
                RolloutResult result = policy.Rollout(context, candidate, live);
                if (Displaces(candidate, result, best, bestResult)) (best, bestResult) = (candidate, result);
            }
        }
        else driver.SlideRecord.Counts.Validations++;

        Adopt(best, bestResult);
        model = live;
        modelContext = context;
        // Must follow Adopt, since ReasonFor reads the plan and isStyleLimited set there.
        Reason = ReasonFor(bestResult, needsRepair);
    }

    bool Validates(in RolloutResult result) => result is { Safe: true, PreservesManeuver: true }
        && result.Clearance >= settings.comfortClearance && result.BandedError <= settings.qualityAcceptance;

    /// <summary>
    /// The tests run in order of weight: safety, smaller violation if both are unsafe, leaving
    /// recovery, keeping the manoeuvre, then cost. With a best cost of 2 and a threshold of 0.1, a
    /// rival must cost less than 1.8, which stops plans from swapping over trifles.
    /// </summary>
    bool Displaces(in ManeuverPlan candidate, in RolloutResult result, in ManeuverPlan best, in RolloutResult bestResult)
    {
        if (result.Safe != bestResult.Safe) return result.Safe;
        if (!result.Safe) return result.Violation < bestResult.Violation;
        if (best.IsRecovery && !candidate.IsRecovery && !HoldsRecovery && result.Clearance >= settings.comfortClearance) return true;
        if (result.PreservesManeuver != bestResult.PreservesManeuver) return result.PreservesManeuver;
        return result.Cost < bestResult.Cost - MathF.Max(MathF.Abs(bestResult.Cost) * settings.improvementThreshold, 0.001f);
    }

    void Adopt(in ManeuverPlan best, in RolloutResult result)
    {
        // Compares with the old plan, so it must precede the assignment below. A safe recovery
        // that merely continues does not restart the hold, which ReadRoad counts down.
        if (!result.Safe || (best.IsRecovery && !plan.IsRecovery)) recovery = MathF.Max(settings.recoveryHoldSeconds, 0.1f);
        else if (!best.IsRecovery) recovery = 0f;
        plan = best;
        hasPlan = true;
        planTick = schedulerTick;
        planAgeTicks = 0;
        Clearance = result.Clearance;
        isStyleLimited = result.Safe && result.SlipDeficit > settings.slipDeficitTolerance;
        Error = yawError = slipError = 0f;
        departureTicks = 0;
    }

    string ReasonFor(in RolloutResult result, bool repaired)
    {
        if (!result.Safe) return "NoSafeCandidateFound";
        if (plan.IsRecovery) return "Recovery";
        if (isStyleLimited) return "StyleLimited";
        return !repaired ? "Held" : plan.Kind switch
        {
            PlanKind.MoreAngle => "Repaired:MoreAngle",
            PlanKind.LessAngle => "Repaired:LessAngle",
            PlanKind.Recovery => "Repaired:Recovery",
            _ => "Repaired:Nominal",
        };
    }

    /// <summary>
    /// Order matters, because a small budget drops the last entries: with 2, only the current plan
    /// and the recovery or neutral one are tried.
    /// </summary>
    int BuildCandidates(in SolveContext context)
    {
        bool cramped = hasPlan && Clearance < settings.comfortClearance && !context.ScrapesOnPurpose;
        bool offerRecovery = HoldsRecovery || (!plan.IsRecovery && (car.IsWallScraping || cramped));
        float less = Clamp(plan.CommitBias - MathF.Max(settings.commitmentStep, 0.1f), -0.85f, 0f);
        float more = Clamp(plan.CommitBias + MathF.Max(settings.commitmentStep, 0.08f), 0f, 0.25f);

        candidates[0] = plan;
        candidates[1] = offerRecovery ? BuildRecoveryPlan(context) : ManeuverPlan.Neutral;
        candidates[2] = new ManeuverPlan(0f, less, 1f, PlanKind.LessAngle, SkipFeint: true);
        // In recovery this slot takes a freshly built recovery plan, since its speed depends on
        // the room there is now.
        candidates[3] = plan.IsRecovery ? BuildRecoveryPlan(context) : new(0f, more, 1f, PlanKind.MoreAngle, SkipFeint: false);
        return Clamp(settings.rolloutBudget, 2, MostCandidates);
    }

    /// <summary>No slide, back to the middle, and the slower the nearer the wall is.</summary>
    ManeuverPlan BuildRecoveryPlan(in SolveContext context)
    {
        float spare = geometry.Room(car.Rigidbody.WorldCenterOfMass, live.Cursor) - context.LineMargin;
        // Full wall clearance to spare gives risk 0 and speed 0.82; none gives risk 1 and 0.52;
        // half gives 0.67.
        float risk = car.IsWallScraping ? 1f : 1f - spare / BotDriver.WallClearance;
        // Whoever lifts beside another car, or out of its way, is passed or run into.
        bool byChoice = !car.IsWallScraping && context.IsShortOfRoom;
        return new ManeuverPlan(0f, -1f, byChoice ? 1f : Lerp(0.82f, 0.52f, risk), PlanKind.Recovery, SkipFeint: false);
    }
}

/*
 * Puts the solver's state into words without changing it: Report gives a block of several lines
 * that ends with SlideReport, and Trace logs a single line. The values are those left by the
 * latest ReadRoad and Steer.
 */
namespace Vantor.AI;

// For whoever tunes the drivers: what the solver is about, in words.
public sealed partial class SlideSolver
{
    /// <summary>
    /// Before the first guard run this shows the neutral plan with reason Reset.
    /// </summary>
    public string Report() =>
        $"reason={Reason} plan={plan.Kind} lineBias={plan.LineBias:+0.00;-0.00;0.00}m "
        + $"commit={plan.CommitBias:+0.00;-0.00;0.00} speed=x{plan.SpeedScale:0.00} solvedAtTick={planTick} age={planAgeTicks}t "
        + $"clearance={Clearance:0.00}m\n"
        + $"     err pos={Error:0.000}m yaw={yawError:0.00}deg slip={slipError:+0.0;-0.0;0.0}deg | {driver.SlideRecord.Counts}\n"
        + $"     turn requested/available={live.Solution.RequestedAcceleration:0.00}/{live.Solution.AvailableAcceleration:0.00}m/s2 "
        + $"bodyTarget={live.Solution.BodyTarget:0.0}deg authorityLimited={live.Solution.AuthorityLimited}\n"
        + $"     {SlideReport()}";

    /// <summary>
    /// The band is unsigned but the actual angle is signed: with direction -1, an actual -20
    /// satisfies a minimum of 15.
    /// </summary>
    public string SlideReport() =>
        $"drift {Intent.Phase}/{status} dir={Intent.Direction:+0;-0;0} "
        + $"band={Intent.MinimumSlip:0.0}..{Intent.PreferredSlip:0.0}deg actual={car.BodyDriftAngle:+0.0;-0.0;0.0}deg\n"
        + $"     {driver.SlideRecord.Coverage}";

    public void Trace()
    {
        // Until a guard run has adopted a plan, there are no meaningful errors or clearance to
        // log.
        if (!hasPlan) return;
        Log.Info($"[BotPredict] tick={ticks} slot={driver.SchedulerSlot} seed={driver.Seed} d={car.RoadDistance:F1} "
            + $"maneuver={Maneuver.Id} phase={driver.LeadPlanPhase} plan={plan.Kind} bias={plan.LineBias:F1} "
            + $"raw={rawCommand:F2} steer={driver.SteeringCommand:F3} commit={driver.SlideCommitInput:F3} "
            + $"requested={driver.DesiredSlideAngle:F1} bodySlip={car.BodyDriftAngle:F1} "
            + $"clearance={Clearance:F2} err={Error:F3}/{yawError:F2} age={planAgeTicks} "
            + $"owner=Predictive reason={Reason}");
    }
}

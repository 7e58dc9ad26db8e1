using Vantor.Vehicle;

namespace Vantor.AI;

// For whoever tunes the drivers: what one of them is doing, in words.
public sealed partial class BotDriver
{
    public bool logDriving;
    public float logInterval = 0.5f;

    float logTimer;

    public string PredictionReport() =>
        $"reason={PredictionReason} plan={plan.Kind} lineBias={plan.LineBias:+0.00;-0.00;0.00}m "
        + $"commit={plan.CommitBias:+0.00;-0.00;0.00} speed=x{plan.SpeedScale:0.00} solvedAtTick={planTick} age={planAgeTicks}t "
        + $"clearance={PredictionClearance:0.00}m\n"
        + $"     err pos={PredictionError:0.000}m yaw={yawError:0.00}deg slip={slipError:+0.0;-0.0;0.0}deg | "
        + $"solves={solveCount} (validate {validationPasses} / repair {repairPasses}) rollouts={rolloutCount} "
        + $"predictorSteps={predictorStepCount} footprints={footprintCount}\n"
        + $"     turn requested/available={lastAllocation.RequestedAcceleration:0.00}/{lastAllocation.AvailableAcceleration:0.00}m/s2 "
        + $"bodyTarget={lastAllocation.BodyTarget:0.0}deg authorityLimited={lastAllocation.AuthorityLimited}\n"
        + $"     {DriftCoverageReport()}";

    public string DriftCoverageReport() =>
        $"drift {liveIntent.Phase}/{driftStatus} dir={liveIntent.Direction:+0;-0;0} "
        + $"band={liveIntent.MinimumSlip:0.0}..{liveIntent.PreferredSlip:0.0}deg actual={car?.BodyDriftAngle ?? 0f:+0.0;-0.0;0.0}deg\n"
        + $"     coverage {100f * DriftCoverage01:0.0}% of {driftRequestedDistance:0} m required "
        + $"| building {driftBuildingDistance:0} m | under-drift {underDriftDistance:0} m "
        + $"| excluded: transition {transitionDistance:0} m, recovery {recoveryDistance:0} m";

    void LogDriving(float dt)
    {
        if (!logDriving) return;
        logTimer -= dt;
        if (logTimer > 0f) return;
        logTimer = MathF.Max(0.1f, logInterval);
        Log.Info($"[BotV2] {DisplayName} d={car.RoadDistance:0}m v={car.SpeedKmh:0}/{TargetSpeed * 3.6f:0}km/h "
            + $"lat={car.LateralOffset:+0.00;-0.00}->{TargetLateral:+0.00;-0.00} "
            + $"slide={car.DriftAngle:+0.0;-0.0}->{DesiredSlideAngle:+0.0;-0.0} "
            + $"steer={SteeringCommand:+0.00;-0.00} commit={SlideCommitInput:0.00} brake={BrakeInput:0.00} "
            + $"corner={ActiveCorner} recovery={RecoveryTimer:0.0} "
            + $"band={PaceScript?.Assist ?? 0f:+0.00;-0.00} safety={SafetyIntervention} "
            + $"plan={LeadPlanPhase} #{LeadPlannedCorner} angle={LeadGeometryAngle:+0.0;-0.0;0.0} "
            + $"lane={traffic.Now.LaneFrom:0.0}..{traffic.Now.LaneTo:0.0} way={traffic.WaySide:0} cap={TrafficSpeedCap * 3.6f:0}km/h "
            + $"nitro={(car.Nitro.Active ? "burning" : car.Nitro.ReadyShots)} gap={PaceScript?.ActualGapSeconds ?? 0f:0.0}s");
        if (hasPlan) TracePrediction();
    }

    internal void LogPass(string what, CarController_V2 other)
    {
        if (logDriving) Log.Info($"[BotV2:pass] {DisplayName} {what} {other.Node.Name} at {car.SpeedKmh:0} km/h @ {car.RoadDistance:0}m");
    }

    void TracePrediction() =>
        Log.Info($"[BotPredict] tick={predictiveTick} slot={schedulerSlot} seed={seed} d={car.RoadDistance:F1} "
            + $"maneuver={maneuverId} phase={LeadPlanPhase} plan={plan.Kind} bias={plan.LineBias:F1} "
            + $"raw={lastRawCommand:F2} steer={SteeringCommand:F3} commit={SlideCommitInput:F3} "
            + $"requested={DesiredSlideAngle:F1} bodySlip={car.BodyDriftAngle:F1} "
            + $"clearance={PredictionClearance:F2} err={PredictionError:F3}/{yawError:F2} age={planAgeTicks} "
            + $"owner=Predictive reason={PredictionReason}");
}

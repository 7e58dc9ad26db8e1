using Vantor.Vehicle;

namespace Vantor.AI;

// For whoever tunes the drivers: what one of them is doing, in words.
public sealed partial class BotDriver
{
    public bool logDriving;
    public float logInterval = 0.5f;

    float logTimer;

    public string PredictionReport() => solver?.Report() ?? "";

    public string DriftCoverageReport() => solver?.SlideReport() ?? "";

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
        solver?.Trace();
    }

    internal void LogPass(string what, CarController_V2 other)
    {
        if (logDriving) Log.Info($"[BotV2:pass] {DisplayName} {what} {other.Node.Name} at {car.SpeedKmh:0} km/h @ {car.RoadDistance:0}m");
    }
}

using static Vantor.Data.VehicleUpgradeStat;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>How far upgrades, balance, track and mode scale a car's own figures. It is replaced as a whole.</summary>
public sealed class CarTune
{
    static readonly VehicleUpgradeStat[]
        PowerStats = [Acceleration, LowSpeedPull, HighSpeedPull, SpeedRecovery, CourseSpeed, MaximumSpeed, UphillPerformance],
        CornerGripStats = [CornerGrip, CornerSpeed],
        DriftStats = [DriftRotation, DriftControl, DriftExit],
        BrakingStats = [BrakingPower, BrakeControl, BrakingStability, BrakeResponse],
        ResponseStats = [ThrottleResponse, ShiftSpeed],
        SteeringStats = [SteeringResponse];

    /// <summary>A car that was never given a definition.</summary>
    public CarTune()
    {
    }

    /// <param name="build">0 for a stock car, 1 for a full build.</param>
    public CarTune(CarDefinition car, VehiclePerformanceProfile profile, VehicleUpgradeStatBlock? upgrades,
        EngineCharacter engine, float build, VehiclePerformanceMode mode, string? trackId)
    {
        var balance = PerformanceBalanceSettings.LoadDefault();
        Roster = CarBalanceOverlaySettings.LoadDefault()?.Resolve(car?.Id, build) ?? CarBalanceMultipliers.Neutral;
        // Longer gears go with a higher top speed; a lower one leaves them as they are.
        Roster.topSpeed *= MathF.Max(engine.TopSpeed, 1f);
        float effect = balance.UpgradeEffect;
        float ceiling = 1f + 1.5f * MathF.Max(effect, 1f);
        float cornering = Gain(CornerGripStats, balance.UpgradeCornerGripEffect) + Gain(DriftStats, balance.UpgradeDriftEffect) - 1f;

        StockPowerShare = balance.StockPowerAt(build);
        StockTopSpeedShare = balance.StockTopSpeedAt(build, car?.stockTopSpeedShare ?? 0f) * MathF.Min(engine.TopSpeed, 1f);
        Power = BoundWide(balance.BaseStrength, Gain(PowerStats) * Roster.drive) * StockPowerShare;
        Cornering = BoundWide(balance.BaseGrip, cornering * Gain(SteeringStats, balance.UpgradeSteeringGripEffect) * Roster.corneringGrip);
        Braking = Bound(balance.BaseGrip, Gain(BrakingStats));
        Response = Bound(balance.BaseStrength, Gain(ResponseStats));
        Steering = Bound(balance.BaseStrength, Gain(ResponseStats, balance.UpgradeYawResponseEffect));
        Rotation = Bound(balance.BaseSteering, Gain(SteeringStats, balance.UpgradeSteeringEffect));
        SteeringLossReduction =
            upgrades == null ? 0f : balance.UpgradeSteeringLossEffect * profile.Progression.tuneSteeringLossReduction * 0.6f;
        Mode = profile.ResolveModeMultiplier(mode);
        (TrackSpeed, TrackCornering) = profile.Environment.ResolveCourse(trackId);

        float Gain(VehicleUpgradeStat[] stats, float weight = 1f) =>
            1f + (upgrades == null ? 0f : stats.Sum(upgrades.GetPercentagePoints)) * 0.01f * (effect * weight);

        float Bound(float basis, float gain) => Clamp(basis * gain, MathF.Min(basis, 1f), ceiling);

        // Power and grip also carry the roster's balance, which needs room on both sides.
        float BoundWide(float basis, float gain) => Clamp(basis * gain, 0.75f * MathF.Min(basis, 1f), 1.25f * ceiling);
    }

    public CarBalanceMultipliers Roster { get; } = CarBalanceMultipliers.Neutral;
    public float Power { get; } = 1f;
    public float Cornering { get; } = 1f;
    public float Braking { get; } = 1f;

    /// <summary>How fast the engine, and how fast the body, follows the driver.</summary>
    public float Response { get; } = 1f;
    public float Steering { get; } = 1f;
    public float Rotation { get; } = 1f;
    public float SteeringLossReduction { get; }

    /// <summary>What a car without upgrades gives of its power and its top speed.</summary>
    public float StockPowerShare { get; } = 1f;
    public float StockTopSpeedShare { get; } = 1f;
    public float Mode { get; } = 1f;
    public float TrackSpeed { get; } = 1f;
    public float TrackCornering { get; } = 1f;
}

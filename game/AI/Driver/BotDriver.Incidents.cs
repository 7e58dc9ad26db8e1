using static Vantor.Engine.Maths;

namespace Vantor.AI;

// After a knock the driver is careful for a while, a poor one for longer.
public sealed partial class BotDriver
{
    const float CarContactSeverity = 0.3f;

    float safetyHoldTimer;
    bool wasWallScraping, wasCarContact;

    public float RecoveryTimer { get; private set; }

    void UpdateIncidents(float dt)
    {
        RecoveryTimer = MathF.Max(0f, RecoveryTimer - dt);
        safetyHoldTimer = MathF.Max(0f, safetyHoldTimer - dt);
        if (car.IsWallScraping && !wasWallScraping) BeginRecovery(InverseLerp(0.5f, 8f, car.WallImpactSpeed), "wall");
        if (car.HasActiveCarContact && !wasCarContact) BeginRecovery(CarContactSeverity, "car");
        (wasWallScraping, wasCarContact) = (car.IsWallScraping, car.HasActiveCarContact);
    }

    void BeginRecovery(float severity, string incident)
    {
        RecoveryTimer = MathF.Max(RecoveryTimer, Lerp(3.2f, 0.7f, Skill) * Lerp(0.55f, 1f, severity));
        if (logDriving)
            Log.Info($"[BotV2:{incident}] {DisplayName} severity {severity:0.00}, recovery {RecoveryTimer:0.0}s @ {car.RoadDistance:0}m");
    }
}

/*
 * Turns engine load, revs, gear changes and a lifted pedal into a field-of-view offset, a dolly
 * distance and a shake strength. UpdateSignals calls UpdateAcceleration after moving speedDolly01,
 * which ComposeAcceleration reads. The damped values move first, then ComposeAcceleration blends
 * them into accelFovOffset for UpdateFieldOfView and accelDollyMeters for PlaceBehind. Shake reads
 * engineShake01 and engineShakePhase.
 */
namespace Vantor.Race;

// How the engine's push, a lifted pedal and gear changes move the camera.
public sealed partial class ChaseCameraController
{
    const float AccelDeadZone = 0.6f, AccelFovReference = 3f, AccelFovGain = 8f, AccelDollyIn = 0.35f, AccelOnsetDolly = 0.6f;
    const float AccelSettleTime = 0.9f, AccelAttackSmoothTime = 0.12f, AccelReleaseSmoothTime = 0.65f;
    const float OnsetFov = 2f, ShiftFov = 3f, ShiftDolly = 0.35f;
    const float LiftDecelReference = 4.5f, LiftDecelExaggeration = 2.2f, LiftIntentFloor = 0.8f;
    const float LiftSpeedStartKmh = 25f, LiftSpeedFullKmh = 65f, LiftFovDrop = 9f, LiftDollyIn = 0.95f;
    const float LiftAttackSmoothTime = 0.22f, LiftReleaseSmoothTime = 0.5f;
    const float EngineShakeAttack = 0.65f, EngineShakeRelease = 0.3f, EngineShakePeriod = 4096f;
    const float HighRevsFrom = 0.65f, FullRevRate = 0.65f, LimiterShake = 0.65f;

    Damped acceleration01, settledAcceleration, shiftImpulse, lift01, engineShake01;
    float previousEngineRevs, shiftImpulseTarget, shiftImpulseTime, engineShakePhase, accelFovOffset, accelDollyMeters;
    bool hasEngineRevs, wasShifting;

    float Revs01 => Car == null ? 0f : Maths.InverseLerp(Car.IdleRpm, Car.RedlineRpm, MathF.Max(Car.Rpm, Car.DriftRevRpm));

    float ThrottleGate => Car == null ? 0f : Maths.Clamp01(Car.EngineLoad * Car.DriftRevThrottle01 * (1f - Car.LimiterFuelCut01));

    float LiftGoal
    {
        get
        {
            if (Car == null || IsBoosting) return 0f;
            float slowing = MathF.Max(0f, -Car.LongitudinalAcceleration - AccelDeadZone);
            // With the pedal up the floor alone gives 0.8, and a deceleration of about 1 fills it,
            // since (1 - 0.6) * 2.2 / 4.5 is about 0.2. A full pedal, a speed below 25 km/h or a
            // full drift takes the goal to zero.
            return Maths.Clamp01(LiftIntentFloor + slowing * LiftDecelExaggeration / LiftDecelReference)
                * (1f - Maths.Clamp01(Car.AcceleratorCommand)) * Maths.SmoothRamp(LiftSpeedStartKmh, LiftSpeedFullKmh, Car.SpeedKmh)
                * (1f - Car.ShownDriftFactor);
        }
    }

    void ResetAcceleration()
    {
        acceleration01 = settledAcceleration = shiftImpulse = lift01 = engineShake01 = default;
        previousEngineRevs = shiftImpulseTarget = shiftImpulseTime = engineShakePhase = accelFovOffset = accelDollyMeters = 0f;
        hasEngineRevs = wasShifting = false;
    }

    void UpdateAcceleration(float dt)
    {
        float push = 1f - MathF.Exp(-MathF.Max(0f, (Car?.LongitudinalAcceleration ?? 0f) - AccelDeadZone) / AccelFovReference);
        float revs = Revs01, gate = ThrottleGate, high = Maths.SmoothRamp(HighRevsFrom, 1f, revs);
        // Without an earlier sample or a positive dt there is no rate to measure, so it counts as
        // zero, and so do falling revs.
        float revRate = hasEngineRevs && dt > 0f ? Maths.Clamp01((revs - previousEngineRevs) / dt / FullRevRate) : 0f;

        acceleration01.Toward(gate * (0.75f * push + 0.25f * high), rising: AccelAttackSmoothTime, falling: AccelReleaseSmoothTime, dt);
        UpdateShiftKick(gate, dt);
        settledAcceleration.Toward(acceleration01.Value, AccelSettleTime, dt);
        lift01.Toward(LiftGoal, rising: LiftAttackSmoothTime, falling: LiftReleaseSmoothTime, dt);
        ComposeAcceleration();
        UpdateEngineShake(gate * high * high * MathF.Max(push, 0.7f * revRate), revs, dt);
        (previousEngineRevs, hasEngineRevs) = (revs, Car != null);
    }

    // The picture sags as the clutch opens and jumps as it bites.
    void UpdateShiftKick(float gate, float dt)
    {
        bool shifting = Car is { IsShifting: true };
        // Opening the clutch at a push of 0.8 aims at -0.36 for 0.10 s. The end of the shift aims
        // at the throttle gate for 0.12 s, so a lifted pedal gives no jump.
        if (hasEngineRevs && shifting != wasShifting)
            (shiftImpulseTarget, shiftImpulseTime) = shifting ? (-0.45f * acceleration01.Value, 0.10f) : (gate, 0.12f);
        wasShifting = shifting;
        shiftImpulseTime = MathF.Max(0f, shiftImpulseTime - dt);
        if (shiftImpulseTime == 0f) shiftImpulseTarget = 0f;
        shiftImpulse.Toward(shiftImpulseTarget, shiftImpulseTarget != 0f ? 0.06f : 0.2f, dt);
    }

    void ComposeAcceleration()
    {
        (float push, float kick, float lift) = (acceleration01.Value, shiftImpulse.Value, lift01.Value);
        // Push that leads its slow follower by 0.5 or more counts as full onset. Held push lets
        // the follower catch up, and the onset fades.
        float onset = Maths.Clamp01(2f * (push - settledAcceleration.Value));
        float widening = Maths.Lerp(0.85f, 1f, speedDolly01.Value) * (AccelFovGain * push + OnsetFov * onset + ShiftFov * kick);
        // Lift crossfades the push away: at 1 just the 9 degree drop is left, and at 0.5 a
        // widening of 8 nets 4 - 4.5 = -0.5.
        accelFovOffset = (1f - lift) * widening - LiftFovDrop * lift;
        accelDollyMeters = LiftDollyIn * lift + (1f - lift) * (AccelOnsetDolly * onset + AccelDollyIn * push + ShiftDolly * kick);
    }

    void UpdateEngineShake(float goal, float revs, float dt)
    {
        // ThrottleGate falls to zero as the limiter cuts fuel, so the limiter's shake is put back
        // here, but not during a shift.
        if (Car is { IsShifting: false }) goal = MathF.Max(goal, Car.LimiterFuelCut01 * Maths.Clamp01(Car.EngineLoad) * LimiterShake);
        engineShake01.Toward(goal, rising: EngineShakeAttack, falling: EngineShakeRelease, dt);
        // Adding up the phase lets a change of revs alter the pace without a jump in the noise.
        engineShakePhase = Maths.Repeat(engineShakePhase + dt * (12f + 11f * revs), EngineShakePeriod);
    }
}

/*
 * Turns the driver's raw inputs into lagged pedals, a drift state from 0 to 1, and three recovery
 * values that drop to 0 on a loss and climb back to 1. UpdatePerformanceState fixes the order:
 * intents and pedals feed the drift demand, and the drift state and lagged brake then feed the
 * recoveries. The two reset methods put all of this back to the state of a settled car.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// How the car takes up the driver's inputs: the pedals' lag, the state of drifting, and how drive returns after a loss.
public sealed partial class CarController_V2
{
    // Rates per second.
    const float throttleInputResponse = 18f, brakeInputResponse = 24f, driftStateResponse = 8f;
    const float postShiftRecoveryResponse = 10f, mistakeRecoveryResponse = 3.5f, driftExitRecoveryResponse = 5f;

    /// <summary>
    /// Slows the fade of a drift in the wet: full wetness halves the exit rate, and half wetness
    /// leaves 0.75 of it.
    /// </summary>
    const float wetDriftExitResponseMultiplier = 0.5f;
    const float slideCommitBreakaway = 0.35f, brakeBreakaway = 0.35f, activeDriftState = 0.12f;

    float smoothedAcceleratorInput;
    /// <summary>
    /// The answer of the step before, so that the end of a drift is noticed in one step only.
    /// </summary>
    bool driftWasActive;
    float postShiftRecovery01 = 1f, mistakeRecovery01 = 1f, driftExitRecovery01 = 1f;

    public float EffectiveBrakeInput { get; private set; }
    public float DriftState01 { get; private set; }
    public float GripIntent01 { get; private set; }
    public float SlideIntent01 { get; private set; }

    /// <summary>The demand at which this car, on this surface, starts to drift.</summary>
    float DriftEntryThreshold => PerformanceProfile.Drift.driftEntryThreshold
        * Lerp(1.12f, 0.88f, PerformanceProfile.Steering.oversteerBias)
        * Lerp(0.85f, 1.15f, PerformanceProfile.Steering.understeerBias)
        * Lerp(0.85f, 1.15f, EffectiveSurfaceGripMultiplier - 0.5f);

    void UpdatePerformanceState(float dt)
    {
        // Until a bias is set after a reset, the slide commit stands in for it. That runs from 0
        // to 1, so it cannot express the grip side.
        float bias = handlingBiasDriven ? HandlingBias : SlideCommitInput;
        GripIntent01 = ArcadeHandlingMath.GripIntent(bias);
        SlideIntent01 = ArcadeHandlingMath.SlideIntent(bias);
        float steeringDemand = Clamp01(MathF.Abs(SteeringInput) * PerformanceProfile.Steering.steeringSensitivity);
        UpdatePedals(dt);
        UpdateDriftState(steeringDemand, dt);
        UpdateRecoveries(steeringDemand, dt);
    }

    void UpdatePedals(float dt)
    {
        float throttleRate = PerformanceProfile.Propulsion.throttleResponse * throttleInputResponse * tune.Response;
        smoothedAcceleratorInput = Smooth.Towards(smoothedAcceleratorInput, AcceleratorInput, throttleRate, dt);

        var braking = PerformanceProfile.Braking;
        // The ends of the pedal stay put and only the middle bends. A modulation of 0.5 gives the
        // exponent 0.4, so half a pedal brakes like 0.76; at 1.5 the exponent is 1.6 and the same
        // pedal gives 0.33.
        float shaped = MathF.Pow(BrakeInput, Lerp(0.4f, 1.6f, braking.brakeModulation - 0.5f));
        float brakeRate = braking.brakeResponse * brakeInputResponse * tune.Response;
        EffectiveBrakeInput = Smooth.Towards(EffectiveBrakeInput, shaped, brakeRate, dt);
        // Cuts off the tail of the release, so that a pedal let go reads exactly 0.
        if (EffectiveBrakeInput < 0.0001f) EffectiveBrakeInput = 0f;
    }

    void UpdateDriftState(float steeringDemand, float dt)
    {
        float threshold = DriftEntryThreshold * ArcadeHandlingMath.DriftEntryScale(runtimeBuildProgress, GripIntent01, SlideIntent01);
        // Steering 0.6 with a full slide commit already makes 0.95. Against a threshold of 0.8
        // that is a share of 0.75, which FollowDrift smooths to a target of about 0.84.
        float breakaway = steeringDemand + slideCommitBreakaway * SlideCommitInput
            + brakeBreakaway * EffectiveBrakeInput * PerformanceProfile.Braking.brakingRotation
            + ArcadeHandlingMath.TransferBreakaway(WeightTransfer01, DriveCharacter.FlickImpulseScale)
            + ArcadeHandlingMath.PowerBreakaway(
                smoothedAcceleratorInput, steeringDemand, SlideIntent01, tune.Power, DriveCharacter.PowerBreakawayScale);
        var drift = PerformanceProfile.Drift;
        float exitRate = drift.driftExitResponse * DriveCharacter.StraightenWashScale * Lerp(1f, wetDriftExitResponseMultiplier, Wetness01);
        // The steering tune scales the time step, so it quickens entry and exit alike.
        DriftState01 = FollowDrift(
            DriftState01, ShareAbove(threshold, breakaway), drift.driftEntryResponse, exitRate, tune.Steering * dt);
    }

    static float FollowDrift(float state, float demand01, float entryRate, float exitRate, float dt)
    {
        float target = SmoothStep(demand01);
        state = Smooth.Towards(state, target, (state < target ? entryRate : exitRate) * driftStateResponse, dt);
        return state < 0.001f ? 0f : state;
    }

    /// <summary>How far a value has come from a threshold towards 1. A threshold of 1 or more is never passed.</summary>
    static float ShareAbove(float threshold, float value) => threshold >= 1f ? 0f : InverseLerp(threshold, 1f, value);

    void UpdateRecoveries(float steeringDemand, float dt)
    {
        bool drifting = DriftState01 >= activeDriftState;
        // Must come before driftWasActive is overwritten, or the fall below the active level would
        // go unseen.
        if (driftWasActive && !drifting) driftExitRecovery01 = 0f;
        driftWasActive = drifting;
        driftExitRecovery01 = MoveTowards(driftExitRecovery01, 1f, DriftExitAcceleration * driftExitRecoveryResponse * dt);

        float shiftRate =
            PerformanceProfile.Transmission.postShiftRecovery * RosterBalance.postShiftRecovery * tune.Response;
        // Held at 0 for the whole shift. Afterwards, with a shift rate of 1, it is back at 1 in a
        // tenth of a second.
        postShiftRecovery01 = IsShifting ? 0f : MoveTowards(postShiftRecovery01, 1f, shiftRate * postShiftRecoveryResponse * dt);

        float steeringLoss = ShareAbove(PerformanceProfile.Steering.steeringSpeedLossThreshold, steeringDemand);
        // Any one of these holds the recovery at 0, so it climbs only over an unbroken settled
        // stretch. With a steering threshold of 0.8, a demand above 0.81 is enough to unsettle the
        // car.
        bool unsettled = EffectiveBrakeInput > 0.05f || IsShifting || IsWallScraping || DriftState01 > 0.2f || steeringLoss > 0.05f;
        mistakeRecovery01 = unsettled ? 0f : MoveTowards(mistakeRecovery01, 1f, SpeedRecoveryScale * mistakeRecoveryResponse * dt);
    }

    void ResetPerformanceState()
    {
        // Matches the full accelerator that ResetControlTargets sets, so the pedal has no lag to
        // work off after a reset.
        smoothedAcceleratorInput = 1f;
        EffectiveBrakeInput = GripIntent01 = SlideIntent01 = 0f;
        ResetDriftAndRecoveries();
    }

    void ResetDriftAndRecoveries()
    {
        DriftState01 = 0f;
        // Cleared along with the drift state; otherwise the next step would take the reset for a
        // drift's end and drop the exit recovery to 0.
        driftWasActive = false;
        postShiftRecovery01 = mistakeRecovery01 = driftExitRecovery01 = 1f;
    }
}

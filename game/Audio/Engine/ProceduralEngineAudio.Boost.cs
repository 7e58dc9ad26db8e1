/*
 * Turns throttle, revs, gear and the forced-induction profile into the pressure that the boost
 * gauge shows. UpdateBoostGauge runs once a frame, after the engine state has been read. Spool
 * moves two spools towards their targets and returns their blend, and the pressure follows that at
 * rates of its own. All three values carry over from frame to frame.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Audio;

// How the turbo spools and what pressure it makes, for the boost gauge.
public sealed partial class ProceduralEngineAudio
{
    const float BoostLeakRate = 8f, LeastBoostThrottle = 0.18f;

    float _boostSpool, _boostSecondarySpool, _boostPressure;

    public float TurboChargePressure01 => Clamp01(_boostPressure);

    public void UpdateBoostGauge(float dt)
    {
        if (dt <= 0f) return;
        if (!_forcedInduction.IsTurbo)
        {
            // Without a turbo the three values leak away by the same share, so the gauge sinks
            // instead of jumping to zero.
            float kept = 1f - Smooth.Factor(BoostLeakRate, dt);
            (_boostSpool, _boostSecondarySpool, _boostPressure) = (_boostSpool * kept, _boostSecondarySpool * kept, _boostPressure * kept);
            return;
        }
        float throttle = Clamp01(_state.throttle), response = _forcedInduction.turboResponse, volume = _forcedInduction.chargeVolume;
        float spooled = Spool(throttle, dt);
        bool dumped = throttle < LeastBoostThrottle || _state.shifting;
        // Full throttle with 0.8 spooled and a boost of 0.5 wants 1 × 0.8 × 0.95 = 0.76. A lifted
        // pedal or a gear change wants 0.
        float wanted = dumped ? 0f : Clamp01(throttle * spooled * Lerp(0.72f, 1.18f, _forcedInduction.boost));
        float rise = Lerp(3.8f, 9.5f, response) * Lerp(1.15f, 0.72f, volume), fall = Lerp(15f, 28f, response) * Lerp(1.12f, 0.78f, volume);
        Approach(ref _boostPressure, wanted, rise, fall, dt);
    }

    // A bigger turbo comes on later in the range, and takes longer both ways.
    float Spool(float throttle, float dt)
    {
        float size = _forcedInduction.turboSize, response = _forcedInduction.turboResponse, revs = _state.Revs01;
        float onset = Lerp(0.11f, 0.33f, size), full = Lerp(0.69f, 0.88f, size);
        // First gear gives 0.82, and fifth is the first to reach 1.
        float gearFactor = Clamp01(0.82f + 0.045f * Math.Max(_state.gear - 1, 0));
        float wanted =
            Clamp01(MathF.Sqrt(throttle) * SmoothRamp(onset, full, revs) * gearFactor * Lerp(0.9f, 1.08f, _forcedInduction.boost));
        float up = Lerp(1.2f, 6.2f, response) * Lerp(1.08f, 0.84f, size), down = Lerp(0.62f, 2.15f, response) * Lerp(1.12f, 0.72f, size);
        Approach(ref _boostSpool, wanted, up, down, dt);

        (float secondShare, float secondWeight) = _forcedInduction.turboArchitecture switch
        {
            TurboAudioArchitecture.TwinSequential => (SmoothRamp(0.43f, 0.73f, revs), 0.38f),
            TurboAudioArchitecture.TwinParallel => (0.97f, 0.48f),
            _ => (0f, 0.38f),
        };
        // With a share of 0 the second spool still runs down, so a change of architecture leaves
        // no step.
        Approach(ref _boostSecondarySpool, wanted * secondShare, 0.9f * up, 0.92f * down, dt);
        return Clamp01(_boostSpool + secondWeight * _boostSecondarySpool);
    }

    static void Approach(ref float value, float wanted, float upRate, float downRate, float dt) =>
        value = Smooth.Towards(value, wanted, wanted > value ? upRate : downRate, dt);
}

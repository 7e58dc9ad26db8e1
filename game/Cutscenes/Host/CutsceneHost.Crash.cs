using Vantor.Audio;
using Vantor.Car.Effects;

namespace Vantor.Cutscenes;

// A staged crash: its sounds, the camera's shake and the car's jolt.
public sealed partial class CutsceneHost
{
    const float JoltDegrees = 4f, JoltHz = 5.5f, JoltDecay = 9f, JoltSeconds = 0.55f, JoltLift = 0.07f;
    const float HitShakeDegrees = 1.4f, HitShakeHz = 16f, HitShakeSeconds = 0.55f;

    readonly CutsceneStep hitShake =
        new() { kind = CutsceneStepKind.Camera, shakeOnly = true, shakeFrequency = HitShakeHz, shakeSeconds = HitShakeSeconds };

    Node? joltCar;
    Vector3 joltAxis;
    float joltAge, joltStrength;

    public void Impact(CutsceneStep step, Node? car)
    {
        float strength = step.ImpactStrength, severity = 0.5f + 0.5f * strength, volume = 0.6f + 0.4f * strength;
        UIAudio.PlaySfxClip(CutsceneFxSettings.Instance?.impactClip, volume);
        UIAudio.PlaySfxClip(CutsceneFxSettings.Instance?.impactWhoosh, 0.7f * volume);
        hitShake.shakeAmplitude = severity * HitShakeDegrees;
        Camera?.Kick(step.ShakeAmplitude > 0f ? step : hitShake);

        car?.FindInChildren<CarImpactFeedback>()?.ReplayImpact(step.damageZone == CutsceneDamageZone.Left ? -1f : 1f, severity);
        (joltCar, joltAge, joltStrength) = (car, 0f, Math.Max(strength, 0.2f));
        joltAxis = step.damageZone switch
        {
            CutsceneDamageZone.Right => Vector3.Forward,
            CutsceneDamageZone.Left => Vector3.Back,
            CutsceneDamageZone.Rear => Vector3.Left,
            _ => Vector3.Right,
        };
    }

    void TickJolt(float dt)
    {
        joltAge += dt;
        if (joltAge >= JoltSeconds) joltCar = null;
        if (!joltCar.IsAlive()) return;
        float swing = joltStrength * MathF.Exp(-JoltDecay * joltAge) * MathF.Sin(Maths.Tau * JoltHz * joltAge);
        joltCar.SetPose(joltCar.Position + Vector3.Up * (JoltLift * MathF.Abs(swing)),
            joltCar.Rotation * Turn.About(joltAxis, JoltDegrees * swing));
    }
}

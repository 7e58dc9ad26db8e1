using Vantor.Car.Effects;
using Vantor.Rendering;

namespace Vantor.Car.Preview;

/// <summary>Dims all the lamps of one car together, and brings them back.</summary>
public sealed class PreviewCarLightFade
{
    const float MinRangeFraction = 0.34f, BrightnessGamma = 2f, OffThreshold = 0.002f;

    /// <param name="EmitterOwned">A headlight's emitter switches it, so the fade must not.</param>
    readonly record struct Captured(Light Light, float Intensity, float Range, bool EmitterOwned);

    readonly List<Captured> lights = [];
    readonly List<LampGlowController> glows = [];
    LightWeaveController? weave;
    float requested = 1f;

    public void Capture(Node car)
    {
        Clear();
        if (!car.IsAlive()) return;
        car.CollectInChildren(glows);
        weave = car.FindInChildren<LightWeaveController>();
        var emitters = car.FindAllInChildren<VantorHeadlightEmitter>();
        foreach (var light in car.FindAllInChildren<Light>())
        {
            bool owned = emitters.Exists(emitter => emitter.referenceLight == light);
            if (light.Enabled || owned) lights.Add(new(light, light.intensity, light.range, owned));
        }
    }

    /// <summary>Forgets the car, and leaves its lamps as they are.</summary>
    public void Clear()
    {
        weave = null;
        lights.Clear();
        glows.Clear();
        requested = 1f;
    }

    public void Apply(float factor)
    {
        requested = Maths.Clamp01(factor);
        float eased = PreviewCarSwapAnimator.Ease(requested), brightness = MathF.Pow(eased, BrightnessGamma);
        foreach (var (light, intensity, range, emitterOwned) in lights)
        {
            if (!light.IsAlive()) continue;
            (light.intensity, light.range) = (intensity * brightness, range * Maths.Lerp(MinRangeFraction, 1f, eased));
            if (!emitterOwned) light.Enabled = brightness > OffThreshold;
        }
        foreach (var glow in glows) glow.OrNull()?.SetFadeMultiplier(brightness);
        weave.OrNull()?.SetFade(brightness);
    }

    /// <summary>Gives the lamps their full light back, and forgets the car.</summary>
    public void Release()
    {
        if (requested < 1f) Apply(1f);
        Clear();
    }
}

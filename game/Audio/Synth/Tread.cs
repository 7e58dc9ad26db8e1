using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>Tread on asphalt: a roar that grows with speed, and the hiss of the water that it throws from a wet road.</summary>
public sealed class Tread(float rate, uint seed)
{
    const float At = 40f, PatchMetres = 25f;    // the levels are those at 40 m/s

    readonly Hiss rumble = new(rate, seed + 18), roar = new(rate, seed + 19), water = new(rate, seed + 22);
    Dice dice = new(seed + 23);
    float speed, wetness, patch;

    public void Render(float metresPerSecond, float wet, float amount, float near, Span<float> into)
    {
        float dt = Running.Step / rate;
        Follow(ref speed, metresPerSecond > 0f ? Min(metresPerSecond, 120f) : 0f, 0.1f, dt);
        Follow(ref wetness, wet, 0.3f, dt);
        if (speed < 1f) amount = near = 0f;

        // No two stretches of asphalt are laid alike.
        float change = Min(0.1f, speed * dt / PatchMetres);
        patch += -patch * change + dice.White() * Sqrt(2f * change);
        float faster = Log10(Max(speed, 1f) / At), level = EngineVoice.FullLufs + 32f * faster + 1.5f * Math.Clamp(patch, -2f, 2f);
        rumble.Render(140f + 60f * speed / At, 0.8f, level - 17f, near, into);
        roar.Render(750f + 250f * speed / At, 0.7f, level - 15f, amount, into);
        water.Render(3400f, 0.6f, level - 19f, amount * wetness, into);
    }
}

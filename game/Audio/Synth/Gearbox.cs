/*
 * Adds two whines and a clunk to each step of sound. Shift only sets the knock to full; Render
 * then lets it die away and glides its other values towards the car's state, so that a change of
 * gear, clutch or parts brings no jump.
 */
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>The whine of the meshing gears and of the final drive, and the clunk of a shift.</summary>
public sealed class Gearbox(float rate, uint seed)
{
    const float TeethOfPair = 52f;
    const float FinalMeshesPerMetre = 21f;      // 41 teeth on a wheel of 0.31 m

    readonly Whine mesh = new(rate, seed + 10, 0.4f, 0.15f, 0.0015f), final = new(rate, seed + 11, 0.3f, 0.1f, 0.0015f);
    readonly Hiss clunk = new(rate, seed + 12);
    float teeth = 13f, engaged, straight, speed, knock;

    public void Shift() => knock = 1f;

    public void Render(in Running engine, in CarState state, CarParts parts, float[] ratios, float amount, Span<float> into)
    {
        // Gear 0 and below take the first ratio, gears past the end the last.
        float dt = Running.Step / rate, ratio = ratios[Math.Clamp(state.Gear - 1, 0, ratios.Length - 1)];
        // The pair shares 52 teeth: a ratio of 3.4 gives 52 / 4.4, rounded to 12. Abs keeps the
        // divisor at 1 or more.
        Follow(ref teeth, Round(TeethOfPair / (1f + Abs(ratio))), 0.015f, dt);
        Follow(ref speed, state.Speed > 0f ? Min(state.Speed, 150f) : 0f, 0.04f, dt);
        // Uses the speed eased just above, so a standing car's gears fall silent.
        Follow(ref engaged, Sat(state.Clutch) * Ramp(1f, 12f, speed), 0.02f, dt);
        Follow(ref straight, parts.Gearbox == GearCut.Straight ? 1f : 0f, 0.05f, dt);
        Follow(ref knock, 0f, 0.018f, dt);

        float level = EngineVoice.FullLufs + Lerp(-35f, -18f, straight), torque = amount * Lerp(0.6f, 1f, engine.Load);
        mesh.Render(engine.Rpm / 60f * teeth, level, torque * engaged * Lerp(0.4f, 1f, engine.Rev), into);
        final.Render(speed * FinalMeshesPerMetre, level - 4f, torque * Ramp(2f, 40f, speed), into);
        clunk.Render(Lerp(260f, 520f, straight), 1.2f, EngineVoice.FullLufs + Lerp(-10f, -3f, straight), amount * knock, into);
    }
}

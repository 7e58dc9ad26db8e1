/*
 * Turns the engine's firings into exhaust pops, one step of samples at a time. Downshift or the
 * start of a cut leaves a pop owed, which Advance gives to the next firing. After a lift each
 * firing has a random chance instead, which sinks as the fuel that heat built up under load fades.
 */
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>Decides when the exhaust pops: with each flame (a drop in gear, the limiter cutting in), and at random after a lift.</summary>
public sealed class Backfire(float rate, uint seed)
{
    Dice dice = new(seed + 13);
    float heat, fuel, owed;
    bool wasCut;

    public void Downshift() => owed = 1f;

    public void Advance(in Running engine, in CarState state, ReadOnlySpan<Firing> firings, float amount, EnginePack pack, Exhaust exhaust)
    {
        CarParts parts = exhaust.Parts;
        (float perSecond, float seconds, float db) = parts.Afterfire switch
        {
            Afterfire.Off => (0f, 0.1f, -120f),
            Afterfire.Mild => (14f + 10f * engine.Tuning, 0.7f, -4f),
            Afterfire.Crackle => (38f, 1.1f, -3f),
            _ => (11f, 1.3f, 2f),
        };
        float dt = Running.Step / rate, size = amount * 0.3f * Gain(db + 1.5f * ((int)parts.Muffler - 2) + 2f * engine.Tuning);
        Follow(ref heat, state.Pedal > 0.4f ? Ramp(0.2f, 0.6f, engine.Rev) : 0f, 0.3f, dt);
        Follow(ref fuel, 0f, seconds, dt);
        fuel = Max(fuel, heat);
        // Only the start of a cut counts, and it cannot lower the full pop that a downshift owes.
        if (state.Cut && !wasCut) owed = Max(owed, 0.6f);
        wasCut = state.Cut;

        // A diesel leaves nothing unburnt.
        if (pack.Knock > 0.7f) return;
        // Pops per second times the seconds between firings: 38 a second at 3000 rpm with 2
        // firings a turn gives 0.38, before fuel and revs lower it.
        float chance = state.Pedal < 0.15f ? perSecond * fuel * Ramp(0.05f, 0.25f, engine.Rev)
            * 60f / (engine.Rpm * pack.FiringsPerTurn) : 0f;
        foreach (Firing firing in firings)
        {
            if (owed > 0f) exhaust.Pop(firing.At, size * owed * Lerp(0.3f, 1f, Ramp(0f, 0.4f, engine.Rev)) * Lerp(1f, 1.4f, dice.Unit()));
            else if (dice.Unit() < chance) exhaust.Pop(firing.At, size * Lerp(0.25f, 1f, Pow(dice.Unit(), 2.5f)));
            owed = 0f;
        }
    }
}

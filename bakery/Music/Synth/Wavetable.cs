/*
 * Builds and caches one period of each wave, and reads it with a 32-bit phase. For sums the
 * harmonics that fit under HighestHertz at the given pitch and keeps the table for later calls. A
 * player advances its phase by PhaseStep and reads At; the phase wraps by overflow, so no range
 * check is needed.
 */
using System.Collections.Concurrent;
using static System.MathF;
using static Vantor.Bakery.Music.Synthesis;

namespace Vantor.Bakery.Music;

/// <summary>One period of a wave, summed from only those harmonics that its pitch can carry, so that nothing aliases.</summary>
public sealed class Wavetable
{
    const int Bits = 12, Size = 1 << Bits, MostHarmonics = 400;
    const float HighestHertz = 19000;

    static readonly float[] SineValues = [.. Enumerable.Range(0, Size).Select(i => Sin(Tau * i / Size))];
    static readonly ConcurrentDictionary<(Wave, int, int), Wavetable> Made = [];
    /// <summary>
    /// Has to stay below SineValues and Made: static fields are set in the order of the text, and
    /// For uses both.
    /// </summary>
    public static readonly Wavetable Sine = For(Wave.Sine, 127, 1);

    /// <summary>
    /// The extra entry repeats the first, so At can read i + 1 at the end of the period.
    /// </summary>
    readonly float[] values = new float[Size + 1];

    public float Power { get; private set; }

    public static Wavetable For(Wave wave, int pitch, int firstHarmonic) => Made.GetOrAdd((wave, pitch, firstHarmonic), _ =>
    {
        var table = new Wavetable();
        // Pitch 69 gets 43 harmonics, as 19000 / 440 is 43.2.
        for (int harmonic = firstHarmonic; harmonic <= Math.Min(MostHarmonics, HighestHertz / Hertz(pitch)); harmonic++)
            if (Strength(wave, harmonic, harmonic * Hertz(pitch)) is var strength and not 0)
                for (int i = 0; i <= Size; i++) table.values[i] += strength * SineValues[i * harmonic & Size - 1];
        // The mean square, about .5 for a sine, lets Analog foresee the loudness of a stack.
        table.Power = table.values.Average(value => value * value);
        return table;
    });

    /// <summary>A phase runs once through all unsigned numbers in a period.</summary>
    public static uint PhaseStep(float hertz) => (uint)(hertz * (4294967296.0 / Rate));

    public float At(uint phase)
    {
        // The top 12 bits choose the entry and the other 20 the place between it and the next.
        uint i = phase >> 32 - Bits;
        float first = values[i];
        return first + (values[i + 1] - first) * ((int)(phase & (1 << 32 - Bits) - 1) * (1f / (1 << 32 - Bits)));
    }

    /// <summary>
    /// Choir weighs harmonics by their frequency in Hz, so its peaks stay put while the pitch
    /// moves; the other waves go by number alone.
    /// </summary>
    static float Strength(Wave wave, int n, float hertz) => wave switch
    {
        Wave.Saw => 1f / n,
        Wave.Square => n % 2 * 1f / n,
        Wave.Pulse => Sin(PI * n * .27f) / n,
        Wave.Triangle => n % 2 * (n % 4 == 1 ? 1f : -1f) / (n * n) + (n == 2 ? .12f : 0),
        Wave.Organ => n switch { 1 => 1, 2 => .7f, 3 => .55f, 4 => .3f, 6 => .2f, 8 => .14f, _ => 0 },
        Wave.Choir => (.25f + Formant(hertz, 700, 160) + .7f * Formant(hertz, 1150, 180) + .8f * Formant(hertz, 2900, 350)) / n,
        _ => n == 1 ? 1 : 0,
    };

    /// <summary>
    /// Gives 2 at the centre and 1 at one width to either side.
    /// </summary>
    static float Formant(float hertz, float centre, float width) => 2 / (1 + Pow((hertz - centre) / width, 2));
}

using Vantor.Audio.Synth;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Sound;

/// <summary>The level of each engine order against rpm on a slow sweep at full load.</summary>
public sealed class OrderTracks
{
    const int Points = 30, Window = 16384;

    readonly float[,] levels;       // by point and line, in dB; line n is n + 1 times the cycle's frequency
    readonly int firingLine;

    public OrderTracks(EnginePack pack, CarParts parts)
    {
        firingLine = pack.FiringOrder.Length - 1;
        levels = new float[Points, 4 * pack.FiringOrder.Length];
        float[] sweep = TestStand.Render(TestStand.Voice(pack, parts), 31f, time =>
            TestStand.Held(TestStand.RpmAt(pack, 0.15f + 0.85f * time / 30f), 1f));
        for (int point = 0; point < Points; point++)
        {
            double[] power = Measure.Frame(sweep, (point + 1) * 30 * AudioSystem.SampleRate / Points - Window / 2, Window, Window);
            float cycleBins =
                TestStand.RpmAt(pack, 0.15f + 0.85f * (point + 1) / Points) * 6f / pack.CycleDegrees * Window / AudioSystem.SampleRate;
            for (int line = 0; line < levels.GetLength(1); line++)
                levels[point, line] =
                    PowerDb(power[(int)Round((line + 0.7f) * cycleBins)..((int)Round((line + 1.3f) * cycleBins) + 1)].Max());
        }
    }

    IEnumerable<int> Lines => Enumerable.Range(0, levels.GetLength(1));
    bool IsFiringOrder(int line) => (line + 1) % (firingLine + 1) == 0;
    double PowerAt(int point, Func<int, bool> counts) => Lines.Where(counts).Sum(line => Math.Pow(10, levels[point, line] / 10));

    /// <summary>
    /// The lines between the first four firing orders against those four, in dB: low for an even engine, about 0 for a throb.
    /// </summary>
    public float BetweenDb =>
        Enumerable.Range(0, Points).Average(point =>
            PowerDb(PowerAt(point, line => !IsFiringOrder(line)) / PowerAt(point, IsFiringOrder)));
}

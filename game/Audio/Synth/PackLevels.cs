/*
 * Plays each layer alone at gain 1 through a simulated climb from idle to top speed and keeps its
 * loudness as a table of 17 points. The constructor runs all 16 sweeps; afterwards Exhaust, Intake
 * and Block only read between neighbouring points. Sweep bends the climb and Read undoes that
 * bend, so a change to one needs the same change in the other.
 */
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>
/// How loud each layer of a pack comes out at gain 1, measured on sweeps when the pack opens. A voice divides by it, so a text
/// states levels in dB and no change of a pipe makes a car louder. Only the broad trend goes: single resonances stay.
/// </summary>
public sealed class PackLevels
{
    const int Points = 17, Rate = 48000, SweepSteps = 2400, SettleSteps = 150;
    /// <summary>
    /// Twelve exhaust tables, three for the intake and one for the block make 16 tables of 17
    /// floats, which is 1088 bytes.
    /// </summary>
    public const int Bytes = (3 * 2 * 2 + 3 + 1) * Points * sizeof(float);
    const float Bend = 1.5f;    // the points crowd towards idle

    delegate void Sounding(in Running engine, ReadOnlySpan<Firing> firings, Span<float> into);

    readonly EnginePack pack;
    readonly float[,,][] exhaust = new float[3, 2, 2][];    // muffler, turbo, load
    readonly float[][] intake = new float[3][];
    readonly float[] block;

    public PackLevels(EnginePack pack)
    {
        this.pack = pack;
        for (int kind = 0; kind < 3; kind++)
        {
            for (int turbo = 0; turbo < 2; turbo++)
                for (int load = 0; load < 2; load++)
                {
                    // A new pipe for each sweep starts with empty tubes, so no wave from the
                    // fitting before rings on into the measurement.
                    var pipe = new Exhaust(pack, Rate, 1);
                    pipe.Fit(new CarParts((Induction)turbo, Muffler: (Muffler)kind));
                    exhaust[kind, turbo, load] = Sweep(load, (in engine, firings, into) => pipe.Render(engine, firings, 1f, 0f, into));
                }
            var mouth = new Intake(pack, Rate, 1) { Kind = (IntakeKind)kind };
            intake[kind] = Sweep(1f, (in engine, firings, into) => mouth.Render(engine, firings, 1f, into));
        }
        var metal = new Block(pack, Rate, 1);
        block = Sweep(1f, (in engine, firings, into) => metal.Render(engine, firings, 1f, into));
    }

    public float Exhaust(CarParts parts, in Running engine)
    {
        int muffler = (int)parts.Muffler, turbo = parts.HasTurbo ? 1 : 0;
        return Lerp(Read(exhaust[muffler, turbo, 0], engine.Rpm), Read(exhaust[muffler, turbo, 1], engine.Rpm), engine.Load);
    }

    public float Intake(IntakeKind kind, float rpm) => Read(intake[(int)kind], rpm);
    public float Block(float rpm) => Read(block, rpm);

    float Read(float[] table, float rpm)
    {
        // A quarter of the way up in rpm gives 0.25^(1/1.5) = 0.397 and place 6.35, between points
        // 6 and 7. The 1.001 holds the top speed at 15.999, so the upper neighbour stays inside
        // the table.
        float place = Pow(Ramp(pack.IdleRpm, pack.TopRpm, rpm), 1f / Bend) * (Points - 1.001f);
        return Lerp(table[(int)place], table[(int)place + 1], place % 1f);
    }

    float[] Sweep(float load, Sounding layer)
    {
        var crank = new Crank(pack, Rate, 1);
        var (air, weight) = (new Air(pack, Rate), new LoudnessWeight());
        Span<float> samples = stackalloc float[Running.Step];
        double[] power = new double[Points], shares = new double[Points];
        for (int step = -SettleSteps; step < SweepSteps; step++)
        {
            float along = Sat(step / (float)SweepSteps), rpm = Lerp(pack.IdleRpm, pack.TopRpm, Pow(along, Bend)), sum = 0f;
            var engine = new Running { Rpm = rpm, Rev = Ramp(pack.IdleRpm, pack.TopRpm, rpm), Load = load };
            samples.Clear();
            layer(engine, crank.Turn(engine), samples);
            air.Apply(samples);
            foreach (float sample in samples)
            {
                float heard = weight.Step(sample);
                sum += heard * heard;
            }
            for (int point = 0; point < Points; point++)
            {
                // At along 0.1 the climb stands at 1.6 on the scale of points, so point 1 takes
                // 0.4 of the power and point 2 takes 0.6.
                float share = Sat(1f - Abs(along * (Points - 1) - point));
                power[point] += share * sum / Running.Step;
                shares[point] += share;
            }
        }
        return [.. power.Select((sum, point) => Loudness.OfWeighted(sum / shares[point]))];
    }
}

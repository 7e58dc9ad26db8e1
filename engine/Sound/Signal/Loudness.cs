using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Engine.Signal;

/// <summary>The weighting of the loudness standard BS.1770, for 48 kHz.</summary>
public struct LoudnessWeight
{
    double s1, s2, h1, h2;

    public float Step(float sample)
    {
        double x = sample + 1e-18;
        double shelf = 1.53512485958697 * x + s1;
        s1 = -2.69169618940638 * x + 1.69065929318241 * shelf + s2;
        s2 = 1.19839281085285 * x - 0.73248077421585 * shelf;
        double y = shelf + h1;
        h1 = -2 * shelf + 1.99004745483398 * y + h2;
        h2 = shelf - 0.99007225036621 * y;
        return (float)y;
    }
}

/// <summary>Ungated loudness in LUFS at 48 kHz. A single channel counts as played on both speakers.</summary>
public static class Loudness
{
    public static float OfBothSides(double weightedPower) => PowerDb(weightedPower) - 0.691f;
    public static float OfWeighted(double meanSquare) => OfBothSides(2 * meanSquare);
    public static float Mean(params float[][] channels) => OfWeighted(channels.Average(channel => Power(Weighted(channel))));

    /// <summary>Of the loudest 0.2 s, about the time over which the ear sums a short sound.</summary>
    public static float Burst(params float[][] channels)
    {
        const int Window = 9600, Hop = 480;
        float[][] weighted = [.. channels.Select(channel => Weighted([.. channel, .. new float[Window]]))];
        double most = 0;
        for (int start = 0; start < channels[0].Length; start += Hop)
            most = Math.Max(most, weighted.Average(channel => Power(channel.AsSpan(start, Window))));
        return OfWeighted(most);
    }

    /// <summary>The weighted energy of both channels in each run of this many frames.</summary>
    public static float[] Cells(float[] left, float[] right, int frames)
    {
        var cells = new float[(left.Length + frames - 1) / frames];
        LoudnessWeight leftWeight = new(), rightWeight = new();
        for (int cell = 0; cell < cells.Length; cell++)
        {
            float energy = 0;
            for (int i = cell * frames, end = Math.Min(i + frames, left.Length); i < end; i++)
            {
                float heardLeft = leftWeight.Step(left[i]), heardRight = rightWeight.Step(right[i]);
                energy += heardLeft * heardLeft + heardRight * heardRight;
            }
            cells[cell] = energy;
        }
        return cells;
    }

    /// <summary>Gated, as for a whole song: over windows of 0.4 s, leaving out those that are 10 LU below the mean.</summary>
    public static float Integrated(float[] cells, int frames)
    {
        const int Rate = 48000;
        float[] tenths = [.. cells.Chunk(Rate / 10 / frames).Select(tenth => tenth.Sum())];
        List<double> windows = [.. Enumerable.Range(0, Math.Max(0, tenths.Length - 3))
            .Select(i => tenths[i..(i + 4)].Sum() / (0.4 * Rate)).Where(power => power > 1e-7)];
        if (windows.Count == 0) return OfBothSides(0);
        double gate = windows.Average() / 10;
        return OfBothSides(windows.Where(power => power > gate).Average());
    }

    static float[] Weighted(float[] samples)
    {
        var weight = new LoudnessWeight();
        return [.. samples.Select(sample => weight.Step(sample))];
    }
}

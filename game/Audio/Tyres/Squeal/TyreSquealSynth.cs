/*
 * Builds one seamless buffer of tyre squeal from a timbre's settings. The constructor clamps the
 * settings into ranges that the rest relies on; GenerateTyreSquealSamples then makes four layers,
 * mixes them under a slow flutter, bends the sum with tanh, filters it and sets its peak.
 * Noise-like layers are many sines at random frequencies around band centres, each rounded to fit
 * the loop. The layers share one random stream, so the order in which they are built is part of
 * what a seed means.
 */
namespace Vantor.Audio;

/// <summary>
/// Makes a loop of squealing rubber from clouds of sines. Every frequency and every wobble is a whole number of cycles a loop,
/// so it has no seam.
/// </summary>
public sealed partial class TyreSquealSynth
{
    /// <summary>
    /// Center and Width are in Hz before pitch is applied, and Width is the standard deviation of
    /// the partials around Center. Gain counts only against the other bands of the same layer,
    /// because the layer is normalized afterwards.
    /// </summary>
    public readonly record struct Band(float Center, float Width, float Gain, int Partials);

    static readonly Band[] BodyBands =
    [
        new(660, 56, 0.23f, 22), new(890, 42, 1.08f, 54), new(1365, 64, 0.40f, 36), new(1765, 48, 0.82f, 48),
        new(1980, 66, 0.16f, 22), new(2570, 185, 0.036f, 18), new(3350, 310, 0.007f, 10), new(4400, 450, 0.003f, 8),
        new(1020, 34, 0.13f, 14), new(1510, 40, 0.08f, 12), new(745, 38, 0.13f, 14),
    ];

    static readonly Band[] HissBands =
        [new(2600, 340, 0.14f, 34), new(3450, 500, 0.055f, 24), new(4550, 680, 0.018f, 16), new(5900, 850, 0.004f, 8)];

    readonly TyreSquealTimbre timbre;
    readonly Random random;
    readonly double duration, warm, cold, pitch;
    readonly int length;

    public TyreSquealSynth(TyreSquealTimbre timbre)
    {
        (this.timbre, random) = (timbre, new Random(timbre.seed));
        SampleRate = Math.Clamp(timbre.sampleRate, 16000, 96000);
        duration = Math.Max(0.05, timbre.duration);
        // The shortest loop, 0.05 s at 16000 Hz, still has 800 samples, so the averages over a
        // buffer have something to divide by.
        length = Math.Max(64, (int)Math.Round(duration * SampleRate));
        (warm, cold) = (Maths.Clamp01(timbre.warmth), Maths.Clamp01(-timbre.warmth));
        // Warmth lowers the pitch and cold raises it. With the default timbre this is 0.85 * (1 -
        // 0.055 * 0.55), about 0.824.
        pitch = Math.Clamp(timbre.pitchScale * (1 - 0.055 * warm + 0.045 * cold), 0.45, 2);
    }

    public int SampleRate { get; }

    public float[] GenerateTyreSquealSamples()
    {
        // Body, modulated and hiss layers draw from random in this order, so swapping them changes
        // the sound of every seed. Hiss is built at pitch 1 and stays put when the squeal is
        // shifted.
        double[] body = AddBands(pitch, BodyBands), modulated = ModulatedLayer(), tonal = TonalLayer(), hiss = AddBands(1, HissBands);
        double bright = Math.Max(0, timbre.brightness) * (1 - 0.35 * warm) * (1 + 0.25 * cold);
        double hissGain = 0.026 * bright * Math.Max(0, timbre.scrapeAmount) * (1 - 0.4 * warm) * (1 + 0.3 * cold);
        var output = new double[length];
        // Each layer comes in at a standard deviation of 1, so these factors are the true
        // proportions of the mix. The default timbre gives a hissGain of about 0.0085.
        for (int i = 0; i < length; i++)
            output[i] = Math.Tanh(0.94 * Envelope(i) * (0.61 * body[i] + 0.345 * modulated[i] + 0.055 * tonal[i] + hissGain * hiss[i]));

        RemoveMean(output);
        ApplyHighPass(output, 205);
        // The cutoff follows brightness and pitch; the default timbre puts it near 6175 Hz.
        ApplyLowPass(output, Math.Clamp(7100 * (0.85 + 0.27 * Math.Min(bright, 1)) * (1 + 0.7 * (pitch - 1)), 4200, 12000));
        RemoveMean(output);
        // The peak is set last, since the filters and the removal of the mean both move it.
        NormalizePeak(output, Math.Clamp(timbre.outputVolume, 0, 1.5));
        return Array.ConvertAll(output, sample => (float)sample);
    }

    double[] ModulatedLayer()
    {
        double[] noise890 = GenerateBandNoise(890, 52, 40), noise1765 = GenerateBandNoise(1765, 58, 40);
        double[] noise1365 = GenerateBandNoise(1365, 72, 32), noise1980 = GenerateBandNoise(1980, 82, 16);
        double[] noise660 = GenerateBandNoise(660, 60, 16), layer = new double[length];
        for (int i = 0; i < length; i++)
        {
            layer[i] = 0.38 * noise890[i] * (1 + 0.06 * LoopCos(i, 10, -3.064) + 0.035 * LoopCos(i, 26, 3.011))
                + 0.32 * noise1765[i] * (1 + 0.055 * LoopCos(i, 14, 1.654) + 0.03 * LoopCos(i, 34, -1.813))
                + 0.17 * noise1365[i] * (1 + 0.05 * LoopCos(i, 8, 2.387) + 0.025 * LoopCos(i, 30, 1.769))
                + 0.045 * noise1980[i] + 0.07 * noise660[i];
        }
        return NormalizeStandardDeviation(layer);
    }

    double[] TonalLayer()
    {
        var layer = new double[length];
        AddSineTone(layer, 890, 0.5, 10, 0.2);
        AddSineTone(layer, 1765, 0.35, 8, 1.6);
        AddSineTone(layer, 1365, 0.12, 9, -0.8);
        return NormalizeStandardDeviation(layer);
    }

    /// <summary>
    /// The seven flutter depths add up to 0.227, so at a flutterAmount of 1 the result stays
    /// between 0.513 and 0.967 and the clamp has no effect. Five of the terms share cycles and
    /// phase with ModulatedLayer, so loudness and band wobble move together.
    /// </summary>
    double Envelope(int i)
    {
        double flutter = 0.055 * LoopCos(i, 10, -3.064) + 0.044 * LoopCos(i, 26, 3.011) + 0.032 * LoopCos(i, 34, -1.813)
            + 0.03 * LoopCos(i, 8, 2.387) + 0.026 * LoopCos(i, 14, 1.654) + 0.022 * LoopCos(i, 62, 2.1) + 0.018 * LoopCos(i, 42, -1.489);
        return Math.Clamp(0.74 + Math.Max(0, timbre.flutterAmount) * flutter, 0.4, 1.05);
    }

    double[] GenerateBandNoise(float center, float width, int partials) => AddBands(pitch, new Band(center, width, 1f, partials));

    double[] AddBands(double bandPitch, params Band[] bands)
    {
        var layer = new double[length];
        foreach (Band band in bands) AddGaussianBand(layer, band, bandPitch);
        return NormalizeStandardDeviation(layer);
    }

    void AddGaussianBand(double[] layer, Band band, double bandPitch)
    {
        int count = ScalePartials(band.Partials);
        // Treble rolls off around this frequency, which moves by only 0.7 of the pitch change: a
        // pitch of 0.8 gives 5934 Hz.
        double top = 6900 * (1 + 0.7 * (bandPitch - 1));
        for (int n = 0; n < count; n++)
        {
            double drawn = band.Center * bandPitch + Math.Max(1, band.Width * bandPitch) * NextGaussian();
            double hz = LoopSafeFrequency(Math.Clamp(drawn, 30, 0.46 * SampleRate));
            // Sines of random phase add by power, so dividing by the root of count keeps a band
            // equally loud at any quality. The last two divisors halve the amplitude at 220 Hz and
            // at top, and cut steeply beyond.
            double amplitude = band.Gain / Math.Sqrt(count) / (1 + Math.Pow(220 / hz, 12)) / (1 + Math.Pow(hz / top, 8));
            AccumulateSine(layer, hz, amplitude, Math.Tau * random.NextDouble());
        }
    }

    void AddSineTone(double[] layer, double baseHz, double gain, int cycles, double phase)
    {
        // The angle is summed step by step because the frequency wobbles. Both wobbles run whole
        // cycles and cancel out over the loop, so the tone still ends where it began.
        double step = LoopSafeFrequency(baseHz * pitch) * Math.Tau / SampleRate, angle = phase;
        for (int i = 0; i < length; i++)
        {
            layer[i] += gain * Math.Sin(angle);
            double wobble =
                0.0014 * Math.Sin(LoopAngle(i, cycles) + phase) + 0.00055 * Math.Sin(LoopAngle(i, 2 * cycles + 1) + phase + 0.8);
            angle += step * (1 + wobble);
            // One turn is enough to take off, as a step is far below a full turn at these
            // frequencies.
            if (angle > Math.Tau) angle -= Math.Tau;
        }
    }

    int ScalePartials(int partials) => Math.Max(2, (int)Math.Round(Math.Clamp(timbre.quality, 0.25, 2) * partials));

    /// <summary>
    /// Rounds to a whole number of cycles a loop: in 5 s, 100.13 Hz would make 500.65 cycles, so it
    /// becomes 501 cycles, or 100.2 Hz.
    /// </summary>
    double LoopSafeFrequency(double hz) => Math.Max(1, Math.Round(hz * duration) / duration);

    double LoopAngle(int sample, int cycles) => Math.Tau * cycles * sample / (SampleRate * duration);

    double LoopCos(int sample, int cycles, double phase) => Math.Cos(LoopAngle(sample, cycles) + phase);

    /// <summary>
    /// Box-Muller transform. NextDouble can return 0 but not 1, so taking it from 1 keeps the
    /// logarithm finite.
    /// </summary>
    double NextGaussian() => Math.Sqrt(-2 * Math.Log(1 - random.NextDouble())) * Math.Cos(Math.Tau * (1 - random.NextDouble()));
}

using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Sound;

/// <summary>The mean power spectrum of a sound.</summary>
public sealed class Spectrum
{
    readonly double[] bins;
    readonly float binHz;

    public Spectrum(float[] samples, int window = 16384)
    {
        (bins, binHz) = (new double[window / 2], AudioSystem.SampleRate / (float)window);
        int frames = Math.Max(1, (samples.Length - window) / (window / 4) + 1);
        for (int frame = 0; frame < frames; frame++)
        {
            double[] power = Measure.Frame(samples, frame * window / 4, window, window);
            for (int i = 0; i < bins.Length; i++) bins[i] += power[i] / frames;
        }
    }

    public double Band(float from, float to) => bins[(int)Round(from / binHz)..Math.Min(bins.Length, (int)Round(to / binHz))].Sum();
    public float CentroidHz => (float)(bins.Select((power, i) => power * i).Sum() / bins.Sum()) * binHz;

    /// <summary>dB an octave by which octave bands fall from 500 Hz to 8 kHz; pink noise gives 0.</summary>
    public float Slope => Enumerable.Range(-2, 5).Sum(n => n * PowerDb(Band(1414f * Pow(2, n), 2828f * Pow(2, n)))) / 10f;
}

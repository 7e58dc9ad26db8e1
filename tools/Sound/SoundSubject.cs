/*
 * Draws a recording as a picture, with time from left to right and pitch upwards. Each column
 * takes two spectra around the same moment, one from a long window and one from a short, and each
 * pixel blends them by its pitch. The level then picks a colour between two neighbouring shades.
 * Only the first channel is drawn.
 */
using Vantor.Bakery.Sound;
using Vantor.Engine.Signal;

namespace Vantor.Tools;

/// <summary>The spectrogram of a recording: 30 Hz to 16 kHz by octaves, 70 dB deep, with a notch at the foot for every second.</summary>
public sealed class SoundSubject : IPictureSubject
{
    const int Bins = 8192, LongWindow = 4096, ShortWindow = 1024;
    const float LowestHz = 30f, HighestHz = 16000f, DepthDb = 70f;

    static readonly Color[] Shades =
        [.. new[] { 0x040410, 0x261054, 0x84206C, 0xDE4E3C, 0xFCAA1E, 0xFFFFE1 }.Select(rgb => Color.FromRgb((uint)rgb))];

    public string Name => "sound";
    public string Example => "race:vuzezad-s1+30s";
    public Int2 Size => new(1600, 600);

    public Texture Draw(string what, Arguments arguments)
    {
        float[] samples = SoundTakes.Record(what, arguments)[0];
        // The level shown brightest; --white moves it, and the darkest moves along, 70 dB below:
        // -86 at the default.
        float whiteDb = arguments.Get("white", -16f);
        (int width, int height) = (Screen.Size.X, Screen.Size.Y);
        var picture = new Texture(width, height);
        Span<Color32> pixels = picture.Edit<Color32>();
        for (int x = 0; x < width; x++)
        {
            // The middle of the column: with 1,440,000 samples over 1600 columns each has 900, and
            // the first is centred on 450. Its long window then begins at -1598, so Measure.Frame
            // has to take a start before the samples.
            int centre = (int)((x + 0.5) * samples.Length / width);
            double[] fine = Measure.Frame(samples, centre - LongWindow / 2, LongWindow, Bins);
            double[] quick = Measure.Frame(samples, centre - ShortWindow / 2, ShortWindow, Bins);
            // True where the centre lies less than one column's width past a whole second.
            bool onSecond = centre % AudioSystem.SampleRate < samples.Length / width;
            for (int y = 0; y < height; y++)
            {
                float level = Maths.InverseLerp(whiteDb - DepthDb, whiteDb, DbBetween(fine, quick, HzAt(y, height), HzAt(y + 1, height)));
                pixels[y * width + x] = onSecond && y < 8 ? Color.White : ShadeOf(level);
            }
        }
        return picture;
    }

    /// <summary>
    /// Equal steps are equal intervals: the foot is 30 Hz, and half way up is about 693 Hz, not
    /// 8015.
    /// </summary>
    static float HzAt(int row, int height) => LowestHz * MathF.Pow(HighestHz / LowestHz, row / (float)height);

    // Low notes need the long window to be told apart, high ones the short one to be told in time.
    static float DbBetween(double[] fine, double[] quick, float fromHz, float toHz)
    {
        int from = Maths.RoundToInt(fromHz * Bins / AudioSystem.SampleRate);
        // Low rows are narrower than one bin, so at least one is taken; Max would throw on an
        // empty range.
        int to = Math.Max(from + 1, Maths.RoundToInt(toHz * Bins / AudioSystem.SampleRate));
        // Below 1200 Hz only the long window counts, above 3000 Hz only the short one, and at 2100
        // Hz each has half.
        float share = Maths.InverseLerp(1200f, 3000f, fromHz);
        return Dsp.PowerDb(fine[from..to].Max() * (1f - share) + quick[from..to].Max() * share);
    }

    static Color ShadeOf(float level)
    {
        // Just under 5 for the six shades, so that level 1 still falls between the last two. A
        // full 5 would reach past the end for the second shade.
        float place = level * (Shades.Length - 1.001f);
        return Color.Lerp(Shades[(int)place], Shades[(int)place + 1], place % 1f);
    }
}

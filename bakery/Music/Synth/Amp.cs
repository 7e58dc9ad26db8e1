using static Vantor.Bakery.Music.Synthesis;

namespace Vantor.Bakery.Music;

/// <summary>
/// A guitar's amplifier and its cabinet. It distorts the part as a whole, so that the strings of a chord grind against each other.
/// </summary>
public sealed class Amp(float drive)
{
    const int Finer = 2;                // the valves work at twice the rate, or their harmonics would fold back
    const float Bias = .25f;            // one half of the wave saturates earlier

    readonly Side left = new(), right = new();

    public void Process(Stereo block)
    {
        left.Process(block.Left, drive);
        right.Process(block.Right, drive);
    }

    sealed class Side
    {
        const float FinerCut = 16000f / Finer;

        static readonly float atRest = Saturate(Bias);

        Biquad tight = Biquad.HighPass(120), bite = Biquad.Bell(900, .6f, 4);
        Biquad up1 = Biquad.LowPass(FinerCut, .54f), up2 = Biquad.LowPass(FinerCut, 1.31f);
        Biquad down1 = Biquad.LowPass(FinerCut, .54f), down2 = Biquad.LowPass(FinerCut, 1.31f);
        Biquad thump = Biquad.HighPass(85, .9f), box = Biquad.Bell(420, .8f, -4), edge = Biquad.Bell(2500, .9f, 4);
        Biquad paper1 = Biquad.LowPass(4700, .9f), paper2 = Biquad.LowPass(5200);

        public void Process(float[] samples, float drive)
        {
            for (int i = 0; i < samples.Length; i++)
            {
                float input = drive * bite.Next(tight.Next(samples[i])), output = 0;
                for (int part = 0; part < Finer; part++)
                {
                    float fine = up2.Next(up1.Next(part == 0 ? Finer * input : 0));
                    output = down2.Next(down1.Next(Saturate(fine + Bias) - atRest));
                }
                samples[i] = paper2.Next(paper1.Next(edge.Next(box.Next(thump.Next(output)))));
            }
        }
    }
}

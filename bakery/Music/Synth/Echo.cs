namespace Vantor.Bakery.Music;

/// <summary>Repeats in time with the song, from side to side, each thinner than the last. Replaces the block.</summary>
public sealed class Echo(int frames, float feedback)
{
    readonly DelayLine left = new(frames), right = new(frames);
    Biquad thin = Biquad.HighPass(350), dull = Biquad.LowPass(4500);

    public void Process(Stereo block)
    {
        for (int i = 0; i < block.Length; i++)
        {
            float first = left.Read(frames), second = right.Read(frames);
            left.Write(dull.Next(thin.Next((block.Left[i] + block.Right[i]) / 2 + second * feedback)));
            right.Write(first * .75f);
            (block.Left[i], block.Right[i]) = (first + .25f * second, 1.15f * second + .25f * first);
        }
    }
}

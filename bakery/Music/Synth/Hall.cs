using static System.MathF;
using static Vantor.Bakery.Music.Synthesis;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Music;

/// <summary>
/// A hall: eight slowly wandering delay lines that feed each other, behind diffusers. It gives about the energy that it gets.
/// Every delay is longer than a vector, so it works on a vector of frames at a time.
/// </summary>
public sealed class Hall(float seconds)
{
    const int PreDelay = 1100;
    static readonly int[] Lengths = [1511, 1867, 2213, 2591, 3011, 3467, 3943, 4507], Smears = [163, 379, 587, 191, 337, 641];

    readonly Line[] lines = [.. Lengths.Select(length => new Line(length))], smears = [.. Smears.Select(length => new Line(length))];
    readonly Line earlyLeft = new(PreDelay), earlyRight = new(PreDelay);
    readonly float[] gains = [.. Lengths.Select(length => Gain(-60f * length / (seconds * Rate)) / Sqrt(8))], lengths = new float[8];
    readonly Vector<float>[] v = new Vector<float>[8];
    readonly float outputGain = .5f / Sqrt(seconds);
    Biquad thinLeft = Biquad.HighPass(260), thinRight = Biquad.HighPass(260);

    /// <summary>Replaces the block.</summary>
    public void Process(Stereo block, int frame)
    {
        for (int n = 0; n < 8; n++) lengths[n] = Lengths[n] + 7 * (float)Math.Sin((2.1 + .47 * n) * frame / Rate + n);
        block.Apply(ref thinLeft, ref thinRight);
        for (int i = 0; i < block.Length; i += Vector<float>.Count)
        {
            Vector<float> left = earlyLeft.Read(PreDelay), right = earlyRight.Read(PreDelay);
            earlyLeft.Write(new Vector<float>(block.Left, i));
            earlyRight.Write(new Vector<float>(block.Right, i));
            for (int n = 0; n < 3; n++) (left, right) = (smears[n].Smear(left, Smears[n]), smears[n + 3].Smear(right, Smears[n + 3]));
            for (int n = 0; n < 8; n++) v[n] = lines[n].ReadDull(lengths[n]);
            (outputGain * (v[0] - v[3] + v[5] - v[6])).CopyTo(block.Left, i);
            (outputGain * (v[1] - v[2] + v[4] - v[7])).CopyTo(block.Right, i);
            for (int apart = 1; apart < 8; apart *= 2)
                for (int n = 0; n < 8; n++)
                    if ((n & apart) == 0) (v[n], v[n + apart]) = (v[n] + v[n + apart], v[n] - v[n + apart]);
            for (int n = 0; n < 8; n++) lines[n].Write(v[n] * gains[n] + (n % 2 == 0 ? left : right));
        }
    }

    /// <summary>A ring whose beginning is repeated after its end, so that any vector can be read in one piece.</summary>
    sealed class Line(int longest)
    {
        readonly float[] values = new float[BitOperations.RoundUpToPowerOf2((uint)longest + 64) + Vector<float>.Count];
        int head;

        int Size => values.Length - Vector<float>.Count;

        public Vector<float> Read(int frames) => new(values, head - frames & Size - 1);

        public void Write(Vector<float> input)
        {
            input.CopyTo(values, head);
            if (head == 0) input.CopyTo(values, Size);
            head = head + Vector<float>.Count & Size - 1;
        }

        /// <summary>Between frames, and smoothed by 1-2-1, which makes the highs die first.</summary>
        public Vector<float> ReadDull(float frames)
        {
            int whole = (int)frames;
            float part = frames - whole;
            return .25f * ((1 - part) * Read(whole - 1) + (2 - part) * Read(whole) + (1 + part) * Read(whole + 1) + part * Read(whole + 2));
        }

        public Vector<float> Smear(Vector<float> input, int frames)
        {
            const float Feedback = .65f;
            Vector<float> old = Read(frames), stored = input + new Vector<float>(Tiny) - Feedback * old;
            Write(stored);
            return old + Feedback * stored;
        }
    }
}

/*
 * Packs stereo samples into pages of equal size and back, by guessing each sample from the two
 * before it and storing the rounded error in five bits. Pack hands PackChannel the middle and then
 * the side of each page, and BestPredictor chooses the guess for each run. Unpack decodes both
 * through UnpackChannel and then turns them back into left and right. Both directions share the
 * tables and the layout, so a change to either must be made in both and makes packed data
 * unreadable.
 */
using static System.MathF;

namespace Vantor.Engine.Signal;

/// <summary>
/// Stereo sound at a fixed number of bits a sample, in pages that each decode alone, so that a seek is a multiplication.
/// A page holds the middle and then the side channel: two samples to start from, then runs of 32 errors of a prediction.
/// </summary>
public static class PackedSound
{
    public const int PageFrames = 2048;
    /// <summary>
    /// A run is one header byte and 32 * 5 / 8 = 20 bytes of errors, so a channel takes 4 + 64 * 21
    /// = 1348 bytes. Run * Bits must stay a multiple of 8, because a run does not flush left-over
    /// bits.
    /// </summary>
    const int Run = 32, Bits = 5, RunBytes = 1 + Run * Bits / 8, ChannelBytes = 4 + PageFrames / Run * RunBytes, Most = (1 << Bits - 1) - 1;
    public const int PageBytes = 2 * ChannelBytes;
    const float Full = 32767;

    static readonly (float Last, float BeforeLast)[] Predictors = [(.5f, 0), (.96f, 0), (1.45f, -.55f), (1.88f, -.9f)];
    static readonly float[] Scales = [.. Enumerable.Range(0, 64).Select(i => Pow(2, (i - 63) / 4f) / Most)];

    public static byte[] Pack(float[] left, float[] right)
    {
        int pages = (left.Length + PageFrames - 1) / PageFrames;
        var bytes = new byte[pages * PageBytes];
        var x = new float[PageFrames + 2];
        for (int page = 0; page < pages; page++)
            for (int channel = 0; channel < 2; channel++)
            {
                // The two frames before the page go first, as its seeds. The cast turns -2 and -1
                // on page 0 into huge numbers, so one comparison gives zeros both before the start
                // and past the end.
                for (int i = 0, frame = page * PageFrames - 2; i < x.Length; i++, frame++)
                    x[i] = (uint)frame < left.Length ? (left[frame] + (1 - 2 * channel) * right[frame]) / 2 : 0;
                PackChannel(x, bytes.AsSpan(page * PageBytes + channel * ChannelBytes, ChannelBytes));
            }
        return bytes;
    }

    static void PackChannel(float[] x, Span<byte> bytes)
    {
        BitConverter.TryWriteBytes(bytes, (short)(x[0] * Full));
        BitConverter.TryWriteBytes(bytes[2..], (short)(x[1] * Full));
        // Goes on from the values that the decoder will have, not from the exact input, so that
        // rounding errors do not pile up.
        float beforeLast = (short)(x[0] * Full) / Full, last = (short)(x[1] * Full) / Full;
        for (int start = 2, at = 4; start < x.Length; start += Run)
        {
            var (predictor, peak) = BestPredictor(x, start);
            // Rounding up picks the smallest step that covers the peak: 0.5 gives 59, where 15
            // steps reach 0.5. The 1e-9 keeps the logarithm finite for a silent run.
            int scale = Math.Clamp((int)Ceiling(63 + 4 * Log2(peak + 1e-9f)), 0, 63), held = 0, heldBits = 0;
            bytes[at++] = (byte)(predictor << 6 | scale);
            var (a, b) = Predictors[predictor];
            float step = Scales[scale], perStep = 1 / step;
            for (int i = start; i < start + Run; i++)
            {
                float guess = a * last + b * beforeLast, error = float.ClampNative(Round((x[i] - guess) * perStep), -Most - 1, Most);
                (beforeLast, last) = (last, guess + error * step);
                held |= float.ConvertToIntegerNative<int>(error) + Most + 1 << heldBits;
                if ((heldBits += Bits) >= 8) (bytes[at++], held, heldBits) = ((byte)held, held >> 8, heldBits - 8);
            }
        }
    }

    static (int Predictor, float Peak) BestPredictor(float[] x, int start)
    {
        (int Predictor, float Peak) best = (0, float.MaxValue);
        // Measures against the exact samples, four at a time, and a tie keeps the lower number. It
        // reads back to start - 2, hence the two seeds.
        for (int n = 0; n < Predictors.Length; n++)
        {
            var most = Vector4.Zero;
            for (int i = start; i < start + Run; i += 4)
            {
                var guess = Predictors[n].Last * new Vector4(x.AsSpan(i - 1)) + Predictors[n].BeforeLast * new Vector4(x.AsSpan(i - 2));
                most = Vector4.MaxNative(most, Vector4.Abs(new Vector4(x.AsSpan(i)) - guess));
            }
            float peak = Max(Max(most.X, most.Y), Max(most.Z, most.W));
            if (peak < best.Peak) best = (n, peak);
        }
        return best;
    }

    /// <summary>Decodes one page. Allocates nothing.</summary>
    public static void Unpack(ReadOnlySpan<byte> page, Span<float> left, Span<float> right)
    {
        UnpackChannel(page[..ChannelBytes], left);
        UnpackChannel(page[ChannelBytes..], right);
        for (int i = 0; i < PageFrames; i++) (left[i], right[i]) = (left[i] + right[i], left[i] - right[i]);
    }

    static void UnpackChannel(ReadOnlySpan<byte> bytes, Span<float> x)
    {
        float beforeLast = BitConverter.ToInt16(bytes) / Full, last = BitConverter.ToInt16(bytes[2..]) / Full;
        for (int start = 0, at = 4; start < PageFrames; start += Run)
        {
            var (a, b) = Predictors[bytes[at] >> 6];
            float step = Scales[bytes[at++] & 63];
            for (int i = start, held = 0, heldBits = 0; i < start + Run; i++, held >>= Bits, heldBits -= Bits)
            {
                // Loads a byte when fewer than five bits are left, so 32 codes use exactly 20
                // bytes and the next one is a header.
                if (heldBits < Bits) (held, heldBits) = (held | bytes[at++] << heldBits, heldBits + 8);
                (beforeLast, last) = (last, a * last + b * beforeLast + ((held & (1 << Bits) - 1) - Most - 1) * step);
                x[i] = last;
            }
        }
    }
}

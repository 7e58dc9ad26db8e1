using System.Runtime.InteropServices;
using Vantor.Engine.Signal;

namespace Vantor.Engine;

/// <summary>How a file holds a clip's frames, in pages of <see cref="PackedSound.PageFrames"/>.</summary>
internal abstract class PageFormat(int pageBytes)
{
    public static PageFormat Packed { get; } = new PackedPages();

    public int PageBytes => pageBytes;

    /// <summary>The last page only holds what is left of the clip.</summary>
    public virtual bool EndsEarly => false;

    public abstract void Unpack(ReadOnlySpan<byte> page, Span<float> left, Span<float> right);

    sealed class PackedPages() : PageFormat(PackedSound.PageBytes)
    {
        public override void Unpack(ReadOnlySpan<byte> page, Span<float> left, Span<float> right) => PackedSound.Unpack(page, left, right);
    }
}

/// <summary>16-bit samples, as <see cref="MemoryFrames"/> has them.</summary>
internal sealed class PlainPages(int channels, float scale) : PageFormat(PackedSound.PageFrames * channels * sizeof(short))
{
    public override bool EndsEarly => true;

    public override void Unpack(ReadOnlySpan<byte> page, Span<float> left, Span<float> right)
    {
        ReadOnlySpan<short> samples = MemoryMarshal.Cast<byte, short>(page);
        for (int i = 0, at = 0; at < samples.Length; i++, at += channels)
            (left[i], right[i]) = (samples[at] * scale, samples[at + channels - 1] * scale);
    }
}

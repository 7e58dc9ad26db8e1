using System.Runtime.InteropServices;

namespace Vantor.Localization.Shaping;

/// <summary>Thai has no spaces; where its words end is asked of the system's dictionary. Without one, a run of Thai is not broken.</summary>
public static unsafe class ThaiLineBreaker
{
    public const int MaxTextLength = 4096;

    static readonly delegate* unmanaged<uint*, int*, nuint, int> findBreaks = NativeLibrary.TryLoad("libthai.so.0", out nint library)
        && NativeLibrary.TryGetExport(library, "th_wbrk", out nint function) ? (delegate* unmanaged<uint*, int*, nuint, int>)function : null;

    /// <summary>A flag for each UTF-16 offset, the end included.</summary>
    public static bool[] GetBoundaries(string text)
    {
        ArgumentNullException.ThrowIfNull(text);
        if (text.Length > MaxTextLength) throw new ArgumentException("Dictionary text exceeds the bounded layout limit.");
        var result = new bool[text.Length + 1];
        result[0] = result[^1] = true;
        if (findBreaks == null || text == "") return result;

        // One element for each UTF-16 unit, so that the answers are offsets; the dictionary has no use for surrogates.
        uint[] units = [.. text.Select(unit => char.IsSurrogate(unit) || unit == 0 ? 'x' : (uint)unit), 0];
        var offsets = new int[text.Length];
        int count;
        fixed (uint* source = units)
        fixed (int* found = offsets)
            count = findBreaks(source, found, (nuint)offsets.Length);
        foreach (int offset in offsets.AsSpan(0, count)) SetBoundary(text, result, offset);
        return result;
    }

    public static void SetBoundary(string text, bool[] result, int index)
    {
        if (index <= 0 || index > text.Length || char.IsSurrogatePair(text, index - 1))
            throw new InvalidOperationException("Dictionary provider returned an invalid UTF-16 boundary.");
        result[index] = true;
    }
}

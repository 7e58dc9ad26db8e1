using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>Tunes the C library's heap for drawing in software.</summary>
internal static unsafe class NativeHeap
{
    const int TrimThreshold = -1, TopPad = -2, MapThreshold = -3;
    const int Megabyte = 1 << 20, LargeTexture = 8 * Megabyte, LargePage = 2 * Megabyte;
    const int AdviseLargePages = 14, AdviseSmallPages = 15;

    static readonly delegate* unmanaged<nint, nint> findEnd = (delegate* unmanaged<nint, nint>)Find("sbrk");
    static readonly delegate* unmanaged<nint, nint, int, int> advise = (delegate* unmanaged<nint, nint, int, int>)Find("madvise");
    static nint start, end;

    /// <summary>
    /// The software renderer allocates and frees its vertex and scene buffers for every draw. Left alone, the heap hands those pages back
    /// to the system each time and faults them in again, which can cost more than the drawing. Only large textures are mapped by
    /// themselves, so that they leave no holes.
    /// </summary>
    public static void KeepFreedPages()
    {
        var setOption = (delegate* unmanaged<int, int, int>)Find("mallopt");
        if (setOption == null) return;
        setOption(TrimThreshold, 256 * Megabyte);
        setOption(TopPad, 64 * Megabyte);
        setOption(MapThreshold, LargeTexture);
        start = end = End();
    }

    /// <summary>
    /// Once a frame: has the system hand out what the heap grew by in pages of 2 MB. A picture takes a thousand of the small ones, which
    /// can hold up a frame for longer than copying it.
    /// </summary>
    public static void GrowByLargePages()
    {
        nint now = End();
        if (now > end) Advise(end, now, AdviseLargePages);
        end = now;
    }

    /// <summary>For after loading, which leaves far more behind than a frame will need.</summary>
    public static void GiveBackFreedPages()
    {
        var trim = (delegate* unmanaged<nuint, int>)Find("malloc_trim");
        if (trim == null) return;
        // Or the system would fill up the gaps again by and by.
        Advise(start, End(), AdviseSmallPages);
        trim(0);
        end = End();
    }

    static nint End() => findEnd != null ? findEnd(0) : 0;

    static void Advise(nint from, nint to, int advice)
    {
        from = (from + LargePage - 1) / LargePage * LargePage;
        if (advise != null && to > from) advise(from, to - from, advice);
    }

    static nint Find(string function) => OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out nint library)
        && NativeLibrary.TryGetExport(library, function, out nint address) ? address : 0;
}

using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>Tunes the C library's heap for drawing in software.</summary>
internal static unsafe class NativeHeap
{
    const int TrimThreshold = -1, TopPad = -2, MapThreshold = -3;
    const int Megabyte = 1 << 20, LargeTexture = 8 * Megabyte;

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
        setOption(TopPad, 16 * Megabyte);
        setOption(MapThreshold, LargeTexture);
    }

    /// <summary>For after loading, which leaves far more behind than a frame will need.</summary>
    public static void GiveBackFreedPages()
    {
        var trim = (delegate* unmanaged<nuint, int>)Find("malloc_trim");
        if (trim != null) trim(0);
    }

    static nint Find(string function) => OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out nint library)
        && NativeLibrary.TryGetExport(library, function, out nint address) ? address : 0;
}

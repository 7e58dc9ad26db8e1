using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>Tunes the C library's heap for drawing in software.</summary>
internal static unsafe class NativeHeap
{
    const int TrimThreshold = -1, TopPad = -2, MapThreshold = -3;
    const int Megabyte = 1 << 20;

    /// <summary>
    /// The software renderer allocates and frees its vertex and scene buffers for every draw. Left alone, the heap hands those pages back
    /// to the system each time and faults them in again, which can cost more than the drawing.
    /// </summary>
    public static void KeepFreedPages()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libc.so.6", out nint library)) return;
        if (!NativeLibrary.TryGetExport(library, "mallopt", out nint address)) return;
        var setOption = (delegate* unmanaged<int, int, int>)address;
        setOption(TrimThreshold, 256 * Megabyte);
        setOption(TopPad, 16 * Megabyte);
        setOption(MapThreshold, 32 * Megabyte);
    }
}

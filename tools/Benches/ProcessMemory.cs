using System.Runtime.InteropServices;

namespace Vantor.Tools;

/// <summary>Who holds the memory of this process, in megabytes. Only Linux tells more than the total.</summary>
/// <param name="Peak">The most since the last reading.</param>
/// <param name="Files">Pages of programs and libraries.</param>
public sealed record ProcessMemory(
    double Resident, double Peak, double Objects, double ObjectHeap, double NativeUsed, double NativeHeap, double Files)
{
    const double Megabyte = 1e6;

    public static ProcessMemory Read()
    {
        double resident = System.Environment.WorkingSet / Megabyte;
        double objects = GC.GetTotalMemory(forceFullCollection: false) / Megabyte;
        double objectHeap = GC.GetGCMemoryInfo().TotalCommittedBytes / Megabyte;
        if (!OperatingSystem.IsLinux()) return new(resident, resident, objects, objectHeap, 0, 0, 0);

        Dictionary<string, string> status = File.ReadLines("/proc/self/status")
            .Select(line => line.Split(':')).ToDictionary(line => line[0], line => line[1]);
        File.WriteAllText("/proc/self/clear_refs", "5");
        MallInfo heap = mallinfo2();
        return new(resident, Size("VmHWM"), objects, objectHeap,
            (heap.Used + heap.Mapped) / Megabyte, (heap.Arena + heap.Mapped) / Megabyte, Size("RssFile"));

        double Size(string name) => double.Parse(status[name].Replace("kB", "")) * 1024 / Megabyte;
    }

    [DllImport("libc.so.6")]
    static extern MallInfo mallinfo2();

    [StructLayout(LayoutKind.Sequential)]
    readonly struct MallInfo
    {
        public readonly nuint Arena, FreeChunks, FastBins, Maps, Mapped, PeakUnused, FreeFast, Used, Free, Top;
    }
}

using System.Globalization;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vantor.Tools;

/// <summary>Who holds the memory of this process, in megabytes. Only Linux tells more than the total and the objects.</summary>
/// <param name="Peak">The most since the last reading.</param>
public sealed record ProcessMemory(double Resident, double Peak)
{
    const double Megabyte = 1e6;

    /// <summary>Objects of C#, dead ones included; of what the collector holds, as it was when it last ran.</summary>
    public double Objects { get; private init; } = GC.GetTotalMemory(forceFullCollection: false) / Megabyte;

    /// <summary>The room between the objects that outlived the last collection.</summary>
    public double Holes { get; private init; } = GC.GetGCMemoryInfo(GCKind.Any).FragmentedBytes / Megabyte;

    /// <summary>All pages of the collector.</summary>
    public double ObjectHeap { get; private init; }

    /// <summary>What the drivers and other libraries have asked for and not freed.</summary>
    public double Native { get; private init; }

    /// <summary>All pages that libraries and the runtime itself hold.</summary>
    public double NativeHeap { get; private init; }

    /// <summary>Machine code made while running.</summary>
    public double Code { get; private init; }

    /// <summary>Pages of programs, libraries and built files.</summary>
    public double Files { get; private init; }

    public static ProcessMemory Read()
    {
        double resident = System.Environment.WorkingSet / Megabyte;
        if (!OperatingSystem.IsLinux()) return new(resident, resident);

        string most = File.ReadLines("/proc/self/status").First(line => line.StartsWith("VmHWM:", StringComparison.Ordinal));
        File.WriteAllText("/proc/self/clear_refs", "5");
        MallInfo heap = mallinfo2();
        Dictionary<string, double> pages = PagesByHolder();
        return new(resident, Kilobytes(most))
        {
            ObjectHeap = pages.GetValueOrDefault(nameof(ObjectHeap)),
            Native = (heap.Used + heap.Mapped) / Megabyte,
            NativeHeap = pages.GetValueOrDefault(nameof(NativeHeap)),
            Code = pages.GetValueOrDefault(nameof(Code)),
            Files = pages.GetValueOrDefault(nameof(Files)),
        };
    }

    public override string ToString() => $"objects {Objects:0} + holes {Holes:0} of {ObjectHeap:0}, native {Native:0} of {NativeHeap:0}, "
        + $"code {Code:0}, files {Files:0}";

    // A line such as "7f00-7f80 rw-p 0 00:00 0 [heap]" opens each area; what is known of it follows, a line each.
    static Dictionary<string, double> PagesByHolder()
    {
        var pages = new Dictionary<string, double>();
        object probe = new();
        ulong someObject = (ulong)Unsafe.As<object, nint>(ref probe);
        var areas = new List<(ulong Start, ulong End, string Holder, double Pages)>();
        foreach (string line in File.ReadLines("/proc/self/smaps"))
        {
            string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words[0].Contains('-'))
            {
                ulong[] ends = [.. words[0].Split('-').Select(end => ulong.Parse(end, NumberStyles.HexNumber, CultureInfo.InvariantCulture))];
                string file = words.Length > 5 ? words[5] : "";
                string holder = file.StartsWith('/') && !file.StartsWith("/memfd:") ? nameof(Files)
                    : file != "" && file[0] == '/' || words[1].Contains('x') ? nameof(Code) : nameof(NativeHeap);
                areas.Add((ends[0], ends[1], holder, 0));
            }
            else if (words[0] == "Rss:") areas[^1] = areas[^1] with { Pages = Kilobytes(line) };
        }

        // The collector reserves one range for all its objects, so its areas touch.
        int first = areas.FindIndex(area => area.Start <= someObject && someObject < area.End), last = first;
        while (first > 0 && Touch(first - 1)) first--;
        while (last + 1 < areas.Count && Touch(last)) last++;
        for (int i = 0; i < areas.Count; i++)
        {
            string holder = i >= first && i <= last ? nameof(ObjectHeap) : areas[i].Holder;
            pages[holder] = pages.GetValueOrDefault(holder) + areas[i].Pages;
        }
        return pages;

        bool Touch(int i) => areas[i].End == areas[i + 1].Start && areas[i].Holder == areas[i + 1].Holder;
    }

    static double Kilobytes(string line) =>
        double.Parse(line.Split(' ', StringSplitOptions.RemoveEmptyEntries)[1], CultureInfo.InvariantCulture) * 1024 / Megabyte;

    [DllImport("libc.so.6")]
    static extern MallInfo mallinfo2();

    [StructLayout(LayoutKind.Sequential)]
    readonly struct MallInfo
    {
        public readonly nuint Arena, FreeChunks, FastBins, Maps, Mapped, PeakUnused, FreeFast, Used, Free, Top;
    }
}

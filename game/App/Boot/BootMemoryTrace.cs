/*
 * Writes tagged memory lines to the log, timed from the moment the trace begins. Mark and
 * Breakdown call Begin themselves, so their callers need not, and Mark reports growth since the
 * mark before it through the shared lastTotal. Sampling runs beside them as a routine on a node
 * kept across scenes, and holds its own previous total, so its ticks leave the marks' differences
 * alone.
 */
namespace Vantor.App;

/// <summary>Logs how memory grows on the way to the menus. In a development build it also logs every jump, and what is loaded.</summary>
public static class BootMemoryTrace
{
    const string Tag = "[BootMem]";
    const long Mebibyte = 1 << 20;

    /// <summary>
    /// Negative means that no trace has begun; Begin does nothing once it is zero or more.
    /// </summary>
    static double startedAt = -1;
    static long lastTotal;
    static Sampler? sampler;

    static BootMemoryTrace() => GameLoop.Resetting += static () => (startedAt, lastTotal) = (-1, 0);

    public static double Elapsed => startedAt < 0 ? 0 : Time.Real - startedAt;
    public static long TotalBytes => System.Environment.WorkingSet;
    public static long ReservedBytes => GC.GetGCMemoryInfo().TotalCommittedBytes;
    public static long MonoBytes => GC.GetTotalMemory(forceFullCollection: false);

    public static string Mb(long bytes) => $"{(double)bytes / Mebibyte:F1}MB";

    public static void Begin()
    {
        if (startedAt >= 0) return;
        (startedAt, lastTotal) = (Time.Real, TotalBytes);
        DeviceFacts facts = DeviceCapabilityService.Facts;
        Log.Info($"{Tag} ---- trace begins. device={facts.Model} ram={facts.MemoryMb}MB gfx={facts.Gpu} ({facts.Api})");
    }

    public static void Mark(string label)
    {
        // On a first mark this fills lastTotal, so the difference counts from here and is not the
        // whole working set.
        Begin();
        long total = TotalBytes;
        Log.Info($"{Tag} {Elapsed,6:F2}s  {label,-34} total={Mb(total),8} ({Signed(total - lastTotal)})  "
            + $"reserved={Mb(ReservedBytes),8}  mono={Mb(MonoBytes),7}");
        lastTotal = total;
    }

    public static void Breakdown(string label)
    {
        if (!Application.IsDevelopmentBuild) return;
        Begin();
        var kinds = Assets.Census().OrderByDescending(kind => kind.Bytes).ToList();
        Log.Info($"{Tag} {Elapsed,6:F2}s  BREAKDOWN {label} - assets total {Mb(kinds.Sum(kind => kind.Bytes))}\n"
            + string.Concat(kinds.Select(kind => $"    {kind.Name,-14} x{kind.Count,-6} {Mb(kind.Bytes),9}\n"))
            + $"    components={Scenes.FindAll<Component>(Search.All).Count}");
    }

    public static void StartSampling(float intervalSeconds, float stopAfterSeconds)
    {
        if (!Application.IsDevelopmentBuild || sampler.IsAlive()) return;
        sampler = new Node("~BootMemoryTrace").Add<Sampler>();
        sampler.Node.KeepAcrossScenes();
        // The floor of 0.1 s keeps a zero or negative interval from sampling without a pause.
        sampler.Configure(Math.Max(intervalSeconds, 0.1f), stopAfterSeconds);
    }

    public static void StopSampling() => sampler.OrNull()?.Node.Destroy();

    static string Signed(long bytes) => (bytes >= 0 ? "+" : "") + Mb(bytes);

    sealed class Sampler : Component
    {
        public void Configure(float interval, float stopAfter) => StartRoutine(Sample(interval, Time.Real + stopAfter));

        static IEnumerator Sample(float interval, double stopAt)
        {
            // The previous total moves on at each pass, logged or not: steady growth of 0.6 MB a
            // tick stays silent, while a jump of 3 MB is logged.
            for (long previous = TotalBytes, total; Time.Real < stopAt; previous = total)
            {
                yield return Wait.RealSeconds(interval);
                total = TotalBytes;
                if (Math.Abs(total - previous) >= Mebibyte)
                    Log.Info($"{Tag} {Elapsed,6:F2}s  tick  total={Mb(total),8} ({Signed(total - previous)})  mono={Mb(MonoBytes),7}");
            }
            StopSampling();
        }
    }
}

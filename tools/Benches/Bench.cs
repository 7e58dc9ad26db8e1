using System.Diagnostics;

namespace Vantor.Tools;

/// <summary>A set of figures for "./tool bench". Several classes may share a name.</summary>
public interface IBench : INamed
{
    void Run(Arguments arguments);
}

/// <summary>The times of repeated work, in milliseconds, and what it allocated.</summary>
public sealed record Timings(double[] Sorted, double BytesEach)
{
    public double Median => Percentile(50);

    public double Percentile(int percent) => Sorted[Math.Min(Sorted.Length * percent / 100, Sorted.Length - 1)];
}

/// <summary>Measures and prints, one line a figure: name, value, unit.</summary>
public static class Bench
{
    public static void Report(string name, double value, string unit) => Console.WriteLine($"{name,-48} {value,12:0.###} {unit}");

    public static double Milliseconds(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    /// <summary>Times the work again and again, after running it for a while so that the compiler has optimised it.</summary>
    public static Timings Measure(int times, Action work, double warmUpSeconds = 0.6)
    {
        for (var clock = Stopwatch.StartNew(); clock.Elapsed.TotalSeconds < warmUpSeconds;) work();
        double[] taken = new double[times];
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < times; i++) taken[i] = Milliseconds(work);
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Array.Sort(taken);
        return new Timings(taken, (double)allocated / times);
    }
}

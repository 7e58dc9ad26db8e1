using System.Buffers.Text;
using Microsoft.Win32.SafeHandles;

namespace Vantor.Tools;

/// <summary>Who had the machine's processors, in milliseconds of their time. Reading it allocates nothing.</summary>
/// <param name="Clock">What all of them together had to give.</param>
/// <param name="Others">What other programs took of it; 0 where the system does not tell.</param>
public readonly record struct Processors(double Clock, double Game, double Others)
{
    /// <summary>From this share on, others slow a frame down: they also take caches, and the cores that its threads wait for.</summary>
    const double NotableShare = 1 / 16.0;

    static readonly SafeFileHandle all = Open("/sys/fs/cgroup/cpuacct/cpuacct.usage");

    [ThreadStatic]
    static SafeFileHandle queue;

    public static Processors Now
    {
        get
        {
            double game = System.Environment.CpuUsage.TotalTime.TotalMilliseconds;
            return new(Time.Real * 1e3 * System.Environment.ProcessorCount, game, all == null ? 0 : ReadAll() - game);
        }
    }

    /// <summary>What the calling thread has had.</summary>
    public static double ThisThread => Time.Worked * 1e3;

    /// <summary>How long the calling thread could have worked, but all processors were taken; 0 where the system does not tell.</summary>
    public static double ThisThreadQueued
    {
        get
        {
            queue ??= Open("/proc/thread-self/schedstat");
            if (queue == null) return 0;
            Span<byte> text = stackalloc byte[64];
            text = text[..RandomAccess.Read(queue, text, fileOffset: 0)];
            text = text[(text.IndexOf((byte)' ') + 1)..];
            return Utf8Parser.TryParse(text, out long nanoseconds, out _) ? nanoseconds / 1e6 : 0;
        }
    }

    public bool AreTaken => Others > Clock * NotableShare;

    public static Processors operator -(Processors a, Processors b) => new(a.Clock - b.Clock, a.Game - b.Game, a.Others - b.Others);

    public override string ToString() => $"all its threads {Game:0}, other programs {Others:0} of {Clock:0}";

    static SafeFileHandle Open(string file) => File.Exists(file) ? File.OpenHandle(file) : null;

    static double ReadAll()
    {
        Span<byte> text = stackalloc byte[32];
        int length = RandomAccess.Read(all, text, fileOffset: 0);
        return Utf8Parser.TryParse(text[..length], out long nanoseconds, out _) ? nanoseconds / 1e6 : 0;
    }
}

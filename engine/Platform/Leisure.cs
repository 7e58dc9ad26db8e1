using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>For work that can wait while something moves in sight, since a software driver draws on as many threads as there are processors.</summary>
public static class Leisure
{
    const int OfThread = 0, ThisThread = 0, IdlePolicy = 5, LowRank = 10;

    /// <summary>
    /// From now on the calling thread, with those that it starts, steps back for all others. It still gets some time where many are at work:
    /// the game waits for it whenever memory is tidied, or for what it has locked.
    /// </summary>
    public static void Take()
    {
        if (OperatingSystem.IsLinux()) SetPriority(OfThread, ThisThread, LowRank);
        else Thread.CurrentThread.Priority = ThreadPriority.Lowest;
    }

    /// <summary>At the start of a program of which no other waits for a part: it takes only what time all others leave.</summary>
    public static void TakeWhole()
    {
        int priority = 0;
        if (OperatingSystem.IsLinux()) SetScheduler(ThisThread, IdlePolicy, ref priority);
        else Take();
    }

    /// <summary>Does this on a thread of its own that steps back. Programs that it starts are the same from their first moment.</summary>
    public static Task Run(Action work) => Task.Factory.StartNew(() =>
    {
        Take();
        work();
    }, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);

    [DllImport("libc", EntryPoint = "setpriority")]
    static extern int SetPriority(int kind, int thread, int nice);

    [DllImport("libc", EntryPoint = "sched_setscheduler")]
    static extern int SetScheduler(int thread, int policy, ref int priority);
}

using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>For work that can wait while something moves in sight, since a software driver draws on as many threads as there are processors.</summary>
public static class Leisure
{
    const int ThisThread = 0, IdlePolicy = 5;

    /// <summary>From now on the calling thread, with those that it starts, takes only what time all others leave.</summary>
    public static void Take()
    {
        int priority = 0;
        if (OperatingSystem.IsLinux()) SetScheduler(ThisThread, IdlePolicy, ref priority);
        else Thread.CurrentThread.Priority = ThreadPriority.Lowest;
    }

    /// <summary>Does this on a thread of its own that takes only such time. Programs that it starts are the same from their first moment.</summary>
    public static Task Run(Action work) => Task.Factory.StartNew(() =>
    {
        Take();
        work();
    }, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);

    [DllImport("libc", EntryPoint = "sched_setscheduler")]
    static extern int SetScheduler(int thread, int policy, ref int priority);
}

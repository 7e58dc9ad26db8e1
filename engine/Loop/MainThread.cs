using System.Collections.Concurrent;

namespace Vantor.Engine;

/// <summary>Brings work from other threads to the start of the next frame. Whatever the game awaits resumes there too.</summary>
public static class MainThread
{
    static readonly ConcurrentQueue<Action> posted = new();

    internal static SynchronizationContext Context { get; } = new FrameContext();

    public static void Post(Action work) => posted.Enqueue(work);

    /// <summary>Holds the game until the work is done or the time is up: for what must end before it sleeps or stops.</summary>
    public static void Finish(Func<Task> work, TimeSpan longest)
    {
        SynchronizationContext? outer = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(Context);
        try
        {
            Task running = work();
            for (double giveUp = Time.Real + longest.TotalSeconds; !running.IsCompleted && Time.Real < giveUp; Thread.Sleep(1)) Drain();
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(outer);
        }
    }

    // Only what is waiting now: work that posts itself again must not hold the frame.
    internal static void Drain()
    {
        for (int waiting = posted.Count; waiting > 0 && posted.TryDequeue(out Action? work); waiting--) work.Raise();
    }

    internal static void Reset() => posted.Clear();

    sealed class FrameContext : SynchronizationContext
    {
        public override void Post(SendOrPostCallback callback, object? state) => MainThread.Post(() => callback(state));

        public override SynchronizationContext CreateCopy() => this;
    }
}

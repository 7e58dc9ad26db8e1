using System.Collections.Concurrent;

namespace Vantor.Engine;

/// <summary>Brings work from other threads to the start of the next frame. Whatever the game awaits resumes there too.</summary>
public static class MainThread
{
    static readonly ConcurrentQueue<Action> posted = new();

    internal static SynchronizationContext Context { get; private set; } = new FrameContext();

    public static void Post(Action work) => posted.Enqueue(work);

    /// <summary>Holds the game until the work is done or the time is up: for what must end before it sleeps or stops.</summary>
    public static void Finish(Func<Task> work, TimeSpan longest)
    {
        using var stay = new Stay();
        Task running = work();
        for (double giveUp = Time.Real + longest.TotalSeconds; !running.IsCompleted && Time.Real < giveUp; Thread.Sleep(1)) Drain();
    }

    // Only what is waiting now: work that posts itself again must not hold the frame.
    internal static void Drain()
    {
        for (int waiting = posted.Count; waiting > 0 && posted.TryDequeue(out Action? work); waiting--) work.Raise();
    }

    internal static void Reset()
    {
        Context = new FrameContext();
        posted.Clear();
    }

    /// <summary>While it lasts, what this thread awaits resumes at the start of a frame, and not on some other thread.</summary>
    internal readonly ref struct Stay : IDisposable
    {
        readonly SynchronizationContext? outer = SynchronizationContext.Current;

        public Stay() => SynchronizationContext.SetSynchronizationContext(Context);

        public void Dispose() => SynchronizationContext.SetSynchronizationContext(outer);
    }

    sealed class FrameContext : SynchronizationContext
    {
        // What was awaited may end after its game, and must not go on in the next.
        public override void Post(SendOrPostCallback callback, object? state)
        {
            if (Context == this) MainThread.Post(() => callback(state));
        }

        public override SynchronizationContext CreateCopy() => this;
    }
}

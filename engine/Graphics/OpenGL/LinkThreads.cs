using System.Collections.Concurrent;

namespace Vantor.Engine;

/// <summary>
/// Threads on which a graphics card's driver compiles shaders, since many a driver holds up whoever asks it to. Whoever needs one that still
/// waits for its turn compiles it at once.
/// </summary>
internal sealed class LinkThreads : TaskScheduler
{
    const int Most = 3;

    static LinkThreads? all;

    readonly BlockingCollection<Task> waiting = [];
    readonly List<Thread> threads = [];
    int helping;

    public static LinkThreads All => all ??= new LinkThreads();

    /// <summary>False where a driver serves only one thread.</summary>
    public bool CanHelp => helping > 0;

    LinkThreads()
    {
        for (int i = Math.Clamp(Environment.ProcessorCount - 1, 1, Most); i > 0; i--)
        {
            if (Display.OpenAside() is not { } enter) continue;
            var thread = new Thread(() => Work(enter)) { IsBackground = true, Name = nameof(LinkThreads) };
            threads.Add(thread);
            Interlocked.Increment(ref helping);
            thread.Start();
        }
    }

    /// <summary>Before the program ends: a driver that is compiling then would crash.</summary>
    public static void Stop()
    {
        if (all == null) return;
        while (all.waiting.TryTake(out _)) { }
        all.waiting.CompleteAdding();
        all.threads.ForEach(thread => thread.Join());
    }

    protected override void QueueTask(Task task) => waiting.Add(task);

    protected override bool TryExecuteTaskInline(Task task, bool wasQueued) => TryExecuteTask(task);

    protected override IEnumerable<Task> GetScheduledTasks() => waiting;

    void Work(Func<bool> enter)
    {
        if (enter()) foreach (Task task in waiting.GetConsumingEnumerable()) TryExecuteTask(task);
        Interlocked.Decrement(ref helping);
    }
}

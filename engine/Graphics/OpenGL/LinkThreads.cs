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

    // The threads take from the first for as long as it holds any.
    readonly BlockingCollection<Task>[] waiting = [[], []];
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
        foreach (BlockingCollection<Task> line in all.waiting)
        {
            while (line.TryTake(out _)) { }
            line.CompleteAdding();
        }
        all.threads.ForEach(thread => thread.Join());
    }

    /// <summary>It is done before all that merely waits. By the time its old turn comes, it is over.</summary>
    public void Hurry(Task task)
    {
        if (task.Status == TaskStatus.WaitingToRun) waiting[0].Add(task);
    }

    protected override void QueueTask(Task task) => waiting[1].Add(task);

    protected override bool TryExecuteTaskInline(Task task, bool wasQueued) => TryExecuteTask(task);

    protected override IEnumerable<Task> GetScheduledTasks() => waiting[1];

    void Work(Func<bool> enter)
    {
        if (enter()) while (BlockingCollection<Task>.TryTakeFromAny(waiting, out Task? task, Timeout.Infinite) >= 0) TryExecuteTask(task!);
        Interlocked.Decrement(ref helping);
    }
}

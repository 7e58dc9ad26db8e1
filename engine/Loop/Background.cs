namespace Vantor.Engine;

/// <summary>
/// Work on other threads that writes files or hands something to a later frame. <see cref="GameLoop.Reset"/> waits for it, so none of it
/// outlives the game.
/// </summary>
public static class Background
{
    static readonly Lock gate = new();
    static Task running = Task.CompletedTask;

    public static Task<T> Run<T>(Func<T> work)
    {
        Task<T> task = Task.Run(work);
        lock (gate) running = running.IsCompleted ? task : Task.WhenAll(running, task);
        return task;
    }

    /// <summary>Steps that must keep their order each follow the one before.</summary>
    public static Task RunAfter(Task before, Action work)
    {
        Task task = before.ContinueWith(_ => work(), TaskScheduler.Default);
        lock (gate) running = running.IsCompleted ? task : Task.WhenAll(running, task);
        return task;
    }

    // What fails is for those who await it.
    internal static void Finish()
    {
        for (Task last = Last(); !last.IsCompleted; last = Last()) Task.WhenAny(last).Wait();
    }

    static Task Last()
    {
        lock (gate) return running;
    }
}

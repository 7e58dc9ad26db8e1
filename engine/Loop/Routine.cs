namespace Vantor.Engine;

/// <summary>Something that a routine can wait for by yielding it.</summary>
public interface IOperation
{
    bool IsDone { get; }
}

/// <summary>
/// What a routine yields to wait. Besides these it may yield null (the next frame), other steps (run in place, no frame lost),
/// a <see cref="Routine"/>, a <see cref="Task"/> or any <see cref="IOperation"/>.
/// </summary>
public static class Wait
{
    /// <summary>Game time: stands still in a pause.</summary>
    public static IOperation Seconds(float seconds)
    {
        double end = Time.NowExact + seconds;
        return Until(() => Time.NowExact >= end);
    }

    public static IOperation RealSeconds(float seconds)
    {
        double end = Time.UnscaledNowExact + seconds;
        return Until(() => Time.UnscaledNowExact >= end);
    }

    public static IOperation Until(Func<bool> condition) => new Condition(condition);

    sealed class Condition(Func<bool> holds) : IOperation
    {
        public bool IsDone => holds();
    }
}

/// <summary>A flow that spans frames. However it ends, its <c>finally</c> blocks run, innermost first.</summary>
public sealed class Routine : IOperation
{
    readonly Stack<IEnumerator> stack = new();
    readonly Component owner;
    object? awaited;
    int yieldedInFrame = -1;
    bool stepping;

    internal Routine(Component owner, IEnumerator steps)
    {
        this.owner = owner;
        stack.Push(steps);
    }

    public bool IsDone { get; private set; }

    /// <summary>The exception that ended the routine, if one did. It has been logged.</summary>
    public Exception? Fault { get; private set; }

    public void Stop()
    {
        IsDone = true;
        // Steps cannot be disposed from within; the running step unwinds when it next yields.
        if (!stepping) Unwind();
    }

    internal void Resume()
    {
        if (IsDone || stepping || yieldedInFrame == Time.FrameCount) return;
        stepping = true;
        GameLoop.Working?.Invoke(owner, false);
        try
        {
            // The awaited routine goes first, so that this one goes on in the frame in which it ends.
            (awaited as Routine)?.Resume();
            if (awaited is not (IOperation { IsDone: false } or Task { IsCompleted: false })) RunToNextWait();
        }
        catch (Exception exception)
        {
            Fail(exception);
        }
        GameLoop.Working?.Invoke(owner, true);
        stepping = false;
        if (IsDone) Unwind();
    }

    void RunToNextWait()
    {
        while (!IsDone)
        {
            IEnumerator top = stack.Peek();
            if (!top.MoveNext())
            {
                (stack.Pop() as IDisposable)?.Dispose();
                IsDone |= stack.Count == 0;
            }
            else if (top.Current is IEnumerator inner) stack.Push(inner);
            else if (top.Current is not Routine { IsDone: true })
            {
                awaited = top.Current;
                yieldedInFrame = Time.FrameCount;
                return;
            }
        }
    }

    void Unwind()
    {
        while (stack.TryPop(out IEnumerator? steps))
        {
            try
            {
                (steps as IDisposable)?.Dispose();
            }
            catch (Exception exception)
            {
                Fail(exception);
            }
        }
    }

    void Fail(Exception exception)
    {
        IsDone = true;
        Fault ??= exception;
        Log.Exception(exception, $"a routine of {owner}");
    }
}

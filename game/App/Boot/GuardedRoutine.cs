namespace Vantor.App;

/// <summary>Runs steps, and the steps within them, so that a fault becomes a call and whoever waits for them goes on.</summary>
public static class GuardedRoutine
{
    /// <param name="onFault">Without it the fault is logged.</param>
    public static IEnumerator Run(IEnumerator body, Action<Exception>? onFault = null)
    {
        var stack = new Stack<IEnumerator>([body]);
        try
        {
            Exception? fault;
            while (TryAdvance(stack, out object? awaited, out fault)) yield return awaited;
            Unwind(stack);
            if (fault != null && onFault == null) Log.Exception(fault);
            else if (fault != null) onFault!(fault);
        }
        finally
        {
            Unwind(stack);
        }
    }

    static bool TryAdvance(Stack<IEnumerator> stack, out object? awaited, out Exception? fault)
    {
        (awaited, fault) = (null, null);
        try
        {
            while (stack.TryPeek(out IEnumerator? top))
            {
                if (!top.MoveNext()) stack.Pop();
                else if ((awaited = top.Current) is IEnumerator inner) stack.Push(inner);
                else return true;
            }
        }
        catch (Exception exception)
        {
            fault = exception;
        }
        return false;
    }

    static void Unwind(Stack<IEnumerator> stack)
    {
        while (stack.TryPop(out IEnumerator? steps))
        {
            if (steps is IDisposable disposable) Events.Raise(disposable.Dispose);
        }
    }
}

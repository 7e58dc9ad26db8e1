namespace Vantor.Engine;

/// <summary>Scratch lists for code that may be entered again while it runs, so that one shared buffer will not do.</summary>
public static class ListPool<T>
{
    [ThreadStatic] static Stack<List<T>>? free;

    public static List<T> Take() => free is { Count: > 0 } ? free.Pop() : [];

    public static void Return(List<T> list)
    {
        list.Clear();
        (free ??= []).Push(list);
    }
}

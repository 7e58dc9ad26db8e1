namespace Vantor.UI.Framework;

/// <summary>A screen that the player has come from or, with <paramref name="InScreen"/>, a page within one.</summary>
public readonly record struct RouteEntry(Type Screen, SlideDirection ReturnDir, int SubView = 0, int Param = 0, bool InScreen = false);

/// <summary>The way back: a stack that forgets its oldest entry when it is full.</summary>
public sealed class RouteHistory
{
    public const int Capacity = 16;

    readonly List<RouteEntry> entries = new(Capacity);

    public int Count => entries.Count;

    /// <summary>The newest entry; an empty one if there is none.</summary>
    public RouteEntry Top => Count > 0 ? entries[^1] : default;

    public void Push(RouteEntry entry)
    {
        if (Count == Capacity) entries.RemoveAt(0);
        entries.Add(entry);
    }

    public RouteEntry Peek() => Count > 0 ? entries[^1] : throw new InvalidOperationException("Route history is empty.");

    public RouteEntry Pop()
    {
        RouteEntry top = Peek();
        entries.RemoveAt(Count - 1);
        return top;
    }

    public void PopWhile(Predicate<RouteEntry> holds)
    {
        while (Count > 0 && holds(Top)) Pop();
    }

    public void RemoveAll(Predicate<RouteEntry> holds) => entries.RemoveAll(holds);

    public bool Contains(Type screen) => entries.Exists(entry => entry.Screen == screen);

    public RouteEntry FromTop(int depth) => entries[Count - 1 - depth];

    public void Clear() => entries.Clear();
}

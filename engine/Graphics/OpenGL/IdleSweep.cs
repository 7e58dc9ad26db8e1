namespace Vantor.Engine;

/// <summary>Finds what the driver holds though nothing has been drawn with it for a while. It looks at a few a frame.</summary>
internal sealed class IdleSweep<T> where T : class
{
    /// <summary>For so many seconds a player may come straight back.</summary>
    public const double Patience = 5;

    const int LooksEachFrame = 8;

    readonly List<WeakReference<T>> things = [];

    /// <summary>What leaves is often soon back, in the middle of a race, and must leave no garbage each time.</summary>
    readonly Stack<WeakReference<T>> spare = [];
    int next;

    public IEnumerable<T> Living => things.Select(entry => entry.TryGetTarget(out T? thing) ? thing : null).OfType<T>();

    public void Watch(T thing)
    {
        if (spare.TryPop(out WeakReference<T>? entry)) entry.SetTarget(thing);
        else entry = new WeakReference<T>(thing);
        things.Add(entry);
    }

    /// <param name="letGo">Answers whether the driver no longer holds it. Once something goes, the rest waits for the next frame.</param>
    public void Step(Func<T, bool> letGo)
    {
        for (int looks = Math.Min(LooksEachFrame, things.Count); looks > 0; looks--)
        {
            next = (next + 1) % things.Count;
            if (things[next].TryGetTarget(out T? thing) && !letGo(thing)) continue;
            spare.Push(things[next]);
            things.RemoveAt(next);
            return;
        }
    }

    public void All(Func<T, bool> letGo) => things.RemoveAll(entry => !entry.TryGetTarget(out T? thing) || letGo(thing));
}

/*
 * Keeps finished pictures in Entries within a budget and ties each to a surface from the pool.
 * Evict takes an entry out of Entries and the queue and gives its surface back; Requeue keeps the
 * entry and has it drawn again. Room is made among ready, unheld entries, the one released longest
 * ago first.
 */
namespace Vantor.Car.Preview;

// Which pictures are kept, dropped or drawn again. One that somebody holds is never dropped.
public static partial class RuntimeCarPreviewService
{
    const int LeastCacheEntries = 2;

    static int _lastInvalidateFrame = -1;

    public static void HandleLowMemory()
    {
        // An entry that has started but is not ready is spared, because its bake still draws into
        // it. The list is a copy, as Evict changes Entries.
        foreach (var entry in Entries.Values.Where(entry => entry.RefCount == 0 && (entry.Ready || !entry.Started)).ToList()) Evict(entry);
        _rig?.Cars.TrimStagedCars(0);
        CarPreviewSurfacePool.TrimUnused();
    }

    /// <summary>Forgets every picture, held or not.</summary>
    public static void Shutdown()
    {
        foreach (var entry in Entries.Values.ToList()) Evict(entry);
        CarPreviewSurfacePool.Shutdown();
        // A stopped bake never reaches Finish, so the lines below end its shot, release its cars
        // and clear the flag.
        _runner.OrNull()?.StopAllRoutines();
        _rig?.EndShot();
        _rig?.Cars.ReleaseStagedCars(keep: false);
        _bakeInFlight = false;
    }

    static void Evict(Entry entry)
    {
        // The key may by now belong to another entry, which must stay.
        if (Find(entry.Key) == entry) Entries.Remove(entry.Key);
        BakeQueue.Remove(entry);
        ReleaseEntrySurface(entry);
    }

    static bool EvictOldestUnreferenced()
    {
        Entry? oldest = null;
        foreach (var entry in Entries.Values)
        {
            if (entry is { RefCount: 0, Ready: true } && (oldest == null || entry.LastReleaseFrame < oldest.LastReleaseFrame))
                oldest = entry;
        }
        if (oldest != null) Evict(oldest);
        return oldest != null;
    }

    static void EvictOverBudget()
    {
        // Held pictures count too but cannot go, so the loop may end over budget. With 10 ready
        // and a limit of 8 two are dropped; a limit of 0 still keeps 2.
        int excess = Entries.Values.Count(entry => entry.Ready) - Math.Max(LeastCacheEntries, Settings.maxCacheEntries);
        while (excess > 0 && EvictOldestUnreferenced()) excess--;
    }

    static bool CanAttemptSurface(Entry entry) =>
        entry.Texture.IsAlive() || CarPreviewSurfacePool.CanFitOrReuse(entry.Size.X, entry.Size.Y);

    static bool AcquireSurface(Entry entry)
    {
        if (entry.Texture.IsAlive()) return true;
        ReleaseEntrySurface(entry);
        entry.SurfaceLease = CarPreviewSurfacePool.Acquire(entry.Key, entry.Size.X, entry.Size.Y);
        entry.Texture?.Name = "CarPreview:" + entry.Key;
        return entry.Texture != null;
    }

    static void ReleaseEntrySurface(Entry entry)
    {
        if (entry.Texture is not { } texture) return;
        entry.SurfaceLease!.Dispose();
        entry.SurfaceLease = null;
        CarPreviewSurfacePool.ReleaseOwnership(texture);
    }

    static bool EnsureSurfaceIntact(Entry entry)
    {
        if (entry.Texture.IsAlive()) return true;
        ReleaseEntrySurface(entry);
        Requeue(entry);
        return false;
    }

    static void RecoverLostSurfaces()
    {
        // Needs no copy of the list: a lost surface changes the entry and the queue, but not
        // Entries.
        foreach (var entry in Entries.Values)
        {
            if (entry is { Ready: true, RefCount: > 0 }) EnsureSurfaceIntact(entry);
        }
    }

    /// <summary>A driver may throw pictures away while the game is hidden. Held ones are drawn again into the same texture.</summary>
    static void InvalidateAllSurfaces()
    {
        if (_lastInvalidateFrame == Time.FrameCount) return;
        _lastInvalidateFrame = Time.FrameCount;
        foreach (var entry in Entries.Values.Where(entry => entry.Ready).ToList())
        {
            if (entry.RefCount == 0) Evict(entry);
            else Requeue(entry);
        }
    }

    static void Requeue(Entry entry)
    {
        entry.Ready = entry.Started = false;
        // A finished read would let the bake start at once, though the car may have been trimmed
        // since; null makes StartReading ask the rig again.
        entry.Reading = null;
        if (!BakeQueue.Contains(entry)) BakeQueue.Insert(0, entry);
    }
}

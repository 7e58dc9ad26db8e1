namespace Vantor.Engine;

// Lets go of what nobody uses, at moments when a frame may take long.
public static partial class Assets
{
    const long UntidiedBytes = 64_000_000, UntidiedLargeBytes = 16_000_000;

    /// <summary>Lets go of every asset that nothing else refers to. It collects garbage, so call it behind a fade.</summary>
    /// <param name="loadsNext">The freed memory stays at hand for what loads at once. It is given back when that is done.</param>
    public static void UnloadUnused(bool loadsNext = false)
    {
        AudioSystem.BraceForStall();
        lock (gate)
        {
            Graphics.LetGo(loaded.Values.OfType<Shader>());
            List<(string, WeakReference)> candidates = Weaken();
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
            foreach ((string file, WeakReference reference) in candidates)
                if (reference.Target is Asset asset) loaded[file] = asset;
        }
        FreeCollected();
        if (!loadsNext) NativeHeap.GiveBackFreedPages();
    }

    /// <summary>
    /// Frees what loading left behind. The frames to come may then use so much before one of them is held up by tidying, which takes a
    /// race a minute or more. Call it behind a fade.
    /// </summary>
    public static void TidyUp()
    {
        AudioSystem.BraceForStall();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        FreeCollected();
        NativeHeap.GiveBackFreedPages();
        MakeRoom();
    }

    /// <summary>
    /// Frees what was made of late, which takes some milliseconds. Call it just before a cover lifts, or a frame in sight soon has to.
    /// </summary>
    /// <param name="makesRoom">For a race that begins or goes on behind the cover: it may again use as much as after <see cref="TidyUp"/>.</param>
    public static void SweepUp(bool makesRoom = false)
    {
        GC.Collect(Texture.TakeReleased() ? GC.MaxGeneration : 1, GCCollectionMode.Forced, blocking: true);
        // What lived through one tidying is gone through again by the next, which would be in sight, and from then on hardly ever.
        GC.Collect(1, GCCollectionMode.Forced, blocking: true);
        if (makesRoom) MakeRoom();
    }

    // Once something has been collected, this takes next to no time.
    static void MakeRoom() => GC.TryStartNoGCRegion(UntidiedBytes, UntidiedLargeBytes);

    static void FreeCollected()
    {
        GC.WaitForPendingFinalizers();
        Graphics.FreeWhatWasCollected();
    }

    static List<(string, WeakReference)> Weaken()
    {
        answered.Clear();
        List<(string, WeakReference)> weak = [.. loaded.Select(entry => (entry.Key, new WeakReference(entry.Value)))];
        loaded.Clear();
        return weak;
    }
}

namespace Vantor.Environment;

/// <summary>
/// Decides which sectors of a level are resident round the eye. While driving it takes in one sector a tick, the nearest first;
/// after a jump of the eye, or when its buffers were emptied, all at once.
/// </summary>
public abstract class SectorWindow : IDisposable
{
    /// <summary>Metres beyond the reach at which a sector enters and leaves.</summary>
    public const float EnterPad = 4f, LeavePad = 8f;

    /// <summary>The eye's moves, in metres, that are worth a look and that count as a jump.</summary>
    public const float MoveStep = 2f, CutDistance = 20f;

    const int MostPasses = 8;

    bool[] loaded = [], dirty = [], again = [];
    float[] distance = [];
    Vector3 lastEye;
    bool hasEye, pending = true;
    int grownAt;

    public int ResidentSectors { get; private set; }
    public int Loads { get; private set; }
    public int Regrows { get; protected set; }
    public int Repacks { get; protected set; }

    protected abstract int SectorCount { get; }
    protected abstract float Reach { get; }

    public bool IsLoaded(int sector) => (uint)sector < loaded.Length && loaded[sector];

    /// <param name="seen">Without it every sector counts as seen.</param>
    /// <param name="reconsider">Look again although the eye has not moved.</param>
    public void Tick(Vector3 eye, Func<int, bool>? seen, bool reconsider)
    {
        float moved = Vector3.DistanceSquared(lastEye, eye);
        bool jumped = !hasEye || moved > CutDistance * CutDistance;
        if (!jumped && moved < MoveStep * MoveStep && !pending && !reconsider) return;

        EnsureSectorArrays();
        (lastEye, hasEye) = (eye, true);
        for (int pass = 0; pass < MostPasses; pass++)
        {
            bool fill = jumped || Regrows + Repacks > grownAt;
            grownAt = Regrows + Repacks;
            Evaluate(eye, seen, fill, Maths.Square(Reach + EnterPad), Maths.Square(Reach + LeavePad));
            if (Regrows + Repacks == grownAt) break;
        }
        Apply();
    }

    /// <param name="sectors">None for all.</param>
    public void MarkChanged(IEnumerable<int>? sectors)
    {
        EnsureSectorArrays();
        foreach (int sector in sectors ?? Enumerable.Range(0, dirty.Length))
            if ((uint)sector < dirty.Length) dirty[sector] = true;
        pending = true;
    }

    public void Clear()
    {
        UnloadAll();
        Apply();
        pending = true;
    }

    public abstract void Dispose();

    protected abstract int Count(int sector);

    protected abstract Bounds BoundsOf(int sector);

    /// <summary>False when it did not fit; the window has then unloaded everything, made room and counted that.</summary>
    protected abstract bool Write(int sector);

    protected abstract void Erase(int sector);

    protected abstract void Apply();

    protected abstract void OnSectorCount(int count);

    protected void UnloadAll()
    {
        for (int sector = 0; sector < loaded.Length; sector++)
            if (loaded[sector]) Unload(sector);
    }

    void EnsureSectorArrays()
    {
        int count = SectorCount;
        if (count == loaded.Length) return;
        UnloadAll();
        loaded = new bool[count];
        dirty = new bool[count];
        again = new bool[count];
        distance = new float[count];
        OnSectorCount(count);
    }

    void Evaluate(Vector3 eye, Func<int, bool>? seen, bool fill, float enter, float leave)
    {
        for (int sector = 0; sector < loaded.Length; sector++)
        {
            distance[sector] = Count(sector) < 1 || seen?.Invoke(sector) == false ? float.MaxValue : BoundsOf(sector).SqrDistance(eye);
            bool goes = loaded[sector] && (dirty[sector] || distance[sector] > leave);
            (dirty[sector], again[sector]) = (false, goes && distance[sector] <= leave);
            if (goes) Unload(sector);
        }
        pending = !LoadWaiting(fill, enter);
    }

    /// <summary>True when nothing is left waiting.</summary>
    bool LoadWaiting(bool fill, float enter)
    {
        int nearest = -1, waiting = 0;
        for (int sector = 0; sector < loaded.Length; sector++)
        {
            if (loaded[sector] || (!again[sector] && distance[sector] > enter)) continue;
            if (again[sector] || fill)
            {
                if (!Load(sector)) return false;
                continue;
            }
            if (waiting++ == 0 || distance[sector] < distance[nearest]) nearest = sector;
        }
        return waiting == 0 || (Load(nearest) && waiting == 1);
    }

    bool Load(int sector)
    {
        if (!Write(sector)) return false;
        (loaded[sector], ResidentSectors, Loads) = (true, ResidentSectors + 1, Loads + 1);
        return true;
    }

    void Unload(int sector)
    {
        Erase(sector);
        (loaded[sector], ResidentSectors) = (false, ResidentSectors - 1);
    }
}

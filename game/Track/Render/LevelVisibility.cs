namespace Vantor.Track;

/// <summary>The five things of a sector that the visibility bake looks for.</summary>
public enum SectorPart { Road, RibbonLeft, RibbonRight, WallLeft, WallRight }

/// <summary>What can be seen from where: for each cell of the road, one bit for each part of each sector.</summary>
public sealed class LevelVisibility
{
    public const int TargetsPerSector = 5;

    const int NearbyCells = 12;
    const float NearbyMetres = 15f;

    public int cellCount, targetCount, wordsPerCell;
    public uint[] bits = [];

    /// <summary>Where each cell starts; on an open road also where the last one ends.</summary>
    public Vector3[] cellPath = [];

    public bool loop;
    public string levelHash = "";
    public float bakeSeconds;
    public int eyes;

    public bool IsBaked => cellCount > 0 && bits.Length == cellCount * wordsPerCell;

    public bool Visible(int cell, int target) => (bits[cell * wordsPerCell + (target >> 5)] & 1u << (target & 31)) != 0;

    public bool Visible(int cell, int sector, SectorPart part) => Visible(cell, sector * TargetsPerSector + (int)part);

    /// <summary>The sector's road or one of its ribbons is visible; walls do not count.</summary>
    public bool SectorSeen(int cell, int sector) =>
        Visible(cell, sector, SectorPart.Road) || Visible(cell, sector, SectorPart.RibbonLeft)
            || Visible(cell, sector, SectorPart.RibbonRight);

    public int VisibleCount(int cell) => bits.Skip(cell * wordsPerCell).Take(wordsPerCell).Sum(BitOperations.PopCount);

    /// <summary>The cell nearest to a position seen from above, or -1. The last known cell keeps the search short.</summary>
    public int FindCell(Vector3 position, int hint)
    {
        if (cellCount <= 0) return -1;
        var point = position.XZ;
        if (hint >= 0 && hint < cellCount && TryFindNear(point, hint, out int near)) return near;

        int best = 0;
        float bestSquared = float.MaxValue;
        for (int cell = 0; cell < cellCount; cell++)
        {
            float squared = SquaredDistance(point, cell);
            if (squared < bestSquared) (best, bestSquared) = (cell, squared);
        }
        return best;
    }

    bool TryFindNear(Vector2 point, int hint, out int best)
    {
        best = hint;
        float bestSquared = SquaredDistance(point, hint);
        for (int step = 1; step <= NearbyCells; step++)
        {
            foreach (int unbounded in (ReadOnlySpan<int>)[hint - step, hint + step])
            {
                int cell = loop ? Maths.Wrap(unbounded, cellCount) : Math.Clamp(unbounded, 0, cellCount - 1);
                float squared = SquaredDistance(point, cell);
                if (squared < bestSquared) (best, bestSquared) = (cell, squared);
            }
        }
        return bestSquared < NearbyMetres * NearbyMetres;
    }

    float SquaredDistance(Vector2 point, int cell)
    {
        var offset = point - cellPath[cell].XZ;
        var run = cellPath[(cell + 1) % cellPath.Length].XZ - cellPath[cell].XZ;
        float t = run.LengthSquared() > 1e-6f ? Maths.Clamp01(Vector2.Dot(offset, run) / run.LengthSquared()) : 0f;
        return (offset - run * t).LengthSquared();
    }
}

namespace Vantor.Environment;

/// <summary>Seeded noise and irregular patches over the ground plane, by which plants gather in groves. All values lie in 0..1.</summary>
public static class GrovePatch
{
    public static float Hash01(int x, int z, int seed, int salt)
    {
        uint hash = (uint)(x * 374761393 + z * 668265263 + salt * 362437 + seed * 2147483647);
        hash = (hash ^ hash >> 13) * 1274126177;
        return ((hash & 0xFFFFFF) ^ hash >> 16) / 16777216f;
    }

    public static float ValueNoise(float gx, float gz, int seed, int salt)
    {
        int x = Maths.FloorToInt(gx), z = Maths.FloorToInt(gz);
        float Row(int row) => Maths.SmoothStep(Hash01(x, row, seed, salt), Hash01(x + 1, row, seed, salt), gx - x);
        return Maths.SmoothStep(Row(z), Row(z + 1), gz - z);
    }

    public static float Smooth(float x, float z, float cellSize, int seed)
    {
        float size = Math.Max(1f, cellSize);
        return (2f * ValueNoise(x / size, z / size, seed, 5) + ValueNoise(2f * x / size + 17.3f, 2f * z / size - 9.1f, seed, 6)) / 3f;
    }

    /// <summary>Fixed for each centimetre of ground.</summary>
    public static float PointHash(float x, float z, int seed) => Hash01(Maths.RoundToInt(100f * x), Maths.RoundToInt(100f * z), seed, 7);

    /// <summary>The patch that a point lies in: the cell whose jittered middle is nearest.</summary>
    public static Int2 Nearest(float x, float z, float cellSize, int seed)
    {
        var point = new Vector2(x, z) / Math.Max(1f, cellSize);
        Int2 home = Int2.Floor(point), best = home;
        float bestSquared = float.MaxValue;
        for (int i = 0; i < 9; i++)
        {
            var cell = home + new Int2(i % 3 - 1, i / 3 - 1);
            var jitter = new Vector2(Hash01(cell.X, cell.Y, seed, 1), Hash01(cell.X, cell.Y, seed, 2));
            float squared = Vector2.DistanceSquared(point, cell + new Vector2(0.15f) + 0.7f * jitter);
            if (squared < bestSquared) (best, bestSquared) = (cell, squared);
        }
        return best;
    }

    public static long CellId(float x, float z, float cellSize, int seed)
    {
        var cell = Nearest(x, z, cellSize, seed);
        return (long)cell.X << 32 | (uint)cell.Y;
    }

    /// <summary>Two values that hold for a whole patch.</summary>
    public static (float Selector, float Density) Sample(float x, float z, float cellSize, int seed)
    {
        var cell = Nearest(x, z, cellSize, seed);
        return (Hash01(cell.X, cell.Y, seed, 3), Hash01(cell.X, cell.Y, seed, 4));
    }
}

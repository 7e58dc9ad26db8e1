namespace Vantor.Car.Effects;

/// <summary>The lattice of cells on a lens on which light animations are drawn.</summary>
public sealed class LightWeaveSurface
{
    public const int CurrentVersion = 1, ShortSideCells = 32;

    public int version, columns, rows;
    public float pitchMeters;
    public Vector2 originUv, cellUv;

    /// <summary>A bit for each cell, row by row and lowest bit first: whether it lies on the lens.</summary>
    public byte[] usableCells;

    public Vector2 viewCentre;
    public Vector3 chartRight, chartUp;
    public int mapColumns, mapRows;

    /// <summary>Points of the lens in its renderer's space, row by row over the whole lattice.</summary>
    public Vector3[] surfaceMap;

    public int leftToRightOrder, mirrorBand;

    public bool IsValid => version == CurrentVersion && columns > 0 && rows > 0 && usableCells?.Length >= (columns * rows + 7) / 8;
    public bool HasSurfaceMap => mapColumns > 1 && mapRows > 1 && surfaceMap?.Length == mapColumns * mapRows;

    /// <summary>The lattice for a chart of this size; both counts are even, or 1.</summary>
    public static void Grid(Vector2 chartMeters, out int columns, out int rows, out float pitch)
    {
        const float slack = 0.0001f;
        var size = Vector2.Max(Vector2.Abs(chartMeters), new Vector2(slack));
        pitch = Math.Min(size.X, size.Y) / ShortSideCells;
        columns = Math.Max(1, Maths.FloorToInt(size.X / pitch + slack) & ~1);
        rows = Math.Max(1, Maths.FloorToInt(size.Y / pitch + slack) & ~1);
    }

    public bool IsUsableCell(int x, int y)
    {
        if (x < 0 || x >= columns || y < 0 || y >= rows) return false;
        int bit = x + y * columns;
        return (usableCells[bit / 8] >> (bit % 8) & 1) != 0;
    }

    /// <summary>Only for a lattice that <see cref="HasSurfaceMap"/>.</summary>
    public Vector3 SurfacePoint(Vector2 uv)
    {
        float u = Maths.Clamp01(uv.X) * (mapColumns - 1), v = Maths.Clamp01(uv.Y) * (mapRows - 1);
        int column = Math.Min((int)u, mapColumns - 2), row = Math.Min((int)v, mapRows - 2);
        Vector3 InRow(int first) => Vector3.Lerp(surfaceMap[first + column], surfaceMap[first + column + 1], u - column);
        return Vector3.Lerp(InRow(row * mapColumns), InRow((row + 1) * mapColumns), v - row);
    }
}

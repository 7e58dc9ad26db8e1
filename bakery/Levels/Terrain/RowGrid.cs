namespace Vantor.Bakery.Levels;

/// <summary>The evaluated rows of a stretch of ground: for each row and side, eight points from the road outward.</summary>
sealed class RowGrid(List<TerrainMesher.Row> rows)
{
    public const int PerRow = 2 * TerrainMesher.Columns;

    public readonly List<TerrainMesher.Row> Rows = rows;
    public readonly Vector3[] rowPos = new Vector3[rows.Count * PerRow];
    public readonly byte[] rowClass = new byte[rows.Count * PerRow];
    public readonly float[] rowShade = new float[rows.Count * PerRow];

    /// <summary>Set on a row side's first point where a dressed face hides the ground next to the road.</summary>
    public readonly bool[] rowCover = new bool[rows.Count * PerRow];

    /// <summary>The rows that become mesh; a neighbour's row only lends its normals and fold checks.</summary>
    public int First => Rows[0].IsNeighbour ? 1 : 0;
    public int Last => Rows.Count > 1 && Rows[^1].IsNeighbour ? Rows.Count - 2 : Rows.Count - 1;

    public static int Index(int row, int side, int column = 0) => row * PerRow + (side < 0 ? 0 : TerrainMesher.Columns) + column;

    public Vector3 Point(int row, int side, int column) => rowPos[Index(row, side, column)];

    /// <summary>
    /// The row before (-1) or after (+1), or -1 when there is none. A station skips the extra rows, which differ from
    /// sector to sector, so that both sides of a seam come to the same result.
    /// </summary>
    public int Neighbour(int row, int direction)
    {
        for (int other = row + direction; other >= 0 && other < Rows.Count; other += direction)
        {
            if (Rows[other].sample || !Rows[row].sample) return other;
        }
        return -1;
    }

    /// <summary>The cells between the rows that become mesh, each named by its earlier row and its inner column.</summary>
    public IEnumerable<(int row, int side, int column)> Cells()
    {
        for (int row = First; row < Last; row++)
        {
            TerrainMesher.Row a = Rows[row], b = Rows[row + 1];
            if (b.along - a.along < 0.0001f) continue;

            // Where the first column jumps between the roadside and the centre line, its cell would close the road.
            int firstColumn = a.inside == b.inside && (!a.inside || a.crest && b.crest) ? 0 : 1;
            for (int side = -1; side <= 1; side += 2)
            {
                for (int column = firstColumn; column < TerrainMesher.Columns - 1; column++) yield return (row, side, column);
            }
        }
    }

    /// <summary>The four points of a cell: inner and outer on its earlier row, then on its later row.</summary>
    public static int[] Corners(int row, int side, int column)
    {
        int at = Index(row, side, column);
        return [at, at + 1, at + PerRow, at + PerRow + 1];
    }
}

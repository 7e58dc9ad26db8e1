namespace Vantor.Bakery.Levels;

/// <summary>
/// The ground of one sector as the terrain mesher builds it, for whatever has to stand on it. Points are given by distance
/// along the road, side and distance out from the centre line. Any number of threads may ask at once.
/// </summary>
public sealed class GroundProbe
{
    readonly TerrainMesher terrain;
    readonly RowGrid grid;
    readonly float[] probeAlong, probeX;

    internal GroundProbe(TerrainMesher sector, RowGrid rows)
    {
        (terrain, grid) = (sector, rows);
        probeAlong = [.. grid.Rows.Select(row => row.along)];
        probeX = new float[grid.rowPos.Length];
        for (int row = 0; row < probeAlong.Length; row++)
        {
            var station = terrain.At(probeAlong[row]);
            for (int column = 0; column < TerrainMesher.Columns; column++)
            {
                probeX[RowGrid.Index(row, -1, column)] = station.Lateral(-1, grid.Point(row, -1, column));
                probeX[RowGrid.Index(row, 1, column)] = station.Lateral(1, grid.Point(row, 1, column));
            }
        }
    }

    /// <summary>The ground blended between the two nearest rows; inside the seat and past the end it runs on level.</summary>
    /// <param name="seat">How far out the ground begins.</param>
    public void Probe(float along, int side, float lateral, out float y, out float shade, out float seat)
    {
        int row = RowBefore(along), next = Math.Min(row + 1, probeAlong.Length - 1);
        float share = Maths.InverseLerp(probeAlong[row], probeAlong[next], along);
        var blend = Vector3.Lerp(RowAt(row, side, lateral), RowAt(next, side, lateral), share);
        (y, shade, seat) = (blend.X, blend.Y, blend.Z);
    }

    /// <summary>The height of the very triangle under a point. Where there is none: false, and the height of <see cref="Probe"/>.</summary>
    public bool ProbeExact(float along, int side, float lateral, out float y)
    {
        var plan = PlanPoint(along, side, lateral).XZ;
        int row = RowBefore(along);
        if (OnCells(row, side, plan, out y) || OnCells(row - 1, side, plan, out y) || OnCells(row + 1, side, plan, out y)) return true;

        Probe(along, side, lateral, out y, out _, out _);
        return false;
    }

    /// <summary>The point at height 0.</summary>
    public Vector3 PlanPoint(float along, int side, float lateral) => terrain.PlanPoint(along, side, lateral);

    /// <summary>Height, shade and seat on one row.</summary>
    internal Vector3 RowAt(int row, int side, float lateral)
    {
        int seat = RowGrid.Index(row, side), outer = seat + 1;
        while (outer < seat + TerrainMesher.Columns - 1 && probeX[outer] < lateral) outer++;

        int inner = outer - 1;
        float share = lateral <= probeX[seat] ? 0
            : probeX[inner] < probeX[outer] ? Maths.InverseLerp(probeX[inner], probeX[outer], lateral) : 1;
        float height = Maths.Lerp(grid.rowPos[inner].Y, grid.rowPos[outer].Y, share);
        return new Vector3(height, Maths.Lerp(grid.rowShade[inner], grid.rowShade[outer], share), probeX[seat]);
    }

    int RowBefore(float along) => Math.Min(StationRun.IndexAt(probeAlong, along), Math.Max(probeAlong.Length - 2, 0));

    bool OnCells(int row, int side, Vector2 plan, out float y)
    {
        y = 0;
        if (row < 0 || row + 1 >= probeAlong.Length || probeAlong[row + 1] - probeAlong[row] < 0.0001f) return false;

        for (int column = 0; column < TerrainMesher.Columns - 1; column++)
        {
            Vector3 a0 = grid.Point(row, side, column), a1 = grid.Point(row, side, column + 1);
            Vector3 b0 = grid.Point(row + 1, side, column), b1 = grid.Point(row + 1, side, column + 1);
            if (PlanTriangles.OnTriangle(plan, a0, b0, a1, out y) || PlanTriangles.OnTriangle(plan, a1, b0, b1, out y)) return true;
        }
        return false;
    }
}

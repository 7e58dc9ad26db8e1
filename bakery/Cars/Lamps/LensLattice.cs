using Vantor.Car.Effects;

namespace Vantor.Bakery.Cars;

/// <summary>Lays the lattice for light animations over the right lamp of a pair; the left one mirrors it.</summary>
public static class LensLattice
{
    const int MapColumns = 5, MapRows = 3;

    /// <param name="lens">In metres from the corner of a chart of this size.</param>
    /// <param name="onLens">The place in the lamp's node of a point of the chart, from 0 to 1.</param>
    /// <param name="rank">How many pairs of lamps this end of the car has had before.</param>
    public static LightWeaveSurface Bake(Outline lens, Vector2 size, Func<Vector2, Vector3> onLens, int rank)
    {
        LightWeaveSurface.Grid(size, out int columns, out int rows, out float pitch);
        Vector2 margin = (size - new Vector2(columns, rows) * pitch) / 2, sum = Vector2.Zero;
        var usable = new byte[(columns * rows + 7) / 8];
        int count = 0;
        for (int i = 0; i < columns * rows; i++)
        {
            var cell = new Vector2(i % columns + .5f, i / columns + .5f);
            if (lens.Distance(margin + cell * pitch) > 0) continue;
            usable[i / 8] |= (byte)(1 << i % 8);
            (sum, count) = (sum + cell, count + 1);
        }

        return new LightWeaveSurface
        {
            version = LightWeaveSurface.CurrentVersion,
            columns = columns,
            rows = rows,
            pitchMeters = pitch,
            originUv = margin / size,
            cellUv = new Vector2(pitch) / size,
            usableCells = usable,
            viewCentre = sum / Math.Max(count, 1),
            chartRight = (onLens(new(.6f, .5f)) - onLens(new(.4f, .5f))).Normalized(),
            chartUp = (onLens(new(.5f, .6f)) - onLens(new(.5f, .4f))).Normalized(),
            mapColumns = MapColumns,
            mapRows = MapRows,
            surfaceMap = [.. Enumerable.Range(0, MapColumns * MapRows)
                .Select(i => onLens(new Vector2(i % MapColumns / (MapColumns - 1f), i / MapColumns / (MapRows - 1f))))],
            leftToRightOrder = rank,
            mirrorBand = rank,
        };
    }
}

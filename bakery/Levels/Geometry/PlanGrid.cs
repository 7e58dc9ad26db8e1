/*
 * Sorts sample indices into square plan cells, so that a query tests only the cells its radius
 * touches. Build sizes the grid around the samples and SortIntoCells fills it. The sample array is
 * kept by reference and read again by Query, so moved samples need a new Build.
 */
namespace Vantor.Bakery.Levels;

/// <summary>Finds the road samples near a plan point.</summary>
public sealed class PlanGrid
{
    public const float CellSize = 32f;

    int[] cellStart = [], items = [];
    int width, height;
    Vector2 origin;
    RoadSample[] source = [];

    public void Build(RoadSample[] samples, int count)
    {
        source = samples;
        width = height = 0;
        if (count == 0) return;

        Vector2 low = samples[0].Plan, high = low;
        for (int i = 1; i < count; i++)
        {
            low = Vector2.Min(low, samples[i].Plan);
            high = Vector2.Max(high, samples[i].Plan);
        }
        // One spare cell below the lowest sample; with x from 0 to 100 the origin is -32, the
        // width 7, and x = 100 falls in column 4.
        origin = low - new Vector2(CellSize);
        width = (int)MathF.Ceiling((high.X - origin.X) / CellSize) + 2;
        height = (int)MathF.Ceiling((high.Y - origin.Y) / CellSize) + 2;
        SortIntoCells(count);
    }

    public int Cell(Vector2 p) => Column(p.X) + Row(p.Y) * width;

    /// <summary>Appends the samples within a radius of the point.</summary>
    public void Query(Vector2 p, float radius, List<int> result)
    {
        // Without samples there are no columns, and Math.Clamp would throw on a maximum of -1.
        if (width == 0) return;
        int firstColumn = Column(p.X - radius), lastColumn = Column(p.X + radius);
        for (int row = Row(p.Y - radius), lastRow = Row(p.Y + radius); row <= lastRow; row++)
        {
            // Cells of a row lie one after another in items, so one range covers all its columns.
            for (int k = cellStart[row * width + firstColumn]; k < cellStart[row * width + lastColumn + 1]; k++)
            {
                if (Vector2.DistanceSquared(source[items[k]].Plan, p) <= radius * radius) result.Add(items[k]);
            }
        }
    }

    int Column(float x) => Math.Clamp((int)((x - origin.X) / CellSize), 0, width - 1);

    int Row(float z) => Math.Clamp((int)((z - origin.Y) / CellSize), 0, height - 1);

    void SortIntoCells(int count)
    {
        // The extra entry closes the last cell. Cells holding 2, 0 and 1 samples give starts 0, 2,
        // 2, 3.
        cellStart = new int[width * height + 1];
        items = new int[count];
        for (int i = 0; i < count; i++) cellStart[Cell(source[i].Plan) + 1]++;
        for (int cell = 1; cell < cellStart.Length; cell++) cellStart[cell] += cellStart[cell - 1];

        // Filling advances these positions, so it works on a copy and leaves cellStart intact.
        int[] nextFree = [.. cellStart];
        for (int i = 0; i < count; i++) items[nextFree[Cell(source[i].Plan)]++] = i;
    }
}

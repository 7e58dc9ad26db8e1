/*
 * Sorts segment numbers by the grid cell of their midpoint once, in the constructor, and answers
 * radius queries from that. Each segment sits in one cell only, so a query yields it at most once,
 * and half the longest segment widens the search to make up for it.
 */
namespace Vantor.Bakery.Levels;

/// <summary>Finds the line segments near a point of the plan, through a uniform grid over their midpoints.</summary>
public sealed class SegmentGrid
{
    readonly float cell, halfLongest;
    readonly Vector2 origin;
    readonly int width, height;
    /// <summary>
    /// The segments of cell c are items[start[c]] up to, but not including, items[start[c + 1]].
    /// </summary>
    readonly int[] start, items;
    readonly Vector2[] mids;

    public SegmentGrid(IReadOnlyList<(Vector2 a, Vector2 b)> segments, float cellSize)
    {
        cell = cellSize;
        mids = [.. segments.Select(segment => (segment.a + segment.b) * 0.5f)];
        halfLongest = segments.Select(segment => Vector2.Distance(segment.a, segment.b) * 0.5f).DefaultIfEmpty().Max();

        origin = mids.DefaultIfEmpty().Aggregate(Vector2.Min) - new Vector2(cell);
        var extent = mids.DefaultIfEmpty().Aggregate(Vector2.Max) - origin;
        width = (int)MathF.Ceiling(extent.X / cell) + 2;
        height = (int)MathF.Ceiling(extent.Y / cell) + 2;

        items = [.. Enumerable.Range(0, mids.Length).OrderBy(i => Cell(mids[i]))];
        start = new int[width * height + 1];
        // Counts are stored one place further on, so the running sum turns them into starts:
        // counts 2, 0, 3 give 0, 2, 2, 5.
        foreach (var mid in mids) start[Cell(mid) + 1]++;
        for (int i = 1; i < start.Length; i++) start[i] += start[i - 1];
    }

    public int Cell(Vector2 point) => Column(point.X) + Row(point.Y) * width;

    /// <summary>Appends every segment that comes within the radius of the point, and some that come close.</summary>
    public void Query(Vector2 point, float radius, List<int> result)
    {
        // A segment's nearest point lies at most half its length from its midpoint. With radius 10
        // and a longest segment of 6, midpoints up to 13 away must be tested.
        float reach = radius + halfLongest;
        int firstColumn = Column(point.X - reach), lastColumn = Column(point.X + reach);
        for (int row = Row(point.Y - reach), lastRow = Row(point.Y + reach); row <= lastRow; row++)
        {
            for (int i = start[row * width + firstColumn]; i < start[row * width + lastColumn + 1]; i++)
            {
                if (Vector2.DistanceSquared(mids[items[i]], point) <= reach * reach) result.Add(items[i]);
            }
        }
    }

    int Column(float x) => Math.Clamp((int)((x - origin.X) / cell), 0, width - 1);

    int Row(float y) => Math.Clamp((int)((y - origin.Y) / cell), 0, height - 1);
}

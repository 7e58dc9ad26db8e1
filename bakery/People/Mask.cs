/*
 * Works out how much of each pixel a polygon covers, within its bounding box cut to the page.
 * AddEdge notes in cover how each edge changes the coverage from column to column; the constructor
 * then sums each row in place into areas. Within and the indexer need those finished areas.
 */
namespace Vantor.Bakery.People;

/// <summary>How much of each pixel of a box a polygon covers: exact areas, summed along the rows.</summary>
sealed class Mask
{
    public readonly int Left, Top, Right, Bottom;
    readonly int stride;
    readonly float[] cover;

    public float this[int x, int y] => x < Left || x >= Right || y < Top || y >= Bottom ? 0 : cover[(y - Top) * stride + x - Left];

    public Mask(List<Vector2> polygon, int width, int height)
    {
        Vector2 low = polygon.Aggregate(Vector2.Min), high = polygon.Aggregate(Vector2.Max);
        Left = Math.Clamp((int)MathF.Floor(low.X), 0, width);
        Top = Math.Clamp((int)MathF.Floor(low.Y), 0, height);
        Right = Math.Clamp((int)high.X + 1, Left, width);
        Bottom = Math.Clamp((int)high.Y + 1, Top, height);
        // Two spare columns, since an edge at the right limit writes there and one further.
        stride = Right - Left + 2;
        cover = new float[stride * (Bottom - Top)];
        Vector2 offset = -new Vector2(Left, Top);
        for (int i = 0; i < polygon.Count; i++) AddEdge(polygon[i] + offset, polygon[(i + 1) % polygon.Count] + offset);
        for (int row = 0; row < cover.Length; row += stride)
        {
            float sum = 0;
            for (int i = row; i < row + stride; i++)
            {
                // Abs lets the polygon wind either way.
                float area = Math.Abs(sum += cover[i]);
                cover[i] = area < .002f ? 0 : area > .998f ? 1 : area;
            }
        }
    }

    /// <summary>Keeps only what also lies in the other mask.</summary>
    public void Within(Mask other)
    {
        // Outside its box the other mask reads 0, so the boxes need not match.
        for (int y = Top; y < Bottom; y++)
            for (int x = Left; x < Right; x++) cover[(y - Top) * stride + x - Left] *= other[x, y];
    }

    void AddEdge(Vector2 a, Vector2 b)
    {
        if (a.Y == b.Y) return;
        float sign = a.Y < b.Y ? 1 : -1, limit = Right - Left;
        if (sign < 0) (a, b) = (b, a);
        float slope = (b.X - a.X) / (b.Y - a.Y);
        for (int y = Math.Max(0, (int)MathF.Floor(a.Y)); y < Math.Min(Bottom - Top, b.Y); y++)
        {
            float y0 = Math.Max(y, a.Y), y1 = Math.Min(y + 1, b.Y), rise = (y1 - y0) * sign;
            // Left of the box an edge still counts, from column 0 on; right of it, it falls into
            // the spare columns.
            float x0 = Math.Clamp(a.X + (y0 - a.Y) * slope, 0, limit), x1 = Math.Clamp(a.X + (y1 - a.Y) * slope, 0, limit);
            if (x0 > x1) (x0, x1) = (x1, x0);
            for (int x = (int)x0; x <= (int)x1; x++)
            {
                float from = Math.Max(x, x0), to = Math.Min(x + 1, x1);
                float part = (int)x0 == (int)x1 ? rise : rise * (to - from) / (x1 - x0), inside = (from + to) / 2 - x;
                // An upright edge through a whole row at x = 2.25 adds .75 to column 2 and .25 to
                // column 3, so the sum reads .75, then 1.
                cover[y * stride + x] += part * (1 - inside);
                cover[y * stride + x + 1] += part * inside;
            }
        }
    }
}

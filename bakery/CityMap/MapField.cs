/*
 * Stores one float per node in rows, so that node z * Side + x stands in column x of row z; fields
 * with equal cell counts can share node numbers. Places between nodes are read through At, on
 * which Slope and Resampled rest. Fill and Approach change the field in place, Stamp only hands
 * out nodes and leaves the writing to its caller, and Resampled, Doubled and Blurred return a new
 * field over the same area.
 */
namespace Vantor.Bakery.CityMap;

/// <summary>Values on a square grid over the plan; its outer nodes lie on the area's edges.</summary>
public sealed class MapField(Rect area, int cells)
{
    public readonly int Side = cells + 1;
    /// <summary>
    /// Taken from the width alone, so the area must be square for the last row to lie on its edge.
    /// </summary>
    public readonly float Cell = area.Width / cells;
    public readonly float[] Values = new float[(cells + 1) * (cells + 1)];

    public delegate void Stamper(int node, float distance, float along);

    /// <summary>
    /// Indices past the border read the nearest border node, which Doubled needs for the outer
    /// points of its curves.
    /// </summary>
    public float this[int x, int z] => Values[Math.Clamp(z, 0, cells) * Side + Math.Clamp(x, 0, cells)];

    public Vector2 PlaceOf(int node) => area.Min + new Vector2(node % Side, node / Side) * Cell;

    public int NodeAt(Vector2 place)
    {
        var at = Int2.Round((place - area.Min) / Cell);
        return Math.Clamp(at.Y, 0, cells) * Side + Math.Clamp(at.X, 0, cells);
    }

    public float At(Vector2 place)
    {
        // Stopping just short of the last node keeps node + 1 and the row after it inside the
        // array: with 4 cells, u ends at 3.999 and x at 3.
        float u = Maths.Clamp((place.X - area.X) / Cell, 0f, cells - 0.001f);
        float v = Maths.Clamp((place.Y - area.Y) / Cell, 0f, cells - 0.001f);
        int x = (int)u, z = (int)v, node = z * Side + x;
        float near = Values[node] + (Values[node + 1] - Values[node]) * (u - x);
        float far = Values[node + Side] + (Values[node + Side + 1] - Values[node + Side]) * (u - x);
        return near + (far - near) * (v - z);
    }

    public Vector2 Slope(Vector2 place)
    {
        Vector2 right = new(Cell, 0f), ahead = new(0f, Cell);
        // Spans two cells around the place. On the border At clamps one of the two reads, so the
        // slope across it comes out at half.
        return new Vector2(At(place + right) - At(place - right), At(place + ahead) - At(place - ahead)) / (2f * Cell);
    }

    /// <summary>Gives every node a new value from its place and its old one.</summary>
    public MapField Fill(Func<Vector2, float, float> value)
    {
        // Nodes are overwritten one by one, so a callback that reads this same field elsewhere
        // meets new values behind it and old ones ahead.
        for (int z = 0; z < Side; z++)
            for (int x = 0; x < Side; x++) Values[z * Side + x] = value(area.Min + new Vector2(x, z) * Cell, Values[z * Side + x]);
        return this;
    }

    public MapField Resampled(int newCells) => new MapField(area, newCells).Fill((place, _) => At(place));

    /// <summary>Twice as fine, on cubic curves, so that slopes have no creases.</summary>
    public MapField Doubled()
    {
        // The weights add up to one, so a straight ramp stays straight: 0, 1, 2, 3 gives (27 - 3)
        // / 16 = 1.5.
        static float Middle(float a, float b, float c, float d) => (9f * (b + c) - a - d) / 16f;
        var fine = new MapField(area, cells * 2);
        for (int z = 0; z < Side; z++)
            for (int x = 0; x < fine.Side; x++)
                fine.Values[2 * z * fine.Side + x] = x % 2 == 0
                    ? this[x / 2, z]
                    : Middle(this[x / 2 - 1, z], this[x / 2, z], this[x / 2 + 1, z], this[x / 2 + 2, z]);
        // The odd rows need the even ones finished, since z - 3, z - 1, z + 1 and z + 3 are all
        // even.
        for (int z = 1; z < fine.Side; z += 2)
            for (int x = 0; x < fine.Side; x++)
                fine.Values[z * fine.Side + x] = Middle(fine[x, Math.Max(z - 3, 0)], fine[x, z - 1], fine[x, z + 1], fine[x, z + 3]);
        return fine;
    }

    /// <summary>Two box filters each way, each reaching so many metres.</summary>
    public MapField Blurred(float metres)
    {
        int reach = Math.Max(1, Maths.RoundToInt(metres / Cell));
        var (blurred, turned) = (new MapField(area, cells), new float[Values.Length]);
        var once = new float[Side];
        var twice = new float[Side];
        // Each pass filters rows but writes them out as columns, so the second pass filters the
        // other direction and turns the grid back.
        foreach (var (from, to) in new[] { (Values, turned), (turned, blurred.Values) })
        {
            for (int row = 0; row < Side; row++)
            {
                Box(from.AsSpan(row * Side, Side), once, reach);
                Box(once, twice, reach);
                for (int i = 0; i < Side; i++) to[i * Side + row] = twice[i];
            }
        }
        return blurred;
    }

    /// <summary>Visits the nodes within reach of a segment, with their distance and their share of the way along it.</summary>
    public void Stamp(Vector2 from, Vector2 to, float reach, Stamper stamp)
    {
        int first = NodeAt(Vector2.Min(from, to) - new Vector2(reach)), last = NodeAt(Vector2.Max(from, to) + new Vector2(reach));
        // The lower bound lets a segment of no length pass: along stays 0 and the stamp becomes a
        // disc around the point.
        Vector2 run = to - from, back = run / MathF.Max(run.LengthSquared(), 1e-6f);
        for (int z = first / Side; z <= last / Side; z++)
        {
            for (int x = first % Side; x <= last % Side; x++)
            {
                Vector2 offset = area.Min + new Vector2(x, z) * Cell - from;
                float along = Maths.Clamp01(Vector2.Dot(offset, back)), distance = (offset - run * along).Length();
                if (distance < reach) stamp(z * Side + x, distance, along);
            }
        }
    }

    /// <summary>Lowers a field of distances to those from a line.</summary>
    public void Approach(IReadOnlyList<Vector3> line, float reach, float halfWidth = 0f)
    {
        // A line needs two points to leave a mark; a single spot is given as the same point twice.
        // Reach counts from the middle of the line, not from halfWidth.
        for (int i = 1; i < line.Count; i++)
            Stamp(line[i - 1].XZ, line[i].XZ, reach, (node, distance, _) => Values[node] = MathF.Min(Values[node], distance - halfWidth));
    }

    static void Box(ReadOnlySpan<float> from, Span<float> to, int reach)
    {
        double sum = 0;
        // The window starts with the first value repeated to its left; reach must be less than the
        // row's length.
        for (int i = -reach; i <= reach; i++) sum += from[Math.Max(i, 0)];
        for (int i = 0; i < to.Length; i++)
        {
            to[i] = (float)sum / (2 * reach + 1);
            // Slides the window by one instead of adding it up anew. With reach 1 and 2, 4, 6 the
            // sum goes from 2 + 2 + 4 = 8 to 8 + 6 - 2 = 12.
            sum += from[Math.Min(i + reach + 1, to.Length - 1)] - (double)from[Math.Max(i - reach, 0)];
        }
    }
}

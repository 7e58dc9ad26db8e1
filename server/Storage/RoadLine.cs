namespace Vantor.Server;

/// <summary>The middle of a road, point after point. A loop ends where it began.</summary>
public sealed class RoadLine
{
    /// <summary>How many pieces ahead and behind a car can have got in one frame.</summary>
    const int Reach = 8;

    readonly Vector3[] points;
    readonly float[] distances;
    readonly bool isLoop;

    public RoadLine(string name, float[] middle)
    {
        Name = name;
        points = [.. middle.Chunk(3).Select(point => new Vector3(point[0], point[1], point[2]))];
        distances = new float[points.Length];
        for (int i = 1; i < points.Length; i++) distances[i] = distances[i - 1] + Vector3.Distance(points[i - 1], points[i]);
        isLoop = Vector3.Distance(points[0], points[^1]) < 1;
    }

    public string Name { get; }

    /// <param name="piece">Where the car was last; less than 0 to look everywhere.</param>
    public (float Along, float Aside) Nearest(Vector3 position, ref int piece)
    {
        int pieces = points.Length - 1;
        var (first, count) = piece < 0 || pieces <= 2 * Reach ? (0, pieces) : (piece - Reach, 2 * Reach + 1);
        (float along, float aside, float nearest) = (0, float.PositiveInfinity, float.PositiveInfinity);
        for (int i = first; i < first + count; i++)
        {
            if (!isLoop && (i < 0 || i >= pieces)) continue;
            int at = (i + pieces) % pieces;
            Vector3 way = points[at + 1] - points[at], off = position - points[at];
            float share = Math.Clamp(Vector3.Dot(off, way) / way.LengthSquared(), 0, 1), away = (off - share * way).Length();
            if (away >= nearest) continue;
            (nearest, piece) = (away, at);
            (along, aside) = (distances[at] + share * way.Length(), away * MathF.Sign(way.X * off.Z - way.Z * off.X));
        }
        return (along, aside);
    }

    /// <summary>From one place to the next; round a loop the shorter way.</summary>
    public float Step(float from, float to)
    {
        float step = to - from;
        return isLoop && MathF.Abs(step) > distances[^1] / 2 ? step - MathF.CopySign(distances[^1], step) : step;
    }
}

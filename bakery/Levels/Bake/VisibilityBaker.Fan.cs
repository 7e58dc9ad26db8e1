namespace Vantor.Bakery.Levels;

// The full circle of rays around one eye.
public sealed partial class VisibilityBaker
{
    const float FirstSearchRadius = 160f;
    const float WallEndTolerance = 0.0001f;

    /// <summary>Per ray of the last fan, how far it got and which wall stopped it (-1: none).</summary>
    public sealed class EyeBuffers(int rays)
    {
        public readonly float[] hit = new float[rays];
        public readonly int[] hitSegment = new int[rays];
        public readonly List<int> near = new(1024);
        public float maxHit;
    }

    /// <summary>Most fans are closed by nearby walls, so the search widens only while a ray is still open.</summary>
    public static void CastFan(
        Vector2 eye, WallSegment[] walls, SegmentGrid grid, Vector2[] directions, float reach, EyeBuffers buffers, int eyeBore)
    {
        for (float radius = FirstSearchRadius; ; radius *= 2)
        {
            Array.Fill(buffers.hit, float.MaxValue);
            Array.Fill(buffers.hitSegment, -1);
            buffers.near.Clear();
            grid.Query(eye, MathF.Min(radius, reach), buffers.near);
            foreach (int wall in buffers.near)
            {
                var (a, b, _, bore) = walls[wall];
                if (bore < 0 || bore == eyeBore) Rasterize(eye, a, b, wall, directions, buffers);
            }
            if (radius >= reach || buffers.hit.Max() <= radius) break;
        }

        for (int ray = 0; ray < directions.Length; ray++)
        {
            if (buffers.hit[ray] <= reach) continue;
            buffers.hit[ray] = reach;
            buffers.hitSegment[ray] = -1;
        }
        buffers.maxHit = buffers.hit.Max();
    }

    /// <summary>Records a wall in every ray that crosses it; the nearest wall wins, and of equals the one with the lower number.</summary>
    public static void Rasterize(Vector2 eye, Vector2 a, Vector2 b, int wall, Vector2[] directions, EyeBuffers buffers)
    {
        Vector2 toA = a - eye, run = b - a;
        double step = Math.Tau / directions.Length;
        double angleA = Math.Atan2(toA.Y, toA.X), angleB = Math.Atan2(b.Y - eye.Y, b.X - eye.X);
        double span = angleB - angleA;
        if (Math.Abs(span) > Math.PI) span -= Math.CopySign(Math.Tau, span);

        int first = RayBefore(span >= 0 ? angleA : angleB, directions.Length);
        int last = first + (int)Math.Ceiling(Math.Abs(span) / step) + 2;
        for (int i = first; i <= last; i++)
        {
            int ray = i % directions.Length;
            float crossing = Vector2.Cross(directions[ray], run);
            if (MathF.Abs(crossing) < 1e-9f) continue;

            float onWall = Vector2.Cross(toA, directions[ray]) / crossing;
            float distance = Vector2.Cross(toA, run) / crossing;
            if (onWall is < -WallEndTolerance or > 1 + WallEndTolerance || distance <= 0.0001f) continue;
            if (distance > buffers.hit[ray] || distance == buffers.hit[ray] && wall >= buffers.hitSegment[ray]) continue;
            buffers.hit[ray] = distance;
            buffers.hitSegment[ray] = wall;
        }
    }

    /// <summary>Whether any point lies no farther than one of the two rays on either side of it reached.</summary>
    public static bool Sees(Vector2 eye, Vector2[] points, EyeBuffers buffers, float tolerance)
    {
        int rays = buffers.hit.Length;
        foreach (var point in points)
        {
            var offset = point - eye;
            float distance = offset.Length();
            if (distance < 0.001f) return true;
            if (distance > buffers.maxHit + tolerance) continue;

            int ray = RayBefore(Math.Atan2(offset.Y, offset.X), rays);
            if (distance <= MathF.Max(buffers.hit[ray], buffers.hit[(ray + 1) % rays]) + tolerance) return true;
        }
        return false;
    }

    static int RayBefore(double angle, int rays) => ((int)Math.Floor(angle / Math.Tau * rays - 0.5) + rays) % rays;

    static Vector2[] RayDirections(int rays) =>
    [
        .. Enumerable.Range(0, rays)
            .Select(ray => (ray + 0.5) * Math.Tau / rays)
            .Select(angle => new Vector2((float)Math.Cos(angle), (float)Math.Sin(angle))),
    ];
}

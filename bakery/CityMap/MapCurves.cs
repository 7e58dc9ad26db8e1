namespace Vantor.Bakery.CityMap;

public static class MapCurves
{
    /// <summary>A smooth curve through the points, with one about every so many metres.</summary>
    public static Vector3[] Through(Vector3[] points, float spacing)
    {
        List<Vector3> curve = [];
        for (int i = 0; i + 1 < points.Length; i++)
        {
            Vector3 a = points[Math.Max(i - 1, 0)], b = points[i], c = points[i + 1], d = points[Math.Min(i + 2, points.Length - 1)];
            int count = Maths.CeilToInt(Vector3.Distance(b, c) / spacing);
            for (int step = 0; step < count; step++)
            {
                float t = (float)step / count;
                curve.Add(b + 0.5f * t * (c - a + t * (2f * a - 5f * b + 4f * c - d + t * (3f * (b - c) + d - a))));
            }
        }
        return [.. curve, points[^1]];
    }

    /// <summary>The numbers of the points that keep a line within so many metres of itself.</summary>
    public static List<int> Thinned(IReadOnlyList<Vector3> line, float tolerance, float longest)
    {
        List<int> kept = [0];
        for (int end = 2; end < line.Count; end++)
        {
            Vector3 start = line[kept[^1]], run = line[end] - start;
            bool strays = run.Length() > longest;
            for (int i = kept[^1] + 1; i < end && !strays; i++) strays = (line[i] - start).ProjectOnPlane(run).Length() > tolerance;
            if (strays) kept.Add(end - 1);
        }
        return [.. kept, line.Count - 1];
    }

    /// <summary>Adds the quad between the last two pairs of vertices of a strip.</summary>
    public static void JoinLastPairs(MeshBuilder strip) =>
        strip.AddQuad(strip.VertexCount - 4, strip.VertexCount - 2, strip.VertexCount - 1, strip.VertexCount - 3);

    public static float Length(IReadOnlyList<Vector3> line) => line.Zip(line.Skip(1), Vector3.Distance).Sum();

    public static Vector3 Tangent(IReadOnlyList<Vector3> line, int at) =>
        (line[Math.Min(at + 1, line.Count - 1)] - line[Math.Max(at - 1, 0)]).Normalized();
}

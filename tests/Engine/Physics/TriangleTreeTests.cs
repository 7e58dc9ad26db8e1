/*
 * Checks the triangle tree's ray casts against a plain search through the triangles, and on meshes
 * that are hard on it: seams far from the origin, broken corners and many equal triangles. The
 * random scenes come from a generator with a fixed seed, so a failure repeats. Distance is the
 * reference: it tests one triangle without the tree and gives float.MaxValue for a miss, so that
 * the smallest result is the nearest hit.
 */
namespace Vantor.Engine.Tests;

public class TriangleTreeTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(7)]
    [InlineData(300)]
    [InlineData(20000)]
    public void FindsWhatTestingEveryTriangleFinds(int count)
    {
        var random = new Xorshift(77);
        Vector3[] centres = [.. Enumerable.Range(0, count).Select(_ => random.InsideSphere() * 10f)];
        Vector3[] corners = [.. Enumerable.Range(0, count * 3).Select(i => centres[i / 3] + random.OnSphere())];
        var tree = new TriangleTree(corners, [.. Enumerable.Range(0, corners.Length)]);
        for (int i = 0; i < 200; i++)
        {
            Vector3 origin = random.InsideSphere() * 15f;
            // Aims at the centre of one of the triangles, so that many rays have something to hit.
            var ray = new Ray(origin, centres[i % count] - origin);
            Faces faces = i % 2 == 0 ? Faces.Front : Faces.Both;
            float nearest = corners.Chunk(3).Min(c => Distance(new(c[0], c[1], c[2]), ray, faces));
            // A miss is float.MaxValue and so over the limit of 18, which lets one comparison
            // cover hits, misses and hits that are too far away.
            Assert.Equal(nearest <= 18f, tree.Raycast(ray.Origin, ray.Direction, 18f, out TriangleHit hit, faces));
            if (nearest > 18f) continue;
            Assert.Equal(nearest, hit.Distance, 1e-3f);
            // Triangle counts triangles, not corners, hence the factor of three. The weights
            // belong to the second and third corner; the first has the rest.
            Vector3[] found = corners[(hit.Triangle * 3)..][..3];
            Near.Equal(ray.PointAt(nearest), found[0] + (found[1] - found[0]) * hit.WeightB + (found[2] - found[0]) * hit.WeightC, 1e-3f);
        }
    }

    [Fact]
    public void NoRaySlipsThroughTheSeamsOfARoadFarFromTheOrigin()
    {
        const int Side = 20;
        // Near 3000 neighbouring floats are about 0.00024 m apart, so the corners are rounded
        // visibly and edge tests have little to spare.
        static Vector3 Point(int i) => new(3000f + i % Side * 0.7f, 400f, i / Side * 1.3f - 2500f);
        Vector3[] points = [.. Enumerable.Range(0, Side * Side).Select(Point)];
        // Leaves out the last row and the last column, whose points have no cell beyond them.
        int[] cells = [.. Enumerable.Range(0, Side * (Side - 1)).Where(i => i % Side < Side - 1)];
        var tree = new TriangleTree(points, [.. cells.SelectMany(i => new[] { i, i + Side, i + 1, i + 1, i + Side, i + Side + 1 })]);
        // Skips the first row and column, where a corner lies on the outer rim and a miss would be
        // no seam.
        foreach (int cell in cells.Where(i => i > Side && i % Side > 0))
        {
            // The targets are a corner shared by several triangles and the middle of a cell's
            // diagonal, shared by two.
            foreach (Vector3 target in new[] { points[cell], (points[cell + 1] + points[cell + Side]) / 2f })
            {
                Assert.True(tree.Raycast(target + Vector3.Up, Vector3.Down, 2f, out _));
                Assert.True(tree.Raycast(target + new Vector3(0.3f, 1f, 0.2f), new(-0.3f, -1f, -0.2f), 2f, out _));
            }
        }
    }

    [Fact]
    public void CopesWithEmptyBrokenAndRepeatedTriangles()
    {
        Assert.False(new TriangleTree([], []).Raycast(Vector3.Zero, Vector3.Up, 1f, out _));
        Vector3[] points = [new(0f, 0f, 0f), new(0f, 0f, 1f), new(1f, 0f, 0f), new(float.NaN)];
        // One triangle has a NaN corner, one has no area, and a thousand are the same, so no split
        // by position can separate them. The good ones must still be found.
        var tree = new TriangleTree(points, [0, 1, 3, 0, 0, 1, .. Enumerable.Range(0, 3000).Select(i => i % 3)]);
        Assert.True(tree.Raycast(new(0.2f, 1f, 0.2f), Vector3.Down, 2f, out TriangleHit hit));
        Assert.Equal(Vector3.Up, hit.Normal);
    }

    static float Distance(Triangle triangle, Ray ray, Faces faces)
    {
        bool facing = faces == Faces.Both || Vector3.Dot(triangle.Normal, ray.Direction) < 0f;
        if (!facing || !ray.HitsPlane(triangle.A, triangle.Normal, out float distance) || distance > 100f) return float.MaxValue;
        // Inside the triangle the closest point is the plane's hit point itself; the small
        // distance allows for rounding.
        return Vector3.Distance(triangle.ClosestPoint(ray.PointAt(distance)), ray.PointAt(distance)) < 2e-5f ? distance : float.MaxValue;
    }
}

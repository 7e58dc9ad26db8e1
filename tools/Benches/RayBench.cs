/*
 * Times ray casts against one hilly grid, first through a TriangleTree alone and then through
 * Physics, so that the two pairs of numbers can be compared. Run takes points and indices from
 * Hills, builds the tree from them, and gives the same mesh to a MeshCollider before the scene's
 * casts.
 */
namespace Vantor.Tools;

/// <summary>Rays into a million triangles of hills, each to another place so that the caches help as little as they can.</summary>
public sealed class RayBench : IBench
{
    /// <summary>
    /// 708 × 708 cells of two triangles make 1,002,528.
    /// </summary>
    const int Cells = 708;
    const int RaysPerBatch = 16;
    const int Batches = 20_000;

    public string Name => "rays";

    public void Run(Arguments arguments)
    {
        (Vector3[] points, int[] indices) = Hills();
        TriangleTree tree = null;
        Bench.Report("rays.tree-of-1m-triangles", Bench.Milliseconds(() => tree = new TriangleTree(points, indices)), "ms");

        var mesh = new MeshBuilder();
        mesh.Positions.AddRange(points);
        mesh.Indices().AddRange(indices);
        new Node("Hills").Add(new MeshCollider { Mesh = mesh.ToMesh() });
        Vector3 ahead = Vector3.Normalize(new(0.6f, -0.15f, 0.8f));
        Report("rays.tree-down", points, from => tree.Raycast(from, Vector3.Down, 100f, out _));
        Report("rays.tree-grazing", points, from => tree.Raycast(from, ahead, 100f, out _));
        Report("rays.scene-down", points, from => Physics.Raycast(from, Vector3.Down, out _, 100f));
        Report("rays.scene-sphere-down", points, from => Physics.SphereCast(from, 0.4f, Vector3.Down, out _, 100f));
    }

    // Single rays are too quick for the clock, so the median is that of small batches.
    static void Report(string name, Vector3[] points, Func<Vector3, bool> cast)
    {
        // Made anew with the same argument for each report, so that every kind of cast gets the
        // same starts.
        var random = new Xorshift(1);
        Vector3[] starts = [.. Enumerable.Range(0, Batches * RaysPerBatch).Select(_ => points[random.Range(0, points.Length)])];
        int next = 0;
        Timings timings = Bench.Measure(Batches, () =>
        {
            // The offset lands inside a cell's first triangle, as 0.3 + 0.4 < 1, and not on a
            // corner. The remainder lets the starts repeat if more batches run than were prepared.
            for (int i = 0; i < RaysPerBatch; i++) cast(starts[next++ % starts.Length] + new Vector3(0.3f, 2f, 0.4f));
        });
        Bench.Report(name, timings.Median * 1000 / RaysPerBatch, "µs");
    }

    static (Vector3[] Points, int[] Indices) Hills()
    {
        const int Side = Cells + 1;
        static Vector3 Point(float x, float z) => new(x, 40f * Noise.Fractal(x / 120f, z / 120f, 4), z);
        // A row has one more point than cells, so cell 708, the first of the second row, starts at
        // point 709.
        IEnumerable<int> cells = Enumerable.Range(0, Cells * Cells).Select(cell => cell / Cells * Side + cell % Cells);
        return (
            [.. Enumerable.Range(0, Side * Side).Select(i => Point(i % Side, i / Side))],
            [.. cells.SelectMany(i => new[] { i, i + Side, i + 1, i + 1, i + Side, i + Side + 1 })]);
    }
}

/*
 * Finds the points where the edges of a pipe's mesh pass through skin triangles and gathers them
 * into clusters, one for each place where the pipe comes out. PipeData welds the mesh and notes
 * which triangles share an edge; Cross tests these edges against the skin; Join links crossings
 * through shared pipe triangles and has BuildCluster measure each group. A crossing holds indices
 * into the pipe's edges and into the list of near triangles, so Cross and Join must be given the
 * same pipe and the same list, in unchanged order. Points are in the space of the places handed to
 * Cross.
 */
namespace Vantor.Car.Decals;

// Where the pipe's edges pass through the skin, and which of these places belong to one loop.
public static partial class ExhaustExitFinder
{
    /// <summary>
    /// Clusters merge when their centres are no further apart than this share of the larger radius:
    /// with radii of 0.04 and 0.05, up to 0.0375.
    /// </summary>
    const float MergeShare = 0.75f;

    /// <summary>
    /// BodyTri is a place in the near list, Edge one in PipeData.Edges.
    /// </summary>
    readonly record struct Crossing(Vector3 Point, int BodyTri, int Edge);

    /// <summary>A pipe's mesh, welded. It is read once.</summary>
    sealed class PipeData
    {
        public readonly Vector3[] Positions;
        /// <summary>
        /// A is the smaller point index. OtherTriangle is -1 while only one triangle is known to
        /// use the edge.
        /// </summary>
        public readonly List<(int A, int B, int Triangle, int OtherTriangle)> Edges = [];
        /// <summary>
        /// One for each triangle, in the order of the indices, so that a triangle's number finds
        /// its normal.
        /// </summary>
        public readonly List<Vector3> Normals = [];

        public PipeData(Mesh mesh)
        {
            // Corners that round to the same cell, 0.0001 wide in mesh units, become one point.
            // Without this, a seam with doubled corners would look like a border and break the
            // loop of crossings.
            const float grid = 10000;
            Vector3[] corners = mesh.ReadPositions();
            var places = new Dictionary<Int3, int>();
            List<Vector3> welded = [];
            int[] point = Array.ConvertAll(corners, corner =>
            {
                if (places.TryGetValue(Int3.Round(corner * grid), out int known)) return known;
                welded.Add(corner);
                return places[Int3.Round(corner * grid)] = welded.Count - 1;
            });
            Positions = [.. welded];
            var edges = new Dictionary<(int, int), int>();
            foreach (int[] triangle in mesh.SubMeshes.Length > 0 ? mesh.ReadIndices(0).Chunk(3) : [])
            {
                if (triangle.Length < 3) continue;
                int a = point[triangle[0]], b = point[triangle[1]], c = point[triangle[2]];
                // This must come before the three edges, since AddEdge takes the newest normal's
                // index as the triangle's number.
                Normals.Add(Vector3.Cross(Positions[b] - Positions[a], Positions[c] - Positions[a]).Normalized());
                AddEdge(edges, a, b);
                AddEdge(edges, b, c);
                AddEdge(edges, c, a);
            }
        }

        /// <summary>
        /// Sorting the ends lets both directions of an edge share one entry. A third triangle on
        /// the same edge is ignored. If welding collapses one side of a triangle, its other two
        /// sides become one edge, and the test for the same triangle keeps it from being its own
        /// neighbour.
        /// </summary>
        void AddEdge(Dictionary<(int, int), int> known, int a, int b)
        {
            if (a == b) return;
            int triangle = Normals.Count - 1;
            var key = (Math.Min(a, b), Math.Max(a, b));
            if (!known.TryGetValue(key, out int index))
            {
                known[key] = Edges.Count;
                Edges.Add((key.Item1, key.Item2, triangle, -1));
            }
            else if (Edges[index] is { OtherTriangle: -1 } edge && edge.Triangle != triangle)
            {
                Edges[index] = edge with { OtherTriangle = triangle };
            }
        }
    }

    /// <summary>A closed loop of crossings, or the pieces of one.</summary>
    sealed class Cluster
    {
        public readonly List<Vector3> Points = [];
        public readonly List<int> BodyTris = [];
        public Vector3 Center, Normal, Axis;
        public float Radius, ExitDot;
        /// <summary>
        /// How often the chain of crossings breaks off; 0 means that the loop is closed.
        /// </summary>
        public int OpenEnds;
    }

    /// <summary>
    /// The places are the pipe's welded points, moved into the skin's space and indexed like
    /// Positions. An edge makes one crossing for each skin triangle it passes through. The boxes
    /// spare most pairs the exact test.
    /// </summary>
    static List<Crossing> Cross(PipeData pipe, Vector3[] places, List<BodyTri> near)
    {
        Bounds[] boxes = [.. near.Select(triangle => triangle.Box)];
        List<Crossing> crossings = [];
        for (int edge = 0; edge < pipe.Edges.Count; edge++)
        {
            Vector3 from = places[pipe.Edges[edge].A], to = places[pipe.Edges[edge].B];
            Bounds box = Bounds.Around([from, to]);
            for (int i = 0; i < boxes.Length; i++)
            {
                if (box.Intersects(boxes[i]) && SegmentHitsTriangle(from, to - from, near[i], out Vector3 point))
                    crossings.Add(new Crossing(point, i, edge));
            }
        }
        return crossings;
    }

    /// <summary>
    /// The way is not normalized, so t is a share of the segment. An edge that only touches the
    /// skin with one end does not count. The point is meaningful only when the answer is true.
    /// </summary>
    static bool SegmentHitsTriangle(Vector3 from, Vector3 way, in BodyTri triangle, out Vector3 point)
    {
        point = default;
        Vector3 e1 = triangle.B - triangle.A, e2 = triangle.C - triangle.A, p = Vector3.Cross(way, e2), s = from - triangle.A;
        float determinant = Vector3.Dot(e1, p);
        if (Math.Abs(determinant) < 1e-12f) return false;
        Vector3 q = Vector3.Cross(s, e1);
        float u = Vector3.Dot(s, p) / determinant, v = Vector3.Dot(way, q) / determinant, t = Vector3.Dot(e2, q) / determinant;
        point = from + way * t;
        return u is >= 0 and <= 1 && v >= 0 && u + v <= 1 && t is > 0 and < 1;
    }

    /// <summary>Two crossings are neighbours on a loop when their edges belong to one triangle of the pipe.</summary>
    static List<Cluster> Join(PipeData pipe, List<Crossing> crossings, List<BodyTri> near, in Matrix4x4 toSurface)
    {
        // A forest of parent links: crossings with the same root belong together.
        var parent = Enumerable.Range(0, crossings.Count).ToArray();
        var through = new Dictionary<int, (int First, int Count)>();
        for (int i = 0; i < crossings.Count; i++)
        {
            foreach (int triangle in TrianglesOf(pipe, crossings[i]))
            {
                // The first crossing seen on a pipe triangle stands for it, and later ones are
                // tied to it. A triangle that the skin cuts right across counts 2; where the skin
                // ends inside it, 1.
                var (first, count) = through.GetValueOrDefault(triangle, (i, 0));
                parent[Root(parent, i)] = Root(parent, first);
                through[triangle] = (first, count + 1);
            }
        }

        List<Cluster> clusters = [];
        foreach (var members in Enumerable.Range(0, crossings.Count).GroupBy(i => Root(parent, i)))
        {
            if (members.Count() >= MinCrossings && BuildCluster(pipe, [.. members.Select(i => crossings[i])], through, near, toSurface) is { } made)
                clusters.Add(made);
        }

        // The walls of a double skin are crossed twice, close together.
        for (int i = 0; i < clusters.Count; i++)
        {
            // Running backwards keeps RemoveAt from shifting clusters still to be compared. The
            // kept cluster's centre, radius, normal and axis stay as they were.
            for (int j = clusters.Count - 1; j > i; j--)
            {
                Cluster kept = clusters[i], other = clusters[j];
                if (Vector3.Distance(kept.Center, other.Center) > MergeShare * Math.Max(kept.Radius, other.Radius)) continue;
                kept.Points.AddRange(other.Points);
                kept.BodyTris.AddRange(other.BodyTris);
                kept.OpenEnds += other.OpenEnds;
                clusters.RemoveAt(j);
            }
        }
        return clusters;
    }

    /// <summary>
    /// Needs the finished counts in through, as they tell whether a neighbour exists. Null means
    /// that the skin's normals cancel out or that the pipe runs too flat along the skin.
    /// </summary>
    static Cluster? BuildCluster(
        PipeData pipe, Crossing[] members, Dictionary<int, (int First, int Count)> through, List<BodyTri> near, in Matrix4x4 toSurface)
    {
        var cluster = new Cluster();
        Vector3 normals = Vector3.Zero;
        Span<Vector3> scatter = stackalloc Vector3[3];
        scatter.Clear();
        foreach (var crossing in members)
        {
            cluster.Points.Add(crossing.Point);
            cluster.BodyTris.Add(crossing.BodyTri);
            normals += near[crossing.BodyTri].Normal;
            int closed = 0;
            foreach (int triangle in TrianglesOf(pipe, crossing))
            {
                if (through[triangle].Count > 1) closed++;
                Vector3 wall = Vector3.TransformNormal(pipe.Normals[triangle], toSurface).Normalized();
                // Sums the products of each wall normal with itself, one row of the matrix per
                // axis.
                for (int axis = 0; axis < 3; axis++) scatter[axis] += wall * wall[axis];
            }
            // A crossing in a closed loop has a neighbour through both triangles of its edge and
            // adds 0. If one triangle has no second crossing, or the edge has only one triangle,
            // it adds 1.
            cluster.OpenEnds += 2 - closed;
        }
        if (normals.LengthSquared() < 1e-12f) return null;
        cluster.Normal = normals.Normalized();
        cluster.Axis = SmallestEigenvector(scatter, cluster.Normal);
        // The cosine between pipe and skin normal: 1 for a pipe that leaves straight, near 0 for
        // one that grazes.
        cluster.ExitDot = Math.Abs(Vector3.Dot(cluster.Axis, cluster.Normal));
        if (cluster.ExitDot < MinExitDot) return null;
        cluster.Center = cluster.Points.Aggregate(Vector3.Add) / cluster.Points.Count;
        cluster.Radius = cluster.Points.Max(point => Vector3.Distance(point, cluster.Center));
        return cluster;
    }

    /// <summary>The way that a pipe runs: its walls face everywhere but there.</summary>
    static Vector3 SmallestEigenvector(ReadOnlySpan<Vector3> scatter, Vector3 seed)
    {
        const int steps = 24;
        float trace = scatter[0].X + scatter[1].Y + scatter[2].Z;
        Vector3 axis = seed;
        for (int i = 0; i < steps; i++)
        {
            // Multiplying by the trace minus the matrix makes the smallest eigenvalue the largest,
            // so repeating it turns the axis that way. Eigenvalues 5, 5 and 0 become 5, 5 and 10:
            // the wanted part doubles against the others at each step. The seed must have some
            // part along it.
            Vector3 next = axis * trace - (scatter[0] * axis.X + scatter[1] * axis.Y + scatter[2] * axis.Z);
            if (next.Length() < 1e-12f) return seed;
            axis = next / next.Length();
        }
        return axis;
    }

    /// <summary>
    /// Gives one triangle for a border edge, two otherwise.
    /// </summary>
    static IEnumerable<int> TrianglesOf(PipeData pipe, Crossing crossing)
    {
        yield return pipe.Edges[crossing.Edge].Triangle;
        if (pipe.Edges[crossing.Edge].OtherTriangle >= 0) yield return pipe.Edges[crossing.Edge].OtherTriangle;
    }

    /// <summary>
    /// Shortens the chain as it climbs, so later look-ups are quick. It writes to parent, but
    /// changes no group.
    /// </summary>
    static int Root(int[] parent, int index)
    {
        while (parent[index] != index) index = parent[index] = parent[parent[index]];
        return index;
    }
}

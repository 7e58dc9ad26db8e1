/*
 * Merges the ends of edges, cheapest first, until few enough triangles are left. Simplify scales
 * the mesh to unit size, and AddPlanes gives each vertex a quadric of the planes it should stay
 * near. FindLoops marks the vertices to be held, and must run before Enqueue, which picks a target
 * and a cost from levels and quadrics. CollapseTo takes candidates from the queue, tests them and
 * queues the survivor's edges anew. Vertices and triangles are only flagged as gone on the way,
 * and Write leaves them out at the end.
 */
namespace Vantor.Bakery.Cars;

/// <summary>
/// Thins out a mesh of any shape by merging edges where the surface misses them least. Unlike <see cref="ThinnedSkin"/> it moves
/// vertices to wherever they fit best, and it can keep the rim and the flat back of raised letters.
/// </summary>
public sealed class QuadricMeshSimplifier
{
    /// <summary>
    /// FlipDot is a cosine, so a face may turn by up to about 78 degrees in one merge. Flat is
    /// compared with the length of a cross product, which is twice a triangle's area.
    /// </summary>
    const double BoundaryWeight = 200, FlipDot = 0.2, Flat = 1e-14;
    const int MinLoopVertices = 10;

    /// <summary>
    /// Free vertices go wherever the error is least. Rim and Back ones merge only within their own
    /// loop, and a free one that merges with them moves to their place. Free is the default, which
    /// is what meshes without a rim rely on.
    /// </summary>
    enum Level { Free, Rim, Back }

    /// <summary>Merges b into a, which moves to the target. Stale once either has changed.</summary>
    readonly record struct Candidate(int A, int B, int VersionA, int VersionB, Point Target);

    readonly Point[] points;
    /// <summary>
    /// Three corners for each triangle, then for each vertex a count of its moves and the number of
    /// its loop, -1 for none once FindLoops has run.
    /// </summary>
    readonly int[] triangles, versions, loops;
    readonly bool[] alive, removed;
    /// <summary>
    /// The triangles at each vertex. Dead ones can linger here, so readers check alive as well.
    /// </summary>
    readonly List<int>[] around;
    readonly PlaneQuadric[] quadrics;
    readonly Level[] levels;
    /// <summary>
    /// How many vertices a loop still has, and how few it may come down to.
    /// </summary>
    readonly List<(int Count, int Least)> loopSizes = [];
    readonly PriorityQueue<Candidate, double> queue = new();
    /// <summary>
    /// Scratch space for CanCollapse, kept to spare an allocation for each candidate.
    /// </summary>
    readonly HashSet<int> near = [];
    readonly bool keepsRim;

    QuadricMeshSimplifier(List<Point> vertices, List<int> indices, bool keepsRim)
    {
        (points, triangles, this.keepsRim) = ([.. vertices], [.. indices], keepsRim);
        (versions, loops, removed) = (new int[points.Length], new int[points.Length], new bool[points.Length]);
        (quadrics, levels) = (new PlaneQuadric[points.Length], new Level[points.Length]);
        around = [.. points.Select(_ => new List<int>(6))];
        alive = new bool[triangles.Length / 3];
        Array.Fill(alive, true);
        for (int i = 0; i < triangles.Length; i++) around[triangles[i]].Add(i / 3);
    }

    /// <summary>Rewrites both lists, unless there are no more than the wanted triangles already.</summary>
    /// <param name="rimFrom">Vertices between these heights outline the letters, and those at 0 their back; NaN for other meshes.</param>
    public static void Simplify(List<Vector3> vertices, List<int> indices, int wanted, float rimFrom, float rimTo)
    {
        if (wanted < 4 || indices.Count / 3 <= wanted) return;
        Vector3 low = vertices.Aggregate(Vector3.Min), size = vertices.Aggregate(Vector3.Max) - low;
        // The longest side becomes 1, so that the fixed tolerances mean the same for a small badge
        // and a large mesh.
        double scale = 1 / Math.Max(1e-9, size.Largest);
        bool keepsRim = !float.IsNaN(rimFrom) && !float.IsNaN(rimTo);
        var mesh = new QuadricMeshSimplifier([.. vertices.Select(vertex => (Point)(vertex - low) * scale)], indices, keepsRim);
        var edges = mesh.AddPlanes();
        // Heights are read from the unscaled vertices, since rimFrom and rimTo are in their units.
        if (keepsRim) mesh.FindLoops(edges, vertices.ConvertAll(vertex => LevelAt(vertex.Z, rimFrom, rimTo)));
        foreach (var (a, b) in edges) mesh.Enqueue(a, b);
        mesh.CollapseTo(wanted);
        mesh.Write(vertices, indices, point => (Vector3)(point * (1 / scale)) + low);
    }

    /// <summary>
    /// The back is tested first, so a vertex at 0 counts as Back even if the rim starts there.
    /// </summary>
    static Level LevelAt(float height, float rimFrom, float rimTo) =>
        height <= 1e-7f ? Level.Back : height >= rimFrom - 1e-7f && height <= rimTo + 1e-7f ? Level.Rim : Level.Free;

    /// <summary>
    /// Points along the normal and is twice as long as the triangle's area.
    /// </summary>
    Point Across(int triangle) =>
        Point.Cross(Corner(triangle, 1) - Corner(triangle, 0), Corner(triangle, 2) - Corner(triangle, 0));

    Point Corner(int triangle, int corner) => points[triangles[3 * triangle + corner]];

    /// <summary>Each face pulls on its corners, and an open edge on its ends by a plane that stands upright on it.</summary>
    List<(int, int)> AddPlanes()
    {
        var uses = new Dictionary<(int, int), int>();
        // An edge used by one triangle is open; one used by two lies inside the surface.
        for (int i = 0; i < triangles.Length; i++) uses[Edge(i)] = uses.GetValueOrDefault(Edge(i)) + 1;
        for (int triangle = 0; triangle < alive.Length; triangle++)
        {
            Point across = Across(triangle);
            if (across.Length < Flat) continue;
            Point normal = across * (1 / across.Length);
            for (int corner = 0; corner < 3; corner++)
            {
                int edge = 3 * triangle + corner;
                // Weighted by area, so that a big face counts for more than a sliver. One corner
                // fixes the plane for all three.
                quadrics[triangles[edge]].Add(normal, Corner(triangle, 0), across.Length / 2);
                if (uses[Edge(edge)] != 1) continue;
                Point way = Corner(triangle, (corner + 1) % 3) - Corner(triangle, corner), upright = Point.Cross(way, normal);
                if (upright.Length < 1e-12) continue;
                upright *= 1 / upright.Length;
                var (from, to) = Edge(edge);
                // Without this plane an open edge could slide inwards along its flat face at no
                // cost. The squared length keeps the weight in proportion to area: an edge of .1
                // weighs 2.
                quadrics[from].Add(upright, Corner(triangle, corner), BoundaryWeight * way.Length * way.Length);
                quadrics[to].Add(upright, Corner(triangle, corner), BoundaryWeight * way.Length * way.Length);
            }
        }
        return [.. uses.Keys];
    }

    (int, int) Edge(int index)
    {
        // The third corner leads back to the first, so index 5 pairs with 3. Sorted ends give both
        // neighbours of an edge the same key.
        int from = triangles[index], to = triangles[index % 3 == 2 ? index - 2 : index + 1];
        return (Math.Min(from, to), Math.Max(from, to));
    }

    /// <summary>Vertices on the outline of one letter, or on its back, form a loop that keeps a few of them.</summary>
    void FindLoops(List<(int A, int B)> edges, List<Level> found)
    {
        found.CopyTo(levels);
        int[] roots = [.. Enumerable.Range(0, points.Length)];
        var touched = new HashSet<int>();
        foreach (var (a, b) in edges)
        {
            // Only an edge with both ends on the same held level joins a loop, so rim and back
            // never share one.
            if (levels[a] == Level.Free || levels[a] != levels[b]) continue;
            roots[Root(a)] = Root(b);
            touched.UnionWith([a, b]);
        }
        // Held vertices without such an edge stay at -1, and KeepsRim refuses to merge them with
        // other held ones.
        Array.Fill(loops, -1);
        foreach (var loop in touched.GroupBy(Root))
        {
            foreach (int vertex in loop) loops[vertex] = loopSizes.Count;
            // A loop of 30 may shrink to 10, while one of 6 has to keep all 6.
            loopSizes.Add((loop.Count(), Math.Min(loop.Count(), MinLoopVertices)));
        }

        // Follows the links to the vertex that stands for the loop, and shortens the path on the
        // way.
        int Root(int vertex)
        {
            while (roots[vertex] != vertex) vertex = roots[vertex] = roots[roots[vertex]];
            return vertex;
        }
    }

    /// <summary>
    /// The cost is the error of both quadrics together at the chosen target, so the queue must not
    /// be filled before AddPlanes is done.
    /// </summary>
    void Enqueue(int a, int b)
    {
        PlaneQuadric both = quadrics[a];
        both.Add(quadrics[b]);
        Point middle = Point.Lerp(points[a], points[b], .5), target;
        bool aIsFree = levels[a] == Level.Free, bIsFree = levels[b] == Level.Free;
        // If just one end is held, the merge happens at its place, so that the outline stays put.
        if (aIsFree != bIsFree) target = points[aIsFree ? b : a];
        else
        {
            Point[] simple = [middle, points[a], points[b]];
            // On flat or evenly curved ground there is no single lowest point, and the best of the
            // ends and the middle serves.
            target = both.Lowest() ?? simple.MinBy(both.Error);
            // Nearly parallel planes meet far away. For an edge of .1, a target more than .2 from
            // its middle is given up for the middle.
            if ((target - middle).Length > 2 * (points[a] - points[b]).Length) target = middle;
        }
        // Rounding can push an error near zero slightly below it, hence the floor.
        queue.Enqueue(new Candidate(a, b, versions[a], versions[b], target), Math.Max(0, both.Error(target)));
    }

    void CollapseTo(int wanted)
    {
        int left = alive.Length;
        while (left > wanted && queue.TryDequeue(out var next, out _))
        {
            var (a, b) = (next.A, next.B);
            // Outdated candidates are not searched for in the queue, but recognised here when
            // their turn comes.
            bool stale = removed[a] || removed[b] || versions[a] != next.VersionA || versions[b] != next.VersionB;
            // KeepsRim has to come last, because it counts the loop down when it agrees. A refused
            // pair is dropped, and returns only if a later merge changes one of its ends.
            if (stale || !CanCollapse(a, b, next.Target) || !KeepsRim(a, b, next.Target)) continue;

            points[a] = next.Target;
            // A free survivor now stands in for the held vertex and takes over its level and loop,
            // so the loop's count is unchanged.
            if (levels[a] == Level.Free) (levels[a], loops[a]) = (levels[b], loops[b]);
            quadrics[a].Add(quadrics[b]);
            foreach (int triangle in around[b].Where(triangle => alive[triangle]))
            {
                var corners = triangles.AsSpan(3 * triangle, 3);
                // A triangle with both ends shrinks to a line and dies; inside a surface that is
                // two for each merge. The others are handed from b to a.
                if (corners.Contains(a))
                {
                    alive[triangle] = false;
                    left--;
                    continue;
                }
                corners.Replace(b, a);
                around[a].Add(triangle);
            }
            removed[b] = true;
            around[b].Clear();
            // Raised before the edges are queued again: old candidates of a become stale, and the
            // new ones carry the current number.
            versions[a]++;
            around[a].RemoveAll(triangle => !alive[triangle]);
            foreach (int neighbour in NeighboursOf(a).Distinct().ToArray()) Enqueue(a, neighbour);
        }
    }

    bool KeepsRim(int a, int b, Point target)
    {
        if (!keepsRim || (levels[a] == Level.Free && levels[b] == Level.Free)) return true;
        // Checks that the held vertex does not move.
        if (levels[a] == Level.Free || levels[b] == Level.Free) return (target - points[levels[a] == Level.Free ? b : a]).Length < 1e-9;
        // Two held vertices merge only along one loop, and only while it has more than its least.
        // The test for -1 must precede the lookup.
        if (levels[a] != levels[b] || loops[a] != loops[b] || loops[a] < 0 || loopSizes[loops[a]] is var (count, least) && count <= least) return false;
        loopSizes[loops[a]] = (loopSizes[loops[a]].Count - 1, loopSizes[loops[a]].Least);
        return true;
    }

    /// <summary>
    /// A neighbour comes up once for each triangle it shares with the vertex, so twice across an
    /// inner edge.
    /// </summary>
    IEnumerable<int> NeighboursOf(int vertex) => around[vertex].Where(triangle => alive[triangle])
        .SelectMany(triangle => triangles[(3 * triangle)..(3 * triangle + 3)]).Where(other => other != vertex);

    /// <summary>The surface neither pinches nor folds.</summary>
    bool CanCollapse(int a, int b, Point target)
    {
        // An inner edge has two triangles and thus two common neighbours. A third neighbour
        // without a triangle would mean that the merge folds separate parts of the surface onto
        // one edge.
        int shared = around[a].Count(triangle => alive[triangle] && triangles.AsSpan(3 * triangle, 3).Contains(b));
        near.Clear();
        near.UnionWith(NeighboursOf(a));
        near.IntersectWith(NeighboursOf(b));
        return near.Count == shared && NoFlip(a, b, target) && NoFlip(b, a, target);
    }

    bool NoFlip(int moving, int other, Point target)
    {
        Point place = points[moving];
        foreach (int triangle in around[moving])
        {
            // Triangles with both ends vanish in the merge, so their direction does not matter.
            if (!alive[triangle] || triangles.AsSpan(3 * triangle, 3).Contains(other)) continue;
            Point before = Across(triangle);
            if (before.Length < Flat) continue;
            // Across reads from points, so the vertex is moved for one measurement and put back
            // before any return.
            points[moving] = target;
            Point after = Across(triangle);
            points[moving] = place;
            if (after.Length < 1e-12 || Point.Dot(before, after) < FlipDot * before.Length * after.Length) return false;
        }
        return true;
    }

    /// <summary>
    /// Numbers vertices in the order in which living triangles first use them, so merged and unused
    /// ones drop out.
    /// </summary>
    void Write(List<Vector3> vertices, List<int> indices, Func<Point, Vector3> place)
    {
        vertices.Clear();
        indices.Clear();
        var known = new Dictionary<int, int>();
        for (int i = 0; i < triangles.Length; i++)
        {
            if (!alive[i / 3]) continue;
            if (!known.TryGetValue(triangles[i], out int index))
            {
                known[triangles[i]] = index = vertices.Count;
                vertices.Add(place(points[triangles[i]]));
            }
            indices.Add(index);
        }
    }
}

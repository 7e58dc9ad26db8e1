/*
 * Thins a triangle mesh by collapsing edges: a vertex merges into a neighbour, and no vertex ever
 * moves to a new place. The constructor builds vertices, corners and triangles, then weighs the
 * edges, then queues each vertex that has a target with the price of its cheapest collapse. ThinTo
 * takes the lowest price, checks it against the present shape and lets Collapse rewire the
 * triangles and queue the surroundings anew. Quadrics add up what has been merged, so a vertex
 * goes on answering for the surface and outlines it took over. The scratch lists and the search
 * number are shared by all methods, so an instance serves one caller at a time.
 */
namespace Vantor.Bakery.Cars;

/// <summary>
/// The cut skin, losing triangles where they matter least: again and again the vertex that is missed least slides into a neighbour.
/// What is left still lies on the true surface with its true normals, and outlines and creases go last.
/// </summary>
public sealed class ThinnedSkin
{
    public sealed class Vertex(SkinVertex source)
    {
        public readonly SkinVertex Source = source;
        public readonly List<Triangle> Triangles = [];
        internal readonly List<Corner> Corners = [];
        internal Quadric Outlines;
        internal bool IsOnRim;
        /// <summary>
        /// Revision tells the newest queue entry from stale ones; FoundInSearch holds the number of
        /// the last search that met this vertex.
        /// </summary>
        internal int Revision, FoundInSearch;

        public Point Position => Source.Position;
    }

    /// <summary>A vertex as the triangles of one region on one side of a crease share it.</summary>
    public sealed class Corner(Vertex vertex, Region region, Vector3 normal)
    {
        /// <summary>
        /// Not readonly, because Collapse hands a corner without an heir over to the target vertex.
        /// </summary>
        public Vertex Vertex = vertex;
        public readonly Region Region = region;
        public readonly Vector3 Normal = normal;
        /// <summary>
        /// The sum over all triangles that ever used this corner, including those of corners merged
        /// into it.
        /// </summary>
        internal Quadric Surface;
    }

    public sealed class Triangle(Corner[] corners)
    {
        public readonly Corner[] Corners = corners;
        internal bool IsGone;

        public Region Region => Corners[0].Region;

        public int IndexOf(Vertex at) => Corners[0].Vertex == at ? 0 : Corners[1].Vertex == at ? 1 : Corners[2].Vertex == at ? 2 : -1;

        /// <summary>
        /// The vertex must belong to the triangle; otherwise the index is -1 and the access throws.
        /// </summary>
        public Corner At(Vertex vertex) => Corners[IndexOf(vertex)];

        /// <summary>The triangle on the other side of the edge that starts at a corner, or null at the skin's rim.</summary>
        public Triangle Across(int edge)
        {
            foreach (var other in Corners[edge].Vertex.Triangles)
            {
                if (other != this && other.IndexOf(Corners[(edge + 1) % 3].Vertex) >= 0) return other;
            }
            return null;
        }
    }

    // An edge counts as much as a strip of surface this many metres wide.
    const double OutlineWeight = 2, CreaseWeight = .25;

    // Keeps flat panels from being spanned by a few long needles, which would fold when the player reshapes the body.
    const double LengthPenalty = 3e-6, Longest = .16;

    readonly List<Triangle> triangles = [];
    /// <summary>
    /// Entries cannot be changed once queued, so each carries the revision it was priced at and is
    /// skipped when the vertex has moved on.
    /// </summary>
    readonly PriorityQueue<(Vertex Vertex, int Revision), double> queue = new();
    /// <summary>
    /// Cheapest walks through neighbours while StaysOneSheet fills changed, so the two must stay
    /// separate lists.
    /// </summary>
    readonly List<Vertex> neighbours = [], changed = [];
    int searches;

    /// <param name="only">A region that stands in for those of all faces.</param>
    public ThinnedSkin(IEnumerable<SkinFace> faces, Region only = null)
    {
        var vertices = new Dictionary<SkinVertex, Vertex>();
        var regions = new Dictionary<Region, Region>();
        foreach (var face in faces)
        {
            // Faces with equal regions get one shared instance, which the reference comparison in
            // CornerOf relies on.
            if (!regions.TryGetValue(face.Region, out var region)) regions[face.Region] = region = only ?? face.Region;
            Add(new Triangle([.. face.Corners.Select((source, i) =>
                CornerOf(vertices.GetValueOrDefault(source) ?? (vertices[source] = new Vertex(source)), region, face.Normals[i]))]));
        }
        // Has to wait until all triangles are in: an edge whose second triangle is still missing
        // would pass for the rim. The queue comes last because its prices include these weights.
        triangles.ForEach(WeighEdges);
        foreach (var vertex in vertices.Values) Enqueue(vertex);
    }

    public int Count { get; private set; }

    public IEnumerable<Triangle> Triangles => triangles.Where(triangle => !triangle.IsGone);

    public void ThinTo(int count)
    {
        // Count is tested first, so that reaching the goal takes no entry off the queue and a
        // later call can go on. An inner collapse removes two triangles, so 101 thinned to 100
        // ends at 99; if the queue runs dry, more than asked for remain.
        while (Count > count && queue.TryDequeue(out var entry, out double promised))
        {
            if (entry.Revision != entry.Vertex.Revision) continue;
            var (target, cost) = Cheapest(entry.Vertex, checkShape: true);
            // Hemmed in for now; the vertex returns to the queue only when a collapse beside it
            // enqueues it again.
            if (target == null) continue;
            // The promised price ignored the shape checks. If they ruled out the cheapest target,
            // the entry goes back at its true price and waits its turn.
            if (cost > promised) queue.Enqueue(entry, cost);
            else Collapse(entry.Vertex, target);
        }
        triangles.RemoveAll(triangle => triangle.IsGone);
    }

    static Corner CornerOf(Vertex vertex, Region region, Vector3 normal)
    {
        normal = Vector3.Normalize(normal);
        foreach (var known in vertex.Corners)
        {
            // A dot product of .998 is an angle of about 3.6 degrees. Closer normals share the
            // corner and its first normal; wider ones make a crease.
            if (ReferenceEquals(known.Region, region) && Vector3.Dot(known.Normal, normal) > .998f) return known;
        }
        vertex.Corners.Add(new Corner(vertex, region, normal));
        return vertex.Corners[^1];
    }

    static Quadric.Sample SampleOf(Corner corner) => Quadric.At(corner.Vertex.Position, corner.Normal);

    void Add(Triangle triangle)
    {
        var (a, b, c) = (triangle.Corners[0], triangle.Corners[1], triangle.Corners[2]);
        double area = Point.Cross(b.Vertex.Position - a.Vertex.Position, c.Vertex.Position - a.Vertex.Position).Length / 2;

        // Nobody sees how a dark hollow is shaded.
        double weight = triangle.Region.Finish.Layer == Layer.Trim && triangle.Region.Depth > .015f ? .05 : 1;
        var surface = Quadric.OfTriangle(SampleOf(a), SampleOf(b), SampleOf(c), area * weight);
        foreach (var corner in triangle.Corners)
        {
            // Each of the three corners receives the triangle's whole quadric, not a third of it.
            corner.Surface.Add(surface);
            corner.Vertex.Triangles.Add(triangle);
        }
        triangles.Add(triangle);
        Count++;
    }

    static void WeighEdges(Triangle triangle)
    {
        for (int edge = 0; edge < 3; edge++)
        {
            Corner from = triangle.Corners[edge], to = triangle.Corners[(edge + 1) % 3];
            var other = triangle.Across(edge);
            // If both triangles use the same corners at both ends, the surface runs on smoothly
            // and the edge gets no weight. An edge between two triangles is met once from each
            // side and so adds its line twice, a rim edge once.
            if (other == null) from.Vertex.IsOnRim = to.Vertex.IsOnRim = true;
            else if (other.At(from.Vertex) == from && other.At(to.Vertex) == to) continue;

            // For an edge of .1 m the line weighs .2 as an outline and .025 as a mere crease.
            bool isOutline = other == null || other.Region.Finish != triangle.Region.Finish || other.Region.Piece != triangle.Region.Piece;
            double length = (to.Vertex.Position - from.Vertex.Position).Length;
            var line = Quadric.OfLine(from.Vertex.Position, to.Vertex.Position, length * (isOutline ? OutlineWeight : CreaseWeight));
            from.Vertex.Outlines.Add(line);
            to.Vertex.Outlines.Add(line);
        }
    }

    void Enqueue(Vertex vertex)
    {
        vertex.Revision++;
        // The shape checks are left to ThinTo, since many entries go stale before their turn.
        var (target, cost) = Cheapest(vertex, checkShape: false);
        if (target != null) queue.Enqueue((vertex, vertex.Revision), cost);
    }

    (Vertex Target, double Cost) Cheapest(Vertex vertex, bool checkShape)
    {
        (Vertex Target, double Cost) best = (null, double.MaxValue);
        FindNeighbours(vertex, neighbours);
        foreach (var target in neighbours)
        {
            // A rim vertex may only slide to another rim vertex, and one on the centre line only
            // along it; otherwise the border would be drawn inwards or the seam would open.
            if (vertex.IsOnRim && !target.IsOnRim || vertex.Source.IsOnCentreLine && !target.Source.IsOnCentreLine) continue;
            double cost = Cost(vertex, target);
            // The price is compared first, so the dearer shape checks run only for a target that
            // would win.
            if (cost < best.Cost && (!checkShape || StaysOneSheet(vertex, target) && !Folds(vertex, target))) best = (target, cost);
        }
        return best;
    }

    void FindNeighbours(Vertex vertex, List<Vertex> found)
    {
        found.Clear();
        // A new number voids all earlier marks at once. It also marks the vertex itself, which
        // keeps it out of its own neighbours.
        vertex.FoundInSearch = ++searches;
        foreach (var triangle in vertex.Triangles)
        {
            foreach (var corner in triangle.Corners)
            {
                if (corner.Vertex.FoundInSearch == searches) continue;
                corner.Vertex.FoundInSearch = searches;
                found.Add(corner.Vertex);
            }
        }
    }

    static double Cost(Vertex vertex, Vertex target)
    {
        double length = (target.Position - vertex.Position).Length;
        // The penalty grows with the fourth power: 3e-6 at .16 m, but sixteen times that, 4.8e-5,
        // at .32 m. Longest is thus a scale, not a limit.
        double cost = vertex.Outlines.Error(Quadric.At(target.Position, default)) + LengthPenalty * Math.Pow(length / Longest, 4);
        foreach (var corner in vertex.Corners) cost += corner.Surface.Error(Quadric.At(target.Position, Heir(corner, target).Normal));
        return cost;
    }

    /// <summary>The target's corner that takes this one's place; where there is none, the corner itself moves over.</summary>
    static Corner Heir(Corner corner, Vertex target)
    {
        foreach (var triangle in corner.Vertex.Triangles)
        {
            // A triangle on the collapsing edge shows which of the target's corners lies on the
            // same side of a crease.
            if (triangle.IndexOf(target) is >= 0 and var index && triangle.At(corner.Vertex) == corner) return triangle.Corners[index];
        }
        return corner;
    }

    /// <summary>
    /// Relies on neighbours still holding those of the vertex. Every common neighbour must belong
    /// to a triangle on the edge, or the collapse would pinch the surface. The edge needs two
    /// triangles inside and one on the rim, so two rim vertices joined straight across the skin are
    /// refused.
    /// </summary>
    bool StaysOneSheet(Vertex vertex, Vertex target)
    {
        int shared = 0, common = 0;
        foreach (var triangle in vertex.Triangles) shared += triangle.IndexOf(target) >= 0 ? 1 : 0;
        FindNeighbours(target, changed);
        foreach (var neighbour in neighbours) common += neighbour != target && neighbour.FoundInSearch == searches ? 1 : 0;
        return common == shared && shared == (vertex.IsOnRim ? 1 : 2);
    }

    static bool Folds(Vertex vertex, Vertex target)
    {
        const double leastFacing = .55, speck = 2e-7;    // square metres, too small to show whichever way it faces
        foreach (var triangle in vertex.Triangles)
        {
            // Triangles on the collapsing edge vanish and cannot fold.
            if (triangle.IndexOf(target) >= 0) continue;
            int index = triangle.IndexOf(vertex);
            Corner b = triangle.Corners[(index + 1) % 3], c = triangle.Corners[(index + 2) % 3];
            var normal = Vector3.Normalize(triangle.Corners[index].Normal + b.Normal + c.Normal);
            var after = Point.Cross(b.Vertex.Position - target.Position, c.Vertex.Position - target.Position);
            double facing = Vector3.Dot(after.Unit, normal);
            if (facing >= leastFacing || after.Length < speck) continue;
            var before = Point.Cross(b.Vertex.Position - vertex.Position, c.Vertex.Position - vertex.Position);
            // A triangle that faces badly is still let through if it faced no better before and
            // its area does not more than double: from .3 to .4 passes, from .5 to .4 does not.
            if (facing < Vector3.Dot(before.Unit, normal) || after.Length > 2 * before.Length) return true;
        }
        return false;
    }

    void Collapse(Vertex vertex, Vertex target)
    {
        // Neighbours and heirs are both read off the triangles, so they must be gathered before
        // any is removed or rewired.
        FindNeighbours(vertex, changed);
        var heirs = vertex.Corners.ConvertAll(corner => Heir(corner, target));
        // FindAll returns a new list, so the loop may remove from the vertex's own.
        foreach (var triangle in vertex.Triangles.FindAll(triangle => triangle.IndexOf(target) >= 0))
        {
            triangle.IsGone = true;
            Count--;
            foreach (var corner in triangle.Corners) corner.Vertex.Triangles.Remove(triangle);
        }
        foreach (var triangle in vertex.Triangles)
        {
            int index = triangle.IndexOf(vertex);
            // The corners must still point to the old vertex here, as IndexOf looks for it; they
            // are handed over only in the next loop.
            triangle.Corners[index] = heirs[vertex.Corners.IndexOf(triangle.Corners[index])];
            target.Triangles.Add(triangle);
        }
        for (int i = 0; i < heirs.Count; i++)
        {
            // An existing corner of the target absorbs the quadric; a corner that is its own heir
            // keeps its quadric and joins the target's list.
            if (heirs[i] != vertex.Corners[i]) heirs[i].Surface.Add(vertex.Corners[i].Surface);
            else target.Corners.Add(heirs[i]);
            heirs[i].Vertex = target;
        }
        target.Outlines.Add(vertex.Outlines);
        vertex.Triangles.Clear();
        vertex.Revision++;
        // The target is among these. Enqueue skips the shape checks and so refills only
        // neighbours, never the list being walked here.
        foreach (var neighbour in changed) Enqueue(neighbour);
    }
}

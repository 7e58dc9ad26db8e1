namespace Vantor.Bakery.Levels;

/// <summary>
/// Takes the triangles out of a mesh that make no difference to its look. A vertex is folded into a neighbour for as long as
/// every point that was given up, in this step or an earlier one, is still matched by the surface that remains.
/// </summary>
public sealed partial class MeshThinner
{
    /// <summary>The cosine of the angle by which a triangle may tip; beyond it, it is about to fold over.</summary>
    const float LeastAgreement = 0.5f;

    /// <summary>How far the thinned surface may stray from the full one.</summary>
    /// <param name="Surface">Metres.</param>
    /// <param name="Outline">Metres. At 0 every open edge stays as it is, so that what met it still does.</param>
    public readonly record struct Tolerance(
        float Surface, float Outline = 0, float Normal = float.MaxValue, float Colour = float.MaxValue, float Uv = float.MaxValue,
        float Uv1 = float.MaxValue);

    /// <summary>A triangle, and the points of the full mesh that it stands for.</summary>
    sealed class Face(int a, int b, int c)
    {
        public readonly List<SurfacePoint> Witnesses = [];
        public int A = a, B = b, C = c;
        public bool Gone;

        public bool Has(int vertex) => A == vertex || B == vertex || C == vertex;

        public (int a, int b, int c) Moved(int from, int to) => (A == from ? to : A, B == from ? to : B, C == from ? to : C);
    }

    readonly Tolerance tolerance;
    readonly SurfacePoint[] points;
    readonly Face[] faces;
    readonly List<Face>[] around;

    /// <summary>For each vertex of an outline, how far the edges beside it have strayed already.</summary>
    readonly float[] strayed;

    // Of the fold that is being tried.
    readonly List<int> neighbours = [], openEnds = [];
    readonly List<(Face face, Patch patch)> remaining = [];
    readonly List<(SurfacePoint point, Face face)> matches = [];

    MeshThinner(Mesh mesh, int submesh, Tolerance allowed)
    {
        (tolerance, points) = (allowed, SurfacePoint.Of(mesh));
        faces = [.. mesh.ReadIndices(submesh).Chunk(3).Select(corners => new Face(corners[0], corners[1], corners[2]))];
        around = Array.ConvertAll(points, _ => new List<Face>(8));
        strayed = new float[points.Length];
        foreach (var face in faces)
        {
            // Corners alone would let a twisted strip be cut across.
            face.Witnesses.Add(SurfacePoint.Blend(points[face.A], points[face.B], points[face.C], Vector3.One / 3));
            foreach (int corner in (ReadOnlySpan<int>)[face.A, face.B, face.C]) around[corner].Add(face);
        }
    }

    /// <summary>A copy of a merged mesh with one submesh thinned. The vertices that remain are unchanged.</summary>
    public static Mesh Thinned(Mesh mesh, int submesh, Tolerance tolerance)
    {
        var thinner = new MeshThinner(mesh, submesh, tolerance);
        thinner.FoldAll();

        int[][] submeshes = [.. Enumerable.Range(0, mesh.SubMeshes.Length).Select(mesh.ReadIndices)];
        submeshes[submesh] = [.. thinner.faces.Where(face => !face.Gone).SelectMany(face => new[] { face.A, face.B, face.C })];
        return MeshMerge.WithTriangles(mesh, submeshes);
    }

    /// <summary>The neighbours of a fold wait for the next round, so that triangles grow evenly and not into fans.</summary>
    void FoldAll()
    {
        bool[] due = Array.ConvertAll(around, own => own.Count > 0);
        while (due.Contains(true))
        {
            var waiting = new bool[due.Length];
            for (int vertex = 0; vertex < due.Length; vertex++)
            {
                if (!due[vertex] || waiting[vertex] || !TryRemove(vertex)) continue;
                foreach (int neighbour in neighbours) waiting[neighbour] = true;
            }
            due = waiting;
        }
    }

    bool TryRemove(int vertex)
    {
        FindNeighbours(vertex);
        if (openEnds.Count == 0) return neighbours.Exists(target => TryFold(vertex, target));
        if (openEnds is not [int before, int after] || tolerance.Outline <= 0) return false;

        var position = points[vertex].Position;
        var onNewEdge = Spheres.ClosestOnSegment(position, points[before].Position, points[after].Position);
        float stray = strayed[vertex] + Vector3.Distance(position, onNewEdge);
        if (stray > tolerance.Outline || !(TryFold(vertex, before) || TryFold(vertex, after))) return false;
        foreach (int end in openEnds) strayed[end] = MathF.Max(strayed[end], stray);
        return true;
    }

    /// <summary>An edge that only one of the vertex's triangles has is open.</summary>
    void FindNeighbours(int vertex)
    {
        neighbours.Clear();
        openEnds.Clear();
        foreach (var face in around[vertex])
        {
            foreach (int corner in (ReadOnlySpan<int>)[face.A, face.B, face.C])
            {
                if (corner == vertex || openEnds.Remove(corner)) continue;
                neighbours.Add(corner);
                openEnds.Add(corner);
            }
        }
    }

    bool TryFold(int vertex, int target)
    {
        if (!KeepsFacing(vertex, target) || !MatchesAll(vertex)) return false;

        foreach (var face in around[vertex])
        {
            face.Witnesses.Clear();
            face.Gone = face.Has(target);
            (face.A, face.B, face.C) = face.Moved(vertex, target);
            if (!face.Gone) around[target].Add(face);
        }
        around[vertex].Clear();
        foreach (int neighbour in neighbours) around[neighbour].RemoveAll(face => face.Gone);
        foreach (var (point, face) in matches) face.Witnesses.Add(point);
        return true;
    }

    /// <summary>Lists the triangles that a fold would leave; false when one of them would turn over or lose its area.</summary>
    bool KeepsFacing(int vertex, int target)
    {
        remaining.Clear();
        foreach (var face in around[vertex])
        {
            if (face.Has(target)) continue;

            var patch = PatchOf(face.Moved(vertex, target));
            if (Vector3.Dot(patch.Facing, PatchOf((face.A, face.B, face.C)).Facing) < LeastAgreement) return false;
            remaining.Add((face, patch));
        }
        return true;
    }

    bool MatchesAll(int vertex)
    {
        matches.Clear();
        if (!Match(points[vertex])) return false;
        foreach (var face in around[vertex])
        {
            foreach (var witness in face.Witnesses)
            {
                if (!Match(witness)) return false;
            }
        }
        return true;
    }

    bool Match(in SurfacePoint point)
    {
        foreach (var (face, patch) in remaining)
        {
            if (!patch.Reaches(point.Position, tolerance.Surface, out var shares)) continue;
            if (!point.LooksLike(SurfacePoint.Blend(points[patch.A], points[patch.B], points[patch.C], shares), tolerance)) continue;
            matches.Add((point, face));
            return true;
        }
        return false;
    }

    Patch PatchOf((int a, int b, int c) corners) => new(points, corners.a, corners.b, corners.c);
}

/*
 * Prepares a sub-mesh for laying out stickers and keeps the result for as long as its mesh lives.
 * GetSurfaceData looks for a finished entry under the mesh and otherwise has Build read the
 * corners, fill in missing normals, weld corners that share a place and list the neighbours of
 * each welded point. Welding lets a walk along edges cross seams where the mesh repeats a corner.
 * The arrays are handed out shared, so callers must only read them.
 */
using System.Runtime.CompilerServices;

namespace Vantor.Car.Decals;

// The welded skin of a sub-mesh, over which stickers are laid out.
public static partial class GeodesicDecalGenerator
{
    /// <summary>
    /// Compared with squared lengths, so it stands for a length of 1e-6.
    /// </summary>
    const float NoDirection = 1e-12f;

    /// <summary>
    /// Holds its meshes weakly: an entry goes with its mesh, even though SurfaceData refers back to
    /// that mesh.
    /// </summary>
    static readonly ConditionalWeakTable<Mesh, List<SurfaceData>> Known = [];

    /// <summary>Built once for a mesh and sub-mesh, shared, and never changed.</summary>
    public sealed class SurfaceData
    {
        public Mesh Mesh;

        /// <summary>Round all corners of the whole mesh.</summary>
        public Bounds RestBounds;
        public int Submesh;

        /// <summary>All corners of the mesh.</summary>
        public Vector3[] Vertices, Normals;
        public Vector4[] UV0;

        /// <summary>Three corners for each triangle of the sub-mesh.</summary>
        public int[] Triangles;

        /// <summary>For each corner the point that all corners at its place share, or -1 if the sub-mesh does not use it.</summary>
        public int[] Weld;
        /// <summary>
        /// Indexed by the points in Weld, not by mesh corners.
        /// </summary>
        public Vector3[] WeldPos, WeldNormal;

        /// <summary>The points that an edge leads to, from each point.</summary>
        public int[][] WeldAdjacency;

        /// <summary>
        /// The number before clamping, by which the entry is found again. Asking for 5 in a mesh of
        /// two sub-meshes stores 5 here and 1 in Submesh.
        /// </summary>
        internal int AskedSubmesh;
    }

    public static SurfaceData? GetSurfaceData(Mesh? mesh, int submesh)
    {
        if (!mesh.IsAlive()) return null;
        var parts = Known.GetOrCreateValue(mesh);
        // Building inside the lock makes a second caller for the same mesh wait and then find the
        // entry, instead of building it twice.
        lock (parts)
        {
            if (parts.Find(part => part.AskedSubmesh == submesh) is { } known) return known;
            parts.Add(Build(mesh, submesh));
            return parts[^1];
        }
    }

    public static void InvalidateCache() => Known.Clear();

    static SurfaceData Build(Mesh mesh, int submesh)
    {
        // The inner Max keeps the upper limit from being -1 for a mesh without sub-meshes, on
        // which Clamp would throw.
        int part = Math.Clamp(submesh, 0, Math.Max(0, mesh.SubMeshes.Length - 1));
        var positions = mesh.ReadPositions();
        var data = new SurfaceData
        {
            Mesh = mesh,
            AskedSubmesh = submesh,
            Submesh = part,
            Vertices = positions,
            Normals = mesh.ReadNormals(),
            UV0 = mesh.Read(VertexChannel.Uv0),
            Triangles = mesh.SubMeshes.Length > 0 ? mesh.ReadIndices(part) : [],
            RestBounds = Bounds.Around(positions),
        };
        if (data.Normals.Length != positions.Length) data.Normals = NormalsOf(positions, mesh.ReadTriangles());
        // Must come after the normals, which it sums, and before the neighbours, which are listed
        // by welded point.
        Weld(data);
        data.WeldAdjacency = NeighboursOf(data);
        return data;
    }

    static Vector3[] NormalsOf(Vector3[] points, int[] corners)
    {
        var normals = new Vector3[points.Length];
        for (int i = 0; i + 2 < corners.Length; i += 3)
        {
            // Left at its full length, which grows with the area, so large triangles pull the
            // shared normal harder.
            Vector3 a = points[corners[i]], face = Vector3.Cross(points[corners[i + 1]] - a, points[corners[i + 2]] - a);
            for (int corner = 0; corner < 3; corner++) normals[corners[i + corner]] += face;
        }
        return Array.ConvertAll(normals, normal => DirectionOf(normal, Vector3.Up));
    }

    static void Weld(SurfaceData data)
    {
        // A ten-thousandth of the largest side: a mesh 4 units long gets cells of 0.0004. The
        // lower limit keeps the division below finite for a mesh without size.
        float cell = Math.Max(1e-4f * data.RestBounds.Size.Largest, 1e-6f);
        var cells = new Dictionary<Int3, int>(data.Triangles.Length / 5);
        List<Vector3> places = [], normals = [];
        data.Weld = new int[data.Vertices.Length];
        Array.Fill(data.Weld, -1);
        foreach (int corner in data.Triangles)
        {
            // A corner used by several triangles adds its normal only once.
            if (data.Weld[corner] >= 0) continue;
            Vector3 place = data.Vertices[corner];
            Int3 key = Int3.Round(place * (1 / cell));
            if (!cells.TryGetValue(key, out int point))
            {
                // The first corner to land in a cell gives the point its place; later ones add
                // only their normals.
                cells[key] = point = places.Count;
                places.Add(place);
                normals.Add(Vector3.Zero);
            }
            data.Weld[corner] = point;
            normals[point] += data.Normals[corner];
        }
        data.WeldPos = [.. places];
        data.WeldNormal = [.. normals.Select(normal => DirectionOf(normal, Vector3.Up))];
    }

    static int[][] NeighboursOf(SurfaceData data)
    {
        const int usual = 8;
        var neighbours = new int[data.WeldPos.Length][];
        var counts = new int[data.WeldPos.Length];
        void Join(int from, int to)
        {
            // By reference, because both the first allocation and Resize put a new array into the
            // table.
            ref int[] list = ref neighbours[from];
            list ??= new int[usual];
            // Both ends of a side can be welded into one point, which must not become its own
            // neighbour.
            if (from == to || list.AsSpan(0, counts[from]).Contains(to)) return;
            if (counts[from] == list.Length) Array.Resize(ref list, 2 * list.Length);
            list[counts[from]++] = to;
        }
        for (int i = 0; i + 2 < data.Triangles.Length; i += 3)
        {
            for (int side = 0; side < 3; side++)
            {
                int from = data.Weld[data.Triangles[i + side]], to = data.Weld[data.Triangles[i + (side + 1) % 3]];
                Join(from, to);
                Join(to, from);
            }
        }
        // Cuts off the spare slots, whose zeros would otherwise read as edges to point 0.
        for (int i = 0; i < neighbours.Length; i++) Array.Resize(ref neighbours[i], counts[i]);
        return neighbours;
    }

    /// <summary>
    /// Normals that cancel out, or a NaN sum, fail the comparison and give the fallback.
    /// </summary>
    static Vector3 DirectionOf(Vector3 sum, Vector3 otherwise) => sum.LengthSquared() > NoDirection ? Vector3.Normalize(sum) : otherwise;
}

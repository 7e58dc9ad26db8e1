/*
 * Turns road samples into collision rings, sector by sector, and joins the rings into one road
 * mesh and one wall mesh. BuildSector fills a SectorCollision from its own samples through Ring
 * and stores a hash of the inputs; Merge then makes the triangles, including those between
 * sectors. A sector can therefore be rebuilt alone, but the meshes change only when Merge runs
 * again. Ring, WallFaces and Merge share one fixed order of points and must change together.
 */
namespace Vantor.Bakery.Levels;

/// <summary>One sector's cross-sections of the collision road and walls.</summary>
public sealed class SectorCollision
{
    /// <summary>
    /// Filled ring after ring: two road points and eight wall points for each.
    /// </summary>
    public Vector3[] road = [], walls = [];
    public int rings;
    public uint hash;
}

/// <summary>Builds what cars drive on and are stopped by: the banked road, and a thin, tall wall along each of its edges.</summary>
public static class CollisionMesher
{
    /// <summary>
    /// Goes into every sector's hash, so raising it changes the hashes even where road and settings
    /// are the same.
    /// </summary>
    public const uint BuildVersion = 1;
    /// <summary>
    /// Must equal what Ring writes: for each of two sides, one road point and four wall points.
    /// </summary>
    public const int RoadVerticesPerRing = 2, WallVerticesPerRing = 8;

    /// <summary>Pairs of ring points: the inner face, the outer face and the top of the left wall, then of the right.</summary>
    static readonly (int a, int b)[] WallFaces = [(1, 0), (2, 3), (3, 1), (4, 5), (7, 6), (5, 7)];

    public static void Build(LevelGeometry g, DriveSettings drive, Mesh road, Mesh walls, MeshBuilder offRoad = null)
    {
        List<SectorCollision> sectors = [.. g.Sectors.Select(_ => new SectorCollision())];
        for (int s = 0; s < sectors.Count; s++) BuildSector(g, s, drive, sectors[s]);
        Merge(sectors, g.Loop, road, walls, offRoad?.Positions, offRoad?.Indices());
    }

    public static void BuildSector(LevelGeometry g, int sector, DriveSettings drive, SectorCollision into)
    {
        OwnSamples(g, sector, out int first, out int count);
        // Arrays of the right length are kept and overwritten; otherwise new ones take their place
        // in the SectorCollision.
        Array.Resize(ref into.road, count * RoadVerticesPerRing);
        Array.Resize(ref into.walls, count * WallVerticesPerRing);
        for (int i = 0; i < count; i++)
            Ring(g.Sample(first + i), drive, into.road, i * RoadVerticesPerRing, into.walls, i * WallVerticesPerRing);
        into.rings = count;
        into.hash = InputHash(g, sector, drive);
    }

    /// <summary>A sector's samples without the one that it shares with the next.</summary>
    public static void OwnSamples(LevelGeometry g, int sector, out int first, out int count)
    {
        g.SectorSamples(sector, out first, out count);
        // The shared sample becomes the next sector's first ring. Two sectors of five samples give
        // 4 + 5 = 9 rings on an open road, where the last sector keeps its end, and 4 + 4 = 8 on a
        // loop.
        if (g.Loop || sector < g.Sectors.Count - 1) count--;
    }

    public static void Ring(in RoadSample s, DriveSettings drive, Vector3[] road, int r, Vector3[] walls, int w)
    {
        // Straight up and down, so the walls stand upright even where the road is banked.
        Vector3 below = Vector3.Down * drive.boundaryWallDepth, above = Vector3.Up * drive.boundaryWallHeight;
        foreach (int side in Sides.Both)
        {
            Vector3 inner = s.position + RoadFrame.Across(s) * (side * (s.Width(side) + drive.boundaryWallOffset));
            Vector3 outer = inner + s.right * (side * drive.boundaryWallThickness);
            road[r++] = inner;
            // The order for each side is inner bottom, inner top, outer bottom, outer top: 0 to 3
            // for the first side and 4 to 7 for the second.
            walls[w++] = inner + below;
            walls[w++] = inner + above;
            walls[w++] = outer + below;
            walls[w++] = outer + above;
        }
    }

    /// <summary>
    /// Whatever Ring's result depends on has to be mixed in here too, or a change to it would leave
    /// the hash as it was.
    /// </summary>
    public static uint InputHash(LevelGeometry g, int sector, DriveSettings drive)
    {
        OwnSamples(g, sector, out int first, out int count);
        uint h = BuildHash.Basis;
        Mix(ref h, BuildVersion);
        Mix(ref h, (uint)count);
        Mix(ref h, drive.boundaryWallOffset, drive.boundaryWallHeight, drive.boundaryWallDepth, drive.boundaryWallThickness);
        for (int i = first; i < first + count; i++)
        {
            ref readonly RoadSample s = ref g.Sample(i);
            Mix(ref h, s.position.X, s.position.Y, s.position.Z, s.right.X, s.right.Y, s.right.Z, s.widthLeft, s.widthRight, s.bank);
        }
        return h;
    }

    /// <summary>Joins the sectors' rings into the level's two meshes. Extra triangles, such as side roads, go into the road.</summary>
    public static void Merge(IReadOnlyList<SectorCollision> sectors, bool loop, Mesh road, Mesh walls,
        IReadOnlyList<Vector3> extraVertices = null, IReadOnlyList<int> extraTriangles = null)
    {
        List<Vector3> roadVertices = [.. sectors.SelectMany(sector => sector.road)];
        List<int> roadTriangles = [], wallTriangles = [];
        int rings = sectors.Sum(sector => sector.rings);
        // A loop has one strip more, from the last ring back to the first: eight rings give eight
        // strips, while nine on an open road also give eight. A single ring gives none.
        for (int i = 0; rings > 1 && i < (loop ? rings : rings - 1); i++)
        {
            int next = (i + 1) % rings, v = i * WallVerticesPerRing, u = next * WallVerticesPerRing;
            Quad(roadTriangles, 2 * i, 2 * i + 1, 2 * next, 2 * next + 1);
            foreach (var (a, b) in WallFaces) Quad(wallTriangles, v + a, v + b, u + a, u + b);
        }
        if (extraVertices != null && extraTriangles != null)
        {
            // The extra indices count from zero, so they move past the ring points: after nine
            // rings, index 0 becomes 18.
            roadTriangles.AddRange(extraTriangles.Select(index => index + rings * RoadVerticesPerRing));
            roadVertices.AddRange(extraVertices);
        }
        Write(road, roadVertices, roadTriangles);
        Write(walls, [.. sectors.SelectMany(sector => sector.walls)], wallTriangles);
    }

    static void Quad(List<int> triangles, int a, int b, int c, int d) => RoadSurfaceMesher.Quad(triangles, a, b, c, d);

    static void Write(Mesh mesh, List<Vector3> vertices, List<int> triangles)
    {
        var builder = new MeshBuilder();
        builder.Positions.AddRange(vertices);
        builder.Indices().AddRange(triangles);
        builder.WriteTo(mesh);
    }

    /// <summary>
    /// Multiplying after each exclusive or makes the result depend on the order of the values.
    /// </summary>
    static void Mix(ref uint h, uint value) => h = (h ^ value) * Fnv.Prime32;

    static void Mix(ref uint h, params ReadOnlySpan<float> values)
    {
        // The exact bits are hashed, with no tolerance, so the smallest change in a value counts.
        foreach (float value in values) Mix(ref h, BitConverter.SingleToUInt32Bits(value));
    }
}

/*
 * Derives a light tyre mesh from a full one by picking a few of its rings and resampling them with
 * fewer segments. Write sorts the full mesh into rings, chooses them for the right wall, the tread
 * and the left wall, and joins each group separately, so wall and tread share no vertices where
 * they meet. The near version has 4 + 2 + 4 rings, the distant one 3 + 2 + 3.
 */
namespace Vantor.Car.Look;

/// <summary>Lighter copies of a tyre for cars on the road: the same walls and tread, without the bore that the rim hides.</summary>
public static class CoarseTire
{
    /// <summary>Places on a wall, from the bead at 0 to the tread at 1.</summary>
    static readonly float[] NearWall = [0, 0.45f, 0.86f, 1], DistantWall = [0, 0.86f, 1];

    public static void WriteNear(Mesh full, Mesh coarse) => Write(full, coarse, NearWall, segments: 24);

    public static void WriteDistant(Mesh full, Mesh coarse) => Write(full, coarse, DistantWall, segments: 16);

    static void Write(Mesh full, Mesh coarse, float[] wall, int segments)
    {
        var all = full.Vertices<TireVertex>().ToArray();
        // Rings lie one after another, each closed by a vertex with U exactly 1. If the first such
        // vertex is at index 24, a ring has 25 vertices.
        var rings = all.Chunk(Array.FindIndex(all, vertex => vertex.U == 1) + 1).ToArray();
        var tread = Array.FindAll(rings, ring => ring[0].TreadMask > 0);
        // Takes the ring whose V is nearest to each place, so a wall with few rings can give the
        // same one twice.
        TireVertex[][] Wall(int side, IEnumerable<float> places) => [.. places.Select(place => rings
            .Where(ring => ring[0] is { TreadMask: 0, Occlusion: 1, V: > 0 } && ring[0].Position.X * side > 0)
            .MinBy(ring => Math.Abs(ring[0].V - place))!)];

        var (vertices, indices, circle) = (new List<TireVertex>(), new List<ushort>(), TireMeshBuilder.Circle(segments));
        // The left wall is reversed, so the rings run on from one bead over the tread to the other
        // and the faces keep their direction.
        foreach (var patch in (TireVertex[][][])[Wall(1, wall), [tread[0], tread[^1]], Wall(-1, Enumerable.Reverse(wall))])
        {
            // Must come before the patch's vertices are added, as the count is then the index of
            // its first one.
            TireMeshBuilder.JoinRings(indices, vertices.Count, patch.Length, segments);
            vertices.AddRange(patch.SelectMany(ring => circle.Select((turn, i) => Resample(ring, turn, (float)i / segments))));
        }
        coarse.SetVertices<TireVertex>(TireVertex.Layout, vertices.ToArray());
        coarse.SetIndices(indices.ToArray());
        coarse.SetSubMeshes(new SubMesh(0, indices.Count));
        coarse.Bounds = full.Bounds;
    }

    /// <summary>
    /// Turns the ring's first vertex round the axle and spreads U evenly between the ring's ends,
    /// so the segment counts need not match.
    /// </summary>
    static TireVertex Resample(TireVertex[] ring, Vector2 turn, float around) => ring[0] with
    {
        Position = TireMeshBuilder.Revolve(ring[0].Position.XY, turn),
        Normal = TireMeshBuilder.Revolve(ring[0].Normal.XY, turn),
        U = float.Lerp(ring[0].U, ring[^1].U, around),
        AtlasU = float.Lerp(ring[0].AtlasU, ring[^1].AtlasU, around),
    };
}

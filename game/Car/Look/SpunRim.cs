/*
 * Builds a simpler mesh for a spinning rim. The constructor splits the triangles into lip and face
 * by their first UV, samples the face along the X axle in rings, and has BuildDisc join a copy of
 * the lip to a disc shaded with each ring's average. Of keeps the result for each mesh in Known,
 * which Prepare fills ahead of use. Spokes and the ripple in the disc's V coordinate preserve how
 * often and how strongly the averaged pattern repeats.
 */
using System.Runtime.CompilerServices;

namespace Vantor.Car.Look;

/// <summary>A spinning rim: its own lip, round a disc that is as bright at each radius as the spokes are on average.</summary>
public sealed class SpunRim
{
    const int Samples = 120, FewestSpokes = 3, MostSpokes = 24;
    const int NearRings = 5, NearSides = 16, DistantRings = 2, DistantSides = 8;
    const int FewestNearTriangles = 160;
    const float GapShade = 0.22f, LitShade = 0.3f, LipOverlap = 1.08f;

    /// <summary>
    /// Does not keep a mesh alive, even though the value refers back to its key through Sharp.
    /// </summary>
    static readonly ConditionalWeakTable<Mesh, SpunRim> Known = [];

    /// <summary>One circle on the face, as seen along the axle.</summary>
    sealed record Ring(float Radius, float Height, float[] Shades);

    readonly Vector3[] positions;
    readonly Vector4[] colours;

    SpunRim(Mesh sharp)
    {
        (Sharp, positions, colours) = (sharp, sharp.ReadPositions(), sharp.Read(VertexChannel.Color));
        var uvs = sharp.Read(VertexChannel.Uv0);
        // A triangle belongs to the lip only if all three corners have U above 0.5. A mesh without
        // UVs has no lip, so it becomes its own disc and Spokes stays 0.
        var triangles = sharp.ReadTriangles().Chunk(3).ToLookup(corners => corners.All(i => i < uvs.Length && uvs[i].X > 0.5f));
        int[] lip = [.. triangles[true].SelectMany(corners => corners)];
        if (lip.Length == 0)
        {
            Disc = sharp;
            return;
        }

        bool isNear = sharp.TriangleCount >= FewestNearTriangles;
        int count = isNear ? NearRings : DistantRings;
        Vector3 seat = lip.Select(i => positions[i]).MinBy(RadiusOf);
        // Five rings are sampled at 0.92, 0.6975, 0.475, 0.2525 and 0.03 of the seat's radius.
        Ring[] rings = [.. Enumerable.Range(0, count).Select(i =>
            Scan([.. triangles[false]], RadiusOf(seat) * float.Lerp(0.92f, 0.03f, i / (count - 1f)), seat.X))];
        // Changes only the shape, after the scan: the outer ring now overlaps the lip and the
        // inner one closes at the hub, but both keep their sampled shades.
        rings[0] = rings[0] with { Radius = RadiusOf(seat) * LipOverlap, Height = seat.X };
        rings[^1] = rings[^1] with { Radius = 0 };
        Spokes = Enumerable.Range(FewestSpokes, MostSpokes - FewestSpokes + 1).MaxBy(spokes => rings.Sum(ring => Ripple(ring, spokes)));
        Disc = BuildDisc(lip, rings, isNear ? NearSides : DistantSides);
    }

    public Mesh Sharp { get; }
    public Mesh Disc { get; }

    /// <summary>How often the face's strongest pattern comes round.</summary>
    public int Spokes { get; }

    public static SpunRim Of(Mesh rim) => Known.GetValue(rim, static sharp => new SpunRim(sharp));

    /// <summary>Does the work while a car is being dressed, and not in the frame in which it first comes near.</summary>
    public static void Prepare(IEnumerable<Mesh> rims)
    {
        foreach (var rim in rims) Of(rim);
    }

    static float RadiusOf(Vector3 point) => point.WithX(0).Length();

    static Vector3 Around(float height, float radius, float turns) =>
        new(height, radius * float.CosPi(2 * turns), radius * float.SinPi(2 * turns));

    /// <summary>
    /// The strength of one Fourier term: shades of 0.5 + 0.2 cos(5a) give 0.2 for five spokes and
    /// almost 0 for other counts.
    /// </summary>
    static float Ripple(Ring ring, int spokes) =>
        2f / Samples * ring.Shades.Select((shade, i) => Around(0, shade, (float)i * spokes / Samples)).Aggregate(Vector3.Add).Length();

    Ring Scan(int[][] triangles, float radius, float usualHeight)
    {
        var hits = Enumerable.Range(0, Samples).Select(i => Topmost(triangles, Around(0, radius, (i + 0.3f) / Samples))).ToArray();
        // Misses have shade 0 and so don't count. The nullable cast makes Max return null when
        // nothing is lit, where it would otherwise throw.
        float height = hits.Where(hit => hit.Shade > LitShade).Max(hit => (float?)hit.Height) ?? usualHeight;
        // The floor also keeps the average above zero, and BuildDisc divides by it.
        return new Ring(radius, height, [.. hits.Select(hit => Math.Max(hit.Shade, GapShade))]);
    }

    (float Height, float Shade) Topmost(int[][] triangles, Vector3 place)
    {
        (float Height, float Shade) top = (float.MinValue, 0);
        foreach (int[] corners in triangles)
        {
            Vector3 a = positions[corners[0]] - place, b = positions[corners[1]] - place, c = positions[corners[2]] - place;
            // Doubled areas seen along the axle, used as weights: 1, 1 and 2 with heights 0.1, 0.1
            // and 0.2 give 0.15. A triangle that faces away has negative ones and is skipped.
            var areas = new Vector3(b.Y * c.Z - b.Z * c.Y, c.Y * a.Z - c.Z * a.Y, a.Y * b.Z - a.Z * b.Y);
            if (!Vector3.GreaterThanAll(areas, Vector3.Zero)) continue;
            float height = Vector3.Dot(areas, new Vector3(a.X, b.X, c.X)) / Vector3.Sum(areas);
            if (height > top.Height) top = (height, colours[corners[0]].Y);
        }
        return top;
    }

    Mesh BuildDisc(int[] lip, Ring[] rings, int sides)
    {
        var disc = new MeshBuilder();
        var (normals, kept) = (Sharp.ReadNormals(), new Dictionary<int, int>());
        foreach (int i in lip.Distinct()) kept[i] = disc.AddVertex(positions[i], normals[i], Vector2.UnitX, (Color)colours[i]);
        disc.Indices().AddRange(lip.Select(i => kept[i]));

        int AddRing(float height, float radius, Vector2 normal, float shade, float ripple)
        {
            for (float i = 0; i < sides; i++)
            {
                var colour = new Color(new Vector3(shade), 1);
                disc.AddVertex(Around(height, radius, i / sides), Around(normal.X, normal.Y, i / sides), new Vector2(0, ripple), colour);
            }
            return disc.VertexCount - sides;
        }

        // The disc is shaded as a shallow bowl, which gives it the fan of light that a spinning wheel has.
        int[] starts = [.. rings.Select(ring => AddRing(ring.Height, ring.Radius, Vector2.FromAngle(-7 * ring.Radius),
            ring.Shades.Average(), Math.Min(Ripple(ring, Spokes) / ring.Shades.Average(), 1)))];
        int back = AddRing(Sharp.Bounds.Min.X, LipOverlap, Vector2.Left, GapShade / 4, 0);
        for (int i = 0; i < sides; i++)
        {
            int next = (i + 1) % sides;
            // Zip stops at the shorter list, so the hub ring gets no quads. With two rings there
            // are none, and the fan below fills the disc.
            foreach (var (outer, inner) in starts.Zip(starts[1..^1])) disc.AddQuad(outer + i, outer + next, inner + next, inner + i);
            disc.AddTriangle(starts[^2] + i, starts[^2] + next, starts[^1]);
            // The back is a fan from its own first vertex, so it starts at the third and is wound
            // the other way: 14 triangles for 16 sides.
            if (i >= 2) disc.AddTriangle(back, back + i, back + i - 1);
        }
        return disc.ToMesh("Spun " + Sharp.Name);
    }
}

/*
 * Prepares a model for bending by cutting its triangles at evenly spaced planes along z. Slice
 * takes the pieces one by one: a triangle that lies flat in the start or end plane goes whole into
 * a cap list, and any other is clipped to each slab in turn and added to the body as a fan. All
 * pieces write into one Output, and their index lists point into its vertices. The lists of body
 * and caps stay in step with the model's pieces, with an empty entry where a piece has none.
 */
namespace Vantor.Bakery.Levels;

/// <summary>
/// Cuts a model into slabs across its length, which runs along z, so that it can be bent; and sets its flat end faces apart, which are
/// only wanted where a row of such models ends.
/// </summary>
public static class MeshSlice
{
    /// <summary>
    /// The tolerance is how far a corner may lie from the end plane. The facing is the least z of
    /// the unit normal, which allows a lean of about 26 degrees.
    /// </summary>
    const float CapTolerance = 0.001f, LeastFacing = 0.9f;

    /// <summary>No vertex is shared. Each list of triangles has one entry for each piece of the model.</summary>
    public sealed record Sliced(
        Vector3[] vertices, Vector3[] normals, Vector2[] uv, Color32[] colors, int[][] body, int[][] startCap, int[][] endCap);

    /// <summary>
    /// The colour stays in floats so that cuts can blend it; Output rounds it to bytes at the end.
    /// </summary>
    readonly record struct V(Vector3 Position, Vector3 Normal, Vector2 Uv, Vector4 Color);

    sealed class Output
    {
        public readonly List<Vector3> positions = [], normals = [];
        public readonly List<Vector2> uvs = [];
        public readonly List<Color32> colors = [];

        public int Add(in V vertex)
        {
            positions.Add(vertex.Position);
            // Blending two normals in a cut shortens them, so the length is restored here.
            normals.Add(vertex.Normal.Normalized());
            uvs.Add(vertex.Uv);
            colors.Add((Color)vertex.Color);
            return positions.Count - 1;
        }
    }

    /// <param name="clip">Cuts the model off above this z; infinite for a whole one.</param>
    public static Sliced Slice(ModelCache.Flat flat, int slabs, float zMin, float zMax, float clip = float.PositiveInfinity)
    {
        slabs = Math.Max(1, slabs);
        // The slabs divide what the clip leaves: from 0 to 4 with a clip at 3, three slabs meet at
        // 1 and 2 and end at 3. The end face is then cut away, and NaN makes each comparison with
        // its plane fail.
        float height = MathF.Min(clip, zMax) - zMin, endPlane = clip < zMax ? float.NaN : zMax;
        var output = new Output();
        List<int[]> bodies = [], startCaps = [], endCaps = [];
        List<V> polygon = [];
        foreach (int[] piece in flat.pieces)
        {
            List<int> body = [], startCap = [], endCap = [];
            for (int i = 0; i + 2 < piece.Length; i += 3)
            {
                V a = Read(flat, piece[i]), b = Read(flat, piece[i + 1]), c = Read(flat, piece[i + 2]);
                // A cap lies at a single z, so bending cannot call for cuts in it.
                if (CapOf(a, b, c, zMin, endPlane) is { } isStart)
                {
                    (isStart ? startCap : endCap).AddRange(output.Add(a), output.Add(b), output.Add(c));
                    continue;
                }
                for (int slab = 0; slab < slabs; slab++)
                {
                    // The first slab is open below, and the last open above unless clipped, so
                    // that points slightly outside the range are not lost.
                    float low = slab == 0 ? float.NegativeInfinity : zMin + height * slab / slabs;
                    // The same formula as the next slab's low, so that neighbours meet in exactly
                    // the same plane.
                    float high = slab < slabs - 1 ? zMin + height * (slab + 1) / slabs : clip < zMax ? clip : float.PositiveInfinity;
                    polygon.Clear();
                    polygon.AddRange(a, b, c);
                    Clip(ref polygon, low, above: true);
                    Clip(ref polygon, high, above: false);
                    // The triangle does not reach into this slab.
                    if (polygon.Count < 3) continue;
                    int first = output.positions.Count;
                    foreach (V vertex in polygon) output.Add(vertex);
                    // Four corners give 0, 1, 2 and 0, 2, 3. A fan is enough because a clipped
                    // triangle stays convex, and it keeps the winding.
                    for (int k = 2; k < polygon.Count; k++) body.AddRange(first, first + k - 1, first + k);
                }
            }
            bodies.Add([.. body]);
            startCaps.Add([.. startCap]);
            endCaps.Add([.. endCap]);
        }
        return new Sliced([.. output.positions], [.. output.normals], [.. output.uvs], [.. output.colors], [.. bodies], [.. startCaps],
            [.. endCaps]);
    }

    static V Read(ModelCache.Flat flat, int i) =>
        new(flat.vertices[i], flat.normals[i], flat.uv[i], flat.colors == null ? Vector4.One : (Vector4)(Color)flat.colors[i]);

    /// <summary>True for a face of the start, false for one of the end, none for all others.</summary>
    static bool? CapOf(in V a, in V b, in V c, float start, float end)
    {
        Vector3 face = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
        // A triangle with next to no area has no usable normal and stays with the body.
        if (face.LengthSquared() < 1e-12f || MathF.Abs(face.Normalized().Z) < LeastFacing) return null;
        if (LiesAt(a, b, c, start)) return true;
        return LiesAt(a, b, c, end) ? false : null;
    }

    static bool LiesAt(in V a, in V b, in V c, float z) => MathF.Abs(a.Position.Z - z) <= CapTolerance
        && MathF.Abs(b.Position.Z - z) <= CapTolerance && MathF.Abs(c.Position.Z - z) <= CapTolerance;

    /// <summary>
    /// Walks round the polygon, keeps the corners inside and adds a point where an edge crosses the
    /// plane, so the order holds. Corners at z 0, 0 and 2 cut at 1 leave a triangle above and a
    /// quad below.
    /// </summary>
    static void Clip(ref List<V> polygon, float plane, bool above)
    {
        if (float.IsInfinity(plane)) return;
        bool Inside(in V vertex) => above ? vertex.Position.Z >= plane : vertex.Position.Z <= plane;
        List<V> kept = [];
        for (int i = 0; i < polygon.Count; i++)
        {
            V here = polygon[i], next = polygon[(i + 1) % polygon.Count];
            if (Inside(here)) kept.Add(here);
            if (Inside(here) != Inside(next)) kept.Add(Cut(here, next, plane));
        }
        polygon = kept;
    }

    /// <summary>
    /// Needs ends on opposite sides of the plane, as Clip ensures, or the division could be by
    /// zero. From z 1 to 3 a plane at 2.5 gives 0.75.
    /// </summary>
    static V Cut(in V a, in V b, float z)
    {
        float t = Maths.Clamp01((z - a.Position.Z) / (b.Position.Z - a.Position.Z));
        return new(Vector3.Lerp(a.Position, b.Position, t), Vector3.Lerp(a.Normal, b.Normal, t), Vector2.Lerp(a.Uv, b.Uv, t),
            Vector4.Lerp(a.Color, b.Color, t));
    }
}

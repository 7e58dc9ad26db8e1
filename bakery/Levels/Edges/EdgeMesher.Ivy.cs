/*
 * Grows ivy along the top of a wall. Ivy steps through jittered slots, drops those in gaps or near
 * a wall's falling ends, and hands the rest to GrowCrown, which derives a clump's sizes from a key
 * made of its position and side. Crown builds the clump as a fan of ten outline points, and Vine
 * adds a strip with two leaves for some of them. All vertices pass through IvyVert, which sets the
 * normals and shader data. Fan computes its indices, so a centre must be followed directly by its
 * outline.
 */
namespace Vantor.Bakery.Levels;

// Clumps of ivy that spill over the top of a wall, some with a vine that hangs down its face.
public sealed partial class EdgeMesher
{
    const float CrownNormalWall = 0.6f, CrownNormalSkyBase = 0.5f, CrownNormalSkyTip = 1.2f;

    /// <summary>Beyond the last leaf, so that no straight outline of a clump is seen.</summary>
    const float ClumpEdge = 1.35f;

    static Vector2 CrownTiling => SkinLeafTiling;

    // How far out towards the free end of the leaves each point lies.
    static readonly float[] CrownClumpTip = [0.05f, 0.2f, 1f, 0.55f, 0.95f, 0.55f, 1f, 0.2f, 0.05f, 0f];
    /// <summary>
    /// In the order of Leaf's points: centre, stem, one side, tip, other side.
    /// </summary>
    static readonly float[] LeafTipShare = [0.35f, 0f, 0.5f, 1f, 0.5f];
    /// <summary>
    /// Two entries for each of the vine's three rows, from top to end.
    /// </summary>
    static readonly float[] VineTip = [0.3f, 0.3f, 0.55f, 0.55f, 0.9f, 0.9f];

    void Ivy(in EdgeSpans.Span span, int side)
    {
        const int perCrown = 7919;
        float spacing = style.crownSpacing, jitter = MathF.Max(style.reachJitter, 0);
        if (style.ivy == null || spacing < 0.5f) return;

        // The two sides start at different phases, so their clumps do not stand in step across the
        // road.
        float phase = side < 0 ? 0.7f : 1.45f;
        // The extra slot at both ends catches clumps that the jitter moves into the range.
        int first = Maths.FloorToInt((MathF.Max(span.start, run.Start) - phase) / spacing) - 1;
        int last = Maths.CeilToInt((MathF.Min(span.end, run.End) - phase) / spacing) + 1;
        for (int k = first; k <= last; k++)
        {
            uint seed = unchecked((uint)(k * perCrown + (side < 0 ? 4001 : 108730)));
            float along = phase + spacing * k + (jitter > 0 ? (Hash01(seed) - 0.5f) * jitter * 0.8f * spacing : 0);
            if (!Owns(along) || along < span.start || along > span.end) continue;

            // A clump lies level: at a wall's ends, where its top falls to the ground, it would stick out into the air.
            if (!SkinAllowed(span, side, along - spacing / 2) || !SkinAllowed(span, side, along + spacing / 2)) continue;

            // The key comes from the place, in cells of about 6 cm, and not from the slot number:
            // 10 m falls in cell 171. All the random sizes below are offsets of this key.
            uint key = unchecked((uint)((int)MathF.Floor(along * 17.17f) + (side < 0 ? 0 : 92821)));
            if (style.gapChance > 0 && Hash01(key + 2244) < style.gapChance) continue;
            GrowCrown(WallAt(span, side, along), At(along), side, key);
        }
    }

    void GrowCrown(WallRow row, in Station s, int side, uint key)
    {
        const float proud = 0.025f;
        float r0 = Hash01(key + 1337), r1 = Hash01(key + 1438), r2 = Hash01(key + 1644), jitter = MathF.Max(style.reachJitter, 0);
        // The direction down the leaning face: for each metre that it falls, it comes wallBatter
        // metres towards the road.
        Vector3 down = (Vector3.Down * row.height - s.Out(side) * (row.height * style.wallBatter)).Normalized();
        float width = style.crownSpacing * Maths.Lerp(0.84f, 0.98f, r0), skirt = Maths.Lerp(0.16f, 0.34f, r2);
        // With a jitter of 0.5 the skirt is scaled by 0.7 to 1.8, so the lower edges of a row of
        // clumps do not line up.
        if (jitter > 0) skirt *= Maths.Lerp(1 - 0.6f * jitter, 1 + 1.6f * jitter, Hash01(key + 2638));
        // With three variants a hash of 0.7 gives shape 2; the upper limit catches a hash of
        // exactly 1.
        int shape = style.shapeVariants < 2 ? 0 : Math.Min(style.shapeVariants - 1, (int)(Hash01(key + 2038) * style.shapeVariants));

        Vector3 centre = row.top + row.normal * proud;
        Crown(centre, s.forward, down, row.normal, width, Maths.Lerp(0.3f, 0.52f, r1), skirt, r0, r1, r2, shape);
        // With a vineChance of 0.3 a vine needs r2 above 0.7. The same number sets the skirt, so
        // vines tend to hang from clumps with deep ones.
        if (r2 <= 1 - style.vineChance) return;
        Vector3 top = centre + s.forward * ((r0 - 0.5f) * width * 0.5f) + down * (skirt * 0.45f);
        // At most 0.78 of the wall's height, so that the vine ends above the ground: on a 2 m wall
        // it is no longer than 1.56 m.
        Vine(top, s.forward, down, row.normal, Maths.Lerp(0.13f, 0.21f, r0), MathF.Min(row.height * 0.78f, Maths.Lerp(1.05f, 2.65f, r1)), r1);
    }

    /// <summary>A fan whose outline runs from a skirt on the wall over its lobes and down to the skirt again.</summary>
    void Crown(Vector3 c, Vector3 along, Vector3 down, Vector3 normal, float width, float crown, float skirt, float r0, float r1, float r2, int shape)
    {
        var (near, middle, far, shoulder, offset) = Lobes(crown, r0, r1, r2, shape);
        Vector3 length = along * width, up = -down * crown, hang = down * skirt;
        float secondShoulder = shape == 0 ? 0.52f : shoulder;
        // The order is that of CrownClumpTip, entry for entry: start, rise, near lobe, dip, middle
        // lobe, dip, far lobe, fall, end, skirt. A point added here needs an entry there.
        Vector3[] points =
        [
            c - length / 2 + hang * 0.38f,
            c - length * 0.48f + up * 0.1f,
            c - length * Maths.Lerp(0.29f, 0.36f, r1) - down * near,
            c - length * Maths.Lerp(0.13f, 0.2f, r2) - down * (shoulder * MathF.Min(near, middle)),
            c + length * (offset + Maths.Lerp(-0.07f, 0.07f, r0)) - down * middle,
            c + length * Maths.Lerp(0.12f, 0.2f, r1) - down * (secondShoulder * MathF.Min(middle, far)),
            c + length * Maths.Lerp(0.29f, 0.36f, r0) - down * far,
            c + length * 0.48f + up * 0.12f,
            c + length / 2 + hang * 0.42f,
            c + length * ((r1 - 0.5f) * 0.12f) + hang,
        ];
        int first = builder.VertexCount;
        // The centre keeps an edge value of 0 and the outline gets ClumpEdge, so the leaves thin
        // out from the inside towards the rim.
        IvyVert(c, normal, 0);
        for (int i = 0; i < points.Length; i++) IvyVert(points[i], normal, CrownClumpTip[i], ClumpEdge);
        Fan(first, points.Length, normal);
        if (r2 <= 0.66f) return;

        Vector3 axis = (along * Maths.Lerp(-0.62f, 0.62f, r0) - down).Normalized();
        Leaf(c + length * Maths.Lerp(-0.24f, 0.25f, r1) + up * 0.48f, axis, normal, crown * 0.92f, width * 0.22f, 0.25f, 1);
    }

    /// <summary>The heights of a crown's three lobes, how deep it dips between them, and how far its middle is off centre.</summary>
    static (float Near, float Middle, float Far, float Shoulder, float Offset) Lobes(float crown, float r0, float r1, float r2, int shape)
    {
        // One tall lobe between two low ones: a crown of 0.4 gives a middle of 0.58 to 0.74 and
        // sides of at most 0.28. Shape 1 is a low, nearly even hedge with shallow dips, and the
        // rest have three lobes of like height.
        if (shape == 2)
        {
            return (Maths.Lerp(0.22f, 0.7f, r1) * crown, Maths.Lerp(1.45f, 1.85f, r0) * crown, Maths.Lerp(0.18f, 0.66f, r2) * crown, 0.3f,
                Maths.Lerp(0.02f, 0.04f, r2) * (r1 < 0.5f ? -1 : 1));
        }
        if (shape == 1)
        {
            float low = Maths.Lerp(0.3f, 0.48f, r1) * crown;
            return (low * Maths.Lerp(0.7f, 1.05f, r2), low * Maths.Lerp(0.95f, 1.15f, r0), low * Maths.Lerp(0.65f, 1, r0), 0.9f, 0);
        }
        float near = Maths.Lerp(0.48f, 0.96f, r0) * crown, middle = Maths.Lerp(0.58f, 1.02f, r2) * crown;
        // At the ends of r2's range one lobe is cut down, which breaks up the evenness of the
        // common shape.
        if (r2 < 0.22f) middle *= 0.52f;
        else if (r2 > 0.82f) near *= 0.55f;
        return (near, middle, Maths.Lerp(0.46f, 0.94f, r1) * crown, 0.5f, 0);
    }

    void Vine(Vector3 top, Vector3 along, Vector3 down, Vector3 normal, float width, float length, float variation)
    {
        // The sway is 0 at a variation of 0.5; at 1 a vine 0.2 wide moves 0.31 along the wall. The
        // end swings back by 0.42 of it, which bends the vine.
        Vector3 sway = along * (width * (variation - 0.5f) * 3.1f);
        Vector3 middle = top + down * (length * 0.46f) + sway, end = top + down * length - sway * 0.42f;
        int first = builder.VertexCount;
        (Vector3 Point, float Share)[] rows = [(top, 1), (middle, 0.72f), (end, 0.18f)];
        // Half of i is the row and its remainder the side: i = 3 is the right edge of the middle
        // row, at 0.72 of the width.
        for (int i = 0; i < VineTip.Length; i++)
            IvyVert(rows[i / 2].Point + along * (width / 2 * rows[i / 2].Share * (i % 2 * 2 - 1)), normal, VineTip[i]);
        // Six vertices in strip order make four triangles whose winding alternates, hence the
        // normal given to Tri.
        for (int i = 0; i < 4; i++) Tri(Sub.Ivy, first + i, first + i + 1, first + i + 2, normal);

        Leaf(top + (middle - top) * 0.72f - along * (width * 0.45f), -along * 0.88f - down * 0.22f, normal, width * 2.9f, width * 1.65f, 0.45f, 0.85f);
        Leaf(middle + (end - middle) * 0.58f + along * (width * 0.42f), along * 0.88f - down * 0.16f, normal, width * 2.65f, width * 1.55f, 0.55f, 0.95f);
    }

    void Leaf(Vector3 centre, Vector3 axis, Vector3 normal, float length, float width, float tipBase, float tipTop)
    {
        Vector3 x = axis.Normalized() * length, y = Vector3.Cross(normal, x).Normalized() * (width / 2), waist = centre - x * 0.02f;
        // 0.43 behind the centre and 0.57 before it add up to the full length.
        Vector3[] points = [centre, centre - x * 0.43f, waist - y, centre + x * 0.57f, waist + y];
        int first = builder.VertexCount;
        for (int i = 0; i < points.Length; i++) IvyVert(points[i], normal, tipBase + (tipTop - tipBase) * LeafTipShare[i], i == 0 ? 0 : ClumpEdge);
        Fan(first, points.Length - 1, normal);
    }

    void Fan(int centre, int outline, Vector3 normal)
    {
        for (int i = 0; i < outline; i++) Tri(Sub.Ivy, centre, centre + 1 + i, centre + 1 + (i + 1) % outline, normal);
    }

    /// <summary>Leaves lean towards the sky, the more so the further out they are.</summary>
    /// <param name="edge">Towards where it is 1 or more, the shader thins out the leaves.</param>
    void IvyVert(Vector3 p, Vector3 faceNormal, float tip, float edge = 0)
    {
        // On an upright wall the normal rises from about 40 degrees above the horizontal at tip 0
        // to about 63 at tip 1.
        Vector3 normal = (faceNormal * CrownNormalWall + Vector3.Up * Maths.Lerp(CrownNormalSkyBase, CrownNormalSkyTip, tip)).Normalized();
        // The texture is projected from world positions along the wall's main direction, so it
        // runs on from one clump to the next.
        float across = MathF.Abs(faceNormal.X) > MathF.Abs(faceNormal.Z) ? p.Z : p.X;
        Vert(p, normal, default, new(edge, 0), uv3: new(across * CrownTiling.X, p.Y * CrownTiling.Y, 1, 1 + tip));
    }
}

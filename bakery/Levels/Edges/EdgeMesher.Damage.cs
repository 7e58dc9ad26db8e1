/*
 * Scatters stain and crack decals over a wall span. Damage walks a grid of slots along the road,
 * and a hash of slot and side settles whether a slot is used and where in it the decal lies. Decal
 * draws the kind, size, height and mirroring from further offsets of the same seed, then lays one
 * quad just in front of the face. Since the seed does not depend on the run, neighbouring runs
 * agree on every decal, and Owns picks the one that builds it.
 */
namespace Vantor.Bakery.Levels;

// Stains and cracks on the faces of walls.
public sealed partial class EdgeMesher
{
    const float DamageTileInset = 0.01f;        // inside a tile of the 2 x 2 atlas
    const float DecalOffset = 0.01f;            // in front of the face

    /// <summary>For each kind: the least height and its range, the least width and its range.</summary>
    static readonly Vector4[] DamageSizes = [new(2.5f, 2.5f, 0.8f, 0.8f), new(1.2f, 1.4f, 1.2f, 1.4f), new(0.5f, 0.6f, 0.5f, 0.6f), new(1.4f, 1.4f, 1.8f, 1.8f)];

    void Damage(in EdgeSpans.Span span, int side)
    {
        if (style.damage == null || style.damageChance <= 0) return;
        float spacing = MathF.Max(style.damageSpacing, 1);
        // A decal may lie up to 0.4 of the spacing from its slot, so one more slot is tried at
        // both ends.
        int first = Maths.FloorToInt(MathF.Max(span.start, run.Start) / spacing) - 1, last = Maths.CeilToInt(MathF.Min(span.end, run.End) / spacing) + 1;
        for (int k = first; k <= last; k++)
        {
            uint seed = unchecked((uint)(k * 73856093 ^ (side * 19349663 + 5)));
            if (Hash01(seed) > style.damageChance) continue;
            float along = spacing * k + spacing * (Hash01(seed + 1) - 0.5f) * 0.8f;
            bool inSpan = along >= span.start && along <= span.end && spans.Weight(span, along) >= 0.94f;
            if (inSpan && Owns(along)) Decal(span, side, along, seed);
        }
    }

    void Decal(in EdgeSpans.Span span, int side, float along, uint seed)
    {
        // The remainder keeps a hash of exactly 1 inside the table.
        int kind = (int)(Hash01(seed + 2) * 4) % 4;
        Vector4 size = DamageSizes[kind];
        WallRow middle = WallAt(span, side, along);
        if (middle.faceLength < 0.5f) return;

        // Metres become a share of the face's length here: 1 m on a 4 m face gives a half height
        // of 0.125.
        float halfHeight = MathF.Min(0.7f, (size.X + size.Y * Hash01(seed + 4)) / middle.faceLength) / 2;
        // The centre's range shrinks as the decal grows, which keeps it between 0.04 and 0.78 of
        // the way up the face.
        float halfWidth = (size.Z + size.W * Hash01(seed + 3)) / 2, centre = halfHeight + 0.04f + Hash01(seed + 5) * (0.74f - 2 * halfHeight);
        float low = MathF.Max(centre - halfHeight, 0.02f), high = MathF.Min(centre + halfHeight, 0.9f);
        // The low bit of the kind picks the column and the high bit the row, so kind 1 has its
        // tile at (0.5, 0).
        Vector2 tile = new Vector2(kind & 1, kind >> 1) / 2, near = tile + new Vector2(DamageTileInset), far = tile + new Vector2(0.5f - DamageTileInset);
        bool mirrored = Hash01(seed + 6) > 0.5f;
        WallRow a = WallAt(span, side, along - halfWidth), b = WallAt(span, side, along + halfWidth);
        float ua = mirrored ? far.X : near.X, ub = mirrored ? near.X : far.X;
        Quad(Sub.Damage, DecalVert(a, low, new(ua, near.Y)), DecalVert(b, low, new(ub, near.Y)), DecalVert(a, high, new(ua, far.Y)),
            DecalVert(b, high, new(ub, far.Y)), middle.normal);
    }

    int DecalVert(WallRow row, float up, Vector2 mask) => Vert(Vector3.LerpClamped(row.foot, row.top, up) + row.normal * DecalOffset, row.normal,
        default, new(0, SkinMarker), uv3: new(mask.X, mask.Y, 0, 0));
}

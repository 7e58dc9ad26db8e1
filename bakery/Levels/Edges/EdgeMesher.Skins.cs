namespace Vantor.Bakery.Levels;

// The skin of leaves that hangs over the top of a wall, and the strip of shade under its ragged edge.
public sealed partial class EdgeMesher
{
    const float SkinOffset = 0.02f, ContactOffset = 0.01f;      // in front of the face
    const float TallestCrest = 0.5f;                            // above the wall, or its crown would show as a white line over the leaves
    const float LongestTongue = 0.8f;                           // before a skin's free edge the shader thins out its leaves
    const float SkinMarker = -2f;                               // in uv1.y of the shade strip
    const float SkinRevealScale = 0.31f, SkinEdgeNoise = 0.244f;
    const float LeastSkin = 0.012f, MostSkin = 0.95f;           // shares of the face
    static readonly Vector2 SkinLeafTiling = new(0.82f, 1.15f);

    int skinCount, contactCount;

    bool HasContactStrip => style.damage != null && style.contactWidth > 0;

    public static float ValueNoise(float x, uint salt)
    {
        int cell = Maths.FloorToInt(x);
        return Maths.SmoothStep(Lattice(cell, salt), Lattice(cell + 1, salt), x - cell);
    }

    static float Lattice(int cell, uint salt) => Hash01((uint)cell * 0x9E3779B1 ^ salt * 0x85EBCA77);

    void Skin(in EdgeSpans.Span span, int side)
    {
        float from = MathF.Max(span.start, run.Start), to = MathF.Min(span.end, run.End);
        if (style.ivy == null || style.skinCascade <= 0 || to - from < Hair) return;

        // Wherever the wall bends too: inside a bend the leaves would otherwise run behind the stones.
        float step = MathF.Max(style.skinStep, 0.25f), last = float.MinValue;
        List<float> rows = SpanCuts(span);
        for (int k = Maths.CeilToInt(from / step); k * step < to; k++) rows.Add(k * step);
        int previous = -1;
        foreach (float along in rows.Order())
        {
            if (along <= last + Hair) continue;

            // A skin that ends in the middle of a wall draws up to its top there.
            bool goesOn = SkinAllowed(span, side, along - step) && SkinAllowed(span, side, along + step);
            float depth = goesOn ? SkinDepth(along, side) : LeastSkin;
            int row = SkinAllowed(span, side, along) ? SkinRow(WallAt(span, side, along), along, depth) : -1;
            if (previous >= 0 && row >= 0) JoinSkin(previous, row);
            (previous, last) = (row, along);
        }
    }

    /// <summary>Not at a wall's ends, nor where it climbs to a gallery's roof.</summary>
    bool SkinAllowed(in EdgeSpans.Span span, int side, float along) =>
        spans.Weight(span, along) >= 0.94f
        && StructureSpans.MinWall(side, along) <= 0
        && EdgeSpans.EndDistance(span, along) >= style.ivyEndMargin
        && !StructureSpans.Covered(side, along, style.ivyEndMargin);

    /// <summary>The skin's crest above the wall, its top and its bottom, then those of the shade strip.</summary>
    int SkinRow(WallRow wall, float along, float depth)
    {
        float crest = MathF.Min(TallestCrest, depth * wall.faceLength);
        int first = SkinVert(0, crest, 1);
        float edge = 1 - wall.faceLength * depth / LongestTongue;
        SkinVert(0, 0, MathF.Max(edge, 0));
        SkinVert(0, 0, edge);
        SkinVert(depth, 0, 1);
        if (!HasContactStrip) return first;

        ContactVert(depth, 1);
        ContactVert(depth + style.contactWidth, 0);
        return first;

        Vector3 OnFace(float down, float proud) => Vector3.LerpClamped(wall.top, wall.foot, down) + wall.normal * proud;

        int SkinVert(float down, float above, float nearEdge)
        {
            var leaves = new Vector2(along, wall.faceLength * (1 - down) + above) * SkinLeafTiling * style.uvTiling;
            return Vert(OnFace(down, SkinOffset) + Vector3.Up * above, wall.normal, default, new(nearEdge, 0), uv3: new(leaves, 1, 0));
        }

        void ContactVert(float down, float ramp) =>
            Vert(OnFace(down, ContactOffset), wall.normal, default, new(0, SkinMarker), uv3: new(0.5f, 0.5f, ramp, 1));
    }

    void JoinSkin(int previous, int row)
    {
        foreach (int strip in (int[])[0, 2])
            Quad(Sub.Ivy, previous + strip + 1, previous + strip, row + strip + 1, row + strip, builder.Normals[row]);
        skinCount += 4;
        if (!HasContactStrip) return;

        Join(Sub.Damage, previous + 4, row + 4, builder.Normals[row]);
        contactCount += 2;
    }

    /// <summary>The share of the face that leaves cover: a ragged fringe, with cascades where slow noise runs high.</summary>
    float SkinDepth(float along, int side)
    {
        float x = (side < 0 ? 0 : 57.31f) + along * style.uvTiling * SkinRevealScale;
        float coarse = ValueNoise(x * 0.58f, 241), medium = ValueNoise(x * 1.53f + 11.71f, 181), fine = ValueNoise(x * 4.61f + 29.37f, 137);
        float reveal = Maths.Clamp01((0.68f * coarse + 0.32f * medium - 0.5f) * 3.1f + 0.5f);
        float edge = Maths.Clamp01(0.5f + 0.55f * (coarse - 0.5f) + 0.8f * (medium - 0.5f) + 0.7f * (fine - 0.5f));
        float fringe = MathF.Max(LeastSkin, style.skinTop * Maths.Lerp(0.4f, 1.1f, coarse) + (edge - 0.5f) * SkinEdgeNoise * 1.4f);
        if (reveal < style.skinThreshold) return MathF.Min(fringe, MostSkin);

        float strength = Maths.Clamp01((reveal - style.skinThreshold) / MathF.Max(1 - style.skinThreshold, 0.001f));
        float fall = (medium - 0.5f) * 0.12f + fine * fine * fine * 0.28f + strength * 0.82f;
        float cascade = Maths.Lerp(fringe + 0.04f + 0.08f * medium, style.skinCascade * Maths.Lerp(0.66f, 1, coarse), fall);
        return Maths.Clamp(cascade, MathF.Min(fringe, MostSkin), MostSkin);
    }
}

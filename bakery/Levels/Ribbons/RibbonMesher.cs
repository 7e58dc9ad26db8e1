using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>Builds the forest's edge on one side of a sector: for each layer a row of textured columns that stand on the ground.</summary>
public sealed partial class RibbonMesher
{
    public const uint BuildVersion = 8;
    public const float MinTextureScale = 0.1f;

    /// <summary>In metres along the road: from where on it shrinks towards a tight bend, water or a steep slope.</summary>
    const float ShrinkReach = 36f;

    /// <summary>In metres, as in the ribbon's shader.</summary>
    public const float DeepestSink = 64f;

    /// <summary>Inner layers are dropped where they have gathered this far.</summary>
    public const float FullyGathered = 0.999f;

    struct Col
    {
        public Vector2 foot, inward;
        public float height, scale;

        /// <summary>How much higher the ribbon would have to be to stay in view from the road.</summary>
        public float rise;
        public float u, ground, bottom, top;

        /// <summary>Which way it faces.</summary>
        public Vector2 facing;
        public Color32 c;
        public RibbonStyle next;
        public bool gathered, skip, shrunk;
    }

    readonly LevelGeometry g;
    readonly RibbonStyle style;
    readonly RibbonLook[] looks;
    readonly Color shade;
    readonly int first, count, side;
    readonly List<Col> Cols = new(64);
    int layer;

    RibbonMesher(LevelGeometry g, RibbonStyle style, int sector, int side, RibbonLook[] looks)
    {
        this.g = g;
        this.style = style;
        this.side = side;
        this.looks = looks;
        shade = style.ShadeMultiplier;
        g.SectorSamples(sector, out first, out count);
    }

    bool Outermost => layer == g.Settings.ribbonLayers;

    /// <summary>
    /// The three arrays hold one entry a layer: where its texture starts, how fast it runs, and (filled here) where it ends.
    /// Looks, one a sample, and the list that receives each sub-mesh's material may be missing.
    /// </summary>
    public static void Build(LevelGeometry g, RibbonStyle style, int sector, int side, float[] uStart, float[] uScale, float[] uEnd,
        Mesh mesh, RibbonLook[] looks = null, List<Material> materials = null)
    {
        var mesher = new RibbonMesher(g, style, sector, side, looks);
        for (int k = 0; k < g.Settings.ribbonLayers; k++)
        {
            mesher.layer = k + 1;
            uEnd[k] = mesher.RaiseColumns(uStart[k], uScale[k]);
            mesher.Emit();
        }
        mesher.Write(mesh, materials);
    }

    /// <summary>Where a layer stands at a sample; inner layers wander a little.</summary>
    public static Vector2 Foot(LevelGeometry g, RibbonStyle style, int i, int side, int layer)
    {
        float x = g.RibbonFootLateral(i, side, layer);
        Vector2 plain = g.Sample(i).Beside(side, x);
        if (layer == g.Settings.ribbonLayers || style.lateralJitter <= 0f) return plain;

        float freedom = 1f - g.Gather(i, side);
        float nearest = g.Clear(i, side) + 1f, farthest = g.Edge(i, side) - 2f * freedom;
        if (nearest >= farthest) return plain;
        float noise = Noise(plain, style.lateralPatchLength, side + 13 * layer + style.seed + 101);
        return g.Sample(i).Beside(side, Math.Clamp(x + freedom * style.lateralJitter * (2f * noise - 1f), nearest, farthest));
    }

    /// <summary>A shrunk ribbon shows smaller trees, not squashed ones.</summary>
    static float TextureScale(float scale) => MathF.Max(MinTextureScale, scale);

    /// <summary>From 0 to 1, how large its trees are at a sample. They shrink towards a shore, the inside of a tight bend and a steep slope.</summary>
    public static float Scale(LevelGeometry g, int i, int side)
    {
        float room = RoomAt(g, i, side);
        foreach (int direction in new[] { -1, 1 })
        {
            int at = i;
            for (float walked = 0f; walked < ShrinkReach;)
            {
                int next = g.Wrap(at + direction);
                if (next == at) break;
                walked += g.Step(at, next);
                at = next;
                room = MathF.Min(room, RoomAt(g, at, side) + walked / ShrinkReach);
            }
        }
        return g.Sample(i).RibbonScale(side) * room;
    }

    /// <summary>
    /// 0 in water, where the forest's edge would turn on the spot and stand as a pillar, and where its trees would lean with a steep slope;
    /// 1 where it bends gently on even ground.
    /// </summary>
    static float RoomAt(LevelGeometry g, int i, int side)
    {
        int before = g.Wrap(i - 1), after = g.Wrap(i + 1);
        if (RibbonGap.In(side, outer: true, g.Sample(before).Beside(side, g.Edge(before, side)), g.Sample(after).Beside(side, g.Edge(after, side))))
            return 0f;

        float turn = MathF.Abs(RoadFrame.Turn(g.Sample(before).forward, g.Sample(after).forward));
        float gentle = Maths.SmoothRamp(5f, 14f, Vector2.Distance(g.WallPlan(before, side), g.WallPlan(after, side)) / MathF.Max(turn, 0.001f));
        return gentle * (1f - Maths.SmoothRamp(0.4f, 1f, RibbonFeet.Steepness(i, side)));
    }

    /// <summary>The metres of texture that a layer takes over a sector.</summary>
    public static float LayerLength(LevelGeometry g, RibbonStyle style, int sector, int side, int layer)
    {
        g.SectorSamples(sector, out int first, out int count);
        float length = 0f;
        Vector2 previous = Foot(g, style, first, side, layer);
        for (int j = 1; j < count; j++)
        {
            int i = g.Wrap(first + j);
            Vector2 foot = Foot(g, style, i, side, layer);
            length += Vector2.Distance(previous, foot) / TextureScale(Scale(g, i, side));
            previous = foot;
        }
        return length;
    }

    /// <summary>Smooth value noise from 0 to 1 on cells of a size.</summary>
    public static float Noise(Vector2 p, float size, int seed)
    {
        p /= MathF.Max(0.01f, size);
        int x = Maths.FloorToInt(p.X), y = Maths.FloorToInt(p.Y);
        float near = Maths.SmoothStep(Lattice(x, y, seed), Lattice(x + 1, y, seed), p.X - x);
        float far = Maths.SmoothStep(Lattice(x, y + 1, seed), Lattice(x + 1, y + 1, seed), p.X - x);
        return Maths.SmoothStep(near, far, p.Y - y);
    }

    public static float Lattice(int x, int y, int seed)
    {
        uint h = (uint)(x * 374761393 + y * 668265263 + seed * 144269504);
        h = (h ^ h >> 13) * 1274126177;
        return ((h & 0xFFFFFF) ^ h >> 16) / (float)0xFFFFFF;
    }

    static RibbonLook LookAt(RibbonLook[] looks, int j, RibbonStyle style) =>
        j < looks?.Length && looks[j].from != null ? looks[j] with { to = looks[j].to ?? looks[j].from } : RibbonLook.Plain(style);

    static float LateralOf(Vector2 foot, in RoadSample sample, int side) => Vector2.Dot(foot - sample.Plan, sample.right.XZ) * side;

    static float GiantScale(in RibbonLook look, in RoadSample sample, int side, Vector2 foot) =>
        look.stands.BandScale(foot.X, foot.Y, LateralOf(foot, sample, side) - sample.Width(side));

    /// <summary>Fills the layer's columns and returns where its texture ends.</summary>
    float RaiseColumns(float u, float uScale)
    {
        Cols.Clear();
        for (int j = 0; j < count; j++)
        {
            Col col = ColumnAt(j);
            col.shrunk = col.scale < 1f;
            if (j > 0)
            {
                u += Vector2.Distance(col.foot, Cols[^1].foot) * uScale / TextureScale(col.scale);
                col.skip = col.gathered && Cols[^1].gathered;
                col.shrunk |= Cols[^1].scale < 1f;
            }
            Cols.Add(col with { u = u });
        }
        return u;
    }

    Col ColumnAt(int j)
    {
        int i = g.Wrap(first + j), layers = g.Settings.ribbonLayers;
        ref readonly RoadSample sample = ref g.Sample(i);
        RibbonLook look = LookAt(looks, j, style);
        float blend = Maths.SmoothStep(look.t), scale = Scale(g, i, side);
        Vector2 foot = Foot(g, style, i, side, layer);
        float height = Height(look, blend, foot) * GiantScale(look, sample, side, foot);
        float lateral = LateralOf(foot, sample, side);
        if (!TerrainMesher.FootHeight(j, side, lateral, out float ground)) ground = sample.position.Y;
        Vector2 run = Foot(g, style, g.Wrap(i + 1), side, layer) - Foot(g, style, g.Wrap(i - 1), side, layer);

        // Layers change to a new look one after another, from the road outward.
        float changeAt = layers == 1 ? 0.5f : (layer - 1f) / (layers - 1);
        return new Col
        {
            foot = foot,
            inward = sample.right.XZ * -side,
            height = height * scale,
            scale = scale,
            rise = scale * scale * scale * MathF.Max(0f, sample.position.Y - ground - height / 2f),
            bottom = ground - scale * style.burial,
            top = ground + scale * height,
            ground = ground,
            facing = side * run.Normalized().Perpendicular,
            c = Tint(look, blend, foot),
            next = look.t < changeAt ? look.from : look.to,
            gathered = !Outermost && g.Gather(i, side) >= FullyGathered,
        };
    }

    float Height(in RibbonLook look, float blend, Vector2 foot)
    {
        if (Outermost) return Maths.Lerp(look.from.outerHeight, look.to.outerHeight, blend);
        Vector2 range = Vector2.Lerp(look.from.height, look.to.height, blend);
        return Maths.Lerp(range.X, range.Y, Noise(foot, style.heightPatchLength, style.seed + 3 * side + 7 * layer));
    }

    Color32 Tint(in RibbonLook look, float blend, Vector2 foot)
    {
        Color darkest = Color.Lerp(look.from.tintMin, look.to.tintMin, blend);
        Color brightest = Color.Lerp(look.from.tintMax, look.to.tintMax, blend);
        float noise = Noise(foot, 2f * style.heightPatchLength, style.seed + 5 * side + 29 + layer);
        return (Color.Lerp(darkest, brightest, noise) * shade).WithAlpha(1f);
    }
}

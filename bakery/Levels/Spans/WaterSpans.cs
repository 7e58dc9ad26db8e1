using System.Runtime.InteropServices;
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>The level's lakes and rivers as outlines in plan, and the buildings that must stay dry.</summary>
public static class WaterSpans
{
    public const float BuildingClear = 1f, KeepReach = 30f, Overlap = 0.6f;

    /// <summary>Further than this from a body's box, the distance to the box stands for the distance to its shore.</summary>
    public const float ExactReach = 16f;

    /// <summary>So wide are the banks of a lake in a valley far below.</summary>
    public const float DistantReach = 240f;

    const uint BodyTag = 0x57415452, GapTag = 0x47415057;

    public struct Body
    {
        public int index, kind;
        public float level, shoreWidth, depth, deepAfter, keepFromRoad;
        public bool carve, still, distant;

        /// <summary>Its run of <see cref="Points"/>.</summary>
        public int first, count;
        public Vector2 min, max;
    }

    sealed class State
    {
        public readonly List<Body> all = [];
        public readonly List<Vector2> points = [];
        public readonly List<FrontageSpans.Footprint> keep = [];
        public int kinds, version;
    }

    public static List<Body> All => Level.all;
    public static List<Vector2> Points => Level.points;
    public static List<FrontageSpans.Footprint> Keep => Level.keep;
    public static ref int Kinds => ref Level.kinds;

    /// <summary>Rises whenever the lists are emptied.</summary>
    public static int Version => Level.version;

    static State Level => LevelScope.State<State>();

    public static void Clear()
    {
        All.Clear();
        Points.Clear();
        Keep.Clear();
        Kinds = 0;
        Level.version++;
    }

    public static float SegmentDistanceSq(Vector2 p, Vector2 a, Vector2 b) => PlanShapes.SegmentDistanceSq(p, a, b);

    /// <summary>Distance to the body's shore: positive in the water.</summary>
    public static float Inside(in Body b, Vector2 p)
    {
        Vector2 beyondBox = Vector2.Max(b.min - p, p - b.max);
        float reach = b.distant ? DistantReach : ExactReach;
        if (beyondBox.X > reach || beyondBox.Y > reach) return -Vector2.Max(beyondBox, Vector2.Zero).Length();
        float toShore = MathF.Sqrt(PlanShapes.OutlineDistanceSq(Outline(b), p));
        return PlanShapes.Contains(Outline(b), p) ? toShore : -toShore;
    }

    /// <summary>The body in which a point lies deepest, or to which it is nearest; false only when the level has no water.</summary>
    public static bool At(Vector2 p, out int body, out float inside)
    {
        (body, inside) = (-1, float.NegativeInfinity);
        for (int i = 0; i < All.Count; i++)
        {
            float depth = Inside(All[i], p);
            if (depth > inside) (body, inside) = (i, depth);
        }
        return body >= 0;
    }

    public static bool Overlaps(int i, Vector2 lo, Vector2 hi) =>
        Vector2.LessThanOrEqualAll(All[i].min, hi) && Vector2.GreaterThanOrEqualAll(All[i].max, lo);

    /// <summary>Both points lie in one and the same body.</summary>
    public static bool Covers(Vector2 a, Vector2 b)
    {
        foreach (Body body in All)
        {
            if (Inside(body, a) > 0f && Inside(body, b) > 0f) return true;
        }
        return false;
    }

    public static bool InBuilding(Vector2 p, float margin)
    {
        foreach (FrontageSpans.Footprint footprint in Keep)
        {
            if (footprint.Beyond(p) < margin) return true;
        }
        return false;
    }

    public static float Area(int i)
    {
        ReadOnlySpan<Vector2> outline = Outline(All[i]);
        float twice = 0f;
        for (int k = 0, j = outline.Length - 1; k < outline.Length; j = k++) twice += outline[j].PerpDot(outline[k]);
        return MathF.Abs(twice) / 2f;
    }

    /// <summary>Folds the bodies that overlap a plan box, and the buildings in them, into an input hash.</summary>
    public static void Mix(ref uint h, Vector2 lo, Vector2 hi)
    {
        for (int i = 0; i < All.Count; i++)
        {
            if (!Overlaps(i, lo, hi)) continue;
            Body body = All[i];
            MixU(ref h, BodyTag);
            MixU(ref h, body.kind);
            MixF(ref h, body.level, body.shoreWidth, body.depth, body.deepAfter, body.keepFromRoad);
            MixU(ref h, (body.carve ? 1 : 0) + (body.still ? 2 : 0));
            foreach (Vector2 point in Outline(body)) MixF(ref h, point);
            MixKept(ref h, Vector2.Max(body.min, lo), Vector2.Min(body.max, hi));
        }
    }

    /// <summary>Adds the outlines that overlap a plan box to a ribbon's gap hash.</summary>
    public static uint GapHash(uint h, Vector2 lo, Vector2 hi)
    {
        for (int i = 0; i < All.Count; i++)
        {
            if (!Overlaps(i, lo, hi)) continue;
            if (h == 0) h = Basis;
            MixU(ref h, GapTag);
            foreach (Vector2 point in Outline(All[i])) MixF(ref h, point);
        }
        return h;
    }

    static void MixKept(ref uint h, Vector2 lo, Vector2 hi)
    {
        foreach (FrontageSpans.Footprint footprint in Keep)
        {
            var reach = new Vector2(1.5f * MathF.Max(footprint.halfX, footprint.halfZ) + BuildingClear);
            if (Vector2.Clamp(footprint.centre, lo - reach, hi + reach) == footprint.centre) footprint.Mix(ref h);
        }
    }

    static ReadOnlySpan<Vector2> Outline(in Body b) => CollectionsMarshal.AsSpan(Points).Slice(b.first, b.count);
}

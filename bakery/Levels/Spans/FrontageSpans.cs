using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>What lines the road in a town: a gutter, a paved strip, yards and buildings, broken by the mouths of driveways.</summary>
public static partial class FrontageSpans
{
    const uint FrontTag = 0x46524E00, MouthTag = 0x4D545800, FootprintTag = 0x46505400, GutterTag = 0x47555400;

    public enum Kind : byte { None, Gutter, Paved, Yard, Building }

    public struct Front
    {
        public int pad, junction, side;
        public float start, end;
        public int profile;                 // 1-based
        public float yardBare, yardDepth;
        public float gutter, pavedEnd;      // where these bands end, from the road's edge
        public int pavedColumns;
        public bool yards;
        public uint id;
        public int firstMouth, mouthCount;
    }

    /// <summary>A building's rectangle in plan.</summary>
    public struct Footprint
    {
        public int building;
        public Vector2 centre, axisX, axisZ;
        public float halfX, halfZ, alongMin, alongMax;
        public int side;

        /// <summary>How far a point lies outside the rectangle along its worse axis; negative inside.</summary>
        public readonly float Beyond(Vector2 plan) =>
            MathF.Max(MathF.Abs(Vector2.Dot(plan - centre, axisX)) - halfX, MathF.Abs(Vector2.Dot(plan - centre, axisZ)) - halfZ);

        public readonly void Mix(ref uint h) => MixF(ref h, centre.X, centre.Y, axisX.X, axisX.Y, halfX, halfZ);
    }

    public struct Lot
    {
        public int front, building;
        public float start, end;
    }

    sealed class State
    {
        public readonly List<Front> all = [];
        public readonly List<Footprint> footprints = [];
        public readonly List<Lot> lots = [];
        public readonly List<Mouth> mouths = [];
        public float lap;
    }

    public static List<Front> All => Level.all;
    public static List<Footprint> Footprints => Level.footprints;
    public static List<Lot> Lots => Level.lots;
    public static List<Mouth> Mouths => Level.mouths;
    public static ref float Lap => ref Level.lap;

    static State Level => LevelScope.State<State>();

    public static void Clear()
    {
        All.Clear();
        Footprints.Clear();
        Lots.Clear();
        Mouths.Clear();
        Lap = 0f;
    }

    public static float Near(float a, float near) => Laps.Near(a, near, Lap);

    public static float Local(in Front f, float a) => Near(a, (f.start + f.end) / 2f);

    /// <summary>What lies at a plan point that is a lateral distance from the road's edge, in a front that reaches back that far.</summary>
    public static Kind KindAt(int front, Vector2 plan, float lateral, float back)
    {
        if (front < 0 || front >= All.Count || lateral > back || lateral < 0f) return Kind.None;
        if (InsideAny(plan, 0f) >= 0) return Kind.Building;

        Front f = All[front];
        if (InMouth(f, plan, out bool onGutter)) return onGutter ? Kind.Gutter : Kind.None;
        if (lateral < f.gutter) return Kind.Gutter;
        if (lateral < f.pavedEnd) return Kind.Paved;
        return f.yards ? Kind.Yard : Kind.None;
    }

    /// <summary>The first footprint that holds the point when grown on every side; -1 for none.</summary>
    public static int InsideAny(Vector2 plan, float grow)
    {
        List<Footprint> footprints = Footprints;
        for (int i = 0; i < footprints.Count; i++)
        {
            if (Inside(footprints[i], plan, grow)) return i;
        }
        return -1;
    }

    public static bool Inside(in Footprint fp, Vector2 plan, float grow) => fp.Beyond(plan) <= grow;

    public static int GutterPieces(in Front f) => f.mouthCount + 1;

    /// <summary>A run of gutter between two mouths; empty when it does not end after its start.</summary>
    public static void GutterPiece(in Front f, int k, out float s, out float e)
    {
        s = k > 0 ? MathF.Max(f.start, Mouths[f.firstMouth + k - 1].ahead) : f.start;
        e = k < f.mouthCount ? MathF.Min(f.end, Mouths[f.firstMouth + k].behind) : f.end;
    }

    /// <summary>1 along a town's gutters, fading to 0 over a blend length beyond their ends.</summary>
    public static float GutterWeight(int side, float a, float blend)
    {
        float weight = 0f;
        foreach (Front front in All)
        {
            if (front.side != side || front.gutter <= 0f) continue;
            float local = Local(front, a);
            for (int k = 0; k < GutterPieces(front); k++)
            {
                GutterPiece(front, k, out float start, out float end);
                if (end <= start) continue;
                float outside = MathF.Max(start - local, local - end);
                if (outside <= 0f) return 1f;
                if (outside < blend) weight = MathF.Max(weight, Maths.SmoothStep(1f - outside / MathF.Max(blend, 0.01f)));
            }
        }
        return weight;
    }

    /// <summary>Folds the fronts and footprints near a range into an input hash.</summary>
    public static void Mix(ref uint h, float a0, float a1, float reach)
    {
        float lo = a0 - reach, hi = a1 + reach;
        foreach (Front front in All)
        {
            var (start, end) = Laps.Beside(front.start, front.end, a0, a1, Lap);
            if (end < lo || start > hi) continue;
            MixU(ref h, FrontTag);
            MixU(ref h, front.side + 2);
            MixU(ref h, front.profile);
            MixU(ref h, front.id);
            MixF(ref h, MathF.Max(start, lo), MathF.Min(end, hi), front.yardBare, front.yardDepth);
            foreach (Mouth mouth in MouthsOf(front)) MixMouth(ref h, mouth);
        }
        foreach (Footprint footprint in Footprints)
        {
            var (start, end) = Laps.Beside(footprint.alongMin, footprint.alongMax, a0, a1, Lap);
            if (end < lo || start > hi) continue;
            MixU(ref h, FootprintTag);
            footprint.Mix(ref h);
        }
    }

    /// <summary>Folds only the gutters near a range, for meshers that see nothing else of a town.</summary>
    public static void MixGutters(ref uint h, float a0, float a1, float reach)
    {
        foreach (Front front in All)
        {
            for (int k = 0; front.gutter > 0f && k < GutterPieces(front); k++)
            {
                GutterPiece(front, k, out float s, out float e);
                var (start, end) = Laps.Beside(s, e, a0, a1, Lap);
                if (e <= s || end < a0 - reach || start > a1 + reach) continue;
                MixU(ref h, GutterTag);
                MixU(ref h, front.side + 2);
                MixF(ref h, MathF.Max(start, a0 - reach), MathF.Min(end, a1 + reach), front.gutter);
            }
        }
    }

    static void MixMouth(ref uint h, in Mouth mouth)
    {
        MixU(ref h, (uint)mouth.join + MouthTag);
        MixF(ref h, mouth.behind, mouth.ahead, mouth.returnBehind, mouth.returnAhead);
        MixU(ref h, mouth.outline.Length);
        foreach (Vector3 point in mouth.outline) MixF(ref h, point);
    }
}

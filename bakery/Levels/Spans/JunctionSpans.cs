namespace Vantor.Bakery.Levels;

/// <summary>Where side roads and plain mouths open the road's edges.</summary>
public static partial class JunctionSpans
{
    public const float PaintBreakMargin = 0.3f;
    public const float MergeGap = 6f;           // openings closer than this become one
    public const float PushRamp = 2.5f;
    public const float RibbonClearance = 1.2f, RibbonReach = 30f;

    public struct Opening
    {
        public int side;

        /// <summary>On a loop the end may lie beyond the lap.</summary>
        public float start, end;
    }

    sealed class State
    {
        public readonly List<Span> all = [];
        public readonly List<Opening> openings = [];
        public float lap;
    }

    public static List<Span> All => Level.all;
    public static List<Opening> Openings => Level.openings;
    public static ref float Lap => ref Level.lap;

    static State Level => LevelScope.State<State>();

    public static void Clear()
    {
        All.Clear();
        Openings.Clear();
        Lap = 0f;
    }

    public static float Near(float a, float near) => Laps.Near(a, near, Lap);

    public static bool Inside(float a, float s, float e) => Laps.Inside(a, s, e, Lap);

    public static float SegmentDistanceSq(Vector2 p, Vector2 a, Vector2 b) => PlanShapes.SegmentDistanceSq(p, a, b);

    /// <summary>Turns the junctions into merged openings; to be run after the last change to <see cref="All"/>.</summary>
    public static void FinishOpenings()
    {
        Openings.Clear();
        foreach (int side in Sides.Both)
        {
            List<Opening> openings = [.. All.Where(span => span.side == side).Select(OpeningOf).OrderBy(opening => opening.start)];
            while (MergeOnePair(openings)) continue;
            Openings.AddRange(openings);
        }
    }

    public static Opening OpeningOf(Span span) => span.kind == JunctionKind.SideRoad
        ? new Opening { side = span.side, start = span.station - span.behind - span.margin, end = span.station + span.ahead + span.margin }
        : new Opening { side = span.side, start = span.station, end = span.end };

    public static bool Open(int side, float a)
    {
        foreach (Opening opening in Openings)
        {
            if (opening.side == side && Inside(a, opening.start, opening.end)) return true;
        }
        return false;
    }

    /// <summary>Appends the ends of openings that lie inside (a0, a1).</summary>
    public static void Breaks(float a0, float a1, List<float> into)
    {
        foreach (Opening opening in Openings)
        {
            var (start, end) = Laps.Beside(opening.start, opening.end, a0, a1, Lap);
            StructureSpans.AddBreak(into, a0, a1, start, Lap);
            StructureSpans.AddBreak(into, a0, a1, end, Lap);
        }
    }

    /// <summary>The pieces of [a0, a1] in which a side's edge line is painted: it breaks for side roads.</summary>
    public static void LinePieces(int side, float a0, float a1, List<Vector2> pieces)
    {
        pieces.Clear();
        pieces.Add(new Vector2(a0, a1));
        foreach (Span span in All)
        {
            if (!span.IsSideRoadOn(side)) continue;
            float station = Near(span.station, (a0 + a1) / 2f);
            Laps.CutOut(pieces, station - span.behind - PaintBreakMargin, station + span.ahead + PaintBreakMargin);
        }
        Laps.SortPieces(pieces);
    }

    /// <summary>1 across the mouth of a side road, where the asphalt shows no rim, and falling to 0 beside it.</summary>
    public static float EdgePush(int side, float a)
    {
        float push = 0f;
        foreach (Span span in All)
        {
            if (!span.IsSideRoadOn(side)) continue;
            float station = Near(span.station, a);
            float outside = MathF.Max(station - span.behind - a, a - station - span.ahead);
            push = MathF.Max(push, MathF.Min(1f, 1f - outside / PushRamp));
        }
        return push;
    }

    /// <summary>Whether this is the one sector that builds the junction's own meshes.</summary>
    public static bool Owns(in Span s, float sectorStart, float sectorEnd) => Inside(s.station, sectorStart, sectorEnd);

    /// <summary>Whether the plan segment from a to b would stand in the way of a side road.</summary>
    public static bool InRibbonGap(int side, Vector2 a, Vector2 b)
    {
        foreach (Span span in All)
        {
            if (!span.IsSideRoadOn(side) || span.path == null) continue;
            float reach =
                Vector2.Distance(a, b) + span.width + span.length + MathF.Max(span.flareAhead, span.flareBehind) + RibbonClearance;
            if (Vector2.Distance(span.mouth.XZ, a) > reach) continue;
            for (int k = 0; k < span.path.Length; k++)
            {
                float t = MathF.Min(span.length, k * PathStep);
                float clearance = MathF.Max(span.HalfAhead(t), span.HalfBehind(t)) + RibbonClearance;
                if (SegmentDistanceSq(span.path[k].XZ, a, b) < clearance * clearance) return true;
            }
        }
        return false;
    }

    static bool MergeOnePair(List<Opening> openings)
    {
        for (int i = 0; i < openings.Count; i++)
        {
            for (int j = 0; j < openings.Count; j++)
            {
                float start = Near(openings[j].start, openings[i].end);
                if (i == j || start < openings[i].start - 0.001f || start > openings[i].end + MergeGap) continue;
                openings[i] = openings[i] with { end = MathF.Max(openings[i].end, openings[j].end + (start - openings[j].start)) };
                openings.RemoveAt(j);
                return true;
            }
        }
        return false;
    }
}

using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>Where the level's tunnels, bridges and galleries lie along the road, and what they force on its edges.</summary>
public static class StructureSpans
{
    /// <summary>A gallery's edges begin this far before it; the wall opposite then ramps away over <see cref="WallRamp"/>.</summary>
    public const float GalleryLead = 3f, WallRamp = 6f;

    const float BreakTolerance = 0.001f, RampStep = 0.5f;

    public struct Span
    {
        public StructureKind kind;
        public float start, end;
        public int side;
        public float girderDepth, depth;
        public int piers, nameplate, lamps;
        public uint nameHash;
        public float riverBed, riverBank, riverDepth, riverWater, riverAngle, riverOffset;

        public readonly float OuterStart(float portal) => kind == StructureKind.Tunnel ? start - portal : start;

        public readonly float OuterEnd(float portal) => kind == StructureKind.Tunnel ? end + portal : end;
    }

    sealed class State
    {
        public readonly List<Span> all = [];
        public float portalDepth = 3f, lap, galleryWall = 6.15f;
    }

    public static List<Span> All => Level.all;
    public static ref float PortalDepth => ref Level.portalDepth;
    public static ref float Lap => ref Level.lap;
    public static ref float GalleryWall => ref Level.galleryWall;

    static State Level => LevelScope.State<State>();

    public static void Clear()
    {
        All.Clear();
        Lap = 0f;
    }

    public static float Near(float a, float near) => Laps.Near(a, near, Lap);

    public static bool Inside(float a, float s, float e) => Laps.Inside(a, s, e, Lap);

    /// <summary>How far beyond its ends a structure takes over the road's edges.</summary>
    public static float Lead(in Span span) => span.kind switch
    {
        StructureKind.Tunnel => PortalDepth,
        StructureKind.Gallery => GalleryLead,
        _ => 0f,
    };

    /// <summary>The edge kind at a distance: the one given, unless a structure forces its own.</summary>
    public static int Kind(int kind, int side, float a)
    {
        foreach (Span span in All)
        {
            if (!Inside(a, span.start - Lead(span), span.end + Lead(span))) continue;
            return (int)(span.kind switch
            {
                StructureKind.Tunnel => EdgeKind.Tunnel,
                StructureKind.Bridge => EdgeKind.Bridge,
                _ => span.side == side ? EdgeKind.Rail : EdgeKind.Wall,
            });
        }
        return kind;
    }

    /// <summary>The wall height that a gallery needs on the side opposite its own to rest its roof on.</summary>
    public static float MinWall(int side, float a)
    {
        float height = 0f;
        foreach (Span span in All)
        {
            if (span.kind != StructureKind.Gallery || span.side == side) continue;
            float local = Near(a, (span.start + span.end) / 2f);
            float beyond = MathF.Max(span.start - local, local - span.end) - GalleryLead;
            height = MathF.Max(height, GalleryWall * Maths.SmoothStep(1f - beyond / WallRamp));
        }
        return height;
    }

    /// <summary>Under a tunnel or a gallery, which cover both sides alike.</summary>
    public static bool Covered(int side, float a, float margin)
    {
        foreach (Span span in All)
        {
            if (span.kind == StructureKind.Bridge) continue;
            if (Inside(a, span.OuterStart(PortalDepth) - margin, span.OuterEnd(PortalDepth) + margin)) return true;
        }
        return false;
    }

    /// <summary>Appends, unsorted, the distances inside (a0, a1) at which structures need a station.</summary>
    public static void Breaks(float a0, float a1, List<float> into)
    {
        foreach (Span span in All)
        {
            var (start, end) = Laps.Beside(span.start, span.end, a0, a1, Lap);
            float ramp = span.kind == StructureKind.Gallery ? WallRamp : 0f;
            for (float beyond = 0f; beyond <= ramp; beyond += RampStep)
            {
                AddBreak(into, a0, a1, start - Lead(span) - beyond, Lap);
                AddBreak(into, a0, a1, end + Lead(span) + beyond, Lap);
            }
        }
    }

    public static void AddBreak(List<float> into, float a0, float a1, float a, float lap)
    {
        int laps = lap > 0f ? 1 : 0;
        for (int k = -laps; k <= laps; k++)
        {
            float at = a + k * lap;
            if (at > a0 + BreakTolerance && at < a1 - BreakTolerance) into.Add(at);
        }
    }

    /// <summary>
    /// Inserts the breaks of structures and junction openings into a run of stations and gives each station the kinds
    /// that hold up to the next. Returns the new count; the arrays may be longer.
    /// </summary>
    public static int Apply(int n, float[] along, int[] kindL, int[] kindR, out float[] outAlong, out int[] outL, out int[] outR)
    {
        List<float> breaks = [];
        if (n > 1)
        {
            Breaks(along[0], along[n - 1], breaks);
            JunctionSpans.Breaks(along[0], along[n - 1], breaks);
            breaks.Sort();
        }
        (outAlong, outL, outR) = (new float[n + breaks.Count], new int[n + breaks.Count], new int[n + breaks.Count]);

        int count = 0;
        for (int j = 0, next = 0; j < n; j++)
        {
            (outAlong[count], outL[count], outR[count]) = (along[j], kindL[j], kindR[j]);
            count++;
            for (; next < breaks.Count && (j == n - 1 || breaks[next] < along[j + 1]); next++)
            {
                if (breaks[next] - outAlong[count - 1] <= BreakTolerance) continue;
                (outAlong[count], outL[count], outR[count]) = (breaks[next], kindL[j], kindR[j]);
                count++;
            }
        }
        for (int k = 0; k < count; k++)
        {
            float middle = k + 1 < count ? (outAlong[k] + outAlong[k + 1]) / 2f : outAlong[k] + 0.01f;
            outL[k] = ForcedKind(outL[k], Sides.Left, middle);
            outR[k] = ForcedKind(outR[k], Sides.Right, middle);
        }
        return count;
    }

    /// <summary>The edge kind after junction openings and structures have had their say; structures win.</summary>
    public static int ForcedKind(int kind, int side, float a) => Kind(JunctionSpans.Open(side, a) ? (int)EdgeKind.Entrance : kind, side, a);

    /// <summary>Folds the structures near a range into an input hash.</summary>
    public static void Mix(ref uint h, float a0, float a1, float reach)
    {
        reach += PortalDepth + GalleryLead + WallRamp;
        foreach (Span span in All)
        {
            var (start, end) = Laps.Beside(span.start, span.end, a0, a1, Lap);
            if (end < a0 - reach || start > a1 + reach) continue;
            MixF(ref h, span.start, span.end);
            MixU(ref h, (int)span.kind + 1);
            MixU(ref h, span.side + 2);
            MixF(ref h, span.girderDepth, span.depth);
            MixU(ref h, span.piers);
            MixU(ref h, span.nameplate);
            MixU(ref h, span.lamps);
            MixU(ref h, span.nameHash);
        }
        MixF(ref h, PortalDepth, GalleryWall);
    }
}

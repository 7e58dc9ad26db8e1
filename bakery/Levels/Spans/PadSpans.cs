using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>The flat areas beside the road, lay-bys and forecourts, that the ground is shaped around.</summary>
public static class PadSpans
{
    /// <summary>Metres that a pad reaches beyond its range, and over which it levels out.</summary>
    public const float Blend = 4f;
    public const float ForestMargin = 1f;

    const uint HashTag = 0x50414400;

    /// <summary>Why a pad is less deep than wished.</summary>
    public enum Clamp : byte { None, Structure, ForestEdge }

    public struct Pad
    {
        public int junction, side;
        public float start, end, depth, heightOffset;

        /// <summary>The pad lies level at <see cref="levelY"/> instead of following the road's grade.</summary>
        public bool level;
        public float levelY;
    }

    sealed class State
    {
        public readonly List<Pad> all = [];
        public float lap;
    }

    public static List<Pad> All => LevelScope.State<State>().all;
    public static ref float Lap => ref LevelScope.State<State>().lap;

    public static void Clear()
    {
        All.Clear();
        Lap = 0f;
    }

    public static float Near(float a, float near) => Laps.Near(a, near, Lap);

    public static float Local(in Pad p, float a) => Near(a, (p.start + p.end) / 2f);

    /// <summary>How far a distance lies outside the pad's range; negative inside.</summary>
    public static float Outside(in Pad p, float a) => MathF.Max(p.start - Local(p, a), Local(p, a) - p.end);

    public static bool Reaches(in Pad p, float a) => Outside(p, a) < Blend;

    public static bool InStructure(float a)
    {
        foreach (StructureSpans.Span span in StructureSpans.All)
        {
            float local = StructureSpans.Near(a, (span.start + span.end) / 2f), lead = StructureSpans.Lead(span);
            if (local > span.start - lead && local < span.end + lead) return true;
        }
        return false;
    }

    public static float DepthAt(in Pad p, float a, float room, out Clamp clamp)
    {
        clamp = Clamp.None;
        if (!Reaches(p, a)) return 0f;
        clamp = InStructure(a) ? Clamp.Structure : room < p.depth ? Clamp.ForestEdge : Clamp.None;
        return clamp switch
        {
            Clamp.Structure => 0f,
            Clamp.ForestEdge => MathF.Max(room, 0f),
            _ => p.depth,
        };
    }

    /// <summary>The depth left for a pad between its front and the forest.</summary>
    public static float Room(float forestEdge, float minRibbonBand, float front) => forestEdge - minRibbonBand - ForestMargin - front;

    public static float HeightAt(in Pad p, float x, float front, float seatY, float edgeY) =>
        seatY + p.heightOffset + (p.level ? (p.levelY - edgeY) * Smooth((x - front) / Blend) : 0f);

    public static float Smooth(float t) => Maths.SmoothStep(t);

    /// <summary>Folds the pads near a range into an input hash.</summary>
    public static void Mix(ref uint h, float a0, float a1, float reach)
    {
        float lo = a0 - reach, hi = a1 + reach;
        foreach (Pad pad in All)
        {
            var (start, end) = Laps.Beside(pad.start, pad.end, a0, a1, Lap);
            if (end + Blend < lo || start - Blend > hi) continue;
            MixU(ref h, HashTag);
            MixU(ref h, pad.side + 2);
            MixF(ref h, Math.Clamp(start, lo, hi), Math.Clamp(end, lo, hi), pad.depth, pad.heightOffset);
            if (!pad.level) continue;
            MixU(ref h, 1);
            MixF(ref h, pad.levelY);
        }
    }
}

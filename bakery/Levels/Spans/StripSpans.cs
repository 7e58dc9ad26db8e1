namespace Vantor.Bakery.Levels;

/// <summary>
/// The paths and tracks that run over the ground beside the road, each a run of sections in road coordinates: metres
/// along the road, and metres out from its centre line.
/// </summary>
public static partial class StripSpans
{
    /// <summary>One cross-section of a strip.</summary>
    public struct Section
    {
        public float along, lateral;
        public Vector2 tangent;
        public float half, fade;
        public float tip;           // the strip's strength, falling to 0 at a fading end
        public float distance;
        public float height;        // only of absolute strips

        public readonly Vector2 Centre => new(along, lateral);
    }

    /// <summary>A strip, or a piece of one that is joined to the pieces before and after it.</summary>
    public struct Strip
    {
        public int record, kind, side;
        public int first, count;
        public float bed;           // how far the ground is levelled across it, 0 to 1
        public float sink;
        public bool absolute;
        public float alongMin, alongMax;
        public bool clipped, joinedStart, joinedEnd;

        public readonly bool HasBed => bed > 0 || sink != 0 || absolute;

        /// <summary>Whether its <paramref name="i"/>-th section is an end that nothing continues.</summary>
        public readonly bool EndsOpenAt(int i) => i == 0 && !joinedStart || i == count - 1 && !joinedEnd;
    }

    sealed class State
    {
        public readonly List<Strip> all = [];
        public readonly List<Section> sections = [];
        public float lap;
    }

    public static List<Strip> All => Level.all;
    public static List<Section> Sections => Level.sections;
    public static ref float Lap => ref Level.lap;

    static State Level => LevelScope.State<State>();

    public static void Clear()
    {
        All.Clear();
        Sections.Clear();
        Lap = 0;
    }

    public static float Reach(in Section section) => section.half + section.fade;

    /// <summary>Where two pieces join, exactly one of them owns a point.</summary>
    public static bool Owns(in Strip strip, float along, float lateral)
    {
        Section first = Sections[strip.first], last = Sections[strip.first + strip.count - 1];
        var point = new Vector2(along, lateral);
        if (strip.joinedStart && Vector2.Dot(point - first.Centre, first.tangent) < 0) return false;
        return !strip.joinedEnd || Vector2.Dot(point - last.Centre, last.tangent) < 0;
    }

    /// <summary>How far a point lies outside the strip's edge, and where: the share t of the way on from section k.</summary>
    public static float Nearest(in Strip strip, float along, float lateral, out int k, out float t)
    {
        (k, t) = (strip.first, 0);
        var point = new Vector2(along, lateral);
        float nearest = float.MaxValue;
        for (int i = strip.first; i + 1 < strip.first + strip.count; i++)
        {
            Section a = Sections[i], b = Sections[i + 1];
            var step = b.Centre - a.Centre;
            float share = step.LengthSquared() <= 1e-8f ? 0 : Maths.Clamp01(Vector2.Dot(point - a.Centre, step) / step.LengthSquared());
            float outside = Vector2.Distance(point, a.Centre + step * share) - Maths.Lerp(a.half, b.half, share);
            if (outside < nearest) (nearest, k, t) = (outside, i, share);
        }
        return nearest;
    }

    /// <summary>Folds the sections within reach of a stretch of road into a hash.</summary>
    public static void Mix(ref uint h, float a0, float a1, float reach, bool bedsOnly)
    {
        foreach (var strip in All.Where(strip => strip.HasBed || !bedsOnly))
        {
            var near = Sections.GetRange(strip.first, strip.count).FindAll(InReach);
            if (near.Count == 0) continue;

            int flags = (strip.absolute ? 1 : 0) | (strip.joinedStart ? 2 : 0) | (strip.joinedEnd ? 4 : 0);
            BuildHash.MixF(ref h, strip.record, strip.kind, strip.side, strip.bed, strip.sink, flags);
            foreach (var s in near) BuildHash.MixF(ref h, s.along, s.lateral, s.half, s.fade, s.tip, strip.absolute ? s.height : 0, bedsOnly ? 0 : s.distance);
        }

        bool InReach(Section section)
        {
            float along = Laps.Near(section.along, (a0 + a1) / 2, Lap);
            return along + Reach(section) >= a0 - reach && along - Reach(section) <= a1 + reach;
        }
    }
}

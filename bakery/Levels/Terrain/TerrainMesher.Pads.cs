namespace Vantor.Bakery.Levels;

// Side roads, pads and sculpt handles, which all bend the ground to their own height.
public sealed partial class TerrainMesher
{
    const float ViewPadBlend = 12f;     // a pad blends this much farther into a view window
    const float ColumnClear = 0.25f;    // a moved column keeps this far from the first and the last
    const float SculptLeadIn = 1.5f;

    /// <summary>A round bump or dip in the ground; <c>hardness</c> is the share of its radius that moves fully.</summary>
    public record struct SculptSpan(int index, int side, float along, float lateral, float height, float radius, float hardness);

    sealed class LevelSculpts : List<SculptSpan>;

    /// <summary>The level's sculpt handles, filled before its sectors are built.</summary>
    public static List<SculptSpan> Sculpts => LevelScope.State<LevelSculpts>();

    /// <summary>The ground at a point of a pad and the height that the pad wants there; false off the pad.</summary>
    public static bool PadHold(
        LevelGeometry g, RoadSurfaceContext ctx, LevelData data, int sector, PadSpans.Pad pad, float along, float lateral,
        out float ground, out float want)
    {
        ground = want = 0;
        var terrain = BeginFrame(g, ctx, data, sector);
        if (terrain == null || PadSpans.Outside(pad, along) > 0) return false;

        var s = terrain.At(along);
        var p = terrain.SideProfile(s, pad.side);
        float depth = terrain.PadDepth(pad, along, s, p), front = p.seatX + Shoulder;
        if (depth <= 0 || lateral < front || lateral > front + depth) return false;

        ground = terrain.HeightAt(along, pad.side, lateral);
        want = PadSpans.HeightAt(pad, lateral, front, p.seatY, s.Edge(pad.side).Y);
        return true;
    }

    float Junctions(Vector2 plan, float height, int side)
    {
        foreach (var junction in JunctionSpans.All)
        {
            if (junction.side != side || junction.kind != JunctionKind.SideRoad || junction.path is not { Length: > 0 }) continue;

            var (index, distance) = NearestPoint(junction.path, plan);
            float onPath = MathF.Min(junction.length, index * JunctionSpans.PathStep);
            float pastApron = distance - MathF.Max(junction.HalfBehind(onPath), junction.HalfAhead(onPath)) - look.sideRoadApron;
            if (pastApron > look.sideRoadBlend) continue;
            float underneath = junction.path[index].Y - look.sideRoadClearance;
            height = Maths.SmoothStep(underneath, height, pastApron / MathF.Max(look.sideRoadBlend, 0.1f));
        }
        return height;
    }

    static (int index, float distance) NearestPoint(Vector3[] path, Vector2 plan)
    {
        var (nearest, least) = (0, float.MaxValue);
        for (int i = 0; i < path.Length; i++)
        {
            float squared = Vector2.DistanceSquared(path[i].XZ, plan);
            if (squared < least) (nearest, least) = (i, squared);
        }
        return (nearest, MathF.Sqrt(least));
    }

    float Pads(in Station s, float height, int side, in Profile p, float x)
    {
        float blend = PadSpans.Blend + ViewPadBlend * p.view, front = p.seatX + Shoulder;
        foreach (var pad in PadSpans.All)
        {
            float outside = PadSpans.Outside(pad, s.along);
            if (pad.side != side || outside > blend) continue;

            float depth = PadDepth(pad, outside < PadSpans.Blend ? s.along : NearestOnPad(pad, s.along), s, p);
            float beyond = MathF.Max(PadSpans.Blend / blend * MathF.Max(outside, 0), x - (front + depth));
            if (depth <= 0 || beyond > PadSpans.Blend) continue;
            height = Maths.SmoothStep(PadSpans.HeightAt(pad, x, front, p.seatY, s.Edge(side).Y), height, beyond / PadSpans.Blend);
        }
        return height;
    }

    static float NearestOnPad(in PadSpans.Pad pad, float along) => Maths.Clamp(PadSpans.Local(pad, along), pad.start, pad.end);

    float PadRoom(in Station s, int side, float seatX) => PadSpans.Room(s.EdgeOut(side), geo.Settings.minRibbonBand, seatX + Shoulder);

    float PadDepth(in PadSpans.Pad pad, float along, in Station s, in Profile p) =>
        PadSpans.DepthAt(pad, along, PadRoom(s, pad.side, p.seatX), out _);

    /// <summary>How far pads fill up the drop beside a rail, from 0 to 1.</summary>
    float PadCover(in Station s, int side, Vector3 lip)
    {
        float cover = 0;
        foreach (var pad in PadSpans.All)
        {
            if (pad.side != side) continue;
            float depth = PadSpans.DepthAt(pad, s.along, PadRoom(s, side, s.Lateral(side, lip)), out _);
            cover = MathF.Max(cover, Maths.SmoothStep(1 - PadSpans.Outside(pad, s.along) / PadSpans.Blend) * Maths.Clamp01(depth));
        }
        return cover;
    }

    /// <summary>How far past the seat a view window must wait for pads to end.</summary>
    float PadBackPast(in Station s, int side, in Profile p)
    {
        float back = 0;
        foreach (var pad in PadSpans.All)
        {
            if (pad.side != side) continue;
            float retreat = SteepestSlope / MathF.Max(look.viewFall, 0.05f) * MathF.Max(PadSpans.Outside(pad, s.along), 0);
            float depth = PadDepth(pad, NearestOnPad(pad, s.along), s, p);
            if (depth > 0) back = MathF.Max(back, depth + Shoulder - retreat);
        }
        return back;
    }

    /// <summary>Moves a row's columns so that the back of a pad, and the foot of the slope behind it, fall on one.</summary>
    void SnapToPadBack(Span<float> xs, in Station s, int side, in Profile p, float end)
    {
        float back = -1;
        bool level = false;
        foreach (var pad in PadSpans.All)
        {
            float depth = pad.side == side ? PadDepth(pad, s.along, s, p) : 0;
            if (depth <= 0) continue;
            back = MathF.Max(back, p.seatX + Shoulder + depth);
            level |= pad.level;
        }
        if (back < xs[1] + ColumnClear || back > end - ColumnClear) return;

        int from = 1;
        if (level && back > xs[1] + PadSpans.Blend + ColumnClear) xs[++from] = xs[1] + PadSpans.Blend;

        float slopeFoot = back + PadSpans.Blend;
        bool footFits = slopeFoot < end - ColumnClear;
        int column = from + 1;
        for (int other = column + 1; other <= (footFits ? 5 : 6); other++)
        {
            if (MathF.Abs(xs[other] - back) < MathF.Abs(xs[column] - back)) column = other;
        }
        Spread(xs, from, column, back);
        if (footFits) xs[++column] = slopeFoot;
        Spread(xs, column, Columns - 1, end);
    }

    /// <summary>Spaces the columns after one evenly, so that a later one lands on <paramref name="x"/>.</summary>
    static void Spread(Span<float> xs, int from, int to, float x)
    {
        for (int i = from + 1; i <= to; i++) xs[i] = Maths.Lerp(xs[from], x, (i - from) / (float)(to - from));
    }

    float SculptAt(int side, float along, float x, float seatX, out bool sculpted)
    {
        sculpted = false;
        float ramp = Maths.SmoothStep((x - seatX - Shoulder) / SculptLeadIn), offset = 0;
        if (ramp <= 0) return 0;

        foreach (var sculpt in Sculpts)
        {
            if (sculpt.side != side || sculpt.radius <= 0.01f) continue;
            float distance = Vector2.Distance(new(Near(along, sculpt.along), x), new(sculpt.along, sculpt.lateral));
            float weight = 1 - Maths.SmoothRamp(Maths.Clamp(sculpt.hardness, 0, 0.95f), 1, distance / sculpt.radius);
            offset += ramp * sculpt.height * weight;
            sculpted |= weight > 0.05f;
        }
        return offset;
    }
}

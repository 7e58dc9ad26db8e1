/*
 * Turns the strips that cross one sector into a painted mesh lying on the ground. Build gathers
 * the ground of the sector and its neighbours, then BuildStrip lays a row of points across each
 * section of a strip and hands the cells between rows to Paint, which drapes them. InputHash
 * covers the same ground, strips and style, so it must take in whatever new input Build comes to
 * read.
 */
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>Paints one sector's paths and tracks onto the ground's own triangles.</summary>
public sealed partial class GroundPaintMesher
{
    public const uint BuildVersion = 4;
    public const byte ClassStrip = 8;
    public const float Lift = 0.01f, HardStep = 0.02f;

    /// <summary>
    /// Touches and InputHash share this margin, so the strips that decide whether a sector is
    /// painted are sought over the same stretch as those that are hashed.
    /// </summary>
    const float TouchMargin = 1.5f;

    static readonly ShaderId FarColourId = "_FarColor";

    readonly LevelLayout layout;
    readonly StripStyle style;
    readonly MeshBuilder builder = new();
    readonly Dictionary<int, TerrainMesher> frames = [];
    readonly Vector3 groundOverPaint, padsOverPaint;

    GroundPaintMesher(LevelLayout level)
    {
        (layout, style) = (level, level.Data.stripStyle);
        Material ground = level.Data.terrainStyle.ground;
        // The floor of 1e-5 avoids dividing by zero in a black channel. With ground 0.4 and paint
        // 0.8, groundOverPaint is 0.5; without a paint material it is 1.
        padsOverPaint = Vector3.One / Vector3.Max(FarColour(style.paint ?? ground), new Vector3(1e-5f));
        groundOverPaint = FarColour(ground) * padsOverPaint;
    }

    /// <summary>What one build asked for and got, in square metres, and how many of its vertices were too bright to store.</summary>
    public readonly record struct Report(double CellArea, double PaintArea, int Clipped);

    /// <summary>The ground of the sector and of both its neighbours must be meshed already.</summary>
    public static Report Build(LevelLayout layout, int sector, Mesh mesh)
    {
        // The mesh is left untouched in this case.
        if (layout.Data is not { stripStyle: not null, terrainStyle: not null } || !Touches(layout.Sectors[sector])) return default;
        var mesher = new GroundPaintMesher(layout);
        mesher.GatherGround(Around(layout, sector).Select(record => record.ground));
        foreach (StripSpans.Strip strip in StripSpans.All) mesher.BuildStrip(strip, sector);
        mesher.builder.WriteTo(mesh);
        return new Report(mesher.CellArea, mesher.PaintArea, mesher.Clipped);
    }

    public static uint InputHash(LevelLayout layout, int sector, uint styleHash)
    {
        uint h = unchecked(BuildVersion * VersionSpread);
        SectorBuild own = layout.Sectors[sector];
        // Without strips nearby, ground and style have no effect, so changes to them leave the
        // hash alone.
        if (!Touches(own)) return h;
        foreach (SectorBuild record in Around(layout, sector)) MixU(ref h, record.groundHash);
        MixU(ref h, styleHash);
        StripSpans.Mix(ref h, own.alongStart, own.alongEnd, TouchMargin, bedsOnly: false);
        return h;
    }

    public static uint StyleHash(StripStyle style, TerrainStyle terrain)
    {
        uint h = Style(style);
        MixF(ref h, FarColour(terrain?.ground));
        MixF(ref h, FarColour(style?.paint));
        return h;
    }

    /// <summary>The ground's shader multiplies colours as they are written, so they stay that way here.</summary>
    static Vector3 FarColour(Material m) =>
        m?.Properties.GetVector(FarColourId).AsVector3() is { } colour && colour != Vector3.Zero ? colour : Vector3.One;

    static bool Touches(SectorBuild own) => StripSpans.All.Exists(s => StripSpans.Reaches(s, own.alongStart, own.alongEnd, TouchMargin));

    /// <summary>
    /// On a lap of ten sectors, sector 0 gives 9, 0 and 1. On an open road the missing neighbour
    /// comes out null and OfType drops it; Distinct matters on laps of fewer than three sectors.
    /// </summary>
    static IEnumerable<SectorBuild> Around(LevelLayout layout, int sector) => Enumerable.Range(sector - 1, 3)
        .Select(s => layout.Sectors.ElementAtOrDefault(layout.Lap > 0f ? Maths.Wrap(s, layout.Sectors.Count) : s))
        .OfType<SectorBuild>().Distinct();

    void BuildStrip(in StripSpans.Strip strip, int sector)
    {
        if (strip.kind < 0 || strip.kind >= style.kinds.Length) return;
        StripKind kind = style.kinds[strip.kind];
        Vector3 hue = kind.colour.Rgb * (kind.mode == StripColourMode.Colour ? padsOverPaint : groundOverPaint);
        var brush = new Brush(strip.side, MathF.Max(kind.lift, 0f) + Lift, hue);
        // The wobble depends only on the strip's record, so sectors that each paint a part of one
        // strip agree on its edges. The low and high 16 bits give the two edges separate phases.
        uint seed = (uint)strip.record * 2654435761 + 1401181143;
        Vector2 phases = new Vector2(seed & 0xFFFF, seed >> 16) / 65535f * MathF.Tau;

        for (int k = strip.first; k + 1 < strip.first + strip.count; k++)
        {
            StripSpans.Section from = StripSpans.Sections[k], to = StripSpans.Sections[k + 1];
            // The cell's middle picks the sector that paints it, so a cell across a border is not
            // painted by both.
            if (layout.SectorAt((from.along + to.along) / 2f) != sector) continue;
            PlanClip.Vertex[] u = Row(from, kind, phases, strip.side), w = Row(to, kind, phases, strip.side);
            // Columns are joined by index, so rows of different lengths cannot be paired and the
            // cell is skipped.
            for (int c = 1; c < u.Length && u.Length == w.Length; c++)
            {
                Paint(u[c - 1], u[c], w[c - 1], brush);
                Paint(u[c], w[c], w[c - 1], brush);
            }
        }
    }

    /// <summary>The points across a section, each with the paint's weight and tone.</summary>
    PlanClip.Vertex[] Row(StripSpans.Section s, StripKind kind, Vector2 phases, int side) =>
    [
        .. from column in Columns(s, kind, phases)
           let plan = PlanOf(s.along - s.tangent.Y * column.X, side, s.lateral + s.tangent.X * column.X)
           select new PlanClip.Vertex(plan.X, plan.Z, column.Weight * s.tip, Tone(column.X, kind)),
    ];

    /// <summary>A point is placed by the sector that it lies in, whichever sector paints it, and never on the road.</summary>
    Vector3 PlanOf(float along, int side, float lateral)
    {
        int owner = layout.SectorAt(along);
        if (!frames.TryGetValue(owner, out TerrainMesher frame))
            frames[owner] = frame = TerrainMesher.BeginFrame(layout.Geometry, layout.Context, layout.Data, owner);
        along = StripSpans.Near(along, layout.Sectors[owner].alongStart);
        // Columns that would fall on the road are pushed to its edge, leaving next to no area
        // between them.
        return frame.PlanPoint(along, side, MathF.Max(lateral, frame.SeatX(along, side) + TerrainMesher.Shoulder));
    }

    /// <summary>
    /// Gives the points across a section in order, with weight 1 on the strip and 0 at the end of
    /// its fade. With half 1, fade 0.5 and no wobble or lanes, they lie at -1.5, -1, 1 and 1.5.
    /// </summary>
    public static IEnumerable<(float X, float Weight)> Columns(StripSpans.Section s, StripKind kind, Vector2 phases)
    {
        float waves = s.distance / MathF.Max(kind.wobbleLength > 0f ? kind.wobbleLength : 6f, 0.5f);
        // The minimum of 0.05 keeps left below right, which Math.Clamp needs to avoid throwing.
        float Half(float phase) => MathF.Max(s.half + MathF.Max(kind.wobble, 0f) * Wander(waves, phase), 0.05f);
        float left = -Half(phases.X), right = Half(phases.Y);

        // Lane points beyond the edge are clamped, not dropped, so the number of columns stays the
        // same as the strip narrows.
        List<float> across = [left, right, .. (kind.lanes ?? []).SelectMany(Lane).Select(x => Math.Clamp(x, left, right))];
        if (s.fade > 0.01f) across.AddRange(left - s.fade, right + s.fade);
        return across.Order().Select(x => (x, x >= left && x <= right ? 1f : 0f));
    }

    /// <summary>
    /// A hard edge gets a point on either side, so the tone changes within 0.04: a lane 0.5 wide
    /// around 0 gives -0.27, -0.23, 0.23 and 0.27.
    /// </summary>
    static float[] Lane(StripLane lane)
    {
        float from = lane.offset - lane.width / 2f, to = lane.offset + lane.width / 2f;
        return lane.soft ? [from, lane.offset, to] : [from - HardStep, from + HardStep, to - HardStep, to + HardStep];
    }

    /// <summary>
    /// The two factors add up to 1, so the result stays within -1 and 1 and the wobble is the
    /// furthest an edge can move.
    /// </summary>
    static float Wander(float waves, float phase) =>
        0.65f * MathF.Sin(waves * MathF.Tau + phase) + 0.35f * MathF.Sin(2.37f * waves * MathF.Tau + 1.7f * phase);

    /// <summary>
    /// Overlapping lanes multiply. A soft lane of tone 0.6 gives 0.6 at its middle, 0.8 halfway out
    /// and 1 at its edge.
    /// </summary>
    public static float Tone(float x, StripKind kind)
    {
        float tone = 1f;
        foreach (StripLane lane in kind.lanes ?? [])
        {
            float outward = MathF.Abs(x - lane.offset) / MathF.Max(lane.width / 2f, 0.001f);
            if (outward <= 1f) tone *= lane.soft ? Maths.Lerp(lane.tone, 1f, outward) : lane.tone;
        }
        return tone;
    }
}

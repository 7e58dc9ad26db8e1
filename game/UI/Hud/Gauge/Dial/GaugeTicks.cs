/*
 * Draws the face of a gauge into one mesh: first the zone bands, then the rings, then the ticks.
 * Bands and rings pass through BuildRows and FillRows, which make a strip from two rows of points;
 * DrawTick outlines, rounds and fills each tick. HasVertexBudget is asked before each shape and
 * ends the drawing once the limit is reached. The point and colour lists are static and shared by
 * all instances, so each step clears and uses them before the next, and two builds must not
 * overlap.
 */
namespace Vantor.UI.Hud;

/// <summary>The bands, rings and ticks of a gauge face.</summary>
public sealed partial class GaugeTicks : GaugeFaceGraphic
{
    const int MostArcSteps = 512;

    static readonly Vector2 MiddleUv = new(0.5f);
    static readonly List<Vector2> outline = new(64), rounded = new(64), outerRow = new(256), innerRow = new(256);
    static readonly List<Color32> colors = new(256);

    [Authored] GaugeTickTier majorTier = new();
    [Authored] GaugeTickTier minorTier = new() { length = 9f, width = 2f, widthAtTip = 2f, color = new(0.82f, 0.84f, 0.88f) };
    [Authored]
    GaugeTickTier subTier =
        new() { enabled = false, length = 5f, width = 1.5f, widthAtTip = 1.5f, color = new(0.65f, 0.68f, 0.74f) };
    [Authored] GaugeDialRing[] rings = [];
    [Authored] float edgeSoftness = 1f;
    [Authored] int maximumVertices = 16000;

    /// <summary>
    /// Set at the start of a build and read by PointAt, so between builds PointAt answers for the
    /// centre of the last one.
    /// </summary>
    Vector2 activeCenter;

    public GaugeTickTier MajorTier => majorTier;
    public GaugeTickTier MinorTier => minorTier;
    public GaugeTickTier SubTier => subTier;
    public GaugeDialRing[] Rings => rings;

    /// <summary>Of the last build.</summary>
    public int VertexCount { get; private set; }

    /// <summary>Whether the last build stopped at the vertex limit.</summary>
    public bool Truncated { get; private set; }

    public GaugeTickTier TierOf(GaugeDialTier tier) =>
        tier switch { GaugeDialTier.Major => majorTier, GaugeDialTier.Minor => minorTier, _ => subTier };

    public Vector2 PointAt(float angle, float distance) => activeCenter + distance * GaugeDialArc.Direction(angle);

    protected override void BuildMesh(UiMesh mesh)
    {
        (VertexCount, Truncated) = (0, false);
        if (Arc is not { radius: > 0f } || Scale == null) return;
        activeCenter = Center;
        foreach (GaugeDialZone zone in Zones)
            if (zone is { drawBand: true, bandThickness: > 0f } && HasVertexBudget(mesh)) DrawBand(mesh, zone);
        foreach (GaugeDialRing ring in rings)
            if (ring is { enabled: true, thickness: > 0f } && HasVertexBudget(mesh)) DrawRing(mesh, ring);
        List<GaugeDialTick> ticks = CollectTicks();
        foreach (GaugeDialTick tick in ticks)
            if (HasVertexBudget(mesh) && IsDrawn(tick, ticks.Count - 1)) DrawTick(mesh, tick);
        VertexCount = mesh.VertexCount;
    }

    /// <summary>
    /// Once true, Truncated stays true until the next build. The test comes before a shape is
    /// drawn, so the last one may carry the mesh past the limit: at 15999 of 16000 vertices another
    /// is still drawn.
    /// </summary>
    bool HasVertexBudget(UiMesh mesh) => !(Truncated |= mesh.VertexCount >= maximumVertices);

    void DrawBand(UiMesh mesh, GaugeDialZone zone)
    {
        float from = Arc.AngleAt(Scale.NormalizedOf(zone.Minimum)), to = Arc.AngleAt(Scale.NormalizedOf(zone.Maximum));
        // The sign follows the direction of the arc, so padding widens the band either way. From
        // 30 to -30 with a padding of 2 becomes 32 to -32.
        float padding = to < from ? -zone.bandPaddingDegrees : zone.bandPaddingDegrees;
        BuildRows(from - padding, to + padding, Arc.radius + zone.bandRadialOffset, zone.bandThickness, zone.bandDegreesPerSegment);
        FillRows(mesh, zone.bandColor, null);
    }

    void DrawRing(UiMesh mesh, GaugeDialRing ring)
    {
        float way = Arc.Sweep < 0f ? -1f : 1f;
        (float from, float to) = ring.fullCircle
            ? (0f, 360f)
            : (Arc.startAngle - ring.startPaddingDegrees * way, Arc.endAngle + ring.endPaddingDegrees * way);
        // The ring's radialOffset marks the middle of its thickness, hence the added half. A
        // band's offset marks its outer edge.
        BuildRows(from, to, Arc.radius + ring.radialOffset + ring.thickness / 2f, ring.thickness, ring.degreesPerSegment);
        FillRows(mesh, ring.color, ring.useGradient ? ring.gradient : null);
    }

    void BuildRows(float from, float to, float outerRadius, float thickness, float degreesPerSegment)
    {
        outerRow.Clear();
        innerRow.Clear();
        // A sweep of 90 degrees at 4 per segment gives 22.5, rounded up to 23 steps. The lower
        // limit of 1 guarantees two points per row, on which the division in FillRows depends.
        int steps = Math.Clamp(Maths.CeilToInt(MathF.Abs(to - from) / MathF.Max(degreesPerSegment, 0.5f)), 1, MostArcSteps);
        for (int i = 0; i <= steps; i++)
        {
            float angle = Maths.Lerp(from, to, (float)i / steps);
            outerRow.Add(PointAt(angle, outerRadius));
            innerRow.Add(PointAt(angle, outerRadius - thickness));
        }
    }

    void FillRows(UiMesh mesh, Color color, Gradient? gradient)
    {
        colors.Clear();
        // One colour for each pair of outer and inner points. The gradient runs from 0 at the
        // first pair to 1 at the last.
        for (int i = 0; i < outerRow.Count; i++) colors.Add(color * Color * (gradient?.Evaluate(i / (outerRow.Count - 1f)) ?? Color.White));
        GaugeDialMesh.FillStrip(mesh, outerRow, innerRow, colors, MiddleUv, edgeSoftness);
    }

    /// <summary>
    /// The skip flags use the tick's place in the whole list, while the interval uses its place
    /// within the tier: drawEvery 2 with drawOffset 1 keeps TierIndex 1, 3, 5.
    /// </summary>
    bool IsDrawn(in GaugeDialTick tick, int lastIndex)
    {
        GaugeTickTier tier = TierOf(tick.Tier);
        return tier.enabled && !(tier.skipFirst && tick.Index == 0) && !(tier.skipLast && tick.Index == lastIndex)
            && Mod(tick.TierIndex - tier.drawOffset, tier.drawEvery) == 0;
    }

    void DrawTick(UiMesh mesh, in GaugeDialTick tick)
    {
        GaugeTickTier tier = TierOf(tick.Tier);
        // Shading for the whole face, if there is any, takes the place of the tier's own
        // gradients.
        GaugeDialShading shading = Shading ?? tier;
        Color color = tier.color * shading.Sweep(tick.Normalized);
        (float lengthScale, float widthScale) = (1f, 1f);
        foreach (GaugeDialZone zone in Zones)
        {
            if (zone == null || !zone.Contains(tick.Value)) continue;
            // One zone is enough to hide the tick, whatever later zones say. A tickEvery of 2
            // leaves those with an even Index.
            if (zone.hideTicks || Mod(tick.Index, zone.tickEvery) != 0) return;
            // Replaces the tier colour and the sweep shading together; the shading along the
            // length is still multiplied in below.
            if (zone.overrideTickColor) color = zone.tickColor;
            (lengthScale, widthScale) = (lengthScale * zone.tickLengthScale, widthScale * zone.tickWidthScale);
        }

        TickAxis axis = BuildTickOutline(tier, Arc.AngleAt(tick.Normalized), lengthScale, widthScale);
        // Dots are not rounded, since their corners already approximate a circle.
        GaugeDialMesh.RoundCorners(outline, rounded, tier.shape == GaugeTickShape.Dot ? 0f : tier.cornerRadius, tier.cornerSegments);
        colors.Clear();
        // Coloured after rounding, because rounding can change the number of points and each needs
        // its own colour.
        foreach (Vector2 point in rounded) colors.Add(color * Color * shading.Length(axis.ShareOf(point)));
        GaugeDialMesh.FillOutline(mesh, rounded, colors, new Vector2(tick.Normalized, 0.5f), edgeSoftness);
    }
}

/*
 * Paints the lines that run along the road: edge lines, the centre line and the lane lines of
 * widened stretches. Each builder works out ranges along the road and a band across it, then hands
 * them to Strip or Dashes. Solid lines go through the shared Pieces list, which must be filled
 * afresh before PaintPieces cuts the crossings out of it.
 */
namespace Vantor.Bakery.Levels;

public sealed partial class RoadSurfaceMesher
{
    enum CenterKind { Dashed, Solid, None }

    readonly List<Vector2> Pieces = new(8);

    /// <summary>Left to itself, the centre line is solid through corners and dashed between them.</summary>
    static CenterKind CenterState(in Station s) => s.centerLine switch
    {
        1 => CenterKind.Dashed,
        2 => CenterKind.Solid,
        3 => CenterKind.None,
        _ => s.mask >= 0.5f ? CenterKind.Solid : CenterKind.Dashed,
    };

    static Vector2 Band(float middle, float width) => new(middle - width / 2f, middle + width / 2f);

    void BuildOuterLines()
    {
        foreach (int side in Sides.Both)
        {
            JunctionSpans.LinePieces(side, sectorStart, sectorEnd, Pieces);
            PaintPieces((in s) => Band(OuterX(s, side), style.outerLineWidth), Slot.OuterLine);
        }
    }

    /// <summary>
    /// Walks all gathered stations, also those beyond the sector, and paints a run at each change
    /// of state. Dashes and the clamp in PaintCenterRun limit the paint to this sector.
    /// </summary>
    void BuildCenterLine()
    {
        float runStart = Stations[0].along;
        for (int i = 1; i < Stations.Count; i++)
        {
            Station before = Stations[i - 1], after = Stations[i];
            if (CenterState(before) == CenterState(after)) continue;
            bool automatic = before.centerLine == 0 && after.centerLine == 0;
            // Two automatic stations that differ have masks on either side of 0.5, so the change
            // lies where 0.5 is crossed: 0.2 at 100 and 0.8 at 104 give 102. Otherwise it lies at
            // the later station.
            float change = automatic ? Maths.Remap(0.5f, before.mask, after.mask, before.along, after.along) : after.along;
            change = MiddleOfGap(change);
            PaintCenterRun(CenterState(before), runStart, change);
            runStart = change;
        }
        PaintCenterRun(CenterState(Stations[^1]), runStart, Stations[^1].along);
    }

    /// <summary>The nearest place between two dashes of the centre line, so that none of them is cut or touches the solid line.</summary>
    float MiddleOfGap(float along)
    {
        float period = MathF.Max(style.centerDashLength + style.centerDashGap, 0.1f);
        // Dashes are centred on multiples of the period and gaps half a period further: for dash 3
        // and gap 5, 21 gives 2.5 * 8 = 20, midway between the dashes at 16 and 24.
        return (MathF.Floor(along / period) + 0.5f) * period;
    }

    void PaintCenterRun(CenterKind kind, float from, float to)
    {
        Lateral middle = (in _) => Band(0f, style.centerLineWidth);
        if (kind == CenterKind.Dashed) Dashes(from, to, style.centerDashLength, style.centerDashGap, middle, Slot.OuterLine, 1f);
        if (kind != CenterKind.Solid) return;
        Pieces.Clear();
        Pieces.Add(new Vector2(MathF.Max(from, sectorStart), MathF.Min(to, sectorEnd)));
        PaintPieces(middle, Slot.CenterLine);
    }

    /// <summary>Where the road widens into another lane, a dashed line goes on where its edge line would have been.</summary>
    void BuildLaneLines()
    {
        foreach (int side in Sides.Both)
        {
            float Weight(Station s) => side < 0 ? s.laneL : s.laneR;
            List<Station> widened = Stations.FindAll(s => Weight(s) > 0.001f);
            if (widened.Count == 0) continue;
            Vector2 band = Band((style.baseHalfWidth - style.outerLineInset) * side, style.laneLineWidth);
            // One span runs from the first to the last widened station; where the lane is missing
            // in between, its weight takes the alpha down to almost nothing.
            Dashes(widened[0].along, widened[^1].along, style.laneDashLength, style.laneDashGap, (in _) => band, Slot.LaneLine, 1f,
                along => Weight(At(along)));
        }
    }

    void PaintPieces(Lateral lateral, Slot slot)
    {
        CutCrossings(Pieces);
        foreach (Vector2 piece in Pieces) Strip(Paint, piece.X, piece.Y, lateral, softAcross: true, 0f, 0f, slot, 1f);
    }
}

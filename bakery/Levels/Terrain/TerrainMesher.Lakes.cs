/*
 * Carves lake beds into the ground and lays water over them. NearLakes has to fill lakeNear first,
 * since all later steps read it. Lakes then lowers single points while rows are evaluated,
 * HidingLakes and LakeHides let Emit leave out ground deep under water, and BuildLakes adds a
 * surface for each nearby lake from the finished grid. Ground and water share the grid's cells, so
 * the shore follows the same rows and columns.
 */
namespace Vantor.Bakery.Levels;

// Lakes: their beds are carved into the rows, and their surface is laid over the cells that dip below it.
public sealed partial class TerrainMesher
{
    const float HideDepth = 0.3f;       // ground deeper than this under a lake is not built
    const float FlatCellTolerance = 0.02f;
    const float BankGrade = 0.5f;       // no ground stands steeper over a shore

    WaterSpans.Body[] lakeNear;

    void NearLakes()
    {
        // Takes in one station beyond the sector's own at each end, where there is one, so lakes
        // that touch only the adjoining ground are found too.
        var (min, max, band) = PlanBox(Math.Max(run.OwnFirst - 1, 0), Math.Min(run.OwnLast + 1, stations.Length - 1));
        lakeNear = [.. WaterSpans.All.Where((_, i) => WaterSpans.Overlaps(i, min - new Vector2(band), max + new Vector2(band)))];
    }

    /// <summary>The box around the centres of some stations, and how far their ground may reach beyond it.</summary>
    (Vector2 min, Vector2 max, float band) PlanBox(int first, int last)
    {
        // Both ends are included, and there must be at least one station, because the aggregates
        // fail on an empty range.
        var some = stations[first..(last + 1)];
        var centres = some.Select(s => s.center.XZ);
        return (centres.Aggregate(Vector2.Min), centres.Aggregate(Vector2.Max), some.Max(s => MathF.Max(s.edgeL, s.edgeR)) + wallGap + 2);
    }

    float Lakes(in Station s, int side, in Profile p, float x, Vector2 plan, float height)
    {
        foreach (var body in lakeNear)
        {
            if (!body.carve || x < p.seatX + body.keepFromRoad) continue;

            float inside = WaterSpans.Inside(body, plan);
            // Under water the bed sinks smoothly to full depth at shoreWidth; outside it rises by
            // half the distance. With level 10, depth 4 and shoreWidth 8, the bed is at 8 when 4
            // inside, at 6 when 8 inside, and at 13 when 6 outside.
            float bed = body.level + (inside > 0 ? -body.depth * Maths.SmoothStep(inside / body.shoreWidth) : -inside * BankGrade);
            if (height <= bed) continue;
            // Pads and buildings keep their ground: the loop ends for all remaining lakes, though
            // a cut by an earlier one stays.
            if (InPad(s, side, p, x) || WaterSpans.InBuilding(plan, WaterSpans.BuildingClear)) break;
            // Starting from infinity, the result is finite only where another pass of the road
            // crosses this point, so this serves as a test.
            if (float.IsFinite(UnderOtherRoads(plan, float.PositiveInfinity, s.sample))) break;
            height = bed;
        }
        return height;
    }

    bool InPad(in Station s, int side, in Profile p, float x)
    {
        foreach (var pad in PadSpans.All)
        {
            float depth = pad.side == side ? PadDepth(pad, s.along, s, p) : 0;
            // The blend behind the pad counts as pad, so a lake does not cut away the slope that
            // supports its back.
            if (depth > 0 && x <= p.seatX + Shoulder + depth + PadSpans.Blend) return true;
        }
        return false;
    }

    /// <summary>For each point of the grid, which of the nearby lakes it lies deep under, or -1; none without lakes.</summary>
    int[] HidingLakes(RowGrid grid) => lakeNear.Length == 0 ? null :
    [
        .. grid.rowPos.Select(point =>
            Array.FindIndex(lakeNear, body => body.level - point.Y > HideDepth && WaterSpans.Inside(body, point.XZ) > 0)),
    ];

    bool LakeHides(int[] hideBody, int a0, int a1, int b0, int b1)
    {
        if (hideBody == null || hideBody[a0] < 0) return false;
        // All four corners must lie deep under the same lake; a cell that reaches a shore or
        // another lake keeps its ground.
        if (hideBody[a1] != hideBody[a0] || hideBody[b0] != hideBody[a0] || hideBody[b1] != hideBody[a0]) return false;
        report.HiddenCells++;
        return true;
    }

    void BuildLakes(RowGrid grid, MeshBuilder builder)
    {
        foreach (var body in lakeNear)
        {
            // A body of any other kind still carves its bed but gets no surface.
            if (body.kind >= 0 && body.kind < WaterSpans.Kinds) BuildLake(body, grid, builder);
        }
    }

    void BuildLake(WaterSpans.Body body, RowGrid grid, MeshBuilder builder)
    {
        float[] lakeIn = [.. grid.rowPos.Select(point => WaterSpans.Inside(body, point.XZ))];
        bool Within(int at) => lakeIn[at] > -WaterSpans.Overlap;
        bool Submerged(int at) => grid.rowPos[at].Y < body.level;
        var ownPoints = Enumerable.Range(grid.First * RowGrid.PerRow, (grid.Last - grid.First + 1) * RowGrid.PerRow);
        // Only the sector's own points decide; water that touches just the rows beyond them adds
        // nothing here.
        if (!ownPoints.Any(at => Within(at) && Submerged(at))) return;

        Dictionary<int, int> lakeMap = [];
        foreach (var (row, side, column) in grid.Cells())
        {
            int[] corners = RowGrid.Corners(row, side, column);
            // One corner within the outline and one below the level are enough, and they may
            // differ, so the surface runs on into the bank and leaves no gap at the shore.
            if (!corners.Any(Within) || !corners.Any(Submerged)) continue;

            int[] vertices = [.. corners.Select(LakeVertex)];
            WaterCell(builder, SubCount + body.kind, vertices[0], vertices[1], vertices[2], vertices[3]);
            report.LakeTriangles += 2;
            if (corners.All(at => MathF.Abs(grid.rowPos[at].Y - body.level) <= FlatCellTolerance)) report.FlatCells++;
        }

        int LakeVertex(int at)
        {
            // Cells share their corner vertices through lakeMap, so each grid point is added once
            // per lake.
            if (lakeMap.TryGetValue(at, out int known)) return known;

            // Measured along this side of the row, or by the lake's outline where the row does not
            // cross the water line.
            float toShore = Foam(grid.rowPos.AsSpan(at - at % Columns, Columns), at % Columns, body.level) ?? lakeIn[at];
            // Runs from 0 at the shore to 0.5 at deepAfter: 3 from the shore with deepAfter 6
            // gives 0.25, and points on land give 0.
            float depth = 0.5f * Maths.Clamp01(toShore / MathF.Max(body.deepAfter, 0.1f));
            float flow = body.still ? 0 : grid.Rows[at / RowGrid.PerRow].along;
            return lakeMap[at] = WaterVertex(builder, grid.rowPos[at].WithY(body.level), new(depth, flow), toShore);
        }
    }

    /// <summary>How far along its row a point is from the water line, positive under water; none when the row never meets it.</summary>
    static float? Foam(ReadOnlySpan<Vector3> row, int column, float level)
    {
        float nearest = float.PositiveInfinity;
        for (int i = 0; i + 1 < row.Length; i++)
        {
            // Only a segment with one end under water and one not goes on, so its heights differ
            // and the interpolation has a range to divide by.
            if (row[i].Y < level == row[i + 1].Y < level) continue;
            var shore = Vector3.Lerp(row[i], row[i + 1], Maths.InverseLerp(row[i].Y, row[i + 1].Y, level));
            nearest = MathF.Min(nearest, Vector2.Distance(shore.XZ, row[column].XZ));
        }
        return float.IsFinite(nearest) ? (row[column].Y < level ? nearest : -nearest) : null;
    }
}

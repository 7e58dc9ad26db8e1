/*
 * Turns the rows of a sector into a grid of ground points and the grid into a mesh. EvaluateRows
 * fills positions, classes and shades for both sides of each row: LayColumns chooses the distances
 * from the road, then the height at each passes through neighbours, structures and Reshape. Unfold
 * pulls back points that cross other rows, and has to run before Emit, which writes vertices and
 * triangles from the final positions. Grid points are addressed by one flat index of row, side and
 * column.
 */
namespace Vantor.Bakery.Levels;

// From rows to points, and from points to triangles.
public sealed partial class TerrainMesher
{
    /// <summary>
    /// Eight tries at 0.6 leave about 1.7% of a column's offset from its inner neighbour.
    /// </summary>
    const int UnfoldTries = 8;
    const float UnfoldShrink = 0.6f;
    const float FoldTolerance = 0.001f;

    /// <summary>Where the outer columns stand between the shoulder and the end: close together near the road.</summary>
    static ReadOnlySpan<float> Fractions => [0.08f, 0.2f, 0.38f, 0.6f, 0.82f, 1f];

    /// <summary>The shade of a point of the ground, from 0 to 1 in flat steps.</summary>
    public static float ShadeBand(TerrainStyle look, float lateralPastEdge, float depthBelow)
    {
        float outward = Maths.InverseLerp(look.shadeLateral.X, look.shadeLateral.Y, lateralPastEdge);
        float below = Maths.InverseLerp(look.shadeDepth.X, look.shadeDepth.Y, depthBelow);
        float above = look.shadeRise.Y > look.shadeRise.X ? Maths.InverseLerp(look.shadeRise.X, look.shadeRise.Y, -depthBelow) : 0;
        // Four shade steps give the values 0, 1/3, 2/3 and 1, so 0.4 becomes 1/3; a single step
        // gives 0 everywhere.
        int steps = Math.Max(look.shadeSteps - 1, 0);
        return MathF.Round(new Vector3(outward, below, above).Largest * steps) / Math.Max(steps, 1);
    }

    /// <summary>Whether a cell, given as inner and outer point of its earlier and of its later row, lies over itself in plan.</summary>
    public static bool Folded(Vector3 a0, Vector3 a1, Vector3 b0, Vector3 b1, int side)
    {
        Vector2 inner = (b0 - a0).XZ, outer = (b1 - a1).XZ, earlier = (a1 - a0).XZ, later = (b1 - b0).XZ;
        // Each product is the signed area of a corner's parallelogram in plan. Multiplying by side
        // mirrors the left half, so one sign means folded on both sides, and a single turned
        // corner is enough.
        return (new Vector3(inner.PerpDot(earlier), outer.PerpDot(earlier), outer.PerpDot(later)) * side).Largest > FoldTolerance;
    }

    RowGrid EvaluateRows(List<Row> rows)
    {
        var grid = new RowGrid(rows);
        for (int row = 0; row < rows.Count; row++)
        {
            var structure = NearestStructure(rows[row]);
            var station = At(rows[row].along);
            EvaluateRow(grid, RowGrid.Index(row, -1), station, -1, structure);
            EvaluateRow(grid, RowGrid.Index(row, 1), station, 1, structure);
        }
        return grid;
    }

    void EvaluateRow(RowGrid grid, int at, in Station s, int side, in RowStructure? structure)
    {
        var p = SideProfile(s, side);
        bool inside = structure is { Inside: true };
        // Set only at the first point of the row side, so Emit leaves out just the cell between
        // foot and crest.
        bool covered = grid.rowCover[at] = !inside && p.covers && p.HasFace;

        Span<float> xs = stackalloc float[Columns];
        LayColumns(xs, s, side, p, structure);
        // Needs the outermost column from LayColumns, and must come before JoinNeighbours, which
        // reads the list filled here.
        FindNeighbours(s, side, xs[^1]);
        for (int column = 0; column < Columns; column++)
        {
            float x = xs[column];
            var (point, cls) = (p.seat, p.cls);
            // Outside structures the first column keeps the seat exactly, so nothing below can
            // tear the ground from the roadside. Inside one it starts at the road's centre and is
            // shaped like the others.
            if (column > 0 || inside)
            {
                float height = JoinNeighbours(s, side, p, x, ProfileHeight(p, x));
                if (covered && column == 1) height -= CuttingFace.CoveredSeat;
                if (structure is { } near) (height, cls) = ShapeByStructure(near, s, side, p, column, x, height);
                height = Reshape(s, side, p, column, x, height, structure, out bool sculpted);
                point = s.Plan(side, x).AtHeight(height);
                if (sculpted) cls = ClassSculpt;
            }
            grid.rowPos[at + column] = point;
            grid.rowClass[at + column] = cls;
            grid.rowShade[at + column] = ShadeBand(look, MathF.Max(x - s.Width(side), 0), s.center.Y - point.Y);
        }
    }

    void LayColumns(Span<float> xs, in Station s, int side, in Profile p, in RowStructure? structure)
    {
        bool inside = structure is { Inside: true };
        xs[0] = inside ? 0 : p.seatX;
        xs[1] = p.seatX + Shoulder;
        if (structure is { } near)
        {
            float beside = near.Zone.IsTunnel ? near.Nearer.Extent(side) : AbutmentX(s, side);
            // At distance 0 column 1 stands at the structure's side, and from ColumnLead onwards
            // at its usual place; the outer Max stops it from moving inwards.
            xs[1] = MathF.Max(xs[1], Maths.SmoothStep(beside, xs[1], near.Distance / ColumnLead));
        }
        // Puts column 1 at the crest or beyond, so that the whole face lies in the first cell.
        if (!inside && p.HasFace) xs[1] = MathF.Max(xs[1], p.seatX + p.cutRun);

        // At least 1 past column 1, which keeps the columns in rising order. With column 1 at 6
        // and the end at 16 the rest stand at 6.8, 8, 9.8, 12, 14.2 and 16.
        float end = MathF.Max(p.end, xs[1] + 1);
        for (int i = 0; i < Fractions.Length; i++) xs[i + 2] = Maths.Lerp(xs[1], end, Fractions[i]);
        if (inside) return;

        SnapToBeds(xs, side, s.along, end);
        // Comes last because it respaces the outer columns, including any that were snapped to a
        // bed.
        SnapToPadBack(xs, s, side, p, end);
    }

    /// <summary>Everything that the level sets into the ground, each on the result of the one before.</summary>
    float Reshape(in Station s, int side, in Profile p, int column, float x, float height, in RowStructure? structure, out bool sculpted)
    {
        var plan = s.Plan(side, x);
        sculpted = false;
        height = Pads(s, Junctions(plan, height, side), side, p, x);
        if (column > 0) height += SculptAt(side, s.along, x, p.seatX, out sculpted);
        if (structure is not { Inside: true }) height = Beds(height, side, s.along, p, x);
        if (structure is not { Inside: true, Zone.IsTunnel: true }) height = Lakes(s, side, p, x, plan, height);
        // Stays last: it only lowers the ground, so no earlier step can lift it over another pass
        // of the road.
        return UnderOtherRoads(plan, height, s.sample);
    }

    /// <summary>Pulls columns back towards the road until they no longer cross the rows before and after them.</summary>
    static void Unfold(RowGrid grid)
    {
        // Rows are tested against their neighbours as first evaluated, so the result does not
        // depend on the order in which rows are pulled back.
        Vector3[] rawPos = [.. grid.rowPos];
        for (int row = 0; row < grid.Rows.Count; row++)
        {
            int previous = grid.Neighbour(row, -1), next = grid.Neighbour(row, 1);
            for (int side = -1; side <= 1; side += 2)
            {
                // Columns 0 and 1 hold the roadside and the face, and are not moved. Going
                // outwards, each column is tested against its inner neighbour's final place.
                for (int column = 2; column < Columns; column++)
                {
                    int at = RowGrid.Index(row, side, column);
                    var inner = grid.rowPos[at - 1];
                    for (int tries = 0; tries < UnfoldTries && FoldsWith(previous, next, side, column, inner, grid.rowPos[at]); tries++)
                    {
                        grid.rowPos[at] = Vector3.Lerp(inner, grid.rowPos[at], UnfoldShrink);
                    }
                }
            }
        }

        bool FoldsWith(int previous, int next, int side, int column, Vector3 inner, Vector3 outer)
        {
            int before = RowGrid.Index(previous, side, column), after = RowGrid.Index(next, side, column);
            // Folded wants the earlier row first, so this row comes second against the previous
            // one and first against the next. A negative row means there is none on that side.
            return previous >= 0 && Folded(rawPos[before - 1], rawPos[before], inner, outer, side)
                || next >= 0 && Folded(inner, outer, rawPos[after - 1], rawPos[after], side);
        }
    }

    void Emit(RowGrid grid, MeshBuilder builder)
    {
        // Grid index plus toVertex is the vertex index: with firstPoint 16 and 100 vertices
        // already built, point 20 becomes vertex 104. This holds only while each point from First
        // to Last adds one vertex in order, even where its cells are skipped.
        int firstPoint = RowGrid.Index(grid.First, -1), toVertex = builder.VertexCount - firstPoint;
        for (int at = firstPoint; at < RowGrid.Index(grid.Last + 1, -1); at++)
        {
            var normal = NormalAt(grid, at / RowGrid.PerRow, at % RowGrid.PerRow < Columns ? -1 : 1, at % Columns);
            builder.AddVertex(grid.rowPos[at], normal, color: GroundColour(grid.rowShade[at], grid.rowClass[at]));
        }

        int[] hideBody = HidingLakes(grid);
        foreach (var (row, side, column) in grid.Cells())
        {
            int a0 = RowGrid.Index(row, side, column), a1 = a0 + 1, b0 = a0 + RowGrid.PerRow, b1 = b0 + 1;
            if (grid.rowCover[a0] && grid.rowCover[b0] || LakeHides(hideBody, a0, a1, b0, b1)) continue;

            // A fold that Unfold could not remove is reported, but its triangles are still built.
            if (Folded(grid.rowPos[a0], grid.rowPos[a1], grid.rowPos[b0], grid.rowPos[b1], side))
            {
                report.AddFold(grid.Rows[row].along, grid.Rows[row + 1].along - grid.Rows[row].along, side < 0 ? 0 : 1, column);
            }
            Tri(builder, a0 + toVertex, b0 + toVertex, a1 + toVertex);
            Tri(builder, a1 + toVertex, b0 + toVertex, b1 + toVertex);
        }
    }

    Color32 GroundColour(float shade, byte shapeClass)
    {
        // The alpha channel carries the shape class, not transparency, so it is set after the
        // division by the headroom.
        Color32 tone = Color.Lerp(Color.White, look.shadeColor, shade) / MathF.Max(look.colourHeadroom, 1);
        return tone.WithAlpha(shapeClass);
    }

    static void Tri(MeshBuilder builder, int a, int b, int c)
    {
        if (builder.Cross(a, b, c).LengthSquared() >= 1e-10f) builder.AddTriangleFacing(a, b, c, Vector3.Up, (int)Sub.Ground);
    }

    static Vector3 NormalAt(RowGrid grid, int row, int side, int column)
    {
        // Slopes are taken between the neighbours on either side, or from the point itself at the
        // edge of the grid. Rows beyond First and Last thus shape the normals at the sector's
        // ends.
        int previous = grid.Neighbour(row, -1), next = grid.Neighbour(row, 1);
        var along = grid.Point(next < 0 ? row : next, side, column) - grid.Point(previous < 0 ? row : previous, side, column);
        var across = grid.Point(row, side, Math.Min(column + 1, Columns - 1)) - grid.Point(row, side, Math.Max(column - 1, 0));
        var normal = Vector3.Cross(along, across);
        return (normal * Maths.Sign(normal.Y)).NormalizedOr(Vector3.Up);
    }
}

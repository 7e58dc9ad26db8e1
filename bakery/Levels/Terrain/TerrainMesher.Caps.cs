namespace Vantor.Bakery.Levels;

// Inside a sharp corner the ground ends short of the bend's centre; a cap closes what is left open.
public sealed partial class TerrainMesher
{
    const float SharpSeverity = 0.3f;
    const float CapOverrun = 2f;        // beyond both ends of the corner
    const float CapSamePass = 80f;
    const float WidestThroat = 20f;

    /// <summary>A corner on the lap of the sector that caps it.</summary>
    readonly record struct SharpCorner(float Entry, int Side, float From, float To);

    /// <summary>How far beyond a corner the gap between its two legs is closed.</summary>
    float ThroatLength => look.joinSlopes ? 45f : 0;

    IEnumerable<SharpCorner> SharpCorners(float start, float end)
    {
        foreach (var corner in context.corners.Where(corner => corner.severity >= SharpSeverity && corner.turn != 0))
        {
            float half = (corner.exit - corner.entry + (corner.exit < corner.entry ? context.total : 0)) / 2;
            float middle = Near(corner.entry + half, (start + end) / 2);
            if (middle >= start && middle < end) yield return new(corner.entry, Math.Sign(corner.turn), middle - half, middle + half);
        }
    }

    void BuildCornerCaps(MeshBuilder builder)
    {
        foreach (var corner in SharpCorners(run.Start, run.End))
        {
            var grid = CornerRows(corner);
            int[] window = [.. Enumerable.Range(0, grid.Rows.Count).Where(row => !grid.Rows[row].IsNeighbour)];
            if (window.Length < 4) continue;

            List<Vector3> outline = [.. window.Select(row => grid.Point(row, corner.Side, Columns - 1))];
            if (look.joinSlopes && !PlanTriangles.Simple(outline))
            {
                int apex = window[window.Length / 2];
                Stitch(grid, corner.Side, apex - 1, apex, builder);
                continue;
            }
            if (Cap(outline, corner, builder) is { } outcome) report.AddCap(corner.Entry, outcome);
            if (look.joinSlopes) Stitch(grid, corner.Side, window[0], window[^1], builder);
        }
    }

    /// <summary>The rows of a corner, with those before and after it marked as neighbours.</summary>
    RowGrid CornerRows(SharpCorner corner)
    {
        float from = corner.From - CapOverrun, to = corner.To + CapOverrun;
        int first = StationRun.IndexAt(run.Along, MathF.BitDecrement(from - ThroatLength));
        int last = Math.Min(StationRun.IndexAt(run.Along, to + ThroatLength) + 1, stations.Length - 1);
        var grid = EvaluateRows([.. run.Along[first..(last + 1)].Select(a => NewRow(a, sample: true, a >= from && a <= to ? 1 : -1))]);
        Unfold(grid);
        return grid;
    }

    /// <summary>
    /// Behind a hairpin its legs run side by side before their slopes reach each other. This closes that throat: it joins
    /// the outer ends of the two legs' rows, working away from the bend for as long as they lie close.
    /// </summary>
    void Stitch(RowGrid grid, int side, int before, int after, MeshBuilder builder)
    {
        int vertexBefore = Corner(before), vertexAfter = Corner(after);
        while (before > 0 && after + 1 < grid.Rows.Count)
        {
            float goingBack = Gap(before - 1, after), goingOn = Gap(before, after + 1);
            if (MathF.Min(goingBack, goingOn) > WidestThroat) return;

            int vertex = Corner(goingBack < goingOn ? --before : ++after);
            Tri(builder, vertexBefore, vertexAfter, vertex);
            if (goingBack < goingOn) vertexBefore = vertex;
            else vertexAfter = vertex;
        }

        float Gap(int a, int b) => Vector2.Distance(End(a).XZ, End(b).XZ);

        int Corner(int row) => builder.AddVertex(End(row), Vector3.Up, color: GroundColour(1, ClassLevel));

        Vector3 End(int row) => grid.Point(row, side, Columns - 1);
    }

    /// <returns>What to tell the author; nothing for a speck.</returns>
    string Cap(List<Vector3> outline, SharpCorner corner, MeshBuilder builder)
    {
        if (!PlanTriangles.Simple(outline)) return "outline crosses itself";

        float area = MathF.Abs(PlanTriangles.SignedArea(outline));
        if (area < 1) return null;
        if (HoldsOtherRoad(outline, At((corner.From + corner.To) / 2).sample)) return "another road inside";

        int first = builder.VertexCount;
        foreach (var point in outline) builder.AddVertex(point, Vector3.Up, color: GroundColour(1, ClassLevel));
        var triangles = PlanTriangles.EarClip(outline);
        foreach (var (a, b, c) in triangles) Tri(builder, first + a, first + b, first + c);
        return $"filled {area:0} m2 with {triangles.Count} triangles";
    }

    bool HoldsOtherRoad(List<Vector3> outline, int ownSample)
    {
        var centre = outline.Aggregate(Vector3.Add).XZ / outline.Count;
        nearby.Clear();
        geo.SamplesNear(centre, outline.Max(point => Vector2.Distance(point.XZ, centre)) + 1, nearby);
        Vector3[] corners = [.. outline];
        return nearby.Exists(i => geo.RouteDistance(ownSample, i) >= CapSamePass && PlanShapes.Contains(corners, geo.Sample(i).Plan));
    }
}

/*
 * Closes the holes that the ground leaves inside sharp corners. For each such corner whose middle
 * lies in the current run, the outer ends of the ground rows on its inner side form an outline,
 * which is checked, cut into triangles and added to the run's mesh. The outcome goes to the report
 * under the corner's entry, whether the cap was filled or refused.
 */
namespace Vantor.LevelBuild;

// Inside a sharp corner the ground ends short of the bend's centre; a cap closes what is left open.
public sealed partial class TerrainMesher
{
    const float SharpSeverity = 0.3f;
    const float CapOverrun = 2f;        // beyond both ends of the corner
    /// <summary>
    /// Road at least this far along the route from the corner's middle counts as another pass and
    /// stops the cap if it lies inside the outline.
    /// </summary>
    const float CapSamePass = 80f;

    /// <summary>A corner on the lap of the sector that caps it.</summary>
    readonly record struct SharpCorner(float Entry, int Side, float From, float To);

    IEnumerable<SharpCorner> SharpCorners(float start, float end)
    {
        foreach (var corner in context.corners.Where(corner => corner.severity >= SharpSeverity && corner.turn != 0))
        {
            // An exit before the entry means that the corner crosses the lap line: on a lap of
            // 1000, entry 980 and exit 20 give a half of 20 and a middle at 1000.
            float half = (corner.exit - corner.entry + (corner.exit < corner.entry ? context.total : 0)) / 2;
            float middle = Near(corner.entry + half, (start + end) / 2);
            // The end is left out, so a corner with its middle just where two runs meet is capped
            // by one of them.
            if (middle >= start && middle < end) yield return new(corner.entry, Math.Sign(corner.turn), middle - half, middle + half);
        }
    }

    void BuildCornerCaps(MeshBuilder builder)
    {
        foreach (var corner in SharpCorners(run.Start, run.End))
        {
            var outline = CapPoints(corner);
            if (outline.Count >= 4 && Cap(outline, corner, builder) is { } outcome) report.AddCap(corner.Entry, outcome);
        }
    }

    /// <summary>The outer ends of the rows on the inside of a corner.</summary>
    List<Vector3> CapPoints(SharpCorner corner)
    {
        float from = corner.From - CapOverrun, to = corner.To + CapOverrun;
        // The range reaches past the corner so that Unfold also sees rows beyond its ends; those
        // marked as neighbours are dropped from the outline afterwards.
        int first = StationRun.IndexAt(run.Along, MathF.BitDecrement(from));
        int last = Math.Min(StationRun.IndexAt(run.Along, to) + 1, stations.Length - 1);
        var grid = EvaluateRows([.. run.Along[first..(last + 1)].Select(a => NewRow(a, sample: true, a >= from && a <= to ? 1 : -1))]);
        Unfold(grid);
        return [.. grid.Rows.Index().Where(row => !row.Item.IsNeighbour).Select(row => grid.Point(row.Index, corner.Side, Columns - 1))];
    }

    /// <returns>What to tell the author; nothing for a speck.</returns>
    string Cap(List<Vector3> outline, SharpCorner corner, MeshBuilder builder)
    {
        // Ear clipping needs an outline that doesn't cross itself, so this comes before anything
        // is added to the builder.
        if (!PlanTriangles.Simple(outline)) return "outline crosses itself";

        float area = MathF.Abs(PlanTriangles.SignedArea(outline));
        if (area < 1) return null;
        if (HoldsOtherRoad(outline, At((corner.From + corner.To) / 2).sample)) return "another road inside";

        // The builder may hold vertices already, so the triangle indices, which count from the
        // outline's first point, are shifted by this.
        int first = builder.VertexCount;
        foreach (var point in outline) builder.AddVertex(point, Vector3.Up, color: GroundColour(1, ClassLevel));
        var triangles = PlanTriangles.EarClip(outline);
        foreach (var (a, b, c) in triangles) Tri(builder, first + a, first + b, first + c);
        return $"filled {area:0} m2 with {triangles.Count} triangles";
    }

    bool HoldsOtherRoad(List<Vector3> outline, int ownSample)
    {
        // A circle round the mean of the points, 1 m wider than the farthest, gathers candidates
        // cheaply; the exact test against the outline follows.
        var centre = outline.Aggregate(Vector3.Add).XZ / outline.Count;
        nearby.Clear();
        geo.SamplesNear(centre, outline.Max(point => Vector2.Distance(point.XZ, centre)) + 1, nearby);
        Vector3[] corners = [.. outline];
        return nearby.Exists(i => geo.RouteDistance(ownSample, i) >= CapSamePass && PlanShapes.Contains(corners, geo.Sample(i).Plan));
    }
}

/*
 * Reads a level's draft, bakes it in memory if it has no faults, and prints a report on the road,
 * ground, towns and furniture. The report can itself add faults to the draft's source, so faults
 * are logged only after it. The verdict rests on the number of errors in the log capture, which
 * also counts errors logged during the bake.
 */
using Vantor.Bakery.Levels;
using Vantor.Story;
using Vantor.Track;

namespace Vantor.Tools;

/// <summary>Bakes a level without writing it, and prints its faults and what its author would want to know.</summary>
public sealed class LevelCheck(LevelDraft draft, LevelBaker baked, bool details)
{
    LevelGeometry Road => draft.Layout.Geometry;

    /// <returns>Whether the level is clean.</returns>
    public static bool Run(string key, bool details)
    {
        // The capture has to be open before the draft is read, since its count decides the result.
        using var log = new LogCapture();
        var draft = LevelDraft.Of(key);
        if (draft.Faults.Length == 0) new LevelCheck(draft, LevelBaker.Bake(draft.Source, draft.Layout), details).Report();
        foreach (LevelFault fault in draft.Faults) Log.Fault(LevelDraft.FileOf(key), fault.Line, fault.Text);
        Console.WriteLine($"{key}: {(log.Errors.Count == 0 ? "clean" : $"{log.Errors.Count} faults")}");
        return log.Errors.Count == 0;
    }

    /// <summary>
    /// An empty topic keeps the column, so the line reads as a continuation of the one above.
    /// </summary>
    static void Say(string topic, string text) => Console.WriteLine($"  {topic,-12} {text}");

    void Report()
    {
        Console.WriteLine(LevelDraft.FileOf(draft.Source.Key));
        ReportRoad();
        ReportGround();
        ReportTowns();
        ReportSites();
        Say("triangles", string.Join(", ", Enum.GetValues<LevelGame.Part>()
            .Where(part => TrianglesOf(part) > 0).Select(part => $"{part} {TrianglesOf(part)}")));
        if (details) Say("seconds", string.Join(", ", baked.Timings.Select(timing => $"{timing.Step} {timing.Seconds:0.00}")));
        if (!baked.Game.Ready) draft.Source.Fault(1, "the baked level is not ready to be drawn", "bake it again with --full");
    }

    /// <summary>
    /// The meshes lie in groups of LevelGame.Parts, one for each part in the same order, so the
    /// remainder of the index gives the part. With four parts, part 1 would own meshes 1, 5 and 9.
    /// </summary>
    int TrianglesOf(LevelGame.Part part) =>
        baked.Game.groupMeshes.Where((_, index) => index % LevelGame.Parts == (int)part).Sum(mesh => mesh.TriangleCount);

    void ReportRoad()
    {
        LevelPath path = baked.Path;
        RoadSurfaceContext context = draft.Layout.Context;
        float height = path.position.Max(point => point.Y) - path.lowestY;
        var (snap, snapLine) = draft.Source.WorstSnap;
        // A grade is the rise over the level distance, so the tangent's length doesn't matter: 0.1
        // up for 1 along gives 10 %. The absolute value lets descents count as much as climbs.
        Say("road", $"{path.length:0} m in {Road.Sectors.Count} sectors, {height:0} m from foot to top, "
            + $"grades up to {path.tangent.Max(tangent => MathF.Abs(tangent.Y) / tangent.XZ.Length()) * 100f:0.#} %");
        // The radius is the reciprocal of the curvature, so a peak of 0.05 gives 20 m.
        Say("corners", $"{context.corners.Count}, the tightest with a radius of {1f / context.peakCurvature:0} m");
        Say("side lines", $"an end moves by up to {snap:0.#} m to meet a node (line {snapLine})");
        // With no track there are no stages to list. The height is signed, so a stage that ends
        // lower than it starts shows a minus.
        foreach (var stage in draft.Track?.stages ?? [])
        {
            float start = path.ControlPointDistance(stage.startControlPointIndex);
            float end = path.ControlPointDistance(stage.endControlPointIndex);
            Say(stage.id, $"{end - start:0} m, {path.Point(end).Y - path.Point(start).Y:+0;-0} m of height");
        }
    }

    void ReportGround()
    {
        int exact = 0, near = 0;
        foreach (SectorBuild sector in baked.Build.sectors)
        {
            TerrainMesher.SeamCheck(sector.ground, sector.parts[(int)SectorPart.Road], out int sectorExact, out int sectorNear);
            (exact, near) = (exact + sectorExact, near + sectorNear);
        }
        var grounds = baked.TerrainReports.Values;
        Say("ground", $"{exact} points on the asphalt's lip, {near} just off it, {grounds.Sum(report => report.BedClamped):0} m of beds cut, "
            + $"{grounds.Sum(report => report.BedDropped)} rows where beds overlap");
        // The pattern both tests and names the sum, so a level without lake triangles gets no line
        // about water.
        if (grounds.Sum(report => report.LakeTriangles) is > 0 and int surface)
        {
            Say("water", $"{surface} triangles, {grounds.Sum(report => report.HiddenCells)} pieces of ground left out under them, "
                + $"{grounds.Sum(report => report.FlatCells)} so near the surface that the two flicker");
        }
        // The keys are indices into the road's sectors, and sorting them makes the lines follow
        // the sectors' order.
        foreach (var (sector, report) in baked.TerrainReports.OrderBy(entry => entry.Key))
        {
            // The leg is the one at the sector's first segment, so a fold further along is still
            // reported on the line of the leg where the sector begins.
            RoadCourse.Leg leg = RoadChecks.LegOf(draft.Source, Road, Road.SegmentStart(Road.Sectors[sector].firstSegment));
            if (details && report.CapReport != "") Say(leg.Name, report.CapReport);
            if (report.Folds > 0)
                draft.Source.Fault(leg.Line, $"the ground folds over itself ({report.FoldReport.TrimEnd(';', ' ')})",
                    "lower outer= inside the bend");
        }
    }

    void ReportTowns()
    {
        var (towns, paths) = (baked.TownReports.Values, baked.PaintReports.Values);
        // For each town the larger of its two gaps counts. DefaultIfEmpty gives 0 for a level
        // without towns, where Max would otherwise throw.
        float gap = towns.Select(town => MathF.Max(town.WorstStartGap(), town.cornerGap)).DefaultIfEmpty().Max();
        Say("towns", $"{towns.Sum(town => town.pavedCells)} cells paved, {towns.Sum(town => town.yardCells)} of yards, "
            + $"{towns.Sum(town => town.leftOut.Sum())} left out, gaps at side roads up to {gap:0.00} m");
        Say("paths", $"{paths.Sum(path => path.PaintArea):0} of {paths.Sum(path => path.CellArea):0} square metres found ground, "
            + $"{paths.Sum(path => path.Clipped)} points too bright");
        foreach (JobPlace place in baked.Jobs?.places ?? []) Say("job", $"{place.id} at {place.mouthStation:0} m in {place.stageId}");
    }

    void ReportSites()
    {
        Say("furniture", $"{baked.Sites.Count(site => site.valid)} placed");
        // Refusals are grouped by reason, the most frequent first; with details, each group also
        // lists how far along its sites lie.
        foreach (var refused in baked.Sites.Where(site => !site.valid).GroupBy(site => site.reason).OrderBy(group => -group.Count()))
        {
            string places = details ? $" ({string.Join(", ", refused.Select(site => $"{site.along:0}"))})" : "";
            Say("", $"{refused.Count()} refused: {refused.Key}{places}");
        }
    }
}

/*
 * Works out where cars park, leave and stop for the jobs and drops of a level, and where the
 * camera stands for each. Write is the way in: a job with a branch mouth goes through UpBranch,
 * any other through BesideRoad, and both fill their record in Place. Drops go through Drop, which
 * looks up the house they name. Places in the text become distances along the road through the
 * layout before anything is measured. A fault is noted at the source with its line and the work
 * goes on, so one run can report several.
 */
using Vantor.Story;
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>Makes a track's table of job places from the job and drop lines of its level, with every pose on what carries a car.</summary>
public sealed class JobPlaceWriter
{
    /// <summary>A car that waits on a lot is turned this many degrees towards the road.</summary>
    const float LeavingTurn = 20f;

    /// <summary>
    /// BranchStep is the widest spacing aimed at between points up a side road; DropInset is how
    /// far inside the road's edge a car stops for a drop.
    /// </summary>
    const float BranchStep = 2f, DropInset = 2f;
    const float CameraAhead = 14f, CameraHeight = 2.2f, TargetHeight = 1.1f;

    /// <summary>Of the way to the far edge of the road: a truck that swings into the mouth needs the rest.</summary>
    const float OppositeShare = 0.9f;

    readonly LevelSource source;
    readonly LevelLayout layout;
    readonly TriangleTree floor;

    /// <summary>
    /// The collision triangles go into a tree once for the level, since each job beside the road
    /// casts a ray at them.
    /// </summary>
    JobPlaceWriter(LevelSource level, LevelLayout road, LevelPath path) =>
        (source, layout, floor) = (level, road, new TriangleTree(path.roadCollision.ReadPositions(), path.roadCollision.ReadTriangles()));

    /// <summary>None for a level without jobs. A place with nothing to stand on is among the source's faults.</summary>
    public static JobPlaces Write(LevelSource source, LevelLayout layout, LevelPath path)
    {
        if (source.Jobs.Count + source.Drops.Count == 0) return null;
        var writer = new JobPlaceWriter(source, layout, path);
        return new JobPlaces
        {
            trackId = source.TrackId,
            loopLength = layout.Lap,
            bakeStamp = path.sourceHash,
            stageStarts = [.. source.Stages.Select(stage => layout.Along(stage.Start))],
            places = [.. source.Jobs.Select(job => job.Mouth == JobMouth.Branch ? writer.UpBranch(job) : writer.BesideRoad(job))],
            drops = [.. source.Drops.Select(writer.Drop).OfType<JobDrop>()],
        };
    }

    RoadSample RoadAt(float along) => layout.Geometry.Sample(layout.SampleAt(along));

    JobPlace BesideRoad(LevelSource.Job job)
    {
        float along = layout.Along(job.Place), heading = Turn.Heading(RoadAt(along).forward);
        // Starts at the road's edge on the job's side and goes back from there, then takes its
        // height from the floor, as a lot need not lie level with the road.
        Vector3 spot = OnFloor(layout.Point(along, job.Side) + RoadAt(along).right * (job.Side * job.Back), job.Line);
        // The sign of the side mirrors the turn: at a heading of 90 a lot on side 1 gives 70 and
        // one on side -1 gives 110.
        return Place(job, along, spot, heading, job.Mouth == JobMouth.Lot ? heading - job.Side * LeavingTurn : heading);
    }

    JobPlace UpBranch(LevelSource.Job job)
    {
        float along = layout.Along(job.Place);
        // A junction matches when its middle lies less than half its width from the job. Without a
        // match the span comes back empty, which the test for a null path catches.
        JunctionSpans.Span road = JunctionSpans.All.Find(span =>
            span.IsSideRoadOn(job.Side) && MathF.Abs(layout.Context.Delta(span.station, along)) < span.width / 2f);
        if (road.path == null || road.length < job.Back)
        {
            source.Fault(job.Line, $"no side road of {job.Back} m leaves here", "give it the side and place of a junction, or lower back=");
            return Place(job, along, layout.Point(along), 0f, 0f);
        }

        // For 9 m this makes 5 steps, so 6 points 1.8 m apart. The cap keeps the array within
        // MaxBranchPoints, and a long branch gets wider steps instead.
        int steps = Math.Min(Maths.CeilToInt(job.Back / BranchStep), JobPlace.MaxBranchPoints - 1);
        var points = new Vector3[steps + 1];
        for (int k = 0; k <= steps; k++) JunctionSpans.PathAt(road, job.Back * k / steps, out points[k], out _);
        float heading = Turn.Heading(points[^1] - points[^2]);
        // The last two points give the heading up the branch, and the truck leaves the opposite
        // way. The station is that of the junction, not the one the text gave, so that the mouth
        // lies in its middle.
        JobPlace place = Place(job, road.station, points[^1], heading, heading + 180f);
        place.branchPoints = points;
        // Place has already used the eye from the text; without one, the camera moves to the far
        // side of the road, opposite the mouth.
        if (job.Eye != null) return place;
        Vector3 middle = layout.Point(road.station), farEdge = layout.Point(road.station, -job.Side);
        place.cameraPosition = Vector3.Lerp(middle, farEdge, OppositeShare) + Vector3.Up * CameraHeight;
        return place;
    }

    /// <summary>
    /// Parked and departing cars share one spot and differ in yaw alone, which the caller works
    /// out.
    /// </summary>
    JobPlace Place(LevelSource.Job job, float along, Vector3 spot, float parkedYaw, float departureYaw) => new()
    {
        id = job.Id,
        label = job.Label,
        mouth = job.Mouth,
        side = job.Side,
        rawStation = along,
        mouthStation = along,
        parkedPosition = spot,
        parkedYaw = parkedYaw,
        departurePosition = spot,
        departureYaw = departureYaw,
        cameraPosition = CameraFor(along, job.Side, spot, job.Eye),
        cameraTarget = spot + Vector3.Up * TargetHeight,
        stageId = StageAt(along),
    };

    /// <summary>
    /// Gives null for an unknown house, which Write filters out, so the table may hold fewer drops
    /// than the text.
    /// </summary>
    JobDrop Drop(LevelSource.Drop drop)
    {
        if (source.Houses.Find(candidate => candidate.Name == drop.House) is not { } house)
        {
            source.Fault(drop.Line, $"there is no house \"{drop.House}\"",
                LineWords.Suggest(drop.House, source.Houses.Select(h => h.Name)));
            return null;
        }
        // Signed by side: a half width of 5 on side -1 gives -3. The spot stays on the road, so no
        // ray is needed to find its height.
        float along = layout.Along(house.Place), lateral = house.Side * (RoadAt(along).Width(house.Side) - DropInset);
        Vector3 spot = layout.Point(along) + RoadFrame.Across(RoadAt(along)) * lateral;
        return new JobDrop
        {
            id = drop.Id,
            houseId = house.Name,
            side = house.Side,
            rawStation = along,
            stopStation = along,
            stopLateral = lateral,
            cameraPosition = CameraFor(along, house.Side, spot, drop.Eye),
            cameraTarget = spot + Vector3.Up * TargetHeight,
            stageId = StageAt(along),
        };
    }

    /// <summary>Over the far lane, where nothing is ever built, looking back at the car with the place behind it; or where the text has it.</summary>
    Vector3 CameraFor(float along, int side, Vector3 spot, Vector2? eye) => eye is { } own
        ? spot + Turn.AboutUp(Turn.Heading(RoadAt(along).forward)) * new Vector3(-side * own.X, CameraHeight, own.Y)
        : Vector3.Lerp(layout.Point(along + CameraAhead), layout.Point(along + CameraAhead, -side), 0.7f) + Vector3.Up * CameraHeight;

    /// <summary>
    /// The start belongs to a stage and the end does not, so a place on a shared border gets the
    /// later stage. Outside all stages the id is null.
    /// </summary>
    string StageAt(float along) => source.Stages.Find(stage => along >= layout.Along(stage.Start) && along < layout.Along(stage.End))?.Id;

    Vector3 OnFloor(Vector3 point, int line)
    {
        const float Reach = 3f;
        // The ray starts 3 m above the point and ends 3 m below it. A hit after 3.4 m lowers the
        // point by 0.4 m.
        if (floor.Raycast(point + Vector3.Up * Reach, Vector3.Down, 2f * Reach, out var hit))
            return point + Vector3.Up * (Reach - hit.Distance);
        source.Fault(line, "there is nothing for a car to stand on", "add a layby line there, or lower back=");
        return point;
    }
}

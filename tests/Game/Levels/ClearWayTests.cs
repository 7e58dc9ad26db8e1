/*
 * Checks on the game's tracks that nothing solid stands in the driving space, around parked cars,
 * in a camera's view or in the way of the scripted drives. Each test takes a function from
 * Obstacles and asks it whether anything lies between two points. The points come from the level's
 * layout, from the job places, or from paths that are built and then sampled in small steps.
 * JobArrivalDrive and SiteRoutes hold one path at a time, so each path is examined before the next
 * is built.
 */
using Vantor.Bakery.Levels;
using Vantor.Car;
using Vantor.Story;
using Vantor.Track;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Tests.Levels;

/// <summary>On the game's own roads, nothing that is built stands in a car's way.</summary>
public sealed class ClearWayTests : SceneTest
{
    /// <summary>
    /// Ground is in the list, so a bank that rises into the way counts just as a wall does.
    /// </summary>
    static readonly Part[] Standing =
        [Part.Walls, Part.Structures, Part.Retaining, Part.Fences, Part.Bores, Part.Props, Part.Ground, Part.Placements, Part.Wires, Part.Pads];

    public static TheoryData<string> Tracks => GameLevelTests.Tracks;

    /// <summary>
    /// Loads the level's solids once and returns a test for the straight line between two points.
    /// The points must differ, since the ray's direction is their normalized difference.
    /// </summary>
    static Func<Vector3, Vector3, bool> Obstacles(string key)
    {
        var game = Assets.Load<LevelGame>(LevelTrack.GameResource(key));
        // An instance that a train refers to by its index is left out, so trains do not count as
        // standing buildings.
        var buildings = new BuildingSolids(game.buildings.Where((_, index) => game.trains.All(train => train.instance != index)));
        // The meshes lie group after group with LevelGame.Parts in each, so the remainder of the
        // index tells the part. With 10 parts, for example, mesh 23 would be part 3 of the third
        // group.
        TriangleTree built = Roads.Tree(
            game.groupMeshes.Where((_, k) => Standing.Contains((Part)(k % LevelGame.Parts))).Select(mesh => (mesh, mesh.ReadTriangles())));
        // Both faces count, so a wall also blocks when it is met from behind. The ray ends at the
        // second point, and what lies beyond it does not matter.
        return (from, to) => buildings.Blocks(from, to)
            || built.Raycast(from, (to - from).Normalized(), Vector3.Distance(from, to), out _, Faces.Both);
    }

    [Theory]
    [MemberData(nameof(Tracks))]
    public void TheWholeWidthOfTheRoadIsFreeUpToATrucksHeight(string key)
    {
        const int lines = 60;
        var blocked = Obstacles(key);
        LevelLayout layout = LevelDraft.Of(key).Layout;
        Vector3 Over(int sample, int line, float height)
        {
            // Wrapping joins the last sample to the first, so the gap over the loop's seam is
            // tested too.
            RoadSample s = layout.Geometry.Sample(layout.Geometry.Wrap(sample));
            // The lines run from 0.25 m inside one edge to 0.25 m inside the other. With 4 m on
            // either side they go from -3.75 to 3.75, 0.125 m apart.
            float across = Maths.Lerp(0.25f - s.widthLeft, s.widthRight - 0.25f, (float)line / lines);
            return s.position + RoadFrame.Across(s) * across + Vector3.Up * height;
        }

        // Each ray runs lengthwise from one sample to the next at the same line and height, so
        // together they form a grid through the space above the road.
        Assert.Empty(
            from i in Enumerable.Range(0, layout.Geometry.SampleCount)
            from line in Enumerable.Range(0, lines + 1)
            from height in (float[])[0.35f, 1.2f, 2.4f, 3.6f]
            where blocked(Over(i, line, height), Over(i + 1, line, height))
            select $"{layout.Context.along[i]:0} m, line {line}, {height} m up");
    }

    [Theory]
    [MemberData(nameof(Tracks))]
    public void EveryJobsCarHasRoomToParkAndToLeaveAndIsSeenByItsCamera(string key)
    {
        var blocked = Obstacles(key);
        LevelLayout layout = LevelDraft.Of(key).Layout;
        JobPlaces jobs = JobPlaces.Load(key);
        Assert.All(jobs.places, place =>
        {
            Vector3 car = place.parkedPosition + Vector3.Up * 0.7f;
            // Four rays go from the car's middle to points 1 m aside and 3 m ahead or behind,
            // turned with the parked car.
            foreach (Vector3 corner in (Vector3[])[new(1f, 0f, 3f), new(-1f, 0f, 3f), new(1f, 0f, -3f), new(-1f, 0f, -3f)])
                Assert.False(blocked(car, car + Vector3.Transform(corner, Turn.AboutUp(place.parkedYaw))), $"{place.id} is cramped");
            // At a branch the way out leads straight to the mouth. Elsewhere it leads to the point
            // further along the road where the car is released.
            float ahead = place.mouth == JobMouth.Branch ? 0f : SideJobCourses.ReleaseOffsetMetres;
            Assert.False(blocked(car, layout.Point(place.mouthStation + ahead) + Vector3.Up * 0.7f), $"{place.id} has no way out");
            Assert.False(blocked(place.cameraPosition, place.cameraTarget), $"{place.id} is hidden");
            Vector3 facing = Turn.AboutUp(place.parkedYaw).Forward;
            Vector3 camera = new Chauffeur.Parking(place.parkedPosition, facing, place.cameraPosition).SeenFromTheFront().Camera;
            // A positive product means that the camera stands ahead of the car: 5 m in front gives
            // 5, and 5 m behind gives -5.
            Assert.True(Vector3.Dot(camera - car, facing) > 0f, $"a car that arrives at {place.id} is seen from behind");
            Assert.StartsWith(key.ToLowerInvariant(), place.stageId);
        });
        Assert.All(JobCourseTable.Instance.courses.Where(row => row.Track.Id == key), row =>
        {
            // The single & evaluates both calls, so both places are assigned for the line below,
            // and a missing one fails with the course's id.
            Assert.True(jobs.TryPlace(row.PlaceA, out JobPlace start) & jobs.TryPlace(row.PlaceB, out JobPlace end), row.CourseId);
            if (row.IsOneWay) Assert.True(SideJobCourses.LegFits(SideJobCourses.LegMetres(jobs, start, end.mouthStation), row.Kind));
        });
    }

    [Theory]
    [MemberData(nameof(Tracks))]
    public void NothingStandsBetweenTheCameraAndACarThatArrives(string key)
    {
        const float Approach = 110f;
        var blocked = Obstacles(key);
        JobPlaces jobs = JobPlaces.Load(key);
        RaceTrack road = ContentRegistry.GetTrackById(key).Spawn(null);
        // The drive's parked pose and path belong to its latest build, so Watch must follow
        // directly after each BuildArrival.
        var drive = new JobArrivalDrive();
        List<string> hidden = [];
        void Watch(string id, Vector3 camera)
        {
            var spot = new Chauffeur.Parking(drive.ParkedPosition, drive.ParkedForward, camera).SeenFromTheFront();
            // Goes backwards from the stop in half metres, over the last ShotMetres of the path.
            for (float left = 0f; left < spot.ShotMetres; left += 0.5f)
            {
                float along = drive.Path.Length - left;
                (Vector3 middle, Quaternion facing) = (drive.Path.Sample(along) + Vector3.Up, Turn.Look(drive.Path.Direction(along)));
                // Three points along the car are tried, 1.5 m behind, in the middle and 1.5 m
                // ahead, all 1 m above the path. One hidden point is enough to report the spot.
                if (((float[])[-1.5f, 0f, 1.5f]).Any(ahead => blocked(spot.Camera, middle + facing * new Vector3(0f, 0f, ahead))))
                    hidden.Add($"{id}, {left} m before its stop");
            }
        }

        // Arrivals are tried at places where some course ends, since those are the ones with
        // PlaceB.
        foreach (JobPlace place in jobs.places.Where(place => JobCourseTable.Instance.courses.Any(row => row.PlaceB == place.id)))
        {
            float lane = JobArrivalDrive.HoldLateral(road, place.mouthStation, place.side, 1.6f);
            Assert.True(drive.BuildArrival(road, place.mouthStation - Approach, 0f, Approach, lane, place, 3f, 10f));
            Watch(place.id, place.cameraPosition);
        }
        foreach (JobDrop drop in jobs.drops)
        {
            Assert.True(drive.BuildArrival(road, drop.stopStation - Approach, 0f, Approach, drop, 3f, 10f));
            Watch(drop.id, drop.cameraPosition);
        }
        Assert.True(hidden.Count == 0, string.Join("; ", hidden));
    }

    [Theory]
    [MemberData(nameof(Tracks))]
    public void TheFlatbedPullsOutOfEveryPlaceAndParksInItWithoutTouchingAnything(string key)
    {
        // Its width with some room.
        const float HalfWidth = 1.25f, Nose = 2.75f, Tail = -3.5f, Step = 0.5f, Approach = 110f;
        var blocked = Obstacles(key);
        RaceTrack road = ContentRegistry.GetTrackById(key).Spawn(null);
        List<string> touches = [];
        // Moves the truck's outline along a path in half metres and notes the spots where a line
        // from the path point to one of its corners is blocked.
        void Sweep(ScriptedDrivePath path, string what)
        {
            for (float along = 0f; along < path.Length; along += Step)
            {
                (Vector3 middle, Quaternion facing) = (path.Sample(along) + Vector3.Up * 0.6f, Turn.Look(path.Direction(along)));
                // The path point is not the truck's middle: the nose is 2.75 m ahead of it and the
                // tail 3.5 m behind, which makes the outline 6.25 m long and 2.5 m wide.
                Vector3[] corners =
                    [new(HalfWidth, 0f, Nose), new(-HalfWidth, 0f, Nose), new(HalfWidth, 0f, Tail), new(-HalfWidth, 0f, Tail)];
                if (corners.Any(corner => blocked(middle, middle + facing * corner))) touches.Add($"{what} {along}/{path.Length:F0} m");
            }
        }

        var drive = new JobArrivalDrive();
        foreach (JobPlace place in JobPlaces.Load(key).places)
        {
            float release = place.mouthStation + SideJobCourses.ReleaseOffsetMetres;
            // BuildDeparture and BuildArrival replace the same path, so the way out is swept
            // before the way in is built.
            Assert.True(drive.BuildDeparture(
                road, place, release, JobArrivalDrive.ReleaseLateral(road, release, place.side, 2.1f), 3f, 6f, 6f));
            Sweep(drive.Path, "out of " + place.id);
            float lane = JobArrivalDrive.HoldLateral(road, place.mouthStation, place.side, 1.6f);
            Assert.True(drive.BuildArrival(road, place.mouthStation - Approach, 0f, Approach, lane, place, 3f, 10f));
            Sweep(drive.Path, "into " + place.id);
        }
        foreach (JobDrop drop in JobPlaces.Load(key).drops)
        {
            Assert.True(drive.BuildArrival(road, drop.stopStation - Approach, 0f, Approach, drop, 3f, 10f));
            Sweep(drive.Path, "to " + drop.id);
        }
        foreach (JobCourse row in JobCourseTable.Instance.courses.Where(row => row.Track.Id == key && !row.IsOneWay))
        {
            var course = row.coursePrefab.Instantiate<PartsRunCourse>(road.Node);
            var routes = new SiteRoutes(road, course);
            foreach (PartsRunSite site in (PartsRunSite[])[course.Garage, course.Supplier])
            {
                // The garage is reached with the road driven backwards and the supplier with it
                // driven forwards. The direction is set before the site is seated and asked for
                // its station and side. As the supplier comes last, the road is left driven
                // forwards for the departure below.
                road.DriveReversed = site == course.Garage;
                Assert.True(site.SeatOnRoad(road));
                float stop = site.StationOn(road), lane = JobArrivalDrive.HoldLateral(road, stop, site.SideOn(road), course.LaneInset);
                routes.BuildArrivalPath(stop - Approach, 0f, Approach, lane, site.ParkedPose, site.CargoPose);
                Sweep(routes.Path, $"{row.CourseId} into {site.SiteId}");
            }
            routes.BuildDeparture(course.Garage.DeparturePose, Nose, course.Garage.RawStation + course.ReleaseOffset, course.ReleaseLane);
            Sweep(routes.Path, row.CourseId + " out of the garage");
        }
        // Touches are gathered over all paths, so one failure names every spot instead of the
        // first.
        Assert.True(touches.Count == 0, string.Join(", ", touches));
    }
}

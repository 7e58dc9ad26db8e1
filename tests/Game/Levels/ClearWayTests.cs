using Vantor.Bakery.Levels;
using Vantor.Story;
using Vantor.Track;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Tests.Levels;

/// <summary>On the game's own roads, nothing that is built stands in a car's way.</summary>
public sealed class ClearWayTests : SceneTest
{
    static readonly Part[] Standing =
        [Part.Structures, Part.Retaining, Part.Fences, Part.Bores, Part.Props, Part.Ground, Part.Placements, Part.Wires, Part.Pads];

    public static TheoryData<string> Tracks => GameLevelTests.Tracks;

    static Func<Vector3, Vector3, bool> Obstacles(string key)
    {
        var game = Assets.Load<LevelGame>(LevelTrack.GameResource(key));
        var buildings = new BuildingSolids(game.buildings.Where((_, index) => game.trains.All(train => train.instance != index)));
        TriangleTree built = Roads.Tree(
            game.groupMeshes.Where((_, k) => Standing.Contains((Part)(k % LevelGame.Parts))).Select(mesh => (mesh, mesh.ReadTriangles())));
        return (from, to) => buildings.Blocks(from, to)
            || built.Raycast(from, (to - from).Normalized(), Vector3.Distance(from, to), out _, Faces.Both);
    }

    [Theory]
    [MemberData(nameof(Tracks))]
    public void TheWholeWidthOfTheRoadIsFreeUpToATrucksHeight(string key)
    {
        const int lines = 12;
        var blocked = Obstacles(key);
        LevelLayout layout = LevelDraft.Of(key).Layout;
        Vector3 Over(int sample, int line, float height)
        {
            RoadSample s = layout.Geometry.Sample(layout.Geometry.Wrap(sample));
            float across = Maths.Lerp(0.25f - s.widthLeft, s.widthRight - 0.25f, (float)line / lines);
            return s.position + RoadFrame.Across(s) * across + Vector3.Up * height;
        }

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
            foreach (Vector3 corner in (Vector3[])[new(1f, 0f, 3f), new(-1f, 0f, 3f), new(1f, 0f, -3f), new(-1f, 0f, -3f)])
                Assert.False(blocked(car, car + Vector3.Transform(corner, Turn.AboutUp(place.parkedYaw))), $"{place.id} is cramped");
            float ahead = place.mouth == JobMouth.Branch ? 0f : SideJobCourses.ReleaseOffsetMetres;
            Assert.False(blocked(car, layout.Point(place.mouthStation + ahead) + Vector3.Up * 0.7f), $"{place.id} has no way out");
            Assert.False(blocked(place.cameraPosition, place.cameraTarget), $"{place.id} is hidden");
            Assert.StartsWith(key.ToLowerInvariant(), place.stageId);
        });
        Assert.All(JobCourseTable.Instance.courses.Where(row => row.Track.Id == key), row =>
        {
            Assert.True(jobs.TryPlace(row.PlaceA, out JobPlace start) & jobs.TryPlace(row.PlaceB, out JobPlace end), row.CourseId);
            if (row.IsOneWay) Assert.True(SideJobCourses.LegFits(SideJobCourses.LegMetres(jobs, start, end.mouthStation), row.Kind));
        });
    }
}

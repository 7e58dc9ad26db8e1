/*
 * Checks the measures of the game's tracks that other parts rely on: stage order and length,
 * grades, the bends of two lesson stages, a closed floor and guarded corners. Stages are measured
 * on a spawned road, while the floor and corner tests combine the level's layout with its samples.
 * RaceLength and RaceStartDistance belong to the stage configured last. Bends configures the stage
 * it is given, so asserts after a call to it use that stage's length.
 */
using Vantor.Bakery.Levels;
using Vantor.Track;

namespace Vantor.Tests.Levels;

/// <summary>What races, lessons and the career count on in the game's own three roads, as they were baked.</summary>
public sealed class GameLevelTests : SceneTest
{
    /// <summary>
    /// The names serve both as track ids and as level keys, and ClearWayTests uses the same list.
    /// </summary>
    public static TheoryData<string> Tracks => ["Vuzezad", "Dadoruri", "Akebi"];

    [Theory]
    [MemberData(nameof(Tracks))]
    public void ATrackIsALoopOfFourStagesThatFollowEachOther(string id)
    {
        var track = Assets.Load<TrackDefinition>($"Tracks/{id}");
        LevelTrack road = LevelTrack.Spawn(track.levelKey);

        Assert.True(track.IsClosedLoop && road.ClosedLoop);
        Assert.StartsWith(id, track.displayName);
        Assert.Equal(Enumerable.Range(1, 4).Select(n => $"{id.ToLowerInvariant()}-s{n}"), track.stages.Select(stage => stage.id));
        // Puts 0 before the stages' ends and the last control point after their starts. The two
        // lists agree only if each stage starts where the one before ends and together they cover
        // the whole road.
        Assert.Equal([0, .. track.stages.Select(stage => stage.endControlPointIndex)],
            track.stages.Select(stage => stage.startControlPointIndex).Append(road.ControlPointCount - 1));
        foreach (TrackStageDefinition stage in track.stages)
        {
            // Must come before RaceLength is read, as the length is that of the configured stage.
            road.ConfigureRaceStage(stage.startControlPointIndex, stage.endControlPointIndex, useFullLoop: false);
            // The stage's end index is inclusive, while a range's end is not, hence the + 1.
            List<Vector3> line = track.racedCenterline[stage.centerlineStart..(stage.centerlineEnd + 1)];
            Assert.False(stage.reversedByDefault);
            Assert.InRange(road.RaceLength, 1600f, 2200f);
            // Control points are 8 m apart, so a stage of 225 intervals should be about 1800 m
            // long.
            Assert.Equal(road.RaceLength, (stage.endControlPointIndex - stage.startControlPointIndex) * 8f, 4f);
            Assert.Equal(road.RaceLength, line.Zip(line.Skip(1), Vector3.Distance).Sum(), 8f);
        }
        // Height gained over horizontal distance is the grade, so no part of the road may climb or
        // fall more than 10 m in 100.
        Assert.All(road.Path.tangent, tangent => Assert.InRange(tangent.Y / tangent.XZ.Length(), -0.1f, 0.1f));
    }

    [Fact]
    public void TheHomePassHasItsGarageAndTheCornersThatTheLessonsNeed()
    {
        var track = Assets.Load<TrackDefinition>("Tracks/Vuzezad");
        LevelTrack road = LevelTrack.Spawn(track.levelKey);
        TrackStageDefinition first = track.FindStage("vuzezad-s1");
        const int chaseStart = 38;

        // The chase must start strictly inside the first stage, with at least one control point of
        // the stage on either side.
        Assert.InRange(chaseStart, first.startControlPointIndex + 1, first.endControlPointIndex - 1);
        Assert.InRange(track.garageControlPointIndex, first.startControlPointIndex, first.endControlPointIndex - 1);
        // The garage's control point is used as an index into the raced centreline, so the two
        // must count alike for the distance to come out small.
        Assert.InRange(Vector3.Distance(road.FindSite("Zaruza Garage").Position, track.racedCenterline[track.garageControlPointIndex]),
            0f, 40f);

        // Takes the first four bends of at least 60 degrees. With fewer, the slice itself throws
        // and fails the test.
        var corners = Bends(road, first, leastDegrees: 60f)[..4];
        Assert.InRange(corners[0].Entry, 60f, road.RaceLength);
        // The fourth bend must leave 654 m of the stage after it.
        Assert.InRange(corners[3].Exit, 0f, road.RaceLength - 654f);
        Assert.All(corners.Zip(corners.Skip(1)), pair => Assert.InRange(pair.Second.Entry - pair.First.Exit, 22f, 500f));

        // This call configures the third stage, so RaceLength below is no longer that of the
        // first.
        var bends = Bends(road, track.FindStage("vuzezad-s3"), leastDegrees: 25f);
        Assert.InRange(bends.Zip(bends.Skip(1), (bend, next) => next.Entry - bend.Exit).Max(), 150f, road.RaceLength);
        // A bend may run past the finish, so the last one that ends before it is taken. At least
        // 90 m must follow it.
        Assert.InRange(bends.Last(bend => bend.Exit < road.RaceLength).Exit, 0f, road.RaceLength - 90f);
    }

    [Theory]
    [MemberData(nameof(Tracks))]
    public void NoHoleOpensBetweenTheRoadAndTheForestsEdge(string key)
    {
        LevelGame.Part[] floors =
        [
            LevelGame.Part.Asphalt, LevelGame.Part.Ground, LevelGame.Part.Retaining, LevelGame.Part.Trim, LevelGame.Part.Water,
            LevelGame.Part.Bores,
        ];
        Mesh[] meshes = Assets.Load<LevelGame>(LevelTrack.GameResource(key)).groupMeshes;
        TriangleTree floor =
            Roads.Tree(meshes.Where((_, k) => floors.Contains((LevelGame.Part)(k % LevelGame.Parts))).Select(m => (m, m.ReadTriangles())));
        LevelLayout layout = LevelDraft.Of(key).Layout;
        LevelGeometry g = layout.Geometry;

        List<string> holes = [];
        for (int i = 0; i < g.SampleCount; i++)
        {
            RoadSample s = g.Sample(i);
            // Starts and stops half a metre inside the edges. Steps are 0.11 m within 8 m of the
            // middle, where small gaps matter to a car, and 0.9 m further out.
            for (float x = 0.5f - g.Edge(i, Sides.Left); x < g.Edge(i, Sides.Right) - 0.5f; x += MathF.Abs(x) < 8f ? 0.11f : 0.9f)
            {
                // The ray begins 60 m above the road and reaches 90 m below it, so high banks and
                // deep drops are both found. It falls 0.3 m past the sample, off the row of the
                // sample itself.
                Vector3 above = s.position + s.right * x + s.forward * 0.3f + Vector3.Up * 60f;
                if (!floor.Raycast(above, Vector3.Down, 150f, out _)) holes.Add($"{layout.Context.along[i]:0} m, {x:0.0} across");
            }
        }
        Assert.True(holes.Count == 0, $"{holes.Count} holes: {string.Join("; ", holes.Take(30))}");
    }

    [Theory]
    [MemberData(nameof(Tracks))]
    public void NearEveryBendSomethingStandsWhereTheCarIsStopped(string key)
    {
        const float exitLength = 30f;
        LevelLayout layout = LevelDraft.Of(key).Layout;
        LevelGeometry g = layout.Geometry;

        // The corner mask is 1 in a bend and fades to 0 over the 30 m after its exit. An open edge
        // 15 m past a bend would still give about 0.5 and be listed.
        Assert.Empty(
            from i in Enumerable.Range(0, g.SampleCount)
            where g.Sample(i).edgeLeft == (int)EdgeKind.Open || g.Sample(i).edgeRight == (int)EdgeKind.Open
            where layout.Context.CornerMask(layout.Context.along[i], exitLength) > 0f
            select layout.Context.along[i]);
    }

    /// <summary>Where a stage really bends, in metres from its start.</summary>
    static List<(float Entry, float Exit)> Bends(RaceTrack road, TrackStageDefinition stage, float leastDegrees)
    {
        // A curvature of 0.008 is a radius of 125 m, and anything gentler does not count as part
        // of the bend's core.
        const float step = 2f, coreCurvature = 0.008f;
        road.ConfigureRaceStage(stage.startControlPointIndex, stage.endControlPointIndex, useFullLoop: false);
        List<(float, float)> bends = [];
        foreach (CornerAnalyzer.CornerInfo corner in CornerAnalyzer.Analyze(road, 0f, 0f))
        {
            // Takes a sample every 2 m: a corner of 9 m gives five, at 0 to 8 m. If the exit lies
            // well before the entry, the count is held at 0 and the corner drops out.
            var samples = Enumerable.Range(0, Math.Max(0, (int)((corner.exitDistance - corner.entryDistance) / step) + 1))
                .Select(k => corner.entryDistance + k * step)
                .Select(at => (At: at - road.RaceStartDistance, Curvature: CornerAnalyzer.SampleCurvature(road, at, step)));
            float[] core = [.. samples.Where(sample => MathF.Abs(sample.Curvature) >= coreCurvature).Select(sample => sample.At)];
            // Curvature times step is the angle turned in radians. At a radius of 50 m, 26 samples
            // give 0.02 * 2 * 26 = 1.04, about 60 degrees. Signs are kept until after the sum, so
            // turns in opposite directions cancel.
            float turned = MathF.Abs(samples.Sum(sample => sample.Curvature * step)) * Maths.Rad2Deg;
            // A bend counts if its core overlaps the stage, so Entry can be negative and Exit can
            // exceed the race length.
            if (core.Length > 0 && core[^1] > 0f && core[0] < road.RaceLength && turned >= leastDegrees) bends.Add((core[0], core[^1]));
        }
        return bends;
    }
}

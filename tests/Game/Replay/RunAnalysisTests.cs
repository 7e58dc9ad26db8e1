/*
 * Checks how a recorded run is graded, scored, drawn and compared with an earlier one, mostly on
 * runs made by arithmetic instead of driving. Drive builds such a run from a speed for each place
 * on a straight 300 m road, so expected times can be worked out by hand. A test then adds events
 * or removes samples before it calls the grading or scoring, which read the run as it stands at
 * that moment. The profile tests go through a real file, and one test records a real drive for its
 * standing start.
 */
using Vantor.App;
using Vantor.Race;
using Vantor.UI.Race;
using static Vantor.Track.CornerAnalyzer;

namespace Vantor.Tests;

public sealed class RunAnalysisTests : SceneTest
{
    /// <summary>
    /// In metres per second: a sample every 0.1 s is then 2 m from the last, so sample 60 lies at
    /// 120 m and the whole run has 151 samples.
    /// </summary>
    const float Ideal = 20f;

    static readonly CornerInfo Corner = new(100f, 130f, 160f, direction: 1, severity: 1f);

    /// <summary>
    /// The slow stretches cost about 0.4 s (35 m at 16 instead of 20), 0.8 s (16 m at 10) and 2.6 s
    /// (35 m at 8), and the grade falls with them. A range from 0 to 0 is empty, so nothing is slow
    /// there. An incident decides the advice even where the exit was slow too; a spin lowers a
    /// perfect corner to OK but does not lift a worse one, and a wall leaves no grade.
    /// </summary>
    [Theory]
    [InlineData(0f, 0f, 20f, null, CornerGrade.Perfect, CornerAdvice.OnTheLimit)]
    [InlineData(80f, 115f, 16f, null, CornerGrade.Good, CornerAdvice.SlowEntry)]
    [InlineData(122f, 138f, 10f, null, CornerGrade.OK, CornerAdvice.SlowMiddle)]
    [InlineData(145f, 180f, 8f, null, CornerGrade.None, CornerAdvice.SlowExit)]
    [InlineData(0f, 0f, 20f, RunEventKind.OverRotation, CornerGrade.OK, CornerAdvice.Spin)]
    [InlineData(145f, 180f, 8f, RunEventKind.OverRotation, CornerGrade.None, CornerAdvice.Spin)]
    [InlineData(0f, 0f, 20f, RunEventKind.WallContact, CornerGrade.None, CornerAdvice.Wall)]
    public void A_corner_is_graded_by_where_it_was_slow_and_what_happened(
        float slowFrom, float slowTo, float speed, RunEventKind? incident, CornerGrade grade, CornerAdvice advice)
    {
        RunAnalysisData run = Drive(metres => metres >= slowFrom && metres < slowTo ? speed : Ideal);
        // Sample 60 is at 120 m, inside the corner, also in the case with a slow exit, because
        // that begins only at 145 m.
        if (incident is { } kind) run.Events.Add(new(kind, 6f, 120f, 1f, 0, SampleIndex: 60));
        run.GradeCorners([Corner], null);
        Assert.Equal((grade, advice), (Assert.Single(run.Corners).Grade, run.Corners[0].Advice));
    }

    [Fact]
    public void A_corner_just_after_a_standing_start_costs_no_time()
    {
        GameStartup.Stages.Run(() => ReplaySubject.Record(DriveSetup.From("akebi-s4", new Arguments([])), seconds: 12f));
        RunAnalysisData run = RunAnalysisRecorder.LastRun;
        // The first corner has to begin within 50 m of the start, or the car would be up to speed
        // and the test would prove nothing.
        Assert.InRange(run.Corners[0].EntryDistance - run.RaceStart, 0f, 50f);
        Assert.InRange(run.Corners[0].TimeLost, 0f, 0.1f);
        Assert.True(run.Samples[^1].HasIdeal);
    }

    [Fact]
    public void Corners_that_touch_are_both_graded_and_one_that_was_jumped_is_not()
    {
        RunAnalysisData run = Drive(_ => 19f);
        // The second corner begins at 160 m, exactly where the first one ends.
        CornerInfo[] corners = [Corner, new(160f, 180f, 200f, direction: -1, severity: 1f)];
        run.GradeCorners(corners, null);
        Assert.Equal([0, 1], run.Corners.Select(corner => corner.CornerIndex));

        // Takes out the samples round the first corner's middle at 130 m, as if the car had flown
        // over it. Grading again replaces the old result, and the corner that is left keeps index
        // 1, its place in the list.
        run.Samples.RemoveAll(sample => sample.Distance is > 105f and < 150f);
        run.GradeCorners(corners, null);
        Assert.Equal(1, Assert.Single(run.Corners).CornerIndex);
    }

    [Fact]
    public void A_wall_dips_the_scores_round_it_and_gets_a_marker()
    {
        RunAnalysisData run = Drive(_ => Ideal);
        // The overtake has sample index -1, belonging to no sample, and must neither disturb the
        // scores nor get a marker.
        run.Events.AddRange(new(RunEventKind.WallContact, 10f, 200f, 1f, -1, 100), new(RunEventKind.Overtake, 0f, 0f, 1f, -1, -1));
        run.BuildScores();
        Assert.Equal(0.02f, run.Scores[100], 0.001f);
        // Twenty samples are 2 s or 40 m, by which the dip must have ended on both sides.
        Assert.Equal((1f, 1f), (run.Scores[80], run.Scores[120]));

        Mesh line = RunLineMeshBuilder.Build(run, new(Vector2.Zero, 1f / 300f, 0f, 0f, 1f), RunLens.Rating);
        // The ribbon has two vertices a sample and two triangles between neighbours; the wall's
        // marker adds 6 and 8. For 151 samples that gives 308 of each.
        Assert.Equal((2 * run.Samples.Count + 6, 2 * (run.Samples.Count - 1) + 8), (line.VertexCount, line.TriangleCount));
    }

    [Fact]
    public void A_saved_profile_tells_where_the_next_run_lost_its_time()
    {
        RunAnalysisData run = Drive(metres => metres is >= 100f and < 160f ? 10f : Ideal);
        RunTimeProfile.FromSamples(Drive(_ => Ideal).Samples, 0f, 300f, 15f).Save("pass");
        Assert.StartsWith("PRNV\u0001", File.ReadAllText(RunTimeProfile.FilePath("pass")), StringComparison.Ordinal);
        run.PreviousBestProfile = RunTimeProfile.Load("pass");
        Assert.Equal(0f, run.DeltaOverSpan(0f, 95f), 0.01f);
        // The 60 m from 100 to 160 take 6 s at 10 m/s instead of 3 s at 20, so 3 s are lost, and a
        // loss counts as positive.
        Assert.Equal(3f, run.DeltaOverSpan(95f, 200f), 0.1f);
        // Gains have the opposite sign to the delta. Sample 50 is at 100 m and the slow part moves
        // 1 m a sample, so sample 70 is at 120 m, well inside it.
        Assert.Equal(-1f, RunLineMeshBuilder.DeltaGains(run)[70]);
    }

    /// <summary>
    /// Each case overwrites four bytes. A wrong opening mark, version or a word at 12 outside zero
    /// to one million is refused without a word; exactly one million passes that limit and fails
    /// later with a warning, as does 0x7FC00000, which is NaN when read as a float.
    /// </summary>
    [Theory]
    [InlineData(0, 7, false)]
    [InlineData(4, 2, false)]
    [InlineData(12, -5, false)]
    [InlineData(12, 1_000_001, false)]
    [InlineData(12, 1_000_000, true)]
    [InlineData(20, 0x7FC00000, true)]
    public void A_damaged_profile_is_refused(int offset, int word, bool warns)
    {
        RunTimeProfile.FromSamples(Drive(_ => Ideal).Samples, 0f, 300f, 15f).Save("pass");
        byte[] bytes = File.ReadAllBytes(RunTimeProfile.FilePath("pass"));
        BitConverter.GetBytes(word).CopyTo(bytes, offset);
        File.WriteAllBytes(RunTimeProfile.FilePath("pass"), bytes);
        Assert.Null(RunTimeProfile.Load("pass"));
        Assert.Equal(warns, Warnings.Exists(warning => warning.StartsWith("[RunTimeProfile] Load failed: ")));
    }

    /// <summary>
    /// Each step moves on by the speed at its start times 0.1 s, and a sample's time is its index
    /// times 0.1. The speed must stay above zero everywhere, or the loop would never reach the end.
    /// </summary>
    static RunAnalysisData Drive(Func<float, float> speedAt)
    {
        var run = new RunAnalysisData { RaceLength = 300f };
        for (float metres = 0f; metres <= run.RaceLength; metres += speedAt(metres) * 0.1f)
            run.Samples.Add(new(run.Samples.Count * 0.1f, metres, speedAt(metres), RoadLocal: Vector3.Forward * metres, IdealSpeed: Ideal));
        return run;
    }
}

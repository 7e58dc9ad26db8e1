/*
 * Feeds made-up slides, tick by tick, to the judge, the chain scorer, the points and the zones,
 * without a car or a road. Drive turns seconds, angle, speed and lateral offset into frames for
 * the judge, while the scorer is ticked directly with Slide values. The constructor has to
 * configure the judge and start the scorer before either is fed. The points tests then tick a
 * DriftBattlePoints from both.
 */
using Vantor.Race;
using static Vantor.Race.DriftBattleRunState;

namespace Vantor.Tests;

/// <summary>The drift scorer, the referee and the zones, on slides that are made up.</summary>
public sealed class DriftScoringTests : SceneTest
{
    const float Tick = 0.02f, JudgedEnd = 905f;

    readonly DriftBattleJudge judge = new();
    readonly DriftCompetitionScorer scorer = new Node("Points").Add<DriftCompetitionScorer>();
    /// <summary>
    /// Carried on from one Drive call to the next, so the parts of a run join up. A test may set it
    /// to jump to another place on the section.
    /// </summary>
    float distance;

    public DriftScoringTests()
    {
        // Its only corner turns right and lies near the end.
        var section = new DriftBattleSectionDefinition { judgedStart = 0f, judgedEnd = JudgedEnd, firstCornerIndex = 0, cornerCount = 1 };
        judge.Configure(section, [new(600f, 650f, 700f, 1, 1f)], data: null, roadHalfWidth: 3.5f);
        scorer.SetRunning(true);
    }

    /// <summary>
    /// The grip between two slides decides. Changing sides after 0.4 s of grip is a transfer, after
    /// 0.7 s it is nothing. If the first slide lasted only 0.4 s, the change is a flick. Returning
    /// to the same side is a correction after 0.2 s of grip, but 0.1 s is overlooked.
    /// </summary>
    [Theory]
    [InlineData("left 1, grip 0.4, right 0.4", 1, 0, 0)]
    [InlineData("left 1, grip 0.7, right 0.4", 0, 0, 0)]
    [InlineData("left 0.4, grip 0.2, right 0.4", 0, 1, 0)]
    [InlineData("left 1, grip 0.2, left 0.4", 0, 0, 1)]
    [InlineData("left 1, grip 0.1, left 0.4", 0, 0, 0)]
    public void The_judge_tells_transfers_from_flicks_and_corrections(string run, int transfers, int flicks, int corrections)
    {
        foreach (string[] part in run.Split(", ").Select(part => part.Split(' ')))
            Drive(float.Parse(part[1]), part[0] switch { "left" => -30f, "right" => 30f, _ => 0f });

        Assert.Equal((transfers, flicks, corrections), (judge.Transfers, judge.Flicks, judge.Corrections));
    }

    [Fact]
    public void Faults_cost_their_price_once()
    {
        Drive(1f, 30f);
        // 0.6 s at 110 degrees is 30 ticks, yet the spin is charged as a single 15.
        Drive(0.6f, 110f);
        Assert.Equal((15f, "SPIN"), (judge.SpinLoss, judge.LastEvent.Text));
        Drive(0.2f, 0f);
        // 4.8 m from the middle is 1.3 m beyond the half width of 3.5 m. Unlike the spin, this
        // loss grows with time and comes to about 16 after 1.6 s.
        Drive(1.6f, 0f, lateral: 4.8f);
        Assert.Equal("OFF ROAD", judge.LastEvent.Text);
        Assert.InRange(judge.OffRoadLoss, 15.5f, 16.5f);

        (distance, float before) = (612f, judge.Total);
        // From 612 m the slide reaches 623 m and the grip about 656 m, so the car straightens
        // within the corner set up at 600 to 700 m.
        Drive(0.5f, 30f);
        Drive(1.5f, 0f);
        Assert.Equal((1, 4f), (judge.Straightens, judge.StraightenLoss));
        Assert.InRange(before, 0f, 100f);
    }

    /// <summary>
    /// A negative speed also makes the distance fall: -20 m/s for 1.4 s takes the car 28 m back.
    /// </summary>
    [Theory, InlineData(0f, 4.1f, "STOPPED"), InlineData(-20f, 1.4f, "WRONG WAY")]
    public void A_player_who_stops_or_turns_round_has_no_valid_run(float speed, float seconds, string reason)
    {
        Drive(1f, 30f);
        Drive(seconds, 0f, speed: speed);

        Assert.Equal((Invalid, reason), (judge.State, judge.InvalidReason));
    }

    [Fact]
    public void A_chain_grows_survives_a_dip_and_is_banked_on_grip()
    {
        var slide = new DriftCompetitionScorer.Slide(45f, 100f, 1f, 0f);
        // 24 km/h is too slow to open a chain, although angle and engagement would do.
        scorer.Tick(slide with { SpeedKmh = 24f }, 0.1f, 1f);
        Assert.False(scorer.ChainActive);

        scorer.Tick(slide, 0.1f, 1f);
        Assert.Equal(9.3366f, scorer.ActiveScore, 3);
        // Ten ticks make a dip of 0.2 s, which the chain outlasts. The angle of -20 that follows
        // lies on the other side and counts as a transition.
        for (int i = 0; i < 10; i++) scorer.Tick(slide with { Angle = 5f, Engagement = 0.2f }, Tick, 1f);
        scorer.Tick(slide with { Angle = -20f }, Tick, 1f);
        Assert.Equal((true, 1), (scorer.ChainActive, scorer.TransitionCount));

        // Without angle or engagement the chain closes at once. Its points are banked as a whole
        // number, and with nothing left active the run score equals the bank.
        scorer.Tick(slide with { Angle = 0f, Engagement = 0f }, Tick, 1f);
        Assert.Equal((false, 11, 11), (scorer.ChainActive, scorer.BankedTotal, scorer.RunScore));
    }

    [Fact]
    public void Points_are_never_taken_below_zero_and_only_while_they_count()
    {
        var points = new DriftBattlePoints { SkillScale = 0.9f };
        points.Configure(JudgedEnd);
        Assert.Equal(0, points.AddPenalty(100));
        Drive(0.1f, 30f);
        points.AddBonus(300);
        points.Tick(scorer, judge, Tick);
        // The skill scale applies to the bonus: 300 * 0.9 = 270.
        Assert.Equal(270, points.Total);
        // AddPenalty returns what was really taken. From 270 that is 100, 100, the remaining 70,
        // then 0.
        Assert.Equal((100, 100, 70, 0), (points.AddPenalty(100), points.AddPenalty(100), points.AddPenalty(100), points.AddPenalty(100)));
        Assert.Equal(270, points.TakenByWalls);

        points.Freeze(scorer);
        // A bonus after Freeze is ignored, so the total stays at 0.
        points.AddBonus(300);
        Assert.Equal((0, true), (points.Total, points.Done));
    }

    [Fact]
    public void The_rivals_bar_ends_at_his_final_points()
    {
        var points = new DriftBattlePoints();
        points.Configure(JudgedEnd);
        while (!points.Done)
        {
            // One tick at 22 m/s is 0.44 m, so the 905 m take about 2057 rounds.
            Drive(Tick, 30f);
            points.AddBonus(1);
            points.Tick(scorer, judge, Tick);
        }
        Assert.Equal(points.Total, points.PointsAt(1f));
    }

    /// <summary>
    /// The car moves 0.1 m a tick, or 5 m/s. 3.5 m in the band are 0.7 s and earn the top grade,
    /// 2.9 m are 0.58 s and earn nothing. 14 degrees are too few at any length, and 2 m further in
    /// only the lowest grade is left.
    /// </summary>
    [Theory]
    [InlineData(0f, 20f, 3.5f, 3, 500)]
    [InlineData(0f, 20f, 2.9f, 0, 0)]
    [InlineData(0f, 14f, 10f, 0, 0)]
    [InlineData(-2f, 20f, 10f, 1, 100)]
    public void A_zone_is_graded_by_how_long_the_tail_was_held_in_it(float lateral, float angle, float metres, int grade, int bonus)
    {
        var layout = new DriftBattleZoneLayout(new DriftBattleSectionDefinition
        {
            zones = [new() { type = DriftBattleZoneType.Outer, start = 100f, length = 10f, side = DriftBattleZoneSide.Right }],
        });
        layout.Configure(4f);
        var zones = new DriftBattleZones(layout);
        var points = new DriftBattlePoints();
        // The zone is judged at the tail, so entry is the car's distance at which its tail reaches
        // 100 m.
        float step = 0.1f, entry = 100f - zones.RearOffset, inTheBand = 3f;

        int left = -1;
        // Tick returns -1 until a zone is left behind, then that zone's index. After the given
        // metres the car switches to the other side of the road.
        for (float at = entry - 5f; left < 0; at += step)
            left = zones.Tick(Running, scoring: true, at, at < entry + metres ? inTheBand + lateral : -3f, yaw: 0f, angle, Tick, points);

        Assert.Equal((0, grade, bonus), (left, zones.GradeOf(0), points.Total));
    }

    /// <summary>
    /// 80 is lifted to the 100 before it, and 5000 is cut to the score of 900.
    /// </summary>
    [Fact]
    public void A_targets_splits_never_fall_and_never_pass_its_score() =>
        Assert.Equal([100, 100, 250, 900], DriftRecordZoneRun.Tidy([100, 80, 250, 5000], 900));

    void Drive(float seconds, float angle, float speed = 22f, float lateral = 0f)
    {
        // Half a tick of margin keeps rounding from adding or losing a tick: 0.1 s gives five.
        for (float time = 0f; time < seconds - Tick / 2f; time += Tick)
            judge.Tick(new DriftBattleFrame(distance += speed * Tick, lateral, angle, speed, WallScraping: false, Tick));
    }
}

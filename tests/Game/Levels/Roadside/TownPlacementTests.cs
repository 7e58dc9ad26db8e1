/*
 * Runs single placement rules on a straight level and compares the planned sites with places
 * worked out by hand. The constructor sets up two kinds and the road; SideRoad or Town then adds
 * what a rule can follow, and Plan hands the rules to the planner and returns the valid sites.
 * Places turns a site into distance along the road and distance behind its edge, which is simple
 * only because the road runs along z.
 */
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Roadside;

/// <summary>The rules that follow side roads, crossings and the fronts of a town.</summary>
public class TownPlacementTests : RoadsideTest
{
    static readonly PlacementRule Post = new() { id = 1, kind = "post", wireSet = -1 };

    public TownPlacementTests()
    {
        PlacementKind Kind(string id) => new() { id = id, aim = PlacementAim.FaceTraffic, setBack = 1, footprint = 0.5f, sink = 0 };
        // The order counts: sites name their kind by its index here, 0 for post and 1 for hedge.
        Data.placementStyle = new() { catalog = new() { kinds = [Kind("post"), Kind("hedge")] } };
        Straight();
    }

    List<PlacementSites.Site> Plan(params PlacementRule[] rules)
    {
        Data.placementStyle.rules = rules;
        SitePlanner.Plan(Layout, new LevelGround(Layout));
        // Some tests call Plan several times and expect only the sites of the last call, so the
        // planner has to start this list afresh.
        return PlacementSites.All.FindAll(site => site.valid);
    }

    void SideRoad(int side, Func<RoadJunction, RoadJunction> change)
    {
        // Node 9 stands at 90 m.
        Data.junctions.Add(change(new() { side = side, node = 9, width = 5, legs = [new() { length = 20 }] }));
        SpanPlanning.Fill(Layout);
    }

    /// <summary>A front from 40 to 120 m, a driveway from 70 to 80 m, and three houses 3, 5 and 4 m behind the edge.</summary>
    void Town()
    {
        Data.junctions.Add(new() { kind = JunctionKind.Mouth, side = 1, node = 4, endNode = 12, padDepth = 14 });
        SpanPlanning.Fill(Layout);
        FrontageSpans.All.Add(new() { side = 1, start = 40, end = 120, gutter = 0.5f, mouthCount = 1 });
        FrontageSpans.Mouths.Add(new() { behind = 70, ahead = 80, outline = [] });
        foreach (var (building, (along, back)) in new[] { (50f, 3f), (62f, 5f), (88f, 4f) }.Index())
        {
            // A footprint is 3 m deep to either side of its centre, so its front lies exactly back
            // metres behind the edge. Along the road it covers 4 m each way, which leaves 54 to 58
            // m free between the first two houses.
            var centre = new Vector2(HalfWidth + back + 3, along);
            FrontageSpans.Lots.Add(new() { building = building, start = along - 4, end = along + 4 });
            FrontageSpans.Footprints.Add(
                new() { building = building, centre = centre, axisX = Vector2.UnitY, axisZ = -Vector2.UnitX, halfX = 4, halfZ = 3 });
        }
    }

    static (float along, float back)[] Places(List<PlacementSites.Site> sites) =>
        [.. sites.Select(site => (MathF.Round(site.position.Z, 1), MathF.Round(MathF.Abs(site.position.X) - HalfWidth, 1)))];

    [Theory]
    [InlineData(1, 86.5f)]
    [InlineData(-1, 93.5f)]
    public void A_stop_sign_stands_before_the_line_on_the_left_of_whoever_comes_out(int side, float along)
    {
        Data.roadStyle.stopLineSetback = 4;
        SideRoad(side, junction => junction);

        var sites = Plan(Post with { source = PlacementSource.Junction, before = 2 });

        // Half the width of 5 and the setBack of 1 put the sign 3.5 m from the middle at 90.
        // Whoever comes out on the right has the lower stations on the left, hence 86.5; on the
        // other side it is 93.5.
        Assert.Equal([(along, 6.2f)], Places(sites));
        // The sign faces away from the main road, towards whoever comes out.
        Assert.Equal(side, sites[0].Normal(Vector3.Forward).X, 0.01f);
        Assert.True(sites[0].onGround);
    }

    [Theory]
    [InlineData(false, RoadSurfaceContext.ModeOff, 0)]
    [InlineData(true, 0, 0)]
    [InlineData(true, RoadSurfaceContext.ModeOn, 1)]
    public void A_barred_side_road_has_a_stop_sign_only_when_it_asks_for_one(bool barred, int stopSign, int signs)
    {
        SideRoad(1, junction => junction with { barricade = barred, stopSign = stopSign });

        Assert.Equal(signs, Plan(Post with { source = PlacementSource.Junction }).Count);
    }

    [Fact]
    public void A_crossing_is_announced_to_both_directions_unless_its_sign_is_off()
    {
        int crossing = Array.FindIndex(Data.roadStyle.markKinds, kind => kind.shape == RoadMarkShape.Crossing);
        int belt = Array.FindIndex(Data.roadStyle.markKinds, kind => kind.shape == RoadMarkShape.Belt);
        Data.roadMarks.AddRange(new() { kind = crossing, node = 4 }, new RoadMark { kind = belt, node = 9 });
        Data.roadMarks.Add(new() { kind = crossing, node = 14, crossingSign = RoadSurfaceContext.ModeOff });

        var sites = Plan(Post with { source = PlacementSource.Crossing, before = 6 });

        // The crossing at 40 m gets a sign 6 m before it for each direction, on the left of the
        // oncoming driver and facing him. The belt and the crossing with its sign off get none.
        Assert.Equal([(34f, -1, -1f), (46f, 1, 1f)],
            sites.Select(site => (MathF.Round(site.along), site.side, MathF.Round(site.Normal(Vector3.Forward).Z))));
    }

    [Fact]
    public void A_front_is_lined_piece_by_piece_with_kinds_that_take_turns_and_its_driveway_stays_free()
    {
        Town();

        var sites = Plan(Post with { source = PlacementSource.Front, inTurn = ["post", "hedge"], phase = 5, spacing = 11, before = 4 });

        // The driveway cuts the front into 40 to 70 and 80 to 120 m. Each piece starts 5 m in and
        // goes on by 11, but stays 4 m short of its end, so 67 and 118 drop out.
        Assert.Equal([(45f, 0), (56f, 1), (85f, 0), (96f, 1), (107f, 0)], sites.Select(site => (site.along, site.kind)));
    }

    [Fact]
    public void A_line_of_poles_runs_on_through_a_town_and_is_dressed_only_there()
    {
        Town();
        var poles = Post with { spacing = 30, sidePolicy = LightSide.KeepSide, keepSide = 1, wireSet = 0 };

        var sites = Plan(poles, Post with { source = PlacementSource.Line, kind = "hedge", everyNth = 1, frontsOnly = true });

        // Poles come every 30 m from 15 on, except at 75, which is in the driveway. The second
        // rule follows them and keeps those on the front, 45 and 105.
        Assert.Equal([15f, 45f, 105f, 135f, 165f, 45f, 105f], sites.Select(site => site.along));
    }

    [Fact]
    public void Lot_rules_keep_to_the_line_of_the_houses()
    {
        Town();
        var onLots = Post with { source = PlacementSource.Lot };

        Assert.Equal([(50f, 2.5f), (62f, 4.5f), (88f, 3.5f)], Places(Plan(onLots)));
        // The wider gap from 66 to 84 m holds the driveway and gets nothing.
        Assert.Equal([(56f, 5f)], Places(Plan(onLots with { lotPart = LotPart.Gap })));
        Assert.Empty(Plan(onLots with { chance = 1e-6f }));
        // The chance is as good as nil, so the draw is lost; with an altKind the place then gets
        // the hedge instead of staying empty.
        Assert.Equal(1, Assert.Single(Plan(onLots with { lotPart = LotPart.Gap, chance = 1e-6f, altKind = "hedge" })).kind);
    }
}

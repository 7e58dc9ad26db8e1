/*
 * Checks where SitePlanner puts roadside objects and wires, and what PlacementMesher builds from
 * them. The constructor sets up a catalog with one kind, a box called "post", which the tests then
 * alter. Plan stores the rules in the style and runs the planner, which leaves sites and wire
 * spans in static lists on PlacementSites. Build and the hash read those lists, so Plan must come
 * first, and again after a change to a kind or the road.
 */
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Roadside;

public class PlacementTests : RoadsideTest
{
    readonly Material paint = NewMaterial("Paint"), light = NewMaterial("Light");
    readonly PlacementKind post;
    readonly PlacementStyle style;

    public PlacementTests()
    {
        var root = Node.Dormant("Post");
        root.Add(new MeshRenderer { Mesh = Shapes.Box(Vector3.One), Material = paint });
        // Wires are hung from the slot "top", 8 m up; the wire set below joins it from post to
        // post.
        post = new() { id = "post", model = new Template(root), attach = [new() { slot = "top", point = new(0, 8, 0) }] };
        style = new() { catalog = new() { kinds = [post] }, palette = [paint, light], lampPool = light, lampFlare = light };
        Data.placementStyle = style;
        style.wireTiers = [new() { material = NewMaterial("Wire"), halfWidth = 0.01f, sagPerMetre = 0.02f }];
        style.wireSets = [new() { maxSpan = 50, wires = [new() { fromSlot = "top", toSlot = "top" }] }];
    }

    /// <summary>
    /// Stations keep to the right side, which is 1, and carry no wire. On the straight road of 180
    /// m they sit in the middle of their share: a spacing of 60 gives 30, 90 and 150 m, and 180
    /// gives only 90 m.
    /// </summary>
    static PlacementRule Grid(float spacing) =>
        new() { kind = "post", spacing = spacing, sidePolicy = LightSide.KeepSide, keepSide = 1, wireSet = -1 };

    List<PlacementSites.Site> Plan(params PlacementRule[] rules)
    {
        // The rules go into this fixture's own style. Tests that load a shipped style therefore
        // call the planner directly.
        style.rules = rules;
        SitePlanner.Plan(Layout, new LevelGround(Layout));
        // Refused sites stay in PlacementSites.All with their reason; only the valid ones are
        // returned.
        return PlacementSites.All.FindAll(site => site.valid);
    }

    static Mesh Build(float start, float end)
    {
        var mesh = new Mesh();
        PlacementMesher.Build(start, end, mesh);
        return mesh;
    }

    [Theory]
    [InlineData(0, false, 90, 1, "not allowed")]
    [InlineData(2, false, 74, 1, null)]
    [InlineData(0, true, 90, -1, null)]
    public void A_refused_station_slides_then_flips_and_else_keeps_its_reason(int slides, bool flip, float along, int side, string reason)
    {
        // The mask has one bit for each EdgeKind, so only open edges are allowed.
        post.allowedEdges = 1 << (int)EdgeKind.Open;
        Straight(dress: (at, node) => node with { edgeRight = (int)(at is >= 80 and < 120 ? EdgeKind.Wall : EdgeKind.Open) });

        // The station at 90 m falls on the wall from 80 to 120 m. Steps of 8 m reach 82 and 98 m,
        // still on the wall, and then 74 m, which is open. With flip it stays at 90 m and moves to
        // the left side.
        Plan(Grid(180) with { slideStep = 8, slideTries = slides, flip = flip });

        var site = Assert.Single(PlacementSites.All);
        Assert.Equal((along, side, reason == null), (site.along, site.side, site.valid));
        Assert.StartsWith(reason ?? "", site.reason ?? "");
    }

    [Fact]
    public void What_was_placed_by_hand_wins_and_an_unknown_kind_is_reported()
    {
        Straight();
        Data.placements.AddRange(new() { id = 7, kind = "post", node = 3, side = 1 }, new LevelPlacement { id = 8, kind = "statue" });

        var sites = Plan(Grid(60));

        // Node 3 is at 30 m, where the rule also wants a post. The hand-placed one keeps the spot
        // with its id 7; sites made by a rule have id 0.
        Assert.Equal([(7, 30f), (0, 90f), (0, 150f)], sites.Select(site => (site.id, MathF.Round(site.along))));
        Assert.Equal(["the catalog has no kind \"statue\"", "overlaps a post"],
            PlacementSites.All.Select(site => site.reason).OfType<string>());
    }

    /// <summary>
    /// Beside a rail the set-back counts from x = 3.5, so 0.1, 0.5 and 2 give 3.6, 4 and 5.5. The
    /// ground is still level at 4 m and has fallen by 3.07 m at 5.5 m. Behind a wall the post
    /// stands on the higher ground above it, and on the wall's face x follows the lean.
    /// </summary>
    [Theory]
    [InlineData(PlacementMount.Ground, EdgeKind.Rail, 2f, 5.5f, -3.07f)]
    [InlineData(PlacementMount.Ground, EdgeKind.Rail, 0.5f, 4f, 0f)]
    [InlineData(PlacementMount.Ground, EdgeKind.Wall, 2f, 7.425f, 5.9f)]
    [InlineData(PlacementMount.Strip, EdgeKind.Rail, 0.5f, 4f, 0f)]
    [InlineData(PlacementMount.Strip, EdgeKind.Rail, 2f, 5.5f, -3.07f)]
    [InlineData(PlacementMount.RailTop, EdgeKind.Rail, 0.1f, 3.6f, 0.75f)]
    [InlineData(PlacementMount.WallFace, EdgeKind.Wall, 0.1f, 4.675f, 0.75f)]
    public void The_foot_stands_on_what_the_kind_is_mounted_on(PlacementMount mount, EdgeKind edge, float setBack, float x, float y)
    {
        (post.mount, post.setBack, post.sink) = (mount, setBack, 0);
        Straight(dress: (_, node) => node with { edgeRight = (int)edge });

        var foot = Plan(Grid(180))[0].position;

        Assert.Equal(x, foot.X, 0.02f);
        Assert.Equal(y, foot.Y, 0.02f);
    }

    [Theory]
    [InlineData(90)]
    [InlineData(-90)]
    public void The_shipped_arrow_boards_stand_outside_a_bend_and_point_into_it(float turn)
    {
        Lay([(100, 0), (50, turn), (90, 0)], (_, node) => node with { edgeLeft = (int)EdgeKind.Rail, edgeRight = (int)EdgeKind.Rail });
        Data.placementStyle = Assets.Load<PlacementStyle>("Levels/Styles/Placement/Pass");

        SitePlanner.Plan(Layout, new LevelGround(Layout));

        var boards = PlacementSites.All.FindAll(site => site.valid && PlacementSites.Catalog.kinds[site.kind].id == "arrow-board");
        Assert.InRange(boards.Count, 5, 8);
        foreach (var board in boards)
        {
            var road = EdgeMesher.Station.On(Geometry, Context, board.along);
            // A positive turn goes right, so the outside of the bend is the left, -1.
            Assert.Equal(-Math.Sign(turn), board.side);
            // The model's left has to point across the road to the inside of the bend, whichever
            // way that turns.
            Assert.True(Vector3.Dot(board.Normal(Vector3.Left), road.right) * Math.Sign(turn) > 0.99f);
        }
        // Holds for each kind with a model, placed here or not: a material outside the palette
        // fails the test.
        Assert.All(PlacementSites.Catalog.kinds.Where(kind => kind.model != null), kind =>
            Assert.All(PlacementMesher.Model(kind).materials, material => Assert.Contains(material, Data.placementStyle.palette)));
    }

    [Fact]
    public void Nobody_at_a_hairpin_has_a_double()
    {
        Lay([(100, 0), (80, 170), (90, 0)], (_, node) => node with { edgeLeft = (int)EdgeKind.Rail, edgeRight = (int)EdgeKind.Rail });
        Data.placementStyle = Assets.Load<PlacementStyle>("Levels/Styles/Placement/Pass");
        string[] groups = Data.placementStyle.rules.Single(rule => rule.name == "Fans at hairpins").inTurn;

        SitePlanner.Plan(Layout, new LevelGround(Layout));

        var people = PlacementSites.All.Where(site => site.valid)
            .Select(site => PlacementSites.Catalog.kinds[site.kind].id).Where(groups.Contains).ToArray();
        // There may be no more people than kinds in the rule's list, or a repeat could not be
        // avoided.
        Assert.InRange(people.Length, 3, groups.Length);
        Assert.Distinct(people);
    }

    [Fact]
    public void Wires_run_all_round_a_loop_and_poles_close_up_in_its_bends()
    {
        Lay([(120, 0), (120, 180), (120, 0), (120, 180)], loop: true);

        var poles = Plan(Grid(40) with { wireSet = 0, bendChordCap = 1 });

        float[] gaps = [.. PlacementSites.Spans.Select(span => Vector3.Distance(span.a, span.b))];
        // On a closed loop the last pole is wired to the first, so there are as many spans as
        // poles; an open road has one fewer.
        Assert.Equal(poles.Count, gaps.Length);
        // The bends turn 180 degrees in 120 m, a radius of about 38 m. There the poles stand at
        // half the rule's 40 m or closer.
        Assert.InRange(gaps.Min(), 12, 20);
        Assert.InRange(gaps.Max(), 35, 40);
    }

    [Theory]
    [InlineData(8f, 30f, 5)]
    [InlineData(4.8f, 30f, 0)]      // sags below the lane's clearance
    [InlineData(8f, 60f, 0)]        // longer than the set allows
    public void A_wire_crosses_the_road_only_when_it_is_high_and_short_enough(float height, float spacing, int spans)
    {
        post.attach[0].point.Y = height;
        Straight();

        // Alternating sides make each wire cross the road. Six poles at 30 m give five spans. From
        // 4.8 m, a sag of 0.02 per metre takes off at least 0.6 m over 30 m; at 60 m the span
        // exceeds the set's limit of 50.
        Plan(Grid(spacing) with { wireSet = 0, sidePolicy = LightSide.Alternate });

        Assert.Equal(spans, PlacementSites.Spans.Count);
    }

    [Fact]
    public void Each_sector_gets_its_own_sites_in_the_submeshes_that_the_renderer_expects()
    {
        (post.distanceClass, post.mirrorOnLeft) = (PlacementDistance.Mid, true);
        post.glows = [new() { halfRight = Vector3.Right, halfUp = Vector3.Up, front = Vector3.Back, margin = 0.2f }];
        (post.light, post.lamp) = (new() { on = true }, new() { flareSize = 2, poolSize = new(20, 4) });
        Straight();
        var site = Plan(Grid(40) with { wireSet = 0, keepSide = -1 })[1];

        var mesh = Build(60, 100);

        // Counts are in triangles. Submesh 3 holds the 12 of the box, and 4 holds the lamp's flare
        // and pool, which use the second palette material.
        Assert.Equal([12, 18, 0, 12, 2 + 24], mesh.SubMeshes.ToArray().Select(part => part.IndexCount / 3));
        // The post stands on the left and is mirrored there, yet its faces must still look
        // outward.
        Assert.All(Triangles(mesh, 3), face => Assert.True(Vector3.Dot(Front(face), face[0] - site.position) > 0));
        Assert.All(Triangles(mesh, 1), face => Assert.True(Vector3.Dot(Front(face), site.Normal(Vector3.Back)) > 0));
        // The light from the left reaches across the road but stops 0.35 m short of its far edge.
        Assert.Equal(HalfWidth - 0.35f, Triangles(mesh, 4).Max(face => face.Max(point => point.X)), 0.001f);
        Assert.Equal([false, true], PlacementMesher.LampEntries(style));
        Assert.Equal(2, Build(25, 60).SubMeshes.Length);
    }

    [Fact]
    public void The_hash_follows_sites_and_models_and_the_road_under_an_unlit_pool()
    {
        post.lamp = new() { poolSize = new(6, 30) };
        Straight();
        List<uint> hashes = [Hash()];

        Data.nodes[2] = Data.nodes[2] with { widthLeft = 2 };
        Rebuild();
        hashes.Add(Hash());
        post.setBack = 1;
        hashes.Add(Hash());
        post.model.Root.LocalScale = new(2);
        // The flattened model is cached, so the new scale only counts once its entry is dropped.
        ModelCache.Forget(post.model);
        hashes.Add(Hash());

        Assert.Distinct(hashes);
        // Planning again with nothing changed must give the same hash, or unchanged stretches
        // would look altered.
        Assert.Equal(hashes[^1], Hash());

        uint Hash()
        {
            Plan(Grid(60));
            return PlacementMesher.InputHash(0, 60);
        }
    }

    [Fact]
    public void Tiers_that_share_a_material_share_a_submesh()
    {
        style.wireTiers = [new() { material = paint }, new(), new() { material = paint }, new() { material = light }];

        // The first and third tier share paint and so submesh 0. The tier without a material still
        // takes a number of its own, 1.
        Assert.Equal([0, 1, 0, 2], Enumerable.Range(0, 4).Select(style.WireSub));
        // There are three submeshes, and asking for one past the last gives null instead of
        // failing.
        Assert.Equal([paint, null, light, null], Enumerable.Range(0, style.WireSubCount + 1).Select(style.WireMaterial));
    }
}

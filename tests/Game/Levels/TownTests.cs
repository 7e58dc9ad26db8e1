/*
 * Bakes a small town from text and probes the result with rays from above. The first leg runs
 * straight along z, so on it z is the distance along the road and x the place across, with the
 * left side negative; expected numbers can be worked out from the text by hand. Most tests go from
 * a draft through the baker to a triangle tree of one kind of mesh and then to a height, where
 * null means that nothing lies there. The last ones leave out the baker and try the strip spans
 * and the channel's section alone.
 */
using Vantor.Bakery.Levels;
using Vantor.Story;
using Vantor.Track;

namespace Vantor.Tests.Levels;

/// <summary>Streets, side roads, marks, paths, water and the places of jobs, on a small level that runs along z.</summary>
public sealed class TownTests : SceneTest
{
    /// <summary>
    /// The street falls 3 in 100 from a height of 100, so its centre is at 100 - 0.03 z, which is
    /// 97.9 at 70. The text ends with a line break, as the tests put further lines right behind it.
    /// </summary>
    const string Road = Roads.Styled + """
        style frontage=Pass drainage=Pass strip=Pass water=Pass
        level "Town" open
        anchor 0 100 0
        leg street straight 260 g=-3
        leg pin left r=18 a=90
        leg out straight 100
        side LR all half=3.5 edge=railonly ground=level outer=36 clear=13

        """;

    const string Town = Road + """
        town "Town" LR street+40..street+150 depth=10
        junction "Left" L street+70 width=5 legs=24 lines
        junction "Right" R street+118 width=6 lanes=2 legs=14,10:30 lines
        house "Shop" Levels/Buildings/Store L street+100 back=7 lift=0.2
        layby "Lot" R street+180..street+210 depth=6 profile=gravel
        mark crossing LR street+90
        channel apron L street+160..street+200
        strip "Path" track L via=street+155:9,street+190:14,street+250:9
        water "Pond" lake R shore=out+10:10,out+90:10 width=50 below=2
        job lot "Lot" lot R street+195 back=3
        job lane "Lane" branch L street+70 back=12
        drop shop "Shop"

        """;

    /// <summary>
    /// An earlier build can be handed in for the baker to start from; without one it works from
    /// nothing. The track line is added here, so the texts must not bring their own.
    /// </summary>
    static LevelBaker Bake(string text, LevelBuild earlier = null, int workers = -1)
    {
        var draft = new LevelDraft("Test", text + "\ntrack Test", _ => """{ "levelKey": "Test" }""");
        return LevelBaker.Bake(draft.Source, draft.Layout, earlier, workers);
    }

    /// <summary>
    /// The group meshes lie in runs of LevelGame.Parts, one for each part, so the remainder of the
    /// index tells the part. Meshes without vertices are dropped before their indices are read.
    /// </summary>
    static TriangleTree Drawn(LevelBaker baked, LevelGame.Part part, int subMesh) => Roads.Tree(baked.Game.groupMeshes
        .Where((mesh, k) => k % LevelGame.Parts == (int)part && mesh.VertexCount > 0).Select(mesh => (mesh, mesh.ReadIndices(subMesh))));

    /// <summary>
    /// Drops a ray from 200 down to 0 and gives the height of the first surface it meets: a hit
    /// after 105.9 means 94.1. Null stands for no surface at that place.
    /// </summary>
    static float? HeightOn(TriangleTree floor, float x, float z) =>
        floor.Raycast(new Vector3(x, 200f, z), Vector3.Down, 200f, out var hit) ? 200f - hit.Distance : null;

    [Fact]
    public void ACarIsCarriedAllOverTheTownAndItsJobsStandOnTheGround()
    {
        LevelBaker baked = Bake(Town);
        TriangleTree floor = Roads.Tree([(baked.Path.roadCollision, baked.Path.roadCollision.ReadTriangles())]);
        for (float z = 41f; z < 149f; z += 0.7f)
        {
            // The town reaches 10 beyond the edge at 3.5, so all these points lie within it. A
            // hole gives null, which turns into 9 and falls outside the range, so holes fail like
            // steps do.
            for (float x = -13f; x < 13f; x += 0.45f) Assert.InRange(HeightOn(floor, x, z) - (100f - 0.03f * z) ?? 9f, -0.3f, 0.15f);
        }
        // The places come in the order of the job lines in the text.
        JobPlace lot = baked.Jobs.places[0], lane = baked.Jobs.places[1];
        // Worked out from the line: 3 back from the edge at 3.5 makes x = 6.5, and the slope gives
        // about 94.15 at 195.
        Assert.Equal(0f, Vector3.Distance(new Vector3(6.5f, 94.13f, 195f), lot.parkedPosition), 0.1f);
        Assert.Equal(0f, Vector3.Distance(new Vector3(-3.5f, 97.9f, 70f), lane.branchPoints[0]), 0.1f);
        Assert.Equal(lane.parkedPosition.Y, HeightOn(floor, -15.5f, 70f).Value, 0.01f);
        // The car stands 12 up the side road, facing away from the street at -90, and leaves
        // facing it at 90.
        Assert.Equal((-90f, 90f), (MathF.Round(lane.parkedYaw), MathF.Round(lane.departureYaw)));
        // The shop is on the left, so the stop for its drop must be in the left lane, between the
        // centre and the edge.
        Assert.InRange(baked.Jobs.drops[0].stopLateral, -3f, -1f);
    }

    [Fact]
    public void PavingMeetsItsGuttersAndPathsFindGroundAllTheWay()
    {
        LevelBaker baked = Bake(Town);
        Assert.InRange(baked.TownReports.Values.Max(town => town.WorstStartGap()), 0f, 0.1f);
        Assert.InRange(baked.TownReports.Values.Max(town => town.cornerGap), 0f, 0.001f);
        Assert.InRange(baked.TownReports.Values.Sum(town => town.returnMetres), 40f, 48f);
        // The side road opens at 70 on the left, so the pavement must leave its mouth free.
        Assert.Null(HeightOn(Drawn(baked, LevelGame.Part.Pads, 0), -9f, 70f));

        double asked = baked.PaintReports.Values.Sum(paint => paint.CellArea);
        Assert.InRange(asked, 280, 360);
        // The area the marks ask for and the area really painted may differ by half a square metre
        // over the whole town, so paint neither gets lost nor lies double between sectors.
        Assert.Equal(asked, baked.PaintReports.Values.Sum(paint => paint.PaintArea), 0.5);
        // On the left at 190 the path is led through 14 from the centre, where the ground must
        // carry its surface.
        Assert.InRange(HeightOn(Drawn(baked, LevelGame.Part.Ground, 1), -14f, 190f).Value, 93f, 95f);
    }

    [Fact]
    public void AYardOnAGradeIsPavedWithoutStepsUnderItsHouse()
    {
        TriangleTree paving = Drawn(Bake(Road + """
            layby "Yard" R street+100..street+140 depth=15 profile=forecourt
            house "Shop" Levels/Buildings/Store R street+120 back=9 lift=0.2
            """), LevelGame.Part.Pads, 0);
        for (float x = 6f; x < 16f; x += 0.7f)
        {
            for (float z = 105f; z < 135f; z += 0.05f)
                Assert.Equal(HeightOn(paving, x, z).Value, HeightOn(paving, x, z + 0.05f).Value, 0.01f);
        }
    }

    [Fact]
    public void MarksLieWhereTrafficOnTheLeftNeedsThem()
    {
        LevelBaker baked = Bake(Town + "side LR pin..out antiskid=on bars=on");
        TriangleTree paint = Drawn(baked, LevelGame.Part.Overlays, 2), antiSkid = Drawn(baked, LevelGame.Part.Overlays, 1);
        // The entry is read from the layout, as the bars are placed by their distance before the
        // corner and not by a number in the text.
        float entry = baked.Layout.Context.corners[0].entry;
        (float X, float Z, bool Painted)[] spots =
        [
            (0.9f, 90f, true), (1.35f, 90f, false),                     // a bar of the crossing and the gap beside it
            (-1.5f, 85.8f, true), (1.5f, 85.8f, false), (1.5f, 94.2f, true),    // its stop lines
            (-3.1f, 70f, false), (-3.1f, 60f, true),                    // the edge line breaks for a side road
            (5.85f, 116.5f, true), (5.85f, 119.5f, false),              // only the lane that comes out stops
            (-1.5f, entry - 22f, true), (1.5f, entry - 22f, false), (-1.5f, entry - 21f, false),    // a bar before the corner
        ];
        Assert.All(spots, spot => Assert.Equal(spot.Painted, HeightOn(paint, spot.X, spot.Z) != null));
        Assert.NotNull(HeightOn(antiSkid, 1f, entry - 18f));
        Assert.Null(HeightOn(antiSkid, 1f, entry - 22f));
    }

    /// <summary>
    /// A bake that starts from the build of the unedited town must give the same bytes as a bake
    /// from nothing on a single worker. Thus neither reused pieces nor the number of workers may
    /// show in the result.
    /// </summary>
    [Fact]
    public void AnEditedTownBakesAsOneFromNothingDoes()
    {
        static byte[] Bytes(LevelBaker baked) => [.. AssetFile.Encode(baked.Game), .. AssetFile.Encode(baked.Path)];

        // Moves the house, a point of the path and the crossing, and changes the kind of channel.
        // Replace does nothing when its text is not found, so these strings must follow any change
        // to Town.
        string edited = Town.Replace("street+100 back=7", "street+130 back=9").Replace("street+190:14", "street+190:12")
            .Replace("apron", "flume").Replace("street+90", "street+95");
        Assert.Equal(Bytes(Bake(edited, workers: 1)), Bytes(Bake(edited, Bake(Town).Build)));
    }

    [Theory]
    [InlineData("town T LR street..pin depth=9 profile=stret", "did you mean \"street\"?")]
    [InlineData("junction J L street+50 width=5 legs=12:far", "not a number")]
    [InlineData("mark \"school belt\" L street+50", "is not a range")]
    [InlineData("channel drain L street..pin", "use one of: flume")]
    [InlineData("strip S track L via=street+5:6", "two points or more")]
    [InlineData("water W lake L shore=street,pin:9 width=20 below=2", "is not a point")]
    [InlineData("job a A kerb L street+50 back=3", "add a layby line")]
    [InlineData("job a A branch L street+50 back=9", "no side road")]
    [InlineData("job a A lot L street+50 back=3 eye=9", "is not a camera's place")]
    [InlineData("drop a Nowhere", "there is no house")]
    public void AFaultyLineIsNamedWithAWayToMendIt(string line, string told)
    {
        var draft = new LevelDraft("Test", Road + line + "\ntrack Test", _ => """{ "levelKey": "Test" }""");
        // Some faults are found on reading and others only by the baker, so a draft that reads
        // well is baked before its faults are counted.
        if (draft.Faults.Length == 0) LevelBaker.Bake(draft.Source, draft.Layout);
        LevelFault fault = Assert.Single(draft.Faults);
        // The road's text ends with a line break, so the added line is the one after all its
        // breaks.
        Assert.Equal(Road.Count(letter => letter == '\n') + 1, fault.Line);
        Assert.Contains(told, fault.Text);
    }

    [Fact]
    public void ABedIsCutAtEachCellOfTheRoadAndAPathWhereTheGroundEnds()
    {
        using LevelScope scope = LevelScope.Open();
        var road = new StripRoad(Roads.Lay(Road));
        Vector3[] line = [.. Enumerable.Range(0, 9).Select(i => new Vector3(10f, 98f, 55f + 2.5f * i))];

        // Nine points from 55 to 75 along the road are cut into two spans. At 65.1 only the second
        // one owns the bed, so neighbours do not both dig there.
        Assert.Equal(2, StripSpans.AddResolved(line, 3f, 0f, 0, road));
        Assert.Equal((false, true), (StripSpans.Owns(StripSpans.All[0], 65.1f, 10f), StripSpans.Owns(StripSpans.All[1], 65.1f, 10f)));
        // A path of only 0.4 m is refused and adds no span, which is why the next one is found at
        // index 2.
        Assert.False(StripSpans.Add(0, 0, 1, [new(20f, 8f), new(20.4f, 8f)], 2f, 0f, 0f, 0f, 0f, 0f, 0f, road));
        Assert.True(StripSpans.Add(0, 0, 1, [new(20f, 8f), new(20f, 60f)], 2f, 0f, 2f, 4f, 0f, 0f, 0f, road));
        Assert.True(StripSpans.All[2].clipped);
        // The half width starts at 3 and narrows over the first sections to 1, half of the width
        // of 2 passed in.
        Assert.Equal([3f, 2f, 1f], new[] { 0, 2, 4 }.Select(i => MathF.Round(StripSpans.Sections[StripSpans.All[2].first + i].half, 3)));
        // The path asks for 60 to the side but the ground goes out to 36, so its last section must
        // stop a little before that.
        Assert.InRange(StripSpans.Sections[^1].lateral, 32f, 34.1f);
    }

    [Fact]
    public void AChannelHasItsSectionOrSaysWhatIsWrong()
    {
        List<SectionVertex> section = [];
        new DrainageProfile().BuildSection(section);
        Assert.Equal((10, 0.961f), (section.Count, MathF.Round(section[^1].v, 3)));
        // The two walls of the channel face each other, one towards +X and the other towards -X.
        Assert.True(section[2].normal.X > 0.99f && section[6].normal.X < -0.99f);

        Assert.Null(new DrainageProfile { family = DrainageFamily.ShallowL }.Problem());
        Assert.StartsWith("a transverse crossing", new DrainageProfile { transverse = true, clearDepth = 9f }.Problem());
        Assert.Throws<InvalidOperationException>(() => new DrainageProfile { jointWidth = 0.07f }.BuildSection(section));
        // The list still held the ten vertices of the first section, so a refused profile must
        // leave it empty and not with old ones.
        Assert.Empty(section);
    }
}

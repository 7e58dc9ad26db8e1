/*
 * Bakes short level texts and checks that the result can be driven on, does not depend on the
 * number of threads, and is the same whether it is built from nothing or from an earlier build.
 * One test goes through the content builder: Build writes the text and fills the folder Built,
 * which is then mounted and loaded from. Three others call Roads.Bake in memory and compare the
 * results through Bytes. Built stays mounted until Dispose, which runs after each test.
 */
using Vantor.Bakery.Levels;
using Vantor.Track;

namespace Vantor.Tests.Levels;

public sealed class BakeTests : SceneTest
{
    /// <summary>An open road with one of everything.</summary>
    const string Pass = Roads.Styled + """
        level "Pass" open
        anchor 0 100 0
        leg gate straight 160 g=-2
        leg pin left r=18 a=160 g=-5
        leg ledge straight 200 g=-8
        leg bend right r=60 a=70 g=-4
        leg run straight 300
        side R gate..pin edge=wall wall=3 ground=bank
        side R ledge..bend edge=rail ground=drop view=1 outer=30
        side L run..end outer=36 clear=24
        layby "Yard" L run+40..run+70 depth=16
        house "Workshop" Levels/Buildings/ZaruzaGarage L run+55 back=11
        sculpt "Knoll" R run+150 lateral=10 height=2 radius=8
        place bend-mirror R pin+20
        fog "Hollow" bend..run night density=1.5
        hide "Ridge" gate..pin

        """;

    string Built => Path.Combine(Scratch, "built");

    /// <summary>
    /// The folder is unmounted before the base class is disposed. The call is also made after tests
    /// that never mounted it.
    /// </summary>
    public override void Dispose()
    {
        Assets.Unmount(Built);
        base.Dispose();
    }

    [Theory]
    [InlineData(Pass)]
    [InlineData("level Bare open\nanchor 0 100 0\nleg gate straight 160 g=-2\nleg bend right r=60 a=70")]
    public void ABakedLevelOpensAndCarriesACar(string text)
    {
        Assert.Equal(new ContentBuilder.Result(1, 0), Build(text));
        // Building the unchanged text again must count 0 where the first build counted 1, so a
        // level that is up to date is not baked twice.
        Assert.Equal(new ContentBuilder.Result(0, 0), Build(text));
        Assets.Mount(Built);
        // The key comes from the file name that Build writes, so it is "Test" for either text,
        // whatever name the level line gives.
        LevelTrack track = LevelTrack.Spawn("Test");

        Assert.True(Assets.Load<LevelGame>(LevelTrack.GameResource("Test")).Ready);
        Assert.NotNull(track.TrackSpeedBake);
        Assert.Equal(text == Pass, track.FindSite("Workshop") != null);
        for (float along = 1f; along < track.SplineLength; along += 7f)
        {
            track.GetPointAtDistance(along, out Vector3 point, out _, out Vector3 right);
            // The ray starts 1 m above the road's middle line and 3 m to its right, and ends 1 m
            // below. The hit must lie where the cross slope puts it: with a slope of -0.05, 0.15 m
            // below the middle.
            Assert.True(Physics.Raycast(point + right * 3f + Vector3.Up, Vector3.Down, out RayHit hit, 2f, 1 << LevelPath.RoadLayer));
            Assert.Equal(point.Y + 3f * track.GetCrossSlopeAtDistance(along), hit.Point.Y, 0.02f);
        }
        // 80 m is halfway along the first leg, which falls by 2 percent in both texts, hence a
        // direction with -0.02 in Y.
        track.GetPointAtDistance(80f, out _, out Vector3 downhill, out _);
        Assert.Equal(-0.02f, downhill.Y, 0.001f);
    }

    /// <summary>
    /// Equal bytes show that the order in which threads finish leaves no trace in the output.
    /// </summary>
    [Fact]
    public void OneThreadBakesTheSameBytesAsMany() =>
        Assert.Equal(Bytes(Roads.Bake(Pass, workers: 1)), Bytes(Roads.Bake(Pass, workers: 8)));

    /// <summary>A railway beside two long straights. Between the two texts comes how far out it begins.</summary>
    const string Line = "style strip=Pass rail=Pass\nleg more straight 250\nside R run..end outer=36\nrail Line single R via=run+20:";
    const string Onward = ",run+40:12,run+60:12,run+170:12,more+230:12";

    /// <summary>
    /// The share is a limit on the meshes rebuilt, measured against the first bake. It is 1.5 for
    /// the added leg because a longer road may need more meshes than the first had.
    /// </summary>
    [Theory]
    [InlineData("side LR run+200..end centre=solid", 0.25f)]
    [InlineData("side R run+200..end edge=wall wall=5 half=4.5", 0.7f)]
    [InlineData("sculpt Pit R run+250 lateral=10 height=-2 radius=6", 0.4f)]
    [InlineData("set skirtDepth=2 minRibbonBand=9", 1f)]
    [InlineData("leg more left r=40 a=50", 1.5f)]
    [InlineData(Line + "14" + Onward, 0.7f, Line + "12" + Onward)]    // what is painted further on only counts other metres
    public void AnEditAndItsUndoRebuildLittleAndGiveWhatABakeFromNothingGives(string edit, float mostShareRebuilt, string before = "")
    {
        var cache = new LevelCache(Scratch);
        LevelBaker first = Roads.Bake(Pass + before);
        cache.Store("Test", first.Build);

        // Pass ends with a line break, so the edit becomes a line of its own. The earlier build is
        // read back from the cache, which tests storing and loading as well.
        LevelBaker edited = Roads.Bake(Pass + edit, cache.Load("Test"));
        // At least one mesh must be rebuilt, or the edit had no effect on the meshes and the
        // comparison below would prove little.
        Assert.InRange(edited.MeshesBuilt, 1, first.MeshesBuilt * mostShareRebuilt);
        Assert.Equal(Bytes(Roads.Bake(Pass + edit)), Bytes(edited));
        // The way back starts from the edited build, so pieces made for the edit must not survive
        // in the undone level.
        Assert.Equal(Bytes(first), Bytes(Roads.Bake(Pass + before, edited.Build)));
    }

    [Fact]
    public void FencesAndBarricadesFollowTheirModelsColours()
    {
        const string closed = Pass + "fence timber L run+100..run+130\njunction Closed L run+170 width=4 legs=8,8 barricade";
        var style = Assets.Load<EdgeStyle>("Levels/Styles/Edge/Pass");
        var kit = style.fenceKits.Single(kit => kit.id == "timber");
        var (module, barricade) = (kit.module, style.barricadeModel);
        try
        {
            // The style is changed in place. The second round still has the white fence module of
            // the first, but both its bakes see the same one, so only the barricade's colour
            // differs between them.
            foreach (bool fence in new[] { true, false })
            {
                Paint(Color.Red);
                LevelBaker red = Roads.Bake(closed);
                Paint(Color.White);
                LevelBaker white = Roads.Bake(closed);
                Assert.NotEqual(Bytes(red), Bytes(white));
                // The red build is offered for reuse although the text is the same. Matching a
                // white bake from nothing shows that a model's change also makes old pieces stale.
                Assert.Equal(Bytes(white), Bytes(Roads.Bake(closed, red.Build)));

                void Paint(Color colour) => (fence ? ref kit.module : ref style.barricadeModel) = Box(colour);
            }
        }
        finally
        {
            (kit.module, style.barricadeModel) = (module, barricade);
        }

        static Template Box(Color colour)
        {
            var box = new SolidBuilder();
            box.Add(SolidShapes.Box(Vector3.One), new SolidMaterial(colour, null));
            var node = Node.Dormant("Box");
            box.AddTo(node);
            return new Template(node);
        }
    }

    [Fact]
    public void ADamagedCacheIsIgnored()
    {
        var cache = new LevelCache(Scratch);
        cache.Store("Test", new Vantor.Bakery.Levels.LevelBuild());
        string file = Directory.GetFiles(Scratch).Single();
        // Cutting off the last three bytes leaves a file that begins correctly but ends too soon.
        // Single above needs the stored build to be the one file in the folder.
        File.WriteAllBytes(file, File.ReadAllBytes(file)[..^3]);
        Assert.Null(cache.Load("Test"));
    }

    /// <summary>
    /// Both baked assets go into one array, so a difference in either the path or the game data
    /// makes the comparison fail.
    /// </summary>
    static byte[] Bytes(LevelBaker baked) => [.. AssetFile.Encode(baked.Path), .. AssetFile.Encode(baked.Game)];

    ContentBuilder.Result Build(string text)
    {
        WriteContent(LevelDraft.FileOf("Test"), text);
        // A new builder is made for each call, so what the second call knows of the first cannot
        // come from the builder object.
        return new ContentBuilder([new LevelRecipe()], ScratchContent, Built).Build();
    }
}

/*
 * Checks how RailSpans turns a line's anchors and spans into samples, track pieces and road
 * crossings, and how MeshSlice cuts a model into slabs. Resolve gives the shared line new anchors,
 * runs RailSpans.Resolve against StraightRoad and returns the first resolved line. The results
 * stay in static lists on RailSpans, so a test reads them before it resolves again. Spans and deck
 * settings go onto the shared line and data before that call.
 */
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Levels;

public sealed class RailTests : IDisposable
{
    /// <summary>A straight road along z, 6 m wide, whose forest ends 60 m from its middle.</summary>
    sealed class StraightRoad : IRailRoad
    {
        public bool AnchorWorld(int node, float offset, float lateral, float height, out Vector3 world)
        {
            world = new Vector3(lateral, height, offset);
            return true;
        }

        public bool Near(Vector3 world, float reach, out RailRoadPoint road)
        {
            // A point on the middle line gets side 1, so side is never 0. The road point is filled
            // in even when the answer is false because the point lies beyond reach.
            road = new RailRoadPoint
            {
                side = Math.Sign(world.X) is 0 ? 1 : Math.Sign(world.X), along = world.Z, lateral = MathF.Abs(world.X), rise = world.Y,
                roadHalf = 3f, clear = 5f, forestEdge = 60f, forward = Vector3.Forward,
            };
            return road.lateral <= reach;
        }
    }

    /// <summary>
    /// xUnit makes a new instance for each test, so the scope opens before the fields below are
    /// made and Dispose closes it after the test.
    /// </summary>
    readonly LevelScope scope = LevelScope.Open();
    readonly RailLine line = new() { id = 4 };
    readonly LevelData data;

    public RailTests() => data = new LevelData
    {
        rails = [line],
        railStyle = new RailStyle { kinds = [new RailKind { segment = "track", segmentLength = 10f, bedWidth = 3f }] },
    };

    public void Dispose() => scope.Dispose();

    RailSpans.Line Resolve(params Vector3[] points)
    {
        line.anchors = [.. points.Select(point => new RailAnchor { position = point })];
        RailSpans.Resolve(data, new StraightRoad());
        return RailSpans.Lines[0];
    }

    /// <summary>
    /// A segment is 10 m long. A gap of 31 m takes three, each stretched to 10.333 m with the full
    /// 10 m of model kept; 32 m takes three whole ones and 2 m of a fourth. A lone piece of 9.995 m
    /// is cut instead of squeezed, so its length and cut agree.
    /// </summary>
    [Theory]
    [InlineData(31f, 3, 10.333f, 10f)]      // stretched
    [InlineData(32f, 4, 2f, 2f)]            // three whole ones and the rest of a fourth
    [InlineData(9.995f, 1, 9.995f, 9.995f)]
    [InlineData(19.9995f, 2, 9.99975f, 10f)]
    public void PiecesFillTheGapBetweenTwoAnchors(float length, int pieces, float lastLength, float kept)
    {
        var laid = Resolve(new(10f, 0f, 0f), new(10f, 0f, length));

        Assert.Equal(length, laid.length, 0.001f);
        Assert.Equal(pieces, RailSpans.Pieces.Count);
        Assert.Equal((lastLength, kept), (RailSpans.Pieces[^1].length, RailSpans.Pieces[^1].cut), new Near());
        Assert.Equal((true, true), (RailSpans.Pieces[0].startCap, RailSpans.Pieces[^1].endCap));
    }

    sealed class Near : IEqualityComparer<(float, float)>
    {
        public bool Equals((float, float) a, (float, float) b) =>
            MathF.Abs(a.Item1 - b.Item1) < 0.001f && MathF.Abs(a.Item2 - b.Item2) < 0.001f;

        /// <summary>
        /// Pairs that are only nearly equal must still share a hash, which no hash of their values
        /// could promise, so it is constant.
        /// </summary>
        public int GetHashCode((float, float) pair) => 0;
    }

    [Fact]
    public void ACrossingLowersTheRailOntoTheRoadAndInterruptsTheTrack()
    {
        Resolve(new(-40f, 1f, 0f), new(40f, 1f, 0f));
        var crossing = Assert.Single(RailSpans.Crossings);

        Assert.Equal(90f, crossing.Angle, 0.01f);
        Assert.Equal(0f, RailSpans.Samples[crossing.FirstSample].position.Y, 0.001f);
        // Three metres before the crossing the rail is about half way down from 1 m to 0: it
        // descends on a ramp, not in a step.
        Assert.Equal(0.5f, RailSpans.PointAt(RailSpans.Lines[0], crossing.Enter - 3f, out _, out _).Y, 0.1f);
        Assert.Equal(1f, RailSpans.Samples[0].position.Y);
        // One start cap belongs to the start of the line, the other to the track that resumes
        // after the crossing.
        Assert.Equal(2, RailSpans.Pieces.Count(piece => piece.startCap));
    }

    [Fact]
    public void ADeckEndsWhereABridgeBeginsBesideTheCrossing()
    {
        (data.railStyle.deck, data.railStyle.deckLength) = ("deck", 2f);
        // The road's middle is 40 m along this line and the bridge begins at 46 m, so the deck has
        // to reach past 42 m yet stop by 46 m.
        line.spans = [new RailSpan { kind = RailSpanKind.Bridge, offset = 46f, length = 20f }];
        Resolve(new(-40f, 0f, 0f), new(58f, 0f, 0f));

        var deck = RailSpans.Pieces.Where(piece => piece.run == RailSpans.DeckRun).ToArray();
        Assert.InRange(deck.Max(piece => piece.start + piece.length), 42f, 46f);
        Assert.InRange(deck.Min(piece => piece.start), 29.9f, 38f);
    }

    [Fact]
    public void OnlyWhatAnEditTouchesIsSampledAgain()
    {
        Vector3[] points = [.. Enumerable.Range(0, 8).Select(i => new Vector3(10f, 0f, 20f * i))];
        Resolve(points);
        Assert.Equal(7, RailSpans.LastResampled);
        points[4].X = 12f;
        // Resolve makes new anchor objects for all eight points, so the unchanged ones must be
        // recognised by value. Moving anchor 4 costs four of the seven gaps, more than the two
        // that meet at it.
        Resolve(points);
        Assert.Equal(4, RailSpans.LastResampled);
    }

    [Fact]
    public void SpansDecideWhereTrackAndBallastLie()
    {
        // The bridge covers 20 to 30 m and the bare stretch 50 to 60 m. The tunnel names anchor 9,
        // which a line of two anchors lacks, and must leave the track at 76 m as it is.
        line.spans =
        [
            new RailSpan { kind = RailSpanKind.Bridge, offset = 20f, length = 10f }, new RailSpan { kind = RailSpanKind.Bare, offset = 50f, length = 10f },
            new RailSpan { kind = RailSpanKind.Tunnel, anchor = 9, length = 50f },
        ];
        var laid = Resolve(new(10f, 0f, 0f), new(10f, 0f, 80f));
        RailSpans.Sample At(float distance)
        {
            RailSpans.PointAt(laid, distance, out _, out int sample);
            return RailSpans.Samples[sample];
        }

        Assert.Equal((RailState.Bridge, false), (At(26f).state, At(26f).bed));
        Assert.Equal((RailState.Track, false), (At(56f).state, At(56f).bed));
        Assert.Equal((RailState.Track, true), (At(76f).state, At(76f).bed));
    }

    [Fact]
    public void AModelIsCutIntoSlabsAndItsEndsAreSetApart()
    {
        var box = new SolidBuilder();
        box.Add(SolidShapes.Box(new Vector3(1f, 1f, 2f)), new SolidMaterial(Color.White, null));
        var node = Node.Dormant("Box");
        box.AddTo(node);
        var flat = ModelCache.Of(new Template(node));

        var whole = MeshSlice.Slice(flat, 4, -1f, 1f);
        Assert.Equal((6, 6), (whole.startCap[0].Length, whole.endCap[0].Length));
        // The box is 2 m long in z, so four slabs are 0.5 m each and no triangle may reach across
        // a cut.
        Assert.All(whole.body[0].Chunk(3), triangle => Assert.InRange(triangle.Max(i => whole.vertices[i].Z) - triangle.Min(i => whole.vertices[i].Z), 0f, 0.501f));

        // Clipping at 0 drops the half beyond it, and the end cap at z = 1 goes with it.
        var half = MeshSlice.Slice(flat, 4, -1f, 1f, clip: 0f);
        Assert.Empty(half.endCap[0]);
        Assert.InRange(half.body[0].Max(i => half.vertices[i].Z), -0.001f, 0.001f);
    }
}

/*
 * Gives level texts to the reader and checks the faults it reports, the road it lays out and the
 * text the formatter returns. Faulty texts go through Faults, sound ones through Roads.Lay or
 * LevelReader.Read. Many are made from Roads.Oval by replacing or adding lines, so expected line
 * numbers and distances depend on that text.
 */
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Levels;

public sealed class LevelTextTests : SceneTest
{
    /// <summary>
    /// Each line has one mistake and is paired with a piece of the advice expected for it. The
    /// order matters, as a line's place here decides its number in the text.
    /// </summary>
    static readonly (string Line, string Remedy)[] Mistakes =
    [
        ("sied L all half=4", "did you mean \"side\"?"),
        ("style road=Nope", "add content/Levels/Styles/Road/Nope.json"),
        ("set maxSampleStep=0", "keep it from 0.25"),
        ("side X all half=4", "use one of: L, R, LR"),
        ("side L out..bak half=4", "did you mean \"back\"?"),
        ("side L out half=4", "two dots"),
        ("side L out+1..out+2 half=4", "force a node"),
        ("side L all haf=4", "did you mean \"half\"?"),
        ("side L all half=NaN", "write a number from 2 to 15"),
        ("side L all half=4 half=5", "keep one of the two"),
        ("side L all edge=hedge", "use one of: open, rail"),
        ("side L all centre=none", "a line for LR"),
        ("side L all cliff", "no profile \"cliff\""),
        ("layby Turnout R out..far", "depth= is missing"),
        ("house Inn Nowhere R out back=9", "no template"),
        ("track ../Cars", "the name of a file in content/Tracks"),
        ("fog Mist home..far density=1.5", "stop at \"end\""),
        ("rail Branch single R via=out:9,far:9", "add rail=Pass"),
        ("stage a home..far", "stop at \"end\""),
    ];

    [Fact]
    public void EveryFaultIsReportedInOneRunWithItsLineAndARemedy()
    {
        int firstLine = Roads.Oval.Split('\n').Length;
        LevelFault[] faults = Faults(Roads.Oval + string.Join('\n', Mistakes.Select(mistake => mistake.Line)));

        // The whole list is compared, so a mistake that is missed, reported twice or given the
        // wrong line fails here.
        Assert.Equal(Enumerable.Range(firstLine, Mistakes.Length), faults.Select(fault => fault.Line));
        Assert.All(faults.Zip(Mistakes), pair => Assert.Contains(pair.Second.Remedy, pair.First.Text));
    }

    [Theory]
    [InlineData("straight 200", "straight 160", 2, "go 40 m further on heading 180")]
    [InlineData("far   right r=20 a=180", "far right r=20 a=170", 2, "turn 10 degrees more to the right")]
    [InlineData("far   right r=20", "far right r=2", 4, "keep it from 8")]
    [InlineData("far   right", "far rigth", 4, "did you mean \"right\"?")]
    [InlineData("g=-4", "g=-14", 5, "keep it from -10 to 10")]
    [InlineData("leg home", "leg out", 7, "line 3 already has a leg")]
    [InlineData("leg far", "anchor 0 4 100\nanchor 0 4 99\nleg far", 5, "go 1 m further on heading 180")]
    [InlineData("anchor 0 0 0", "", 3, "put an anchor before this leg")]
    public void AFaultyRoadGivesOneFaultAndNoneThatFollowFromIt(string sound, string faulty, int line, string remedy)
    {
        // Single also rejects faults that merely follow from the first, such as one for the side
        // line whose legs could not be laid. If the sound text were not found in the oval, nothing
        // would be replaced and no fault would come.
        LevelFault fault = Assert.Single(Faults(Roads.Oval.Replace(sound, faulty) + "side L back..near half=4"));
        Assert.Equal(line, fault.Line);
        Assert.Contains(remedy, fault.Text);
    }

    [Fact]
    public void ARoadMayNotCrossItself()
    {
        LevelFault fault =
            Assert.Single(Faults("level A open\nanchor 0 0 0\nleg in straight 200\nleg round right r=40 a=270\nleg over straight 99"));
        Assert.Equal((5, true), (fault.Line, fault.Problem.Contains("\"in\" (line 3)")));
    }

    [Fact]
    public void NoDamagedTextBreaksTheReader()
    {
        const string more = "profile p edge=wall \n side L out..back+9 p \n node far+7 \n track A garage=out+3 \n stage s out..end";
        string[] words = (Roads.Oval + more).Split(' ');
        Assert.NotEmpty(Faults(""));
        for (int i = 0; i < words.Length; i++)
        {
            // Each word in turn is replaced by each damage. The faults are not looked at: the
            // point is that no text makes the reader throw.
            foreach (string damage in (string[])["", "-1", "=", "\"", "@", "..", "\nanchor 0 0 0\n"])
                Faults(string.Join(' ', [.. words[..i], damage, .. words[(i + 1)..]]));
        }
    }

    [Fact]
    public void LegsAreBentOntoTheirAnchorAndAnEditBeforeItMovesNothingAfterIt()
    {
        const string text = "level A open\nanchor 0 0 0\nleg a straight 300\nanchor 2 1 304\nleg b left r=50 a=90 g=5\nleg c straight 60";
        // The first leg would end at (0, 0, 300), so it has to be bent a little to meet the anchor
        // at (2, 1, 304).
        List<RoadNode> nodes = Roads.Lay(text).Data.nodes;
        List<RoadNode> edited = Roads.Lay(text.Replace("leg a straight 300", "leg x straight 99\nleg a straight 200")).Data.nodes;

        // Counts the nodes from the anchor to the end. The exact comparison means that a node must
        // lie right on the anchor. If none did, the index of -1 would give a count that the next
        // line rejects.
        int after = nodes.Count - nodes.FindIndex(node => node.position == new Vector3(2f, 1f, 304f));
        Assert.InRange(after, 10, nodes.Count - 10);
        // From the anchor the left bend leads to (-48, 354) and the last leg 60 m further, to
        // -108. The bend is 78.5 m long at 5 percent, which lifts the road from 1 to about 4.9 m.
        Assert.InRange(Vector3.Distance(new Vector3(-108f, 4.9f, 354f), nodes[^1].position), 0f, 1f);
        // The edit changes the number of legs before the anchor, yet ids as well as positions
        // after it must stay the same.
        Assert.Equal(nodes.TakeLast(after).Select(node => (node.id, node.position)),
            edited.TakeLast(after).Select(node => (node.id, node.position)));
    }

    [Fact]
    public void BendsAndWidthsChangeEvenly()
    {
        LevelLayout road =
            Roads.Lay("level A open\nanchor 0 0 0\nleg a straight 99\nleg b right r=40 a=90\nleg c straight 99\nside R b..c half=5");
        float[] bend = road.Context.curvature;
        // Adds up all changes of curvature. A clean bend rises to 1/40 and falls back once, which
        // gives 2 after multiplying by 40, and any wavering adds to that.
        float turnedBackAndForth = bend.Zip(bend.Skip(1), (a, b) => MathF.Abs(b - a)).Sum();

        Assert.All(bend, curvature => Assert.InRange(curvature * 40f, -0.05f, 1.1f));
        Assert.InRange(turnedBackAndForth * 40f, 2f, 3f);
        // The width may change by at most half a metre over 10 m. The road is about 261 m long, so
        // the furthest point asked for, 259 m, is still on it.
        Assert.All(Enumerable.Range(0, 250), at =>
            Assert.InRange(road.Geometry.Sample(road.SampleAt(at + 10f)).widthRight - road.Geometry.Sample(road.SampleAt(at)).widthRight,
                -0.5f, 0.5f));
    }

    [Fact]
    public void SideLinesOverrideProfilesAndEarlierLinesAndRunOverTheSeam()
    {
        LevelLayout oval = Roads.Lay(Roads.Oval + "side R all edge=rail\nside R home..out+50 hill wall=4\nprofile hill edge=wall wall=2");
        (EdgeKind, float) At(float along) =>
            ((EdgeKind)oval.Geometry.Sample(oval.SampleAt(along)).edgeRight, oval.Geometry.Sample(oval.SampleAt(along)).wallRight);

        // At -20 m and 10 m the range holds on both sides of the seam, with the line's own wall=4
        // winning over the profile's 2. At 90 m the range has ended and the earlier rail line
        // applies.
        Assert.Equal([(EdgeKind.Wall, 4f), (EdgeKind.Wall, 4f), (EdgeKind.Rail, 0f)], new[] { -20f, 10f, 90f }.Select(At));
    }

    [Fact]
    public void ARangeOverAllOfAFlatLoopIsAWholeLap()
    {
        LevelLayout ring = Roads.Lay("level Ring loop\nanchor 0 0 0\nleg a right r=50 a=180\nleg b right r=50 a=180\nhide City all");
        LevelCityHide zone = ring.Data.cityHide[0];
        var (start, end) = ring.Range(zone.startNode, zone.startOffset, zone.endNode, zone.endOffset);

        // Both ends of the range fall on the same point of the loop. It must come out as a lap of
        // about 314 m and not as nothing.
        Assert.Equal(ring.Length, end - start, 0.1f);
    }

    [Fact]
    public void FormattingKeepsTheMeaningAndTheComments()
    {
        const string text =
            Roads.Oval + "  # The   lookout\nside   L @100..@262.8   half=4   # wide\nlayby \"At  @5\" L @10..far depth=5\n";
        LevelSource source = LevelReader.Read("Test", text);
        string tidy = LevelFormatter.Format(text, source.Course);

        // Distances after @ become legs: 262.8 is 100 m of the first leg, 62.8 m of bend and 100 m
        // of the leg back. Spaces and the @ inside quotes stay, as do those within a comment.
        Assert.EndsWith("# The   lookout\nside L far..back+100 half=4  # wide\nlayby \"At  @5\" L out+10..far depth=5\n", tidy);
        // Formatting a tidy text must change nothing, and the line below checks that the road's
        // nodes are the same as before.
        Assert.Equal(tidy, LevelFormatter.Format(tidy, source.Course));
        Assert.Equal(source.Data.nodes, LevelReader.Read("Test", tidy).Data.nodes);
    }

    static LevelFault[] Faults(string text) => new LevelDraft("Test", text, _ => null).Faults;
}

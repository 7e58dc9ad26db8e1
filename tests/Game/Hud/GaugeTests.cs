/*
 * Tests the parts of the gauge cluster: value ranges, numbers, segments, dials, glow, stored
 * settings and the host that holds a cluster together. Show turns a snippet of XML into live nodes
 * under a canvas, so most tests also cover how the markup's fields are read. Values are then
 * pushed in through previews, presets or replay telemetry, and the results are read from texts,
 * colours and mesh sizes. The rest call value or geometry code directly, without any nodes.
 */
using Vantor.UI.Hud;

namespace Vantor.Tests;

public sealed class GaugeTests : SceneTest
{
    Node Show(string xml)
    {
        // The content has to be written before the load below asks for it by the same name.
        WriteContent("Gauge.xml", xml);
        return Assets.Load<Template>("Gauge").Instantiate(Canvas.Create("Canvas").Node);
    }

    /// <summary>
    /// Positions run from 0 to 1. Continue goes past the end but stops at 1.15, and does not go
    /// below 0. Compress nears the same limit smoothly, so 2 gives 1.1498. Wrap takes -0.25 round
    /// to 0.75, and a position that is not a number reads as 0.
    /// </summary>
    [Theory]
    [InlineData(GaugeOverflowMode.Clamp, 1.3f, 1f)]
    [InlineData(GaugeOverflowMode.Continue, 1.3f, 1.15f)]
    [InlineData(GaugeOverflowMode.Continue, -0.2f, 0f)]
    [InlineData(GaugeOverflowMode.Compress, 2f, 1.1498f)]
    [InlineData(GaugeOverflowMode.Wrap, -0.25f, 0.75f)]
    [InlineData(GaugeOverflowMode.Wrap, float.NaN, 0f)]
    public void ARangeShapesWhatLiesBeyondIt(GaugeOverflowMode mode, float position, float expected) =>
        Assert.Equal(expected, new GaugeValueRange { overflow = mode }.Shape(position), 0.0001f);

    /// <summary>
    /// Rounding comes before padding, so 9.6 becomes 010. The minus takes no place from the digits,
    /// and -0.2 rounds to zero and loses its sign.
    /// </summary>
    [Theory]
    [InlineData("", 42f, "042"), InlineData("", -5f, "-005"), InlineData("", 9.6f, "010"), InlineData("", -0.2f, "000")]
    [InlineData("useThousandsSeparator='true' suffix=' rpm'", 7250f, "7,250 rpm")]
    [InlineData("decimalPlaces='1' minimumIntegerDigits='1'", 0.46f, "0.5")]
    public void ANumberIsPaddedAfterItsSign(string fields, float value, string expected)
    {
        Node node = Show($"<Text><With is='GaugeNumber' {fields}/></Text>");
        // A number shows the second argument, while the segments below go by the first.
        node.Get<GaugeNumber>().SetPreview(0f, value, 0f);
        Assert.Equal(expected, node.Get<Text>().Value);
    }

    [Theory]
    [InlineData(false, 0f), InlineData(true, 0.5f)]
    public void SegmentsLightInTurn(bool partial, float fourth)
    {
        string images = string.Concat(Enumerable.Repeat("<Image/>", 10));
        // The inactive colour has no alpha, so the alpha of an image tells how far its segment is
        // lit.
        Node node = Show($"<GaugeSegments partialSegment='{partial}' inactiveColor='#0000'>{images}</GaugeSegments>");
        // 0.35 of ten segments is 3.5: three are fully lit, and the fourth is half lit or dark
        // depending on partialSegment.
        node.Get<GaugeSegments>().SetPreview(0.35f, 0f, 0f);
        Assert.Equal([1f, 1f, 1f, fourth, 0f], node.FindAllInChildren<Image>().Take(5).Select(image => MathF.Round(image.Color.A, 3)));
    }

    [Theory]
    [InlineData(GaugeDialPreset.Tachometer, 10, 9, 0, "9"), InlineData(GaugeDialPreset.Speedometer, 15, 14, 28, "280")]
    [InlineData(GaugeDialPreset.Boost, 7, 24, 0, "2.0")]
    public void APresetSetsTicksAndLabelsOfTheWholeDial(GaugeDialPreset preset, int majors, int minors, int subs, string lastLabel)
    {
        Node node =
            Show("<GaugeDial size='300 300'><GaugeTicks fill='0'/><GaugeLabels fill='0' fontAsset='Fonts/Kanit-Regular SDF'/></GaugeDial>");
        node.Get<GaugeDial>().ApplyPreset(preset);
        (List<GaugeDialTick> ticks, List<GaugeLabelPlacement> labels) = ([], []);
        node.Get<GaugeDial>().Scale.Collect(ticks);
        node.FindInChildren<GaugeLabels>().GetPlacements(labels);
        // GetValues returns the tiers in the order of their values, which must be major, minor,
        // sub to match the list. On the speedometer, 15 majors leave 14 gaps, with one minor and
        // two subs in each.
        Assert.Equal([majors, minors, subs], Enum.GetValues<GaugeDialTier>().Select(tier => ticks.Count(tick => tick.Tier == tier)));
        Assert.Equal((majors, lastLabel), (labels.Count, labels[^1].Text));
        // A hub, four corners and their fringe for each tick.
        Assert.Equal(9 * ticks.Count, node.FindInChildren<GaugeTicks>().Mesh.VertexCount);
    }

    [Fact]
    public void AZoneHidesItsTicksAndLabelsWithItsEnds()
    {
        Node node = Show("""
            <GaugeDial><zones><item fromValue="9" toValue="7" hideTicks="true" labelScale="0"/></zones>
              <GaugeTicks edgeSoftness="0"/><GaugeLabels/>
            </GaugeDial>
            """);
        // Five vertices for each tick here, as an edge softness of 0 leaves out the fringe. The
        // zone's ends are given in reverse and still have to work. The counts fit a dial of 10
        // majors and 9 minors: from 7 to 9, ends included, five ticks and three labels go, leaving
        // 14 and 7.
        Assert.Equal(5 * 14, node.FindInChildren<GaugeTicks>().Mesh.VertexCount);
        Assert.Equal(7, node.FindInChildren<GaugeLabels>().GetPlacements([]));
    }

    [Fact]
    public void RoundedCornersStayInsideTheirSquare()
    {
        List<Vector2> rounded = [];
        GaugeDialMesh.RoundCorners([new(0, 0), new(100, 0), new(100, 100), new(0, 100)], rounded, radius: 10f, segments: 4);
        // Each of the four corners becomes an arc of 4 segments, which has 5 points.
        Assert.Equal(20, rounded.Count);
        // Rounding with radius 10 takes 400 - 314 = 86 from the area of 10000. Arcs bulging the
        // wrong way would miss this by far more than the tolerance, and the positive sign shows
        // that the winding is kept.
        Assert.Equal(10000f - (400f - 100f * MathF.PI), GaugeDialMesh.SignedArea(rounded), tolerance: 10f);
    }

    [Fact]
    public void TheClusterSitsInTheCornerFollowsAReplayAndTakesATheme()
    {
        Screen.Size = new Int2(1080, 2160);
        GaugeClusterHost host = Show("<GaugeClusterHost/>").Get<GaugeClusterHost>();
        // Speed comes in metres per second, so 25 has to read as 90 km/h.
        host.UpdateReplayTelemetry(25f, rpm: 4500f, redlineRpm: 8000f, gear: 3, 0f, 0f, 0f, deltaTime: 0f);
        Assert.Equal(0.72f, host.Node.Rect().AnchorMin.X, 0.0001f);
        Assert.Equal(0.238f, host.Node.Rect().AnchorMax.Y, 0.0001f);
        Assert.Equal(0f, host.Node.FindInChildren<GaugeNeedle>().CurrentAngle, 0.001f);
        Assert.Equal(["90", "km/h", "3"], host.Node.FindAllInChildren<Text>().Select(text => text.Value));

        // A brightness of 0.1 is raised to the floor of 0.55, which then shows in the red channel.
        host.Current.ApplyStyle(GaugeClusterTheme.JdmRed, brightness: 0.1f);
        Assert.Equal(0.55f, host.Node.FindInChildren<GaugeFill>().Node.Get<Graphic>().Color.R);
    }

    [Fact]
    public void StoredSettingsThatMakeNoSenseReadAsSoundOnes()
    {
        // Written past the property, as an old or damaged store might hold it. Brightness is
        // lifted to its floor, and a colour that cannot be parsed falls back to the ice blue
        // theme.
        Preferences.SetFloat(GaugeClusterSettings.BrightnessKey, 0.3f);
        Preferences.SetString(GaugeClusterSettings.CustomColorKey, "purple");
        Assert.Equal(0.55f, GaugeClusterSettings.Brightness);
        Assert.Equal(GaugeClusterSettings.ThemeColor(GaugeClusterTheme.IceBlue), GaugeClusterSettings.CustomColor);
        // The alpha of 00 comes back as FF: a custom colour is kept opaque.
        GaugeClusterSettings.CustomColor = Color.Parse("#33669900");
        Assert.Equal("336699FF", GaugeClusterSettings.CustomColor.ToHexRgba());
    }

    [Fact]
    public void OneGlowDrivesAllBelowItButTheExcluded()
    {
        Node node = Show("""
            <GaugeGlow intensity="2"><GaugeGlowExclude><Image><With is="Glow"/></Image></GaugeGlowExclude></GaugeGlow>
            """);
        Assert.Equal(1f, node.FindInChildren<Glow>().Color.A);
        // Switching this on moves the glow inside from the driven to the excluded, which leaves no
        // shadow to drive.
        node.FindInChildren<GaugeGlowExclude>().IncludeChildren = true;
        Assert.Equal((0, 1), (node.Get<GaugeGlow>().ShadowCount, node.Get<GaugeGlow>().ExcludedCount));
    }
}

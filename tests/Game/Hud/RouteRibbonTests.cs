/*
 * Checks the route ribbon's geometry without a scene. The nested Road turns a heading function
 * into tangents, and RouteRibbonBuilder makes a line from them, either at once or as a profile
 * from which windows are cut. The tests then read points, sections, bend classes and tunnels.
 */
using Vantor.UI.Hud;

namespace Vantor.Tests;

public sealed class RouteRibbonTests
{
    static readonly RouteRibbonConfig Config = new();

    [Theory]
    [InlineData(0f, 0), InlineData(5f, -1), InlineData(-5f, 1)]
    public void TheLineSwingsAwayFromTheBendWithinItsRoomAndEndsInTheMiddle(float degreesAMetre, int side)
    {
        RouteRibbonData data = RouteRibbonBuilder.Build(new Road(600f, metres => degreesAMetre * metres), Config);
        Assert.Equal(side * 40.42f, data.EvaluatePosition(0.5f).X, 0.01f);
        Assert.Equal((new Vector2(0f, -448f), new Vector2(0f, 438f)), (data.EvaluatePosition(-0.5f), data.EvaluatePosition(1.5f)));
        Assert.Equal(-side, data.Sections.MaxBy(section => section.WorldLength).Direction);
    }

    /// <summary>
    /// A bend becomes Medium at exactly 30. At 110 with a peak of 80, a length of 100 gives Sharp
    /// but 50 gives Hairpin.
    /// </summary>
    [Theory]
    [InlineData(29.9f, 20f, 50f, RibbonCornerType.Light), InlineData(30f, 20f, 50f, RibbonCornerType.Medium)]
    [InlineData(110f, 80f, 100f, RibbonCornerType.Sharp), InlineData(110f, 95f, 100f, RibbonCornerType.Hairpin)]
    [InlineData(110f, 80f, 50f, RibbonCornerType.Hairpin)]
    public void BendsAreClassedByHeadingAndPeak(float heading, float peak, float length, RibbonCornerType type) =>
        Assert.Equal(type, RouteRibbonBuilder.Classify(heading, peak, length));

    [Theory]
    [InlineData(30f, 3), InlineData(-30f, 5)]
    public void TwoBendsOfOneSideMergeAcrossAShortStraight(float second, int sections)
    {
        // The straight between the bends is six samples long. Bends of one side swallow it,
        // leaving straight, bend, straight; opposite bends keep it, which makes five sections.
        float[] curvature = [.. Enumerable.Range(0, 101).Select(at => at switch { >= 20 and < 40 => 30f, >= 46 and < 70 => second, _ => 0f })];
        var profile = new RouteRibbonProfile { Curvature = curvature, Spacing = 1f, TotalLength = 100f };
        Assert.Equal(sections, RouteRibbonBuilder.BuildWindow(profile, 0f, 100f, Config).Sections.Length);
    }

    [Fact]
    public void AWindowOverTheSeamOfALoopKeepsItsTunnelsInOrder()
    {
        // The window runs from 840 over the seam at 900 to 240. The tunnel from 780 fills its
        // first 60 of 300 metres, and the one from 30 to 90 lies at 90 to 150.
        RouteRibbonProfile profile = RouteRibbonBuilder.BuildProfile(new Road(900f, _ => 0f, at => at is >= 30f and < 90f or >= 780f), Config);
        var tunnels = RouteRibbonBuilder.BuildWindow(profile, 840f, 300f, Config).Tunnels;
        Assert.Equal("0.00-0.20 0.30-0.50", string.Join(' ', tunnels.Select(tunnel => $"{tunnel.Start:0.00}-{tunnel.End:0.00}")));
        Assert.Equal(2, RouteRibbonBuilder.BuildWindow(profile, 0f, 0.005f, Config).Points.Length);
    }

    sealed record Road(float TotalLength, Func<float, float> Heading, Predicate<float> Tunnel = null) : IRouteRibbonRouteSource
    {
        public bool IsClosedLoop => true;

        public bool EvaluateByDistance(float raceDistance, out Vector3 position, out Vector3 tangent)
        {
            (position, tangent) = (default, Vector2.FromAngle(90f - Heading(raceDistance)).AtHeight(0f));
            return true;
        }

        public bool IsTunnelAtDistance(float raceDistance) => Tunnel?.Invoke(raceDistance) ?? false;
    }
}

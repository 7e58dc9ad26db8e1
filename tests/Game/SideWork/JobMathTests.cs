/*
 * Pins down the arithmetic under the side jobs with plain numbers, without booting the game. Leg
 * distance, remaining distance and braking are checked as single steps or pure functions, while
 * the loss gate and the load sampler carry state from call to call, so their samples have to be
 * fed in order.
 */
using Vantor.Story;

namespace Vantor.Tests.Jobs;

public sealed class JobMathTests
{
    /// <summary>
    /// On a 1000 m lap, 998 to 1 crosses the join and counts 3 m. Six metres in 0.02 s are refused
    /// at speed 40 but counted at 80, so the limit grows with speed. Rolling back is accepted yet
    /// adds nothing.
    /// </summary>
    [Theory]
    [InlineData(998, 1, 10, 0u, true, 3)]
    [InlineData(100, 106, 40, 0u, false, 0)]
    [InlineData(100, 106, 80, 0u, true, 6)]
    [InlineData(100, 97, 10, 0u, true, 0)]
    [InlineData(100, 101, 10, 1u, false, 0)]
    [InlineData(100, float.NaN, 10, 0u, false, 0)]
    public void OnlyMetresReallyDrivenCountTowardsALeg(float from, float to, float speed, uint teleports, bool counted, float metres)
    {
        var leg = new PartsRunLegProgress();
        leg.Begin(from, 0);
        Assert.Equal((counted, metres), (leg.Step(to, teleports, speed, 1000f, closed: true, 0.02f, out _), leg.Distance));
    }

    /// <summary>
    /// The stop is at 100 on a 2000 m lap with 80 m of grace: 150 is 50 m past and gives 0, while
    /// 190 is 90 m past and gives 1910, but only on a closed road.
    /// </summary>
    [Theory]
    [InlineData(1990, true, 110)]
    [InlineData(150, true, 0)]
    [InlineData(190, true, 1910)]
    [InlineData(190, false, 0)]
    public void AStopJustBehindIsPassedAndNotALapAway(float station, bool closed, float remaining) =>
        Assert.Equal(remaining, PartsRunRouteMath.Remaining(station, 100f, 2000f, closed, 80f), 0.01f);

    [Fact]
    public void AStopIsBegunInTimeAndEndsAtItsMark()
    {
        // Braking from 20 at 4 takes 20² / (2 · 4) = 50 m, and the lead is 5 m more; at standstill
        // 20 m remain.
        Assert.Equal((55f, 20f), (PartsRunRouteMath.ArrivalLead(20f, 4f), PartsRunRouteMath.ArrivalLead(0f, 4f)));
        // Landing exactly on the mark counts as crossing it and leaving it does not, so one mark
        // fires once.
        Assert.Equal((true, false), (PartsRunRouteMath.Crossed(9.9f, 10f, 10f), PartsRunRouteMath.Crossed(10f, 10.5f, 10f)));
        // Stopping from 10 within 10 m means slowing by 5 each second: 7.5 m after one second, at
        // rest after two, and held there afterwards.
        var curve = new PartsRunStopCurve(10f, 10f);
        curve.Sample(1f, out float travelled, out float speed, out _);
        Assert.Equal((7.5f, 5f), (travelled, speed));
        curve.Sample(3f, out travelled, out speed, out _);
        Assert.Equal((10f, 0f), (travelled, speed));
    }

    /// <summary>
    /// One metre aside, the piece spans 0.5 to 1.5 over a deck that ends at 1, so half is carried.
    /// Turned by 90 degrees it is 4 m wide on a 2 m deck, again half.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(1, 0, 0.5f)]
    [InlineData(3, 0, 0)]
    [InlineData(0, 90, 0.5f)]
    public void SupportIsTheShareOfTheFootprintOverTheDeck(float aside, float yaw, float support) => Assert.Equal(
        support,
        CargoSupportGeometry.OverlapFraction(new(aside, 0f, 0f), Turn.AboutUp(yaw), default, new(0.5f, 2f), new(1f, 2.5f)), 0.001f);

    [Fact]
    public void APieceIsLostOnlyAfterStayingBelowTheDeck()
    {
        var gate = new CargoLossGate();
        bool At(float y) => gate.Tick(new(1.2f, y, 0f), Quaternion.Identity, new(0.2f), new(0.7f, 0.9f), false, 0.03f, 0.1f, 0.25f);
        // Three low samples are too few and the 0 at index 4 starts the count again, so the fourth
        // low one in a row, index 8, reports the loss, and index 9 does not repeat it.
        float[] heights = [0f, -0.1f, -0.1f, -0.1f, 0f, -0.1f, -0.1f, -0.1f, -0.1f, -0.1f];
        Assert.Equal([8], Enumerable.Range(0, heights.Length).Where(i => At(heights[i])));
    }

    [Fact]
    public void TheLoadFollowsASteadyBendAndIgnoresATeleport()
    {
        var sampler = new CargoLoadSampler();
        CargoLoadFrame frame = default;
        bool Sample(float speed, uint teleports, float dt = 0.02f) =>
            sampler.Sample(new(speed, 0f, 0f), Quaternion.Identity, new(0f, -9.81f, 0f), teleports, 0f, dt, out frame);
        Assert.False(Sample(0f, 0));
        // Each step adds 0.1 m/s in 0.02 s, a steady 5 m/s²; the load feels it the other way round
        // and weakened, as -1.575.
        for (int step = 1; step <= 100; step++) Assert.True(Sample(0.1f * step, 0));
        Assert.Equal(-1.575f, frame.EffectiveAcceleration.X, 0.01f);
        Assert.False(Sample(50f, 1));
        Assert.False(Sample(50f, 1, dt: 0.0501f));
    }
}

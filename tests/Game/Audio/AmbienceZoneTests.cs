/*
 * Checks how zones along a road blend into one wind and foliage level at a given distance, with 1
 * as the neutral level.
 */
using Vantor.Audio;

namespace Vantor.Tests;

public class AmbienceZoneTests
{
    static readonly List<AmbienceZone> Zones =
    [
        new() { startMetres = 100f, endMetres = 300f, wind = 0f },
        new() { startMetres = 500f, endMetres = 400f, wind = 9f },
        new() { startMetres = 600f, endMetres = 800f, wind = 0.5f },
        new() { startMetres = 700f, endMetres = 1000f, wind = 2f },
    ];

    /// <summary>
    /// At 100 the zone of wind 0 has half its weight, hence 0.5; at 750 two full zones give (0.5 +
    /// 2) / 2 = 1.25.
    /// </summary>
    [Theory]
    [InlineData(80f, 1f)]
    [InlineData(100f, 0.5f)]
    [InlineData(280f, 0f)]
    [InlineData(450f, 1f)]    // a zone that ends before it starts
    [InlineData(750f, 1.25f)]
    [InlineData(1000f, 2f)]    // the road's end is no edge
    public void ZonesFadeAtTheirEdgesAndAreAveragedWhereTheyOverlap(float metres, float expected)
    {
        AmbienceZones.Evaluate(Zones, metres, 1000f, out float wind, out float foliage, out _);
        Assert.Equal(expected, wind, 1e-5f);
        Assert.Equal(1f, foliage, 1e-5f);
    }
}

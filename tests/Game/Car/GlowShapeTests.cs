/*
 * Checks the geometry of light glow shapes by comparing separate calculations with each other and
 * with known numbers. Contour points must have a signed distance of zero, where negative means
 * inside and positive outside. Further tests cover cutouts, the fading of a hot centre and the
 * cell counts of a light weave lattice.
 */
using Vantor.Car.Effects;
using static Vantor.Car.Effects.CarLightGlowShapeType;
using static Vantor.Car.Effects.CarLightGlowShapeUtility;

namespace Vantor.Tests.Car;

public class GlowShapeTests
{
    [Theory]
    [InlineData(Circle, 40)]
    [InlineData(Rectangle, 4)]
    [InlineData(RoundedRectangle, 44)]
    [InlineData(Capsule, 22)]
    [InlineData(Donut, 40)]
    [InlineData(FullLens, 4)]
    public void ContoursLieWhereTheDistanceIsZero(CarLightGlowShapeType type, int points)
    {
        // One size is wide and the other tall, so shapes that depend on their longer side are
        // tried both ways.
        foreach (var size in (Vector2[])[new(.4f, .2f), new(.2f, .4f)])
        {
            var shape = new CarLightGlowShape { shape = type, size = size, rotation = 25, center = new(.4f, .6f) };
            var contour = BuildContour(shape, 40, inner: true);
            Assert.Equal(points, contour.Count);
            Assert.All(contour, point => Assert.Equal(0, SignedDistance(shape, point), tolerance: 1e-5f));
            // The centre of a donut lies in its hole and thus counts as outside.
            Assert.Equal(type == Donut, SignedDistance(shape, shape.center) > 0);
        }
    }

    [Fact]
    public void CutoutsAreTakenOutUnlessTheyAreInvalid()
    {
        // A null, a full lens and a polygon without points set here are skipped, so the distance
        // stays -.12.
        var shape = new CarLightGlowShape { cutouts = [null, new() { shape = FullLens }, new() { shape = Polygon }] };
        Assert.Equal(-.12f, SignedDistance(shape, new(.5f)), tolerance: 1e-6f);
        shape.cutouts.Add(new() { shape = Circle, size = new(.12f) });
        // The circle is .12 across, so its centre is .06 deep in the cutout, and that becomes .06
        // outside the shape.
        Assert.Equal(.06f, SignedDistance(shape, new(.5f)), tolerance: 1e-6f);
    }

    [Theory]
    [InlineData(.5f, 0, 1)]
    [InlineData(.56f, 0, .64f)]
    [InlineData(.56f, 2, .64f * 1.56f)]
    [InlineData(.6475f, 0, .175f)]
    [InlineData(.68f, 0, 0)]
    public void AHotCentreFadesToItsEdgeAndBeyond(float x, float patternInfluence, float weight)
    {
        var shape = new CarLightGlowShape
        {
            fillMode = CarLightGlowFillMode.HotCenter, coreFalloff = 1, spreadFalloff = 1, patternInfluence = patternInfluence,
        };
        Assert.Equal(weight, BakedWeight(shape, new(x, .5f), patternValue: 1), tolerance: 1e-4f);
    }

    [Theory]
    [InlineData(.3f, .1f, 96, 32)]
    [InlineData(.1f, .106f, 32, 32)]
    public void ALatticeHasEvenCounts(float width, float height, int columns, int rows)
    {
        // Heights of .1 and .106 both give 32, so a small change in size leaves the lattice as it
        // was.
        LightWeaveSurface.Grid(new(width, height), out int across, out int up, out _);
        Assert.Equal((columns, rows), (across, up));
    }
}

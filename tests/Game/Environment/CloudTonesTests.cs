/*
 * Checks that settling tones evens out small puffs: ovals of at most about 113 texels lie below
 * the limit of 200, so they take on the tone of the cloud around them.
 */
using Vantor.Bakery.Painting;

namespace Vantor.Tests.Environment;

public sealed class CloudTonesTests
{
    [Fact]
    public void NoSinglePuffStandsOutInACloud()
    {
        var canvas = new LightCanvas(100, 100);
        canvas.Oval(new Vector2(50f, 50f), new Vector2(40f), new Dab(0f, 0.74f));
        canvas.Oval(new Vector2(40f, 50f), new Vector2(6f), new Dab(0f, 0.7f));
        canvas.Oval(new Vector2(60f, 50f), new Vector2(6f), default);
        canvas.SettleTones(smallest: 200);
        Assert.All(canvas.Resolve().Where(texel => texel.A == 255), texel => Assert.Equal((255, 255), (texel.R, texel.G)));
    }
}

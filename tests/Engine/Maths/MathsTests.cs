/*
 * Pins the conventions that the maths types share: left-handed turns, angles in degrees, and plain
 * numbers instead of NaN where the input has no direction or no length. The tests compare results
 * with values worked out by hand, with a second route to the same result, or with a round trip
 * back to the input. They share no state. Vectors are compared through Near, as rounding rules out
 * exact equality there.
 */
namespace Vantor.Engine.Tests;

public class MathsTests
{
    /// <summary>
    /// The turn is the difference brought to within half a circle: 350 to 10 gives +20, and -720 to
    /// 190 gives 910, which is 190 after two full circles and so -170. Exactly half a circle from 0
    /// to 180 counts as positive.
    /// </summary>
    [Theory]
    [InlineData(350, 10, 20)]
    [InlineData(10, 350, -20)]
    [InlineData(0, 180, 180)]
    [InlineData(-720, 190, -170)]
    public void AnglesTakeTheShortWay(float from, float to, float turn) => Assert.Equal(turn, Maths.DeltaAngle(from, to), 1e-3f);

    [Fact]
    public void DegenerateInputsGiveNumbers()
    {
        Assert.Equal(0f, Maths.InverseLerp(2f, 2f, 5f));
        // A vector about 1.7e-6 long counts as having no direction, so it becomes zero instead of
        // a unit vector made of rounding noise.
        Assert.Equal(Vector3.Zero, new Vector3(1e-6f).Normalized());
        Assert.Equal(Quaternion.Identity, Turn.Look(Vector3.Zero));
        Assert.Equal(0f, Vector3.Zero.Angle(Vector3.Up));
        Near.Equal(Vector3.Up, Turn.Look(Vector3.Up).Forward);
        // Opposite vectors leave the axis of the half turn open, so the test checks where the
        // vector ends up and not which rotation was chosen.
        Near.Equal(Vector3.Down, Turn.FromTo(Vector3.Up, Vector3.Down) * Vector3.Up);
    }

    [Fact]
    public void TurnsAreLeftHanded()
    {
        Near.Equal(Vector3.Right, Turn.AboutUp(90f) * Vector3.Forward);
        Near.Equal(Vector3.Down, Turn.AboutRight(90f) * Vector3.Forward);
        Near.Equal(Vector3.Up, Turn.AboutForward(90f) * Vector3.Right);
        Assert.Equal(90f, Vector3.Forward.SignedAngle(Vector3.Right, Vector3.Up), 1e-3f);
        // Fixes the order of Euler angles: the rightmost factor acts first, so z turns first, then
        // x, then y. Another order would give a different rotation from the same three numbers.
        Assert.Equal(0f, Turn.Angle(Turn.AboutUp(30f) * Turn.AboutRight(20f) * Turn.AboutForward(10f), Turn.Euler(20f, 30f, 10f)), 1e-3f);
    }

    /// <summary>
    /// Angles read back from 0 up to 360, so 340 does not become -20. At x = 90 the other two
    /// angles turn about the same axis, and the whole turn is expected in y with z at 0.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(20, 200, 310)]
    [InlineData(340, 45, 0)]
    [InlineData(90, 30, 0)]
    public void EulerAnglesAndAxesReadBack(float x, float y, float z)
    {
        Quaternion rotation = Turn.Euler(x, y, z);
        Near.Equal(new(x, y, z), Turn.ToEuler(rotation), 0.01f);
        Assert.Equal(0f, Turn.Angle(rotation, Turn.Look(rotation.Forward * 3f, rotation.Up)), 0.01f);
    }

    [Fact]
    public void DampingKeepsToItsSpeedLimitAndStopsOnTheTarget()
    {
        (float value, float velocity) = (0f, 0f);
        // One second at a limit of 2 can cover no more than 2; the lower bound of 1.5 leaves room
        // for getting up to speed.
        for (int step = 0; step < 100; step++) value = Smooth.Damp(value, 100f, ref velocity, 0.2f, 0.01f, maxSpeed: 2f);
        Assert.InRange(value, 1.5f, 2f);

        // At 500 a step of 0.02 would carry the value 10 past its target at 1, so it has to land
        // on the target exactly and lose its velocity.
        velocity = 500f;
        Assert.Equal(1f, Smooth.Damp(0f, 1f, ref velocity, 0.2f, 0.02f));
        Assert.Equal(0f, velocity);
    }

    /// <summary>
    /// Three digits are doubled, so F80 becomes FF8800, and a missing alpha reads as FF. Five or
    /// seven digits, other letters and null are refused.
    /// </summary>
    [Theory]
    [InlineData("#F80", "FF8800FF")]
    [InlineData("#59d9ff", "59D9FFFF")]
    [InlineData("#10203040", "10203040")]
    [InlineData("59D9FF0", null)]
    [InlineData("#59D9F", null)]
    [InlineData("#GG0000", null)]
    [InlineData(null, null)]
    public void ColoursAreReadFromText(string text, string expected) =>
        Assert.Equal(expected, Color.TryParse(text, out Color color) ? color.ToHexRgba() : null);

    /// <summary>
    /// The grey 050505 has no hue of its own, and at 5 / 255 = 0.0196 it lies on the straight part
    /// of the sRGB curve, below 0.04045.
    /// </summary>
    [Theory]
    [InlineData(0xFF0000u)]
    [InlineData(0x20C040u)]
    [InlineData(0x3050F0u)]
    [InlineData(0xE01080u)]
    [InlineData(0x050505u)]
    public void ColoursSurviveOtherSpaces(uint rgb)
    {
        Color color = Color.FromRgb(rgb);
        (float hue, float saturation, float value) = color.ToHsv();
        Near.Equal(color.Rgb, Color.FromHsv(hue, saturation, value).Rgb);
        Near.Equal(color.Rgb, color.ToLinear().ToSrgb().Rgb);
    }

    [Theory]
    [InlineData(0, 0, 50, true)]
    [InlineData(0, 0, -5, false)]
    [InlineData(0, 0, 102, false)]
    [InlineData(10.5f, 0, 10, true)]
    [InlineData(13, 0, 10, false)]
    [InlineData(0, -13, 10, false)]
    public void AFrustumKeepsWhatReachesIntoView(float x, float y, float z, bool seen)
    {
        // A right angle, seeing from 1 to 100 m.
        var projection = new Matrix4x4 { M11 = 1f, M22 = 1f, M33 = 101f / 99f, M34 = 1f, M43 = -200f / 99f };
        // The eye stands at x = 500, and the view comes before the projection because vectors are
        // rows. Depth runs from -1 to 1: z = 1 gives (101 - 200) / 99 = -1 and z = 100 gives 9900
        // / 99 / 100 = 1. A box is 2 wide, so one centred at x = 10.5 reaches in to 9.5 and is
        // seen, while one at z = 102 starts at 101 and is not.
        var frustum = new Frustum(Matrix4x4.CreateTranslation(-500f, 0f, 0f) * projection);
        Assert.Equal(seen, frustum.Intersects(new Bounds(new(500f + x, y, z), new(2f))));
    }

    [Fact]
    public void MovedBoundsFitTheirCorners()
    {
        var bounds = new Bounds(new(1f, 2f, 3f), new(2f, 4f, 8f));
        // The negative scale swaps the least and greatest x, and the turn mixes the axes, so
        // moving only Min and Max would give wrong bounds.
        Matrix4x4 matrix = Matrix4x4.CreateScale(-2f, 1f, 3f) * Matrix4x4.CreateFromQuaternion(Turn.Euler(20f, 70f, 5f));
        Bounds expected = Bounds.Around([.. Enumerable.Range(0, 8).Select(i => Vector3.Transform(bounds.Corner(i), matrix))]);
        Near.Equal(expected.Min, bounds.Transformed(matrix).Min);
        Near.Equal(expected.Max, bounds.Transformed(matrix).Max);
    }

    [Fact]
    public void CurvesAndGradientsPassThroughTheirKeys()
    {
        Assert.Equal(7f, new Curve().Evaluate(0.5f, fallback: 7f));
        // A quarter of the way along, 3t² - 2t³ is 0.1875 - 0.03125 = 0.15625.
        Assert.Equal(0.15625f, Curve.EaseInOut(0f, 0f, 2f, 1f).Evaluate(0.5f), 1e-6f);
        Curve line = Curve.Polyline(new(0f, 1f), new(2f, 5f), new(6f, 1f));
        // Before the first key and after the last the curve holds their values; time 3 is a
        // quarter of the way from 5 down to 1, which gives 4.
        Assert.Equal([1f, 2f, 5f, 4f, 1f], new[] { -1f, 0.5f, 2f, 3f, 9f }.Select(time => line.Evaluate(time)));

        Assert.Equal(Color.White, new Gradient().Evaluate(0.3f));
        // Keys take the value first and the time second, so alpha is 0 at 0.5 and 1 at the end,
        // which makes 0.5 at 0.75.
        var gradient = new Gradient([new(Color.Red, 0f), new(Color.Blue, 1f)], [new(0f, 0.5f), new(1f, 1f)]);
        Assert.Equal(new Color(0.25f, 0f, 0.75f, 0.5f), gradient.Evaluate(0.75f));
    }

    [Fact]
    public void NoiseIsSmoothAndUsesItsRange()
    {
        // The line runs from x = -50 to almost 50, so negative coordinates are covered, and its
        // slope in y takes it across rows of the noise grid.
        float[] line = [.. Enumerable.Range(-5000, 10000).Select(i => Noise.Perlin(i * 0.01f, 3.3f + i * 0.003f))];
        Assert.InRange(line.Min(), 0f, 0.25f);
        Assert.InRange(line.Max(), 0.75f, 1f);
        Assert.All(line.Zip(line.Skip(1)), pair => Assert.Equal(pair.First, pair.Second, 0.02f));
    }

    [Fact]
    public void HashesAndGeneratorsGiveTheirWellKnownValues()
    {
        Assert.Equal(0xBF9CF968u, Fnv.Hash32("foobar"));
        // Passing one hash as the start of the next must equal hashing "foobar" in one go.
        Assert.Equal(0x85944171F73967E8ul, Fnv.Hash64("bar"u8, Fnv.Hash64("foo"u8)));
        Assert.Equal(270369u, new Xorshift(1).Next());
        // Shifts and exclusive ors of zero stay zero, so a zero seed has to be replaced.
        Assert.NotEqual(0u, new Xorshift(0).Next());
    }
}

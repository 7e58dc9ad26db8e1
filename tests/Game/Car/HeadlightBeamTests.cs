/*
 * Checks which lamps get one of the few headlight beams, what the shaders then receive, and how a
 * lamp leaves. The constructor sets a limit of two world headlights and a main camera; tests place
 * lamps ahead of it and let Show run frames. The manager is static, so results are read from its
 * beams, its keyword and the shader globals rather than from the lamps.
 */
using Vantor.Car.Effects;
using Vantor.Rendering;
using static Vantor.Rendering.VantorHeadlightManager;

namespace Vantor.Tests.Car;

public class HeadlightBeamTests : SceneTest
{
    public HeadlightBeamTests()
    {
        WriteContent("Lighting/VantorHeadlightSettings.json", """{ "maxWorldHeadlights": 2 }""");
        new Node("Camera").Add(new Camera { isMain = true });
    }

    static int[] Owners => [.. Enumerable.Range(0, BeamCount).Select(beam => BeamAt(beam).owner)];

    static VantorHeadlightEmitter Lamp(float ahead, float intensity = 10f)
    {
        var node = new Node("Lamp") { Position = new Vector3(0, 0, ahead) };
        node.Add(new Light { kind = LightKind.Spot, intensity = intensity, range = 50, innerSpotAngle = 0, spotAngle = 120 });
        return node.Add<VantorHeadlightEmitter>();
    }

    /// <summary>
    /// Publishes after each advance, because fades and seats move on only as frames are published.
    /// The quotient is rounded, since cutting off a float just below a whole number would lose a
    /// frame.
    /// </summary>
    static void Show(float seconds)
    {
        for (int frame = Maths.RoundToInt(seconds / Time.Step); frame > 0; frame--)
        {
            GameLoop.Advance();
            PublishFrame();
        }
    }

    [Fact]
    public void ABeamFadesInAndReachesTheShaders()
    {
        var lamp = Lamp(5);
        Show(0.06f);

        Assert.False(lamp.Node.Get<Light>().Enabled);
        Assert.True(CustomActive);
        // The last component is one over the squared range: 1 / (50 * 50).
        Assert.Equal(new Vector4(0, 0, 5, 1f / 2500), Shader.Globals.GetVectors("_VantorHeadlightA")[0]);
        // Mid-fade: 5 per channel for a lamp of intensity 10.
        Assert.True(Vector4.Distance(new(5, 5, 5, -1), Shader.Globals.GetVectors("_VantorHeadlightC")[0]) < 1e-3f);
        Vector4 plane = Shader.Globals.GetVectors("_VantorHeadlightD")[0];
        // The plane is a ramp in height: at this spot it gives 1 at -0.9 and 0 at -1.7.
        Assert.Equal(1, Vector4.Dot(plane, new(3, -0.9f, 9, 1)), 1e-4f);
        Assert.Equal(0, Vector4.Dot(plane, new(3, -1.7f, 9, 1)), 1e-4f);
    }

    [Theory]
    [InlineData(12f, false)]
    [InlineData(13f, true)]
    public void OnlyAClearlyStrongerLampTakesASeatAndOnlyAfterAFade(float intensity, bool wins)
    {
        // These two fill both seats. The challenger stands level with the weak lamp, so intensity
        // alone decides: 12 against 10 is not enough, 13 is.
        var (weak, near) = (Lamp(20), Lamp(5));
        Show(0.2f);
        var challenger = Lamp(20, intensity);

        Show(0.08f);
        Assert.Equal([near.OwnerId, weak.OwnerId], Owners);
        Show(0.2f);
        Assert.Equal([near.OwnerId, (wins ? challenger : weak).OwnerId], Owners);
    }

    [Fact]
    public void TheNearestBeamComesFirst()
    {
        // A hundredfold intensity wins no earlier place: the order follows distance.
        var (strong, near) = (Lamp(20, intensity: 1000), Lamp(5));
        Show(0.02f);
        Assert.Equal([near.OwnerId, strong.OwnerId], Owners);
    }

    [Theory]
    [InlineData("switched off")]
    [InlineData("suppressed")]
    [InlineData("destroyed")]
    [InlineData("mode off")]
    public void ALampThatGoesOutIsGoneAtOnce(string how)
    {
        var lamp = Lamp(5);
        Show(0.2f);
        if (how == "switched off") lamp.SetLogicalEnabled(false);
        if (how == "suppressed") lamp.SetSuppressed(true);
        if (how == "destroyed") lamp.Node.DestroyNow();
        if (how == "mode off") Mode = VantorHeadlightMode.Off;
        // Far shorter than a fade, so a lamp that faded out would still be counted.
        Show(0.02f);

        Assert.Equal(0, BeamCount);
        Assert.False(Shader.IsGlobalKeywordOn(CustomKeywordName));
    }

    [Fact]
    public void TheNightsShadersStayWhileLitCarsAreFarAway()
    {
        // Too far for a beam, yet still lit, so the keyword stays on, unlike for a lamp that goes
        // out.
        Lamp(500);
        Show(0.2f);
        Assert.Equal(0, BeamCount);
        Assert.True(Shader.IsGlobalKeywordOn(CustomKeywordName));
    }

    [Fact]
    public void LampsBeyondTheCapacityAreIgnoredWithOneWarning()
    {
        for (int i = 0; i < Capacity + 2; i++) Lamp(i);
        Assert.Equal(Capacity, EmitterCount);
        Assert.Single(Warnings);
    }

    [Fact]
    public void CentralHeadlightsLightOnlyTheOtherCars()
    {
        static (Light Light, Renderer Body) Car()
        {
            var node = new Node("Car");
            var (light, body) = (node.Add<Light>(), node.Add<MeshRenderer>());
            node.Add(new CarOnlyHeadlightIsolation { centralHeadlight = light });
            return (light, body);
        }

        var (a, b) = (Car(), Car());
        // A light's bit is missing from its own car's body and present in the other's: 0b100 is
        // not in 0b011 but is in 0b101.
        Assert.Equal((0b100u, 0b011u, 0b010u, 0b101u), (a.Light.lightLayers, a.Body.LightLayers, b.Light.lightLayers, b.Body.LightLayers));
        a.Body.Node.Active = false;
        // With no other car left, the light has nothing to reach. The freed bit then serves the
        // next car.
        Assert.Equal((1u, 0u), (a.Body.LightLayers, b.Light.lightLayers));
        Assert.Equal(0b011u, Car().Body.LightLayers);

        // With the second and third car these make seven active ones; the eighth finds no bit and
        // loses its light.
        for (int i = 0; i < 5; i++) Assert.True(Car().Light.Enabled);
        Assert.False(Car().Light.Enabled);
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void TheBeamOfACopyIsStraightAgain()
    {
        var beam = new Node("Beam");
        beam.Add<CorneringBeam>();
        beam.LocalRotation = Turn.AboutUp(30f);
        Node copy = beam.Clone();
        GameLoop.Advance();
        Assert.Equal(Quaternion.Identity, copy.LocalRotation);
    }
}

/*
 * Checks how atmosphere settings reach the scene's lighting and the shader globals. A
 * TrackAtmosphere added to a node applies its settings, and SceneLighting, the rain and the
 * vehicle globals are read back. These are shared, so the order in which owners come and go
 * matters, and the last to leave has to restore what the scene had before.
 */
using Vantor.Environment;
using Vantor.Rendering;

namespace Vantor.Tests.Environment;

public class AtmosphereTests : SceneTest
{
    public AtmosphereTests() => LightingGlobals.Install();

    static TrackAtmosphere Hold(EnvironmentAtmosphereSettings settings) => new Node("Air").Add(new TrackAtmosphere { settings = settings });

    [Fact]
    public void OnlyTheLastOwnerBringsTheScenesOwnAirBack()
    {
        var own = (SceneLighting.Fog, SceneLighting.Ambient);
        var first = Hold(new EnvironmentAtmosphereSettings { fogDensity = 0.1f });
        var second = Hold(new EnvironmentAtmosphereSettings { fogDensity = 0.2f, rainAmount = 0.5f, vehicleAmbientExposure = 10f });

        // The second owner came later and its look is in force, so the first one leaving must
        // neither change it nor bring the scene's own air back.
        first.Enabled = false;
        Assert.Equal((0.2f, 0.5f), (SceneLighting.Fog.Density, WorldRainController.LookAmount));
        Assert.Equal(-5f, Shader.Globals.GetFloat("_VantorVehAmbientDimming"));

        second.Node.DestroyNow();
        Assert.Equal(own, (SceneLighting.Fog, SceneLighting.Ambient));
        Assert.Equal((1f, 1f, null),
            (WorldRainController.LookAmount, VehicleEnvironmentGlobals.AmbientExposure, EnvironmentAtmosphereSettings.Active));
    }

    [Fact]
    public void WithoutSettingsTheSceneIsLeftAloneWithAWarning()
    {
        Hold(null);

        Assert.Equal(["TrackAtmosphere: no settings asset assigned, scene lighting left untouched."], Warnings);
        Assert.False(SceneLighting.Fog.Enabled);
    }

    [Fact]
    public void TheWarmSideFacesTheKeyLightAndBecomesTheLitTone()
    {
        Hold(new EnvironmentAtmosphereSettings
        {
            ambientMode = AmbientMode.Flat,
            ambientSkyColor = new Color(0.5f, 0.5f, 0.5f),
            warmSide = new Color(2f, 1f, 1f),
            coolSide = new Color(1f, 1f, 2f),
            sideKeyAzimuth = 90f,
            sideKeyElevation = 30f,
        });

        // The direction for an azimuth of 90 and an elevation of 30 degrees: x is cos 30, the root
        // of 0.75, y is sin 30, and nothing is left for z.
        var key = new Vector3(MathF.Sqrt(0.75f), 0.5f, 0f);
        Assert.Equal(AmbientMode.Custom, SceneLighting.Ambient.Mode);
        // The flat sky colour of 0.5 times the warm side (2, 1, 1) gives (1, 0.5, 0.5).
        Assert.True(SceneLighting.Probe.Towards(key).Approximately(new Vector3(1f, 0.5f, 0.5f)));
        Assert.True(Shader.Globals.GetVectors("_VantorTones")[0].AsVector3().Approximately(new Vector3(0.25f, 0.25f, 1f)));
    }

    [Fact]
    public void CarsMirrorTheAmbientLightOfEachDirectionUnlessItIsOverridden()
    {
        Hold(new EnvironmentAtmosphereSettings
        {
            ambientSkyColor = Color.Blue, ambientEquatorColor = Color.Green, ambientGroundColor = Color.Red,
        });
        string Tint(string side) => Shader.Globals.GetColor($"_VantorVehReflect{side}").ToHexRgb();

        // Channels at zero come out as hex 33, a fifth of full, so even a black override reads
        // 333333. The equator's colour is published under the name ending in Tint.
        Assert.Equal(("3333FF", "33FF33", "FF3333"), (Tint("Up"), Tint("Tint"), Tint("Down")));
        VehicleEnvironmentGlobals.OverrideAmbient(Color.Black);
        Assert.Equal("333333", Tint("Up"));
        VehicleEnvironmentGlobals.ReleaseAmbient();
        Assert.Equal("3333FF", Tint("Up"));
    }

    [Theory]
    [InlineData(1, 0.052f)]
    [InlineData(100, 0.052f / 63f)]
    public void LightingStepsAreHeldInRange(int steps, float softness)
    {
        new AnimeLightingGlobalSettings { lightingSteps = steps, lightingStepMinimum = 1f, lightingStepMaximum = 0f }.ValidateAndApply();

        // The divisor of 0.052 is held between 1 and 63, so a single step does not divide by zero
        // and 100 steps count no further than the limit. The minimum of 1 above a maximum of 0
        // still leaves Z slightly positive.
        var published = Shader.Globals.GetVector("_VantorAnimeStepParams");
        Assert.Equal(softness, published.W, 1e-6f);
        Assert.Equal(0.001f, published.Z, 1e-5f);
    }
}

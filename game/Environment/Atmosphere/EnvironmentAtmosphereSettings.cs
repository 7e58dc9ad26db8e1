using Vantor.Rendering;

namespace Vantor.Environment;

/// <summary>The air and the light of one look. Apply it through <see cref="AtmosphereBaseline"/>, which can take it back.</summary>
public sealed class EnvironmentAtmosphereSettings : Asset
{
    public static readonly ShaderId FogLowColorId = "_VantorFogLowColor", FogGradientId = "_VantorFogGradient";
    public static readonly ShaderId WindowLightId = "_VantorWindowLight", FoliageNightDimId = "_VantorFoliageNightDim";
    public static readonly ShaderId RainLightCapId = "_VantorRainLightCap", CarShadowId = "_VantorCarShadow";
    public static readonly ShaderId MoodId = "_VantorMood", StreetLightId = "_VantorStreetLight";
    public static readonly ShaderId ZoneRidgeId = "_VantorZoneRidge", ZoneCityHideId = "_VantorZoneCityHide";

    static readonly ShaderId MistId = "_VantorMist", SkyId = "_VantorSky";

    public bool fogEnabled = true;
    public FogMode fogMode = FogMode.ExponentialSquared;
    public Color fogColor = new(0.01666667f, 0.05f, 0.040740747f);
    public float fogDensity = 0.015f, linearFogStart, linearFogEnd = 300f;

    /// <summary>The fog takes this colour where the view's upward part is below the gradient's bottom, and its own above the top.</summary>
    public Color fogColorLow = new(0.005f, 0.015f, 0.012f);
    public float fogGradientBottom, fogGradientTop = 0.6f;

    /// <summary>Mist fills the valleys: it begins this far below the eye and reaches its strength over its thickness.</summary>
    public float mistDepth = 9f, mistThickness = 26f, mistStrength;

    public AmbientMode ambientMode = AmbientMode.Trilight;
    public Color ambientSkyColor = new(1.2153654f, 1.2264152f, 1.9162303f);
    public Color ambientEquatorColor = new(1.2784314f, 1.7052408f, 1.9215686f);
    public Color ambientGroundColor = new(0.85789275f, 1.4157805f, 2.561595f);
    public float ambientIntensity = 1f, vehicleAmbientExposure = 1f, reflectionIntensity = 1f;

    /// <summary>What the ambient light is multiplied by towards the key light, and away from it.</summary>
    public Color warmSide = Color.White, coolSide = Color.White;
    public float sideKeyAzimuth = 48f, sideKeyElevation = 25f;

    /// <summary>How much of the green that stands above red and blue is taken out of the world; dusk and night need it.</summary>
    public float greenEaten;

    /// <summary>How dark the trees' shade lies on the ground.</summary>
    public float treeShade;

    /// <summary>How far night has come: signs shine and tunnel mouths darken with it.</summary>
    public float darkness;

    /// <summary>The light in the middle of a street lamp's pool; black while the lamps are off.</summary>
    public Color streetLight = Color.Black;

    /// <summary>Four colours from the top of the sky to the horizon, for the sky itself and for all that mirrors it.</summary>
    public Color[] skyColors = [Color.White, Color.White, Color.White, Color.White];

    public float headlightIntensity = 1f, headlightCeiling = 1f;
    public float foliageNightDim, windowLight;
    public float carShadowStrength = 1f, carShadowSoftness;
    public float rainAmount = 1f;

    /// <summary>A cap on the wet road's sheen; 0 is none.</summary>
    public float rainLightCap;

    public static EnvironmentAtmosphereSettings? Active { get; private set; }

    /// <summary>Rises with every apply, so that what writes over the atmosphere notices when it must do so again.</summary>
    public static int ApplyCount { get; private set; }

    /// <summary>Towards the key light.</summary>
    public Vector3 KeyDirection => Turn.Euler(-sideKeyElevation, sideKeyAzimuth, 0f).Forward;

    public void Apply()
    {
        AnimeLightingGlobalSettings.EnsurePublished();
        SceneLighting.Fog = new SceneFog(fogEnabled, fogMode, fogColor, fogDensity, linearFogStart, linearFogEnd);
        WriteFogGradient(fogColorLow, fogGradientBottom, fogGradientTop);
        SceneLighting.Ambient = new SceneAmbient(ambientMode, ambientSkyColor, ambientEquatorColor, ambientGroundColor, ambientIntensity);
        SceneLighting.ReflectionIntensity = reflectionIntensity;
        if (!warmSide.Approximately(Color.White) || !coolSide.Approximately(Color.White))
            SceneLighting.AddSides(KeyDirection, warmSide, coolSide);
        VehicleEnvironmentGlobals.SetAmbientExposure(vehicleAmbientExposure);
        PublishLookValues();
        Active = this;
        ApplyCount++;
    }

    public static void WriteFogGradient(Color low, float bottom, float top)
    {
        Shader.Globals.Set(FogLowColorId, low);
        Shader.Globals.Set(FogGradientId, new Vector4(top, 1f / Math.Max(top - bottom, 0.001f), 0f, 0f));
    }

    /// <summary>Bends this atmosphere's fog for a stretch of road.</summary>
    public void ApplyFogBlend(float densityScale, Color lowColor, float gradientTop)
    {
        SceneLighting.Fog = SceneLighting.Fog with { Density = fogDensity * densityScale };
        WriteFogGradient(lowColor, fogGradientBottom, gradientTop);
    }

    public static void ApplyFogColors(Color fog, Color low)
    {
        SceneLighting.Fog = SceneLighting.Fog with { Color = fog };
        Shader.Globals.Set(FogLowColorId, low);
    }

    /// <summary>Takes back all that an atmosphere sets beside the scene's own fog and light.</summary>
    public static void ClearFogGradientGlobals()
    {
        Shader.Globals.Set(FogGradientId, Vector4.Zero);
        new EnvironmentAtmosphereSettings().PublishLookValues();
        Active = null;
    }

    public void CaptureFromScene()
    {
        (fogEnabled, fogMode, fogColor, fogDensity, linearFogStart, linearFogEnd) = SceneLighting.Fog;
        (var mode, ambientSkyColor, ambientEquatorColor, ambientGroundColor, ambientIntensity) = SceneLighting.Ambient;
        if (mode != AmbientMode.Custom) ambientMode = mode;
        reflectionIntensity = SceneLighting.ReflectionIntensity;
    }

    void PublishLookValues()
    {
        Shader.Globals.Set(WindowLightId, windowLight);
        Shader.Globals.Set(FoliageNightDimId, foliageNightDim);
        Shader.Globals.Set(RainLightCapId, rainLightCap);
        Shader.Globals.Set(CarShadowId, new Vector4(1f - carShadowStrength, carShadowSoftness, 0f, 0f));
        Shader.Globals.Set(ZoneRidgeId, Vector4.Zero);
        Shader.Globals.Set(ZoneCityHideId, 0f);
        Shader.Globals.Set(MistId, new Vector4(mistDepth, 1f / Math.Max(mistThickness, 0.001f), mistStrength, 0f));
        Shader.Globals.Set(MoodId, new Vector4(greenEaten, treeShade, darkness, 0f));
        Shader.Globals.Set(StreetLightId, streetLight);
        Span<Vector4> sky = stackalloc Vector4[skyColors.Length];
        for (int i = 0; i < sky.Length; i++) sky[i] = skyColors[i];
        Shader.Globals.Set(SkyId, sky);
        AboveMap.SwitchShaders();
        (VantorHeadlightManager.LookIntensityScale, VantorHeadlightManager.LookCeilingScale) = (headlightIntensity, headlightCeiling);
        (WorldRainController.LookAmount, WorldRainController.LookLightCap) = (rainAmount, rainLightCap);
    }
}

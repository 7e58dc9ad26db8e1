namespace Vantor.Rendering;

public enum FogMode { Linear = 1, Exponential = 2, ExponentialSquared = 3 }

public enum AmbientMode { Skybox = 0, Trilight = 1, Flat = 3, Custom = 4 }

/// <summary>The haze of a scene. Linear fog runs from its start to its end; the other modes thicken by their density.</summary>
public readonly record struct SceneFog(bool Enabled, FogMode Mode, Color Color, float Density, float Start, float End);

/// <summary>The light that fills a scene, in screen colours. Flat light is the sky colour from all round.</summary>
public readonly record struct SceneAmbient(AmbientMode Mode, Color Sky, Color Equator, Color Ground, float Intensity);

/// <summary>The fog and the ambient light in force, as every lit shader gets them through <c>Lighting.glsl</c>.</summary>
public static class SceneLighting
{
    static readonly ShaderId FogColorId = "_FogColor", FogParamsId = "_FogParams";
    static readonly ShaderId KeyId = "_VantorKey", TonesId = "_VantorTones";

    static readonly SceneFog ClearAir = new(false, FogMode.ExponentialSquared, Color.Grey, 0.01f, 0f, 300f);
    static readonly SceneAmbient Daylight = new(AmbientMode.Flat, Color.White, Color.White, Color.White, 1f);
    static readonly Vector3 DefaultKey = Vector3.Normalize(new Vector3(-0.5f, 0.75f, -0.45f));
    static readonly Color DefaultShade = new(0.66f, 0.74f, 0.88f), DefaultLit = new(1.12f, 1.09f, 1.02f);

    static SceneAmbient ambient = Daylight;

    static SceneLighting() => GameLoop.Resetting += Reset;

    public static SceneFog Fog
    {
        get;
        set
        {
            field = value;
            PublishFog();
        }
    } = ClearAir;

    /// <summary>Setting it works out the probe anew, without warm and cool sides.</summary>
    public static SceneAmbient Ambient
    {
        get => ambient;
        set
        {
            ambient = value;
            var (sky, equator, ground) = (value.Sky * value.Intensity, value.Equator * value.Intensity, value.Ground * value.Intensity);
            Probe = value.Mode == AmbientMode.Trilight ? AmbientProbe.Trilight(sky, equator, ground) : AmbientProbe.Flat(sky);

            // Light without a direction would leave every shape flat, so the drawing keeps one of its own.
            PublishTones(DefaultKey, equator.Rgb * DefaultShade.Rgb, sky.Rgb * DefaultLit.Rgb);
        }
    }

    public static AmbientProbe Probe { get; private set; } = AmbientProbe.Flat(Color.White);
    public static float ReflectionIntensity { get; set; } = 1f;

    /// <summary>Clear air and white light, as before any atmosphere.</summary>
    public static void Reset() => (Fog, Ambient, ReflectionIntensity) = (ClearAir, Daylight, 1f);

    /// <summary>Tints the ambient light warm towards a direction and cool away from it; these become the lit and the shaded tone.</summary>
    public static void AddSides(Vector3 key, Color warm, Color cool)
    {
        Probe = Probe.WithSides(key, warm, cool);
        ambient = ambient with { Mode = AmbientMode.Custom };
        PublishTones(key, Probe.Towards(-key), Probe.Towards(key));
    }

    // Lights add up as squares in the shaders, so they are handed over squared.
    static void PublishTones(Vector3 key, Vector3 shade, Vector3 lit)
    {
        if (Shader.Globals.Has(AnimeLightingGlobalSettings.WorldShadeHueId))
            shade = WithHue(shade, Shader.Globals.GetFloat(AnimeLightingGlobalSettings.WorldShadeHueId));
        var plain = ambient.Sky.Rgb * ambient.Intensity;
        Shader.Globals.Set(KeyId, new Vector4(key, 0f));
        Shader.Globals.Set(TonesId, [new Vector4(shade * shade, 0f), new Vector4(plain * plain, 0f), new Vector4(lit * lit, 0f)]);
    }

    static Vector3 WithHue(Vector3 light, float share) => Vector3.Lerp(new Vector3(new Color(light, 1f).Luminance), light, share);

    // One formula serves all modes: x is the squared exponential's density, y the plain one's, z and w the linear ramp.
    static void PublishFog()
    {
        float slope = 1f / Math.Max(Fog.End - Fog.Start, 0.001f);
        Shader.Globals.Set(FogColorId, Fog.Color);
        Shader.Globals.Set(FogParamsId, !Fog.Enabled ? Vector4.Zero : Fog.Mode switch
        {
            FogMode.Linear => new Vector4(0f, 0f, slope, -Fog.Start * slope),
            FogMode.Exponential => new Vector4(0f, Fog.Density, 0f, 0f),
            _ => new Vector4(Fog.Density, 0f, 0f, 0f),
        });
    }
}

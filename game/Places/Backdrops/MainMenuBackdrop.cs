using Vantor.Environment;
using Vantor.UI.Framework;

namespace Vantor.Places;

/// <summary>
/// Beside an area's camera: the sky behind the menus, with smoke and embers rising through it. It fills any screen, and can take
/// on the colour of a story.
/// </summary>
public sealed partial class MainMenuBackdrop : Component
{
    const string ParticleShader = "Vantor/MenuParticle";
    const float Overfill = 1.06f, LeastAspect = 0.2f;

    public sealed class GradientSettings
    {
        /// <summary>What else the sky shows; the colours here go over its own.</summary>
        public Material material;
        public Color top = new(0.008f, 0.016f, 0.045f), mid = new(0.016f, 0.038f, 0.095f), bottom = new(0.028f, 0.06f, 0.13f);
        public Color groundGlow = new(0.13f, 0.055f, 0.03f);
        public float groundGlowHeight = 0.28f, vignette = 0.45f, distance = 900f;
    }

    static readonly ShaderId TopId = "_TopColor", MidId = "_MidColor", BottomId = "_BottomColor", GlowId = "_GlowColor";
    static readonly ShaderId GlowHeightId = "_GlowHeight", VignetteId = "_Vignette", TintId = "_TintColor";

    [Authored] public GradientSettings gradient = new();
    [Authored] public SmokeSettings smoke = new();
    [Authored] public EmberSettings embers = new();
    [Authored] public float themeStrength = 0.8f, themeBlendTime = 0.45f;

    Camera camera;
    Place place;
    MeshRenderer quad;
    ParticleSystem smokeSystem, emberSystem;
    Color themeColor = Color.White;
    float themeWeight, themeTarget;

    /// <summary>Half the view's width and height a metre ahead, as last fitted to.</summary>
    Vector2 fittedView;

    protected override int Order => HookOrder.Cameras + 1;

    public void SetThemeTint(Color color)
    {
        (themeColor, themeTarget) = (color, 1f);
        if (IsRunning) ApplyThemeColors();
    }

    public void ClearThemeTint() => themeTarget = 0f;

    /// <summary>A colour with the theme's hue, as bright as it was.</summary>
    public Color Themed(Color color)
    {
        Color hue = themeColor * (color.MaxChannel / MathF.Max(themeColor.MaxChannel, 0.0001f));
        return Color.Lerp(color, hue.WithAlpha(color.A), themeWeight * themeStrength);
    }

    protected override void OnCreate()
    {
        (camera, place) = (Node.Get<Camera>(), Node.FindInParents<MenuArea>()?.Node.FindInChildren<Place>());
        Material sky = gradient.material?.Copy() ?? (Shader.Find("Vantor/MainMenuBackdrop") is { } shader ? new Material(shader) : null);
        bool hasParticles = (smoke.material != null && embers.material != null) || Shader.Find(ParticleShader) != null;
        if (sky == null) Log.Warning("[MainMenuBackdrop] Gradient shader not found: backdrop disabled.");
        else if (!hasParticles)
            Log.Warning("[MainMenuBackdrop] Particle shader not found and no custom material was assigned: backdrop disabled.");
        Enabled &= sky != null && hasParticles && camera != null;
        if (!Enabled) return;

        sky.Properties.Set(GlowHeightId, gradient.groundGlowHeight);
        sky.Properties.Set(VignetteId, gradient.vignette);
        quad = new Node("GradientQuad", Node).Add(new MeshRenderer { Mesh = Shapes.Quad(new Vector2(2f)), Material = sky });
        (smokeSystem, emberSystem) = (NewSystem("Smoke", smoke, Blend.Alpha), NewSystem("Embers", embers, Blend.AddAlpha));
    }

    protected override void OnEnable()
    {
        (themeWeight, fittedView) = (themeTarget, Vector2.Zero);
        Enabled = quad != null;
    }

    protected override void OnLateFrame()
    {
        var view = new Vector2(MathF.Max(camera.Aspect, LeastAspect), 1f) * MathF.Tan(camera.fieldOfView / 2f * Maths.Deg2Rad);
        if (view != fittedView) ApplyTuning(fittedView = view);
        if (themeWeight == themeTarget) return;
        themeWeight = Maths.MoveTowards(themeWeight, themeTarget, Time.UnscaledFrame / themeBlendTime);
        ApplyThemeColors();
    }

    protected override void OnDestroy()
    {
        quad?.Mesh.Destroy();
        foreach (var renderer in (Renderer[])[quad, smokeSystem, emberSystem]) renderer?.Material?.Destroy();
    }

    void ApplyTuning(Vector2 view)
    {
        float distance = Maths.Clamp(gradient.distance, camera.near + 1f, camera.far - 1f);
        (quad.Node.LocalPosition, quad.Node.LocalScale) = (Vector3.Forward * distance, new Vector3(view * distance * Overfill, 1f));
        ApplyThemeColors();
        Tune(smokeSystem, smoke, view);
        Tune(emberSystem, embers, view);
    }

    void ApplyThemeColors()
    {
        PropertyBlock sky = quad.Material.Properties;
        sky.Set(TopId, Themed(gradient.top));
        sky.Set(MidId, Themed(gradient.mid));
        sky.Set(BottomId, Themed(gradient.bottom));
        sky.Set(GlowId, Themed(gradient.groundGlow));
        (smokeSystem.startColor, smokeSystem.otherStartColor) = (Themed(smoke.colorA), Themed(smoke.colorB));
        (emberSystem.startColor, emberSystem.otherStartColor) = (Themed(embers.colorA), Themed(embers.colorB));
        smokeSystem.Material.Properties.Set(TintId, Themed(Color.White));
        emberSystem.Material.Properties.Set(TintId, Themed(embers.glowTint));
        Node.Get<FloorMirror>()?.Redraw();
        if (place == null) return;

        place.Relight([Themed(place.lights[(int)LightChannel.Fill]), .. place.lights[1..]], Themed(place.air));
        if (place.atmosphere is { } air) EnvironmentAtmosphereSettings.ApplyFogColors(Themed(air.fogColor), Themed(air.fogColorLow));
    }
}

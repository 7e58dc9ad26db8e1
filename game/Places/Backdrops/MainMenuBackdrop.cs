/*
 * Fits a gradient quad and two particle layers to the camera's view and blends their colours
 * towards a theme. OnCreate builds them, or disables the component when a shader or the camera is
 * missing. OnLateFrame refits when the view's shape changes and moves the theme's weight towards
 * its target, which SetThemeTint and ClearThemeTint set. ApplyThemeColors carries the result to
 * the sky, the particles, the floor mirror and the area's place.
 */
using Vantor.Environment;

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
        /// <summary>
        /// Glow height and vignette reach the material once, in OnCreate, while the distance is
        /// read again at each refit.
        /// </summary>
        public float groundGlowHeight = 0.28f, vignette = 0.45f, distance = 900f;
    }

    static readonly ShaderId TopId = "_TopColor", MidId = "_MidColor", BottomId = "_BottomColor", GlowId = "_GlowColor";
    static readonly ShaderId GlowHeightId = "_GlowHeight", VignetteId = "_Vignette", TintId = "_TintColor";

    [Authored] public GradientSettings gradient = new();
    [Authored] public SmokeSettings smoke = new();
    [Authored] public EmberSettings embers = new();
    [Authored] public float themeStrength = 0.8f, themeBlendTime = 0.45f;

    Camera _camera;
    Place? _place;
    MeshRenderer _quad;
    ParticleSystem _smokePs, _emberPs;
    Color _themeColor = Color.White;
    /// <summary>
    /// Both run from 0, the plain colours, to 1, the full theme; the weight follows the target over
    /// time.
    /// </summary>
    float _themeWeight, _themeTarget;

    /// <summary>Half the view's width and height a metre ahead, as last fitted to.</summary>
    Vector2 _fittedView;

    protected override int Order => HookOrder.Cameras + 1;

    public void SetThemeTint(Color color)
    {
        (_themeColor, _themeTarget) = (color, 1f);
        // If the weight is already 1, OnLateFrame has nothing to blend and would not show the new
        // colour. Before the component runs, the quad may not exist yet.
        if (IsRunning) ApplyThemeColors();
    }

    /// <summary>
    /// The colour itself is kept, so the old hue fades out as the weight falls.
    /// </summary>
    public void ClearThemeTint() => _themeTarget = 0f;

    /// <summary>A colour with the theme's hue, as bright as it was.</summary>
    public Color Themed(Color color)
    {
        // For a theme of (1, 0.5, 0), a colour whose brightest channel is 0.045 aims at (0.045,
        // 0.0225, 0). The lower bound keeps a black theme from dividing by zero.
        Color hue = _themeColor * (color.MaxChannel / MathF.Max(_themeColor.MaxChannel, 0.0001f));
        return Color.Lerp(color, hue.WithAlpha(color.A), _themeWeight * themeStrength);
    }

    protected override void OnCreate()
    {
        (_camera, _place) = (Node.Get<Camera>()!, Node.FindInParents<MenuArea>()?.Node.FindInChildren<Place>());
        Material? sky = gradient.material?.Copy() ?? (Shader.Find("Vantor/MainMenuBackdrop") is { } shader ? new Material(shader) : null);
        // The built-in shader is needed unless both layers bring their own material.
        bool hasParticles = (smoke.material != null && embers.material != null) || Shader.Find(ParticleShader) != null;
        if (sky == null) Log.Warning("[MainMenuBackdrop] Gradient shader not found: backdrop disabled.");
        else if (!hasParticles)
            Log.Warning("[MainMenuBackdrop] Particle shader not found and no custom material was assigned: backdrop disabled.");
        Enabled &= sky != null && hasParticles && _camera != null;
        // Leaving here keeps _quad null, which is how OnEnable knows that there is nothing to run.
        if (!Enabled) return;

        sky!.Properties.Set(GlowHeightId, gradient.groundGlowHeight);
        sky.Properties.Set(VignetteId, gradient.vignette);
        _quad = new Node("GradientQuad", Node).Add(new MeshRenderer { Mesh = Shapes.Quad(new Vector2(2f)), Material = sky });
        (_smokePs, _emberPs) = (NewSystem("Smoke", smoke, Blend.Alpha), NewSystem("Embers", embers, Blend.AddAlpha));
    }

    protected override void OnEnable()
    {
        (_themeWeight, _fittedView) = (_themeTarget, Vector2.Zero);
        Enabled = _quad != null;
    }

    protected override void OnLateFrame()
    {
        var view = new Vector2(MathF.Max(_camera.Aspect, LeastAspect), 1f) * MathF.Tan(_camera.fieldOfView / 2f * Maths.Deg2Rad);
        // A refit restarts the particles, so a camera that changes its field of view every frame
        // restarts them every frame.
        if (view != _fittedView) ApplyTuning(_fittedView = view);
        if (_themeWeight == _themeTarget) return;
        _themeWeight = Maths.MoveTowards(_themeWeight, _themeTarget, Time.UnscaledFrame / themeBlendTime);
        ApplyThemeColors();
    }

    protected override void OnDestroy()
    {
        _quad?.Mesh!.Destroy();
        // These materials are copies or were made in OnCreate, so no authored one is destroyed.
        // The entries are null if setup stopped early.
        foreach (var renderer in (Renderer?[])[_quad, _smokePs, _emberPs]) renderer?.Material?.Destroy();
    }

    void ApplyTuning(Vector2 view)
    {
        // Kept a metre inside both clip planes: with a far plane of 500, the authored 900 becomes
        // 499.
        float distance = Maths.Clamp(gradient.distance, _camera.near + 1f, _camera.far - 1f);
        (_quad.Node.LocalPosition, _quad.Node.LocalScale) = (Vector3.Forward * distance, new Vector3(view * distance * Overfill, 1f));
        // Runs before Tune, so that the restarted particles are born in the current colours.
        ApplyThemeColors();
        Tune(_smokePs, smoke, view);
        Tune(_emberPs, embers, view);
    }

    /// <summary>
    /// Sky and particle colours are worked out afresh from the untouched settings, so repeated
    /// calls do not add tint upon tint.
    /// </summary>
    void ApplyThemeColors()
    {
        PropertyBlock sky = _quad.Material!.Properties;
        sky.Set(TopId, Themed(gradient.top));
        sky.Set(MidId, Themed(gradient.mid));
        sky.Set(BottomId, Themed(gradient.bottom));
        sky.Set(GlowId, Themed(gradient.groundGlow));
        (_smokePs.startColor, _smokePs.otherStartColor) = (Themed(smoke.colorA), Themed(smoke.colorB));
        (_emberPs.startColor, _emberPs.otherStartColor) = (Themed(embers.colorA), Themed(embers.colorB));
        _smokePs.Material!.Properties.Set(TintId, Themed(Color.White));
        _emberPs.Material!.Properties.Set(TintId, Themed(embers.glowTint));
        Node.Get<FloorMirror>()?.Redraw();
        if (_place == null) return;

        // Only the fill light and the air take the theme. The list puts the fill first and goes on
        // from index 1, so it relies on the fill channel being index 0.
        _place.Relight([Themed(_place.lights[(int)LightChannel.Fill]), .. _place.lights[1..]], Themed(_place.air));
        if (_place.atmosphere is { } air) EnvironmentAtmosphereSettings.ApplyFogColors(Themed(air.fogColor), Themed(air.fogColorLow));
    }
}

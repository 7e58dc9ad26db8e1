using Vantor.Rendering;

namespace Vantor.App;

/// <summary>Turns the player's graphics mode and render scale into what is drawn, within the device's limits.</summary>
public static class GraphicsProfileController
{
    public const string ModeKey = "settings_graphics_mode_v1", RenderScaleKey = "settings_render_scale_v1";
    public const float MinRenderScale = 0.5f, MaxRenderScale = 1f, RenderScaleStep = 0.05f;

    const float ModestDensity = 0.65f;

    static readonly EffectiveGraphicsProfile AsAuthored = new(GraphicsMode.Quality, 1f, 1f, 0, WorldDetail.Authored);
    static GraphicsProfiles.Profile[]? profiles;

    static GraphicsProfileController() => GameLoop.Resetting += static () =>
    {
        (profiles, Changed, Current) = (null, null, AsAuthored);
        Scenes.Loaded -= OnSceneLoaded;
        Application.FocusChanged -= OnFocus;
    };

    /// <summary>After every application, changed or not.</summary>
    public static event Action<EffectiveGraphicsProfile>? Changed;

    /// <summary>Everything as authored until the game has started, as in the makers' pictures.</summary>
    public static EffectiveGraphicsProfile Current { get; private set; } = AsAuthored;

    public static float RenderScale => Current.ResolutionScale;
    public static GraphicsMode RequestedMode => (GraphicsMode)Preferences.GetInt(ModeKey, (int)DefaultModeFor(Device.Tier));

    static DeviceCapabilityResult Device => DeviceCapabilityService.Current;

    public static GraphicsMode DefaultModeFor(DevicePerformanceTier tier) =>
        tier == DevicePerformanceTier.SuperLow ? GraphicsMode.SuperPerformance : GraphicsMode.Performance;

    public static float DefaultRenderScaleFor(DevicePerformanceTier tier) =>
        tier switch { DevicePerformanceTier.SuperLow => 0.6f, DevicePerformanceTier.Low => 0.8f, _ => 0.9f };

    public static float SnapRenderScale(float scale) =>
        Math.Clamp(MathF.Round(scale / RenderScaleStep) * RenderScaleStep, MinRenderScale, MaxRenderScale);

    public static void Initialize()
    {
        if (profiles == null) Apply();
    }

    public static void SetMode(GraphicsMode mode)
    {
        Preferences.SetInt(ModeKey, (int)Allowed(mode));
        Preferences.Save();
        Apply();
    }

    public static void CycleMode() => SetMode(Current.Mode != GraphicsMode.Performance ? GraphicsMode.Performance
        : Device.Tier == DevicePerformanceTier.SuperLow ? GraphicsMode.SuperPerformance : GraphicsMode.Quality);

    public static void SetRenderScale(float scale)
    {
        if (!float.IsFinite(scale) || Preferences.GetFloat(RenderScaleKey) == SnapRenderScale(scale)) return;
        Preferences.SetFloat(RenderScaleKey, SnapRenderScale(scale));
        Preferences.Save();
        Apply();
    }

    public static void Apply()
    {
        if (profiles == null)
        {
            profiles = GraphicsProfiles.LoadOrDefaults();
            Scenes.Loaded += OnSceneLoaded;
            Application.FocusChanged += OnFocus;
        }
        Current = Compose(profiles[(int)Allowed(RequestedMode)]);
        (Graphics.RenderScale, Graphics.MipLimit) = (Current.ResolutionScale, Current.MipLimit);
        PerformanceController.ApplyCurrent();
        VhsEffect.Apply(VhsEffect.Enabled);
        Changed.Raise(Current);
    }

    static GraphicsMode Allowed(GraphicsMode mode) => Device.Allows(mode) ? mode : DefaultModeFor(Device.Tier);

    static EffectiveGraphicsProfile Compose(GraphicsProfiles.Profile profile) => new(
        profile.mode,
        Math.Min(ScaleFor(profile), Device.MaxResolutionScale),
        Math.Min(profile.effectDensity, Device.Supports(DeviceFeature.HighEffectDensity) ? 1f : ModestDensity),
        Math.Max(profile.mipLimit, Device.MinMipLimit),
        new WorldDetail(profile.detailDistanceScale, profile.railDistanceScale, profile.groundCover));

    static float ScaleFor(GraphicsProfiles.Profile profile) => Preferences.Has(RenderScaleKey)
        ? SnapRenderScale(Preferences.GetFloat(RenderScaleKey, MaxRenderScale))
        : Math.Min(profile.resolutionScale, DefaultRenderScaleFor(Device.Tier));

    static void OnSceneLoaded(string name) => Apply();

    static void OnFocus(bool focused)
    {
        if (focused) Apply();
    }
}

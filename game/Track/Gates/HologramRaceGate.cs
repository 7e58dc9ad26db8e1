/*
 * Keeps what the gate shows and turns it into renderer switches and shader values. The Show
 * methods, Hide, Pulse and the two visibility setters store their values and then call ApplyLook,
 * which derives the whole look afresh from the fields. ApplyLook does nothing until OnEnable has
 * built the pieces, so these calls may come earlier and take effect then. Three factors fade the
 * gate: visibility acts on all of it, while bannerVisibility and whole, which OnLateFrame works
 * out from the camera, act on the core and halo alone.
 */
using Vantor.Environment;

using Shared = Vantor.Track.HologramGateSharedResources;

namespace Vantor.Track;

/// <summary>A banner of light across the road, with a glow under it and, at the finish, a chequered strip.</summary>
public sealed partial class HologramRaceGate : Component
{
    const float LongAgo = -100f, GroundGlowShare = 0.72f;

    static readonly ShaderId TintId = "_Tint", IntensityId = "_Intensity", OpacityId = "_Opacity", PulseStartId = "_PulseStart";

    [Authored] float visibility = 1f;
    [Authored] HologramGateState state = HologramGateState.Start;
    [Authored] int currentLap = 1, totalLaps = 2;
    [Authored] HologramGateStyle styleOverride;

    MeshRenderer core, halo, groundGlow, checker;
    Camera viewCamera;
    float appearStart = LongAgo, bannerVisibility = 1f, whole = 1f;
    bool fadesAway;

    public HologramGateState State => state;
    public HologramGateStyle Style => styleOverride ?? Shared.Style;

    /// <summary>The game time of the last flash.</summary>
    public float PulseStart { get; private set; } = LongAgo;

    public void ShowStart() => Show(HologramGateState.Start);

    public void ShowFinalLap() => Show(HologramGateState.FinalLap);

    public void ShowFinish() => Show(HologramGateState.Finish);

    /// <summary>
    /// Both numbers are raised to at least 1. Where either is above 9 the label atlas has no
    /// wording for the pair and gives its fallback cell. Lap 2 of 3 gives cell 4 + 2 * 9 + 1 = 23,
    /// which is row 5, column 3.
    /// </summary>
    public void ShowLap(int lap, int total)
    {
        (currentLap, totalLaps) = (Math.Max(1, lap), Math.Max(1, total));
        Show(HologramGateState.Lap);
    }

    public void Hide()
    {
        state = HologramGateState.Hidden;
        ApplyLook();
    }

    public void Pulse()
    {
        PulseStart = Time.Now;
        ApplyLook();
    }

    public void SetVisibility(float value)
    {
        if (Maths.Approximately(Maths.Clamp01(value), visibility)) return;
        // Remembers the direction of the last real change. While it is downward, OnLateFrame lets
        // the banner fade but not return; raising the visibility lifts that.
        fadesAway = value < visibility;
        visibility = Maths.Clamp01(value);
        ApplyLook();
    }

    /// <summary>Of the word alone; the light on the road stays.</summary>
    public void SetBannerVisibility(float value)
    {
        if (Maths.Approximately(value, bannerVisibility)) return;
        bannerVisibility = value;
        ApplyLook();
    }

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnEnable() => RebuildGeometry();

    /// <summary>
    /// The renderers sit on nodes of their own, and ApplyLook, which takes Enabled into account, is
    /// what switches them. OnEnable gets there through RebuildGeometry.
    /// </summary>
    protected override void OnDisable() => ApplyLook();

    /// <summary>The word goes before the picture's edges cut it off and single letters fill the screen.</summary>
    protected override void OnLateFrame()
    {
        const float StillWhole = 0.9f;
        // The glow is tested rather than the core because it is on whenever the gate is shown. The
        // core goes off when whole reaches 0, and testing it would then keep the banner from
        // coming back.
        if (!groundGlow.IsAlive() || !groundGlow.Enabled || EnvironmentCameraResolver.CachedMain(ref viewCamera) is not { } camera) return;
        float ahead = Vector3.Dot(Node.Position - camera.Node.Position, camera.Node.Forward);
        float halfWidth = MathF.Tan(camera.fieldOfView / 2f * Maths.Deg2Rad) * camera.Aspect;
        // Compares half the view's width at the gate with half the banner's. For a banner 8.5
        // wide, a field of view of 60 degrees and an aspect of 16:9, halfWidth is about 1.026, so
        // the banner is whole from about 4.14 ahead and gone at about 3.73.
        float seen = Maths.InverseLerp(StillWhole, 1f, ahead * halfWidth / (BannerWidth / 2f));
        // Nor does it come back as the camera stays behind at the finish.
        if (seen == whole || (fadesAway && seen > whole)) return;
        whole = seen;
        ApplyLook();
    }

    void Show(HologramGateState shown)
    {
        (state, appearStart, PulseStart) = (shown, Time.Now, Time.Now);
        ApplyLook();
    }

    void ApplyLook()
    {
        if (!core.IsAlive()) return;
        bool shown = Enabled && visibility > 0f && state != HologramGateState.Hidden;
        groundGlow.Enabled = shown;
        core.Enabled = halo.Enabled = shown && bannerVisibility * whole > 0f;
        checker.Enabled = shown && state == HologramGateState.Finish;
        // A hidden gate keeps its old shader values, which is harmless as each later showing
        // passes through here and sets them again.
        if (!shown) return;

        checker.Block.Set("_Size", CheckerSize);
        checker.Block.Set("_Cell", checkerCell);
        checker.Block.Set(OpacityId, visibility);

        Vector4 tint = Style.GetColor(state);
        tint.W *= visibility;
        // The glow keeps the tint without the banner's factors. With visibility 0.5 and whole 0.5,
        // an opaque colour gives the glow an alpha of 0.5 and the banner 0.25.
        Vector4 bannerTint = tint with { W = tint.W * bannerVisibility * whole };
        PaintBanner(core.Block, bannerTint, CoreSize, layerMode: 0f);
        PaintBanner(halo.Block, bannerTint, HaloSize, layerMode: 1f);
        groundGlow.Block.Set(TintId, tint);
        // With the default style at the start this is 2.45 * 1.18 * 0.72, about 2.08.
        groundGlow.Block.Set(IntensityId, Style.GetIntensity(state) * Style.groundGlowIntensity * GroundGlowShare);
        groundGlow.Block.Set(OpacityId, visibility * Style.groundGlowOpacity);
        groundGlow.Block.Set(PulseStartId, PulseStart);
    }

    /// <summary>
    /// The core and halo get the same values but for their size and layer mode. LabelSize is
    /// reckoned from the panel for both, so the halo's larger size does not enlarge the word.
    /// </summary>
    void PaintBanner(PropertyBlock block, Vector4 tint, Vector2 size, float layerMode)
    {
        HologramGateStyle style = Style;
        block.Set("_LabelAtlas", Shared.LabelAtlas);
        block.Set("_NoiseTex", Shared.Noise);
        block.Set(TintId, tint);
        block.Set("_LabelRect", HologramLabelAtlas.GetRect(state, currentLap, totalLaps));
        block.Set("_BannerSize", size);
        block.Set("_LabelSize", LabelSize);
        block.Set(IntensityId, style.GetIntensity(state));
        block.Set("_PanelOpacity", style.panelOpacity);
        block.Set("_LabelOpacity", style.labelOpacity);
        block.Set("_BorderOpacity", style.borderOpacity);
        block.Set("_GrainStrength", style.grainStrength);
        block.Set("_ScanlineStrength", style.scanlineStrength);
        block.Set("_FlickerStrength", style.flickerStrength);
        block.Set("_HaloOpacity", style.haloOpacity);
        block.Set("_SweepStrength", style.sweepStrength);
        block.Set("_SweepInterval", style.sweepInterval);
        block.Set("_ChevronOpacity", style.chevronOpacity);
        block.Set("_GlitchStrength", style.glitchStrength);
        block.Set("_LayerMode", layerMode);
        block.Set("_AppearStart", appearStart);
        block.Set(PulseStartId, PulseStart);
    }
}

/*
 * Draws an underglow as a grid mesh on a child node, with a material made for this car. Apply
 * takes a customization, builds the visual on the first call, and measures, tunes and fits it at
 * once. After that OnLateFrame hides or shows it, measures again when the settings' version has
 * moved, sends new values to the renderer when they changed, and fits the grid to the ground.
 * Nothing runs per frame until Apply has been given an enabled preset with some intensity.
 */
using Vantor.Car.Effects;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Lays the coloured light of the tubes under a car on the ground, and lets it pulse.</summary>
public sealed partial class CarUnderglowController : Component
{
    public const string VisualName = "__UnderglowProjection", MaterialResource = "Vehicle/UnderglowProjection";

    const int GridColumns = 5, GridRows = 7, VertexCount = GridColumns * GridRows;
    const float LeastOpacity = 0.01f;

    static readonly ShaderId GlowColorId = "_GlowColor", IntensityId = "_Intensity", ProjectionHalfSizeId = "_ProjectionHalfSize";
    static readonly ShaderId TubeGeometryId = "_TubeGeometry", FalloffRadiiId = "_FalloffRadii", BandStrengthsId = "_BandStrengths";

    MeshRenderer glowRenderer;
    Mesh glowMesh;
    Material? runtimeMaterial;
    CarController_V2? car;
    CarGroundShadowController? shadow;
    CarUnderglowSettings settings;
    UnderglowCustomization customization;
    float phase, animation = 1, opacityScale = 1, appliedOpacityScale = 1;
    int appliedSettingsVersion = int.MinValue;
    /// <summary>
    /// Whether the preset asks for light is kept in active; the renderer's own switch may also go
    /// off for a while, when the glow is faded out or off screen.
    /// </summary>
    bool replayControlled, active;

    public UnderglowCustomization Customization => customization;

    protected override int Order => HookOrder.AfterCameras;

    /// <summary>From 0 to 1, so that cars of different names pulse out of step.</summary>
    public static float StablePhase(string name) => (name.Aggregate(2166136261, (hash, unit) => (hash ^ unit) * 16777619) & 1023) / 1023f;

    public void Apply(in UnderglowCustomization value)
    {
        customization = value;
        if (glowRenderer == null) BuildVisual();
        // A null preset fails the pattern too, and so turns the glow off.
        glowRenderer!.Enabled = active = value.Preset is { Enabled: true, Intensity: > 0 };
        if (!active)
        {
            shadow?.LightFromBelow(0f);
            return;
        }

        (car, settings) = (Node.Get<CarController_V2>(), CarUnderglowSettings.Instance);
        (phase, animation) = (StablePhase(Node.Name), 1);
        // The order matters: the measured sizes are what UpdateMaterial sends and what
        // FitProjection spreads the grid over.
        MeasureChassis();
        UpdateMaterial();
        FitProjection();
    }

    /// <summary>The car counts as driven from now on, although its own drive is off.</summary>
    public void BeginReplayControl() => replayControlled = true;

    /// <summary>
    /// Only stored here; the next late frame compares it with the applied scale and updates the
    /// renderer.
    /// </summary>
    public void SetOpacityScale(float scale) => opacityScale = Maths.Clamp01(scale);

    protected override void OnLateFrame()
    {
        if (!active) return;
        float reach = Vector3.Abs(Node.Scale.Flat).Largest * Math.Max(projectionHalfSize.X, projectionHalfSize.Y);
        // While hidden off screen the grid is not fitted, so lastFramed keeps its value and this
        // test goes on until the car is in view again.
        glowRenderer.Enabled = opacityScale >= LeastOpacity && !(lastFramed && GroundFx.IsOffScreen(Node.Position, reach));
        if (!glowRenderer.Enabled) return;

        glowRenderer.Node.Layer = Node.Layer;
        (shadow ??= Node.Get<CarGroundShadowController>())?.LightFromBelow(opacityScale);
        bool retuned = settings.Version != appliedSettingsVersion, pulses = customization.Preset.PulseAmount > 0;
        if (retuned) MeasureChassis();
        if (pulses) animation = Pulse(customization.Preset);
        // A steady glow is sent again only after a change; its animation stays at the 1 that Apply
        // set.
        if (retuned || pulses || opacityScale != appliedOpacityScale) UpdateMaterial();
        FitProjection();
    }

    protected override void OnDestroy()
    {
        // Both were made by BuildVisual for this car, the material as a copy or from a shader, so
        // no shared asset is destroyed.
        runtimeMaterial?.Destroy();
        glowMesh?.Destroy();
    }

    float Pulse(UnderglowPreset preset)
    {
        // The phase is added as seconds, not as a share of a cycle: at a speed of 0.5 a phase of 1
        // shifts the pulse by half a cycle.
        float wave = MathF.Sin(Maths.Tau * preset.PulseSpeed * (Time.Now + phase)) / 2 + 0.5f;
        // Swings between 1 - PulseAmount and 1, so an amount of 0.4 dims the glow to 0.6 at its
        // lowest and never brightens it.
        return 1 - preset.PulseAmount + preset.PulseAmount * Maths.SmoothStep(wave);
    }

    void BuildVisual()
    {
        // A child of that name that is already there is used again, so the car does not get a
        // second one.
        Node host = Node.Find(VisualName) ?? new Node(VisualName, Node);
        host.Layer = Node.Layer;
        glowMesh = new Mesh { Name = "Underglow Perimeter Projection" };
        GroundPatches.WriteGrids(glowMesh, new GroundPatches.Grid(GridColumns, GridRows, new Rect(0, 0, 1, 1)));

        runtimeMaterial = CreateMaterial();
        if (runtimeMaterial == null) Log.Error("[Underglow] Projection material and shader are missing.");
        runtimeMaterial?.Queue = GroundFx.GlowQueue;
        glowRenderer = host.GetOrAdd<MeshRenderer>();
        (glowRenderer.Mesh, glowRenderer.Material) = (glowMesh, runtimeMaterial);
    }

    static Material? CreateMaterial()
    {
        if (Assets.Load<Material>(MaterialResource) is { } authored)
        {
            Material copy = authored.Copy();
            copy.Name = authored.Name + " (Car Instance)";
            return copy;
        }
        return RuntimeShaderCatalog.Instance?.underglowProjection is { } shader
            ? new Material(shader) { Name = "Underglow Projection (Runtime)" }
            : null;
    }

    void UpdateMaterial()
    {
        appliedOpacityScale = opacityScale;
        var block = glowRenderer.Block;
        block.Set(GlowColorId, (Vector4)customization.Color.Color.ToLinear() * settings.hdrColorMultiplier);
        // The factors multiply, so any one at 0 puts the glow out: 0.5 * 0.6 * 0.95 * 1 gives
        // 0.285.
        block.Set(IntensityId, opacityScale * animation * settings.overallIntensity * customization.Preset.Intensity);
        block.Set(ProjectionHalfSizeId, projectionHalfSize);
        block.Set(TubeGeometryId, tubeGeometry);
        block.Set(FalloffRadiiId, falloffRadii);
        block.Set(BandStrengthsId, new Vector3(settings.outerStrength, settings.middleStrength, settings.coreStrength));
    }
}

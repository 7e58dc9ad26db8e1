/*
 * Pulls one ribbon behind each tail lamp, with a brightness and length that follow smoothed speed
 * and brake pressure. DiscoverAnchors looks for lamp nodes once, on the first frame, and makes a
 * pair of its own if the car has none. The ribbons have no frame node and are fed world positions,
 * so the streaks stay where the lamps have been. That is also why a sudden jump of the car has to
 * clear them before the next Tick.
 */
using Vantor.Environment;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>The red streaks that a fast car's tail lamps leave in the air, longer and brighter while it brakes.</summary>
public sealed class PositionLightTrailController : Component
{
    readonly record struct LightTrail(Node Anchor, RibbonTrail Ribbon);

    /// <summary>
    /// The blend rates are per second; pressing is faster than releasing, so the streaks flare up
    /// at once and die down more slowly.
    /// </summary>
    const float minSpeedKmh = 15f, fullSpeedKmh = 140f, SpeedBlendRate = 4f, PressRate = 18f, ReleaseRate = 8f;
    const float maxBrightness = 0.165f, maxBrakeBrightness = 0.85f;
    const float minFadeDuration = 0.07f, maxFadeDuration = 0.105f, brakeFadeDuration = 0.24f, trailWidth = 0.1875f;

    /// <summary>Lamps that stand closer than this share a trail.</summary>
    const float SamePlace = 0.2f;

    static readonly Color tint = new(1f, 0.07f, 0.04f);

    [Authored] public Material trailMaterial;

    /// <summary>Above 0, it stands for the intensity that the speed would give.</summary>
    [Authored] public float debugForceIntensity;

    readonly List<LightTrail> trails = [];
    IVehiclePresentationSource? source;
    Camera viewCamera;
    float smoothedIntensity, smoothedBrakePressure, opacityScale = 1f;
    JumpWatch jump;

    protected override int Order => HookOrder.AfterCameras;

    public void SetSource(IVehiclePresentationSource value) => source = value;

    public void SetOpacityScale(float scale) => opacityScale = scale;

    /// <summary>
    /// Starts each ribbon afresh in world space, without a node as its frame.
    /// </summary>
    public void Clear()
    {
        foreach (LightTrail trail in trails) trail.Ribbon.BeginFramed(null);
    }

    protected override void OnCreate() => source ??= Node.Get<CarController_V2>();

    protected override void OnFirstFrame()
    {
        Material? material = trailMaterial ?? Assets.Load<Material>("Effects/LightTrail");
        var settings = new RibbonTrail.Settings
        {
            headWidth = trailWidth, minVertexDistance = 0.035f, maxSamples = 384, tint = tint,
            alphaTaperPower = 1.35f, widthTaperPower = 0.35f, ageBasedFade = true,
        };
        // The list is not looked up again, so lamps fitted later get no trail.
        foreach (Node anchor in DiscoverAnchors())
            trails.Add(new(anchor, new($"PositionLightTrail_{anchor.Name}", Node.Layer, material, settings, frame: null)));
    }

    protected override void OnDisable()
    {
        if (!ReplayPause.Halts(this, source)) Clear();
    }

    protected override void OnDestroy()
    {
        foreach (LightTrail trail in trails) trail.Ribbon.Destroy();
    }

    protected override void OnLateFrame()
    {
        // Comes before anything is drawn, or a respawned car would pull a streak across the whole
        // gap.
        if (jump.HasJumped(Node.Position)) Clear();
        if (!source.IsAlive()) return;
        smoothedIntensity = Smooth.Towards(smoothedIntensity, SmoothRamp(minSpeedKmh, fullSpeedKmh, source.SpeedKmh), SpeedBlendRate, Time.Frame);
        float brake = Clamp01(source.Brake);
        smoothedBrakePressure = Smooth.Towards(smoothedBrakePressure, brake, brake > smoothedBrakePressure ? PressRate : ReleaseRate, Time.Frame);

        float intensity = debugForceIntensity > 0f ? debugForceIntensity : smoothedIntensity;
        // Braking counts only as far as speed does: a full brake at intensity 0.5 gives a pressure
        // of 0.5, and a standing car shows nothing.
        float pressure = Clamp01(intensity * smoothedBrakePressure);
        // At intensity 0.5 and pressure 0.5 the trail lasts halfway between 0.0875 and 0.24 s,
        // about 0.16 s.
        float fade = Lerp(Lerp(minFadeDuration, maxFadeDuration, intensity), brakeFadeDuration, pressure);
        // Intensity counts here a second time: the same example gives 0.5 * 0.5075, about 0.25.
        float opacity = opacityScale * intensity * Lerp(maxBrightness, maxBrakeBrightness, pressure);
        Vector3 view = (EnvironmentCameraResolver.CachedMain(ref viewCamera)?.Node ?? Node).Forward, right = Node.Right;
        // A lamp may be destroyed with its part while its trail is still in the list; such a trail
        // is no longer fed.
        foreach (LightTrail trail in trails)
            if (trail.Anchor.IsAlive()) trail.Ribbon.Tick(trail.Anchor.Position, opacity, fade, view, right);
    }

    /// <summary>
    /// Tries the dedicated rear anchors, then the position lamps, and last places two anchors by
    /// the body's measure.
    /// </summary>
    List<Node> DiscoverAnchors()
    {
        List<Node> anchors = [];
        // Of lamps closer together than 0.2 the first found stays, so that their trails do not add
        // up to a brighter one.
        foreach (Node lamp in LampsBelow("RearLightAnchors"))
            if (anchors.TrueForAll(other => Vector3.Distance(other.Position, lamp.Position) >= SamePlace)) anchors.Add(lamp);
        if (anchors.Count == 0) anchors.AddRange(LampsBelow("Position"));
        if (anchors.Count > 0) return anchors;

        // With half extents of 1, 0.5 and 2 the anchors stand 0.8 to each side, 0.175 above the
        // body's middle and 1.8 behind it.
        Bounds body = GroundFx.MeasureLocalBody(Node);
        foreach (var (name, side) in ((string, float)[])[("PosLightAnchor_L", -1f), ("PosLightAnchor_R", 1f)])
        {
            Vector3 place = new(0.8f * side * body.Extents.X, body.Center.Y + 0.35f * body.Extents.Y, body.Center.Z - 0.9f * body.Extents.Z);
            anchors.Add(new Node(name, Node) { Layer = Node.Layer, LocalPosition = place });
        }
        return anchors;
    }

    /// <summary>
    /// The children of every node below the car that bears the group's name, in whatever case; the
    /// car's own node is skipped.
    /// </summary>
    IEnumerable<Node> LampsBelow(string group) => Node.Tree().Skip(1)
        .Where(node => node.Name.Equals(group, StringComparison.OrdinalIgnoreCase))
        .SelectMany(node => node.Children.ToArray());
}

using Vantor.Car.Effects;
using Vantor.Rendering;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Environment;

/// <summary>The rain over a track. While it is enabled it rains round the camera and the road is wet, except under a roof.</summary>
public sealed partial class WorldRainController : Component
{
    const int MaxDrySpans = 8;
    const float DryFadeMetres = 5f;
    const float SheenRefreshInterval = 2f;
    const float CameraVelocityFollowSharpness = 10f;
    const float CameraJumpSpeed = 80f;      // m/s; anything faster is a cut, not a move
    const string WetKeyword = "VANTOR_WET";

    static readonly ShaderId WetId = "_VantorRainWet", DrySpansId = "_VantorDrySpans";
    static readonly ShaderId BoxCenterId = "_VantorRainBoxCenter", CameraVelocityId = "_VantorRainCameraVelocity";

    static WorldRainController? active;

    [Authored] float intensity = 1f, roadWetness = 1f, roadSheen = 0.1f;
    [Authored] int groundMask = ~0;

    [AllowNull] RaceTrack road;
    float[] coveredSpans = [];
    [AllowNull] Camera camera;
    Vector3? previousCameraPosition;

    /// <summary>Unknown in a shot's first frame.</summary>
    Vector3? cameraVelocity;
    float sheenTimer;
    bool lookDry;

    static WorldRainController() => GameLoop.Resetting += ResetStatics;

    /// <summary>Raised with true when rain starts and with false when it stops.</summary>
    public static event Action<bool>? RainChanged;

    public static bool IsRaining { get; private set; }

    /// <summary>How rainy the current look is; at 0 or less the rain is not shown.</summary>
    public static float LookAmount { get; set; } = 1f;

    /// <summary>Above 0 it caps the brightness of the road's sheen.</summary>
    public static float LookLightCap { get; set; }

    public float Intensity { get => intensity; set => intensity = Maths.Clamp01(value); }

    /// <summary>How strong the rain is shown, under the look and the cover overhead.</summary>
    public float EffectiveIntensity => intensity * LookAmount * (1f - cover01);

    protected override int Order => HookOrder.AfterCameras;

    /// <summary>How wet the road is at a driven distance, 0 to 1. Ask only while it rains.</summary>
    public static float RoadWetAt(float distance)
    {
        if (active == null || !active.road.IsAlive()) return 1f;
        float raw = active.road.RawDistance(distance), inside = 0f;
        var spans = active.coveredSpans;
        for (int i = 0; i + 1 < spans.Length; i += 2) inside = Math.Max(inside, Math.Min(raw - spans[i], spans[i + 1] - raw));
        return 1f - Maths.Clamp01(inside / DryFadeMetres);
    }

    /// <summary>How wet the road is under a car: 0 in dry weather and in tunnels.</summary>
    /// <param name="car">May be none.</param>
    /// <param name="link">Finds the place of a car that only mirrors a drive, and so does not know where on the road it is.</param>
    public static float WetUnder(CarController_V2? car, Vector3 place, ref GroundFx.RoadLink link)
    {
        if (!IsRaining) return 0f;
        if (car is { IsRunning: true, HasRoadSample: true }) return RoadWetAt(car.RoadDistance);
        return link.TryGetFrame(place, out GroundFx.RoadFrame frame) ? RoadWetAt(frame.distance) : 1f;
    }

    public static void ResetStatics()
    {
        active = null;
        RainChanged = null;
        IsRaining = false;
        LookAmount = 1f;
        LookLightCap = 0f;
    }

    protected override void OnEnable()
    {
        if (visuals == null) BuildVisuals();
        visuals!.Active = true;
        previousCameraPosition = null;
        coverHint = null;
        splashesDue = 0f;
        coverTimer = 0f;
        sheenTimer = 0f;
        CacheCoveredSpans();
        active = this;
        SetRaining(true);
    }

    protected override void OnDisable()
    {
        if (visuals.IsAlive()) visuals.Active = false;
        if (active != this) return;
        active = null;
        Shader.Globals.Set(WetId, Vector4.Zero);
        Shader.Globals.Set(BoxCenterId, Vector4.Zero);
        SetRaining(false);
    }

    protected override void OnLateFrame()
    {
        if (camera is not { IsRunning: true }) (camera, previousCameraPosition) = (Camera.Main, null);
        if (camera == null) return;
        FollowLook();
        if (lookDry) return;

        float dt = Math.Max(Time.Frame, 0.0001f);
        var eye = camera.Node.Position;
        var ahead = camera.Node.Forward.Flat.NormalizedOr(Vector3.Forward);
        UpdateCameraVelocity(eye, dt);
        UpdateCover(eye, dt);
        UpdateStreaks(eye, ahead, dt);
        UpdateVeil(ahead, dt);
        if ((sheenTimer -= dt) <= 0f) PublishRoadWetness();
        EmitSplashes(eye, ahead, dt);
    }

    static void SetRaining(bool raining)
    {
        Shader.SetGlobalKeyword(WetKeyword, raining);
        if (raining == IsRaining) return;
        IsRaining = raining;
        RainChanged.Raise(raining);
    }

    void FollowLook()
    {
        if (lookDry == LookAmount <= 0f) return;
        lookDry = !lookDry;
        streaks.Enabled = !lookDry;
        if (veil != null) veil.Enabled = !lookDry;
        sheenTimer = 0f;
        if (lookDry) Shader.Globals.Set(BoxCenterId, Vector4.Zero);
    }

    void CacheCoveredSpans()
    {
        road = Node.FindInParents<RaceTrack>();
        List<float> raw = [], surface = [];
        road?.AppendCoveredSpans(raw, surface);
        coveredSpans = [.. raw];

        int spans = surface.Count / 2;
        if (spans > MaxDrySpans) Log.Warning($"[Rain] {spans} covered spans, the road shaders keep only the first {MaxDrySpans} dry.");
        Vector2 Span(int index) => index < spans ? new(surface[2 * index], surface[2 * index + 1]) : new(1e9f, -1e9f);
        Vector4 Pair(int first) => new(Span(first), Span(first + 1).X, Span(first + 1).Y);
        Shader.Globals.Set(DrySpansId, [Pair(0), Pair(2), Pair(4), Pair(6)]);
    }

    void UpdateCameraVelocity(Vector3 eye, float dt)
    {
        Vector3? velocity = (eye - previousCameraPosition) / dt;
        if (velocity?.Length() > CameraJumpSpeed) velocity = null;
        cameraVelocity = velocity is { } now ? Smooth.Towards(cameraVelocity ?? now, now, CameraVelocityFollowSharpness, dt) : null;
        previousCameraPosition = eye;
        Shader.Globals.Set(CameraVelocityId, new Vector4(cameraVelocity ?? Vector3.Zero, 0f));
    }

    void PublishRoadWetness()
    {
        sheenTimer = SheenRefreshInterval;
        float light = SceneLighting.Ambient.Sky.ToLinear().Luminance;
        float sheen = (LookLightCap > 0f ? Math.Min(light, LookLightCap) : light) * Math.Max(roadSheen, 0f);
        Shader.Globals.Set(WetId, new Vector4(0.96f * sheen, 0.98f * sheen, sheen, roadWetness));
    }
}

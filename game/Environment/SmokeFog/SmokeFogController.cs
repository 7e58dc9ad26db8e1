/*
 * Moves a ring of mist with the camera and keeps its layers in step with the settings. OnEnable
 * builds the nodes once and asks for a fill. Each late frame then finds the camera, takes over
 * changed settings, moves the ring, sets the puff counts and either fills the ring or recycles
 * what fell behind. Public calls mostly leave a flag or a value for that frame to pick up.
 * Settings may be shared by several controllers, so only those made here are destroyed here.
 */
using Vantor.Rendering;
using Vantor.Track;

namespace Vantor.Environment;

/// <summary>
/// Keeps banks of mist round the camera. Its puffs never die: those that the camera leaves behind come back far ahead, where they are
/// still too faint to be seen arriving.
/// </summary>
public sealed partial class SmokeFogController : Component, ILevelLookEffect
{
    const float CameraVelocityFollowSharpness = 10f, FastestCamera = 80f;
    const float BandFollowSharpness = 2.5f, GroundRayStartAbove = 4f, GroundRayLength = 60f;
    const float RetuneRefillDelay = 0.25f, NearlyNone = 0.02f;

    /// <summary>A stretch of road makes the mist no denser than this, unless it is so by itself.</summary>
    const float ZoneOpacityCap = 0.3f;

    /// <summary>
    /// Holds the enabled controllers only: OnEnable adds and OnDisable removes.
    /// </summary>
    static readonly List<SmokeFogController> activeControllers = [];

    [Authored(Optional = true)] Camera targetCamera;
    [Authored(Optional = true), AllowNull] SmokeFogSettings settings;

    /// <summary>
    /// The second is the camera whose depth this controller switches; while it is set, puffs also
    /// soften where they meet the ground.
    /// </summary>
    [AllowNull] Camera camera, depthForcedOn;
    MenuArea? menuArea;
    bool searchedMenuArea, ownsSettings;
    Node followRoot;
    [AllowNull] FogLayer bank, wisps;
    Vector3[] road = [];
    Material puffMaterial;
    Vector3? previousCameraPosition;
    Vector3 smoothedCameraVelocity;
    float groundSampleTimer;
    /// <summary>
    /// Null makes the next MoveRing take the height at once instead of easing towards it.
    /// </summary>
    float? bandCentreY;
    bool fillPending, settingsDirty;
    /// <summary>
    /// Version starts at 0 and rises, so -1 always counts as out of date and forces the settings to
    /// be applied.
    /// </summary>
    int appliedLayoutHash, appliedSettingsVersion = -1;
    float? refillDueAt;
    float zoneOpacityScale = 1f;

    static SmokeFogController() => GameLoop.Resetting += ResetStatics;

    public static IReadOnlyList<SmokeFogController> ActiveControllers => activeControllers;

    protected override int Order => HookOrder.AfterCameras;

    public float Intensity
    {
        get => Settings.intensity;
        set
        {
            // True only on the way up through 0.02, such as from 0 to 0.5. Smaller changes are
            // left to Recycle, which adds puffs at the rim; after clear air that would leave the
            // middle empty.
            bool returns = Settings.intensity <= NearlyNone && value > NearlyNone;
            Settings.intensity = Maths.Clamp01(value);
            if (!returns) return;
            // All built controllers are refilled, since the value may sit in settings that they
            // share.
            foreach (var controller in activeControllers.Where(controller => controller.followRoot != null)) controller.Refill();
        }
    }

    SmokeFogSettings Settings
    {
        // Tries the settings at hand, then the default asset, then new built-in ones. Only the
        // last are marked as owned, so OnDestroy leaves a shared asset alone.
        get
        {
            if (settings != null) return settings;
            settings = SmokeFogSettings.LoadDefault();
            if (settings != null) return settings;
            Log.Warning("[SmokeFog] SmokeFogSettings is missing: running on built-in defaults.");
            ownsSettings = true;
            return settings = new SmokeFogSettings();
        }
    }

    public static void ResetStatics() => activeControllers.Clear();

    /// <summary>The settings stay their giver's.</summary>
    public void UseOwnedSettings(SmokeFogSettings given)
    {
        // Giving the same object again must not destroy it. The version of -1 below makes the next
        // late frame apply the new settings.
        if (ownsSettings && settings != given) settings.Destroy();
        (settings, ownsSettings, appliedSettingsVersion) = (given, false, -1);
    }

    /// <summary>Makes the mist denser or thinner for a stretch of road.</summary>
    public void SetZoneOpacityScale(float scale)
    {
        if (Maths.Approximately(scale, zoneOpacityScale)) return;
        zoneOpacityScale = scale;
        float opacity = ZoneOpacity();
        bank?.ShowOpacity(opacity);
        wisps?.ShowOpacity(opacity);
        // Depth is needed only above a scale of 1, so a change of scale can switch it.
        KeepDepth();
    }

    public float ZoneOpacity()
    {
        // With an opacity of 0.1, a scale of 2 gives 0.2 and a scale of 5 stops at 0.3. An opacity
        // of 1 stays 1 at any scale above 1, and a scale of 0.5 halves it.
        float own = Math.Max(Settings.opacity, 0f), scaled = zoneOpacityScale * own;
        return zoneOpacityScale > 1f ? Math.Min(scaled, Math.Max(own, ZoneOpacityCap)) : scaled;
    }

    public void Bind(in LevelLookContext context)
    {
        // Every few metres is close enough for mist, and quick to search.
        const int Stride = 4;
        // Taken once, in world space; later calls keep the road that is there.
        if (road.Length == 0 && context.Track is { } track)
            road = [.. track.SampleRaceCenterlineLocal().Where((_, index) => index % Stride == 0).Select(track.Node.PointToWorld)];
    }

    public void CellChanged(float sunCover) { }

    public void ApplyTuning() => settingsDirty = true;
    public void Refill() => fillPending = true;

    public void ApplyMaterialFade()
    {
        bank?.ApplyFades(Settings, ZoneOpacity(), SoftensAtGround);
        wisps?.ApplyFades(Settings, ZoneOpacity(), SoftensAtGround);
    }

    public void FillVolume()
    {
        bank?.Fill(Settings);
        wisps?.Fill(Settings);
    }

    bool SoftensAtGround => depthForcedOn != null;

    protected override void OnEnable()
    {
        // The nodes outlive a disable, so a later enable only wakes them and resets the state. The
        // fill waits for the late frame, when the ring has been moved to the camera.
        if (followRoot == null) Build();
        followRoot!.Active = true;
        (previousCameraPosition, bandCentreY, refillDueAt) = (null, null, null);
        (groundSampleTimer, fillPending, settingsDirty) = (0f, true, false);
        (appliedLayoutHash, appliedSettingsVersion) = (Settings.LayoutHash(), -1);
        activeControllers.Add(this);
    }

    protected override void OnDisable()
    {
        activeControllers.Remove(this);
        ForgetCamera();
        followRoot.Active = false;
    }

    protected override void OnDestroy()
    {
        // Parts may be missing if the component was never enabled, hence the null checks.
        ForgetCamera();
        bank?.Material.Destroy();
        wisps?.Material.Destroy();
        followRoot?.Destroy();
        puffMaterial?.Destroy();
        if (ownsSettings) settings.Destroy();
    }

    protected override void OnLateFrame()
    {
        var seen = ResolveCamera();
        if (seen != camera)
        {
            // The old camera is let go first, or its depth would stay switched on.
            ForgetCamera();
            if (seen != null) FollowCamera(seen);
        }
        if (camera == null) return;

        // The counter is shared by all controllers, so each compares it with the version it
        // applied last instead of resetting it.
        bool edited = SmokeFogSettings.Version != appliedSettingsVersion;
        if (edited || settingsDirty) ApplySettings();
        if (edited) appliedSettingsVersion = SmokeFogSettings.Version;
        else settingsDirty = false;

        // The order matters: filling and recycling measure from the ring's new middle and use the
        // count set by Aim. The floor on the time keeps MoveRing from dividing by zero.
        MoveRing(Math.Max(Time.Frame, 1e-4f));
        bank.Aim(Settings.intensity, Settings.bankPuffCount);
        wisps?.Aim(Settings.intensity, Settings.wispCount);
        // With no refill due the comparison with null is false. Unscaled time lets it come due
        // while the game is paused.
        if (refillDueAt <= Time.UnscaledNow) (refillDueAt, fillPending) = (null, true);
        if (fillPending)
        {
            fillPending = false;
            FillVolume();
            return;
        }
        // A camera looking straight up or down has no level direction to normalise, so a fixed one
        // stands in.
        var ahead = camera.Node.Forward.Flat is var level && level.LengthSquared() < 1e-4f ? Vector3.Forward : level.Normalized();
        bank.Recycle(Settings, ahead);
        wisps?.Recycle(Settings, ahead);
    }

    Camera? ResolveCamera()
    {
        if (EnvironmentCameraResolver.IsUsable(targetCamera)) return targetCamera;
        // The flag remembers a search that found nothing, so the parents are not walked again
        // every frame.
        if (!searchedMenuArea) (menuArea, searchedMenuArea) = (Node.FindInParents<MenuArea>(), true);
        if (menuArea.IsAlive() && EnvironmentCameraResolver.IsUsable(menuArea.areaCamera)) return menuArea.areaCamera;
        return EnvironmentCameraResolver.IsUsable(Camera.Main) ? Camera.Main : null;
    }

    void FollowCamera(Camera seen)
    {
        (camera, previousCameraPosition) = (seen, null);
        // Without a graphics card it takes too long.
        if (!Graphics.IsSoftware && Settings.softFadeDistance > 0.05f && !seen.keepsDepth) depthForcedOn = seen;
        // Both calls read depthForcedOn, so they must follow its assignment.
        KeepDepth();
        ApplyMaterialFade();
    }

    // Each frame's depth is copied for it, so only where a road has mist.
    void KeepDepth() => depthForcedOn?.keepsDepth = zoneOpacityScale > 1f;

    void ForgetCamera()
    {
        // Only a camera that did not keep depth before is ever stored, so false puts back what it
        // had.
        if (depthForcedOn.IsAlive()) depthForcedOn.keepsDepth = false;
        (camera, depthForcedOn) = (null, null);
    }

    void MoveRing(float dt)
    {
        var eye = camera.Node.Position;
        // A jump this long is a cut: the old puffs are far away, so height and ring start afresh.
        if (previousCameraPosition is { } last && Vector3.Distance(last, eye) > SectorWindow.CutDistance)
            (previousCameraPosition, bandCentreY, fillPending) = (null, null, true);
        if (previousCameraPosition is { } previous)
        {
            var velocity = (eye - previous) / dt;
            // A shorter jump also gives absurd speeds: 2 m in a sixtieth of a second is 120 m/s.
            // It counts as standing still, or the ring would be thrown ahead.
            if (velocity.Length() > FastestCamera) velocity = Vector3.Zero;
            smoothedCameraVelocity += (velocity - smoothedCameraVelocity) * Smooth.Factor(CameraVelocityFollowSharpness, dt);
        }
        else smoothedCameraVelocity = Vector3.Zero;
        previousCameraPosition = eye;

        // At 20 m/s a lead time of 0.5 puts the middle 10 m ahead; the default of 0 keeps it at
        // the camera.
        var middle = eye + smoothedCameraVelocity.Flat * Settings.velocityLeadTime;
        if (!Settings.followGround) bandCentreY = eye.Y + Settings.bandHeightAboveGround;
        else if ((groundSampleTimer -= dt) <= 0f || bandCentreY == null)
        {
            groundSampleTimer = Math.Max(Settings.groundSampleInterval, 0.05f);
            float target = GroundUnder(eye, middle) + Settings.bandHeightAboveGround;
            bandCentreY = bandCentreY is { } height ? Maths.Lerp(height, target, Smooth.Factor(BandFollowSharpness, dt)) : target;
        }
        followRoot.Position = middle with { Y = bandCentreY.Value };
    }

    /// <summary>
    /// Takes the lower of the ground here and ahead, so a rise in front does not lift the mist: 10
    /// and 14 give 10. Rays start 4 m above the point and reach 56 m below it. With no ground under
    /// the camera, the fallback distance below the eye is used.
    /// </summary>
    float GroundUnder(Vector3 eye, Vector3 ahead)
    {
        bool Probe(Vector3 point, out RayHit hit) =>
            Physics.Raycast(point + Vector3.Up * GroundRayStartAbove, Vector3.Down, out hit, GroundRayLength, Settings.groundMask);

        if (!Probe(eye, out var below)) return eye.Y - Settings.fallbackGroundDistance;
        return Probe(ahead, out var further) ? Math.Min(below.Point.Y, further.Point.Y) : below.Point.Y;
    }

    void Build()
    {
        const string BuiltIn = "Materials/SmokeFogParticle";
        var source = Settings.fogMaterial ?? Assets.Load<Material>(BuiltIn);
        if (source == null) Log.Warning($"[SmokeFog] {BuiltIn} is missing: assign a fog material on the SmokeFogSettings asset.");
        puffMaterial = source?.Copy() ?? new Material(RuntimeShaderCatalog.Instance?.smokeFog ?? Shader.Find("Vantor/Puff"));
        puffMaterial.Name = "SmokeFog_Puffs";
        // It has no parent, so it does not follow this node, and OnDisable and OnDestroy must
        // handle it themselves.
        followRoot = new Node("SmokeFog_Follow") { Position = Node.Position };
        bank = new FogLayer("SmokeFog_Bank", followRoot, puffMaterial, road);
        ConfigureLayers();
    }

    void ConfigureLayers()
    {
        bank.Configure(Settings, Settings.radius, Settings.bankPuffCount, Settings.bankSize, Settings.bankColorA, Settings.bankColorB, 1f);
        if (Settings.wispsEnabled)
        {
            wisps ??= new FogLayer("SmokeFog_Wisps", followRoot, puffMaterial, road);
            // Keeps the wisps' outer edge at least 1 m beyond the inner radius, so their ring has
            // some width.
            wisps.Configure(Settings, Math.Max(Settings.wispRadius, Settings.innerRadius + 1f), Settings.wispCount, Settings.wispSize,
                Settings.wispColor, Settings.wispColor, Math.Max(Settings.wispWindMultiplier, 0f));
        }
        else if (wisps != null)
        {
            wisps.Material.Destroy();
            wisps.System.Node.Destroy();
            // Null lets the layer be built anew when wisps are switched on again, and makes the
            // other calls skip it.
            wisps = null;
        }
        // Comes last because the fades depend on the radii just configured.
        ApplyMaterialFade();
    }

    void ApplySettings()
    {
        ConfigureLayers();
        int layout = Settings.LayoutHash();
        // Changes of colour or wind need no new places. A changed layout sets the refill a quarter
        // of a second ahead, and a further change pushes it back, so dragging a value refills once
        // it rests.
        if (layout == appliedLayoutHash) return;
        (appliedLayoutHash, refillDueAt) = (layout, Time.UnscaledNow + RetuneRefillDelay);
    }
}

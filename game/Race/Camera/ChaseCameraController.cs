using Vantor.Car.Look;
using Vantor.Rendering;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

public enum CameraView { Chase, Front }

/// <summary>Returns true when it has a shot for this frame.</summary>
public delegate bool ExternalShotProvider(out Vector3 position, out Quaternion rotation, out float fov);

/// <summary>The race camera: it follows one car, from behind or from the bonnet, and lets the player feel what the car does.</summary>
public sealed partial class ChaseCameraController : Component
{
    public const string ViewPrefKey = "camera_view_mode";

    const float RushStartKmh = 50f, RushFullKmh = 170f, SlowVignette = 0.24f, FastVignette = 0.42f;

    /// <summary>By this share of its height the picture lies lower while the car is followed: less bare road behind it, more of the way ahead.</summary>
    public const float PictureDrop = 0.06f;

    Camera cam;
    CarController_V2? car;
    CarVisuals? carVisuals;
    RaceTrack road;
    GameManager orchestrator;
    CameraView view;
    bool externalShotActive;
    float sceneNear;

    public Node Target { get; set; }

    public CameraView CurrentView => view;
    public string CurrentViewName => view == CameraView.Front ? "FRONT" : "CHASE";

    /// <summary>Frames a larger vehicle from farther away; only values between 0.5 and 2 count.</summary>
    public float ContextDistanceScale { get; set; } = 1f;
    public float ContextHeightOffset { get; set; }

    /// <summary>True while the picture is not the ordinary follow, so that the race is heard from the lens, not from the car.</summary>
    public bool ListenAtLens { get; private set; }

    /// <summary>Takes the camera over for as long as it supplies shots.</summary>
    public ExternalShotProvider? ExternalShot
    {
        get;
        set => (field, ExternalDrop) = (value, 0f);
    }

    /// <summary>
    /// How much lower the picture of the external shot lies; set it after the shot. A lens that looks at a car has bare road in the lower half
    /// otherwise.
    /// </summary>
    public float ExternalDrop { get; set; }

    protected override int Order => HookOrder.Cameras;

    public void WatchCar(CarController_V2? other)
    {
        if (!other.IsAlive()) return;
        EndFinishLookBack();
        AttachCar(other);
        Target = other.Node;
        SnapNow();
    }

    public void WatchPlayer() => WatchCar(GameManager.Instance?.PlayerCar);

    public void CycleView()
    {
        if (FinishShotActive) return;
        view = view == CameraView.Chase ? CameraView.Front : CameraView.Chase;
        Preferences.SetInt(ViewPrefKey, (int)view);
        Preferences.Save();
        start.EndBlend();
        SnapNow();
    }

    /// <summary>Jumps to the follow pose and forgets all motion, as after the car was moved.</summary>
    public void SnapNow()
    {
        if (!Target.IsAlive()) return;
        ResetSignals();
        ResetShake();
        ResetFieldOfView();
        PlaceCamera();
    }

    protected override void OnCreate()
    {
        cam = Node.GetOrAdd<Camera>();
        (cam.fieldOfView, sceneNear) = (BaseFOV, cam.near);
        view = Preferences.GetInt(ViewPrefKey) > 0 ? CameraView.Front : CameraView.Chase;
        start = new StartShots(this, cam);
        finish = new FinishShots(this, cam);
        shakeSeed = new Vector2(Chance.Value, Chance.Value) * 1000f;
    }

    protected override void OnEnable()
    {
        orchestrator = GameManager.Instance;
        if (orchestrator == null)
        {
            FindSceneCar();
            return;
        }
        orchestrator.ContentSpawned += Bind;
        orchestrator.CountdownTick += OnCountdownTick;
        if (orchestrator.PlayerCar != null) Bind();
    }

    protected override void OnDisable()
    {
        EndRush();
        cam.drop = 0f;
        orchestrator?.ContentSpawned -= Bind;
        orchestrator?.CountdownTick -= OnCountdownTick;
        EndFinishLookBack();
        AttachCar(null);
    }

    protected override void OnLateFrame()
    {
        EndRush();
        cam.near = sceneNear;
        if (!Target.IsAlive())
        {
            EndFinishLookBack();
            return;
        }
        ListenAtLens = true;
        if (start.ShowStartShot(Time.Frame) || ShowExternalShot() || finish.ShowFinishShot()) return;
        ListenAtLens = false;
        UpdateSignals(Time.Frame);
        UpdateFieldOfView(Time.Frame);
        PlaceCamera();
        Shake(Time.Frame);
        ShowOwnRush(1f);
    }

    /// <summary>For a lens that rides along: at speed the road streaks, and the picture's corners darken.</summary>
    /// <param name="share">Less than 1 on the way to or from a shot without it, or the whole picture would change its brightness at once.</param>
    public static void ShowRush(float kmh, float share = 1f)
    {
        float rush = Maths.SmoothRamp(RushStartKmh, RushFullKmh, kmh);
        (RoadGrit.Rush, Graphics.Vignette) = (share * rush, share * Maths.Lerp(SlowVignette, FastVignette, rush));
    }

    public static void EndRush() => Graphics.Vignette = RoadGrit.Rush = 0f;

    internal void ShowOwnRush(float share)
    {
        if (cam.IsRunning) ShowRush(Car?.SpeedKmh ?? 0f, share);
    }

    bool ShowExternalShot()
    {
        if (ExternalShot != null && ExternalShot(out Vector3 position, out Quaternion rotation, out float fov))
        {
            externalShotActive = true;
            Node.SetPose(position, rotation);
            (cam.fieldOfView, cam.drop) = (fov, ExternalDrop);
            return true;
        }
        if (externalShotActive) SnapNow();
        return externalShotActive = false;
    }

    void Bind()
    {
        AttachCar(orchestrator.PlayerCar);
        Target = Car?.Node!;
        road = orchestrator.Track;
        start = new StartShots(this, cam);
        EndFinishLookBack();
        SnapNow();
    }

    void FindSceneCar()
    {
        AttachCar(Car ?? Scenes.Find<CarController_V2>());
        Target = Target.OrNull() ?? Car?.Node!;
        road = road.OrNull() ?? Scenes.Find<RaceTrack>()!;
        SnapNow();
    }

    void AttachCar(CarController_V2? other)
    {
        if (other == car) return;
        if (car != null) car.WallHit -= OnWallHit;
        car = other;
        carVisuals = car?.Node.Get<CarVisuals>();
        if (car != null) car.WallHit += OnWallHit;
    }
}

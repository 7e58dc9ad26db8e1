using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

/// <summary>
/// A car that is unveiled: it spins out of the dark to its best side, revs as light runs over it, and goes on turning. It is drawn anew
/// in every frame, far below the world, so show it only where the scene is hidden.
/// </summary>
public sealed class CarTurntable : Component
{
    const float BestHeading = 216f, SpinDegrees = 200f, SpinSeconds = 1.5f, TurnSpeed = 10f;
    const double PartMilliseconds = 8;
    const float DarkSeconds = 0.2f, DawnSeconds = 0.5f, SweepAfterSeconds = 0.55f;

    static readonly Vector3 Origin = new(0f, -2900f, 0f), Eye = new(0f, 2.5f, -8f), Aim = new(0f, 0.5f, 0f);

    readonly PhotoLighting lighting = new();
    CarPreviewRequest request;
    Camera camera;
    Graphics.Exposure exposure;
    CarController_V2 car;
    float elapsed;
    bool asBuilt, isReady;

    /// <summary>Null until there is something to see.</summary>
    public RenderTexture? Picture => isReady ? camera.Target : null;

    /// <summary>From 0, in which only the car's outline is seen, to 1.</summary>
    public float Light => Maths.SmoothStep((elapsed - DarkSeconds) / DawnSeconds);

    /// <summary>Destroy its node when it is no longer shown.</summary>
    /// <param name="asBuilt">Its engine sounds as the player has built it, and not as it left the factory.</param>
    public static CarTurntable Unveil(in CarPreviewRequest request, Int2 pixels, bool asBuilt = false)
    {
        var node = new Node("CarTurntable") { Position = Origin };
        node.KeepAcrossScenes();
        var table = node.Add(new CarTurntable { request = request, asBuilt = asBuilt });
        table.camera = new Node("Camera", node).Add(new Camera
        {
            Enabled = false, background = Color.Clear, fieldOfView = 31f, near = 0.5f, far = 30f,
            layerMask = 1 << PreviewRig.ResolveLayer(RuntimeCarPreviewService.Settings),
            Target = new RenderTexture(pixels.X, pixels.Y) { Name = "CarTurntable" },
        });
        table.camera.Node.SetLocalPose(Eye, Turn.Look(Aim - Eye));
        table.exposure = new Graphics.Exposure(table.camera, isSmooth: true, isMoving: true);
        table.StartRoutine(table.FetchCar());
        return table;
    }

    protected override void OnLateFrame()
    {
        if (car == null || !isReady) return;
        elapsed += Time.UnscaledFrame;
        Pose();
        Draw();
    }

    protected override void OnDestroy() => camera.Target!.DestroyNow();

    /// <summary>Read on another thread, then made over a few frames, so that none is long.</summary>
    IEnumerator FetchCar()
    {
        CarPreviewRequest wanted = request;
        Task reading = Task.Run(() => PreviewRig.ReadCar(wanted, UsedCarStageLibrary.DealerReflectionPath));
        while (Task.WaitAny([reading], RuntimeCarPreviewService.PatienceMilliseconds) != 0) yield return null;
        car = PreviewCarStaging.Spawn(request.Car, Node);
        PreviewCarStaging.SetParkedLightsOff(car);    // until it is dressed: a lit headlight changes the shaders of all that is in sight
        car.Node.Get<CarDetail>()?.Level = Graphics.IsSoftware ? CarDetailLevel.Race : CarDetailLevel.Show;
        car.Node.SetLayerOfTree(PreviewRig.ResolveLayer(RuntimeCarPreviewService.Settings));
        yield return null;
        DisplayCarDresser.FitParts(car, request);
        yield return null;
        DisplayCarDresser.ApplyLook(car, request);
        car.Node.SetLayerOfTree(PreviewRig.ResolveLayer(RuntimeCarPreviewService.Settings));
        car.Node.LocalRotation = Turn.AboutUp(BestHeading);
        PreviewCarStaging.FaceRimToCamera(car, camera);
        PreviewCarStaging.RestOnGround(car, Origin.Y);
        PreviewCarStaging.InitializePhotoLights(car, headlightsOn: true, headlightIntensityScale: 1f);
        yield return null;
        Pose();
        for (bool isDrawn = false; !isDrawn;)
        {
            isDrawn = Draw(PartMilliseconds);
            if (!isDrawn) yield return null;
        }
        isReady = true;
        StartEngine();
        WorkFlourish.Play(car, revs: true, SweepAfterSeconds);
    }

    // While it is shown the player hears what is near it.
    void StartEngine()
    {
        if (car.Node.FindInChildren<ProceduralEngineAudio>() is not { } engine) return;
        camera.Node.Add<AudioListener>();
        engine.ApplyPreset(request.Car.EngineAudio);
        if (asBuilt)
        {
            car.ApplyUpgrades(CarPerformanceStore.GetInstalled(request.Car));
            engine.SetMuffler(SelectionState.GetSelectedMuffler(request.Car));
        }
        engine.Enabled = true;
        engine.PlayIdlePreview(car.IdleRpm, car.RedlineRpm);
    }

    void Pose()
    {
        float left = 1f - Easing.OutCubic(elapsed / SpinSeconds);
        car.Node.LocalRotation = Turn.AboutUp(BestHeading - SpinDegrees * left + TurnSpeed * elapsed);
    }

    bool Draw(double milliseconds = double.PositiveInfinity)
    {
        using (lighting.Begin(RuntimeCarPreviewService.Settings.atmosphere, Color.White))
        {
            StageReflections.BindDealer(1f);
            StageReflections.SetFloor(Origin.Y);
            return exposure.Step(milliseconds);
        }
    }
}

/*
 * Runs the life of the preview car: SpawnPreviewCar retires the old one, creates the next, stages
 * and dresses it, starts its engine and slides it in or sets it down. The partial class shares
 * previewCar and carSwap, which holds the slide and the rest height and advances only through
 * Tick. SettlePreviewCar is the common last step after a change of wheels, tyres or stance.
 * ReleasePreviewCarRefs drops the state tied to one car, so that none of it carries over to the
 * next.
 */
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Places;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.UI.Garage;

/// <summary>
/// The car that the garage shows in its bay or in the paint booth, and the cameras that see it. A preview lives only here: nothing of it is
/// stored, so dressing the car from the save again undoes it.
/// </summary>
public sealed partial class GarageStage
{
    /// <summary>The puffs must not hide the pipes that one comes to look at.</summary>
    const float ExhaustSmoke = 0.2f;

    const float GarageHeadlightIntensityScale = 0.02f;

    readonly PreviewCarSwapAnimator carSwap = new();
    readonly GarageBodyPanel bodyPanel;
    readonly Func<GarageView> currentView;
    CarController_V2? previewCar;

    public GarageStage(GarageBodyPanel bodyPanel, Func<GarageView> currentView)
    {
        this.bodyPanel = bodyPanel;
        this.currentView = currentView;
        bodyPanel?.ShapeCommitted += ReshapeBodyDependents;
        bodyPanel?.PreviewRendered += OnBodyPreviewRendered;
        bodyPanel?.DraggingChanged += OnBodyDraggingChanged;
    }

    public CarController_V2? PreviewCar => previewCar.OrNull();
    public ProceduralEngineAudio? PreviewEngine => PreviewCar?.Node.FindInChildren<ProceduralEngineAudio>();
    /// <summary>
    /// The fallback figures here and for the redline serve callers that ask while no car stands on
    /// the stage.
    /// </summary>
    public float PreviewIdleRpm => PreviewCar?.IdleRpm ?? 950f;
    public float PreviewRedlineRpm => PreviewCar?.RedlineRpm ?? 7600f;

    Node? SpawnPoint => ActiveStage?.PreviewCarSpawnPoint;

    public void Tick(float dt) => carSwap.Tick(dt, extraYawDegrees: 0f);

    /// <summary>When the garage is left.</summary>
    public void Clear()
    {
        DestroyPreviewCar();
        BodySculptEditingLibrary.Release();
        garageCameraController.OrNull()?.SetViewAngle(null, immediate: true);
        // The orbit is turned off before the reference is dropped below. With inBooth false, the
        // next booth view counts as a change for SyncStage and makes the switch again.
        boothCamera.OrNull()?.SetOrbitEnabled(false);
        (boothCamera, inBooth) = (null, false);
    }

    /// <param name="slideDirection">The side to which the cars slide; 0 changes them on the spot.</param>
    public void SpawnPreviewCar(int slideDirection)
    {
        // Read once, so that the leaving and the arriving car slide by the same spot.
        Node? spawn = SpawnPoint;
        RetirePreviewCar(slideDirection, spawn);
        // The old car is already retired here, so without a selection the stage stays empty.
        if (SelectionState.SelectedCar is not { } definition) return;
        previewCar = ActiveStage?.CreatePreviewCar(definition.Template);
        if (previewCar == null) return;

        PreviewCarStaging.MakeStaticDisplay(previewCar);
        PreviewCarStaging.SetDisplaySteerSide(previewCar, SteerSide.Left);
        TireVisualApplicator.SetQuality(previewCar, TireQuality.Garage);
        previewCar.ApplyDefinition(definition);
        StartPreviewEngine(definition);
        SyncOrbitTarget();
        ApplySelectedCustomizationToPreview();
        ApplyPerformanceToPreview();
        ApplySavedDecalsToPreview();
        if (previewCar.Node.FindInChildren<CarVisuals>() is { } visuals)
        {
            visuals.SetHeadlightsOn(true);
            visuals.SetHeadlightIntensityScale(GarageHeadlightIntensityScale);
        }
        IdleEngineDisplay.Attach(previewCar)!.exhaustSmokeShowcase = ExhaustSmoke;

        if (spawn == null) return;
        if (slideDirection != 0)
        {
            // The swap brings the car to its place, so a sliding car returns before PlaceAtRest,
            // which would put it there at once.
            carSwap.BeginEntry(previewCar.Node, slideDirection, spawn, areaCamera);
            WorkFlourish.Settle(previewCar, carSwap.Duration);
            return;
        }
        carSwap.PlaceAtRest(previewCar.Node, spawn);
        previewCar.Node.FindInChildren<VantorHeadlightEmitter>()?.SnapLit();
    }

    public void DestroyPreviewCar()
    {
        carSwap.Clear();
        // The node is kept in a local because releasing the references clears previewCar.
        Node? car = PreviewCar?.Node;
        ReleasePreviewCarRefs();
        car?.Active = false;
        car?.Destroy();
    }

    public void RestoreConsistentPreviewPose()
    {
        carSwap.SnapToRest();
        SettlePreviewCar();
    }

    /// <summary>Stands the car on the floor again after its stance or its tyres have changed.</summary>
    void LevelPreviewCarInBay()
    {
        if (PreviewCar is not { } car || SpawnPoint is not { } spawn) return;
        float contact = PreviewCarStaging.MeasureWheelContactY(car, visibleOnly: true), ground = ActiveStage.PreviewCarGroundY;
        // Negative infinity is taken as no wheel contact found; the car then keeps its height.
        if (float.IsNegativeInfinity(contact)) return;
        // Shifts the car by the gap between its tyres and the floor. A car at height 0.5 whose
        // tyres touch at 0.3 over ground at 0 rests at 0.2; with the spawn point at 0.05 the
        // stored lift is 0.15.
        float rest = car.Node.Position.Y - contact + ground;
        carSwap.SetRestLift(rest - spawn.Position.Y, spawn);
        // During a slide the swap moves the car, so only the lift is stored and the position is
        // left to it.
        if (carSwap.IsSwapping) return;
        car.Node.Position = car.Node.Position.WithY(rest);
        PreviewCarStaging.SettleWheelsOnGround(car, ground);
        PreviewCarStaging.SyncFrozenBodies(car);
    }

    void RefreshCarAnchors()
    {
        if (PreviewCar is not { } car || SpawnPoint is not { } spawn) return;
        // The anchors are worked out from the spawn point plus the lift, not from where the car is
        // now, so they also hold in the middle of a slide.
        ActiveStage.CarAnchors?.Resolve(car, spawn.Position + Vector3.Up * carSwap.RestLiftY, spawn.Rotation, spawn.LocalScale);
    }

    void StartPreviewEngine(CarDefinition definition)
    {
        if (PreviewEngine is not { } engine) return;
        engine.ApplyPreset(definition.EngineAudio);
        engine.SetMuffler(SelectionState.SelectedMufflerForCurrentCar);
        engine.Enabled = true;
        engine.PlayIdlePreview(PreviewIdleRpm, PreviewRedlineRpm);
    }

    void RetirePreviewCar(int slideDirection, Node? spawn)
    {
        // Without a direction, a spawn point or an old car there is nothing to slide, and the car
        // goes at once.
        if (slideDirection == 0 || spawn == null || PreviewCar == null)
        {
            DestroyPreviewCar();
            return;
        }
        // The old car lives on while it slides out, so its engine is stopped now, before
        // previewCar is cleared and PreviewEngine can no longer find it.
        SilencePreviewEngine();
        carSwap.BeginExit(previewCar!.Node, slideDirection, spawn, areaCamera);
        ReleasePreviewCarRefs();
    }

    void SilencePreviewEngine()
    {
        if (PreviewEngine is not { } engine) return;
        engine.Enabled = false;
        engine.Node.Get<AudioSource>()?.Stop();
    }

    void ReleasePreviewCarRefs()
    {
        bodyPanel?.Detach();
        previewCar = null;
        decalRenderer = null;
        fabricationRuntime = null;
        bodyStateLoaded = false;
    }

    void SettlePreviewCar()
    {
        // Levelling comes first, because the anchors use the lift that it stores.
        LevelPreviewCarInBay();
        RefreshCarAnchors();
    }

    void SyncPreviewCarFakeLightLayer()
    {
        if (PreviewCar is not { } car) return;
        // Isolation is on in the bay and off in the booth, so this has to run again whenever the
        // car changes area.
        car.Node.GetOrAdd<GarageCarFakeLightIsolation>().SetIsolated(ActiveStage is GarageArea);
        VehicleLightBinder.Register(car);
    }
}

/*
 * Creates the car on show, slides or places it, stands it on the ground and takes it away.
 * SpawnPreviewCar retires the old car first, then sets up and dresses the new one before placing
 * it. The references to the car, its stickers, its parts and its loaded shape go together in
 * ReleasePreviewCarRefs. carSwap keeps the rest height that LevelPreviewCarInBay works out and
 * RefreshCarAnchors reads, so SettlePreviewCar calls them in that order.
 */
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Data;
using Vantor.Places;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.UI.Garage;

public sealed partial class GarageScreenView
{
    /// <summary>The puffs must not hide the pipes that one comes to look at.</summary>
    const float ExhaustSmoke = 0.2f;

    const float GarageHeadlightIntensityScale = 0.02f;

    readonly PreviewCarSwapAnimator carSwap = new();
    CarController_V2 previewCar;

    public CarController_V2 PreviewCar => previewCar.OrNull();

    ProceduralEngineAudio PreviewEngine => PreviewCar?.Node.FindInChildren<ProceduralEngineAudio>();
    Node SpawnPoint => ActiveStage?.PreviewCarSpawnPoint;

    /// <summary>Stands the car on the floor again after its stance or its tyres have changed.</summary>
    public void LevelPreviewCarInBay()
    {
        if (PreviewCar is not { } car || SpawnPoint is not { } spawn) return;
        float contact = PreviewCarStaging.MeasureWheelContactY(car, visibleOnly: true), ground = ActiveStage.PreviewCarGroundY;
        // Negative infinity means that no wheel contact was measured, so there is no height to
        // work out.
        if (float.IsNegativeInfinity(contact)) return;
        // Shifts the car so that its contact meets the ground: at height 1.0 with contact at 0.7
        // and ground at 0.5, rest is 0.8. A spawn point at 0.5 then gives a lift of 0.3.
        float rest = car.Node.Position.Y - contact + ground;
        carSwap.SetRestLift(rest - spawn.Position.Y, spawn);
        // The lift is stored before this return, so a sliding car has its new rest height while
        // carSwap keeps control of its position.
        if (carSwap.IsSwapping) return;
        car.Node.Position = car.Node.Position.WithY(rest);
        PreviewCarStaging.SettleWheelsOnGround(car, ground);
        PreviewCarStaging.SyncFrozenBodies(car);
    }

    public void RefreshCarAnchors()
    {
        if (PreviewCar is not { } car || SpawnPoint is not { } spawn) return;
        // Uses the rest pose, not the car's present position, so anchors are right even while the
        // car slides in.
        ActiveStage.CarAnchors?.Resolve(car, spawn.Position + Vector3.Up * carSwap.RestLiftY, spawn.Rotation, spawn.LocalScale);
    }

    public bool TryGetPreviewBounds(out Bounds bounds)
    {
        bool found = false;
        bounds = default;
        foreach (Renderer renderer in PreviewCar?.Node.FindAllInChildren<MeshRenderer>() ?? [])
        {
            if (!renderer.IsRunning) continue;
            // The first renderer sets the bounds; growing them from default would pull in the
            // world origin.
            if (found) bounds.Encapsulate(renderer.WorldBounds);
            else (bounds, found) = (renderer.WorldBounds, true);
        }
        return found;
    }

    /// <param name="slideDirection">The side to which the cars slide; 0 changes them on the spot.</param>
    void SpawnPreviewCar(int slideDirection)
    {
        Node spawn = SpawnPoint;
        RetirePreviewCar(slideDirection, spawn);
        if (SelectionState.SelectedCar is not { } definition) return;
        previewCar = ActiveStage?.CreatePreviewCar(definition.Template);
        if (previewCar == null) return;

        PreviewCarStaging.MakeStaticDisplay(previewCar);
        PreviewCarStaging.SetDisplaySteerSide(previewCar, SteerSide.Left);
        TireVisualApplicator.SetQuality(previewCar, TireQuality.Garage);
        previewCar.ApplyDefinition(definition);
        StartPreviewEngine(definition);
        SyncOrbitTarget();
        // Settling in here gives carSwap the rest height before the car is placed below. The body
        // also gets its shape before the stickers are tied to it.
        ApplySelectedCustomizationToPreview();
        ApplyPerformanceToPreview();
        ApplySavedDecalsToPreview();
        if (previewCar.Node.FindInChildren<CarVisuals>() is { } visuals)
        {
            visuals.SetHeadlightsOn(true);
            visuals.SetHeadlightIntensityScale(GarageHeadlightIntensityScale);
        }
        IdleEngineDisplay.Attach(previewCar).exhaustSmokeShowcase = ExhaustSmoke;

        // Without a spawn point the car stays where it was created, dressed but neither slid nor
        // put at rest.
        if (spawn == null) return;
        if (slideDirection != 0)
        {
            carSwap.BeginEntry(previewCar.Node, slideDirection, spawn, areaCamera);
            WorkFlourish.Settle(previewCar, carSwap.Duration);
            return;
        }
        carSwap.PlaceAtRest(previewCar.Node, spawn);
        previewCar.Node.FindInChildren<VantorHeadlightEmitter>()?.SnapLit();
    }

    /// <summary>
    /// Preset and muffler are set before the engine is enabled, so the idle starts with this car's
    /// sound.
    /// </summary>
    void StartPreviewEngine(CarDefinition definition)
    {
        if (PreviewEngine is not { } engine) return;
        engine.ApplyPreset(definition.EngineAudio);
        engine.SetMuffler(SelectionState.SelectedMufflerForCurrentCar);
        engine.Enabled = true;
        engine.PlayIdlePreview(PreviewIdleRpm, PreviewRedlineRpm);
    }

    void RetirePreviewCar(int slideDirection, Node spawn)
    {
        if (slideDirection == 0 || spawn == null || PreviewCar == null)
        {
            carSwap.Clear();
            DestroyPreviewCar();
            return;
        }
        // PreviewEngine is found through previewCar, so silence comes before the references go.
        // The old car is handed to carSwap to slide out and is not destroyed here.
        SilencePreviewEngine();
        carSwap.BeginExit(previewCar.Node, slideDirection, spawn, areaCamera);
        ReleasePreviewCarRefs();
    }

    void SilencePreviewEngine()
    {
        if (PreviewEngine is not { } engine) return;
        engine.Enabled = false;
        engine.Node.Get<AudioSource>()?.Stop();
    }

    void DestroyPreviewCar()
    {
        // The node is taken first, because PreviewCar is null once the references are released.
        Node car = PreviewCar?.Node;
        ReleasePreviewCarRefs();
        car?.Active = false;
        car?.Destroy();
    }

    void ReleasePreviewCarRefs()
    {
        bodyPanel?.Detach();
        previewCar = null;
        decalRenderer = null;
        fabricationRuntime = null;
        // Makes PrepareBodySculptPreview load the stored shape for the next car instead of taking
        // it as already loaded.
        bodyStateLoaded = false;
    }

    void RestoreConsistentPreviewPose()
    {
        // Comes first because LevelPreviewCarInBay does not move a car that is still swapping.
        carSwap.SnapToRest();
        SettlePreviewCar();
    }

    void SettlePreviewCar()
    {
        LevelPreviewCarInBay();
        RefreshCarAnchors();
    }

    void SyncPreviewCarFakeLightLayer()
    {
        if (PreviewCar is not { } car) return;
        car.Node.GetOrAdd<GarageCarFakeLightIsolation>().SetIsolated(ActiveStage is GarageArea);
        VehicleLightBinder.Register(car);
    }
}

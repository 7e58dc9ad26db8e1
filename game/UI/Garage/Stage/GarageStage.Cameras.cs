/*
 * Moves the preview car between the garage bay and the paint booth and keeps the camera fields
 * bound to the area in use. SyncStage makes the switch in a fixed order: reparent the car, change
 * the area, place the car, rebind the cameras, then level the car and aim the orbit.
 * CaptureBoothAngles notes how the bay's camera sees a view, relative to the bay's spawn point.
 * SyncBoothCameraAngle replays that relative to the booth's spawn point and clears it, so the
 * capture comes first; only for the rim finish view does it make a missing capture itself.
 */
using Vantor.Car.Preview;
using Vantor.Places;
using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

// The car changes between bay and booth, and the booth's camera takes over from the bay's.
public sealed partial class GarageStage
{
    Camera areaCamera;
    GarageCameraController? garageCameraController;
    PaintBoothCamera? boothCamera;
    bool inBooth;

    // How the bay's camera saw the car, for the booth's camera to take over.
    (float Yaw, float Pitch)? pendingBoothAngles;
    (Vector3 Position, Quaternion Rotation, float FieldOfView)? pendingBoothPose;

    public bool InBooth => inBooth;
    public Camera AreaCamera => areaCamera;
    public GarageCameraController? GarageCamera => garageCameraController;
    public PaintBoothCamera? BoothCamera => inBooth ? boothCamera : null;
    /// <summary>
    /// The booth's camera wins when the bound area camera carries one, otherwise the bay's
    /// controller answers.
    /// </summary>
    public ICarOrbitCamera? OrbitCamera => (ICarOrbitCamera?)boothCamera ?? garageCameraController;

    static GarageArea? Bay => MenuAreaManager.Instance?.Get<GarageArea>();
    static PaintBoothArea? Booth => MenuAreaManager.Instance?.Get<PaintBoothArea>();
    ICarStage ActiveStage => inBooth && Booth is { } booth ? booth : Bay!;

    public void BindGarageCamera()
    {
        // Both controllers are looked up on the same camera node, so the kind that this area's
        // camera lacks becomes null.
        areaCamera = ActiveStage?.AreaCamera!;
        garageCameraController = areaCamera?.Node.Get<GarageCameraController>();
        boothCamera = areaCamera?.Node.Get<PaintBoothCamera>();
    }

    public void SyncStage(GarageView view)
    {
        if (MenuAreaManager.Instance is not { } areas) return;
        // A booth view without a loaded booth counts as a bay view, so the car stays where it is.
        bool wanted = GarageScreenView.IsBoothView(view) && Booth != null;
        if (wanted == inBooth) return;
        // Set before anything is moved, because ActiveStage and SpawnPoint choose their area by
        // it.
        inBooth = wanted;
        // The car must not be switched off with the area that it leaves.
        PreviewCar?.Node.SetParentInPlace(areas.Node);
        if (inBooth) areas.SwitchToArea<PaintBoothArea>();
        else areas.SwitchToArea<GarageArea>();
        MoveCarToActiveStage();
        BindGarageCamera();
        boothCamera?.ResetOrbit();
        RestoreConsistentPreviewPose();
        SyncOrbitTarget();
    }

    public void CaptureBoothAngles(GarageView view)
    {
        (pendingBoothAngles, pendingBoothPose) = (null, null);
        // After a switch to the booth the field is null, so the bay's own camera is asked instead.
        var controller = garageCameraController ?? Bay?.AreaCamera?.Node.Get<GarageCameraController>();
        if (controller == null || Bay?.PreviewCarSpawnPoint is not { } frame) return;
        if (GarageScreenView.IsFreeOrbitView(view))
        {
            // A free orbit has no named shot to look up, so the pose of this moment is taken.
            if (controller.TryGetCurrentRelativePose(frame, out var at, out var turn, out float lens)) pendingBoothPose = (at, turn, lens);
            return;
        }
        string shot = view.ToString();
        if (controller.TryGetRelativeViewAngles(shot, frame.Rotation, out float yaw, out float pitch)) pendingBoothAngles = (yaw, pitch);
        if (controller.TryGetRelativeViewPose(shot, frame, out var position, out var rotation, out float fieldOfView))
            pendingBoothPose = (position, rotation, fieldOfView);
    }

    public void SyncBoothCameraAngle(GarageView view)
    {
        if (BoothCamera is not { } camera) return;
        if (view != GarageView.RimFinish) camera.ReturnToWholeCar();
        else if (pendingBoothAngles == null && pendingBoothPose == null)
        {
            camera.KeepWholeCar();
            CaptureBoothAngles(view);
        }
        // A full pose wins over bare angles, which serve only when no pose could be read.
        if (pendingBoothPose is var (position, rotation, fieldOfView)) camera.SetRelativePose(position, rotation, fieldOfView, SpawnPoint);
        else if (pendingBoothAngles is var (yaw, pitch)) camera.SetRelativeAngles(yaw, pitch, SpawnPoint?.Rotation ?? Quaternion.Identity);
        (pendingBoothAngles, pendingBoothPose) = (null, null);
    }

    void MoveCarToActiveStage()
    {
        if (PreviewCar is not { } car || SpawnPoint is not { } spawn) return;
        carSwap.Clear();
        if (ActiveStage.PreviewCarParent is { } parent) car.Node.SetParent(parent);
        carSwap.PlaceAtRest(car.Node, spawn);
        SyncPreviewCarFakeLightLayer();
    }

    bool TryGetPreviewBounds(out Bounds bounds)
    {
        // Without a car or visible bounds this returns false, and SyncOrbitTarget leaves the old
        // target alone.
        Bounds? visible = PreviewCar?.Node is { } car ? PreviewBoundsUtility.VisibleBounds(car) : null;
        bounds = visible ?? default;
        return visible != null;
    }

    void SyncOrbitTarget()
    {
        if (TryGetPreviewBounds(out Bounds bounds)) OrbitCamera?.SetOrbitTarget((SpawnPoint ?? previewCar!.Node).Position, bounds);
    }
}

using Vantor.Engine.UI;
using Vantor.Places;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// The car stands in the bay or in the paint booth, and changes between them under a white wipe.
public sealed partial class GarageScreenView
{
    const float BoothWipeScale = 0.65f;

    Camera areaCamera;
    GarageCameraController garageCameraController;
    PaintBoothCamera boothCamera;
    bool inBooth, stageTransitionActive;

    // How the bay's camera saw the car, for the booth's camera to take over.
    (float Yaw, float Pitch)? pendingBoothAngles;
    (Vector3 Position, Quaternion Rotation, float FieldOfView)? pendingBoothPose;

    public Camera AreaCamera => areaCamera;
    public GarageCameraController GarageCamera => garageCameraController;
    public PaintBoothCamera BoothCamera => inBooth ? boothCamera : null;
    public ICarOrbitCamera OrbitCamera => (ICarOrbitCamera)boothCamera ?? garageCameraController;

    static GarageArea Bay => MenuAreaManager.Instance?.Get<GarageArea>();
    static PaintBoothArea Booth => MenuAreaManager.Instance?.Get<PaintBoothArea>();
    ICarStage ActiveStage => inBooth && Booth is { } booth ? booth : Bay;
    bool IsStaying => Visible && !Leaving;

    protected override void OnLateFrame()
    {
        if (IsStaying && !stageTransitionActive) areaCamera.OrNull()?.HiddenPart = StageCover.Largest;
    }

    void BindGarageCamera()
    {
        areaCamera = ActiveStage?.AreaCamera;
        garageCameraController = areaCamera?.Node.Get<GarageCameraController>();
        boothCamera = areaCamera?.Node.Get<PaintBoothCamera>();
    }

    void SyncStage(GarageView view)
    {
        if (MenuAreaManager.Instance is not { } areas) return;
        bool wanted = IsBoothView(view) && Booth != null;
        if (wanted == inBooth) return;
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

    void MoveCarToActiveStage()
    {
        if (PreviewCar is not { } car || SpawnPoint is not { } spawn) return;
        carSwap.Clear();
        if (ActiveStage.PreviewCarParent is { } parent) car.Node.SetParent(parent);
        carSwap.PlaceAtRest(car.Node, spawn);
        SyncPreviewCarFakeLightLayer();
    }

    void SyncOrbitTarget()
    {
        if (TryGetPreviewBounds(out Bounds bounds)) OrbitCamera?.SetOrbitTarget((SpawnPoint ?? previewCar.Node).Position, bounds);
    }

    void CaptureBoothAngles(GarageView view)
    {
        (pendingBoothAngles, pendingBoothPose) = (null, null);
        var controller = garageCameraController ?? Bay?.AreaCamera?.Node.Get<GarageCameraController>();
        if (controller == null || Bay?.PreviewCarSpawnPoint is not { } frame) return;
        if (IsFreeOrbitView(view))
        {
            if (controller.TryGetCurrentRelativePose(frame, out var at, out var turn, out float lens)) pendingBoothPose = (at, turn, lens);
            return;
        }
        string shot = view.ToString();
        if (controller.TryGetRelativeViewAngles(shot, frame.Rotation, out float yaw, out float pitch)) pendingBoothAngles = (yaw, pitch);
        if (controller.TryGetRelativeViewPose(shot, frame, out var position, out var rotation, out float fieldOfView))
            pendingBoothPose = (position, rotation, fieldOfView);
    }

    void SyncBoothCameraAngle(GarageView view)
    {
        if (BoothCamera is not { } camera) return;
        if (view != GarageView.RimFinish) camera.ReturnToWholeCar();
        else if (pendingBoothAngles == null && pendingBoothPose == null)
        {
            camera.KeepWholeCar();
            CaptureBoothAngles(view);
        }
        if (pendingBoothPose is var (position, rotation, fieldOfView)) camera.SetRelativePose(position, rotation, fieldOfView, SpawnPoint);
        else if (pendingBoothAngles is var (yaw, pitch)) camera.SetRelativeAngles(yaw, pitch, SpawnPoint?.Rotation ?? Quaternion.Identity);
        (pendingBoothAngles, pendingBoothPose) = (null, null);
    }

    IEnumerator TransitionIntoPaintBooth(GarageView destination) =>
        ChangeStage(() => EnterPaintBoothUnderCover(destination), DitheredTransitionDirection.Forward);

    IEnumerator TransitionOutOfPaintBooth() => ChangeStage(LeavePaintBoothUnderCover, DitheredTransitionDirection.Reverse);

    IEnumerator ChangeStage(Action underCover, DitheredTransitionDirection direction)
    {
        try
        {
            yield return WhiteWipe(underCover, direction, BoothWipeScale);
        }
        finally
        {
            stageTransitionActive = false;
        }
    }

    void EnterPaintBoothUnderCover(GarageView destination)
    {
        if (!inBooth) PushImmediate(destination);
    }

    void LeavePaintBoothUnderCover()
    {
        SyncStackFromNavigator();
        RefreshView(immediateCamera: true);
    }

    /// <summary>Nothing reacts while it runs. The work under its cover is dropped if the screen has begun to leave.</summary>
    IEnumerator WhiteWipe(Action underCover, DitheredTransitionDirection direction, float durationScale, float holdSeconds = 0f)
    {
        OpacityGroup group = RootGroup;
        var before = (group.Interactable, group.BlocksRaycasts);
        (group.Interactable, group.BlocksRaycasts) = (false, true);
        MenuNavigator navigator = Navigator;
        navigator?.PushNavigationLock();
        try
        {
            yield return Manager.RunDitheredTransition(Work, direction, DitheredTransitionTone.White, durationScale, holdSeconds);
        }
        finally
        {
            navigator?.PopNavigationLock();
            if (group.IsAlive()) (group.Interactable, group.BlocksRaycasts) = before;
        }

        void Work()
        {
            if (IsStaying) underCover();
        }
    }
}

/*
 * Shows the selected car on a turntable by fitting a menu area's camera into a window of the
 * screen. OpenShowcase borrows the camera and CloseShowcase gives it back as it was. In between,
 * Tick turns the plate, moves the swap animation on and fits the camera again. SpawnPreviewCar
 * sends the old car out and brings the new one in, reading the car from SelectionState, which must
 * be set beforehand.
 */
using Vantor.Car.Preview;
using Vantor.Places;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using Vantor.Vehicle;

namespace Vantor.UI.Race;

// The chosen car on its turning plate, seen through a window in the screen.
public sealed partial class CarSelectView
{
    const float IdleSpin = 5f, MinWindowShare = 0.34f;

    [Authored] UiRect showcaseWindow;
    [Authored] TurntableDragSurface dragSurface;

    readonly Turntable turntable = new(IdleSpin);
    readonly PreviewCarSwapAnimator swap = new() { HoldsRestPose = true };
    CarSelectArea? area;
    CarController_V2? previewCar;
    Camera? areaCamera;
    Rect savedViewport;
    float savedFov, plateYaw;

    public override void Tick()
    {
        turntable.Tick(Time.UnscaledFrame);
        swap.Tick(Time.UnscaledFrame, turntable.Yaw);
        // The plate is turned by the change since the last tick, so plateYaw has to stay in step
        // with the turntable.
        if (area.OrNull()?.GroundPivot is { } plate) plate.LocalRotation *= Turn.AboutUp(turntable.Yaw - plateYaw);
        plateYaw = turntable.Yaw;
        FitWindow();
    }

    void OpenShowcase()
    {
        area = MenuAreaManager.Instance?.Get<CarSelectArea>();
        areaCamera = area?.AreaCamera;
        // Must be read before FitWindow, which overwrites both values and works from the saved
        // ones.
        if (areaCamera != null) (savedViewport, savedFov) = (areaCamera.viewport, areaCamera.fieldOfView);
        FitWindow();
        if (cars.Length > 0) SpawnPreviewCar(direction: 0);
    }

    void CloseShowcase()
    {
        turntable.EndDrag();
        if (previewCar.IsAlive()) PreviewCarSwapAnimator.Retire(previewCar.Node);
        swap.Clear();
        // Once the values are back the reference is dropped, so a later Tick finds no camera in
        // FitWindow and leaves it alone.
        if (areaCamera.IsAlive()) (areaCamera.viewport, areaCamera.fieldOfView) = (savedViewport, savedFov);
        (previewCar, areaCamera) = (null, null);
    }

    void FitWindow()
    {
        if (!areaCamera.IsAlive()) return;
        Rect window = showcaseWindow.ScreenRect;

        // Through the tape's curved glass another part of the picture is seen there. It is widest at the top and reaches lowest in the middle.
        areaCamera.viewport = savedViewport;
        // The saved viewport is in place again for these conversions, so each tick measures from
        // the same state and not from its own last result.
        float left = areaCamera.ScreenToViewport(new Vector2(window.XMin, window.YMax)).X;
        float foot = areaCamera.ScreenToViewport(new Vector2(window.Center.X, window.YMin)).Y;
        Vector2 corner = areaCamera.ScreenToViewport(window.Max);
        areaCamera.viewport = new Rect(left, foot, corner.X - left, corner.Y - foot);
        // The angle narrows with the window, so the car is not squeezed along with the picture. At
        // half the height, 60 degrees become about 32. Below a share of 0.34 the angle narrows no
        // further.
        float slope = MathF.Max(areaCamera.viewport.Height, MinWindowShare) * MathF.Tan(savedFov / 2f * Maths.Deg2Rad);
        areaCamera.fieldOfView = 2f * MathF.Atan(slope) * Maths.Rad2Deg;
    }

    /// <param name="direction">The side that the car slides in from; 0 sets it down at once.</param>
    void SpawnPreviewCar(int direction)
    {
        if (!area.IsAlive()) return;
        if (previewCar.IsAlive()) swap.BeginExit(previewCar.Node, direction, area.CarPivot, areaCamera!);
        // Cleared before the check below, so with no car to show the field does not point at the
        // one that is leaving.
        previewCar = null;
        if (SelectionState.SelectedCar is not { HasTemplate: true } car) return;

        previewCar = area.CreatePreviewCar(car.Template);
        previewCar!.ApplyDefinition(car);
        PreviewCarStaging.MakeStaticDisplay(previewCar);
        DisplayCarDresser.Dress(previewCar, LookOf(car));
        PreviewCarStaging.SetParkedLightsOff(previewCar);
        // Both begin at 0 together; an old plateYaw would make the plate jump back by that angle
        // on the next tick.
        turntable.Restart(plateYaw = 0f);
        if (direction == 0) swap.PlaceAtRest(previewCar.Node, area.CarPivot);
        else swap.BeginEntry(previewCar.Node, direction, area.CarPivot, areaCamera!);
    }
}

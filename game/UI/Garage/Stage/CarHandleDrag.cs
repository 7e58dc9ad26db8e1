/*
 * Sorts a press into a tap, a handle move or a camera orbit, and places the handle where a world
 * point projects. UpdatePointer turns the frame's pointer state into one event for the caller,
 * while Track moves the handle with smoothing. The two meet in OverHandle, which tests the handle
 * where Track last put it. A press starts as PendingTap and turns into Move or Orbit once it has
 * gone far enough, then stays so until the release.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

public enum CarHandleEvent { None, Move, Released, Tapped }

/// <summary>
/// Keeps a handle over a point of the car, and tells a drag of it from a drag beside it, which orbits the camera. The wheel zooms.
/// </summary>
public sealed class CarHandleDrag(UiRect handle)
{
    const float DragThreshold = 14f, HandleSmoothTime = 0.055f, ShortestStep = 0.001f, NotchPixels = 90f;

    Gesture gesture;
    Vector2 gestureStart, lastPointer, handlePosition, handleVelocity;
    bool handlePositioned;

    enum Gesture { None, PendingTap, Orbit, Move }

    public void Reset() => (gesture, handlePositioned) = (Gesture.None, false);

    /// <summary>Makes the handle jump to its next place.</summary>
    public void Snap() => handlePositioned = false;

    /// <summary>
    /// Clearing handlePositioned makes the next Track place the handle directly, not glide from
    /// where it was hidden.
    /// </summary>
    public void Hide()
    {
        handlePositioned = false;
        handle?.Node.Active = false;
    }

    /// <summary>Where the finger is, or was last.</summary>
    public Vector2 Pointer => lastPointer;

    /// <param name="ray">For a move and a tap, the ray under the finger.</param>
    public CarHandleEvent UpdatePointer(GarageScreenView garage, Camera camera, out Ray ray)
    {
        ray = default;
        // A drag cut off here ends with None, so a caller can't count on Released after a Move.
        if (garage == null || camera == null || PopupService.Instance is { IsOpen: true })
        {
            gesture = Gesture.None;
            return CarHandleEvent.None;
        }
        var pointer = StagePointer.Read();
        Zoom(garage, camera);
        if (pointer.Pressed && garage.IsBackgroundPointer(pointer.Position))
            (gesture, gestureStart, lastPointer) = (Gesture.PendingTap, pointer.Position, pointer.Position);
        // Released is also returned when the press began off the stage; only a press that never
        // passed the threshold is a tap.
        if (pointer.Released)
        {
            bool isTap = !pointer.Cancelled && gesture == Gesture.PendingTap;
            gesture = Gesture.None;
            if (isTap) ray = camera.ScreenToRay(lastPointer);
            return isTap ? CarHandleEvent.Tapped : CarHandleEvent.Released;
        }
        if (pointer.Pressed || !pointer.Held) return CarHandleEvent.None;

        Vector2 step = pointer.Position - lastPointer;
        lastPointer = pointer.Position;
        // The start of the press decides, so a handle caught at its edge still moves. With steps
        // of 5, 5 and 5 along a line, the third reaches 15 and passes 14; Orbit then gets only
        // that last 5.
        if (gesture == Gesture.PendingTap && Vector2.Distance(pointer.Position, gestureStart) >= DragThreshold)
            gesture = OverHandle(gestureStart) ? Gesture.Move : Gesture.Orbit;
        if (gesture == Gesture.Orbit) garage.Stage.OrbitCamera?.Orbit(step);
        if (gesture != Gesture.Move) return CarHandleEvent.None;
        ray = camera.ScreenToRay(pointer.Position);
        return CarHandleEvent.Move;
    }

    public void Track(Camera camera, Vector3 worldPoint, float deltaTime)
    {
        if (camera == null || handle?.Parent?.WorldToLocal(camera, worldPoint) is not { } point)
        {
            Hide();
            return;
        }
        // The floor on deltaTime keeps a frame of zero length out of the damping.
        if (handlePositioned)
            handlePosition = Smooth.Damp(handlePosition, point, ref handleVelocity, HandleSmoothTime, Math.Max(deltaTime, ShortestStep));
        else (handlePosition, handleVelocity, handlePositioned) = (point, Vector2.Zero, true);
        handle.Node.Active = true;
        handle.LocalPosition = handlePosition;
    }

    static void Zoom(GarageScreenView garage, Camera? camera)
    {
        foreach (PointerInput input in Input.Pointers)
        {
            if (input.Action == PointerAction.Wheel && garage.IsBackgroundPointer(input.Position))
                garage.Stage.OrbitCamera?.ZoomAt(input.Position, input.Wheel.Y * NotchPixels, Vector2.Zero, camera);
        }
    }

    bool OverHandle(Vector2 screenPos) => handle is { Node.IsActiveInTree: true } && handle.Contains(screenPos);
}

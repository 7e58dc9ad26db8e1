/*
 * Passes fingers and clicks to the Interaction and moves the booth camera in answer. Tick calls
 * ReadPointers, which hands over pointer frames; the Interaction answers through ICameraBridge and
 * through the events that StartSession attaches to OnSelection and OnLimit. A picked line draws
 * the camera to it, and ReleaseCamera lets go again.
 */
using Vantor.Audio;
using Vantor.BodySculpt;

namespace Vantor.UI.Garage;

// The hand on the body: picking a line, pulling it, and the camera that goes along.
public sealed partial class GarageBodyPanel
{
    /// <summary>
    /// Of the bridge's calls only Orbit has an effect here.
    /// </summary>
    void ICameraBridge.BeginOrbit(Vector2 point) { }

    void ICameraBridge.Orbit(Vector2 delta) => Stage.OrbitCamera?.Orbit(delta);

    void ICameraBridge.EndOrbit() { }

    void ICameraBridge.Pinch(Vector2 center, float distanceDelta, Vector2 centerDelta) { }

    void SetMirror(bool value)
    {
        if (session is { IsDragging: false }) session.Mirror = value;
    }

    void SetSelectionStrength(float value)
    {
        if (input != null && !HasGesture) input.SelectionStrength = value;
    }

    void OnLimit() => UIAudio.Play(UICue.SliderLimit);

    void OnSelection()
    {
        // Set without notice, or the slider would send the value straight back to
        // SetSelectionStrength.
        selectionStrengthSlider.SetWithoutNotice(input.SelectionStrength);
        if (Stage.OrbitCamera is { } camera && input.TryGetSelectionStock(out Vector3 rigPoint, out Vector3 worldPoint))
        {
            cameraFocused = true;
            camera.FocusOn(worldPoint);
            // A point at X 0.01 lies in the centre strip and leaves both sides open; one at X -0.3
            // has sign -1 and locks the camera to the side opposite the car's Right.
            bool central = Math.Abs(rigPoint.X) < CentreStrip;
            camera.LockOrbitToSide(central ? Vector3.Zero : resident.Node.Right * Math.Sign(rigPoint.X));
        }
        else ReleaseCamera();
        ShowHint();
        Sync();
    }

    void ReleaseCamera()
    {
        // Focus and lock are undone only if OnSelection set them.
        if (!cameraFocused) return;
        cameraFocused = false;
        Stage.OrbitCamera?.LockOrbitToSide(Vector3.Zero);
        Stage.OrbitCamera?.ReleaseFocus();
    }

    /// <summary>A click that begins and ends within one frame counts as both.</summary>
    void ReadPointers()
    {
        ReadOnlySpan<PointerInput> fingers = Input.Fingers;
        if (fingers.Length > 0)
        {
            input.Process(new PointerFrame
            {
                count = Math.Min(fingers.Length, 2),
                firstId = fingers[0].Id,
                first = fingers[0].Position,
                firstBlockedByUI = !Garage.IsBackgroundPointer(fingers[0].Position),
                secondId = fingers.Length > 1 ? fingers[1].Id : 0,
                second = fingers.Length > 1 ? fingers[1].Position : default,
                secondBlockedByUI = fingers.Length > 1 && !Garage.IsBackgroundPointer(fingers[1].Position),
            });
            // While fingers are down, the pointer events below are not read as well.
            return;
        }
        foreach (PointerInput pointer in Input.Pointers)
        {
            if (pointer.Action == PointerAction.Cancel) input.Cancel();
            if (pointer.Action is not PointerAction.Down) continue;
            bool blocked = !Garage.IsBackgroundPointer(pointer.Position);
            input.Process(new PointerFrame { count = 1, firstId = pointer.Id, first = pointer.Position, firstBlockedByUI = blocked });
        }
        // An empty frame, count 0, tells the Interaction that nothing is pressed any more.
        input.Process(default);
    }
}

/*
 * Turns one frame's pointer state into edits of the sticker in hand or moves of the camera. Tick
 * calls UpdatePointer, which hands two fingers to Pinch and otherwise runs the wheel, then Press,
 * Drag and Release. The gesture field carries the state between frames: a press is a knob grab or
 * a pending tap, and a pending tap turns into moving the sticker or orbiting once the finger has
 * travelled far enough. Knob drags work from values taken at the grab, while orbit, pinch and
 * wheel add up small steps.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// One finger drags the sticker in hand, its knobs, or the camera round the car. Two fingers, or the mouse's wheel, size it or zoom.
public sealed partial class GarageStickerPanel
{
    const float DragThreshold = 14f, ShortestGrab = 12f, RotationSnapStep = 45f, RotationSnapWindow = 4f;
    const float NotchGrowth = 1.06f, NotchPixels = 90f;

    /// <summary>
    /// Lives across frames; Press, Drag, Pinch and Release move it on, and OnEnter clears it.
    /// </summary>
    Gesture gesture;
    Vector2 gestureStart, lastPointer, moveGrabOffset;

    /// <summary>Which way the dragged sticker's right lies.</summary>
    Vector3 dragRight;

    /// <summary>The sticker under the finger when it was put down.</summary>
    int pressed = None;

    // As they were when a knob was grabbed.
    Vector2 frameCenterScreen, gizmoStartVector;
    float gizmoStartSize, gizmoStartRotation;

    /// <summary>
    /// Which two fingers the last pinch values belong to; another pair must start from its own
    /// values.
    /// </summary>
    int pinchFirstId, pinchSecondId;
    float lastPinchDistance, lastPinchAngle;
    Vector2 lastPinchCenter;

    enum Gesture { None, PendingTap, Orbit, MoveSticker, ResizeSticker, RotateSticker, Pinch }

    static float AngleOf(Vector2 vector) => MathF.Atan2(vector.Y, vector.X) * Maths.Rad2Deg;

    void UpdatePointer()
    {
        // A library, an open colour picker or a popup drops the gesture at once, so a finger still
        // held does not carry on with it afterwards.
        if (Camera is not { } camera || !TakesHand || PopupService.Instance is { IsOpen: true })
        {
            gesture = Gesture.None;
            return;
        }
        if (Input.Fingers is [var first, var second, ..])
        {
            Pinch(camera, first, second);
            return;
        }
        TurnWheel(camera);
        var pointer = StagePointer.Read();
        // One finger has left a pinch. The other restarts from where it is now, so the camera does
        // not jump, and it only orbits, so the sticker cannot slip as the hand lifts.
        if (gesture == Gesture.Pinch)
        {
            gestureStart = lastPointer = pointer.Position;
            gesture = pointer.Held ? Gesture.Orbit : Gesture.None;
        }
        else if (pointer.Pressed) Press(camera, pointer.Position);
        else if (pointer.Held) Drag(camera, pointer.Position);
        if (pointer.Released) Release();    // also in the frame of the press
    }

    void Press(Camera camera, Vector2 point)
    {
        // Knobs also lie under the panel and beside the tools.
        if (!Garage.IsBackgroundPointer(point)) return;
        lastPointer = gestureStart = point;
        // SlideAnchor gets this by reference at each step of a drag, so every press has to start
        // it afresh.
        dragRight = default;
        // Knobs come before the sticker and the car beneath them.
        if (hand != null && TryBeginKnob(point)) return;
        (gesture, pressed) = (Gesture.PendingTap, None);
        if (hand != null && Renderer.SphereCastAny(camera.ScreenToRay(point), PickRadius, out int surface, out var hit))
            pressed = Renderer.PickPlacement(surface, hit.LocalPoint);
    }

    void Release()
    {
        // Read before the gesture is cleared; only an edit of the sticker needs the tools
        // refreshed.
        bool edited = gesture is Gesture.MoveSticker or Gesture.ResizeSticker or Gesture.RotateSticker;
        (gesture, pressed) = (Gesture.None, None);
        if (edited) Sync();
    }

    void Drag(Camera camera, Vector2 point)
    {
        Vector2 arm = point - frameCenterScreen, step = point - lastPointer;
        switch (gesture)
        {
            case Gesture.None: return;
            case Gesture.RotateSticker:
                // Turns from the rotation at the grab by the angle the finger has swept round the
                // frame's centre, so errors do not add up from frame to frame.
                TurnTo(gizmoStartRotation - Maths.DeltaAngle(AngleOf(gizmoStartVector), AngleOf(arm)));
                return;
            case Gesture.ResizeSticker:
                // Grabbed 100 pixels from the centre at size 0.15 and now 150 away, it becomes
                // 0.225. The floor of 12 pixels keeps a grab near the centre from dividing by
                // almost nothing.
                SizeTo(gizmoStartSize * arm.Length() / Math.Max(gizmoStartVector.Length(), ShortestGrab));
                return;
        }
        lastPointer = point;
        // Below 14 pixels nothing moves, so a shaky tap leaves car and sticker alone. The step
        // that crosses the threshold already counts in the branches below.
        if (gesture == Gesture.PendingTap && Vector2.Distance(point, gestureStart) >= DragThreshold)
        {
            bool onSticker = hand != null && (pressed == hand.Selected || InsideFrame(gestureStart));
            (gesture, moveGrabOffset) = (onSticker ? Gesture.MoveSticker : Gesture.Orbit, Vector2.Zero);
        }
        if (gesture == Gesture.Orbit) Stage.OrbitCamera?.Orbit(step);
        else if (gesture == Gesture.MoveSticker) DragTo(camera.ScreenToRay(point + moveGrabOffset));
    }

    void TurnTo(float degrees)
    {
        // Multiples of 45 degrees catch within 4: 43 becomes 45, but 40 is 5 away and stays 40.
        float snapped = MathF.Round(degrees / RotationSnapStep) * RotationSnapStep;
        SetRotation(Math.Abs(Maths.DeltaAngle(degrees, snapped)) <= RotationSnapWindow ? snapped : degrees);
    }

    void SizeTo(float fraction)
    {
        SetSize(fraction);
        // Shows the size that SetSize left in sizeFraction, without calling SetSize again through
        // the slider.
        sizeSlider.SetWithoutNotice(sizeFraction);
    }

    /// <summary>It stays on the panel that it was placed on, and where the player sees it.</summary>
    void DragTo(Ray ray)
    {
        // Only the sticker's own surface is tested; where the ray misses it, the sticker waits at
        // its last place.
        if (Edited is not { } placement || !Renderer.SphereCast(placement.SurfaceIndex, ray, PickRadius, out var hit)) return;
        if (!IsInSight(hit, ray)) return;
        Renderer.SlideAnchor(placement, hit, rotationDegrees, ref dragRight);
        hand.Rebuild();
    }

    void Pinch(Camera camera, PointerInput first, PointerInput second)
    {
        Vector2 across = second.Position - first.Position, centre = (first.Position + second.Position) / 2;
        float distance = across.Length(), angle = AngleOf(across);
        // The first frame of a pinch, or of a new pair of fingers, only records distance, centre
        // and angle; changes start with the next frame.
        if (gesture != Gesture.Pinch || (pinchFirstId, pinchSecondId) != (first.Id, second.Id))
        {
            bool free = Garage.IsBackgroundPointer(first.Position) && Garage.IsBackgroundPointer(second.Position);
            gesture = free ? Gesture.Pinch : Gesture.None;
            if (!free) return;
            (pinchFirstId, pinchSecondId, pressed) = (first.Id, second.Id, None);
        }
        else if (hand == null) Stage.OrbitCamera?.ZoomAt(centre, distance - lastPinchDistance, centre - lastPinchCenter, camera);
        else
        {
            // Fingers going from 200 to 220 pixels apart take 0.15 to 0.165. Fingers that were
            // practically touching give no usable ratio, so the size stays.
            SizeTo(sizeFraction * (lastPinchDistance > 1 ? distance / lastPinchDistance : 1));
            SetRotation(rotationDegrees - Maths.DeltaAngle(lastPinchAngle, angle));
        }
        (lastPinchDistance, lastPinchCenter, lastPinchAngle) = (distance, centre, angle);
    }

    void TurnWheel(Camera camera)
    {
        foreach (PointerInput input in Input.Pointers)
        {
            if (input.Action != PointerAction.Wheel || !Garage.IsBackgroundPointer(input.Position)) continue;
            // Each notch multiplies, so two up give about 1.12 times the size and two down undo
            // them, short of the size limits.
            if (hand != null) SizeTo(sizeFraction * MathF.Pow(NotchGrowth, input.Wheel.Y));
            else Stage.OrbitCamera?.ZoomAt(input.Position, input.Wheel.Y * NotchPixels, Vector2.Zero, camera);
        }
    }
}

using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>The turn of a model or car on show: it follows a drag, keeps the swing, and eases back to its idle speed.</summary>
/// <param name="idleSpin">Degrees a second.</param>
public sealed class Turntable(float idleSpin)
{
    const float DragYawDegreesPerPixel = 0.28f, DragSpinVelocityLimit = 540f, DragReleaseReturnRate = 2.8f;
    const float EntryGrowDuration = 0.5f, EntryScale = 0.7f;
    const float SwiftDegrees = 0.5f;    // a frame

    HandPace pace;
    Vector2 led;    // by the hand, in this frame
    float entryT = 1f, shownYaw;
    bool dragging;

    public float Yaw { get; private set; }
    public float SpinVelocity { get; private set; }

    /// <summary>A new model grows to its size.</summary>
    public float Scale => Maths.Lerp(EntryScale, 1f, Easing.OutCubic(entryT));

    public void Follow(TurntableDragSurface surface)
    {
        surface.DragBegan += BeginDrag;
        surface.Dragged += Drag;
        surface.DragEnded += EndDrag;
    }

    public void Restart(float yaw) => (Yaw, entryT, SpinVelocity) = (yaw, 0f, dragging ? 0f : idleSpin);

    public void BeginDrag() => (dragging, SpinVelocity, pace) = (true, 0f, default);

    public void EndDrag() => dragging = false;

    public void Drag(Vector2 pixels)
    {
        if (!dragging) return;
        float step = -DragYawDegreesPerPixel * pixels.X;
        led.X += step;
        Yaw = Maths.Repeat(Yaw + step, 360f);
    }

    public void Tick(float dt)
    {
        entryT = MathF.Min(1f, entryT + dt / EntryGrowDuration);
        // The frame in which the hand lets go says nothing of its pace, unless it has led the model in no other.
        if (dragging || (led != Vector2.Zero && SpinVelocity == 0f))
        {
            pace.Add(led, dt);
            SpinVelocity = Maths.ClampSigned(pace.Velocity.X, DragSpinVelocityLimit);
        }
        if (!dragging)
        {
            float left = pace.SecondsLeft(led, dt);
            SpinVelocity = Smooth.Towards(SpinVelocity, idleSpin, DragReleaseReturnRate, left);
            Yaw = Maths.Repeat(Yaw + SpinVelocity * left, 360f);
        }
        led = Vector2.Zero;
        Graphics.MovesSwiftly |= entryT < 1f || MathF.Abs(Maths.DeltaAngle(shownYaw, Yaw)) > SwiftDegrees;
        shownYaw = Yaw;
    }
}

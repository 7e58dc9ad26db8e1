using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>The turn of a model or car on show: it follows a drag, keeps the swing, and eases back to its idle speed.</summary>
/// <param name="idleSpin">Degrees a second.</param>
public sealed class Turntable(float idleSpin)
{
    const float DragYawDegreesPerPixel = 0.28f, DragSpinVelocityLimit = 540f, DragReleaseReturnRate = 2.8f, HandRestRate = 12f;
    const float EntryGrowDuration = 0.5f, EntryScale = 0.7f;
    const float SwiftDegrees = 0.5f;    // a frame

    float entryT = 1f, shownYaw;
    bool dragging, turnedByHand;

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

    public void BeginDrag() => (dragging, SpinVelocity) = (true, 0f);

    public void EndDrag() => dragging = false;

    public void Drag(Vector2 pixels)
    {
        if (!dragging) return;
        float step = -DragYawDegreesPerPixel * pixels.X;
        SpinVelocity = Maths.ClampSigned(step / MathF.Max(Time.UnscaledFrame, 0.0001f), DragSpinVelocityLimit);
        Yaw = Maths.Repeat(Yaw + step, 360f);
        turnedByHand = true;
    }

    public void Tick(float dt)
    {
        entryT = MathF.Min(1f, entryT + dt / EntryGrowDuration);
        // In the frame in which it lets go the hand has still moved it. One that has come to rest has no swing left to give.
        if (turnedByHand) turnedByHand = false;
        else if (dragging) SpinVelocity = Smooth.Towards(SpinVelocity, 0f, HandRestRate, dt);
        else
        {
            SpinVelocity = Smooth.Towards(SpinVelocity, idleSpin, DragReleaseReturnRate, dt);
            Yaw = Maths.Repeat(Yaw + SpinVelocity * dt, 360f);
        }
        Graphics.MovesSwiftly |= entryT < 1f || MathF.Abs(Maths.DeltaAngle(shownYaw, Yaw)) > SwiftDegrees;
        shownYaw = Yaw;
    }
}

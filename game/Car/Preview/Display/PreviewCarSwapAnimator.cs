using Vantor.Car.Look;

namespace Vantor.Car.Preview;

/// <summary>
/// Slides the car on a display spot out to one side while the next comes in from the other. It destroys the car that leaves.
/// Direction 1 brings the new car from the camera's right.
/// </summary>
public sealed class PreviewCarSwapAnimator
{
    const float LeastSeconds = 0.0001f, FallbackHalfExtent = 1.2f;

    public float Duration = 0.36f, EntryYawOffset = 28f, EntryScale = 0.86f;
    public float SlideMargin = 0.6f, FallbackSlideDistance = 6f;
    public float LightFadeInDuration = 0.75f, LightFadeOutFraction = 0.8f;

    /// <summary>Goes on posing the car once it has arrived, as a turntable needs.</summary>
    public bool HoldsRestPose;

    readonly record struct Pose(Vector3 Position, Quaternion Rotation, Vector3 Scale)
    {
        public void Write(Node car, Vector3 shift, float yaw, float scale)
        {
            car.SetLocalPose(Position + shift, Rotation * Turn.AboutUp(yaw));
            car.LocalScale = Scale * scale;
        }
    }

    readonly PreviewCarLightFade entryLights = new(), exitLights = new();
    Pose rest = new(Vector3.Zero, Quaternion.Identity, Vector3.One), exitFrom;
    Node? staged, outgoing;
    Vector3 entryLocalOffset, exitShift;
    float entryT = 1f, entryLightT = 1f, exitT = 1f, entryYaw, exitYaw;

    public float RestLiftY { get; private set; }
    public bool IsSwapping => outgoing.IsAlive() || entryT < 1f;

    public static float Sign(int direction) => direction < 0 ? -1f : 1f;

    public static float Ease(float t) => Maths.SmoothStep(t);

    public static void Retire(Node? car) => car.OrNull()?.Retire();

    public void PlaceAtRest(Node car, Node spawnPoint)
    {
        (staged, entryT, entryLightT) = (car, 1f, 1f);
        entryLights.Clear();
        if (!car.IsAlive() || !spawnPoint.IsAlive()) return;
        CaptureRestPose(car, spawnPoint);
        rest.Write(car, Vector3.Zero, 0f, 1f);
        entryLights.Capture(car);
    }

    public void BeginExit(Node car, int direction, Node spawnPoint, Camera camera)
    {
        DestroyOutgoing();
        (staged, entryT, entryLightT) = (null, 1f, 1f);
        entryLights.Clear();
        if (!car.IsAlive() || !spawnPoint.IsAlive())
        {
            Retire(car);
            return;
        }
        CaptureRestPose(car, spawnPoint);
        (outgoing, exitT, exitYaw) = (car, 0f, -Sign(direction) * EntryYawOffset);
        exitFrom = new Pose(car.LocalPosition, car.LocalRotation, car.LocalScale);
        exitShift = rest.Position + SlideLocalOffset(car, spawnPoint, camera, -Sign(direction)) - exitFrom.Position;
        exitLights.Capture(car);
    }

    public void BeginEntry(Node car, int direction, Node spawnPoint, Camera camera)
    {
        staged = car;
        if (!car.IsAlive() || !spawnPoint.IsAlive()) return;
        CaptureRestPose(car, spawnPoint);
        entryLocalOffset = SlideLocalOffset(car, spawnPoint, camera, Sign(direction));
        (entryT, entryLightT, entryYaw) = (0f, 0f, Sign(direction) * EntryYawOffset);
        rest.Write(car, entryLocalOffset, entryYaw, EntryScale);
        entryLights.Capture(car);
        entryLights.Apply(0f);
    }

    public void Tick(float dt, float extraYawDegrees)
    {
        if (outgoing.IsAlive()) TickExit(dt);
        if (entryLightT < 1f) entryLights.Apply(entryLightT = Advanced(entryLightT, dt, LightFadeInDuration));
        if (!staged.IsAlive() || (entryT >= 1f && !HoldsRestPose)) return;
        float eased = Ease(entryT = Advanced(entryT, dt, Duration));
        float yaw = Maths.Lerp(entryYaw, extraYawDegrees, eased);
        rest.Write(staged, entryLocalOffset * (1f - eased), yaw, Maths.Lerp(EntryScale, 1f, eased));
    }

    public void SnapToRest()
    {
        DestroyOutgoing();
        entryT = entryLightT = 1f;
        if (!staged.IsAlive()) return;
        rest.Write(staged, Vector3.Zero, 0f, 1f);
        entryLights.Apply(1f);
    }

    public void Clear()
    {
        DestroyOutgoing();
        entryLights.Release();
        (staged, entryT, entryLightT) = (null, 1f, 1f);
    }

    /// <summary>Raises the rest pose above the spawn point, without moving the car yet.</summary>
    public void SetRestLift(float liftY, Node spawnPoint)
    {
        RestLiftY = liftY;
        if (staged.IsAlive() && spawnPoint.IsAlive()) CaptureRestPose(staged, spawnPoint);
    }

    public void DestroyOutgoing()
    {
        Retire(outgoing);
        exitLights.Clear();
        (outgoing, exitT) = (null, 1f);
    }

    static float Advanced(float share, float dt, float seconds) => MathF.Min(1f, share + dt / MathF.Max(seconds, LeastSeconds));

    void TickExit(float dt)
    {
        float eased = Ease(exitT = Advanced(exitT, dt, Duration));
        exitFrom.Write(outgoing!, exitShift * eased, exitYaw * eased, Maths.Lerp(1f, EntryScale, eased));
        exitLights.Apply(1f - exitT / Maths.Clamp(LightFadeOutFraction, 0.05f, 1f));
        if (exitT >= 1f) DestroyOutgoing();
    }

    void CaptureRestPose(Node car, Node spawnPoint)
    {
        Vector3 target = spawnPoint.Position + Vector3.Up * RestLiftY;
        rest = car.Parent is { } parent
            ? new Pose(parent.PointToLocal(target), parent.Rotation.Inverted() * spawnPoint.Rotation, spawnPoint.LocalScale)
            : new Pose(target, spawnPoint.Rotation, spawnPoint.LocalScale);
    }

    Vector3 SlideLocalOffset(Node car, Node spawnPoint, Camera camera, float side)
    {
        Vector3 right = (camera.OrNull()?.Node ?? spawnPoint).Right;
        Vector3 offset = right * side * OffscreenDistance(car, spawnPoint, camera, right, side);
        return car.Parent?.VectorToLocal(offset) ?? offset;
    }

    float OffscreenDistance(Node car, Node spawnPoint, Camera camera, Vector3 right, float side)
    {
        if (!camera.IsAlive()) return FallbackSlideDistance;
        Vector3 seen = camera.WorldToViewport(spawnPoint.Position);
        if (seen.Z <= camera.near) return FallbackSlideDistance;
        Vector3 edge = camera.ViewportToWorld(seen.WithX(side > 0f ? 1f : 0f));
        float room = MathF.Max(Vector3.Dot(edge - spawnPoint.Position, right) * side, 0f);
        float halfExtent = PreviewBoundsUtility.VisibleBounds(car) is { } box
            ? Vector3.Dot(Vector3.Abs(right), box.Extents)
            : FallbackHalfExtent;
        return room + halfExtent + SlideMargin;
    }
}

/*
 * Moves cars by writing their local pose, between a rest pose taken from the spawn point and a
 * place just outside the camera's view. BeginExit hands a car to the outgoing list with its own
 * start, shift and light fade, and BeginEntry stages the next one. For a swap BeginExit has to
 * come first, since it empties the staged slot. Tick then carries both kinds on from frame to
 * frame. The rest pose is shared, and is captured anew when a car is placed, leaves or enters.
 */
using Vantor.Car.Look;

namespace Vantor.Car.Preview;

/// <summary>
/// Slides the car on a display spot out to one side while the next comes in from the other. It destroys the cars that leave, of which there
/// are several while somebody goes through them quickly. Direction 1 brings the new car from the camera's right.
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

    sealed record Leaving(Node Car, float Side, Pose From, Vector3 Shift)
    {
        public readonly PreviewCarLightFade exitLights = new();
        public float exitT;
    }

    readonly List<Leaving> outgoing = [];
    readonly PreviewCarLightFade entryLights = new();
    Pose rest = new(Vector3.Zero, Quaternion.Identity, Vector3.One);
    Node? staged;
    Vector3 entryLocalOffset;
    float entryT = 1f, entryLightT = 1f, entryYaw, entryScale;

    public float RestLiftY { get; private set; }
    /// <summary>
    /// Covers movement only: with the default durations this turns false after 0.36 s, while the
    /// arriving car's lights go on rising until 0.75 s.
    /// </summary>
    public bool IsSwapping => outgoing.Count > 0 || entryT < 1f;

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
        (staged, entryT, entryLightT) = (null, 1f, 1f);
        entryLights.Clear();
        // Without a spawn point there is nothing to slide away from, so the car is retired at
        // once.
        if (!car.IsAlive() || !spawnPoint.IsAlive())
        {
            Retire(car);
            return;
        }
        CaptureRestPose(car, spawnPoint);
        var from = new Pose(car.LocalPosition, car.LocalRotation, car.LocalScale);
        float side = -Sign(direction);
        // The shift is measured from where the car is now, so one that is sent off in the middle
        // of its entry starts without a jump and still ends at the rest position plus the full
        // slide.
        outgoing.Add(new Leaving(car, side, from, rest.Position + SlideLocalOffset(car, spawnPoint, camera, side) - from.Position));
        outgoing[^1].exitLights.Capture(car);
    }

    public void BeginEntry(Node car, int direction, Node spawnPoint, Camera camera)
    {
        staged = car;
        if (!car.IsAlive() || !spawnPoint.IsAlive()) return;
        CaptureRestPose(car, spawnPoint);
        float side = Sign(direction), share = 1f;
        Vector3 way = SlideLocalOffset(car, spawnPoint, camera, side);

        // Whoever turns round sees the car that was just leaving come back from where it is.
        if (outgoing.FindLast(gone => gone.Side == side && gone.Car.IsAlive()) is { } same)
        {
            // How far out the leaving car is, as a share of the whole slide. At 0.4 the new car
            // starts 40% out, turned by 28 * 0.4 = 11.2 degrees and scaled to 0.944, in place of
            // the one that is removed. Without such a car the share stays 1, the full distance.
            share = Maths.Clamp01(Vector3.Dot(same.Car.LocalPosition - rest.Position, way) / way.LengthSquared());
            Remove(same);
        }
        (entryT, entryLightT) = (0f, 0f);
        (entryLocalOffset, entryYaw, entryScale) = (way * share, side * EntryYawOffset * share, Maths.Lerp(1f, EntryScale, share));
        // Posed here already, so that the car is not seen at its old place before the next Tick.
        rest.Write(car, entryLocalOffset, entryYaw, entryScale);
        entryLights.Capture(car);
        entryLights.Apply(0f);
    }

    public void Tick(float dt, float extraYawDegrees)
    {
        // Runs backwards because TickExit removes a car that has finished.
        for (int i = outgoing.Count - 1; i >= 0; i--) TickExit(outgoing[i], dt);
        // Stands before the return below, because the lights take longer than the slide and must
        // go on after the car has arrived.
        if (entryLightT < 1f) entryLights.Apply(entryLightT = Advanced(entryLightT, dt, LightFadeInDuration));
        if (!staged.IsAlive() || (entryT >= 1f && !HoldsRestPose)) return;
        // The step that reaches 1 still writes the pose, so the car ends exactly at rest, turned
        // by the extra yaw. With HoldsRestPose the share stays at 1 and each further call just
        // follows that yaw.
        float eased = Ease(entryT = Advanced(entryT, dt, Duration));
        float yaw = Maths.Lerp(entryYaw, extraYawDegrees, eased);
        rest.Write(staged, entryLocalOffset * (1f - eased), yaw, Maths.Lerp(entryScale, 1f, eased));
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
        // Cars on their way out keep the height they were given, as each has its own start and
        // shift.
        RestLiftY = liftY;
        if (staged.IsAlive() && spawnPoint.IsAlive()) CaptureRestPose(staged, spawnPoint);
    }

    public void DestroyOutgoing()
    {
        while (outgoing.Count > 0) Remove(outgoing[^1]);
    }

    void Remove(Leaving gone)
    {
        Retire(gone.Car);
        outgoing.Remove(gone);
    }

    /// <summary>
    /// The floor on the seconds keeps a duration of zero from dividing by zero; such a move is over
    /// in one ordinary frame. With 0.36 s, a frame of 0.018 s adds 0.05.
    /// </summary>
    static float Advanced(float share, float dt, float seconds) => MathF.Min(1f, share + dt / MathF.Max(seconds, LeastSeconds));

    void TickExit(Leaving gone, float dt)
    {
        float eased = Ease(gone.exitT = Advanced(gone.exitT, dt, Duration)), exitYaw = gone.Side * EntryYawOffset;
        if (gone.Car.IsAlive()) gone.From.Write(gone.Car, gone.Shift * eased, exitYaw * eased, Maths.Lerp(1f, EntryScale, eased));
        // Follows the plain share, not the eased one: at the default 0.8 the lights are at half
        // when exitT is 0.4 and out at 0.8, before the car is removed.
        gone.exitLights.Apply(1f - gone.exitT / Maths.Clamp(LightFadeOutFraction, 0.05f, 1f));
        if (gone.exitT >= 1f) Remove(gone);
    }

    void CaptureRestPose(Node car, Node spawnPoint)
    {
        // The lift is added in world space, before the conversion to the parent's space that local
        // poses need. The scale is taken from the spawn point unconverted.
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
        // A spawn point nearer than the near plane, or behind the camera, gives no usable edge to
        // measure to.
        if (seen.Z <= camera.near) return FallbackSlideDistance;
        Vector3 edge = camera.ViewportToWorld(seen.WithX(side > 0f ? 1f : 0f));
        // Distance from the spawn point to the view's edge at the same depth, and zero if the
        // point already lies beyond that edge.
        float room = MathF.Max(Vector3.Dot(edge - spawnPoint.Position, right) * side, 0f);
        // Half the box's width as seen along the slide: with right at (0.6, 0, 0.8) and extents of
        // (0.9, 0.6, 2.1) it is 0.54 + 1.68 = 2.22.
        float halfExtent = PreviewBoundsUtility.VisibleBounds(car) is { } box
            ? Vector3.Dot(Vector3.Abs(right), box.Extents)
            : FallbackHalfExtent;
        return room + halfExtent + SlideMargin;
    }
}

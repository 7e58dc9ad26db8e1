/*
 * Throws sparks where a corner of the body's floor is pressed into the road. ClipRoad is the step
 * to run each frame: it places the four corners by the body's pose, asks IsClipping about each,
 * and gives a burst for a new strike or sparks by the metre while the contact lasts. What a corner
 * must remember between frames lies in corners, under the index that also names its wheel.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

// The corners of the body's floor, which strike the road where the springs run out of travel.
public sealed partial class WallSparksController_V2
{
    const int ClipCornerCount = 4, MaximumClipSparksPerFrame = 24;
    const float ClipCornerWidthInset = 0.7f, ClipCornerLengthInset = 0.92f, MaximumClipDepth = 0.4f;

    struct Corner
    {
        public bool WasClipping;
        public float Cooldown, Accumulator;
    }

    /// <summary>Metres a second into the road: the least that sparks, and that of a full burst.</summary>
    [Authored] public float minimumClipDownSpeed = 0.6f, clipDownSpeedForFullBurst = 3f;
    /// <summary>
    /// At the default limits the weakest strike has severity 0.6 / 3 = 0.2 and so gives 19 sparks,
    /// not 12.
    /// </summary>
    [Authored] public int clipBurstMin = 12, clipBurstMax = 45;
    [Authored] public float clipSparksPerMeter = 6f, clipCooldown = 0.25f;

    readonly Corner[] corners = new Corner[ClipCornerCount];
    Vector3[] bodyCornersLocal;

    void ClipRoad(float dt)
    {
        if (car.BodyBox is not { } box || car.Rigidbody is not { IsKinematic: false } body)
        {
            // Forgets old contacts and cooldowns, so that the next strike counts as new.
            Array.Clear(corners);
            return;
        }
        // Measured once and kept in the car's own space, so a later change to the box is not seen.
        bodyCornersLocal ??= FloorCorners(box);
        for (int i = 0; i < ClipCornerCount; i++)
        {
            ref Corner corner = ref corners[i];
            corner.Cooldown = MathF.Max(0f, corner.Cooldown - dt);
            Vector3 point = body.Position + body.Rotation * bodyCornersLocal[i];
            if (!IsClipping(i, point, body, out Vector3 up, out float downSpeed))
            {
                (corner.WasClipping, corner.Accumulator) = (false, 0f);
                continue;
            }

            Vector3 travel = body.Velocity.Flat;
            float speed = travel.Length(), severity = Clamp01(downSpeed / clipDownSpeedForFullBurst);
            Vector3 back = speed > 0.5f ? -travel / speed : -Node.Forward;
            // A corner that bounces off and back within the cooldown takes the other branch, so a
            // rattle does not burst at every touch.
            if (!corner.WasClipping && corner.Cooldown <= 0f)
            {
                EmitClipSparks(RoundToInt(Lerp(clipBurstMin, clipBurstMax, severity)), point, up, back, speed, severity);
                Flash(point, severity * 0.6f);
                corner.Cooldown = clipCooldown;
            }
            else
            {
                corner.Accumulator += speed * clipSparksPerMeter * dt;
                int count = Math.Min((int)corner.Accumulator, MaximumClipSparksPerFrame);
                // Keeps the remainder: at 20 m/s and 0.02 s, 2.4 sparks give 2 now and leave 0.4
                // for later.
                corner.Accumulator -= count;
                EmitClipSparks(count, point, up, back, speed, severity);
            }
            corner.WasClipping = true;
        }
    }

    Vector3[] FloorCorners(BoxCollider box) =>
        [.. Enumerable.Range(0, ClipCornerCount).Select(i => Node.PointToLocal(box.Node.PointToWorld(FloorCorner(box, i))))];

    static Vector3 FloorCorner(BoxCollider box, int index) => box.Center + box.Size / 2f
        * new Vector3((index % 2 == 0 ? -1f : 1f) * ClipCornerWidthInset, -1f, (index < 2 ? 1f : -1f) * ClipCornerLengthInset);

    /// <summary>Asks the ground under the corner's own wheel, or under the other of its axle.</summary>
    bool IsClipping(int corner, Vector3 point, Body body, out Vector3 up, out float downSpeed)
    {
        downSpeed = 0f;
        // corner ^ 1 swaps 0 with 1 and 2 with 3, so FloorCorner must keep the two sides of an
        // axle at those neighbouring indices.
        if (!car.TryGetWheelGroundContact(corner, out Vector3 ground, out up) && !car.TryGetWheelGroundContact(corner ^ 1, out ground, out up)) return false;
        float depth = Vector3.Dot(ground - point, up);
        // Depth is positive once the corner is under the ground plane; 0.4 m or more is taken as
        // no contact.
        if (depth is <= 0f or >= MaximumClipDepth) return false;
        downSpeed = -Vector3.Dot(body.VelocityAt(point), up);
        return downSpeed >= minimumClipDownSpeed;
    }

    void EmitClipSparks(int count, Vector3 point, Vector3 up, Vector3 back, float speed, float severity)
    {
        float along = MathF.Min(speed, MaximumTangentialSparkSpeed);
        for (; count > 0; count--)
        {
            // Drawn for each spark, since Slowed takes the kind into account.
            SparkKind kind = DrawKind();
            Vector3 velocity = back * (along * Chance.Range(0.3f, 0.7f)) + up * Chance.Range(0.4f, 2f) + Chance.InsideSphere() * Chance.Range(0.4f, 1.4f);
            Emit(kind, point, Slowed(velocity, kind), severity);
        }
    }
}

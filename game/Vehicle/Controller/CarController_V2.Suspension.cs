/*
 * Carries the car on four rays, one per wheel. ApplySuspension casts them, turns each hit into
 * spring, damper and bump stop force, and counts the wheels that touch and those that push. The
 * anti-roll bars then shift force between the wheels of an axle, and the tyre code takes its
 * contact point and grip from the same strut array, so both need the struts stepped first.
 * Airborne gravity depends on the count of pushing wheels. When a scripted drive ends, FeelGround
 * alone refreshes the contacts.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The four struts: a ray each, with spring, damper and bump stop. Wheels count front left, front right, rear left, rear right.
public sealed partial class CarController_V2
{
    struct Strut
    {
        public Node? Anchor;
        public Vector3 RootLocalPosition;
        public float MeasuredRestDistance;  // 0 where the wheel's art gave no usable measure
        public float CompressionLimit;

        public bool Grounded;
        /// <summary>
        /// Holds a contact only while Grounded is true; a strut without an anchor casts no ray and
        /// keeps its old hit.
        /// </summary>
        public RayHit Hit;
        /// <summary>
        /// Compression is rest distance minus hit distance: positive when pushed in, down to -0.3
        /// at full droop or in the air.
        /// </summary>
        public float Compression, FilteredCompression, Force;
        public float WheelSpeed;
        public Vector3 TyreForce;
    }

    const float rayStartOffset = 0.15f, suspensionDroop = 0.3f, defaultCompressionLimit = 0.06f;
    const float springStiffness = 30000f, springBumpDamping = 1800f, springReboundDamping = 5000f;
    const float maxSpringForce = 20000f, maxStrutForce = 50000f;
    const float suspensionReleaseBumpStopRampSeconds = 0.25f;
    const float frontAntiRollStiffness = 12000f, rearAntiRollStiffness = 10000f, maxAntiRollForce = 6000f;
    const float airborneGravityMultiplier = 1.8f, airborneAttitudeDamping = 2.5f;
    const float maximumSuspensionLaunchSpeed = 1.2f, maximumGroundedPitchRollSpeed = 1.1f;
    const float buriedProbeAbove = 1f, buriedProbeLength = 1.5f, buriedClearance = 0.025f, maximumBuriedLift = 0.2f;

    readonly Strut[] struts = [.. Enumerable.Repeat(new Strut { CompressionLimit = defaultCompressionLimit }, WheelCount)];
    float suspensionReleaseBumpStopBlend = 1f;
    /// <summary>
    /// Wheels whose strut pushes. A wheel can touch the ground and still carry nothing, so this can
    /// be lower than GroundedWheelCount.
    /// </summary>
    int loadedWheelCount;

    public int GroundedWheelCount { get; private set; }

    public bool TryGetWheelGroundContact(int wheelIndex, out Vector3 point, out Vector3 normal)
    {
        bool touches = IsWheel(wheelIndex) && struts[wheelIndex].Grounded && IsSimulated;
        point = touches ? struts[wheelIndex].Hit.Point : Vector3.Zero;
        normal = touches ? struts[wheelIndex].Hit.Normal : Vector3.Up;
        return touches;
    }

    /// <summary>Sets how far each wheel can rise into its arch.</summary>
    public void ConfigureSuspensionCompressionTravel(
        float frontLeftMetres, float frontRightMetres, float rearLeftMetres, float rearRightMetres)
    {
        ReadOnlySpan<float> travel = [frontLeftMetres, frontRightMetres, rearLeftMetres, rearRightMetres];
        for (int i = 0; i < WheelCount; i++)
        {
            struts[i].CompressionLimit = SuspensionTravelMath.ClampCompressionLimit(travel[i]);
            struts[i].FilteredCompression = 0f;
        }
    }

    public int CountGroundedWheels(int firstIndex, int secondIndex) =>
        (struts[firstIndex].Grounded ? 1 : 0) + (struts[secondIndex].Grounded ? 1 : 0);

    // A car's own colliders are never on the ground's layer, so the nearest hit is the answer.
    static bool TryGetGroundHit(Vector3 origin, Vector3 direction, float distance, out RayHit hit) =>
        Physics.Raycast(origin, direction, out hit, distance, groundLayers);

    static bool IsWheel(int index) => index is >= 0 and < WheelCount;

    void ApplySuspension(float dt)
    {
        EnsureRestDistancesMeasured();
        // At a step of 0.02 s the blend rises by 0.08, so the bump stops are back at full strength
        // after 13 steps.
        suspensionReleaseBumpStopBlend =
            ControlsFrozen ? 0f : MoveTowards(suspensionReleaseBumpStopBlend, 1f, dt / suspensionReleaseBumpStopRampSeconds);

        // The springs come loaded with the car's weight, so every car stands at its rest height whatever it weighs.
        Vector3 up = carRigidbody.Rotation.Up;
        // Only gravity along the body's own up counts, so a car on its side or roof gets no
        // preload.
        float weight = MathF.Max(0f, -Vector3.Dot(up, Physics.Gravity)) * carRigidbody.Mass;
        // With 1200 kg and a gravity of 10, each wheel bears 3000 N, which is 0.1 m of spring.
        float preload = MathF.Min(weight / WheelCount / springStiffness, suspensionDroop);

        GroundedWheelCount = loadedWheelCount = 0;
        var loadedNormal = Vector3.Zero;
        for (int i = 0; i < WheelCount; i++)
        {
            StepStrut(i, up, preload, dt);
            if (struts[i].Grounded) GroundedWheelCount++;
            if (struts[i].Force <= 0f) continue;
            loadedWheelCount++;
            loadedNormal += struts[i].Hit.Normal;
        }
        // Without a loaded wheel the normals sum to zero, and the launch speed cap inside does
        // nothing.
        if (!ControlsFrozen) KeepBodyPlanted(loadedNormal.Normalized(), dt);
    }

    void FeelGround(int index, Vector3 up)
    {
        ref var strut = ref struts[index];
        Vector3 origin = GetPhysicsAnchorPosition(index) + up * rayStartOffset;
        float reach = GetSuspensionRestDistance(index) + suspensionDroop;
        strut.Grounded = strut.Anchor != null && TryGetGroundHit(origin, -up, reach, out strut.Hit);
    }

    void StepStrut(int index, Vector3 up, float preload, float dt)
    {
        ref var strut = ref struts[index];
        // Cleared before the early return, so that a wheel in the air leaves no force from the
        // last step behind.
        strut.Force = strut.WheelSpeed = 0f;
        strut.TyreForce = Vector3.Zero;
        FeelGround(index, up);
        strut.Compression = strut.Grounded ? GetSuspensionRestDistance(index) - strut.Hit.Distance : -suspensionDroop;
        strut.FilteredCompression = strut.Grounded && !ControlsFrozen
            ? SuspensionTravelMath.FilterBumpStopCompression(strut.FilteredCompression, strut.Compression, dt)
            : 0f;
        if (!strut.Grounded) return;

        Vector3 anchor = GetPhysicsAnchorPosition(index);
        // Positive while the body moves away from the ground at this wheel, negative while it
        // sinks.
        float extending = Vector3.Dot(up, carRigidbody.VelocityAt(anchor));
        float spring = (preload + strut.Compression) * springStiffness;
        // With a spring force of 3600 N, sinking at 0.5 m/s gives 3600 + 900 = 4500 N, and rising
        // at 0.5 m/s gives 3600 - 2500 = 1100 N.
        float damper = extending * (extending < 0f ? springBumpDamping : springReboundDamping);
        // The lower bound keeps a fast rebound from pulling the car down to the road.
        float sprung = spring > 0f ? Clamp(spring - damper, 0f, maxSpringForce) : 0f;
        float bumpStop = SuspensionTravelMath.CalculateBumpStopForce(strut.FilteredCompression, strut.CompressionLimit, extending);
        strut.Force = MathF.Min(sprung + bumpStop * suspensionReleaseBumpStopBlend, maxStrutForce);
        carRigidbody.AddForceAt(up * strut.Force, anchor);
    }

    /// <summary>Keeps a hard landing from bouncing or tumbling the car.</summary>
    void KeepBodyPlanted(Vector3 loadedContactNormal, float dt)
    {
        // Only the level part of the spin is damped or capped; the turn about the vertical goes
        // back unchanged.
        Vector3 spin = carRigidbody.AngularVelocity;
        Vector3 pitchAndRoll = loadedWheelCount == 0
            ? spin.Flat * MathF.Exp(-airborneAttitudeDamping * dt)
            : spin.Flat.ClampLength(maximumGroundedPitchRollSpeed);
        carRigidbody.AngularVelocity = pitchAndRoll.WithY(spin.Y);

        // Leaving the road at 3 m/s along the normal loses 1.8 and keeps 1.2; speed along the
        // surface stays as it is.
        float excess = Vector3.Dot(carRigidbody.Velocity, loadedContactNormal) - maximumSuspensionLaunchSpeed;
        if (excess > 0f) carRigidbody.Velocity -= loadedContactNormal * excess;
    }

    void ApplyAirborneGravity()
    {
        // Tests for load, not contact, so a wheel that merely brushes the road does not hold this
        // off.
        if (loadedWheelCount == 0) carRigidbody.AddAcceleration(Physics.Gravity * (airborneGravityMultiplier - 1f));
    }

    void ApplyAntiRollBars()
    {
        ApplyAntiRollAxle(0, 1, frontAntiRollStiffness);
        ApplyAntiRollAxle(2, 3, rearAntiRollStiffness);
    }

    void ApplyAntiRollAxle(int leftIndex, int rightIndex, float stiffness)
    {
        ref Strut left = ref struts[leftIndex], right = ref struts[rightIndex];
        if (!left.Grounded || !right.Grounded) return;

        // A left front wheel pressed in 0.05 m further than the right gives 600 N, up on the left
        // and down on the right.
        float force = ClampSigned((left.Compression - right.Compression) * stiffness, maxAntiRollForce);
        Vector3 push = carRigidbody.Rotation.Up * force;
        carRigidbody.AddForceAt(push, GetPhysicsAnchorPosition(leftIndex));
        carRigidbody.AddForceAt(-push, GetPhysicsAnchorPosition(rightIndex));
        // The tyres take their grip from Force, so the shifted load has to be written back here
        // before they are stepped.
        left.Force = MathF.Max(0f, left.Force + force);
        right.Force = MathF.Max(0f, right.Force - force);
    }

    /// <summary>A ray that starts under the road finds nothing to stand on: with three of them down there, lift the car.</summary>
    void RecoverBuriedSuspensionOrigins()
    {
        if (ControlsFrozen) return;
        int free = 0;
        float deepest = 0f;
        for (int i = 0; i < WheelCount; i++)
        {
            float depth = BuriedDepth(i);
            // The count rises only for a wheel that is not buried, and the second one ends the
            // search. A wheel without an anchor has depth 0 and counts as free.
            if (depth <= 0f && ++free == 2) return;
            deepest = MathF.Max(deepest, depth);
        }
        // Lifts at most 0.2 m in one call, so a deeper car comes up over several.
        carRigidbody.Position += Vector3.Up * MathF.Min(deepest, maximumBuriedLift);
        carRigidbody.Velocity = carRigidbody.Velocity.WithY(MathF.Max(0f, carRigidbody.Velocity.Y));
    }

    float BuriedDepth(int index)
    {
        if (struts[index].Anchor == null) return 0f;
        Vector3 anchor = GetPhysicsAnchorPosition(index);
        bool found = TryGetGroundHit(anchor + Vector3.Up * buriedProbeAbove, Vector3.Down, buriedProbeLength, out var hit);
        // With the anchor at height 0 and the ground at 0.2, the depth is 0.2 + 0.025 - 0.15 =
        // 0.075 m. Surfaces steeper than 60 degrees are ignored.
        return found && hit.Normal.Y >= 0.5f ? hit.Point.Y + buriedClearance - (anchor.Y + rayStartOffset) : 0f;
    }

    void ResetBumpStopStateForRelease()
    {
        // The loop goes by reference because a copy of the struct would leave the array unchanged.
        foreach (ref var strut in struts.AsSpan()) strut.FilteredCompression = 0f;
        suspensionReleaseBumpStopBlend = 0f;
    }
}

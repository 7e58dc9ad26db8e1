/*
 * Finds where each strut is fixed to the body and how long it is at rest, and derives from that
 * how high to draw the wheels and how high to place the car. Anchors are resolved first, because
 * measuring and probing both start from their cached positions in the root's space. Lengths are
 * then measured once and kept until ForgetSuspensionMeasurement clears the flag. StandOn runs this
 * whole path for a car being placed, and BuildRideHeightReport prints the figures behind it.
 */
using System.Text;
using Vantor.Car;
using Vantor.Car.Look;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// Where the struts stand and how long they are: measured once from the wheels' art, so that every tyre just touches the road.
public sealed partial class CarController_V2
{
    /// <summary>
    /// The length for a strut without a usable measurement.
    /// </summary>
    const float suspensionRestDistance = 0.53f;
    /// <summary>
    /// A drop from anchor to tyre bottom outside this range is not believed.
    /// </summary>
    const float minimumMeasuredTyreDrop = 0.15f, maximumMeasuredTyreDrop = 0.6f;
    const float maximumPlacementClearance = 1.5f;

    public static readonly IReadOnlyList<string> WheelPaths =
        ["Car/Wheels/FrontLeft", "Car/Wheels/FrontRight", "Car/Wheels/RearLeft", "Car/Wheels/RearRight"];

    /// <summary>
    /// Nodes set here take precedence; the empty ones are looked up by WheelPaths.
    /// </summary>
    [Authored] Node? frontLeft, frontRight, rearLeft, rearRight;

    bool suspensionRestDistancesMeasured;

    /// <summary>
    /// A measured length of 0 means that there is none.
    /// </summary>
    public float GetSuspensionRestDistance(int wheelIndex) =>
        struts[wheelIndex].MeasuredRestDistance > 0f ? struts[wheelIndex].MeasuredRestDistance : suspensionRestDistance;

    /// <summary>How far above its rest position a wheel is to be drawn, in metres.</summary>
    public float GetWheelVisualOffset(int wheelIndex)
    {
        if (ScriptedPoseActive) return SampleGroundedWheelVisualOffset(wheelIndex);
        if (!IsWheel(wheelIndex) || !IsSimulated) return 0f;
        // A wheel in the air hangs at full droop.
        return struts[wheelIndex].Grounded ? VisualOffset(wheelIndex, struts[wheelIndex].Hit) : -suspensionDroop;
    }

    /// <summary>The same from a fresh probe, for a car that is moved by hand.</summary>
    public float SampleGroundedWheelVisualOffset(int wheelIndex)
    {
        if (!IsWheel(wheelIndex)) return 0f;
        EnsureAnchorsResolved();
        if (struts[wheelIndex].Anchor == null) return 0f;

        EnsureRestDistancesMeasured();
        // The ray starts above the anchor by the same offset that a measured rest distance
        // includes, so hit distance and rest distance compare directly. The reach adds the droop,
        // to find ground that only a hanging wheel would touch.
        Vector3 origin = GetPhysicsAnchorPosition(wheelIndex) + Node.Up * rayStartOffset;
        float reach = GetSuspensionRestDistance(wheelIndex) + suspensionDroop;
        return TryGetGroundHit(origin, -Node.Up, reach, out var hit) ? VisualOffset(wheelIndex, hit) : -suspensionDroop;
    }

    /// <summary>How far the body must rise from where it is for its struts to meet a surface at their rest lengths.</summary>
    public float CalculateSuspensionClearance(Vector3 surfacePoint, Vector3 surfaceUp)
    {
        Vector3 normal = surfaceUp.NormalizedOr(Vector3.Up);
        float sum = 0f;
        int count = 0;
        for (int i = 0; i < WheelCount; i++)
        {
            if (struts[i].Anchor == null) continue;
            // With a rest length of 0.50, a start offset of 0.10 and the anchor 0.30 above the
            // surface, the body must rise 0.10. The result is negative when the body stands too
            // high.
            sum += GetSuspensionRestDistance(i) - Vector3.Dot(normal, GetPhysicsAnchorPosition(i) - surfacePoint) - rayStartOffset;
            count++;
        }
        // The mean over the struts that have an anchor; with none, the fallback length stands in.
        return count == 0 ? suspensionRestDistance : sum / count;
    }

    /// <summary>For tuning a car whose wheels float or sink.</summary>
    public string BuildRideHeightReport()
    {
        EnsureRestDistancesMeasured();
        var report = new StringBuilder($"[Ride] {Node.Name}  grounded={GroundedWheelCount}/4  rootY={Node.Position.Y:0.000}\n");
        for (int i = 0; i < WheelCount; i++) report.Append($"  {WheelName(i)}: {DescribeStrut(i)}\n");
        foreach (var box in SolidBoxes())
        {
            // Goes through world space into the root's space, so that boxes on different nodes can
            // be compared in height.
            Vector3 bottom = Node.PointToLocal(box.Node.PointToWorld(box.Center + Vector3.Down * (box.Size.Y * 0.5f)));
            report.Append($"  box '{box.Node.Name}' bottom rootY={bottom.Y:0.000}\n");
        }
        return report.ToString();
    }

    string DescribeStrut(int index)
    {
        ref var strut = ref struts[index];
        if (strut.Anchor == null) return "NO ANCHOR";

        Vector3 up = Node.Up;
        // Taken from the drawn anchor, which moves with the wheel. The slip printed below is its
        // distance from the strut's fixed point.
        float anchorHeight = Vector3.Dot(up, strut.Anchor.Position);
        float visibleBottom = WheelController.MeasureArtBottom(strut.Anchor, up, visibleOnly: true);
        string text = $"rest={GetSuspensionRestDistance(index):0.000}{(strut.MeasuredRestDistance > 0f ? "(measured)" : "(FALLBACK)")}"
            + $" anchorSlip={Signed(anchorHeight - Vector3.Dot(up, GetPhysicsAnchorPosition(index)))} visibleDrop={Drop(visibleBottom)}"
            + $" allDrop={Drop(WheelController.MeasureArtBottom(strut.Anchor, up, visibleOnly: false))}";
        if (!strut.Grounded) return text + " AIRBORNE";

        text += $" hit={strut.Hit.Distance:0.000} compression={Signed(strut.Compression)}";
        // A positive gap is a tyre floating above the hit point, a negative one a tyre sunk into
        // it. Without a finite art bottom there is no gap to print.
        return float.IsFinite(visibleBottom) ? $"{text} TYRE GAP={Signed(visibleBottom - Vector3.Dot(up, strut.Hit.Point))}" : text;

        string Drop(float bottom) => float.IsFinite(bottom) ? (anchorHeight - bottom).ToString("0.000") : "none";
        static string Signed(float metres) => metres.ToString("+0.000;-0.000");
    }

    /// <summary>
    /// A rest distance of 0.50 and a hit at 0.45 lift the wheel by 0.05, before the limits of
    /// travel are applied.
    /// </summary>
    float VisualOffset(int index, in RayHit hit) =>
        SuspensionTravelMath.ClampVisualOffset(
            GetSuspensionRestDistance(index) - hit.Distance, struts[index].CompressionLimit, suspensionDroop);

    /// <summary>
    /// Within a physics step the simulated body's own pose counts, not the node's. That pose is
    /// only a position and a rotation, so the node's scale is applied by hand.
    /// </summary>
    Vector3 GetPhysicsAnchorPosition(int wheelIndex) => Time.InPhysicsStep && IsSimulated
        ? carRigidbody.Position + carRigidbody.Rotation * (struts[wheelIndex].RootLocalPosition * Node.Scale)
        : Node.PointToWorld(struts[wheelIndex].RootLocalPosition);

    void EnsureAnchorsResolved()
    {
        // The front left anchor stands for all four.
        if (struts[0].Anchor != null) return;
        ResolveSuspensionAnchors();
        CachePhysicsAnchorPositions();
    }

    void ResolveSuspensionAnchors()
    {
        struts[0].Anchor = frontLeft ??= Node.Find(WheelPaths[0]);
        struts[1].Anchor = frontRight ??= Node.Find(WheelPaths[1]);
        struts[2].Anchor = rearLeft ??= Node.Find(WheelPaths[2]);
        struts[3].Anchor = rearRight ??= Node.Find(WheelPaths[3]);
    }

    // Kept, because the anchors themselves go on to bounce with the drawn wheels.
    void CachePhysicsAnchorPositions()
    {
        // A strut without an anchor gets zero, which is no real position; check the anchor before
        // using it.
        foreach (ref var strut in struts.AsSpan())
            strut.RootLocalPosition = strut.Anchor == null ? Vector3.Zero : Node.PointToLocal(strut.Anchor.Position);
    }

    void EnsureRestDistancesMeasured()
    {
        // While the node is inactive nothing is measured and the flag stays down, so a later call
        // tries again.
        if (!suspensionRestDistancesMeasured && Node.IsActiveInTree) MeasureSuspensionRestDistances();
    }

    void MeasureSuspensionRestDistances()
    {
        suspensionRestDistancesMeasured = true;
        // Brings the wheels to rest before they are measured, or their present bounce would end up
        // in the rest length.
        Node.Get<CarVisuals>()?.SnapWheelAnchorsToRest();
        var stance = Node.Get<CarVisualStanceState>();
        Vector3 up = Node.Up;
        for (int i = 0; i < WheelCount; i++)
        {
            ref var strut = ref struts[i];
            if (strut.Anchor == null) continue;
            // Without a stance, or without an answer from it, the visible art is measured as it
            // stands.
            float bottom = stance?.MeasureWheelArtNeutral(strut.Anchor.Get<WheelController>(), up, visibleOnly: true, highest: false)
                ?? WheelController.MeasureArtBottom(strut.Anchor, up, visibleOnly: true);

            // From where the strut stands: a stance has moved the wheel itself.
            float drop = Vector3.Dot(up, GetPhysicsAnchorPosition(i)) - bottom;
            // The range applies to the bare drop, before the offset is added. A drop of 0.34 is
            // kept; one of 0.70, or an infinite one, stores 0 and so selects the fallback.
            strut.MeasuredRestDistance = drop is >= minimumMeasuredTyreDrop and <= maximumMeasuredTyreDrop ? drop + rayStartOffset : 0f;
        }
    }

    /// <summary>Where the root belongs for the car to stand on a surface point with this rotation.</summary>
    Vector3 StandOn(Vector3 surfacePoint, Quaternion rotation)
    {
        EnsureAnchorsResolved();
        // Moves the car for real, since the clearance is computed from where the anchors then are.
        // The car is left on the bare surface point, and the caller has to apply the returned
        // position.
        MoveBodyAndNode(surfacePoint, rotation);
        EnsureRestDistancesMeasured();
        // Never places the root below the surface point, nor more than 1.5 above it.
        return surfacePoint + rotation.Up * Clamp(CalculateSuspensionClearance(surfacePoint, rotation.Up), 0f, maximumPlacementClearance);
    }
}

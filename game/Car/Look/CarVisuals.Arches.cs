/*
 * Limits how far a car's body may sway towards its wheels and the road. ConfigureWheelArchTravel
 * measures the car at rest and stores arch points, clearances and fender sizes per wheel, and
 * PoseClearOfArches checks a wanted body pose against them. Overrun is the common measure:
 * SafeBlend searches for the share of the sway whose overrun the lift can absorb, and a damped
 * lift makes up for what remains. Until all wheels have been measured, the sway is not cut down.
 */
using Vantor.Vehicle;

namespace Vantor.Car.Look;

// Keeps the swaying body off its tyres and off the road: first by lifting it a little, then by letting it sway less.
public sealed partial class CarVisuals
{
    const float maximumBodyPoseLift = 0.06f, wheelArchTolerance = 0.0001f, RoadMargin = 0.002f;    // m
    const float bodyPoseLiftRiseTime = 0.03f, bodyPoseLiftSettleTime = 0.15f;                       // s
    const int wheelArchSolveIterations = 12;
    const float FenderGap = 0.004f, MostTuckedOffset = 0.05f;    // m

    static readonly ShaderId FenderId = "_Fender";

    Damped bodyPoseLift;
    /// <summary>
    /// Infinity means that the road sets no limit.
    /// </summary>
    float stanceGroundClearance = float.PositiveInfinity;
    Vector3? floorPointInBody;
    bool wheelArchEnvelopeReady;

    /// <summary>
    /// A clearance of 0.05 leaves 0.048, one of 0.001 leaves 0, and infinity stays infinite.
    /// </summary>
    float RoomAboveRoad => Math.Max(stanceGroundClearance - RoadMargin, 0);

    public void SetStanceGroundClearance(float metres, bool measured) =>
        stanceGroundClearance = measured && float.IsFinite(metres) ? Math.Max(metres, 0) : float.PositiveInfinity;

    /// <summary>
    /// Safe does not mean free of contact: an overrun of up to 6 cm passes, because the lift can
    /// make up for it.
    /// </summary>
    public bool IsWheelArchPoseSafe(Vector3 localPosition, Quaternion localRotation) =>
        Overrun(localPosition, localRotation) <= maximumBodyPoseLift + wheelArchTolerance;

    /// <summary>Measures how far each wheel can rise into its arch, and gives the struts that much travel.</summary>
    public void ConfigureWheelArchTravel()
    {
        // Cleared first, so that an early return leaves the limits off instead of working with
        // half-measured wheels.
        wheelArchEnvelopeReady = false;
        if (Car == null || BodyTransform is not { } body || !restPoseCaptured || !Node.TryGet(out CarWheelFitment? fitment)) return;

        floorPointInBody = body.Get<BoxCollider>() is { } box ? box.Center + Vector3.Down * (box.Size.Y / 2) : null;
        for (int i = 0; i < WheelCount; i++)
        {
            if (!TryMeasureArch(i, body, fitment)) return;
        }
        wheelArchEnvelopeReady = true;
        TuckWheels();

        // Unequal travel would rock the car at speed, and more than it has room for would sink it into the road.
        float travel = Math.Min(wheels.Min(wheel => wheel.ArchClearance), RoomAboveRoad);
        // Clearances of 0.07, 0.08, 0.05 and 0.06 with 0.043 of room above the road give all four
        // wheels 0.043.
        car.ConfigureSuspensionCompressionTravel(travel, travel, travel, travel);
    }

    bool TryMeasureArch(int index, Node body, CarWheelFitment fitment)
    {
        if (WheelAt(index) is not { } wheel) return false;
        Vector3 up = Node.Up, arch = Node.PointToWorld(fitment.GetArchReferenceRootLocal(car, wheel));
        float top = Node.Get<CarVisualStanceState>()?.MeasureWheelArtNeutral(wheel, up, visibleOnly: true, highest: true)
            ?? WheelController.MeasureArtTop(wheel.Anchor, up, visibleOnly: true);
        if (float.IsNegativeInfinity(top)) return false;

        float scale = Math.Max(Vector3.Dot(up, Node.VectorToWorld(Vector3.Up)), 0.0001f);
        float tuck = scale * fitment.GetTuckAllowance(IsFront(index));
        wheels[index].Radius = top - Vector3.Dot(up, wheel.Anchor.Position);
        // Kept in the body's own space so that Overrun can carry it along with a pose. The body
        // has to be at rest here, since Overrun compares with the rest pose.
        wheels[index].ArchPointInBody = body.PointToLocal(arch);
        wheels[index].ArchClearance = SuspensionTravelMath.ClampCompressionLimit(Vector3.Dot(up, arch) + tuck - top);
        wheels[index].Travel = default;
        MeasureFender(index, wheel, scale * fitment.GetMaxRadius(IsFront(index)));
        return true;
    }

    void MeasureFender(int index, WheelController wheel, float archRadius)
    {
        var rim = WheelVisualApplicator.FindVisualTarget(wheel.Anchor).Get<MeshRenderer>();
        wheels[index].TuckedArt = [.. wheel.Anchor.FindAllInChildren<MeshRenderer>().Where(art =>
            art == rim || (WheelVisualApplicator.IsTireObject(art.Node) && art.Node.Name != WheelController.DistantArtName))];

        // A wheel that stands out of the body has no fender over it.
        float outwards = 0;
        if (Node.Get<CarVisualStanceState>()?.TryGetWheelPose(wheel, out Vector3 modelled, out _, out _, out _) == true)
            outwards = Math.Abs(wheel.Anchor.LocalPosition.X) - Math.Abs(modelled.X);
        wheels[index].ArchRadius = archRadius;
        // Up to 0.05 outwards the result is just short of the arch: 0.36 gives 0.356. At 0.08
        // outwards it grows by 2 * 0.03 to 0.416.
        wheels[index].FenderRadius = archRadius - FenderGap + 2 * Math.Max(outwards - MostTuckedOffset, 0);
    }

    /// <summary>Tells the wheels where their fenders are, or those of a lowered car would show through the paint.</summary>
    void TuckWheels()
    {
        if (!wheelArchEnvelopeReady || BodyTransform is not { } body) return;
        for (int i = 0; i < WheelCount; i++)
        {
            if (WheelAt(i)?.Anchor is not { } anchor) continue;
            ref var wheel = ref wheels[i];
            float top = Vector3.Dot(Node.Up, body.PointToWorld(wheel.ArchPointInBody) - anchor.Position);
            // Holds the height of the arch circle's centre above the hub, the fender radius, and
            // how far the art's right axis points upwards. An arch 0.38 above the hub with a
            // radius of 0.36 has its centre at 0.02.
            foreach (var art in wheel.TuckedArt)
                art.Block.Set(FenderId, new Vector3(top - wheel.ArchRadius, wheel.FenderRadius, Vector3.Dot(Node.Up, art.Node.Right)));
        }
    }

    void PoseClearOfArches(Node body, Vector3 wantedPosition, Quaternion wantedRotation, float dt)
    {
        var (position, rotation) = BlendFromRest(wantedPosition, wantedRotation, SafeBlend(wantedPosition, wantedRotation));
        float overrun = wheelArchEnvelopeReady ? Overrun(position, rotation) : 0;
        // Without a usable step the lift keeps its value, and the pose is still set.
        if (IsUsableStep(dt))
        {
            float lift = float.IsFinite(overrun) ? Maths.Clamp(overrun, 0, maximumBodyPoseLift) : 0;
            // Rising is much quicker than settling, as a late rise would let a tyre through while
            // a late fall does no harm to the clearance.
            bodyPoseLift.Toward(lift, bodyPoseLiftRiseTime, bodyPoseLiftSettleTime, dt);
            bodyPoseLift.Value = Maths.Clamp(bodyPoseLift.Value, 0, maximumBodyPoseLift);
        }
        Vector3 raise = Node.Up * bodyPoseLift.Value;
        body.SetLocalPose(position + (body.Parent?.VectorToLocal(raise) ?? raise), rotation);
    }

    /// <summary>The largest share of a pose that the lift can still make room for.</summary>
    float SafeBlend(Vector3 position, Quaternion rotation)
    {
        if (!wheelArchEnvelopeReady || IsWheelArchPoseSafe(position, rotation)) return 1;
        float safe = 0, tooMuch = 1;
        // Twelve halvings narrow the share down to 1/4096. If the limit is 0.3, then 0.5 fails,
        // 0.25 passes, 0.375 fails, and so on. The search relies on the overrun growing with the
        // share.
        for (int i = 0; i < wheelArchSolveIterations; i++)
        {
            float middle = (safe + tooMuch) / 2;
            var blended = BlendFromRest(position, rotation, middle);
            (IsWheelArchPoseSafe(blended.Position, blended.Rotation) ? ref safe : ref tooMuch) = middle;
        }
        // The lower bound has passed the test or is 0, the rest pose.
        return safe;
    }

    (Vector3 Position, Quaternion Rotation) BlendFromRest(Vector3 position, Quaternion rotation, float blend) =>
        (Vector3.Lerp(bodyRestLocalPosition, position, blend), Turn.SlerpUnclamped(bodyRestLocalRotation, rotation, blend));

    /// <summary>The most metres by which a pose of the body pushes an arch into its wheel, or the floor into the road.</summary>
    float Overrun(Vector3 position, Quaternion rotation)
    {
        // A pose that is not finite counts as unsafe, while a missing body has nothing to hit.
        if (!position.IsFinite() || !rotation.IsFinite()) return float.PositiveInfinity;
        if (BodyTransform is not { } body) return float.NegativeInfinity;

        Vector3 up = Node.Up;
        float worst = floorPointInBody is { } floor ? -RiseOf(floor) - RoomAboveRoad : float.NegativeInfinity;
        for (int i = 0; i < WheelCount; i++)
        {
            if (WheelAt(i)?.Anchor is not { } anchor) continue;
            float travel = HeightOf(anchor.LocalPosition - wheels[i].RestPosition, anchor.Parent);
            // A wheel that rose 0.05 under an arch that came down 0.02, with 0.04 of clearance,
            // overruns by 0.03. A negative result is room to spare.
            worst = Math.Max(worst, travel - RiseOf(wheels[i].ArchPointInBody) - wheels[i].ArchClearance);
        }
        return worst;

        float HeightOf(Vector3 shift, Node? space) => Vector3.Dot(up, space?.VectorToWorld(shift) ?? shift);

        float RiseOf(Vector3 pointInBody)
        {
            // Comparing the point in both poses catches the rise that comes from rotation as well
            // as from movement.
            Vector3 arm = pointInBody * body.LocalScale;
            return HeightOf(position + rotation * arm - bodyRestLocalPosition - bodyRestLocalRotation * arm, body.Parent);
        }
    }
}

/*
 * Translates between the car's rigidbody and the contact solver's plan view.
 * TryCaptureCollisionBody predicts the motion that integration would give and stores the terms it
 * used; ApplyCollisionSolution works back from the solved motion with those same terms, so both
 * must run in one step, in that order. ReceiveCollisionReport then keeps the wall result until
 * ConsumeCollisionReport takes it, and turns a touch by another car into rub values and the CarHit
 * event. Beside this, a push records how far it turned the travel, and CollisionHeldTravelForward
 * turns it back by an angle that fades.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The car's side of the contact world: it says where it is about to go, takes the correction, and hears what it touched.
public sealed partial class CarController_V2
{
    /// <summary>What the integration will still do to the body in this step.</summary>
    readonly record struct CollisionCommitTerms(
        Vector3 PlanarAccumulatedForce, float LinearDampingFactor, float AngularDampingFactor, Vector3 AngularVelocity,
        Vector3 TorqueDeltaOmega);

    readonly record struct PendingCollisionReport(
        bool HasWallSample, bool WallPushed, Vector3 WallPoint, Vector3 WallNormal, Vector3 VelocityBefore, Vector3 VelocityAfter);

    const float collisionHeadingHoldMax = 30f, collisionHeadingHoldMinimumSpeed = 3f, collisionHeadingHoldRelease = 4f;
    const float wallLeavingSpeed = 0.25f, wallLeavingTurnRate = 0.1f;
    const float carContactHoldSeconds = 0.08f, carContactMistakePush = 0.5f, lightestCarRub = 0.2f, fullCarRubPush = 1.5f;
    const float carHitGrazePush = 0.25f, carHitSlamPush = 4f, carHitRearmSeconds = 0.4f, carHitHarderBy = 0.3f;

    CollisionCommitTerms collisionCommitTerms;
    PendingCollisionReport pendingCollisionReport;
    float acceptedWallGap = float.PositiveInfinity;
    int acceptedWallGapStep;
    float collisionHeadingHold;
    bool collisionTurnedTravel;
    float carContactHoldTimer, carContactClearTime, lastCarHit = float.NegativeInfinity;

    /// <summary>Cars touch others of their own group; those of group 0 touch none.</summary>
    public int CollisionPeerGroup { get; set; }
    public WallSample[] CollisionWalls { get; } = new WallSample[CarCollisionSolver.ProbeCount];
    public bool HasActiveCarContact => carContactHoldTimer > 0f;

    /// <summary>Once for each strike by another car, with its severity from 0 to 1. A long rub is one, unless it turns into a harder one.</summary>
    public event Action<float> CarHit;

    public float CarRub01 { get; private set; }

    /// <summary>1 when the other car is on the right, -1 on the left.</summary>
    public float CarRubSide { get; private set; }

    /// <summary>0 door to door, 1 bumper to bumper.</summary>
    public float CarRubLongitudinal01 { get; private set; }
    public bool CarRubAtFront { get; private set; }

    internal bool TryCaptureCollisionBody(float dt, out CollisionBody body)
    {
        body = default;
        if (!IsSimulated || ControlsFrozen || BodyBox == null) return false;
        Vector2 forward = carRigidbody.Rotation.Forward.XZ;
        // Below a horizontal length of 0.2 the nose points almost straight up or down, and its yaw
        // would be meaningless.
        if (forward.LengthSquared() < 0.04f) return false;

        forward = Vector2.Normalize(forward);
        Vector3 centre = carRigidbody.WorldCenterOfMass;
        GetWallBox(carRigidbody.Position, out var boxCentre, out var halfExtents, out _);
        Vector2 hull = (boxCentre - centre).XZ;
        PredictIntegration(dt, out body.Velocity, out body.YawRate);
        body.Com = centre.XZ;
        body.Height = centre.Y;
        body.Yaw = MathF.Atan2(forward.Y, forward.X);
        body.HullOffset = new(Vector2.Dot(hull, forward), Vector2.Dot(hull, forward.Perpendicular));
        body.PivotBack = RearAxleDistanceBehind(centre, forward);
        (body.HalfLength, body.HalfWidth) = (halfExtents.Z, halfExtents.X);
        body.PeerGroup = CollisionPeerGroup;
        // StepIndex has already moved on for this step, so a gap accepted in step 41 counts in
        // step 42 alone. A car that missed a step, or has no finite gap, passes NaN instead.
        bool gapIsFresh = acceptedWallGapStep + 1 == CarCollisionWorld.StepIndex && float.IsFinite(acceptedWallGap);
        body.StartWallGap = gapIsFresh ? acceptedWallGap : float.NaN;
        // Comes last because the probes are worked out from the centre, yaw, size and velocity set
        // above. Without a road frame HasWalls stays false.
        if (hasRoadBoundaryFrame) CaptureRoadWalls(dt, ref body);
        return true;
    }

    void PredictIntegration(float dt, out Vector2 velocity, out float yawRate)
    {
        // A damping of 0.5 over 0.02 s gives a factor of 0.99. A product of 1 or more gives 0,
        // which ApplyCollisionSolution must not divide by.
        var terms = collisionCommitTerms = new(
            carRigidbody.GatheredForce.Flat,
            1f - MathF.Min(carRigidbody.LinearDamping * dt, 1f), 1f - MathF.Min(carRigidbody.AngularDamping * dt, 1f),
            carRigidbody.AngularVelocity, carRigidbody.AngularAccelerationOf(carRigidbody.GatheredTorque) * dt);
        velocity = terms.LinearDampingFactor * (carRigidbody.Velocity + terms.PlanarAccumulatedForce / carRigidbody.Mass * dt).XZ;
        // The spin is damped first and then limited as a whole vector, so a strong roll or pitch
        // also takes away yaw. The minus turns the world's yaw sense into the solver's.
        yawRate =
            -(terms.AngularDampingFactor * (terms.AngularVelocity + terms.TorqueDeltaOmega)).ClampLength(carRigidbody.MaxAngularSpeed).Y;
    }

    float RearAxleDistanceBehind(Vector3 com, Vector2 forward) =>
        MathF.Max(0f, Vector2.Dot((com - (GetPhysicsAnchorPosition(2) + GetPhysicsAnchorPosition(3)) * 0.5f).XZ, forward));

    /// <summary>Samples the walls beside each probe where it will be at the end of the step.</summary>
    void CaptureRoadWalls(float dt, ref CollisionBody body)
    {
        var hull = new CarCollisionSolver.Hull(body, body.YawRate * dt);
        Vector2 fromRoadPoint = body.Velocity * dt - roadNearestPoint.XZ;
        for (int k = 0; k < CollisionWalls.Length; k++)
        {
            float distance = RoadDistance + Vector2.Dot(hull[k] + fromRoadPoint, roadRight.XZ.Perpendicular);
            // Where the road cannot be sampled, the probe falls back to the frame at the car
            // itself, distance included, so that point, direction and wall lines still belong
            // together.
            if (!road.GetPointAtDistance(distance, out var point, out _, out var right) || !point.IsFinite() || !right.IsFinite())
                (distance, point, right) = (RoadDistance, roadNearestPoint, roadRight);
            // Offsets count to the right, hence the minus: walls 5 m to either side give -5 and 5,
            // and a probe at 5.2 is 0.2 m too far.
            CollisionWalls[k] = new(point.XZ, FlattenDirection(right, roadRight).XZ, -WallLine(distance, -1f), WallLine(distance, 1f));
        }
        body.HasWalls = true;
        body.RoadRightNow = roadRight.XZ;
    }

    /// <summary>Leaves the body so that the integration, with its damping and its limit, comes out at the solved motion.</summary>
    internal void ApplyCollisionSolution(in CollisionBody solved)
    {
        var terms = collisionCommitTerms;
        if (solved.LinearChanged && terms.LinearDampingFactor > 0f)
        {
            // The solved velocity already contains the planar force, so that force is cancelled
            // and the damping divided out: for a solved 9.9 m/s and a factor of 0.99 the body gets
            // 10. The vertical speed stays as it was, because the solver works in plan.
            carRigidbody.AddForce(-terms.PlanarAccumulatedForce);
            carRigidbody.Velocity = (solved.SolvedVelocity / terms.LinearDampingFactor).AtHeight(carRigidbody.Velocity.Y);
        }
        if (solved.YawChanged && terms.AngularDampingFactor > 0f)
        {
            float yaw = -solved.SolvedYawRate, limit = carRigidbody.MaxAngularSpeed;
            float tilt = terms.AngularDampingFactor * (terms.AngularVelocity + terms.TorqueDeltaOmega).Flat.Length();
            // The limit shortens the whole spin vector, so the yaw is raised to come out right
            // after that. With limit 5, tilt 4 and yaw 4 it becomes 4 * 4 / 3 = 5.33; the vector
            // is then 6.67 long, and scaling it by 0.75 gives 4 again. The root needs a yaw below
            // the limit.
            if (Square(tilt) + Square(yaw) > Square(limit) && MathF.Abs(yaw) < limit) yaw *= tilt / MathF.Sqrt(Square(limit) - Square(yaw));
            // The torque's share is taken off, since the integration adds it again before damping.
            carRigidbody.AngularVelocity = terms.AngularVelocity.WithY(yaw / terms.AngularDampingFactor - terms.TorqueDeltaOmega.Y);
        }
        HoldCollisionHeading(solved);
        wallDiagnostics?.RecordOutput(carRigidbody);
    }

    /// <summary>
    /// A push turns the velocity, and the steering would take that for the driver's new course. Remember the old one a while.
    /// </summary>
    void HoldCollisionHeading(in CollisionBody solved)
    {
        bool moving = MathF.Min(solved.InputVelocity.Length(), solved.SolvedVelocity.Length()) >= collisionHeadingHoldMinimumSpeed;
        float turn = solved.LinearChanged && moving
            ? YawBetween(solved.SolvedVelocity.AtHeight(0f), solved.InputVelocity.AtHeight(0f))
            : 0f;
        collisionTurnedTravel = MathF.Abs(turn) >= 0.01f;
        if (!collisionTurnedTravel) return;

        // Pushes the same way do not add up: held 5 and turned 8 gives 8. An opposite push is
        // taken off the hold: 5 and -3 gives 2. With nothing held, both branches give the turn
        // itself.
        float hold = Sign(turn) == Sign(collisionHeadingHold)
            ? MathF.MaxMagnitude(turn, collisionHeadingHold)
            : turn + collisionHeadingHold;
        collisionHeadingHold = ClampSigned(hold, collisionHeadingHoldMax);
    }

    Vector3 CollisionHeldTravelForward(Vector3 travelForward, float planarSpeed, float dt)
    {
        // The hold fades only if no push has turned the travel since the last call; after a
        // quarter of a second about 37 % is left.
        if (!collisionTurnedTravel) collisionHeadingHold *= MathF.Exp(-collisionHeadingHoldRelease * dt);
        if (planarSpeed < collisionHeadingHoldMinimumSpeed || MathF.Abs(collisionHeadingHold) < 0.05f) collisionHeadingHold = 0f;
        collisionTurnedTravel = false;
        return collisionHeadingHold == 0f ? travelForward : Turn.AboutUp(collisionHeadingHold) * travelForward;
    }

    internal void ReceiveCollisionReport(in CollisionBody solved, CarController_V2? contactCar)
    {
        // Being within EngageMargin also counts as contact, so a car that slides along a wall
        // without needing a push still reports one.
        bool atWall = solved.WallPushed || (solved.WallGap < CollisionSettings.EngageMargin && !IsLeavingWall(solved));
        acceptedWallGap = solved.WallGap;
        acceptedWallGapStep = CarCollisionWorld.StepIndex;
        pendingCollisionReport = new(
            atWall && solved.WallNormal.LengthSquared() > 0.5f, solved.WallPushed, solved.WallPoint.AtHeight(BodyMidHeight()),
            solved.WallNormal.AtHeight(0f), solved.InputVelocity.AtHeight(0f), solved.SolvedVelocity.AtHeight(0f));
        if (contactCar != null) FeelCarContact(solved, contactCar);
    }

    // Where sparks belong: the centre of mass of a car that stands on its root lies under the road.
    float BodyMidHeight()
    {
        GetWallBox(carRigidbody.Position, out var centre, out _, out _);
        return centre.Y;
    }

    static bool IsLeavingWall(in CollisionBody solved)
    {
        float departing = Vector2.Dot(solved.WallNormal, solved.SolvedVelocity);
        // The normal points away from the wall. Above 0.25 m/s the travel decides; below that the
        // spin does: with the wall on the right the normal runs along left, and a positive yaw
        // rate swings the nose away.
        if (MathF.Abs(departing) > wallLeavingSpeed) return departing > 0f;
        CarCollisionSolver.Heading(solved.Yaw, out _, out var left);
        return solved.SolvedYawRate * Vector2.Dot(solved.WallNormal, left) > wallLeavingTurnRate;
    }

    void FeelCarContact(in CollisionBody solved, CarController_V2 other)
    {
        if (solved.ContactImpulse > carContactMistakePush) mistakeRecovery01 = 0f;
        Vector3 towardsOther = other.carRigidbody.WorldCenterOfMass - carRigidbody.WorldCenterOfMass, forward = BodyForward;
        CarRubAtFront = Vector3.Dot(towardsOther, forward) > 0f;
        CarRubSide = Sign(Vector3.Dot(towardsOther, RightOf(forward)));
        CarRubLongitudinal01 = MathF.Abs(Vector2.Dot(forward.XZ, solved.ContactNormal));
        CarRub01 = Lerp(lightestCarRub, 1f, solved.ContactImpulse / fullCarRubPush);
        carContactHoldTimer = carContactHoldSeconds;
        carContactClearTime = 0f;
        RaiseCarHit(solved.ContactImpulse);
    }

    void RaiseCarHit(float push)
    {
        // A push of 1 gives (1 - 0.25) / 3.75 = 0.2. During the same contact the next hit then
        // needs a severity of 0.5, a push of about 2.13.
        float severity = InverseLerp(carHitGrazePush, carHitSlamPush, push);
        if (severity <= 0f || severity < lastCarHit + carHitHarderBy) return;
        lastCarHit = severity;
        CarHit.Raise(severity);
    }

    void CountDownCarContact(float dt)
    {
        // The short hold bridges steps without contact, so the rub does not flicker. The hit
        // memory lasts longer: after 0.4 s without a touch the next strike counts as new.
        carContactHoldTimer = MathF.Max(0f, carContactHoldTimer - dt);
        if (!HasActiveCarContact) CarRub01 = 0f;
        carContactClearTime += dt;
        if (carContactClearTime >= carHitRearmSeconds) lastCarHit = float.NegativeInfinity;
    }

    void ConsumeCollisionReport(float deltaTime)
    {
        wallDiagnostics?.RecordWallInput(carRigidbody);
        var report = pendingCollisionReport;
        // Cleared as it is taken, so a step without a new report sees no wall and
        // WallTouchedThisStep falls back to false.
        pendingCollisionReport = default;
        if (report.HasWallSample) RecordWallContactSample(report.WallPoint, report.WallNormal);
        WallTouchedThisStep = report.WallPushed;
        UpdateWallContactTelemetry(report.VelocityBefore, report.VelocityAfter);
        RaiseWallStrike(deltaTime);
    }

    void ResetCollisionHeadingHold()
    {
        collisionHeadingHold = 0f;
        collisionTurnedTravel = false;
    }

    /// <summary>What the car touched where it was says nothing about where it has been put.</summary>
    void ForgetCollisionReport()
    {
        pendingCollisionReport = default;
        // Infinity fails the freshness test in TryCaptureCollisionBody, so the next capture passes
        // NaN.
        acceptedWallGap = float.PositiveInfinity;
    }
}

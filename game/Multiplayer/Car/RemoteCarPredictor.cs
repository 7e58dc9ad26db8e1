/*
 * Predicts the other car's pose from the newest snapshot and its age. Accept either places the car
 * outright, for the first snapshot or a teleport, or lets Follow update the smoothed rates.
 * Predict blends the car's own turning motion into motion along the road as the snapshot ages. The
 * jump that a new snapshot causes is kept as an error, which Render adds to the pose and shrinks.
 * Bind should come before the first Accept, since Place looks up the road distance, and the times
 * passed in must share the snapshots' clock.
 */
using Vantor.Track;

namespace Vantor.Multiplayer;

/// <summary>
/// Turns the other player's snapshots, which come late, in the wrong order or not at all, into a smooth pose for every frame.
/// For the first moments it continues the car's own motion, then it follows the road. A correction is worked off, never shown at once.
/// </summary>
public sealed class RemoteCarPredictor
{
    const float ModelSwitchStart = 0.12f, ModelSwitchEnd = 0.4f, MaxDeadReckoning = 1.5f, CoastTau = 0.5f, StaleAfter = 0.5f;
    const float ErrorDecaySeconds = 0.1f, CatchUpSpeed = 40f, MaxErrorDecaySeconds = 0.4f;
    const float StepSeconds = 0.04f, MaxSpeed = 120f, MaxAcceleration = 15f, MaxCourseRate = 90f;
    const float ShortestInterval = 0.005f, RateSmoothing = 0.5f, AccelerationSmoothing = 0.3f, CreepSpeed = 0.5f, LeastRate = 0.1f;
    const float LeastLevelSquared = 0.0001f, SettledErrorSquared = 0.000001f;
    const int MaxSteps = 12;

    RaceTrack? road;
    /// <summary>
    /// Where the newest snapshot lies along the road, then its smoothed rates, and the time
    /// constant with which the present error fades.
    /// </summary>
    float roadDistance, acceleration, courseRate, errorDecay = ErrorDecaySeconds;
    VehicleSnapshot latest;
    /// <summary>
    /// The newest snapshot's place relative to the road point beside it, and the shown position
    /// minus the predicted one.
    /// </summary>
    Vector3 trackLocalOffset, positionError;
    Quaternion trackLocalRotation = Quaternion.Identity, rotationError = Quaternion.Identity;
    bool hasTrackFrame, hasDisplay;

    readonly record struct Motion(Vector3 Position, Quaternion Rotation, Vector3 Velocity);

    public VehicleSnapshot Latest => latest;
    public bool HasState { get; private set; }
    public Vector3 Position { get; private set; }
    public Quaternion Rotation { get; private set; } = Quaternion.Identity;
    public Vector3 Velocity { get; private set; }
    public Vector3 AngularVelocity { get; private set; }

    /// <summary>Metres along the route, as predicted for this frame.</summary>
    public float Progress { get; private set; }

    /// <summary>The speed along the route in m/s.</summary>
    public float ProgressRate { get; private set; }

    /// <summary>How old the newest snapshot was when last rendered.</summary>
    public float Age { get; private set; }

    /// <summary>How far the newest correction moved the car, in metres.</summary>
    public float LastCorrection { get; private set; }

    public int Accepted { get; private set; }
    public int Lost { get; private set; }
    public bool IsStale => HasState && Age > StaleAfter;

    /// <summary>The share of its speed that the car still has. It is 1 until nothing has come for so long that the car rolls to a halt.</summary>
    public float Momentum => MomentumAt(Age);

    public void Bind(RaceTrack? raceRoad) => road = raceRoad;

    /// <summary>Takes a snapshot in. False for one that is old, damaged or impossibly fast.</summary>
    public bool Accept(in VehicleSnapshot snapshot, double now)
    {
        // The sequence test applies to teleports too. A refused snapshot changes nothing, so one
        // that was overtaken stays counted as lost.
        if (!snapshot.IsSound || (HasState && !VehicleSnapshot.IsNewer(snapshot.Sequence, latest.Sequence))) return false;
        if (snapshot.LinearVelocity.LengthSquared() > MaxSpeed * MaxSpeed) return false;
        if (HasState && !snapshot.IsTeleport) Follow(snapshot, now);
        else Place(snapshot);
        Accepted++;
        return true;
    }

    /// <summary>Works out this frame's pose. False before the first snapshot.</summary>
    public bool Render(double now, float deltaTime)
    {
        if (!HasState) return false;
        Age = AgeAt(now);
        Motion motion = Predict(Age);
        Progress = latest.Progress + RouteTravel(Age);
        // Exponential decay makes the result independent of the frame rate: two half frames shrink
        // the error as much as one whole. With a constant of 0.1 s, a frame of 1/60 s leaves about
        // 85 percent.
        float left = MathF.Exp(-MathF.Max(0f, deltaTime) / errorDecay);
        positionError *= left;
        rotationError = Turn.Slerp(Quaternion.Identity, rotationError, left);
        // Below a millimetre the rest is dropped, as the decay alone would hardly reach zero.
        if (positionError.LengthSquared() < SettledErrorSquared) positionError = Vector3.Zero;
        (Velocity, AngularVelocity) = (motion.Velocity, latest.AngularVelocity);
        (Position, Rotation, hasDisplay) = (motion.Position + positionError, rotationError * motion.Rotation, true);
        return true;
    }

    /// <summary>
    /// With HasState false the next sound snapshot is taken whatever its sequence number and goes
    /// through Place. The road and the counters stay.
    /// </summary>
    public void Clear()
    {
        HasState = hasDisplay = hasTrackFrame = false;
        (positionError, rotationError) = (Vector3.Zero, Quaternion.Identity);
        Progress = Age = ProgressRate = acceleration = courseRate = 0f;
    }

    public void ResetStats() => Accepted = Lost = 0;

    /// <summary>
    /// A tangent that is almost vertical has no usable heading, so a fixed direction stands in for
    /// it.
    /// </summary>
    static Vector3 Flatten(Vector3 tangent) =>
        tangent.Flat.LengthSquared() > LeastLevelSquared ? tangent.Flat : Vector3.UnitZ;

    /// <summary>
    /// A snapshot stamped later than now counts as age 0, so nothing is predicted backwards.
    /// </summary>
    float AgeAt(double now) => (float)Math.Max(0, now - latest.Timestamp);

    /// <summary>
    /// Shows the snapshot as it is, with no error to work off. One snapshot gives no rates, so the
    /// route speed starts from its horizontal speed and the other two from zero.
    /// </summary>
    void Place(in VehicleSnapshot snapshot)
    {
        (latest, HasState, hasDisplay) = (snapshot, true, true);
        (positionError, rotationError) = (Vector3.Zero, Quaternion.Identity);
        (acceleration, courseRate, ProgressRate, LastCorrection) = (0f, 0f, snapshot.LinearVelocity.Flat.Length(), 0f);
        if (road.IsAlive()) road.GetNearestSplinePoint(latest.Position, out _, out _, out roadDistance);
        CaptureTrackFrame();
        (Position, Rotation) = (snapshot.Position, snapshot.Rotation);
        (Velocity, AngularVelocity, Progress) = (snapshot.LinearVelocity, snapshot.AngularVelocity, snapshot.Progress);
    }

    void Follow(in VehicleSnapshot snapshot, double now)
    {
        // The cast lets the sequence wrap: from 65535 to 1 the gap is 2, so one snapshot was lost.
        int gap = (ushort)(snapshot.Sequence - latest.Sequence);
        if (gap >= 2) Lost += gap - 1;
        // Must run before latest is replaced: this is where the old prediction, with its remaining
        // error, has the car at this moment.
        Motion shown = Predict(AgeAt(now));
        (Vector3 shownPosition, Quaternion shownRotation) = (shown.Position + positionError, rotationError * shown.Rotation);

        // TravelTo also moves roadDistance to the new snapshot, so it has to run once for each,
        // even when the interval is too short to use.
        float dt = (float)(snapshot.Timestamp - latest.Timestamp), travelled = TravelTo(snapshot);
        // Snapshots almost on top of each other would turn small differences into huge rates, so
        // the old rates are kept.
        if (dt > ShortestInterval)
        {
            // Travel against the route counts as zero, so the prediction along the road does not
            // run backwards.
            float rate = Maths.Clamp(travelled / dt, 0f, MaxSpeed);
            ProgressRate += (rate - ProgressRate) * RateSmoothing;
            float measured = (snapshot.LinearVelocity.Length() - latest.LinearVelocity.Length()) / dt;
            acceleration += (Maths.ClampSigned(measured, MaxAcceleration) - acceleration) * AccelerationSmoothing;
            float turned = latest.LinearVelocity.Flat.SignedAngle(snapshot.LinearVelocity.Flat, Vector3.Up) / dt;
            courseRate += (Maths.ClampSigned(turned, MaxCourseRate) - courseRate) * AccelerationSmoothing;
        }
        latest = snapshot;
        CaptureTrackFrame();
        if (!hasDisplay) return;
        // Predicts for the same moment as the old pose, so the difference is the correction alone
        // and not the time that passed.
        Motion next = Predict(AgeAt(now));
        positionError = shownPosition - next.Position;
        // Render multiplies the error from the left, so this order gives exactly the shown
        // rotation back while the error is whole.
        rotationError = shownRotation * next.Rotation.Inverted();
        LastCorrection = positionError.Length();
        // A larger jump gets longer to fade: up to 4 m the constant is 0.1 s, at 8 m it is 0.2 s,
        // and from 16 m it stays at 0.4 s.
        errorDecay = Maths.Clamp(LastCorrection / CatchUpSpeed, ErrorDecaySeconds, MaxErrorDecaySeconds);
    }

    // By its place, since its progress is counted in whole physics steps, and ends at the finish while the car rolls on.
    float TravelTo(in VehicleSnapshot snapshot)
    {
        float travelled = snapshot.Progress - latest.Progress, before = roadDistance;
        if (!road.IsAlive()) return travelled;
        float expected = road.AdvanceRaceDistance(before, travelled);
        // Searches near the place where the reported progress would put the car, while Place,
        // which has no earlier place to start from, searches without one.
        road.GetNearestSplinePointNear(snapshot.Position, expected, out _, out _, out _, out roadDistance);
        return road.SignedDistanceDelta(before, roadDistance);
    }

    /// <summary>
    /// Stores the car's offset and attitude in the road's heading at roadDistance, so latest and
    /// roadDistance must both be up to date. Predict applies them at a point further on, which
    /// keeps the car in its lane and at its angle to the road.
    /// </summary>
    void CaptureTrackFrame()
    {
        Vector3 point = default, tangent = default;
        hasTrackFrame = road.IsAlive() && road.GetPointAtDistance(roadDistance, out point, out tangent, out _);
        if (!hasTrackFrame) return;
        Quaternion toRoad = Turn.Look(Flatten(tangent)).Inverted();
        (trackLocalOffset, trackLocalRotation) = (toRoad * (latest.Position - point), toRoad * latest.Rotation);
    }

    /// <summary>
    /// The distance that belongs to RouteSpeed: full speed for 1.5 s, then a decay that adds at
    /// most another 0.5 s of travel. At 40 m/s and an age of 2 s that is 40 * (1.5 + 0.5 * 0.63),
    /// about 73 m.
    /// </summary>
    float RouteTravel(float age) => ProgressRate * (age <= MaxDeadReckoning
        ? age
        : MaxDeadReckoning + CoastTau * (1f - MomentumAt(age)));

    float RouteSpeed(float age) => ProgressRate * MomentumAt(age);

    static float MomentumAt(float age) => age <= MaxDeadReckoning ? 1f : MathF.Exp(-(age - MaxDeadReckoning) / CoastTau);

    Motion Predict(float age)
    {
        // The weight is 0 up to 0.12 s and 1 from 0.4 s. Without a road frame it stays 0, and as
        // the own motion is not carried past 0.4 s, the position then holds.
        float weight = hasTrackFrame ? Maths.SmoothRamp(ModelSwitchStart, ModelSwitchEnd, age) : 0f;
        // At full weight the blend takes nothing from this motion, so the stepping is skipped.
        Motion own = weight < 1f
            ? PredictTurnRate(MathF.Min(age, ModelSwitchEnd))
            : new(latest.Position, latest.Rotation, latest.LinearVelocity);
        if (weight <= 0f || !road.IsAlive()) return own;

        road.GetPointAtDistance(roadDistance + RouteTravel(age), out Vector3 point, out Vector3 tangent, out _);
        Quaternion frame = Turn.Look(Flatten(tangent)), attitude = frame * trackLocalRotation;
        // The share of speed left, with no division by a rate near zero; a car that hardly moves
        // along the route gets no velocity.
        float speed = ProgressRate > LeastRate ? RouteSpeed(age) / ProgressRate : 0f;
        // Takes the last velocity into the car's own frame and out again at the predicted
        // attitude, so it turns with the road and a slide keeps its angle.
        Vector3 velocity = attitude * (latest.Rotation.Inverted() * latest.LinearVelocity) * speed;
        return new(
            Vector3.Lerp(own.Position, point + frame * trackLocalOffset, weight), Turn.Slerp(own.Rotation, attitude, weight),
            Vector3.Lerp(own.Velocity, velocity, weight));
    }

    Motion PredictTurnRate(float age)
    {
        (Vector3 position, Quaternion rotation, Vector3 velocity) = (latest.Position, latest.Rotation, latest.LinearVelocity);
        if (age <= 0f) return new(position, rotation, velocity);
        // An age of 0.1 s gives 3 steps of 0.033 s: the steps are of equal length and end exactly
        // at the age.
        int steps = Maths.Clamp(Maths.CeilToInt(age / StepSeconds), 1, MaxSteps);
        float dt = age / steps;
        // The body turns by its yaw rate and the velocity by the measured course rate, so a
        // drifting car may point elsewhere than it moves.
        Quaternion turn = Turn.AboutUp(latest.AngularVelocity.Y * dt * Maths.Rad2Deg), course = Turn.AboutUp(courseRate * dt);
        for (int i = 0; i < steps; i++)
        {
            Vector3 before = velocity;
            velocity = course * velocity;
            float speed = velocity.Length();
            // Braking stops at zero instead of reversing, and at creeping speed nothing is scaled,
            // which also avoids dividing by zero.
            if (speed > CreepSpeed) velocity *= MathF.Max(0f, speed + dt * acceleration) / speed;
            // Uses the mean of the velocities before and after the step, which follows a curve
            // more closely than either alone.
            position += (before + velocity) * (0.5f * dt);
            rotation = turn * rotation;
        }
        return new(position, rotation, velocity);
    }
}

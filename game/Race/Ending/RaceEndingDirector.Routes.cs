/*
 * Builds the path on which a finished car is driven by script, and moves the car along it.
 * BuildRoute fills the slot's path and begins its run; StartDriving must follow, since it sets the
 * clock and decides whether there is a path to drive. Drive then steps the run by the time since
 * the slot was last driven and hands the result to the car.
 */
using Vantor.Car;
using Vantor.Vehicle;

namespace Vantor.Race;

public sealed partial class RaceEndingDirector
{
    const float RouteLateralLimit = 7f, RouteAcceleration = 3f, SampleStep = 3f;
    const float LeadSeconds = 1.1f, ShortestLead = 10f, LongestLead = 36f;
    const float RouteGrip = 4f, RouteSlipPerAcceleration = 5f, LargestSlip = 70f;

    readonly record struct RouteStart(Vector3 Position, Vector3 Travel, float Speed, float Distance, float Slip);

    /// <summary>A curve from the car's own motion into a lane, then along that lane to a stop.</summary>
    void BuildRoute(Slot slot, RouteStart start, float to, float lateral, float deceleration)
    {
        ScriptedDrivePath path = slot.Path;
        path.Clear();
        // Distances along the path are added to this to find the car and its stop on the road, so
        // it must belong to the path's first point.
        slot.StartDistance = start.Distance;
        float length = road.SignedDistanceDelta(start.Distance, to);
        // Also catches a target behind the car, where the length is negative. Two points half a
        // metre apart still count as a path, so the car is held by a run without speed.
        if (length < 1f)
        {
            path.Add(start.Position);
            path.Add(start.Position + Flat(start.Travel) * 0.5f);
            BeginRun(slot, speed: 0f, deceleration, slip: 0f);
            return;
        }

        // At 20 m/s the curve takes 22 m, but never more than the way there is.
        float lead = MathF.Min(Maths.Clamp(start.Speed * LeadSeconds, ShortestLead, LongestLead), length);
        // The path is still empty here, so StartDriving leaves the car undriven.
        if (!RoadPoint(road.AdvanceRaceDistance(start.Distance, lead), lateral, out Vector3 joined, out Vector3 tangent)) return;
        int segments = Math.Max(4, Maths.CeilToInt(lead / SampleStep));
        path.AddBezier(start.Position, start.Position + Flat(start.Travel) * lead / 3f, joined - tangent * lead / 3f, joined, segments);
        for (float along = lead + SampleStep; along < length; along += SampleStep)
            AddRoadPoint(path, road.AdvanceRaceDistance(start.Distance, along), lateral);
        // The loop stops short of the target, so the exact end is added by itself.
        AddRoadPoint(path, to, lateral);
        BeginRun(slot, start.Speed, deceleration, start.Slip);
    }

    void AddRoadPoint(ScriptedDrivePath path, float distance, float lateral)
    {
        if (RoadPoint(distance, lateral, out Vector3 point, out Vector3 tangent)) path.Add(point, tangent);
    }

    bool RoadPoint(float distance, float lateral, out Vector3 point, out Vector3 tangent)
    {
        road.GetPointAtDistance(distance, out _, out tangent, out _);
        tangent = Flat(tangent);
        return FinishStage.SurfacePoint(road, distance, lateral, out point);
    }

    static void BeginRun(Slot slot, float speed, float deceleration, float slip)
    {
        slot.Path.BuildSpeedProfile(RouteLateralLimit, deceleration, 0f, MathF.Max(speed, 1f));
        slot.Run.Begin(slot.Path, speed, RouteAcceleration, deceleration, 0f, 0f, RouteGrip, RouteSlipPerAcceleration, slip);
    }

    /// <summary>
    /// With the clock set to now, the first Drive takes no step and only puts the car at the run's
    /// present place.
    /// </summary>
    static void StartDriving(Slot slot)
    {
        (slot.Driving, slot.DrivenUntil) = (slot.Path.Count > 1, Time.NowExact);
        if (slot.Driving) Drive(slot);
    }

    // A race ends in a physics step, so that of its last frame only the rest is still to be driven.
    static void Drive(Slot slot)
    {
        float dt = (float)(Time.NowExact - slot.DrivenUntil);
        slot.DrivenUntil = Time.NowExact;
        if (dt > 0f) slot.Run.Step(dt);
        slot.Car.DriveScripted(slot.Run.Position, slot.Run.Facing, slot.Run.Speed, throttle01: 0f);
    }

    /// <summary>
    /// Below 1 m/s, or with a kinematic body, velocity gives no usable direction, so the nose
    /// decides.
    /// </summary>
    static Vector3 TravelDirection(CarController_V2 car) =>
        car.Rigidbody is { IsKinematic: false } body && body.Velocity.Flat.LengthSquared() > 1f
            ? Flat(body.Velocity)
            : Flat(car.Node.Forward);

    /// <summary>
    /// The angle from travel to nose, so that a sliding car goes on sliding into its route. It is
    /// zero when the nose stands in for the travel.
    /// </summary>
    static float SlipOf(CarController_V2 car) =>
        Maths.ClampSigned(TravelDirection(car).SignedAngle(Flat(car.Node.Forward), Vector3.Up), LargestSlip);

    static Vector3 Flat(Vector3 direction) => ScriptedDriveKinematics.Flat(direction, Vector3.Forward);
}

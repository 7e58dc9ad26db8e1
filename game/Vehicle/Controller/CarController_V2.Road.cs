using Vantor.Track;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// Where the car is on its road, and how it is put there.
public sealed partial class CarController_V2
{
    const float RoadSearchInterval = 1f;

    [AllowNull] RaceTrack road;
    float nextRoadSearchTime;
    bool hasRoadBoundaryFrame;
    Vector3 roadNearestPoint, roadRight;
    float roadSlopeSine, roadCrossSlope;

    bool hasRoadRecoveryPose;
    Vector3 roadRecoverySurfacePoint;
    Quaternion roadRecoveryRotation = Quaternion.Identity;

    WrongWayWatch wrongWay;

    public RaceTrack Road => road.OrNull()!;
    public bool HasRoadSample { get; private set; }

    /// <summary>Metres along the road in the driving direction.</summary>
    public float RoadDistance { get; private set; }

    /// <summary>Metres to the right of the centre line.</summary>
    public float LateralOffset { get; private set; }
    public Vector3 RoadPreferredForward { get; private set; }
    public float RoadGradePercent => roadSlopeSine * 100f;

    /// <summary>Degrees by which the nose points to the right of the road.</summary>
    public float RoadRelativeBodyYaw => YawBetween(RoadOrBodyForward, BodyForward);

    /// <summary>Rises with every teleport, so that whatever follows the car can tell a jump from driving.</summary>
    public uint TeleportRevision { get; private set; }

    Vector3 BodyForward => FlattenDirection(BodyRotation.Forward, Vector3.Forward);
    Vector3 RoadOrBodyForward => FlattenDirection(RoadPreferredForward, BodyRotation.Forward);

    /// <summary>A level unit direction; where the first has none, that of the fallback, and at last the world's forward.</summary>
    public static Vector3 FlattenDirection(Vector3 direction, Vector3 fallback)
    {
        const float Shortest = 0.01f;
        Vector3 flat = direction.Flat.LengthSquared() < Shortest * Shortest ? fallback.Flat : direction.Flat;
        return flat.LengthSquared() >= Shortest * Shortest ? Vector3.Normalize(flat) : Vector3.Forward;
    }

    /// <summary>Degrees from one direction to another as seen from above, positive to the right.</summary>
    static float YawBetween(Vector3 from, Vector3 to) => MathF.Atan2(to.XZ.PerpDot(from.XZ), Vector2.Dot(from.XZ, to.XZ)) * Rad2Deg;

    static Vector3 RightOf(Vector3 flatForward) => new(flatForward.Z, 0f, -flatForward.X);

    public void SetRoad(RaceTrack? newRoad)
    {
        road = newRoad;
        corners = null;
        HasRoadSample = hasRoadBoundaryFrame = false;
        RefreshAdaptiveTrackSpeedProfile();
    }

    public void TeleportToDistance(float distance, float speedMs = 0f, float lateral = 0f)
    {
        if (!TryGetSurfacePoint(distance, lateral, out var point, out var tangent, out var right)) return;
        TeleportRevision++;
        ClearCinematicDrive();
        Vector3 surfaceRight = RaceTrack.SurfaceRight(right, road.GetCrossSlopeAtDistance(distance));
        PlaceOnRoadSurface(point, LegacySlopeAlignedRotation(tangent, surfaceRight, Node.Rotation), tangent * MathF.Max(speedMs, 0f));
        if (speedMs > 0f) EngageFor(speedMs);
        RoadDistance = distance;
        HasRoadSample = true;
        if (Rigidbody != null) ResolveRoadFrame(tangent, out _);
    }

    /// <summary>Hands a car that a script has driven to a place back to the physics there. To whatever follows it this is no jump.</summary>
    public void GoOnAt(float distance, float speedMs, float lateral)
    {
        (uint revision, float rpm) = (TeleportRevision, revs.Rpm);
        TeleportToDistance(distance, speedMs, lateral);
        TeleportRevision = revision;
        revs.Rpm = rpm;
        Rigidbody?.GoOn();
    }

    public void PlaceOnRoadSurface(Vector3 surfacePoint, Quaternion rotation, Vector3 velocity) =>
        SetPose(StandOn(surfacePoint, rotation), rotation, velocity);

    /// <summary>Puts the body somewhere and forgets whatever led up to it.</summary>
    public void SetPose(Vector3 position, Quaternion rotation, Vector3 velocity)
    {
        EndScriptedPose();
        ResetNitroActions();
        ResetNitroRedirect();
        Nitro.SetCleanDriving(false);
        MoveBodyAndNode(position, rotation);
        if (Rigidbody != null) (carRigidbody.Velocity, carRigidbody.AngularVelocity) = (velocity, Vector3.Zero);

        ResetWallContact();
        ResetCollisionHeadingHold();
        ForgetCollisionReport();
        ResetDriftAndRecoveries();
        HasRoadSample = false;
        wrongWay = default;
        hasPreviousTravelForward = hasPreviousPlanarSpeedForAcceleration = false;
        LongitudinalAcceleration = 0f;
    }

    /// <summary>Stands the car on the centre line where it was last seen.</summary>
    public void RecoverToRoad()
    {
        TeleportRevision++;
        FindRoadIfMissing();
        if (!hasRoadRecoveryPose && road != null
            && road.GetPointAtDistance(HasRoadSample ? RoadDistance : 0f, out var point, out var tangent, out var right))
            CacheRoadRecoveryPose(point, tangent, right);

        if (hasRoadRecoveryPose) PlaceOnRoadSurface(roadRecoverySurfacePoint, roadRecoveryRotation, Vector3.Zero);
        else SetPose(Vector3.Zero, Quaternion.Identity, Vector3.Zero);
    }

    /// <summary>Faces along the road and leans with its surface.</summary>
    public static Quaternion LegacySlopeAlignedRotation(Vector3 tangent, Vector3 right, Quaternion fallback)
    {
        Quaternion yaw = tangent.Flat.LengthSquared() > 0.0001f ? Turn.Look(tangent.Flat) : fallback;
        return Turn.FromTo(Vector3.Up, Vector3.Cross(tangent, right).NormalizedOr(Vector3.Up)) * yaw;
    }

    void MoveBodyAndNode(Vector3 position, Quaternion rotation)
    {
        if (Rigidbody != null) carRigidbody.SetPose(position, rotation);
        else Node.SetPose(position, rotation);
    }

    bool TryGetSurfacePoint(float distance, float lateral, out Vector3 point, out Vector3 tangent, out Vector3 right)
    {
        point = tangent = right = default;
        if (!road.IsAlive() || !road.GetPointAtDistance(distance, out point, out tangent, out right)) return false;
        point += right * lateral;
        if (road.GetRenderSurfaceHeightAtDistance(distance, lateral, out float height)) point.Y = height;
        return true;
    }

    void FindRoadIfMissing()
    {
        road = road.OrNull();
        if (road != null || Time.Now < nextRoadSearchTime) return;
        road = Scenes.Find<RaceTrack>();
        nextRoadSearchTime = Time.Now + RoadSearchInterval;
    }

    void ResolveRoadFrame(Vector3 fallbackForward, out Vector3 preferredForward)
    {
        FindRoadIfMissing();
        preferredForward = fallbackForward;
        hasRoadBoundaryFrame = false;
        if (road == null) return;

        Vector3 centre = carRigidbody.WorldCenterOfMass;
        HasRoadSample = TryFindNearestRoadPoint(centre, out var point, out var tangent, out var right, out float distance);
        if (!HasRoadSample) return;

        hasRoadBoundaryFrame = true;
        RoadDistance = distance;
        roadSlopeSine = tangent.Normalized().Y;
        roadCrossSlope = road.GetCrossSlopeAtDistance(distance);
        preferredForward = FlattenDirection(tangent, fallbackForward);
        roadNearestPoint = point;
        roadRight = FlattenDirection(right, RightOf(preferredForward));
        LateralOffset = Vector3.Dot(centre - point, roadRight);
        CacheRoadRecoveryPose(point, tangent, RaceTrack.SurfaceRight(right, roadCrossSlope));
    }

    bool TryFindNearestRoadPoint(Vector3 position, out Vector3 point, out Vector3 tangent, out Vector3 right, out float distance)
    {
        bool found;
        if (HasRoadSample) found = road.GetNearestSplinePointNear(position, RoadDistance, out point, out tangent, out right, out distance);
        else
        {
            found = road.GetNearestSplinePoint(position, out _, out _, out distance);
            road.GetPointAtDistance(distance, out point, out tangent, out right);
        }
        return found && point.IsFinite() && tangent.IsFinite() && right.IsFinite();
    }

    void CacheRoadRecoveryPose(Vector3 surfacePoint, Vector3 tangent, Vector3 right)
    {
        Vector3 up = Vector3.Cross(tangent.Normalized(), right.Normalized()).Normalized();
        if (up == Vector3.Zero) return;
        roadRecoverySurfacePoint = surfacePoint;
        roadRecoveryRotation = Turn.Look(tangent, up * Sign(up.Y));
        hasRoadRecoveryPose = true;
    }

    /// <summary>A car that drives the wrong way is set down where it turned round, facing the right way.</summary>
    void TurnRound() => TeleportToDistance(wrongWay.Distance, MathF.Max(ActualSpeed, minimumRaceSpeed), wrongWay.Lateral);
}

/*
 * Turns wall contact into figures, an event and a loss of speed and drive. RecordWallContactSample
 * keeps a point and normal for the step, UpdateWallContactTelemetry converts them into the public
 * readings, and RaiseWallStrike and UpdateWallContactPenalty then work from those readings, so the
 * telemetry has to be updated before them. The body box is also found and measured here, which
 * gives the wall assist the car's true sideways reach.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// What touching a wall means for a car. The contact world keeps it off the wall; this is the telling, the price and the help.
public sealed partial class CarController_V2
{
    const float wallSlideSkinWidth = 0.025f;
    const float WallHitGrazeSpeed = 0.5f, WallHitSlamSpeed = 8f, WallHitRearmSeconds = 0.4f;
    const float wallContactPenaltyDuration = 0.45f;
    const float wallContactPenaltyGrazeImpactSpeed = 0.4f, wallContactPenaltySlamImpactSpeed = 6f;
    const float wallContactPenaltyGrazeDriveMultiplier = 0.65f, wallContactPenaltySlamDriveMultiplier = 0.4f;
    const float wallImpactBaseSpeedDrop = 0.9f;
    const float wallScrapeDragGrazeDeceleration = 2.5f, wallScrapeDragSlamDeceleration = 6f, wallScrapeDragMinimumSpeed = 3f;
    const float wallNoseInwardRelief = 0.2f, wallNoseInwardSinStart = 0.17f, wallNoseInwardSinFull = 0.5f;

    static readonly Vector3 FallbackBodyHalfExtents = new(0.9f, 0.6f, 2.2f);

    [AllowNull] BoxCollider wallSlideCollisionProxy;
    Vector3 wallContactPointThisStep, wallContactNormalThisStep;
    bool hasWallContactSampleThisStep, wallHitArmed = true;
    float wallHitClearTime, wallContactPenaltyTimer, wallContactPenaltySeverity01;

    /// <summary>Once for each strike: the side (1 a wall on the right, -1 on the left) and the severity from 0 to 1.</summary>
    public event Action<float, float> WallHit;

    /// <summary>The wall pushed the car in this step.</summary>
    public bool WallTouchedThisStep { get; private set; }

    /// <summary>The car is at a wall and not leaving it. A rubbing car rattles, so this can drop out for a step or a few.</summary>
    public bool IsWallScraping { get; private set; }
    public Vector3 WallContactPoint { get; private set; }

    /// <summary>Points from the wall into the road.</summary>
    public Vector3 WallContactNormal { get; private set; }
    public float WallImpactSpeed { get; private set; }
    public float WallScrapeSpeed { get; private set; }
    public float WallScrapeDeceleration { get; private set; }
    public float WallContactPenaltyMultiplier { get; private set; } = 1f;

    public BoxCollider BodyBox => wallSlideCollisionProxy;
    public float BodyHalfWidth => GetBodyHalfExtent(longitudinal: false);
    public float BodyHalfLength => GetBodyHalfExtent(longitudinal: true);

    /// <summary>
    /// Width and length follow the performance profile while height does not. Without a box the
    /// fallback size is scaled the same way.
    /// </summary>
    Vector3 BodyHalfExtents => (BodyBox == null ? FallbackBodyHalfExtents : ScaledSize(BodyBox) * 0.5f)
        * new Vector3(PerformanceProfile.Collision.collisionWidth, 1f, PerformanceProfile.Collision.collisionLength);

    public float GetBodyHalfExtent(bool longitudinal)
    {
        // Looks the box up on demand, so the size can be asked for before OnCreate has resolved
        // it. The result is never below 0.1.
        if (BodyBox == null) ResolveWallSlideCollisionProxy();
        return MathF.Max(longitudinal ? BodyHalfExtents.Z : BodyHalfExtents.X, 0.1f);
    }

    IEnumerable<BoxCollider> SolidBoxes() => Node.FindAllInChildren<BoxCollider>().Where(box => !box.IsTrigger);

    /// <summary>
    /// The absolute value keeps a mirrored node, with negative scale, from producing a negative
    /// size.
    /// </summary>
    static Vector3 ScaledSize(BoxCollider box) => box.Size * Vector3.Abs(box.Node.Scale);

    void ResolveWallSlideCollisionProxy()
    {
        // The largest solid box stands for the body. Flat boxes with no volume are left out, and
        // with no candidate MaxBy yields null, which selects the fallback size.
        wallSlideCollisionProxy = SolidBoxes().Where(box => Volume(box) > 0f).MaxBy(Volume);
        if (wallSlideCollisionProxy != null) wallSlideCollisionProxy.Node.Layer = carPhysicsLayer;

        static float Volume(BoxCollider box) => ScaledSize(box).X * ScaledSize(box).Y * ScaledSize(box).Z;
    }

    /// <summary>The body box at the body's own pose, which runs ahead of the node's.</summary>
    void GetWallBox(Vector3 rootPosition, out Vector3 boxCenter, out Vector3 halfExtents, out Quaternion orientation)
    {
        Vector3 centre = BodyBox.Center;
        Quaternion turn = Quaternion.Identity;
        // Climbs from the box's node to the car's root, applying each local scale, rotation and
        // offset in turn. It stops before the root because the root's pose must come from the
        // physics body; a box on the root itself skips the loop.
        for (Node node = BodyBox.Node; node != Node; node = node.Parent!)
        {
            centre = node.LocalPosition + node.LocalRotation * (centre * node.LocalScale);
            turn = node.LocalRotation * turn;
        }
        boxCenter = rootPosition + carRigidbody.Rotation * (centre * Node.Scale);
        halfExtents = BodyHalfExtents;
        orientation = carRigidbody.Rotation * turn;
    }

    /// <summary>
    /// Gives the box's reach from its centre along a unit direction, by weighting each half extent
    /// with the direction's share on that axis. Half extents of 0.9 and 2.2, yawed 30 degrees,
    /// reach 0.9 * 0.87 + 2.2 * 0.5, about 1.88 sideways.
    /// </summary>
    static float GetBoxSupportRadius(Vector3 halfExtents, Quaternion orientation, Vector3 direction) =>
        Vector3.Dot(halfExtents, Vector3.Abs(orientation.Inverted() * direction));

    /// <summary>How far from the centre line the car's outline may reach on one side.</summary>
    float WallLine(float distance, float side) =>
        road.GetHalfWidthAtDistance(distance, side) + road.BoundaryWallOffset - wallSlideSkinWidth;

    void RecordWallContactSample(Vector3 point, Vector3 inwardNormal)
    {
        // One sample is kept per step, so a later contact replaces an earlier one.
        wallContactPointThisStep = point;
        wallContactNormalThisStep = inwardNormal.Normalized();
        hasWallContactSampleThisStep = true;
    }

    void UpdateWallContactTelemetry(Vector3 planarVelocityBefore, Vector3 planarVelocityAfter)
    {
        IsWallScraping = hasWallContactSampleThisStep;
        WallImpactSpeed = WallScrapeSpeed = 0f;
        // Without contact the speeds read 0, but WallContactPoint and WallContactNormal keep their
        // last values; check IsWallScraping before using them.
        if (!IsWallScraping) return;

        WallContactPoint = wallContactPointThisStep;
        WallContactNormal = wallContactNormalThisStep;
        // Uses the velocity from before the contact, since the wall may already have taken the
        // inward part out of the later one. The normal points into the road, so only motion
        // towards the wall counts. A sample without a push leaves this at 0.
        if (WallTouchedThisStep) WallImpactSpeed = MathF.Max(0f, -Vector3.Dot(planarVelocityBefore, WallContactNormal));
        WallScrapeSpeed = planarVelocityAfter.ProjectOnPlane(WallContactNormal).Length();
    }

    /// <summary>One long scrape is one strike.</summary>
    void RaiseWallStrike(float deltaTime)
    {
        // Contact restarts the clock, so a rattle that leaves the wall for 0.1 s raises no second
        // strike; it takes 0.4 s clear in one stretch.
        wallHitClearTime = IsWallScraping ? 0f : wallHitClearTime + deltaTime;
        wallHitArmed |= wallHitClearTime >= WallHitRearmSeconds;
        if (!IsWallScraping || !WallTouchedThisStep || !wallHitArmed) return;

        wallHitArmed = false;
        // A wall on the right has a normal pointing left, against roadRight, which gives 1.
        // Without a boundary frame the car's side of the road decides.
        float side = hasRoadBoundaryFrame ? -Sign(Vector3.Dot(WallContactNormal, roadRight)) : Sign(LateralOffset);
        WallHit.Raise(side, InverseLerp(WallHitGrazeSpeed, WallHitSlamSpeed, WallImpactSpeed));
    }

    void UpdateWallContactPenalty(float dt)
    {
        var tuning = PerformanceProfile.Collision;
        // The floor of 0.25 avoids dividing by zero and limits a slow recovery to four times the
        // tuned duration.
        float duration = tuning.wallRecoveryDuration * wallContactPenaltyDuration / MathF.Max(0.25f, SpeedRecoveryScale);
        WallScrapeDeceleration = 0f;
        // Has to run before the timer is refilled: the one-off impact price is charged only while
        // the timer is still at 0.
        if (IsWallScraping) PayForScraping();
        wallContactPenaltyTimer = IsWallScraping ? duration : MathF.Max(0f, wallContactPenaltyTimer - dt);
        if (!IsWallScraping && wallContactPenaltyTimer == 0f) wallContactPenaltySeverity01 = 0f;

        float drive = Lerp(wallContactPenaltyGrazeDriveMultiplier, wallContactPenaltySlamDriveMultiplier, wallContactPenaltySeverity01);
        // The profile scales the loss rather than the multiplier: a drive of 0.4 at half penalty
        // becomes 1 - 0.6 * 0.5 = 0.7.
        float penalised = Clamp(1f - (1f - drive) * tuning.wallContactAccelerationPenalty, 0.05f, 1f);
        // Drive returns in a straight line as the timer runs down: a penalised 0.4 is back to 0.7
        // at half time. A duration of 0 means no penalty and avoids dividing by it.
        WallContactPenaltyMultiplier = duration > 0f ? Lerp(1f, penalised, wallContactPenaltyTimer / duration) : 1f;
    }

    void PayForScraping()
    {
        // A nose turned into the wall lowers the price by up to a fifth, starting at roughly 10
        // degrees and complete at 30.
        float relief = 1f - wallNoseInwardRelief * CalculateWallNoseInward01();
        float severity = InverseLerp(wallContactPenaltyGrazeImpactSpeed, wallContactPenaltySlamImpactSpeed, WallImpactSpeed) * relief;
        // The worst severity so far is kept until the timer has run out, so a light rub after a
        // slam does not soften the penalty.
        wallContactPenaltySeverity01 = MathF.Max(wallContactPenaltySeverity01, severity);
        if (wallContactPenaltyTimer <= 0f) ApplyWallImpactSpeedPenalty();
        ApplyWallScrapeDrag(relief);
    }

    float CalculateWallNoseInward01() =>
        SmoothRamp(wallNoseInwardSinStart, wallNoseInwardSinFull, -Vector3.Dot(BodyForward, WallContactNormal));

    void ApplyWallImpactSpeedPenalty()
    {
        float drop =
            wallImpactBaseSpeedDrop * Lerp(0.35f, 1f, wallContactPenaltySeverity01) * PerformanceProfile.Collision.wallContactSpeedPenalty;
        // MoveTowards stops at zero, so the drop can halt the car but not reverse it. Vertical
        // speed is left alone.
        carRigidbody.Velocity = PlanarVelocity.MoveTowards(Vector3.Zero, drop).WithY(carRigidbody.Velocity.Y);
        mistakeRecovery01 = 0f;
    }

    void ApplyWallScrapeDrag(float noseRelief)
    {
        // At 3 m/s and below there is no drag, so scraping alone does not hold a slow car at the
        // wall, and a zero velocity is never normalised.
        if (PlanarVelocity.Length() <= wallScrapeDragMinimumSpeed) return;
        float drag = Lerp(wallScrapeDragGrazeDeceleration, wallScrapeDragSlamDeceleration, wallContactPenaltySeverity01);
        // A weak engine would never pull the car along a rail against the whole of it.
        drag *= Lerp(1f, tune.StockPowerShare, AcceleratorInput);
        WallScrapeDeceleration = drag * PerformanceProfile.Collision.wallContactSpeedPenalty * noseRelief;
        carRigidbody.AddAcceleration(-PlanarVelocity.Normalized() * WallScrapeDeceleration);
    }

    /// <summary>
    /// Clears the assist readings too, and rearms the strike so the next contact counts at once.
    /// The last contact point and normal stay.
    /// </summary>
    void ResetWallContact()
    {
        WallTouchedThisStep = IsWallScraping = hasWallContactSampleThisStep = false;
        wallHitArmed = true;
        WallContactPenaltyMultiplier = 1f;
        wallHitClearTime = wallContactPenaltyTimer = wallContactPenaltySeverity01 = 0f;
        WallScrapeDeceleration = WallImpactSpeed = WallScrapeSpeed = 0f;
        wallAvoidanceCorrection = wallAvoidanceThreat = WallRecoveryAssist01 = WallRecoveryAcceleration = 0f;
    }
}

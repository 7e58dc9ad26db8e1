/*
 * Turns the car's wall contact into spark bursts and grinding streams, once a frame. OnPhysicsStep
 * gathers the peak impact speed, and OnLateFrame spends it through FollowWall, which may call
 * Burst and Grind, before zeroing it. With a mirrored source set, FollowMirrored runs instead and
 * only grinds. The hold time, cooldown, spark remainder and last grind point carry over between
 * frames, and Forget resets them together.
 */
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>
/// Sparks of a car: a burst when it hits a wall, a stream while it grinds along one, and a shower when a corner of its body
/// strikes the road.
/// </summary>
public sealed partial class WallSparksController_V2 : Component
{
    /// <summary>Metres a second: the least impact that bursts, and that of a full burst.</summary>
    [Authored] public float minimumImpactSpeed = 0.5f, impactSpeedForFullBurst = 7f;
    [Authored] public int impactBurstMin = 26, impactBurstMax = 110;
    [Authored] public float impactCooldown = 0.3f;
    /// <summary>
    /// With these defaults the rate cap takes over at about 23 metres a second, since 320 / 14 is
    /// 22.9.
    /// </summary>
    [Authored] public float grindSparksPerMeter = 14f, maximumGrindRate = 320f, minimumScrapeSpeed = 2f;

    /// <summary>How many grinding sparks are slow embers.</summary>
    [Authored] public float emberFraction = 0.25f;

    /// <summary>A rubbing car rattles; a contact lasts this much longer than the wall is felt.</summary>
    [Authored] public float contactHoldTime = 0.15f;

    /// <summary>
    /// At the default 320 sparks a second this cap only bites when a frame lasts longer than an
    /// eighth of a second.
    /// </summary>
    const int MaximumGrindSparksPerFrame = 40;
    const float MaximumTangentialSparkSpeed = 22f, LeastJump = 3f;

    CarController_V2 car;
    ITyreEffectSource? source;
    float contactHoldRemaining, impactCooldownRemaining, grindAccumulator;

    /// <summary>The hardest impact since the last frame. A slow one covers several steps, and a touch may be over within them.</summary>
    float impact;

    Vector3? previousGrindPoint;
    bool wasInContact;

    protected override int Order => HookOrder.AfterCameras;

    /// <summary>For a car that only mirrors a drive, whose <see cref="CarImpactFeedback"/> bursts for it.</summary>
    public void SetSource(ITyreEffectSource mirrored) => source = mirrored;

    protected override void OnCreate() => car = Node.Get<CarController_V2>()!;

    protected override void OnFirstFrame() => BuildVisuals();

    protected override void OnDisable()
    {
        // Without this, a component enabled again would resume with an old cooldown, contact or
        // grind point.
        Forget();
        foreach (ParticleSystem system in systems) system?.Stop();
    }

    protected override void OnPhysicsStep()
    {
        if (car is { IsWallScraping: true }) impact = MathF.Max(impact, car.WallImpactSpeed);
    }

    protected override void OnLateFrame()
    {
        float dt = Time.Frame;
        // A frame without elapsed time leaves before the peak is cleared, so an impact felt just
        // before a pause still bursts afterwards.
        if (car == null || dt <= 0f) return;
        if (source != null)
        {
            FollowMirrored(source, dt);
            return;
        }
        // Touching another car discards the gathered impact and wipes sparks already in flight,
        // whereas OnDisable only stops the systems.
        if (car.HasActiveCarContact)
        {
            Forget();
            foreach (ParticleSystem system in systems) system.StopAndClear();
            return;
        }

        impactCooldownRemaining = MathF.Max(0f, impactCooldownRemaining - dt);
        // A positive peak counts as contact even if the wall is no longer felt. Otherwise the hold
        // time runs down inside the condition: 0.15 s lasts about nine frames at 60 a second, and
        // a touch within them continues the same contact.
        if (car.IsWallScraping || impact > 0f) FollowWall(dt);
        else if ((contactHoldRemaining = MathF.Max(0f, contactHoldRemaining - dt)) <= 0f)
            (grindAccumulator, previousGrindPoint, wasInContact) = (0f, null, false);
        ClipRoad(dt);
        impact = 0f;
    }

    void Forget()
    {
        (contactHoldRemaining, impactCooldownRemaining, grindAccumulator) = (0f, 0f, 0f);
        impact = 0f;
        (previousGrindPoint, wasInContact) = (null, false);
        Array.Clear(corners);
    }

    void FollowWall(float dt)
    {
        contactHoldRemaining = contactHoldTime;
        Vector3 point = car.WallContactPoint, inward = car.WallContactNormal, back = BackwardTangent(inward);
        // The first touch needs only the minimum speed and ignores the cooldown. During a contact
        // a new burst needs an expired cooldown and half the full-burst speed, 3.5 by default, so
        // rattling along a wall does not burst repeatedly.
        if (wasInContact ? impactCooldownRemaining <= 0f && impact >= impactSpeedForFullBurst / 2f : impact >= minimumImpactSpeed)
        {
            Burst(point, inward, back, Clamp01(impact / impactSpeedForFullBurst));
            impactCooldownRemaining = impactCooldown;
        }
        wasInContact = true;
        // Slower contact drops the remainder and the last point, so the next grind is not strung
        // from an old place.
        if (car.WallScrapeSpeed >= minimumScrapeSpeed) Grind(point, inward, back, car.WallScrapeSpeed, dt);
        else (grindAccumulator, previousGrindPoint) = (0f, null);
    }

    void FollowMirrored(ITyreEffectSource mirrored, float dt)
    {
        if (mirrored.IsScraping && mirrored.Speed >= minimumScrapeSpeed)
        {
            (Vector3 point, Vector3 inward, Vector3 back) = CarImpactFeedback.ContactFrame(car, mirrored.WallContactSide);
            Grind(point, inward, back, mirrored.Speed, dt);
        }
        else
        {
            previousGrindPoint = null;
        }
    }

    /// <summary>
    /// Points backwards along the wall. A car heading straight into it leaves almost nothing after
    /// the projection, so below a length of 0.01 the body's own forward is projected instead.
    /// </summary>
    Vector3 BackwardTangent(Vector3 inward)
    {
        Vector3 back = -car.DesiredTravelForward.Flat.ProjectOnPlane(inward);
        if (back.LengthSquared() < 0.0001f) back = -Node.Forward.ProjectOnPlane(inward);
        return GroundFx.Along(back, -Node.Forward);
    }

    void Burst(Vector3 point, Vector3 inward, Vector3 back, float severity)
    {
        // The weight starts at 0.35, so even a weak burst is well above the minimum: with the
        // defaults, severity 0 gives 55 sparks and severity 1 gives 110.
        int count = RoundToInt(Lerp(impactBurstMin, impactBurstMax, severity * 0.65f + 0.35f));
        float push = severity * 0.7f + 0.65f;
        for (int i = 0; i < count; i++)
        {
            Emit(SparkKind.Sparks, point, inward * (push * Chance.Range(1.6f, 5.5f)) + back * Chance.Range(0.8f, 5.5f)
                + Vector3.Up * Chance.Range(0.3f, 2.2f) + Chance.InsideSphere() * Chance.Range(0.3f, 1.6f), severity);
        }
        // Embers come on top of the sparks, 33 for a burst of 110, and emberFraction plays no part
        // here.
        for (int i = RoundToInt(count * 0.3f); i > 0; i--)
        {
            Emit(SparkKind.Embers, point, inward * (push * Chance.Range(0.6f, 2.2f)) + back * Chance.Range(0.3f, 2.4f)
                + Vector3.Up * Chance.Range(0.4f, 1.8f) + Chance.InsideSphere() * 0.6f, severity);
        }
        Flash(point, severity);
    }

    void Grind(Vector3 point, Vector3 inward, Vector3 back, float speed, float dt)
    {
        // Carries the fraction over so that the density does not depend on frame rate: 10 metres a
        // second for 1/60 s adds 2.33, which emits 2 and keeps 0.33.
        grindAccumulator += MathF.Min(maximumGrindRate, grindSparksPerMeter * speed) * dt;
        int count = Math.Min((int)grindAccumulator, MaximumGrindSparksPerFrame);
        if (count < 1) return;
        grindAccumulator -= count;

        Vector3 from = previousGrindPoint ?? point;
        // A gap longer than 3 metres or half a second of travel is taken for a jump to another
        // contact, not a stretch that was scraped. At 20 metres a second the limit is 10 metres.
        if (Vector3.Distance(from, point) > MathF.Max(LeastJump, speed / 2f)) from = point;
        float along = MathF.Min(speed, MaximumTangentialSparkSpeed);
        for (int i = 1; i <= count; i++)
        {
            SparkKind kind = DrawKind();
            Vector3 velocity = back * (along * Chance.Range(0.35f, 0.75f)) + inward * Chance.Range(0.1f, 0.9f)
                + Vector3.Up * Chance.Range(0.05f, 0.8f) + Chance.InsideSphere() * 0.4f;
            // The share runs from 1/count to 1, so the last spark sits on the current point and
            // the previous point, already used, gets none. The cast prevents integer division.
            Emit(kind, Vector3.Lerp(from, point, i / (float)count), Slowed(velocity, kind), along / MaximumTangentialSparkSpeed);
        }
        // Reached only when sparks were emitted, so frames that emit none leave their stretch to
        // be covered by the next one.
        previousGrindPoint = point;
    }
}

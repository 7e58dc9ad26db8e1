/*
 * Turns what an ITyreEffectSource reports of spin, side slip, drift braking and fast steering into
 * a strength and a rate for two smoke slots per wheel: the wheel's own index for drive spin, and
 * the one CarWheels.Count further on for slip. SetSource has to come before the first frame, or
 * the component switches itself off. OnLateFrame works from changes since the last frame, so the
 * previous steer and position are carried over. Wall bursts come apart from that, through the
 * source's WallHit event.
 */
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>
/// Smoke and wall sparks of a car that nobody drives, from what its source reports of its tyres. It lays its puffs along the way of
/// each wheel, so that a fast car leaves a trail.
/// </summary>
public sealed partial class TyreSmokeController : Component
{
    const float DriftSmokeThreshold = 0.14f, PhysicalSlipSmokeThreshold = 0.36f;
    const float MaxRearEmissionRate = 3200f, MaxLateralEmissionRate = 180f, MaxScrubEmissionRate = 140f, MaxFrontEmissionRate = 14f;
    const float BurnoutEmissionBoost = 3f, DriftBrakeSmoke = 0.45f;
    /// <summary>
    /// Steering change per second: a smoothed rate of 1.35, halfway from 0.7 to 2, makes scrub 0.5.
    /// </summary>
    const float QuickTurnScrubThreshold = 0.7f, QuickTurnScrubFull = 2f, MinSpeedForScrub = 5f, SteerRateSmoothSharpness = 20f;
    const float CarVelocityFollowSharpness = 18f, MinimumInheritedVelocityCap = 10f, InheritedVelocitySpeedMultiplier = 1.35f;
    const float WallImpactBurstCount = 40f, MaxWallScrapeEmissionRate = 60f;

    [Authored] public Material? smokeMaterial;
    [Authored(Optional = true)] public Node wallContactLeft, wallContactRight;

    ITyreEffectSource car;
    float prevSmoothedSteer, smoothedSteerRate;
    Vector3 previousCarPosition, smoothedCarVelocity;

    protected override int Order => HookOrder.AfterCameras;

    public void SetSource(ITyreEffectSource source)
    {
        if (source == null || source == car) return;
        // Let go of the old source first, or its wall hits would still burst here.
        car?.WallHit -= OnWallHit;
        car = source;
        car.WallHit += OnWallHit;
        // Start from the new source's steer, or the gap between the two would count as a sudden
        // turn.
        prevSmoothedSteer = car.SmoothedSteer;
    }

    /// <param name="side">Above 0 for a wall on the right.</param>
    public void OnWallHit(float side, float severity) =>
        (side > 0f ? wallSmokeRight : wallSmokeLeft)?.Emit(RoundToInt((Clamp01(severity) * 0.75f + 0.25f) * WallImpactBurstCount));

    protected override void OnFirstFrame()
    {
        if (car == null)
        {
            Log.Warning("[TyreSmokeController] No ITyreEffectSource assigned: this controller only drives ghost/replay smoke. "
                + "A live car should use SimpleTyreSmoke.");
            Enabled = false;
            return;
        }
        BuildSystems();
        (prevSmoothedSteer, previousCarPosition) = (car.SmoothedSteer, Node.Position);
    }

    protected override void OnDestroy()
    {
        car?.WallHit -= OnWallHit;
        foreach (WheelSmoke smoke in wheelSmoke) smoke.System.OrNull()?.Node.Destroy();
    }

    protected override void OnLateFrame()
    {
        if (!car.IsAlive()) return;
        // The steer rate and the velocity are divided by this, so a frame of zero length must not
        // reach them.
        float dt = MathF.Max(Time.Frame, 0.0001f);
        FollowCar(dt);

        smoothedSteerRate = Smooth.Towards(smoothedSteerRate, MathF.Abs(car.SmoothedSteer - prevSmoothedSteer) / dt, SteerRateSmoothSharpness, dt);
        prevSmoothedSteer = car.SmoothedSteer;
        float scrub = car.Speed >= MinSpeedForScrub ? InverseLerp(QuickTurnScrubThreshold, QuickTurnScrubFull, smoothedSteerRate) : 0f;
        float brake = car.IsDriftBraking ? DriftBrakeSmoke : 0f;
        float burnout = 1f + (BurnoutEmissionBoost - 1f) * Clamp01(car.BurnoutIntensity01);
        var character = DrivetrainCharacter.For(car.DriveLayout);

        float frontSlip = MathF.Max(SlipOf(0), SlipOf(1)), rearSlip = MathF.Max(SlipOf(2), SlipOf(3));
        float rearRate = scrub > rearSlip ? MaxScrubEmissionRate : MaxLateralEmissionRate;
        // The strongest cause picks the rate for the whole axle: brake 0.45 over slip 0.3 with no
        // scrub gives 14, while scrub 0.5 would give 140.
        float frontRate = scrub > MathF.Max(frontSlip, brake) ? MaxScrubEmissionRate : brake > frontSlip ? MaxFrontEmissionRate : MaxLateralEmissionRate;
        for (int wheel = 0; wheel < CarWheels.Count; wheel++)
        {
            if (!wheels[wheel].IsAlive()) continue;
            bool front = CarWheels.IsFront(wheel);
            float spin = InverseLerp(DriftSmokeThreshold, 1f, car.GetWheelDriveSpin01(wheels[wheel]));
            // Burnout multiplies the rate by 1 to 3: an intensity of 0.5 gives 2, so 6400 at a
            // smoke scale of 1.
            DriveWheel(ref wheelSmoke[wheel], spin, burnout * MaxRearEmissionRate * (front ? character.FrontSmokeScale : character.RearSmokeScale), dt);
            float slip = MathF.Max(SlipOf(wheel), front ? MathF.Max(brake, scrub) : scrub);
            DriveWheel(ref wheelSmoke[wheel + CarWheels.Count], slip, front ? frontRate : rearRate, dt);
        }
        DriveWall(wallSmokeLeft, car.IsScraping && car.WallContactSide < 0f);
        DriveWall(wallSmokeRight, car.IsScraping && car.WallContactSide > 0f);
    }

    static void DriveWall(ParticleSystem sparks, bool scrapes)
    {
        sparks.rate = scrapes ? MaxWallScrapeEmissionRate : 0f;
        if (scrapes) sparks.Play();
        else sparks.Stop();
    }

    /// <summary>
    /// A missing wheel counts as 0, so that its partner alone decides the axle's slip.
    /// </summary>
    float SlipOf(int wheel) =>
        wheels[wheel].IsAlive() ? InverseLerp(PhysicalSlipSmokeThreshold, 1f, car.GetWheelLateralSlip01(wheels[wheel])) : 0f;

    void FollowCar(float dt)
    {
        Vector3 velocity = (Node.Position - previousCarPosition) / dt;
        velocity.Y = ClampSigned(velocity.Y, 2f);
        previousCarPosition = Node.Position;
        smoothedCarVelocity += (velocity - smoothedCarVelocity) * Smooth.Factor(CarVelocityFollowSharpness, dt);
        // Bounds what a jump in position can add: at speed 40 the limit is 54, at speed 5 it is
        // 10, since 6.75 lies under the minimum.
        smoothedCarVelocity = smoothedCarVelocity.ClampLength(MathF.Max(MinimumInheritedVelocityCap, car.Speed * InheritedVelocitySpeedMultiplier));
    }
}

using static Vantor.Engine.Maths;

namespace Vantor.AI;

// The driver's hands. The throttle stays open, since the car brakes for corners by itself, as the player's does.
public sealed partial class BotDriver
{
    const float CommitRiseRate = 2.8f, CommitFallRate = 4.5f, SlowestSlide = 10f, CommitLeadIn = 14f;
    const float BrakingZoneSeconds = 2.5f, BrakingLookStep = 0.25f;
    const int BrakingLooks = 10;
    const float PressedFullyMetres = 20f, PressedMetres = 40f;

    /// <summary>How much faster than the road allows a corner is taken in a clean slide, and what a good driver adds in sweepers.</summary>
    const float SlideSpeedGain = 1.1f, FlairSpeedGain = 0.12f;

    float smoothedSlideAngle;
    SteeringHand hand;

    public float SteeringCommand { get; private set; }
    public float SlideCommitInput { get; private set; }
    public float AcceleratorInput { get; private set; }
    public float BrakeInput { get; private set; }

    void ApplyControls(float dt)
    {
        float commit = ComputeSlideCommit();
        SlideCommitInput = MoveTowards(SlideCommitInput, commit, (commit > SlideCommitInput ? CommitRiseRate : CommitFallRate) * dt);
        smoothedSlideAngle = MoveTowards(smoothedSlideAngle, DesiredSlideAngle, ComputeHandRate(LeadPlanPhase) * dt);
        WriteControls(TargetSpeed, Humanise(car.GetSteeringInputForSlideAngle(smoothedSlideAngle), dt), accelerator: 1f, ComputeBrake());
    }

    void WriteControls(float speed, float steering, float accelerator, float brake)
    {
        SteeringCommand = steering;
        AcceleratorInput = accelerator;
        BrakeInput = brake;
        car.SetTargetSpeed(speed);
        car.SetSteeringInput(steering);
        car.SetSlideCommit(SlideCommitInput);
        car.SetDriveInputs(accelerator, brake);
    }

    /// <summary>A good driver brakes harder, and so later; and anybody does with a car on his bumper, which would run into him.</summary>
    float LateBrakingSkill => MathF.Max(BrakingSkill, Pressure(ChaserGap));
    float HardestBrake => Lerp(0.5f, 1f, MathF.Max(LateBrakingSkill, catchUpAssist01));
    float BrakingDeceleration => Lerp(Lerp(6f, 14f, LateBrakingSkill), LatestBraking, Daring);
    float BrakingReaction => Lerp(Lerp(0.6f, 0.2f, LateBrakingSkill), 0f, Daring);

    /// <summary>Whoever has ground to make up brakes as late as whoever is chased.</summary>
    float Daring => MathF.Max(PlayerPressure, catchUpAssist01);

    /// <summary>The player cannot brake. Before him a driver brakes no earlier than a car by itself.</summary>
    float PlayerPressure => PlayerGap < 0f ? Pressure(-PlayerGap) : 0f;

    static float Pressure(float gap) => 1f - InverseLerp(PressedFullyMetres, PressedMetres, gap);

    /// <summary>A target speed only shuts the throttle, and the car's own corner brake rests under nitro and in a clean slide.</summary>
    float ComputeBrake()
    {
        float speed = car.ActualSpeed;
        float limit = MathF.Min(MathF.Min(TrafficSpeedCap, smoothedRendezvousSpeedCap), CornerSpeedLimit(speed));
        return HardestBrake * InverseLerp(0.5f, 4f, speed - limit);
    }

    /// <summary>The speed from which the corners ahead can still be braked for.</summary>
    float CornerSpeedLimit(float speed)
    {
        // Without a slide the car's own brake is as late as can be, and on the outside that is soon enough.
        float limit = InsideSpeedLimit(speed);
        if ((IsPassing || traffic.Now.IsBeside) && !car.Nitro.Active) return limit;
        int index = trackData.CornerIndexAt(car.RoadDistance, BrakingZoneSeconds * speed);
        if (index < 0) return limit;
        float flair = IsDriftLead ? 0f : CorneringSkill * (1f - Corners[index].severity);
        bool careful = car.Nitro.Active || PredictionClearance < 0f;
        float gain = (careful ? 1f : SlideSpeedGain) + FlairSpeedGain * flair, pressure = PlayerPressure, braking = BrakingDeceleration;
        for (int i = 1; i <= BrakingLooks; i++)
        {
            float metres = i * BrakingLookStep * speed, room = MathF.Max(0f, metres - BrakingReaction * speed);
            float corner = gain * trackData.CornerSpeedAt(car.RoadDistance + metres);
            corner = car.ExternalPaceMultiplier * MathF.Max(corner, Lerp(corner, OwnCornerSpeedAt(car.RoadDistance + metres), pressure));
            limit = MathF.Min(limit, MathF.Sqrt(Square(corner) + 2f * braking * room));
        }
        return limit;
    }

    /// <summary>What this car can do in a bend, with its parts; 0 if nobody knows.</summary>
    float OwnCornerSpeedAt(float distance) =>
        car.AdaptiveTrackSpeedProfile is { } profile
            && profile.TrySampleBestCorneringLimit(trackData.Road.DriveReversed, trackData.WrapDistance(distance), out float kmh) ? kmh / KmhPerMps : 0f;

    /// <summary>Degrees of slide a second.</summary>
    float ComputeHandRate(CornerPlanPhase phase)
    {
        float leadRate = phase == CornerPlanPhase.Transition ? Settings.transitionHandRate : Settings.settledHandRate;
        float rate = IsDriftLead ? leadRate : Lerp(58f, 150f, CorneringSkill);
        return rate * Lerp(0.8f, 1.15f, Skill) * (1f - 0.12f * Pressure01) * (RecoveryTimer > 0f ? 1.2f : 1f);
    }

    float ComputeSlideCommit()
    {
        if (RecoveryTimer > 0f || SafetyIntervention || car.ActualSpeed < SlowestSlide) return 0f;
        if (IsDriftLead) return ComputeLeadCommit();

        float distance = car.RoadDistance;
        int index = trackData.CornerIndexAt(distance, CommitLeadIn);
        if (index < 0) return 0f;
        var corner = Corners[index];
        float weight =
            RaceTrackData.Band(distance, corner.entryDistance - CommitLeadIn, corner.apexDistance, corner.apexDistance, corner.exitDistance + 8f);
        return weight * Strategy[index].StyleCommit * (1f - 0.8f * catchUpAssist01);
    }

    /// <summary>Adds what a hand does to it, and the wobble that gives a coming mistake away.</summary>
    float Humanise(float steering, float dt)
    {
        if (Difficulty.HandNoise is > 0f and float noise) steering = hand.Follow(steering, noise, Seed, dt);
        if (Mistakes.Wobble is not 0f and var degrees) steering += InputForWobble(degrees);
        return ClampSigned(steering);
    }

    /// <summary>
    /// The gentler of both sides. Away from a bend a car gives so little slide that asking for the same there would throw it across the road.
    /// </summary>
    float InputForWobble(float degrees)
    {
        float there = car.GetSteeringInputForSlideAngle(degrees), back = car.GetSteeringInputForSlideAngle(-degrees);
        return MathF.Abs(there) < MathF.Abs(back) ? there : -back;
    }
}

using static Vantor.Engine.Maths;

namespace Vantor.AI;

// The rival's judged run in a drift battle: it holds the car on a plan made for the stretch, in place of all other driving.
public sealed partial class BotDriver
{
    const float PilotCommitBase = 0.7f, PilotCommitGainP = 0.6f, PilotCommitGainI = 1.2f, PilotCommitRate = 3.5f;
    const float PilotSideDeadband = 6f, PilotMinHoldBeforeFlip = 0.3f, PilotCrossSeconds = 0.12f, PilotNewSideSeconds = 0.5f;
    const float PilotLiftThrottle = 0.6f, PilotAngleClamp = LargestSlideAngle, PilotChordSag = 0.6f, PilotSpeedLeadSeconds = 0.25f;
    const float PilotGuardCommitEase = 0.5f, PilotGuardNudge = 0.5f, PilotGuardOverride = 0.25f;
    const float PilotGuardLift = 0.3f, PilotGuardSpeedCut = 0.25f;
    const float PilotBrakeDeadband = 0.5f, PilotBrakeRamp = 4f, PilotBrakeMax = 0.5f;

    DriftBattleRivalPlan pilotPlan;
    float pilotCommitI;

    /// <summary>Seconds for which the hands stay straight while the slide changes sides.</summary>
    float pilotNeutral;
    int pilotSide;

    public bool DriftPilotActive { get; private set; }
    public DriftBattleRivalPlan? DriftPilotPlan => DriftPilotActive ? pilotPlan : null;

    /// <summary>Zone accuracy, drift quality and transfer quality.</summary>
    public Vector3 DriftPilotDials { get; set; }
    public float DriftPilotGuard { get; set; }
    public float DriftPilotSinceFlip { get; private set; }
    public float DriftPilotHands => smoothedSlideAngle;
    public float DriftPilotCommit => SlideCommitInput;

    /// <summary>The same driver drives the same stretch alike every time.</summary>
    public void BeginDriftBattlePilot(string stretchKey, DriftStretch stretch)
    {
        EndDriftBattlePilot();
        if (!IsConfigured) return;
        DriftPilotDials = new Vector3(Profile.zoneAccuracy, Profile.driftQuality, Profile.transferQuality);
        int runSeed = DriftBattleRivalPlan.StableHash(stretchKey) ^ (Profile.seed * 73856093);
        var body = new DriftBattleRivalPlan.CarLimits(car.MaximumDriftAngle, car.MaxSpeed, car.BodyHalfWidth, car.BodyHalfLength);
        pilotPlan ??= new DriftBattleRivalPlan();
        pilotPlan.Build(trackData, Settings.rivalPilot, runSeed, DriftPilotDials, body, stretch);
        DriftPilotActive = pilotPlan.Count > 1;
    }

    public void EndDriftBattlePilot()
    {
        DriftPilotActive = false;
        ResetPilotState();
    }

    public void ResetPilotState()
    {
        ResetPathFilters();
        pilotSide = 0;
        DriftPilotSinceFlip = pilotCommitI = pilotNeutral = LeadPlanStrength = RecoveryTimer = 0f;
        TargetLateral = SlideCommitInput = AcceleratorInput = BrakeInput = smoothedSlideAngle = SteeringCommand = 0f;
    }

    void ApplyDriftPilot(float dt)
    {
        (float distance, float speed) = (car.RoadDistance, car.ActualSpeed);
        (float lateral, float angle, float gate) = pilotPlan.Sample(distance);
        float guard = DriftPilotGuard = PilotWallGuard(distance, speed, angle, ref lateral);
        gate *= 1f - PilotGuardCommitEase * guard;
        float soon = distance + PilotSpeedLeadSeconds * speed;
        (TargetLateral, TargetSpeed) = (lateral, MathF.Min(car.MaxSpeed, pilotPlan.SpeedAt(soon) * (1f - PilotGuardSpeedCut * guard)));

        CommitToAngle(angle, gate, dt);
        float hands = ChangeSides(ComputeDesiredSlideAngle(distance, speed, lateral), gate, dt);
        smoothedSlideAngle = MoveTowards(smoothedSlideAngle, hands, (1f + guard) * pilotPlan.YawRateCap * dt);

        float lifted = pilotNeutral > 0f ? Lerp(PilotLiftThrottle, 1f, pilotPlan.TransferQuality) : 1f;
        float tooFast = speed - MathF.Max(TargetSpeed, pilotPlan.FloorAt(soon)) - PilotBrakeDeadband;
        WriteControls(TargetSpeed, car.GetSteeringInputForSlideAngle(smoothedSlideAngle),
            MathF.Min(lifted, Lerp(1f, PilotGuardLift, guard)), PilotBrakeMax * Clamp01(tooFast / PilotBrakeRamp));
    }

    void CommitToAngle(float angle, float gate, float dt)
    {
        float error = (angle - MathF.Abs(car.BodyDriftAngle)) / MathF.Max(angle, 10f);
        if (gate > 0.5f && car.ActualSpeed > 8f && pilotNeutral <= 0f)
            pilotCommitI = ClampSigned(pilotCommitI + PilotCommitGainI * error * dt, 0.5f);
        float commit = gate * MathF.Min(pilotPlan.CommitCeiling, Clamp01(PilotCommitBase + pilotCommitI + PilotCommitGainP * error));
        SlideCommitInput = MoveTowards(SlideCommitInput, commit, PilotCommitRate * dt);
    }

    /// <summary>Between two slides the hands rest, and the new one opens gradually; a near wall allows neither.</summary>
    float ChangeSides(float angle, float gate, float dt)
    {
        DriftPilotSinceFlip += dt;
        int side = MathF.Abs(angle) > PilotSideDeadband ? Math.Sign(angle) : pilotSide;
        if (side != pilotSide)
        {
            if (pilotSide != 0 && DriftPilotSinceFlip > PilotMinHoldBeforeFlip && gate > 0.5f)
                pilotNeutral = MathF.Max(0f, pilotPlan.NeutralSeconds - PilotCrossSeconds);
            (DriftPilotSinceFlip, pilotSide) = (0f, side);
        }

        if (DriftPilotGuard > PilotGuardOverride)
            (pilotNeutral, DriftPilotSinceFlip) = (0f, MathF.Max(DriftPilotSinceFlip, PilotNewSideSeconds));
        if (pilotNeutral <= 0f)
            return ClampSigned(angle, Lerp(pilotPlan.NewSideAngle, PilotAngleClamp, DriftPilotSinceFlip / PilotNewSideSeconds));
        pilotNeutral -= dt;
        return 0f;
    }

    /// <returns>From 0, with room to spare, to 1. The lateral offset moves to the roomier side by as much.</returns>
    float PilotWallGuard(float distance, float speed, float targetAngle, ref float lateral)
    {
        if (!trackData.TryGetFrame(distance, out _, out Vector3 tangent, out _)) return 0f;
        RivalPilotRanges ranges = Settings.rivalPilot;
        float yaw = Node.Forward.Flat.Angle(tangent.Flat);
        float sweep = MathF.Max(yaw, MathF.Min(targetAngle, yaw + RivalPilotRanges.At(ranges.sweepAllowance, DriftPilotDials.Y)));
        float needed = SweptHalfWidth(car, MathF.Min(sweep, 90f)) + pilotPlan.WallMargin;
        float predicted = car.LateralOffset + ranges.guardSeconds * car.LateralSpeed, soon = distance + ranges.guardSeconds * speed;
        float right = trackData.NarrowerHalfWidth(distance, soon, 1f) - needed - predicted;
        float left = trackData.NarrowerHalfWidth(distance, soon, -1f) - needed + predicted;

        float guard = Clamp01(1f - MathF.Min(right, left) / ranges.guardBand);
        lateral += guard * ClampSigned((right - left) / 2f, ranges.guardBand + PilotGuardNudge);
        return guard;
    }

    /// <summary>Shortens a look-ahead whose straight line would cut a tight bend.</summary>
    float PilotChordCap(float lookAhead)
    {
        float distance = car.RoadDistance;
        if (!trackData.TryGetFrame(distance, out Vector3 first, out _, out _)
            || !trackData.TryGetFrame(distance + lookAhead / 2f, out Vector3 middle, out _, out _)
            || !trackData.TryGetFrame(distance + lookAhead, out Vector3 last, out _, out _)) return lookAhead;
        Vector2 chord = (last - first).XZ;
        float sag = chord.Length() < 1f ? 0f : MathF.Abs(chord.PerpDot((middle - first).XZ)) / chord.Length();
        return sag > PilotChordSag ? lookAhead * MathF.Sqrt(PilotChordSag / sag) : lookAhead;
    }
}

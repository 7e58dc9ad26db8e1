using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// The other cars: room for one alongside, patience behind a slower one, then a pass, and a shut door for a faster one.
public sealed partial class BotDriver
{
    const float TrafficScanDistance = 65f, WidestTacticalOffset = 4f;
    const float AlongsideLength = 2f, DoorRoom = 0.8f, OverlapRoom = 0.5f;

    /// <summary>On a mountain road a pass is a matter of inches.</summary>
    const float PassingRoom = 0.05f, PassFollowShare = 0.5f;
    const float PassCheckAhead = 18f, PassGivenUpAt = 20f, WidestCover = 2.2f, SharpestPassingBend = 0.008f;

    float blockedTimer;
    CarController_V2 overtakeTarget;
    int overtakeSide;

    /// <summary>Where the driver would be now on an empty road.</summary>
    float ownLine;

    /// <summary>Metres right of the driver's own line.</summary>
    public float TacticalOffset { get; private set; }
    public float TrafficSpeedCap { get; private set; } = NoLimit;
    public float RivalAheadGap { get; private set; } = NoLimit;
    public float ChaserGap { get; private set; } = NoLimit;

    float EffectiveAggression => Clamp01(Lerp(Profile.aggression, 1f, catchUpAssist01));

    static bool IsRaceCarActive(CarController_V2 other) => RaceSession.IsCarActive(other);

    float GapTo(CarController_V2 other) => road.SignedDistanceDelta(car.RoadDistance, other.RoadDistance);

    float HalfLengths(CarController_V2 other) => other.BodyHalfLength + car.BodyHalfLength;

    float HalfWidths(CarController_V2 other) => other.BodyHalfWidth + car.BodyHalfWidth;

    float Separation(CarController_V2 other) => MathF.Abs(other.LateralOffset - car.LateralOffset);

    float LeastSeparationSoon(CarController_V2 other)
    {
        float now = other.LateralOffset - car.LateralOffset, soon = now + (other.LateralSpeed - car.LateralSpeed) * BrakingSeconds;
        return now * soon < 0f ? 0f : MathF.Min(MathF.Abs(now), MathF.Abs(soon));
    }

    void UpdateTraffic(float dt)
    {
        TrafficSpeedCap = RivalAheadGap = ChaserGap = NoLimit;
        if (IsDriftLead)
        {
            EndPass();
            (blockedTimer, TacticalOffset) = (0f, MoveTowards(TacticalOffset, 0f, 5f * dt));
            return;
        }
        if (RaceSession.Instance is not { } session) return;

        float offset = ScanField(session.Entrants, out Neighbour ahead, out Neighbour behind);
        if (ahead.Car != null) offset += FollowAndOvertake(ahead.Car, ahead.ClearGap, dt);
        else
        {
            EndPass();
            blockedTimer = MathF.Max(0f, blockedTimer - 2f * dt);
        }
        if (behind.Car != null) offset += Defend(behind.Car, behind.ClearGap);
        TacticalOffset = MoveTowards(TacticalOffset, ClampSigned(offset, WidestTacticalOffset), Lerp(2.5f, 5f, Profile.aggression) * dt);
    }

    /// <returns>How far to step aside for cars that are level.</returns>
    float ScanField(IReadOnlyList<Entrant> entrants, out Neighbour ahead, out Neighbour behind)
    {
        ahead = behind = new Neighbour(null, NoLimit);
        float sidestep = 0f;
        for (int i = 0; i < entrants.Count; i++)
        {
            CarController_V2 other = entrants[i].Car;
            if (other == LegacyCar || !IsRaceCarActive(other)) continue;
            float gap = GapTo(other), clear = MathF.Abs(gap) - HalfLengths(other);
            if (gap >= 0f) RivalAheadGap = MathF.Min(RivalAheadGap, gap);
            else ChaserGap = MathF.Min(ChaserGap, -gap);

            ref Neighbour nearest = ref gap >= 0f ? ref ahead : ref behind;
            if (MathF.Abs(gap) < TrafficScanDistance && clear < nearest.ClearGap) nearest = new Neighbour(other, clear);
            float squeeze = HalfWidths(other) + DoorRoom - Separation(other);
            if (clear < AlongsideLength && squeeze > 0f) sidestep -= 1.1f * squeeze * Sign(other.LateralOffset - car.LateralOffset);
        }
        return sidestep;
    }

    float FollowAndOvertake(CarController_V2 ahead, float clearGap, float dt)
    {
        bool hunting = catchUpAssist01 > 0.05f && ahead == GameManager.Instance?.PlayerCar;
        float urge = hunting ? catchUpAssist01 : 0f;
        float aggression = Lerp(EffectiveAggression, 1f, urge);
        float following = Lerp(6f, 2.2f, aggression) + car.ActualSpeed * Lerp(0.24f, 0.1f, aggression);
        if (ahead == overtakeTarget) following *= PassFollowShare;
        bool inLine = LeastSeparationSoon(ahead) < HalfWidths(ahead) + (ahead == overtakeTarget ? PassingRoom : OverlapRoom);
        bool heldUp = inLine && clearGap < following * (hunting ? 1f : 2.2f);

        if (inLine) TrafficSpeedCap = MathF.Max(0.55f * ahead.ActualSpeed, ahead.ActualSpeed + 0.85f * (clearGap - following));
        blockedTimer = MathF.Max(0f, blockedTimer + (heldUp ? dt : -dt));
        if (hunting && inLine && clearGap < 3f * following) blockedTimer += 3f * dt;

        float patience = Lerp(Lerp(3.4f, 0.65f, aggression), 0.35f, urge);
        if (overtakeSide == 0 && blockedTimer > patience) TryBeginPass(ahead);
        if (overtakeSide == 0) return 0f;

        CarController_V2 target = IsRaceCarActive(overtakeTarget) ? overtakeTarget : ahead;
        float lane = target.LateralOffset + PassWidth(target, aggression) * overtakeSide;
        float gap = GapTo(target), level = HalfLengths(target) + AlongsideLength;
        bool doorShut = gap > level && !LaneFits(target.LateralOffset + HalfWidths(target) * overtakeSide);
        if (gap > PassGivenUpAt || gap < -level || doorShut) EndPass();
        // The wrong line through a real bend only loses ground: until the nose is in, it is taken in the other's wake.
        bool tuckedIn = gap > level && MathF.Abs(car.UpcomingCurvature) > SharpestPassingBend;
        return tuckedIn ? 0f : lane - ownLine;
    }

    float PassWidth(CarController_V2 other, float aggression) => HalfWidths(other) + Lerp(1.1f, 0.55f, aggression);

    /// <summary>On the inside of the next bend if there is room, else round the outside.</summary>
    void TryBeginPass(CarController_V2 ahead)
    {
        blockedTimer = 0f;
        int preferred = (int)(MathF.Abs(car.UpcomingCurvature) > 5e-4f ? Sign(car.UpcomingCurvature) : -Sign(ahead.LateralOffset));
        foreach (int side in (ReadOnlySpan<int>)[preferred, -preferred])
        {
            if (!LaneFits(ahead.LateralOffset + side * (HalfWidths(ahead) + OverlapRoom))) continue;
            (overtakeTarget, overtakeSide) = (ahead, side);
            return;
        }
    }

    bool LaneFits(float lane) =>
        MathF.Abs(trackData.ClampLateral(car.RoadDistance + PassCheckAhead, lane, car.BodyHalfWidth + 0.45f) - lane) <= 0.1f;

    void EndPass() => (overtakeTarget, overtakeSide) = (null, 0);

    /// <summary>Covers the inside of the next corner, or on a long straight the chaser's own line.</summary>
    float Defend(CarController_V2 chaser, float clearGap)
    {
        float distance = car.RoadDistance;
        bool threatens = clearGap > 0.5f && clearGap < Lerp(7f, 16f, Profile.defending) && chaser.TargetSpeed > car.ActualSpeed + 0.2f;
        if (!threatens || trackData.CornerIndexAt(distance, 18f) >= 0) return 0f;

        float cover = chaser.LateralOffset;
        if (NextCornerAhead(distance) is >= 0 and int next && Corners[next].entryDistance - distance < 120f)
        {
            int inside = Corners[next].direction;
            cover = inside * MathF.Min(WidestCover, 0.42f * trackData.LaneHalfWidthAt(distance + 20f, inside));
        }
        return ClampSigned(cover - ownLine, WidestCover) * Profile.defending;
    }

    /// <summary>The clear gap is from bumper to bumper.</summary>
    readonly record struct Neighbour(CarController_V2 Car, float ClearGap);
}

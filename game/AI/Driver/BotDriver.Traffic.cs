using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// The other cars: room for one alongside, and a door half shut for a faster one.
public sealed partial class BotDriver
{
    const float TrafficScanDistance = 65f, WidestTacticalOffset = 4f;
    const float AlongsideLength = 2f, DoorRoom = 0.8f, WidestCover = 2.2f, WidestSqueeze = 1.7f;

    /// <summary>Any further off its line, a car brakes so much earlier that it opens the door.</summary>
    const float CheapestCover = 0.6f;

    /// <summary>Nobody who will be beside another car so soon still throws his own into a slide.</summary>
    const float NoticeSeconds = 0.6f;

    /// <summary>Where the driver would be now on an empty road.</summary>
    float ownLine;

    /// <summary>Door to door with another car, where nobody slides.</summary>
    bool isBeside, soonBeside;

    /// <summary>Another car is level, in whichever lane.</summary>
    bool isFlanked;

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

    void UpdateTraffic(float dt)
    {
        heldLane = soonBeside && IsWetBendNear ? heldLane ?? car.LateralOffset : null;
        TrafficSpeedCap = RivalAheadGap = ChaserGap = NoLimit;
        boxedIn = isBeside = soonBeside = isNearInRain = isFlanked = isLeavingLane = isLeftTaken = isRightTaken = evades = false;
        setsUpShot = false;
        wayHold = MathF.Max(0f, wayHold - dt);
        sincePassed += dt;
        if (sincePassed > RejoinSeconds) passed = null;
        (laneFrom, laneTo) = (-NoLimit, NoLimit);
        if (IsDriftLead)
        {
            EndPass();
            (blockedTimer, TacticalOffset) = (0f, MoveTowards(TacticalOffset, 0f, 5f * dt));
            return;
        }
        if (RaceSession.Instance is not { } session) return;

        float offset = ScanField(session.Entrants, out Neighbour ahead, out Neighbour behind);
        if (ahead.Car != null) offset += FollowAndOvertake(ahead.Car, ahead.ClearGap, dt);
        else if (IsPassing && IsRaceCarActive(overtakeTarget)) offset += Pass(overtakeTarget, EffectiveAggression);
        else
        {
            EndPass();
            blockedTimer = MathF.Max(0f, blockedTimer - 2f * dt);
        }
        if (behind.Car != null && waySide == 0f) offset += Defend(behind.Car, behind.ClearGap);
        TacticalOffset = MoveTowards(TacticalOffset, ClampSigned(offset, WidestTacticalOffset), Lerp(2.5f, 5f, Profile.aggression) * dt);
    }

    /// <returns>How far to step aside for cars that are level.</returns>
    float ScanField(IReadOnlyList<Entrant> entrants, out Neighbour ahead, out Neighbour behind)
    {
        ahead = behind = new Neighbour(null, NoLimit);
        float sidestep = 0f;
        CarController_V2 arriving = null;
        for (int i = 0; i < entrants.Count; i++)
        {
            CarController_V2 other = entrants[i].Car;
            if (other == LegacyCar || !IsRaceCarActive(other)) continue;
            float gap = GapTo(other), clear = MathF.Abs(gap) - HalfLengths(other);
            if (gap >= 0f) RivalAheadGap = MathF.Min(RivalAheadGap, gap);
            else ChaserGap = MathF.Min(ChaserGap, -gap);

            ref Neighbour nearest = ref gap >= 0f ? ref ahead : ref behind;
            if (MathF.Abs(gap) < TrafficScanDistance && clear < nearest.ClearGap) nearest = new Neighbour(other, clear);
            KeepOffTheLaneOf(other, gap, clear);
            if (gap >= 0f) KeepDistance(other, clear);
            // Of several, the one in whose way he is most. He returns to his line once that one is through.
            bool isThrough = gap >= 0f && clear > 0f, inTheWay = arriving == null || Separation(other) < Separation(arriving);
            if (!isThrough && inTheWay && ComesUpMuchFaster(other, clear)) arriving = other;
            if (Separation(other) < HalfWidths(other) + DoorRoom) soonBeside |= clear < NoticeSeconds * MathF.Max(0f, ClosingSpeedOf(other, gap));
            // Whoever comes up from behind must not find him braking early.
            isNearInRain |= car.Wetness01 > 0f && (gap >= 0f || clear < 0f) && clear < NearInRain + NearSoonSeconds * MathF.Max(0f, ClosingSpeedOf(other, gap));
            Evade(other, gap, clear);
            ExpectReturn(other, gap, clear);
            if (clear >= AlongsideLength) continue;
            // On a wet road two slides that begin at either edge meet in the middle.
            soonBeside |= car.Wetness01 > 0f && Separation(other) > SameLane * HalfWidths(other);
            isFlanked |= other != arriving;
            float side = Sign(car.LateralOffset - other.LateralOffset);
            isLeftTaken |= side > 0f;
            isRightTaken |= side < 0f;
            // Nobody is pressed against a wall.
            float theirs = ClampSigned(other.LateralOffset, WidestSqueeze);
            if (!(IsPassing && other == overtakeTarget)) sidestep += side * MathF.Max(0f, HalfWidths(other) + DoorRoom - side * (ownLine - theirs));
            isBeside |= clear < 0f && Separation(other) < HalfWidths(other) + DoorRoom;
        }
        if (arriving != null) MakeWay(arriving);
        else waySide = 0f;
        // Between two cars there is only the middle.
        if (laneFrom > laneTo) laneFrom = laneTo = (laneFrom + laneTo) / 2f;
        return sidestep;
    }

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
        return ClampSigned(ClampSigned(cover - ownLine, WidestCover) * Profile.defending, CheapestCover);
    }

    /// <summary>The clear gap is from bumper to bumper.</summary>
    readonly record struct Neighbour(CarController_V2 Car, float ClearGap);
}

using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>
/// What a driver makes of the other cars: room for one alongside, a door half shut for a faster one, and a way past a slower one.
/// </summary>
public sealed partial class BotTraffic(BotDriver driver)
{
    const float ScanDistance = 65f, WidestTacticalOffset = 4f;
    /// <summary>How near the road's edge a car is driven that does not slide.</summary>
    public const float LaneEdge = 0.35f;

    const float AlongsideLength = 2f, DoorRoom = 0.8f, WidestCover = 2.2f, WidestSqueeze = 1.7f;

    /// <summary>In a bend two cars are in each other's way also with so many metres between the doors: whoever is on the inside runs wide.</summary>
    const float BendRoom = 2f, BendNoticeSeconds = 1.5f;

    /// <summary>Any further off its line, a car brakes so much earlier that it opens the door.</summary>
    const float CheapestCover = 0.6f;

    /// <summary>Nobody who will be beside another car so soon still throws his own into a slide.</summary>
    const float NoticeSeconds = 0.6f;

    const float NoLimit = float.PositiveInfinity;

    readonly CarController_V2 car = driver.Car;
    readonly RaceTrackData road = driver.TrackData;

    TrafficView now = new();

    /// <summary>Where the driver would be now on an empty road.</summary>
    float ownLine;

    /// <summary>How much he has to catch up, and whether he is about to run wide.</summary>
    float catchUp;
    bool runsWide;

    /// <summary>What he sees in this step.</summary>
    public ref readonly TrafficView Now => ref now;

    /// <summary>Metres right of the driver's own line.</summary>
    public float TacticalOffset { get; private set; }

    float EffectiveAggression => Clamp01(Lerp(driver.Profile.aggression, 1f, catchUp));

    float GapTo(CarController_V2 other) => road.Road.SignedDistanceDelta(car.RoadDistance, other.RoadDistance);

    float HalfLengths(CarController_V2 other) => other.BodyHalfLength + car.BodyHalfLength;

    float HalfWidths(CarController_V2 other) => other.BodyHalfWidth + car.BodyHalfWidth;

    float Separation(CarController_V2 other) => MathF.Abs(other.LateralOffset - car.LateralOffset);

    bool IsBendNear =>
        road.CornerIndexAt(car.RoadDistance, BendNoticeSeconds * car.ActualSpeed) is >= 0 and var corner
        && road.Corners[corner].severity >= CornerStrategy.RealBend;

    public void Step(float ownLine, float catchUp, bool runsWide, float dt)
    {
        this.ownLine = ownLine;
        this.catchUp = catchUp;
        this.runsWide = runsWide;
        now = new TrafficView();
        wayHold = MathF.Max(0f, wayHold - dt);
        sincePassed += dt;
        if (sincePassed > RejoinSeconds) passed = null;
        if (driver.IsDriftLead)
        {
            overtake = default;
            blockedTimer = 0f;
            TacticalOffset = MoveTowards(TacticalOffset, 0f, 5f * dt);
            return;
        }
        if (RaceSession.Instance is not { } session) return;

        float offset = ScanField(session.Entrants, out Neighbour ahead, out Neighbour behind);
        if (ahead.Car != null) offset += FollowAndOvertake(ahead.Car, ahead.ClearGap, dt);
        else if (IsPassing && RaceSession.IsCarActive(overtake.Target)) offset += Pass(overtake.Target, EffectiveAggression);
        else
        {
            overtake = default;
            blockedTimer = MathF.Max(0f, blockedTimer - 2f * dt);
        }
        if (behind.Car != null && WaySide == 0f) offset += Defend(behind.Car, behind.ClearGap);
        TacticalOffset = MoveTowards(TacticalOffset, ClampSigned(offset, WidestTacticalOffset), Lerp(2.5f, 5f, driver.Profile.aggression) * dt);
    }

    /// <returns>How far to step aside for cars that are level.</returns>
    float ScanField(IReadOnlyList<Entrant> entrants, out Neighbour ahead, out Neighbour behind)
    {
        ahead = behind = new Neighbour(null, NoLimit);
        float sidestep = 0f;
        CarController_V2? arriving = null;
        for (int i = 0; i < entrants.Count; i++)
        {
            CarController_V2 other = entrants[i].Car;
            if (other == driver.LegacyCar || !RaceSession.IsCarActive(other)) continue;
            float gap = GapTo(other), clear = MathF.Abs(gap) - HalfLengths(other);
            if (gap >= 0f) now.AheadGap = MathF.Min(now.AheadGap, gap);
            else now.ChaserGap = MathF.Min(now.ChaserGap, -gap);

            ref Neighbour nearest = ref gap >= 0f ? ref ahead : ref behind;
            if (MathF.Abs(gap) < ScanDistance && clear < nearest.ClearGap) nearest = new Neighbour(other, clear);
            KeepOffTheLaneOf(other, gap, clear);
            if (gap >= 0f) KeepDistance(other, clear);
            // Of several, the one in whose way he is most. He returns to his line once that one is through.
            bool isThrough = gap >= 0f && clear > 0f, inTheWay = arriving == null || Separation(other) < Separation(arriving);
            if (!isThrough && inTheWay && ComesUpMuchFaster(other, clear)) arriving = other;
            float closing = MathF.Max(0f, ClosingSpeedOf(other, gap));
            float door = HalfWidths(other) + (IsBendNear ? BendRoom : DoorRoom);
            now.IsSoonBeside |= Separation(other) < door && clear < NoticeSeconds * closing;
            Evade(other, gap, clear);
            ExpectReturn(other, gap, clear);
            if (clear >= AlongsideLength) continue;
            now.IsFlanked |= other != arriving;
            float side = Sign(car.LateralOffset - other.LateralOffset);
            now.IsLeftTaken |= side > 0f;
            now.IsRightTaken |= side < 0f;
            // Nobody is pressed against a wall.
            float theirs = ClampSigned(other.LateralOffset, WidestSqueeze);
            if (!(IsPassing && other == overtake.Target))
                sidestep += side * MathF.Max(0f, HalfWidths(other) + DoorRoom - side * (ownLine - theirs));
            now.IsBeside |= clear < 0f && Separation(other) < door;
        }
        if (arriving != null) MakeWay(arriving);
        else WaySide = 0f;
        // Between two cars there is only the middle.
        if (now.LaneFrom > now.LaneTo) now.LaneFrom = now.LaneTo = (now.LaneFrom + now.LaneTo) / 2f;
        return sidestep;
    }

    /// <summary>Covers the inside of the next corner, or on a long straight the chaser's own line.</summary>
    float Defend(CarController_V2 chaser, float clearGap)
    {
        float distance = car.RoadDistance;
        bool threatens = clearGap > 0.5f && clearGap < Lerp(7f, 16f, driver.Profile.defending) && chaser.TargetSpeed > car.ActualSpeed + 0.2f;
        if (!threatens || road.CornerIndexAt(distance, 18f) >= 0) return 0f;

        float cover = chaser.LateralOffset;
        if (road.NextCornerAfter(distance) is >= 0 and int next && road.Corners[next].entryDistance - distance < 120f)
        {
            int inside = road.Corners[next].direction;
            cover = inside * MathF.Min(WidestCover, 0.42f * road.LaneHalfWidthAt(distance + 20f, inside));
        }
        return ClampSigned(ClampSigned(cover - ownLine, WidestCover) * driver.Profile.defending, CheapestCover);
    }

    /// <summary>The clear gap is from bumper to bumper.</summary>
    readonly record struct Neighbour(CarController_V2? Car, float ClearGap);
}

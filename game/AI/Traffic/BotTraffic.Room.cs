using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Nobody is rammed: a driver brakes for whoever is in the way, and stays out of a lane in which another car is, or soon will be.
public sealed partial class BotTraffic
{
    const float LaneChangeSeconds = 1f, LaneChangeSpeed = 1.5f, BrakingSeconds = 0.5f, SameLane = 0.7f, DoorGap = 0.15f;

    /// <summary>For a car that is still to be passed, the brake waits for the last moment. Behind one that brakes itself, less of it is left.</summary>
    const float LateBraking = 7f, LeastLateBraking = 2f;

    /// <summary>Metres more between the doors for each m/s by which the other is passed.</summary>
    const float RoomPerSpeed = 0.025f;
    const float OverlapRoom = 0.5f, PassFollowShare = 0.5f, WastedShotGap = 12f, ShotLaneRoom = 0.2f, TouchingGap = 1f;
    const float NearlyBurntSeconds = 0.3f;

    /// <summary>How far behind a driver who runs wide looks for a car whose lane he would take.</summary>
    const float ErrorMetres = 15f;

    /// <summary>Whoever comes up so much faster, in m/s, gets past in any case. He is left a lane while there is time.</summary>
    const float MuchFaster = 4f, WaySeconds = 2.5f, Foresight = 0.25f, WayRoom = 0.3f, WayRoomPerSpeed = 0.08f;

    /// <summary>Whoever has left the lane stays out of it for a while, also when the other's shot has burnt down.</summary>
    const float WayHoldSeconds = 0.8f, WayHoldMetres = 15f;

    /// <summary>How much faster than the reference car a tuned one takes a bend.</summary>
    const float TunedCorners = 1.15f;

    float wayHold;
    CarController_V2? leftWayTo;

    /// <summary>The side to which the driver keeps for a car that comes up much faster: 1 is right, 0 none.</summary>
    public float WaySide { get; private set; }

    /// <summary>Out of another car's way, at the price of his own line.</summary>
    public bool StepsAside => now.Evades || WaySide != 0f;

    /// <summary>How eager the driver is to help his script along by getting past the player.</summary>
    float UrgeTowards(CarController_V2 other) =>
        catchUp > 0.05f && other == GameManager.Instance?.PlayerCar ? catchUp : 0f;

    float FollowingDistance(CarController_V2 ahead, float aggression) =>
        (Lerp(6f, 2.2f, aggression) + car.ActualSpeed * Lerp(0.24f, 0.1f, aggression)) * (ahead == overtake.Target ? PassFollowShare : 1f);

    void KeepOffTheLaneOf(CarController_V2 other, float gap, float clearGap)
    {
        // Whoever has just passed does not brake for the next bend on the other's nose, nor does anybody err into one who comes by.
        float behind = runsWide ? ErrorMetres : other == passed ? RejoinMetres : AlongsideLength;
        float length = gap < 0f ? behind : AlongsideLength;
        bool soonLevel = clearGap < length + MathF.Max(0f, ClosingSpeedOf(other, gap)) * LaneChangeSeconds;
        if (!soonLevel || (clearGap > 0f && Separation(other) < SameLane * HalfWidths(other))) return;
        // It takes more than this to make a driver move over: he only comes no nearer.
        float room = SweptHalfWidths(other) + DoorGap, here = car.LateralOffset;
        if (here >= other.LateralOffset) now.LaneFrom = MathF.Max(now.LaneFrom, MathF.Min(other.LateralOffset + room, here));
        else now.LaneTo = MathF.Min(now.LaneTo, MathF.Max(other.LateralOffset - room, here));
    }

    /// <summary>The speed of a car in a second. A shot that has just been lit shows before it tells.</summary>
    static float SpeedSoon(CarController_V2 of) => of.ActualSpeed + of.Nitro.Thrust * MathF.Min(of.Nitro.ActiveRemainingSeconds, 1f);

    float SpeedOfArrival(CarController_V2 chaser) => SpeedSoon(chaser) - SpeedSoon(car);

    /// <summary>By how much the gap to another car shrinks in a second, whichever of the two is ahead.</summary>
    float ClosingSpeedOf(CarController_V2 other, float gap) => gap >= 0f ? -SpeedOfArrival(other) : SpeedOfArrival(other);

    bool ComesUpMuchFaster(CarController_V2 other, float clearGap)
    {
        // In a real bend a driver fights for his line, unless he has left it already. On its way out nobody holds off a burning shot.
        bool bends = road.CornerIndexAt(car.RoadDistance, 0f) is >= 0 and var corner && road.Corners[corner].severity >= CornerStrategy.RealBend
            && !(other.Nitro.IsActive && car.RoadDistance > road.Corners[corner].apexDistance);
        if (bends && WaySide == 0f && clearGap > AlongsideLength) return false;
        // Before a bend the one behind is always faster, until he brakes too. But nobody takes back a lane under the nose of one who still comes.
        float arrival = SpeedSoon(other);
        if (WaySide == 0f) arrival = MathF.Min(arrival, TunedCorners * road.ApproachSpeedAt(car.RoadDistance));
        float closing = arrival - SpeedSoon(car);
        if (closing > MuchFaster && clearGap < AlongsideLength + WaySeconds * closing) (wayHold, leftWayTo) = (WayHoldSeconds, other);
        else if (WaySide == 0f || other != leftWayTo || clearGap > WayHoldMetres) return false;
        return wayHold > 0f;
    }

    void MakeWay(CarController_V2 chaser)
    {
        float apart = car.LateralOffset - chaser.LateralOffset;
        float room = HalfWidths(chaser) + WayRoom + WayRoomPerSpeed * MathF.Max(0f, SpeedOfArrival(chaser));
        // Whoever comes up steers for the gap that he sees, so it stays where it is.
        if (WaySide == 0f)
        {
            float soon = apart - chaser.LateralSpeed * Foresight;
            WaySide = Sign(MathF.Abs(soon) > DoorGap ? soon : car.LateralOffset);
        }
        // Between two cars there is only room for a third if both keep to the edge.
        float lane = now.IsFlanked ? WaySide * NoLimit : chaser.LateralOffset + WaySide * room;
        now.IsLeavingLane = MathF.Abs(apart) < HalfWidths(chaser) + WayRoom;
        if (WaySide > 0f) now.LaneFrom = MathF.Min(now.LaneTo, MathF.Max(now.LaneFrom, lane));
        else now.LaneTo = MathF.Max(now.LaneFrom, MathF.Min(now.LaneTo, lane));
    }

    void KeepDistance(CarController_V2 ahead, float clearGap)
    {
        float aside = ahead == overtake.Target ? overtake.Side * (car.LateralOffset - ahead.LateralOffset) : Separation(ahead);
        // Nobody is held up by a car that shoots away, and a shot that answers another keeps him in touch.
        bool leaves = ahead.Nitro.ActiveRemainingSeconds > NearlyBurntSeconds;
        now.IsBoxedIn |= !leaves && clearGap is > 0f and < WastedShotGap && aside < HalfWidths(ahead) + ShotLaneRoom;
        if (!IsInTheWay(ahead, clearGap)) return;
        float aggression = Lerp(EffectiveAggression, 1f, UrgeTowards(ahead));
        float following = FollowingDistance(ahead, aggression);
        float tooClose = MathF.Min(following - clearGap, clearGap > TouchingGap ? Lerp(5f, 2f, aggression) : NoLimit);
        float cap = IsPassing && ahead == overtake.Target && clearGap > TouchingGap
            ? ahead.ActualSpeed + MathF.Sqrt(2f * LateBrakingBehind(ahead) * (clearGap - TouchingGap))
            : ahead.ActualSpeed - 0.85f * tooClose;
        now.SpeedCap = MathF.Min(now.SpeedCap, MathF.Max(0.55f * ahead.ActualSpeed, cap));
    }

    bool IsInTheWay(CarController_V2 ahead, float clearGap)
    {
        if (clearGap < 0f) return IsSqueezedBy(ahead);
        float closing = car.ActualSpeed - ahead.ActualSpeed;
        // Before a bend all lanes lead to one apex.
        if (closing > MuchFaster && ahead.IsBraking && IsBendNear) return true;
        if (IsPassing && ahead == overtake.Target) return !IsOutInTime(ahead, clearGap, closing);
        return MathF.Min(Separation(ahead), SeparationIn(BrakingSeconds, ahead)) < HalfWidths(ahead) + OverlapRoom;
    }

    static float LateBrakingBehind(CarController_V2 ahead) =>
        MathF.Max(LeastLateBraking, LateBraking + MathF.Min(0f, ahead.LongitudinalAcceleration));

    /// <summary>Metres between the two lines after so many seconds; 0 if they cross before.</summary>
    float SeparationIn(float seconds, CarController_V2 other)
    {
        float apart = car.LateralOffset - other.LateralOffset, then = apart + (car.LateralSpeed - other.LateralSpeed) * seconds;
        return apart * then < 0f ? 0f : MathF.Abs(then);
    }

    /// <summary>Whether the pass will be in its own lane by the time at which the driver would have to brake for the other.</summary>
    bool IsOutInTime(CarController_V2 ahead, float clearGap, float closing)
    {
        float room = PassingRoom + RoomPerSpeed * MathF.Max(0f, closing);
        float missing = HalfWidths(ahead) + room - overtake.Side * (car.LateralOffset - ahead.LateralOffset);
        if (missing <= 0f) return true;
        if (closing <= 0f) return clearGap > TouchingGap;
        float seconds = (clearGap - TouchingGap - Square(closing) / (2f * LateBrakingBehind(ahead))) / closing;
        return missing < seconds * MathF.Max(LaneChangeSpeed, overtake.Side * (car.LateralSpeed - ahead.LateralSpeed));
    }

    /// <summary>Level with a car that leaves no lane: whoever is behind gives way.</summary>
    bool IsSqueezedBy(CarController_V2 other) =>
        car.IsWallScraping || !LaneFits(other.LateralOffset + HalfWidths(other) * Sign(car.LateralOffset - other.LateralOffset));
}

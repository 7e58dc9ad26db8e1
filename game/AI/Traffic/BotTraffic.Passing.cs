using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Behind another car: patience first, then a pass is planned, and once there is a run for it the driver leaves the other's wake.
public sealed partial class BotTraffic
{
    /// <summary>On a mountain road a pass is a matter of inches.</summary>
    const float PassingRoom = 0.05f, StartingRoom = 0.25f;
    const float PassCheckAhead = 18f;

    /// <summary>A pass is given up once the other is further ahead than both of these.</summary>
    const float LostTouchMetres = 20f, LostTouchSeconds = 1.2f;

    /// <summary>Metres of lane change that a driver accepts to be on the inside of the next bend.</summary>
    const float InsideWorth = 1f;

    /// <summary>The last part of a bend, in which the line already leads out of the other's wake.</summary>
    const float SetUpSeconds = 0.6f;
    const float ShortestShotSeconds = 0.6f;

    /// <summary>Nobody swerves out and in again without end.</summary>
    const float BetweenRuns = 1.5f;

    /// <summary>Before a car is out of the other's wake and can use its nitro.</summary>
    const float PullOutSeconds = 1f;

    /// <summary>How long, and up to which lead, a driver stays out of the lane of a car that he has passed.</summary>
    const float RejoinSeconds = 2.5f, RejoinMetres = 7f;

    float blockedTimer, sincePassed;
    CarController_V2? passed;
    Overtake overtake;
    float sinceRun = BetweenRuns;

    /// <summary>Out of another car's wake and on the way past it.</summary>
    public bool IsPassing => overtake.Side != 0 && overtake.IsOnRun;

    float FollowAndOvertake(CarController_V2 ahead, float clearGap, float dt)
    {
        float urge = UrgeTowards(ahead), aggression = Lerp(EffectiveAggression, 1f, urge);
        float following = FollowingDistance(ahead, aggression);
        bool inLine = IsInTheWay(ahead, clearGap), heldUp = inLine && clearGap < following * (urge > 0f ? 1f : 2.2f);

        // Whoever comes up fast, on a car that has erred, is through with waiting at once.
        float closing = car.ActualSpeed - ahead.ActualSpeed;
        blockedTimer = MathF.Max(0f, blockedTimer + (heldUp ? dt * (1f + MathF.Max(0f, closing)) : -dt));
        if (urge > 0f && inLine && clearGap < 3f * following) blockedTimer += 3f * dt;

        float patience = Lerp(Lerp(3.4f, 0.65f, aggression), 0.35f, urge);
        // A shot that burns while the car pulls out is lost. On the grid that cost a driver 80 m.
        if (overtake.Side == 0 && blockedTimer > patience && !car.Nitro.Active) TryBeginPass(ahead);
        return overtake.Side == 0 ? 0f : Pass(RaceSession.IsCarActive(overtake.Target) ? overtake.Target : ahead, aggression);
    }

    /// <returns>How far to steer off the driver's own line.</returns>
    float Pass(CarController_V2 target, float aggression)
    {
        float gap = GapTo(target), level = HalfLengths(target) + AlongsideLength;
        // One door shuts as the other opens.
        bool doorShut = !LaneFitsBeside(target, overtake.Side);
        if (doorShut && gap > level && LaneFitsBeside(target, -overtake.Side)) (overtake.Side, doorShut) = (-overtake.Side, false);
        doorShut |= car.IsWallScraping;
        if (gap > MathF.Max(LostTouchMetres, LostTouchSeconds * car.ActualSpeed) || gap < -level || (gap > 0f && doorShut))
        {
            if (gap < -level) (passed, sincePassed) = (target, 0f);
            driver.LogPass(gap < -level ? "is past" : doorShut ? "finds the door shut by" : "has lost touch with", target);
            overtake = default;
            blockedTimer = 0f;
            return 0f;
        }

        // The wrong line through a real bend only loses ground: until the nose is in, it is taken in the other's wake.
        (float from, float to) = driver.NextStraight();
        bool promising = from < SetUpSeconds && GainBy(from, to, target) > gap - level;
        if (!promising && !overtake.IsOnRun && ChooseSide(target) is not 0 and var side) overtake.Side = side;
        bool wasOnRun = overtake.IsOnRun;
        bool inTouch = overtake.IsOnRun && (gap < LostTouchMetres || car.Nitro.Active);
        sinceRun = overtake.IsOnRun ? 0f : sinceRun + Time.Step;
        bool isLevel = gap <= level;
        overtake.IsOnRun = isLevel || (from == 0f && (inTouch ? to > 0f : promising && sinceRun > BetweenRuns));
        if (overtake.IsOnRun != wasOnRun) driver.LogPass(overtake.IsOnRun ? "pulls out behind" : "falls in again behind", target);
        bool fires = driver.Difficulty.nitro == RivalNitroPolicy.Full;
        bool needsShot = fires && overtake.IsOnRun && !now.IsBoxedIn && gap > -HalfLengths(target);
        // The wind-up may end as the road opens.
        now.SetsUpShot = fires && !overtake.IsOnRun && promising && from < RivalNitroPilot.WindUpSeconds && gap > level;
        if ((now.SetsUpShot || (needsShot && from == 0f)) && to - from > ShortestShotSeconds) driver.NitroPilot?.RequestPass();
        return overtake.IsOnRun || promising ? target.LateralOffset + PassWidth(target, aggression) * overtake.Side - ownLine : 0f;
    }

    /// <summary>Metres to be won on a car ahead, with the nitro that there is.</summary>
    float GainBy(float from, float to, CarController_V2 target)
    {
        NitroController nitro = car.Nitro;
        float burn = driver.Difficulty.nitro == RivalNitroPolicy.Full ? nitro.ActiveRemainingSeconds + nitro.ReadyShots * nitro.ShotSeconds : 0f;
        float seconds = MathF.Max(0f, to - MathF.Max(from, PullOutSeconds)), burning = MathF.Min(seconds, burn);
        return (car.ActualSpeed - target.ActualSpeed) * to + nitro.Thrust * burning * (seconds - burning / 2f);
    }

    float PassWidth(CarController_V2 other, float aggression) => HalfWidths(other) + Lerp(1.1f, 0.55f, aggression);

    void TryBeginPass(CarController_V2 ahead)
    {
        blockedTimer = 0f;
        int side = ChooseSide(ahead);
        if (side != 0) overtake = new Overtake { Target = ahead, Side = side };
    }

    /// <summary>The side to which there is less to cross, and rather the inside of the next bend; 0 if there is room on neither.</summary>
    int ChooseSide(CarController_V2 ahead)
    {
        int inside = road.NextCornerAfter(car.RoadDistance) is >= 0 and int next ? road.Corners[next].direction : 0;
        (int best, float least) = (0, NoLimit);
        foreach (int side in (ReadOnlySpan<int>)[1, -1])
        {
            float lane = ahead.LateralOffset + side * (HalfWidths(ahead) + StartingRoom);
            float cost = MathF.Abs(lane - car.LateralOffset) - (side == inside ? InsideWorth : 0f);
            if (cost < least && LaneFits(lane)) (best, least) = (side, cost);
        }
        return best;
    }

    bool LaneFitsBeside(CarController_V2 other, int side) => LaneFits(other.LateralOffset + HalfWidths(other) * side);

    bool LaneFits(float lane) =>
        MathF.Abs(road.ClampLateral(car.RoadDistance + PassCheckAhead, lane, car.BodyHalfWidth + LaneEdge) - lane) <= 0.1f;
}

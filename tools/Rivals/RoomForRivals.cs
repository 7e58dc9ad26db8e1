using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Tools;

/// <summary>Has the simple driver do what any player does: leave a car beside him room, steer round a slower one, and look before he fires.</summary>
public sealed class RoomForRivals(Entrant player, IReadOnlyList<Entrant> rivals) : Component
{
    const float NoticeMetres = 3f, NoticeSeconds = 2f, Room = 0.4f, WidestLane = 1.7f, LaneSpeed = 2.5f;
    const float BlockedCost = 5f, LaneStep = 0.1f;

    /// <summary>How far he gets across the road while nitro burns, in m/s.</summary>
    const float SwerveSpeed = 1.2f, ShotNoticeSeconds = 2.5f;

    /// <summary>What he wants on either side of him to fire between two cars. A single one moves over by as much as may still be missing.</summary>
    const float RoomBetween = 0.4f, MissingBeside = 0.4f;

    readonly List<CarController_V2> near = [];
    SimpleDriver driver;

    /// <summary>He has a shot, and road for it. If somebody is in the way, he pulls out first.</summary>
    public bool WantsShot { get; set; }

    /// <summary>Nobody fires nitro into the car before him, or into a gap that he would scrape through.</summary>
    public bool HasRoomForNitro
    {
        get
        {
            CarController_V2 car = player.Car;
            near.Clear();
            float soonest = ShotNoticeSeconds;
            foreach (Entrant rival in rivals)
            {
                float seconds = SecondsTo(rival, car.Nitro.ShotSeconds);
                if (rival.Progress <= player.Progress || seconds > ShotNoticeSeconds) continue;
                near.Add(rival.Car);
                soonest = MathF.Min(soonest, seconds);
            }
            float swerve = SwerveSpeed * soonest, from = MathF.Max(car.LateralOffset - swerve, -WidestLane);
            for (float place = from; place <= MathF.Min(car.LateralOffset + swerve, WidestLane); place += LaneStep)
            {
                bool between = near.Exists(other => other.LateralOffset < place) && near.Exists(other => other.LateralOffset > place);
                if (near.TrueForAll(other => MathF.Abs(place - other.LateralOffset) > Widths(other) + (between ? RoomBetween : -MissingBeside))) return true;
            }
            return false;
        }
    }

    protected override int Order => HookOrder.Input - 1;

    protected override void OnFirstFrame() => driver = Node.Get<SimpleDriver>();

    protected override void OnPhysicsStep()
    {
        if (driver != null) driver.lane = MoveTowards(driver.lane, WantedLane(), LaneSpeed * Time.Step);
    }

    float Widths(CarController_V2 other) => player.Car.BodyHalfWidth + other.BodyHalfWidth;

    float ClearGap(Entrant rival) =>
        MathF.Abs(rival.Progress - player.Progress) - player.Car.BodyHalfLength - rival.Car.BodyHalfLength;

    /// <summary>Until he is on the bumper of a car ahead, with nitro that burns for so long.</summary>
    float SecondsTo(Entrant rival, float burning)
    {
        float gap = MathF.Max(ClearGap(rival), 0f), closing = player.Car.ActualSpeed - rival.Car.ActualSpeed, thrust = player.Car.Nitro.Thrust;
        float won = closing * burning + thrust * Square(burning) / 2f;
        if (won < gap) return closing + thrust * burning > 0f ? burning + (gap - won) / (closing + thrust * burning) : float.MaxValue;
        return burning > 0f ? (MathF.Sqrt(MathF.Max(0f, Square(closing) + 2f * thrust * gap)) - closing) / thrust : 0f;
    }

    bool IsNear(Entrant rival) => rival.Progress <= player.Progress
        ? ClearGap(rival) <= 0f
        : ClearGap(rival) <= NoticeMetres || SecondsTo(rival, player.Car.Nitro.ActiveRemainingSeconds) < NoticeSeconds
            || (WantsShot && SecondsTo(rival, player.Car.Nitro.ShotSeconds) < ShotNoticeSeconds);

    /// <summary>The middle of the nearest gap that is wide enough, or else of the widest.</summary>
    float WantedLane()
    {
        near.Clear();
        foreach (Entrant rival in rivals)
        {
            if (IsNear(rival)) near.Add(rival.Car);
        }
        if (near.Count == 0) return 0f;
        float widest = WidestLane + MathF.Abs(driver.Cut), best = 0f, least = float.MaxValue;
        for (float place = -widest; place <= widest; place += LaneStep)
        {
            float blocked = near.Sum(car => Square(MathF.Max(0f, Widths(car) + Room - MathF.Abs(place - car.LateralOffset))));
            float cost = MathF.Abs(place - player.Car.LateralOffset) + BlockedCost * blocked;
            if (cost < least) (best, least) = (place - driver.Cut, cost);
        }
        return ClampSigned(best, WidestLane);
    }
}

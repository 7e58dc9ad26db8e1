using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Has the simple driver do what any player does: leave a car beside him room, and steer round a slower one.</summary>
public sealed class RoomForRivals(Entrant player, IReadOnlyList<Entrant> rivals) : Component
{
    const float NoticeMetres = 3f, NoticeSeconds = 2f, Room = 0.4f, WidestLane = 1.7f, LaneSpeed = 2.5f;
    const float BurnSeconds = 0.5f, BlockedCost = 5f, LaneStep = 0.1f;

    /// <summary>Nobody fires nitro into the car before him.</summary>
    const float ShotRoom = 12f;

    readonly List<CarController_V2> near = [];
    SimpleDriver driver;

    public bool HasRoomForNitro => !rivals.Any(rival => ClearGap(rival) is > 0f and < ShotRoom && rival.Progress > player.Progress
        && MathF.Abs(rival.Car.LateralOffset - player.Car.LateralOffset) < Widths(rival.Car));

    protected override int Order => HookOrder.Input - 1;

    protected override void OnFirstFrame() => driver = Node.Get<SimpleDriver>();

    protected override void OnPhysicsStep()
    {
        if (driver != null) driver.lane = Maths.MoveTowards(driver.lane, WantedLane(), LaneSpeed * Time.Step);
    }

    float Widths(CarController_V2 other) => player.Car.BodyHalfWidth + other.BodyHalfWidth;

    float ClearGap(Entrant rival) =>
        MathF.Abs(rival.Progress - player.Progress) - player.Car.BodyHalfLength - rival.Car.BodyHalfLength;

    bool IsNear(Entrant rival)
    {
        if (rival.Progress <= player.Progress) return ClearGap(rival) <= 0f;
        NitroController nitro = player.Car.Nitro;
        float burning = nitro.Thrust * MathF.Min(nitro.ActiveRemainingSeconds, BurnSeconds);
        return ClearGap(rival) <= NoticeMetres + NoticeSeconds * MathF.Max(0f, player.Car.ActualSpeed - rival.Car.ActualSpeed + burning);
    }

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
            float blocked = near.Sum(car => MathF.Max(0f, Widths(car) + Room - MathF.Abs(place - car.LateralOffset)));
            float cost = MathF.Abs(place - player.Car.LateralOffset) + BlockedCost * blocked;
            if (cost < least) (best, least) = (place - driver.Cut, cost);
        }
        return Maths.ClampSigned(best, WidestLane);
    }
}

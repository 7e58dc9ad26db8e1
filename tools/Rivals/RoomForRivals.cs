using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Has the simple driver do what any player does: leave a car beside him room, and steer round a slower one.</summary>
public sealed class RoomForRivals(Entrant player, IReadOnlyList<Entrant> rivals) : Component
{
    const float NoticeMetres = 3f, NoticeSeconds = 1.2f, Room = 0.4f, WidestLane = 1.7f, LaneSpeed = 2.5f;

    SimpleDriver driver;

    protected override int Order => HookOrder.Input - 1;

    protected override void OnFirstFrame() => driver = Node.Get<SimpleDriver>();

    protected override void OnPhysicsStep()
    {
        if (driver != null) driver.lane = Maths.MoveTowards(driver.lane, WantedLane(), LaneSpeed * Time.Step);
    }

    float WantedLane()
    {
        CarController_V2 car = player.Car;
        foreach (Entrant rival in rivals)
        {
            CarController_V2 other = rival.Car;
            float gap = rival.Progress - player.Progress, clear = MathF.Abs(gap) - car.BodyHalfLength - other.BodyHalfLength;
            float closing = MathF.Max(0f, car.ActualSpeed - other.ActualSpeed);
            if (clear > (gap > 0f ? NoticeMetres + NoticeSeconds * closing : 0f)) continue;
            float width = car.BodyHalfWidth + other.BodyHalfWidth + Room, apart = car.LateralOffset - other.LateralOffset;
            // Straight behind, the wider side is the way past.
            float side = MathF.Abs(apart) > width / 2f ? MathF.Sign(apart) : other.LateralOffset > 0f ? -1f : 1f;
            float lane = other.LateralOffset + side * width - driver.Cut;
            return Maths.ClampSigned(side > 0f ? MathF.Max(0f, lane) : MathF.Min(0f, lane), WidestLane);
        }
        return 0f;
    }
}

using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Whatever was planned, a driver who sees a touch coming within half a second steers away from it, and lifts if he is the one behind.
public sealed partial class BotTraffic
{
    const float EvasionSeconds = 0.5f, EvasionRoom = 0.15f, SlowestNearing = 0.3f;

    /// <summary>Metres by which the two bodies would meet. With less, steering alone will do.</summary>
    const float LiftingOverlap = 0.3f;

    /// <summary>Whoever was carried so near the edge comes back from it, by so many metres and so fast.</summary>
    const float EdgeRoom = 0.5f, WidestReturn = 1.8f, ReturnSpeed = 4f, ReturnNoticeSeconds = 1.6f;

    /// <summary>Two bodies that slide take more of the road.</summary>
    float SweptHalfWidths(CarController_V2 other) =>
        BotDriver.SweptHalfWidth(car, car.BodyDriftAngle) + BotDriver.SweptHalfWidth(other, other.BodyDriftAngle);

    void Evade(CarController_V2 other, float gap, float clearGap)
    {
        if (clearGap > EvasionSeconds * MathF.Max(0f, ClosingSpeedOf(other, gap))) return;
        float side = Sign(car.LateralOffset - other.LateralOffset), nearing = side * (other.LateralSpeed - car.LateralSpeed);
        // Nose to tail there is nowhere to go but back, which following sees to.
        if (nearing < SlowestNearing || (clearGap > 0f && Separation(other) < SameLane * HalfWidths(other))) return;
        float widths = SweptHalfWidths(other), overlap = widths - (Separation(other) - nearing * EvasionSeconds);
        if (overlap < -EvasionRoom) return;

        now.Evades = true;
        float lane = other.LateralOffset + other.LateralSpeed * EvasionSeconds + side * (widths + EvasionRoom);
        if (side > 0f) now.LaneFrom = MathF.Max(now.LaneFrom, lane);
        else now.LaneTo = MathF.Min(now.LaneTo, lane);
        if (gap > 0f && overlap > LiftingOverlap) now.SpeedCap = MathF.Min(now.SpeedCap, other.ActualSpeed);
    }

    /// <summary>Whoever comes up on a car that was carried to the edge passes it as if it were back already.</summary>
    void ExpectReturn(CarController_V2 other, float gap, float clearGap)
    {
        float closing = ClosingSpeedOf(other, gap), side = Sign(car.LateralOffset - other.LateralOffset);
        if (gap < 0f || clearGap < 0f || clearGap > ReturnNoticeSeconds * closing || side * other.LateralOffset > 0f) return;
        float edge = road.LaneHalfWidthAt(other.RoadDistance, -side) - other.BodyHalfWidth;
        if (MathF.Abs(other.LateralOffset) < edge - EdgeRoom || Separation(other) < SameLane * HalfWidths(other)) return;
        float back = MathF.Min(WidestReturn, ReturnSpeed * clearGap / closing);
        float lane = other.LateralOffset + side * (back + SweptHalfWidths(other) + DoorGap);
        if (side > 0f) now.LaneFrom = MathF.Max(now.LaneFrom, lane);
        else now.LaneTo = MathF.Min(now.LaneTo, lane);
    }
}

using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Whatever was planned, a driver who sees a touch coming within half a second steers away from it, and lifts if he is the one behind.
public sealed partial class BotDriver
{
    const float EvasionSeconds = 0.5f, EvasionRoom = 0.15f, SlowestNearing = 0.3f;

    /// <summary>Metres by which the two bodies would meet. With less, steering alone will do.</summary>
    const float LiftingOverlap = 0.3f;

    /// <summary>He moves at once, and faster than he changes lanes.</summary>
    bool evades;

    /// <summary>Two bodies that slide take more of the road.</summary>
    float SweptHalfWidths(CarController_V2 other) => SweptHalfWidth(car, car.BodyDriftAngle) + SweptHalfWidth(other, other.BodyDriftAngle);

    void Evade(CarController_V2 other, float gap, float clearGap)
    {
        if (clearGap > EvasionSeconds * MathF.Max(0f, ClosingSpeedOf(other, gap))) return;
        float side = Sign(car.LateralOffset - other.LateralOffset), nearing = side * (other.LateralSpeed - car.LateralSpeed);
        // Nose to tail there is nowhere to go but back, which following sees to.
        if (nearing < SlowestNearing || (clearGap > 0f && Separation(other) < SameLane * HalfWidths(other))) return;
        float widths = SweptHalfWidths(other), overlap = widths - (Separation(other) - nearing * EvasionSeconds);
        if (overlap < -EvasionRoom) return;

        evades = true;
        float lane = other.LateralOffset + other.LateralSpeed * EvasionSeconds + side * (widths + EvasionRoom);
        if (side > 0f) laneFrom = MathF.Max(laneFrom, lane);
        else laneTo = MathF.Min(laneTo, lane);
        if (gap > 0f && overlap > LiftingOverlap) TrafficSpeedCap = MathF.Min(TrafficSpeedCap, other.ActualSpeed);
    }
}

using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Seats a design's tips against the rear bumper: a little proud of its face, under its edge and off the road.</summary>
public static class ExhaustSeat
{
    public const float TipProtrusion = 0.035f, EdgeClearance = 0.012f, RoadClearance = 0.09f, RakedAboveEdge = 0.05f;    // metres
    public const float MaxDrop = 0.08f, MaxRaise = 0.04f, MaxShift = 0.3f;
    public const float RearwardDot = 0.5f, LevelRise = 0.26f, RakedRise = 0.55f;    // shares of a direction

    const float None = float.PositiveInfinity;

    /// <summary>Where the design goes below its anchor.</summary>
    public static Vector3 Offset(ExhaustMount mount, ExhaustTipSet? tipSet, float slide, CarController_V2 car)
    {
        if (mount is not { HasRearProfile: true } || tipSet is not { TipCount: > 0 }) return Vector3.Zero;
        Quaternion turn = Turn.Euler(mount.LocalEulerAngles);
        float levelLift = None, levelShift = None, lowestTip = None, rakedLift = None, rakedShift = None;
        foreach (var tip in tipSet.Tips)
        {
            Vector3 direction = turn * tip.localDirection;
            Vector3 centre = mount.LocalPosition + turn * tip.localPosition.WithX(ExhaustSpread.Map(tip.localPosition.X, slide));
            if (!mount.TrySampleRearProfile(centre.X - tip.Reach, centre.X + tip.Reach, out float face, out float edge)) continue;

            float room = edge - (centre.Y + tip.Reach);
            if (IsLevel(direction))
            {
                levelLift = Math.Min(levelLift, room - EdgeClearance);
                levelShift = Math.Min(levelShift, face - TipProtrusion - centre.Z);
                lowestTip = Math.Min(lowestTip, centre.Y - tip.Reach);
                continue;
            }

            // A raked design stands with its foot, which is at the exit, on the face.
            rakedShift = Math.Min(rakedShift, face - (mount.LocalPosition + turn * mount.exits[0]).Z);
            if (direction is { Z: <= -RearwardDot, Y: > 0 and <= RakedRise }) rakedLift = Math.Min(rakedLift, room + RakedAboveEdge);
        }

        var (lift, shift) = levelShift < None
            ? (Lift(levelLift, MaxDropFor(car, lowestTip)), levelShift)
            : (Maths.Clamp(rakedLift, -MaxDrop, 0), rakedShift);
        return shift < None ? turn.Inverted() * new Vector3(0, lift, Maths.ClampSigned(shift, MaxShift)) : Vector3.Zero;
    }

    /// <summary>Tips that would have to come down too far are left where they are.</summary>
    public static float Lift(float needed, float maxDrop) => needed < -maxDrop ? 0 : Math.Min(needed, MaxRaise);

    public static float MaxDropFor(CarController_V2 car, float lowestTip) =>
        float.IsFinite(lowestTip) && ExhaustMount.RearWheelOf(car) is var (hub, radius)
            ? Math.Max(0, lowestTip - (hub.Y - radius + RoadClearance))
            : MaxDrop;

    public static bool IsLevel(Vector3 direction) => Math.Abs(direction.Y) <= LevelRise && direction.Z <= -RearwardDot;
}

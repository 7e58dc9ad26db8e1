using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>The side on which a player goes round the car before him.</summary>
public static class PassingLane
{
    /// <summary>How fast he moves over, in metres a second.</summary>
    public const float Speed = 2.5f;

    const float Reach = 28f, Lane = 2f;    // metres

    /// <returns>Metres right of the road's middle; 0 with nobody in the way.</returns>
    public static float Beside(CarController_V2 car)
    {
        CarController_V2 ahead = (RaceSession.Instance.OrNull()?.Entrants ?? []).Select(entrant => entrant.Car.OrNull())
            .Where(other => other != null && other != car && Gap(other) is > -Reach / 4f and < Reach).MinBy(Gap);
        return ahead == null ? 0f : Lane * -Maths.Sign(ahead.LateralOffset - 0.5f * car.LateralOffset);

        float Gap(CarController_V2 other) => car.Road.SignedDistanceDelta(car.RoadDistance, other.RoadDistance);
    }
}

/*
 * Works out for each active car whether it drives close enough behind another to be towed, and
 * passes the answer to the car. It keeps no state of its own: the car gets a yes or no with the
 * time step and does the rest.
 */
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Draws a car along that is tucked in behind another.</summary>
public static class RaceSlipstream
{
    public const float Range = 12f, HalfWidth = 2.5f, MinSpeed = 12f;

    /// <summary>
    /// A car 1 m ahead or less gives no tow. One 8 m ahead and 1.5 m to the side does.
    /// </summary>
    const float NearestTow = 1f;

    public static void Step(List<Entrant> entrants, RaceTrack road, bool running, float dt)
    {
        // The car is stepped with false too, so it learns that a tow has ended or that the run is
        // not on.
        foreach (Entrant entrant in entrants)
            if (IsActive(entrant.Car)) entrant.Car.StepSlipstream(running && road.IsAlive() && IsInTow(entrant.Car, entrants, road), dt);
    }

    static bool IsActive(CarController_V2 car) => RaceSession.IsCarActive(car);

    static bool IsInTow(CarController_V2 car, List<Entrant> entrants, RaceTrack road)
    {
        if (car.ActualSpeed <= MinSpeed) return false;
        foreach (Entrant other in entrants)
        {
            if (other.Car == car || !IsActive(other.Car)) continue;
            float ahead = road.SignedDistanceDelta(car.RoadDistance, other.Car.RoadDistance);
            if (ahead is > NearestTow and <= Range && MathF.Abs(other.Car.LateralOffset - car.LateralOffset) <= HalfWidth) return true;
        }
        return false;
    }
}

using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>A car in the lessons' terms: metres from the start of the race.</summary>
static class LessonCar
{
    extension(CarController_V2 car)
    {
        public float RaceDistance => car.Road.RaceDistanceFromStart(car.RoadDistance);

        /// <summary>Puts the player's car on the centre line, and the camera behind it.</summary>
        public void WarpTo(float raceDistance, float speed)
        {
            car.ResetControlTargets();
            car.TeleportToDistance(car.Road.AdvanceRaceDistance(car.Road.RaceStartDistance, raceDistance), speed);
            FinishLineTrigger.Instance?.CountDistance();
            TutorialPacing.ResolveCamera()?.SnapNow();
        }
    }
}

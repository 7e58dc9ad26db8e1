using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Measures one slide. It counts as a drift when it was long enough in both time and distance.</summary>
public struct SlideMeter
{
    const float DriftThreshold = 0.3f, MinimumDriftSpeed = 5f, ValidDriftSeconds = 0.8f, ValidDriftMeters = 12f;

    public float Seconds { get; private set; }
    public float Meters { get; private set; }

    public readonly bool CountsAsDrift => Seconds >= ValidDriftSeconds && Meters >= ValidDriftMeters;

    public static bool IsSliding(CarController_V2 car) => car.ActualSpeed >= MinimumDriftSpeed && car.ShownDriftFactor >= DriftThreshold;

    public void Add(float seconds, float meters) => (Seconds, Meters) = (Seconds + seconds, Meters + meters);
}

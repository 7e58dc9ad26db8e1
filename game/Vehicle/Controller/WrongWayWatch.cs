using Vantor.Track;

namespace Vantor.Vehicle;

/// <summary>Notices a car that drives the wrong way, and remembers where it turned round.</summary>
struct WrongWayWatch
{
    const float LongestWay = 25f;

    bool isWatching;
    float last, metresBack;

    /// <summary>The furthest place that the car has reached.</summary>
    public float Distance { get; private set; }
    public float Lateral { get; private set; }

    public readonly bool IsTooFar => metresBack > LongestWay;

    public void Follow(RaceTrack road, float distance, float lateral)
    {
        if (isWatching) metresBack -= road.SignedDistanceDelta(last, distance);
        isWatching = true;
        last = distance;
        if (metresBack > 0f) return;
        metresBack = 0f;
        Distance = distance;
        Lateral = lateral;
    }
}

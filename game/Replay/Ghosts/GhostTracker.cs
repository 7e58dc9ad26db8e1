using Vantor.Multiplayer;
using Vantor.Track;

namespace Vantor.Replay;

/// <summary>Follows the driving ghost, or another player's car in its place, along the road, for what shows it on the HUD.</summary>
public struct GhostTracker
{
    const float SearchMetres = 25f;

    float? ghostDistanceHint;

    /// <param name="lateral">Metres to the right of the centre line.</param>
    public bool TryLocate(RaceTrack road, out float distance, out float lateral)
    {
        (distance, lateral) = (0f, 0f);
        if (!TryGetPosition(out Vector3 position))
        {
            ghostDistanceHint = null;
            return false;
        }
        if (!Locate(road, position, ghostDistanceHint ?? road.RaceStartDistance, out distance, out lateral)) return false;
        ghostDistanceHint = distance;
        return true;
    }

    static bool TryGetPosition(out Vector3 position)
    {
        position = default;
        if (MultiplayerRaceController.Instance?.RemoteProxy is { IsRunning: true } rival) position = rival.Node.Position;
        else if (GhostCar.Instance is not { } ghost || !ghost.TryGetPosition(out position)) return false;
        return true;
    }

    /// <summary>The place on the road that is nearest to a point, looked for first round the distance where it was last.</summary>
    public static bool Locate(RaceTrack road, Vector3 position, float hint, out float distance, out float lateral)
    {
        if (!LocateNear(road, position, hint, out distance, out lateral, out float away)) return false;
        if (away <= SearchMetres || !road.GetNearestSplinePoint(position, out _, out _, out float jumpedTo)) return true;

        // It has begun again, or come on in a leap.
        return LocateNear(road, position, jumpedTo, out distance, out lateral, out _);
    }

    static bool LocateNear(RaceTrack road, Vector3 position, float hint, out float distance, out float lateral, out float away)
    {
        bool found =
            road.GetNearestSplinePointNear(position, hint, out Vector3 nearest, out _, out Vector3 right, out distance, SearchMetres);
        (lateral, away) = (Vector3.Dot(position - nearest, right), Vector3.Distance(position, nearest));
        return found;
    }
}

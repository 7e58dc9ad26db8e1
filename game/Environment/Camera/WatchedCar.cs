using Vantor.Race;
using Vantor.Replay;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Environment;

/// <summary>The car that the picture is about: the player's, a drift battle's rival while he is shown, or that of a replay.</summary>
public static class WatchedCar
{
    public static Node? Node => LastRaceReplayManager.Watched?.Node ?? Driven?.Node;

    /// <summary>In m/s. A replay that stands holds its cars still.</summary>
    public static float Speed => LastRaceReplayManager.Watched is not { } actor ? Driven?.ActualSpeed ?? 0f
        : LastRaceReplayManager.Instance.Runs ? actor.Speed : 0f;

    public static NitroController? Nitro => LastRaceReplayManager.Watched?.Nitro ?? Driven?.Nitro;

    static CarController_V2? Driven => DriftBattlePrototypeController.Instance?.WatchedRivalCar ?? GameManager.Instance?.PlayerCar;

    /// <summary>Its road distance, while it is on a road.</summary>
    public static float? DistanceOn(RaceTrack road)
    {
        // A recorded car counts on from lap to lap.
        if (LastRaceReplayManager.Watched is { } actor) return road.AdvanceRaceDistance(actor.CurrentDistance, 0f);
        return Driven is { HasRoadSample: true } car ? car.RoadDistance : null;
    }
}

using Vantor.Car.Look;
using Vantor.Story;
using Vantor.Track;

namespace Vantor.Race;

/// <summary>
/// Reads a race's road and its rivals' cars side by side. Begin it once the menus have left memory, and hold it until the cars are
/// spawned: nobody else knows them yet.
/// </summary>
sealed class RaceReadAhead(TrackDefinition track, RaceConfig? config)
{
    readonly Task<Asset[]> road = Task.Run(() => LevelTrack.ReadAhead(track.LevelKey));
    readonly Task<Asset?[]>[] cars =
    [
        .. (config?.Opponents ?? []).Where(opponent => opponent is { Driver: not null, Car: not null })
            .DistinctBy(opponent => (opponent.Car, opponent.Driver.ResolveWheel(opponent.Car)))
            .Select(opponent => Task.Run(() => CarReadAhead.Prepare(opponent.Car, opponent.Driver.ResolveWheel(opponent.Car)))),
    ];

    public bool IsRoadRead => road.IsCompleted;

    public void WaitForRoad() => road.Wait();

    public void WaitForCars() => Task.WaitAll(cars);
}

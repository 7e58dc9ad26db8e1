/*
 * Derives the chase courses from the career's regions and tells whether a start stage and a finish
 * stage make one, and under which record key. All builds the list on demand and keeps it until the
 * game loop resets. TryFor searches it by start stage; KeyFor and Matches then hold the finish
 * stage against the route found.
 */
using Vantor.Race;

namespace Vantor.Story;

/// <summary>A course for a chase: two stages in a row. <paramref name="Key"/> is its record key.</summary>
public sealed record ChaseRoute(string TrackId, string StageId, string FinishStageId, float Metres, string Key);

/// <summary>The pairs of neighbouring regions that are long enough for a chase.</summary>
public static class ChaseRoutes
{
    public const float MinMetres = 3000;

    static ChaseRoute[]? routes;

    static ChaseRoutes() => GameLoop.Resetting += () => routes = null;

    /// <summary>
    /// While the track is not in the registry the empty answer is not kept, so asking too early
    /// does not hide the routes later.
    /// </summary>
    public static ChaseRoute[] All => routes ?? (ContentRegistry.GetTrackById(MapCareerEvents.VuzezadId) == null ? [] : routes = Build());

    public static bool TryFor(string trackId, string stageId, [NotNullWhen(true)] out ChaseRoute? route)
    {
        foreach (var candidate in All)
        {
            route = candidate;
            if (route.TrackId == trackId && route.StageId == stageId) return true;
        }
        route = null;
        return false;
    }

    public static bool Matches(string trackId, string stageId, string? finishStageId) => KeyFor(trackId, stageId, finishStageId) != null;

    public static string? KeyFor(string trackId, string stageId, string? finishStageId) =>
        TryFor(trackId, stageId, out var route) && route.FinishStageId == finishStageId ? route.Key : null;

    /// <summary>
    /// Zipping the list with itself shifted by one pairs neighbours: A, B, C give A-B and B-C. The
    /// pattern also drops the nulls from Join.
    /// </summary>
    static ChaseRoute[] Build() =>
        [.. MapCareerEvents.Regions.Zip(MapCareerEvents.Regions.Skip(1), Join).Where(route => route is { Metres: >= MinMetres })!];

    static ChaseRoute? Join(MapRegion start, MapRegion finish)
    {
        if (start.TrackId != finish.TrackId || ContentRegistry.GetTrackById(start.TrackId) is not { } track) return null;
        if (RaceCycle.JoinedStageMetres(track, start.StageId, finish.StageId) <= 0) return null;
        string key = $"{RecordKey.For(track, track.FindStage(start.StageId), false)}+{RecordKey.StageSuffix(track, finish.StageId)}";
        return new(track.Id, start.StageId, finish.StageId, RaceCycle.RouteMetres(track, start.StageId, finish.StageId), key);
    }
}

namespace Vantor.Race;

/// <summary>The best chase of each car on each track, either way round.</summary>
public static class ChaseRecords
{
    public static string ScopeKey(TrackDefinition track, CarDefinition car, bool reversed) =>
        $"{(track?.Id).OrIfEmpty("track")}{(reversed ? RecordKey.ReverseSuffix : "")}__{(car?.Id).OrIfEmpty("car")}";

    public static long BestScore(string scope) => LocalRecords.Chase(scope)?.score ?? 0;

    public static long MostCaught(string scope) => LocalRecords.Chase(scope)?.caught ?? 0;

    /// <summary>The best score and the most caught may come from different runs.</summary>
    public static bool SaveIfBest(string scope, long score, long caught)
    {
        (long bestScore, long mostCaught) = (BestScore(scope), MostCaught(scope));
        if (score <= bestScore && caught <= mostCaught) return false;
        LocalRecords.SetChase(scope, Math.Max(score, bestScore), Math.Max(caught, mostCaught));
        return true;
    }
}

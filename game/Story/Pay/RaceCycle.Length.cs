/*
 * Measures courses and stages along the baked centre line and turns the metres into paid minutes.
 * Minutes(config) takes the first length that applies: a job's leg, the stage route or the whole
 * course, and falls back to ReferenceMinutes when nothing can be measured. CourseMetres and
 * StageMetres return 0 for what can't be measured. Measured caches its results until
 * GameLoop.Resetting clears them.
 */
namespace Vantor.Story;

// How long a race is, in metres along the road and in the minutes that it is paid for.
public static partial class RaceCycle
{
    /// <summary>
    /// A null stage stands for the whole course.
    /// </summary>
    static readonly Dictionary<(TrackDefinition Track, TrackStageDefinition? Stage), float> lengthCache = [];
    static readonly HashSet<string> unbakedReported = [];

    static RaceCycle() => GameLoop.Resetting += () =>
    {
        lengthCache.Clear();
        unbakedReported.Clear();
    };

    public static float CourseMetres(TrackDefinition track) => track is { HasBakedCenterline: true } ? Measured(track, null) : 0;

    public static float StageMetres(TrackDefinition? track, string? stageId)
    {
        if (track is not { HasBakedCenterline: true } || string.IsNullOrEmpty(stageId)) return 0;
        return track.GetStage(stageId) is { CenterlineStart: >= 0, CenterlineEnd: >= 0 } stage ? Measured(track, stage) : 0;
    }

    /// <summary>What a finish at the end of the following stage adds.</summary>
    public static float JoinedStageMetres(TrackDefinition track, string? stageId, string? finishAtEndOf) =>
        Continues(track?.FindStage(stageId), track?.FindStage(finishAtEndOf)) ? StageMetres(track, finishAtEndOf) : 0;

    public static float RouteMetres(TrackDefinition track, string? stageId, string? finishAtEndOf) =>
        StageMetres(track, stageId) + JoinedStageMetres(track, stageId, finishAtEndOf);

    public static bool TryNextStage(TrackDefinition? track, string stageId, out string? nextStageId)
    {
        nextStageId = null;
        if (track?.FindStage(stageId) is not { } stage) return false;
        // By control points, a stage from 0 to 10 can be followed by one from 10 to 20. After 10
        // to 20, a stage from 20 to 0 is refused, as its end isn't beyond the start of the first.
        nextStageId = track.Stages.FirstOrDefault(next => Continues(stage, next)
            && next.EndControlPointIndex > stage.StartControlPointIndex
            && next.ReversedByDefault == stage.ReversedByDefault)?.Id;
        return nextStageId != null;
    }

    public static float Minutes(TrackDefinition track, int laps)
    {
        if (CourseMetres(track) is > 0 and var metres) return EconomyFormulas.CycleMinutes(metres, laps);
        // Add returns false for an id it already holds, so a track is logged once until a reset.
        if (track != null && unbakedReported.Add(track.Id))
            Log.Error($"[RaceCycle] {track.Id} has no baked centerline: race pay falls back to the reference cycle. Bake the level.");
        return ReferenceMinutes;
    }

    public static float Minutes(RaceConfig? config)
    {
        if (config == null) return ReferenceMinutes;
        if (config.JobLegMetres > 0) return EconomyFormulas.CycleMinutes(config.JobLegMetres, 1);
        // Without a stage the route is 0 and the whole course is used below.
        if (!config.UseFullLoop && RouteMetres(config.Track, config.TrackStageId, config.FinishAtEndOf) is > 0 and var metres)
            return EconomyFormulas.CycleMinutes(metres, 1);
        // Laps count just for a battle on a closed loop, where a lap count of 0 is raised to 1.
        bool lapped = config is { Mode: StoryRaceMode.Battle, Track.IsClosedLoop: true };
        return Minutes(config.Track, lapped ? Math.Max(config.BattleLapCount, 1) : 1);
    }

    /// <summary>Where a stage lies on the centre line. One whose end comes before its start runs over the loop's seam.</summary>
    internal static (int First, int Segments) CenterlineSpan(TrackDefinition track, TrackStageDefinition stage)
    {
        int count = track.RacedCenterline!.Count;
        int first = Math.Min(stage.CenterlineStart, count - 1);
        // On 100 points, a stage from 90 to 10 gives 10 - 90 = -80, wrapped to 20 segments from
        // point 90.
        return (first, Maths.Wrap(Math.Min(stage.CenterlineEnd, count - 1) - first, count));
    }

    internal static float CenterlineMetres(TrackDefinition track, int first, int segments)
    {
        var line = track.RacedCenterline;
        float metres = 0;
        // The modulo carries a span past the last point back to point 0.
        for (int index = first; index < first + segments; index++)
            metres += Vector3.Distance(line![index % line.Count], line[(index + 1) % line.Count]);
        return metres;
    }

    static bool Continues(TrackStageDefinition? stage, TrackStageDefinition? next) =>
        stage != null && next != null && next != stage && next.StartControlPointIndex == stage.EndControlPointIndex;

    static float Measured(TrackDefinition track, TrackStageDefinition? stage)
    {
        if (lengthCache.TryGetValue((track, stage), out float known)) return known;
        // A line of 100 points has 99 segments between neighbours.
        var (first, segments) = stage == null ? (0, track.RacedCenterline!.Count - 1) : CenterlineSpan(track, stage);
        return lengthCache[(track, stage)] = CenterlineMetres(track, first, segments);
    }
}

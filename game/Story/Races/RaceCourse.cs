using Vantor.Cutscenes;
using Vantor.Track;

namespace Vantor.Story;

/// <summary>Marks out on a spawned road the section that a race is run on.</summary>
public static class RaceCourse
{
    /// <summary>Returns the scene of leaving the garage, when the race starts there.</summary>
    public static CutsceneDefinition? Configure(
        RaceTrack road, TrackDefinition track, RaceConfig? config, string? selectedStageId, bool reversed, bool versusFullLoop)
    {
        if (road == null || track == null) return null;
        ReportUnknownStage(track, config?.TrackStageId, "raced stage");
        ReportUnknownStage(track, config?.FinishAtEndOf, "finish stage");

        if (track.GetStage(config?.TrackStageId ?? selectedStageId) is not { } stage)
        {
            if (road.ClosedLoop && config is { Mode: StoryRaceMode.Battle } or { UseFullLoop: true }) road.ConfigureRaceStage(0, 0, true);
            return null;
        }
        var section = SectionOf(track, stage, config, reversed);
        road.ConfigureRaceStage(section.Start, section.End, road.ClosedLoop && (config == null ? versusFullLoop : WantsFullLoop(config)));
        return section.FromGarage ? track.GarageDeparture : null;
    }

    /// <summary>The control points between which the race is run.</summary>
    internal static (int Start, int End, bool FromGarage) SectionOf(
        TrackDefinition track, TrackStageDefinition stage, RaceConfig? config, bool reversed)
    {
        var (first, last) = (stage.StartControlPointIndex, stage.EndControlPointIndex);
        if (config == null) return (first, last, false);

        int garage = track.GarageControlPointIndex;
        bool fromGarage = config.StartsAtGarage && !reversed && garage >= first && garage < last;
        int start = fromGarage ? garage : first;
        if (!reversed && config.StartControlPoint > first && config.StartControlPoint < last) start = config.StartControlPoint;
        if (track.FindStage(config.FinishAtEndOf) is not { } finish) return (start, last, fromGarage);

        bool joined = finish != stage && finish.StartControlPointIndex == last;
        bool early = !reversed && finish.EndControlPointIndex < last && finish.EndControlPointIndex > start;
        return (start, joined || early ? finish.EndControlPointIndex : last, fromGarage);
    }

    static bool WantsFullLoop(RaceConfig config) => config is { UseFullLoop: true } or { Mode: StoryRaceMode.Battle, BattleOnStage: false };

    static void ReportUnknownStage(TrackDefinition track, string? stageId, string role)
    {
        if (string.IsNullOrEmpty(stageId) || !track.HasStages || track.FindStage(stageId) != null) return;
        Log.Error($"[RaceCourse] Track '{track.Id}' has no stage '{stageId}' ({role}); the race falls back to its first stage.");
    }
}

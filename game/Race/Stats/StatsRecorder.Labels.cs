/*
 * Works out the labels under which StatsRecorder.StartRun books a run: mode, stage, track and the
 * car that gains the distance. They are read from the config and from the global race contexts at
 * the start, and a label that does not apply is null.
 */
using Vantor.Story;
using Vantor.UI.Online;
using Vantor.Vehicle;

namespace Vantor.Race;

// What a run is booked to.
public sealed partial class StatsRecorder
{
    internal static string ModeId(RaceConfig? config)
    {
        // The first match wins, so the order matters: a ranked run that is also a daily race is
        // booked as ranked. The contexts are asked before the config's own kind, and without a
        // config the switch below ends at free.
        if (RankedContext.IsActive || config is { IsRanked: true }) return "ranked";
        if (DailyRaceContext.IsActive || config is { IsDailyRace: true }) return "daily";
        if (GameManager.IsTwoPlayerRace) return "online";
        if (VersusContext.IsActive) return "versus";
        if (RecordsRaceContext.Active) return "records";
        return config switch
        {
            { IsWorkshopJob: true } => "job",
            { IsEndless: true } => "endless",
            { IsCareerRun: true } or { IsMapEvent: true } or { IsMissionRace: true } or { IsDrivingTutorial: true } => "career",
            { CareerChallengeId.Length: > 0 } => "career",
            _ => "free",
        };
    }

    /// <summary>Null unless the run covers exactly one stage, or the loop of the record boards.</summary>
    internal static string? StageKey(RaceConfig? config)
    {
        if (config == null && VersusContext.IsActive && VersusContext.FullLoop) return null;
        // The key must have a dot after at least one character: "a.b" is kept, "a" gives null.
        if (config == null) return RecordKey.Current().IndexOf('.') > 0 ? RecordKey.Current() : null;
        bool wholeLoop = config.UseFullLoop || config is { Mode: StoryRaceMode.Battle, BattleOnStage: false };
        // An empty finish stage stands for the run's own, so it does not end elsewhere.
        bool endsElsewhere = config.FinishAtEndOf.OrIfEmpty(config.TrackStageId) != config.TrackStageId;
        if (wholeLoop || endsElsewhere || config.Track?.FindStage(config.TrackStageId) is not { } stage) return null;
        return RecordKey.For(config.Track, stage, config.ReverseDirection);
    }

    static string? TrackId(RaceConfig? config) => (config?.Track ?? SelectionState.SelectedTrack)?.Id;

    /// <summary>Only the player's own active car gains distance.</summary>
    static string? OdometerCarId(RaceConfig? config, CarController_V2? car) =>
        config?.Mode != StoryRaceMode.Delivery && CarInventory.ActiveCar is { } owned && owned.carId == car!.AppliedDefinitionId
            ? owned.instanceId
            : null;
}

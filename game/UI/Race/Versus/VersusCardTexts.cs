using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Online;

namespace Vantor.UI.Race;

/// <summary>The words on the versus card.</summary>
static class VersusCardTexts
{
    static string BeatTheGhost => LocalizationService.Get("ui.versus.task_ghost", "Beat the ghost to the finish.");

    public static string ModeTitle(RaceConfig? config)
    {
        if (RankedContext.IsActive) return "RANKED";
        if (RecordsRaceContext.Active) return "RECORDS";
        if (VersusContext.IsActive) return "LOCAL VERSUS";
        if (GameManager.IsTwoPlayerRace) return SelectionState.SelectedGameMode == GameMode.Drift ? "DRIFT" : "SPRINT";
        string? title = string.IsNullOrWhiteSpace(config?.Title) ? null : config.Title.ToUpperInvariant();
        return config switch
        {
            null when SelectionState.SelectedGameMode == GameMode.Drift => "DRIFT ATTACK",
            null when SelectionState.SelectedGameMode == GameMode.Career => "VANTOR BATTLE",
            null => "TIME ATTACK",
            { IsDrivingTutorial: true } => title ?? "DRIVING TUTORIAL",
            { IsChase: true } => "CHASE",
            { IsDriftBattle: true } => DriftBattlePrototypeController.RaceTitle,
            // Jobs and lessons have no finish line either, but they are no drives without an end.
            not null when title != null && (config.IsWorkshopJob || MapCareerEvents.IsNitroLesson(config)) => title,
            { IsEndless: true } => "ENDLESS",
            { IsMissionRace: true } or { IsCustomRace: true } when title != null => title,
            _ => CareerChallenges.ModeDisplayName(config.Mode),
        };
    }

    public static string TrackTitle(TrackDefinition? track, RaceConfig? config)
    {
        if (track == null) return "";
        string course = config is { UseFullLoop: true } || (VersusContext.IsActive && VersusContext.FullLoop)
            ? track.ShortName.ToUpperInvariant()
            : track.CourseTitle(config?.TrackStageId ?? SelectionState.SelectedStageId);
        // A job goes both ways, and may be started over on its way back.
        bool reversed = SelectionState.RaceReversed && config is not { IsWorkshopJob: true };
        return reversed ? course + " · " + LocalizationService.Get("ui.daily.direction.reverse", "REVERSE") : course;
    }

    /// <summary>What the player is to do, in a sentence.</summary>
    public static string Task(RaceConfig? config) => config switch
    {
        { IsDrivingTutorial: false, IsMissionRace: true } when ContentRegistry.GetStoryMissionById(config.MissionId) is { Objective.Length: > 0 } mission
            => mission.Objective,
        { IsSideWork: true, SideKind: SideWorkKind.CarPickup } => LocalizationService.Get("ui.versus.task_deliver_car", "Deliver the car in time and in one piece."),
        { IsSideWork: true, SideKind: SideWorkKind.PartsDelivery } => LocalizationService.Get("ui.versus.task_deliver_parts", "Deliver the parts in one piece."),
        { IsCollectJob: true } => LocalizationService.Get("ui.versus.task_collect", "Fetch the car and bring it home in one piece."),
        { IsPartsRunJob: true } => LocalizationService.Get("ui.versus.task_parts_run", "Fetch the parts and bring them home in one piece."),
        not null when MapCareerEvents.IsNitroLesson(config)
            => LocalizationService.Get("ui.versus.task_nitro", "Drift to fill the nitro, and fire it on the straight."),
        { IsDriftBattle: true } => LocalizationService.Get("ui.versus.task_drift", "Your rival slides first, then you. More points win."),
        { Mode: StoryRaceMode.Battle, BattleOnStage: true }
            => LocalizationService.Get("ui.versus.task_battle_stage", "Duel to the finish. Pull 150 m clear or cross the line first."),
        { UsesGhost: true } => BeatTheGhost,
        { Mode: StoryRaceMode.Delivery, TargetTime: <= 0f, IsDrivingTutorial: false }
            => LocalizationService.Get("ui.versus.task_delivery", "Deliver the customer's car in one piece."),
        null when RecordsRaceContext.Active && RecordsRaceContext.TargetRow == null && GhostCar.UsesLocalBest => BeatTheGhost,
        null when GameManager.IsTwoPlayerRace => RaceModeInfo.Description(StoryRaceMode.Sprint),
        _ => PreRaceTexts.ForComingRun().Description,
    };

    /// <summary>Rounded first, so that no time reads 0:60.000.</summary>
    public static string Time(float seconds)
    {
        long milliseconds = (long)Math.Round(Math.Max(0.0, seconds) * 1000);
        return $"{milliseconds / 60000}:{milliseconds % 60000 / 1000.0:00.000}";
    }

    public static string? TimeIfAny(float seconds) => seconds > 0f ? Time(seconds) : null;
}

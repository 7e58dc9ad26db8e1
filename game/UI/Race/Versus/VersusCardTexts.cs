/*
 * Puts the coming race into the words of the versus card: the title of its mode, the title of its
 * course, the task and the times. Nothing is kept here; each call reads the given config along
 * with shared state such as RankedContext, VersusContext and SelectionState, so those must already
 * describe the coming race. A null config is a valid input, and the choice then rests on that
 * shared state. One race can match several cases, so their order in ModeTitle and Task is part of
 * the result, and a new case has to go above the broader ones it overlaps.
 */
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Online;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Race;

/// <summary>The words on the versus card.</summary>
static class VersusCardTexts
{
    /// <summary>
    /// Shared by two cases of Task: a config that uses a ghost, and a records race without a target
    /// row against the local best.
    /// </summary>
    static string BeatTheGhost => Get("ui.versus.task_ghost", "Beat the ghost.");

    public static string ModeTitle(RaceConfig? config)
    {
        // The contexts are asked before the config, so a ranked race reads RANKED even if its
        // config has a title of its own.
        if (RankedContext.IsActive) return "RANKED";
        if (RecordsRaceContext.Active) return "RECORDS";
        if (VersusContext.IsActive) return "LOCAL VERSUS";
        // Comes after the versus check, so only a two-player race outside local versus gets here,
        // and its config is not looked at.
        if (GameManager.IsTwoPlayerRace) return SelectionState.SelectedGameMode == GameMode.Drift ? "DRIFT" : "SPRINT";
        // A blank title becomes null, so the cases below need only one test for a missing title.
        string? title = string.IsNullOrWhiteSpace(config?.Title) ? null : config.Title.ToUpperInvariant();
        // The null cases stand first, so the later ones may read config freely. The first match
        // wins: an endless workshop job with a title shows that title, while one without falls
        // through to ENDLESS.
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

    /// <summary>
    /// The full loop goes by the track's short name, a stage by its course title, with REVERSE
    /// added where it applies.
    /// </summary>
    public static string TrackTitle(TrackDefinition? track, RaceConfig? config)
    {
        // Without a track there is nothing to name, and the text stays empty rather than null.
        if (track == null) return "";
        string course = config is { UseFullLoop: true } || (VersusContext.IsActive && VersusContext.FullLoop)
            ? track.ShortName.ToUpperInvariant()
            : track.CourseTitle(config?.TrackStageId ?? SelectionState.SelectedStageId);
        // A job goes both ways, and may be started over on its way back.
        bool reversed = SelectionState.RaceReversed && config is not { IsWorkshopJob: true };
        // A null config passes the workshop test above, so a reversed race without a config is
        // still marked.
        return reversed ? course + " · " + Get("ui.daily.direction.reverse", "REVERSE") : course;
    }

    /// <summary>What the player is to do, in few words: on a fast computer the road comes after a second and a half.</summary>
    public static string Task(RaceConfig? config) => config switch
    {
        { IsDrivingTutorial: true, IsMissionRace: true } => Get("ui.versus.task_first_drive", "Take the customer's car home."),
        { IsDrivingTutorial: true } => Get("ui.versus.task_tutorial", "Just feel the road."),
        { IsMissionRace: true } when ContentRegistry.GetStoryMissionById(config.MissionId) is { Objective.Length: > 0 } mission => mission.Objective,
        { IsDailyRace: true } => Get("ui.versus.task_daily", "Only your best time counts."),
        { IsSideWork: true, SideKind: SideWorkKind.CarPickup } => Get("ui.versus.task_deliver_car", "On time, and in one piece."),
        { IsSideWork: true, SideKind: SideWorkKind.PartsDelivery } => Get("ui.versus.task_deliver_parts", "Keep the parts in one piece."),
        { IsCollectJob: true } => Get("ui.versus.task_collect", "Fetch the car in one piece."),
        { IsPartsRunJob: true } => Get("ui.versus.task_parts_run", "Fetch the parts in one piece."),
        not null when MapCareerEvents.IsNitroLesson(config) => Get("ui.versus.task_nitro", "Drift to fill the nitro."),
        { IsDriftBattle: true } => Get("ui.versus.task_drift", "Your rival slides first."),
        { IsChase: true } => Get("ui.versus.task_chase", "Catch them before they escape."),
        { IsEndless: true } => Get("ui.versus.task_endless", "Drive as long as you like."),
        { UsesGhost: true } => BeatTheGhost,
        { Mode: StoryRaceMode.Battle } => Get("ui.versus.task_battle", "Lead by 150 m, or at the line."),
        { Mode: StoryRaceMode.Delivery } => Get("ui.versus.task_delivery", "Deliver the car in one piece."),
        { Mode: StoryRaceMode.DriftTrial } => Get("ui.versus.task_score", "Reach the target score."),
        { Mode: StoryRaceMode.TimeTrial } => Get("ui.versus.task_clock", "Beat the clock."),
        null when RecordsRaceContext.Active && RecordsRaceContext.TargetRow == null && GhostCar.UsesLocalBest => BeatTheGhost,
        null when VersusContext.IsActive => Get("ui.versus.task_turns", "Take turns. The faster wins."),
        null when !GameManager.IsTwoPlayerRace && SelectionState.SelectedGameMode == GameMode.Drift => Get("ui.versus.task_best_score", "Set your best score."),
        null when !GameManager.IsTwoPlayerRace && SelectionState.SelectedGameMode == GameMode.Timed => Get("ui.versus.task_best_time", "Set your best time."),
        _ => Get("ui.versus.task_sprint", "First to the finish wins."),
    };

    /// <summary>Rounded first, so that no time reads 0:60.000.</summary>
    public static string Time(float seconds)
    {
        // Negative input counts as zero. 59.9996 seconds round to 60000 milliseconds here, which
        // the next line splits into 1:00.000.
        long milliseconds = (long)Math.Round(Math.Max(0.0, seconds) * 1000);
        // 83456 milliseconds give 1 minute and 23456 left over, so 1:23.456. Minutes are not
        // carried into hours: 3600 seconds read 60:00.000.
        return $"{milliseconds / 60000}:{milliseconds % 60000 / 1000.0:00.000}";
    }

    /// <summary>
    /// Zero or less stands for no time and gives null, so a caller can tell it from a real one.
    /// </summary>
    public static string? TimeIfAny(float seconds) => seconds > 0f ? Time(seconds) : null;
}

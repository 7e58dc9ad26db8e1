namespace Vantor.Story;

public enum StoryRaceMode { Sprint = 0, Battle = 1, DriftTrial = 2, TimeTrial = 4, Chase = 8, Delivery = 9 }

/// <summary>What the player reads about a race mode.</summary>
public static class RaceModeInfo
{
    public static string DisplayName(StoryRaceMode mode) => mode switch
    {
        StoryRaceMode.Sprint => Text("ui.mode.sprint.name", "SPRINT"),
        StoryRaceMode.Battle => Text("ui.mode.battle.name", "BATTLE"),
        StoryRaceMode.DriftTrial => Text("ui.mode.drift_trial.name", "DRIFT TRIAL"),
        StoryRaceMode.TimeTrial => Text("ui.mode.time_trial.name", "TIME TRIAL"),
        StoryRaceMode.Chase => Text("ui.mode.chase.name", "CHASE"),
        StoryRaceMode.Delivery => Text("ui.mode.delivery.name", "DELIVERY"),
        _ => mode.ToString().ToUpperInvariant(),
    };

    public static string Description(StoryRaceMode mode) => mode switch
    {
        StoryRaceMode.Sprint => Text("ui.mode.sprint.description", "Side-by-side dash to the finish."),
        StoryRaceMode.Battle => Text("ui.mode.battle.description", "One-lap loop duel. Pull 150 m clear or cross the line first."),
        StoryRaceMode.DriftTrial => Text("ui.mode.drift_trial.description", "Solo run. Hit the target drift score."),
        StoryRaceMode.TimeTrial => Text("ui.mode.time_trial.description", "Solo run against the clock."),
        StoryRaceMode.Chase => Text("ui.mode.chase.description", "Catch three rivals one by one before they escape."),
        StoryRaceMode.Delivery => Text(
            "ui.mode.delivery.description",
            "Get the customer's car to the end of the section before the clock runs out, and in one piece."),
        _ => "",
    };

    public static bool HasOpponent(StoryRaceMode mode) => mode is StoryRaceMode.Sprint or StoryRaceMode.Battle or StoryRaceMode.Chase;

    static string Text(string key, string english) => LocalizationService.Get(key, english);
}

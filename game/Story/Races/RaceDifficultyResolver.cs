using Vantor.AI;

namespace Vantor.Story;

/// <summary>Finds the profile that an opponent drives by.</summary>
public static class RaceDifficultyResolver
{
    const float UnknownDifficulty = 0.5f;

    /// <summary>Whoever is hunted drives with a car on his bumper, and so brakes later than the hunter's car does by itself.</summary>
    const float HuntedPace = 0.94f;

    public static RaceDifficultyProfile? ForEvent(string? eventId) =>
        string.IsNullOrEmpty(eventId) ? null : Assets.Load<RaceDifficultyProfile>($"{RaceDifficultyProfile.ResourcesFolder}/{eventId}");

    public static RaceDifficultyProfile? ForMissionStage(string? missionId, int stageIndex) =>
        string.IsNullOrEmpty(missionId) ? null : ForEvent($"{missionId}.s{stageIndex}");

    public static RaceDifficultyProfile? ForMissionStage(StoryMissionDefinition mission, MissionStage stage) =>
        mission?.stages.IndexOf(stage) is >= 0 and int index ? ForMissionStage(mission.Id, index) : null;

    public static RaceDifficultyProfile? ForChaseRival(RaceConfig config, int rivalNumber) =>
        config is { IsMapEvent: true } ? ForEvent($"{config.MapEventId}.{rivalNumber}") ?? ForEvent(config.MapEventId) : null;

    public static RaceDifficultyProfile For(RaceConfig config, RaceOpponent opponent) =>
        opponent?.Difficulty ?? ForEvent(config?.MapEventId) ?? ForDriver(opponent?.Driver);

    /// <summary>Eased by the support that the player's losses have earned.</summary>
    public static RaceDifficultyProfile ForRacing(RaceConfig config, RaceOpponent opponent)
    {
        RaceDifficultyProfile profile = For(config, opponent);
        if (config is { IsChase: false, IsCustomRace: false }) profile = profile.ForDuel(madeUp: config.IsSideWork);
        float pace = config is { IsChase: true } ? HuntedPace : 1;
        return profile.WithSupport(config?.SupportLevel ?? 0).Slowed(pace * PlayerSupport.ResistanceOf(config));
    }

    static RaceDifficultyProfile ForDriver(BotDriverDefinition? driver) => RaceDifficultyProfile.ForTier(
        driver is { IsGenerated: true } ? driver.GeneratedDifficulty01 : UnknownDifficulty,
        RaceDifficultyProfile.ShapeForArc(driver?.RaceArc ?? BotRaceArc.Auto));
}

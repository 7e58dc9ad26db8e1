/*
 * Collects the drivers of completed missions, completed challenges and map events, and groups them
 * by display name into rivals. Beaten supplies the raw sequence and All filters and groups it.
 * First and Contains build that list anew on each call, so a caller with many drivers to test does
 * better to keep All.
 */
using Vantor.AI;

namespace Vantor.Story;

/// <summary>The drivers whom the player has beaten, and may therefore ask to a custom race.</summary>
public static class BeatenRivals
{
    const float AuthoredCraft = 0.6f;

    /// <summary>In the order in which they were met.</summary>
    public static List<Rival> All =>
    [
        .. Beaten()
            .Where(driver => driver is { IsGenerated: false } && DriverArtwork.Portrait(driver) != null)
            .Distinct()
            .GroupBy(driver => driver.DisplayName)
            .Select(versions => new Rival(versions.Key, [.. versions.OrderBy(Craft)])),
    ];

    /// <summary>
    /// Null while nobody has been beaten. All holds only authored drivers, whose Craft is the same,
    /// and the sort is stable, so this is the earliest met version.
    /// </summary>
    public static BotDriverDefinition? First => All.FirstOrDefault()?.Versions[0];

    public static bool Contains(BotDriverDefinition driver) => All.Exists(rival => rival.Versions.Contains(driver));

    public static float Craft(BotDriverDefinition driver) => driver switch
    {
        null => 0,
        { IsGenerated: true } => RaceDifficultyProfile.ForTier(driver.GeneratedDifficulty01, RaceScriptShape.FrontRunner).Difficulty,
        _ => AuthoredCraft,
    };

    /// <summary>
    /// Tested from the top, so exactly 0.65 is EXPERT; an authored driver's 0.6 is INTERMEDIATE.
    /// </summary>
    public static string Tier(BotDriverDefinition driver) => Craft(driver) switch
    {
        >= 0.85f => "PRO",
        >= 0.65f => "EXPERT",
        >= 0.4f => "INTERMEDIATE",
        _ => "ROOKIE",
    };

    static IEnumerable<BotDriverDefinition> Beaten()
    {
        var stages = StoryMissions.Missions.Where(StoryMissions.IsCompleted).SelectMany(mission => mission.Stages);
        var challenges = ContentRegistry.CareerChallenges.Where(CareerChallenges.IsCompleted);
        // Missing stages or entries may yield null drivers here; the pattern in All drops them.
        return stages.SelectMany(stage => stage?.Opponents ?? [])
            .Concat(challenges.SelectMany(challenge => challenge.Rivals))
            .Select(entry => entry?.Driver)
            .Concat(MapCareerEvents.BeatenDrivers)!;
    }

    /// <summary>One person, with every sheet under which they were raced.</summary>
    public sealed record Rival(string Name, List<BotDriverDefinition> Versions);
}

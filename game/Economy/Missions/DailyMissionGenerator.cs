/*
 * Holds the fixed catalog of missions and draws from it by seeded chance. Generate makes a day's
 * set and Replacement finds one mission for a reroll; both go through Pick, which filters one
 * tier's pool and then draws. Find turns a saved id back into its definition. The static fields
 * build on each other from top to bottom: pools, then the index by id, then the opening set.
 */
using static Vantor.Economy.DailyMissionTier;
using Mode = Vantor.Economy.DailyMissionMode;
using Objective = Vantor.Economy.DailyMissionObjective;

namespace Vantor.Economy;

/// <summary>All daily missions, and which three a day gets. Ids stand in saves, and the order within a pool decides the picks.</summary>
public static class DailyMissionGenerator
{
    /// <summary>
    /// Pick draws by position among the missions that pass its filters, so adding, removing or
    /// moving an entry can change what a given day deals.
    /// </summary>
    static readonly DailyMissionDefinition[] QuickPool =
    [
        Races("quick_race_1", Quick, 1),
        Drive("quick_drive_2km", Quick, 2000),
        DrivingTime("quick_time_2m", Quick, 120),
        Drift("quick_drift_300m", Quick, 300),
        new("quick_drifts_3", Quick, Objective.ValidDrifts, "valid_drifts", 3, "Perform Valid Drifts"),
        RacesIn(Mode.Timed, "quick_timed_1", Quick, 1),
        RacesIn(Mode.Drift, "quick_drift_mode_1", Quick, 1),
        RacesIn(Mode.Career, "quick_career_1", Quick, 1),
    ];

    static readonly DailyMissionDefinition[] StandardPool =
    [
        Races("standard_races_3", Standard, 3),
        Drive("standard_drive_8km", Standard, 8000),
        DrivingTime("standard_time_8m", Standard, 480),
        Drift("standard_drift_2km", Standard, 2000),
        RacesIn(Mode.Timed, "standard_timed_2", Standard, 2),
        RacesIn(Mode.Drift, "standard_drift_mode_2", Standard, 2),
        RacesIn(Mode.Career, "standard_career_2", Standard, 2),
    ];

    static readonly DailyMissionDefinition[] LongPool =
    [
        Races("long_races_6", Long, 6),
        Drive("long_drive_20km", Long, 20000),
        DrivingTime("long_time_20m", Long, 1200),
        Drift("long_drift_6km", Long, 6000),
        RacesIn(Mode.Timed, "long_timed_4", Long, 4),
        RacesIn(Mode.Drift, "long_drift_mode_4", Long, 4),
        RacesIn(Mode.Career, "long_career_4", Long, 4),
    ];

    /// <summary>
    /// Indexed with the others so that Find knows it, but PoolOf does not return this pool, so
    /// neither a daily draw nor a reroll can pick it.
    /// </summary>
    static readonly DailyMissionDefinition[] OpeningOnlyPool = [Races("opening_races_4", Long, 4)];

    /// <summary>
    /// Static initialisers run in the order they are written, so this must stay below the pools and
    /// above OpeningSet. ToDictionary throws on a repeated id, and the class then fails to
    /// initialise.
    /// </summary>
    static readonly Dictionary<string, DailyMissionDefinition> ById =
        QuickPool.Concat(StandardPool).Concat(LongPool).Concat(OpeningOnlyPool).ToDictionary(mission => mission.Id);

    /// <summary>
    /// One id for each tier, from quick to long. An id that is missing from ById throws while the
    /// class initialises.
    /// </summary>
    static readonly string[] OpeningSetIds = ["quick_race_1", "standard_drift_2km", "opening_races_4"];

    /// <summary>A new player's first three.</summary>
    public static IReadOnlyList<DailyMissionDefinition> OpeningSet { get; } = [.. OpeningSetIds.Select(id => ById[id])];

    /// <summary>
    /// A dictionary key may not be null, so a null id is replaced before the lookup. An id that no
    /// pool holds gives null, which is how callers notice a mission that has left the catalog.
    /// </summary>
    public static DailyMissionDefinition? Find(string? id) => ById.GetValueOrDefault(id ?? "");

    public static bool IsAvailable(DailyMissionDefinition mission, IReadOnlyCollection<Mode> modes) =>
        !mission.IsModeSpecific || modes.Contains(mission.Mode);

    public static string ModeName(Mode mode) => mode switch
    {
        Mode.Timed => "Time Trial",
        Mode.Drift => "Drift",
        Mode.Career => "Career",
        _ => "Any Mode",
    };

    /// <summary>A quick, a standard and a long mission; the same for the same day and modes.</summary>
    public static IReadOnlyList<DailyMissionDefinition> Generate(long dayIndex, IReadOnlyCollection<Mode> availableModes)
    {
        // The seed comes from the day alone. Changing the constants, or how many numbers are drawn
        // before a pick, changes the missions of the same day.
        var random = new Random((int)dayIndex * 1_103_515_245 + 12_345);
        List<DailyMissionDefinition> missions = [];
        // The tiers share one Random and run from Quick to Long, each told the families already
        // chosen. The result of Pick cannot be null here: no id is excluded, and each tier's pool
        // has missions that need no mode.
        foreach (var tier in Enum.GetValues<DailyMissionTier>())
            missions.Add(Pick(tier, random, excludedIds: [], [.. missions.Select(mission => mission.Family)], availableModes)!);
        return missions;
    }

    /// <summary>
    /// Null when the tier has no available mission outside the excluded ids. The same seed and
    /// exclusions give the same answer.
    /// </summary>
    public static DailyMissionDefinition? Replacement(
        DailyMissionTier tier, int seed, IReadOnlyCollection<string> excludedIds, IReadOnlyCollection<string> excludedFamilies,
        IReadOnlyCollection<Mode> availableModes) => Pick(tier, new Random(seed), excludedIds, excludedFamilies, availableModes);

    internal static DailyMissionDefinition[] PoolOf(DailyMissionTier tier) =>
        tier switch { Standard => StandardPool, Long => LongPool, _ => QuickPool };

    static DailyMissionDefinition? Pick(
        DailyMissionTier tier, Random random, IReadOnlyCollection<string> excludedIds, IReadOnlyCollection<string> excludedFamilies,
        IReadOnlyCollection<Mode> modes)
    {
        // Ids and modes are strict: a mission that fails either test is not dealt. Families are
        // only a preference, dropped when they would leave nothing.
        var fresh = Array.FindAll(PoolOf(tier), mission => !excludedIds.Contains(mission.Id) && IsAvailable(mission, modes));
        var preferred = Array.FindAll(fresh, mission => !excludedFamilies.Contains(mission.Family));
        // With "distance" and "finish" already taken, the long tier is left with long_time_20m and
        // long_drift_6km, and one of those two is drawn. If no other family were left, the draw
        // would fall back to all of fresh.
        var candidates = preferred.Length > 0 ? preferred : fresh;
        return candidates.Length > 0 ? candidates[random.Next(candidates.Length)] : null;
    }

    static DailyMissionDefinition Races(string id, DailyMissionTier tier, int races) =>
        new(id, tier, Objective.RacesCompleted, "finish", races, "Finish Races");

    /// <summary>
    /// Shares the family "finish" with Races, so a day that has a plain race mission avoids one
    /// tied to a mode, and the other way round.
    /// </summary>
    static DailyMissionDefinition RacesIn(Mode mode, string id, DailyMissionTier tier, int races) =>
        new(id, tier, Objective.ModeRacesCompleted, "finish", races, "Finish Races in " + ModeName(mode), mode);

    static DailyMissionDefinition Drive(string id, DailyMissionTier tier, float metres) =>
        new(id, tier, Objective.DistanceDriven, "distance", metres, "Drive");

    static DailyMissionDefinition DrivingTime(string id, DailyMissionTier tier, float seconds) =>
        new(id, tier, Objective.ActiveDrivingTime, "time", seconds, "Driving Time");

    /// <summary>
    /// This family differs from the "distance" of Drive, so driving and drifting missions may share
    /// a day.
    /// </summary>
    static DailyMissionDefinition Drift(string id, DailyMissionTier tier, float metres) =>
        new(id, tier, Objective.DriftDistance, "drift_distance", metres, "Drift");
}

/*
 * Orders the career's challenges into one ladder for each mode, tells what is won and what comes
 * next, and books wins. GetModeSequence sorts what Raceable lets through; GetNext takes the first
 * rung not yet won and turns to Overtime when there is none. CompleteRun counts a win for the mode
 * and in total, then Complete marks the challenge and raises Completed. Progress lives in
 * StorySave.Data, under challenge ids and the slots of SaveSlotForMode.
 */
namespace Vantor.Story;

/// <summary>One ladder of challenges for each race mode, and the wins on them.</summary>
public static class CareerChallenges
{
    public static readonly StoryRaceMode[] Modes =
        [StoryRaceMode.Sprint, StoryRaceMode.Battle, StoryRaceMode.Chase, StoryRaceMode.Delivery];

    public static event Action<string> Completed;

    public static int TotalWins => Math.Max(StorySave.Data.careerRaceWins, 0);
    public static int ChallengeCount => Modes.Sum(mode => GetModeSequence(mode).Count);
    public static int ClearedCount => Modes.Sum(mode => GetModeSequence(mode).Count(IsCompleted));
    /// <summary>
    /// The sort is stable, so modes with equal wins keep the order of Modes.
    /// </summary>
    public static List<StoryRaceMode> ModesByLeastPlayed => [.. Modes.OrderBy(WinsForMode)];
    public static StoryRaceMode NextMode => ModesByLeastPlayed.OrderBy(mode => !IsUnlocked(GetNext(mode))).First();
    public static CareerChallengeDefinition? NextChallenge => GetNext(NextMode);

    public static CareerChallengeDefinition? GetById(string id) => ContentRegistry.GetCareerChallengeById(id);

    public static string ModeDisplayName(StoryRaceMode mode) => RaceModeInfo.DisplayName(mode);

    public static string ModeDescription(StoryRaceMode mode) => RaceModeInfo.Description(mode);

    public static bool IsCompleted(CareerChallengeDefinition? challenge) =>
        challenge != null && StorySave.Data.completedCareerChallengeIds.Contains(challenge.Id);

    /// <summary>Only a challenge that has been won can be chosen freely.</summary>
    public static bool IsUnlocked(CareerChallengeDefinition? challenge) => IsCompleted(challenge);

    /// <summary>
    /// On a finished ladder Find gives null, so the answer is false even for the challenge that
    /// Overtime offers.
    /// </summary>
    public static bool IsNextInSequence(CareerChallengeDefinition challenge) =>
        challenge != null && GetModeSequence(challenge.Mode).Find(rung => !IsCompleted(rung)) == challenge;

    /// <summary>
    /// A list too short for the slot, a mode without a slot and a negative saved number all read as
    /// 0.
    /// </summary>
    public static int WinsForMode(StoryRaceMode mode) =>
        Math.Max(StorySave.Data.careerWinsByMode.ElementAtOrDefault(SaveSlotForMode(mode)), 0);

    /// <summary>
    /// Ordinal comparison keeps the order the same in every system language, and the id settles the
    /// last ties. Overtime and DeliveryModels build on this order.
    /// </summary>
    public static List<CareerChallengeDefinition> GetModeSequence(StoryRaceMode mode) =>
    [
        .. Raceable(mode)
            .OrderBy(challenge => challenge.Tier)
            .ThenBy(challenge => challenge.Track?.DisplayName, StringComparer.Ordinal)
            .ThenBy(challenge => challenge.Id, StringComparer.Ordinal),
    ];

    /// <summary>
    /// Null only when the mode has no raceable challenge, since Overtime is closed for an empty
    /// ladder.
    /// </summary>
    public static CareerChallengeDefinition? GetNext(StoryRaceMode mode) =>
        GetModeSequence(mode).Find(rung => !IsCompleted(rung)) ?? Overtime.Next(mode);

    public static List<CareerChallengeDefinition> GetLadder(TrackDefinition track, StoryRaceMode mode) =>
        [.. Raceable(mode).Where(challenge => track != null && challenge.Track == track).OrderBy(challenge => challenge.Tier)];

    public static int CompletedCount(TrackDefinition track, StoryRaceMode mode) => GetLadder(track, mode).Count(IsCompleted);

    public static int CompletedCount(TrackDefinition track) => Modes.Sum(mode => CompletedCount(track, mode));

    public static int TotalCount(TrackDefinition track) => Modes.Sum(mode => GetLadder(track, mode).Count);

    /// <summary>Every win counts; true only for a challenge's first.</summary>
    public static bool CompleteRun(RaceConfig config)
    {
        // A mode without a slot gives -1 and is turned away here, before anything is written.
        if (config is not { IsCareerRun: true, HasCareerChallenge: true } || SaveSlotForMode(config.Mode) is not (>= 0 and var slot))
            return false;
        TrackUnlocks.Unlock(config.Track);
        // The list grows with zeros up to the slot: a first Delivery win on an empty list leaves
        // seven entries, the last of them 1.
        var wins = StorySave.Data.careerWinsByMode;
        while (wins.Count <= slot) wins.Add(0);
        wins[slot]++;
        CountWin();
        bool first = Complete(config.CareerChallengeId);
        // Complete saves only a first win; this save also covers a repeated one, for which
        // Complete returns early.
        StorySave.Save();
        return first;
    }

    /// <summary>
    /// Leaves saving to the caller.
    /// </summary>
    public static void CountWin() => StorySave.Data.careerRaceWins = TotalWins + 1;

    public static bool Complete(string challengeId)
    {
        var completed = StorySave.Data.completedCareerChallengeIds;
        if (string.IsNullOrEmpty(challengeId) || completed.Contains(challengeId)) return false;
        completed.Add(challengeId);
        // Saved before the event, so listeners find the challenge already in the save.
        StorySave.Save();
        Completed.Raise(challengeId);
        return true;
    }

    /// <summary>
    /// The first arm looks at the raw limit, because 0 and 0.5 both cast to 0 but mean different
    /// things: no limit, and one hit. The small addition lets 1.9995 count as 2.
    /// </summary>
    public static string FormatDamageAllowance(float damageLimit) => (int)(damageLimit + 0.001f) switch
    {
        _ when damageLimit <= 0 => "NO DAMAGE LIMIT",
        0 => "ONE HARD HIT WRECKS IT",
        1 => "SURVIVES 1 HARD HIT",
        int hits => $"SURVIVES {hits} HARD HITS",
    };

    public static string FormatTime(float seconds)
    {
        // Rounded before it is split, so 59.7 becomes 60 and shows as "1:00" instead of "0:60".
        int whole = Maths.RoundToInt(seconds);
        return $"{whole / 60}:{whole % 60:00}";
    }

    // The slots stand in saves; the gaps between them stay zero.
    static int SaveSlotForMode(StoryRaceMode mode) => mode switch
    {
        StoryRaceMode.Sprint => 0,
        StoryRaceMode.Battle => 1,
        StoryRaceMode.Chase => 5,
        StoryRaceMode.Delivery => 6,
        _ => -1,
    };

    static IEnumerable<CareerChallengeDefinition> Raceable(StoryRaceMode mode)
    {
        // Chase and Battle need a closed loop; a challenge without a track fails that test too.
        bool needsLoop = mode is StoryRaceMode.Chase or StoryRaceMode.Battle;
        return ContentRegistry.CareerChallenges
            .Where(challenge => challenge.Mode == mode && (!needsLoop || challenge.Track is { IsClosedLoop: true }));
    }
}

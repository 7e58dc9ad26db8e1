/*
 * Offers replays once a mode's ladder is won. Next checks IsOpen and lets Draw pick from the upper
 * half by mode and win count, so the offer holds until another win is counted.
 */
namespace Vantor.Story;

/// <summary>Keeps a finished ladder going with replays from its harder half.</summary>
public static class Overtime
{
    public const string DisplayName = "OVERTIME";

    /// <summary>
    /// An empty ladder must count as closed: All would be true for it, and Draw would have nothing
    /// to index.
    /// </summary>
    public static bool IsOpen(StoryRaceMode mode) =>
        CareerChallenges.GetModeSequence(mode) is { Count: > 0 } ladder && ladder.All(CareerChallenges.IsCompleted);

    public static CareerChallengeDefinition? Next(StoryRaceMode mode) =>
        IsOpen(mode) ? Draw(CareerChallenges.GetModeSequence(mode), mode) : null;

    public static bool IsOffered(CareerChallengeDefinition challenge) => challenge != null && challenge == Next(challenge.Mode);

    public static CareerChallengeDefinition Draw(IReadOnlyList<CareerChallengeDefinition> ladder, StoryRaceMode mode)
    {
        // Rounded down, so the middle rung of an odd ladder is in the pool: of 7 rungs, indexes 3
        // to 6.
        int half = ladder.Count / 2;
        int pool = ladder.Count - half;
        int wins = CareerChallenges.WinsForMode(mode);
        int pick = Roll(mode, wins, pool);
        // When the previous win count rolls the same number, the pick moves one on and wraps at
        // the end; a pool of 1 stays at 0.
        if (pick == Roll(mode, wins - 1, pool)) pick = (pick + 1) % pool;
        return ladder[half + pick];
    }

    public static int Roll(StoryRaceMode mode, int wins, int pool)
    {
        uint hash = StableHash($"overtime_{mode}_{wins}");
        return (int)(pool == 0 ? hash : hash % (uint)pool);
    }

    public static uint StableHash(string text)
    {
        uint hash = Fnv.Hash32(text.AsSpan());
        return hash ^ (hash >> 16);
    }
}

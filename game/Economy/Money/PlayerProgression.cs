/*
 * Turns an XP total into a level and the progress within it. Evaluate searches for the highest
 * level whose XpRequiredForLevel total does not exceed the XP, and that total adds up three
 * stretches of level costs, two of them through Series. Nothing is stored, so the same XP gives
 * the same answer.
 */
namespace Vantor.Economy;

/// <summary>The XP that each driver level takes: quick early levels, a steeper ramp, then the same for ever.</summary>
public static class PlayerProgression
{
    public const int StartingLevel = 1;
    public const int FirstLevelXp = 100;
    public const int EarlyStepXp = 5;
    public const int EarlyLevelUps = 11;
    public const long LateFirstXp = 200;
    public const int LateStepXp = 50;
    public const long LateRampLevels = 10;
    public const int MaxLevelXp = 650;

    const int HighestLevel = 1 << 23;    // beyond what any total can reach

    public readonly record struct Progress(int Xp, int Level, int XpIntoLevel, int XpForNextLevel)
    {
        public float Normalized => XpForNextLevel < 1 ? 0 : (float)XpIntoLevel / XpForNextLevel;
    }

    public static long XpRequiredForLevel(int level)
    {
        if (level <= StartingLevel) return 0;
        long levelUps = level - StartingLevel;
        long early = Math.Min(levelUps, EarlyLevelUps);
        long late = Math.Min(levelUps - early, LateRampLevels);
        // Level 12 takes 11 early steps, 1100 + 275 = 1375 XP. Level 22 adds ten late ones, 2000 +
        // 2250, for 5625 in all. Each level beyond adds a flat 650.
        return Series(early, FirstLevelXp, EarlyStepXp) + Series(late, LateFirstXp, LateStepXp) + MaxLevelXp * (levelUps - early - late);
    }

    public static long Series(long count, long first, long step) => count * first + count * (count - 1) * step / 2;

    public static Progress Evaluate(int xp)
    {
        xp = Math.Max(0, xp);
        int level = StartingLevel;
        for (int highest = HighestLevel; level < highest;)
        {
            // Rounding up keeps middle above level; otherwise the search would stand still once
            // two levels are left.
            int middle = level + (highest - level + 1) / 2;
            if (xp < XpRequiredForLevel(middle)) highest = middle - 1;
            else level = middle;
        }
        long reached = XpRequiredForLevel(level);
        // With 210 XP the level is 3, reached at 205, so the result is 5 into a level of 110.
        return new(xp, level, (int)(xp - reached), Amounts.Clamp(XpRequiredForLevel(level + 1) - reached));
    }
}

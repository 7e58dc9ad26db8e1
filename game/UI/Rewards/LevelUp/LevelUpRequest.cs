namespace Vantor.UI.Rewards;

/// <summary>One rise from a level to a level, to be celebrated. Its Gold has been paid already.</summary>
public readonly struct LevelUpRequest(int fromLevel, int toLevel, float settleFill, int gold)
{
    public int FromLevel { get; } = Math.Max(0, fromLevel);
    public int ToLevel { get; } = Math.Max(toLevel, Math.Max(0, fromLevel));

    /// <summary>Where the ring stops after the last new level.</summary>
    public float SettleFill { get; } = Maths.Clamp01(settleFill);

    public int Gold { get; } = Math.Max(0, gold);
    public bool IsValid => FromLevel < ToLevel;

    public static LevelUpRequest FromEconomy(int fromLevel, int toLevel) =>
        new(fromLevel, toLevel, StoryEconomy.LevelProgress.Normalized, EconomyFormulas.LevelUpGold(fromLevel, toLevel));

    /// <summary>An even share; the last level carries the remainder.</summary>
    public int GoldForLevel(int level)
    {
        if (level <= FromLevel || level > ToLevel) return 0;
        int span = ToLevel - FromLevel, share = Gold / span;
        return level == ToLevel ? Gold - share * (span - 1) : share;
    }

    public bool Touches(LevelUpRequest other) => ToLevel >= other.FromLevel && other.ToLevel >= FromLevel;

    public LevelUpRequest MergedWith(LevelUpRequest later) =>
        new(Math.Min(FromLevel, later.FromLevel), Math.Max(ToLevel, later.ToLevel), later.SettleFill, Amounts.Sum(Gold, later.Gold));
}

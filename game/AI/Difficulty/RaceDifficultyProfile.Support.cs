namespace Vantor.AI;

// Softens a rival for a player who keeps losing, and hardens them a little for one who never does.
public sealed partial class RaceDifficultyProfile
{
    const float SupportStep = 0.25f;
    const float SupportDeciderPerLevel = 2, SupportDeciderMaxCut = 6, SupportDeciderMaxRaise = 1;
    const float SupportSkillPerLevel = 0.06f, SupportSkillFloor = 0.35f;
    const float SupportEntryGapPerLevel = 0.1f, SupportHeldGapBase = 0.85f;
    const float SupportEasePacePerLevel = 0.02f, SupportEasePaceMin = 0.75f;
    const float SupportEasePowerPerLevel = 0.03f, SupportEasePowerMin = 0.7f;
    const float SupportMiddleMistakeLevel = 1, SupportMiddleMistakeAt = 0.6f;
    const float SupportLateMistakeLevel = 2, SupportLateMistakeAt = 0.9f;
    const float SupportNitroDefendLevel = 1.5f, SupportNitroNoneLevel = 2.5f;
    const float SupportBudgetPerLevel = 0.25f, SupportBudgetMin = 0.3f, SupportBudgetMax = 1.25f;
    const float SupportHoldPerLevel = 2, SupportHoldMax = 8;
    const float SupportGivePerLevel = 6, SupportGivePerLevelPastOne = 4.5f, SupportGiveMin = 5;
    const float SupportOpeningPerLevel = 0.5f, SupportOpeningMin = 1.5f, SupportOpeningMax = 3.5f;

    static readonly Dictionary<(RaceDifficultyProfile Source, int Steps), RaceDifficultyProfile> SupportCache = [];

    public static void ClearSupportCache() => SupportCache.Clear();

    /// <summary>A positive level helps the player.</summary>
    public RaceDifficultyProfile WithSupport(float level)
    {
        int steps = Maths.RoundToInt(Math.Clamp(level, -0.5f, 3) / SupportStep);
        if (steps == 0) return this;
        if (SupportCache.TryGetValue((this, steps), out var known)) return known;

        float support = steps * SupportStep;
        var copy = CloneForRuntime();
        copy.Name = $"{Name} support {support:0.00}";
        copy.SupportPace(support);
        copy.SupportGaps(support);
        copy.SupportMistakesAndNitro(support);
        copy.SupportDuel(support);
        return SupportCache[(this, steps)] = copy;
    }

    /// <summary>The same driver, at a share of his pace.</summary>
    public RaceDifficultyProfile Slowed(float share)
    {
        if (share >= 1) return this;
        var copy = CloneForRuntime();
        copy.basePace *= share;
        return copy;
    }

    static float Lowered(float value, float by, float floor) => Math.Max(Math.Min(value, floor), value - by);

    void SupportPace(float support)
    {
        float cut = Math.Clamp(SupportDeciderPerLevel * support, -SupportDeciderMaxRaise, SupportDeciderMaxCut);
        deciderPace = Math.Clamp(deciderPace - cut, 85, 110);
        difficulty = Maths.Clamp01(Lowered(difficulty, SupportSkillPerLevel * support, SupportSkillFloor));
        easePaceFloor = Lowered(easePaceFloor, SupportEasePacePerLevel * Math.Max(support, 0), SupportEasePaceMin);
        easePowerFloor = Lowered(easePowerFloor, SupportEasePowerPerLevel * Math.Max(support, 0), SupportEasePowerMin);
        deciderShadow = support < 0 ? deciderShadow / 2 : Maths.Lerp(deciderShadow, 1, support);
    }

    void SupportGaps(float support)
    {
        deciderEntryGapSeconds = Math.Clamp(deciderEntryGapSeconds - SupportEntryGapPerLevel * support, 0, 1.5f);
        float factor = MathF.Pow(SupportHeldGapBase, support);
        heldGapSeconds = Math.Clamp(heldGapSeconds * factor, 0, 2.5f);
        foreach (ref var beat in beats.AsSpan())
        {
            if (beat.gapSeconds > 0) beat.gapSeconds *= factor;
        }
    }

    void SupportMistakesAndNitro(float support)
    {
        if (support >= SupportMiddleMistakeLevel) AddMistake(SupportMiddleMistakeAt, ref mistakesMiddle);
        if (support >= SupportLateMistakeLevel) AddMistake(SupportLateMistakeAt, ref mistakesLate);
        if (support >= SupportNitroDefendLevel && nitro == RivalNitroPolicy.Full) nitro = RivalNitroPolicy.Defend;
        if (support >= SupportNitroNoneLevel) nitro = RivalNitroPolicy.None;
    }

    void AddMistake(float progress, ref int countInItsThird)
    {
        if (!HasMistakeSets) countInItsThird = Math.Min(countInItsThird + 1, MostMistakesPerThird);
        foreach (var set in mistakeSets) set.progress = [.. set.progress.Append(progress).Order()];
    }

    void SupportDuel(float support)
    {
        duelBudgetSeconds *= Math.Clamp(1 - SupportBudgetPerLevel * support, SupportBudgetMin, SupportBudgetMax);
        duelHoldSeconds = Math.Clamp(duelHoldSeconds - SupportHoldPerLevel * support, 0, SupportHoldMax);
        float given = SupportGivePerLevel * Math.Min(support, 1) + SupportGivePerLevelPastOne * Math.Max(support - 1, 0);
        duelGiveSeconds = Math.Max(duelGiveSeconds - given, SupportGiveMin);
        openingEverySeconds = Math.Clamp(openingEverySeconds - SupportOpeningPerLevel * support, SupportOpeningMin, SupportOpeningMax);
    }
}

namespace Vantor.AI;

// Profiles that nobody authored: by tier, and for the autopilot.
public sealed partial class RaceDifficultyProfile
{
    const int TierSteps = 40;
    const int MostMistakesPerThird = 4;

    static readonly Dictionary<(int Step, RaceScriptShape Shape), RaceDifficultyProfile> TierCache = [];

    static RaceDifficultyProfile() => GameLoop.Resetting += () =>
    {
        ClearTierCache();
        ClearSupportCache();
        DuelCache.Clear();
    };

    public static RaceDifficultyProfile CleanAutopilot => field ??= Autopilot(1, 0, RivalNitroPolicy.None, 1, 0);

    public static RaceDifficultyProfile ForTier(float difficulty01, RaceScriptShape shape)
    {
        var key = (Step: Maths.RoundToInt(TierSteps * Maths.Clamp01(difficulty01)), shape);
        return TierCache.TryGetValue(key, out var known) ? known : TierCache[key] = Tier(key.Step / (float)TierSteps, shape);
    }

    public static RaceScriptShape ShapeForArc(BotRaceArc arc) => arc switch
    {
        BotRaceArc.LatePusher or BotRaceArc.ComebackDriver => RaceScriptShape.Hunter,
        BotRaceArc.PressureBreaker or BotRaceArc.Unstable => RaceScriptShape.Seesaw,
        _ => RaceScriptShape.FrontRunner,
    };

    public static RaceDifficultyProfile Autopilot(float skill, int mistakesPerThird, RivalNitroPolicy nitro, float envelope, float noise)
    {
        int mistakes = Math.Clamp(mistakesPerThird, 0, MostMistakesPerThird);
        return new()
        {
            Name = "Autopilot",
            difficulty = Maths.Clamp01(skill),
            basePace = Math.Clamp(envelope, 0.8f, 1),
            handNoise = Maths.Clamp01(noise),
            nitro = nitro,
            shape = RaceScriptShape.None,
            mistakesEarly = mistakes,
            mistakesMiddle = mistakes,
            mistakesLate = mistakes,
        };
    }

    public static void ClearTierCache() => TierCache.Clear();

    public RaceDifficultyProfile CloneForRuntime()
    {
        var copy = (RaceDifficultyProfile)MemberwiseClone();
        copy.beats = [.. beats ?? []];
        copy.mistakeSets = [.. (mistakeSets ?? []).Select(set => new MistakeSet { progress = [.. set?.progress ?? []] })];
        copy.referenceProgress = [.. referenceProgress ?? []];
        return copy;
    }

    static RaceDifficultyProfile Tier(float tier01, RaceScriptShape shape) => new()
    {
        Name = $"Tier {tier01:0.00} {shape}",
        difficulty = 0.45f + 0.55f * tier01,
        rivalStage = Maths.RoundToInt(3 * tier01),
        expectedPlayerStage = Maths.RoundToInt(3 * tier01),
        nitro = tier01 < 0.25f ? RivalNitroPolicy.Defend : RivalNitroPolicy.Full,
        shape = shape,
        heldGapSeconds = 0.5f + 0.5f * tier01,
        deciderPace = 93 + 8 * tier01,
        easePaceFloor = Maths.Lerp(0.78f, 0.86f, tier01),
        easePowerFloor = Maths.Lerp(0.7f, 0.8f, tier01),
        duelBudgetSeconds = 8 + 4 * tier01,
        mistakesEarly = tier01 < 0.4f ? 1 : 0,
        mistakesMiddle = tier01 < 0.8f ? 1 : 0,
        mistakesLate = tier01 < 0.5f ? 1 : 0,
    };
}

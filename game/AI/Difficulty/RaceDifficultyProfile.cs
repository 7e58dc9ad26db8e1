namespace Vantor.AI;

/// <summary>How an opponent's race is meant to unfold against the player's.</summary>
public enum RaceScriptShape { None, Hunter, FrontRunner, Seesaw, Ace }

public enum RivalNitroPolicy { None, Defend, Full }

/// <summary>How hard one opponent is in one race. "Progress" is the share of the race that has been driven.</summary>
public sealed partial class RaceDifficultyProfile : Asset
{
    public const string ResourcesFolder = "RaceDifficulty";
    public const float EaseOnset = 0.92f;

    public float difficulty = 0.5f;
    public float basePace = 1;    // scales corner and top speed
    public float handNoise;    // steering lag and wobble
    public int rivalStage;    // the upgrade stage of the rival's car; 0: stock
    public int expectedPlayerStage;
    public RivalNitroPolicy nitro = RivalNitroPolicy.Full;

    public RaceScriptShape shape = RaceScriptShape.FrontRunner;
    public float heldGapSeconds = 0.8f;
    public ScriptBeat[] beats = [];
    public float maxPowerBonus = 0.2f;
    public float maxTopSpeedBonus = 0.03f;
    public float maxCornerBonus = 0.04f;
    public float qualityShiftSeconds = 0.8f;
    public float easePaceFloor = 0.95f;
    public float easePowerFloor = 0.88f;
    public float bandFadeStart = 0.65f;

    // The decider is the last, honest stretch.
    public float deciderStart = 0.85f;
    public float deciderEntryGapSeconds = 0.5f;
    public float deciderPace = 98;    // per cent
    public float shadowGapSeconds = 0.15f;
    public float deciderShadow = 0.5f;

    public MistakeSet[] mistakeSets = [];    // one for each attempt, in turn
    public int mistakesEarly;
    public int mistakesMiddle = 1;
    public int mistakesLate;
    public float fadeStartProgress;    // 0: no fade
    public float fadeDepth;
    public float wallScrapeProgress;    // 0: no scrape

    public float duelBudgetSeconds = 10;
    public float duelHoldSeconds = 6;
    public float duelGiveSeconds = 20;
    public float openingEverySeconds = 3;

    public float referenceSeconds;
    public float[] referenceProgress = [];    // at even steps of time

    public float Difficulty => difficulty;
    public float BasePace => basePace;
    public float HandNoise => handNoise;
    public int RivalStage => rivalStage;
    public int ExpectedPlayerStage => expectedPlayerStage;
    public RivalNitroPolicy Nitro => nitro;
    public RaceScriptShape Shape => shape;
    public float HeldGapSeconds => heldGapSeconds;
    public ScriptBeat[] Beats => beats;
    public float MaxPowerBonus => maxPowerBonus;
    public float MaxTopSpeedBonus => maxTopSpeedBonus;
    public float MaxCornerBonus => maxCornerBonus;
    public float QualityShiftSeconds => qualityShiftSeconds;
    public float EasePaceFloor => easePaceFloor;
    public float EasePowerFloor => easePowerFloor;
    public float DeciderStart => deciderStart;
    public float DeciderEntryGapSeconds => deciderEntryGapSeconds;
    public float DeciderPace => deciderPace;
    public float ShadowGapSeconds => shadowGapSeconds;
    public float DeciderShadow => deciderShadow;
    public int MistakesEarly => mistakesEarly;
    public int MistakesMiddle => mistakesMiddle;
    public int MistakesLate => mistakesLate;
    public float FadeStartProgress => fadeStartProgress;
    public float FadeDepth => fadeDepth;
    public float WallScrapeProgress => wallScrapeProgress;
    public float DuelBudgetSeconds => duelBudgetSeconds;
    public float DuelHoldSeconds => duelHoldSeconds;
    public float DuelGiveSeconds => duelGiveSeconds;
    public float OpeningEverySeconds => openingEverySeconds;
    public float ReferenceSeconds => referenceSeconds;

    public float BandFadeStart => Math.Min(bandFadeStart, deciderStart);
    public float DeciderPaceFraction => deciderPace / 100;
    public bool HasAuthoredBeats => beats is { Length: > 1 };
    public bool HasMistakeSets => mistakeSets is { Length: > 0 };
    public bool HasReference => referenceSeconds > 1 && referenceProgress is { Length: > 1 };

    public static float EasedPace(float floor, float ease) => ease <= 0 ? 1 : Maths.Lerp(Math.Max(floor, EaseOnset), floor, ease);

    public float[]? MistakeSetFor(int attempt) =>
        HasMistakeSets ? mistakeSets[Maths.Wrap(attempt, mistakeSets.Length)]?.progress ?? [] : null;

    public float ReferenceProgressAt(float seconds)
    {
        if (!HasReference) return 0;
        float position = Maths.Clamp01(seconds / referenceSeconds) * (referenceProgress.Length - 1);
        int index = Math.Min((int)position, referenceProgress.Length - 2);
        return Maths.Lerp(referenceProgress[index], referenceProgress[index + 1], position - index);
    }

    public float ReferenceTimeAt(float progress)
    {
        if (!HasReference) return 0;
        progress = Maths.Clamp01(progress);
        var (low, high) = (0, referenceProgress.Length - 1);
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            if (referenceProgress[middle] <= progress) low = middle;
            else high = middle;
        }
        float rise = referenceProgress[high] - referenceProgress[low];
        float fraction = rise <= 1e-5f ? 0 : Maths.Clamp01((progress - referenceProgress[low]) / rise);
        return referenceSeconds * (low + fraction) / (referenceProgress.Length - 1);
    }

    /// <summary>The lead that the rival aims for at one point of the race.</summary>
    public record struct ScriptBeat
    {
        public float progress;
        public float gapSeconds;
    }

    /// <summary>Where the rival errs in one attempt.</summary>
    public sealed class MistakeSet
    {
        public float[] progress = [];
    }
}

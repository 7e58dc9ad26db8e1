using static Vantor.Engine.Maths;

namespace Vantor.AI;

// A generated rival who races the player alone gets what the story's have: a course of his own for the race, and enough in hand to keep to it.
public sealed partial class RaceDifficultyProfile
{
    static readonly Dictionary<RaceDifficultyProfile, RaceDifficultyProfile> DuelCache = [];

    /// <summary>The better the driver, the less pace he needs on top, and the more he must be able to give away.</summary>
    public RaceDifficultyProfile ForDuel()
    {
        if (HasAuthoredBeats || shape is RaceScriptShape.None or RaceScriptShape.Ace) return this;
        if (DuelCache.TryGetValue(this, out var known)) return known;

        float strength = InverseLerp(0.45f, 0.8f, difficulty);
        var copy = CloneForRuntime();
        copy.Name = $"{Name} duel";
        copy.beats = CourseOf(shape);
        copy.basePace += Lerp(0.18f, 0.015f, strength);
        copy.easePaceFloor -= Lerp(0.03f, 0.22f, strength);
        copy.easePowerFloor -= 0.08f;
        copy.deciderPace -= Lerp(1.5f, 17f, strength);
        (copy.maxPowerBonus, copy.maxCornerBonus, copy.maxTopSpeedBonus) = (0.5f, 0.12f, 0.12f);
        (copy.deciderEntryGapSeconds, copy.qualityShiftSeconds, copy.deciderShadow) = (0.2f, 0.25f, 1f);
        return DuelCache[this] = copy;
    }

    static ScriptBeat[] CourseOf(RaceScriptShape shape) => shape switch
    {
        RaceScriptShape.Hunter =>
            Course((0f, 0.4f), (0.08f, 0.4f), (0.17f, -0.3f), (0.32f, -0.3f), (0.42f, 0.5f), (0.55f, 0.5f), (0.65f, -0.2f), (0.75f, 0.2f)),
        RaceScriptShape.Seesaw =>
            Course((0f, 0.4f), (0.15f, 0.4f), (0.27f, -0.4f), (0.38f, 0.4f), (0.5f, -0.4f), (0.62f, 0.4f), (0.75f, 0.2f)),
        _ => Course((0f, 0.5f), (0.2f, 0.5f), (0.3f, -0.4f), (0.42f, -0.4f), (0.54f, 0.5f), (0.65f, 0.5f), (0.78f, 0.1f)),
    };

    static ScriptBeat[] Course(params (float Progress, float GapSeconds)[] beats) =>
        [.. beats.Select(beat => new ScriptBeat { progress = beat.Progress, gapSeconds = beat.GapSeconds })];
}

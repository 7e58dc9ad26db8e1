using static Vantor.Engine.Maths;

namespace Vantor.AI;

// What a race against the player adds to a profile: its course, and for a made-up rival enough in hand to keep to it.
public sealed partial class RaceDifficultyProfile
{
    static readonly Dictionary<RaceDifficultyProfile, RaceDifficultyProfile> DuelCache = [];

    /// <param name="madeUp">Nobody has tuned this profile to the roads.</param>
    public RaceDifficultyProfile ForDuel(bool madeUp)
    {
        var settings = DuelSettings.Load();
        if (HasAuthoredBeats || settings?.CourseOf(shape) is not { Length: > 0 } course) return this;
        if (DuelCache.TryGetValue(this, out var known)) return known;

        var copy = CloneForRuntime();
        (copy.Name, copy.beats) = ($"{Name} duel", [.. course]);
        if (madeUp) copy.AddReserve(settings);
        return DuelCache[this] = copy;
    }

    void AddReserve(DuelSettings settings)
    {
        var (weak, strong) = (settings.weakest, settings.strongest);
        float strength = InverseLerp(weak.difficulty, strong.difficulty, difficulty);
        (rivalStage, nitro) = (rivalStage + 1, RivalNitroPolicy.Full);
        basePace += Lerp(weak.basePace, strong.basePace, strength);
        easePaceFloor -= Lerp(weak.easePace, strong.easePace, strength);
        easePowerFloor -= settings.easePower;
        deciderPace -= Lerp(weak.deciderPace, strong.deciderPace, strength);
        maxPowerBonus = settings.maxPowerBonus;
        maxCornerBonus = settings.maxCornerBonus;
        maxTopSpeedBonus = settings.maxTopSpeedBonus;
        deciderEntryGapSeconds = settings.deciderEntryGapSeconds;
        qualityShiftSeconds = settings.qualityShiftSeconds;
        deciderShadow = settings.deciderShadow;
    }
}

/*
 * Lets the player swap an unfinished mission for another of the same tier, within a daily
 * allowance. TryReroll asks CanReroll, puts the mission chosen by Replacement in the old one's
 * place and then counts the reroll. The count belongs to rerollDay and is reset by the first
 * reroll of a new day, not at midnight.
 */
namespace Vantor.Economy;

public static partial class DailyMissions
{
    public static bool RerollsOffered => !State.openingSet;
    public static int FreeRerollsPerDay => EconomyFormulas.Spec.daily.AdFreeRerollsPerDay;
    /// <summary>
    /// Rerolls used on another day do not count. State is read before Stored so that today's set is
    /// in place first.
    /// </summary>
    public static int RerollsLeft => Math.Max(0, FreeRerollsPerDay - (State.rerollDay == Stored.dayIndex ? Stored.rerollsUsed : 0));

    // Every reroll is a free one.
    public static int AdRerollsLeft => 0;
    public static bool AdRerollOffered => false;
    public static bool NextRerollNeedsAd => false;

    /// <summary>
    /// DefinitionAt gives null for an index out of range, so the list is not indexed with it
    /// afterwards.
    /// </summary>
    public static bool CanReroll(int index) => RerollsOffered && RerollsLeft > 0
        && DefinitionAt(index) is { } mission && !Stored.missions[index].completed && HasReplacement(mission.Tier);

    public static bool TryReroll(int index, bool adWatched = false)
    {
        if (!CanReroll(index) || (adWatched ? AdRerollsLeft : RerollsLeft) < 1) return false;
        var state = Stored;
        // The new entry starts at zero; progress on the old mission is lost.
        state.missions[index] = new() { definitionId = Replacement(state, index).Id };
        if (state.rerollDay != state.dayIndex) (state.rerollDay, state.rerollsUsed, state.adRerollsUsed) = (state.dayIndex, 0, 0);
        state.rerollsUsed++;
        Commit();
        return true;
    }

    static bool HasReplacement(DailyMissionTier tier)
    {
        foreach (var mission in DailyMissionGenerator.PoolOf(tier))
        {
            bool dealt = Stored.missions.FirstWhere(mission.Id, static (entry, id) => entry.definitionId == id) != null;
            if (!dealt && DailyMissionGenerator.IsAvailable(mission, AvailableModes())) return true;
        }
        return false;
    }

    static DailyMissionDefinition Replacement(DailyMissionSaveData state, int index)
    {
        var missions = state.missions.ConvertAll(DefinitionOf);
        // The seed holds no chance of its own, so repeating a reroll from the same save gives the
        // same mission. With 1 used, day 20000 and index 2 it is 158,484,731.
        int seed = (state.rerollsUsed + state.adRerollsUsed) * 104_729 + (int)state.dayIndex * 7_919 + index;
        // The ids include the mission being replaced, so it cannot come straight back. Its family
        // is left out below, so a relative of it can.
        string[] ids = [.. missions.Select(mission => mission.Id)];
        string[] otherFamilies = [.. missions.Where((_, place) => place != index).Select(mission => mission.Family)];
        // Not null, because CanReroll has already found a free mission in this tier.
        return DailyMissionGenerator.Replacement(missions[index].Tier, seed, ids, otherFamilies, AvailableModes())!;
    }
}

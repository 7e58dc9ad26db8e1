using static Vantor.Audio.SoundCoreNative;

namespace Vantor.Audio;

/// <summary>Ranks the engines by their distance: the nearest is made in full, a few more simply, and the rest fall silent.</summary>
public static class CarSoundBudget
{
    public const int Virtual = -1, Capacity = 32, NearCount = 2, Rendered = 6;
    public const float NearDistance = 40f, NearHysteresis = 6f, RankInterval = 0.2f;

    static readonly List<ProceduralEngineAudio> s_voices = new(Capacity), s_ranked = new(Capacity);
    static float s_nextRank = float.NegativeInfinity;

    public static void Register(ProceduralEngineAudio voice)
    {
        if (voice.BudgetSlot >= 0 || s_voices.Count == Capacity) return;
        voice.BudgetSlot = s_voices.Count;
        s_voices.Add(voice);
        RankAnew();
    }

    public static void Unregister(ProceduralEngineAudio voice)
    {
        int slot = voice.BudgetSlot;
        if (slot < 0 || slot >= s_voices.Count || s_voices[slot] != voice) return;
        (s_voices[slot] = s_voices[^1]).BudgetSlot = slot;
        s_voices.RemoveAt(s_voices.Count - 1);
        voice.BudgetSlot = -1;
        RankAnew();
    }

    /// <summary>At the next tick, so that an engine that has just come is not first made simply.</summary>
    public static void RankAnew() => s_nextRank = float.NegativeInfinity;

    public static void Tick(float now)
    {
        if (now < s_nextRank) return;
        s_nextRank = now + RankInterval;
        foreach (ProceduralEngineAudio voice in s_voices)
        {
            if (voice.BudgetAudible) Rank(voice);
            else voice.BudgetTier = DetailFar;
        }
        for (int rank = 0; rank < s_ranked.Count; rank++) s_ranked[rank].BudgetTier = TierOf(s_ranked[rank], rank);
        s_ranked.Clear();
    }

    static void Rank(ProceduralEngineAudio voice)
    {
        int place = s_ranked.Count;
        while (place > 0 && s_ranked[place - 1].BudgetDistance > voice.BudgetDistance) place--;
        s_ranked.Insert(place, voice);
    }

    // At each border a voice keeps what it had, so that two cars side by side do not trade places all the time.
    static int TierOf(ProceduralEngineAudio voice, int rank)
    {
        if (rank == 0) return DetailFull;
        if (rank <= NearCount && voice.BudgetDistance < NearDistance) return DetailNear;
        if (voice.BudgetTier == DetailNear && rank <= NearCount + 1 && voice.BudgetDistance < NearDistance + NearHysteresis)
            return DetailNear;
        return rank < Rendered || (rank == Rendered && voice.BudgetTier != Virtual) ? DetailFar : Virtual;
    }
}

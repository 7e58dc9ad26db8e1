namespace Vantor.Story;

/// <summary>Holds the season's rounds behind star totals, and lets side work earn the stars that are missing.</summary>
public static class StarGates
{
    public const string SideSourcePrefix = "s1.side.g";

    static readonly string[] Round1 = ["s1.cup.drift_qf", "s1.sprint.race1"];
    static readonly string[] Round2 = ["s1.cup.drift_sf", "s1.sprint.race2"];
    static readonly string[] Round3 = ["s1.cup.drift_final", "s1.sprint.race3"];
    static readonly string[] RivalGates = ["s1.story.perfect_apex_meeting", "s1.rival.reina_race"];
    static readonly string[] RivalsDone = ["s1.rival.reina_race", "s1.rival.ren_battle"];
    static readonly string[] Finals = ["s1.story.shun_final_battle", "s1.final.goro_battle", "s1.final.kaito_battle"];

    // A gap lies between the events that open it and those that wait behind its stars. Gap 0 stands for "none".
    static readonly string[][] GapOpens = [[], [MapCareerEvents.NitroPracticeId], Round1, Round2, Round3, RivalsDone];
    static readonly string[][] GapGates = [[], Round1, Round2, Round3, RivalGates, Finals];
    static readonly int[] GapStars = [0, 9, 13, 17, 21, 25];

    static readonly SaveMemo<int> lockedGap = new(FindLockedGap);

    /// <summary>The gap that holds the player back, or 0.</summary>
    public static int LockedGap => lockedGap.Value;

    public static bool SideWinGivesStar => LockedGap > 0;

    public static int SideStars
    {
        get
        {
            int stars = 0;
            foreach (string source in StorySave.Data.mapStarSourceIds)
            {
                if (source?.StartsWith(SideSourcePrefix, StringComparison.Ordinal) == true) stars++;
            }
            return stars;
        }
    }

    public static int GateGap(string eventId)
    {
        for (int gap = 1; gap < GapGates.Length; gap++)
        {
            if (GapGates[gap].Contains(eventId)) return gap;
        }
        return 0;
    }

    public static int StarsNeeded(string eventId) => GapStars[GateGap(eventId)];

    public static bool GapOpened(int gap) => IsGap(gap) && MapCareerEvents.AllDone(GapOpens[gap]);

    public static bool GapClosed(int gap) => !IsGap(gap) || MapCareerEvents.AllDone(GapGates[gap]);

    public static void Invalidate() => lockedGap.Invalidate();

    /// <summary>The id under which the next side star is stored, while one is to be had.</summary>
    public static string? NextSideSource(IReadOnlyCollection<string> earned)
    {
        if (LockedGap is not (> 0 and var gap)) return null;
        return Enumerable.Range(1, earned.Count + 1).Select(n => $"{SideSourcePrefix}{gap}.{n}").First(id => !earned.Contains(id));
    }

    static bool IsGap(int gap) => gap > 0 && gap < GapStars.Length;

    static int FindLockedGap()
    {
        if (!StorySave.HasProfile) return 0;
        int stars = MapCareerEvents.StarTotal;
        for (int gap = 1; gap < GapStars.Length; gap++)
        {
            if (stars < GapStars[gap] && GapOpened(gap) && !GapClosed(gap)) return gap;
        }
        return 0;
    }
}

/*
 * Derives the state of the campaign from the order of the missions in ContentRegistry and the
 * completed ids in the save. NextMission, the first mission not completed, is the anchor:
 * CurrentChapter, IsReached and IsChapterUnlocked follow from it. Seasons are judged by their
 * missions instead. Results are worked out on the spot, so they reflect the save at the time of
 * the call.
 */
namespace Vantor.Story;

/// <summary>Knows which mission comes next, and which chapters and seasons are open or finished.</summary>
public static partial class StoryMissions
{
    public static IReadOnlyList<StoryChapterDefinition> Chapters => ContentRegistry.StoryChapters;
    public static IReadOnlyList<StoryMissionDefinition> Missions => ContentRegistry.StoryMissions;

    public static StoryMissionDefinition? NextMission => Array.Find(ContentRegistry.StoryMissions, mission => !IsCompleted(mission));
    public static StoryChapterDefinition? CurrentChapter => NextMission is { } next ? next.Chapter : Chapters.LastOrDefault();
    public static bool CampaignComplete => Missions.Count > 0 && NextMission == null;

    /// <summary>
    /// A first chapter without missions counts as complete here (0 of 0), unlike in
    /// IsChapterComplete.
    /// </summary>
    public static bool IntroComplete =>
        Chapters.Count == 0 || (ChapterProgress(Chapters[0]) is var (completed, total) && completed == total);

    public static List<int> Seasons => [.. Chapters.Where(chapter => !chapter.IsPrologue).Select(chapter => chapter.Season).Distinct()];

    public static List<StoryMissionDefinition> MissionsFor(StoryChapterDefinition chapter) =>
        [.. Missions.Where(mission => mission.Chapter == chapter)];

    public static List<StoryChapterDefinition> ChaptersForSeason(int season) => [.. Chapters.Where(chapter => chapter.Season == season)];

    public static bool IsCompleted(StoryMissionDefinition? mission) =>
        mission != null && StorySave.Data.completedMissionIds.Contains(mission.Id);

    public static bool IsReached(StoryMissionDefinition mission) => mission != null && (IsCompleted(mission) || mission == NextMission);

    public static bool IsXpLocked(StoryMissionDefinition mission) => mission != null && StorySave.Data.xp < mission.XpRequirement;

    /// <summary>
    /// The XP check applies to completed missions as well.
    /// </summary>
    public static bool IsUnlocked(StoryMissionDefinition mission) => IsReached(mission) && !IsXpLocked(mission);

    /// <summary>
    /// A null chapter counts the missions that have no chapter.
    /// </summary>
    public static (int Completed, int Total) ChapterProgress(StoryChapterDefinition? chapter)
    {
        var (completed, total) = (0, 0);
        foreach (var mission in ContentRegistry.StoryMissions)
        {
            if (mission.Chapter != chapter) continue;
            total++;
            if (IsCompleted(mission)) completed++;
        }
        return (completed, total);
    }

    public static bool IsChapterComplete(StoryChapterDefinition chapter) =>
        ChapterProgress(chapter) is (var completed, > 0 and var total) && completed == total;

    public static bool IsChapterUnlocked(StoryChapterDefinition chapter)
    {
        if (chapter == null || CurrentChapter is not { } current) return false;
        if (chapter == current || CampaignComplete) return true;
        // Goes by the order in the content: with the current chapter at 2, those at 0 and 1 are
        // open. A chapter that isn't listed gives -1 and stays closed.
        int index = Array.IndexOf(ContentRegistry.StoryChapters, chapter);
        return index >= 0 && index < Array.IndexOf(ContentRegistry.StoryChapters, current);
    }

    public static bool IsSeasonComplete(int season) =>
        Missions.Where(mission => mission.Chapter?.Season == season).ToList() is { Count: > 0 } missions && missions.All(IsCompleted);

    /// <summary>
    /// The first season has no earlier ones, so All is true for it. With seasons 1 to 3, season 3
    /// needs 1 and 2 complete, and a season without missions never is.
    /// </summary>
    public static bool IsSeasonUnlocked(int season) =>
        Seasons.Contains(season) && Seasons.Where(earlier => earlier < season).All(IsSeasonComplete);
}

/*
 * Resolves story pictures from the most specific to the most general: a mission's or event's own
 * artwork first, then whatever ForChapter finds.
 */
using Vantor.Story;

namespace Vantor.UI.FrontEnd;

/// <summary>Picks the picture that stands for a point of the story. Each answer may be none.</summary>
public static class StoryMenuArtwork
{
    const string EventFolder = "StoryArtwork/Events/";

    public static Sprite? Current =>
        (StoryMissions.NextMission is { } next ? next.Artwork : ForEvent(MapCareerEvents.FrontStory))
        ?? ForChapter(StoryMissions.CurrentChapter);

    public static Sprite? Mystery => ContentRegistry.UnknownDrivers.FirstOrDefault()?.Portrait;

    /// <summary>
    /// An id "docks.race.1" becomes "docks_race_1_artwork"; ForEvent puts the folder in front.
    /// </summary>
    public static string EventArtworkName(string eventId) => (eventId ?? "").Replace('.', '_') + "_artwork";

    public static Sprite? ForEvent(MapEventDefinition? story) =>
        story == null ? null : Assets.Load<Sprite>(EventFolder + EventArtworkName(story.Id));

    public static Sprite? ForMission(StoryMissionDefinition mission) => mission?.Artwork ?? ForChapter(mission?.Chapter);

    /// <summary>
    /// The chapter that holds the next mission shows that mission's picture, so it changes with
    /// progress. Others use their own artwork, then their first pictured mission, then the icon.
    /// </summary>
    public static Sprite? ForChapter(StoryChapterDefinition? chapter)
    {
        if (chapter == null) return null;
        if (StoryMissions.NextMission is { Artwork: { } next } mission && mission.Chapter == chapter) return next;
        return chapter.Artwork ?? StoryMissions.MissionsFor(chapter).Find(other => other.Artwork != null)?.Artwork ?? chapter.Icon;
    }
}

/*
 * Fills the story card with its status line, picture and side-job countdown. Status and picture
 * are refreshed on show, and both turn to map events once no story mission is left. The countdown
 * is polled from Tick and redrawn when the number of seconds changes.
 */
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

// The story card: its picture, its line of status, and the clock of a side job that will not wait.
public sealed partial class PlayScreenView
{
    /// <summary>
    /// Both lie below any real count. NothingShown differs from NoHotOffer so that the first
    /// refresh after a show also applies when there is no offer, hiding the chip.
    /// </summary>
    const int NothingShown = -2, NoHotOffer = -1;

    [Authored(Optional = true)] Text storyStatusLabel, storyHotTimerText;
    [Authored(Optional = true)] ArcadeText storyCardTitle;
    [Authored(Optional = true)] Node storyHotChip;

    int shownHotSeconds = NothingShown;

    /// <summary>
    /// Last in list order, not the one most recently played.
    /// </summary>
    static StoryMissionDefinition? LastBeatenMission() => StoryMissions.Missions.LastOrDefault(StoryMissions.IsCompleted);

    /// <summary>
    /// A first run comes before everything, then the next mission, then a story event on the map
    /// under the last chapter's name. An empty line remains if none applies and the campaign is not
    /// complete.
    /// </summary>
    static string StoryStatus()
    {
        if (StoryStarterCars.IsFirstRun) return LocalizationService.Get(LocKey.UiPlayNewGame, "NEW GAME");
        if (StoryMissions.NextMission is { } mission && StoryMissions.CurrentChapter is { } chapter)
            return Continuing(chapter.DisplayName, mission.DisplayName);

        // The season goes on on the map after its last mission.
        if (MapCareerEvents.NextStory is { } story && StoryMissions.Chapters is [.., var season])
            return Continuing(season.DisplayName, story.Title);
        return StoryMissions.CampaignComplete ? LocalizationService.Get(LocKey.UiPlaySeasonComplete, "SEASON COMPLETE") : "";
    }

    static string Continuing(string chapter, string mission) => LocalizationService.Format(
        LocKey.UiPlayContinueMission, "CONTINUE: {chapter}\n{mission}",
        new { chapter = chapter.ToUpperInvariant(), mission = mission.ToUpperInvariant() });

    void RefreshStoryStatus()
    {
        SetText(storyStatusLabel, MenuStyle.Captioned(StoryStatus()));
        if (Card(StoryCardIndex) is not { } card) return;
        var beat = card.Node.Get<StoryBeatCard>();
        // With the missions done, the event's picture takes the card, provided it has one;
        // otherwise the card falls through to the last beaten mission.
        if (StoryMissions.NextMission == null && StoryMenuArtwork.ForEvent(MapCareerEvents.FrontStory) is { } eventArt)
        {
            card.SetArtwork(eventArt);
            beat?.SetState(StoryBeatState.Completed, completedStampShown: false);
            return;
        }

        StoryMissionDefinition? beaten = LastBeatenMission();
        Sprite? beatArt = beaten != null ? StoryMenuArtwork.ForMission(beaten) : StoryMenuArtwork.Mystery;
        // A card with a StoryBeatCard shows the last beaten mission, or the mystery picture before
        // the first win. One without it shows the current story art.
        card.SetArtwork(beat != null ? beatArt : StoryMenuArtwork.Current);
        beat?.SetState(beaten != null ? StoryBeatState.Completed : StoryBeatState.Next, completedStampShown: false);
    }

    void RefreshHotChip()
    {
        int left = SideWork.HotOfferId is { } offer ? SideWork.HotSecondsLeft(offer) : NoHotOffer;
        // Runs each tick, so an unchanged second returns before any text is formatted.
        if (storyHotChip == null || left == shownHotSeconds) return;
        shownHotSeconds = left;
        storyHotChip.Active = left > 0;
        if (left <= 0) return;
        // 125 seconds gives 2 minutes and "05" seconds; at zero the chip is already hidden above.
        SetText(storyHotTimerText, LocalizationService.Format(
            LocKey.UiSideworkHotLeft, "{minutes}M {seconds}S", new { minutes = left / 60, seconds = $"{left % 60:00}" }));
    }
}

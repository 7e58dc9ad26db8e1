/*
 * Fills and stacks the rows at the foot of the map, keeps the hot offer's countdown, and opens the
 * pin that belongs to a pressed row. RefreshProgress chooses the content of each row and then
 * stacks the visible ones. RefreshHotClock and TickNextStoryFocus run every frame from the
 * screen's Tick. A row pressed while a show is playing is remembered in openNextStoryPending, and
 * TickNextStoryFocus opens it when the show is over. While a beat is running, the star counts come
 * from it, so the rows do not run ahead of the celebration.
 */
using Vantor.App;
using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.CityMap;

// The rows at the foot of the map: the next event of the story, the one after it, and the hour's hot offer.
public sealed partial class VuviriCityMapScreenView
{
    const float RowPinScale = 0.8f;
    /// <summary>
    /// Differs from any countdown that gets shown, as those are 0 or more, so storing it forces the
    /// next write of the timer.
    /// </summary>
    const int NoHotSeconds = -2;

    [Authored] StoryChipRow storyRow, secondStoryRow, hotStoryRow;
    [Authored] Text hotRowTimerText;
    [Authored] float rowsBottom = 38f, rowGap = 14f;

    /// <summary>
    /// The height at which a further row would start, gap included.
    /// </summary>
    float rowsTop;
    int openNextStoryPending = -1, shownHotSeconds = NoHotSeconds;

    void RefreshProgress()
    {
        starCounter.RefreshStarTotal(beat?.StarsShown ?? CareerStars.Total);
        bool season = PrologueProgress.Complete;
        MapEventDefinition? next = season ? MapCareerEvents.NextStory : MapPins.OpeningJob;
        // The story has no next event once its last one is won, but that event keeps its row until
        // the beat releases the lock. Only then does the season's end take its place.
        if (season && next == null && beat is { LockReleased: false, EndsSeason: true }) next = MapPins.EventAt(beat.Pin);
        if (next != null) RefreshStoryRow(storyRow, next);
        else if (season) ShowSeasonOver();
        else ShowVurovRow();
        storyRow.SetHighlighted(MapPins.NextStoryReady && StarsCounted >= PrologueProgress.VurovStarsRequired);
        RefreshStoryRow(secondStoryRow, season && next != null ? MapCareerEvents.NextStoryAfter(next) : null);
        RefreshHotRow(season && SideWork.HotOfferId is { } hot ? SideWork.Definition(hot) : null);

        rowsTop = rowsBottom;
        // Stacked upwards in this order, and a hidden row leaves no gap. With the defaults the
        // first stands at 38, and if it is 60 high the next stands at 112.
        foreach (StoryChipRow row in new[] { storyRow, secondStoryRow, hotStoryRow }.Where(row => row.IsShown))
        {
            row.Node.Rect().Position = row.Node.Rect().Position.WithY(rowsTop);
            rowsTop += row.Node.Rect().Height + rowGap;
        }
    }

    void RefreshStoryRow(StoryChipRow row, MapEventDefinition? definition)
    {
        row.SetShown(definition != null);
        if (definition == null) return;
        int missing = MapCareerEvents.StarsRequired(definition) - StarsCounted;
        // Both tests are needed: missing goes by the stars counted on the screen, StarsMet by the
        // event's own gate.
        bool locked = missing > 0 || !MapCareerEvents.StarsMet(definition);
        bool building = definition.Id is MapCareerEvents.Stage1CompleteId or MapCareerEvents.NitroPracticeId && !MapCareerEvents.StageOneBuilt;
        // The gate can be shut although missing is 0 or less; the text then still asks for one
        // star. The order of the cases matters too, as a lock outranks every other status.
        string status = locked ? MapTexts.MoreStarsText(Math.Max(1, missing))
            : MapCareerEvents.IsDone(definition.Id) ? Get(LocKey.UiPrologueSeasonCompleted, "COMPLETED") // the last one, until its star has landed
            : building ? Format(LocKey.UiMapStage1Progress, "{fitted}/5 PARTS", new { fitted = MapTexts.FittedParts })
            : Get("ui.map.story_ready", "READY");
        row.Show(MapTexts.Title(definition), status, locked, interactive: true);
        row.SetInteractable(!HandoffRequired);
        ShowRowPin(row, MapPins.PinOf(definition));
    }

    void ShowVurovRow()
    {
        // Counted with StarsCounted, like the highlight in RefreshProgress, so the text and the
        // highlight change together.
        int missing = PrologueProgress.VurovStarsRequired - StarsCounted;
        string status = missing > 0 ? MapTexts.MoreStarsText(missing)
            : MapPins.NextStoryReady ? Get(LocKey.UiPrologueChallengeReady, "RACE READY")
            : Get(LocKey.UiPrologueChallengePreparation, "CONTINUE STORY");
        storyRow.Show(MapPins.OpeningMission(MapPins.Vurov)?.DisplayName ?? "", status, locked: missing > 0, interactive: true);
        storyRow.SetInteractable(!EarlyCareerReceipts.GaragePreparationRequired);
        ShowRowPin(storyRow, MapPins.Vurov);
    }

    void ShowSeasonOver()
    {
        // Without a next event the story may still be incomplete. The row is then hidden and no
        // note falls due.
        seasonNoteDue = MapCareerEvents.StoryComplete;
        storyRow.SetShown(seasonNoteDue);
        if (!seasonNoteDue) return;
        storyRow.Show(Get(LocKey.UiPrologueSeasonTitle, "SEASON 1"), Get(LocKey.UiPrologueSeasonCompleted, "COMPLETED"), false, false);
        ShowRowPin(storyRow, -1);
    }

    void RefreshHotRow(MapEventDefinition? offer)
    {
        // The row relies on a null offer giving a negative pin; past the check below, offer is
        // taken as not null.
        int pin = MapPins.PinOf(offer);
        hotStoryRow.SetShown(pin >= 0);
        if (pin < 0) return;
        string trackId = MapPins.TrackIdOf(offer!), pass = (ContentRegistry.GetTrackById(trackId)?.ShortName ?? trackId).ToUpperInvariant();
        hotStoryRow.Show(Format(LocKey.UiSideworkHotRow, "HOT ON {pass}", new { pass }), "", locked: false, interactive: true);
        hotStoryRow.SetInteractable(!HandoffRequired);
        ShowRowPin(hotStoryRow, pin);
    }

    void ShowRowPin(StoryChipRow row, int pin)
    {
        // The emblem is looked for under the anchor first, so a row makes one at its first use and
        // reuses it on later refreshes.
        LabelSlot emblem = row.PinAnchor.Node.FindInChildren<LabelSlot>() ?? pinTemplate.Instantiate<LabelSlot>(row.PinAnchor.Node);
        emblem.Node.Active = pin >= 0;
        if (pin < 0) return;
        emblem.Node.SetFlatScale(RowPinScale);
        // Moves the emblem down by half its scaled height: one that is 100 high goes down by 40.
        emblem.Rect.Position = Vector2.Down * RowPinScale * emblem.Rect.Height / 2f;
        emblem.ShowAsEmblem(pin);
    }

    // The hot offer neither runs out nor changes under the player's finger.
    void RefreshHotClock()
    {
        // Set before the early return below, so that the hold follows the card and the finger
        // every frame, even when the shown second has not changed.
        SideWork.HotHold = displayedMission != null || gestureDown;
        if (SideWork.HotOfferId is not { } hot || SideWork.HotSecondsLeft(hot) is not (>= 0 and var seconds) || seconds == shownHotSeconds)
            return;
        (shownHotSeconds, hotRowTimerText.Value) = (seconds, MapTexts.HotLeft(seconds));
        if (displayedMission != hot) return;
        // At 0 the card is rebuilt first, and the clock is then written onto the rebuilt card.
        if (seconds == 0) RefreshEventCard();
        card.ShowHotClock(hotRowTimerText.Value);
    }

    void OnStoryRowPressed()
    {
        // The same condition under which RefreshProgress shows the Vurov row, so the press opens
        // what the row names. The two must change together.
        if (!PrologueProgress.Complete && MapPins.OpeningJob == null) SelectEvent(MapPins.Vurov);
        else OpenNextStory(0);
    }

    void OpenHotPin() => SelectEvent(MapPins.PinOf(SideWork.Definition(SideWork.HotOfferId)));

    void OpenNextStory(int row)
    {
        // A press that skips a beat does nothing more. One that skips another show is kept and
        // opens its row afterwards.
        if (SkipBeat()) return;
        if (SkipShow()) openNextStoryPending = row;
        else SelectEvent(MapPins.StoryChipPin(row));
    }

    /// <summary>Opens a row that was pressed during a reveal; else brings each next pin of the story into view, once.</summary>
    void TickNextStoryFocus()
    {
        // Repeated every frame while a row waits, until nothing plays any more.
        if (openNextStoryPending >= 0) presenter.SkipReveal();
        if (MapRevealPlaying) return;
        if (openNextStoryPending >= 0)
        {
            // The pin is looked up now and not at the press, so it fits the state after the
            // reveal. The next story pin then counts as framed, which keeps the view from being
            // pulled off the opened event.
            SelectEvent(MapPins.StoryChipPin(openNextStoryPending));
            (openNextStoryPending, framedStoryId) = (-1, MapPins.IdOf(nextPin));
            return;
        }
        if (nextPin < 0 || !onMap[nextPin] || MapPins.IdOf(nextPin) == framedStoryId) return;
        if (beat != null || selectedMission != null || displayedGarage || HandoffRequired || StoryStates.DialoguePlaying) return;
        // Remembered only when the presenter did frame it; otherwise it is tried again on the next
        // frame.
        if (presenter.FrameEvent(nextPin)) framedStoryId = MapPins.IdOf(nextPin);
    }
}

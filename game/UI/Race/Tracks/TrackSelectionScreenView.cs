/*
 * Runs the page where a pass is picked, for an ordinary race, a custom race or the records. OnShow
 * parks the current choices, dresses the camera and draws the page; taps then write straight to
 * the shared selection and call Redraw. Confirm checks the choice and leads on by the route that
 * fits who opened the page, while OnBackRequested restores parked values where that route calls
 * for it. OnHide takes down the model and gives the camera back.
 */
using Vantor.Audio;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>
/// The list of passes below the turning model of the chosen one. For a custom race or the records, stages and conditions hang from
/// its card. Every choice is written at once; back puts the old ones in their place again.
/// </summary>
public sealed partial class TrackSelectionScreenView : ScreenController
{
    sealed record Parked(TrackDefinition Track, TrackStageDefinition? Stage, bool Reversed, bool FullLoop, TrackConditions Conditions);

    [Authored] Node passList, detail;
    [Authored] Template cardTemplate;
    [Authored] Button doneButton;

    readonly List<TrackPassCard> cards = [];
    Parked parked;

    /// <summary>
    /// A custom pick wins over an active records context, so the first two are not true together,
    /// and code for records can rely on that.
    /// </summary>
    static bool PickingForCustom => CustomRaceSetup.ActivePick == CustomRaceSetup.Pick.Track;
    static bool PickingForRecords => !PickingForCustom && RecordsRaceContext.Active;
    static bool PickingStage => PickingForCustom || PickingForRecords;
    static TrackDefinition Track => SelectionState.SelectedTrack;

    /// <summary>
    /// What goes back depends on the pick under way. Choosing for the records clears their context,
    /// a record race's setup gets its pass and stage back, and a custom race also regains
    /// direction, loop and conditions.
    /// </summary>
    public override bool OnBackRequested()
    {
        if (RecordsRaceContext.SelectingTrack) RecordsRaceContext.Clear();
        else if (RecordRaceSetupScreenView.ActivePick == RecordRaceSetupScreenView.Pick.Track)
        {
            RecordRaceSetupScreenView.ActivePick = RecordRaceSetupScreenView.Pick.None;
            (SelectionState.SelectedTrack, SelectionState.SelectedStage) = (parked.Track, parked.Stage);
        }
        else if (PickingForCustom)
        {
            CustomRaceSetup.ActivePick = CustomRaceSetup.Pick.None;
            (SelectionState.SelectedTrack, SelectionState.SelectedStage) = (parked.Track, parked.Stage);
            (CustomRaceSetup.Reversed, CustomRaceSetup.FullLoop) = (parked.Reversed, parked.FullLoop);
            (CustomRaceSetup.TimeOfDay, CustomRaceSetup.Weather) = parked.Conditions;
        }
        return false;
    }

    protected override void OnBind()
    {
        BindButton(doneButton, Confirm);
        BindChoices();
        turntable.Follow(dragSurface);
    }

    protected override void OnShow()
    {
        // Taken before Redraw, which may itself replace the selected stage or switch off the loop.
        parked = new(Track, SelectionState.SelectedStage, CustomRaceSetup.Reversed, CustomRaceSetup.FullLoop, CustomRaceSetup.Conditions);
        detail.Active = PickingStage;
        foreach (Node row in customOnlyRows) row.Active = PickingForCustom;
        DressStage();
        Redraw(respawn: true);
    }

    protected override void OnHide()
    {
        // The turntable outlives this showing, so a drag still held would otherwise keep the next
        // model from spinning by itself.
        turntable.EndDrag();
        DestroyPreview();
        ReturnCamera();
    }

    void Redraw(bool respawn)
    {
        TrackDefinition[] tracks = ContentRegistry.Tracks;
        cards.Fit(tracks.Length, cardTemplate, passList, card => card.Bind(OnPassTapped));
        for (int i = 0; i < tracks.Length; i++)
        {
            (cards[i].Node.Name, cards[i].Node.SiblingIndex) = ("Pass_" + tracks[i].Name, i);
            cards[i].Show(tracks[i], chosen: tracks[i] == Track, locked: !TrackUnlocks.IsUnlocked(tracks[i]));
        }
        // The cards have just taken places 0 and up, and the detail now steps in right behind the
        // chosen one: for the third card, index 2, that is place 3. A pass not in the list counts
        // as the first.
        detail.SiblingIndex = Math.Max(Array.IndexOf(tracks, Track), 0) + 1;
        if (PickingStage && Track != null) FillStageChoices(Track);
        Layouts.RebuildNow(passList);
        Canvases.UpdateNow();
        if (PickingForCustom) FillConditionChoices();

        if (respawn) SpawnPreview(Track!);
        else RebuildOverlay();
        PlaceShape();
    }

    /// <summary>
    /// A locked pass changes nothing, and a second tap on the chosen one leads the cursor to the
    /// done button. A new pass starts forward, on a stage for records and on the full loop
    /// otherwise, and gets a new model.
    /// </summary>
    void OnPassTapped(TrackPassCard card)
    {
        if (!TrackUnlocks.IsUnlocked(card.Track))
        {
            UIAudio.Play(UICue.Denied);
            return;
        }
        if (card.Track == Track)
        {
            KeyCursor.LeadOn(doneButton.Node);
            return;
        }

        SelectionState.SelectedTrack = card.Track;
        if (PickingForRecords) RecordKey.SetFullLoop(false);
        else CustomRaceSetup.FullLoop = true;
        CustomRaceSetup.Reversed = false;
        UIAudio.Play(UICue.RouteSelected);
        Redraw(respawn: true);
    }

    static void Confirm()
    {
        // FillStageChoices moves the selection to an open stage where there is one, so for records
        // this turns down a pass that has stages but none open.
        bool stageMissing = PickingForRecords && Track is { HasStages: true } && !SelectedStageOpen(Track);
        if (Track == null || !TrackUnlocks.IsUnlocked(Track) || stageMissing) UIAudio.Play(UICue.Denied);
        else if (RecordsRaceContext.SelectingTrack)
        {
            RecordsRaceContext.CommitTrack();
            MenuNavigator.Instance.OpenRecordsModeSelect();
        }
        else if (RecordRaceSetupScreenView.ActivePick == RecordRaceSetupScreenView.Pick.Track)
        {
            RecordsSelection.CommitSelectedTrack();
            RecordRaceSetupScreenView.ActivePick = RecordRaceSetupScreenView.Pick.None;
            MenuNavigator.Instance.Back();
        }
        else if (PickingForCustom)
        {
            // The choices were written as they were made, so ending the pick is enough to keep
            // them.
            CustomRaceSetup.ActivePick = CustomRaceSetup.Pick.None;
            MenuNavigator.Instance.Back();
        }
        else MenuNavigator.Instance.GoToPreRace();
    }

    static bool SelectedStageOpen(TrackDefinition track) =>
        SelectionState.SelectedStage is { } stage && TrackUnlocks.IsStageUnlocked(track, stage.Id);
}

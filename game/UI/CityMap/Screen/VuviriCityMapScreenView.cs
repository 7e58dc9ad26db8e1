/*
 * Runs the map screen from showing to hiding and calls the class's other parts in a fixed order
 * each frame. OnBind wires the buttons and prepares the pins, OnShow fetches the presenter,
 * subscribes and draws, and OnHide takes that back. A null presenter means that the screen is
 * hidden or the map is not built, and Tick and Refresh then do nothing. Changes to the selection,
 * the save, the events or the side work all end in Refresh, which redraws rows, pins and card.
 * What moves with time belongs in Tick.
 */
using Vantor.App;
using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;

namespace Vantor.UI.CityMap;

/// <summary>The career's map: a pin on every event, the card of the chosen one, and the celebration of what was just won.</summary>
public sealed partial class VuviriCityMapScreenView : ScreenController
{
    const string FirstNoteId = "first_map";
    const float FirstSightSeconds = 2f;

    /// <summary>
    /// The instance on show, for the static SheetOpen.
    /// </summary>
    static VuviriCityMapScreenView? shown;
    /// <summary>
    /// Id of the story event last brought into view. Being static, it outlasts the screen, so
    /// coming back does not frame the same event again; a game reset clears it.
    /// </summary>
    static string? framedStoryId;

    [Authored] MapStarCounter starCounter;

    VuviriCityMapPresenter presenter;
    /// <summary>
    /// Above 0 exactly as long as this screen holds back the tutorial service; EndFirstSight relies
    /// on that.
    /// </summary>
    float firstSightLeft;

    static VuviriCityMapScreenView() => GameLoop.Resetting += () => (shown, framedStoryId) = (null, null);

    public static bool SheetOpen => shown is { CardWanted: true };

    public bool HasSelection => presenter != null && (selectedMission != null || presenter.FocusedLocationId != null);

    /// <summary>Nothing plays and nothing is asked of the player, so a prompt may come over the map.</summary>
    public bool IsCalm => presenter != null && beat == null && !MapRevealPlaying && !Leaving && !IsTransitionCovered
        && !EarlyCareerReceipts.GarageRevealPending && !HandoffRequired;

    public bool MapRevealPlaying => garageRevealing || presenter is { IsRevealing: true } || BeatBlocking;

    static bool HandoffRequired => EarlyCareerReceipts.GarageHandoffRequired;

    /// <summary>The screen has arrived, and nothing lies over it.</summary>
    bool InPlainSight => !Leaving && !IsTransitionCovered && RootGroup.Alpha >= 0.99f
        && MenuNavigator.Instance is not { IsBusy: true } && PopupService.Instance is not { IsOpen: true } && !RewardOverlays.AnyVisible;

    /// <summary>Whatever somebody says or celebrates above the map is heard and seen before the map's own shows go on.</summary>
    bool ShowsWait => !InPlainSight || StoryStates.DialoguePlaying || LevelUpScreenView.Instance is { ShowingOrAboutTo: true };

    public override void Tick()
    {
        if (presenter == null) return;
        float dt = Time.UnscaledFrame;
        AnimateSelection(dt);
        HearTheRest();
        // A finger taps the map itself. The press that has just ended a talk is not meant.
        if (MapRevealPlaying && !presenter.RevealHeld && Input.WasTapped && !Input.IsPointerHeld) SkipShow();
        // Written after the tap test above, which therefore sees the previous frame's value: a tap
        // that ends a talk finds the reveal still held and does not skip it. It is written before
        // presenter.Tick so that the presenter works with the new value.
        presenter.RevealHeld = ShowsWait;
        presenter.Tick(dt);
        TickFirstSight(dt);
        TickGarageReveal(dt);
        TickBeat(dt);
        // Has to run before AnimateSeasonsEnd, which overwrites the banner's alpha and scale while
        // the season is being celebrated.
        AnimateReveal();
        AnimateSeasonsEnd(dt);
        TickNextStoryFocus();
        RefreshGarageGuide();
        RefreshHotClock();
        RefreshBoost();
        // Comes last, so the layout uses what the steps above have changed in this frame.
        LayOut(dt);
    }

    /// <summary>
    /// Kept after the first use, so that OnShow and OnHide hand over the same delegate.
    /// </summary>
    Func<bool> RegistrationGate => field ??= () => IsCalm;

    protected override void OnBind()
    {
        BindButton(startButton, OnStartPressed);
        BindButton(previousButton, () => StepEvent(-1));
        BindButton(nextButton, () => StepEvent(1));
        BindButton(sheetBackButton, () => OnBackRequested());
        BindButton(garagePin.Button, OnGaragePinPressed);
        BindButton(storyRow.Button, OnStoryRowPressed);
        BindButton(secondStoryRow.Button, () => OpenNextStory(1));
        BindButton(hotStoryRow.Button, OpenHotPin);
        ExpandEventPins();
        BindGestures();
    }

    protected override void OnShow()
    {
        shown = this;
        AccountCreationPrompt.SetSafeScreen(RegistrationGate);
        presenter = MenuAreaManager.Instance?.Get<VuviriCityArea>()?.Presenter!;
        presenter?.Build();
        // Covers a missing area as well as a map that could not be built. Nothing has been
        // subscribed yet, so leaving here needs no undoing beyond what OnHide does before its own
        // null check.
        if (presenter is not { IsBuilt: true })
        {
            presenter = null!;
            return;
        }
        ForgetCard();
        selectionProgress = 0f;
        openNextStoryPending = -1;
        seasonOverFor = null;
        // These updates come before the handlers are added, so what they raise does not yet call
        // back into a half-prepared screen. The Refresh further down draws their result.
        MapCareerEvents.NotifyChanged();
        MapCareerEvents.ReadNextScenes();
        SideWork.Refresh();
        presenter.InvalidateAnchors();
        presenter.SelectionChanged += Refresh;
        StorySave.Changed += Refresh;
        MapCareerEvents.EventsChanged += OnEventsChanged;
        SideWork.Changed += OnSideWorkChanged;
        MakeTrackLabels();
        BeginFirstSight();
        BeginBeatIfPending();
        BeginGarageFlow();
        // Comes after the beat and the garage flow have had their start, because rows and pins ask
        // beat what they must still hold back.
        Refresh();
        AnimateSelection(0f);
        AnimateReveal();
        LayOut(0f);
    }

    protected override void OnHide()
    {
        // Another instance may have been shown in the meantime, and its entry must stay.
        if (shown == this) shown = null;
        AccountCreationPrompt.ClearSafeScreen(RegistrationGate);
        gestureDown = SideWork.HotHold = garageRevealing = false;
        if (presenter == null) return;
        // Needs the presenter, so it has to come before the field is set to null.
        Unsubscribe();
        EndFirstSight();
        ShowGuide(null);
        EndBeat(played: false);
        MapPinClearBeat.Snapshot();
        presenter.CameraRig.Release();
        presenter = null!;
    }

    /// <summary>
    /// May follow an OnHide that has already unsubscribed; removing a handler that is not there
    /// does nothing.
    /// </summary>
    protected override void OnDestroy() => Unsubscribe();

    // A new player sees the map before a note on it darkens the picture.
    void BeginFirstSight()
    {
        if (ContextualTutorialService.IsCompleted(FirstNoteId)) return;
        firstSightLeft = FirstSightSeconds;
        ContextualTutorialService.Hold();
    }

    void TickFirstSight(float dt)
    {
        // The two seconds run only while the map is in plain sight, so time under a popup or a
        // transition does not count.
        if (firstSightLeft <= 0f || !InPlainSight) return;
        if (HasSelection)
        {
            // Whoever opens a card needs no note on how that is done.
            ContextualTutorialService.InvalidateCache();
            ContextualTutorialService.MarkCompleted(FirstNoteId);
            EndFirstSight();
        }
        else if (firstSightLeft <= dt) EndFirstSight();
        else firstSightLeft -= dt;
    }

    void EndFirstSight()
    {
        // Pairs one Release with the Hold of BeginFirstSight, however often this is called. That
        // is why TickFirstSight calls it while the rest is still above 0: with 0.01 s left and a
        // frame of 0.016 s, subtracting first would skip the Release.
        if (firstSightLeft > 0f) ContextualTutorialService.Release();
        firstSightLeft = 0f;
    }

    void Unsubscribe()
    {
        presenter?.SelectionChanged -= Refresh;
        StorySave.Changed -= Refresh;
        MapCareerEvents.EventsChanged -= OnEventsChanged;
        SideWork.Changed -= OnSideWorkChanged;
    }

    void Refresh()
    {
        if (presenter == null) return;
        MenuNavigator.RefreshBackState();
        RefreshProgress();
        ShowLabels();
        RefreshEventCard();
        (laidOut, shownHotSeconds) = (default, NoHotSeconds);
        // shownHotSeconds has just been reset, so the timer and an open hot card are written again
        // even within the same second.
        RefreshHotClock();
    }

    void OnEventsChanged()
    {
        ForgetCard();
        // The camera goes back only from a focus that the garage flow did not set itself.
        if (presenter.FocusedLocationId != null && !garageAutoFocus) presenter.ResetCamera();
        presenter.ClearSelection();
        // Before Refresh, since the pins ask the presenter which tracks are shown.
        presenter.RefreshProgress();
        Refresh();
    }

    void OnSideWorkChanged()
    {
        presenter.InvalidateAnchors();
        // The offers have changed, so the open card's pin number is looked up again. If its event
        // no longer has a pin, the card is closed below.
        if (SideWork.IsSideId(displayedMission)) openPin = MapPins.PinOf(SideWork.Definition(displayedMission));
        if (displayedMission != null && openPin < 0)
        {
            ForgetCard();
            presenter.ClearSelection();
        }
        Refresh();
    }
}

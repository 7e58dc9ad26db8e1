/*
 * Runs the card that slides up for a chosen pin or for the garage, with its start button and
 * arrows. OpenEvent sets the selection, the camera and the route; RefreshEventCard writes the
 * words and decides what the start button offers; AnimateSelection moves the slide and the fades
 * on by dt. Closing clears only selectedMission, while displayedMission and openPin last until the
 * card has slid away and ForgetCard drops them. writtenId lags behind both, so that old words can
 * fade before new ones are written.
 */
using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.CityMap;

// Opening a pin's card, stepping along the road to the next, starting it and closing it.
public sealed partial class VuviriCityMapScreenView
{
    const float SheetScale = 0.88f, SheetRest = 452f, SheetClearance = 30f, OpeningPinShare = 0.2f;

    [Authored] MapEventCard card;
    [Authored] UiRect eventBanner;
    [Authored] OpacityGroup cardGroup, browseGroup;
    [Authored] Button startButton, previousButton, nextButton, sheetBackButton;
    [Authored] Text startLabel;
    [Authored] float selectionSeconds = 0.3f, dismissSeconds = 0.22f, leaveSeconds = 0.07f, stepSeconds = 0.18f;

    // What is displayed outlasts what is selected, until the card has slid away.
    string? selectedMission, displayedMission;

    // The event, or the garage, that the card's words are about. They fade before others come.
    string? writtenId;
    bool displayedGarage, wasCardWanted;
    RaceConfig? eventPreview;
    /// <summary>
    /// Still names the pin while its card slides away; SelectedPin is already -1 by then.
    /// </summary>
    int openPin = -1;
    bool boosted;
    float selectionProgress, stepProgress = 1f, routeDim;

    /// <summary>The event or opening mission whose card is open.</summary>
    public string? SelectedId => selectedMission;

    bool CardWanted => selectedMission != null || ShowingGarageCard;
    float CardBlend => Maths.SmoothStep(selectionProgress);
    string CardId => displayedMission ?? VuviriCityMapPresenter.GarageLocationId;
    /// <summary>
    /// True while a card in view still bears the words of another one. A null writtenId means
    /// nothing has to fade first, so writing may go ahead at once.
    /// </summary>
    bool CardChanges => selectionProgress > 0f && writtenId != null && writtenId != CardId;
    int SelectedPin => selectedMission == null ? -1 : openPin;

    /// <summary>
    /// The two opening pins start only while the story waits for this very mission to be launched
    /// from the map. Other pins start when the career gives no reason against it.
    /// </summary>
    bool CanStart => openPin switch
    {
        MapPins.FirstRun => MissionAwaitsLaunch && CareerStars.Total == 0,
        MapPins.Vurov => MissionAwaitsLaunch && PrologueProgress.VurovReady,
        _ => string.IsNullOrEmpty(MapCareerEvents.BlockReason(MapPins.EventAt(openPin))),
    };

    bool MissionAwaitsLaunch => StoryMissionFlow.AwaitingMapLaunch && StoryMissionFlow.ActiveMission?.Id == displayedMission;

    void SelectEvent(int pin)
    {
        if (SkipShow()) return;
        OpenEvent(pin);
        LeadToStart();
    }

    void LeadToStart()
    {
        if (startButton.Interactable) KeyCursor.LeadOn(startButton.Node);
    }

    /// <summary>
    /// Also moves from one open card to another: selectionProgress is left alone, so the card stays
    /// up and only its words change. openPin and displayedMission must be set before CanStart and
    /// Refresh, which read them.
    /// </summary>
    void OpenEvent(int pin)
    {
        if (presenter == null || !MapPins.EventVisible(pin) || MapRevealPlaying || HandoffRequired) return;
        if (presenter.FocusedLocationId != null) presenter.ResetCamera();
        int left = openPin;
        selectedMission = displayedMission = MapPins.IdOf(pin);
        (openPin, displayedGarage) = (pin, false);
        eventPreview = MapPins.EventAt(pin) is { } definition ? MapCareerEvents.BuildConfig(definition) : null;
        presenter.SelectStage(presenter.StageForPin(pin), previewLockedVurov: pin == MapPins.Vurov);
        presenter.PrepareRaceGates(pin);
        presenter.FocusEvent(pin);
        if (MapPins.EventAt(pin) is { } startable && CanStart) MapCareerEvents.ReadFirstPictures(startable);
        Refresh();

        // With keys, whoever closes the card comes back to the pin that it now speaks of.
        if (left >= 0) KeyCursor.Follow(control => control == labels[left].Node ? labels[pin].Node : control);
        // Both neighbours are read ahead, because either arrow may be pressed next.
        ReadPictureOf(PinBeside(-1));
        ReadPictureOf(PinBeside(1));
    }

    // Or the card that an arrow leads to would begin with this one's picture.
    static void ReadPictureOf(int pin)
    {
        if (MapPins.OpeningRace(pin) is { Track: { } road } race)
            road.FindKeyArt(TrackConditions.Resolve(road, race.TimeOfDay, race.Weather), static _ => { });
        else if (MapCareerEvents.BuildConfig(MapPins.EventAt(pin)) is { Track: { } track } config)
            track.FindKeyArt(config.ConditionsFor(track), static _ => { });
    }

    /// <summary>
    /// Sorts by stage, then by place along the road. The factor 0.999 keeps a pin at the very end
    /// of its road before the next stage: stage 2 with fraction 1 gives 2.999, below 3. Pins
    /// without an event count as standing at OpeningPinShare.
    /// </summary>
    List<int> StepOrder() =>
    [
        .. Enumerable.Range(0, labels.Length).Where(PinOnMap)
            .OrderBy(pin => presenter.StageForPin(pin) + 0.999f * (MapPins.EventAt(pin)?.AnchorFraction ?? OpeningPinShare)),
    ];

    /// <summary>
    /// Wraps round at both ends, so the last pin leads on to the first. Answers -1 if no pin is
    /// selected or the selected one is not on the map; a lone pin is its own neighbour, which
    /// StepEvent ignores.
    /// </summary>
    int PinBeside(int direction)
    {
        List<int> order = StepOrder();
        return order.IndexOf(SelectedPin) is >= 0 and var place ? order[Maths.Wrap(place + direction, order.Count)] : -1;
    }

    void StepEvent(int direction)
    {
        if (PinBeside(direction) is >= 0 and var pin && pin != openPin) OpenEvent(pin);
    }

    /// <summary>The next pin along the roads that can be driven now and pays a star; -1 if there is none.</summary>
    int PinWithStar()
    {
        // Turns the order so that the search begins after the open pin and comes to it last: with
        // 4, 7, 2 and 7 open, it tries 2, 4, 7. If the open pin is not in the list, IndexOf gives
        // -1, place becomes 0 and the search starts at the front.
        List<int> order = StepOrder();
        int place = order.IndexOf(openPin) + 1;
        return order.Skip(place).Concat(order.Take(place)).Where(static pin => MapPins.OffersStar(pin)
            && (MapPins.EventAt(pin) is not { } definition || string.IsNullOrEmpty(MapCareerEvents.BlockReason(definition)))).FirstOrDefault(-1);
    }

    void OnStartPressed()
    {
        // Without a selected mission the button belongs to the garage's card, and the next line
        // then ends the press.
        if (selectedMission == null) OnEnterGaragePressed();
        if (selectedMission == null || HandoffRequired) return;
        if (MapPins.IsLocked(openPin))
        {
            // The same button now starts what has opened.
            OpenEvent(PinWithStar());
            Pointers.EndDoubleClick();
        }
        else if (MapCareerEvents.LacksStageOne(MapPins.EventAt(openPin))) MapCareerEvents.OpenPerformance();
        else if (MapCareerEvents.Find(selectedMission) != null) MapCareerEvents.Launch(selectedMission);
        else StoryMissionFlow.LaunchMapRace(selectedMission);
    }

    /// <summary>
    /// Leaves writtenId and selectionProgress as they are, so a card still in view fades its old
    /// words and slides on from where it stands. Callers see to the refresh.
    /// </summary>
    void ForgetCard()
    {
        selectedMission = null;
        displayedMission = null;
        displayedGarage = false;
        eventPreview = null;
        openPin = -1;
    }

    void RefreshEventCard()
    {
        eventBanner.Node.Active = displayedMission != null || displayedGarage;
        if (!eventBanner.Node.Active)
        {
            writtenId = null;
            return;
        }
        previousButton.Node.Active = nextButton.Node.Active = displayedMission != null && StepOrder().Count > 1;
        // While the old words fade they stay as they are; AnimateSelection clears writtenId once
        // they are gone, and the next pass writes here.
        if (!CardChanges) WriteCard();
        MapEventDefinition? definition = MapPins.EventAt(openPin);
        string enterGarage = LocalizationService.Get(LocKey.UiMapEnterGarage, "ENTER GARAGE");
        bool opens = GarageUnlocked && MenuNavigator.StoryOpensGarage;
        if (displayedMission == null) ShowStart(enterGarage, opens, opens && !MapRevealPlaying);
        else if (MapCareerEvents.LacksStageOne(definition)) ShowStart(enterGarage, true, true);
        else if (MapPins.IsLocked(openPin) && PinWithStar() >= 0) ShowStart(MapTexts.EarnStars, true, true);
        else ShowStart(LocalizationService.Get("ui.map.start", "START"), definition == null ? !MapPins.IsLocked(openPin) : CanStart, CanStart);
    }

    /// <summary>A card promises what a booster adds, which may run out while it is open.</summary>
    void RefreshBoost()
    {
        if (boosted == BoosterService.IsSilverActive) return;
        boosted = !boosted;
        RefreshEventCard();
    }

    void WriteCard()
    {
        writtenId = CardId;
        if (displayedMission == null) card.ShowGarage(GarageUnlocked);
        else if (MapPins.EventAt(openPin) is { } definition) card.ShowEvent(openPin, definition, eventPreview, presenter.RouteMetres);
        else card.ShowOpeningRace(openPin, presenter.RouteMetres);
        if (displayedMission != null) presenter.SetSelectionColor(card.Style.rim);
    }

    void ShowStart(string text, bool offered, bool usable) =>
        (startLabel.Value, startButton.Node.Active, startButton.Interactable) = (text, offered, usable);

    void AnimateSelection(float dt)
    {
        // The garage can gain focus without a press on its pin, as when its reveal ends, so its
        // card is taken up here.
        if (ShowingGarageCard && selectedMission == null && !displayedGarage)
        {
            (displayedMission, displayedGarage) = (null, true);
            Refresh();
        }
        bool wanted = CardWanted;

        // One frame fills the card in, and the next is the first to draw it: both at once would hold the map up.
        if (wanted && !wasCardWanted) dt = 0f;
        wasCardWanted = wanted;
        // Linear and reversible: a card closed halfway slides back from there. CardBlend smooths
        // this value for all that should ease.
        selectionProgress = Maths.MoveTowards(selectionProgress, wanted ? 1f : 0f, dt / (wanted ? selectionSeconds : dismissSeconds));
        // Fully opaque after 0.3 of the slide; at 0.15 it is half faded in.
        cardGroup.Alpha = Maths.Clamp01(selectionProgress / 0.3f);
        (cardGroup.Interactable, cardGroup.BlocksRaycasts) = (wanted && CardBlend > 0.95f, wanted && CardBlend > 0.05f);
        (browseGroup.Alpha, browseGroup.BlocksRaycasts) = (1f - cardGroup.Alpha, !wanted);
        PulseOpenPin();
        stepProgress = CardChanges
            ? Maths.MoveTowards(stepProgress, 0f, dt / leaveSeconds)
            : Maths.MoveTowards(stepProgress, 1f, dt / stepSeconds);
        // MoveTowards lands exactly on 0, so the comparison holds. With writtenId null CardChanges
        // turns false, and from the next frame stepProgress climbs again.
        if (CardChanges && stepProgress == 0f)
        {
            writtenId = null;
            Refresh();
        }
        card.Fade(stepProgress);
        float wantedDim = displayedMission != null && presenter.HasRoute ? 1f : 0f;
        // With no card in view there is nothing to fade from, so the value jumps to its goal.
        routeDim = selectionProgress > 0f ? Maths.MoveTowards(routeDim, wantedDim, dt / stepSeconds) : wantedDim;
        presenter.SetSelectionBlend(CardBlend * routeDim, CardBlend * stepProgress);
        // Only a card that is unwanted and fully down is forgotten; sooner, its words would vanish
        // during the slide.
        if (wanted || selectionProgress > 0f || !eventBanner.Node.Active) return;
        ForgetCard();
        Refresh();
    }

    /// <summary>Slides the card, and answers the height of its top at rest.</summary>
    float LayoutEventBanner(Rect safe)
    {
        float scale = SheetScale * MathF.Min(1f, safe.Width / 1080f), height = eventBanner.Height;
        float rest = safe.YMin + scale * SheetRest, top = rest + scale * (height + SheetClearance);
        // At progress 0 the card lies at safe.YMin - scale * (height + 60), below the safe area;
        // at 1 the drop is 0 and it rests.
        float drop = scale * (height + SheetRest + 60f) * Easing.InCubic(1f - selectionProgress);
        (eventBanner.Node.LocalScale, eventBanner.LocalPosition) = (new Vector3(scale, scale, 1f), new Vector2(safe.Center.X, rest - drop));
        // Taken from the resting top, not the sliding one, so the value holds still while the card
        // moves.
        presenter.SheetTop01 = Maths.Clamp01(labelRoot.LocalToScreen(new Vector2(0f, top)).Y / Math.Max(1, Screen.Height));
        return top;
    }
}

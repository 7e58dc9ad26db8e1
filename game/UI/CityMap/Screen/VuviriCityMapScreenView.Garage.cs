/*
 * Shows a new driver the garage, leads them to it and lets them in. BeginGarageFlow arms the
 * reveal if a receipt asks for it, TickGarageReveal runs it once nothing else holds the screen,
 * and FinishGarageReveal records that it was seen. While a handoff is required, RefreshGarageGuide
 * brings the camera back, tries the briefing and points first at the pin, then at the start
 * button. garageAutoFocus ties these together: while it is set, focus on the garage does not count
 * as the player's choice and opens no card.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Tutorial;
using Vantor.UI.Widgets;
using static Vantor.CityMap.VuviriCityMapPresenter;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.CityMap;

// The garage on the map: how a new driver is shown it and sent to it, and its card.
public sealed partial class VuviriCityMapScreenView
{
    const string BriefingId = "s1.kit.maintenance.brief";
    const float GaragePinRevealStart = 0.8f, GarageRevealLength = 1.5f;
    const float GarageSignHeight = 34f;    // on its roof, below the pin
    const float SignClearAt = 8f, SignCoveredAt = 24f;    // how far its pin has been pushed aside

    [Authored] MapLocationPin garagePin;

    // Under auto focus the camera is on the garage by the story's will, not the player's, and no card opens.
    bool garageRevealing, garageAutoFocus, garageBriefingAttempted;
    float garageRevealSeconds;
    TutorialHighlight? guide;

    static string TapTheGarage => Get(LocKey.UiMapGuideTapGarage, "Tap the garage").ToUpperInvariant();

    /// <summary>
    /// During the reveal the garage counts as unlocked from 0.8 s on, before any receipt is
    /// recorded; the pin's lock and its sign follow this.
    /// </summary>
    bool GarageUnlocked => EarlyCareerReceipts.GarageLandmarkKnown || (garageRevealing && garageRevealSeconds >= GaragePinRevealStart);
    bool GarageSelected => !garageAutoFocus && presenter?.FocusedLocationId == GarageLocationId;
    bool ShowingGarageCard => GarageSelected && !garageRevealing;

    void BeginGarageFlow()
    {
        garageRevealing = garageAutoFocus = garageBriefingAttempted = false;
        if (!EarlyCareerReceipts.GarageRevealPending) return;
        if (presenter.TryLocation(GarageLocationId, out _))
        {
            (garageRevealSeconds, garageAutoFocus, garageRevealing) = (0f, true, true);
            return;
        }
        // No receipt is recorded on this path, so the reveal is still pending at the next visit.
        Log.Error("[VuviriCityMap] Garage reveal needs its authored pin and baked location; receipt retained for retry.");
        PopupService.Instance.ShowMessage(
            Get(LocKey.UiMapLocationUnavailable, "LOCATION UNAVAILABLE"), Get(LocKey.UiMapLocationRetry, "Try opening the map again."));
    }

    void TickGarageReveal(float dt)
    {
        if (!garageRevealing || beat != null || presenter.IsRevealing || !InPlainSight) return;
        if (presenter.FocusedLocationId == null) presenter.FocusLocation(GarageLocationId);
        // Compared before and after time moves on, so the sound plays only in the frame that
        // unlocks the garage.
        bool wasLocked = !GarageUnlocked;
        garageRevealSeconds += dt;
        if (wasLocked && GarageUnlocked) UIAudio.Play(UICue.RewardReveal);
        if (garageRevealSeconds >= GarageRevealLength && !presenter.CameraRig.IsEasing) FinishGarageReveal();
    }

    /// <summary>
    /// Runs at the end of the reveal, or early when the player takes the camera; the guard lets
    /// TakeCamera call it on every gesture. Without a handoff the auto focus ends here, and the
    /// garage's card opens if the camera is still on it.
    /// </summary>
    void FinishGarageReveal()
    {
        if (!garageRevealing) return;
        garageRevealing = false;
        EarlyCareerReceipts.RecordReceipt(EarlyCareerReceipts.GarageLandmarkSeen);
        garageAutoFocus = HandoffRequired;
        Refresh();
    }

    void OnGaragePinPressed()
    {
        if (presenter == null || MapRevealPlaying || !GarageUnlocked) return;
        ForgetCard();
        (garageAutoFocus, displayedGarage) = (false, true);
        presenter.FocusLocation(GarageLocationId, keepZoom: true);
        LeadToStart();
    }

    void OnEnterGaragePressed()
    {
        // Until the card is more than halfway up, a press is ignored.
        if (!GarageSelected || !GarageUnlocked || CardBlend <= 0.5f || MapRevealPlaying || Leaving) return;
        if (MenuNavigator.Instance is { CanEnterGarageLocation: true } navigator) navigator.EnterGarageLocation();
        else PopupService.Instance.ShowMessage(MapTexts.Garage, MapTexts.GarageShut);
    }

    void RefreshGarageGuide()
    {
        bool sent = HandoffRequired && !MapRevealPlaying;

        // A reveal or a celebration may have taken the camera away, and the player cannot bring it back.
        if (sent && beat == null && presenter.FocusedLocationId == null)
        {
            ForgetCard();
            garageAutoFocus = true;
            presenter.FocusLocation(GarageLocationId);
        }
        // PlayBriefing must stay last: it starts a dialogue, so it may run only when all the other
        // conditions hold.
        bool guided = sent && InPlainSight && !StoryStates.DialoguePlaying && !TutorialHighlighter.WaitsForTap && !PlayBriefing();
        if (!guided) ShowGuide(null);
        else ShowGuide(GarageSelected ? startButton.Node : garagePin.Node);
    }

    /// <summary>
    /// True only if the dialogue has started. The flag is set before the attempt, so a failure is
    /// not repeated at every refresh, only after BeginGarageFlow has reset it.
    /// </summary>
    bool PlayBriefing()
    {
        if (garageBriefingAttempted || !EarlyCareerReceipts.GaragePreparationRequired) return false;
        garageBriefingAttempted = true;
        if (EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.MaintenanceBriefingSeen)) return false;
        if (DialoguePlayer.Play(BriefingId, () => EarlyCareerReceipts.RecordReceipt(EarlyCareerReceipts.MaintenanceBriefingSeen)))
            return true;
        Log.Error("[VuviriCityMap] Cannot play Zaruza's Garage Maintenance briefing; retry on the next map visit.");
        return false;
    }

    void ShowGuide(Node? target)
    {
        garagePin.SetHighlighted(target == garagePin.Node);
        // A highlight already on the target is left alone; one no longer active counts as none, so
        // it is shown anew.
        if (target == (guide is { Active: true } ? guide.Target.Node : null)) return;
        guide?.Dismiss();
        guide = TutorialHighlighter.Show(target?.Rect(), target == garagePin.Node ? TapTheGarage : null);
        guide?.RoomBelow = GarageSignHeight;
    }
}

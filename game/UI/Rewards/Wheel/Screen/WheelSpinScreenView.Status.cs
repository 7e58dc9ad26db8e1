/*
 * Derives the counts, the clock and the visible buttons in RefreshCounter from the wallet, the
 * selected type and the lock. It runs when the wallet, the lock or the ad request changes, and
 * once a second from Tick for the clock. The button handlers check the lock again before they act.
 * The type picker is a popup whose handle is kept, so that a new spin or hiding the screen can
 * close it.
 */
using Vantor.Audio;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

// The counts, the clock and the buttons round the reel.
public sealed partial class WheelSpinScreenView
{
    [Authored] Node spinCounterRoot, specialCountRoot;
    [Authored] Plate dailySpinWindow, noSpinsNote;
    [Authored] Text spinCountLabel, specialCountLabel, dailySpinCountdownLabel, noSpinsLabel;
    [Authored] ArcadeText spinButtonLabel;
    [Authored] Template typePickerPrefab;
    [Authored] UiPlateGlow[] spinButtonGlows = [];

    PopupHandle? typePicker;
    bool adRequestInProgress;

    static int SpecialCount =>
        WheelSpinWallet.Count(WheelSpinType.Triple) + WheelSpinWallet.Count(WheelSpinType.Super) + WheelSpinWallet.Count(WheelSpinType.TripleSuper);

    void RefreshCounter()
    {
        if (!Visible) return;
        // A grant that arrives during a spin stays pending until the unlock, since selecting a
        // wheel resets the faces on show.
        if (!interactionLocked && WheelSpinWallet.SpecialGrantPending)
        {
            WheelSpinWallet.AcknowledgeSpecialGrant();
            SelectType(WheelSpinWallet.BestAvailable);
        }

        TimeSpan remaining = WheelSpinWallet.DailyTimeRemaining;
        int count = WheelSpinWallet.Count(selectedType), special = SpecialCount;
        bool idle = !interactionLocked, regular = selectedType == WheelSpinType.Regular;

        (spinCounterRoot.Active, spinCountLabel.Value) = (!IsDailyClaim || missionRewardContinuation != null, $"×{count}");
        (specialCountRoot.Active, specialCountLabel.Value) = (regular && special > 0, $"×{special}");
        SetShown(dailySpinWindow, idle && regular && remaining > TimeSpan.Zero);
        dailySpinCountdownLabel.Value = WheelSpinTexts.FormatTimer(remaining);
        spinButtonLabel.Text = WheelSpinWallet.NameOf(selectedType);

        SetShown(spinButton, idle && count > 0);
        foreach (UiPlateGlow glow in spinButtonGlows) glow.SetLit(idle && count > 0);
        SetShown(oddsButton, idle);
        // On the regular wheel there must be a special spin to pick; on a special one the button
        // stays, as the way back to the regular wheel.
        SetShown(spinTypeButton, idle && (!regular || special > 0));
        bool adSpin = idle && regular && !IsDailyClaim && WheelSpinWallet.FirstSpinTaken && WheelSpinWallet.AdSpinOffered;
        RefreshAdSpin(adSpin);
        // Back leads on only when nothing is left to do here. With no spins but an ad on offer,
        // the ad button shows and the note stays hidden.
        backButton.LeadsOn = idle && count == 0 && !adSpin;
        SetShown(noSpinsNote, backButton.LeadsOn);
        noSpinsLabel.Value = WheelSpinTexts.WayToSpins;
        RefreshWayOut();
        if (!idle) CloseTypePicker();
    }

    // Until the next is offered, the clock above tells when that will be.
    void RefreshAdSpin(bool shown)
    {
        SetShown(adSpinButton, shown);
        adSpinButton.Interactable = !adRequestInProgress;
        if (shown) EconomyTelemetry.AdOffered(AdPlacement.ExtraSpin);
    }

    void OnAdSpinPressed()
    {
        if (interactionLocked || adRequestInProgress) return;
        if (!WheelSpinWallet.AdSpinOffered)
        {
            UIAudio.Play(UICue.Denied);
            return;
        }

        // Blocks a second request until either the reward or the failure callback clears it.
        SetAdRequest(true);
        AdRewards.Watch(AdPlacement.ExtraSpin, OnAdSpinEarned, _ =>
        {
            SetAdRequest(false);
            AdNotice.ShowUnavailable();
        });
    }

    /// <summary>
    /// The offer may have gone while the ad ran, so the claim can still fail; the result tells the
    /// ad service which it was. The request ends after the claim, so its refresh already counts the
    /// new spin.
    /// </summary>
    bool OnAdSpinEarned()
    {
        bool claimed = WheelSpinWallet.TryClaimAdSpin();
        if (!claimed) PopupService.Instance.ShowMessage("Spin Already Claimed", "That bonus spin is no longer available.");
        SetAdRequest(false);
        return claimed;
    }

    void SetAdRequest(bool running)
    {
        adRequestInProgress = running;
        RefreshCounter();
    }

    void OnOddsPressed()
    {
        if (!interactionLocked) PopupService.Instance.ShowMessage("Odds", WheelSpinTexts.OddsText(WheelSpinPool.Pity.Current.Welcome));
    }

    void OnSpinTypePressed()
    {
        if (interactionLocked) return;
        CloseTypePicker();
        typePicker = PopupService.Instance.Show(new PopupRequest(
            "PICK A SPIN", "", [new("CLOSE")], contentPrefab: typePickerPrefab, payload: new WheelSpinTypePickerData(selectedType, OnSpinTypePicked)));
    }

    /// <summary>
    /// Counts may have changed while the picker was open, so a special type is checked again; the
    /// regular wheel may be chosen even without spins. Picking the current type leaves its faces as
    /// they are.
    /// </summary>
    void OnSpinTypePicked(WheelSpinType type)
    {
        CloseTypePicker();
        if (interactionLocked || (type != WheelSpinType.Regular && WheelSpinWallet.Count(type) == 0)) return;
        UIAudio.Play(UICue.Confirm);
        if (type != selectedType) SelectType(type);
        RefreshCounter();
    }

    void CloseTypePicker()
    {
        // The popup may have been closed by other means; then only the handle is dropped.
        if (typePicker is { IsOpen: true }) typePicker.Close();
        typePicker = null;
    }
}

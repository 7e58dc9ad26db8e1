using Vantor.Audio;
using Vantor.Economy;
using Vantor.Engine.UI;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

// The counts, the clock and the buttons round the reel.
public sealed partial class WheelSpinScreenView
{
    [Authored] Node spinCounterRoot, specialCountRoot, dailySpinWindow;
    [Authored] Text spinCountLabel, specialCountLabel, dailySpinCountdownLabel, adSpinButtonLabel;
    [Authored] ArcadeText spinButtonLabel;
    [Authored] Graphic[] adSpinParts = [];
    [Authored] Template typePickerPrefab;
    [Authored] Color adSpinClaimedTint = new(0.42f, 0.42f, 0.45f);

    PopupHandle typePicker;
    bool adRequestInProgress;

    static int SpecialCount =>
        WheelSpinWallet.Count(WheelSpinType.Triple) + WheelSpinWallet.Count(WheelSpinType.Super) + WheelSpinWallet.Count(WheelSpinType.TripleSuper);

    void RefreshCounter()
    {
        if (!Visible) return;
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
        dailySpinWindow.Active = idle && regular && remaining > TimeSpan.Zero;
        dailySpinCountdownLabel.Value = WheelSpinTexts.FormatTimer(remaining);
        spinButtonLabel.Text = WheelSpinWallet.NameOf(selectedType);

        SetShown(spinButton, idle && count > 0);
        SetShown(oddsButton, idle);
        SetShown(spinTypeButton, idle && (!regular || special > 0));
        RefreshAdSpin(idle && regular && !IsDailyClaim && WheelSpinWallet.FirstSpinTaken, remaining);
        RefreshWayOut();
        if (!idle) CloseTypePicker();
    }

    void RefreshAdSpin(bool inPlace, TimeSpan remaining)
    {
        bool available = WheelSpinWallet.AdSpinAvailable, shown = inPlace && (!available || WheelSpinWallet.AdSpinOffered);
        SetShown(adSpinButton, shown);
        if (!shown) return;

        if (available) EconomyTelemetry.AdOffered(AdPlacement.ExtraSpin);
        adSpinButtonLabel.Value = available ? "+1 SPIN" : $"<size=50%>NEXT IN {WheelSpinTexts.FormatTimer(remaining)}</size>";
        adSpinButton.Interactable = !adRequestInProgress;
        foreach (Graphic part in adSpinParts) part.Tint = available ? Color.White : adSpinClaimedTint;
    }

    void OnAdSpinPressed()
    {
        if (interactionLocked || adRequestInProgress) return;
        if (!WheelSpinWallet.AdSpinOffered)
        {
            UIAudio.Play(UICue.Denied);
            return;
        }

        SetAdRequest(true);
        AdRewards.Watch(AdPlacement.ExtraSpin, OnAdSpinEarned, _ =>
        {
            SetAdRequest(false);
            AdNotice.ShowUnavailable();
        });
    }

    bool OnAdSpinEarned()
    {
        bool claimed = WheelSpinWallet.TryClaimAdSpin();
        if (!claimed) PopupService.Instance?.ShowMessage("Spin Already Claimed", "That bonus spin is no longer available.");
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
        if (!interactionLocked) PopupService.Instance?.ShowMessage("Odds", WheelSpinTexts.OddsText(WheelSpinPool.Pity.Current.Welcome));
    }

    void OnSpinTypePressed()
    {
        if (interactionLocked) return;
        CloseTypePicker();
        typePicker = PopupService.Instance?.Show(new PopupRequest(
            "PICK A SPIN", "", [new("CLOSE")], contentPrefab: typePickerPrefab, payload: new WheelSpinTypePickerData(selectedType, OnSpinTypePicked)));
    }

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
        if (typePicker is { IsOpen: true }) typePicker.Close();
        typePicker = null;
    }
}

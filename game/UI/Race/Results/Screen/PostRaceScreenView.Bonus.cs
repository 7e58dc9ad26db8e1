using Vantor.Economy;
using Vantor.Engine.UI;
using Vantor.Localization;
using Vantor.Story;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

// The bonus on a race's pay, which is granted by itself while the day has uses left.
public sealed partial class PostRaceScreenView
{
    const float UnclaimedLabelWidth = 228f;

    [Authored] Button adButton;
    [Authored] UiRect adChip;
    [Authored] OpacityGroup adGroup;
    [Authored] Text adLabel;
    [Authored] Image adIcon;
    [Authored] Sprite adClaimedIcon;
    [Authored] Color adClaimedColor = new(0.227f, 0.129f, 0f);
    [Authored] ShineSweep adShine;

    float adLabelWidth;

    static int Bonus => ClubEconomy.PostRaceAdBonus(StoryRaceContext.LastPay.Total);
    static bool BonusOffered => Bonus > 0 && AdRewards.Offered(AdPlacement.RaceBonus);

    void ClaimRewardedCash()
    {
        CompleteReveal();
        RequestRewardedCash(refill: true);
    }

    void RequestRewardedCash(bool refill)
    {
        if (StoryRaceContext.LastAdBonusClaimed || !BonusOffered) return;
        adButton.Interactable = false;
        AdRewards.Watch(AdPlacement.RaceBonus, () => EarnBonus(refill), _ => ShowBonusUnavailable());
    }

    bool EarnBonus(bool refill)
    {
        bool paid = !StoryRaceContext.LastAdBonusClaimed && ClubEconomy.TryGrantRewardedCash(Bonus, "post-race bonus");
        if (paid)
        {
            StoryRaceContext.LastAdBonusClaimed = true;
            EconomyTelemetry.PostRaceAdBonus(StoryRaceContext.LastPay.Total, StoryRaceContext.LastBoosterCashAwarded, Bonus);
            if (refill) FillRewards();
        }
        RefreshRewardedCashButton();
        return paid;
    }

    void ShowBonusUnavailable()
    {
        PopupService.Instance?.Show(new PopupRequest(
            LocalizationService.Get("ui.postrace.ad_unavailable", AdNotice.Title),
            LocalizationService.Get("ui.postrace.ad_failed", AdNotice.Text),
            [new PopupButtonDefinition(LocalizationService.Get("ui.postrace.close", "Close"))]));
        RefreshRewardedCashButton();
    }

    void RefreshRewardedCashButton()
    {
        bool claimed = StoryRaceContext.LastAdBonusClaimed;
        adButton.Interactable = !claimed && adShown && !bankingRewards;
        if (adButton.Interactable) EconomyTelemetry.AdOffered(AdPlacement.RaceBonus);

        (adIcon.Node.Active, adIcon.Sprite, adIcon.Color) = (claimed, adClaimedIcon, adClaimedColor);
        PlaceFromHome(adLabel, claimed ? 0f : -homes[adLabel.Node].X, 0f);
        adLabel.Rect.Width = claimed ? adLabelWidth : UnclaimedLabelWidth;
        if (claimed && adLoop) StopBonusLoop();
    }
}
